#pragma once

#include "engine/assets/Json.h"
#include "logic/config/LogicClientConfig.h"
#include "sample/checks/Places.h"
#include "sample/checks/References.h"

#include <functional>
#include <set>

namespace sample {

/// What the client takes from some rows beside the ids of others: clips, places, and the tables of the maps.
class SingleRows {
public:
    using Tables = ClientLogic::LogicClientConfig::Map<std::string, ClientLogic::TablePtr>;

    SingleRows(References& references, Places& places, Mistakes& mistakes)
        : references_(references), places_(places), mistakes_(mistakes) {}

    /// A clip of some model.
    void AddClip(const std::string& name) { clips_.insert(name); }
    /// An entry that "ClientFiles" of the map's row needs: "Trigger=1_trigger".
    void AddMapTable(int map, const std::string& entry) { mapTables_[map].push_back(entry); }

    /// `fileOf` tells where a table comes from: "Client/Scene.txt".
    void Check(const Tables& tables, const std::function<std::string(const std::string& table)>& fileOf) const;
    void CheckLocalTable(const std::string& file, const engine::Json& table) const;

private:
    void CheckAction(const std::string& file, const ClientLogic::RowData& row) const;
    void CheckMap(const std::string& file, const ClientLogic::RowData& row, const Tables& tables) const;
    void CheckPath(const std::string& file, const ClientLogic::RowData& row) const;
    void CheckQuest(const std::string& file, const ClientLogic::RowData& row) const;
    void CheckDoor(const std::string& file, const ClientLogic::RowData& row, const Tables& tables,
                   const std::function<std::string(const std::string& table)>& fileOf) const;
    void CheckClip(const std::string& file, const std::string& clip) const;

    References& references_;
    Places& places_;
    Mistakes& mistakes_;
    std::set<std::string> clips_;
    std::map<int, std::vector<std::string>> mapTables_;
};

} // namespace sample
