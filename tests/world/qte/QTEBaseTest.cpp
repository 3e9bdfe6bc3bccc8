/*
 * Plays a small scripted quick-time event on a test fight and checks that everything it takes over
 * is returned at its end. The event closes the screen, slows time and waits for a tap or a timer,
 * both of which lead to the same ending; a table row decides about its end message and its
 * animations. The tests start it through the caster's own element and wait until that reports no
 * event running. They differ in what else changes meanwhile: failures, hidden roles, weapons,
 * automatic combat or a borrowed controller.
 */
#include "world/qte/QTEBase.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/gestures/TouchController.h"
#include "engine/core/Time.h"
#include "engine/playback/Animator.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/WorldAccess.h"
#include "support/game/Traces.h"
#include "support/game/Trials.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleWeapon.h"
#include "world/input/InputManager.h"
#include "world/qte/RoleQTE.h"
#include "world/story/StoryManager.h"

namespace {

/// One prompt in slow motion, which nobody answers.
class Duel : public QTEBaseT<QTEConfigItem> {
    void Play() override {
        QTEBase::Play();
        // The base comes first. The rest of the event waits for OnStartScreenClose, so time isn't
        // slowed before that.
        StartScreenClose();
    }
    void OnStartScreenClose() override {
        QTEBase::OnStartScreenClose();
        if (GetData().ID == 5) ChangeWeapon(2);
        SlowDown(0.2f);
        ShowTouchOnceQTap(2);
        touch = TouchController::Instance().StartTapOnceCheck(Bind(&Duel::Leave));
        // The tap and this timer share one ending, so an event that nobody answers still comes to
        // its end.
        After(2, Bind(&Duel::Leave), true);
    }
    void Leave() {
        // Thrown before time and touch are restored below. Row 2 thereby tests that the
        // surrounding code gives them back when a step fails halfway.
        if (GetData().endMsg.empty()) throw base::Error("it has no ending");
        Recover();
        StopTouch(touch);
        EndScreenClose();
    }
    bool Finished() const override { return IsStopped(); }
};

void Prepare(Fight& fight) {
    RegisterQTE<Duel>("Test.Duel", "");
    // Row 1 is the plain case. Row 2 has no end message and fails on leaving, row 3 asks for a
    // controller that no test provides, row 4 borrows controller 71, and row 5 makes the event
    // change the weapon.
    AddToTable<QTEConfig>(R"json({"data": {"1": {"ID": 1, "scriptType": "Test.Duel", "endMsg": "Stage(7)"},
        "2": {"ID": 2, "scriptType": "Test.Duel"}, "3": {"ID": 3, "scriptType": "Test.Duel", "controlID": 404},
        "4": {"ID": 4, "scriptType": "Test.Duel", "endMsg": "Stage(7)", "controlID": 71},
        "5": {"ID": 5, "scriptType": "Test.Duel", "endMsg": "Stage(7)"}}})json");
    fight.LineUp(true, {{0, 0, 3}, {5, 0, 5}});
}

// A caster who no longer exists counts as over. The test for him must come first, since the
// element is reached through him.
bool IsOver(Fight& fight) { return !fight.caster || !fight.caster->QTE()->IsQting(); }

} // namespace

TRIALS(QuickTimeEvents,
       Trial{.name = "Base",
             .prepare = Prepare,
             .start = [](Fight& fight) { EXPECT_TRUE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy())); },
             .isOver = IsOver,
             .stop = [](Fight& fight) { fight.Caster().QTE()->Stop(); },
             .play =
                 [](Fight& fight) {
                     int endings = 0;
                     // The handler is kept in a variable because the same one is needed to
                     // deregister it. It refers to the local counter, so it must be gone before
                     // this function returns.
                     const EventManager::OnEventHandle count = [&](EventDefine, const base::VariantList&) {
                         ++endings;
                     };
                     Man::Event().Register(EventDefine::Stage, count);
                     EXPECT_FALSE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy(1))) << "one at a time";
                     fight.Step(1.5f);
                     EXPECT_EQ(engine::Time::Scale(), 0.2f);
                     EXPECT_FALSE(Man::Input()->IsInputEnabled());
                     // Both sides of the event are struck without an attacker, and neither may be
                     // harmed while it runs.
                     for (Role* role : {&fight.Caster(), &fight.Enemy()}) Fight::Strike(nullptr, *role, 100);
                     EXPECT_TRUE(fight.harms.empty());
                     fight.Step(3);
                     Man::Event().Deregister(EventDefine::Stage, count);
                     // The message of row 1 is sent as a stage event, and it must arrive exactly
                     // once.
                     EXPECT_EQ(endings, 1);
                 },
             .startsAgain = true});

TEST(QTEBaseTest, GivesThePlayerBackWhenAStepFailsOrTheAnimationsNeverCome) {
    for (const int id : {2, 3}) {
        SCOPED_TRACE(id);
        Fight fight;
        Prepare(fight);
        fight.Step(0.1f);
        // The state has to be remembered before the event starts, because LeftBehind compares
        // against it at the end.
        fight.Remember();
        ASSERT_TRUE(fight.Caster().QTE()->PlayQte(id, &fight.Enemy()));
        EXPECT_TRUE(fight.StepUntil([&] { return IsOver(fight); }, 12));
        fight.Step(11);
        // The failure must have been reported as an error, not merely swallowed, and still nothing
        // may be left changed.
        EXPECT_NE(fight.TakeErrors(), Names());
        EXPECT_EQ(fight.LeftBehind(), Names());
    }
}

TEST(QTEBaseTest, WhatOthersHideAndShowDuringTheFilmIsAsTheyWantItAfterwards) {
    Fight fight;
    Prepare(fight);
    fight.Step(0.1f);
    auto& weapons = *fight.Caster().Ele<RoleWeapon>();
    // The weapon is hidden before the film and shown again during it. Afterwards the later wish
    // must hold, not the state from before the film.
    weapons.EnableWeapon(false);
    ASSERT_TRUE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy()));
    fight.Step(0.5f);
    const Role& late = fight.AddMonster({3, 0, 3});
    // A role that arrives during the film is hidden as well, while the event's own enemy remains
    // visible.
    EXPECT_TRUE(IsHidden(late));
    EXPECT_FALSE(IsHidden(fight.Enemy()));
    weapons.EnableWeapon(true);
    ASSERT_TRUE(fight.StepUntil([&] { return IsOver(fight); }, 12));
    EXPECT_FALSE(IsHidden(late));
    EXPECT_TRUE(weapons.IsDisplayWeapon());
}

TEST(QTEBaseTest, AFilmWithAWeaponShowsItToWhomeverTheLevelHasDisarmed) {
    Fight fight;
    Prepare(fight);
    fight.Step(0.1f);
    auto& weapons = *fight.Caster().Ele<RoleWeapon>();
    for (const bool isReturned : {false, true}) {
        // Hides are counted, and the first round never takes its two back. The second round adds
        // two more, so four shows are needed there to reach zero.
        for (int hides = 0; hides < 2; ++hides) weapons.EnableWeapon(false);
        ASSERT_TRUE(fight.Caster().QTE()->PlayQte(5, &fight.Enemy()));
        fight.Step(1.5f);
        EXPECT_TRUE(weapons.IsDisplayWeapon());
        if (isReturned)
            for (int hides = 0; hides < 4; ++hides) weapons.EnableWeapon(true);
        ASSERT_TRUE(fight.StepUntil([&] { return IsOver(fight); }, 12));
        // Without those shows the film's own display of the weapon must not outlast it.
        EXPECT_EQ(weapons.IsDisplayWeapon(), isReturned);
    }
}

TEST(QTEBaseTest, TheAutomaticFightGoesOnAfterAStoryAndItsEventUnlessItWasEndedMeanwhile) {
    for (const bool isEnded : {false, true}) {
        Fight fight;
        // Done before the fight is prepared and before the command is asked for, as the automatic
        // fight needs the world stage.
        Client::StageManager::Instance().ChangeStage(Client::STAGE_WORLD, true);
        Prepare(fight);
        fight.Step(0.1f);
        Client::MainPlayerCommand& command = Client::Command();
        command.SetAutoCombat(Client::AUTO_COMBAT_LOCAL);
        ASSERT_TRUE(command.IsOpenAutoCombat());
        // Story and event overlap, so two parties hold the automatic fight back at once. It may
        // return only when both are done, which is why the wait below asks for both.
        Man::Story()->StartStory(404);
        EXPECT_TRUE(fight.Caster().QTE()->PlayQte(1, &fight.Enemy()));
        fight.Step(0.5f);
        EXPECT_FALSE(command.IsOpenAutoCombat());
        // The fight is already suspended here, so the wish to end it has to be kept until the
        // return, where nothing may start again.
        if (isEnded) command.StopAutoCombat();
        ASSERT_TRUE(fight.StepUntil([&] { return IsOver(fight) && !Man::Story()->IsRuning(); }, 12));
        EXPECT_EQ(command.IsOpenAutoCombat(), !isEnded);
    }
}

TEST(QTEBaseTest, ThePlayerBorrowsTheAnimationsOfTheRowUntilItsEnd) {
    Fight fight;
    Prepare(fight);
    fight.assets.Asset<engine::AnimatorController>(71, TestAssets::Soon);
    fight.Step(0.1f);
    const RoleAnimation& animation = fight.Caster().Animation();
    // Kept as a pointer, so the check at the end demands the very same controller and not just one
    // of the same name.
    const auto* const own = animation.CurrentController();
    ASSERT_TRUE(fight.Caster().QTE()->PlayQte(4, &fight.Enemy()));
    fight.Step(1.5f);
    EXPECT_EQ(animation.CurrentController()->Name(), "71");
    EXPECT_EQ(engine::Time::Scale(), 0.2f) << "its first step has begun";
    EXPECT_TRUE(fight.StepUntil([&] { return IsOver(fight); }, 12));
    EXPECT_EQ(animation.CurrentController(), own);
}
