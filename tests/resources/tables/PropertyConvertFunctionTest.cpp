/*
 * Builds a row object from the text cells of a table line and collects resource ids from a tree of
 * such objects. Both work through the Fields methods, which name the members in order and attach
 * marks to them. When a row is filled, the order decides which cell goes where; when ids are
 * collected, the marks decide which members count. The classes are registered first, and Register
 * hands back the description of SpellRow that the conversion needs.
 */
#include "resources/tables/PropertyConvertFunction.h"

#include "base/Log.h"
#include "resources/tables/ConfigResourceFinder.h"

#include <gtest/gtest.h>

namespace {

// Ends at 1, so the 3 in the test below is a value without a name.
#define MOODS(X) X(Calm, 0) X(Angry, 1)
BASE_ENUM(RowMood, int, MOODS)

struct RowBase {
    int id = 0;
    std::optional<std::string> name;
    template<class V>
    void Fields(V& v) {
        v("id", id, ResourceMark);
        v("name", name);
    }
};
struct SpellRow : RowBase {
    RowMood mood = RowMood::Calm;
    int cache = 5;
    std::uint32_t cost = 0;
    Float3 offset;
    base::SharedArray<int> targets;
    std::vector<std::string> texts;
    base::ClassName script;
    template<class V>
    void Fields(V& v) {
        // The base members come first, which makes id and name the cells 0 and 1.
        RowBase::Fields(v);
        v("mood", mood);
        // Takes no cell: it keeps its 5, and the cell after mood goes to cost.
        v("cache", cache, base::NotStored());
        v("cost", cost);
        v("offset", offset);
        v("targets", targets, ResourceArrayMark);
        v("texts", texts);
        v("script", script);
    }
};
struct GroupRow {
    int unmarked = 9;
    RowBase first;
    std::shared_ptr<RowBase> none;
    std::vector<std::shared_ptr<SpellRow>> spells;
    // Marked below as a single resource and not as an array, so these numbers are not collected.
    std::vector<int> numbers{8, 8};
    template<class V>
    void Fields(V& v) {
        v("unmarked", unmarked);
        v("first", first, ResourceMark);
        v("none", none, ResourceMark);
        v("spells", spells, ResourceMark);
        v("numbers", numbers, ResourceMark);
    }
};

const base::ClassInfo& Register() {
    using Classes = base::ClassRegistry;
    Classes::Register<RowBase>("Test.RowBase");
    // The base is registered before the class that refers to it.
    Classes::Register<SpellRow>("Test.SpellRow").Base<RowBase>();
    Classes::Register<GroupRow>("Test.GroupRow");
    return *base::ClassOf<SpellRow>();
}

} // namespace

TEST(PropertyConvertFunction, FillsARowFromItsCells) {
    const base::ClassInfo& type = Register();
    // Eight members take a cell, so the ninth is ignored. "null" leaves the name unset, the empty
    // piece in "a|b||c" is dropped, and the class is found without the part before its dot.
    std::vector<std::string> cells{"7", "null", "3", "12", "(1,2,3)", "4;5", "a|b||c", "SpellRow", "one too many"};
    const auto row = PropertyConvertFunction::CreatConfigData(type, cells).AsShared<SpellRow>();
    ASSERT_TRUE(row);
    EXPECT_EQ(row->id, 7);
    EXPECT_EQ(row->name, std::nullopt);
    EXPECT_EQ(row->mood, static_cast<RowMood>(3)) << "also a number without a name";
    EXPECT_EQ(row->cache, 5);
    EXPECT_EQ(row->cost, 12u);
    EXPECT_EQ(row->offset, Float3(1, 2, 3));
    EXPECT_EQ(*row->targets, (std::vector<int>{4, 5}));
    EXPECT_EQ(row->texts, (std::vector<std::string>{"a", "b", "c"}));
    EXPECT_EQ(row->script.Find(), &type);

    base::LogRecorder log;
    // Cell 3 belongs to cost; a cell that holds no number is logged with its position and then
    // thrown.
    cells[3] = "abc";
    EXPECT_THROW(PropertyConvertFunction::CreatConfigData(type, cells), base::FormatError);
    // One cell fewer than the eight members is logged too, but returns nothing instead of
    // throwing.
    cells.resize(7);
    EXPECT_FALSE(PropertyConvertFunction::CreatConfigData(type, cells));
    EXPECT_EQ(log.Texts(), (std::vector<std::string>{
                               "type:Test.SpellRow,i:3,Name:cost,FieldType:unsignedInt,data:abc,Message:the cell holds "
                               "no such number,data0:7",
                               "config line count error,type:Test.SpellRow,id:7,len1:8,len2:7"}));
    // The outer quotes go, and doubled ones inside become single.
    EXPECT_EQ(PropertyConvertFunction::ConvertExcelString(R"("a,""b""")"), R"(a,"b")");
}

TEST(ConfigResourceFinder, CollectsWhatMarkedMembersName) {
    Register();
    const auto spell = std::make_shared<SpellRow>();
    spell->id = 3;
    spell->targets = std::make_shared<std::vector<int>>(std::vector{0, 4});
    const auto group = std::make_shared<GroupRow>();
    group->first.id = 4;
    // The empty entry is skipped, while the spell listed twice gives its ids twice.
    group->spells = {spell, nullptr, spell};
    const std::vector<int> ids = ConfigResourceFinder::GetResID(base::ObjectRef(group));
    // The 4 is from first, then 3, 0, 4 from each mention of the spell: its id and its targets.
    // The unmarked 9 and the empty pointer add nothing.
    EXPECT_EQ(ids, (std::vector<int>{4, 3, 0, 4, 3, 0, 4}));
    EXPECT_EQ(ConfigResourceFinder::RemoveRepeatAndZero(ids), (std::vector<int>{4, 3}));
    EXPECT_TRUE(ConfigResourceFinder::GetResID({}).empty());
}
