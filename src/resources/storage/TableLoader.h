#pragma once

#include "base/Delegate.h"
#include "common/objects/Singleton.h"
#include "logic/config/ConfigTable.h"

#include <string>

namespace Com::Res {

/// Loads the tables that a scene brings along, by name.
class TableLoader : public Common::Singleton<TableLoader, base::ResetStage::Resources> {
public:
    using OnLoad = base::Delegate<void(const ClientLogic::TablePtr& table, const base::Variant& par)>;

    static constexpr const char* TABLE_CONFIG_NAME = "TableConfig";
    static constexpr const char* MAP_CONFIG_FOLDER = "Map";
    /// Of the text tables, in development.
    static constexpr const char* LOCAL_CONFIG_PATH = "/Config/Resource/Client/";

    /// Calls once, now or later. Null for a file that is missing or holds no table.
    void StartLoadTable(const std::string& fileName, OnLoad OnLoaded, base::Variant par = {});
};

} // namespace Com::Res
