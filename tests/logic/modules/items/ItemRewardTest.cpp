/*
 * Covers what the client gathers from rewards and purchases, and when it lets go of it again.
 * Notices and mall offers come in several parts that build up a list, and the closing part is what
 * the graphics side hears of. Draws, purchases and shop times are kept longer and end with a size
 * limit, a reset or the clock. The tests send such parts and resets one after another on one
 * session, so each expected text includes what earlier steps left behind.
 */
#include "base/Format.h"
#include "logic/protocol/items/ShopMessages.h"
#include "support/logic/ItemSession.h"

using namespace ClientLogic;

// Reward notices, draws, shops and the mall.

namespace {

/// A part of a reward notice: 0 opens it, 1 goes on, 2 closes it.
PDItemRewardNoticeResult Notice(uint8_t type, uint8_t state, const std::vector<ItemRewardNotice>& lines = {}) {
    PDItemRewardNoticeResult notice;
    notice.NoticeType = type;
    notice.NoticeState = state;
    // An update at the index equal to the size appends the line.
    for (const ItemRewardNotice& line : lines) notice.ItemList.Update(notice.ItemList.GetSize(), line);
    return notice;
}
// The empty default item suits lines that name only an id and a number. Lines of type 3 bring the
// item itself, and those of type 2 use the id as a box and the number as a slot.
ItemRewardNotice Line(uint8_t data_type, uint32_t id, int32_t num, const DItem& item = DItem()) {
    ItemRewardNotice line;
    line.DataType = data_type;
    line.ItemID = id;
    line.ItemNum = num;
    line.ItemInfo = item;
    return line;
}

} // namespace

TEST_F(ItemSession, ANoticeCollectsWhatWasEarned) {
    // Reads the list the client has built, which can differ from the lines that were sent.
    const auto lines = [&](uint8_t type) {
        std::string text;
        for (const ItemRewardNotice& line : items.GetNoticeItem(type)->ClientItemList)
            text += std::to_string(line.DataType) + ":" + std::to_string(line.ItemID) + "x" +
                    std::to_string(line.ItemNum) + " ";
        return text;
    };
    EXPECT_EQ(session.Tell(Notice(3, 0)), "");
    EXPECT_EQ(session.Tell(Notice(3, 1, {Line(0, 500, 2), Line(1, 500, 7)})), "");
    EXPECT_EQ(session.Tell(Notice(3, 2, {Line(0, 500, 3)})), "OnRewardItemMessage()");
    // Lines merge when both type and id agree: 2 + 3 of type 0 make 5 across two parts, while the
    // 7 of type 1 stay apart.
    EXPECT_EQ(lines(3), "0:500x5 1:500x7 ");
    EXPECT_EQ(items.GetNoticeItem(3)->NoticeState, 2);

    // Some types keep their lines apart.
    session.Tell(Notice(25, 0));
    session.Tell(Notice(25, 1, {Line(0, 500, 2), Line(0, 500, 3)}));
    EXPECT_EQ(lines(25), "0:500x2 0:500x3 ");

    // Whole items lie in a box of the notice, as long as there is room.
    TellBag({{4, MakeItem(77, 501)}});
    session.Tell(Notice(50, 0));
    session.Tell(Notice(50, 1, {Line(2, 2, 4), Line(2, 2, 5), Line(3, 500, 1, MakeItem(78, 500))}));
    // The item in bag slot 4 is copied to slot 0 of box 150 and its line now points there. Bag
    // slot 5 is empty, so that line stays as it was. The item sent along goes to slot 1 and its
    // line becomes type 2.
    EXPECT_EQ(lines(50), "2:150x0 2:2x5 2:150x1 ");
    PDDeleteItemResult deleted;
    deleted.BoxPos = {2, 4};
    session.Tell(deleted);
    // The copy in the notice outlives the item in the bag. Box numbers 150 and 249 both lead to
    // the notice's items, 250 doesn't.
    EXPECT_EQ(items.GetItem(150, 0)->ItemGUID, 77u);
    EXPECT_EQ(items.GetItem(249, 1)->ItemGUID, 78u);
    EXPECT_EQ(items.GetItem(250, 1), nullptr);
    PDMergeItemResult merged;
    merged.BoxPos = {249, 1};
    merged.Item = MakeItem(78, 500);
    merged.Item.StarLevel = 3;
    session.Tell(merged);
    EXPECT_EQ(items.GetItem(249, 1)->StarLevel, 3) << "a merge reaches the items of notices";
    // Nineteen more items meet a box of 20 slots with two taken. Eighteen fill slots 2 to 19, and
    // the last one keeps its line of type 3.
    for (int i = 2; i < 21; ++i) session.Tell(Notice(50, 1, {Line(3, 500, 1, MakeItem(100 + i, 500))}));
    EXPECT_TRUE(lines(50).ends_with("2:150x19 3:500x1 "));

    // Types 150 and 255 and state 3 are out of range, so these parts are ignored, even the one for
    // the existing notice 50.
    for (const auto& [type, state] : {std::pair(150, 1), std::pair(255, 2), std::pair(50, 3)})
        EXPECT_EQ(session.Tell(Notice(type, state, {Line(0, 500, 2)})), "");
    EXPECT_TRUE(lines(50).ends_with("2:150x19 3:500x1 "));
    EXPECT_EQ(items.GetNoticeItem(150), nullptr);
    // Opening a notice again clears both its lines and its items.
    session.Tell(Notice(50, 0));
    EXPECT_EQ(lines(50), "");
    EXPECT_EQ(items.GetItem(150, 0), nullptr);
}

TEST_F(ItemSession, NotableDrawsAreKept) {
    DItem drawn = MakeItem(88, 501);
    drawn.Skills.SkillList[1] = 9;
    // Both lines are recorded. The first brings no item, so its GUID has all bits set; the second
    // takes GUID and skill from the item.
    session.Tell(Notice(27, 1, {Line(0, 501, 1), Line(3, 501, 1, drawn)}));
    // Too plain, not drawn, unknown, of another type.
    session.Tell(Notice(27, 1, {Line(0, 500, 1), Line(1, 501, 1), Line(0, 9, 1), Line(2, 2, 9)}));
    EXPECT_EQ(session.Tell(Notice(30, 2, {Line(0, 501, 1)})), "OnRewardItemMessage()");
    // A reference to the kept list, so the later checks see it grow.
    const auto& draws = *items.GetGambItemList(1);
    ASSERT_EQ(draws.GetSize(), 2);
    EXPECT_EQ(draws[0].ItemGUID, 0xFFFFFFFFFFFFFFFF);
    EXPECT_EQ(draws[1].ItemGUID, 88u);
    EXPECT_EQ(draws[1].SkillID, 9u);
    EXPECT_EQ(draws[1].CharName.GetString(), "Player1");
    EXPECT_EQ(draws[1].CreateTime, 1'700'000'000u);

    // 2 + 99 draws are one more than the 100 that are kept. The oldest drops out, and GUID 88
    // moves to the front.
    for (int i = 0; i < 99; ++i) session.Tell(Notice(27, 1, {Line(0, 501, 1)}));
    EXPECT_EQ(draws.GetSize(), 100);
    EXPECT_EQ(draws[0].ItemGUID, 88u);
    EXPECT_EQ(items.GetGambItemList(0)->GetSize(), 0);
    for (const int type : {-1, 4}) EXPECT_EQ(items.GetGambItemList(type), nullptr);
}

TEST_F(ItemSession, PurchasesCountUntilTheirReset) {
    // The three limits read as daily, weekly and permanent. Offer 5 is left out on purpose, to see
    // what happens to a purchase without a row.
    tables.Add("Shop", R"(
        INT INT SET
        ID  ItemID BuyLimitType
        1   500 a=[每日刷新]
        2   500 a=[每周刷新]
        3   500 -
        4   500 a=[永久])");
    PDShopItem bought;
    for (const int id : {1, 2, 3, 4, 5}) {
        bought.ItemInfo.ShopID = static_cast<uint16_t>(id);
        bought.ItemInfo.ItemNum = 10 * id;
        EXPECT_EQ(session.Tell(bought), base::Format("OnUpdateShopItem({0},{1})", id, 10 * id));
    }
    // Offer 5 is told of again: its count is replaced, 50 becoming 51, and no second entry
    // appears.
    bought.ItemInfo.ItemNum = 51;
    session.Tell(bought);
    EXPECT_EQ(TellNotice(10, 9, 0), "");
    const auto purchases = [&] {
        std::string text;
        for (const ShopItemInfo& info : items.GetPlayerDBShopBox().ItemList)
            text += std::to_string(info.ShopID) + "x" + std::to_string(info.ItemNum) + " ";
        return text;
    };
    EXPECT_EQ(purchases(), "1x10 2x20 3x30 4x40 5x51 ");

    PDUpdateLotteryInfoResult lottery;
    lottery.Info.Count = 5;
    // There are three lotteries, 0 to 2; news of a fourth is ignored.
    for (const int type : {0, 1, 2, 3}) {
        lottery.LotteryType = static_cast<uint8_t>(type);
        EXPECT_EQ(session.Tell(lottery), type < 3 ? base::Format("OnLotterInfoUpdate({0})", type) : "");
    }
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::ResetWeek);
    EXPECT_EQ(purchases(), "1x10 3x30 4x40 5x51 ");
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::ResetDaily);
    EXPECT_EQ(purchases(), "4x40 5x51 ") << "an offer without a limit counts for a day, one without a row for ever";
    const auto& draws = items.GetPlayerLotteryBox().InfoList;
    // All three stood at 5. A sum of 5 with the middle one still at 5 means that the resets
    // cleared the other two.
    EXPECT_EQ(draws[0].Count + draws[1].Count + draws[2].Count, 5);
    EXPECT_EQ(draws[1].Count, 5);
    // Unlike the earlier notice with 9, this one removes the permanent offer that both resets left
    // alone.
    EXPECT_EQ(TellNotice(10, 4, 0), "");
    EXPECT_EQ(purchases(), "5x51 ");

    items.OnItemLottery_Request(ITEM_LOTTERY_TYPE::ITEM_LOTTERY_TYPE_2, true);
    EXPECT_EQ(session.Sent(), "551:0201");
}

TEST_F(ItemSession, AsksForANewOfferOnceItHasChanged) {
    // The refresh times are seconds of the day: 18000 is 5 hours and 75600 is 21 hours.
    tables.Add("RandShop", R"(
        INT INT      SET
        ID  ShopType RefreshTime
        1   3        a=18000;b=75600
        2   4        -)");
    // It is 22:13, and the offer changes at 5:00 and 21:00.
    const auto ask = [&](uint8_t type) {
        items.RandShopTime_OnRequest(type);
        return session.Sent();
    };
    const char* request = "818:03010300000000000000";
    EXPECT_EQ(ask(3), request);
    EXPECT_EQ(ask(3), request) << "there is no shop yet that notes the time";
    // Type 4 has no refresh times and the others have no row, so there is nothing to wait for.
    EXPECT_EQ(ask(4) + ask(5) + ask(20), "");

    PDRandShop shop;
    shop.ShopInfo.ShopType = 3;
    shop.ShopInfo.LastRandShopTime = 1'700'000'000 - 4400; // 21:00
    EXPECT_EQ(session.Tell(shop), "OnUpdateRandShop()");
    // Clears what the new shop may have sent, so that the next check sees only the question.
    session.Sent();
    EXPECT_EQ(ask(3), "");
    // One second before 21:00 makes the offer older than the last change. At 2:13 that change lies
    // on the day before, so looking only at today's times would miss it.
    shop.ShopInfo.LastRandShopTime -= 1;
    session.Tell(shop);
    session.clock.Advance(4 * 3600 * 1000); // past midnight
    EXPECT_EQ(ask(3), request);
    // Asking is noted in the shop, so the same change isn't asked about twice.
    EXPECT_EQ(ask(3), "");
    // It is now 5:13, and the change at 5:00 calls for another question.
    session.clock.Advance(3 * 3600 * 1000);
    EXPECT_EQ(ask(3), request);
}

TEST_F(ItemSession, SellsWhatHasAPlace) {
    std::vector<BOX_POS> sold{{0, 1}, {2, INVALID_ID}, {251, 0}};
    items.SellItemBatch_OnRequest(sold);
    EXPECT_EQ(session.Sent(), "");
    sold.push_back({2, 5});
    items.SellItemBatch_OnRequest(sold);
    // Only 2/5 is left of the four: a count of 1 in two bytes, then slot 5 and box 2. The other
    // three are skipped without spoiling the sale.
    EXPECT_EQ(session.Sent(), "549:01000500000002000000");
    for (uint32_t slot = 0; slot < 120; ++slot) sold.push_back({2, slot});
    items.SellItemBatch_OnRequest(sold);
    session.Step();
    // The list has grown to 124 entries, but one request carries no more than 100.
    EXPECT_EQ(session.server.Receive<PDSellItemBatch>().SellItemList.GetSize(), 100);
}

TEST_F(ItemSession, TheMallComesInPieces) {
    auto& mall = session.Get<Logic::MallLogic>();
    const auto tell = [&](uint8_t opt, const std::vector<int>& ids) {
        PDMallItemList list;
        list.Opt = opt;
        MallItemData offer;
        for (offer.MallID = -1; const int id : ids) {
            offer.MallID = id;
            list.ItemList.Update(list.ItemList.GetSize(), offer);
        }
        std::string text = session.Tell(list) + "|";
        for (const MallItemData& item : mall.GetItemList()) text += std::to_string(item.MallID) + " ";
        return text;
    };
    // Option 0 starts a new list and 1 adds to it, even without a start and without dropping
    // duplicates. Option 2 only announces the end, so its own offer isn't taken, and 3 is ignored.
    EXPECT_EQ(tell(1, {9}), "|9 ");
    EXPECT_EQ(tell(0, {1, 2}), "|1 2 ");
    EXPECT_EQ(tell(1, {2}), "|1 2 2 ");
    EXPECT_EQ(tell(2, {3}), "OnMallItemListUpdate()|1 2 2 ");
    EXPECT_EQ(tell(3, {3}), "|1 2 2 ");
    // The list outlasts leaving with 0 and is dropped with 1.
    session.Client().OnLeaveScene(0);
    EXPECT_EQ(mall.GetItemList().size(), 3u);
    session.Client().OnLeaveScene(1);
    EXPECT_TRUE(mall.GetItemList().empty());
}
