/*
 * Carries one use of a skill script from start to end and undoes its effects however it ends.
 * Active resets the flags, Update steps the script and calls Finish once they say it is over, and
 * the default end hooks lead to EndUse and Undo. Update, Finish, Break and the end of the cast run
 * inside Attempt, so that an error breaks the use instead of reaching the caller. UpdateAction
 * turns the phases of a cast into flags of the use, and CreatSkillHarmInfo builds harm records
 * from the row and the skill's values.
 */
#include "world/skills/Skill.h"

#include "base/Log.h"
#include "base/Text.h"
#include "resources/tables/ParallelLists.h"
#include "world/motion/RoleAction.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"
#include "world/skills/RoleSkillInstance.h"

#include <ranges>

using base::Vec3;

/// "skill 301", and what may be wrong with the lists of its row.
static std::string NameWithMistakes(int id) {
    const auto& row = SkillConfig::Instance().GetData(id);
    const auto mistakes = row ? ShortLists(base::ObjectRef(row)) : std::vector<std::string>();
    return "skill " + std::to_string(id) + (mistakes.empty() ? "" : " (" + base::Join(mistakes, "; ") + ")");
}

void Skill::Init(Role& role) {
    BehaviourBase::Init(role);
    ValueChanger = StateValueChanger(&role);
}

const SkillBaseData& Skill::BaseData() const { return base::Deref(controller).BaseData(); }
// Without a controller this and SKillUseType answer with a default, whereas BaseData needs one.
bool Skill::IgnoreHitBev() const { return controller && BaseData().ignoreHitBev; }
Skill_Use_Type Skill::SKillUseType() const { return controller ? BaseData().useType : Skill_Use_Type::Once; }

// Without animation only the script's own flag counts. With one, animationOverEnd lets either the
// script or the cast end the use; otherwise both must be done.
bool Skill::Finished() const {
    if (!BaseData().hasAnimation) return isFinished;
    return animationOverEnd ? isFinished || spellFinished : isFinished && spellFinished;
}

void Skill::SetTarget(ITargetable* target, Vec3 targetDirection) {
    currentTarget = target;
    currentTargetDirction = target ? target->Position() - _role->Position() : targetDirection;
    currentTargetDirction.y = 0;
    // A target straight above, at an offset of (0, 3, 0), leaves zero once flattened, so the way
    // the role faces takes its place.
    if (currentTargetDirction == Vec3::Zero) currentTargetDirction = Forward();
}

void Skill::Active() {
    finishCalled = isStarted = isFree = spellSuccess = spellWait = spellFinished = isAniSpellEnd = false;
    state = 0;
    // Raised last, so that listeners see the flags of a fresh use.
    OnSpellStart.Raise();
}

bool Skill::Attempt(const std::function<void()>& step) {
    try {
        step();
        return true;
    } catch (...) {
        // A script that has ended its own role just stops where it is.
        if (_role) base::LogCaughtException(NameWithMistakes(id).c_str());
    }
    // Clearing enable first keeps an error during the break from breaking the use twice. If
    // OnFinish was already called, OnBreak is left out, so a use never gets both hooks from here.
    if (std::exchange(enable, false) && !finishCalled && _role) {
        base::Guard("breaking a skill", [this] { OnBreak(); });
    }
    // Needed even if a hook failed halfway or never reached EndUse. After a complete end it finds
    // no callbacks left.
    Undo();
    return false;
}

void Skill::Break() {
    // One whose flags say that it is over may not have had the update that ends it.
    if (enable && Finished()) return Finish();
    Attempt([this] { BehaviourBase::Break(); });
}

void Skill::Update() {
    Attempt([this] {
        if (!IsRunning()) return;
        CheckFocus();
        // OnLoseTarget may have ended the use, and then OnUpdate must not run.
        if (!IsRunning()) return;
        OnUpdate();
        if (Finished()) Finish();
    });
}

void Skill::CheckFocus() {
    // A maximum distance of 0 or less sets no limit. A target that fails the test is forgotten, so
    // coming back into range doesn't restore it.
    if (focusTarget && !focusTarget->IsDead() &&
        (focusMaxDis <= 0 || FightTools::TargetInRange(_role->Position(), focusMaxDis, *focusTarget)))
        return;
    focusTarget = nullptr;
    OnLoseTarget();
}

void Skill::Finish() {
    if (!enable || finishCalled) return;
    // Set before the hook runs, so that a call of Finish from within OnFinish returns at once.
    isFinished = spellFinished = finishCalled = true;
    Attempt([this] { OnFinish(); });
}

// Listeners of OnEnd come last and find the timers stopped and the states restored.
void Skill::EndUse() {
    FocusTarget(nullptr, 0);
    Undo();
    OnEnd.Raise();
}

void Skill::Undo() {
    TimerCollection.CleanAllTimer();
    ValueChanger.RecoverAllStateValue();
    // The list is taken out before it runs: a callback that gets here again can't run the others
    // twice, and one that adds to atEnd_ doesn't disturb the loop. Each has its own guard, so a
    // failure doesn't hold up the rest.
    const std::vector<CallBack> undos = std::exchange(atEnd_, {});
    for (const CallBack& undo : undos | std::views::reverse) base::Guard("end of a skill", undo);
}

void Skill::SpellAniEnd() {
    if (!std::exchange(isAniSpellEnd, true)) Attempt([this] { OnAnimationSpellEnd(); });
}

void Skill::OnAnimationSpellEnd() {
    OnSpellEnd.Raise();
    spellFinished = true;
    // Where the cast ends the use, its states are released now, not at the Finish of a later
    // update. Otherwise they last until the script is done.
    if (animationOverEnd) ValueChanger.RecoverAllStateValue();
}

void Skill::StartCoolDown() {
    if (!controller->IsCoolDown()) return;
    controller->StartCoolDown();
    OnStartCoolDown();
}

void Skill::FocusTarget(ITargetable* target, float dis) {
    focusTarget = target;
    focusMaxDis = dis;
}

void Skill::SpellSuccessHandle() {
    if (!std::exchange(spellSuccess, true)) OnSpellSuccess.Raise();
}

void Skill::UpdateAction(RoleAction& action, bool isEnd) {
    action.Update();
    if (!enable) return; // one of its calls has broken the use
    action.UpdateTimeEvent();
    // A time event may have broken the use as well, so enable is tested again.
    if (isEnd && enable) TakePhasesOf(action);
}

// Phases only add up: once the use is free or waiting, a later action that isn't doesn't take that
// back.
void Skill::TakePhasesOf(const RoleAction& action) {
    isFree |= action.IsBack();
    spellWait |= action.IsWait();
    if (!action.IsFinished()) return;
    // When the use outlasts its cast, the script must still set isFinished itself.
    isFinished |= animationOverEnd;
    spellFinished = true;
}

HarmInfo::Ptr Skill::CreatSkillHarmInfo() const { return CreatSkillHarmInfo(0, controller->Att()); }

HarmInfo::Ptr Skill::CreatSkillHarmInfo(int harmIndex, std::shared_ptr<SkillAttObject> att) const {
    const SkillBaseData& row = BaseData();
    HarmInfo::Ptr info = _role->CreatHarmInfo();
    info->harmType = row.isNormalAttack ? HarmType::Normal : HarmType::Skill;
    info->skillID = row.id;
    info->useHitHightLight = row.useHitHeightLight;
    info->dieEffectID = row.dieEffectID;
    info->dieForce = row.dieForce;
    info->hitEffectID = row.hitEffectID;
    // Without an effect in the row, the weapon's material is passed along to choose one.
    if (row.hitEffectID == 0) info->weaponMaterialType = _role->WeaponMaterialType();
    info->harmSourcePoint = _role->Position();
    if (att) {
        const SkillAttObject& values = *controller->Att();
        const auto [skillValue, skilladd] = values.GetAddition(harmIndex);
        info->harmPer = values.GetHarmPecent(harmIndex);
        info->skillValue = skillValue;
        info->skilladd = skilladd;
    }
    // Moved only here, since the test above still needs the pointer.
    info->skillAtt = std::move(att);
    for (const int buffID : row.deBuffID)
        if (buffID != 0) info->attachBuff.push_back(CreatBuffInfo(buffID));
    // Normal attacks keep the element that the role's own record came with.
    if (!row.isNormalAttack) info->elementType = row.elementType;
    return info;
}

BuffInfo Skill::CreatBuffInfo(int buffID) const {
    BuffInfo info(buffID, base::ObjectRef(_role));
    info._skillID = BaseData().id;
    return info;
}
