#pragma once

#include "base/Delegate.h"
#include "base/OrderedMap.h"
#include "common/objects/Singleton.h"
#include "logic/config/ConfigFwd.h"
#include "logic/config/SourceTable.h"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

class ILocalConfig;

/// Fetches the configuration of the client and keeps it: the tables of the logic, which go to LogicClientConfig, and
/// the objects of the local world, which stay packed until somebody first asks for them (see LocalConfig.h).
///
/// It comes in batches: CacheConfig and CacheOldConfig before the client starts, LoadNewTableConfig and LoadLocalConfig
/// while the player logs in, and single objects with StartLoadConfigWWW. Every batch calls back when all of its files
/// have arrived or turned out to be missing.
class GameTable : public Common::Singleton<GameTable> {
public:
    using CallBack = base::Delegate<void()>;
    using TablePtr = base::Shared<ClientLogic::Common::ConfigBase::ConfigTable>;

    /// The value pools, the index of the tables, and those that the index wants at the start.
    void CacheConfig(CallBack callback);
    /// The objects that are needed before the local world starts.
    void CacheOldConfig(CallBack OnFinish);
    /// The tables that the index wants later.
    void LoadNewTableConfig(CallBack call);
    void LoadLocalConfig(CallBack call);
    /// One object, filed under the class that its file holds. One that is there already stays.
    void StartLoadConfigWWW(const std::string& name, CallBack finish);

    /// What has been missing or damaged since CacheConfig, one line for each file. Fit for the player's eyes.
    const std::vector<std::string>& Problems() const { return problems; }

    /// InvalidOperation when one of those is missing without which there is neither a map nor a panel.
    void RequireBasics() const;

    // Tables of the logic.
    TablePtr GetTable(std::string_view name) const;
    ClientLogic::RowPtr GetRow(std::string_view tableName, int key) const;

    // Objects of the local world.
    /// Takes the bytes of a data file, in place of what there was under its name.
    void AddConfig(const std::string& name, std::string content);
    /// The content of a data file; none when it is missing or damaged.
    base::Variant GetConfig(const std::string& name);
    /// The data file as a class of tables. InvalidCast when it holds another class. In development the table is made
    /// anew from its sources.
    std::shared_ptr<ILocalConfig> CreateConfig(const base::ClassInfo& type);

    // Ahead of their first use, while a scene loads.
    void DeserializeTable(std::string_view tableName);
    void DeserializeTable(int tableType);
    void DeserializeOldConfid(const std::string& configName);

    /// Forgets the objects, and what is still on its way. The characters that were made of them have to be gone, as
    /// some look into their rows without a share in them.
    void ClearTable();

private:
    using Take = std::function<void(const std::string& name, std::string content)>;

    void Fetch(const std::string& name, std::function<void(std::optional<std::string>)> done);
    /// Without a file there is nothing more to do than to call `missing`.
    void FetchNeeded(const std::string& name, const CallBack& missing, std::function<void(std::string)> take);
    /// Files that are missing come empty.
    void FetchAll(const std::vector<std::string>& names, const Take& take, const CallBack& done);
    void FetchTables(const std::vector<std::string>& names, const CallBack& done);
    void FetchConfigs(std::span<const char* const> names, const CallBack& done);
    void CacheTables(const std::string& index, const CallBack& done);
    template<class T>
    std::optional<std::vector<T>> ReadPool(const std::string& name, const std::string& content);
    void LoadAllTable();
    void Report(const std::string& name, const std::string& problem);

    std::vector<std::string> newTableList; // names of the tables for LoadNewTableConfig
    std::unordered_map<std::string, base::Variant> LoadedLocalConfig;
    std::unordered_map<std::string, ClientLogic::SourceTable> sourceLocalConfig;
    int session = 0; // files that were asked for in another one come too late
    std::vector<std::string> problems;
};
