#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "common/objects/Singleton.h"
#include "engine/core/Easing.h"
#include "world/roles/HarmInfo.h"
#include "world/targeting/ITargetable.h"

class Role;
struct BuffInfo;

/// What all fighting of the local world goes through: harm, healing, buffs, friend or foe, and what a blow does to the
/// camera. On a server map it only shows what the server decides.
class Battle : public Common::Singleton<Battle> {
public:
    /// Whether the server runs the fights of the present map.
    static bool IsPVPBattle();
    static bool IsMainPlayer(const Role* role);
    static bool IsFriendly(GroupType me, const ITargetable& target);
    /// What that comes to where the client runs the fights.
    static bool AreFriends(GroupType a, GroupType b) {
        return a == GroupType::Neutral || b == GroupType::Neutral || a == b;
    }

    /// Gives each living target the buffs of the record, then the harm. The list may change meanwhile.
    static void Harm(HarmInfo& info, const TargetList& harmTarget);
    static void Harm(const HarmInfo::Ptr& info, const TargetList& harmTarget) { Harm(base::Deref(info), harmTarget); }
    /// Dead roles too.
    static void Cure(float cureValue, const TargetList& targets);
    // Not on server maps.
    static void AddBuff(const BuffInfo& info, const TargetList& target);
    static void RemoveBuff(const TargetList& target, int buffID);
    /// The values that the buff would have. False without a row.
    static bool CreatBuffValue(const BuffInfo* info, int id, std::vector<float>& values);
    /// Shake, hit stop, effect and sound of one harm.
    static void CreatHitEffect(const HarmInfo& info, const ITargetable& target, BODY_MATREIAL_TYPE bodytype);

    // Rune energy flies to a role or a character in balls.
    /// Called when a ball arrives, with those whom it has reached.
    using EnergyHandle = base::Delegate<void(const TargetList& targets, int count, int type)>;
    struct EnergyBall {
        int id, count; // a magic object, and the energy in it
        friend bool operator==(EnergyBall, EnergyBall) = default;
    };
    /// The largest ones first. Where there would be too many, the last one takes all that is left.
    static std::vector<EnergyBall> SplitEnergy(int amount, int maxBallAmount);
    /// On server maps. Without a handler the energy goes to AddPlayerEnergy.
    void CreatRuneEnergyBall(base::Vec3 bornPos, base::Vec3 footPos, const base::ObjectRef& target, int amount,
                             int maxBallAmount, const EnergyHandle& handle, int type) const;
    static void CreatSingleEnergyBall(base::Vec3 bornPos, base::Vec3 bornAngle, base::Vec3 groundPos, int id, int count,
                                      int type, const base::ObjectRef& target, const EnergyHandle& handle);
    static void AddPlayerEnergy(const TargetList& targets, int count, int type);
    bool CreatEnergy = true;

    // The camera. On a server map it obeys only the main player, and those who name no actor.
    /// The id of the shake, 0 for none.
    static int StartShake(const Role* actor, float range, base::Vec3 pos, float time, float randomStrength,
                          bool fadeIn);
    static int StartShake(const Role* actor, int shakeId, base::Vec3 shakePos = {});
    static void StopShake(const Role* actor, int id, float time);
    /// The id of the zoom, 0 for none.
    static int StartZoom(const Role* actor, float zDis, float zTime, engine::EaseType easyType);
    static void StopZoom(const Role* actor);
    /// Only that one.
    static void StopZoom(const Role* actor, int id);
    static void StartRadialBlur(const Role* actor, float time, float strength);
    static void StopRadialBlur(const Role* actor, float time);
    static void SetCameraFollow(Role* actor);
};
