/*
 * Keeps the list of targets and answers which of them lie in a sector, circle or rectangle, while
 * the sphere and ray queries ask the physics and don't use the list. Listed references may have
 * become null, so each walk tests them before use. The FindEnemy overloads all end in FindTarget,
 * which shares its filters with FindClosetTarget through Sector. Results are lists of their own,
 * so they stay as they are when targets come and go.
 */
#include "world/targeting/TargetCollector.h"

#include "common/geometry/AreaTests.h"
#include "common/nodes/TransformObject.h"
#include "engine/physics/Physics.h"
#include "world/battle/Battle.h"
#include "world/roles/FightTools.h"

using base::Vec3;
using Utility::AreaTests;

namespace {

bool HasSide(CheckTargetType type) { return type == CheckTargetType::Enemy || type == CheckTargetType::Friend; }

// Types without a side let everyone pass. For Enemy the right side is false, so only a target that
// isn't friendly fits.
bool IsOnSide(CheckTargetType type, GroupType group, const ITargetable& target) {
    return !HasSide(type) || Battle::IsFriendly(group, target) == (type == CheckTargetType::Friend);
}

// A height of 0 or less switches the test off. Otherwise it counts both up and down: from y 5 with
// height 2, feet from 3 to 7 pass.
bool IsInBand(Vec3 from, Vec3 feet, float height) { return height <= 0 || std::abs(from.y - feet.y) <= height; }

/// The filters that both sector queries share.
struct Sector {
    GroupType group;
    Vec3 centre;
    CheckTargetType side;
    const base::ClassInfo* ownerType;
    float radius;
    Vec3 direction;
    float angle, maxHeight;
    bool onlyTargetable;

    bool Accepts(const ITargetable& target) const {
        // A null ownerType admits every owner; otherwise the owner's type must be the very one
        // given.
        return TargetCollector::IsTargetValid(target) && (!onlyTargetable || target.IsTargetAvailable()) &&
               IsOnSide(side, group, target) && (!ownerType || target.Owner().Type() == ownerType);
    }
    bool Reaches(Vec3 feet, const ITargetable& target) const {
        // The target's own size is added, so that touching the rim is enough: with radius 5 and
        // size 1, a target 6 away still counts, as 36 <= 36. This cheap test on squares comes
        // before the one for the angle.
        const float size = target.GetTargetRadius(), reach = radius + size;
        return Horizontal(feet - centre).SquaredLength() <= reach * reach && IsInBand(centre, feet, maxHeight) &&
               AreaTests::CycleInSectorAreaXZ(feet, size, centre, direction, radius, angle);
    }
};

} // namespace

void TargetCollector::Add(ITargetable& target) {
    // Dead references are swept out here, so the list doesn't grow with them. A target that is
    // listed already isn't added twice.
    std::erase(targetCollection, nullptr);
    if (std::find(targetCollection.begin(), targetCollection.end(), &target) == targetCollection.end())
        targetCollection.emplace_back(&target);
}

void TargetCollector::Remove(ITargetable& target) {
    // Told only if the target was listed, and after it has left the list.
    if (std::erase(targetCollection, &target) > 0) OnRemoveTarget(target);
}

// Skips null entries, so that the test it is given always gets a living target.
template<class Fits>
TargetList TargetCollector::Select(Fits fits) const {
    TargetList found;
    for (const auto& target : targetCollection)
        if (target && fits(*target)) found.push_back(target);
    return found;
}

ITargetable* TargetCollector::FindTarget(int targetType, std::uint64_t targetID) const {
    // Both must match, since ids are unique only within a type.
    for (const auto& target : targetCollection)
        if (target && target->TargetType() == targetType && target->TargetID() == targetID) return target.Get();
    return nullptr;
}

TargetList TargetCollector::FindTargetByGroup(const ITargetable& finder, CheckTargetType type) const {
    return Select([&](const ITargetable& target) {
        // All returns the whole list, the finder and invalid targets included. The other types
        // leave both out.
        return type == CheckTargetType::All ||
               (&target != &finder && IsTargetValid(target) && IsOnSide(type, finder.Group(), target));
    });
}

TargetList TargetCollector::FindTarget(const base::ObjectRef& finderTargetOwner, GroupType finderGroup, Vec3 finderPos,
                                       CheckTargetType type, const base::ClassInfo* targetOwnerType, float radius,
                                       Vec3 direction, float angle, float maxHeight, bool onlyTargetable) const {
    const Sector sector{finderGroup, finderPos, type,      targetOwnerType, radius,
                        direction,   angle,     maxHeight, onlyTargetable};
    return Select([&](const ITargetable& target) {
        const TransformObject* feet = target.GetFeetTrans();
        // A target without a feet node isn't measured against the sector and only has to pass the
        // other filters. Whatever shares the finder's owner is left out, unless no owner is given.
        return (!feet || sector.Reaches(feet->Position(), target)) && sector.Accepts(target) &&
               !(finderTargetOwner && target.Owner() == finderTargetOwner);
    });
}

ITargetable* TargetCollector::FindClosetTarget(const base::ObjectRef&, GroupType finderGroup, Vec3 finderPos,
                                               CheckTargetType type, const base::ClassInfo* targetOwnerType,
                                               float radius, Vec3 direction, float angle, float maxHeight,
                                               bool onlyTargetable) const {
    const Sector sector{finderGroup, finderPos, type,      targetOwnerType, radius,
                        direction,   angle,     maxHeight, onlyTargetable};
    ITargetable* closest = nullptr;
    float least = std::numeric_limits<float>::infinity();
    for (const auto& listed : targetCollection) {
        ITargetable* target = listed.Get();
        const TransformObject* holder = target ? target->GetFeetTrans() : nullptr;
        // Without feet there is no distance to compare, so such a target is never the closest.
        if (!holder) continue;
        const Vec3 feet = holder->Position();
        const float squared = Horizontal(feet - finderPos).SquaredLength();
        // Distance comes first as the cheapest test, and spares the others for whoever can't win.
        // It runs to the feet, not to the rim, so a small target at 4 beats a huge one at 5. At
        // equal distance the one listed earlier stays.
        if (squared >= least || !sector.Reaches(feet, *target) || !sector.Accepts(*target)) continue;
        closest = target;
        least = squared;
    }
    return closest;
}

TargetList TargetCollector::FindEnemy(const ITargetable& target, float radius, float maxHeight) const {
    return FindEnemy(target, target.Position(), radius, maxHeight);
}

TargetList TargetCollector::FindEnemy(const ITargetable& target, Vec3 targetPos, float radius, float maxHeight) const {
    // AnyDirection makes the sector a full circle, so no direction is needed, and targets that
    // can't be picked now are included.
    return FindEnemy(target, targetPos, radius, {}, AnyDirection, maxHeight, false);
}

TargetList TargetCollector::FindEnemy(const ITargetable& target, float radius, Vec3 direction, float angle,
                                      float maxHeight, bool onlyTargetable) const {
    return FindEnemy(target, target.Position(), radius, direction, angle, maxHeight, onlyTargetable);
}

TargetList TargetCollector::FindEnemy(const ITargetable& target, Vec3 targetPos, float radius, Vec3 direction,
                                      float angle, float maxHeight, bool onlyTargetable) const {
    // Passing the owner keeps the target itself, and other parts of the same owner, out of its
    // enemies.
    return FindTarget(target.Owner(), target.Group(), targetPos, CheckTargetType::Enemy, nullptr, radius, direction,
                      angle, maxHeight, onlyTargetable);
}

ITargetable* TargetCollector::FindClosestTargetableEnemy(const ITargetable& target, float radius, Vec3 direction,
                                                         float angle, float maxHeight) const {
    return FindClosetTarget({}, target.Group(), target.Position(), CheckTargetType::Enemy, nullptr, radius, direction,
                            angle, maxHeight, true);
}

TargetList TargetCollector::FindAreaTarget(Vec3 centerPos, float radius) const {
    // Asks for no side, so friends and enemies are both found. The target's radius widens the
    // reach as in Sector.
    return Select([&](const ITargetable& target) {
        const float reach = radius + target.GetTargetRadius();
        return Horizontal(target.Position() - centerPos).SquaredLength() <= reach * reach && IsTargetValid(target);
    });
}

TargetList TargetCollector::FindTargetByRect(const ITargetable& finder, CheckTargetType type, Vec3 pos, Vec3 direction,
                                             float radius, float dis, float height) const {
    // The radius is half the width: with radius 1 and dis 6 the area is 2 wide and 6 long,
    // starting at pos. The direction should be level, as the cross product with Up gets shorter
    // the steeper it is.
    const Vec3 ahead = direction.Normalized() * dis, side = Cross(direction.Normalized(), Vec3::Up) * radius;
    return Select([&](const ITargetable& target) {
        if (!IsTargetValid(target) || (HasSide(type) && finder.IsFriendly(target) != (type == CheckTargetType::Friend)))
            return false;
        // Heights are compared at the target's position, but the rectangle is tested against its
        // centre.
        return IsInBand(pos, target.Position(), height) &&
               AreaTests::CycleInRect(CentreOf(target), target.GetTargetRadius(), pos - side, pos - side + ahead,
                                      pos + side + ahead, pos + side);
    });
}

TargetList TargetCollector::FindTargetBySphere(const ITargetable& finder, Vec3 pos, float radius,
                                               CheckTargetType checkType) const {
    TargetList found;
    for (const engine::Collider* collider : engine::Physics::OverlapSphere(pos, radius, engine::HurtLayers)) {
        // Not every collider need lead to a target, hence the test for null.
        ITargetable* target = FightTools::GetTargetFromCollider(collider);
        if (target && IsTargetValid(*target) && IsOnSide(checkType, finder.Group(), *target))
            found.emplace_back(target);
    }
    return found;
}

TargetList TargetCollector::FindRayAreaEnemy(const ITargetable& finder, float dis, float width, Vec3 rayStartPos,
                                             Vec3 rayDirection) const {
    // The cast takes a radius, so the width is halved: 3 becomes 1.5.
    TargetList found = FightTools::FindEnemyTargetBySphereCast(finder, rayStartPos, rayDirection, width / 2, dis);
    // Relies on the cast returning no null entries. Targets that take no part in fights are
    // dropped afterwards.
    std::erase_if(found, [](const auto& target) { return !target->IsBattleTarget(); });
    return found;
}

TargetList TargetCollector::FindDeadBody(const ITargetable& finder, Vec3 pos, float radius, CheckTargetType checkType,
                                         float height) const {
    return Select([&](const ITargetable& target) {
        // IsTargetValid isn't asked, as this looks for the dead. The distance includes the height
        // and is not widened by the body's radius, so the height band only narrows it further.
        return target.IsDead() && IsOnSide(checkType, finder.Group(), target) &&
               IsInBand(pos, target.Position(), height) && (target.Position() - pos).SquaredLength() <= radius * radius;
    });
}
