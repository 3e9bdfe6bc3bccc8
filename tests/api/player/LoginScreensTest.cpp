/*
 * Plays the steps around the game proper through the script facades: the character list after a
 * login, then logout, change of stage, disconnect and reconnect. The fixture registers the client
 * and the scripts by hand over a LogicSession, whose server end receives the requests and supplies
 * the replies. The tests run Lua for what a screen would do and then check the server or the stage
 * manager from C++.
 */
#include "api/Register.h"
#include "client/Register.h"
#include "logic/protocol/player/LoginMessages.h"
#include "presentation/stages/StageManager.h"
#include "script/binding/State.h"
#include "support/logic/LogicSession.h"

namespace {

using namespace ClientLogic;

/// What the screens of the login and of the characters call, over a session with a server.
class LoginScreensTest : public testing::Test {
protected:
    LoginScreensTest() {
        RegisterClient();
        RegisterScripts(state);
    }
    // Closes the scripts while both members still exist; the members go afterwards, state before
    // session.
    ~LoginScreensTest() override { state.Close(); }

    LogicSession session;
    script::State state;
};

TEST_F(LoginScreensTest, ShowTheCharactersOfTheAccount) {
    session.Login();
    PDGetCharListResult list;
    // The first identifier is 18446744073709551600, too large for a signed 64-bit number and not
    // exact as a Lua double of its neighbours, so the text compared below shows that its digits
    // survive.
    for (const auto& [guid, name] : {std::pair{0xFFFFFFFFFFFFFFF0, "Ann"}, {2ull, "Bo"}}) {
        CharModel character;
        character.CharGUID = guid;
        character.Name.SetString(name);
        character.Level = 7;
        character.Role = 1;
        character.Branch = 3;
        character.Sex = 0;
        list.Data.Add(character);
    }
    session.Tell(list);
    state.RunText(R"(
        local base = LuaInterfaces.BaseInterface
        local function show(index)
            local model = base.GetCharModelIndex(index, {})
            for i = 1, 6 do model[i] = tostring(model[i]) end
            return table.concat(model, ' ')
        end
        assert(base.GetCharModelNum() == 2)
        assert(show(0) == '18446744073709551600 Ann 7 1 3 0')
        assert(show(13) == '2 Bo 7 1 3 0')
        assert(next(base.GetCharModelIndex(5, {})) == nil)
    )");
}

TEST_F(LoginScreensTest, LeaveTheGameThroughTheStages) {
    session.EnterScene();
    state.RunText(R"(
        stage = LuaInterfaces.StageInterface
        assert(stage.New() and stage.GetName() == '') -- it has no character on show
        local ok, text = pcall(stage.New, 1)
        assert(text:find('invalid arguments to ctor method: LuaInterfaces.StageInterface.New', 1, true))
        stage.CharLogout()
    )");
    EXPECT_EQ(session.server.ReceiveIds(), std::vector<int>{MessageId<PDCharLogout>}) << "it goes out at once";

    state.RunText("stage.ChangeStage(2, false)");
    auto& stages = Client::StageManager::Instance();
    // ChangeStage does not switch at once. The stage is still STAGE_NONE here and becomes
    // STAGE_LOGIN in the next HeartBeat.
    EXPECT_EQ(stages.GetStageTypeValue(), Client::STAGE_NONE);
    stages.HeartBeat(0);
    EXPECT_EQ(stages.GetStageTypeValue(), Client::STAGE_LOGIN);

    state.RunText("stage.Stop()");
    EXPECT_FALSE(session.server.IsConnected());
    state.RunText("stage.InReconnect(1)");
    // The connection is checked after a step of the session, not straight after the call.
    session.Step();
    EXPECT_TRUE(session.server.IsConnected());
}

} // namespace
