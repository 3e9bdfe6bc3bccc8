/*
 * Keeps the JSON source of the tables, because a packed table can't be added to: AddToTable merges
 * new members into the source and packs the whole of it again for GameTable. InstallEmptyTables
 * does the same with an empty object for tables that have no source yet.
 */
#include "support/game/LocalTables.h"

#include "engine/assets/Json.h"
#include "resources/tables/ConfigSerializer.h"
#include "resources/tables/GameTable.h"

#include <map>

namespace {
base::StaticSlot<std::map<const base::ClassInfo*, engine::Json>, base::ResetStage::World> sources;
}

void InstallEmptyTables() {
    for (const base::ClassInfo* type : base::ClassRegistry::All())
        if (type->IsA(base::ClassOf<ILocalConfig>()) && type->IsStorable() && !sources.Get().contains(type))
            AddToTable(*type, "{}");
}

void AddToTable(const base::ClassInfo& table, std::string_view json) {
    engine::Json& source = sources.Get().try_emplace(&table, engine::Json::object()).first->second;
    const engine::Json more = engine::ParseJson(json);
    for (const auto& [name, value] : more.items()) {
        // A new name gives a null member here, which then takes the value as it is.
        engine::Json& member = source[name];
        if (member.is_array())
            member.insert(member.end(), value.begin(), value.end());
        else if (member.is_object())
            member.update(value);
        else
            member = value;
    }
    GameTable::Instance().AddConfig(table.ShortName(), ConfigSerializer::PackTable(table, source.dump()));
}
