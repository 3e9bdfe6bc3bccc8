#pragma once

#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/Float3.h"
#include "resources/tables/LocalLogicData.h"
#include "resources/tables/LocalMapConfig.h"

#include <span>

/// When and how a monster waits to be finished off.
struct ChuJueWaitNormalData {
    int id = 0;
    base::ClassName scriptType; // a ChuJueWaitNormal
    float lowBloodRate = 0;     // the share of its HP below which it may
    float triggerRate = 0;      // the chance that it does
    std::string clipName;
    float stayTime = 0;
    int materialID = 0;
    std::unordered_map<int, int> playerChuJueBev; // by job, the row of BehaviourConfig that finishes it

    /// From the cells of a text row.
    void Read(std::span<const std::string> datas);

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("scriptType", scriptType);
        v("lowBloodRate", lowBloodRate);
        v("triggerRate", triggerRate);
        v("clipName", clipName);
        v("stayTime", stayTime);
        v("materialID", materialID, ResourceMark);
        v("playerChuJueBev", playerChuJueBev);
    }
};

/// What a finisher does to those around.
struct ChuJueEffectData {
    static constexpr int OnPerformer = 1, OnVictim = 3; // of EffectTargetType; others mean the origin of the world

    int ID = 0;
    std::vector<int> BuffIDs; // for friends
    int EffectID = 0, EffectTargetType = 0, EffectPointType = 0;
    Float3 EffectOffset;
    std::vector<int> DeBuffIDs; // for enemies
    int XiJu = 0;
    float HarmValue = 0; // to enemies, as a share of the victim's maximum HP
    int JiFei = 0, HPValue = 0, AreaID = 0;
    float Radius = 0;

    void Read(std::span<const std::string> datas);

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("BuffIDs", BuffIDs, base::StoredArray());
        v("EffectID", EffectID);
        v("EffectTargetType", EffectTargetType);
        v("EffectPointType", EffectPointType);
        v("EffectOffset", EffectOffset);
        v("DeBuffIDs", DeBuffIDs, base::StoredArray());
        v("XiJu", XiJu);
        v("HarmValue", HarmValue);
        v("JiFei", JiFei);
        v("HPValue", HPValue);
        v("AreaID", AreaID);
        v("Radius", Radius);
    }
};

class ChuJueWaitNormal;

class ChuJueConfig : public LocalMapConfig<ChuJueConfig, ChuJueWaitNormalData> {
public:
    std::unordered_map<int, base::Shared<ChuJueEffectData>> mEffectData;

    // Null for an unknown id.
    const base::Shared<ChuJueEffectData>& GetEffectData(int id) const { return FindRow(mEffectData, id); }
    std::unique_ptr<ChuJueWaitNormal> CreatWaitLogic(int id) const;
    // Where the editor keeps the rows.
    static std::string GetPath();
    static std::string GetEffectPath();

    template<class V>
    void Fields(V& v) {
        LocalMapConfig::Fields(v);
        v("mEffectData", mEffectData);
    }
};

/// The finishers by id: each row names its class.
class BehaviourConfig : public LocalMapConfig<BehaviourConfig, LocalLogicData> {
public:
    /// Where the editor keeps the rows.
    static std::string GetMainDataPath();
};
