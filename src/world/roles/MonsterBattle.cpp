/*
 * Takes a monster through a blow and, if that kills it, through the choice of its death. Hurt
 * shows the hit, applies the harm, records the blow and lets the role die before any reaction.
 * DieBehavior turns that record and the role's DieRule into a DieInfo for Die. ChooseDeath draws
 * among the permitted deaths, and CheckElement may add an effect and an element to a ragdoll or a
 * launch.
 */
#include "world/roles/MonsterBattle.h"

#include "base/Random.h"
#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/DieRuleConfig.h"
#include "world/behaviour/HitStates.h"
#include "world/body/RoleBody.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/FightTools.h"
#include "world/roles/HurtRuleConfig.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using base::Random;
using base::Vec3;

namespace {

void Burst(ElementType element, DieInfo& info) {
    const auto impact = ImpactConfig::Instance().GetElementImpactData(element);
    info._dieType = DieType::Effect;
    info._dieEffectID = impact ? impact->dieExplodeEffect : 0;
}

} // namespace

void MonsterBattle::Hurt(HarmInfo& harmInfo) {
    constexpr int FlashMaterial = 1691474121;
    constexpr float FlashTime = 0.03f;
    // Any of the steps may be the end of the role.
    const base::Ref<Role> role = _Role;
    CreatHitEffect(harmInfo);
    HandleHarmCalculate(harmInfo);
    if (!role) return;
    // This has to come before TryDie, since the choice of a death reads the last source, element
    // and push.
    SetLastHarmInfo(harmInfo);
    TryDie();
    // The harm is done by now: the chance decides only on the reaction and the flash.
    if (!FightTools::RandomSuccess(harmInfo.hitPecent) || !role || role->IsDead()) return;
    React(harmInfo);
    if (harmInfo.useHitHightLight && role) role->Body().AddMaterial(FlashMaterial, FlashTime, 0, 0);
}

void MonsterBattle::DieBehavior() {
    constexpr int KilledByHarm = 1;
    DieInfo info;
    // Without a rule the AI isn't stopped here, and Die gets the default DieInfo, with no type,
    // killer or reason.
    if (const auto rule = DieRuleConfig::Instance().GetData(_Role->Data().LocalDatas()->DieRule)) {
        _Role->AI().Stop();
        // The source may have gone since its blow.
        info._force =
            lastHarmSource.Type() ? _Role->Position() - lastHarmSourcePos : -_Role->GetTargetTrans()->Forward();
        info.dieReason = KilledByHarm;
        info.killer = lastHarmSource;
        ChooseDeath(*rule, info);
    }
    Die(info);
}

bool MonsterBattle::IsAffectedBy(ElementType element) const {
    return lastHitElementType == element || _Role->GetElementValue(element);
}

void MonsterBattle::ChooseDeath(const DieRule& rule, DieInfo& info) const {
    // The animation excludes the rest: a rule that allows it never reaches the draw.
    if (rule.allowAnimator) {
        info._dieType = DieType::Animation;
        return;
    }
    if (rule.allowEffect && _Role->GetStateValue(RoleStateValue::Frozen)) return Burst(ElementType::Ice, info);

    // Where the share of each death ends. A draw of 0 belongs to the ragdoll, even where that is not allowed.
    const int ragdoll = rule.allowRagdoll ? 20 : 0;
    const int effect = ragdoll + (rule.allowEffect ? 30 : 0);
    const int launch = effect + (rule.allowHitUp ? 40 : 0);
    const bool mayBurst = rule.allowEffect && IsAffectedBy(ElementType::Ice) && IsAffectedBy(ElementType::Poison);
    // With everything allowed the shares end at 20, 50, 90 and 140: a draw of 15 is a ragdoll, 35
    // an effect, 70 a launch and 120 a burst. A death that isn't allowed has a share of 0 and
    // moves the later ones down. With nothing allowed the draw is 0, and the type stays None.
    const int draw = Random::Range(0, launch + (mayBurst ? 50 : 0));

    if (draw <= ragdoll) {
        if (!rule.allowRagdoll) return;
        // Only the direction of the force is kept. A last hit with distance 5 and height 0 pushes
        // 2 along the ground and 1 up.
        info._force = Horizontal(info._force).Normalized() * base::Clamp(lastHitDis, 1, 2) +
                      Vec3::Up * base::Clamp(lastHitHeight, 1, 2);
        info._dieType = DieType::Ragdoll;
        CheckElement(lastHitElementType, info, rule);
    } else if (draw <= effect) {
        info._dieType = DieType::Effect;
        info._dieEffectID = HitState::GetRandomID(rule.effectDieEffectID);
    } else if (draw <= launch) {
        info._dieType = DieType::HitUp;
        CheckElement(lastHitElementType, info, rule);
    } else {
        Burst(ElementType::Ice, info);
    }
}

void MonsterBattle::CheckElement(ElementType elementType, DieInfo& dieInfo, const DieRule& dierule) const {
    if (Random::Range(0, 100) <= 25 && dierule.allowEffect)
        dieInfo._dieEffectID = HitState::GetRandomID(dierule.effectDieEffectID);
    // One draw in two ends here, without an element.
    if (Random::Range(0, 2) == 0) return;
    // There is one slot for each element in the loop, so a longer list needs a larger array.
    ElementType candidates[3];
    int count = 0;
    for (const ElementType element : {ElementType::Fire, ElementType::Lighting, ElementType::Poison})
        if (element == elementType || _Role->GetElementValue(element)) candidates[count++] = element;
    // The upper end is left out, which keeps the index in bounds: two candidates give 0 or 1.
    if (count > 0) dieInfo.ranType = candidates[Random::Range(0, count)];
}

void MonsterBattle::DieEffectSound(int effectID, float effectStartTime, int soundID, float soundStartTime) {
    // The holder of the role's place still answers when the role has gone back to its pool.
    TransformObject* place = _Role->GetFeetTrans();
    // The place and the ids are captured by value, because a delayed call runs after this method
    // has returned. The position is read only then, so the effect appears where the place is at
    // that moment.
    const auto after = [place](float delay, auto play) {
        if (delay <= 0) return play();
        Utils::DelayTimer::Create(delay, Utils::Timer::OnTimer::Guarded(place, [play](Utils::Timer&) { play(); }));
    };
    if (effectID != 0)
        after(effectStartTime, [=] {
            Man::Effect()->SimpleCreatEffect(effectID, place->Position(),
                                             place->Rotation() * base::Quat::Euler(0, Random::Range(0.0f, 360.0f), 0));
        });
    if (soundID != 0)
        after(soundStartTime, [=] { Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, place->Position(), soundID, 1); });
}
