#include "logic/config/ConfigTable.h"

#include "base/Log.h"
#include "support/base/GraphBytes.h"
#include "support/logic/ConfigTables.h"

using namespace ClientLogic;

namespace {

// Two rows with the columns ID, Name, Rate, Flag (scalars), Goals (a set) and Mask (bytes).
const std::string tableFile = GraphBytes(R"(
    00 01000000 FFFFFFFF 01000000 00000000
    0C 02000000 "LogicClient, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null"
    05 01000000 "ClientLogic.Common.ConfigBase.ConfigTable" 0A000000
        "name" "keyName" "dataKeyStr" "dataKeyInt" "data" "valueKey" "valueIntKey" "valueIndex" "isIntKey" "flag"
        01 01 03 03 03 03 03 03 00 01
        "System.Collections.Generic.List`1[[System.String, mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089]]"
        "System.Collections.Generic.List`1[[System.Int32, mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089]]"
        "System.Collections.Generic.List`1[[ClientLogic.Common.ConfigBase.RowData[], LogicClient, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null]]"
        "System.Collections.Generic.List`1[[System.String, mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089]]"
        "System.Collections.Generic.List`1[[System.Int32, mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089]]"
        "System.Collections.Generic.List`1[[System.Int32, mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089]]"
        01 02000000
        06 03000000 "Sample" 0A 0A 09 04000000 09 05000000 09 06000000 09 07000000 09 08000000 01 0A
    04 04000000 "System.Collections.Generic.List`1[[System.Int32, mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089]]"
        03000000 "_items" "_size" "_version" 07 00 00 08 08 08  09 09000000 02000000 02000000
    04 05000000 "System.Collections.Generic.List`1[[ClientLogic.Common.ConfigBase.RowData[], LogicClient, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null]]"
        03000000 "_items" "_size" "_version" 04 00 00 "ClientLogic.Common.ConfigBase.RowData[][]" 02000000 08 08
        09 0A000000 02000000 02000000
    04 06000000 "System.Collections.Generic.List`1[[System.String, mscorlib, Version=2.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089]]"
        03000000 "_items" "_size" "_version" 06 00 00 08 08  09 0B000000 06000000 06000000
    01 07000000 04000000  09 0C000000 06000000 06000000
    01 08000000 04000000  09 0D000000 06000000 06000000
    0F 09000000 04000000 08 64000000 65000000 00000000 00000000
    07 0A000000 01 01000000 04000000 04 "ClientLogic.Common.ConfigBase.RowData[]" 02000000
        09 0E000000 09 0F000000 0D 02
    11 0B000000 08000000 06 10000000 "ID" 06 11000000 "Name" 06 12000000 "Rate" 06 13000000 "Flag"
        06 14000000 "Goals" 06 15000000 "Mask" 0D 02
    0F 0C000000 08000000 08 0B000000 16000000 21000000 2C000000 37000000 42000000 00000000 00000000
    0F 0D000000 08000000 08 00000000 01000000 02000000 03000000 00000000 01000000 00000000 00000000
    07 0E000000 00 01000000 01000000 04 "ClientLogic.Common.ConfigBase.RowData" 02000000 09 16000000
    07 0F000000 00 01000000 01000000 04 "ClientLogic.Common.ConfigBase.RowData" 02000000 09 17000000
    05 16000000 "ClientLogic.Common.ConfigBase.RowData" 02000000 "ushortValues" "objectValues" 07 05 08 02000000
        09 18000000 09 19000000
    01 17000000 16000000 09 1A000000 09 1B000000
    0F 18000000 04000000 08 00000000 01000000 02000000 03000000
    10 19000000 02000000 09 1C000000 09 1D000000
    0F 1A000000 04000000 08 04000000 00000000 63000000 05000000
    10 1B000000 02000000 09 1C000000 0A
    07 1C000000 00 01000000 02000000 04 "ClientLogic.Common.ConfigBase.DBCKeyValue" 02000000 09 1E000000 09 1F000000
    0F 1D000000 03000000 02 01 02 FF
    05 1E000000 "ClientLogic.Common.ConfigBase.DBCKeyValue" 06000000
        "KeyInt" "KeyStrIndex" "IntValue" "StrValueIndex" "IsPecent" "IntArray"
        00 00 00 00 00 07 08 08 08 08 02 08 02000000
        05000000 02000000 07000000 00000000 00 09 20000000
    01 1F000000 1E000000 06000000 02000000 01000000 03000000 01 0A
    0F 20000000 03000000 08 05000000 FFFFFFFF 09000000
    0B)");

class ConfigTableFile : public testing::Test {
protected:
    ConfigTableFile() {
        store->HandleConvertStringKey = nullptr;
        store->SetStringData({"null", "sword", "kill", "rat"});
        store->SetIntData({100, -1, 0x3FC00000, 1, 101, 2});
        store->AddSourceTable("Sample", tableFile);
    }
    ConfigTables clean;
    std::shared_ptr<LogicClientConfig> store = LogicClientConfig::Instance();
};

} // namespace

TEST_F(ConfigTableFile, CellsReadByNameAndById) {
    const TablePtr table = store->GetTable("Sample");
    ASSERT_TRUE(table);
    EXPECT_EQ(table->name, "Sample");
    EXPECT_EQ(table->Count(), 2u);
    ASSERT_EQ(table->AllData().size(), 2u) << "spare places of the stored list don't count";

    const RowPtr first = table->GetRow(100), second = table->GetRow(101);
    EXPECT_EQ(table->GetRow(102), nullptr);
    EXPECT_EQ(first->Key(), 100);
    EXPECT_EQ(first->FirstInt(), 100);
    for (const auto& [id, name, rate, flag, missing] :
         {std::tuple<Common::ConfigBase::Column, Common::ConfigBase::Column, Common::ConfigBase::Column,
                     Common::ConfigBase::Column, Common::ConfigBase::Column>{"ID", "Name", "Rate", "Flag", "None"},
          {11, 22, 33, 44, 99}}) {
        EXPECT_EQ(first->GetInt(id, 7), 100);
        EXPECT_EQ(first->GetString(name), "sword");
        EXPECT_EQ(second->GetString(name), std::nullopt) << "the first text of the pool stands for none";
        EXPECT_EQ(first->GetFloat(rate, 7), 1.5f);
        EXPECT_TRUE(first->GetBool(flag, false));
        EXPECT_FALSE(second->GetBool(flag, true)) << "2 is not true";
        EXPECT_EQ(first->GetByte(name, 7), 255) << "the low bits of -1";

        // Beyond the pool: GetInt gives the caller's default, the others their own.
        EXPECT_EQ(second->GetInt(rate, 7), 7);
        EXPECT_EQ(second->GetFloat(rate, 7), 0);
        EXPECT_EQ(second->GetByte(rate, 7), 0);

        EXPECT_EQ(first->GetInt(missing, 7), 7);
        EXPECT_EQ(first->GetString(missing), std::nullopt);
        EXPECT_EQ(first->GetIndex(missing), -1);
        EXPECT_FALSE(first->GetDBCList(missing));
        EXPECT_FALSE(first->GetDBCList(rate)) << "a number is no set, and its place lies outside the row's sets";
        EXPECT_FALSE(first->GetDBCList(name)) << "bytes are no set";
    }
}

TEST_F(ConfigTableFile, SetCellsAreSearchedFromTheFirstEntry) {
    const RowPtr first = store->GetRow("Sample", 100), second = store->GetRow("Sample", 101);
    const DBCList goals = first->GetDBCList("Goals");
    ASSERT_EQ(goals.size(), 2u);
    EXPECT_EQ(goals, second->GetDBCList("Goals")) << "one array, shared";
    EXPECT_EQ(goals[0].KeyStr(), "kill");
    EXPECT_EQ(goals[0].StrValue(), std::nullopt);
    EXPECT_EQ(goals[1].StrValue(), "rat");
    EXPECT_EQ(goals[1].IsPecent, 1);
    EXPECT_THROW(goals[2], base::IndexOutOfRange);
    for (const auto& [index, value] : {std::pair{0, 5}, {1, 7}, {2, 9}, {3, 7}, {-1, 7}})
        EXPECT_EQ(goals[0].GetArg(index, 7), value) << index;

    EXPECT_EQ(first->GetSubFirstDBC("Goals")->KeyInt, 5);
    EXPECT_EQ(first->GetSubDBC("Goals", "kill")->KeyInt, 5);
    EXPECT_EQ(first->GetSubDBC("Goals", 6)->IntValue, 1);
    EXPECT_EQ(first->GetSubDBC("Goals", 5, "rat"), nullptr);
    EXPECT_EQ(first->GetSubDBC("Goals", 6, "rat")->KeyInt, 6);
    EXPECT_EQ(first->GetSubDBCByValueStr("Goals", "rat")->KeyInt, 6);
    EXPECT_EQ(first->GetSubDBCByValue("Goals", std::nullopt)->KeyInt, 5);
    EXPECT_EQ(first->GetSubDBCByValue("Goals", 1)->KeyInt, 6);
    EXPECT_EQ(first->GetSubInt("Goals", "kill", 3), 7);
    EXPECT_EQ(first->GetSubInt("Goals", 6, 3), 1);
    EXPECT_EQ(first->GetSubInt("Goals", "none", 3), 3);
    EXPECT_EQ(first->GetSubUINT("Goals", "none", 0xFFFFFFFF), 0xFFFFFFFF);
    EXPECT_FALSE(first->GetSubDBC_BOOL("Goals", "kill", true)) << "7 is not true";
    EXPECT_TRUE(first->GetSubDBC_BOOL("Goals", "none", true));
    EXPECT_EQ(first->GetSubIntArray("Goals", "kill").size(), 3u);
    EXPECT_TRUE(first->GetSubIntArray("Goals", "none").empty());
    EXPECT_EQ(first->GetSubFirstDBC("Mask"), nullptr);
    EXPECT_THROW((void)first->GetSubDBC("Goals", "none")->KeyInt, base::NullReference);

    const auto mask = first->GetObject<std::uint8_t>("Mask");
    EXPECT_EQ(std::vector<std::uint8_t>(mask.begin(), mask.end()), (std::vector<std::uint8_t>{1, 2, 255}));
    EXPECT_FALSE(first->GetObject<std::uint16_t>("Mask"));
    EXPECT_FALSE(second->GetObject<std::uint8_t>("Mask"));
}

TEST_F(ConfigTableFile, RowsAndEntriesOutliveTheirTableAndStore) {
    const RowPtr row = store->GetRow("Sample", 100);
    const DBCPtr goal = row->GetSubDBC("Goals", 6);
    store->RemoveTable("Sample");
    store.reset();
    LogicClientConfig::CleanUp();
    EXPECT_EQ(row->GetString("Name"), "sword");
    EXPECT_EQ(goal->StrValue(), "rat");
}

TEST_F(ConfigTableFile, ListsThatDoNotMatchCostTheirColumnsOnly) {
    // One id less than columns: the size of the list of ids lies behind the reference to its array.
    std::string damaged = tableFile;
    const std::size_t size = damaged.find(GraphBytes("01 07000000 04000000 09 0C000000")) + 14;
    damaged[size] = 5;
    store->AddSourceTable("Short", damaged);
    const RowPtr row = store->GetRow("Short", 100);
    EXPECT_EQ(row->GetInt("ID", 7), 100);
    EXPECT_EQ(row->GetInt(11, 7), 7);
}

TEST(ConfigTable, RepeatedKeysKeepTheirRowsTogether) {
    ConfigTables tables;
    tables.Add("Actions", R"(
        INT INT
        ID  Layer
        7   1
        7   2
        8   3)",
               true);
    tables.Add("Named", R"(
        STRING INT
        Name   Value
        a      1)");
    auto& store = *LogicClientConfig::Instance();
    const TablePtr actions = store.GetTable("Actions");
    EXPECT_EQ(actions->Count(), 2u);
    EXPECT_EQ(actions->AllData().size(), 3u);
    EXPECT_EQ(actions->GetRow(7)->GetInt("Layer", 0), 1);
    EXPECT_EQ(base::Deref(actions->GetRows(7)).at(1)->GetInt("Layer", 0), 2);
    EXPECT_EQ(actions->GetRows(9), nullptr);

    const TablePtr named = store.GetTable("Named");
    EXPECT_EQ(named->GetRow(0), nullptr) << "keyed by text";
    EXPECT_EQ(named->AllData().at(0)->Key(), 0);
    EXPECT_EQ(named->AllData().at(0)->FirstString(), "a");
}
