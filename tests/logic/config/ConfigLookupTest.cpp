/*
 * Checks the lookups of LogicClientConfig on small tables written out in each test. Load writes
 * them as files with an index, empties the shared store and fills it again, either straight from
 * the folder or through Feed, which packs what a second store has read. Both ways must give the
 * same answers, so the tests run once for each. The store is a singleton: a second Load in a test
 * empties it, and results from the first are not used after that.
 */
#include "base/Log.h"
#include "logic/config/StringChecker.h"
#include "logic/records/items/FashionRecords.h"
#include "logic/support/GameError.h"
#include "support/logic/ConfigTables.h"

using namespace ClientLogic;

namespace {

// All bits set, which is -1 as an unsigned number. It is passed in where no skill or level is
// meant, and comes back where no id is found.
constexpr std::uint32_t none = 0xFFFFFFFF;

// One table in readable form: a line of column types, a line of column names, then the rows, with
// "-" for a cell without a value. The pointers refer to string literals and own nothing.
struct Table {
    const char* name;
    const char* text;
    // Goes into the RepeatKey column of the index as 1 or 0.
    bool repeatKey = false;
};

/// The same small tables, once read from text files and once packed and fed as on the device.
class ConfigLookup : public testing::TestWithParam<const char*> {
protected:
    // The folder's name is the same for every test in a process and the store is shared, so both
    // have to be cleared before the next test.
    ~ConfigLookup() override {
        std::filesystem::remove_all(folder_);
        LogicClientConfig::CleanUp();
    }

    // Writes the tables, fills the store with them and returns it. The files must be complete
    // before either way of loading begins, because Feed reads the same folder.
    LogicClientConfig& Load(const std::vector<Table>& tables) {
        RegisterLogic();
        std::string index = "STRING STRING BOOL BOOL INT BOOL\nType Path Combine ReadPack StartLoad RepeatKey\n";
        for (const Table& table : tables) {
            const std::string name = table.name;
            base::WriteFile(folder_ + "/" + name + ".txt", TableText(table.text));
            // ReadPack and StartLoad are 1 for each table, and Feed checks that both values
            // survive the packing.
            index += name + " /" + name + ".txt 1 1 1 " + (table.repeatKey ? "1\n" : "0\n");
        }
        base::WriteFile(folder_ + "/Client/TableConfig.txt", TableText(index));

        LogicClientConfig::Instance();
        // Drops the tables of an earlier Load. The store is fetched anew afterwards, so no
        // reference from before the clean-up is carried on.
        LogicClientConfig::CleanUp();
        LogicClientConfig& store = *LogicClientConfig::Instance();
        // Has to be set before any table is read. Feed gives its own store the same function, so
        // that both turn string keys into the same numbers.
        store.HandleConvertStringKey = base::StringHash;
        // The parameter is a plain character pointer. Comparing it with a std::string compares the
        // text and not the addresses.
        if (GetParam() == std::string("text"))
            store.Init(folder_);
        else
            Feed(store);
        return store;
    }

    // Lists the keys in the order of the rows, so comparisons check the order as well as the
    // selection.
    static std::vector<std::int32_t> Keys(const RowList* rows) {
        std::vector<std::int32_t> keys;
        for (const RowPtr& row : base::Deref(rows)) keys.push_back(row->Key());
        return keys;
    }

private:
    // Reads the text files into a store of its own, takes out its strings, integers and tables,
    // and hands them to the tested store in packed form. The strings and integers go in first,
    // before the index and the tables.
    void Feed(LogicClientConfig& store) {
        LogicClientConfig maker;
        maker.HandleConvertStringKey = base::StringHash;
        const auto tables = maker.LoadAllTable(folder_).value();
        // Index 0 is filled with "null" and the maker is asked from index 1 on. The size of the
        // list is also the next index, and the loop ends at the first index without a text.
        std::vector<std::string> strings{"null"};
        while (const auto text = maker.GetString(static_cast<std::int32_t>(strings.size())))
            strings.emplace_back(*text);
        std::vector<std::int32_t> ints;
        // The end of the integers can't be seen directly, so each index is asked for with two
        // different defaults. A stored number comes back the same both times, while past the end
        // the answers are 1 and 2 and the loop stops.
        for (std::int32_t i = 0; maker.GetInt(i, 1) == maker.GetInt(i, 2); ++i) ints.push_back(maker.GetInt(i, 0));

        // Writes a list to bytes and reads it back, so the store receives data that has really
        // passed through the packed form.
        const auto unpack = [](const auto& list) {
            const base::Variant root = base::ReadObjectGraph(base::WriteObjectGraph(base::ToVariant(list)));
            return base::FromVariant<std::decay_t<decltype(list)>>(root);
        };
        store.SetStringData(unpack(strings));
        store.SetIntData(unpack(ints));
        const TablePtr index = store.ReadTable(base::WriteObjectGraph(base::ToVariant(maker.MainTable)));
        for (const RowPtr& row : index->AllData()) {
            const std::string type(row->GetString("Type").value());
            EXPECT_TRUE(row->GetBool("ReadPack", false));
            EXPECT_EQ(row->GetInt("StartLoad", -1), 1);
            store.AddSourceTable(type, base::WriteObjectGraph(base::ToVariant(tables.At(type))));
        }
    }

    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::string folder_ = testing::TempDir() + "tables" + std::to_string(getpid());
};
// The names of the two runs come from the parameter itself, so a failure shows whether the text or
// the packed way is concerned.
INSTANTIATE_TEST_SUITE_P(, ConfigLookup, testing::Values("text", "packed"),
                         [](const auto& info) { return info.param; });

} // namespace

// PreCheck names the blow before, so the combo is 100, 150, 102, although the row of 102 stands
// before that of 150. LoadUseSkillID takes the first skill and the last one used and gives the
// next, returning to 100 after 102. The first predecessor of 102 stays 150 instead of 100, because
// the row of 150 had not been read yet.
TEST_P(ConfigLookup, AComboReachesItsLastBlowInWhateverOrderItsRowsStand) {
    LogicClientConfig& store = Load({{"SkillTemplate", "INT INT\nID Pos\n1 4"}, {"Skill", R"(
            INT INT        SET
            ID  TemplateID PreCheck
            100 1          -
            102 1          CHECK_PRE_SKILL=150
            150 1          CHECK_PRE_SKILL=100
            200 1          CHECK_PRE_SKILL=201
            201 1          CHECK_PRE_SKILL=200)"}});
    EXPECT_EQ(store.LoadUseSkillID(100, 100), 150u);
    EXPECT_EQ(store.LoadUseSkillID(100, 150), 102u);
    EXPECT_EQ(store.LoadUseSkillID(100, 102), 100u);
    EXPECT_EQ(store.FirstPreSkillID(102), 150u) << "what was known when its row was read";
    EXPECT_EQ(store.FirstPreSkillID(200), 201u) << "a ring";
}

TEST_P(ConfigLookup, APrefixWithoutAReplacementIsDropped) {
    // The row has the key "S1." and no value. The prefix is taken off, and since no value is left
    // to recognise, the way back cannot restore it.
    LogicClientConfig& store = Load({{"ReplaceName", "INT STRING STRING\nID Key Value\n1 S1.\t"}});
    EXPECT_EQ(store.ReplaceName("S1.Tom", {}), "Tom");
    EXPECT_EQ(store.ReplaceNameValue("Tom", {}), "Tom");
}

TEST_P(ConfigLookup, SkillsFormChainsSlotsAndCoolDownGroups) {
    // Template 1 carries a chain of three blows, and 103 is a variant with a RuneQuality that also
    // names 101 as its predecessor. Template 2 belongs to a rune, template 3 has neither position
    // nor branch, and skill 500 points to a template that does not exist.
    LogicClientConfig& store = Load({{"SkillTemplate", R"(
            INT INT INT    INT  INT   SET            INT
            ID  Pos Branch Role CDID1 Option         SubType
            1   4   1      3    7     [初始技能]=1   -1
            2   7   1      3    -     -              2
            3   -   -      3    7     [初始技能]=1   -1
            4   12  0      3    -     -              -1)"},
                                     {"Skill", R"(
            INT INT        INT         INT    SET           SET                 SET
            ID  TemplateID RuneQuality RuneID ComposeCost   PreCheck            SkillAction
            100 1          0           0      -             -                   a=(5,-1,9)
            101 1          0           0      -             CHECK_PRE_SKILL=100 a=(-1)
            102 1          0           0      -             CHECK_PRE_SKILL=101 -
            103 1          2           0      -             CHECK_PRE_SKILL=101 -
            200 2          0           55     a=(4000009)   -                   -
            300 3          0           0      -             -                   -
            400 4          0           0      -             -                   -
            500 99         0           0      -             -                   -)"},
                                     {"Skill2", R"(
            INT INT        INT
            ID  TemplateID RuneQuality
            600 3          0)"}});

    // Without a last skill the first one is used. The chain then runs 100, 101, 102 and starts
    // over. Asked from 101 with 100 as the last skill, it gives 101 itself, as 100 is not among
    // the skills that follow 101.
    EXPECT_EQ(store.LoadUseSkillID(100, none), 100u);
    EXPECT_EQ(store.LoadUseSkillID(100, 100), 101u);
    EXPECT_EQ(store.LoadUseSkillID(100, 101), 102u);
    EXPECT_EQ(store.LoadUseSkillID(100, 102), 100u);
    EXPECT_EQ(store.LoadUseSkillID(101, 100), 101u);
    EXPECT_EQ(store.GetNextSkill(101, none), 102u) << "the first that names a skill follows it";
    EXPECT_EQ(store.GetPreSkill(103, none), none);
    EXPECT_EQ(store.FirstPreSkill(102), 100u);

    const struct {
        std::uint32_t skill;
        int slot, branch, pos; // -1: no slot
    } slots[] = {{101, 10, 1, 4}, {200, 13, 255, 7}, {300, -1, -1, -1}, {400, -1, -1, -1}, {500, -1, -1, -1}};
    for (const auto& [skill, slot, branch, pos] : slots) {
        const SkillSlotPosConf* found = store.GetSkillSlotPosConf(skill);
        // Checks both directions, found and not found. Stopping the test here on a mismatch keeps
        // the lines below from reading through a null pointer.
        ASSERT_EQ(found != nullptr, slot != -1) << skill;
        if (!found) continue;
        EXPECT_EQ(found->SlotPos, slot) << skill;
        EXPECT_EQ(found->Branch, branch) << skill;
        EXPECT_EQ(found->SkillPos, pos) << skill;
    }

    using IDs = std::vector<std::uint32_t>;
    const auto* sharing = store.GetCDIDSkillList(7);
    // Templates 1 and 3 have cool-down 7, so the group holds their skills from both skill tables,
    // including the rune variant 103 and 600 from Skill2. The same pointer on the second call
    // shows that the list is kept and not built again.
    EXPECT_EQ(base::Deref(sharing), (IDs{100, 101, 102, 103, 300, 600}));
    EXPECT_EQ(store.GetCDIDSkillList(7), sharing);
    EXPECT_EQ(store.GetCDIDSkillList(8), nullptr);
    EXPECT_EQ(store.GetCDIDBySkillID(101), 7);
    EXPECT_EQ(store.GetCDIDBySkillID(500), -1);

    // The action of 100 is a=(5,-1,9), and the answer is its third number. With the single
    // argument of 101 the answer is -1.
    EXPECT_EQ(store.GetSkillActionBySkillID(100), 9);
    EXPECT_EQ(store.GetSkillActionBySkillID(101), -1);
    EXPECT_TRUE(store.HaveInitSkill(102));
    EXPECT_FALSE(store.HaveInitSkill(103)) << "of a rune quality";
    // The variant 103 is left out because of its RuneQuality, although its template is marked as
    // an initial skill. In the next check 255 stands for the missing branch and position of
    // template 3.
    EXPECT_EQ(base::Deref(store.GetInitUsualSkillByJob(3)).At(1), (IDs{100, 101, 102}));
    EXPECT_EQ(base::Deref(store.GetInitSkillByJobBranchPos(3, 255, 255)), (IDs{300, 600}));
    // The answer is the rune 55 of skill 200, not the skill itself. The same rune is also found
    // through its job, branch and position, and through the item in ComposeCost.
    EXPECT_EQ(store.GetCommonSkills(), (IDs{55}));
    EXPECT_EQ(base::Deref(store.GetRuneSkillIDByJobBranchPos(3, 1, 7)), (IDs{200}));
    EXPECT_EQ(base::Deref(store.GetRuneIDByJobBranchPos(3, 1, 7)), (IDs{55}));
    EXPECT_EQ(store.GetRuneIDByRuneItemID(4000009), 55);
    EXPECT_EQ(store.GetSkillConf(600)->GetInt("TemplateID", -1), 3);
    EXPECT_EQ(store.GetSkillConf(700), nullptr);
}

TEST_P(ConfigLookup, ItemsAreFoundByIdQualityTypeAndCoolDown) {
    // Item 4000001 names four skills: 100 and 102 have a cool-down time, 101 has none and 999 does
    // not exist. Items and equipment share series 7, and the order of the rows differs from the
    // order of the ids on purpose of the list checks below.
    LogicClientConfig& store = Load({{"SkillTemplate", R"(
            INT INT
            ID  CDID1
            1   7)"},
                                     {"Skill", R"(
            INT INT        INT
            ID  TemplateID CD1Tick
            100 1          500
            101 1          -
            102 1          500)"},
                                     {"Item", R"(
            INT     BYTE BYTE     BYTE     INT    BYTE    SET             SET
            ID      Type SubType1 SubType2 Serier Quality SkillList1      ModeLSet
            4000001 6    2        1        7      3       100;101;102;999 2(11);4(12)
            4000002 1    5        1        7      4       -               -
            4000003 1    8        2        -      4       -               -
            1999999 1    10       2        8      1       -               -)"},
                                     {"Equip", R"(
            INT     BYTE BYTE     BYTE     INT    BYTE
            ID      Type SubType1 SubType2 Serier Quality
            1000001 2    1        1        7      3)"}});
    using IDs = std::vector<std::uint32_t>;

    const struct {
        std::uint32_t id;
        bool found;
    } ids[] = {{4000001, true}, {1000001, true}, {1999999, true}, {1000002, false}, {none, false}};
    for (const auto& [id, found] : ids) EXPECT_EQ(store.GetItemConfig(id) != nullptr, found) << id;

    // The item given only supplies the series, and the answer is the entry of that series with the
    // wanted quality. Item 4000003 has no series, so it finds nothing, not even itself with its
    // own quality 4.
    EXPECT_EQ(store.GetItemIDByQuality(4000001, 3), 1000001u) << "equipment wins over items";
    EXPECT_EQ(store.GetItemIDByQuality(1000001, 4), 4000002u);
    EXPECT_EQ(store.GetItemIDByQuality(1000001, 5), none);
    EXPECT_EQ(store.GetItemIDByQuality(4000003, 4), none);

    // Skills 100 and 102 each add the item once, so it stands there twice, and the cool-downs of
    // the item repeat in the same way.
    EXPECT_EQ(base::Deref(store.GetItemIDListByCdID(7)), (IDs{4000001, 4000001})) << "one for each skill";
    EXPECT_EQ(base::Deref(store.GetCdIDByItemID(4000001)), (std::vector<std::int32_t>{7, 7}));
    EXPECT_EQ(store.GetCdIDByItemID(4000002), nullptr);
    EXPECT_EQ(store.GetSpiritLevelupMaterial(), (IDs{4000002}));
    EXPECT_EQ(store.GetExtpropCostItemList(), (IDs{4000003}));
    EXPECT_EQ(store.GetSpiritExtpropMaterialList(), (IDs{1999999}));

    const RowList all = store.GetItemListByType(255, 255, 255);
    // With 255 three times, all entries match: equipment first, then the items as their rows
    // stand. Item 1999999 comes last despite its smaller id, so the list is not sorted.
    EXPECT_EQ(Keys(&all), (std::vector<std::int32_t>{1000001, 4000001, 4000002, 4000003, 1999999}));
    // The middle 255 matches any first subtype. Items 4000003 and 1999999 both fit, and the
    // earlier row wins.
    EXPECT_EQ(store.GetItemIDByType(1, 255, 2), 4000003u);
    EXPECT_EQ(store.GetItemIDByType(255, 255, 255), none) << "here 255 is a type";

    // ModeLSet is 2(11);4(12): key 4 gives 12, and -1 takes the first entry, 11. A key that is not
    // in the set and an item without a set both give -1.
    EXPECT_EQ(store.GetVisualItemModel(4000001, 4), 12);
    EXPECT_EQ(store.GetVisualItemModel(4000001, -1), 11);
    EXPECT_EQ(store.GetVisualItemModel(4000001, 5), -1);
    EXPECT_EQ(store.GetVisualItemModel(4000002, -1), -1);
}

TEST_P(ConfigLookup, EquipmentHasStarsRandomPropertiesAndSuits) {
    LogicClientConfig& store = Load({{"EquipStarUp", R"(
            INT BYTE    BYTE
            ID  Quality Star
            1   2       0
            2   2       5
            3   2       8
            4   4       6
            5   4       7
            6   2       5)"},
                                     {"Level", R"(
            INT   SET
            Level EquipBoxRandPropID
            10    3=900;4=-1)"},
                                     {"EquipRandProp", R"(
            INT      INT BYTE
            SystemID ID  Role
            1        900 2
            2        900 255
            3        -   2)"},
                                     {"Suit", R"(
            INT INT
            Key Level
            1   6)"}});
    // The rows of quality 2 have the stars 0, 5, 8 and 5. The answer is the star of the last row,
    // not the largest one.
    EXPECT_EQ(store.GetEquipStarupMaxStar(2), 5);
    EXPECT_EQ(store.GetEquipStarupMaxStar(3), 0) << "a quality without rows ends the search, not the client";
    EXPECT_EQ(store.GetEquipStarupMaxStar(4), 7);
    EXPECT_EQ(store.GetEquipStarupMaxStar(7), 0);
    EXPECT_EQ(store.GetEquipStarupConf(2, 8)->Key(), 3);
    // Rows 2 and 6 both have quality 2 and star 5, and the later row replaces the earlier.
    EXPECT_EQ(store.GetEquipStarupConf(2, 5)->Key(), 6);
    EXPECT_EQ(store.GetHorseEquipStarupConf(2, 5), nullptr);
    // Goes through two tables: level 10 turns quality 3 into the property id 900, and with role 2
    // that finds row 1. Quality 4 leads to -1, which must not match row 3, whose ID is missing.
    EXPECT_EQ(store.GetEquipStarRandPropConf(10, 3, 2)->Key(), 1);
    EXPECT_EQ(store.GetEquipStarRandPropConf(10, 4, 2), nullptr);
    // Row 2 carries the role 255, but asking for 255 does not find it.
    EXPECT_EQ(store.GetEquipRandPropConf(900, 255), nullptr);
    EXPECT_EQ(store.GetEquipSuitConfig(-1, 6)->Key(), 1) << "a row without a slot";
}

TEST_P(ConfigLookup, MountsFashionsAndWishesRiseInStars) {
    LogicClientConfig& store = Load({{"ItemHorse", R"(
            INT INT           INT     INT  SET
            ID  StarUpGroupID Quality Type PassiveSkillList
            1   10            0       0    -
            2   10            0       0    77
            3   10            300     0    78
            4   10            0       5    77)"},
                                     {"ItemHorseStarUp0", R"(
            INT INT     BYTE    BYTE
            ID  GroupID Quality Star
            1   10      0       9
            2   10      0       1
            3   10      2       0
            4   10      0       255)"},
                                     {"ItemFashionStarUp", R"(
            INT INT     BYTE    BYTE
            ID  GroupID Quality Star
            50  10      0       0)"},
                                     {"ItemFashion", R"(
            INT INT       INT         BYTE INT
            ID  FashionID IntensifyID Role Icon
            1   31        5           1    100
            2   31        5           1    200
            3   32        6           255  300)"},
                                     {"ItemFashionIntensify", R"(
            INT INT         INT
            ID  IntensifyID Level
            1   5           1
            2   5           2
            3   5           1)"},
                                     {"WishStarUp", R"(
            INT INT     BYTE    BYTE
            ID  GroupID Quality Star
            1   1       0       0)"},
                                     {"Wish", R"(
            INT INT           INT
            ID  StarUpGroupID Quality
            8   1             0)"}});
    // The star is a position in the list and not the Star column. For group 10 and quality 0 the
    // list is 50, 1, 2, so star 2 finds row 2, whose own Star is 1. Row 4 with the star 255 is not
    // in it. Qualities are counted in the same way, so the rows of quality 2 stand at position 1.
    EXPECT_EQ(store.GetHorseStarUpConf(10, 0, 0)->Key(), 50) << "fashions share the list and come first";
    EXPECT_EQ(store.GetHorseStarUpConf(10, 0, 2)->Key(), 2);
    EXPECT_EQ(store.GetHorseStarUpConf(10, 0, 3), nullptr);
    EXPECT_EQ(store.GetHorseStarUpConf(10, 2, 0), nullptr) << "two qualities count 0 and 1";
    // The cast makes the star a byte, which picks the overload that starts from a mount. Mount 1
    // leads to group 10 and quality 0, and star 1 is row 1.
    EXPECT_EQ(store.GetHorseStarUpConf(1, std::uint8_t{1})->Key(), 1);
    EXPECT_EQ(store.GetHorseMaxStar(1), 2);
    EXPECT_EQ(store.GetHorseMaxStar(11, 0), 0);
    EXPECT_EQ(store.GetHorseMaxQuality(1), 1);
    // The quality is cut to a byte: 300 - 256 = 44. An unknown mount gives 255.
    EXPECT_EQ(store.GetItemHorseQuality(3), 44);
    EXPECT_EQ(store.GetItemHorseQuality(9), 255);
    // Rows 1 to 3 have Type 0, and row 2 is the first of them with a PassiveSkillList.
    EXPECT_EQ(store.GetItemHorseBaseConfig(0)->Key(), 2);
    EXPECT_EQ(store.GetItemHorseBaseConfig(5), nullptr);
    // This list holds the rows of the mount table alone, without row 50 of the fashions that the
    // lookups above put first.
    EXPECT_EQ(Keys(store.GetItemHorseQualityConfList(10, 0, 0)), (std::vector<std::int32_t>{1, 2}));
    EXPECT_EQ(store.GetItemHorseStarUpTB("0"), store.GetTable("ItemHorseStarUp0"));
    EXPECT_EQ(store.GetItemHorseStarUpTB({}), nullptr);

    const auto& fashions = base::Deref(store.GetFashionItemByJob(1));
    // Two rows share FashionID 31 and make one entry, in which the first row stays with its icon
    // 100. The levels below treat a repeated level alike.
    ASSERT_EQ(fashions.size(), 1u);
    EXPECT_EQ(fashions.At(31)->GetIcon(), 100);
    EXPECT_EQ(store.GetFashionItemByJob(255), nullptr);
    EXPECT_EQ(base::Deref(store.GetFashionLevelList(31)).At(1)->Key(), 1);
    // Fashion 32 exists but its IntensifyID 6 has no rows, which gives an empty list and not null.
    EXPECT_TRUE(base::Deref(store.GetFashionLevelList(32)).empty());

    EXPECT_EQ(store.GetWishStarUpConf(8, 0)->Key(), 1);
    EXPECT_EQ(store.GetWishStarUpConf(9, 0), nullptr);
}

TEST_P(ConfigLookup, SpiritsPropertiesAndShops) {
    LogicClientConfig& store = Load({{"Spirit", R"(
            INT INT  INT   INT
            ID  Type Level LimitNum
            1   1    10    2
            2   1    20    2)"},
                                     {"PropertyShow", R"(
            INT INT     INT    BYTE
            ID  GroupID PropID Quality
            1   1       8      3
            2   1       6      3
            3   1       6      4
            4   1       8      3)"},
                                     {"Fighting", R"(
            INT INT    FLOAT
            ID  PropID Factor
            1   1      1.5
            2   2      0.3
            3   3      -0.5
            4   4      1E+12)"},
                                     {"Shop", R"(
            INT INT
            ID  ItemID
            1   -
            2   4000001
            3   4000001)"},
                                     {"RandShop", R"(
            INT INT
            ID  ShopType
            1   3
            2   257
            3   3
            4   -)"}});
    // Two levels allow two spirits, and the lower one, 10, is the level that unlocks them.
    EXPECT_EQ(store.GetSpiritUnlockLevel(1, 2), 10);
    EXPECT_EQ(store.GetSpiritUnlockLevel(1, 3), -1);
    EXPECT_EQ(store.GetSpiritConf(1, 20)->Key(), 2);
    EXPECT_EQ(store.GetSpiritConf(2, 20), nullptr);

    // Rows 1 and 4 agree in group, quality and property, and the later one wins.
    EXPECT_EQ(store.GetProperShowConf(1, 3, 8)->Key(), 4);
    std::vector<std::int32_t> order;
    // The result is kept in a variable because the loop runs over what value() refers to. Called
    // on a temporary, it could leave the loop with a list that is already gone.
    const auto ofQuality = store.GetProperShowListByQuality(1, 3);
    for (const auto& [property, row] : ofQuality.value()) order.push_back(property);
    // Property 8 comes before 6, as in the rows. Replacing row 1 by row 4 does not move it to the
    // end.
    EXPECT_EQ(order, (std::vector<std::int32_t>{8, 6}));
    // A known group without that quality gives an empty list, while an unknown group gives no list
    // at all.
    EXPECT_TRUE(store.GetProperShowListByQuality(1, 9).value().empty());
    EXPECT_FALSE(store.GetProperShowListByQuality(2, 3));

    // The parts are 1.5 * 3 = 4.5, 0.3 * 3 = 0.9 and -0.5 * 3 = -1.5, cut towards zero to 4, 0 and
    // -1, which makes 3. Rounding down would turn the last into -2 and the sum into 2. Property 9
    // has no factor and adds nothing.
    EXPECT_EQ(store.PropListFighting({{1, 3}, {2, 3}, {3, 3}, {9, 100}}), 3) << "each part is cut before the sum";
    // A product of 1E+12 does not fit into 32 bits, and the answer stops at the largest int
    // instead of wrapping.
    EXPECT_EQ(store.PropListFighting({{4, 1}}), 2147483647);

    // Shop types are cut to a byte, so 257 becomes 1. Each type is listed once in the order of its
    // first row, and the row without a type is left out.
    EXPECT_EQ(store.GetRandShopList(), (std::vector<std::uint8_t>{3, 1}));
    EXPECT_EQ(Keys(store.GetRandShopConf(3)), (std::vector<std::int32_t>{1, 3}));
    EXPECT_EQ(store.GetFirstRandShopConf(1)->Key(), 2);
    EXPECT_EQ(store.GetFirstRandShopConf(2), nullptr);
    EXPECT_EQ(store.GetShopConf(2)->Key(), 2);
    EXPECT_EQ(Keys(store.GetShopItemConf(4000001)), (std::vector<std::int32_t>{2, 3}));
    // Here -1 does find something: the rows without an item form a group of their own.
    EXPECT_EQ(Keys(store.GetShopItemConf(-1)), (std::vector<std::int32_t>{1}));
}

TEST_P(ConfigLookup, GuildsLevelsAndPlayers) {
    LogicClientConfig& store = Load({{"GuildBuild", R"(
            INT INT       INT
            ID  BuildType BuildLevel
            1   3         2
            2   260       1)"},
                                     {"GuildProp", R"(
            INT BYTE    INT
            ID  GroupID Level
            1   5       1
            2   2       1
            3   5       1
            4   7       -)"},
                                     {"Level", R"(
            INT   INT        SET            SET
            Level HonorPoint RewardTitleSet ExchangeAccCost
            10    100        70;71          1
            20    300        70             2
            30    400        -              -)"},
                                     {"Player", R"(
            INT INT  INT
            ID  Role Branch
            1   3    0)"},
                                     {"DailyGrow", R"(
            INT INT
            ID  Day
            1   6
            2   7
            3   6)"}});
    EXPECT_EQ(store.GetGuildBuild(3, 2)->Key(), 1);
    // The building type is stored as a byte, so 260 is found as 4 and no longer as 260.
    EXPECT_EQ(store.GetGuildBuild(4, 1)->Key(), 2);
    EXPECT_EQ(store.GetGuildBuild(260, 1), nullptr);
    // Group 7 has no level and is left out, and group 5 appears once. Of its two rows for level 1
    // the first one stays.
    EXPECT_EQ(store.GetGuildPropIDList(), (std::vector<std::int32_t>{5, 2}));
    EXPECT_EQ(store.GetGuildPropConfig(5, 1)->Key(), 1);
    // Title 70 is given at levels 10 and 20, and the honour of the later row, 300, is the limit.
    EXPECT_EQ(store.GetCampTitleUpLimit(70), 300);
    EXPECT_EQ(store.GetCampTitleUpLimit(72), -1);
    // The costs are filled in for levels 10 and 20, at positions 0 and 1, and the last of these is
    // the answer. The table has no gold column, which gives 0.
    EXPECT_EQ(store.GetMaxExchangeAccCostCount(), 1) << "a position, not a level";
    EXPECT_EQ(store.GetMaxExchangeGoldCostCount(), 0);
    EXPECT_EQ(store.GetLevelConfig(20)->GetInt("HonorPoint", -1), 300);
    EXPECT_EQ(store.GetLevelConfig(none), nullptr);
    EXPECT_EQ(store.GetPlayerConfig(3, 0)->Key(), 1);
    EXPECT_EQ(store.GetPlayerConfig(3, 1), nullptr);
    EXPECT_EQ(Keys(store.GetDailyQuestList(6)), (std::vector<std::int32_t>{1, 3}));
    // Days 0 to 6 have a list, which may be empty. A number outside that range gives null, even 7,
    // although a row carries it.
    EXPECT_TRUE(base::Deref(store.GetDailyQuestList(0)).empty());
    EXPECT_EQ(store.GetDailyQuestList(7), nullptr);
    EXPECT_EQ(store.GetDailyQuestList(-1), nullptr);
}

TEST_P(ConfigLookup, CarnivalsAndRankings) {
    LogicClientConfig& store = Load({{"Carnival", R"(
            INT INT
            ID  FestivalID
            11  258
            12  2)"},
                                     {"Rank_2", R"(
            INT INT
            ID  MaxCarnivalEternalRanking
            1   5
            2   -
            3   20)"}});
    // FestivalID 258 is cut to the byte 2, so row 11 matches before row 12, which really has 2.
    EXPECT_EQ(store.GetFestivalCarnivalId(2), 11);
    EXPECT_EQ(store.GetFestivalCarnivalId(3), -1);
    EXPECT_EQ(store.GetCarnivalConf(12)->Key(), 12);
    EXPECT_EQ(store.GetRetrieveConf(1), nullptr);
    // The tables lack Rank, and without it nothing is found even for type 7, whose numbers stand
    // in Rank_2.
    EXPECT_EQ(store.GetRandRewardList(7, 1), nullptr) << "not without the first table";

    LogicClientConfig& ranked = Load({{"Rank", R"(
            INT INT        INT
            ID  MaxRanking MaxRanking2
            1   1          -
            2   3          5
            3   10         9)"},
                                      {"Rank_2", R"(
            INT INT
            ID  MaxCarnivalEternalRanking
            1   5
            2   -
            3   20)"}});
    const struct {
        int type, ranking, row; // 0: none
    } cases[] = {{1, 1, 1}, {1, 2, 2}, {1, 10, 3}, {1, 11, 0}, {2, 1, 2}, {2, 6, 3},
                 {0, 1, 0}, {3, 1, 0}, {42, 1, 0}, {7, 5, 1},  {7, 6, 0}, {-1, 1, 0}};
    for (const auto& [type, ranking, row] : cases) {
        const RowPtr found = ranked.GetRandRewardList(type, ranking);
        EXPECT_EQ(found ? found->Key() : 0, row) << type << ", " << ranking;
    }
}

TEST_P(ConfigLookup, EffectsAndQuests) {
    LogicClientConfig& store = Load({{"Effect", R"(
            INT   INT
            ID    TableID
            70000 1
            5     -
            6     2)"},
                                     {"Effect2", R"(
            INT INT     INT
            ID  TableID Extra
            6   3       9)"},
                                     {"Quest", R"(
            INT   INT      INT         INT         INT           SET
            ID    DesignID AcceptNpcID SubmitNpcID DayTotalTimes HookEvent
            1     900      50          51          1             a=2(301,-1,302);a=4(5,9001);a=12(9001)
            2     900      50          -           0             a=1(77);a=3(78)
            65537 -        -           -           2             -)"},
                                     {"NPCService", R"(
            INT INT
            ID  GroupID
            1   4
            2   -
            3   4)"}});
    // Effect ids are cut to 16 bits: 70000 - 65536 = 4464. An unknown table id gives 65535, which
    // is -1 in that width.
    EXPECT_EQ(store.GetEffectID(1), 4464);
    EXPECT_EQ(store.GetEffectID(9), 65535);
    EXPECT_EQ(store.GetEffectConf(5), nullptr);
    // Effect 6 has TableID 2 in the first table and 3 in the second. Both still lead to it,
    // although its row now comes from the second.
    EXPECT_EQ(store.GetEffectID(2), store.GetEffectID(3));
    EXPECT_EQ(store.GetEffectConf(6)->GetInt("Extra", -1), 9) << "the second table wins";

    using Quests = std::vector<std::uint16_t>;
    // Packed tables are evaluated on the first question about quests, so this has to be checked
    // before any of the calls below.
    EXPECT_TRUE(GetParam() == std::string("text") || store.DailyQuestList.empty());
    EXPECT_EQ(store.GetQuestByDesignID(900), 2);
    // Quest 65537 has no DesignID, and its id is cut to 16 bits, which leaves 1. The same cut puts
    // 1 twice into the daily list below, once for quest 1 and once for 65537, while quest 2 with 0
    // daily times is absent.
    EXPECT_EQ(store.GetQuestByDesignID(-1), 1);
    EXPECT_EQ(store.GetQuestByDesignID(901), 65535);
    EXPECT_EQ(store.DailyQuestList, (Quests{1, 1}));
    EXPECT_EQ(base::Deref(store.GetNpcCanAcceptQuestList(50)), (Quests{1, 2}));
    EXPECT_EQ(base::Deref(store.GetNpcCanSubmitQuestList(51)), (Quests{1}));
    EXPECT_EQ(store.GetNpcCanSubmitQuestList(-1), nullptr);
    // Quest 1 carries a=2(301,-1,302), and the last number finds it. Of the events of quest 2,
    // a=1(77) counts as a monster and a=3(78) does not.
    EXPECT_EQ(base::Deref(store.GetQuestListBySpecialObjID(302)), (Quests{1}));
    EXPECT_EQ(base::Deref(store.GetQuestListByMonsterTemplateID(77)), (Quests{2}));
    EXPECT_EQ(store.GetQuestListByMonsterTemplateID(78), nullptr);
    // Both a=4(5,9001) and a=12(9001) name the monster, and it is listed once for each.
    EXPECT_EQ(base::Deref(store.GetKillMonsterByQuestList(1)), (std::vector<std::int32_t>{9001, 9001}));
    EXPECT_EQ(Keys(store.GetNpcServiceGroup(4)), (std::vector<std::int32_t>{1, 3}));
    // Rows without a group can be asked for with -1, unlike the quests without a submitting npc
    // above.
    EXPECT_EQ(Keys(store.GetNpcServiceGroup(-1)), (std::vector<std::int32_t>{2}));
}

TEST_P(ConfigLookup, PathsTransmissionsCampsAndMaps) {
    base::LogRecorder log;
    LogicClientConfig& store = Load({{"Path", R"(
            INT    INT  INT      SET   INT
            PathID Type SourceID MapID AreaID
            1      1    8        10    -
            2      1    8        10    100
            3      3    -        -     -)"},
                                     {"Transmission", R"(
            INT INT   INT    INT  BOOL      INT          SET
            ID  MapID PathID Type IsSameMap TargetAreaID CampIDSet
            1   20    1      0    0         -            -
            2   10    2      0    1         200          1;2
            3   10    2      0    1         200          3
            4   20    3      0    0         -            -
            5   20    9      0    0         -            -
            6   20    1      -    0         -            -)"},
                                     {"Camp", R"(
            INT INT     INT     INT
            ID  CampID1 CampID2 Relation
            1   2       32      1
            2   2       5       1
            3   2       6       -)"},
                                     {"RandCopyMap", R"(
            INT INT INT      INT      SET
            Key ID  MinLevel MaxLevel CampID
            1   3   1        30       1
            2   3   20       40       -)"},
                                     {"Monster", R"(
            INT INT
            ID  x
            1   1)"},
                                     {"Robot", R"(
            INT INT
            ID  x
            2   1)"},
                                     {"CollectObj", R"(
            INT INT
            ID  x
            2   1)"}});
    // Rows 1 and 2 have the same type and source. The first stays, and the log names the second as
    // a repeated key. Row 3 has no source, so it is found by its path id but not by the pair.
    EXPECT_EQ(store.GetPathConfig(1, 8)->Key(), 1);
    EXPECT_EQ(store.PathConfigByMonsterTemplate(8)->Key(), 1);
    EXPECT_EQ(store.GetPathConf(3)->Key(), 3);
    EXPECT_EQ(store.PathConfigBySpecialObjTemplate(-1), nullptr);
    EXPECT_TRUE(log.Contains("路径表存在重复组合key,2"));

    // A transmission belongs to the map of its path. Rows 1 to 3 use paths on map 10, row 4 a path
    // without a map, row 5 a path that does not exist, and row 6 has no type.
    EXPECT_EQ(Keys(store.GetTransmissionByMapID(10)), (std::vector<std::int32_t>{1, 2, 3}));
    // Map ids are cut to 16 bits, so 65546 is map 10. Only row 1 is a door there, since rows 2 and
    // 3 stay on the same map, which is also why a door from 10 to 10 is not found.
    EXPECT_EQ(Keys(store.GetTransmissionDoorByMapID(65546, 20)), (std::vector<std::int32_t>{1}));
    EXPECT_EQ(Keys(store.GetTransmissionDoorTargetMapByMapID(20)), (std::vector<std::int32_t>{1}));
    EXPECT_EQ(store.GetTransmissionDoorByMapID(20, 10), nullptr);
    EXPECT_EQ(store.GetTransmissionDoorByMapID(10, 10), nullptr);
    // Area 100 is that of path 2, and rows 2 and 3 both lead from it to area 200, told apart by
    // their camps. With -1 the camp is not asked for and the first row is taken.
    EXPECT_EQ(store.GetTransmissionAreaConfig(100, 200, 3)->Key(), 3);
    EXPECT_EQ(store.GetTransmissionAreaConfig(100, 200, -1)->Key(), 2);
    EXPECT_EQ(store.GetTransmissionAreaConfig(100, 200, 4), nullptr);

    // The relation holds both ways, so 5 and 2 find the row of 2 and 5. Camp 32 in the first row
    // is dropped without harm to the rows after it. A row without a relation makes enemies, and a
    // pair without a row is neutral.
    EXPECT_EQ(store.GetCampRelation(5, 2), CAMP_FRIEND) << "a wrong row ends itself, not the table";
    EXPECT_EQ(store.GetCampRelation(2, 6), CAMP_ENEMY);
    EXPECT_EQ(store.GetCampRelation(2, 7), CAMP_NEUTRAL);
    EXPECT_EQ(store.GetCampRelation(2, 32), CAMP_NEUTRAL);
    EXPECT_EQ(store.GetCampTB(), nullptr);

    // Level 25 lies in both ranges. Camp 1 gets the row made for it, and camp 2 falls to the row
    // without a camp.
    EXPECT_EQ(store.GetRandCopyMapConf(3, 25, 1)->Key(), 1);
    EXPECT_EQ(store.GetRandCopyMapConf(3, 25, 2)->Key(), 2);
    EXPECT_EQ(store.GetRandCopyMapConf(3, 45, 2), nullptr);
    // Template 2 is missing among the monsters and is found among the robots.
    EXPECT_EQ(store.GetMonsterConf(2)->Key(), 2);
    EXPECT_EQ(store.GetSpecialObjConf(2), nullptr) << "there is no table of special objects";
    EXPECT_EQ(store.GetParentMapID(10), 65535) << "there is no table of scenes";

    LogicClientConfig& scenes = Load({{"Scene", R"(
            INT SET
            ID  ExtConfig
            10  -
            20  C_PATH_BASE_MAP_ID=65546)"}});
    EXPECT_EQ(scenes.GetParentMapID(10), 10);
    // The base map is written as 65546 and cut to 16 bits, which gives 10. A scene without that
    // entry, or without a row, is its own parent.
    EXPECT_EQ(scenes.GetParentMapID(20), 10);
    EXPECT_EQ(scenes.GetParentMapID(30), 30);
}

TEST_P(ConfigLookup, TextsNamesAndStates) {
    base::LogRecorder log;
    LogicClientConfig& store = Load({{"GameError", R"(
            INT STRING                   STRING
            ID  Key                      Msg
            1   ERR_INVALID_OBJ          first
            2   ERR_INVALID_OBJ          second
            3   CLIENT_GAME_ERROR_TEST   test
            4   OTHER                    other
            5   -                        lost)"},
                                     {"StringCheckerName", R"(
            INT STRING
            ID  Rule
            1   bad)"},
                                     {"ReplaceName", R"(
            INT STRING STRING
            ID  Key    Value
            1   -      X
            2   S1.    A
            3   S1     B)"},
                                     {"UIRes", R"(
            INT STRING
            ID  Name
            1   Bag
            2   Bag)"},
                                     {"ClientRoleTemplate", R"(
            INT INT
            Role Sex
            2   1
            3   -)"},
                                     {"AnimatorState", R"(
            INT SET
            ID  State
            5   7=1(10);8=1(20);7=1(30)
            6   -)"},
                                     {"PvpLevel", R"(
            INT INT   INT        INT           INT
            ID  Level BronzeExp0 BronzeReward0 SilverExp1
            1   3     100        4000001       200
            2   3     999        4000002       999
            3   4     300        -             -)"}});
    // The keys are turned into error numbers by name, here 11 and 20001. Of two rows with the same
    // key the later one counts, and the log reports it. Number 20002 has no row in the table, so
    // its text must come from the client itself.
    EXPECT_EQ(store.GetGameErrorConf(11)->Key(), 2);
    EXPECT_EQ(GameErrorInfo::ErrorList()[11], "second");
    EXPECT_EQ(GameErrorInfo::ErrorList()[20001], "test");
    EXPECT_EQ(GameErrorInfo::ErrorList()[20002], "玩家没有阵营");
    EXPECT_EQ(store.GetGameErrorConf("OTHER")->Key(), 4);
    EXPECT_EQ(store.GetGameErrorConf("NONE"), nullptr);
    EXPECT_TRUE(log.Contains("same error key ERR_INVALID_OBJ"));

    store.InitCheckerString();
    // The rule "bad" is found inside the name and regardless of case.
    EXPECT_FALSE(StringChecker::Instance().Check(CHK_CHAR_NAME, "aBADname"));
    EXPECT_EQ(store.GetTable("StringCheckerName"), nullptr) << "only the filter needs it";

    const struct {
        const char* name;
        ConfigText replacement;
        const char* there;
        const char* back;
    } names[] = {{"S1.Tom", {}, "ATom", "S1.Tom"},
                 {"S1.Tom", "X", "XTom", "S1.Tom"},
                 {"Tom", {}, "Tom", "Tom"},
                 {"ATom", {}, "ATom", "S1.Tom"},
                 {"ATom", "", "ATom", "Tom"}};
    // With no replacement given, the table decides: "S1." becomes "A", taken before the shorter
    // key "S1", and "ATom" leads back to "S1.Tom". A given "X" takes the place of the table's
    // value. Names without a known prefix stay as they are.
    for (const auto& [name, replacement, there, back] : names) {
        EXPECT_EQ(store.ReplaceName(name, replacement), there);
        EXPECT_EQ(store.ReplaceNameValue(name, replacement), back);
    }

    // Both rows have the name Bag, and the later one is found.
    EXPECT_EQ(store.GetUIResConf("Bag")->Key(), 2);
    EXPECT_EQ(store.GetClientRoleTemplateConf(2, 1)->Key(), 2);
    // The missing Sex of role 3 is stored as 255 and can be asked for by that number.
    EXPECT_EQ(store.GetClientRoleTemplateConf(3, 255)->Key(), 3);
    EXPECT_EQ(store.GetClientRoleTemplateConf(2, 2), nullptr);
    EXPECT_EQ(store.GetClientRoleTemplateConf(3)->Key(), 3);

    const auto& states = base::Deref(store.GetAnimatorStateInfo(5));
    EXPECT_EQ(states.At(7)->GetArg(0, -1), 10) << "the first stays, and the others are kept";
    EXPECT_EQ(states.At(8)->GetArg(0, -1), 20);
    EXPECT_EQ(store.GetAnimatorStateInfo(6), nullptr);

    // The first argument picks the columns: 0 reads BronzeExp0 and BronzeReward0, and 6 reads
    // SilverExp1. Level 3 stands in two rows and the first stays, so the answer is 100 and not
    // 999. There is no reward column for 6, which gives none.
    EXPECT_EQ(store.GetPvpLevelConfig(0, 3)->LevelUpExp(), 100);
    EXPECT_EQ(store.GetPvpLevelConfig(0, 3)->RewardItem(), 4000001u);
    EXPECT_EQ(store.GetPvpLevelConfig(6, 3)->LevelUpExp(), 200);
    EXPECT_EQ(store.GetPvpLevelConfig(6, 3)->RewardItem(), none);
    EXPECT_EQ(store.GetPvpLevelConfig(0, 4)->LevelUpExp(), 300) << "a repeated level costs itself only";
    EXPECT_EQ(store.GetPvpLevelConfig(16, 3), nullptr);
}
