#pragma once

#include "base/Text.h"
#include "support/base/GraphBytes.h"

#include <map>

/// Data files of the client, by their paths and byte for byte: the value pools, an index of seven tables (A is wanted at
/// the start, B later, C is not for the client, D is wanted at the start and missing, E is never wanted, and without the
/// other two no client starts), and two objects of the local world.
class WorldFiles {
public:
    std::map<std::string, std::string> files;

    WorldFiles() {
        Add("StringData", R"(04 01000000 "List" 03000000 "_items" "_size" "_version" 06 00 00 08 08
                             09 03000000 08000000 00000000
                             11 03000000 08000000 06 04000000 "null" 06 05000000 "A" 06 06000000 "B" 06 07000000 "C"
                             06 08000000 "D" 06 09000000 "E" 06 0A000000 "Scene" 06 0B000000 "UIRes")");
        Add("IntData", R"(04 01000000 "List" 03000000 "_items" "_size" "_version" 07 00 00 08 08 08
                          09 03000000 04000000 00000000
                          0F 03000000 04000000 08 00000000 01000000 02000000 03000000)");
        Add("TableConfig", Index({{1, 1, 1}, {2, 1, 2}, {3, 0, 1}, {4, 1, 1}, {5, 1, 3}, {6, 1, 1}, {7, 1, 1}}));
        for (const char* table : {"A", "B", "C", "E", "Scene", "UIRes"}) Add(table, Index({{1, 2, 3}}));
        Add("BornRuleConfig", R"(
            05 01000000 "BornRuleConfig" 01000000 "dataList" 03 "List" 02000000  09 03000000
            04 03000000 "List" 03000000 "_items" "_size" "_version" 04 00 00 "BornRule[]" 02000000 08 08
            09 04000000 01000000 01000000
            07 04000000 00 01000000 04000000 04 "BornRule" 02000000 09 05000000 0D 03
            05 05000000 "BornRule" 03000000 "AnimName" "TotalTime" "id" 01 00 00 0B 08 02000000
            06 06000000 "rise" 0000C03F 07000000)");
        Add("LangConfig", R"(
            05 01000000 "LangConfig" 03000000 "key" "value" "flag" 03 03 01 "List" "List" 02000000
            09 03000000 09 04000000 0A
            04 03000000 "List" 03000000 "_items" "_size" "_version" 07 00 00 08 08 08  09 05000000 01000000 01000000
            0F 05000000 01000000 08 05000000
            04 04000000 "List" 03000000 "_items" "_size" "_version" 06 00 00 08 08  09 06000000 01000000 01000000
            11 06000000 01000000 06 07000000 "hello")");
    }
    /// The content is one stored object, without header and end.
    void Add(const std::string& name, const std::string& object) {
        files["ConfigRes/" + name + ".dat"] =
            GraphBytes(R"(00 01000000 FFFFFFFF 01000000 00000000 0C 02000000 "Client" )" + object + "0B");
    }

private:
    static std::string Int(int value) {
        std::string bytes(4, 0);
        for (int i = 0; i < 4; ++i) bytes[static_cast<std::size_t>(i)] = static_cast<char>(value >> 8 * i);
        return base::ToHex(bytes);
    }
    /// A table with the columns Type, ReadPack and StartLoad. The cells are places in the pools, the keys count from 1.
    static std::string Index(const std::vector<std::array<int, 3>>& rows) {
        const int count = static_cast<int>(rows.size());
        std::string keys, lists, objects;
        for (int i = 0; i < count; ++i) {
            const auto& [type, readPack, startLoad] = rows[static_cast<std::size_t>(i)];
            keys += Int(i + 1);
            lists += "09" + Int(100 + i);
            objects += "07" + Int(100 + i) + "00 01000000 01000000 04 \"RowData\" 02000000 09" + Int(200 + i) + "05" +
                       Int(200 + i) +
                       "\"ClientLogic.Common.ConfigBase.RowData\" 01000000 \"ushortValues\" 07 08 02000000 09" +
                       Int(300 + i) + "0F" + Int(300 + i) + "03000000 08" + Int(type) + Int(readPack) + Int(startLoad);
        }
        return R"(05 01000000 "ClientLogic.Common.ConfigBase.ConfigTable" 05000000
                  "dataKeyInt" "data" "valueKey" "valueIndex" "isIntKey" 03 03 03 03 00 "List" "List" "List" "List" 01
                  02000000  09 03000000 09 04000000 09 05000000 09 06000000 01
                  04 03000000 "List" 03000000 "_items" "_size" "_version" 07 00 00 08 08 08  09 07000000)" +
               Int(count) + R"(00000000
                  04 04000000 "List" 03000000 "_items" "_size" "_version" 04 00 00 "RowData[][]" 02000000 08 08
                  09 08000000)" +
               Int(count) + R"(00000000
                  04 05000000 "List" 03000000 "_items" "_size" "_version" 06 00 00 08 08  09 09000000 03000000 00000000
                  01 06000000 03000000  09 0A000000 03000000 00000000
                  0F 07000000)" +
               Int(count) + "08" + keys + "07 08000000 01 01000000" + Int(count) + R"(04 "RowData[]" 02000000)" +
               lists +
               R"(11 09000000 03000000 06 0B000000 "Type" 06 0C000000 "ReadPack" 06 0D000000 "StartLoad"
                  0F 0A000000 03000000 08 00000000 01000000 02000000)" +
               objects;
    }
};
