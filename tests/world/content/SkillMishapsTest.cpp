// What the classic skills do beyond their harm, and when the world doesn't play along.

#include "common/framework/Man.h"
#include "engine/core/Node.h"
#include "engine/playback/Audio.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"
#include "support/game/Trials.h"
#include "world/scene/PointFinderManager.h"

namespace {

// Sets a caster against one enemy, gives it a skill by a row of JSON, casts it and steps the world
// by hand to see what is left. One test takes away the answer the skill waits for, the other
// follows the sound of a skill to its end. TearDown compares the collected errors with a default
// Names, so an unexpected error fails a test whose own checks passed.
class SkillMishapsTest : public testing::Test, public Fight {
protected:
    static constexpr int ID = SkillCase::ID;

    void TearDown() override { EXPECT_EQ(TakeErrors(), Names()); }
};

} // namespace

TEST_F(SkillMishapsTest, ABossDoesNotChargeWhenTheSearchForItsWayNeverAnswers) {
    AddSkill(ID, "SkillStrongCollision", R"("aniName": "attack", "aniStrong": "run", "aniAttack": "attack",
        "warningTime": 0.5, "chargeDisdent": 10, "chargeSpeed": 10, "hurt": 300)");
    LineUp(false, {{0, 0, 6}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    // Comes before the first step after the cast, so that the search has had no time to answer.
    Man::PointFinderMng()->StopAllPath();
    Step(3);
    EXPECT_FALSE(IsUsing(Caster(), ID));
    EXPECT_NEAR(Caster().Position().z, 0, 0.1f);
    EXPECT_EQ(HitsOn(enemies[0]), 0);
}

TEST_F(SkillMishapsTest, AFireIsHeardWhereItBurnsUntilItIsPutOut) {
    constexpr int Crackle = 71;
    AddToTable<SoundPlayConfig>(R"({"dataList": [{"ID": 71, "soundResID": 900, "volume": 1, "loop": true}]})");
    assets.Asset<engine::AudioClip>(900)->length = 5;
    AddSkill(ID, "SkillArsonfeast", R"("ContinusTime": 2, "MoveSpeed": 5, "moveAnimName": "run",
        "idleAnimName": "idle", "soundID": 71, "findRadius": 2, "findAngle": 90, "harmInterval": 0.5)");
    LineUp(false, {{0, 0, 6}});
    ASSERT_TRUE(Use(Caster(), ID, &Enemy()));
    // 1.5 s lie within the ContinusTime of 2, the 2.5 s reached below lie after it.
    Step(1.5f);
    base::Ref<SoundPlayer> fire;
    for (SoundPlayer* player : engine::Node::FindAll<SoundPlayer>())
        if (player->CurrentPlayID() == Crackle) fire = player;
    ASSERT_TRUE(fire);
    EXPECT_EQ(fire->State(), PLAY_STATE::PLAY);
    EXPECT_NEAR(fire->GetNode()->Position().z, Caster().Position().z, 0.2f);
    Step(1);
    EXPECT_FALSE(fire);
}
