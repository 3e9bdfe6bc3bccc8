#pragma once

#include "resources/tables/LocalMapConfig.h"
#include "world/roles/RoleTypes.h"

/// How one kind of role takes one kind of hit.
struct HurtBevData {
    int id = 0;
    HitType lastHitType = HitType::None; // the reaction that it plays
    float disScale = 0;                  // on the distance of the push

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("lastHitType", lastHitType);
        v("disScale", disScale);
    }
};

class HurtRuleConfig : public LocalDicConfig<HurtRuleConfig, HurtBevData> {
public:
    const base::Shared<HurtBevData>& GetData(HitType hitType, int hurtType) const {
        return LocalDicConfig::GetData(static_cast<int>(hitType) * 100 + hurtType);
    }
};

/// What a hit looks and sounds like.
struct ImpactEffectData {
    int id = 0;
    int effectID = 0, soundID = 0, dieEffectID = 0, dieExplodeEffect = 0;

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("effectID", effectID);
        v("soundID", soundID);
        v("dieEffectID", dieEffectID);
        v("dieExplodeEffect", dieExplodeEffect);
    }
};

/// Impacts by the materials of weapon and body, and by element. Null where there is none.
class ImpactConfig : public CLocalConfig<ImpactConfig> {
public:
    using Row = base::Shared<ImpactEffectData>;

    static int ConvertID(WEAPON_MATERIAL_TYPE weapon, BODY_MATREIAL_TYPE body) {
        return static_cast<int>(weapon) * 100 + static_cast<int>(body);
    }
    Row GetData(WEAPON_MATERIAL_TYPE weaponType, BODY_MATREIAL_TYPE bodyType) const {
        return FindRow(data, ConvertID(weaponType, bodyType));
    }
    Row GetElementImpactData(ElementType type) const { return FindRow(elementImpactData, static_cast<int>(type)); }
    void Load() override {}
    void Init() override {
        IndexRows(dataList, data, &ImpactEffectData::id);
        IndexRows(elementDataList, elementImpactData, &ImpactEffectData::id);
    }

    std::vector<Row> dataList, elementDataList; // until Init

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
        v("elementDataList", elementDataList);
    }

private:
    std::unordered_map<int, Row> data, elementImpactData;
};
