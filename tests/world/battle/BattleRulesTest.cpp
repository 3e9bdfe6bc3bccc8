// The rules that hold only on some maps, or for some monsters.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "support/game/Trials.h"
#include "world/battle/Battle.h"
#include "world/battle/ChuJueConfig.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/buffs/BuffInfo.h"
#include "world/buffs/RoleBuff.h"
#include "world/roles/RoleAttribute.h"
#include "world/scene/ScenesManager.h"

namespace {

class BattleRulesTest : public testing::Test, public Fight {
protected:
    // An error that a test provokes on purpose must be taken within that test, or it fails here.
    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }

    /// One that is weak enough to be finished off.
    Role& AddVictim(const std::string& script, const std::string& chance) {
        AddToTable<ChuJueConfig>(R"({"data": {"1": {"id": 1, "lowBloodRate": 0.3, "clipName": "xuanyun",
            "stayTime": 1, "scriptType": ")" +
                                 script + R"(", "triggerRate": )" + chance + "}}}");
        AddPlayer();
        Role& victim = AddMonster({0, 0, 3}, R"("ChuJueID": 1)");
        Step(0.1f);
        // A fifth of the HP lies below the lowBloodRate of 0.3. It is set directly, so no blow
        // disturbs the state the monster is in.
        victim.Attribute().SetHP(HP / 5);
        return victim;
    }
};

} // namespace

TEST_F(BattleRulesTest, OnAServerMapBuffsNeitherComeNorGoAndNoBlowStopsTheTime) {
    constexpr int Old = 900, New = 901;
    for (const int id : {Old, New}) AddBuff(id, "BuffHuaQian", {1});
    LineUp(true, {{0, 0, 2}});
    // Put on while the map is still an ordinary one, so that there is a buff whose removal can be
    // refused.
    Battle::AddBuff(BuffInfo(Old), {caster});
    Man::Scene()->mapInfo.IsServerMap = true;

    const RoleBuff& buffs = *Caster().Ele<RoleBuff>();
    Battle::AddBuff(BuffInfo(New), {caster});
    Battle::RemoveBuff({caster}, Old);
    const HarmInfo::Ptr info = Caster().CreatHarmInfo();
    info->timeScale = 0.1f;
    info->timeLength = 1;
    Battle::CreatHitEffect(*info, Enemy(), {});
    Step();
    EXPECT_EQ(engine::Time::Scale(), 1);
    Step(2);
    // Old has outlasted both its removal and two seconds of steps, and New was never taken on.
    EXPECT_TRUE(buffs.GetRunningBuffByID(Old));
    EXPECT_FALSE(buffs.GetRunningBuffByID(New));

    Man::Scene()->mapInfo.IsServerMap = false;
    Step(0.1f);
    EXPECT_FALSE(buffs.GetRunningBuffByID(Old));
    // The same harm that left the time alone before now slows it, so the map flag alone makes the
    // difference.
    Battle::CreatHitEffect(*info, Enemy(), {});
    Step();
    EXPECT_FLOAT_EQ(engine::Time::Scale(), 0.1f);
}

TEST_F(BattleRulesTest, ChanceDecidesOnceWhetherAMonsterWaitsToBeFinished) {
    Role& victim = AddVictim("ChuJueWaitNormal", "0.5");
    // The first draw, 0.9, misses the chance of 0.5. The draws of 0.1 would succeed, so a monster
    // that drew again on a later step would begin to wait and fail the test.
    base::Random::SetNext({0.9, 0.1, 0.1, 0.1});
    EXPECT_FALSE(StepUntil([&] { return victim.Behavior().IsState<ChuJueWait>(); }, 1));
}

TEST_F(BattleRulesTest, AMonsterThatIsFinishedWhereItLiesGetsUpWhenNobodyComes) {
    Role& victim = AddVictim("ChuJueWaitLayDown", "1");
    const auto waits = [&] { return victim.Behavior().IsState<ChuJueWait>(); };
    // With a chance of 1 and too little HP, only its standing keeps it from waiting.
    EXPECT_FALSE(StepUntil(waits, 0.5f)) << "while it stands";
    victim.Behavior().Start<HitDown>(HitDown::CreatParam(1, base::Vec3::Forward));
    ASSERT_TRUE(StepUntil(waits, 3));
    // The stayTime is 1, so 1.1 seconds are enough for the wait to run out.
    ASSERT_TRUE(StepUntil([&] { return !waits(); }, 1.1f));
    EXPECT_TRUE(victim.Behavior().IsState<LayUp>());
}
