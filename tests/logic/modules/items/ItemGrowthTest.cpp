/*
 * Checks how fashions, spirits, wishes and suits change through server messages, and how they show
 * in the item boxes. Most tests send a result or a numbered notice, compare the notices that
 * follow, then read the box that should have changed. Indexes at and past the end of a list come
 * up often, because some notices are passed on even where others are dropped. One test lets a
 * listener leave the scene in the middle of a message, which demands that handlers leave the
 * emptied boxes alone afterwards.
 */
#include "base/Format.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "support/logic/ItemSession.h"

using namespace ClientLogic;

// Fashions, spirits, wishes and suits.

namespace {

class FashionSession : public ItemSession {
protected:
    FashionSession() {
        // The type picks the place in UseFashionList, which has room for types 0 and 1, so fashion
        // 3 can be owned but not used. Fashion 4 names a piece that isn't in the bag.
        tables.Add("ItemFashion", R"(
            INT INT  INT     INT       INT
            ID  Type EquipID WeaponID1 WeaponID2
            1   0    1000012 -         -
            2   1    1000002 1000010   1000013
            3   2    1000012 -         -
            4   0    7       -         -)");
        TellBag({{0, MakeItem(10, 1000010)}, {2, MakeItem(12, 1000012)}, {3, MakeItem(13, 1000013)}});
    }
    std::string Tell(uint8_t opt, int32_t fashion_id, int32_t param = -1) {
        // Emptied first, so that it holds just the positions shown by this message, written as
        // box/slot.
        shown.clear();
        PDItemFashionResult result;
        result.Opt = opt;
        result.FashionID = fashion_id;
        result.Param = param;
        result.Timeout = 1000;
        return session.Tell(result);
    }
};

} // namespace

TEST_F(FashionSession, FashionsShowAmongTheEquipment) {
    for (const int id : {1, 2, 3, 4}) EXPECT_EQ(Tell(2, id), base::Format("OnFashionUpdate({0})", id));
    EXPECT_EQ(Tell(2, 1), "") << "it is there already";
    EXPECT_EQ(items.GetFashionBox().FindFashionInfo(1).Timeout, 1000u);

    EXPECT_EQ(Tell(0, 1), "OnItemBoxUpdate(1,false) OnUpdateBoxPos() OnFashionUse(1)");
    EXPECT_EQ(shown, "1/12");
    EXPECT_EQ(items.GetItem(1, 12)->ItemGUID, 12u);
    // Using a fashion shows the piece in box 1 without taking it out of the bag, so the same GUID
    // is found in both.
    EXPECT_EQ(items.GetItem(2, 2)->ItemGUID, 12u);
    EXPECT_EQ(Tell(0, 2), "OnItemBoxUpdate(1,false) OnUpdateBoxPos() OnFashionUse(2)");
    EXPECT_EQ(shown, "1/10");
    // The bag holds both weapons of fashion 2, but just the first one is shown.
    EXPECT_EQ(items.GetItem(1, 13), nullptr);
    EXPECT_EQ(Tell(0, 4), "OnFashionUse(4)") << "also without its piece";
    const auto& used = std::as_const(items.GetFashionBox().UseFashionList);
    EXPECT_EQ(used[0], 4);
    EXPECT_EQ(used[1], 2);
    for (const int id : {3, 5}) EXPECT_EQ(Tell(0, id) + Tell(1, id), "");

    EXPECT_EQ(Tell(1, 2), "OnFashionUnuse(2)");
    EXPECT_EQ(items.GetItem(1, 10), nullptr);
    EXPECT_NE(items.GetItem(1, 12), nullptr);
    // Fashion 4 had taken the place of type 0, yet the piece of fashion 1 was still shown. Taking
    // off fashion 1 clears both the piece and the place, whichever of the two fashions holds it.
    EXPECT_EQ(Tell(1, 1), "OnFashionUnuse(1)");
    EXPECT_EQ(items.GetItem(1, 12), nullptr);
    EXPECT_EQ(used[0], -1);
}

TEST_F(FashionSession, FashionsHaveEffects) {
    Tell(2, 1);
    EXPECT_EQ(Tell(4, 1, 2), "OnFashionUpdate(1)");
    EXPECT_EQ(Tell(4, 1, 3), "OnFashionUpdate(1)");
    EXPECT_EQ(Tell(4, 1, -1), "OnFashionUpdate(1)");
    EXPECT_EQ(Tell(5, 1, 2), "OnFashionEffectUse(1,2)");
    const FashionInfo& fashion = items.GetFashionBox().FindFashionInfo(1);
    // After the id 1 and the timeout 1000 (e8030000, low byte first) comes 02, the effect in use.
    // The parameters 3 and -1 were announced like 2 but leave no mark: bits 2 and 3 together would
    // make 0c, not 04.
    EXPECT_EQ(Written(fashion), "01000000e803000002040000000000");
    EXPECT_EQ(Tell(6, 1, 2), "OnFashionEffectUnuse(1,2)");
    // The reference still points at the entry in the box, so it shows the change without a new
    // search.
    EXPECT_EQ(fashion.UseEffectIndex, 255);
    EXPECT_EQ(Tell(4, 9, 1) + Tell(5, 9, 1) + Tell(6, 9, 1) + Tell(7, 1, 1), "");
    // A removal is announced even if the fashion was never owned.
    EXPECT_EQ(Tell(3, 9), "OnFashionUpdate(9)");
    EXPECT_EQ(Tell(3, 1), "OnFashionUpdate(1)");
    EXPECT_FALSE(items.GetFashionBox().FindFashionInfo(1).IsValid());

    PDFashionBoxUpdate update;
    update.Fashion.FashionID = 8;
    update.FashionIndex = 1;
    // The only fashion was just removed, so index 1 is turned down, while index 0 below takes the
    // new entry.
    EXPECT_EQ(session.Tell(update), "");
    update.FashionIndex = 0;
    EXPECT_EQ(session.Tell(update), "OnFashionUpdate(8)");
    PDFashionBoxResult box;
    EXPECT_EQ(session.Tell(box), "OnUpdateShopItemBox()");
    EXPECT_EQ(items.GetFashionBox().FashionList.GetSize(), 0);

    items.OnFashionOpt_Request(5, -1, 1);
    items.OnFashionOpt_Request(5, 1, 2);
    // Only the second request is sent; the one for fashion -1 stops before it reaches the wire.
    EXPECT_EQ(session.Sent(), "703:0501000000FFFFFFFFFF02000000");
}

TEST_F(FashionSession, AListenerMayEndTheSession) {
    session.Client().OnLeaveScene(1);
    // Taken after leaving the scene, this is the state that each round must come back to.
    const std::string clean = Boxes();
    // Runs inside the handler that raised the notice, so the boxes are emptied before that handler
    // returns. If it then wrote on, its values would show up in the comparison with the clean
    // state.
    const auto leave = [&](const std::string&) { session.Client().OnLeaveScene(1); };
    const std::function<void()> notices[] = {
        [&] {
            PDSwapItemResult swap;
            swap.Source = {2, 0};
            swap.Target = {1, 0};
            session.Tell(swap);
        },
        [&] {
            PDDeleteItemResult deleted;
            deleted.BoxPos = {2, 0};
            session.Tell(deleted);
        },
        [&] { Tell(0, 2); },
        [&] { Tell(1, 2); },
        [&] { Tell(6, 2); },
        [&] {
            PDWishInfoUpdateSC wish;
            wish.Info.WishID = 1;
            session.Tell(wish);
        },
        [&] { TellNotice(94, 0, 1, 1); },
    };
    for (const auto& notice : notices) {
        TellBag({{0, MakeItem(10, 1000010)}, {2, MakeItem(12, 1000012)}});
        Tell(2, 2);
        // Hooked up only after the bag and the fashion are in place, as their own notices would
        // otherwise end the session too early. It is unhooked before the next round for the same
        // reason.
        session.graphics.onCall = leave;
        notice();
        session.graphics.onCall = nullptr;
        items.GetPlayerEquipBox().RandCountList.CleanUp(0); // these stay until the equipment comes anew
        EXPECT_EQ(Boxes(), clean) << &notice - notices;
    }
}

TEST_F(ItemSession, SpiritsGrow) {
    PDGetSpiritBagResult result;
    Fill(result.Bag.SpiritBag[2], {{1, MakeItem(5, 600)}}, 40);
    result.Bag.SetLevel(3, 9);
    EXPECT_EQ(session.Tell(result), "OnDragonUpdate()");
    // SpiritBag[2] is reached as box 14, and its items count in GetItemNum like those of other
    // boxes.
    EXPECT_EQ(items.GetItem(14, 1)->ItemGUID, 5u);
    EXPECT_EQ(items.GetItemNum(600), 1);

    auto& spirits = items.GetPlayerDBSpiritBox();
    EXPECT_EQ(TellNotice(4, 1, 70), "OnUpdateSpiritExp(1)");
    EXPECT_EQ(TellNotice(5, 1, 2), "OnUpdateSpiritLevel(1)");
    EXPECT_EQ(TellNotice(4, 7, 70), "OnUpdateSpiritExp(7)");
    EXPECT_EQ(spirits.GetExp(1), 70);
    EXPECT_EQ(spirits.GetLevel(1), 2);
    EXPECT_EQ(spirits.GetLevel(3), 9);
    for (const int slot : {0, 39, 40, 255})
        EXPECT_EQ(TellNotice(6, slot, 1) + TellNotice(7, slot, 600) + TellNotice(7, slot, -1), "");
    // Of the four slots, 0 and 39 lie within the 40 and are counted; 40 and 255 are dropped.
    EXPECT_EQ(spirits.SpiritHeartBox.ActiveFlag.GetValidNum(), 2);
    // The -1 sent after 600 is ignored and doesn't take the gem out.
    EXPECT_EQ(spirits.SpiritHeartBox.InsetGemList[39], 600u);
    // Slot 40 is announced although the list ends at 39, so a listener must check the index
    // itself.
    EXPECT_EQ(TellNotice(95, 0, 39, 4) + TellNotice(95, 0, 40, 4),
              "OnSpiritHeartRandCountUpdate(39)OnSpiritHeartRandCountUpdate(40)");
    EXPECT_EQ(spirits.SpiritHeartBox.RandCountList[39], 4u);
}

TEST_F(ItemSession, WishesAndSuitsGrow) {
    std::string wishes;
    session.graphics.Watch<WishInfo>(
        [&](const WishInfo& wish) { wishes += std::to_string(wish.WishID) + ":" + std::to_string(wish.Star) + " "; });
    PDWishInfoUpdateSC update;
    // An update with the default id, 65535, is ignored.
    EXPECT_EQ(session.Tell(update), "");
    update.Info.WishID = 7;
    update.Info.Star = 1;
    EXPECT_EQ(session.Tell(update), "OnWishInfoUpdate()");
    update.Info.Star = 2;
    session.Tell(update);
    EXPECT_EQ(wishes, "7:1 65535:0 7:2 7:1 ") << "each time the new state and the old one";
    // The second update replaces the entry with the same id instead of adding another.
    EXPECT_EQ(items.GetWishBox().WishList.GetSize(), 1);

    EXPECT_EQ(TellNotice(91, 0, 4), "OnWishSlotUnlock(4)");
    EXPECT_EQ(TellNotice(92, 0, 4, 7), "OnWishWear(4,7)");
    EXPECT_EQ(items.GetWishBox().FindWishSlotIndex(7), 4);
    // Both ends are tested: -1 lies before the first slot and 30 past the last.
    for (const int slot : {-1, 30}) EXPECT_EQ(TellNotice(91, 0, slot) + TellNotice(92, 0, slot, 7), "");

    EXPECT_EQ(items.GetSuitBox().ActiveLevel, 1);
    EXPECT_EQ(TellNotice(93, 0, 3), "OnSuitActiveLevelUpdate(3)");
    EXPECT_EQ(TellNotice(45, 9, 5, 60), "OnSuitLevelUp(9)");
    // Slot 9 is the last one of the suit, so slot 10 changes nothing and raises no notice.
    EXPECT_EQ(TellNotice(45, 10, 5, 60), "");
    EXPECT_EQ(items.GetSuitBox().SuitSlotList[9].Exp, 60u);
    EXPECT_EQ(TellNotice(94, 0, 9, 2) + TellNotice(94, 0, 12, 2),
              "OnEquipBoxRandCountUpdate(9)OnEquipBoxRandCountUpdate(12)");
    EXPECT_EQ(items.GetPlayerEquipBox().RandCountList[9], 2u);
    EXPECT_EQ(TellNotice(96, 0, 500, 3), "OnUseItemSuccess(500,3)");
}
