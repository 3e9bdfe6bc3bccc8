#pragma once

#include "common/objects/CallBack.h"
#include "world/targeting/ITargetable.h"

/// The eyes of an AI: tracks the enemies that have come within the find distance until they pass the lost distance.
/// Stored distances are horizontal and squared.
class TargetFinder {
public:
    void Init(Role& owner) { _owner = &owner; }
    /// Within `choseDis` an enemy may become the best target. A height of 0 or less sets no band.
    void SetDis(float findDis, float lostDis, float height, float choseDis);
    void FindEnemyTarget();

    /// In the order in which they were first tracked. Until the next search some may be gone.
    const TargetList& CurrentEnemyTarget() const { return enemyTarget; }
    int EnemyCount() const { return static_cast<int>(enemyTarget.size()); }
    bool HasEnemy() const { return !enemyTarget.empty(); }
    /// Within the lost distance, tracked or not; but null while none is tracked.
    ITargetable* ClosetEnemy() const { return HasEnemy() ? closetTarget.Get() : nullptr; }
    /// By priority, then by distance.
    ITargetable* BestTarget() const { return bestTarget.Get(); }
    bool HaveEnemyTarget(const ITargetable* target) const { return IndexOf(target) >= 0; }
    /// The largest float for one that isn't tracked.
    float GetEnemyTargetDistance(const ITargetable* target) const;
    TargetList GetEnemyTargetInDis(float dis) const;

    void TryAddEnemyTarget(ITargetable& target, float dis);
    void ResetEnemyDis(const ITargetable& target, float dis);
    void TryRemoveEnemyTarget(const ITargetable& target);
    void RemoveEnemyTarget(int index);
    /// Without calling back.
    void ClearAll();
    /// Clears without calling back, and forgets the callbacks.
    void Release();

    /// The friendly roles that stand wholly within the distance.
    void FindFriend(float area);
    Role* ClosetFriend() const { return closetFriendRole.Get(); }
    const std::vector<base::Ref<Role>>& Friends() const { return friends; }
    int FriendCount() const { return static_cast<int>(friends.size()); }
    Role* GetMaxHPRole() const { return nullptr; }

    bool OnlyFindRole = true;
    base::Delegate<void(ITargetable&)> OnFindFirstEnemy;
    CallBack OnLostAllEnemy;

private:
    int IndexOf(const ITargetable* target) const;

    Role* _owner = nullptr;
    float _findDis = 0, _lostDis = 0, _choseDis = 0, _height = 0;
    TargetList enemyTarget;
    mutable int nextIndex = 0;         // behind the one that was asked for last
    std::vector<float> enemyTargetDis; // side by side with them
    base::Ref<ITargetable> closetTarget, bestTarget;
    base::Ref<Role> closetFriendRole;
    std::vector<base::Ref<Role>> friends;
};
