/*
 * Checks that a place is the same for the player however he came there. Start() begins the program
 * afresh at a map, and Look() lets things settle and takes a picture of them. Then doings,
 * incidents and ways are run as member functions out of tables, and ExpectToFind() reports what
 * differs from the usual picture and is not allowed by OnPurpose. A way merely sets the entry off,
 * so Arrive() has to follow it before the next picture. Further tests use the same acts for the
 * camera, accounts, changed tables and routes.
 */
#include "base/Text.h"
#include "client/Rest.h"
#include "client/SampleTest.h"
#include "common/framework/EventManager.h"
#include "common/framework/TimeController.h"
#include "guide/WizardOperationBase.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/support/GameError.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "support/base/Seed.h"
#include "world/mission/MissionManager.h"

namespace {

using sample::Map;
using sample::Station;

/// Beginnings of differences that are meant to be, after ways and doings whose names have these parts.
constexpr struct {
    // The parts in way and doing may stand anywhere in the names of the acts, while change has to
    // begin the difference. "Line" fits ChangesLine, ChangesLineTwice and ArrivesForAnotherLine,
    // and an empty doing fits whatever was done before.
    const char *way, *doing, *change, *reason;
} OnPurpose[] = {
    {"Line", "ChangesTheFog", "fog", "the map stays as it is"},
    {"Line", "SlowsTheTime", "time scale", "the map stays as it is"},
    {"Line", "SlowsTheTime", "slow motion", "the map stays as it is"},
    {"Line", "HidesTheWorld", "camera", "the screen that did so is still open"},
    {"WinsInTheCrypt", "", "Main/Canvas/MiddleUI/HudPanel/QuestText", "there is a quest to hand in"},
};

/// However the player comes to a place, and whatever he did before: it is the same as for one who starts the game
/// there. What a player or a script can notice is listed in Rest.h.
class TransitionsTest : public SampleTest {
public:
    /// Something that happens to the player: ways end with an entry into the place, doings go on into the way, and
    /// incidents leave him where he stood.
    struct Act {
        const char* name;
        void (TransitionsTest::*run)();
        // googletest prints a parameter with this; without it a failure would show the bytes of
        // the struct.
        friend std::ostream& operator<<(std::ostream& out, const Act& act) { return out << act.name; }
    };

    // The ways.
    void ChangesLine() { Server().SendAllTo(place, ++line_); }
    // The second change comes after 0.1 seconds, while the first may still be loading.
    void ChangesLineTwice() {
        ChangesLine();
        Play(0.1f);
        ChangesLine();
    }
    void EntersAgain() { Server().SendAllTo(place, line_); }
    // The way back has only just been set off when the line changes, so two entries follow close
    // upon each other.
    void ArrivesForAnotherLine() {
        GoesAwayAndBack();
        Play(0.1f);
        ChangesLine();
    }
    void GoesAwayAndBack() {
        Visit(Other());
        Server().SendAllTo(place);
    }
    // Unlike in GoesAwayAndBack(), nobody waits for his arrival: he is called back 0.1 seconds
    // after he was sent off.
    void TurnsBackOnTheWay() {
        Server().SendAllTo(Other());
        Play(0.1f);
        Server().SendAllTo(place);
    }
    void LeavesTheCrypt() {
        Visit(sample::Crypt);
        Server().SendAllTo(place);
    }
    // The habit decides how the crypt ends. It is off again afterwards, since a fighting player
    // would change what the later picture shows.
    void WinsInTheCrypt() {
        world.Player().Habits().fights = true;
        EndsTheCrypt();
        world.Player().Habits().fights = false;
    }
    // He does not fight, as the constructor and Start() have left it, and so he loses.
    void DiesInTheCrypt() { EndsTheCrypt(); }
    void LogsInAgain() {
        RunScript("LogOut()");
        BeginAnew();
    }
    /// Somebody else has his account now, and he plays on with another one.
    void ComesBackAsAnother() {
        // The name is read before the new login, because the other character is given the same
        // one: a different name would show as a difference that says nothing.
        const std::string name = ClientLogic::LogicPlayer().GetName();
        RunScript("function AskPublisher() LogIn('another', LuaInterfaces.SystemInterface.GetPWD('another')) end"
                  " LuaInterfaces.AccountInterface.GetRandomName = function() return '" +
                  name + "' end");
        // Reported as if it came from the server, to make the client log in anew. The script
        // functions above must be replaced by then, so that the other account answers.
        Notices().OnServerError(ClientLogic::ERR_BASE_CHAR_NOT_LOGIN, "");
        BeginAnew();
    }
    void RestartsTheScripts() {
        RunScript("LuaInterfaces.SystemInterface.ReStartMgr(true, true)");
        BeginAnew();
    }
    void LosesTheConnection() {
        world.Game()->DropConnections();
        BeginAnew();
    }

    // The incidents.
    void Pauses() {
        engine::Frame::SetPaused(true);
        Step();
        engine::Frame::SetPaused(false);
    }
    // After Dies() alone he stays dead; here the notice that ends his death follows two seconds
    // later.
    void DiesAndLives() {
        Dies();
        Play(2);
        Notices().OnPlayerDieResult();
    }
    // Nine seconds are for the story to run to its end, whereas SkipsAStory() breaks it off after
    // one.
    void WatchesAStory() {
        HearsAStory();
        Play(9);
    }
    void SkipsAStory() {
        HearsAStory();
        Play(1);
        RunScript("LuaInterfaces.QuestInterface.JumpStory()");
    }

    // The doings.
    void Stands() {}
    void VisitsTheElder() { Self().SetPosition({23, 0, 9}, true, false); }
    void ChoosesATarget() {
        RunScript("LuaInterfaces.BaseInterface.RequestMainPlayerLockObj(2)"
                  " LuaInterfaces.QuestInterface.SetCollectObjID(2) LuaInterfaces.HorseInterface.SetVehicleObjID(3)");
    }
    void Walks() { Self().MoveTo({12, 0, 8}, false, true); }
    void Casts() { RunScript("LuaInterfaces.SkillInterface.UseAttack(3)"); }
    void LooksIntoTheBag() { RunScript("Bag:Open()"); }
    void Steers() {
        const auto screen = engine::Screen::Get();
        const base::Vec2 stick(screen.width * 0.18f, screen.height * 0.3f);
        // The finger goes down in one frame and moves 60 to the right after it, so that the stick
        // is seen to be pulled. It is not lifted here: he still steers when the way begins, and
        // Look() lifts it.
        engine::Input::Get().TouchDown(Finger, stick);
        Step();
        engine::Input::Get().TouchMove(Finger, stick + base::Vec2(60, 0));
    }
    void Loads() { EntersAgain(); }
    /// The guide stops everything until he has understood.
    void IsTaught() {
        if (place != sample::Meadow) return; // there is none elsewhere
        for (const auto type : {WizardOperationType::ControlTimeContinue, WizardOperationType::PauseAI})
            WizardOperationBase(type, "0").DoAction();
    }
    // The notice is given to the client directly, so the server knows nothing of this death.
    void Dies() { Notices().OnPlayerDie(ClientLogic::PDPlayerDie()); }
    void Transforms() {
        constexpr int Hare = 2;
        ChangeSelf(10, [](auto& info) { info.ModelID = Hare; });
    }
    void Undresses() {
        // Starts from the looks he has, so that apart from the version and the emptied slots the
        // message repeats what is already known.
        ClientLogic::PDPlayerModelInfo looks;
        looks.CopyFrom(ClientLogic::LogicPlayer().GetModelInfo());
        ++looks.ModelVersion;
        for (const int sent : {0, 5, 6}) looks.UpdateFlag.Set(sent, true);
        for (int slot = 0; slot < ClientLogic::PLAYER_ALL_EQUIP_SLOT_NUM; ++slot) looks.ModelList.Model[slot] = {};
        Hear(looks);
        Play(0.5f);
    }
    void IsStunned() {
        ChangeSelf(12, [](auto& info) {
            for (int status = 0; status < info.CombatStatus.GetMaxNum(); ++status) info.CombatStatus.Set(status, true);
        });
    }
    void FightsByHimself() { RunScript("LuaInterfaces.BaseInterface.SetAutoCobmatType(2)"); }
    void ChangesTheFog() { EventManager::Instance().Send("FogSetting(1,5,30)"); }
    void SlowsTheTime() { EventManager::Instance().Send("TimeScale(0,0.5)"); }
    /// As a screen does that shows something of its own.
    void HidesTheWorld() {
        RunScript(
            "LuaInterfaces.BaseInterface.FrozenCamera(Vector3.New(5, 5, 5), Vector3.New(0, 0, 0))"
            " LuaInterfaces.SystemInterface.OpenCameraDOF(5, 1, 1) LuaInterfaces.OtherInterface.ShowGameCamera(false)");
    }
    void HearsAStory() { EventManager::Instance().Send("Story(1)"); }

protected:
    // A server that keeps still and a player who does not fight leave little to chance, so that
    // two pictures can be compared.
    TransitionsTest() : SampleTest(Station::Character) {
        Server().isStill = true;
        world.Player().Habits().fights = false;
    }

    /// Starts the program there.
    void Start(Map map) {
        place = map;
        line_ = 1;
        Restart();
        world.Player().Habits().fights = false;
        BeginAnew();
        Arrive(place);
    }
    static Client::CharacterMainPlayer& Self() { return base::Deref(Client::MainCharacter()); }
    void Do(const Act& act) { (this->*act.run)(); }
    /// Once everything has come to rest.
    Rest Look() {
        // Steers() may have left the finger down, and other acts a screen open. Both are put right
        // before the picture, as they belong to the player and not to the place.
        engine::Input::Get().TouchUp(Finger, {});
        RunScript("Screen.CloseAll() Hud:Open()");
        Play(6); // the guide's patience is longer
        return Rest::Look();
    }
    // The names of what was done come in acts, such as "ChangesLine after SlowsTheTime". A change
    // that begins with "time scale" is allowed then, but with "LeavesTheCrypt after SlowsTheTime"
    // it is a failure. Differences are reported one by one, so a single run shows them all.
    void ExpectToFind(const Rest& usual, const std::string& acts) {
        const auto isMeant = [&](const std::string& change) {
            return std::ranges::any_of(OnPurpose, [&](const auto& row) {
                return acts.find(row.way) != std::string::npos && acts.find(row.doing) != std::string::npos &&
                       change.starts_with(row.change);
            });
        };
        for (const std::string& change : Look().ChangesFrom(usual))
            if (!isMeant(change)) ADD_FAILURE() << acts << ": " << change;
    }
    static ClientLogic::GraphicInterface& Notices() {
        return ClientLogic::LogicClient::GetSingleton().GetGraphicInterface();
    }

    // The map that the ways lead back to; Start() sets it, and no act changes it.
    Map place = sample::Meadow;

private:
    static constexpr int Finger = 3;

    void BeginAnew() { SampleTest::BeginAnew(place); }
    Map Other() const { return place == sample::Meadow ? sample::Quarry : sample::Meadow; }
    void Visit(Map map) {
        Server().SendAllTo(map);
        Arrive(map);
        Play(1);
    }
    void EndsTheCrypt() {
        // The server keeps the results of earlier fights, so a longer list tells that this one has
        // ended. It may take 6000 frames, which are 200 seconds.
        const std::size_t fights = Server().CryptResults().size();
        Server().SendAllTo(sample::Crypt);
        for (int frame = 0; frame < 6000 && Server().CryptResults().size() == fights; ++frame) Step();
        Arrive(sample::Meadow);
        // The crypt ends in the Meadow. If that is the place itself, he goes to the Quarry first,
        // or the last step would not be an entry from elsewhere. For the Quarry the way is Crypt,
        // Meadow, Quarry.
        if (place == sample::Meadow) Visit(Other());
        Server().SendAllTo(place);
    }

    /// A bit is that of the field.
    static void ChangeSelf(int bit, const std::function<void(ClientLogic::PDLogicObjBaseInfo& info)>& change) {
        // Just two fields are marked as sent: the object's ID and the one that the caller changes.
        // Transforms() thus marks bits 0 and 10, and the other fields stay at their defaults
        // without being marked.
        ClientLogic::PDLogicObjBaseInfo info;
        info.ObjID = ClientLogic::LogicPlayer().GetObjID();
        for (const int sent : {0, bit}) info.UpdateFlag.Set(sent, true);
        change(info);
        Hear(info);
    }

    int line_ = 1;
};

using T = TransitionsTest;

// NameOf() puts these names into the names of tests, so they have to be distinct and free of
// spaces and signs.
constexpr T::Act Ways[] = {{"ChangesLine", &T::ChangesLine},
                           {"ChangesLineTwice", &T::ChangesLineTwice},
                           {"EntersAgain", &T::EntersAgain},
                           {"GoesAwayAndBack", &T::GoesAwayAndBack},
                           {"ArrivesForAnotherLine", &T::ArrivesForAnotherLine},
                           {"TurnsBackOnTheWay", &T::TurnsBackOnTheWay},
                           {"LeavesTheCrypt", &T::LeavesTheCrypt},
                           {"WinsInTheCrypt", &T::WinsInTheCrypt},
                           {"DiesInTheCrypt", &T::DiesInTheCrypt},
                           {"LogsInAgain", &T::LogsInAgain},
                           {"ComesBackAsAnother", &T::ComesBackAsAnother},
                           {"RestartsTheScripts", &T::RestartsTheScripts},
                           {"LosesTheConnection", &T::LosesTheConnection}};
constexpr T::Act Doings[] = {{"Stands", &T::Stands},
                             {"VisitsTheElder", &T::VisitsTheElder},
                             {"ChoosesATarget", &T::ChoosesATarget},
                             {"Walks", &T::Walks},
                             {"Casts", &T::Casts},
                             {"LooksIntoTheBag", &T::LooksIntoTheBag},
                             {"Steers", &T::Steers},
                             {"Loads", &T::Loads},
                             {"Dies", &T::Dies},
                             {"Transforms", &T::Transforms},
                             {"Undresses", &T::Undresses},
                             {"IsStunned", &T::IsStunned},
                             {"FightsByHimself", &T::FightsByHimself},
                             {"ChangesTheFog", &T::ChangesTheFog},
                             {"SlowsTheTime", &T::SlowsTheTime},
                             {"IsTaught", &T::IsTaught},
                             {"HidesTheWorld", &T::HidesTheWorld},
                             {"HearsAStory", &T::HearsAStory}};
constexpr T::Act Incidents[] = {{"Pauses", &T::Pauses},
                                {"DiesAndLives", &T::DiesAndLives},
                                {"WatchesAStory", &T::WatchesAStory},
                                {"SkipsAStory", &T::SkipsAStory}};

class PlaceTest : public TransitionsTest, public testing::WithParamInterface<std::tuple<Map, T::Act>> {
protected:
    // The picture may fit although something went wrong on the way to it, so the log has to be
    // free of errors and exceptions, too.
    void TearDown() override {
        EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>());
        EXPECT_EQ(log.Texts(base::LogType::Exception), std::vector<std::string>());
    }
};

// The usual picture is taken once, but the program starts anew for each doing, so that what one
// leaves behind is not blamed on the next.
TEST_P(PlaceTest, IsTheSame) {
    const auto& [map, way] = GetParam();
    Start(map);
    const Rest usual = Look();
    for (const T::Act& doing : Doings) {
        Start(map);
        Do(doing);
        Play(0.3f);
        Do(way);
        Arrive(map);
        ExpectToFind(usual, way.name + std::string(" after ") + doing.name);
    }
}

// Gives MeadowChangesLine, for instance. A map other than the Meadow is called Quarry, so a third
// one would need a name of its own, as googletest does not take the same name twice.
std::string NameOf(const testing::TestParamInfo<std::tuple<Map, T::Act>>& info) {
    const auto& [map, act] = info.param;
    return (map == sample::Meadow ? "Meadow" : "Quarry") + std::string(act.name);
}

INSTANTIATE_TEST_SUITE_P(AfterWay, PlaceTest,
                         testing::Combine(testing::Values(sample::Meadow, sample::Quarry), testing::ValuesIn(Ways)),
                         NameOf);

class IncidentTest : public PlaceTest {};

TEST_P(IncidentTest, LeavesThePlaceAsItWas) {
    const auto& [map, incident] = GetParam();
    Start(map);
    const Rest usual = Look();
    Do(incident);
    ExpectToFind(usual, incident.name);
}

INSTANTIATE_TEST_SUITE_P(In, IncidentTest,
                         testing::Combine(testing::Values(sample::Meadow, sample::Quarry),
                                          testing::ValuesIn(Incidents)),
                         NameOf);

/// Other chains each time with --gtest_filter=*Chain* --gtest_shuffle --gtest_repeat=100.
TEST_F(TransitionsTest, AnyChainOfThemLeadsToTheSame) {
    // A seed gives the same chain on all platforms, since the standard fixes the numbers of this
    // engine. It does not fix those of its distributions, hence the % below.
    std::minstd_rand chance(static_cast<unsigned>(3 + Seed()));
    Start(sample::Quarry); // where no guide loses its patience
    const Rest usual = Look();
    for (int chain = 0; chain < 6; ++chain) {
        Start(place);
        std::string acts;
        // The pause after an act lasts 0 to 0.55 seconds in steps of 0.05, so the next act comes
        // at once or in the midst of the last one.
        const auto draw = [&](const auto& from) {
            const T::Act& act = from[chance() % std::size(from)];
            acts += std::string(acts.empty() ? "" : ", ") + act.name;
            Do(act);
            Play(0.05f * static_cast<float>(chance() % 12));
        };
        for (int link = 0; link < 3; ++link) {
            draw(Doings);
            draw(Incidents);
            draw(Ways);
            Arrive(place);
        }
        // What events have set outlasts a change of line.
        EventManager::Instance().Send("FogSetting(0)");
        TimeController::Instance().RecoverTimeScale();
        ExpectToFind(usual, acts);
    }
}

TEST_F(TransitionsTest, TheCryptIsSeenAlikeHoweverHeComesThere) {
    // Compares the camera and then turns it to other values on purpose, so that the next entry has
    // to set it and cannot pass with what was left.
    const auto expectSeen = [this](base::Vec3 angle, base::Vec3 distance) {
        auto& camera = *CamerasManager::Current();
        EXPECT_LT(Distance(camera.GetRigAngle(), angle), 0.1f) << camera.GetRigAngle().ToString();
        EXPECT_LT(Distance(camera.CameraPivot()->LocalPosition(), distance), 0.1f);
        camera.SetLookAngle({10, 200, 0}, 0);
        camera.SetLookDis({0, 0, -15}, 0);
        Play(0.5f);
    };
    Start(sample::Crypt);
    Play(1);
    const base::Vec3 angle = CamerasManager::Current()->GetRigAngle(),
                     distance = CamerasManager::Current()->CameraPivot()->LocalPosition();
    // Here the camera is compared with itself; the call serves to turn it away.
    expectSeen(angle, distance);
    RestartsTheScripts();
    Arrive(place);
    Play(1);
    expectSeen(angle, distance);
    Start(sample::Meadow);
    expectSeen(CamerasManager::Current()->GetRigAngle(), CamerasManager::Current()->CameraPivot()->LocalPosition());
    Server().SendAllTo(sample::Crypt);
    Arrive(sample::Crypt);
    Play(1);
    expectSeen(angle, distance);
}

TEST_F(TransitionsTest, AnotherAccountFindsNothingOfTheFirst) {
    Start(sample::Meadow);
    const auto& chat = ClientLogic::LogicModule<ClientLogic::ChatLogic>();
    const auto read = [this] {
        RunScript("Chat:Open()");
        Play(0.5f);
        return base::Deref(sample::Hands::See("ChatPanel/Lines")).Get<engine::Text>()->GetText();
    };
    world.Player().Say("Farewell");
    LeavesTheCrypt(); // where a quest has begun
    Arrive(place);
    EXPECT_FALSE(chat.GetChatList().empty());
    EXPECT_TRUE(Man::Mission()->CurrentMission);
    // First the same account comes back and still has its chat. So it is the change of account
    // that empties the chat below, and not the new connection.
    LosesTheConnection();
    Arrive(place);
    EXPECT_TRUE(read().ends_with(": Farewell")) << read();
    ComesBackAsAnother();
    Arrive(place);
    EXPECT_EQ(read(), "");
    EXPECT_TRUE(chat.GetChatList().empty());
    EXPECT_FALSE(Man::Mission()->CurrentMission);
}

TEST_F(TransitionsTest, NewTablesShowAfterARestartAsInAFreshStart) {
    Start(sample::Meadow);
    const Rest before = Look();
    const auto change = [this](const char* table, const char* from, const char* to) {
        Change(std::string("Tables/") + table + ".txt", from, to);
    };
    change("Client/AreaTrigger", "The village\t0\t1", "The village\t0\t2");
    change("Client/BindEffect", "Halo\t1\t3005", "Halo\t1\t3002");
    change("Client/CharacterModel", "elder\t1010", "elder\t1003");
    change("Client/CharacterModel", "mule\t1004", "mule\t1002");
    change("Client/Scene", "6.5\t0\t6.5", "8.5\t0\t8.5");
    change("Client/WallObj", "3001", "1001");
    change("Client/Wing", "wings\t5", "wings\t4");
    change("Public/Equip", "0=0(1021)", "0=0(1003)");
    change("Public/Monster", "Elder Rowan", "Elder Roland");
    Change("Local/EffectConfig.json", R"({"ID": 3006, "loop": true})", R"({"ID": 3006, "lifeTime": 2})");
    Change("Local/RoleBaseConfig.json", R"("mModel": 1001)", R"("mModel": 1011)");
    Install();
    RestartsTheScripts();
    Arrive(place);
    const Rest now = Look();
    // Eleven entries were changed, and at least eleven differences must show. Without this the
    // last check would also hold if the new tables had no effect at all.
    EXPECT_GT(now.ChangesFrom(before).size(), 10u);
    Start(place);
    EXPECT_EQ(now.ChangesFrom(Look()), std::vector<std::string>());
}

class RouteTest : public TransitionsTest {
protected:
    RouteTest() {
        // The route has been under way for a second when a test begins, so that the test disturbs
        // or replaces one that is being walked.
        Start(sample::Meadow);
        base::Deref(Client::World()).GetRouteManager().WorldRoute_FindPath(ToTheBoars, [this] { ++arrivals; });
        Play(1);
    }
    static bool IsAt(base::Vec3 place) { return (Self().GetPosition(true) - place).Length() < 1; }
    void ExpectToGoOn() {
        Arrive(place);
        Play(10);
        EXPECT_TRUE(IsAt({33, 0, 18}));
        // The callback has outlasted the new entry and has not been called a second time.
        EXPECT_EQ(arrivals, 1);
    }

    // Numbers of routes. They end at (23, 9), at (33, 18) and, behind a door, at (20, 12).
    static constexpr int ToTheElder = 1, ToTheBoars = 2, ToTheCrypt = 5;
    int arrivals = 0;
};

TEST_F(RouteTest, GoesOnInAnotherLine) {
    ChangesLine();
    ExpectToGoOn();
}

TEST_F(RouteTest, GoesOnWithAnotherConnection) {
    LosesTheConnection();
    ExpectToGoOn();
}

TEST_F(RouteTest, LeadsThroughDoors) {
    Client::World()->GetRouteManager().WorldRoute_FindPath(ToTheCrypt, [this] {
        ++arrivals;
        EXPECT_TRUE(IsAt({20, 0, 12}));
    });
    for (int second = 0; second < 30 && arrivals == 0; ++second) Play(1);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(RouteTest, BeginsAnywhereInACell) {
    Self().MoveLogic().MoveTo({13, 0, 13}); // beside a wall
    Play(4);
    ASSERT_TRUE(IsAt({13, 0, 13}));
    Client::World()->GetRouteManager().WorldRoute_FindPath(ToTheElder, {});
    Play(6);
    EXPECT_TRUE(IsAt({23, 0, 9}));
    EXPECT_EQ(Server().Refusals(), std::vector<std::string>());
}

// Being sent to another map is not a door on his way, so the route ends there, whereas a change of
// line leaves it standing.
TEST_F(RouteTest, DoesNotEndElsewhere) {
    Server().SendAllTo(sample::Quarry);
    Arrive(sample::Quarry);
    Play(3);
    EXPECT_EQ(arrivals, 0);
    EXPECT_FALSE(Client::World()->GetRouteManager().WorldRoute_IsValid());
}

TEST_F(RouteTest, EndsWithDeath) {
    Dies();
    const base::Vec3 place = Self().GetPosition(true);
    Play(2);
    EXPECT_LT((Self().GetPosition(true) - place).Length(), 0.5f);
    // Coming back to life must not bring the route back.
    Notices().OnPlayerDieResult();
    Play(1);
    EXPECT_FALSE(Client::World()->GetRouteManager().WorldRoute_IsValid());
}

} // namespace
