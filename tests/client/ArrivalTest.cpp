/*
 * Runs the client against a sample realm and checks what the player finds once he has come into a
 * map: triggers, music, effects, panels, names and other characters. A test may first change files
 * of the sample world, install them and restart, or write a single map straight into the installed
 * package. It then moves the player through the server and steps frame by frame until the server
 * counts him in the scene again and the loading screen has gone. Lines that scripts say are
 * gathered in a list that tests search, and the engine's log is checked after each test, so an
 * error fails even a test that expects nothing else.
 */
#include "app/boot/GameManager.h"
#include "client/SampleTest.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/assets/BundleWriter.h"
#include "engine/canvas/Widgets.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/support/GameError.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MusicController.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "render/camera/CamerasManager.h"
#include "resources/bundles/ResourceManager.h"
#include "sample/MapDrawing.h"
#include "sample/player/Hands.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICharacters.h"
#include "world/mission/MissionManager.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

namespace {

using sample::Map;

/// What is there when the player comes into a map.
class ArrivalTest : public SampleTest {
protected:
    ArrivalTest() : SampleTest(sample::Station::Character) { world.Player().Habits().fights = false; }
    void TearDown() override {
        // Comparing with an empty list, rather than asking for its size, prints the texts that
        // were logged when the check fails.
        for (const auto type : {base::LogType::Error, base::LogType::Exception})
            EXPECT_EQ(log.Texts(type), std::vector<std::string>());
    }

    /// Puts a node into the map's scene, which then takes so many frames to load.
    void Build(const std::string& map, const std::string& components, int frames = 1) const {
        const base::Path source = "sample/world/Maps/" + map;
        // A map without a scene file starts from an empty list, but one without a ground throws
        // here, as the optional is empty.
        engine::Json scene = engine::ParseJson(base::ReadFile(source / "Scene.json").value_or("[]"));
        scene.push_back(sample::MapDrawing(base::ReadFile(source / "Ground.map").value()).SceneNode());
        scene.push_back(engine::ParseJson(R"({"name": "Addition", "components": )" + components + "}"));
        // The bundle is named after the first character of the map, "3" for "3-Crypt", so this
        // holds for maps with one digit.
        const std::string id = map.substr(0, 1);
        // This replaces the bundle in the installed package and leaves the sample world as it was,
        // so the map has to be built before the player is sent there.
        base::WriteFile(root / ("package/StreamingAssets/Android/AssetBundles/" + id),
                        engine::BundleWriter().Slow(frames).File(id + ".Scene.json", scene.dump()).Bytes());
    }
    sample::Realm& Server() { return world.Game()->World(); }
    void Play(float seconds) const {
        // Takes a step for each frame that has begun: 0.1 seconds with frames of 0.04 are three
        // steps. Zero takes none.
        for (; seconds > 0; seconds -= frameLength) Step();
    }
    /// While it holds, for a minute at most.
    template<class P>
    void PlayWhile(P&& holds) const {
        // That is 1800 frames, or a minute at 30 frames per second. The condition is asked once
        // more after the loop, so one that counts something counts the last moment twice.
        for (int frame = 0; frame < 60 * 30 && holds(); ++frame) Step();
        EXPECT_FALSE(holds());
    }
    bool IsOnTheWay() { return Server().PlayersInScene() == 0; }
    void GoTo(Map map) {
        Server().SendAllTo(map);
        // Both are needed: the server may count the player in the scene while the loading screen
        // still covers it. Were he still counted right after he was sent, with no screen up yet,
        // the wait would end at once.
        PlayWhile([&] { return IsOnTheWay() || sample::Hands::See("LoadingPanel"); });
    }
    /// With what was changed in the package. The player leaves the foes alone.
    void RestartInTheCrypt() {
        Install();
        Restart();
        // The habit is set again after the restart and before the first wait lets frames pass, or
        // the player could begin to fight.
        world.Player().Habits().fights = false;
        ASSERT_TRUE(Tells("is in the world"));
        GoTo(sample::Crypt);
        ASSERT_TRUE(Tells("Foes: "));
    }
};

// The triggers are part of the scene, so their fog, stage and music show whether the rest of the
// map was there to receive them. The stage has its effect last, as the victory that ends the test.
TEST_F(ArrivalTest, TheMapIsCompleteWhenItsTriggersFire) {
    ASSERT_TRUE(Tells("is in the world"));
    Build("3-Crypt", R"json([
        {"class": "ScriptTrigger", "fields": {"SendMessage": ["FogSetting(1,5,30)", "Stage(3,Active)"]}},
        {"class": "SoundTrigger", "fields": {"SoundId": 2}}])json");
    GoTo(sample::Crypt);
    EXPECT_EQ(MusicController::Instance().Current(), 2);
    EXPECT_EQ(engine::RenderSettings::Get().fogStartDistance, 5);
    // This asks for the usual fog again, which is compared with settings that were just
    // constructed and not with a number.
    EventManager::Instance().Send("FogSetting(0)");
    Play(0.1f);
    EXPECT_EQ(engine::RenderSettings::Get().fogStartDistance, engine::RenderSettings().fogStartDistance);
    ASSERT_TRUE(Tells("Victory")) << "the third stage ends the fight";
}

TEST_F(ArrivalTest, TheMapIsCompleteAlsoWhenScriptsFreeMemoryOnTheWay) {
    // The maps bring something along, for which they wait.
    Change("Local/OtherConfig.json", R"({"StageMap")", R"({"OtherDict": {"1": [4002], "2": [4002]}, "StageMap")");
    Install();
    const std::string music = "4004-CryptDrone.AudioClip.json"; // it is still loading when the scripts free memory
    // Six frames of loading put the end of the music in the midst of the moments at which memory
    // is freed below, after zero to seven frames.
    base::WriteFile(root / "package/StreamingAssets/Android/AssetBundles/4004",
                    engine::BundleWriter()
                        .Slow(6)
                        .File(music, base::ReadFile("sample/world/Resources/Sounds/" + music).value())
                        .Bytes());
    Restart();
    world.Player().Habits().fights = false;
    ASSERT_TRUE(Tells("is in the world"));
    for (const char* script : {"", "LuaInterfaces.MediaInterface.PlayThemeMusic(3)"})
        for (int frames = 0; frames < 8; ++frames) {
            Server().SendAllTo(frames % 2 == 0 ? sample::Quarry : sample::Meadow);
            RunScript(script);
            for (int frame = 0; frame < frames; ++frame) Step();
            // Memory is freed twice, a frame apart, so that the second call meets what the first
            // has left half done.
            for (int clear = 0; clear < 2; ++clear) {
                RunScript("LuaHelper.GetResManager():ClearAllUnUsedAssets({}, function() end)");
                Step();
            }
            // The same wait as in GoTo, which can't be used here because memory has to be freed
            // between the departure and the arrival.
            PlayWhile([&] { return IsOnTheWay() || sample::Hands::See("LoadingPanel"); });
            RunScript("LuaInterfaces.MediaInterface.RecoverBGMusic()");
            Play(9); // until the music is forgotten
        }
}

TEST_F(ArrivalTest, APanelThatOpensAsThePlayerLeavesHasItsPictureAfterwards) {
    const char* panel = "Resources/Panels/9006-SettingsPanel.Node.json";
    // The node gets an id by which the sprite loader that is added next can point to it, as
    // "#picture".
    Change(panel, R"([600, 420]}}, {"class")", R"([600, 420]}}, {"id": "picture", "class")");
    Change(panel, R"({"class": "BaseUI"})",
           R"({"class": "BaseUI", "fields": {"spritLoader": [{"spritID": 3004, "image": "#picture"}]}})");
    Change("Tables/Client/UIRes.txt", "SettingsPanel\t9006\t3", "SettingsPanel\t9006\t1"); // it outlasts the map
    Install();
    // The picture lies in a bundle of its own, so it is loaded apart from the panel. It is written
    // after Install, into the package that Install has set up, and before the client starts anew.
    base::WriteFile(root / "package/StreamingAssets/Android/AssetBundles/3004",
                    engine::BundleWriter().File("3004-Picture.Sprite.json", "{}").Bytes());
    Restart();
    ASSERT_TRUE(Tells("is in the world"));
    Play(1);
    Com::Res::ResourceManager::Instance().SetLoadFrequency(0.3f); // as on a slow device
    RunScript("Settings:Open()");
    // No frame passes between the opening of the panel and the departure, so the picture is still
    // to come when the map goes. The second opening then has to show it.
    GoTo(sample::Quarry);
    RunScript("Settings:Open()");
    Play(1);
    EXPECT_TRUE(base::Deref(sample::Hands::See("SettingsPanel/Back")).Get<engine::Image>()->GetSprite());
}

TEST_F(ArrivalTest, ABlinkEndsAtTheWallsAndDoorsOfADungeon) {
    const std::string skills = base::ReadFile("sample/world/Local/SkillConfig.json").value();
    // The row reaches from its own key up to the key of the next one, so the new row has to bring
    // its comma along to keep the file valid. Both keys must be there, 1204 after 1203.
    const std::size_t row = skills.find(R"("1203": {"class")"), next = skills.find(R"("1204")", row);
    Change("Local/SkillConfig.json", skills.substr(row, next - row),
           R"("1203": {"class": "SkillMagicshanxianData", "id": 1203, "scriptType": "SkillMagicshanxian",
              "shanxianDis": 30}, )");
    // A fatal check in a helper leaves just the helper. This wrapper makes it end the test too,
    // before anything below uses a hero who isn't there.
    ASSERT_NO_FATAL_FAILURE(RestartInTheCrypt());
    Play(1);
    MainPlayer& hero = base::Deref(Man::Roles()->Current());
    const sample::MapDrawing ground(base::ReadFile("sample/world/Maps/3-Crypt/Ground.map").value());
    for (const base::Vec3 direction :
         {base::Vec3::Right, -base::Vec3::Right, -base::Vec3::Forward, base::Vec3::Forward}) {
        // Each direction starts from the same place, so one blink doesn't shorten the way of the
        // next.
        hero.SetPosition({10, 0, 12});
        hero.LookAt(hero.Position() + direction);
        RunScript("LuaInterfaces.SkillInterface.UseAttack(3)");
        Play(0.2f);
        const base::Vec3 place = hero.Position();
        // The dot product measures the way along the direction: from (10, 0, 12) to (16, 0, 12) it
        // is 6 to the right. More than 5 shows that he did blink, and the checks below that he
        // stopped in time.
        EXPECT_GT(Dot(place - base::Vec3(10, 0, 12), direction), 5);
        EXPECT_TRUE(ground.IsOpen(place.x, place.z)) << place.ToString();
        EXPECT_LT(place.z, 23) << "where the door is";
        Play(5); // the skill cools down
    }
}

TEST_F(ArrivalTest, AQuestCountsTheVisitOfAPlaceInADungeon) {
    Change("Tables/Public/Quest.txt", "1=9(3)", "1=5(3,10,0,12)");
    ASSERT_NO_FATAL_FAILURE(RestartInTheCrypt());
    // Gives -1 while the quest isn't being done, so a check for 0 also proves that the player has
    // it.
    const auto visits = [] {
        const ClientLogic::DBQuest* quest = MissionManager::mQuest()->GetQuestBox().GetDoingQuest(sample::WardenQuest);
        return quest ? quest->Flag[0] : -1;
    };
    // The hero is looked up on each call, because the one from before the connection broke need
    // not be the one who comes back.
    const auto visit = [] { base::Deref(Man::Roles()->Current()).SetPosition({10, 0, 12}); };
    Play(2);
    EXPECT_EQ(visits(), 0);
    // The server falls silent before the visit and speaks again after the connections were
    // dropped, so the first visit is lost on the way. The count has to be 0 after the return, and
    // a second visit has to bring it to 1.
    world.Game()->SetSilent(true); // the connection breaks just as he arrives
    visit();
    Play(0.5f);
    world.Game()->DropConnections();
    world.Game()->SetSilent(false);
    ASSERT_TRUE(Tells("is in the world") && Tells("Foes: "));
    EXPECT_EQ(visits(), 0);
    visit();
    PlayWhile([&] { return visits() != 1; });
}

TEST_F(ArrivalTest, ThePlayerMeetsNoAreaBeforeHeHasHisPlace) {
    ASSERT_TRUE(Tells("is in the world"));
    // The script turns each entry into an area into a line, which the test finds in the list of
    // what was told.
    RunScript("On(Event.UI_EVENT_PLAYER_ENTER_AREA, function(area) Say('Comes into area ' .. area) end)");
    // A hero who had no place yet would stand at the origin, so the area is moved there. Then it
    // would report him if areas were checked too early.
    Change("Maps/1-Meadow/Trigger.txt", "2450,0,750", "0,0,0"); // the green lies in the corner of the map then
    Install();
    GoTo(sample::Quarry);
    told.clear();
    GoTo(sample::Meadow);
    const std::string lines = base::Join(told, "\n");
    // The other area proves that the script hears of entries at all; without it the next check
    // would hold even if nothing were reported.
    EXPECT_NE(lines.find("area 102"), std::string::npos) << lines;
    EXPECT_EQ(lines.find("area 101"), std::string::npos) << lines;
}

TEST_F(ArrivalTest, ATapChoosesWhoStandsThereAndATouchThatTheDeviceTakesAwayNobody) {
    ASSERT_TRUE(Tells("is in the world"));
    Play(3);
    RunScript("LuaHelper.GetPanelManager():ClosePanel('GuidePanel')"); // its mask takes every touch
    Step();
    const auto& characters = Client::CharacterManager::Instance();
    const auto& self = base::Deref(characters.GetMainPlayer());
    // The end of the touch is a parameter, so the tap and the touch that is taken away are alike
    // up to the moment the finger leaves.
    const auto chosenBy = [&](const Client::Character& other, void (engine::Input::*end)(int, base::Vec2)) {
        const engine::Camera& camera = base::Deref(Man::Cameras()->ManCam());
        // Aims one unit above the place where the character stands, at the body and not at the
        // ground below it.
        const base::Vec3 place = camera.WorldToScreen(other.GetPosition(true) + base::Vec3{0, 1, 0});
        engine::Input::Get().TouchDown(1, {place.x, place.y});
        Play(0.1f);
        (engine::Input::Get().*end)(1, {place.x, place.y});
        Play(0.6f);
        return self.CombatLogic().GetCurrentTargetID() == other.GetUniqueID();
    };
    int chosen = 0;
    // Goes through a copy, since each touch lets frames pass and the list may change in them.
    for (const Client::Character* other : std::vector(characters.GetCharacters())) {
        if (other == &self) continue;
        // The touch that is taken away comes first: after a tap the character could be the target
        // already, and the check would say nothing.
        EXPECT_FALSE(chosenBy(*other, &engine::Input::TouchCancel));
        chosen += chosenBy(*other, &engine::Input::TouchUp);
    }
    // A character may stand where the camera or another one hides it, so one that is chosen is
    // enough.
    EXPECT_GT(chosen, 0);
}

TEST_F(ArrivalTest, ABarrierShowsWhatItIs) {
    ASSERT_TRUE(Tells("is in the world"));
    // The barrier has one effect for each of its two states; the one expected after the arrival is
    // that of the open one.
    Build("2-Quarry", R"([{"class": "BlockComponent", "fields": {"OpenEffectId": 3002, "CloseEffectId": 3003}}])");
    GoTo(sample::Quarry);
    EXPECT_TRUE(Man::Effect()->GetEffectByID(3002));
}

TEST_F(ArrivalTest, TheLoadingScreenStaysUntilTheMapIsThere) {
    ASSERT_TRUE(Tells("is in the world"));
    Build("2-Quarry", "[]", 200);
    // Counts how often the loading screen was missing between the departure and the arrival. The
    // last look counts twice, as PlayWhile asks again, which makes no difference where 0 is
    // expected.
    const auto load = [&] {
        Server().SendAllTo(sample::Quarry);
        int uncovered = 0;
        PlayWhile([&] {
            uncovered += !sample::Hands::See("LoadingPanel");
            return IsOnTheWay();
        });
        return uncovered;
    };
    GoTo(sample::Meadow);
    EXPECT_LT(load(), 5) << "until the message is there";
    Server().SendAllTo(sample::Meadow);
    // Waits for the arrival alone, unlike GoTo, so that the screen is still up when the next load
    // begins.
    PlayWhile([&] { return IsOnTheWay(); });
    ASSERT_TRUE(sample::Hands::See("LoadingPanel")) << "for another second";
    EXPECT_EQ(load(), 0);
    Server().SendAllTo(sample::Meadow);
    // Long enough for the load of the meadow to begin but not to matter: the quarry is asked for
    // before the player has settled, and the screen must stay up from one load to the other.
    Play(0.3f);
    EXPECT_EQ(load(), 0) << "when it breaks off another load";
}

TEST_F(ArrivalTest, EffectsOfTheServerBurnOn) {
    ASSERT_TRUE(Tells("is in the world"));
    // The meadow comes again after the crypt, where no effect is expected, so the test also sees
    // the effect return.
    for (const Map map : {sample::Meadow, sample::Quarry, sample::Crypt, sample::Meadow}) {
        GoTo(map);
        ClientLogic::PDReqObjBaseInfoResult info;
        info.ObjID = ClientLogic::LogicPlayer().GetObjID();
        info.EffectIDList.Add(1);
        Hear(info);
        Play(0.1f);
        EXPECT_EQ(!!Man::Effect()->GetEffectByID(3003), map != sample::Crypt) << map;
    }
}

// The same player and the same effect are announced twice, with a second between. The second
// announcement must neither drop the effect nor leave the player without it.
TEST_F(ArrivalTest, EffectsOfOthersBurnOnWhenTheyAreToldOfAgain) {
    constexpr int Friend = 4712;
    ASSERT_TRUE(Tells("is in the world"));
    RunScript("LuaInterfaces.SystemInterface.SetShowOthersSkill(true)");
    ClientLogic::PDNewPlayer player;
    player.CharGUID = Friend;
    // He stands where the hero stands, so that he is near enough to be shown.
    player.Pos = player.BaseInfo.DestPos = ClientLogic::LogicPlayer().GetPos();
    player.BaseInfo.ObjID = Friend;
    player.BaseInfo.ModelID = 1;
    ClientLogic::PDReqObjBaseInfoResult info;
    info.ObjID = Friend;
    info.EffectIDList.Add(1);
    for (int times = 0; times < 2; ++times) {
        Hear(player);
        Hear(info);
        Play(1);
        EXPECT_TRUE(Man::Effect()->GetEffectByID(3003)) << times;
    }
}

TEST_F(ArrivalTest, WhoeverLogsInAfterAKickBeginsAfresh) {
    ASSERT_TRUE(Tells("is in the world"));
    // The fatal check in this function ends the function and not the test. The size of 1 is what
    // matters on the second call: a line kept from the first login would make it 2.
    const auto leaveALine = [&](const char* line) {
        world.Player().Say(line);
        ASSERT_TRUE(Tells(line));
        auto& client = ClientLogic::LogicClient::GetSingleton();
        EXPECT_EQ(client.GetLogicBox().GetLogic<ClientLogic::ChatLogic>()->GetChatList().size(), 1u) << line;
        client.GetGraphicInterface().OnServerError(ClientLogic::ERR_ACCOUNT_KICKED_BY_OTHER, "");
        world.Game()->DropConnections();
    };
    leaveALine("who is there?");
    RunScript(R"(
        local logIn, password = LogIn, LuaInterfaces.SystemInterface.GetPWD('other')
        LogIn = function() logIn('other', password) end
        On(Event.UI_EVENT_PLAYER_ENTER_SCENE, function(map, isChange) Say('Comes from a scene: ' .. tostring(isChange)) end)
        )");
    ASSERT_TRUE(Tells("Characters: none yet") && Tells("Comes from a scene: false") && Tells("is in the world"));
    leaveALine("nobody else");
}

TEST_F(ArrivalTest, ARestartLeavesNobodyBehind) {
    ASSERT_TRUE(Tells("is in the world"));
    for (const Map map : {sample::Meadow, sample::Crypt}) {
        GoTo(map);
        RunScript("LuaInterfaces.SystemInterface.ReStartMgr(true, true)");
        Step();
        std::size_t leftBehind = 0;
        // Looks in each frame, from the one after the restart until the server no longer counts
        // the player, and adds up whoever is still there. The sum has to stay 0, so somebody who
        // is seen in a single frame is enough to fail.
        PlayWhile([&] {
            leftBehind += Client::CharacterManager::Instance().GetCharacters().size() + Man::Roles()->Roles().size();
            return !IsOnTheWay();
        });
        EXPECT_EQ(leftBehind, 0u) << map;
        EXPECT_FALSE(Client::CharacterManager::Instance().GetMainPlayer());
        PlayWhile([&] { return IsOnTheWay(); });
    }
}

TEST_F(ArrivalTest, ALateAnswerOfTheUpdateServerStopsNobody) {
    ASSERT_TRUE(Tells("is in the world"));
    // The loading screen of the arrival has to be gone first, or the last checks would take it for
    // one that the answer brought.
    PlayWhile([] { return sample::Hands::See("LoadingPanel"); });
    const auto answers = [&] {
        return std::ranges::count_if(log.Texts(),
                                     [](const auto& text) { return text.starts_with("LocalResVersion: "); });
    };
    const auto before = answers();
    base::Deref(AppFacade::Instance().GameMgr()).GameReturnCheckUpdate(false, false); // as at the login
    PlayWhile([&] {
        // The answer arrives in real time while the frames are stepped as fast as they can be.
        // Without the pause the 1800 frames could be over before it is there.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return answers() == before;
    });
    for (int frame = 0; frame < 10; ++frame) {
        EXPECT_FALSE(sample::Hands::See("LoadingPanel"));
        Step();
    }
}

// The time that passes while the app is paused must not count as idleness. The second half lets
// the same time pass with the app in front and expects the screen to be dimmed, which proves that
// it was long enough.
TEST_F(ArrivalTest, WhoeverComesBackToTheAppFindsItLit) {
    ASSERT_TRUE(Tells("is in the world"));
    engine::Frame::SetPaused(true);
    base::Clock::Advance(180'000);
    engine::Frame::SetPaused(false);
    Step();
    EXPECT_FALSE(SystemSetting::Instance().IsSavePower());
    base::Clock::Advance(180'000);
    Step();
    EXPECT_TRUE(SystemSetting::Instance().IsSavePower());
}

TEST_F(ArrivalTest, AMonsterThatFloatsDoesSoAlsoForWhoeverComesLate) {
    constexpr int Floats = 10;
    constexpr std::uint32_t Boar = 2; // the one that can be seen from the arrival
    // Ties action 10 of the boar to the entry 2950, which the next change puts into the table of
    // actions.
    Change("Tables/Client/CharacterModel.txt", "boar\t1003\t\t", "boar\t1003\t\t10=2950;");
    Change("Tables/Client/Actions.txt", "2901\t", "2950\tfloat\t108\t1\t1\t0\t0\t0=1500\n2901\t");
    Install();
    ASSERT_TRUE(Tells("Entering map 1"));
    // Catches the time in which the logic knows of the boar but the map isn't there yet. The
    // message about its action has to come now, so that the figure is made only after the action
    // is over.
    PlayWhile([&] { return !ClientLogic::LogicObjects().GetObjMap().Contains(Boar); });
    ClientLogic::PDMonsterModelInfo looks;
    looks.ObjID = Boar;
    looks.ActionInfo.ActionID = Floats;
    looks.ActionInfo.ElaspedTick = 5000; // of an action that lasts a second
    Hear(looks);
    Arrive(Map::Meadow);
    Play(0.5f);
    const auto* character = Client::CharacterManager::Instance().FindChar(Boar);
    ASSERT_TRUE(character);
    // The table says 1500, which comes out as 1.5 in the scene. A boar whose action was skipped
    // because it was long over would stand at the ground.
    EXPECT_NEAR(character->BoundAvatar()->GetPosition().y, 1.5f, 0.05f);
}

TEST_F(ArrivalTest, NamesFloatCloseAboveHeadsAndFiguresStandInTheirPanels) {
    ASSERT_TRUE(Tells("is in the world"));
    Play(2);
    int names = 0;
    for (const Client::Character* character : Client::CharacterManager::Instance().GetCharacters()) {
        const RoleHeadPanel* plate = character->HeadPanel();
        if (!plate) continue;
        ++names;
        const float head = base::Deref(character->BoundAvatar()->Bone().HeadBone()).Position().y;
        // The plate may float from 0.4 to 1.6 units above the bone of the head.
        EXPECT_NEAR(plate->GetNode()->Position().y - head, 1, 0.6f) << character->GetUniqueID();
    }
    // Characters without a plate are passed over, so this makes sure that the loop has checked
    // some.
    EXPECT_GE(names, 2);

    UICharacters& figures = PanelManager::Current()->Characters();
    engine::Node* panel = engine::Node::Create("Panel", PanelManager::Current()->MiddleParent());
    const auto hero = figures.LinkUIRole(1, UICharacters::NoID, panel);
    Play(0.5f);
    EXPECT_EQ(base::Deref(figures.FindUIRole(hero)).BoundAvatar()->GetTrans()->LocalPosition(), base::Vec3::Zero);
}

TEST_F(ArrivalTest, ACrowdHidesPlayersWithTheirLanterns) {
    constexpr int Friend = 4712;
    ASSERT_TRUE(Tells("is in the world"));
    ClientLogic::PDNewPlayer player;
    player.CharGUID = Friend;
    player.Pos = player.BaseInfo.DestPos = ClientLogic::LogicPlayer().GetPos();
    player.BaseInfo.ObjID = Friend;
    player.BaseInfo.ModelID = 1;
    Hear(player);
    // Unless the player wants to see what others do, only a body that was in memory already brings its lantern along.
    SystemSetting::Instance().SetShowOthersSkill(true);
    auto& characters = Client::CharacterManager::Instance();
    // The last turn shows the player again, as a lantern that was switched off has to come back
    // with its body.
    for (const bool isHidden : {false, true, false}) {
        characters.SetPlayerViewCount(isHidden ? 0 : 5);
        Play(1);
        const auto& body = base::Deref(characters.FindChar(Friend)->BoundAvatar()->GetTrans());
        const auto parts = body.AllBelow<engine::Renderer>(true);
        const auto lantern =
            std::ranges::find(parts, "Lantern", [](const auto* part) { return part->GetNode()->Name(); });
        // The lantern is dereferenced below, so a body without one ends the test here.
        ASSERT_NE(lantern, parts.end());
        EXPECT_EQ((*lantern)->IsEnabled(), !isHidden);
    }
}

} // namespace
