/*
 * Makes monsters at given poses or at points drawn in a circle, and reports when as many are dead
 * as were made. The circle's `Active` only fills `Data.Trans` and then runs the plain `Active`,
 * which creates, sets up and wakes each role. Deaths and resurrections come back through
 * `OnDeath`, which compares `deathCount` with the size of `roles`.
 */
#include "world/level/SpawnMonsters.h"

#include "base/Numbers.h"
#include "base/Random.h"
#include "common/framework/Man.h"
#include "common/nodes/VexaExpand.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleManager.h"

using base::Random;
using base::Vec3;

bool IsKnownRole(int staticID) { return RoleBaseConfig::Instance().GetData(staticID) != nullptr; }

void DrawRules(Role& role, std::span<const int> bornRules, std::span<const int> aiRules) {
    const auto anyOf = [](std::span<const int> rules) {
        // The upper bound is left out: three rules give an index from 0 to 2.
        return base::At(rules, Random::Range(0, static_cast<int>(rules.size())));
    };
    if (!bornRules.empty()) role.SetRoleBornRule(anyOf(bornRules));
    if (!aiRules.empty()) role.SetRoleAIRule(anyOf(aiRules));
}

void SpawnMonsterConfigItemFunc::Active() {
    constexpr float Lift = 0.3f;
    for (const TranConfigItem& pose : Data.Trans) {
        auto position = Vec3(pose.Pos);
        Utility::VexaExpand::GetMapY(position);
        Role* role = Man::Roles()->CreatRole(Data.MonsterID, position + Vec3::Up * Lift, Vec3(pose.Rot), false);
        if (!role) continue;
        DrawRules(*role, Data.BornRules, Data.AIRules);
        for (const EventNotify type : {EventNotify::Death, EventNotify::Resurrection})
            role->AddEvent(type, {this, &SpawnMonsterConfigItemFunc::OnDeath});
        // Subscribed and listed before it wakes, so a death during `Awake` is counted against a
        // list that holds the role.
        roles.push_back(role);
        role->Awake();
    }
}

void SpawnMonsterConfigItemFunc::OnDeath(EventNotify type, Role& /*role*/, const RoleEventParam* /*param*/) {
    // `deathCount` is the number dead now: if one of two dies and rises, it is 0 again, and both
    // must be dead at once for a report.
    if (type == EventNotify::Resurrection) return void(--deathCount);
    ++deathCount;
    CheckDeaths();
}

void SpawnMonsterConfigItemFunc::Cleanup() {
    // Cleared first, because `Die` leads back to `OnDeath`, which would otherwise make the report.
    OnAllDeath = nullptr;
    for (const base::Ref<Role>& role : std::vector(roles))
        if (role && !role->IsDead()) role->Die();
}

void SpawnMonsterCircleConfigItemFunc::Active() {
    const auto center = Vec3(circle_.Center);
    std::vector<Vec3> points;
    Data.Trans.clear();
    const int least = base::ToInt32(circle_.Count._x), most = base::ToInt32(circle_.Count._y);
    const int count = Random::Range(least, most);
    // {0, 3} draws 0, 1 or 2. A drawn 0 leaves no death to wait for, so a timer makes the report.
    // A fixed {0, 0}, which `Cleanup` also sets, stays silent.
    if (count == 0 && least != most && IsKnownRole(Data.MonsterID)) After(0, [this] { CheckDeaths(); });
    for (int left = count; left > 0; --left) {
        const Vec3 point =
            points.emplace_back(findValidePoint(center, circle_.Radius, points, circle_.Distance, circle_.CheckCount));
        Data.Trans.push_back(
            {Float3(point), Float3(circle_.bLookAtCenter ? getElurAngleOnPlane(center - point) : Vec3())});
    }
    SpawnMonsterConfigItemFunc::Active();
}

void SpawnMonsterCircleConfigItemFunc::Cleanup() {
    circle_.Count = {};
    StopTimers();
    SpawnMonsterConfigItemFunc::Cleanup();
}

Vec3 SpawnMonsterCircleConfigItemFunc::findValidePoint(Vec3 center, float raidus, std::span<const Vec3> allpoint,
                                                       float minDistance, int checkCount) {
    constexpr int UsualTries = 5;
    for (int tries = checkCount < 1 ? UsualTries : checkCount;; --tries) {
        // With radius 5, x = 3 leaves a depth of 4, so the point stays inside the circle. The
        // floor of 0 keeps rounding from giving the root a negative number.
        const float x = Random::Range(-raidus, raidus), depth = std::sqrt(std::max(raidus * raidus - x * x, 0.0f));
        const Vec3 point = center + Vec3{x, 0, Random::Range(-depth, depth)};
        if (tries == 1 ||
            std::ranges::none_of(allpoint, [&](Vec3 other) { return Distance(point, other) < minDistance; }))
            return point;
    }
}

Vec3 SpawnMonsterCircleConfigItemFunc::getElurAngleOnPlane(Vec3 direction) {
    return base::Quat::Look(Horizontal(direction)).EulerAngles();
}
