// What scripts of skills do with magic objects.

#include "common/framework/Man.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/Role.h"
#include "world/skills/Skill.h"

using base::Vec3;

// Forwards what the object reports to OnHandleTarget. The result is null when the manager makes no
// object, and then nothing is attached.
MagicObject* Skill::CreatMagicObject(int magicID, Vec3 pos, Vec3 angle) {
    MagicObject* object = Man::Magic()->CreatMagicObject(_role.Get(), magicID, pos, angle);
    const auto report = [this](MagicObject&, const EventMagicObjHandleTarget& event, const base::VariantList&) {
        OnHandleTarget(event.targets, event.index);
    };
    if (object) object->AddTargetHandle(MagicObjectHandleTarget::Guarded(this, report));
    return object;
}

// Unlike CreatMagicObject it attaches no handler to OnHandleTarget: the object gets the harm and
// the group whose enemies it checks for. Check the result for null before passing it to OnReport
// or OnEndOf, which take references.
MagicObject* Skill::Shoot(int magicID, Vec3 pos, Vec3 angle, HarmInfo::Ptr harm) {
    MagicObject* object = Man::Magic()->CreatMagicObject(_role.Get(), magicID, pos, angle);
    if (!object) return nullptr;
    object->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
    object->SetHarmInfo(std::move(harm));
    return object;
}

// Without a target the bullet gets a null one and a point 5 units in front of the role. A null
// bullet is ignored, so the result of Shoot can be passed on unchecked.
void Skill::AimAtTarget(MagicObject* bullet) const {
    constexpr float Ahead = 5;
    if (bullet)
        bullet->SetTarget(currentTarget, currentTarget ? currentTarget->Position() : Position() + Forward() * Ahead);
}

void Skill::OnReport(MagicObject& object, std::function<void(const EventMagicObjHandleTarget&)> call) {
    object.AddTargetHandle(MagicObjectHandleTarget::Guarded(
        this, [call = std::move(call)](MagicObject&, const EventMagicObjHandleTarget& event, const base::VariantList&) {
            call(event);
        }));
}

void Skill::OnEndOf(MagicObject& object, std::function<void()> call) {
    object.AddEndHandle(
        MagicObjectHandle::Guarded(this, [call = std::move(call)](MagicObject&, const base::VariantList&) { call(); }));
}

void Skill::DestroyMagicObject(base::Ref<MagicObject>& obj, bool fade) {
    // The reference is emptied before the object ends, so whatever runs during its end finds null,
    // and a second call does nothing.
    if (MagicObject* ended = std::exchange(obj, nullptr).Get()) fade ? ended->Die() : ended->Destroy();
}
