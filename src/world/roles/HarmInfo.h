#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "common/pools/IPoolObject.h"
#include "world/buffs/BuffInfo.h"
#include "world/roles/RoleTypes.h"

class Role;
class SkillAttObject;
namespace engine {
class Node;
}

/// The values of an attacker at the moment of its blow.
struct HarmAtt {
    float attack = 0;
    std::uint16_t level = 0;
    float armbreak = 0, crit = 0, critdamage = 0, eledamage = 0, fight = 0;

    void SetDataFromRole(const Role& role);
    void ClearValue() { *this = {}; }
};

/// One blow, from whoever strikes to the battle service and its targets. A record from the pool keeps some values of
/// its last use, as noted: senders set those that count for them.
class HarmInfo final : public Common::IPoolObject {
public:
    struct Recycler {
        void operator()(HarmInfo* info) const;
    };
    /// Gives its record back to the pool.
    using Ptr = std::unique_ptr<HarmInfo, Recycler>;

    static Ptr Creat();
    /// With nothing kept from its last use.
    static Ptr CreatBlank();
    static void Recycle(Ptr info) { info.reset(); }
    static void ClearPool();
    Ptr Clone() const;

    bool isMoment = true;          // false for lasting harm
    base::ObjectRef harmSourceObj; // a role or a magic object
    HarmAtt attackerAtt;
    float harm = 0;    // a fixed value
    float harmPer = 0; // a factor of the attack
    int skillID = 0;
    float hitPecent = 1; // the chance of a hit reaction
    std::shared_ptr<const SkillAttObject> skillAtt;
    ElementType elementType = ElementType::None;
    int dieEffectID = 0;
    bool useHitHightLight = false;
    float dieForce = 0;
    bool creatHitEffect = true;
    WEAPON_MATERIAL_TYPE weaponMaterialType = WEAPON_MATERIAL_TYPE::NONE;
    base::Vec3 harmSourcePoint;
    int shakeID = 0;
    float timeScale = 0, timeLength = 0; // of the hit stop
    std::vector<BuffInfo> attachBuff;
    HitType hitType = HitType::None;
    base::Delegate<void(HarmInfo& info, float harm)> OnLastHarm;

    // Kept from the last use.
    float skilladd = 0, skillValue = 0;
    HarmType harmType = HarmType::Pure;
    HarmPhysicalType harmPhysicalType = HarmPhysicalType::Normal;
    int hitEffectID = 0;
    base::Ref<engine::Node> harmSoureTrans; // a source that moves
    float hitDis = 0, hitHeight = 0;

    void Spwan() override;
    void Recycle() override;
    void Release() override { Recycle(); }
};

/// A blow that a level script deals.
struct HurtInfoConfigItem {
    float harm = 0, harmPer = 0;
    int shakeID = 0;
    float timeScale = 0, timeLength = 0, hitDis = 0, hitHeight = 0;
    HitType hitType = HitType::None;

    HarmInfo::Ptr CreateHarmInfo() const;

    template<class V>
    void Fields(V& v) {
        v("harm", harm);
        v("harmPer", harmPer);
        v("shakeID", shakeID);
        v("timeScale", timeScale);
        v("timeLength", timeLength);
        v("hitDis", hitDis);
        v("hitHeight", hitHeight);
        v("hitType", hitType);
    }
};

/// How a role dies; its battle element carries it out.
struct DieInfo {
    DieInfo() = default;
    DieInfo(DieType dieType, int dieEffectID, base::Vec3 force, bool keepBody)
        : _dieType(dieType), _dieEffectID(dieEffectID), _force(force), _keepBody(keepBody) {}

    base::ObjectRef killer;
    DieType _dieType = DieType::None;
    int _dieEffectID = 0;
    base::Vec3 _force; // of a ragdoll or a launch
    int dieReason = 0; // 1 harm, 2 a finisher, 100 radiation
    bool _keepBody = false;
    ElementType ranType = ElementType::None; // whose death effect hangs on a body that is thrown
};
