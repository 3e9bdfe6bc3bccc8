#pragma once

#include "common/time/Timer.h"
#include "engine/render/GizmoDrawer.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "world/roles/RoleEvents.h"
#include "world/roles/RoleTypes.h"
#include "world/scene/PosRotData.h"
#include "world/scene/SceneObject.h"
#include "world/scene/TriggerBase.h"

/// One kind of monster that a spawn trigger makes.
struct MobSpawnData : PosRotData {
    std::string RoleName;
    int RoleStaticID = -1;          // below 10 nothing is made
    int MinCount = 1, MaxCount = 1; // without the second, unless they are equal
    /// "role,0,radius" for a ring around a role, "role,1,length,width" for a box in front of it; the role 0 is the
    /// player. Else they stand on the trigger's points.
    std::string RoundRole;
    bool IsRandom = false;               // each one comes with a chance of one half
    std::string TriggerMessage;          // sent for each one
    std::vector<int> BornTypes, AITypes; // each one gets one of each
    float MinTime = 0, MaxTime = 0;      // until it comes
    GroupType group = GroupType::None;
    std::string hashStr; // the name of their cluster
    float HeadUIScale = 1;

    /// Drawn once, for all activations.
    int RanCount();

    template<class V>
    void Fields(V& v) {
        PosRotData::Fields(v);
        v("RoleName", RoleName);
        v("RoleStaticID", RoleStaticID, ResourceMark);
        v("MinCount", MinCount);
        v("MaxCount", MaxCount);
        v("RoundRole", RoundRole);
        v("IsRandom", IsRandom);
        v("TriggerMessage", TriggerMessage);
        v("BornTypes", BornTypes);
        v("AITypes", AITypes);
        v("MinTime", MinTime);
        v("MaxTime", MaxTime);
        v("group", group);
        v("hashStr", hashStr);
        v("HeadUIScale", HeadUIScale);
    }

private:
    int _ranCount = 0;
};

/// Makes a wave of monsters at each activation, on the places of its child nodes, and tells when they are dead. Those
/// that they summon count, too. A wave to which chance sends nobody is over at once.
class MobSpawnTrigger final : public SceneAction, public engine::GizmoDrawer {
public:
    base::Vec3 AreaSize = base::Vec3::One;
    std::vector<MobSpawnData> MobRoles;
    int DeadedCount = 0; // after so many deaths the next message is sent, once for all activations
    std::string DeadedMessage;
    std::vector<std::string> AllDeadMessage;

    int TotalRoleCount = 0; // expected in this activation
    base::Delegate<void()> OnAllDead, OnPlayBgSound;

    int DeadCount() const { return RoleDeadCount; }
    bool IsSend() const { return isSended; }
    /// Begins a new activation, if the trigger may be used.
    void OnSpawn();
    /// For the rest of the map. The monsters that are there stay.
    void StopTask();
    /// From now on it keeps its place relative to that node.
    void SetRelativeParent(engine::Node* p);
    PointsAncher GetPointsAncher();
    std::vector<int> GetResID() const override;
    /// The roles that it makes, as GetResID has them, without zeros.
    std::vector<int> GetRoleID() const;

    // For designers, who lay the points out.
    std::vector<PosRotPoint*> GetAllMobPoints() const;
    void ClearAllMobPoint();
    void RanPositon();
    void ApplyModifiedProperties() { ClearAllMobPoint(), ApplyMobSpawnModified(); }
    void ApplyMobSpawnModified();
    void AutoSetToMap();
    void OnDrawGizmos() override { PosRotData::DrawZone(*GetNode(), AreaSize, {0, 0, 1}); }

    template<class V>
    void Fields(V& v) {
        SceneAction::Fields(v);
        v("AreaSize", AreaSize);
        v("MobRoles", MobRoles, ResourceMark);
        v("DeadedCount", DeadedCount);
        v("DeadedMessage", DeadedMessage);
        v("AllDeadMessage", AllDeadMessage);
    }

private:
    struct Pose {
        base::Vec3 position, angles;
    };

    void OnActive() override { OnSpawn(); }
    void OnReset() override;
    void OnRelease() override { StopComing(); }
    void StopComing();
    void DelayCreateRole(Utils::Timer& timer);
    /// None where nothing can stand.
    std::optional<Pose> ChoosePose(const MobSpawnData& entry);
    static std::optional<Pose> PoseAroundRole(std::span<const std::string_view> tokens);
    void AddChildRole(Role& role);
    void OnMessage(EventNotify type, Role& role, const RoleEventParam* param);
    void Watch(Role& role);
    void CheckDeaths();
    void Finish();

    std::optional<PointsAncher> bornPos;
    std::size_t index = 0;                     // the next of these that no monster has had
    std::vector<base::Ref<Role>> dynamicRoles; // of this activation, with those that they have summoned
    int RoleDeadCount = 0, comingCount_ = 0;   // the latter are on their way, also from the activation before
    bool isAllDeaded = false, isSended = false;
    Utils::TimerCollection timerCollection;
    base::Ref<engine::Node> parent;
    base::Vec3 relativePos;
};

/// Picks some of its spawn triggers, and celebrates each time that the monsters of all of these have died.
class MobTriggerArea final : public engine::Component {
public:
    int ID = 0;
    std::vector<base::Ref<MobSpawnTrigger>> mobSpawnTriggers; // those below its node, unless it names some
    int minCount = 0, maxCount = 1;                           // both included
    int battelSoundId = 0;
    std::vector<std::string> AreaAllDeadMessage;

    void GetAllMobSpawn();
    /// For designers: holds the counts within what is there.
    void CheckRandSet();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("ID", ID);
        v("mobSpawnTriggers", mobSpawnTriggers);
        v("minCount", minCount);
        v("maxCount", maxCount);
        v("battelSoundId", battelSoundId);
        v("AreaAllDeadMessage", AreaAllDeadMessage);
    }

private:
    void OnAdded() override;
    void RanTrigger(int ranCount);
    void OnAllDeaded(std::size_t wave);

    std::vector<bool> isDead_; // by picked wave, in this round
};
