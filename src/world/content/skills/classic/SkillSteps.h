#pragma once

// Small steps that many scripts take.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/battle/Ground.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/Register.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleManager.h"
#include "world/skills/SpellStage.h"

/// A search that is sure to answer, with no points when there is no way, as long as its owner calls Update.
class PathSearch : public base::Tracked {
public:
    using Points = std::vector<base::Vec3>;
    using OnPath = base::Delegate<void(const Points& points)>;

    // In place of the search before.
    void Find(base::Vec3 start, base::Vec3 end, OnPath onPath);
    void Flee(base::Vec3 start, base::Vec3 avoided, float length, OnPath onPath);
    void Update();
    void Cancel();

private:
    void Answer(const Points& points, float length, const base::Variant& par);

    base::Ref<Finder> finder_;
    OnPath onPath_;
};

/// With the usual cross-fade.
inline void PlayClip(Role& role, const std::string& clip, int effect = 0, int sound = 0, int shake = 0) {
    role.Animation().PlayAnimation(clip, {.crossLength = 0.1f, .effect = effect, .sound = sound, .shake = shake});
}
inline float ClipProgress(const Role& role) { return role.Animation().GetCurrentAnimationProgress(); }

/// The unique id. `point` is a CHILD_EFFECT_POINT.
int BindEffectTo(Role& role, int effectID, int point, Float3 offset = {}, Float3 angles = {});
/// Nothing happens for one that has ended.
void MoveEffect(int uniqueID, base::Vec3 position);

/// From the role's own space.
inline base::Vec3 PointOf(const Role& role, Float3 offset) {
    return role.Body().TransObj().TransformPoint(base::Vec3(offset));
}
/// Of one who looks that way, heights aside.
inline base::Vec3 AnglesToward(base::Vec3 direction) { return base::Quat::Look(Flat(direction)).EulerAngles(); }
/// One unit long, on the ground.
base::Vec3 AnyDirection();

/// A text event of a row that writes "0" for none.
void SendUnlessZero(const std::string& message);
/// Tells a stage of the level script to begin.
void ActivateStage(int stageID);

/// Each living target gets a record of its own, straight from the script.
template<std::invocable Make>
void HurtEach(const TargetList& targets, Make make) {
    for (const auto& target : targets)
        if (target && !target->IsDead()) target->Hurt(*make());
}

/// An area that harms the owner's enemies with the record. Nothing happens for a row of another kind.
template<class Kind>
void PlaceArea(Role& owner, int id, base::Vec3 position, base::Vec3 angles, HarmInfo::Ptr harm) {
    MagicObject* area = Man::Magic()->CreatMagicObject<Kind>(&owner, id, position, angles);
    if (!area) return;
    area->SetHarmInfo(std::move(harm));
    area->SetCheckValue(owner.Group(), CheckTargetType::Enemy);
}
