#pragma once

#include "base/Files.h"
#include "base/ObjectGraph.h"
#include "base/Text.h"
#include "logic/Register.h"
#include "logic/config/LogicClientConfig.h"

#include <gtest/gtest.h>
#include <unistd.h>

/// The text of a table as its file holds it, from one that is written for reading: a line of column types, a line of
/// names, then the rows. Cells stand between blanks; "-" is an empty one.
inline std::string TableText(std::string_view source) {
    std::string text;
    int line = 0;
    for (const std::string& row : base::Split(source, "\n", false)) {
        std::string cells;
        for (const std::string& cell : base::Split(row, " ", false)) {
            if (!cells.empty()) cells += '\t';
            cells += cell == "-" ? " " : cell;
        }
        if (cells.empty()) continue;
        text += cells + "\r\n";
        if (++line == 2) text += "remarks\r\n";
    }
    return text;
}

/// Fills the store with small tables, packed as the device gets them. The store is empty again at the end.
///
///     ConfigTables tables;
///     tables.Add("Item", R"(
///         INT     BYTE SET
///         ID      Type SkillList1
///         4000001 6    1=100;2=101(7,8))");
class ConfigTables {
public:
    ConfigTables() {
        ClientLogic::RegisterLogic();
        ClientLogic::LogicClientConfig::Instance();
        ClientLogic::LogicClientConfig::CleanUp();
        ClientLogic::LogicClientConfig::Instance()->HandleConvertStringKey = base::StringHash;
    }
    ~ConfigTables() { ClientLogic::LogicClientConfig::CleanUp(); }

    /// Rows with the same key may follow each other when `repeatKey` is set.
    void Add(const std::string& name, std::string_view source, bool repeatKey = false) {
        ClientLogic::LogicClientConfig::Instance()->AddSourceTable(name, Pack(name, source, repeatKey));
    }
    /// The table as the device gets it; its values are in the store.
    static std::string Pack(const std::string& name, std::string_view source, bool repeatKey = false) {
        const std::string path = testing::TempDir() + "table" + std::to_string(getpid()) + ".txt";
        base::WriteFile(path, TableText(source));
        const auto table =
            ClientLogic::LogicClientConfig::Instance()->LoadTable(name, path, repeatKey, nullptr, {}, nullptr, {});
        std::filesystem::remove(path);
        EXPECT_TRUE(table) << name;
        return base::WriteObjectGraph(base::ToVariant(table));
    }
};
