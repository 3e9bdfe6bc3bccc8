#pragma once

#include "api/Register.h"
#include "api/tables/DBCInterface.h"
#include "support/game/FromTable.h"
#include "support/game/Requests.h"
#include "support/game/ScriptTest.h"
#include "support/game/ShowTables.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

/// Scripts with the facades over the logic's modules, and a player of level 39 and role 1 in a scene.
///
/// The facades are globals. `show(t)` is `printed` of ShowTables, and `got(f, …)` shows what is `filled`.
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
        LuaInterfaces::DBCInterface::Register(lua);
        lua.RunText(ShowTables);
        lua.RunText("setmetatable(_G, {__index = LuaInterfaces}) show = printed "
                    "function got(...) return show(filled(...)) end");
    }

    /// Texts and what each asks of the server, as ShowRequests tells it. They answer nothing.
    void ExpectRequests(std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [text, request] : cases) {
            EXPECT_EQ(Run(text), "") << text;
            EXPECT_EQ(ShowRequests(session.Sent()), request) << text;
        }
    }
    /// A part of a module, for a test that writes it in place of the server.
    template<class T>
    static T& Edit(const T& part) {
        return const_cast<T&>(part);
    }
    /// The same by a table of its fields (see FromTable).
    template<class T>
    void Put(const T& part, const std::string& fields) {
        FillFrom(lua, fields, Edit(part));
    }
    /// A message of the server with these fields.
    template<class M>
    void Tell(const std::string& fields) {
        M message;
        FillFrom(lua, fields, message);
        session.Tell(message);
    }

    LogicSession session;
    ConfigTables tables;
};
