/*
 * Supplies the records of blows from one pool that belongs to the world, and fills them from a
 * role or a script's values. A Ptr returns its record through Recycler; CreatBlank and Clone take
 * one from Creat and assign over it. Spwan resets plain values, and Recycle clears the references
 * and the attacker's values.
 */
#include "world/roles/HarmInfo.h"

#include "base/Statics.h"
#include "common/pools/GeneralPool.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"

namespace {

constexpr int PoolSize = 30;
base::StaticSlot<Common::GeneralPool<HarmInfo>, base::ResetStage::World> harmInfoPool;

} // namespace

void HarmAtt::SetDataFromRole(const Role& role) {
    const RoleAttribute& values = role.Attribute();
    attack = values.GetAttrByIndex(EnumComAttr_ATTACK);
    // A negative level becomes 0 first, as -1 would wrap to 65535.
    level = static_cast<std::uint16_t>(std::max(role.Level(), 0));
    armbreak = values.GetAttrByIndex(EnumComAttr_ARMORBREAK);
    crit = values.GetAttrByIndex(EnumComAttr_CRIT);
    critdamage = values.GetAttrByIndex(EnumComAttr_CRITDAMAGE);
    eledamage = values.GetAttrByIndex(EnumComAttr_ELEDAMAGE);
    fight = static_cast<float>(values.GetFight());
}

void HarmInfo::Recycler::operator()(HarmInfo* info) const {
    // Owned from here on, so that without a pool the record is deleted and not leaked.
    std::unique_ptr<HarmInfo> owned(info);
    if (auto* pool = harmInfoPool.Peek()) pool->Release(std::move(owned));
}

HarmInfo::Ptr HarmInfo::Creat() { return Ptr(harmInfoPool.Get(PoolSize).Create().release()); }

HarmInfo::Ptr HarmInfo::CreatBlank() {
    Ptr info = Creat();
    *info = HarmInfo();
    return info;
}

void HarmInfo::ClearPool() { harmInfoPool.Get(PoolSize).Clear(); }

HarmInfo::Ptr HarmInfo::Clone() const {
    Ptr copy = Creat();
    *copy = *this;
    return copy;
}

void HarmInfo::Spwan() {
    isMoment = creatHitEffect = true;
    useHitHightLight = false;
    harm = harmPer = dieForce = timeScale = timeLength = 0;
    hitPecent = 1;
    skillID = dieEffectID = shakeID = 0;
    elementType = ElementType::None;
    weaponMaterialType = WEAPON_MATERIAL_TYPE::NONE;
    harmSourcePoint = {};
    hitType = HitType::None;
}

void HarmInfo::Recycle() {
    harmSourceObj = {};
    // An idle record would otherwise keep the skill alive, and whatever the callback holds.
    skillAtt = nullptr;
    attachBuff.clear();
    OnLastHarm = nullptr;
    attackerAtt.ClearValue();
}

HarmInfo::Ptr HurtInfoConfigItem::CreateHarmInfo() const {
    // A blank one is needed because harmType and hitEffectID, among others, aren't set below and
    // would carry over.
    HarmInfo::Ptr info = HarmInfo::CreatBlank();
    info->harm = harm;
    info->harmPer = harmPer;
    info->shakeID = shakeID;
    info->timeScale = timeScale;
    info->timeLength = timeLength;
    info->hitDis = hitDis;
    info->hitHeight = hitHeight;
    info->hitType = hitType;
    return info;
}
