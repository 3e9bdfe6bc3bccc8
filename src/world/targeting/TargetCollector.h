#pragma once

#include "base/Delegate.h"
#include "common/objects/Singleton.h"
#include "world/targeting/ITargetable.h"

/// Knows everything that can be aimed at, and answers who is where. Distances are horizontal unless it says otherwise,
/// and reach to the edge of a target. An angle is the full opening of a sector; a height of 0 or less sets no band.
class TargetCollector : public Common::Singleton<TargetCollector> {
    using Vec3 = base::Vec3;

public:
    static constexpr float AnyDirection = 1000; // as an angle

    void Add(ITargetable& target);
    void Remove(ITargetable& target);
    /// In the order of registration. Whoever may end targets on the way walks a copy.
    const TargetList& Targets() const { return targetCollection; }
    base::Delegate<void(ITargetable&)> OnRemoveTarget;

    /// Alive, and in the fight.
    static bool IsTargetValid(const ITargetable& target) { return !target.IsDead() && target.IsBattleTarget(); }
    ITargetable* FindTarget(int targetType, std::uint64_t targetID) const;
    /// `All` takes the finder and those that are not valid, too.
    TargetList FindTargetByGroup(const ITargetable& finder, CheckTargetType type) const;

    /// The valid targets in a sector, but for those of one owner. With a class, only those whose owner is exactly that.
    TargetList FindTarget(const base::ObjectRef& finderTargetOwner, GroupType finderGroup, Vec3 finderPos,
                          CheckTargetType type, const base::ClassInfo* targetOwnerType, float radius, Vec3 direction,
                          float angle, float maxHeight, bool onlyTargetable) const;
    /// The closest of them; here the finder's own count, too.
    ITargetable* FindClosetTarget(const base::ObjectRef& finderTargetOwner, GroupType finderGroup, Vec3 finderPos,
                                  CheckTargetType type, const base::ClassInfo* targetOwnerType, float radius,
                                  Vec3 direction, float angle, float maxHeight, bool onlyTargetable) const;

    // The enemies of `target`, about its feet or a given place.
    TargetList FindEnemy(const ITargetable& target, float radius, float maxHeight) const;
    TargetList FindEnemy(const ITargetable& target, Vec3 targetPos, float radius, float maxHeight) const;
    TargetList FindEnemy(const ITargetable& target, float radius, Vec3 direction, float angle, float maxHeight,
                         bool onlyTargetable = false) const;
    TargetList FindEnemy(const ITargetable& target, Vec3 targetPos, float radius, Vec3 direction, float angle,
                         float maxHeight, bool onlyTargetable) const;
    ITargetable* FindClosestTargetableEnemy(const ITargetable& target, float radius, Vec3 direction, float angle,
                                            float maxHeight) const;

    /// Of any side.
    TargetList FindAreaTarget(Vec3 centerPos, float radius) const;
    // The rectangle begins at `pos`, is `dis` long, and reaches `radius` to either side.
    TargetList FindEnemyTargetByRect(const ITargetable& finder, Vec3 pos, Vec3 direction, float radius, float dis,
                                     float height) const {
        return FindTargetByRect(finder, CheckTargetType::Enemy, pos, direction, radius, dis, height);
    }
    TargetList FindTargetByRect(const ITargetable& finder, CheckTargetType type, Vec3 pos, Vec3 direction, float radius,
                                float dis, float height) const;
    // These two ask the physics: a target comes once for each of its colliders.
    TargetList FindTargetBySphere(const ITargetable& finder, Vec3 pos, float radius, CheckTargetType checkType) const;
    TargetList FindRayAreaEnemy(const ITargetable& finder, float dis, float width, Vec3 rayStartPos,
                                Vec3 rayDirection) const;
    /// By the distance in space to their positions.
    TargetList FindDeadBody(const ITargetable& finder, Vec3 pos, float radius, CheckTargetType checkType,
                            float height) const;

private:
    template<class Fits>
    TargetList Select(Fits fits) const;

    TargetList targetCollection;
};
