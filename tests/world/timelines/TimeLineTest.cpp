/*
 * Checks that what an animation clip sets going (harm, effects, time scale, zoom and camera
 * shakes) begins at its time and ends with the clip, without disturbing what others have begun.
 * Most tests add rows to the config tables first, then play a clip or set a play's time by hand,
 * step the fight and look at the result. Live effects, time scale and camera are reached through
 * global managers, so the tests count effects or compare IDs before and after.
 */
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "engine/core/Time.h"
#include "media/effects/EffectManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "render/camera/ShakeConfig.h"
#include "render/camera/ShakePlay.h"
#include "support/game/Trials.h"
#include "world/battle/Battle.h"
#include "world/body/RoleAnimation.h"
#include "world/motion/EffectPlayRole.h"
#include "world/timelines/TimeLineAction.h"

namespace {

int Effects() { return Man::Effect()->LiveCount(); }

/// A cast that harms nobody by itself, with a timeline.
SkillCase Along(const std::string& variant, const std::string& actions, std::vector<int> hits, FightStep play = {}) {
    // The row's effectID 40 picks the timeline that prepare adds under the same id. The lambda
    // captures by value because it runs after this function has returned, when references to the
    // parameters would dangle.
    return {.script = "SkillAreaAttackEx",
            .variant = variant,
            .row = R"("animationName": "attack", "effectID": 40)",
            .byPlayer = true,
            .prepare =
                [=](Fight&) {
                    AddToTable<TimeLineActionConfig>(R"({"data": {"40": {"id": 40, "actions": [)" + actions + "]}}}");
                },
            .play = std::move(play),
            .hits = std::move(hits)};
}

// The time is passed as text, so that it goes into the JSON exactly as written, and the closing
// brace is added after it.
std::string HarmAt(const std::string& time) {
    return R"({"class": "TimeLineActionRoleRangeHarm", "harm": 10, "attackRange": 3, "attackAngle": 90, "startTime": )" +
           time + "}";
}

} // namespace

// Two harms at different times give two hits. In the second case the clip started at 0.2 ends the
// timeline in the middle of its list, so the harm after it, though due at the same time, no longer
// lands and one hit remains. The order of the actions matters there.
TRIALS(TimeLines, Along("Harms", HarmAt("0.2") + "," + HarmAt("0.7"), {2, 0}),
       Along("EndedByItsOwnAction",
             HarmAt("0.2") + R"(, {"class": "TimeLineActionRolePlayAnimation", "startTime": 0.2,
                 "animationName": "shouji"},)" +
                 HarmAt("0.2"),
             {1, 0}),
       Along("Effects", R"({"class": "TimeLineRoleCreatEffect", "effectID": 9101, "startTime": 0.1, "endTime": 0.5},
             {"class": "TimeLineRoleCreatEffect", "effectID": 9101, "startTime": 0.3, "isBind": true})",
             {0, 0},
             [](Fight& fight) {
                 // The samples fall at 0.2, 0.4 and 0.6 s. The first effect lives from 0.1 to 0.5
                 // and the second from 0.3 on without an end, which gives 1, 2 and 1.
                 for (const int expected : {1, 2, 1}) {
                     fight.Step(0.2f);
                     EXPECT_EQ(Effects(), expected);
                 }
             }),
       Along("CameraTimeAndSound", R"(
             {"class": "TimeLineActionTimeScale", "startTime": 0.1, "scale": 0.5, "stayTime": 100},
             {"class": "TimeLineActionCameraZoom", "startTime": 0.1, "distance": 2, "costTime": 0.1},
             {"class": "TimeLineActionCameraShake", "range": 1, "loop": true, "ignoreDis": false},
             {"class": "TimeLineCamraRadio", "value": 1, "costTime": 0.2},
             {"class": "TimeLineBindCameraEffect", "effectID": 9101},
             {"class": "TimeLineActionRolePlaySound", "soundID": 3, "loop": true},
             {"class": "TimeLineActionRolePlayFadeSound", "soundID": 3, "loop": true, "fadeOutTime": 0.1},
             {"class": "TimeLineCreatEnergyBall", "amount": 5})",
             {0, 0}, [](Fight& fight) {
                 // By 0.3 s the scale set at 0.1 is in force, and its stay of 100 keeps it there.
                 // The other actions only have to run beside it without causing a hit.
                 fight.Step(0.3f);
                 EXPECT_EQ(engine::Time::Scale(), 0.5f);
             }));

// The effect is bound and has no end time, so only the end of the clip can remove it. The map
// changes to a server map while the effect is live, and stopping must still clean up what was
// begun before the change.
TEST(TimeLineTest, EndsWhatItHasBegunAlsoForARoleThatTheServerHasAgain) {
    Fight fight;
    AddToTable<TimeLineActionConfig>(R"({"data": {"40": {"id": 40, "actions": [
        {"class": "TimeLineRoleCreatEffect", "effectID": 9101, "startTime": 0.1, "isBind": true}]}}})");
    Client::StageManager& stages = Client::StageManager::Instance();
    stages.Init();
    stages.GetScene()->SetIsServerMap(false);
    Role& actor = fight.AddMonster({});
    fight.Step(2);
    actor.Animation().PlayAnimation("attack", {.lineAction = 40});
    fight.Step(0.3f);
    EXPECT_EQ(Effects(), 1);
    stages.GetScene()->SetIsServerMap(true); // as after a story there
    actor.Animation().Stop();
    fight.Step(2);
    EXPECT_EQ(Effects(), 0);
}

TEST(TimeLineTest, ASpanEndsOnceAlsoWhenItHasNotBegun) {
    struct Span final : TimeStartEndAction {
        std::unique_ptr<TimeLineAction> Clone() const override { return std::make_unique<Span>(*this); }
        std::string Describe() const override { return {}; }
        void OnStart() override { heard += "start "; }
        void OnEnd() override { heard += "end "; }
        std::string heard;
    };
    Span span;
    span.startTime = 0.4f;
    span.endTime = 0.6f;
    // The first case never reaches the start at 0.4, yet End is still heard. The last jumps from
    // 0.1 to 0.7, past the whole span, and must still hear both calls, once each.
    for (const auto& [times, heard] : {std::pair{std::vector{0.1f, 0.3f}, "end "},
                                       {std::vector{0.1f, 0.5f}, "start end "},
                                       {std::vector{0.1f, 0.7f, 1.5f}, "start end "}}) {
        // Without the reset the span would still count as ended from the case before.
        span.Reset();
        for (const float time : times) span.Trick(time);
        span.End();
        // The second call must add nothing to what was heard.
        span.End();
        EXPECT_EQ(std::exchange(span.heard, {}), heard);
    }
}

TEST(TimeLineTest, OneThatWasRefusedOrHasNotBegunEndsNothingOfOthers) {
    Fight fight;
    Role& player = fight.AddPlayer();
    AddToTable<TimeLineActionConfig>(R"({"data": {
        "40": {"id": 40, "actions": [{"class": "TimeLineActionTimeScale", "scale": 0.2, "stayTime": 9}]},
        "41": {"id": 41, "actions": [
            {"class": "TimeLineActionTimeScale", "startTime": 0.9, "scale": 0.2, "stayTime": 9},
            {"class": "TimeLineActionCameraZoom", "startTime": 0.9, "distance": 2, "costTime": 0.1}]}}})");
    Battle::StartZoom(nullptr, 3, 0, {});
    EXPECT_TRUE(TimeController::Instance().ChangeTimeScale(9, 0.5f, 2));
    // Each new clip ends the timeline before it. Playing 41 ends 40, whose scale of 0.2 was
    // refused, and playing 0, which has no row here, ends 41 before its actions at 0.9 are due.
    // Neither may reset the scale of 0.5 or the zoom of 3 set above.
    for (const int timeline : {40, 41, 0}) {
        player.Animation().PlayAnimationEvent("attack", timeline, {});
        fight.Step(0.2f);
        EXPECT_EQ(engine::Time::Scale(), 0.5f);
        EXPECT_EQ(CamerasManager::Current()->Zoom().CurrentZoom(), 3);
    }
}

TEST(TimeLineTest, AClipThatEndsLeavesTheZoomThatHasTakenThePlaceOfItsOwn) {
    Fight fight;
    Role& roaring = fight.AddMonster({});
    AddToTable<TimeLineActionConfig>(R"({"data": {"40": {"id": 40, "actions": [
        {"class": "TimeLineActionCameraZoom", "distance": 2, "costTime": 0.1}]}}})");
    // The plain case comes first because the second leaves its zoom of -3 in place. Stopping the
    // clip takes back its own zoom to 0, but not one that has replaced it.
    for (const bool isReplaced : {false, true}) {
        roaring.Animation().PlayAnimationEvent("attack", 40, {});
        fight.Step(0.2f);
        if (isReplaced) Battle::StartZoom(nullptr, -3, 0.1f, {});
        roaring.Animation().Stop();
        fight.Step(0.5f);
        EXPECT_EQ(CamerasManager::Current()->Zoom().CurrentZoom(), isReplaced ? -3 : 0);
    }
}

TEST(EffectPlayRoleTest, RepeatsShortEffectsInEachPassAndKeepsLoopingOnes) {
    Fight fight;
    AddToTable<EffectPlayConfig>(R"({"dataList": [[{"id": 8, "effectID": 9102, "startTime": 0.2},
        {"id": 8, "effectID": 9101, "isBind": true}]]})");
    EffectPlayRoleEx play;
    play.Init(1.5f, &fight.AddMonster({}), 8, 1, true);
    play.Start();
    std::vector<int> counts;
    // The samples fall at 0.1, 0.4, 0.9, 1.4, 1.6 and 2.1 s. The short effect shows at 0.4 and
    // again at 1.4 in the next pass. The looping one is not started twice, or there would be 3 at
    // 1.4.
    for (const float seconds : {0.1f, 0.3f, 0.5f, 0.5f, 0.2f, 0.5f}) {
        fight.Step(seconds);
        counts.push_back(Effects());
    }
    EXPECT_EQ(counts, (std::vector{1, 2, 1, 2, 1, 0}));
}

TEST(EffectPlayRoleTest, ShowsWhatBelongsToTheEndOfAClipInEachPassAndAGlowAsOne) {
    Fight fight;
    AddToTable<EffectPlayConfig>(R"({"dataList": [
        [{"id": 8, "effectID": 9102, "startTime": 0.97}], [{"id": 9, "effectID": 9102, "startTime": 1}],
        [{"id": 10, "effectID": 9101, "startTime": 0.2, "endTime": 1}],
        [{"id": 11, "effectID": 9101, "startTime": 0.9, "endTime": 0.97}],
        [{"id": 12, "effectID": 9102, "startTime": 0.965, "endTime": 0.99}]]})");
    EffectPlayRole play;
    play.SetParent(&fight.AddMonster({}));
    // Creating an effect uses up an ID, so the difference between two calls, less one, is the
    // number of effects created in between.
    const auto nextID = [] { return Man::Effect()->CreatEffect(9102, {}, {}); };
    // The time stops short of 19.9, so the end of a pass is reached 19 times. With 24 frames to a
    // pass, one falls near 0.958 and the next at 1, so the span from 0.965 to 0.99 lies between
    // two frames and must still show. The looping effect of 10 is created once for all passes.
    for (const auto& [id, shown] : {std::pair{8, 19}, {9, 19}, {12, 19}, {10, 1}}) {
        play.Init(id, 1, true);
        const int before = nextID();
        for (float time = 0; time < 19.9f; time += 1 / 24.0f) { // a clip of 0.8 s at 30 frames a second
            play.SetTime(time);
            play.Update();
            fight.Step(0.02f);
        }
        EXPECT_EQ(nextID() - before - 1, shown) << id;
        play.Destroy();
        fight.Step(1);
    }
    play.Init(11, 1, true);
    // The step from 0.8 to 1.1 jumps over the whole span from 0.9 to 0.97.
    for (const float time : {0.8f, 1.1f, 1.5f}) {
        play.SetTime(time);
        play.Update();
        EXPECT_EQ(Effects(), 0) << "it is over before its first frame";
    }
    play.Init(10, 1, true);
    for (const float time : {0.5f, 1.0f}) {
        // With false the time 1 is the end of the clip, not the start of another pass, so the
        // effect that ends at 1 goes.
        play.SetTime(time, false);
        play.Update();
        fight.Step(1);
        EXPECT_EQ(Effects(), time < 1) << "a time that doesn't go round has only one end";
    }
}

TEST(EffectPlayRoleTest, BeginsTheNextPassAtTheVeryEndOfTheOneBefore) {
    Fight fight;
    AddToTable<EffectPlayConfig>(R"({"dataList": [[{"id": 8, "effectID": 9102}]]})");
    EffectPlayRole play;
    play.SetParent(&fight.AddMonster({}));
    play.Init(8, 1, true);
    // A whole number is both the end of one pass and the start of the next, and must already show
    // the new effect. Going from 2 to 5 gives one effect, not one for each pass skipped.
    for (const int pass : {0, 1, 2, 5}) {
        play.SetTime(static_cast<float>(pass));
        play.Update();
        EXPECT_EQ(Effects(), 1) << pass;
        // Long enough for the short effect to run out, so that the next count sees only the new
        // one.
        fight.Step(0.6f);
    }
}

TEST(ShakePlayTest, AClipShakesUntilItsVeryEndAndNotAfterIt) {
    Fight fight;
    AddToTable<ShakePlayConfig>(R"({"data": {"3": [{"id": 3, "range": 1, "time": 0.01, "startTime": 0.95}]}})");
    // Starts a shake and stops it at once, just to read how far the IDs have come.
    const auto nextID = [&] {
        auto& shake = CamerasManager::Current()->Shake();
        const int id = shake.StartShake(0.5f, 0, 0, false);
        shake.StopShake(id, 0);
        fight.Step(0.1f);
        return id;
    };
    for (const bool loops : {false, true}) {
        // The shake is due at 0.95 of a pass, or 0.285 s. Frames of 0.07 s go from 0.28 to 0.35
        // and so step over the end of the pass, but the shake must still come.
        for (const float frame : {0.02f, 0.0333f, 0.05f, 0.07f}) {
            ShakePlay play;
            play.Init(3, 1, loops);
            const int before = nextID();
            for (float time = frame; time < 0.96f; time += frame) { // a blow of 0.3 s
                play.SetTime(time / 0.3f);
                play.Update();
                fight.Step(0.02f);
            }
            // The loop runs a little over three passes: three shakes when looping, otherwise one,
            // however long the time goes on.
            EXPECT_EQ(nextID() - before - 1, loops ? 3 : 1) << frame;
        }
    }
}
