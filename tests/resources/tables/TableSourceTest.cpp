/*
 * Feeds JSON text to a table class and checks which C++ objects come out. The fixture registers
 * the classes by name, AddToTable fills the shared instance of TestTable, and Row reads a typed
 * row back from it. Fields names the members for reading and writing alike, so the first test can
 * also write the table out and read it in again. The other tests take text that must be refused,
 * with the path to the member in the message, and a member that can't be written.
 */
#include "base/ObjectGraph.h"
#include "base/Text.h"
#include "engine/assets/Json.h"
#include "resources/tables/ConfigSerializer.h"
#include "resources/tables/Float3.h"
#include "resources/tables/LocalLogicData.h"
#include "resources/tables/Register.h"
#include "support/game/LocalTables.h"

#include <gtest/gtest.h>

namespace {

struct DashData : LocalLogicData {
    Float3 offset;
    std::uint8_t count = 0;
    // Starts as an empty list rather than null, so a row that leaves times out keeps a list, while
    // one that says null loses it.
    base::SharedArray<float> times = std::make_shared<std::vector<float>>();
    // The kind of the JSON value picks the alternative: 5 gives the integer, 1.5 the float and [4]
    // the vector, while true fits none and is an error.
    std::variant<std::monostate, std::int32_t, float, std::string, std::vector<int>> choice;
    base::Variant anything;
    std::unordered_map<int, int> byState;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("offset", offset), v("count", count), v("times", times), v("choice", choice);
        v("anything", anything), v("byState", byState);
    }
};
struct NamedItem : DictDictIntStringConfigItem {};
struct TestTable : CLocalConfig<TestTable> {
    std::vector<base::Shared<LocalLogicData>> rows;
    base::Shared<DictConfigItem> item;

    template<class V>
    void Fields(V& v) {
        v("rows", rows), v("item", item);
    }
};
struct Tinted {
    base::Color tint;

    template<class V>
    void Fields(V& v) {
        v("tint", tint);
    }
};

class TableSourceTest : public testing::Test {
protected:
    TableSourceTest() {
        using Classes = base::ClassRegistry;
        RegisterWorldConfig();
        Classes::Register<DashData>("Source.DashData").Base<LocalLogicData>();
        Classes::Register<DictConfigItem>("DictConfigItem");
        Classes::Register<NamedItem>("Source.NamedItem").Base<DictConfigItem>();
        Classes::Register<TestTable>("Source.TestTable").Base<ILocalConfig>();
        Classes::Register<Tinted>("Source.Tinted");
    }
    // The constructor registers through static calls and the table is a shared instance, so
    // neither ends with the fixture by itself.
    ~TableSourceTest() override { base::Statics::Reset(); }

    // A missing row or a row of another class throws here, so a wrong result fails the test
    // instead of being read as DashData.
    static const DashData& Row(int index) { return dynamic_cast<DashData&>(*TestTable::Instance().rows.at(index)); }
};

TEST_F(TableSourceTest, RowsComeBackWithTheirOwnClass) {
    AddToTable<TestTable>(R"({"item": {"class": "Source.NamedItem", "name": "sword"}, "rows": [
        // a remark
        {"class": "Source.DashData", "id": 7, "scriptType": "Float3", "offset": [1, 2, 3], "count": 255, "times": null,
         "choice": 5, "anything": [1, "two"], "byState": {"#idle": "#run"}}]})");
    // The second text adds to the table: its rows become 1 and 2, and item, which it doesn't
    // mention, stays as the first text set it.
    AddToTable<TestTable>(R"({"rows": [{"class": "Source.DashData", "choice": 1.5, "anything": 3},
                                       {"class": "Source.DashData", "choice": [4]}]})");
    EXPECT_EQ(Row(0).id, 7);
    EXPECT_EQ(Row(0).offset, Float3(1, 2, 3));
    EXPECT_EQ(Row(0).count, 255);
    EXPECT_FALSE(Row(0).times);
    EXPECT_TRUE(Row(1).times);
    EXPECT_EQ(std::get<std::int32_t>(Row(0).choice), 5);
    EXPECT_EQ(std::get<float>(Row(1).choice), 1.5f);
    EXPECT_EQ(std::get<std::vector<int>>(Row(2).choice), std::vector{4});
    EXPECT_EQ(Row(0).anything.ToList(), (base::VariantList{1, "two"}));
    EXPECT_EQ(Row(1).anything, base::Variant(3));
    // A text that starts with # becomes the hash of what follows it, both as key and as value.
    EXPECT_EQ(Row(0).byState.at(base::StringHash("idle")), base::StringHash("run"));
    EXPECT_EQ(dynamic_cast<NamedItem&>(*TestTable::Instance().item).name, "sword");

    const auto& fields = base::FieldsOf<TestTable>();
    // The two tables are compared as JSON, so the row classes need no comparison of their own.
    const engine::Json written = engine::JsonWriter().WriteFields(fields, &TestTable::Instance());
    TestTable again;
    engine::JsonReader().ReadFields(fields, &again, written);
    EXPECT_EQ(engine::JsonWriter().WriteFields(fields, &again), written);
    EXPECT_EQ(written["rows"][0]["class"], "Source.DashData");
}

TEST_F(TableSourceTest, AMistakeIsToldWithTableAndMember) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("count": 300)", "count: 300 is out of range"},
        {R"("count": -1)", "count: -1 is out of range"},
        {R"("id": 2147483648)", "id: 2147483648 is out of range"},
        {R"("id": 1.9)", "id: expected a whole number"},
        {R"("scriptType": "Nobody")", "scriptType: there is no class Nobody"},
        {R"("offset": [1, 2])", "offset: expected 3 values"},
        {R"("speed": 1)", "speed: there is no such member"},
        {R"("choice": true)", "choice: none of the member's types takes this"},
        {R"("class": "Float3")", "Float3 is no class of LocalLogicData"},
    };
    // Each member lands in the only row, hence the path "rows: 0". The last case gives class a
    // second time, and the later one counts.
    for (const auto& [member, problem] : cases) {
        try {
            ConfigSerializer::PackTable(*base::ClassOf<TestTable>(),
                                        std::string(R"({"rows": [{"class": "Source.DashData", )") + member + "}]}");
            ADD_FAILURE() << member;
        } catch (const base::FormatError& error) {
            EXPECT_EQ(error.what(), std::string("TestTable: rows: 0: ") + problem);
        }
    }
}

TEST_F(TableSourceTest, AMemberThatFilesCantHoldIsNotDroppedInSilence) {
    EXPECT_THROW(base::WriteObjectGraph(base::ToVariant(Tinted())), base::InvalidOperation);
}

} // namespace
