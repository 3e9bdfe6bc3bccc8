/*
 * Times two parts of a fight apart from the rest: a single harm, and the thinking of a hundred
 * monsters around a player. Both run the fight before they measure, so that work done only the
 * first time stays out, and both report allocations per iteration. The second splits each frame:
 * the fight steps with the clock stopped and the minds switched off, then the minds run alone with
 * the clock going.
 */
#include "support/bench/Allocations.h"
#include "support/game/Fight.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"

#include <benchmark/benchmark.h>

namespace {

void CountAllocations(benchmark::State& state, std::int64_t made) {
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(made), benchmark::Counter::kAvgIterations);
}

} // namespace

/// Aim: under 1 microsecond from Battle::Harm to the new HP, without allocating.
static void OneHarm(benchmark::State& state) {
    Fight fight;
    Fight::AddSkill(1, "SkillOnceAttack", "");
    Role& source = fight.SpawnMonster();
    Role& target = fight.SpawnMonster({0, 0, 2});
    // Comes before the request, which takes its skill data from this role by the same id.
    source.Skill()->AddSpecialSkill(1);
    const HarmInfo::Ptr info = source.CreatHarmInfo();
    info->harmType = HarmType::Skill;
    info->skillID = 1;
    info->skillAtt = source.Skill()->GetSkillAtt(1);
    info->harmPer = 1;
    info->creatHitEffect = false;
    const TargetList targets{&target};
    const auto strike = [&] {
        // Back to 1000 before each blow, so the target doesn't wear down over the iterations and
        // each one does the same work. It also gives the check after the first strike a known
        // value to compare with.
        target.Attribute().SetHP(1000);
        Battle::Harm(info, targets);
    };
    strike();
    if (target.HP() == 1000) state.SkipWithError("it does no harm");
    const std::int64_t before = allocations;
    for (auto _ : state) strike();
    CountAllocations(state, allocations - before);
}
BENCHMARK(OneHarm);

/// Aim: under 0.2 ms a frame, without allocating. The monsters stand around the player and attack him; only their
/// thinking is timed.
static void HundredMinds(benchmark::State& state) {
    Fight fight;
    Fight::AddSkill(1, "SkillAreaAttack", R"("animationName": "attack")", R"("isNormalAttack": true)");
    Fight::AddScript<AIConfigX>(1, "AIEnemyJZ", R"("findTargetDis": 30, "lostTargetDis": 40, "choseTargetDis": 5,
        "followDis": 2, "remoteFollowDis": 5, "randomAttackTimeMin": 1, "randomAttackTimeMax": 2)");
    fight.AddPlayer();
    std::vector<RoleElement*> minds;
    for (int i = 0; i < 100; ++i) {
        // Steps of 3.6 degrees close the circle after 100 monsters, at distances of 10 to 14.
        // Monster 26 stands at 93.6 degrees and 11 away. All are well within the findTargetDis of
        // 30.
        const base::Vec3 place = base::Quat::Euler(0, 3.6f * i, 0) * base::Vec3{0, 0, 10.0f + i % 5};
        minds.push_back(&fight.AddMonster(place, R"("AIRule": 1, "AttackID": [1])").AI());
    }
    fight.Step(5);
    std::int64_t made = 0;
    for (auto _ : state) {
        state.PauseTiming();
        // Off during the step, or the minds would think there too, and twice a frame.
        for (RoleElement* mind : minds) mind->SetUpdate(false);
        fight.Step();
        // Read after the step, so that what the rest of the fight allocates isn't charged to the
        // minds.
        const std::int64_t before = allocations;
        state.ResumeTiming();
        for (RoleElement* mind : minds) mind->SetUpdate(true), mind->Update();
        made += allocations - before;
    }
    CountAllocations(state, made);
}
BENCHMARK(HundredMinds)->Iterations(300)->Unit(benchmark::kMicrosecond);
