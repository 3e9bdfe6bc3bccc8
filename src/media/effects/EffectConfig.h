#pragma once

#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/LocalTable.h"

/// An effect. Its id is also that of the resource that shows it.
struct EffectData {
    int ID = 0;
    bool loop = false;
    float lifeTime = 0;    // seconds, for one that does not loop
    bool IgnCheck = false; // may come beyond the limit
    int soundPlay = 0, shakePlay = 0;

    template<class V>
    void Fields(V& v) {
        v("ID", ID, ResourceMark);
        v("loop", loop);
        v("lifeTime", lifeTime);
        v("IgnCheck", IgnCheck);
        v("soundPlay", soundPlay);
        v("shakePlay", shakePlay);
    }
};

class EffectConfig : public CLocalConfig<EffectConfig> {
public:
    /// Null for an unknown id.
    base::Shared<EffectData> GetData(int id) const;
    base::VariantList GetDataObject(int id) const override { return {base::ToVariant(GetData(id))}; }
    void Load() override {}
    void Init() override;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
    }

private:
    std::vector<base::Shared<EffectData>> dataList; // until Init
    std::unordered_map<int, base::Shared<EffectData>> data;
};
