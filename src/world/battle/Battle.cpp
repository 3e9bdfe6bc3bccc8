/*
 * Applies harm, healing and buffs to lists of targets, and shows what a blow looks and sounds
 * like. Each call takes a whole list and reaches the roles in it through their elements, so
 * targets without a role are passed over for buffs and healing. IsPVPBattle is the switch that the
 * rest leans on: on a server map buffs are not changed here, friend or foe comes from the combat
 * module, and hit stop is left out.
 */
#include "world/battle/Battle.h"

#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "engine/core/NodeMoves.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/session/LogicClient.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "world/battle/RoleBattle.h"
#include "world/buffs/BuffConfig.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/HurtRuleConfig.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

using base::Quat, base::Vec3;

namespace {

constexpr int PlainHitSound = 107014;
constexpr int HitStopPriority = 1;

/// Whatever is done to one target may end others, and may change the list that they came in.
template<class F>
void ForEachLiving(const TargetList& targets, F&& visit) {
    // The reference is taken by value, so it stays usable when the visit changes the list it came
    // from.
    const auto one = [&](base::Ref<ITargetable> target) {
        if (target && !target->IsDead()) visit(target);
    };
    // A single target needs no copy of the list, as its reference is copied anyway.
    if (targets.size() == 1) return one(targets[0]);
    for (const auto& target : TargetList(targets)) one(target);
}

template<class Element>
Element* ElementOf(const base::Ref<ITargetable>& target) {
    const Role* role = target ? target->OwnerRole() : nullptr;
    return role ? role->Ele<Element>() : nullptr;
}

} // namespace

bool Battle::IsPVPBattle() {
    const ScenesManager* scenes = Man::Scene();
    return scenes && scenes->mapInfo.IsServerMap;
}

bool Battle::IsMainPlayer(const Role* role) { return role && role->IsMainPlayer(); }

bool Battle::IsFriendly(GroupType me, const ITargetable& target) {
    if (!IsPVPBattle()) return AreFriends(me, target.Group());
    const Role* role = target.OwnerRole();
    const auto* combat = ClientLogic::FindLogicModule<ClientLogic::CombatLogic>();
    // On a server map the group does not count: a role is a friend unless the combat module calls
    // it an enemy, and without that module every role is one. A target without a role is never a
    // friend here.
    return role && !(combat && combat->IsEnemy(role->ID()));
}

void Battle::Harm(HarmInfo& info, const TargetList& harmTarget) {
    ForEachLiving(harmTarget, [&](const base::Ref<ITargetable>& target) {
        // The element is looked up again for each buff, because the one before may have ended the
        // target.
        for (const auto& buff : info.attachBuff)
            if (auto* buffs = ElementOf<RoleBuff>(target)) buffs->TryAddBuff(buff);
        // Asked again, since the buffs may have removed the target after ForEachLiving let it
        // through.
        if (target) target->Hurt(info);
    });
}

void Battle::Cure(float cureValue, const TargetList& targets) {
    for (const auto& target : TargetList(targets))
        if (auto* battle = ElementOf<RoleBattle>(target)) battle->AddCureHP(cureValue);
}

void Battle::AddBuff(const BuffInfo& info, const TargetList& target) {
    // Buff id 0 stands for no buff.
    if (info._buffID == 0 || IsPVPBattle()) return;
    ForEachLiving(target, [&](const base::Ref<ITargetable>& each) {
        if (auto* buffs = ElementOf<RoleBuff>(each)) buffs->TryAddBuff(info);
    });
}

void Battle::RemoveBuff(const TargetList& target, int buffID) {
    if (IsPVPBattle()) return;
    ForEachLiving(target, [&](const base::Ref<ITargetable>& each) {
        if (auto* buffs = ElementOf<RoleBuff>(each)) buffs->RemoveBuff(buffID);
    });
}

bool Battle::CreatBuffValue(const BuffInfo* info, int id, std::vector<float>& values) {
    const auto& row = BuffDataConfig::Instance().GetData(id);
    // The row's values are converted with the info if there is one. Without a row the info's own
    // values are used as they are.
    if (row)
        values = info ? RoleBuff::ConvertBuffData(*row, *info) : row->valueArray;
    else
        values = info ? info->allValue : std::vector<float>();
    // An existing row counts even if its values are empty; without a row, values from the info are
    // enough.
    return row || !values.empty();
}

void Battle::CreatHitEffect(const HarmInfo& info, const ITargetable& target, BODY_MATREIAL_TYPE bodytype) {
    // The player is looked up only if there is a shake or a time scale to apply. As it is not null
    // inside, a blow without a source role cannot match it.
    if (const Role* player = info.shakeID > 0 || info.timeScale != 0 ? Man::Roles()->Current() : nullptr) {
        const bool isLocal = !IsPVPBattle();
        // On a server map only the one who deals the blow feels it; elsewhere the one who is hit
        // does too.
        const bool isFelt = info.harmSourceObj.As<Role>() == player || (isLocal && target.OwnerRole() == player);
        if (isFelt && info.shakeID > 0) StartShake(nullptr, info.shakeID);
        if (isFelt && isLocal && info.timeScale != 0)
            TimeController::Instance().AddHitTimeScaleChange(info.timeLength, info.timeScale, HitStopPriority);
    }
    const TransformObject* aim = info.creatHitEffect ? target.GetTargetTrans() : nullptr;
    if (!aim) return;
    const Vec3 place = aim->Position();
    // An effect named by the harm replaces the material impact, and its sound with it.
    if (info.hitEffectID != 0)
        return Man::Effect()->SimpleCreatEffect(info.hitEffectID, place, engine::RandomRotation());

    int sound = PlainHitSound;
    if (info.weaponMaterialType != WEAPON_MATERIAL_TYPE::NONE) {
        const auto impact = ImpactConfig::Instance().GetData(info.weaponMaterialType, bodytype);
        // A pair of materials without a row gives neither effect nor sound, not even the plain
        // one.
        if (!impact) return;
        // The effect faces back to where the blow came from, with the height difference left out.
        const Vec3 back = info.harmSourcePoint - place;
        Man::Effect()->SimpleCreatEffect(impact->effectID, place, Quat::Look(Horizontal(back)));
        sound = impact->soundID;
    }
    Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, place, sound, 1);
}
