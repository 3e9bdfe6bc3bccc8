#include "resources/tables/GameTable.h"

#include "base/Files.h"
#include "base/ObjectGraph.h"
#include "base/Text.h"
#include "common/objects/NewObject.h"
#include "engine/device/Application.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/config/TableWatch.h"
#include "logic/support/Debug.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/storage/DataFiles.h"
#include "resources/storage/GameConfig.h"
#include "resources/tables/ConfigSerializer.h"
#include "resources/tables/LocalTable.h"

using ClientLogic::Config;

namespace {

// Files and the classes of their objects have the same name.
constexpr const char* tableName[] = {"ResCacheConfig", "MusicPlayConfig", "SoundPlayConfig", "OtherConfig"};
constexpr const char* otherTableName[] = {"AIConfigX",         "BehaviourConfig",  "ChuJueConfig",
                                          "AnimationConfig",   "BeQTEConfig",      "BornRuleConfig",
                                          "BuffLocalConfig",   "ChatStoryConfig",  "CheckpointConfig",
                                          "DieRuleConfig",     "EffectConfig",     "EffectPlayConfig",
                                          "FootEffectConfig",  "GoPathConfig",     "HurtRuleConfig",
                                          "ImpactConfig",      "MapFightConfig",   "MonsterLevelAttrConfig",
                                          "PlayerMapConfig",   "QTEConfig",        "RoleAnimationConfig",
                                          "RoleBaseConfig",    "ScenePointConfig", "ShakeConfig",
                                          "ShakePlayConfig",   "SkillConfig",      "SysMessageConfig",
                                          "AttributeConfig",   "BuffDataConfig",   "TimeLineActionConfig",
                                          "MagicObjectConfig", "StoryConfig",      "LangConfig"};

/// The client runs among its sources.
bool IsDevelopment() { return engine::Application::Get().isEditor && !GameConfig::IsPack(); }

} // namespace

void GameTable::Fetch(const std::string& name, std::function<void(std::optional<std::string>)> done) {
    Com::Res::DataFiles::Read(name, [=, this, asked = session](std::optional<std::string> content) {
        if (asked == session) done(std::move(content));
    });
}

void GameTable::Report(const std::string& name, const std::string& problem) {
    ClientLogic::Debug::LogErrorFormat("configuration file {0}: {1}", name, problem);
    problems.push_back(name + ": " + problem);
}

void GameTable::FetchNeeded(const std::string& name, const CallBack& missing, std::function<void(std::string)> take) {
    Fetch(name, [=, this](std::optional<std::string> content) {
        if (content) return take(std::move(*content));
        Report(name, "the file is missing");
        missing();
    });
}

void GameTable::FetchAll(const std::vector<std::string>& names, const Take& take, const CallBack& done) {
    if (names.empty()) return done();
    const auto left = std::make_shared<std::size_t>(names.size());
    for (const std::string& name : names)
        Fetch(name, [=](std::optional<std::string> content) {
            take(name, std::move(content).value_or(""));
            if (--*left == 0) done();
        });
}

void GameTable::CacheConfig(CallBack callback) {
    problems.clear();
    Config().HandleConvertStringKey = base::StringHash;
    Config().HandleTableError = [](const std::string& name, const std::string& problem) {
        Instance().problems.push_back(name + ": " + problem);
    };
    const CallBack finish = [callback] {
        Com::Res::ResourceManager::Instance().InitResData(Config().GetTable("Resource"));
        callback();
    };
    if (IsDevelopment()) {
        LoadAllTable();
        return finish();
    }
    // The cells of all tables point into the pools.
    FetchNeeded("StringData", finish, [=, this](const std::string& strings) {
        auto texts = ReadPool<std::string>("StringData", strings);
        if (!texts) return finish();
        Config().SetStringData(std::move(*texts));
        FetchNeeded("IntData", finish, [=, this](const std::string& ints) {
            auto numbers = ReadPool<std::int32_t>("IntData", ints);
            if (!numbers) return finish();
            Config().SetIntData(std::move(*numbers));
            FetchNeeded("TableConfig", finish, [=, this](const std::string& index) { CacheTables(index, finish); });
        });
    });
}

template<class T>
std::optional<std::vector<T>> GameTable::ReadPool(const std::string& name, const std::string& content) {
    try {
        return base::FromVariant<std::vector<T>>(base::ReadObjectGraph(content));
    } catch (const base::Error& error) {
        Report(name, std::string("the file is damaged: ") + error.what());
        return {};
    }
}

void GameTable::CacheTables(const std::string& index, const CallBack& done) {
    newTableList.clear();
    std::vector<std::string> names;
    const auto table = Config().ReadTable(index);
    if (table) {
        const ClientLogic::RowList& rows = table->AllData();
        for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
            if (!(*row)->GetBool("ReadPack", false)) continue;
            const std::string name((*row)->GetString("Type").value_or(""));
            const int start = (*row)->GetInt("StartLoad", -1);
            if (start == 1) names.push_back(name);
            if (start == 2) newTableList.push_back(name);
        }
    } else {
        Report("TableConfig", "the file is damaged or holds no table");
    }
    FetchTables(names, done);
}

void GameTable::RequireBasics() const {
    for (const char* name : {"Scene", "UIRes"})
        if (!GetTable(name)) throw base::InvalidOperation(std::string("there is no table ") + name);
}

void GameTable::FetchTables(const std::vector<std::string>& names, const CallBack& done) {
    FetchAll(
        names, [](const std::string& name, std::string content) { Config().AddSourceTable(name, std::move(content)); },
        done);
}

void GameTable::LoadNewTableConfig(CallBack call) {
    FetchTables(std::exchange(newTableList, {}), [call] {
        call();
        // Whoever has logged in by now chats without a filter.
        if (Config().GetSourceTable("StringCheckerName") || Config().GetSourceTable("StringCheckerContent"))
            Config().InitCheckerString();
        Config().InitIntKey();
    });
}

void GameTable::CacheOldConfig(CallBack OnFinish) { FetchConfigs(tableName, OnFinish); }
void GameTable::LoadLocalConfig(CallBack call) { FetchConfigs(otherTableName, call); }

void GameTable::FetchConfigs(std::span<const char* const> names, const CallBack& done) {
    const auto take = [this](const std::string& name, std::string content) {
        if (content.empty()) return Report(name, "the file is missing");
        if (!LoadedLocalConfig.contains(name)) AddConfig(name, std::move(content));
    };
    FetchAll({names.begin(), names.end()}, take, done);
}

void GameTable::StartLoadConfigWWW(const std::string& name, CallBack finish) {
    FetchNeeded(name, finish, [=, this](const std::string& content) {
        const base::Variant root = ConfigSerializer::DeserializeObject(content);
        ILocalConfig* config = root.As<ILocalConfig>();
        if (!config)
            Report(name, "the file is damaged");
        else if (LoadedLocalConfig.emplace(root.ToObject().Type()->ShortName(), root).second)
            base::Guard("configuration", [&] { config->Init(); });
        ClientLogic::TableWatch::Raise();
        finish();
    });
}

GameTable::TablePtr GameTable::GetTable(std::string_view name) const { return Config().GetTable(name); }
ClientLogic::RowPtr GameTable::GetRow(std::string_view tableName, int key) const {
    return Config().GetRow(tableName, key);
}

void GameTable::AddConfig(const std::string& name, std::string content) {
    LoadedLocalConfig.erase(name);
    sourceLocalConfig.insert_or_assign(name, ClientLogic::SourceTable(name, 0, std::move(content)));
    ClientLogic::TableWatch::Raise();
}

base::Variant GameTable::GetConfig(const std::string& name) {
    if (const auto loaded = LoadedLocalConfig.find(name); loaded != LoadedLocalConfig.end()) return loaded->second;
    const auto source = sourceLocalConfig.find(name);
    if (source == sourceLocalConfig.end()) return {};
    const base::Variant content = source->second.GetDataObject();
    sourceLocalConfig.erase(source);
    if (content.IsNone()) Report(name, "the file is damaged");
    LoadedLocalConfig.emplace(name, content);
    return content;
}

std::shared_ptr<ILocalConfig> GameTable::CreateConfig(const base::ClassInfo& type) {
    if (IsDevelopment()) {
        std::shared_ptr<ILocalConfig> made = Common::NewObject<ILocalConfig>(&type);
        base::Deref(made, "configuration class").Load();
        return made;
    }
    const base::Variant content = GetConfig(type.ShortName());
    if (content.IsNone()) return nullptr;
    const base::ObjectRef& object = content.ToObject();
    if (!object.Type()->IsA(&type))
        throw base::InvalidCast("the file " + type.ShortName() + " holds a " + object.Type()->FullName());
    return object.AsShared<ILocalConfig>();
}

void GameTable::DeserializeTable(std::string_view tableName) { Config().ConvertSourceTable(tableName); }
void GameTable::DeserializeTable(int tableType) { Config().ConvertSourceTable(tableType); }
void GameTable::DeserializeOldConfid(const std::string& configName) {
    const auto source = sourceLocalConfig.find(configName);
    if (source == sourceLocalConfig.end()) return;
    source->second.Convert();
    source->second.ClearSourceData();
}

void GameTable::ClearTable() {
    ++session;
    newTableList.clear();
    LoadedLocalConfig.clear();
    sourceLocalConfig.clear();
    ClientLogic::TableWatch::Raise();
}

void GameTable::LoadAllTable() {
    ClientLogic::Debug::Log("editor load table");
    auto& store = Config();
    store.HandleConvertStringKey = base::StringHash;
    store.IsRemoveTable = true;
    store.Init((engine::Application::Get().dataFolder / "Config/Resource").string());
}
