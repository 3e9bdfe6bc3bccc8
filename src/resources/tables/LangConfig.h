#pragma once

#include "common/objects/Singleton.h"
#include "resources/tables/LocalLogicData.h"
#include "resources/tables/LocalTable.h"

/// The texts that the local world shows, by id.
class LangConfig : public CLocalConfig<LangConfig> {
public:
    /// Empty for an unknown id.
    const std::string& GetData(int id) const;
    static std::string GetPath();
    void Load() override {}
    void Init() override;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("key", key, EachEntry);
        v("value", value, EachEntry);
    }

private:
    std::vector<int> key; // side by side with the texts, until Init
    std::vector<std::string> value;
    std::unordered_map<int, std::string> mLangs;
};

class LocalizationManager : public Common::Singleton<LocalizationManager> {
public:
    const std::string& GetString(int key) const { return LangConfig::Instance().GetData(key); }
};
