/*
 * Writes small text tables into a temporary folder, loads them through the shared
 * LogicClientConfig and looks at the rows, the converted cells or the logged problem. A table
 * begins with a row of types and a row of column names, and the data follows. One test runs the
 * whole Init with its table of tables and constants, the others load single files or folders, or
 * hand cell texts straight to TableConverter. The fixture removes the folder after each test.
 */
#include "base/Log.h"
#include "logic/config/TableConverter.h"
#include "support/logic/ConfigTables.h"

using namespace ClientLogic;

namespace {

/// A folder of text tables, as developers edit them.
class TextTable : public testing::Test {
protected:
    ~TextTable() override { std::filesystem::remove_all(folder); }
    void Write(const std::string& file, std::string_view source) {
        base::WriteFile(folder + "/" + file, TableText(source));
    }
    TablePtr Load(const std::string& file, bool repeatKey = false, const std::string& lineKey = {}) {
        return store.LoadTable("Sample", folder + "/" + file, repeatKey, nullptr, lineKey, nullptr, {});
    }

    // The process id keeps test programs that run side by side out of each other's folder.
    const std::string folder = testing::TempDir() + "texts" + std::to_string(getpid());
    ConfigTables clean;
    LogicClientConfig& store = *LogicClientConfig::Instance();
};

} // namespace

TEST_F(TextTable, CellsStandForNumbersByName) {
    Write("Client/TableConfig.txt", R"(
        STRING STRING     BOOL    SET          SET       BOOL
        Type   Path       Combine KeyName      ReadColum ConvertToInt
        Sample /Some.txt  1       Sword=Weapon Draft     0
        Keyed  /Keyed.txt 1       -            -         1
        Other  /None.txt  0       -            -         0)");
    // Limit becomes 50 in Sample: the entry for SampleAndMore counts for it as well, and being
    // first it wins over the later 52. Constants from the Client folder are added to these, so
    // Extra is 300.
    Write("Public/Const.txt", R"(
        STRING        STRING  INT   STRING
        TableName     Key     Const Comment
        SampleAndMore Limit   50    limit
        Elsewhere     Foreign 51    -
        Sample        Limit   52    -)");
    Write("Client/Const.txt", "STRING STRING INT STRING\nTableName Key Const Comment\nSample Extra 300 -");
    Write("Some.txt", R"(
        INT     BYTE    #INT  UINT16 STRING   SET                    INT
        ID      Low     Notes Wide   Text     Set                    Draft
        [Limit] [Extra] 1     60000  [Limit]# [Sword]=[Extra];[No]=1 7
        -       -1      1     5      -        -                      8)");
    Write("Keyed.txt", "STRING INT\nName Value\nabc 4");
    store.Init(folder);

    EXPECT_EQ(store.stringKeyName, (std::vector<std::string>{"Sample", "Keyed"}));
    const RowPtr row = store.GetRow("Sample", 50);
    // 300 is too large for a byte and keeps its low eight bits, 44. The -1 in the next row becomes
    // 255 in the same way.
    EXPECT_EQ(row->GetByte("Low", 0), 300 - 256);
    EXPECT_EQ(row->GetInt("Wide", 0), 60000);
    EXPECT_EQ(row->GetString("Text"), "[Limit]#") << "texts are taken as they stand";
    EXPECT_EQ(row->GetIndex("Notes"), -1) << "a remark";
    EXPECT_EQ(row->GetIndex("Draft"), -1) << "left out by the table of tables";
    const DBCList set = row->GetDBCList("Set");
    ASSERT_EQ(set.size(), 2u);
    EXPECT_EQ(set[0].KeyStr(), "Weapon");
    EXPECT_EQ(set[0].KeyInt, LogicClientConfig::LocalStringConvert("Weapon"));
    EXPECT_EQ(set[0].IntValue, 300);
    EXPECT_EQ(set[1].KeyStr(), "[No]") << "a name that nobody gave is a text";
    // Lines are counted from one and include the two header rows: types 1, names 2, the row of
    // [Limit] 3, this one 4.
    EXPECT_EQ(store.GetRow("Sample", 4)->GetByte("Low", 0), 255) << "a row without a key has the number of its line";
    EXPECT_EQ(store.GetRow("Keyed", base::StringHash("abc"))->GetInt("Value", 0), 4);
}

TEST_F(TextTable, SetEntries) {
    // An entry has the form key=value(arguments), and its parts may be missing. A key is kept both
    // as number and as text, a fraction is cut towards zero (-2.9 gives -2), and a value that is
    // no number is kept as text with 0 as its number.
    const struct {
        const char* text;
        std::int32_t key;
        const char* keyText;
        std::int32_t value;
        const char* valueText;
        int percent;
        std::vector<std::int32_t> arguments;
    } cases[] = {
        {"Atk=10%", LogicClientConfig::LocalStringConvert("Atk"), "Atk", 10, nullptr, 1, {}},
        {"5=10%(1,2)", 5, "5", 10, nullptr, 0, {1, 2}},
        {"(1,2,3)", 0, nullptr, 0, nullptr, 0, {1, 2, 3}},
        {"6=2.9", 6, "6", 2, nullptr, 0, {}},
        {"6=-2.9", 6, "6", -2, nullptr, 0, {}},
        {"5=a，b", 5, "5", 0, "a,b", 0, {}},
        {"5=x (y)", 5, "5", 0, "x (y)", 0, {}},
        {"1=2=x", 0, nullptr, 0, "x", 0, {}},
        {"7", 0, nullptr, 7, nullptr, 0, {}},
    };
    // An index that leads to no text reads as nullopt, so a null expectation means that the entry
    // holds no text there, which differs from an empty text.
    const auto text = [](const char* expected) { return expected ? ConfigText(expected) : std::nullopt; };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.text);
        const auto set = TableConverter::TryConvertSet(expected.text, nullptr,
                                                       [&](std::string_view s) { return store.TryAddStringData(s); });
        ASSERT_TRUE(set);
        ASSERT_EQ(set->size(), 1u);
        const DBCKeyValue& entry = set->front();
        EXPECT_EQ(entry.KeyInt, expected.key);
        EXPECT_EQ(store.GetString(entry.KeyStrIndex), text(expected.keyText));
        EXPECT_EQ(entry.IntValue, expected.value);
        EXPECT_EQ(store.GetString(entry.StrValueIndex), text(expected.valueText));
        EXPECT_EQ(entry.IsPecent, expected.percent);
        EXPECT_EQ(entry.IntArray, expected.arguments);
    }
    // Empty entries and arguments that are missing or no numbers give no set at all, rather than
    // an empty or partial one.
    for (const char* wrong : {"", ";;", "=", "5=()", "5=1(x)"})
        EXPECT_FALSE(TableConverter::TryConvertSet(wrong, nullptr, [](std::string_view) { return 0; })) << wrong;
}

TEST_F(TextTable, AMistakeCostsTheWholeTableAndIsNamed) {
    // Each text has one mistake, and the log must name it. BOOL cells are read as bytes, so the
    // word true is reported with the type BYTE; 256 is one more than a byte holds.
    const struct {
        const char *text, *problem;
    } cases[] = {
        {"INT INT\nID ID\n1 2", "table value name is repeat"},
        {"INT NUMBER\nID Value\n1 2", "表头格式错误:NUMBER"},
        {"INT INT\nID\n1 2", "config table Length is not same"},
        {"INT\nID", "lines is null or lines length < 3 !"},
        {"INT BOOL\nID Value\n1 true", "error string:true--------------error type:BYTE"},
        {"INT ARRAYBYTE\nID Value\n1 1,256", "error type:ARRAYBYTE"},
        {"INT FLOAT3\nID Value\n1 1,2", "error type:FLOAT3"},
        {"INT INT\nID Value\n1 [Unknown]", "error string:[Unknown]"},
        {"INT INT\nID Value\n1", "is greater than data line count"},
        {"INT\nID\n7\n7", "key repeat"},
    };
    for (const auto& [text, problem] : cases) {
        Write("Wrong.txt", text);
        // A new recorder for each case keeps the message of an earlier one from satisfying the
        // check.
        base::LogRecorder log;
        EXPECT_FALSE(Load("Wrong.txt")) << text;
        EXPECT_TRUE(log.Contains(problem)) << text;
    }
    EXPECT_FALSE(Load("Missing.txt"));
    {
        base::WriteFile(folder + "/Blank.txt", "\t\t\r\nID\r\nremarks\r\n1\r\n");
        base::LogRecorder log;
        EXPECT_FALSE(Load("Blank.txt"));
        EXPECT_TRUE(log.Contains("config table is not valid:" + folder + "/Blank.txt"));
    }

    // Even with repeated keys allowed, the second 7 is refused because 8 stands between it and the
    // first.
    Write("Apart.txt", "INT\nID\n7\n8\n7");
    EXPECT_FALSE(Load("Apart.txt", true)) << "rows of one key follow each other";
}

TEST_F(TextTable, AFolderIsOneTableWithTheFirstHeader) {
    Write("Many/a.txt", "INT INT\nID Value\n1 10");
    // The header of this file differs on purpose: its second column must still be found as Value
    // and read as INT, as the header of a.txt says. It also lies in a subfolder, which is searched
    // too.
    Write("Many/more/b.txt", "INT STRING\nCode Name\n2 20");
    base::WriteFile(folder + "/Many/notes.md", "no table");
    const TablePtr table = Load("Many");
    ASSERT_TRUE(table);
    EXPECT_EQ(table->GetRow(2)->GetInt("Value", 0), 20);
    EXPECT_EQ(Load("Many", false, "Value")->GetRow(20)->GetInt("ID", 0), 2) << "keyed by another column";
}

TEST_F(TextTable, FilesMayHaveAnyUsualEncoding) {
    const std::string text = TableText("INT STRING\nID Name\n1 长剑");
    // Without a mark, UTF-8 and GBK can be told apart by their bytes alone. The mark of UTF-32LE
    // begins with that of UTF-16LE, so the longer one has to be tried first; its zero bytes are
    // why the string is given its length.
    const std::pair<std::string, const char*> files[] = {{"", "UTF-8"},
                                                         {"\xEF\xBB\xBF", "UTF-8"},
                                                         {"", "GBK"},
                                                         {"\xFF\xFE", "UTF-16LE"},
                                                         {"\xFE\xFF", "UTF-16BE"},
                                                         {std::string("\xFF\xFE\0\0", 4), "UTF-32LE"}};
    for (const auto& [mark, encoding] : files) {
        base::WriteFile(folder + "/Names.txt", mark + base::Encode(text, encoding));
        const TablePtr table = Load("Names.txt");
        ASSERT_TRUE(table) << encoding;
        EXPECT_EQ(table->GetRow(1)->GetString("Name"), "长剑") << encoding;
    }
}
