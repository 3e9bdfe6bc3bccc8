#include "logic/modules/items/HorseLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "support/game/FacadeTest.h"
#include "support/logic/ItemMaker.h"

using namespace ClientLogic;

namespace {

class ItemInterfaceTest : public FacadeTest {
protected:
    ItemInterfaceTest() {
        tables.Add("ItemRule", "INT BOOL\n ID CanStack\n 1 1");
        tables.Add("Item", R"(
            INT    INT    BYTE BYTE     BYTE     BYTE       INT
            ID     RuleID Type SubType1 SubType2 DefaultBox NeedLevel
            200001 1      6    8        1        2          10
            200002 1      1    4        2        255        5
            200003 1      6    8        1        2          40)");
        tables.Add("Equip", R"(
            INT     BYTE BYTE      BYTE       SET           SET
            ID      Type EquipSlot DefaultBox ItemProperty  RoleItemProperty
            1000001 0    1         2          3=100;3=50;4=0 1=7(40);2=8(9)
            1000002 0    1         2          3=200         -
            1000003 0    1         2          3=300         -
            1000004 0    2         2          3=10          -)");
        tables.Add("Fighting", R"(
            INT INT    FLOAT
            ID  PropID Factor
            1   3      1.5
            2   7      1)");
        Run("Item = ItemInterface");
    }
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
    TellBag({MakeItem(11, 200001, 2)});
    Expect({{"return item.StackCount", "2"}});
}

TEST_F(ItemInterfaceTest, UsesStacksInTheirOrder) {
    TellBag({MakeItem(11, 200001, 3), MakeItem(12, 200002), MakeItem(13, 200001, 300)});
    const auto used = [&] {
        const auto request = session.Receive<PDUseItem>();
        return std::to_string(request.ItemPos.BoxIndex) + "x" + std::to_string(request.UseNum);
    };
    Expect({{"return Item.UseItem(2, 200001, 304), Item.UseItem(2, 200001, 5)", "False|True"}});
    EXPECT_EQ(used(), "0x3");
    EXPECT_EQ(used(), "2x2");
    Expect({{"return Item.UseItem(2, 200001, 263)", "True"}});
    for (const char* expected : {"0x3", "2x255", "2x5"}) EXPECT_EQ(used(), expected) << "a count travels in one byte";
    EXPECT_EQ(session.Sent(), "");
}

TEST_F(ItemInterfaceTest, PacksListsIntoTheArgumentsOfServices) {
    ExpectServices({
        {"Item.BoxStarUpAll_Request({3}, {0, 65, 200})", "44/1: 8 1 2 0 256"},
        {"Item.BoxStarUpAll_Request({3}, {270})", ""},
        {"Item.EquipStarUpAll_Request(1, {}, 2, {1})", ""},
        {"Item.ChangeWishState(2, 9)", "61/2: 9"},
        {"HorseInterface.HorseStarUp(1, 2, 3, 4, 5)", "37/0: 1 2 3 4 5"},
    });
    const std::pair<const char*, const char*> arguments[] = {
        {"Item.GetGambReward(3, 70000)", ": 4464 3"},
        {"Item.LevelupAll(10, {{10, 3}, {17, 1}, {18, 258}, {9, 5}})", ": 10 72057594037927939 2"},
        {"Item.SpiritLevelUpAll_OnRequest({{1, 2, 3}})", ": 8589934593 3 0 0 0 0 0"},
        {"Item.SpiritLevelUpAll_OnRequest({[2] = {-1, 5, 0}})", ": 0 0 5 0 0 0 0"},
        {"MallInterface.ShopBuy(1, 2, 3000000000, 4, 5, 6)", ": 1 2 3000000000 4 5 6"},
    };
    for (const auto& [text, end] : arguments) {
        const std::string request = Service(text);
        EXPECT_TRUE(request.ends_with(end)) << text << " sends " << request;
    }
}

TEST_F(ItemInterfaceTest, ListsAndScoresProperties) {
    TellBag({MakeItem(11, 1000001)});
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
    Run(R"(function recommended()
        local ids = {}
        for i, entry in ipairs(filled(Item.AddItemToRecommendListFromBag)) do ids[i] = entry.ITEM_ID end
        return show(ids)
    end)");
    TellBag({MakeItem(11, 200001), MakeItem(12, 200001), MakeItem(13, 200002), MakeItem(14, 200003),
             MakeItem(15, 1000004), MakeItem(16, 1000002), MakeItem(17, 1000003), MakeItem(18, 1000001)});
    EXPECT_EQ(Run("return recommended()"), "{1000003,1000004,200001}");
    Worn().Update(1, MakeItem(20, 1000003));
    EXPECT_EQ(Run("return recommended()"), "{1000004,200001}") << "an equal one is no better";
}

TEST_F(ItemInterfaceTest, TellsOfMountsAndFashion) {
    HorseInfo horse;
    horse.HorseID = 5;
    horse.Timeout = horse.TotalTime = INVALID_ID;
    Edit(session.Get<HorseLogic>().GetHorseBox()).HorseList.Add(horse);
    Expect({
        {"local t = filled(HorseInterface.GetHorseInfo, 5) return t.Timeout, t.TotalTime, t.IsTimeout, t.ReallTime",
         "-1|-1|False|4294967295"},
        {"return HorseInterface.IsHorseUnlock(5), HorseInterface.IsHorseUnlock(-1), got(HorseInterface.GetHorseInfo, "
         "6)",
         "True|False|{}"},
        {"return FashionInterface.HaveFashion(1), FashionInterface.HaveEffect(1, 3), "
         "FashionInterface.GetWearFashion(2)",
         "False|False|0"},
    });
}
