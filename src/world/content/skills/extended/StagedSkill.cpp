/*
 * Gives skills built in stages a common way to make magic objects and to hear from them. Launch
 * creates an object and sets whose enemies or friends it touches; LaunchHarm adds the harm to
 * that. OnReport and OnEndOf hang callbacks on an object and tie them to the skill, and
 * LeaveBuffArea uses this for those who enter, but not for those who leave.
 */
#include "world/content/skills/extended/StagedSkill.h"

#include "world/magic/areas/MagicAreas.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"

using base::Vec3;

// Falls back to the position of the target itself when it has no transform to aim at.
Vec3 StagedSkill::CentreOf(const ITargetable& target) {
    const TransformObject* centre = target.GetTargetTrans();
    return centre ? centre->Position() : target.Position();
}

float StagedSkill::HealRate() const { return controller->Att()->Item(SkillAttObject::BaseValueAmount); }

void StagedSkill::RaiseStates(std::initializer_list<RoleStateValue> states) {
    for (const RoleStateValue raised : states) ValueChanger.SetStateValue(raised, true);
}

void StagedSkill::HarmInSphere(Vec3 centre, float radius, const HarmInfo::Ptr& harm) const {
    Battle::Harm(harm, TargetCollector::Instance().FindTargetBySphere(*_role, centre, radius, CheckTargetType::Enemy));
}

MagicObject* StagedSkill::Launch(int id, Vec3 place, Vec3 angles, CheckTargetType side) {
    MagicObject* object = CreatMagicObject(id, place, angles);
    if (object) object->SetCheckValue(_role->Group(), side);
    return object;
}

// When nothing was created the harm is dropped and null is returned, so callers must check the
// result.
MagicObject* StagedSkill::LaunchHarm(int id, Vec3 place, Vec3 angles, HarmInfo::Ptr harm) {
    MagicObject* object = Launch(id, place, angles);
    if (object) object->SetHarmInfo(std::move(harm));
    return object;
}

void StagedSkill::LeaveBuffArea(int id, Vec3 place, CheckTargetType side, std::vector<int> buffs) {
    auto* area = dynamic_cast<MagicEnterExitArea*>(CreatMagicObject(id, place, {}));
    if (!area) return;
    area->SetCheckValue(_role->Group(), side);
    // Who walks out loses them also when the caster is gone.
    area->AddTargetHandle([buffs](MagicObject&, const EventMagicObjHandleTarget& event, const base::VariantList&) {
        // Captures only the list of buffs and nothing of the skill, so it needs no guard.
        if (event.index == MagicEnterExitArea::Exit)
            for (const int buff : buffs) Battle::RemoveBuff(event.targets, buff);
    });
    // Making the buffs needs the skill, so this half goes through OnReport and falls silent once
    // the skill is gone.
    OnReport(*area, [this, buffs](const EventMagicObjHandleTarget& event) {
        if (event.index == MagicEnterExitArea::Enter)
            for (const int buff : buffs) Battle::AddBuff(CreatBuffInfo(buff), event.targets);
    });
}

void StagedSkill::OnReport(MagicObject& object, std::function<void(const EventMagicObjHandleTarget&)> call) {
    object.AddTargetHandle(MagicObjectHandleTarget::Guarded(
        this, [call = std::move(call)](MagicObject&, const EventMagicObjHandleTarget& event, const base::VariantList&) {
            call(event);
        }));
}

void StagedSkill::OnEndOf(MagicObject& object, std::function<void()> call) {
    object.AddEndHandle(
        MagicObjectHandle::Guarded(this, [call = std::move(call)](MagicObject&, const base::VariantList&) { call(); }));
}
