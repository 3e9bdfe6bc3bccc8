#pragma once

#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "support/game/FromTable.h"
#include "support/game/ShowTables.h"
#include "support/game/TempStorage.h"
#include "support/game/TestWorld.h"

/// The facades are globals without "Interface". `show(…)` prints values and tables, "1 {1,2,Name=a}"; `got(f, …)` shows
/// what an operation writes into a new table that follows its other arguments.
class PlayerFacades : public testing::Test, protected TestWorld {
protected:
    PlayerFacades() {
        scripts.RunText(ShowTables);
        scripts.RunText(R"(
            for name, facade in pairs(LuaInterfaces) do _G[name:gsub('Interface', '')] = facade end
            function show(...)
                local parts = {}
                for i = 1, select('#', ...) do parts[i] = printed((select(i, ...))) end
                return table.concat(parts, ' ')
            end
            got = filled)");
    }

    /// What the expressions give, or "error".
    std::string Ask(const std::string& expressions) {
        return scripts
            .RunText("local ok, text = pcall(function() return show(" + expressions +
                     ") end) return ok and text or 'error'")
            .at(0)
            .ToText();
    }
    void Expect(std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [expressions, values] : cases) EXPECT_EQ(Ask(expressions), values) << expressions;
    }
    /// What a call asks of a service: "7/1: 8 1 text" with service, command and arguments.
    std::string Service(const std::string& call) {
        scripts.RunText(call);
        const auto request = Receive<ClientLogic::PDNpcService>();
        std::string shown = std::to_string(request.ServiceType) + "/" + std::to_string(request.CmdID) + ":";
        for (const int64_t arg : request.CmdArg) shown += " " + std::to_string(arg);
        return shown + request.CmdStrArg.GetString();
    }
    std::array<int, 3> ScriptEvent(const std::string& call) {
        scripts.RunText(call);
        const auto event = Receive<ClientLogic::PDClientScript>();
        return {event.EventID, event.Arg0, event.Arg3};
    }

    /// A message of the server with these fields; answers the game events.
    template<class M>
    std::string Tell(const std::string& fields) {
        M message;
        FillFrom(scripts, fields, message);
        return TestWorld::Tell(message);
    }
    using TestWorld::Tell;
    /// Writes a part of a module in place of the server.
    template<class T>
    void Put(const T& part, const std::string& fields) {
        FillFrom(scripts, fields, const_cast<T&>(part));
    }

    TempStorage storage;
};
