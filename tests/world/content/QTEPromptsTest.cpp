/*
 * Runs quick-time events against simulated touches and checks the prompts, the time scale, the end
 * message and where the two roles end up. QTEPromptsTest starts event 1 in its constructor, so its
 * tests find the event already running and follow it through the growing list that Prompts
 * collects. The QTEBoss1002 trial and tests share PrepareStrikes instead, start the event
 * themselves and tap until IsOver. Either way the config row has to be in the table before PlayQte
 * is called.
 */
#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "render/paths/GoPathConfig.h"
#include "support/game/HeardEvents.h"
#include "support/game/Trials.h"
#include "world/body/RoleBody.h"
#include "world/input/InputManager.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"

#include <sstream>

using base::Vec2;

namespace {

/// A swipe, or without a way a tap.
void Touch(Arena& arena, Vec2 way = {}) {
    const Vec2 from{600, 350};
    engine::Input::Get().TouchDown(0, from);
    arena.Step();
    // The way is covered in two halves with a step after each, so {300, 0} passes through x 750
    // and then 900. A tap sends no move but spends the same steps.
    for (const float share : {0.5f, 1.0f}) {
        if (way != Vec2()) engine::Input::Get().TouchMove(0, from + way * share);
        arena.Step();
    }
    engine::Input::Get().TouchUp(0, from + way);
    arena.Step(0.04f);
}

// A caster that is gone counts as over, and is tested first because the second half goes through
// it.
bool IsOver(Fight& fight) { return !fight.caster || !fight.caster->QTE()->IsQting(); }

// secondPhase becomes touchCount2, and without names one field that is handed over as an empty
// string. The row is built without its braces, which are added only as it goes into the table.
void PrepareStrikes(Fight& fight, int secondPhase, const std::string& without = "") {
    std::string row = R"("class": "QTEBoss1002ConfigItem", "clipHuxi1": "idle", "clipHuxi2": "idle", "clip5": "qishen",
        "clip7": "shouji", "ID": 1, "scriptType": "QTEBoss1002", "touchCount1": 1, "timeScale4": 0.5, "scaleTime4": 9,
        "touchCount2": )" +
                      std::to_string(secondPhase);
    // Each piece brings its own leading comma, since the row so far ends in the bare number of
    // secondPhase.
    for (const char* name : {"stepStartClip", "step1Clip", "step2Clip", "step3Clip", "clipLeft1", "clipRight1",
                             "clipLeft2", "clipRight2", "clip4"})
        row += base::Format(R"(, "{0}": "attack")", name);
    if (!without.empty()) row = MergeFields(row, "\"" + without + R"(": "")");
    AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 0}]})");
    AddToTable<QTEConfig>(R"({"data": {"1": {)" + row + "}}}");
    fight.LineUp(true, {{0, 0, 3}});
}

/// What the screens hear of one event: four swipes and three taps, each with a second to answer in a clip of two.
class QTEPromptsTest : public testing::Test, public Fight {
protected:
    QTEPromptsTest() : Fight({{.name = "duel", .length = 2}}) {
        engine::Node::Create("Camera001", assets.Template(600, "rig", TestAssets::Soon));
        std::string steps;
        for (int step = 1; step <= 5; ++step)
            steps += base::Format(R"("step{0}Clip": "duel", "step{0}SlowFactor": 0.2, "step{0}SlowTime": 1, )", step);
        // The raw string needs the delimiter j, because the quote after Stage(7) would otherwise
        // close it early.
        AddToTable<QTEConfig>(R"({"data": {"1": {"class": "QTEBoss10106ConfigItem", )" + steps +
                              R"j("ID": 1, "scriptType": "QTEBoss10106", "cameraID": 600, "endMsg": "Stage(7)",
            "stepStartClip": "duel", "step5TouchCount": 3, "endRolePosition": {"_x": 7}, "endBossPosition": {"_z": 9}}}})j");
        LineUp(true, {{0, 0, 3}});
        // Registered before PlayQte, so the count covers the whole event.
        Man::Event().Register(EventDefine::Stage, [this](EventDefine, const base::VariantList&) { ++endings; });
        Step(0.1f);
        Remember();
        EXPECT_TRUE(Caster().QTE()->PlayQte(1, &Enemy()));
    }

    // Returns all prompts since the event began, not just the new ones: what has been heard since
    // the last call is appended to prompts_. Events 170 are cut to eight characters, so a third
    // reads 170(0.33, while the shorter 170(1) stays whole.
    const Names& Prompts() {
        std::istringstream heard(events_.Take());
        for (std::string event; heard >> event;)
            if (event.starts_with("167(") || event.starts_with("169(") || event.starts_with("170("))
                prompts_.push_back(event.substr(0, event.starts_with("170(") ? 8 : event.size())); // two decimals
        return prompts_;
    }
    // Only the newest prompt is compared, so one that is followed by another within the same step
    // is not found.
    bool Shows(const std::string& prompt) {
        return StepUntil([&] { return Prompts().back() == prompt; }, 20);
    }

    int endings = 0;

private:
    HeardEvents events_;
    Names prompts_;
};

} // namespace

TEST_F(QTEPromptsTest, PraisesOnlyWhatWasAnswered) {
    ASSERT_TRUE(Shows("167(2,true,1)"));
    Touch(*this, {300, 0});
    EXPECT_EQ(engine::Time::Scale(), 1);

    ASSERT_TRUE(Shows("167(1,true,1)"));
    // The unscaled clock is needed here: at a scale of 0.2, the one second of step1SlowTime is
    // only 0.2 seconds of scaled time.
    const float shown = engine::Time::UnscaledNow();
    EXPECT_EQ(engine::Time::Scale(), 0.2f);
    ASSERT_TRUE(StepUntil([] { return engine::Time::Scale() == 1; }));
    EXPECT_NEAR(engine::Time::UnscaledNow() - shown, 1, 0.15f);

    ASSERT_TRUE(Shows("167(5,true,1)"));
    const base::LogRecorder log;
    for (int tap = 0; tap < 3; ++tap) Touch(*this);
    EXPECT_EQ(std::ranges::count(log.Texts(), "client ProcessStep5"), 3);
    ASSERT_TRUE(Shows("167(0,false,1)"));
    // 169() follows the swipe and the third tap, the two prompts that were answered, while 1, 2
    // and 3 pass without it. The 170 values are the shares of step5TouchCount: 1/3, 2/3 and 3/3.
    EXPECT_EQ(Prompts(),
              (Names{"167(0,true,2)", "167(2,true,1)", "169()", "167(1,true,1)", "167(2,true,1)", "167(3,true,1)",
                     "167(5,true,1)", "170(0.33", "170(0.66", "170(1)", "169()", "167(5,false,0)", "167(0,false,1)"}));
    Step(4);
    EXPECT_EQ(endings, 1);
    EXPECT_LT(base::Distance(Caster().Position(), {7, 0, 0}), 0.1f);
    EXPECT_LT(base::Distance(Enemy().Position(), {0, 0, 9}), 0.1f);
    EXPECT_EQ(LeftBehind(), Names());
    EXPECT_EQ(TakeErrors(), Names());
}

// Stops the event at its second prompt, with time still slowed. Scale and input must be back
// before any further step, the open prompt is closed, and the end message still comes exactly
// once.
TEST_F(QTEPromptsTest, AsksNothingMoreAfterAStop) {
    ASSERT_TRUE(Shows("167(1,true,1)"));
    Caster().QTE()->Stop();
    EXPECT_EQ(engine::Time::Scale(), 1);
    EXPECT_TRUE(Man::Input()->IsInputEnabled());
    Step(5);
    EXPECT_EQ(Prompts(),
              (Names{"167(0,true,2)", "167(2,true,1)", "167(1,true,1)", "167(1,false,0)", "167(0,false,1)"}));
    EXPECT_EQ(endings, 1);
    EXPECT_EQ(LeftBehind(), Names());
    EXPECT_EQ(TakeErrors(), Names());
}

// It waits for its taps for ever.
TRIALS(StrikeQuickTimeEvent,
       Trial{.name = "QTEBoss1002",
             .prepare = [](Fight& fight) { PrepareStrikes(fight, 1); },
             .start = [](Fight& fight) { EXPECT_TRUE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy())); },
             .isOver = IsOver,
             .stop = [](Fight& fight) { fight.Caster().QTE()->Stop(); },
             .play =
                 [](Fight& fight) {
                     // The limit keeps an event that never ends from hanging the run.
                     for (int tap = 0; tap < 200 && !IsOver(fight); ++tap) Touch(fight);
                 },
             .stays = {"Busy", "ForbiddenAttack", "ForbiddenChangeWeapon", "ForbiddenChuJue", "ForbiddenMove",
                       "ForbiddenSkill", "Invincible", "Not_Targetable", "Under_Control",
                       "role listeners"}}); // the boss is held

TEST(QTEBoss1002, AClipThatItsRowLacksIsOverAtOnce) {
    for (const std::string clip :
         {"stepStartClip", "step2Clip", "clipLeft1", "clipRight2", "clip4", "clip5", "clip7"}) {
        // A new fight for each clip, so that only one field is blank at a time.
        Fight fight;
        PrepareStrikes(fight, 2, clip);
        fight.Step(0.1f);
        ASSERT_TRUE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy()));
        for (int tap = 0; tap < 400 && !IsOver(fight); ++tap) Touch(fight);
        EXPECT_TRUE(IsOver(fight)) << clip;
    }
}

TEST(QTEBoss1002, ItsStrikesWoundTheBoss) {
    Fight fight;
    // Both numbers are too large for an int, so the cast makes them negative: 0xd43be035 becomes
    // -734273483. The expected names below go through the same cast.
    for (const unsigned wound : {0xd43be035, 0x939b9ae5})
        fight.assets.Asset<engine::Texture>(static_cast<int>(wound), TestAssets::Soon);
    PrepareStrikes(fight, 7);
    fight.Step(0.1f);
    engine::Renderer& skin = *fight.Enemy().Body().Renderers().front();
    skin.GetNode()->SetName("M_XieLongBoss_01_boss");
    ASSERT_TRUE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy()));
    Names wounds;
    for (int tap = 0; tap < 400 && !IsOver(fight); ++tap) {
        Touch(fight);
        const engine::Texture* shown = skin.OwnMaterial()->GetTexture("_MainTex");
        // Only changes are recorded, so a texture that stays on for many taps counts once. Before
        // the first wound there may be no texture at all.
        if (shown && (wounds.empty() || wounds.back() != shown->Name())) wounds.emplace_back(shown->Name());
    }
    EXPECT_TRUE(IsOver(fight));
    EXPECT_EQ(wounds,
              (Names{std::to_string(static_cast<int>(0xd43be035)), std::to_string(static_cast<int>(0x939b9ae5))}));
}
