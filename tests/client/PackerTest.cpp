/*
 * Copies the sample world into a temporary folder for each test, changes something in the copy and
 * checks what the packer says to it. MistakeTest runs once per row of the table Mistakes: it
 * changes one file, packs, and looks for the row's message right behind the path of that file. The
 * other tests cover a map that no table knows, changes that must be accepted, and the contents of
 * the finished package. The tests share no files with one another, but within a test the order
 * counts: a change is noticed only by a packing that comes after it.
 */
#include "sample/Packer.h"

#include "base/Statics.h"
#include "base/Text.h"
#include "client/Program.h"
#include "client/Register.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Frame.h"
#include "resources/storage/GameConfig.h"
#include "support/base/TempFolder.h"

#include <gtest/gtest.h>

namespace {

/// A mistake in the sample's world, made on purpose.
struct Mistake {
    // Googletest makes it part of the test's name, so within the table it has to be unique and
    // made of letters, digits or underscores. Tests that build a Mistake on the spot leave it
    // empty, since Change does not read it.
    const char* name;
    // Relative to the world and written with forward slashes. MistakeTest looks for this very text
    // in each line that the packer tells.
    const char* file;
    // Matched literally, with its tabs and quotes. Where a text occurs more than once in the file,
    // only the first place is changed, so it has to be long enough to mean the right one.
    const char *from, *to; // a text in it, and what takes its place; "" adds the other at the end
    // Joined to the path without a gap, hence the leading ": " or ",line". An empty one asks only
    // that the path is told.
    const char* told;      // behind the file's path

    // Googletest finds this friend through the type of its argument when it reports a parameter.
    // Without it, a failure would show the bytes of the struct.
    friend void PrintTo(const Mistake& mistake, std::ostream* out) { *out << mistake.name; }
};

class PackerTest : public testing::Test {
protected:
    // The path is relative, so the tests have to be started in the directory that holds
    // sample/world; elsewhere the copy throws and the test fails. The members are complete before
    // this body runs, so world can be used here.
    PackerTest() {
        std::filesystem::copy("sample/world", world, std::filesystem::copy_options::recursive);
        RegisterClient();
    }
    // The body of a destructor runs before the members are destroyed, so root still exists while
    // the statics are reset.
    ~PackerTest() override { base::Statics::Reset(); }

    // The package lies beside the world and not in it, so that what one packing writes never
    // counts as a source of the next. The empty last argument stands for a build without settings
    // of its own.
    void Pack() const { sample::MakePackage(world, root / "package", "http://localhost/", ""); }
    /// The mistakes that end the packing.
    std::string Told() const {
        // Turns the exception into text that a test can compare. Something thrown that is no
        // std::exception passes through and fails the test.
        try {
            Pack();
        } catch (const std::exception& error) {
            return error.what();
        }
        // The packing went through. The tests for accepted worlds compare with this empty text.
        return "";
    }
    // A fatal assertion needs a method that returns void, and it leaves just this method. A caller
    // that must not go on after a failed change has to check for that, as IsToldWithItsFile does.
    void Change(const Mistake& mistake) const {
        const base::Path file = world / mistake.file;
        // A file that gives no content counts as empty. An empty from is found at 0 even there, so
        // a row such as UnlistedTable can write a file that was not there before, while a row with
        // a text to replace fails at the next line.
        const std::string content = base::ReadFile(file).value_or(""), from = mistake.from;
        ASSERT_TRUE(content.find(from) != std::string::npos) << mistake.file;
        // Puts the new text between what stands before the first match and what stands behind it.
        // With from "crypt\t2", which has 7 characters, the rest starts 7 behind the match, so a
        // line ending in "crypt\t2" ends in "crypt\t22" and later matches stay as they are.
        ASSERT_TRUE(base::WriteFile(file, from.empty() ? content + mistake.to
                                                       : content.substr(0, content.find(from)) + mistake.to +
                                                             content.substr(content.find(from) + from.size())));
    }

    // Has to be declared before world, because members are initialised in the order of their
    // declaration and world is made from it.
    TempFolder root;
    const base::Path world = root / "world";
};

// Adds the parameter to the fixture in a class of its own, so that the plain tests of PackerTest
// need none.
class MistakeTest : public PackerTest, public testing::WithParamInterface<Mistake> {};

TEST_P(MistakeTest, IsToldWithItsFile) {
    // Without this check a row whose text is no longer in the sample would go on to pack an
    // unchanged world, and a second, misleading failure would hide the cause.
    ASSERT_NO_FATAL_FAILURE(Change(GetParam()));
    const std::string told = Told();
    // The row NameOfAColumn, for example, looks for the full path of UIRes.txt followed by ":
    // there is no column ResId". More text may follow. If the packer overlooks the mistake, told
    // is empty and the search fails here too.
    EXPECT_NE(told.find((world / GetParam().file).string() + GetParam().told), std::string::npos) << told;
    // One mistake must not draw messages about other files after it, so a line that does not name
    // the changed file is a failure even if the expected message is there.
    for (const std::string& line : base::SplitLines(told))
        EXPECT_NE(line.find(GetParam().file), std::string::npos) << "and only with that: " << line;
}

// Files that several rows change, relative to the world like the paths written out in the rows.
constexpr const char *Hero = "Resources/Models/1001-Hero.Node.json", *Roles = "Local/RoleBaseConfig.json",
                     *Skills = "Local/SkillConfig.json", *Panels = "Tables/Client/UIRes.txt",
                     *Level = "Local/CheckpointConfig.json";

// Each row gets a fresh copy, so mistakes never add up. Many messages repeat numbers of the
// sample: ",line:18" or ":71:" shifts when a line is added above it, and "(0 and 1)" in
// ListOfStages compares the removed effectPlay with an animationName of one entry. Places are told
// as x and z without the height, so [10, 0, 58] becomes (10, 58). To insert a table row, as
// StoneIntoAWall does, the new text ends with the matched one, which keeps the old row whole.
constexpr Mistake Mistakes[] = {
    {"RepeatedKey", Panels, "", "101\tFriendsPanel\t9003\t3\t0\t1\t1\t1\t10\t1\n", ",line:18,key:101"},
    {"CellThatDoesNotConvert", Panels, "\t9003\t", "\tninety\t", "----"},
    {"MissingCell", Panels, "102\tHudPanel\t", "102\t", ",line is:6"},
    {"UnknownTypeOfColumn", Panels, "STRING", "TEXT", ""},
    {"NameOfAColumn", Panels, "ResId", "ResID", ": there is no column ResId"},
    {"UnlistedTable", "Tables/Client/Friends.txt", "", "INT\nID\n.\n1\n", ": missing in Client/TableConfig.txt"},

    {"MissingComma", Hero, "\"loop\": true}},", "\"loop\": true}}",
     ": [json.exception.parse_error.101] parse error at line 5"},
    {"UnknownClass", Hero, "CharacterController", "Charactercontroller", ": Hero: unknown class Charactercontroller"},
    {"UnknownMember", Hero, "\"radius\"", "\"width\"", ": Hero, CharacterController, width: there is no such member"},
    {"UnknownKind", "Resources/Sounds/4007-Bell.AudioClp.json", "", "{}", ": there are no assets of that kind"},
    {"BuiltInPanel", "BuiltIn/UI/Default/Panel/WaitingPanel.Node.json", "\"WaitingPanel\"}", "\"WaitPanel\"}",
     ": WaitingPanel: unknown class WaitPanel"},
    {"NoId", "Resources/Sounds/Bell.AudioClip.json", "", "{}", ""},
    {"ClassInAScene", "Maps/3-Crypt/Scene.json", "MobSpawnTrigger", "MobSpawner",
     ": Scene.Node.json: Guards: unknown class MobSpawner"},

    {"MemberOfALocalTable", Roles, "\"AttackID\"", "\"AtackID\"",
     ": RoleBaseConfig: dataList: 1: AtackID: there is no such member"},
    {"RowUnderAnOldKey", "Local/AttributeConfig.json", "\"12\": {", "\"11\": {", ": 11 stands twice in one object"},
    {"ScriptOfAnotherRow", Skills, "\"scriptType\": \"SkillAreaAttack\"", "\"scriptType\": \"SkillRush\"",
     ": data, 1101: SkillRush: the row is no SkillRushData"},
    {"NameOfALocalTable", "Local/RoleConfig.json", "", "{}", ""},
    {"ModelOfARole", Roles, "\"mModel\": 1011", "\"mModel\": 1099", ": dataList, 11: there is no 1099 in Resources"},
    {"BodyOfARole", Roles, "\"mModel\": 1011", "\"mModel\": 1101",
     ": dataList, 11, mModel: there is no 1101 in the models whose RoleModelInfo has a controller"},
    {"AI", Roles, "\"AIRule\": 11", "\"AIRule\": 99", ": dataList, 11, AIRule: there is no 99 in AIConfigX.data"},
    {"Attributes", Roles, "\"InitAttrID\": 11", "\"InitAttrID\": 99", ": dataList, 11, InitAttrID: there is no 99"},
    {"Skill", Roles, "[2101]", "[2101, 2199]", ": dataList, 11, AttackID: there is no 2199 in SkillConfig.baseData"},
    {"KeyThatIsNotTheId", "Local/AIConfigX.json", "\"id\": 11", "\"id\": 10", ": data, 11: its id is 10"},
    {"RoleOfASpawner", "Maps/3-Crypt/Scene.json", "\"RoleStaticID\": 12", "\"RoleStaticID\": 99",
     ": RoleStaticID: there is no 99 in RoleBaseConfig"},
    {"MessageOfAScene", "Maps/3-Crypt/Scene.json", "Mission(2)", "Missoin(2)", ": Missoin(2): there is no such event"},
    {"MessageOfALevelScript", Level, "MapCopy(2)", "MapCpoy(2)", ": MapCpoy(2): there is no such event"},
    {"ReceiverOfAMessage", "Maps/3-Crypt/Scene.json", "MarkObj(10", "MarkObj(19",
     ": MarkObj(19,SetActive,0): there is no MarkSceneObject with the ID 19 in map 3"},
    {"OperationOfAMessage", "Maps/3-Crypt/Scene.json", "SetActive", "SetActiv",
     ": MarkObj(10,SetActiv,0): Door takes no SetActiv"},
    {"CheckpointOfAMessage", "Maps/3-Crypt/Scene.json", "Stage(3", "Stage(9",
     ": Stage(9,Active): there is no checkpoint with the ID 9 in map 3"},
    {"WaveOfALevelScript", Level, "SceneObject(2", "SceneObject(9",
     ": SceneObject(9,Active): there is no SceneObject with the ID 9 in map 3"},
    {"TriggerOfALevelScript", Level, "\"trigger\": 12", "\"trigger\": 19",
     ": trigger: there is no MarkSceneObject with the ID 19 in map 3"},
    {"KindOfACheckpoint", Level, "\"cpType\": \"CheckpointTriggerAction", "\"cpType\": \"CheckpointTriggerActon",
     ": Waking, cpType: there is no checkpoint CheckpointTriggerActon"},
    {"RowOfACheckpoint", Level, "\"cpType\": \"CheckpointTriggerAction", "\"cpType\": \"CheckpointTriggerDie",
     ": Waking: its class is none of a CheckpointTriggerDie"},
    {"PlatformOfALift", Level, "\"dianti\": 11", "\"dianti\": 19",
     ": Lift, dianti: there is no MarkSceneObject with the ID 19 in map 5"},
    {"WayOfALift", Level, "\"pointID\": 1", "\"pointID\": 9",
     ": Lift, pointID: there is no 9 in ScenePointConfig.data"},
    {"LiftWithoutAWay", Level, "\"pointID\": 1, ", "", ": Lift, pointID: there is no 0 in ScenePointConfig.data"},
    {"AIInAMessage", Level, "SceneObject(5,Active)", "AI(41,111)", ": AI(41,111): there is no 111 in AIConfigX.data"},
    {"MessageWithoutAnOperation", "Maps/3-Crypt/Scene.json", "Stage(3,Active)", "Stage(3)",
     ": Stage(3): it names no operation, such as Active"},
    {"MessageWithoutBrackets", "Maps/3-Crypt/Scene.json", "Stage(3,Active)", "Stage",
     ": Stage: it names no operation, such as Active"},
    {"VictoryThatIsNone", Level, "MapCopy(2)", "MapCopy(3)",
     ": MapCopy(3): only MapCopy(2) and MapCopy(4) are the victory"},
    {"LineInAMessage", Level, "Mission_Chat(3", "Mission_Chat(9",
     ": Mission_Chat(9,0.5): there is no 9 in ChatStoryConfig.dataList"},
    {"SecondWaveOfAnId", "Maps/3-Crypt/Scene.json", "{\"ID\": 2,", "{\"ID\": 1,", ": Throne has the ID 1 of Guards"},
    {"WaveOfAStory", "Local/StoryConfig.json", "SceneObject(1", "SceneObject(9",
     ": SceneObject(9,Active): there is no SceneObject with the ID 9 in any map"},
    {"LineOfAStory", "Local/StoryConfig.json", "\"int_0\": 1,", "\"int_0\": 9,",
     ": StoryIdList, 2, int_0: there is no 9 in ChatStoryConfig.dataList"},
    {"FlightOfAStory", "Local/StoryConfig.json", "-5339352", "-5339353",
     ": StoryIdList, 1001101, int_0: there is no -5339353 in GoPathConfig.dataList"},
    {"TextOfALine", "Local/ChatStoryConfig.json", "\"sNextIDs\": \"2\"", "\"sNextIDs\": \"9\"",
     ": dataList, 1, sNextIDs: there is no 9 in ChatStoryConfig.dataList"},
    {"MissingText", "Local/LangConfig.json", "[1, 2, 3, 4]", "[1, 2, 3, 4, 5]",
     ": value is shorter than key (4 and 5)"},
    {"GuideAfterAGuide", "Local/WizardConfig.json", "\"nextID\": 10001", "\"nextID\": 10009",
     ": mWizard, 10000, nextID: there is no 10009 in WizardConfig.mWizard"},
    {"StepsOfAGuide", "Local/WizardConfig.json", "\"wizardID\": 1", "\"wizardID\": 7",
     ": mWizard, 10000, wizardID: there is no 7 in WizardConfig.mContent"},
    {"WidgetOfAGuide", "Local/WizardConfig.json", "HudPanel,Quest,", "HudPanel,Qest,",
     ": Show(ui=HudPanel,Qest,Quest;delay=20): no script names a widget Qest by AddGameObject"},
    {"PanelOfAGuide", "Local/WizardConfig.json", "HudPanel,Quest,", "HudPannel,Quest,",
     ": Show(ui=HudPannel,Quest,Quest;delay=20): there is no panel HudPannel in the table UIRes"},
    {"SpawnerWithoutPlaces", "Maps/3-Crypt/Scene.json", ",\n  \"children\": [{\"name\": \"1\"}]", "",
     ": Throne: its monsters have no place, as a child would be"},
    {"SpawnerWithoutRoles", "Maps/3-Crypt/Scene.json", ", \"MobRoles\": [{\"RoleStaticID\": 13}]", "",
     ": Throne: it has no MobRoles, so nobody comes"},
    {"SpawnerOfNobody", "Maps/3-Crypt/Scene.json", "{\"RoleStaticID\": 13}", "{\"MaxCount\": 1}",
     ": Throne: one of its MobRoles has no RoleStaticID from 10 on, so nobody comes"},
    {"SpawnerInAWall", "Maps/3-Crypt/Scene.json", "[10, 0, 38]", "[10, 0, 58]",
     ": Throne/1: in map 3, (10, 58) lies in a wall"},
    {"SkillOfAnAI", "Local/AIConfigX.json", "\"buffid\"", "\"explodeSkill\": [2399], \"buffid\"",
     ": data, 13, explodeSkill: there is no 2399 in SkillConfig.baseData"},
    {"AttackOfAnAI", "Local/AIConfigX.json", "\"class\": \"AIEnemyJZData\", \"id\": 11, \"scriptType\": \"AIEnemyJZ\"",
     "\"class\": \"AIEnemyWithOneRushSkillData\", \"id\": 11, \"scriptType\": \"AIEnemyWithOneRushSkill\", "
     "\"attackID\": 2199",
     ": data, 11, attackID: there is no 2199 in SkillConfig.baseData"},
    {"PlaceOfAPath", "Tables/Public/Path.txt", "3;0;12", "3,0,12", ": 4, PosSet0: a place is written 3;0;20"},
    {"MapOfAPath", "Tables/Public/Path.txt", "crypt\t2", "crypt\t", ": 5, MapID: it lies in no map"},
    {"DoorIntoAWall", "Tables/Public/Transmission.txt", "3\t5\t3\t2", "3\t5\t60\t2",
     ": 3, DestX, DestZ: in map 3, (5, 60) lies in a wall"},
    {"DoorBesideTheRoutes", "Tables/Public/MapConnect.txt", "1|3", "1",
     ": 2: 3 is missing, where door 3 leads, so no auto-route takes it"},
    {"StoneIntoAWall", "Tables/Public/Transmission.txt", "3\t0\t5\t3", "4\t1\t1\t3\t5\t60\t2\n3\t0\t5\t3",
     ": 4, DestX, DestZ: in map 3, (5, 60) lies in a wall"},
    {"StoneToNowhere", "Tables/Public/Transmission.txt", "3\t0\t5\t3", "4\t1\t1\t33\t5\t3\t2\n3\t0\t5\t3",
     ": 4, MapID: there is no 33 in Scene"},
    {"DoorToNowhere", "Tables/Public/Transmission.txt", "3\t5\t3\t2", "33\t5\t3\t2",
     ": 3, MapID: there is no 33 in Scene"},
    {"PathToNowhere", "Tables/Public/Path.txt", "crypt\t2", "crypt\t22", ": 5, MapID: there is no 22 in Scene"},
    {"EventOfAQuest", "Tables/Public/Quest.txt", "12(2)", "112(2)", ": 1, HookEvent: there is no event 112"},
    {"MonsterOfAQuest", "Tables/Public/Quest.txt", "12(2)", "12(22)", ": 1, HookEvent: there is no 22 in Monster"},
    {"QuestForNobody", "Tables/Public/Quest.txt", "12(2)", "12", ": 1, HookEvent: 12 needs a row of Monster"},
    {"GoalOfAQuest", "Tables/Public/Quest.txt", "1=12(2)", "12(2)",
     ": 1, HookEvent: HookEventFunc or SubmitCheck has no counter for 12"},
    {"ModelOfAMonster", "Tables/Public/Monster.txt", "0.8\t-1\t3", "0.8\t-1\t33",
     ": 2, ModelID: there is no 33 in CharacterModel"},
    {"ResourceOfAPanel", Panels, "9003", "9099", ": 102, ResId: there is no 9099 in Resources"},
    {"UnusedLevelScript", Level, "[{\"mapID\"", "[{\"mapID\": 4}, {\"mapID\"",
     ": dataList, 4, mapID: there is no 4 in OtherConfig.StageMap"},
    {"ClipOfASkill", Skills, "\"heavy_blow\"", "\"heavi_blow\"", ": heavi_blow: no model has that clip"},
    {"ClipOfAnAction", "Tables/Client/Actions.txt", "0=attack", "0=atack", ": atack: no model has that clip"},
    {"ListOfStages", Skills, "\"effectPlay\": [0], ", "",
     ": data, 1203: effectPlay is shorter than animationName (0 and 1)"},
    {"ListOfHits", Skills, "\"hitShakeID\": [0, 0]", "\"hitShakeID\": [0]",
     ": data, 1102: hitShakeID is shorter than attackTime (1 and 2)"},

    {"TableOfAMap", "Tables/Client/Scene.txt", "=2_path", "=2_way", ": 2, ClientFiles: there is no table 2_way"},
    {"ForgottenTableOfAMap", "Tables/Client/Scene.txt", ";Trigger=1_trigger", "",
     ": 1, ClientFiles: Trigger=1_trigger is missing"},
    {"RowInATableOfAMap", "Maps/1-Meadow/Trigger.txt", "1\t1\t", "1\t9\t",
     ": 1, TemplateID: there is no 9 in AreaTrigger"},
    {"StartInAWall", "Tables/Client/Scene.txt", "5.5\t0\t3.5", "55\t0\t3.5", ": 3: in map 3, (55, 3.5) lies in a wall"},
    {"StartInAHill", "Tables/Client/Scene.txt", "5.5\t0\t2.5", "5.5\t0\t12.5",
     ": 5: in map 5, (5.5, 12.5) lies in a hill at that height"},
    {"EffectOfAnAction", "Tables/Client/Actions.txt", "0=3001", "0=3099", ": 2101: there is no 3099 in Resources"},
    {"ScriptOfAPatch", "Patch/Lua/News/Today.lua", "return", "return return", ":2:"},
    {"SyntaxOfAScript", "Lua/Screens/Bag.lua", "function Bag:Refresh()", "function Bag:Refresh(", ":"},
    {"Panel", "Lua/Screens/Bag.lua", "'BagPanel'", "'BagPannel'", ":6: there is no panel BagPannel in the table UIRes"},
    {"ForgottenScreen", "Lua/Screens/Friends.lua", "", "Friends = Screen.New('BagPanel')", ": no script loads it"},
    {"Button", "Lua/Screens/Hud.lua", "Settings = Settings}", "Settings = Settings, Friends = Bag}",
     ":71: HudPanel has no button Friends"},
    {"Text", "Lua/Screens/Hud.lua", "'QuestText'", "'QuestTxt'", ":86: HudPanel has no text QuestTxt"},
    {"Facade", "Lua/Screens/Bag.lua", "LuaInterfaces.Item", "LuaInterfaces.Items",
     ":1: there is no facade ItemsInterface"},
    {"Function", "Lua/Screens/Hud.lua", "Quest.FinshQuest", "Quest.FinishQuest",
     ":40: there is no QuestInterface.FinishQuest"},
    {"Event", "Lua/Screens/Chat.lua", "UI_EVENT_CHAT_UPDATE", "UI_EVENT_CHAT_UPDATED",
     ":24: there is no event UI_EVENT_CHAT_UPDATED"},
};

// The lambda names each test after its row, so a single one can be chosen with a filter such as
// InTheWorld/MistakeTest.IsToldWithItsFile/RepeatedKey.
INSTANTIATE_TEST_SUITE_P(InTheWorld, MistakeTest, testing::ValuesIn(Mistakes),
                         [](const auto& info) { return std::string(info.param.name); });

// The message names the folder of the map and not the file written, which is why this case cannot
// be a row of Mistakes.
TEST_F(PackerTest, TellsOfAMapWithoutARow) {
    // An empty list is valid JSON, so the missing row of map 7 is the one thing left to tell. The
    // comparison below takes the whole text and allows no second message.
    ASSERT_TRUE(base::WriteFile(world / "Maps/7-Cave/Scene.json", "[]"));
    EXPECT_EQ(Told(), (world / "Maps/7-Cave").string() + ": MapID: there is no 7 in Scene");
}

// Uses the version as a measure: it has to stay the same, so the stray files must neither be read
// as sources nor count as a change of them.
TEST_F(PackerTest, PassesOverWhatAnOpenEditorLeaves) {
    const auto version = [&] { return base::ReadFile(root / "package/StreamingAssets/Android/AppVersion.txt"); };
    Pack();
    // Has to be read before the files are added, because Told packs into the same folder and
    // writes the version again.
    const auto before = version();
    // The names cover a leading dot, a trailing ~, the signs # around a name, and an ordinary name
    // inside a hidden folder. The content is neither JSON nor Lua, so reading one of the JSON
    // files or scripts as a source would end the packing.
    for (const char* name : {"Local/.RoleBaseConfig.json.swp", "Maps/.DS_Store", "Maps/3-Crypt/Scene.json~",
                             "Tables/Client/.Scene.txt.swp", "Resources/.history/1001-Hero.Node.json",
                             "Lua/Screens/.#Bag.lua", "Lua/Screens/#Bag.lua#"})
        ASSERT_TRUE(base::WriteFile(world / name, "half a line ("));
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(version(), before);
}

// Calls MakePackage itself, because Pack passes no settings. They are given as NAME=value, one to
// a line; VERSION ends up in AppVersion.txt, and the others are asked of the client once it has
// started from the package.
TEST_F(PackerTest, ABuildHasTheUsualSettingsBesideItsOwn) {
    sample::MakePackage(world, root / "package", "http://localhost/", "PASSWORD_SALT=mine\nVERSION=1.4.0");
    EXPECT_EQ(base::ReadFile(root / "package/StreamingAssets/Android/AppVersion.txt"), "1.4.0");
    ASSERT_TRUE(StartProgram({.package = root / "package", .storage = root / "storage"}));
    engine::Frame::Step();
    EXPECT_EQ(GameConfig::BuildSetting("PASSWORD_SALT"), "mine");
    // This one is not given above, so any value at all shows that the given settings are added to
    // the usual ones instead of replacing them.
    EXPECT_NE(GameConfig::BuildSetting("GUEST_PASSWORD"), "");
}

// A list of stages that is too short is normally told, as the row ListOfStages shows with
// effectPlay. Here the skill gets another script, for which an empty shakePlay has to pass.
TEST_F(PackerTest, AsksADashForNoShakes) {
    // Change reads only the file and the two texts, so name and told stay empty.
    const auto change = [&](const char* from, const char* to) { Change({"", Skills, from, to, ""}); };
    // Class and scriptType have to change together: the row ScriptOfAnotherRow shows that a script
    // whose data class does not fit is a mistake of its own.
    change(R"("class": "SkillNormalOnceAttackData", "id": 1203, "scriptType": "SkillNormalOnceAttack")",
           R"("class": "SkillShanXianTuXiData", "id": 1203, "scriptType": "SkillShanXianTuXi")");
    change(R"("shakePlay": [0])", R"("shakePlay": [])");
    EXPECT_NO_THROW(Pack());
}

// Adds row 4 in front of row 3. Read like the row of StoneIntoAWall, where 3, 5, 60 is told as map
// 3, (5, 60), its 1, 6, 6 means the place (6, 6) in map 1.
TEST_F(PackerTest, ADoorMayLeadElsewhereInItsMap) {
    Change({"", "Tables/Public/Transmission.txt", "3\t0\t5\t3", "4\t0\t3\t1\t6\t6\t2\n3\t0\t5\t3", ""});
    EXPECT_EQ(Told(), "");
}

// The same row as in StoneIntoAWall but with 3 instead of 60, so that it leads to a free place,
// (5, 3) in map 3. MapConnect.txt is left as it is.
TEST_F(PackerTest, AStoneMayLeadToAnyMap) {
    Change({"", "Tables/Public/Transmission.txt", "3\t0\t5\t3", "4\t1\t1\t3\t5\t3\t2\n3\t0\t5\t3", ""});
    EXPECT_EQ(Told(), "");
}

// The counterpart of the row AIInAMessage, where AI(41,111) is told because AIConfigX has no 111.
// The numbers -1 and -2 must not be looked up there, and the form with three arguments has to pass
// as well. The old message stays at the end of the list.
TEST_F(PackerTest, MessagesMaySwitchAWillOffAndOn) {
    Change({"", "Local/CheckpointConfig.json", "\"SceneObject(5,Active)\"",
            "\"AI(41,-1)\", \"AI(41,-2)\", \"AI(0,41,3001)\", \"SceneObject(5,Active)\"", ""});
    EXPECT_EQ(Told(), "");
}

// Both entries hook event 12, the first for row 2 of Monster and the second for row 1, and both
// have 1(0) in the next column. The numbers before the equals signs keep them apart.
TEST_F(PackerTest, TwoEventsOfAQuestMayShareACounter) {
    Change({"", "Tables/Public/Quest.txt", "1=12(2)\t1=1(0)", "1=12(2);2=12(1)\t1=1(0);2=1(0)", ""});
    EXPECT_EQ(Told(), "");
}

// Takes the line break from the last row. The row named here has to remain the last of
// TableConfig.txt, or else the next one would be joined to it.
TEST_F(PackerTest, TheLastLineOfATableMayHaveNoEnd) {
    Change({"", "Tables/Client/TableConfig.txt", "StringCheckerContent.txt\t1\t1\t2\t0\n",
            "StringCheckerContent.txt\t1\t1\t2\t0", ""});
    EXPECT_EQ(Told(), "");
}

// Item.Sort stands here only in a comment and in a string, Item.name belongs to a parameter that
// hides the global Item, and the button Sort is asked for in a condition. None of these may be
// told, unlike the plain uses in the rows Function and Button.
TEST_F(PackerTest, ScriptsMayNameWhatIsNotThereAsLongAsTheyDoNotUseIt) {
    // The new text repeats the opening of OnOpen and closes its own if, so the old body follows on
    // as before.
    Change({"", "Lua/Screens/Bag.lua", "function Bag:OnOpen()", R"(--[[ Before:
Item.Sort()
]]
local function Print(Item) Say('Item.Sort: ' .. Item.name) end

function Bag:OnOpen()
    if self.ui:GetButton('Sort') then Print({name = 'sorted'}) end)",
            ""});
    EXPECT_EQ(Told(), "");
}

TEST_F(PackerTest, APatchKeepsTheOtherScriptsOfItsFolders) {
    // Patches one script of a folder that holds others, such as Bag.lua, which the patch itself
    // does not contain.
    ASSERT_TRUE(base::WriteFile(world / "Patch/Lua/Screens/Settings.lua", "Settings = Screen.New('SettingsPanel')"));
    Change({"", "Lua/Main.lua", "'News/Today'", "'News.Today'", ""}); // the other way to write it
    Pack();
    engine::Bundle* scripts = nullptr;
    // Searches the whole tree, so the test does not depend on the folders between UpdateServer and
    // the bundle.
    for (const auto& file : std::filesystem::recursive_directory_iterator(root / "package/UpdateServer"))
        if (file.path().filename() == "Lua_Screens.vexa3d") scripts = engine::Bundle::OpenFile(file.path());
    // Still null if no file had that name, so the test has to stop here before it uses the
    // pointer.
    ASSERT_TRUE(scripts);
    EXPECT_TRUE(scripts->Load<engine::TextAsset>("Bag.lua"));
}

// Packs three times into the same folder: twice from the same sources, which must give the same
// version, and once without the patch, which must give a greater one.
TEST_F(PackerTest, MakesThePackageAnewUnderAVersionOfItsSources) {
    const auto version = [&] { return base::ReadFile(root / "package/StreamingAssets/Android/AppVersion.txt"); };
    const base::Path patch = root / "package/UpdateServer/Android/PatchRecord.txt";
    Pack();
    const auto first = version();
    // Makes sure that there was a version and a patch to begin with; otherwise the last check
    // would hold without proving anything.
    ASSERT_TRUE(first && std::filesystem::exists(patch));
    Pack();
    EXPECT_EQ(version(), first);
    std::filesystem::remove_all(world / "Patch");
    Pack();
    // The versions are compared as the texts in the file, character by character, so a later one
    // has to be greater in that order too.
    EXPECT_GT(version(), first) << "else the client would keep the old patch";
    // The folder still held the record of the earlier packing, so making the package has to remove
    // what no longer belongs to it.
    EXPECT_FALSE(std::filesystem::exists(patch));
}

} // namespace
