#include "api/system/AccountInterface.h"
#include "client/SampleTest.h"
#include "engine/canvas/Widgets.h"
#include "engine/playback/Animator.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/player/LoginMessages.h"
#include "logic/support/GameError.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/CsScene.h"
#include "world/actions/ActionController.h"

namespace {

/// The player only comes into the world.
class SampleWorldTest : public SampleTest {
protected:
    SampleWorldTest() : SampleTest(sample::Station::Guide) {}
};

TEST_F(SampleWorldTest, LeadsFromThePackageIntoTheWorld) {
    for (const char* line :
         {"Reading the configuration", "Looking for an update", "Asking the update server",
          "Fetching the patch: ", "The scripts run", "News: The harbour", "asking the publisher",
          "sample goes to Harbour", "Connected", "Characters: none yet", "Characters: made", "Entering map 1",
          "is in the world", "hare appears", "Ping: ", "Player Mira appears", "Mira walks to", "Mira is gone"})
        ASSERT_TRUE(Tells(line));
    EXPECT_EQ(world.Game()->PlayersInScene(), 1);
    EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>());
    EXPECT_EQ(log.Texts(base::LogType::Exception), std::vector<std::string>());

    // The storage and the server's memory are kept, while the told lines are cleared. A level in
    // the list of characters therefore shows that the one made above was found again.
    Restart();
    ASSERT_TRUE(Tells("(level 1)")) << "the same character";
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, ItsModelsPlayTheirStages) {
    ASSERT_TRUE(Tells("is in the world"));
    using namespace Engine::Scene;
    const auto steps = [this](int count) {
        while (count-- > 0) Step();
    };
    auto& scene = base::Deref(Engine::Characters::CsCharacterManager::Instance().GetScene());
    // Model, stage and the animator state that the stage must lead to. Only the first entry spells
    // out its type, from which the others follow.
    for (const auto& [model, stage, state] :
         {std::tuple{2, 1002, "run"}, {3, 2901, "attack"}, {10, 1003, "die"}, {1, 2103, "heavy_blow"}}) {
        auto& avatar = *scene.CreateLocalAvatar(model);
        // The number stays 0 until the model is there. The check below catches the case that a
        // thousand frames were not enough, and shows the offset: model 2 has to become 1002.
        for (int i = 0; i < 1000 && avatar.GetModelID() == 0; ++i) Step();
        ASSERT_EQ(avatar.GetModelID(), 1000 + model);
        avatar.ActionPlayer().PlayAction(stage);
        // Fifteen frames are half a second at the usual frame length, in which the animator has to
        // reach the state and not yet leave it.
        steps(15);
        EXPECT_EQ(avatar.GetPrefabInstance()->AnimatorCom()->CurrentState(), base::StringHash(state)) << model;
    }
    EXPECT_EQ(scene.GetObjList(SCENE_OBJ_TRIGGER)->size(), 2u);
    EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>());
    EXPECT_EQ(log.Texts(base::LogType::Exception), std::vector<std::string>());
}

TEST_F(SampleWorldTest, AWrongPasswordCanBeCorrected) {
    ASSERT_TRUE(Tells("The scripts run"));
    // The real function is kept in a global, because a local would be gone when the next script
    // puts it back.
    RunScript("GetPWD = LuaInterfaces.SystemInterface.GetPWD; LuaInterfaces.SystemInterface.GetPWD = function() return "
              "'wrong' end");
    ASSERT_TRUE(Tells("The account or its password is wrong"));
    RunScript("LuaInterfaces.SystemInterface.GetPWD = GetPWD; LogIn('sample', GetPWD('sample'))"); // also for a retry
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, AClientWithOtherSecretsIsRefusedAndCanTryAgain) {
    using sample::BuildSecrets;
    const struct {
        const char* name;
        // Each case changes one secret on the server's side only, so that the client no longer
        // fits it.
        void (*change)(BuildSecrets& secrets);
        const char* refusal;
    } cases[] = {
        {"checksum weights", [](BuildSecrets& secrets) { ++secrets.login.risingWeight; },
         "This client does not fit the server"},
        {"password key", [](BuildSecrets& secrets) { secrets.login.passwordKey = "another"; },
         "The account or its password is wrong"},
        {"password salt", [](BuildSecrets& secrets) { secrets.passwordSalt = "another"; },
         "The account or its password is wrong"},
    };
    ASSERT_TRUE(Tells("is in the world"));
    BuildSecrets& secrets = world.Game()->Secrets();
    // A copy, while the name above refers to the server's own secrets. It must be taken before the
    // first change.
    const BuildSecrets own = secrets;
    for (const auto& [name, change, refusal] : cases) {
        SCOPED_TRACE(name);
        change(secrets);
        // Logging out leads to a new login, which meets the changed secret.
        RunScript("LogOut()");
        ASSERT_TRUE(Tells(refusal));
        EXPECT_EQ(world.Game()->PlayersInScene(), 0);
        // Put back before the next attempt, which has to succeed, and before the next case, which
        // is to differ in one secret only.
        secrets = own;
        RunScript("AskPublisher()");
        ASSERT_TRUE(Tells("is in the world"));
    }
}

TEST_F(SampleWorldTest, AnUnreadableTokenLeadsBackThroughTheLogin) {
    // Changed before the player has logged in, so the other key is in force from his first login
    // on.
    world.Game()->Secrets().login.reloginKey = "another";
    ASSERT_TRUE(Tells("is in the world"));
    // The new Return goes back with 2, which leads by way of the login and the characters instead
    // of straight into the scene. The old function lives on in the closure after the script has
    // ended.
    RunScript("local back = Return; Return = function() back(2) end");
    world.Game()->DropConnections();
    for (const char* line : {"coming back", "The account or its password is wrong"}) ASSERT_TRUE(Tells(line));
    // The way back is closed, but the ordinary login, which asks for the password again, must
    // still work.
    RunScript("LogOut()");
    ASSERT_TRUE(Tells("is in the world"));
}

/// The player reads what the login says, and taps nothing unless he is let.
class LoginTest : public SampleWorldTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(Tells("The scripts run"));
        // Wraps the handlers that screens set from now on. The flag is looked at when a button is
        // tapped, not when the handler is set, so ComeIn can switch it at any time. Before it is
        // first set it is nil, and taps go through.
        RunScript(R"(
            local onTap = Screen.OnTap
            function Screen:OnTap(button, call)
                onTap(self, button, function() if self.name ~= 'LoginPanel' or not isPatient then call() end end)
            end)");
    }
    void ComeIn() {
        // Patience is lifted only until he is in the world, since somebody has to tap the button
        // at the login.
        RunScript("isPatient = false");
        ASSERT_TRUE(Tells("is in the world"));
        RunScript("isPatient = true");
        // Otherwise a later Tells could find a line from this login and not wait for the new one.
        told.clear();
    }
    /// What the login says once it has been open for a while.
    std::string Read() {
        StepUntil([] { return sample::Hands::See("LoginPanel"); }, 10);
        // The five seconds let a passing message be replaced and a retry begin, so what is read is
        // what stays.
        Play(5);
        const engine::Node* line = sample::Hands::See("LoginPanel/Status");
        // A missing button adds to the text. A test that expects the bare refusal thus also checks
        // that the player can try again, and an empty string means no message but a button.
        return (line ? line->Get<engine::Text>()->GetText() : "none") +
               (sample::Hands::See("LoginPanel/Enter") ? "" : " (no button)");
    }
    static void Refuse(int error, std::uint64_t argument = 0) {
        // Goes straight to the client's own error handling; the server knows nothing of it and
        // keeps the connection.
        ClientLogic::LogicClient::GetSingleton().GetGraphicInterface().OnServerError(error, argument, 0);
    }
    /// From now on the list of game servers takes that long to come.
    static void SlowDown(int seconds) {
        // The first real function is kept in a global and not replaced by later calls, so delays
        // do not add up: 6 and then 9 seconds give 9, not 15.
        RunScript("local Other = LuaInterfaces.OtherInterface; GetUrlInfo = GetUrlInfo or Other.GetUrlInfo;"
                  "function Other.GetUrlInfo(url, call) GetUrlInfo(url, function(list) StartCoroutine(function()"
                  "WaitForSeconds(" +
                  std::to_string(seconds) + ") call(list) end) end) end");
    }
};

TEST_F(LoginTest, ARefusalStaysUntilThePlayerTriesAgain) {
    // Read before and after a loss of the connection: the loss must neither cover the refusal nor
    // start an attempt that wipes it out. ComeIn then shows that one tap is enough to go on.
    const auto expectToStay = [this](const char* refusal) {
        EXPECT_EQ(Read(), refusal);
        world.Game()->DropConnections();
        EXPECT_EQ(Read(), refusal);
        ComeIn();
    };
    constexpr const char *WrongPassword = "The account or its password is wrong",
                         *WrongClient = "This client does not fit the server";
    ComeIn();
    Refuse(ClientLogic::ERR_ACCOUNT_KICKED_BY_OTHER);
    expectToStay("Somebody else has logged in with this account");

    std::string& salt = world.Game()->Secrets().passwordSalt;
    // The name above refers to the server's own salt, so this changes the server and keeps the
    // right value for later.
    const std::string own = std::exchange(salt, "another");
    RunScript("LogOut() AskPublisher()");
    EXPECT_EQ(Read(), WrongPassword);
    // Put back before the helper runs, because its ComeIn has to get in. The refusal must stay
    // although its cause is gone.
    salt = own;
    expectToStay(WrongPassword);

    RunScript("LogOut()");
    // A player who logs out by himself finds no message left from the refusal before.
    EXPECT_EQ(Read(), "");
    RunScript("LogIn('sample', '')"); // which the client itself refuses
    // Time enough for an automatic attempt, which must not come after this refusal either.
    Play(12);
    expectToStay(WrongPassword);

    world.Game()->SetQueue(9);
    RunScript("LogOut() AskPublisher()");
    // The refusal is given while he waits in the queue, so it meets a login that is half done.
    ASSERT_TRUE(Tells("place 9 in the queue"));
    ClientLogic::PDClientRegisterResult refusal;
    refusal.Result = ClientLogic::ERR_BASE_INVALID_CLIENT_VERSION;
    Hear(refusal);
    expectToStay(WrongClient);
}

TEST_F(LoginTest, AConnectionThatIsLostWithoutARefusalIsTriedAgain) {
    ComeIn();
    // Unlike the refusals of the test before, this one must not hold the player at the login: the
    // loss below has to lead to a new attempt without a tap.
    Refuse(ClientLogic::ERR_SERVER_CLOSE); // of which no script hears
    EXPECT_EQ(Read(), "");
    world.Game()->DropConnections();
    ASSERT_TRUE(Tells("trying again") && Tells("is in the world"));

    world.Game()->SetQueue(4);
    RunScript("LogOut() AskPublisher()");
    // From 4 down to 2 the queue has moved, so the connection is lost in the middle of the wait.
    ASSERT_TRUE(Tells("place 2 in the queue"));
    world.Game()->DropConnections();
    ASSERT_TRUE(Tells("trying again") && Tells("Characters: "));
    // A refused name concerns the characters and not the login, so the loss that follows must
    // still be met with a new attempt.
    Refuse(ClientLogic::ERR_CHAR_NAME_INVALID2);
    world.Game()->DropConnections();
    ASSERT_TRUE(Tells("trying again"));
    // The line counts down, so it is read shortly after it appears, while it still says 3. Read
    // would wait too long for that.
    StepUntil([] { return sample::Hands::See("LoginPanel/Status"); }, 2);
    Play(0.1f);
    EXPECT_EQ(base::Deref(sample::Hands::See("LoginPanel/Status")).Get<engine::Text>()->GetText(),
              "Login: no connection to the game server; trying again in 3 s");
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(LoginTest, WhoeverIsRefusedOnHisWayBackReadsWhy) {
    sample::BuildSecrets& secrets = world.Game()->Secrets();
    const sample::BuildSecrets own = secrets;
    const auto expectToRead = [&](const char* refusal) {
        // The secret was changed while he was in the world, so it is the return after this loss
        // that meets it.
        world.Game()->DropConnections();
        EXPECT_EQ(Read(), refusal);
        // Has to come before ComeIn, which cannot get in with the changed secret.
        secrets = own;
        ComeIn();
        // Left behind on purpose: the next reading must show its own refusal, and the one after
        // the logout nothing at all.
        Refuse(ClientLogic::ERR_BASE_LEVEL_TOO_LOW, 30); // as a door does, which is none of the login's business
    };
    ComeIn();
    ++secrets.login.risingWeight;
    expectToRead("This client does not fit the server");
    secrets.passwordSalt = "another";
    expectToRead("The account or its password is wrong");
    RunScript("LogOut()");
    EXPECT_EQ(Read(), "");
}

TEST_F(LoginTest, ASlowListOfServersCostsNoPlaceInTheQueue) {
    // Both delays are long enough for the client to give up waiting and ask again, so an answer to
    // an earlier question arrives while a later one is on its way.
    for (const int seconds : {6, 9}) {
        SlowDown(seconds);
        world.Game()->SetQueue(12);
        RunScript("LogOut() AskPublisher()");
        ASSERT_TRUE(Tells("the update server does not answer; trying again") && Tells("place 12 in the queue"));
        // He has to get from 12 to 1 without starting over, though late lists still come in.
        ASSERT_TRUE(Tells("place 1 in the queue"));
        ASSERT_TRUE(Tells("is in the world"));
        Play(20); // for whatever is still on its way
        // A late list that began a second login would show by now as a second player or as none.
        EXPECT_EQ(world.Game()->PlayersInScene(), 1);
    }
}

TEST_F(LoginTest, ANewLoginTakesThePlaceOfOneThatIsOnItsWay) {
    SlowDown(6);
    RunScript("AskPublisher()");
    ASSERT_TRUE(Tells("the update server does not answer; trying again"));
    // The first login still waits for its list when this one starts. When that list comes, it must
    // not bring the first account back.
    RunScript("LogIn('another', LuaInterfaces.SystemInterface.GetPWD('another'))");
    ASSERT_TRUE(Tells("is in the world"));
    EXPECT_EQ(LuaInterfaces::AccountInterface::GetUserName(), "another");
}

TEST_F(SampleWorldTest, AWrongAnswerToTheChallengeIsRefused) {
    ASSERT_TRUE(Tells("is in the world"));
    ClientLogic::Request<ClientLogic::PDAccountLogin> login;
    // The checksum is the right one, so the answer to the challenge is what the server has to
    // object to.
    login->PacketCRC = ClientLogic::PacketPool::GetSingleton().GetClientPacketCRC();
    login->RandValid = 0;
    ClientLogic::LogicClient::GetSingleton().SendPacket(std::move(login));
    ASSERT_TRUE(Tells("The server refuses: error 300"));
}

TEST_F(SampleWorldTest, ADoubleTapMakesOneCharacterAndARefusedNameNone) {
    ASSERT_TRUE(Tells("Characters: none yet"));
    const auto tapTwice = [&] {
        // No frame is stepped between the two taps, so the second comes before any answer to the
        // first.
        for (int tap = 0; tap < 2; ++tap) world.Player().Say("@CharactersPanel/Create");
    };
    auto& name = base::Deref(base::Deref(sample::Hands::See("CharactersPanel/Name")).Get<engine::InputField>());
    // The name that stands in the field already is kept, to be used after the refusal.
    const std::string chosen = name.GetText();
    name.SetText("");
    tapTwice();
    ASSERT_TRUE(Tells("The server refuses"));
    name.SetText(chosen);
    tapTwice();
    ASSERT_TRUE(Tells("is in the world"));
    // Counts both rounds: the refused taps made no character, and the double tap made one.
    EXPECT_EQ(ClientLogic::LogicPlayer().GetCharList().ValidNum, 1);
}

TEST_F(SampleWorldTest, EnterTakesTheNewestOfTheRoleThatWasTappedLast) {
    ASSERT_TRUE(Tells("Characters: made"));
    const std::string first = ClientLogic::LogicPlayer().GetCharList().GetCharByIndex(0).Name.GetString();
    // Two more characters of role 2 are made while the first one, of role 0, is on his way into
    // the world. Tapping Role2 must then choose Newer and not Older.
    RunScript("for _, name in ipairs {'Older', 'Newer'} do"
              " LuaInterfaces.AccountInterface.OnAccountCreate(2, name, 1, 0) end");
    ASSERT_TRUE(Tells(first + " is in the world"));
    for (const auto& [role, name] : {std::pair<const char*, std::string>{"Role2", "Newer"}, {"Role0", first}}) {
        RunScript("LuaInterfaces.StageInterface.CharLogout()");
        // Waits until the panel of the world is gone, so that the tap is meant for the characters.
        // If it stays, the line expected below tells.
        StepUntil([] { return !sample::Hands::See("HudPanel"); }, 5);
        world.Player().Say(std::string("@CharactersPanel/") + role);
        ASSERT_TRUE(Tells(name + " is in the world")) << role;
    }
}

TEST_F(SampleWorldTest, ADeletedCharacterMakesRoomForANewOne) {
    ASSERT_TRUE(Tells("is in the world"));
    // Both handlers are set before the logout that sets them off. The logout deletes the first
    // character, and the news of the deletion says how many are left, which goes to the told lines
    // through Say.
    RunScript(R"(
        local Base = LuaInterfaces.BaseInterface
        On(Event.UI_EVENT_UPDATE_CHAR_DELETE, function() Say('Left: ' .. Base.GetCharModelNum()) end)
        On(Event.UI_EVENT_CHAR_LOGOUT, function() Base.CharDelete_Request(Base.GetCharModelIndex(0, {})[1]) end)
        LuaInterfaces.StageInterface.CharLogout())");
    ASSERT_TRUE(Tells("Left: 0"));
    RunScript("LogOut()");
    // The list is asked for again in a new login, so the server has to have forgotten the
    // character, not only the client.
    ASSERT_TRUE(Tells("Characters: none yet"));
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, TheProfessionsStandToBeChosen) {
    ASSERT_TRUE(Tells("is in the world"));
    // Only what the showing of the roles brings about is to be judged at the end.
    log.Clear();
    // Waiting needs a coroutine. Each of the three roles takes 3.5 seconds, with two weapons shown
    // one right after the other, and the story is played when the last role has been put away.
    RunScript(R"(
        local Account = LuaInterfaces.AccountInterface
        On(Event.UI_EVENT_CHAR_LOGOUT, function() Say('Out') end)
        On(Event.UI_EVENT_CHAR_SELECT_OPEN, function() StartCoroutine(function()
            Account.ShowRoleChoose()
            for role = 0, 2 do
                WaitForSeconds(1.5)
                Account.OnClickRole(role)
                Account.ShowFashion(role, 1)
                for weapon = 0, 1 do Account.ShowWeapon(role, weapon) end
                WaitForSeconds(2)
                Account.OnChangeRole()
            end
            Account.PlayStory(1001201, function() Say('All were shown') end)
        end) end)
        LuaInterfaces.StageInterface.CharLogout())");
    // The left side is evaluated first, so the logout has to be told before the characters.
    ASSERT_TRUE(Tells("Out") && Tells("Characters: "));
    EXPECT_TRUE(Engine::Characters::CsCharacterManager::Instance().GetScene()) << "panels show their characters in it";
    ASSERT_TRUE(Tells("All were shown"));
    for (const auto type : {base::LogType::Error, base::LogType::Exception})
        EXPECT_EQ(log.Texts(type), std::vector<std::string>());
}

TEST_F(SampleWorldTest, AFullServerLetsThePlayerQueue) {
    // Set before the test steps a frame, so the first login already finds the server full.
    world.Game()->SetQueue(3);
    for (const char* line : {"place 3 in the queue", "place 2 in the queue", "place 1 in the queue", "is in the world"})
        ASSERT_TRUE(Tells(line));
}

TEST_F(SampleWorldTest, ALoginThatBreaksOffIsTriedAgain) {
    // Two logins are dropped, so the loss has to be told twice before the third gets through. The
    // second line is matched without its ending.
    world.Game()->DropLogins(2);
    for (const char* line :
         {"no connection to the game server; trying again", "no connection to the game server", "is in the world"})
        ASSERT_TRUE(Tells(line));
}

TEST_F(SampleWorldTest, AGameServerThatSaysNothingIsAskedAgain) {
    world.Game()->SetSilent(true);
    ASSERT_TRUE(Tells("the game server does not answer; trying again"));
    world.Game()->SetSilent(false);
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, ALostConnectionLeadsBackIntoTheScene) {
    ASSERT_TRUE(Tells("is in the world"));
    world.Game()->DropConnections();
    ASSERT_TRUE(Tells("the connection is lost"));
    ASSERT_TRUE(Tells("coming back"));
    ASSERT_TRUE(Tells("is in the world"));
    // Asks the log and not Tells, which would wait for the line. The level is told with the list
    // of characters, so without it he went straight back into the scene.
    EXPECT_FALSE(log.Contains("(level 1)")) << "the player has had to choose again";
    EXPECT_EQ(world.Game()->PlayersInScene(), 1);
}

TEST_F(SampleWorldTest, AReturnThatNobodyAnswersIsTriedAgain) {
    ASSERT_TRUE(Tells("is in the world"));
    world.Game()->DropConnections();
    ASSERT_TRUE(Tells("the connection is lost"));
    world.Game()->SetSilent(true);
    // Each call uses up the line it finds, so the second one needs a second attempt to return.
    ASSERT_TRUE(Tells("coming back") && Tells("coming back"));
    world.Game()->SetSilent(false);
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, ALostConnectionLeadsBackToTheCharacters) {
    ASSERT_TRUE(Tells("is in the world"));
    // With 2 the return goes by way of the characters, so here the level has to be told, while in
    // the test above it must not.
    RunScript("local back = Return; Return = function() back(2) end");
    world.Game()->DropConnections();
    for (const char* line : {"coming back", "(level 1)", "is in the world"}) ASSERT_TRUE(Tells(line));
}

TEST_F(SampleWorldTest, ScriptsMayBeginAnewFromTheWorld) {
    ASSERT_TRUE(Tells("is in the world"));
    RunScript("LuaInterfaces.SystemInterface.ReStartMgr(true, true)");
    for (const char* line : {"The scripts run", "(level 1)", "is in the world"}) ASSERT_TRUE(Tells(line));
    for (const auto type : {base::LogType::Error, base::LogType::Exception})
        EXPECT_EQ(log.Texts(type), std::vector<std::string>());
}

TEST_F(SampleWorldTest, WaitsForAnUpdateServerThatIsAway) {
    world.SetUpdatesAway(true);
    // The server stays away until the client has noticed it. Lifting it earlier might hide the
    // case.
    ASSERT_TRUE(Tells("the update server does not answer; trying again"));
    world.SetUpdatesAway(false);
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, WaitsForAGameServerToBeNamed) {
    ASSERT_TRUE(Tells("The scripts run"));
    // Only the address of the list is replaced, by one that brings an answer without a server in
    // it. The old function is kept in a global for the script below.
    RunScript("Other = LuaInterfaces.OtherInterface; Url = Other.GetServerListUrl;"
              "Other.GetServerListUrl = function() return Other.GetMainUrl() .. '?a=nothing' end");
    ASSERT_TRUE(Tells("the update server names no game server; trying again"));
    RunScript("Other.GetServerListUrl = Url");
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, AFailedUpdateCanBeTriedAgain) {
    const base::Path record = root / "package/UpdateServer/Android/PatchRecord.txt";
    // Hidden and not deleted, since the same file has to come back for the second attempt.
    std::filesystem::rename(record, root / "hidden.txt");
    ASSERT_TRUE(Tells("Update: The update server does not answer"));
    for (float time = 0; time < 30; time += frameLength) Step();
    // For thirty seconds no countdown may appear: after this failure the client waits for the
    // button and does not try again by itself.
    for (const std::string& line : told) EXPECT_FALSE(line.ends_with("trying again in 3 s")) << line;
    std::filesystem::rename(root / "hidden.txt", record);
    world.Player().Say("@UpdatePanel/Panel/Btn/UpdateBtn");
    ASSERT_TRUE(Tells("is in the world"));

    // Now the file is gone for good, but the update is already installed.
    std::filesystem::remove(record);
    told.clear();
    RunScript("LogOut()");
    ASSERT_TRUE(Tells("is in the world")) << "he is up to date, so nothing holds him up";
}

TEST_F(SampleWorldTest, AnUpdateOfOneTableLeavesTheOthersTheirWords) {
    ASSERT_TRUE(Tells("is in the world"));
    Change("Tables/Public/Monster.txt", "boar", "wild boar");
    // Makes a whole package from the changed sources, but only the update server gets it below.
    // The installed package keeps the old table, so the new word can come only through the update.
    sample::MakePackage(root / "source", root / "new", "http://127.0.0.1/", "");
    const base::Path published = root / "package/UpdateServer/Android";
    copy(root / "new/StreamingAssets/Android", published,
         std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    // Written after the copy, so that the copy cannot overwrite them.
    base::WriteFile(published / "ResVersion.txt", "2000000000.9");
    base::WriteFile(published / "Options.txt", "USE_NEW_PATCH_UPDATE=0");
    Restart();
    ASSERT_TRUE(Tells("is in the world"));
    EXPECT_TRUE(Tells("wild boar"));
    // The name of an item comes from a table that was not changed. It must still be found after
    // the update has replaced the words of the other one.
    const auto sword = ClientLogic::LogicClientConfig::Instance()->GetRow("Item", 2001);
    EXPECT_EQ(sword->GetString("Name"), "Iron sword");
}

TEST_F(SampleWorldTest, AScreenThatFailsCostsNothingElse) {
    ASSERT_TRUE(Tells("The scripts run"));
    // The replacement puts the real function back before it fails, so it fails just once and the
    // next login works.
    RunScript("local logIn = LogIn; LogIn = function() LogIn = logIn; error('broken button') end");
    ASSERT_TRUE(Tells("broken button"));
    RunScript("AskPublisher()");
    ASSERT_TRUE(Tells("is in the world"));
}

TEST_F(SampleWorldTest, StartsWithADamagedStorage) {
    ASSERT_TRUE(Tells("is in the world"));
    // Ends the program first, so that nothing is still open or unwritten when the files are
    // damaged.
    base::Statics::Reset(); // everything is written
    const struct {
        const char* name;
        std::function<std::string(const std::string& content)> damage;
    } faults[] = {
        {"cut", [](const std::string& content) { return content.substr(0, content.size() / 2); }},
        {"empty", [](const std::string&) { return std::string(); }},
        {"zeros", [](const std::string& content) { return std::string(content.size(), '\0'); }},
        {"nonsense", [](const std::string&) { return std::string("<html>nothing</html>"); }},
    };
    for (const auto& [name, damage] : faults) {
        SCOPED_TRACE(name);
        // Each file in the storage is damaged in the same way, whatever it holds. One that cannot
        // be read counts as empty.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root / "storage"))
            if (entry.is_regular_file())
                base::WriteFile(entry.path(), damage(base::ReadFile(entry.path()).value_or("")));
        Restart();
        // The damage has to be told and must not stop him. The run then goes on into the world, so
        // the next fault meets a storage that has been used again.
        ASSERT_TRUE(Tells("damaged"));
        ASSERT_TRUE(Tells("is in the world"));
    }
}

} // namespace
