#pragma once

#include "resources/tables/LocalMapConfig.h"
#include "world/roles/AttributeSet.h"

#include <span>

/// Sets of attributes by id.
class AttributeConfig : public CLocalConfig<AttributeConfig> {
public:
    /// Null for an unknown id.
    base::Shared<AttributeSet> Item(std::uint32_t id) const { return FindRow(m_Data, id); }
    void Load() override {}

    std::unordered_map<std::uint32_t, base::Shared<AttributeSet>> m_Data;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("m_Data", m_Data);
    }
};

struct MonsterLevelAttrData {
    int level = 0;
    int attrID = 0; // the set of a monster of that level

    template<class V>
    void Fields(V& v) {
        v("level", level);
        v("attrID", attrID);
    }
};

struct MonsterAttrRefixData {
    int attrID = 0;                // as the monster's row names it
    std::vector<float> attrRefixs; // factors for the attributes 1 to 13

    template<class V>
    void Fields(V& v) {
        v("attrID", attrID);
        v("attrRefixs", attrRefixs);
    }
};

/// What a monster of a level has, and how each monster differs from that.
class MonsterLevelAttrConfig : public CLocalConfig<MonsterLevelAttrConfig> {
public:
    base::Shared<MonsterLevelAttrData> GetMonsterLevelAttr(int level) const {
        return FindRow(mMonsterLevelAttr, level);
    }
    base::Shared<MonsterAttrRefixData> GetMonsterAttrRefix(int attrID) const {
        return FindRow(mMonsterAttrRefix, attrID);
    }
    void Load() override {}
    void Init() override {
        IndexRows(mMonsterLevelAttrList, mMonsterLevelAttr, &MonsterLevelAttrData::level);
        IndexRows(mMonsterAttrRefixList, mMonsterAttrRefix, &MonsterAttrRefixData::attrID);
    }

    // Until Init.
    std::vector<base::Shared<MonsterLevelAttrData>> mMonsterLevelAttrList;
    std::vector<base::Shared<MonsterAttrRefixData>> mMonsterAttrRefixList;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("mMonsterLevelAttrList", mMonsterLevelAttrList);
        v("mMonsterAttrRefixList", mMonsterAttrRefixList);
    }

private:
    std::unordered_map<int, base::Shared<MonsterLevelAttrData>> mMonsterLevelAttr;
    std::unordered_map<int, base::Shared<MonsterAttrRefixData>> mMonsterAttrRefix;
};

struct MapFightConfigData {
    std::uint16_t uiMapLevel = 0;
    float fHardRefix = 0, fRoughRefix = 0, fFightRate = 0;

    /// From the cells of a text row. False, and nothing changed, when there are too few.
    bool ReadLine(std::span<const std::string> line);

    template<class V>
    void Fields(V& v) {
        v("uiMapLevel", uiMapLevel);
        v("fHardRefix", fHardRefix);
        v("fRoughRefix", fRoughRefix);
        v("fFightRate", fFightRate);
    }
};

/// Corrections of the fight by the level of the map.
class MapFightConfig : public CLocalConfig<MapFightConfig> {
public:
    base::Shared<MapFightConfigData> GetData(std::uint16_t uiLevel) const { return FindRow(mMapFights, uiLevel); }
    void Load() override {}
    void Init() override { IndexRows(dataList, mMapFights, &MapFightConfigData::uiMapLevel); }

    std::vector<base::Shared<MapFightConfigData>> dataList; // until Init

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("dataList", dataList);
    }

private:
    std::unordered_map<std::uint16_t, base::Shared<MapFightConfigData>> mMapFights;
};
