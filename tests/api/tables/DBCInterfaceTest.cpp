/*
 * Exercises the script side of the table configuration: small text tables are added, Lua calls go
 * through DBCInterface, and the printed results are compared with expected strings. The cases move
 * from reading single cells and set entries to finders that search by one key, by several keys or
 * through a second table, and then to values computed from what they find. Scripts share one Lua
 * state within a test, so globals such as D, row, bare and K set by one call are used by later
 * ones. Tables must be added before the call that looks them up.
 */
#include "client/Register.h"
#include "guide/WizardConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "resources/Register.h"
#include "support/game/FacadeTest.h"
#include "support/game/LocalTables.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/story/StoryInfo.h"

namespace {

// Gives every test the Sample table and two rows taken from it, one with all cells filled and one
// with cells that count as empty.
class DBCFacade : public FacadeTest {
protected:
    // In the table text the first line holds the column types, the second the column names, and
    // each further line a row, with - for an empty cell. A set entry is written key=value(extra
    // integers), with entries parted by semicolons. Key 7 occurs twice in row 1, so that tests can
    // tell the first match from a later one.
    DBCFacade() {
        RegisterResources();
        tables.Add("Sample", R"(
            INT INT FLOAT STRING SET
            ID  Big Rate  Text   Set
            1   300 0.5   hello  7=10(4,-1,6);name=1;7=11
            2   255 0     -      -)");
        // These are Lua globals on purpose: every later Run or Expect in a test reaches them
        // without fetching the rows again.
        lua.RunText("D = DBCInterface; row, bare = D.GetTableConf('Sample', 1), D.GetTableConf('Sample', 2)");
    }
};

// Covers the cell readers together with their fallbacks. A missing column or a nil row gives the
// caller's default, or -1 for integers and 0 for floats when none is passed. For strings the two
// differ: a nil row gives an empty string, a missing column gives nil.
TEST_F(DBCFacade, ReadsCellsByNameAndById) {
    // A column may be named by plain text or by what ConvertStringKey makes of it, and both must
    // give the same answers. K is the only thing that changes between the two passes.
    for (const std::string key : {"function(name) return name end", "D.ConvertStringKey"}) {
        Run("K = " + key);
        // Reading 300 as a byte keeps the low eight bits, 300 - 256 = 44. A byte of 255 counts as
        // no value, so bare gives -1, or the default 3 if one is passed. With two entries for key
        // 7, GetConfigSubInt takes the first and returns 10, while GetConfigKeyVals still lists
        // all three in file order.
        Expect({
            {"return D.GetConfigInt(row, K'Big'), D.GetConfigInt(row, K'No'), D.GetConfigInt(nil, K'Big', 5)",
             "300|-1|5"},
            {"return D.GetConfigByte(row, K'Big'), D.GetConfigByte(bare, K'Big'), D.GetConfigByte(bare, K'Big', 3)",
             "44|-1|3"},
            {"return D.GetConfigFloat(row, K'Rate'), D.GetConfigFloat(row, K'No'), D.GetConfigFloat(nil, K'No', 2)",
             "0.5|0|2"},
            {"return D.GetConfigString(row, K'Text'), D.GetConfigString(nil, K'Text'), show(D.GetConfigString(row, "
             "K'No'))",
             "hello||nil"},
            {"return D.GetConfigSubInt(row, K'Set', 7), D.GetConfigSubInt(row, K'Set', 'name'), D.GetConfigSubInt(row, "
             "K'Set', 8), D.GetConfigSubInt(bare, K'Set', 'name', 4)",
             "10|1|-1|4"},
            {"return show{D.GetConfigSubBOOL(row, K'Set', 'name'), D.GetConfigSubBOOL(row, K'Set', 'no'), "
             "D.GetConfigSubBOOL(nil, K'Set', 'no', true)}",
             "{true,false,true}"},
            {"return D.GetConfigFirstDBCIntValue(row, K'Set', 2), D.GetConfigFirstDBCIntValue(bare, K'Set', 2)",
             "10|2"},
            {"return got(D.GetConfigKeyVal, row, K'Set', 7), got(D.GetConfigKeyVal, row, K'Set', 8)",
             "{7,10,false,4,-1,6}|{}"},
            {"return filled(D.GetConfigKeyVal, row, K'Set', 'name')[2], got(D.GetConfigKeyVal, row, K'Set', 7, "
             "'other')",
             "1|{}"},
            {"return filled(D.GetConfigKeyValByValue, row, K'Set', 1)[2], got(D.GetConfigFirstKeyVal, row, K'Set')",
             "name|{7,10,false,4,-1,6}"},
            {"local set = filled(D.GetConfigKeyVals, row, K'Set'); return #set, got(D.GetConfigKeyVal, set[3]), "
             "got(D.GetConfigKeyValKeyStr, set[2]), filled(D.GetConfigKeyValKeyStrEx, set[1])[8]",
             "3|{7,11,false}|{name,1,false}|6"},
        });
    }
    // K still holds D.ConvertStringKey from the last pass. GetTableAllData appends to the list it
    // is given and returns it, so nesting two calls on a table of two rows makes 4. A key of the
    // wrong type, here a boolean, ends in an error that names the method.
    Expect({{"return filled(D.GetConfigFirstKeyValWhole, row, K'Set')[3]", "10"},
            {"local t = filled(D.GetSetValueTable, row, K'Set'); return show(t.DBCKeyValue0.IntArray), "
             "t.DBCKeyValue1.KeyStr, show(t.DBCKeyValue2.IntArray)",
             "{4,-1,6}|name|nil"},
            {"return #D.GetTableAllData('Sample', D.GetTableAllData('Sample', {}))", "4"},
            {"D.GetConfigInt(row, true)", "invalid arguments to method: LuaInterfaces.DBCInterface.GetConfigInt"}});
}

// A hole in a packed set must stay a hole: the entries behind it keep their positions, and readers
// have to step over the gap without failing.
TEST_F(DBCFacade, AFileCanLeaveOutEntriesOfASet) {
    // The middle key 287454020 is 0x11223344, which makes its bytes easy to find in the packed
    // file.
    std::string file = ConfigTables::Pack("Gaps", "INT SET\nID Set\n1 5=1;287454020=0;7=3");
    // The key is stored lowest byte first, hence the search for 44 33 22 11. If nothing is found,
    // start is meaningless too, so the assertion below must come before the replacement.
    const std::size_t key = file.find("\x44\x33\x22\x11"), start = key - 9; // behind what begins the object
    ASSERT_NE(key, file.npos);
    // One byte takes the place of the 31 that held the middle entry, so the file gets shorter
    // while its set still counts three positions.
    file.replace(start, 31, "\x0A"); // nothing in its place
    ClientLogic::LogicClientConfig::Instance()->AddSourceTable("Gaps", file);
    Run("gaps = D.GetTableConf('Gaps', 1)");
    // The Lua list counts from 1 and the DBCKeyValue fields from 0, so the same hole appears as
    // t[2] and as DBCKeyValue1, with key 7 still third in both. Asking for key 0 finds nothing,
    // which shows that the hole isn't taken for an entry with key 0.
    Expect({{"local t = filled(D.GetConfigKeyVals, gaps, 'Set') return got(D.GetConfigKeyVal, t[1]), show(t[2]), "
             "got(D.GetConfigKeyVal, t[3])",
             "{5,1,false}|nil|{7,3,false}"},
            {"local t = filled(D.GetSetValueTable, gaps, D.ConvertStringKey('Set')) return t.DBCKeyValue0.KeyInt, "
             "show(t.DBCKeyValue1), t.DBCKeyValue2.KeyInt",
             "5|nil|7"},
            {"return got(D.GetConfigKeyVal, gaps, 'Set', 0)", "{}"}});
}

// A script may hold a row longer than the configuration it came from. The row has to remain
// readable by itself, while a new lookup after the cleanup finds no table and gives nil.
TEST_F(DBCFacade, ARowOutlivesItsStore) {
    ClientLogic::LogicClientConfig::CleanUp();
    EXPECT_EQ(Run("return D.GetConfigString(row, 'Text'), show(D.GetTableConf('Sample', 1))"), "hello|nil");
}

// Ties each single-key finder to the table it reads, which its name doesn't always reveal:
// GetSkillConfig reads Skill2 and GetMonsterConf reads Robot.
TEST_F(DBCFacade, FindersReadTheirOwnTables) {
    const std::pair<std::string, std::string> finders[] = {{"GetCurrencyConf", "Currency"},
                                                           {"GetCarnivalConf", "Carnival"},
                                                           {"GetSceneConf", "Scene"},
                                                           {"GetVipConf", "Vip"},
                                                           {"GetSignConf", "Sign"},
                                                           {"GetHorseConf", "ItemHorse"},
                                                           {"GetLevelConfig", "Level"},
                                                           {"GetLevel2Config", "Level2"},
                                                           {"GetSkillConfig", "Skill2"},
                                                           {"GetLotteryConf", "Lottery"},
                                                           {"GetUIRes", "UIRes"},
                                                           {"GetUIResConf", "UIRes"},
                                                           {"GetRuneLevelConfig", "RuneLevelUp"},
                                                           {"GetTransmissionConf", "Transmission"},
                                                           {"GetNewFunctionConf", "NewFunction"},
                                                           {"GetItemRuleConfig", "ItemRule"},
                                                           {"GetSpiritHeartConfig", "SpiritHeart"},
                                                           {"GetClientRoleConf", "ClientRoleTemplate"},
                                                           {"GetClientRoleConfByJob", "ClientRoleTemplate"},
                                                           {"GetFashionConf", "ItemFashion"},
                                                           {"GetMonsterConf", "Robot"},
                                                           {"GetEquipSlotConf", "EquipSlot"}};
    // Monster has neither a row 3 nor a Name column, so GetMonsterConf would fail the check below
    // if it looked here instead of in Robot.
    tables.Add("Monster", "INT\nID\n1");
    for (const auto& [finder, table] : finders) {
        // The row carries its table's name, so the answer tells where it came from. ID and JobType
        // are both 3, which lets the finder by job pass through the same check as the finders by
        // ID.
        tables.Add(table, "INT INT STRING\nID JobType Name\n3 3 " + table);
        // Key 4 is in none of these tables, so each finder must also answer nil for an unknown
        // key.
        EXPECT_EQ(Run("return D.GetConfigString(D." + finder + "(3), 'Name'), show(D." + finder + "(4))"),
                  table + "|nil");
    }
}

// Guards the order of arguments. Many tables hold mirrored rows, such as Quality 2 with Star 5 and
// Quality 5 with Star 2, so swapped keys would return the wrong row rather than nothing.
TEST_F(DBCFacade, FindersTakeSeveralKeysInTheirOrder) {
    // Several tables are linked by number. Level 10 maps 3 to 900, which is the ID in
    // EquipRandProp; horse 1 leads to group 10, wish 8 to group 1, and fashion 31 to intensify
    // group 5.
    const std::pair<const char*, const char*> sources[] = {
        {"EquipStarUp", "INT BYTE BYTE\nID Quality Star\n1 2 5\n2 5 2"},
        {"HorseEquipStarUp", "INT BYTE BYTE\nID Quality Star\n3 2 5\n4 5 2"},
        {"Level", "INT SET\nLevel EquipBoxRandPropID\n10 3=900"},
        {"EquipRandProp", "INT INT BYTE\nSystemID ID Role\n1 900 2\n2 900 3"},
        {"ItemHorse", "INT INT INT INT\nID StarUpGroupID Quality Type\n1 10 0 0"},
        {"ItemHorseStarUp0", "INT INT BYTE BYTE SET\nID GroupID Quality Star HorsePropSet\n1 10 0 0 -\n2 10 0 1 1=4"},
        {"Wish", "INT INT INT\nID StarUpGroupID Quality\n8 1 0"},
        {"WishStarUp", "INT INT BYTE BYTE SET\nID GroupID Quality Star PropSet\n1 1 0 0 -\n2 1 0 1 1=6\n3 8 0 0 -"},
        {"Fighting", "INT FLOAT\nPropID Factor\n1 1.5"},
        {"Spirit", "INT INT INT INT\nID Type Level LimitNum\n1 1 20 2\n2 20 1 3"},
        {"PropertyShow",
         "INT INT INT BYTE INT INT\nID GroupID PropID Quality MinVal MaxVal\n1 1 8 3 5 9\n2 1 8 4 10 20\n"
         "3 8 1 3 0 1"},
        {"GuildProp", "INT BYTE INT\nID GroupID Level\n1 5 2\n2 2 5"},
        {"ItemFashion", "INT INT INT BYTE\nID FashionID IntensifyID Role\n1 31 5 1"},
        {"ItemFashionIntensify", "INT INT INT\nID IntensifyID Level\n1 5 1\n2 5 2"},
        {"Item",
         "INT BYTE BYTE BYTE INT BYTE\nID Type SubType1 SubType2 Serier Quality\n4000001 6 2 1 7 3\n4000002 6 1 2 7 4"},
        {"RandShop", "INT INT\nID ShopType\n1 3\n2 1\n3 3"}};
    for (const auto& [name, source] : sources) tables.Add(name, source);
    // Shortens the checks to one number per row. The column can be named because EquipRandProp has
    // to be told apart by SystemID, its ID being 900 in both rows.
    Run("function id(row, column) return D.GetConfigInt(row, column or 'ID') end");
    // GetWishStarUpConf(8, 1) goes through wish 8 to group 1, quality 0, star 1 and gives row 2;
    // with three arguments 8 is the group itself, giving row 3. Fight values multiply each
    // property by its factor: 4 * 1.5 = 6 and 6 * 1.5 = 9. Quality ranges include their upper end,
    // so 9 falls in 5 to 9 while 21 is past 20 and gives -1. GetRandShopList names each shop type
    // once, in order of first appearance.
    Expect({
        {"return id(D.GetEquipStarupConfig(2, 5)), id(D.GetHorseEquipStarupConfig(5, 2))", "1|4"},
        {"return id(D.GetEquipStarExtPropConf(10, 3, 2), 'SystemID'), id(D.GetEquipStarExtPropConf(10, 3, 3), "
         "'SystemID')",
         "1|2"},
        {"return id(D.GetHorseStarUpConf(1, 1)), id(D.GetFashionStarUpConf(10, 0, 0))", "2|1"},
        {"return id(D.GetWishStarUpConf(8, 1)), id(D.GetWishStarUpConf(8, 0, 0))", "2|3"},
        {"return D.GetHorseFightValue(1, 1), D.GetFashionFightValue(10, 0, 1), D.GetWishStarUpFightValue(1, 0, 1)",
         "6|6|9"},
        {"return id(D.GetSpiritConf(1, 20)), D.GetSpiritUnlockLevel(20, 3)", "1|1"},
        {"return id(D.GetPropertyShowConf(1, 4, 8)), D.FindPropertyShowQualityByRange(1, 8, 9), "
         "D.FindPropertyShowQualityByRange(1, 8, 21), got(D.GetProperShowListByQuality, 1, 3)",
         "2|3|-1|{8={MaxVal=9,MinVal=5}}"},
        {"return id(D.GetGuildSkillConfig(5, 2)), got(D.GetGuildSkillIDList)", "1|{5,2}"},
        {"return id(D.GetFashionLevelConf(31, 2)), got(D.GetFashionIDListByJob, 1), D.GetFashionMaxLevel(31)",
         "2|{31}|2"},
        {"local found = filled(D.GetItemListByType, 6, 1, 2); return #found, id(found[1]), "
         "D.GetItemIDByQuality(4000001, 4)",
         "1|4000002|4000002"},
        {"local shops = filled(D.GetRandShopConf, 3); return got(D.GetRandShopList), #shops, id(shops[2]), "
         "show(D.IsRandShop(1))",
         "{3,1}|2|3|true"},
    });
}

// Covers lookups by text, by the current player's role, and those where several rows match and one
// has to be preferred.
TEST_F(DBCFacade, FindersKnowNamesRolesAndWhatComesFirstOrLast) {
    // Both horses share Type 1 and group 70. GetHorseBaseConf(1) answers with mare, the one that
    // has a passive skill, whereas GetFirstHorseID is also given quality 0 and so answers with 7.
    tables.Add("ItemHorse", R"(
        INT     INT           INT  INT     SET              STRING
        HorseID StarUpGroupID Type Quality PassiveSkillList Name
        7       70            1    0       -                foal
        8       70            1    1       5=1              mare)");
    // The highest star depends on the quality: horse 8 has quality 1, whose rows reach star 1, and
    // horse 7 has quality 0, which only has star 0.
    tables.Add("ItemHorseStarUp3", "INT INT INT INT\nID GroupID Quality Star\n1 70 0 0\n2 70 1 0\n3 70 1 1");
    for (const char* stars : {"EquipStarUp", "HorseEquipStarUp"})
        tables.Add(stars, "INT INT INT\nID Quality Star\n1 2 0\n2 2 3");
    // The two rows differ in Sex alone, so GetCurrentRoleConf must use the player's sex as well as
    // the role to arrive at nun.
    tables.Add("ClientRoleTemplate", "INT INT INT STRING\nID Role Sex Name\n1 1 0 monk\n2 1 1 nun");
    tables.Add("Shop", "INT INT STRING\nID ItemID Name\n5 6 sale");
    // Both rows belong to shop type 3, and GetFirstRandShopConf has to return the earlier one.
    tables.Add("RandShop", "INT INT STRING\nID ShopType Name\n1 3 first\n2 3 second");
    tables.Add("GameError", "INT STRING STRING\nID Key Msg\n1 oops sorry");
    tables.Add("UIRes", "INT STRING INT BOOL\nID Name ResId IsWait\n6 Bag 60 1");
    Run("function name(row) return D.GetConfigString(row, 'Name') end");
    Expect({
        {"return name(D.GetHorseBaseConf(1)), D.GetStarUpGroupId(1), D.GetFirstHorseID(70, 1, 0)", "mare|70|7"},
        {"return D.GetHorseMaxStar(8), D.GetHorseMaxStar(7), D.GetFashionMaxStar(70, 1), D.GetHorseMaxQuality(8), "
         "D.GetHorseQuality(8)",
         "1|0|1|1|1"},
        {"return D.GetEquipStarupMaxStar(2), D.GetHorseEquipStarupMaxStar(2)", "3|3"},
        {"return name(D.GetClientRoleConf(1, 0)), name(D.GetCurrentRoleConf())", "monk|nun"},
        {"return name(D.GetShopConf(5)), name(D.GetFirstRandShopConf(3)), name(D.GetUIResConf('Bag'))",
         "sale|first|Bag"},
        {"return D.GetConfigString(D.GetGameErrorConf('oops'), 'Msg'), D.GetPanelName(6), D.GetPanelResID(6), "
         "D.IsPanelWait(6)",
         "sorry|Bag|60|True"},
    });

    auto& player = ClientLogic::LogicPlayer();
    // The model info is edited as a copy and takes effect only when it is set again. Role and sex
    // stay as they were, so the invalid object ID alone makes GetCurrentRoleConf give nil.
    ClientLogic::PDPlayerModelInfo looks = player.GetModelInfo();
    looks.ObjID = ClientLogic::INVALID_ID;
    player.SetModelInfo(looks);
    EXPECT_EQ(Run("return show(D.GetCurrentRoleConf())"), "nil") << "nobody plays";
}

// With none of the needed rows present, each call has to fall back to a fixed answer instead of
// raising an error. Scripts compare against these values, so changing one changes what they see.
TEST_F(DBCFacade, WhatIsMissingGivesTheDefault) {
    // Calls are grouped by the answer they share. They are split at spaces, so a call can't
    // contain one, and each piece of text has to end in a space where another follows. The results
    // 255 and 4294967295 are -1 seen as an unsigned byte and as an unsigned 32-bit number.
    const std::pair<const char*, const char*> cases[] = {
        {"nil", "GetShopConf(1) GetFirstRandShopConf(1) GetRandCopyConfList(1) GetWishStarUpConf(1,2) "
                "GetWishStarUpConf(1,2,3) "
                "GetHorseBaseConf(1) GetHorseStarUpConf(1,2) GetFashionStarUpConf(1,2,3) GetGameErrorConf(1) "
                "GetGameErrorConf('a') "
                "GetSkillTmpConfig(1) GetUIResConf('a') GetEquipStarupConfig(1,2) GetHorseEquipStarupConfig(1,2) "
                "GetItemConfig(1) "
                "GetSpiritConf(1,2) GetClientRoleConf(1,2) GetCurrentRoleConf() GetPropertyShowConf(1,2,3) "
                "GetFashionLevelConf(1,2) "
                "GetEquipStarExtPropConf(1,2,3) GetGuildSkillConfig(1,2) GetTableConf(1,2) TestDBC()"},
        {"{}", "GetRandShopList({}) GetRandShopConf(1,{}) GetTableAllData(1,{}) GetItemListByType(1,2,3,{}) "
               "GetExtpropCostItemList({}) "
               "GetSpiritExtpropMaterialList({}) GetSpiritLevelupMaterial({}) GetFashionIDListByJob(1,{}) "
               "GetGuildSkillIDList({}) "
               "GetRealTitleIDList({}) GetTileIDListByRealTitleID(1,{}) GetProperShowListByQuality(1,2,{})"},
        {"0",
         "GetWishStarUpFightValue(1,2,3) GetHorseFightValue(1,2) GetFashionFightValue(1,2,3) GetFuwenJingtongFight(1) "
         "GetTitleFight(1) GetFashionJingtongFight('a',1) GetHorseMaxQuality(1) GetHorseMaxStar(1) "
         "GetFashionMaxStar(1,2) "
         "GetFashionMaxLevel(1) GetEquipStarupMaxStar(1) GetHorseEquipStarupMaxStar(1) GetDataCurDay() "
         "GetMaxExchangeAccCostCount() GetMaxExchangeGoldCostCount()"},
        {"-1",
         "GetStarUpGroupId(1) GetFirstHorseID(1,2,3) GetHorseModelID(1) GetWingModelID(1) GetGuardOrHalidomModelID(1) "
         "GetSpiritUnlockLevel(1,2) GetCampTitleUpLimit(1) FindPropertyShowQualityByRange(1,2,3) "
         "GetCarnivalMinFight(nil) "
         "GetCarnivalMaxLevel(nil) GetPanelResID(1)"},
        {"false", "IsRandShop(1) IsCarnivalLimitLevel(nil) IsLimitLevel(0,1) IsPanelWait(1)"},
        {"255", "GetHorseQuality(1)"},
        {"4294967295", "GetItemIDByQuality(1,2)"},
        {"", "GetPanelName(1) GetLangString(1)"}};
    for (const auto& [result, calls] : cases)
        for (const std::string& call : base::Split(calls, " "))
            EXPECT_EQ(Run("return show((D." + call + "))"), result) << call;
}

// These lists come from the local JSON tables instead of the packed ones. Roles and wizards are
// given as one string each, the text first and the ID after a line break; stories keep the order
// of the file, 4 before 2.
TEST_F(DBCFacade, ListsWhatTheLocalTablesOffer) {
    RegisterClient();
    AddToTable<StoryConfig>(R"({"StoryList": [4, 2]})");
    AddToTable<RoleBaseConfig>(R"({"dataList": [{"mStaticID": 7, "mDefultName": "Wolf"}]})");
    AddToTable<WizardConfig>(R"({"mWizard": {"3": {"id": 3, "desc": "Jump"}}})");
    EXPECT_EQ(Run("return got(D.GetStoryLoaclData), got(D.GetRoleLocalData), got(D.GetWizardLoaclData)"),
              "{4,2}|{Wolf\n7}|{Jump\n3}");
}

// Checks answers that are calculated or assembled from cells rather than read directly.
TEST_F(DBCFacade, PutsValuesTogether) {
    // The limits are the extra integers of the entry: 1=0(10,20) gives minimum 10 and maximum 20.
    // With only one number, as in 1=0(500), the maximum is -1.
    tables.Add("Carnival", "INT SET SET\nID JoinFight JoinLevel\n1 1=0(500) -\n2 - 1=0(10,20)");
    // ReplaceNameDefault turns the key into the value and ReplaceNameDefault2 turns it back, so
    // s1.A and one-A change into each other. ReplaceNameWith puts the caller's text in place of
    // the key, and a name without the key stays as it is.
    tables.Add("ReplaceName", "INT STRING STRING\nID Key Value\n1 s1. one-");
    tables.Add("Fighting", "INT FLOAT\nPropID Factor\n3 1.5\n4 1.5");
    // Properties 3 and 4 each total 3, and 3 * 1.5 is 4.5, so the exact sum would be 9. The
    // expected 8 shows that fractions are dropped before adding. Property 9 has no factor and adds
    // nothing.
    tables.Add("Title", "INT SET\nID TitleAttr\n1 3=1;3=2;4=3;9=100");
    Expect({
        {"local c = D.GetCarnivalConf(1); return D.GetCarnivalMinFight(c), D.GetCarnivalMaxFight(c)", "500|-1"},
        {"local c = D.GetCarnivalConf(2); return D.GetCarnivalMinLevel(c), D.GetCarnivalMaxLevel(c)", "10|20"},
        {"return show{D.IsLimitLevel(0, 1), D.IsLimitLevel(0, 2), D.IsLimitLevel(1, 1)}", "{false,true,true}"},
        {"return D.ReplaceNameDefault('s1.A'), D.ReplaceNameDefault2('one-A'), D.ReplaceNameWith('s1.A', ''), "
         "D.ReplaceNameDefault('B')",
         "one-A|s1.A|A|B"},
        {"return D.GetTitleFight(1)", "8"},
    });
}

} // namespace
