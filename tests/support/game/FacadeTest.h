#pragma once

#include "api/Register.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "support/game/ScriptTest.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"
#include "support/logic/WireBytes.h"

/// Scripts with the facades over the logic's modules, and a player of level 39 and role 1 in a scene.
///
/// The facades are globals. `show(t)` prints a table, "{1,2,Name=a}"; `got(f, …)` shows what an operation writes into
/// a new table that follows its other arguments.
class FacadeTest : public ScriptTest {
protected:
    FacadeTest() {
        session.EnterScene();
        session.Player().SetLevel(39);
        ClientLogic::PDPlayerModelInfo looks = session.Player().GetModelInfo();
        looks.Role = 1;
        session.Player().SetModelInfo(looks);
        RegisterLogicScripts(lua);
        RegisterItemFacades(lua);
        RegisterSocialFacades(lua);
        RegisterActivityFacades(lua);
        lua.RunText(R"(
            setmetatable(_G, {__index = LuaInterfaces})
            function show(value)
                if type(value) ~= 'table' then return tostring(value) end
                local parts, named = {}, {}
                for i, each in ipairs(value) do parts[i] = show(each) end
                for key, each in pairs(value) do
                    if not parts[key] then table.insert(named, key .. '=' .. show(each)) end
                end
                table.sort(named)
                for _, each in ipairs(named) do table.insert(parts, each) end
                return '{' .. table.concat(parts, ',') .. '}'
            end
            function filled(operation, ...)
                local arguments = {...}
                arguments[#arguments + 1] = {}
                operation(unpack(arguments))
                return arguments[#arguments]
            end
            function got(...) return show(filled(...)) end)");
    }

    /// What a text asks of a service: "44/1: 8 1" with service, command and arguments. Empty when it sends nothing.
    std::string Service(const std::string& text) {
        EXPECT_EQ(Run(text), "") << text;
        const std::string sent = session.Sent();
        ClientLogic::PDNpcService request;
        if (!sent.starts_with("610:")) return sent;
        ReadFrom(request, sent.substr(4));
        std::string shown = std::to_string(request.ServiceType) + "/" + std::to_string(request.CmdID) + ":";
        for (const int64_t arg : request.CmdArg) shown += " " + std::to_string(arg);
        return shown;
    }
    void ExpectServices(std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [text, request] : cases) EXPECT_EQ(Service(text), request) << text;
    }
    /// A part of a module, for a test that writes it in place of the server.
    template<class T>
    static T& Edit(const T& part) {
        return const_cast<T&>(part);
    }

    LogicSession session;
    ConfigTables tables;
};
