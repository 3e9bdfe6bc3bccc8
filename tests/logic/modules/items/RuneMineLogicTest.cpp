/*
 * Shows that the mine's answer is split between two modules: RuneMineLogic keeps the profit type
 * and the miners, while the items are found through ItemLogic as one more box.
 */
#include "logic/modules/items/RuneMineLogic.h"

#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

TEST(RuneMineLogicTest, TheMinesItemsAreABoxOfThePlayer) {
    LogicSession session;
    session.EnterScene();
    RuneMineLogic& mine = session.Get<RuneMineLogic>();
    ItemLogic& items = session.Get<ItemLogic>();
    // Of these operations only 2 is sent, followed by the 7 in four bytes.
    for (const int operation : {0, 2, 5, 255}) mine.RuneMineOpt_OnRequest(static_cast<uint8_t>(operation), 7);
    EXPECT_EQ(session.Sent(), "725:0207000000");
    EXPECT_EQ(items.GetItemBox(ItemBoxType::RuneMine), nullptr);

    PDGetRuneMineBoxResult result;
    result.RuneMineBox.ProfitType = 3;
    RuneMinerInfo miner;
    miner.LastDigTime = 50;
    result.RuneMineBox.MinerList.Add(miner);
    DItem rune;
    rune.ItemGUID = 1;
    rune.ItemID = 500;
    rune.StackCount = 4;
    // The slot is opened before the item is put into it.
    result.RuneMineBox.MineBox.SetValidTime(99, INVALID_ID);
    result.RuneMineBox.MineBox.Update(99, rune);
    EXPECT_EQ(session.Tell(result), "");
    EXPECT_EQ(mine.GetProfitType(), 3);
    EXPECT_EQ(mine.GetMinerList()[0].LastDigTime, 50u);
    EXPECT_EQ(items.GetItemNum(ItemBoxType::RuneMine, 500), 4);

    session.Client().Stop();
    // 255 stands for no profit type, as 0 would be a value.
    EXPECT_EQ(mine.GetProfitType(), 255);
    EXPECT_EQ(mine.GetMinerList().GetSize(), 0);
    EXPECT_EQ(items.GetItemNum(ItemBoxType::RuneMine, 500), 0);
}
