/*
 * Writes small source tables into a temporary folder, exports them as Lua modules and reads the
 * values back through a Lua state. The fixture prepares the tables and lets require load from the
 * export folder, so a test only has to export and run scripts. The table test runs once for each
 * output form, and a second suite loads the exported enumerations as one chunk.
 */
#include "script/host/LuaConfigExporter.h"

#include "base/Log.h"
#include "support/base/TempFolder.h"
#include "support/game/ScriptTest.h"
#include "support/logic/ConfigTables.h"

using ClientLogic::LogicClientConfig;
using Com::Manager::LuaConfigExporter;
using OptType = LuaConfigExporter::OptType;

namespace {

class ExporterTest : public ScriptTest, public testing::WithParamInterface<OptType> {
protected:
    ExporterTest() {
        // First.txt and Second.txt are combined, Hidden is switched off, and Absent names a file
        // that is not there. LuaReadColum leaves out Secret, so that column must read as nil.
        Write("Client/TableConfig.txt", R"(
            STRING     STRING      BOOL    BOOL     SET
            Type       Path        Combine IsExport LuaReadColum
            SpecialObj /First.txt  1       1        Size;Rate;Open;Text;List;Set
            CollectObj /Second.txt 1       1        Size
            Hidden     /Second.txt 1       0        Size
            Absent     /None.txt   0       1        Size)");
        // The text of row 1 holds ]] and ]=], which would end a Lua long string of level 0 or 1
        // too early. Rows 1 and 2 have equal sets for the comparison at the end.
        Write("First.txt", R"(
            INT BYTE FLOAT BOOL STRING     ARRAYINT SET        INT
            ID  Size Rate  Open Text       List     Set        Secret
            1   4    0.5   1    a]]b]=]    7;8      3=10(5,6)  9
            2   4    1.5   0    plain      7;8      3=10(5,6)  9
            3   255  1.5   0    -          -        -          9)");
        Write("Second.txt", "INT BYTE\nID Size\n50 6");
        LogicClientConfig::Instance()->Init(root / "tables");
        lua.SetLoader([this](const std::string& name) {
            return base::ReadFile(root / ("Assets/Scripts/Lua/" + name + ".lua"));
        });
    }
    void Write(const std::string& name, std::string_view text) {
        base::WriteFile(root / ("tables/" + name), TableText(text));
    }

    ConfigTables tables;
    TempFolder root;
    base::LogRecorder log;
};

TEST_P(ExporterTest, WritesModulesThatGiveTheValuesBack) {
    LuaConfigExporter::InitLuaConfigTable(root / ".", GetParam());
    std::string names;
    LuaConfigExporter::InitConfigTable(names);
    lua.RunText(names + R"(
        require 'Config.Config'
        modules = 0
        for _, name in pairs(DBCConfig.All_Data) do require(name); modules = modules + 1 end
        rows = DBCConfig[ConfigNameTable.SpecialObj]
        function cell(id, column) return rows[id][ConfigNameKey[column]] end)");
    // One module remains of the four entries, and its rows include 50 from Second.txt. The byte
    // 255 comes back as -1, a dash as nil, and a write to a row raises an error.
    Expect({{"return modules", "1"},
            {"return cell(1, 'Size'), cell(2, 'Size'), cell(3, 'Size'), cell(50, 'Size')", "4|4|-1|6"},
            {"return cell(1, 'Rate'), cell(3, 'Rate'), tostring(cell(1, 'Open')), tostring(cell(2, 'Open'))",
             "0.5|1.5|1|0"},
            {"return cell(1, 'Text'), tostring(cell(3, 'Set')), tostring(cell(1, 'Secret'))", " a]]b]=] |nil|nil"},
            {"return unpack(cell(2, 'List'))", "7|8"},
            {"local entry = cell(2, 'Set')[1]; return entry.KInt, entry.IVal, unpack(entry.Array)", "3|10|5|6"},
            {"return tostring((pcall(function() rows[1].new = 1 end)))", "false"}});
    // Lua compares plain tables by identity, so true means that both rows share one table for
    // 3=10(5,6).
    EXPECT_EQ(Run("return tostring(cell(1, 'Set') == cell(2, 'Set'))"),
              GetParam() == OptType::Compact ? "true" : "false");
}
INSTANTIATE_TEST_SUITE_P(Forms, ExporterTest, testing::Values(OptType::Plain, OptType::Compact));

using EnumerationExportTest = ScriptTest;
TEST_F(EnumerationExportTest, Loads) {
    std::string text;
    for (const auto write : {LuaConfigExporter::InitUIEventType, LuaConfigExporter::InitGameErrorType,
                             LuaConfigExporter::InitObjProperty, LuaConfigExporter::InitServiceTable})
        write(text);
    EXPECT_EQ(Run(text + "return UI_EVENT_TYPE.UI_EVENT_TEST, GameError.RET_IGNORE"), "155|-1");
}

} // namespace
