#pragma once

#include "world/level/LevelRunner.h"
#include "world/roles/RoleEvents.h"

/// One monster for each pose.
struct SpawnMonsterConfigItem {
    int MonsterID = 0;
    std::vector<TranConfigItem> Trans;
    std::vector<int> AIRules, BornRules; // each one gets one of each; without any it keeps its own

    template<class V>
    void Fields(V& v) {
        v("MonsterID", MonsterID);
        v("Trans", Trans, base::StoredArray());
        v("AIRules", AIRules, base::StoredArray());
        v("BornRules", BornRules, base::StoredArray());
    }
};

/// Some of them, strewn over a circle.
struct SpawnMonsterCircleConfigItem {
    int MonsterID = 0;
    Float3 Center;
    float Radius = 0;
    Float2 Count; // without the second, unless they are equal
    std::vector<int> AIRules, BornRules;
    float Distance = 0; // that they try to keep from each other
    int CheckCount = 0; // tries for each; 5 when it says none
    bool bLookAtCenter = false;

    SpawnMonsterConfigItem CreateSpawnData() const { return {MonsterID, {}, AIRules, BornRules}; }

    template<class V>
    void Fields(V& v) {
        v("MonsterID", MonsterID);
        v("Center", Center);
        v("Radius", Radius);
        v("Count", Count);
        v("AIRules", AIRules, base::StoredArray());
        v("BornRules", BornRules, base::StoredArray());
        v("Distance", Distance);
        v("CheckCount", CheckCount);
        v("bLookAtCenter", bLookAtCenter);
    }
};

struct SpawnMonsterScenePointsConfigItem {
    int MonsterID = 0, SpawnID = 0;
    std::vector<int> AIRules, BornRules;

    template<class V>
    void Fields(V& v) {
        v("MonsterID", MonsterID);
        v("SpawnID", SpawnID);
        v("AIRules", AIRules, base::StoredArray());
        v("BornRules", BornRules, base::StoredArray());
    }
};

/// Makes monsters, and tells when all of them have died.
class SpawnMonsterConfigItemFunc : public LevelRunner {
public:
    explicit SpawnMonsterConfigItemFunc(SpawnMonsterConfigItem data) : Data(std::move(data)) {}

    /// Never called when none could be made; but chance may draw that nobody comes.
    void SetOnAllDeath(CallBack onAllDeath) { OnAllDeath = std::move(onAllDeath); }
    /// All that were made; those that are gone are null.
    const std::vector<base::Ref<Role>>& GetAllRoles() const { return roles; }
    /// Some may have been raised again since it was told.
    bool AreAllDead() const { return deathCount >= roles.size(); }
    void Active() override;
    /// The others die, and nobody is told.
    void Cleanup() override;

protected:
    /// Tells, unless some are alive.
    void CheckDeaths() {
        if (AreAllDead()) OnAllDeath();
    }

    SpawnMonsterConfigItem Data;

private:
    void OnDeath(EventNotify type, Role& role, const RoleEventParam* param);

    std::vector<base::Ref<Role>> roles;
    CallBack OnAllDeath;
    std::size_t deathCount = 0;
};

/// Chooses the poses anew at each start. Spent after `Cleanup`.
class SpawnMonsterCircleConfigItemFunc final : public SpawnMonsterConfigItemFunc {
public:
    explicit SpawnMonsterCircleConfigItemFunc(const SpawnMonsterCircleConfigItem& data)
        : SpawnMonsterConfigItemFunc(data.CreateSpawnData()), circle_(data) {}

    /// For circles on something that moves.
    void SetCenter(base::Vec3 center) { circle_.Center = Float3(center); }
    void Active() override;
    void Cleanup() override;

    /// The last try stands, however near it is to the others.
    static base::Vec3 findValidePoint(base::Vec3 center, float raidus, std::span<const base::Vec3> allpoint,
                                      float minDistance, int checkCount);
    static base::Vec3 getElurAngleOnPlane(base::Vec3 direction);

private:
    SpawnMonsterCircleConfigItem circle_;
};

/// Knows no places, and so makes nobody.
class SpawnMonsterScenePointsConfigItemFunc final : public SpawnMonsterConfigItemFunc {
public:
    explicit SpawnMonsterScenePointsConfigItemFunc(const SpawnMonsterScenePointsConfigItem& data)
        : SpawnMonsterConfigItemFunc({data.MonsterID, {}, data.AIRules, data.BornRules}) {}
};

/// Of the role table.
bool IsKnownRole(int staticID);
/// Gives a role that is not awake yet one rule of each list that has any.
void DrawRules(Role& role, std::span<const int> bornRules, std::span<const int> aiRules);
