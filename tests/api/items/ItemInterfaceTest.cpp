/*
 * Drives the item, horse, fashion and mall interfaces from Lua and compares their answers and
 * requests with text worked out from small config tables. A test adds the tables it needs, puts
 * state in place by a bag message, by Put or by editing the worn box directly, and then runs
 * snippets. In the calls the bag is box 2 and the worn equipment box 1. Much of the arithmetic
 * rests on the fixture's Equip and Fighting tables, so a number changed there moves expectations
 * in several tests.
 */
#include "logic/modules/items/HorseLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/items/MallLogic.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "support/game/FacadeTest.h"
#include "support/logic/ItemMaker.h"

using namespace ClientLogic;

namespace {

// Shared tables and helpers. The player has role 1, so columns split by role answer with their
// entry for 1.
class ItemInterfaceTest : public FacadeTest {
protected:
    ItemInterfaceTest() {
        tables.Add("ItemRule", "INT BOOL\n ID CanStack\n 1 1");
        // Potion and Elixir differ in name and NeedLevel alone, so ItemIsCanUse accepting one and
        // refusing the other comes down to the level, 10 against 40.
        tables.Add("Item", R"(
            INT    STRING INT    BYTE BYTE     BYTE     BYTE       INT
            ID     Name   RuleID Type SubType1 SubType2 DefaultBox NeedLevel
            200001 Potion 1      6    8        1        2          10
            200002 Stone  1      1    4        2        255        5
            200003 Elixir 1      6    8        1        2          40)");
        // Sword repeats property 3 and has a zero for 4 to show merging: 100 + 50 makes 150 and
        // the zero drops out. Role 1 adds 40 of property 7. Dagger and Staff compete for slot 3
        // but belong to different roles.
        tables.Add("Equip", R"(
            INT     STRING BYTE BYTE      BYTE       BYTE SET            SET              SET                               INT
            ID      Name   Type EquipSlot DefaultBox Role ItemProperty   RoleItemProperty ExtendParam                       GodEquipRankID
            1000001 Sword  0    1         2          255  3=100;3=50;4=0 1=7(40);2=8(9)   -                                 -
            1000002 Axe    0    1         2          255  3=200          -                -                                 -
            1000003 Bow    0    1         2          255  3=300          -                -                                 -
            1000004 Cap    0    2         2          255  3=10           -                -                                 -
            1000005 Blade  0    1         2          255  3=5            -                C_UP_START_PROP_FACTOR=0(100,150) 1
            1000006 Dagger 0    3         2          1    3=20           -                -                                 -
            1000007 Staff  0    3         2          2    3=90           -                -                                 -
            1000008 Ring   0    4         2          255  3=10           -                -                                 -)");
        // A fight value is the amount times Factor: the Sword is worth 150 x 1.5 + 40 = 265.
        // Properties without a row count 0, and fractions are cut off, so 5 x 1.5 gives 7.
        tables.Add("Fighting", R"(
            INT INT    FLOAT
            ID  PropID Factor
            1   3      1.5
            2   7      1)");
        Run("Item = ItemInterface");
    }
    // Delivers a whole bag as one message, so a second call replaces what the first one held. The
    // valid times open ten slots, which is the number GetBoxSlotNum answers; content fills them
    // from slot 0 and the rest stay empty.
    void TellBag(const std::vector<DItem>& content) {
        PDGetBagResult result;
        for (uint32_t slot = 0; slot < 10; ++slot) result.Bag.SetValidTime(slot, INVALID_ID);
        for (uint32_t slot = 0; slot < content.size(); ++slot) result.Bag.Update(slot, content[slot]);
        session.Tell(result);
    }
    DItemBox& Worn() { return Edit(items.GetPlayerEquipBox().EquipBoxInfo); }

    ItemLogic& items = session.Get<ItemLogic>();
};

} // namespace

TEST_F(ItemInterfaceTest, TellsWhatTheBagHolds) {
    TellBag({MakeItem(11, 200001, 3), MakeItem(12, 200002), MakeItem(13, 200001, 4)});
    // A lone ID is counted in the item's default box, hence 7 Potions but 0 Stones, which
    // GetAllBagItemCount does find. In the match calls 255 leaves a field open: type 6 fits the
    // Potion, while SubType1 9 doesn't, as it has 8.
    Expect({
        {"return Item.GetItemNum(200001), Item.GetItemNum(2, 200001), Item.GetItemCount(2, -1)", "7|7|0"},
        {"return Item.GetItemNum(200002), Item.GetAllBagItemCount(200002)", "0|1"},
        {"return Item.GetItemID(2, 1), Item.GetItemID(2, 3), Item.GetItemID(77, 0), Item.GetItemStack(2, 2)",
         "200002|-1|-1|4"},
        {"return Item.GetEquipItemBoxIndexByItemGUID(2, Item.GetItemGUID(2, 2)), Item.GetBoxSlotNum(2)", "2|10"},
        {"item = Item.GetDItem(2, 0) return item.ItemID, item.StackCount, Item.GetDItem(2, 5)", "200001|3|"},
        {"return got(Item.FindItem, 2, 6), got(Item.FindItem, 2, 1, 4), got(Item.FindItem, 2, 1, 4, 3)",
         "{0,2}|{1}|{}"},
        {"return Item.IsMatchConfig(200001, 6), Item.IsMatchConfig(200001, 6, 9), Item.IsMatchConfig(-1, 6)",
         "True|False|False"},
        {"return Item.IsMatchConfig(200001, 6, 255, 255, 255, 255, 10), Item.IsMatchConfig(200002, 1, 255, 255, 255, "
         "255, 10)",
         "True|False"},
        {"return Item.ItemIsCanUse(200001), Item.ItemIsCanUse(200003), Item.ItemIsCanUse(5)", "True|False|False"},
        {"local lotteries = filled(Item.GetLotteryBox) return #lotteries, filled(Item.GetLotteryInfo, "
         "lotteries[3]).Count",
         "3|0"},
    });
    // The global item from the snippets above now reads 2 instead of 3, so it refers to what the
    // slot holds and isn't a copy.
    TellBag({MakeItem(11, 200001, 2)});
    Expect({{"return item.StackCount", "2"}});
}

TEST_F(ItemInterfaceTest, UsesStacksInTheirOrder) {
    // Slots 0 and 2 hold 303 Potions. Asking for 304 is refused as a whole and sends nothing; 5
    // takes 3 from slot 0 and 2 from slot 2.
    TellBag({MakeItem(11, 200001, 3), MakeItem(12, 200002), MakeItem(13, 200001, 300)});
    const auto used = [&] {
        const auto request = session.Receive<PDUseItem>();
        return std::to_string(request.ItemPos.BoxIndex) + "x" + std::to_string(request.UseNum);
    };
    Expect({{"return Item.UseItem(2, 200001, 304), Item.UseItem(2, 200001, 5)", "False|True"}});
    EXPECT_EQ(used(), "0x3");
    EXPECT_EQ(used(), "2x2");
    // Sending doesn't lower the client's own counts, so slot 0 offers its 3 again. The other 260
    // come from slot 2 as 255 and 5.
    Expect({{"return Item.UseItem(2, 200001, 263)", "True"}});
    for (const char* expected : {"0x3", "2x255", "2x5"}) EXPECT_EQ(used(), expected) << "a count travels in one byte";
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(ItemInterfaceTest, PacksListsIntoTheArgumentsOfServices) {
    // The second list becomes 256 bits in four 64-bit words: 0 gives 1 in the first, 65 gives 2 in
    // the second, and 200 is bit 8 of the fourth, 256. The first list is a mask too, so 3 turns
    // into 8. An index of 270 doesn't fit and an empty first list asks for nothing; neither sends
    // a request.
    ExpectRequests({
        {"Item.BoxStarUpAll_Request({3}, {0, 65, 200})", "44/1: 8 1 2 0 256"},
        {"Item.BoxStarUpAll_Request({3}, {270})", ""},
        {"Item.EquipStarUpAll_Request(1, {}, 2, {1})", ""},
        {"Item.ChangeWishState(2, 9)", "61/2: 9"},
        {"HorseInterface.HorseStarUp(1, 2, 3, 4, 5)", "37/0: 1 2 3 4 5"},
    });
    // 70000 is cut to 16 bits: 70000 - 65536 = 4464. LevelupAll gives an index one byte, counted
    // from its first argument: 10 puts 3 in byte 0 and 17 puts 1 in byte 7, together 2^56 + 3; 18
    // opens the next word with 258 cut to 2, and 9 lies before the start and is dropped.
    // SpiritLevelUpAll_OnRequest lines up three 32-bit numbers per key, two to an argument, so 1
    // and 2 make 2 x 2^32 + 1. Key 2 begins at the fourth number; its -1 goes as 0.
    const std::pair<const char*, const char*> arguments[] = {
        {"Item.GetGambReward(3, 70000)", ": 4464 3"},
        {"Item.LevelupAll(10, {{10, 3}, {17, 1}, {18, 258}, {9, 5}})", ": 10 72057594037927939 2"},
        {"Item.SpiritLevelUpAll_OnRequest({{1, 2, 3}})", ": 8589934593 3 0 0 0 0 0"},
        {"Item.SpiritLevelUpAll_OnRequest({[2] = {-1, 5, 0}})", ": 0 0 5 0 0 0 0"},
        {"MallInterface.ShopBuy(1, 2, 3000000000, 4, 5, 6)", ": 1 2 3000000000 4 5 6"},
    };
    for (const auto& [text, end] : arguments) {
        EXPECT_EQ(Run(text), "") << text;
        const std::string request = ShowRequests(session.Sent());
        EXPECT_TRUE(request.ends_with(end)) << text << " sends " << request;
    }
}

TEST_F(ItemInterfaceTest, ListsAndScoresProperties) {
    TellBag({MakeItem(11, 1000001)});
    // Unknown item 5 gives an empty list but leaves OutputTmpProp with the Sword's, the last one
    // worked out, so the order of calls matters. GetRawItemBaseProp keeps the config entries
    // apart, zero included. GetLuaTableFighting reads triples, and two numbers alone give 0.
    // ConvertMixStar is 5 x 2 + 3 = 13; the way back cuts toward zero, so -7 is stage -1 and star
    // -2.
    Expect({
        {"return got(Item.GetItemBaseProp, 1000001)", "{{3,150,0},{7,40,0}}"},
        {"return got(Item.GetItemBaseProp, 2, 0), got(Item.GetItemBaseProp, 2, 1)", "{{3,150,0},{7,40,0}}|{}"},
        {"return got(Item.GetRawItemBaseProp, 2, 0)", "{{3,100,0},{3,50,0},{4,0,0},{7,40,0}}"},
        {"return got(Item.GetItemBaseProp, 5), got(Item.OutputTmpProp)", "{}|{{3,150,0},{7,40,0}}"},
        {"return Item.GetFighting(2, 0), Item.GetFighting(2, 0, 7), Item.GetFighting(2, 0, 2, false)", "265|265|225"},
        {"return Item.GetAttributeFight(3, 5), Item.GetAttributeFight(9, 5), Item.GetFighting(2, 4)", "7|0|0"},
        {"return (Item.GetLuaTableFighting({3, 100, 0, 3, 50, 1})), (Item.GetLuaTableFighting({3, 100}))", "225|0"},
        {"return Item.ConvertMixStar(2, 3), Item.ConvertMixStarToStar(-7), Item.ConvertMixStarToStage(-7)", "13|-2|-1"},
        {"return Item.GetSpiritLevel(4), Item.GetSpiritHeartItemID(40), Item.GetSpiritHeartIsActive(40)", "0|-1|False"},
        {"local flat, percent = {}, {} Item.GetMainPlayerRoleItemProperty(1000001, flat, percent) "
         "return show(flat), show(percent)",
         "{3=150,7=40}|{}"},
    });
}

TEST_F(ItemInterfaceTest, RecommendsWhatBeatsTheWornAndOneOfEachConsumable) {
    // Keeps the order of the list, which the expected texts fix: gear by slot, then consumables.
    Run(R"(function recommended()
        local ids = {}
        for i, entry in ipairs(filled(Item.AddItemToRecommendListFromBag)) do ids[i] = entry.ITEM_ID end
        return show(ids)
    end)");
    // Nothing is worn yet. Axe, Bow and Sword are worth 300, 450 and 265 for slot 1, so the Bow
    // wins, and the Cap is alone for slot 2. Two Potion stacks yield one entry, and the Elixir
    // needs too high a level.
    TellBag({MakeItem(11, 200001), MakeItem(12, 200001), MakeItem(13, 200002), MakeItem(14, 200003),
             MakeItem(15, 1000004), MakeItem(16, 1000002), MakeItem(17, 1000003), MakeItem(18, 1000001)});
    EXPECT_EQ(Run("return recommended()"), "{1000003,1000004,200001}");
    Worn().Update(1, MakeItem(20, 1000003));
    EXPECT_EQ(Run("return recommended()"), "{1000004,200001}") << "an equal one is no better";
    TellBag({MakeItem(11, 1000007), MakeItem(12, 1000006), MakeItem(13, 1000008)});
    EXPECT_EQ(Run("return recommended()"), "{1000006,1000008}") << "the strongest can't be worn by this role";
}

TEST_F(ItemInterfaceTest, ReadsWhatIsInASlot) {
    tables.Add("Skill", "INT STRING\nID Comment\n7 Sharp\n8 Long");
    DItem sword = MakeItem(11, 1000001, 1);
    // The -1 in SkillList is an empty place: GetItemSkill lists 7 alone, and the Comment of skill
    // 7 goes in front of the name to make SharpSword.
    FillFrom(lua, "{StarLevel = 2, StarExp = 3, Skills = {SkillList = {-1, 7}}, OtherProp = {FashionEvolve = 4}}",
             sword);
    TellBag({sword, MakeItem(12, 200001, 5)});
    // An empty slot has a GUID with all 64 bits set, so looking up 18446744073709551615 finds slot
    // 2, the first empty one. An item that isn't found has the index 4294967295, in the missing
    // box 77 too.
    Expect({
        {"return Item.GetItemStack(2, 1), Item.GetItemIcon(2, 1), Item.GetItemGUID(2, 1), Item.GetItemStarLevel(2, 0), "
         "Item.GetStarExp(2, 0), Item.GetOtherProp(2, 0)",
         "5|200001|12|2|3|4"},
        {"return Item.GetItemStack(2, 9), Item.GetItemIcon(2, 9), Item.GetItemGUID(2, 9), Item.GetItemStarLevel(2, 9), "
         "Item.GetStarExp(2, 9), Item.GetOtherProp(2, 9)",
         "0|-1|18446744073709551615|0|0|0"},
        {"return Item.HaveItemSkill(2, 0), Item.HaveItemSkill(2, 1), got(Item.GetItemSkill, 2, 0)", "True|False|{7}"},
        {"return Item.GetEquipName(2, 0), Item.GetEquipName(2, 1), Item.GetEquipName(2, 9)", "SharpSword|Potion|"},
        {"return Item.GetDefaultBoxType(200001), Item.GetDefaultBoxType(5), Item.GetItemCount(200001), "
         "Item.GetItemCount(77, 200001)",
         "2|255|5|0"},
        {"return Item.GetBoxMaxNum(77), Item.GetBoxIdleNum(2), Item.GetIsValidIdx(2, 9, 5), Item.GetIsValidIdx(2, 10, "
         "5)",
         "0|8|True|False"},
        {"return Item.GetItemBoxIndexByItemID(2, 200001), Item.GetItemBoxIndexByItemID(2, 5), "
         "Item.GetItemBoxIndexByItemID(77, 5), Item.GetEquipItemBoxIndexByItemGUID(2, "
         "uint64.New('18446744073709551615'))",
         "1|4294967295|4294967295|2"},
        {"return Item.IsMatchItem(2, 1, 6), Item.IsMatchItem(2, 1, 6, 8), Item.IsMatchItem(2, 1, 6, 9), "
         "Item.IsMatchItem(2, 1, 6, 8, 2), Item.IsMatchItem(2, 9, 6)",
         "True|True|False|False|False"},
        {"return Item.GetItemIDByType(6, 8, 255), Item.GetItemIDByType(0, 255, 255), Item.GetItemIDByType(6, 9, 1)",
         "200001|1000001|-1"},
        {"local before = Item.GetCurrentyBagSlotTime() return before == Item.GetCurrentyBagSlotTime()", "True"},
    });
}

TEST_F(ItemInterfaceTest, TellsOfRewardsAndCoolDowns) {
    Tell<PDItemRewardNoticeResult>("{NoticeType = 5, NoticeState = 0}");
    // The notice with state 0 leaves nothing behind: the nine numbers are three from OtherInfo and
    // three for each of the two items here. Type 261 finds them as well, being cut to one byte,
    // 261 - 256 = 5.
    Tell<PDItemRewardNoticeResult>(R"({NoticeType = 5, NoticeState = 2, OtherInfo = {Exp = 1, MoneyType = 2, Money = 3},
        ItemList = {{ItemID = 4, ItemNum = 5, DataType = 0}, {ItemID = 6, ItemNum = 7, DataType = 0}}})");
    Expect({
        {"return got(Item.GetPVPReward), got(Item.GetRewardByNoticeType, 261), got(Item.GetPveReward)",
         "{1,2,3,4,5,0,6,7,0}|{1,2,3,4,5,0,6,7,0}|{1,2,3,4,5,0,6,7,0}"},
        {"return #filled(Item.GetNoticeItem, 5), #filled(Item.GetActivtyReward), #filled(Item.GetChargeReward), "
         "got(Item.GetNoticeItem, 150)",
         "9|9|9|{}"},
        {"return Item.IsItemCD(-1), Item.IsItemCD(5), got(Item.GetItemIDListByCDID, 5), got(Item.GetCdIDByItemID, 5)",
         "False|False|{}|{}"},
    });
}

TEST_F(ItemInterfaceTest, TellsHowFarSlotsAreEnhanced) {
    tables.Add("EquipSlot", R"(
        INT SET              SET
        ID  LevelupProp      RefineProp
        3   1=7(10);2=7(99)  1=3(2);1=7(1))");
    // Rows are out of order on purpose of the check: the lowest slot level below is 4, which
    // reaches the conditions 3 and 4 but not 5. The answer is therefore level 3, even though level
    // 2 fails, and the -1 of level 4 doesn't count as reached.
    tables.Add("Intensify", R"(
        INT   INT         SET
        Level EnhanceCond UpStartCondSet
        1     3           a=2(1)
        2     5           a=2(2)
        4     -1          a=1(3)
        3     4           -)");
    // Both set levels depend on these slots; 7 is left out and doesn't hold them back. Slot 3 has
    // the lowest level and slot 2 the lowest star, so those two decide.
    for (const int slot : {1, 2, 3, 4, 5, 6, 8, 9}) {
        Worn().SetLevel(slot, slot == 3 ? 4 : 5);
        Worn().SetStage(slot, 2);
        Worn().SetStar(slot, slot == 2 ? 1 : 4);
    }
    Worn().SetExp(3, 6);
    // Stage 2 and star 4 mix to 5 x 2 + 4 = 14, which gives slot 3 28 of property 3 and 14 of
    // property 7. With 40 for level 4 its fight value is 28 x 1.5 + 14 + 40 = 96. Slot 4 has no
    // EquipSlot row and counts 0.
    Expect({
        {"return Item.GetBoxLevel(1, 3), Item.GetBoxExp(1, 3), Item.GetBoxStar(1, 3), Item.GetBoxStage(1, 3), "
         "Item.GetBoxMixStar(1, 3)",
         "4|6|4|2|14"},
        {"return Item.GetBoxLevel(1, 99), Item.GetBoxExp(77, 3), Item.GetBoxStar(1, -1), Item.GetBoxStage(77, 3), "
         "Item.GetBoxMixStar(1, 99)",
         "0|0|0|0|0"},
        {"return got(Item.GetBoxLevelProp, 1, 3), got(Item.GetBoxLevelPropByLevel, 3, 2), "
         "got(Item.GetBoxLevelPropByLevel, 3, 0), got(Item.GetBoxLevelPropByLevel, 4, 2)",
         "{{7,50,0}}|{{7,20,0}}|{}|{}"},
        {"return got(Item.GetBoxStarProp, 1, 3), got(Item.GetBoxStarPropByMixStar, 3, 3), "
         "got(Item.GetBoxStarPropByMixStar, 3, -1)",
         "{{3,28,0},{7,14,0}}|{{3,6,0},{7,3,0}}|{}"},
        {"return Item.GetBoxFight(1, 3), Item.GetBoxFight(1, 4), Item.GetBoxFight(77, 3)", "96|0|0"},
        {"return Item.GetEnhanceLevel(), Item.GetStarUpSetLevel()", "3|-1"},
    });
    // The star set needs items in the slots, unlike the enhance level. Slot 2 then meets 2(1) of
    // level 1 but not 2(2) of level 2.
    for (const int slot : {1, 2, 3, 4, 5, 6, 8, 9}) Worn().Update(slot, MakeItem(slot, 1000001));
    EXPECT_EQ(Run("return Item.GetStarUpSetLevel()"), "1");
    // GetBoxMixStar answers in one byte: 5 x 60 = 300 becomes 300 - 256 = 44, while ConvertMixStar
    // gives the full number.
    Worn().SetStage(5, 60);
    Worn().SetStar(5, 0);
    EXPECT_EQ(Run("return Item.GetBoxMixStar(1, 5), Item.ConvertMixStar(60, 0)"), "44|300");
}

TEST_F(ItemInterfaceTest, ListsRolledProperties) {
    tables.Add("Level", "INT FLOAT\nID EquipSlotIntensify\n1 2");
    tables.Add("GodEquipRankID", "INT INT\nID GodShowID\n1 1");
    DItem sword = MakeItem(11, 1000005);
    // IDs and values are matched by position. The Blade's own 5 joins the rolled 10 and 20 of
    // property 3 to make 35, and the zero of 7 drops out; the raw list keeps all four entries,
    // rolled ones first.
    FillFrom(lua, R"({StarLevel = 1, Locker = {LockFlag = {1}},
        CommonProp = {IDList = {3, 3, 7}, ValList = {10, 20, 0}, PercentList = {0, 1, 0}},
        ExtProp = {IDList = {7, 255, 3}, ValList = {5, 0, 70000}}, Skills = {SkillList = {7, 8}}})",
             sword);
    TellBag({sword});
    Worn().SetLevel(0, 1);
    // List 1 has property 7 twice: GetItemExtProp merges 1 + 4 into 5, while GetItemExtPropSize
    // still counts 3 entries. The fight value is 5 + 2 x 1.5 = 8; the maximum is the 6 of
    // RandCountList below.
    Put(items.GetPlayerEquipBox().ExtPropList, "{{}, {IDList = {7, 3, 7}, ValList = {1, 2, 4}}}");
    Put(items.GetPlayerEquipBox().RandCountList, "{5, 6}");
    // GetItemSkillFight adds up a, 300 + 20 = 320, and leaves b out. Its slot is cut to one byte,
    // so 256 means slot 0.
    tables.Add("Skill", "INT SET\nID RuneOption\n7 a=300\n8 a=20;b=5");
    // The two Output calls return the last raw and merged lists, so they must follow the snippet
    // that builds them. LockFlag 1 appears in the second of 18 entries as index 1 with flag 1. The
    // base value 35 x 1.5 is cut to 52, and the extra properties give 5 + 70000 x 1.5 = 105005.
    Expect({
        {"return got(Item.GetItemCommonProp, 2, 0), got(Item.GetItemBaseExtProp, 2, 0)",
         "{{3,10,0},{3,20,0},{7,0,0}}|{{7,5,0},{255,0,0},{3,70000,0}}"},
        {"return got(Item.GetItemBaseProp, 2, 0), got(Item.GetRawItemBaseProp, 2, 0)",
         "{{3,35,0}}|{{3,10,0},{3,20,0},{7,0,0},{3,5,0}}"},
        {"return got(Item.OutputBaseTmpProp), got(Item.OutputTmpProp)",
         "{{3,10,0},{3,20,0},{7,0,0},{3,5,0}}|{{3,35,0}}"},
        {"return got(Item.GetItemExtProp, 1, 1), Item.GetItemExtPropSize(1, 1), Item.GetItemExtPropSize(1, 0), "
         "Item.GetItemExtPropSize(1, 99)",
         "{{7,5,0},{3,2,0}}|3|0|0"},
        {"local locks = filled(Item.GetItemLockerProp, 2, 0) return #locks, show(locks[1]), show(locks[2])",
         "18|{0,0,0}|{1,1,0}"},
        {"local names = filled(Item.GetItemPropIDLst, 2, 1000005) return #names, names[2], names[6], #names[1] > 0, "
         "got(Item.GetItemPropIDLst, 2, 5)",
         "6|%||True|{}"},
        {"return Item.GetBoxExtFighting(1, 1), Item.GetBoxExtFighting(1, 99), Item.GetBoxMaxExtFighting(1, 1), "
         "Item.GetBoxMaxExtFighting(1, 99)",
         "8|0|6|0"},
        {"return Item.GetFighting(2, 0, 1, true), Item.GetFighting_BaseProp(2, 0), Item.GetFighting_BaseProp(2, 0, "
         "true), "
         "Item.GetFighting_ExtProp(2, 0), Item.GetFighting_ExtProp(2, 1)",
         "105060|52|55|105005|0"},
        {"return Item.GetItemPropFactor(1000005, 1, 1), Item.GetItemPropFactor(1000005, 2, 9), "
         "Item.GetItemPropFactor(5, 2, 1), Item.GetBoxItemPropFactor(2, 1)",
         "3|1|1|1"},
        {"return Item.GetItemSkillFight(2, 0), Item.GetItemSkillFight(2, 256), Item.GetItemSkillFight(2, 255), "
         "Item.GetItemSkillFight(2, 1)",
         "320|320|0|0"},
        {"local row = LuaInterfaces.DBCInterface.GetItemConfig(1000005) return Item.GetCongigFighting(row, "
         "'ItemProperty'), "
         "Item.GetCongigFighting(row, 'None'), Item.GetCongigFighting(nil, 'ItemProperty')",
         "7|0|0"},
    });
}

TEST_F(ItemInterfaceTest, TellsOfSpiritsAndTheirHearts) {
    tables.Add("Spirit", "INT INT INT INT SET\nID Type Level LimitNum PropSet\n1 2 6 9 1=7(10,3);2=7(50)");
    PlayerDBSpiritBox& box = items.GetPlayerDBSpiritBox();
    Put(box.SpiritLevel, "{0, 0, 6}");
    Put(box.SpiritExp, "{0, 0, 8}");
    // GetSpiritHeartProperty cuts 70000 to 16 bits, 4464, but GetSpiritHeartFight works on the
    // full value: 2 x 1.5 + 70000 = 70003.
    Put(box.SpiritHeartBox, R"({InsetGemList = {5}, ActiveFlag = {39}, RandCountList = {7}, PropList = {
        {IDList = {3, 255, 7}, ValList = {2, 0, 70000}, PercentList = {0, 0, 1}}}})");
    // The Sword brings 150 and 40. The row for level 6 adds 10 of property 7 and puts its 3 in the
    // second table; level 7 has no row, so asking for it leaves the Sword's share alone.
    box.SpiritBag[2].Update(3, MakeItem(1, 1000001));
    Run("function sums(operation, ...) local t, t2, a = {}, {}, {...} a[#a + 1] = t a[#a + 1] = t2 "
        "operation(unpack(a)) "
        "return show(t), show(t2) end");
    Expect({
        {"return Item.GetSpiritLevel(2), Item.GetSpiritExp(2), Item.GetSpiritLimitNum(2), Item.GetSpiritExp(4), "
         "Item.GetSpiritLimitNum(1)",
         "6|8|9|0|0"},
        {"return sums(Item.GetSpiritProperty, 2)", "{3=150,7=50}|{7=3}"},
        {"return sums(Item.GetSpiritProperty, 2, 7)", "{3=150,7=40}|{}"},
        {"return sums(Item.GetSpiritTotalProperty)", "{3=150,7=50}|{7=3}"},
        {"return sums(Item.GetSpiritGemProperty, 2)", "{3=150,7=40}|{}"},
        {"return Item.GetBoxSpiFighting(2, 6), Item.GetBoxSpiHeartMaxFighting(0), Item.GetBoxSpiHeartMaxFighting(-1)",
         "275|7|0"},
        {"return Item.GetSpiritHeartItemID(0), Item.GetSpiritHeartIsActive(39), Item.GetSpiritHeartExtPropSize(0), "
         "Item.GetSpiritHeartExtPropSize(40)",
         "5|True|3|0"},
        {"return got(Item.GetSpiritHeartProperty, 0), got(Item.GetSpiritHeartProperty, 40), "
         "got(Item.GetSpiritHeartSaveProperty, 0)",
         "{3,2,0,255,0,0,7,4464,1}|{}|{}"},
        {"return Item.GetSpiritHeartFight(0), Item.GetSpiritHeartFight(40), Item.GetNpcExtPropFight()", "70003|0|0"},
    });
}

TEST_F(ItemInterfaceTest, EachRequestAsksItsService) {
    // Arguments are shown as sent: 65537 is cut to 16 bits and goes as 1, 3000000000 stays
    // unsigned, -1 stays signed and true becomes 1.
    ExpectRequests({{"Item.SellItem(2, 5)", "6/0: 2 5"},
                    {"Item.SellItemByCount(7, 3)", "6/0: 7 3"},
                    {"Item.BuyBagSlot(3)", "47/0: 3"},
                    {"Item.BuyGamb(3)", "53/0: 3"},
                    {"Item.GetGambReward(3, 70000)", "53/1: 4464 3"},
                    {"Item.BuyFund(2)", "49/0: 2"},
                    {"Item.GetFundReward(5)", "49/1: 5"},
                    {"Item.WishWear(3, 1)", "61/3: 3 1"},
                    {"Item.OpenWishSlot(3)", "61/4: 3"},
                    {"Item.JihuoWisperPices(65537)", "48/0: 1"},
                    {"Item.JihuoWisper(65537)", "48/1: 1"},
                    {"Item.WishFortune()", "63/0:"},
                    {"Item.ActiveCelerity(3, 2)", "60/0: 3 2"},
                    {"Item.SuitSoltLevelUp(1, 2, 3)", "57/0: 1 2 3"},
                    {"Item.FlushRandShop(4)", "23/1: 4"},
                    {"Item.Levelup(3, 1)", "1/0: 3 1"},
                    {"Item.Expup(3, 2, 5, 6, true)", "2/0: 3 2 5 6 1"},
                    {"Item.EquipStarUpAll_Request(1, {3}, 2, {200})", "2/1: 1 2 8 0 0 0 256"},
                    {"Item.Startup(3)", "3/0: 3"},
                    {"Item.BoxExpUp_Request(3, 2, 5, 6, false)", "44/0: 3 2 5 6 0"},
                    {"Item.RandProp(2, 5, -1)", "24/0: 2 5 -1"},
                    {"Item.SaveRandProp(2, 5)", "24/1: 2 5"},
                    {"Item.EquipBoxRandProp(1, 5, 6)", "45/0: 1 5 6"},
                    {"Item.SaveEquipBoxRandProp(1, 5)", "45/1: 1 5"},
                    {"Item.UnlockEquipBoxRandProp(1, 5)", "45/2: 1 5"},
                    {"Item.TranExtProp(1, 2, 3, 4)", "25/0: 1 2 3 4"},
                    {"Item.SpiritLevelup(2, 3000000000)", "12/0: 2 3000000000"},
                    {"Item.SpiritHeartActive(39)", "14/0: 39"},
                    {"Item.SpiritHeartInset(39, 5)", "27/0: 39 5"},
                    {"Item.SpiritHeartResetExt(39, 5)", "15/0: 39 5"},
                    {"Item.SpiritHeartSaveExt(39)", "15/1: 39"},
                    {"Item.SpiritHeartUnlockExt(39)", "15/2: 39"}});
}

TEST_F(ItemInterfaceTest, UsesMovesAndSellsWhatTheBagHolds) {
    TellBag({MakeItem(11, 200001, 3), MakeItem(12, 200002)});
    const std::string guid = "0B00000000000000";
    // Runs a call that must return nothing and describes its request as slot, count and argument.
    // Left out in the script, the count is 1 and the argument -1.
    const auto use = [&](const std::string& call) {
        EXPECT_EQ(Run(call), "") << call;
        const auto request = session.Receive<PDUseItem>();
        return std::to_string(request.ItemPos.BoxIndex) + "x" + std::to_string(request.UseNum) + " " +
               std::to_string(request.UseArg);
    };
    EXPECT_EQ(use("Item.OnGetItemUse_Request(2, 0)"), "0x1 -1");
    EXPECT_EQ(use("Item.OnGetItemUse_Request(2, 0, 2)"), "0x2 -1");
    EXPECT_EQ(use("Item.OnGetUseSelectItem_Request(2, 0, 2, 5)"), "0x2 5");
    // Messages put the slot ahead of the box, the reverse of the script, in four bytes each: the
    // swap goes as 0, 2, 5, 2. SellItemBatch reads pairs, so the fifth number, left alone, is
    // dropped and the count in front is 2. An empty slot, an empty list and nil send nothing.
    ExpectRequests({{"Item.OnGetItemUse_Request(2, 9)", ""},
                    {"Item.SwapItem(2, 0, 2, 5)", "545:00000000020000000500000002000000"},
                    {"Item.SellItemBatch({2, 0, 2, 1, 2})", "549:0200"
                                                            "0000000002000000"
                                                            "0100000002000000"},
                    {"Item.SellItemBatch({}) Item.SellItemBatch(nil)", ""},
                    {"Item.OnItemSort_Request(2)", "556:02"},
                    {"Item.OnItemLottery_Request(1, true)", "551:0101"}});
}

TEST_F(ItemInterfaceTest, TellsOfShopsAndSuits) {
    tables.Add("SuitIntensify", "INT INT INT\nID Level Num\n1 2 3");
    Put(items.GetPlayerDBShopBox(), R"({ItemList = {{ShopID = 5, ItemNum = 7}}, RandShopList = {{ShopType = 2,
        FlushCount = 3, LastRandShopTime = 4, RandItemList = {{ShopID = 8}, {ShopID = -1}, {ShopID = 9}}}}})");
    Put(items.GetSuitBox(), "{ActiveLevel = 6, SuitSlotList = {{Level = 1, Exp = 2}}}");
    Put(items.GetPlayerLotteryBox(), "{InfoList = {{Count = 1, TotalCount = 2, VipCount = 3, Timeout = 4}}}");
    // IDs are cut to their fields: 65541 - 65536 = 5 finds the 7 bought, and 258 - 256 = 2 finds
    // the random shop, whose -1 entry is skipped. Shop type 3 has no data yet still answers True,
    // with a zero count and an empty list.
    Expect({
        {"return Item.GetShopPurchaseHistory(65541), Item.GetShopPurchaseHistory(6), Item.GetLastRandShopTime(2), "
         "Item.GetLastRandShopTime(3)",
         "7|0|4|0"},
        {"local t = {} local there = Item.GetRandShop(258, t) return there, show(t)",
         "True|{FlushCount=3,RandItemList={8,9}}"},
        {"local t = {} local there = Item.GetRandShop(3, t) return there, show(t)",
         "True|{FlushCount=0,RandItemList={}}"},
        {"return got(Item.GetSuitSlot, 0), got(Item.GetSuitSlot, 10), Item.GetSuitActiveLevel(), "
         "Item.GetSuitIntensifyConfig(9, 9), Item.GetEquipSlotConfig(9, 9)",
         "{Exp=2,Level=1}|{}|6||"},
        {"return got(Item.GetLotteryInfo, filled(Item.GetLotteryBox)[1])",
         "{Count=1,Timeout=4,TotalCount=2,VipCount=3}"},
    });
}

TEST_F(ItemInterfaceTest, TellsOfMounts) {
    tables.Add("ItemHorse", "INT INT\nID Type\n5 2\n6 2\n7 1");
    const uint32_t now = TimeAPI::GetTime();
    // A horse's time ends at Timeout + TotalTime, 1500 for horse 7 and long past, while -1 in both
    // keeps horse 5 from timing out. Horse 8 has no ItemHorse row, so listing type 2 adds 5 and 6
    // alone, after what the table already held.
    Put(session.Get<HorseLogic>().GetHorseBox(), R"({HorseList = {{HorseID = 5, Timeout = -1, TotalTime = -1},
        {HorseID = 7, Star = 2, Timeout = 1000, TotalTime = 500}, {HorseID = 6}, {HorseID = 8}},
        IntensifyList = {{}, {HorseID = 1, Star = 2, Bless = 3, UseHorseID = 4, TransferHorse = 5, Exp = 6,
                              SlotList = {{}, {TotalTimes = 7, DailyTimes = 8}}}}})");
    Run("Horse = HorseInterface");
    // Index 5 and slot 3 are out of range and raise a Lua error instead of leaving the table
    // empty; pcall turns that into False.
    Expect({
        {"local t = filled(Horse.GetHorseInfo, 5) return t.Timeout, t.TotalTime, t.IsTimeout, t.ReallTime",
         "-1|-1|False|4294967295"},
        {"return got(Horse.GetHorseInfo, 7), got(Horse.GetHorseInfo, 9)",
         "{HorseID=7,IsTimeout=true,ReallTime=1500,Star=2,Timeout=1000,TotalTime=500}|{}"},
        {"return Horse.IsHorseUnlock(5), Horse.IsHorseUnlock(9), Horse.IsHorseUnlock(-1)", "True|False|False"},
        {"local t = {'a', 'b'} Horse.GetAllHorseInfo(2, t) return show(t)", "{a,b,5,6}"},
        {"return got(Horse.GetHorseBoxInfo, 1), got(Horse.GetHorseSpiritInfo, 1, 1)",
         "{HorseBless=3,HorseID=1,HorseStar=2,HorseStarExp=6,TransferHorse=5,UseHorse=4}|{DailyTimes=8,TotalTimes=7}"},
        {"return pcall(Horse.GetHorseBoxInfo, 5, {}), pcall(Horse.GetHorseSpiritInfo, 1, 3, {}), Horse.New() ~= nil",
         "False|False|True"},
    });
    Edit(session.Get<HorseLogic>().GetHorseBox()).HorseList[1].TotalTime = now - 1000 + 1;
    EXPECT_EQ(Run("return filled(HorseInterface.GetHorseInfo, 7).IsTimeout"), "False") << "a second is left";
    Worn().Update(13, MakeItem(12, 1000001));
    ExpectRequests({{"Horse.HorseUnlock(5)", "36/0: 5"},
                    {"Horse.HorseSlotUse(1, 258)", "46/0: 1 2"},
                    {"Horse.HorseStarUp(1, 2, 3, 4, 5)", "37/0: 1 2 3 4 5"},
                    {"Horse.HorseQualityUp(1, -2)", "38/0: 1 -2"},
                    {"Horse.AddExpPetTime(1, 2)", "64/0: 1 2"},
                    {"Horse.VehicleRide_Request(7)", "player 6: 7"},
                    {"Horse.VehicleLeave_Request() Horse.SetVehicleObjID(7)", ""}});
    // The item used is the one worn at slot 13, put there above; 77 is no horse in the list.
    Run("Horse.InstallHorse(77)");
    EXPECT_EQ(session.Receive<PDUseItem>().ItemPos.BoxIndex, 13u);
}

TEST_F(ItemInterfaceTest, TellsOfFashionAndTheMall) {
    // GetShopItemConf keys its answer by ShopType: item 500 has rows of types 1 and 3, while the
    // row with ID 3 sells 501. Since pairs has no fixed order, the snippet sorts the keys.
    tables.Add("Shop", "INT INT INT\nID ItemID ShopType\n1 500 1\n2 500 3\n3 501 2");
    // Effects are flags counted from 0, so 5 has effect 2 but not 1. Having and using differ:
    // effect 0 is flagged, yet UseEffectIndex names 2.
    Put(items.GetFashionBox(), R"({UseFashionList = {7, 8}, FashionList = {
        {FashionID = 5, EffectFlag = {0, 2}, UseEffectIndex = 2, Star = 3}}})");
    Put(session.Get<Logic::MallLogic>().GetItemList(), "{}");
    // Filling entry 1 needs a list of two. Entry 0 keeps its defaults and isn't listed, so the
    // script's table grows by one, after its own 'mine'.
    Edit(session.Get<Logic::MallLogic>().GetItemList()).resize(2);
    FillFrom(lua, "{MallID = 1, ItemID = 500, ItemStackNum = 2, Price = 3}",
             Edit(session.Get<Logic::MallLogic>().GetItemList()).at(1));
    Run("Fashion, Mall = FashionInterface, MallInterface");
    Expect({
        {"return Fashion.HaveFashion(5), Fashion.HaveFashion(6), Fashion.GetFashionStar(5), Fashion.GetFashionStar(6)",
         "True|False|3|0"},
        {"return Fashion.HaveEffect(5, 1), Fashion.HaveEffect(5, 2), Fashion.HaveEffect(5, 3), "
         "Fashion.HaveUseEffect(5, 2), Fashion.HaveUseEffect(5, 0)",
         "False|True|False|True|False"},
        {"return Fashion.GetWearFashion(1), Fashion.GetWearFashion(2)", "8|0"},
        {"local t = {'mine'} Mall.GetMallItemList(t) return #t, Mall.GetMallID(t[2]), Mall.GetMallItemID(t[2]), "
         "Mall.GetMallItemNum(t[2]), Mall.GetMallItemPrice(t[2]), (pcall(Mall.GetMallID, nil))",
         "2|1|500|2|3|False"},
        {"local t, keys = filled(Mall.GetShopItemConf, 500), {} for key in pairs(t) do table.insert(keys, key) end "
         "table.sort(keys) return show(keys), got(Mall.GetShopItemConf, 9)",
         "{1,3}|{}"},
    });
    ExpectRequests({{"Mall.ShopBuy(1, 2, 3000000000, 4, 5, 6)", "23/0: 1 2 3000000000 4 5 6"},
                    {"Fashion.FashionOpt_Request(-1, 2)", ""}});
}
