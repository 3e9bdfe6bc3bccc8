#pragma once

#include "resources/tables/LocalTable.h"

#include <string_view>

// Tables of the local world for tests, written as their sources are (engine/assets/Json.h). They take the way of real
// ones: packed into a data file and read by the loader. Their classes have to be registered. Statics::Reset ends them.

/// Every registered table is there from now on, so that none is reported missing. Those with rows keep them.
void InstallEmptyTables();

void AddToTable(const base::ClassInfo& table, std::string_view json);
/// Adds to what the table holds: lists grow, entries of maps join or replace those of the same key.
///
///     AddToTable<SkillConfig>(R"({"data": {"301": {"class": "SkillRushData", "id": 301, "scriptType":
///     "SkillRush"}}})");
template<class Table>
void AddToTable(std::string_view json) {
    AddToTable(base::Deref(base::ClassOf<Table>(), "the table's class is not registered"), json);
    Table::Destrory();
}
