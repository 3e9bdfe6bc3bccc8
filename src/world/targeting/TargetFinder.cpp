/*
 * Keeps a role's list of enemies current and picks the closest and the best of them.
 * FindEnemyTarget first drops entries that are no longer valid, then walks the registered targets
 * once, adding, refreshing or dropping them by distance. Init must have set the owner before a
 * search. The list and its distances are two vectors with matching indices, so they are changed
 * together. The two callbacks fire in the middle of a search, so list sizes and references are
 * tested again after them.
 */
#include "world/targeting/TargetFinder.h"

#include "common/framework/Man.h"
#include "world/battle/Battle.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/RoleManager.h"
#include "world/targeting/TargetCollector.h"

using base::Vec3;

namespace {

// Saves the square root. The sign of `distance` is lost in squaring, so a caller whose distance
// can be negative must test it first, as FindFriend does.
bool IsWithin(float squared, float distance) { return squared <= distance * distance; }

} // namespace

void TargetFinder::SetDis(float findDis, float lostDis, float height, float choseDis) {
    _findDis = findDis;
    _lostDis = lostDis;
    _height = height;
    _choseDis = choseDis;
}

void TargetFinder::FindEnemyTarget() {
    const Role& owner = base::Deref(_owner);
    // Hundreds of targets may be asked for, but the map is the same for all of them.
    const bool isPVP = Battle::IsPVPBattle();
    const auto isFriendly = [&](const ITargetable& target) {
        return isPVP ? owner.IsFriendly(target) : Battle::AreFriends(owner.Group(), target.Group());
    };
    closetTarget = bestTarget = nullptr;
    // Callbacks may change either list, so both are walked by index.
    for (int i = EnemyCount(); i-- > 0;) {
        // A callback from an earlier removal may have shortened the list below this index.
        if (i >= EnemyCount()) continue;
        const ITargetable* target = base::At(enemyTarget, i).Get();
        if (!target || !target->IsTargetAvailable() || isFriendly(*target) || !target->GetFeetTrans())
            RemoveEnemyTarget(i);
    }

    const Vec3 from = owner.Position();
    float closestDis = 0, bestDis = 0;
    const TargetList& all = TargetCollector::Instance().Targets();
    for (std::size_t i = 0; i < all.size(); ++i) {
        const base::Ref<ITargetable> listed = all[i];
        ITargetable* const target = listed.Get(); // a callback may end it
        if (!target || isFriendly(*target)) continue;
        const Role* role = target->OwnerRole();
        const TransformObject* feet = target->GetFeetTrans();
        // With OnlyFindRole a target passes only if it is itself the role it names as owner, so
        // other things owned by a role are left out.
        if (role == &owner || (OnlyFindRole && target != role) || !feet || !feet->IsValid()) continue;
        if (!target->IsBattleTarget() || !target->IsTargetAvailable()) continue;
        const Vec3 offset = feet->Position() - from;
        if (_height > 0 && std::abs(offset.y) >= _height) continue;

        const float squared = Horizontal(offset).SquaredLength(), size = target->GetTargetRadius();
        // With a lost distance of 10, a find distance of 8 and a target radius of 1, a target is
        // tracked from a squared distance of 81 down and dropped from 121 up. Between them it
        // keeps its state, so one that hovers at the border doesn't come and go.
        if (squared >= (_lostDis + size) * (_lostDis + size)) {
            TryRemoveEnemyTarget(*target);
            continue;
        }
        if (!closetTarget || squared < closestDis) {
            closetTarget = target;
            closestDis = squared;
        }
        IsWithin(squared, _findDis + size) ? TryAddEnemyTarget(*target, squared) : ResetEnemyDis(*target, squared);
        // The callback in TryAddEnemyTarget may have ended the target, so `target` may be used
        // again only while `listed` still holds it.
        if (!listed || !IsWithin(squared, _choseDis + size)) continue;
        // The first candidate gets a lead of 1 and wins unopposed. After that priority 2 at 9
        // metres beats priority 1 at 2 metres, and distance decides only between equals.
        const int lead = bestTarget ? target->SelectPriority() - bestTarget->SelectPriority() : 1;
        if (lead > 0 || (lead == 0 && squared < bestDis)) {
            bestTarget = target;
            bestDis = squared;
        }
    }
}

int TargetFinder::IndexOf(const ITargetable* target) const {
    if (!target) return -1;
    // Each pass asks for them in the order in which they were found.
    const int count = static_cast<int>(enemyTarget.size());
    // The search goes round once from nextIndex: with 4 entries and nextIndex 2 it looks at 2, 3,
    // 0, 1. Removals may leave nextIndex past the end, and then it begins at 0.
    for (int i = 0, index = nextIndex; i < count; ++i, ++index) {
        if (index >= count) index = 0;
        if (enemyTarget[static_cast<std::size_t>(index)] != target) continue;
        nextIndex = index + 1;
        return index;
    }
    return -1;
}

float TargetFinder::GetEnemyTargetDistance(const ITargetable* target) const {
    const int index = IndexOf(target);
    return index < 0 ? std::numeric_limits<float>::max() : base::At(enemyTargetDis, index);
}

TargetList TargetFinder::GetEnemyTargetInDis(float dis) const {
    TargetList near;
    for (std::size_t i = 0; i < enemyTarget.size(); ++i)
        if (enemyTarget[i] && IsWithin(enemyTargetDis[i], dis + enemyTarget[i]->GetTargetRadius()))
            near.push_back(enemyTarget[i]);
    return near;
}

void TargetFinder::TryAddEnemyTarget(ITargetable& target, float dis) {
    if (const int index = IndexOf(&target); index >= 0) {
        base::At(enemyTargetDis, index) = dis;
        return;
    }
    enemyTarget.emplace_back(&target);
    enemyTargetDis.push_back(dis);
    // Comes last, when both vectors have grown, since the callback may change them or end the
    // target.
    if (enemyTarget.size() == 1) OnFindFirstEnemy(target);
}

void TargetFinder::ResetEnemyDis(const ITargetable& target, float dis) {
    if (const int index = IndexOf(&target); index >= 0) base::At(enemyTargetDis, index) = dis;
}

void TargetFinder::TryRemoveEnemyTarget(const ITargetable& target) { RemoveEnemyTarget(IndexOf(&target)); }

void TargetFinder::RemoveEnemyTarget(int index) {
    if (index < 0 || index >= EnemyCount()) return;
    enemyTarget.erase(enemyTarget.begin() + index);
    enemyTargetDis.erase(enemyTargetDis.begin() + index);
    if (enemyTarget.empty()) OnLostAllEnemy();
}

void TargetFinder::ClearAll() {
    enemyTarget.clear();
    enemyTargetDis.clear();
    closetTarget = nullptr;
}

void TargetFinder::Release() {
    ClearAll();
    bestTarget = nullptr;
    OnFindFirstEnemy = nullptr;
    OnLostAllEnemy = nullptr;
}

void TargetFinder::FindFriend(float area) {
    const Role& owner = base::Deref(_owner);
    closetFriendRole = nullptr;
    friends.clear();
    float closestDis = 0;
    for (const base::Ref<Role>& role : Man::Roles()->Roles()) {
        if (role == &owner || !owner.IsFriendly(*role)) continue;
        const float squared = Horizontal(role->Position() - owner.Position()).SquaredLength(),
                    room = area - role->GetTargetRadius();
        // Without the test for a negative room, an area of 1 and a radius of 2 would give -1,
        // which squares to 1 and would let close roles in.
        if (room < 0 || !IsWithin(squared, room)) continue;
        if (!closetFriendRole || squared < closestDis) {
            closetFriendRole = role;
            closestDis = squared;
        }
        friends.push_back(role);
    }
}
