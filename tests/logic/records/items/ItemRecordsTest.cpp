/*
 * Pins how item, fashion, spirit, shop and wish records are written and how the containers around
 * them choose a slot. DItemBox has the most rules: a slot has an end time that is compared with
 * the server time, so its fixture sets both clocks before it opens slots. A box packet carries a
 * count, one flag bit per slot, the flagged items and then arrays for the slots, and reading must
 * cope with a count that disagrees with the flags.
 */
#include "base/Clock.h"
#include "logic/records/activities/WishRecords.h"
#include "logic/records/items/FashionRecords.h"
#include "logic/records/items/ShopRecords.h"
#include "logic/records/items/SpiritRecords.h"
#include "logic/support/TimeAPI.h"
#include "support/logic/ItemMaker.h"
#include "support/logic/RecordLayout.h"

using namespace ClientLogic;

namespace {

// Eight type bytes, eight four-byte values and eight single bytes: 8 + 32 + 8 = 48.
constexpr const char* ExtProp = "FF*8 00*40";
constexpr const char* Item = "FF*12 00*2 FF*4  00*3 FF*4  00*5  FF*5 00*25  FF*8 00*40  00  FF*8";

} // namespace

TEST(ItemRecords, Layouts) {
    EXPECT_LAYOUT(DItem, 117, Item);
    EXPECT_LAYOUT(BOX_POS, 8, "00*8", "FF*5 00*3");
    EXPECT_LAYOUT(PlayerEquipBoxAll, 1299, Times(10, ExtProp) + "00*779 00*40");

    EXPECT_LAYOUT(FashionInfo, 15, "FF*9 00 00 00*4");
    EXPECT_LAYOUT(DFashionBox, 10, "00*2 FF*8");
    EXPECT_LAYOUT(ClientFashionInfo, 5, "FF*5");
    EXPECT_LAYOUT(ClientFashionInfoList, 10, "FF*10");
    EXPECT_LAYOUT(EquipModel, 1, "00");
    EXPECT_LAYOUT(EquipModelList, 55, "00*55");

    EXPECT_LAYOUT(DBSpiritHeartBox, 2245, "FF*160 " + Times(40, ExtProp) + "00*5 00*160");
    // Levels, four bags of 567 bytes and the pattern of a DBSpiritHeartBox: 32 + 4 * 567 + 2245 =
    // 4545.
    EXPECT_LAYOUT(PlayerDBSpiritBox, 4545, "00*32 00*2268 FF*160 " + Times(40, ExtProp) + "00*5 00*160");

    EXPECT_LAYOUT(WishInfo, 8, "FFFF 00*6");
    EXPECT_LAYOUT(WishSlotInfo, 3, "FFFF 00");
    EXPECT_LAYOUT(DWishBox, 2, "00*2");
    EXPECT_LAYOUT(DSuitSlot, 5, "00*5");
    EXPECT_LAYOUT(DSuitBox, 51, "00*50 01");

    EXPECT_LAYOUT(ShopItemInfo, 6, "FFFF 00*4");
    EXPECT_LAYOUT(RandShopItemInfo, 2, "FFFF");
    EXPECT_LAYOUT(RandShopInfo, 8, "FF 00 00*2 00*4");
    EXPECT_LAYOUT(PlayerDBShopBox, 3, "00*3");
    EXPECT_LAYOUT(MallItemData, 43, "FF*4 00*4 FF*4 00*2 FF 00*28");
    EXPECT_LAYOUT(DBLotteryInfo, 7, "00*7");
    EXPECT_LAYOUT(DPlayerLotteryBox, 21, "00*21");
}

TEST(ItemRecords, FieldsInTheirPlaces) {
    DItem item = MakeItem(1, 2, 3);
    item.LifeTime = 4;
    item.Locker.LockFlag.Set(16, true);
    item.Locker.LockTimeout[0] = 5;
    item.StarExp = 6;
    item.StarLevel = 7;
    item.CommonProp.SetPropertyValue(4, 8, 9, 1);
    item.CommonProp.SetPropertyValue(5, 99, 99, 1); // there is no such position
    item.ExtProp.SetPropertyValue(0, 10, -2, 1);
    item.OtherProp.FashionEvolve = 11;
    item.Skills.SkillList[1] = 12;
    // Bit 16 is the lowest bit of the third flag byte, hence 000001. Position 4 is the last of
    // five common properties, so 08 follows four blank types and 9 follows four zero values.
    EXPECT_EQ(Written(item), Hex("01 00*7 02000000 0300 04000000  000001 05000000  06000000 07 "
                                 "FF*4 08 00*16 09000000 00*4 01  0A FF*7 FEFFFFFF 00*28 01 00*7  0B  FF*4 0C000000"));
    // Gives the last used position plus one, not the number of used ones: just position 4 is
    // filled here.
    EXPECT_EQ(item.CommonProp.GetPropMaxNum(), 5);
    EXPECT_EQ(item.ExtProp.GetPropMaxNum(), 1);
    EXPECT_EQ(DItem().ExtProp.GetPropMaxNum(), 0);
    EXPECT_EQ(item.Skills.GetFirstValidSkill(), 12u);
    // The empty first skill, 4294967295, and the 12 of the second stand together without a
    // separator.
    EXPECT_EQ(item.Skills.ToString(), "被动技能:429496729512");
    EXPECT_EQ(item.OtherProp.ToString(), "时装进化:11");

    // The second argument travels first, as four bytes; the first one follows as one byte with
    // three zero bytes behind it.
    EXPECT_EQ(Written(BOX_POS(2, 1)), Hex("01000000 02 000000"));

    EquipModel model;
    model.Init(item);
    model.SetEvolve(2);
    // ID and evolve level share one 32-bit word, 0x20000002, with the level in the top bits. The
    // byte in front says whether the word follows.
    EXPECT_EQ(Written(model), Hex("01 02000020"));
    EXPECT_EQ(ReadFrom(model, "00"), 1);
    EXPECT_EQ(model.GetItemID(), 2u); // what isn't sent stays
    EXPECT_EQ(model.GetEvovle(), 2);
    EXPECT_EQ(EquipModel().GetEvovle(), 255);

    PlayerDBSpiritBox spirits;
    spirits.SetLevel(3, 1);
    spirits.SetLevel(4, 1);
    spirits.SpiritBag[1].SetValidTime(0, 2);
    // Level 3 lies at byte 3 * 4 = 12. Bag 1 starts at 32 + 567, and its end times begin 7 bytes
    // in.
    EXPECT_EQ(Written(spirits).substr(0, 2 * (32 + 567 + 11)), Hex("00*12 01000000 00*16  00*567  00*7 02000000"));
    EXPECT_EQ(spirits.GetLevel(4), 0);

    MallItemData offer;
    offer.MallID = 7;
    offer.SellEndTime = 5;
    EXPECT_EQ(offer.ToString(), "MallID:7 ItemID:4294967295 ItemStackNum:0 ItemNum:0 DiscountPrice:0 Price:0 Mask:0 "
                                "DiscountStartTime:0 DiscountEndTime:0 SellStartTime:0 SellEndTime:5");
    EXPECT_EQ(FashionInfo().ToString(), "fashion_id:-1 timeout:4294967295 UseEffectIndex:255 Star:0 Exp:0 ");
}

TEST(ItemRecords, LocksHoldByKindAndTime) {
    ItemLocker locker;
    for (int bit : {3, 16}) locker.LockFlag.Set(bit, true);
    EXPECT_TRUE(locker.IsLock(3));
    EXPECT_FALSE(locker.IsLock(4));
    EXPECT_FALSE(locker.IsLock(18));
    EXPECT_TRUE(locker.IsLock(16)); // without an end
    locker.LockTimeout[0] = 100;
    // Kind 16 is timed by LockTimeout[0], and the end is inclusive: the lock holds at 100 and is
    // gone at 101.
    EXPECT_TRUE(locker.IsLock(16, 100));
    EXPECT_FALSE(locker.IsLock(16, 101));
    EXPECT_FALSE(locker.IsLock(16));
    ItemLocker other = locker;
    EXPECT_TRUE(locker.Compare(other));
    other.LockTimeout[0] = 101;
    EXPECT_FALSE(locker.Compare(other));
}

class ItemBoxTest : public testing::Test {
protected:
    void SetUp() override {
        base::Clock::SetManual(0, 0);
        TimeAPI::Reset(1000, 0);
        // Slots 1 and 9 have no end, slot 2 is open up to and including 1000, the server time set
        // above, and the others stay closed.
        for (uint32_t slot : {1, 2, 9}) box.SetValidTime(slot, slot == 2 ? 1000 : INVALID_ID);
    }
    // The clock is shared by the whole process, so later tests would otherwise run on the manual
    // one.
    void TearDown() override { base::Clock::SetAutomatic(); }

    DItemBox box{10};
};

TEST_F(ItemBoxTest, ItemsGoIntoOpenEmptySlots) {
    EXPECT_EQ(box.GetSlotNum(), 3);
    EXPECT_EQ(box.Add(MakeItem(11, 500, 10)), 1u);
    box.Add(MakeItem(12, 500, 1), 1); // occupied
    box.Add(MakeItem(12, 500, 1), 0); // closed
    box.Add(MakeItem(12, 500, 1), 10);
    EXPECT_EQ(box.GetItemCount(500), 10);
    EXPECT_EQ(box.Add(MakeItem(12, 500, 5)), 2u);
    EXPECT_EQ(box.GetIdleNum(), 1);
    base::Clock::Advance(1000);
    EXPECT_EQ(box.GetSlotNum(), 2); // slot 2 has closed with its item in it
    EXPECT_EQ(box.Add(MakeItem(13, 7, 1)), 9u);
    EXPECT_EQ(box.Add(MakeItem(14, 7, 1)), 0xFFFFFFFF);
    // Items in a closed slot still count: 10 + 5.
    EXPECT_EQ(box.GetItemCount(500), 15);

    ItemSlotList found;
    box.FindGroup(500, found);
    ASSERT_EQ(found.size(), 2u);
    EXPECT_EQ(found[1].Key, 2u);
    EXPECT_EQ(found[1].Value, box.Get(2));

    // Remove compares the item's GUID; INVALID_ID skips this check and takes whatever lies in the
    // slot.
    EXPECT_FALSE(box.Remove(1, 12));
    EXPECT_TRUE(box.Remove(1, 11));
    EXPECT_TRUE(box.Remove(2, INVALID_ID));
    EXPECT_FALSE(box.Remove(10, INVALID_ID));
    EXPECT_FALSE(box.Update(10, MakeItem(1, 1, 1)));
    EXPECT_EQ(box.GetValidNum(), 1);
    EXPECT_EQ(box.Get(10), nullptr);
    EXPECT_FALSE(box.GetRef(10).IsValid());
}

TEST_F(ItemBoxTest, TravelsWithItsItemsInFront) {
    box.SetStage(3, 60);
    box.SetStar(3, 3);
    EXPECT_EQ(box.GetMixStar(3), 47);
    EXPECT_EQ(box.GetMixStar(10), 0);
    // Unlike Add, Update fills slot 0 although it is closed.
    box.Update(0, MakeItem(1, 2, 3));
    box.Update(9, MakeItem(4, 5, 6));
    // Count, flags, two items and 14 bytes for each of the ten slots make 378.
    EXPECT_EQ(box.GetPacketSize(), 2u + 2 + 2 * 117 + 140);
    const std::string written = Written(box);
    // The flag bytes 01 02 are bits 0 and 9, the two filled slots.
    EXPECT_EQ(written, Hex("0200 0102") + Written(*box.Get(0)) + Written(*box.Get(9)) +
                           Hex("00*4 FF*4 E8030000 00*24 FF*4  00*40  00*20  00*6 0300 00*12  00*6 3C00 00*12"));
    DItemBox read(10);
    EXPECT_EQ(ReadFrom(read, written), 378);
    EXPECT_EQ(Written(read), written);

    // More items announced than flagged, and more flagged than announced.
    read.CleanUp();
    // 1000 items are announced but one flag is set, so one item is read, into slot 2: 2 + 2 + 117
    // + 140 = 261.
    EXPECT_EQ(ReadFrom(read, Hex("E803 0400") + Written(MakeItem(1, 2, 3)) + Hex("00*140")), 261);
    EXPECT_TRUE(read.Get(2)->IsValid());
    read.CleanUp();
    // Bits 1 to 3 are set but the count is one, so the arrays are expected right after the item
    // for slot 1.
    EXPECT_EQ(ReadFrom(read, Hex("0100 0E00") + Written(MakeItem(1, 2, 3)) + Hex("00*140")), 261);
    EXPECT_EQ(read.GetValidNum(), 1);
    EXPECT_TRUE(read.Get(1)->IsValid());
    EXPECT_EQ(ReadFrom(read, "0100"), -1);
}

TEST(ItemRecords, AFashionTakesTheHoleThatAnotherLeft) {
    DFashionBox box;
    FashionInfo fashion;
    for (int id : {1, 2, 3}) {
        fashion.FashionID = id;
        box.AddFashionInfo(fashion);
    }
    box.RemoveFashionInfo(2);
    EXPECT_FALSE(box.FindFashionInfo(2).IsValid());
    // The hole is still sent: 10 + 3 * 15 = 55.
    EXPECT_EQ(box.GetPacketSize(), 55u);
    fashion.FashionID = 4;
    EXPECT_EQ(box.AddFashionInfo(fashion), 1);
    EXPECT_EQ(box.FashionList.GetSize(), 3);
}

TEST(ItemRecords, WishSlotsAreFoundByTheWishInThem) {
    DWishBox box;
    box.WishSlotList[4].WishID = 9;
    EXPECT_EQ(box.FindWishSlotIndex(9), 4);
    EXPECT_EQ(box.FindWishSlotIndex(8), -1);
    // Empty slots hold this very ID, so the search must refuse it or it would report the first
    // empty slot.
    EXPECT_EQ(box.FindWishSlotIndex(INVALID_ID), -1);
}
