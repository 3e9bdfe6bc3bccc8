#pragma once

#include "world/content/skills/extended/StagedSkill.h"
#include "world/content/skills/staged/Register.h"
#include "world/magic/MagicObjectManager.h"

namespace engine {
struct RayHit;
class TweenChain;
} // namespace engine

/// Base of the scripts that are no chain of actions: their `OnUpdate` steps the cast and counts `state` on, and many go
/// on long after the cast. The role's cast is shared, so they leave it alone from then on.
class PacedSkill : public StagedSkill {
protected:
    using Roles = std::vector<base::Ref<Role>>;

    void OnFinish() override;
    void OnBreak() override;
    /// After the use, however it has ended.
    virtual void TidyUp() {}

    /// True when the clip is over.
    bool StepCast();
    /// The same until the use has let the role go, which it does at the end of the clip.
    bool StepLastCast();
    /// Of the clip that the role plays; its end counts as every later share.
    bool HasPlayed(float share) const;
    /// A callback that does nothing once this use is over.
    template<class F>
    auto InThisUse(F call) {
        return [self = base::Ref(this), use = uses_, call](auto&&... arguments) {
            if (self && self->uses_ == use) self->Attempt([&] { call(arguments...); });
        };
    }

    Vec3 FromBody(Float3 offset) const { return _role->Body().TransObj().TransformPoint(Vec3(offset)); }
    /// In the first of these sectors that has one.
    ITargetable* ClosestEnemy(float radius, Vec3 direction, std::initializer_list<float> angles) const;
    // How far it is to an invisible wall, for a line from the role and for an upright body; none without one.
    std::optional<float> RayToWall(Vec3 direction, float length) const;
    std::optional<float> SweepToWall(Vec3 from, float radius, Vec3 direction, float length) const;

    /// An area that harms the enemies; null unless the row of the id names this class.
    template<class Area>
    Area* LayArea(int id, Vec3 place, HarmInfo::Ptr harm) {
        Area* area = Man::Magic()->CreatMagicObject<Area>(_role.Get(), id, place, Angles());
        if (!area) return nullptr;
        area->SetCheckValue(_role->Group(), CheckTargetType::Enemy);
        area->SetHarmInfo(std::move(harm));
        return area;
    }

    /// The values of this skill, with another one of them as the share of the attack.
    std::vector<float> ValuesLedBy(std::size_t index) const;
    /// Gives each blow of a role's chain the value of its place.
    void LendValuesToAttacks(const Role& role) const;
    /// A share of the caster's attributes.
    void LendAttributes(const Role& role, float share) const;
    static void KillAll(Roles& roles);

    /// Takes the looks of another row until the use ends. The call comes if they arrive before that.
    void TakeBody(int roleID, CallBack onChanged);
    /// False, and nothing is done, when the role has its own.
    bool ReturnBody();

    /// The flight may outlast the use; after it the camera follows the player again. False when none starts.
    bool FlyCamera(int pathID, CallBack onEnd = {});
    bool IsCameraFlying() const;
    static bool IsNamed(std::string_view name) { return !name.empty() && name != "0"; }
    /// A text event, unless the row names none.
    static void Send(std::string_view message);
    static engine::Node* NodeOfEffect(int uniqueID);

private:
    std::shared_ptr<engine::TweenChain> cameraTween;
    unsigned uses_ = 0; // that have ended
    bool isBianshenOver = false;
};
