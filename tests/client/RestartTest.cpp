/*
 * Begins the scripts anew in a running client and checks what has to be fresh, what has to be
 * waited for and what has to be put back. BeginAnew only asks for the restart, so a test then
 * waits with Tells for the lines that show how far it has come. BeginsAnewWithLate also holds back
 * one table and hands its answers to the test, which calls them when it wants the table to arrive.
 * TearDown demands a log without errors and exceptions from each test.
 */
#include "client/SampleTest.h"
#include "common/framework/Man.h"
#include "engine/voice/VoiceRecordings.h"
#include "logic/config/StringChecker.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/StageManager.h"
#include "resources/storage/DataFiles.h"
#include "resources/tables/LangConfig.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

namespace {

using sample::Station;

/// The scripts begin anew from the world, as after an update.
class RestartTest : public SampleTest {
protected:
    // He does not fight unless a test wants it, so nothing interferes with a restart from the
    // world.
    RestartTest() : SampleTest(Station::Character) { world.Player().Habits().fights = false; }
    void TearDown() override {
        for (const auto type : {base::LogType::Error, base::LogType::Exception})
            EXPECT_EQ(log.Texts(type), std::vector<std::string>());
    }

    static void BeginAnew() { RunScript("LuaInterfaces.SystemInterface.ReStartMgr(true, true)"); }
    /// The player comes next to that map, but gets no farther than to his characters. The answers that bring the table.
    std::vector<std::function<void()>> BeginsAnewWithLate(const std::string& table, sample::Map map) {
        EXPECT_TRUE(Tells("is in the world"));
        std::vector<std::function<void()>> late;
        Com::Res::DataFiles::SetReader([&](const std::string& path, Com::Res::DataFiles::Done done) {
            const base::Path file = root / ("package/StreamingAssets/Android/" + path);
            // Path and callback are copied, because the answer may be called long after the reader
            // has returned.
            const auto answer = [=] { done(base::ReadFile(file)); };
            // With the table Monster, ConfigRes/Monster.dat is kept for later and other files are
            // answered at once. Each request is kept, in case the table is asked for more than
            // once.
            path == "ConfigRes/" + table + ".dat" ? late.push_back(answer) : answer();
        });
        BeginAnew();
        // Has to follow the restart: it steps until nobody is left in a scene on the server, and
        // only then names the next map.
        SampleTest::BeginAnew(map);
        const auto chooses = [] { return Client::StageManager::Instance().GetStageTypeValue() == Client::STAGE_CHAR; };
        EXPECT_TRUE(StepUntil(chooses, 60));
        for (int frame = 0; frame < 100; ++frame) Step();
        // A hundred frames after the characters appeared the game is still loading, so it does
        // wait for the table.
        EXPECT_TRUE(Man::Scene()->IsLoading());
        // The reader refers to the list and the name in this method, so it must be gone before
        // they are. The answers kept in the list own what they need.
        Com::Res::DataFiles::SetReader({});
        return late;
    }
    static std::string Answer(const std::string& expression) {
        return base::Deref(AppFacade::Instance().LuaMgr()).GetLuaState()->RunText("return " + expression).at(0).Print();
    }
    static std::string Skill() {
        // The table is global because Answer reads it in a script of its own.
        RunScript("skill = {} LuaInterfaces.SkillInterface.GetSkillInfo(101, skill)");
        return Answer("skill.name");
    }
    /// The template that the panel is made from.
    std::string SettingsLook() const {
        // The panel may come some frames later, so the callback leaves the name in a global, and
        // the loop below steps until it is filled or a hundred frames have passed.
        RunScript(R"(
            look = ''
            local function onPanel(node) look = node.name end
            LuaHelper.GetPanelManager():CreatePanel('SettingsPanel', UI_LAYER.MIDDLE, onPanel))");
        for (int frame = 0; frame < 100 && Answer("look").empty(); ++frame) Step();
        // Takes only the leading letters: ChatPanel(1) would give ChatPanel.
        return Answer("look:match('^%a*')");
    }
};

TEST_F(RestartTest, BringsNewTablesToEverybody) {
    ASSERT_TRUE(Tells("is in the world"));
    EXPECT_EQ(Skill(), "Strike");
    EXPECT_EQ(Man::Localization().GetString(3), "Who wakes me?");

    Change("Tables/Client/Scene.txt", "The meadow", "The marsh");
    Change("Tables/Public/SkillTemplate.txt", "Strike", "Blow");
    Change("Local/LangConfig.json", "Who wakes me?", "Who is it?");
    Change("Tables/Client/UIRes.txt", "SettingsPanel\t9006", "SettingsPanel\t9005");    // looks like the chat
    Change("Lua/Screens/Settings.lua", "GetSlider('Music')", "GetInputField('Field')"); // which that one has
    // The sources are changed but not installed yet, so the panel still has its old look. This
    // call also makes the old panel known to the client before the restart.
    EXPECT_EQ(SettingsLook(), "SettingsPanel");
    Install();
    BeginAnew();
    ASSERT_TRUE(Tells("is in the world"));
    EXPECT_EQ(Man::Scene()->mapInfo.Name, "The marsh");
    EXPECT_EQ(Skill(), "Blow");
    EXPECT_EQ(Man::Localization().GetString(3), "Who is it?");
    // The name of the panel is the same as before, but the new table leads it to another template.
    EXPECT_EQ(SettingsLook(), "ChatPanel");
}

class LateTableTest : public RestartTest, public testing::WithParamInterface<const char*> {};

TEST_P(LateTableTest, IsThereWhenThePlayerChoosesHisCharacter) {
    const auto tables = BeginsAnewWithLate(GetParam(), sample::Meadow);
    // The player stands before his characters by now, so whatever needs the table has to take it
    // up late.
    for (const auto& answer : tables) answer();
    ASSERT_TRUE(Tells("boar appears"));
    EXPECT_TRUE(StepUntil([] { return Man::Effect()->LiveCount() > 0; }, 5)) << "nobody has his halo";
}

INSTANTIATE_TEST_SUITE_P(OfTheLogicAndOfEffects, LateTableTest, testing::Values("Monster", "EffectConfig"));

TEST_F(RestartTest, WhoLogsInBeforeTheForbiddenWordsAreThereIsFilteredToo) {
    const auto tables = BeginsAnewWithLate("StringCheckerContent", sample::Meadow);
    const auto& filter = ClientLogic::StringChecker::Instance();
    // Without its list the filter lets the word pass. The same filter must refuse it below, once
    // the answers have come, though the login is already over.
    EXPECT_TRUE(filter.Check(ClientLogic::CHK_CHAT_CONT, "Scoundrel!"));
    for (const auto& answer : tables) answer();
    EXPECT_FALSE(filter.Check(ClientLogic::CHK_CHAT_CONT, "Scoundrel!"));
}

TEST_F(RestartTest, DungeonsWaitForTheirTables) {
    const auto tables = BeginsAnewWithLate("CheckpointConfig", sample::Crypt);
    for (const auto& answer : tables) answer();
    ASSERT_TRUE(Tells("A story is told"));

    // Out of a fight.
    world.Player().Habits().fights = true;
    // Waits for a blow, so that the restart comes in the middle of the fight.
    ASSERT_TRUE(Tells(" uses "));
    BeginAnew();
    ASSERT_TRUE(Tells("The scripts run"));
    ASSERT_TRUE(Tells("A story is told"));
}

TEST_F(RestartTest, TheGameIsHeardAfterACutOffRecording) {
    ASSERT_TRUE(Tells("is in the world"));
    // Recording mutes the effects and opens the microphone. Nothing here stops it, so the restart
    // itself has to undo both.
    RunScript("local Chat = LuaInterfaces.ChatInterface Chat.VoiceInit('url', 'id', 'key', false) Chat.StartRecord()");
    EXPECT_EQ(Man::Media()->GetVolumeSetting(SOUND_TYPE::FX), 0);
    EXPECT_TRUE(engine::VoiceRecordings::Get().settings.isMicrophoneOpen);
    BeginAnew();
    ASSERT_TRUE(Tells("The scripts run"));
    EXPECT_GT(Man::Media()->GetVolumeSetting(SOUND_TYPE::FX), 0);
    EXPECT_FALSE(engine::VoiceRecordings::Get().settings.isMicrophoneOpen);
}

TEST_F(RestartTest, NobodyPlaysOnAtTheLogin) {
    ASSERT_TRUE(Tells("is in the world"));
    RunScript("LuaInterfaces.SystemInterface.SetHeadFatiguePanelID(1, 5, 3, 0)");
    BeginAnew();
    ASSERT_TRUE(Tells("The scripts run"));
    // AskPublisher is emptied to keep the client at the login. The number set before the restart
    // must not stand in the way of the new one, 6.
    RunScript("function AskPublisher() end LuaInterfaces.SystemInterface.SetHeadFatiguePanelID(1, 6, 3, 0)");
    EXPECT_EQ(Client::CharacterManager::Instance().GetHeadFatiguePanelID(1), 6);
    sample::Realm& server = world.Game()->World();
    server.SendAllTo(sample::Quarry); // as when his time in a dungeon is over
    for (int frame = 0; frame < 100; ++frame) Step();
    // The order to go to another map comes while he is at the login, and must neither move the
    // client from there nor put him into a scene.
    EXPECT_EQ(Client::StageManager::Instance().GetStageTypeValue(), Client::STAGE_LOGIN);
    EXPECT_EQ(server.PlayersInScene(), 0);
}

TEST_F(RestartTest, BreaksOffTheWayIntoAMap) {
    // The doubling counts break off the loading early and late. Each round first waits until the
    // player is in the world again, so it also shows that the round before left nothing broken.
    for (const int frames : {1, 2, 4, 8, 16}) {
        ASSERT_TRUE(Tells("is in the world"));
        world.Game()->World().SendAllTo(sample::Crypt);
        while (!Man::Scene()->IsLoading()) Step();
        for (int frame = 0; frame < frames; ++frame) Step();
        BeginAnew();
        ASSERT_TRUE(Tells("The scripts run"));
    }
}

} // namespace
