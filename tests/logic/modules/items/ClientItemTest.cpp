/*
 * Checks a read-only view that joins an item with its configuration rows: when it is valid, which
 * filters it matches and what fighting power it yields. The fixture fills small tables in which
 * each column of the main equipment row has its own value, so that a mixed-up field shows. The
 * view reads the item through a pointer, so the item must outlive it and later changes to the item
 * count at once.
 */
#include "logic/modules/items/ClientItem.h"

#include "support/logic/ConfigTables.h"
#include "support/logic/ItemMaker.h"

using namespace ClientLogic;
using ObjClient::ClientItem;

namespace {

class ClientItemTest : public testing::Test {
protected:
    ClientItemTest() {
        tables.Add("ItemRule", R"(
            INT BOOL
            ID  CanStack
            1   1)");
        tables.Add("Item", R"(
            INT     INT    BYTE INT
            ID      RuleID Type NeedLevel
            500     1      1    10
            501     9      1    10
            502     -      1    10
            1999999 1      3    10)");
        tables.Add("Equip", R"(
            INT     INT    BYTE BYTE     BYTE     BYTE BYTE  BYTE    INT       BYTE      SET         SET                  SET
            ID      RuleID Type SubType1 SubType2 Role Level Quality NeedLevel EquipSlot ItemProperty RoleItemProperty    ExtendParam
            1000000 1      0    1        2        3    4     5       6         7         1=3;2=11     3=1(10);4=1(1000)   C_UP_START_PROP_FACTOR=(0,150,115)
            1999998 1      255  1        2        3    4     5       6         7         1=3          -                   -)");
        tables.Add("Fighting", R"(
            INT INT    FLOAT
            ID  PropID Factor
            1   1      1
            2   2      10
            3   3      0.5)");
    }

    ConfigTables tables;
};

} // namespace

TEST_F(ClientItemTest, IsValidOnlyWithBothRows) {
    const DItem good = MakeItem(1, 500, 4);
    ClientItem view(&good);
    EXPECT_TRUE(view.IsStack());
    EXPECT_EQ(view.GetStackNum(), 4);
    EXPECT_EQ(view.GetNeedLevel(), 10);
    // In turn: a rule without a row, no rule at all, an item without a row, and an invalid GUID on
    // an otherwise good item.
    const DItem wrong[] = {MakeItem(1, 501), MakeItem(1, 502), MakeItem(1, 503), MakeItem(INVALID_ID, 500)};
    for (const DItem& item : wrong) {
        SCOPED_TRACE(item.ItemID);
        EXPECT_FALSE(view.Init(&item));
        EXPECT_EQ(view.GetType(), 255);
        EXPECT_EQ(view.GetEquipSlot(), 0);
        EXPECT_EQ(view.GetItemID(), 0xFFFFFFFF);
        // An invalid view reports type 255, yet asking for 255 must not match it.
        EXPECT_FALSE(view.IsMatchItem(255));
        // Filled again each time, so that the next failing Init has real values to clear.
        view.Init(&good);
    }
    EXPECT_FALSE(view.Init(nullptr));
    EXPECT_EQ(view.GetStackNum(), 0);
    EXPECT_EQ(view.GetFighting(3, true), 0);
    EXPECT_THROW(view.GetItemExtProp(), base::NullReference);
}

TEST_F(ClientItemTest, MatchesWhatIsAskedFor) {
    const DItem item = MakeItem(1, 1000000);
    const ClientItem view(&item);
    EXPECT_TRUE(view.IsMatchItem(0));
    // After the type come both subtypes, quality 5, role 3, needed level 6 and level 4, which is
    // not the order of the table's columns.
    EXPECT_TRUE(view.IsMatchItem(0, 1, 2, 5, 3, 6, 4));
    EXPECT_FALSE(view.IsMatchItem(255)) << "a type is no wild card";
    EXPECT_FALSE(view.IsMatchItem(0, 2));
    EXPECT_FALSE(view.IsMatchItem(0, 255, 1));
    EXPECT_FALSE(view.IsMatchItem(0, 255, 255, 4));
    EXPECT_FALSE(view.IsMatchItem(0, 255, 255, 255, 2));
    EXPECT_FALSE(view.IsMatchItem(0, 255, 255, 255, 255, 7));
    // The needed level is a lower bound: the item's 6 satisfies 5 but not the 7 asked for above.
    EXPECT_TRUE(view.IsMatchItem(0, 255, 255, 255, 255, 5));
    EXPECT_FALSE(view.IsMatchItem(0, 255, 255, 255, 255, -1, 3));
    const DItem last = MakeItem(1, 1999998), beyond = MakeItem(1, 1999999);
    EXPECT_TRUE(ClientItem(&last).IsMatchItem(255));
    EXPECT_TRUE(ClientItem(&beyond).IsMatchItem(3)) << "the last id is no equipment";
}

TEST_F(ClientItemTest, FightingPowerCutsEachProperty) {
    DItem item = MakeItem(1, 1000000);
    const ClientItem view(&item);
    EXPECT_EQ(view.GetFighting(9, true), 3 + 110) << "a factor of 0 counts as none";
    item.StarLevel = 1;
    // Star 1 has the factor 150 percent. 3 becomes 4.5, cut to 4, and 11 becomes 16.5, cut to 16
    // before it is weighted with 10; a later cut would give 165 instead of 160.
    EXPECT_EQ(view.GetFighting(9, true), 4 + 160);
    EXPECT_EQ(view.GetFighting(9, false), 3 + 110);
    EXPECT_EQ(view.GetFighting(3, true), 4 + 10 + 160) << "the role's own property is not scaled";
    item.StarLevel = 200; // beyond the list
    EXPECT_EQ(view.GetFighting(9, true), 3 + 110);

    item.CommonProp.SetPropertyValue(0, 3, 3, 1);
    item.CommonProp.SetPropertyValue(2, 3, 2, 0); // behind a gap
    item.ExtProp.SetPropertyValue(7, 3, 3, 0);
    EXPECT_EQ(view.GetFighting_BaseProp(9, false), 113 + 2);
    EXPECT_EQ(view.GetFighting_ExtProp(), 1);
    // 113 + 2 + 1 makes 116, while uncut parts would give 113 + 2.5 + 1.5 = 117.
    EXPECT_EQ(view.GetFighting(9, false), 116) << "both parts are cut before the sum";
}
