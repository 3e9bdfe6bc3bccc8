/*
 * Plays boss quick time events with a player and a monster in an Arena, once for each script in
 * the list at the end. The fixture writes two table rows for the event kind that the script names:
 * row 1 has a camera rig that the fixture provides, row 2 one that it does not. The tests start a
 * row with PlayQte, then answer its prompts by simulated touches, leave them alone or break the
 * event off, and use ExpectAllIsBack to demand that player, camera, input and time are as before.
 * Progress is read from the text of the events heard, which Count gathers over the whole test.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/assets/Json.h"
#include "engine/core/Time.h"
#include "engine/device/Input.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/paths/GoPathConfig.h"
#include "support/game/Arena.h"
#include "support/game/HeardEvents.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/input/InputManager.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/story/StoryManager.h"

using base::Vec2;

namespace {

struct Script {
    std::string name;
    std::string answers; // to its prompts: the swipes L, R, U and D, one tap O, and taps T until the prompt closes
    float endsAt = 7;    // the player's x
    // Text that the log must contain once the event has been answered; null skips the check.
    const char* tapLog = nullptr;
};

class BossQTEs : public testing::TestWithParam<Script> {
protected:
    static constexpr int Rig = 600;

    BossQTEs() {
        engine::Node::Create("Camera001", arena.assets.Template(Rig, "rig", TestAssets::Soon));
        AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 0}]})");
        AddRow(1, Rig);
        AddRow(2, 404);
        player = &arena.SpawnPlayer();
        boss = &arena.SpawnMonster({0, 0, 3});
        camera.SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, true);
        arena.Step(0.1f);
    }
    /// One text for all kinds: each takes the members that it has.
    void AddRow(int id, int rig) {
        // Values are offered under many member names, and the registered fields of the config
        // class decide which of them enter the row. A kind without a `clip7`, say, simply drops
        // that offer, so a new member needs only one more offer here.
        engine::Json row = {{"ID", id}, {"scriptType", GetParam().name}};
        const auto offer = [&](const std::string& name, const engine::Json& value) { offered_[name] = value; };
        for (const std::string step :
             {"stepStart", "stepStart1", "start1", "step1", "step2", "step3", "step4", "step5", "step6", "preStep4"}) {
            offer(step + "Clip", "attack");
            offer(step + "SlowFactor", 0.5);
            offer(step + "SlowTime", 1);
        }
        for (const char* clip : {"clipLeft1", "clipRight1", "clipLeft2", "clipRight2", "clip4"}) offer(clip, "attack");
        for (const char* clip : {"clipHuxi1", "clipHuxi2", "clip7"}) offer(clip, "shouji");
        offer("clip5", "qishen");
        for (const char* count : {"step2TouchCount", "step5TouchCount", "touchCount1", "touchCount2"}) offer(count, 2);
        for (const char* name : {"cameraID", "cameraID1", "cameraID2"}) offer(name, rig);
        for (const char* name : {"endRolePosition", "endPosition"}) offer(name, {{"_x", 7}});
        offer("timeScale4", 0.5);
        // Runs once per AddRow, so rows 1 and 2 each name a role row of their own.
        offer("monsterID", arena.AddRoleRow({.row = R"("mModel": 9002)"}));
        const std::string rowClass = GetParam().name + "ConfigItem";
        for (const auto& field : base::ClassRegistry::Find(rowClass)->Fields())
            if (offered_.contains(std::string(field.name)))
                row[std::string(field.name)] = offered_[std::string(field.name)];
        row["class"] = rowClass;
        // EndsWhenSomethingElseTakesThePlayer counts the Stage events that this message causes, to
        // see that an event ends exactly once.
        row["endMsg"] = "Stage(7)";
        AddToTable<QTEConfig>(engine::Json{{"data", {{std::to_string(id), row}}}}.dump());
    }

    // A swipe goes 150 and then 300 pixels along the unit vector `way`, with a step after each
    // move so that the game sees them one by one. A zero vector sends no move at all and is
    // therefore a tap.
    void Touch(Vec2 way) {
        const Vec2 from{600, 350};
        engine::Input::Get().TouchDown(0, from);
        arena.Step();
        for (const float share : {0.5f, 1.0f}) {
            if (way != Vec2()) engine::Input::Get().TouchMove(0, from + way * (300 * share));
            arena.Step();
        }
        engine::Input::Get().TouchUp(0, from + way * 300);
        arena.Step(0.04f);
    }
    // Adds what has been heard to heard_ and counts in the whole text, so results cover the test
    // from its start and not just the time since the last call. Splitting at the searched text
    // gives one piece more than there are matches: two matches make three pieces, hence the minus
    // one.
    int Count(const std::string& event) {
        heard_ += events.Take() + " ";
        return static_cast<int>(base::Split(heard_, event).size()) - 1;
    }
    int Successes() { return Count("169("); }
    bool IsOver() const { return !player->QTE()->IsQting(); }
    // Steps 4 s first, so whatever the event still has to undo may take that long. The event must
    // be over by then, either by itself or through Stop.
    void ExpectAllIsBack() {
        arena.Step(4);
        EXPECT_TRUE(IsOver());
        EXPECT_EQ(engine::Time::Scale(), 1);
        EXPECT_TRUE(Man::Input()->IsInputEnabled());
        EXPECT_FALSE(player->GetStateValue(RoleStateValue::Invincible));
        EXPECT_TRUE(camera.IsInState(Engine::Camera::CAMERA_STATE::FOLLOW_ONE));
        EXPECT_EQ(camera.CameraFatherTrans()->Parent(), camera.CameraWaggle());
        EXPECT_EQ(player->Body().RoleTrans()->Parent(), Man::Roles()->RoleRoot());
    }

    // Must stay the first member: members are initialized in the order of declaration, and
    // `camera` below dereferences the current camera as soon as its turn comes.
    Arena arena;
    HeardEvents events;
    Engine::Camera::GameCamera& camera = *CamerasManager::Current();
    // An event or a test may remove the boss, which is why some places ask whether the reference
    // still holds before they use it.
    base::Ref<Role> player, boss;

private:
    engine::Json offered_;
    std::string heard_;
};

} // namespace

TEST_P(BossQTEs, IsAnswered) {
    const std::map<char, Vec2> ways{{'L', {-1, 0}}, {'R', {1, 0}}, {'U', {0, 1}}, {'D', {0, -1}}, {'O', {}}, {'T', {}}};
    ASSERT_TRUE(player->QTE()->PlayQte(1, boss.Get()));
    const base::LogRecorder log;
    // Starts at 1 because the screen's own `,true,` is heard as well. With "DTR" the first answer
    // waits for a second match and must bring the successes to 1, the next waits for a third and
    // must bring them to 2.
    int prompts = 1; // the screen that holds them
    for (const char answer : GetParam().answers) {
        ASSERT_TRUE(arena.StepUntil([&] { return Count(",true,") > prompts; }));
        // O and T are the same touch and differ only here: T repeats up to 100 times until the
        // success is heard, while the others get a single try.
        for (int tries = 0; tries < (answer == 'T' ? 100 : 1) && Successes() < prompts; ++tries) Touch(ways.at(answer));
        ASSERT_EQ(Successes(), prompts++) << answer;
    }
    ASSERT_TRUE(arena.StepUntil([&] { return IsOver(); }));
    EXPECT_NEAR(player->Position().x, GetParam().endsAt, 0.01f);
    if (const char* line = GetParam().tapLog) {
        EXPECT_TRUE(log.Contains(line));
    }
    ExpectAllIsBack();
    // The level takes it away on the message.
    const bool staysProtected = GetParam().name.starts_with("QTEBoss100") && GetParam().name != "QTEBoss1004";
    // The boss may be gone by now, which counts as unprotected. The prefix covers QTEBoss1000 to
    // QTEBoss1004 but not QTEBoss10106, so with 1004 excepted four kinds leave the boss
    // invincible.
    EXPECT_EQ(boss && boss->GetStateValue(RoleStateValue::Invincible), staysProtected);
    EXPECT_EQ(boss && boss->Behavior().IsState<BeControledState>(), GetParam().name == "QTEBoss1002");
}

TEST_P(BossQTEs, IsLeftUnanswered) {
    player->QTE()->PlayQte(1, boss.Get());
    const bool waitsForTaps = GetParam().name == "QTEBoss1002";
    EXPECT_NE(arena.StepUntil([&] { return IsOver(); }, 30), waitsForTaps);
    // Without touches a prompt marked O still ends in a success, so "RDOLTD" yields one and the
    // scripts without an O yield none.
    EXPECT_EQ(Successes(), std::ranges::count(GetParam().answers, 'O'));
    player->QTE()->Stop();
    ExpectAllIsBack();
}

TEST_P(BossQTEs, IsStoppedInTheMiddle) {
    for (const float seconds : {0.0f, 0.5f, 1.5f, 2.5f, 4.2f}) {
        SCOPED_TRACE(seconds);
        // A new boss for each round, since the one before may have been left invincible or
        // removed.
        boss = &arena.SpawnMonster({0, 0, 3});
        ASSERT_TRUE(player->QTE()->PlayQte(1, boss.Get()));
        arena.Step(seconds);
        player->QTE()->Stop();
        ExpectAllIsBack();
    }
}

TEST_P(BossQTEs, EndsWhenItsCameraFailsOrItsMonsterGoes) {
    // Row 2 asks for rig 404, which has no template here. The second half uses the working row 1
    // and takes the monster away in the middle instead.
    ASSERT_TRUE(player->QTE()->PlayQte(2, boss.Get()));
    arena.Step(2.5f);
    if (boss) boss->Destroy();
    arena.Step(3);
    ExpectAllIsBack();
    boss = &arena.SpawnMonster({0, 0, 3});
    ASSERT_TRUE(player->QTE()->PlayQte(1, boss.Get()));
    arena.Step(2.5f);
    boss->Destroy();
    arena.Step(3);
    ExpectAllIsBack();
}

TEST_P(BossQTEs, BuriesNobodyWhoComesFromACorpse) {
    Role& mount = arena.SpawnMonster({0, 0, -3});
    mount.Die();
    // The player hangs on a dead mount when the event starts, so the parent to return to is a
    // corpse. ExpectAllIsBack requires the common role root instead, and gravity, switched off
    // above as for a rider, must be on again.
    mount.Body().AttachRole(*player, CHILD_EFFECT_POINT::TOP, {}, {});
    player->Motion().SetUseGravity(false);
    ASSERT_TRUE(player->QTE()->PlayQte(1, boss.Get()));
    arena.Step(8);
    player->QTE()->Stop();
    ExpectAllIsBack();
    EXPECT_TRUE(player->Motion().UseGravity());
}

TEST_P(BossQTEs, EndsWhenSomethingElseTakesThePlayer) {
    const std::pair<const char*, std::function<void()>> takers[]{
        {"daze", [&] { player->Behavior().Start<Daze>(); }},
        {"frost", [&] { player->Behavior().Start<Frozen>(); }},
        {"clip", [&] { player->Animation().PlayAnimation("shouji", {}); }},
        {"death", [&] { player->Die(); }},
        {"story", [] { Man::Story()->StartStory(404); }}};
    int endings = 0;
    Man::Event().Register(EventDefine::Stage, [&](EventDefine, const base::VariantList&) { ++endings; });
    for (const auto& [name, take] : takers)
        for (const float seconds : {0.0f, 0.5f, 1.5f, 2.5f, 4.2f}) {
            if (name == std::string("clip") && seconds < 1.5f) continue; // none of its own plays yet
            SCOPED_TRACE(testing::Message() << name << " after " << seconds << " s");
            boss = &arena.SpawnMonster({0, 0, 3});
            ASSERT_TRUE(player->QTE()->PlayQte(1, boss.Get()));
            arena.Step(seconds);
            take();
            arena.Step(0.1f);
            EXPECT_TRUE(IsOver());
            // Exactly one end message per interrupted event; the exchange also resets the count
            // for the next round.
            EXPECT_EQ(std::exchange(endings, 0), 1);
            EXPECT_EQ(player->Behavior().IsState<Daze>(), name == std::string("daze"));
            arena.Step(1);
            if (player->IsDead()) {
                EXPECT_TRUE(player->Behavior().IsState<HitDownDeath>());
                player->Resurrection();
            }
            // Clears the state that the taker has started, so that the next of the 23 combinations
            // begins with a free player.
            player->Behavior().Stop(true);
            ExpectAllIsBack();
        }
}

INSTANTIATE_TEST_SUITE_P(Each, BossQTEs,
                         testing::Values(Script{"QTEBoss1000", "DTR", 7, "client step2"},
                                         Script{"QTEBoss1001", "RLRLR"}, Script{"QTEBoss1002", "LDLT"},
                                         Script{"QTEBoss1003", "RDOLTD"}, Script{"QTEBoss1004", "URUD"},
                                         Script{"QTEBoss10106", "RLRUT"}, Script{"QTETiankong", "RLR", 0},
                                         Script{"QTESiWangLingZhu1", "RRLD"}),
                         [](const auto& info) { return info.param.name; });
