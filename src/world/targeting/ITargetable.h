#pragma once

#include "base/Variant.h"
#include "world/roles/RoleTypes.h"

#include <vector>

class HarmInfo;
class Role;
class TransformObject;
namespace engine {
class Collider;
}

/// Something that can be aimed at and hurt: a role, a breakable object, a turret.
class ITargetable {
public:
    virtual ~ITargetable() = default;
    virtual base::Life Life() const = 0;

    /// Unique among the targets of its type.
    virtual std::uint64_t TargetID() const = 0;
    virtual int TargetType() const = 0;
    /// The object behind it.
    virtual base::ObjectRef Owner() const = 0;
    /// The owner where it is a role. Roles and their parts answer it without a look-up.
    virtual Role* OwnerRole() const { return Owner().As<Role>(); }

    /// Where its feet are.
    virtual base::Vec3 Position() const = 0;
    virtual void SetPosition(base::Vec3 position) = 0;
    virtual float GetTargetRadius() const = 0;
    // Its centre and its feet; either may be null.
    virtual TransformObject* GetTargetTrans() const = 0;
    virtual TransformObject* GetFeetTrans() const = 0;

    /// The target may be picked now.
    virtual bool IsTargetAvailable() const = 0;
    /// The target takes part in fights.
    virtual bool IsBattleTarget() const = 0;
    virtual engine::Collider* GetCollider() const = 0;
    /// Hits don't move it.
    virtual bool IsStaticTarget() const = 0;
    /// Among enemies in range the higher one is chosen.
    virtual int SelectPriority() const = 0;
    virtual bool IsFriendly(const ITargetable& target) const = 0;
    virtual GroupType Group() const = 0;
    virtual void Hurt(HarmInfo& info) = 0;
    virtual bool IsDead() const = 0;
};

inline bool IsAvailable(const ITargetable* target) { return target && target->IsTargetAvailable(); }
/// Where shots aim at it: its position, if it names no centre.
base::Vec3 CentreOf(const ITargetable& target);
/// From a point to its rim, heights aside. Negative inside it.
inline float GroundGap(base::Vec3 from, const ITargetable& target) {
    return Horizontal(target.Position() - from).Length() - target.GetTargetRadius();
}

/// Whoever hurts what it walks tests each entry first: one death may take others along.
using TargetList = std::vector<base::Ref<ITargetable>>;
