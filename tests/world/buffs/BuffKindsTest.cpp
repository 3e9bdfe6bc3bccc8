/*
 * Checks what buffs do to those who carry them and to those around: harm shared, thrown back,
 * scaled or absorbed, roles held or dragged, slows bound to areas, overlays and healing. The
 * single tests build a Fight, register a row under a small number, apply it and step the clock
 * past the moments that matter. The TRIALS tables describe a buff by a BuffCase instead; its steps
 * are functions that take the Fight, and the helpers at the top either are such steps or return
 * them. A row is registered before its buff is applied, and most expected figures follow from the
 * numbers in that row.
 */
#include "common/framework/Man.h"
#include "engine/core/Node.h"
#include "engine/render/Renderer.h"
#include "media/effects/EffectManager.h"
#include "support/game/RoleChecks.h"
#include "support/game/Trials.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/buffs/BuffInfo.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/BuffAreas.h"
#include "world/roles/RoleAttribute.h"
#include "world/skills/RoleSkill.h"

using base::Vec3;

namespace {

// A bare field without braces, so that a case can add further fields behind it after a comma, as
// BuffMuiltyEffect does.
const std::string Glowing = R"("buffEffect1": 9101)";
const std::string Armour = R"("reserveValueArry": [)" + std::to_string(EnumComAttr_ARMOR) + "]";
// The cases with this row expect the first blow of Takes, the one struck with BuffCase::SkillID,
// to be treated unlike the other two, so the number here has to agree with that constant.
const std::string Listed = R"("reserveValueArry": [390])";

/// What a fixed harm of 100 comes to.
float Lost(Role& source, Role& target, int skillID = 0) {
    // Measured as the drop in HP and not as the harm sent, so whatever a buff adds, halves or
    // swallows on the way is in the result.
    const float before = target.HP();
    Fight::Strike(&source, target, 100, skillID);
    return before - target.HP();
}

/// From the source of the buff with its skill, from the same without, and from another one.
FightStep Takes(std::vector<float> expected) {
    // Captures by value, because the step runs long after Takes has returned and its parameter is
    // gone.
    return [=](Fight& fight) {
        Role& carrier = fight.Caster();
        // The braces fix the order of the three blows from left to right, which counts for shields
        // that wear out. With 130 to absorb, the first blow of 100 costs nothing, the second gets
        // 70 through, since 30 are left, and the third all 100.
        EXPECT_EQ((std::vector{Lost(fight.Enemy(), carrier, BuffCase::SkillID), Lost(fight.Enemy(), carrier),
                               Lost(fight.Enemy(1), carrier)}),
                  expected);
    };
}

FightStep Deals(float expected) {
    return [=](Fight& fight) { EXPECT_EQ(Lost(fight.Caster(), fight.Enemy(1)), expected); };
}

// Counts the live effects of the whole effect manager, not those of the carrier alone, so a case
// that uses this must not start others.
FightStep Shows(int effects) {
    return [=](Fight&) { EXPECT_EQ(Man::Effect()->LiveCount(), effects); };
}

FightStep EndsAt(Vec3 place) {
    return [=](Fight& fight) {
        // The place is put on the ground first, so the same numbers serve on flat and on hilly
        // ground.
        const auto isThere = [&] { return base::Distance(fight.Caster().Position(), fight.OnGround(place)) < 0.3f; };
        const float fall = fight.HasUnevenFrames() ? 0.5f : 0; // on a hillside he may still be falling
        EXPECT_TRUE(fight.StepUntil(isThere, fall)) << fight.Caster().Position().ToString();
    };
}

// Counts hits and not harm, on the first and on the second enemy, so a buff that strikes too often
// shows even where the sum would look right.
FightStep HasHit(int near, int far) {
    return [=](Fight& fight) {
        EXPECT_EQ(fight.HitsOn(fight.enemies[0]), near);
        EXPECT_EQ(fight.HitsOn(fight.enemies[1]), far);
    };
}

template<class State>
void IsHeldIn(Fight& fight) {
    // Some time has to pass before the state is looked at. The state machine and the flag are
    // checked apart, as a buff that sets one of them and not the other would leave the role half
    // held.
    fight.Step(0.2f);
    EXPECT_TRUE(fight.Caster().Behavior().IsState<State>());
    EXPECT_TRUE(fight.Caster().GetStateValue(RoleStateValue::Under_Control));
}

// 250 is the second value of the rows that use this step. Were a renewal added on top, the armour
// would come to 500.
void HasMoreArmour(Fight& fight) {
    BuffCase::Apply(fight); // renews it, and adds nothing
    EXPECT_EQ(fight.Caster().Attribute().GetAttrByIndex(EnumComAttr_ARMOR), 250);
}

float Speed(const Fight& fight) { return fight.Caster().Attribute().GetMoveSpeed(); }

} // namespace

// The blow reaches 3 ahead, so it can strike the enemy at 2 but not the one at 12, whose hits come
// through the bond alone. One more hit for each of them after each cast also shows that shared
// harm is not shared once again.
TEST(BuffKindsTest, TheBoundShareTheHarmOfEachCastOnce) {
    constexpr int Bond = 5, Blow = 40;
    Fight fight;
    Fight::AddBuff(Bond, "BuffBindTogether", {30});
    Fight::AddSkill(Blow, "SkillAreaAttack", R"("animationName": "attack", "attackRange": 3, "attackAngle": 90)");
    fight.LineUp(false, {{0, 0, 2}, {0, 0, 12}});
    // Without this the caster could cast by himself, and the hits would no longer match the count
    // of the loop.
    fight.Caster().AI().ActiveAI(false);
    fight.Caster().Skill()->AddNormalSkill(Blow);
    for (const auto& enemy : fight.enemies) Battle::AddBuff(BuffInfo(Bond, fight.Caster().Owner()), {enemy});
    for (int cast = 1; cast <= 2; ++cast) {
        EXPECT_TRUE(fight.Caster().Skill()->UseSkillByID(Blow, Vec3::Forward));
        // Long enough for the cast to end before the next one is asked for; the bond of 30 s
        // outlasts both.
        fight.Step(3);
        EXPECT_EQ(fight.HitsOn(fight.enemies[0]), cast);
        EXPECT_EQ(fight.HitsOn(fight.enemies[1]), cast) << "far beyond the blow itself";
    }
}

// Only the second enemy gets the buff. The third joins when he is struck, the first when his turn
// comes, and from then on each shares what the others suffer. When the buff is taken from the
// second enemy the sharing ends for all three: the last blow raises the third from 3 to 4 and
// leaves the others at 1 and 3.
TEST(BuffKindsTest, WhoeverIsStruckSharesTheBondForAsLongAsItLasts) {
    constexpr int Bond = 5;
    Fight fight;
    Fight::AddBuff(Bond, "BuffBindTogether", {30});
    fight.LineUp(false, {{0, 0, 2}, {0, 0, 12}, {0, 0, 22}});
    // The harm that each has taken after a blow of another skill at that one.
    int skill = 1;
    const auto strike = [&](std::size_t at) {
        // The number of the skill goes up with each blow, because a bond spreads just the first
        // hit of a use; a second blow under the same number would stay with the one it struck.
        Fight::Strike(fight.caster.Get(), fight.Enemy(at), 100, skill++);
        std::vector<int> hits;
        for (const auto& enemy : fight.enemies) hits.push_back(fight.HitsOn(enemy));
        return hits;
    };
    Battle::AddBuff(BuffInfo(Bond, fight.Caster().Owner()), {fight.enemies[1]});
    EXPECT_EQ(strike(2), (std::vector{0, 1, 1}));
    EXPECT_EQ(strike(1), (std::vector{0, 2, 2}));
    Fight::Strike(fight.caster.Get(), fight.Caster(), 100);
    EXPECT_EQ(strike(0), (std::vector{1, 3, 3}));
    EXPECT_EQ(fight.HitsOn(fight.caster), 1) << "what he does to himself binds nobody";
    Battle::RemoveBuff({fight.enemies[1]}, Bond);
    EXPECT_EQ(strike(2), (std::vector{1, 3, 4}));
}

// The BuffInfo here names no skill, so the harm has to be found without one. The harm of both
// roles is added up, since BuffHarmRound strikes the enemy beside the carrier while the other two
// scripts hurt the carrier himself.
TEST(BuffKindsTest, HarmThatComesFromNoSkillHurtsAllTheSame) {
    const std::pair<const char*, std::vector<float>> harmful[] = {{"BuffSkillHarm", {1, 2, 0.5f, 0}},
                                                                  {"BuffHarmRound", {1, 3, 0.6f, 0, 0.5f}},
                                                                  {"BuffHarmRound", {1, 3, 0.6f, 500, 0}},
                                                                  {"BuffLateExplode", {1, 0.5f, 3}}};
    for (const auto& [script, values] : harmful) {
        Fight fight;
        Fight::AddBuff(5, script, values);
        fight.LineUp(true, {{0, 0, 2}});
        Battle::AddBuff(BuffInfo(5, fight.Enemy().Owner()), {fight.caster});
        // Past the 1 s that these buffs last, so harm that comes with the end is counted too.
        fight.Step(1.2f);
        EXPECT_NEAR(fight.HarmOn(fight.caster) + fight.HarmOn(fight.enemies[0]), 500, 25) << script;
    }
}

// A blow of 100 sends back 100 * 0.5 + 10 = 60. Both roles wear the buff, so if that 60 were
// thrown back in its turn, the caster would take another 60 * 0.5 + 10 = 40 and stand at 140
// instead of 100.
TEST(BuffKindsTest, WhatIsThrownBackIsNotThrownBackAgain) {
    Fight fight;
    Fight::AddBuff(5, "BuffFanShang", {9, 0.5f, 10});
    fight.LineUp(false, {{0, 0, 2}, {0, 0, 4}});
    for (const auto& role : {fight.caster, fight.enemies[1]}) Battle::AddBuff(BuffInfo(5, role->Owner()), {role});
    Fight::Strike(&fight.Enemy(1), fight.Caster(), 100);
    EXPECT_EQ(fight.HarmOn(fight.caster), 100);
    EXPECT_EQ(fight.HarmOn(fight.enemies[1]), 60);
    // A blow from nobody and one from himself have no enemy to go back to. They must count once
    // each, which makes 100 + 200 = 300.
    Fight::Strike(nullptr, fight.Caster(), 100);
    Fight::Strike(fight.caster.Get(), fight.Caster(), 100);
    EXPECT_EQ(fight.HarmOn(fight.caster), 300);
}

// The long buff runs for 3 s. At 2 s it must still hold, so the shorter frost has not cut it off,
// and at 3.2 s it must be over, so the frost has not prolonged it either.
TEST(BuffKindsTest, AFrostAndADazeOutlastAShorterFrost) {
    constexpr int Short = 6;
    const std::pair<const char*, std::vector<float>> shorter[] = {{"BuffLateFrozen", {1, 0.5f, 0.5f}},
                                                                  {"BuffJuShiBingShuang", {1, -0.2f, 2, 1}}};
    for (const auto& [script, values] : shorter)
        for (const bool isFrost : {false, true}) {
            Fight fight;
            Fight::AddBuff(5, isFrost ? "BuffFrozen" : "BuffDaze", {3});
            Fight::AddBuff(Short, script, values);
            fight.LineUp(true, {{0, 0, 8}});
            fight.Step(0.1f);
            // The shorter frost comes once before the long buff and once after it, so that neither
            // order can replace or shorten the hold.
            for (const int buff : {Short, 5, Short})
                Battle::AddBuff(BuffInfo(buff, fight.Enemy().Owner()), {fight.caster});
            // A daze has to remain a Daze: if the shorter buff turned it into Frozen, he would
            // count as let go.
            const auto isHeld = [&] {
                const RoleBehaviour& behaviour = fight.Caster().Behavior();
                return isFrost ? behaviour.IsState<Frozen>() : behaviour.IsState<Daze>();
            };
            fight.Step(2);
            EXPECT_TRUE(isHeld()) << script;
            fight.Step(1.2f);
            EXPECT_FALSE(isHeld()) << script;
        }
}

// Runs each way of being held against each controlling buff, with the buff applied beforehand or
// only during the hold, in a fight of its own each time. Whoever took the role keeps it: its state
// and place stay as they were and the buff is not left running.
TEST(BuffKindsTest, NoBuffControlsWhomAFilmOrAStoryHas) {
    const std::pair<const char*, void (*)(Role&)> holders[] = {
        {"film", [](Role& role) { role.Behavior().Start<BeControledState>(); }},
        {"finisher", [](Role& role) { role.Behavior().Start<BeChuJue>(); }},
        {"story", [](Role& role) { role.SetStoryMod(true); }}};
    for (const auto& [holder, take] : holders)
        for (const bool isBefore : {true, false})
            for (const auto& [script, values] : std::initializer_list<std::pair<const char*, std::vector<float>>>{
                     {"BuffFrozen", {9}},
                     {"BuffDaze", {9}},
                     {"BuffCyclone", {9, 5, 6, 0, 0}},
                     {"BuffDragRole", {9, 6, 0, 0}},
                     {"BuffDragToTarget", {9, 0, 6, 0, 0, 9, 0}},
                     {"BuffLateFrozen", {9, 1, 0.5f}},
                     {"BuffJuShiBingShuang", {9, -0.2f, 3, 9}}}) {
                Fight fight;
                fight.LineUp(true, {{0, 0, 8}});
                std::vector<float> all = values;
                // Compares the text; comparing the bare pointers would ask whether both literals
                // lie at the same address.
                if (script == std::string_view("BuffDragToTarget")) {
                    // The values of a row are floats, which hold whole numbers exactly only up to
                    // 16,777,216, so the ID travels in two parts. An ID of 12345678 becomes 12
                    // here and 345678 in the last value.
                    all[1] = static_cast<float>(fight.Enemy().ID() / 1'000'000);
                    all[6] = static_cast<float>(fight.Enemy().ID() % 1'000'000);
                }
                Fight::AddBuff(5, script, all);
                fight.Step(0.1f);
                const auto apply = [&] { Battle::AddBuff(BuffInfo(5, fight.Enemy().Owner()), {fight.caster}); };
                if (isBefore) apply();
                fight.Step(0.2f);
                Role& role = fight.Caster();
                take(role);
                // State and place are noted after the role has been taken, because a buff applied
                // beforehand may already have moved him.
                const StateKind state = role.Behavior().CurrentStateType();
                const Vec3 place = role.Position();
                fight.Step(0.1f);
                // Three times, since BuffJuShiBingShuang freezes at the third application with the
                // 3 in its row; a single one would prove nothing for it.
                for (int count = 0; count < 3; ++count) apply();
                fight.Step(2);
                const std::string what = std::string(script) + (isBefore ? " before a " : " in a ") + holder;
                EXPECT_TRUE(role.Behavior().IsState(state)) << what;
                EXPECT_TRUE(IsAt(role, place, 0.15f)) << what;
                // The buffs are made for 9 s and little more than 2 s have passed, so a buff that
                // is gone was refused or removed and did not just run out.
                EXPECT_FALSE(role.Ele<RoleBuff>()->GetRunningBuffByID(5)) << what;
            }
}

TEST(BuffKindsTest, ALevelMayDazeWhomItHasMadeInvincible) {
    Fight fight;
    Fight::AddBuff(5, "BuffDaze", {3});
    fight.LineUp(true, {{0, 0, 8}});
    fight.Step(0.1f);
    fight.Caster().SetStatValueControl(true);
    // Goes straight to the RoleBuff of the role, where the other tests go through Battle::AddBuff.
    // After 2 s the daze of 3 s must still hold him.
    fight.Caster().Ele<RoleBuff>()->TryAddBuff(BuffInfo(5, fight.Enemy().Owner()));
    fight.Step(2);
    EXPECT_TRUE(fight.Caster().Behavior().IsState<Daze>());
}

// The buff raises the highest HP by 500 for 1 s. Curing 600 is more than that, so he is filled up
// to HP + 500 and no further; once the buff has run out, what lies above the old limit has to go.
TEST(BuffKindsTest, NobodyKeepsMoreHealthThanHeCanHaveAfterABuff) {
    Fight fight;
    Fight::AddBuff(5, "BuffAttChangeOnce", {1, 500},
                   R"("reserveValueArry": [)" + std::to_string(EnumComAttr_MAX_HP) + "]");
    fight.LineUp(true, {{0, 0, 8}});
    const auto put = [&] { Battle::AddBuff(BuffInfo(5, fight.Enemy().Owner()), {fight.caster}); };
    put();
    Battle::Cure(600, {fight.caster});
    put(); // renewing it takes nothing
    fight.Step(0.5f);
    EXPECT_EQ(fight.Caster().HP(), Fight::HP + 500);
    fight.Step(1);
    EXPECT_EQ(fight.Caster().HP(), Fight::HP);
}

// Both buffs lift the carrier and last 1 s. At 0.8 s he must hang in the air, at 1.3 s he must be
// down and idle, so the end of the buff has to undo the height as well as the animation.
TEST(BuffKindsTest, WhoeverIsLetGoStandsOnTheGroundAgain) {
    for (const char* script : {"BuffCyclone", "BuffDragToTarget"}) {
        Fight fight;
        fight.LineUp(true, {{0, 0, 3}});
        const std::uint32_t id = fight.Enemy().ID();
        // The two scripts read their values differently, so each gets a row of its own; the one
        // that drags towards a role again takes its ID in two parts, split at a million.
        if (script == std::string_view("BuffCyclone"))
            Fight::AddBuff(5, script, {1, 10, 0, 2, 0});
        else
            Fight::AddBuff(5, script,
                           {1, static_cast<float>(id / 1'000'000), 0, 2, 0, 50, static_cast<float>(id % 1'000'000)});
        fight.Step(0.1f);
        Battle::AddBuff(BuffInfo(5, fight.Enemy().Owner()), {fight.caster});
        fight.Step(0.8f);
        EXPECT_FALSE(fight.Caster().Animation().IsPlaying("idle"));
        EXPECT_GT(fight.Caster().Position().y, 1) << script;
        fight.Step(0.5f);
        EXPECT_TRUE(fight.Caster().Animation().IsPlaying("idle")) << script;
        EXPECT_NEAR(fight.Caster().Position().y, 0, 0.1f) << script;
        fight.TakeErrors();
    }
}

namespace {

/// Slows that stack as one, of 0.2 each.
struct Slows : Fight {
    enum { Kind = 5, Short = 5, OfArea = 6 };

    // Both rows have the same type, class and attribute, which makes them one kind. They differ in
    // the first value: 3 s for the short one, while 0 means that the slow has no end of its own
    // and stays until something takes it away.
    Slows() {
        const std::string row = R"("type": 5, "classType": 1, "reserveValueArry": [)" +
                                std::to_string(EnumComAttr_TARGET_MOVESPEEDRATE_REFIX) + "]";
        AddBuff(Short, "BuffAttChangeOnce", {3, 0.2f}, row);
        AddBuff(OfArea, "BuffAttChangeOnce", {0, 0.2f}, row);
        LineUp(true, {{0, 0, 8}, {0, 0, -8}});
        Step(0.1f);
        // Read before any buff is applied, as IsSlow measures against it.
        full_ = ::Speed(*this);
    }
    // Tells that some slow is left, not which one or how strong; tests that care about the
    // strength compare Speed themselves.
    bool IsSlow() const { return ::Speed(*this) < full_; }
    BuffInfo By(int enemy, int id) const { return BuffInfo(id, Enemy(static_cast<std::size_t>(enemy)).Owner()); }

private:
    float full_;
};

} // namespace

// The short slow would be over after 3 s. At 4 s he is still slow because of the area, and on
// leaving it he must be free at once, without a step in between.
TEST(BuffKindsTest, AShortSlowGoesWithTheAreaThatMadeItLast) {
    Slows fight;
    Battle::AddBuff(fight.By(0, Slows::Short), {fight.caster});
    EnterBuffArea(fight.By(1, Slows::OfArea), {fight.caster});
    fight.Step(4);
    EXPECT_TRUE(fight.IsSlow());
    LeaveBuffArea(fight.By(1, Slows::OfArea), {fight.caster});
    EXPECT_FALSE(fight.IsSlow());
}

// A stronger slow of 3 s pushes the endless one aside. Given by an area, the endless one has to
// return at its old strength when the short one is over; given as a plain buff, it is lost.
TEST(BuffKindsTest, AnEndlessSlowOutlastsAShortOneOnlyInItsArea) {
    for (const bool inArea : {false, true}) {
        Slows fight;
        const BuffInfo endless = fight.By(1, Slows::OfArea);
        inArea ? EnterBuffArea(endless, {fight.caster}) : Battle::AddBuff(endless, {fight.caster});
        fight.Step(1);
        const float slow = Speed(fight);
        BuffInfo stronger = fight.By(0, Slows::Short);
        // Corrects the value at index 1, which the row sets to 0.2, so that this slow outdoes the
        // endless one.
        stronger.AddCorrectValue(1, 0.5f);
        Battle::AddBuff(stronger, {fight.caster});
        EXPECT_LT(Speed(fight), slow);
        // Applied again to show that renewing the stronger slow does not lose the one that waits
        // behind it.
        Battle::AddBuff(stronger, {fight.caster});
        fight.Step(4);
        EXPECT_EQ(fight.IsSlow(), inArea);
        if (inArea) EXPECT_EQ(Speed(fight), slow);
        // Also called where he never entered an area; he must be at full speed either way.
        LeaveBuffArea(endless, {fight.caster});
        EXPECT_FALSE(fight.IsSlow());
    }
}

// The second area belongs to the same enemy in the first round and to another one in the second.
// Entering twice takes leaving twice, even where both areas have the same source.
TEST(BuffKindsTest, WhereAreasOverlapTheirBuffGoesWithTheLast) {
    for (const int second : {0, 1}) {
        Slows fight;
        EnterBuffArea(fight.By(0, Slows::OfArea), {fight.caster});
        EnterBuffArea(fight.By(second, Slows::OfArea), {fight.caster});
        LeaveBuffArea(fight.By(0, Slows::OfArea), {fight.caster});
        EXPECT_TRUE(fight.IsSlow());
        LeaveBuffArea(fight.By(second, Slows::OfArea), {fight.caster});
        EXPECT_FALSE(fight.IsSlow());
    }
}

// Both buffs put the same material over the body. The shorter one ends long before 3.5 s and must
// not take it away, as the other shows it for 4 s; at 5.5 s nobody does.
TEST(BuffKindsTest, AnOverlayLastsAsLongAsAnyBuffShowsIt) {
    constexpr int Ice = 9201;
    for (const char* first : {"BuffOneEffect", "BuffLateFrozen"}) {
        Fight fight;
        // The material has to exist under the number that the rows below give as buffRes1, so the
        // constant and the 9201 in their text belong together.
        fight.assets.Asset<engine::Material>(Ice);
        Fight::AddBuff(5, first, {1, 0.5f, 0.5f}, "", R"("buffRes1": 9201)");
        Fight::AddBuff(6, "BuffOneEffect", {4}, "", R"("buffRes1": 9201)");
        fight.LineUp(true, {{0, 0, 8}});
        fight.Step(0.1f);
        const auto shown = [&] {
            // The body has one material of its own, so more than one means that the overlay lies
            // on it.
            return fight.Caster().GetTrans()->AllBelow<engine::MeshRenderer>().at(0)->SharedMaterials().size() > 1;
        };
        // The longer one goes first, so that the shorter is the last to have set the overlay and
        // the first to leave.
        for (const int buff : {6, 5}) Battle::AddBuff(BuffInfo(buff, fight.Enemy().Owner()), {fight.caster});
        fight.Step(3.5f);
        EXPECT_TRUE(shown()) << first;
        fight.Step(2);
        EXPECT_FALSE(shown());
    }
}

// The steps given as play look at a buff while it works, those given as check at what it leaves
// behind, such as a death or a new place.
TRIALS(PlainBuffs, BuffCase{.script = "BuffOneEffect", .values = {1}, .look = Glowing, .play = Shows(1)},
       BuffCase{.script = "BuffMuiltyEffect",
                .values = {1},
                .look = Glowing + R"(, "bindLoopEffect": [9101, 9101], "bindType": [0, 0],
                 "bindPosOffset": [{}, {}], "bindAngleOffset": [{}, {}])",
                .play = Shows(2)}, // the first of them is shared with the main effect
       BuffCase{.script = "BuffAttChangeOnce", .values = {1, 250}, .row = Armour, .play = HasMoreArmour},
       BuffCase{.script = "BuffLoopEffect", .values = {1, 250}, .row = Armour, .look = Glowing, .play = HasMoreArmour},
       BuffCase{.script = "BuffHuaQian",
                .values = {1},
                .row = R"("elementType": 2, "negativeEffectType": 1)",
                .play =
                    [](Fight& fight) {
                        EXPECT_TRUE(fight.Caster().GetElementValue(ElementType::Fire));
                        EXPECT_TRUE(fight.Caster().GetStateValue(RoleStateValue::Under_Control));
                    }},
       BuffCase{.script = "BuffAutoDie", .values = {1}, .check = [](Fight& fight) {
                    // After his death the role itself may be gone, so the reference is tested
                    // before it is followed.
                    EXPECT_TRUE(!fight.caster || fight.caster->IsDead());
                }});

// The drags start from the origin, so the places in EndsAt are the whole way: 3 and 4 along x, and
// 6 towards the second enemy on the other side.
TRIALS(ControlBuffs, BuffCase{.script = "BuffFrozen", .values = {1}, .play = IsHeldIn<Frozen>},
       BuffCase{.script = "BuffDaze", .values = {1}, .look = Glowing, .play = IsHeldIn<Daze>},
       BuffCase{.script = "BuffCyclone", .values = {1, 5, 3, 0, 0}, .check = EndsAt({3, 0, 0})},
       BuffCase{.script = "BuffDragRole", .values = {1, 4, 0, 0}, .check = EndsAt({4, 0, 0})},
       BuffCase{.script = "BuffDragToTarget",
                .values = {1},
                .prepare =
                    [](Fight& fight) {
                        const std::uint32_t id = fight.Enemy(1).ID();
                        // The row needs the ID of a role, which is known only once the fight has
                        // been lined up, so it is registered here under the ID of the case, in
                        // place of the short one above.
                        Fight::AddBuff(
                            BuffCase::ID, "BuffDragToTarget",
                            {1, static_cast<float>(id / 1'000'000), 0, 0, 2, 20, static_cast<float>(id % 1'000'000)});
                    },
                .check = EndsAt({0, 0, -6})},
       BuffCase{.script = "BuffLateFrozen",
                .values = {3, 1, 0.5f},
                .look = Glowing,
                .play =
                    [](Fight& fight) {
                        const float full = Speed(fight);
                        fight.Step(0.9f);
                        // The slow grows to 0.5 within 1 s, so after 0.9 s about 1 - 0.5 * 0.9 =
                        // 0.55 of the speed is left. IsHeldIn then steps to 1.1 s, just past the
                        // moment when the frost sets in.
                        EXPECT_NEAR(Speed(fight) / full, 0.55f, 0.06f);
                        EXPECT_FALSE(fight.Caster().GetStateValue(RoleStateValue::Frozen));
                        IsHeldIn<Frozen>(fight);
                    }},
       BuffCase{.script = "BuffJuShiBingShuang", .values = {5, -0.2f, 3, 1}, .play = [](Fight& fight) {
                    // The buff is already on once at this point. The second application slows him
                    // further; the third, by the 3 in the row, freezes him and drops the slows, so
                    // his speed is above that of a single one. The frost lasts 1 s.
                    const float once = Speed(fight);
                    BuffCase::Apply(fight);
                    EXPECT_LT(Speed(fight), once);
                    BuffCase::Apply(fight);
                    IsHeldIn<Frozen>(fight);
                    EXPECT_GT(Speed(fight), once);
                    fight.Step(1);
                    EXPECT_FALSE(fight.Caster().GetStateValue(RoleStateValue::Frozen));
                }});

// All blows are of 100, so the figures are the factors of the rows: 1.5 gives 150, 0.5 gives 50,
// 0.25 gives 25. BuffAddControlRoleHarm doubles only with the negative effect in its row.
// BuffHarmAbility answers to the source of the buff and, with a skill as third value, to that
// skill alone. BuffIgnoreHarm refuses these blows with 3 and lets them through with 2.
TRIALS(HarmModifierBuffs, BuffCase{.script = "BuffHarmAdd", .values = {1, 1.5f}, .play = Deals(150)},
       BuffCase{.script = "BuffAddControlRoleHarm", .values = {1, 2}, .play = Deals(100)},
       BuffCase{.script = "BuffAddControlRoleHarm",
                .variant = "Suffering",
                .values = {1, 2},
                .row = R"("negativeEffectType": 2)",
                .play = Deals(200)},
       BuffCase{.script = "BuffHarmAbility", .values = {1, 0.5f}, .play = Takes({50, 50, 100})},
       BuffCase{
           .script = "BuffHarmAbility", .variant = "OneSkill", .values = {1, 2, 390}, .play = Takes({200, 100, 100})},
       BuffCase{.script = "BuffReduceCertainSkill", .values = {1, 0.25f}, .row = Listed, .play = Takes({25, 100, 100})},
       BuffCase{.script = "BuffCertainSkillHarm", .values = {1}, .row = Listed, .play = Takes({100, 0, 0})},
       BuffCase{.script = "BuffIgnorCertainSKill", .values = {1}, .row = Listed, .play = Takes({0, 100, 100})},
       BuffCase{.script = "BuffIgnoreHarm", .values = {1, 3}, .play = Takes({0, 0, 0})},
       BuffCase{.script = "BuffIgnoreHarm", .variant = "OfSkills", .values = {1, 2}, .play = Takes({100, 100, 100})});

// A shield of BuffLieYanZhiLi that still has strength at its end hits the enemy close by. One of
// 500 takes all three blows and hits once; one of 130 is used up by them and hits nobody.
TRIALS(ShieldBuffs,
       BuffCase{
           .script = "BuffShouBeiStrong", .values = {5, 2, 1, 0.5f}, .look = Glowing, .play = Takes({50, 50, 100})},
       BuffCase{.script = "BuffFuWenShouBeiStrong",
                .values = {2, 3, 2, 0.5f, 1, 3, 1, 0},
                .look = Glowing,
                .play =
                    [](Fight& fight) { // both wear them, and must not strike each other without end
                        BuffInfo rings(BuffCase::ID, base::ObjectRef(fight.enemies[0]));
                        rings._skillID = BuffCase::SkillID;
                        Battle::AddBuff(rings, {fight.enemies[0]});
                        // Two blows without a source set the rings off, yet the near enemy may be
                        // hit once and no more.
                        for (int i = 0; i < 2; ++i) Fight::Strike(nullptr, fight.Caster(), 100);
                    },
                .check = HasHit(1, 0)},
       BuffCase{.script = "BuffLieYanZhiLi",
                .variant = "UsedUp",
                .values = {5, 130, 1},
                .look = Glowing + R"(, "buffData5": 3)",
                .play = Takes({0, 70, 100}),
                .check = HasHit(0, 0)},
       BuffCase{.script = "BuffLieYanZhiLi",
                .values = {1, 500, 1},
                .look = Glowing + R"(, "buffData5": 3)",
                .play = Takes({0, 0, 0}),
                .check = HasHit(1, 0)},
       BuffCase{.script = "BuffLieYanZhiLi2",
                .values = {1, 500, 1, 0, 1},
                .look = R"("buffData5": 3)",
                .prepare = [](Fight&) { Fight::AddBuff(BuffDefine::DazzyBuff, "BuffDaze", {100}); },
                .check =
                    [](Fight& fight) {
                        // HasHit returns a step, which is called here at once. The daze registered
                        // in prepare lasts 100 s, so it cannot have run out by now.
                        HasHit(1, 0)(fight);
                        EXPECT_TRUE(fight.Enemy().Behavior().IsState<Daze>());
                    }});

// BuffCure gives 30 every 0.5 s for 1 s, so of the 100 lost 60 come back and 40 are missing; with
// an interval of 0 it gives nothing. BuffHarmRound with an interval of 0.4 s finds time for two
// hits in 1 s.
TRIALS(HealthBuffs,
       BuffCase{.script = "BuffSkillHarm",
                .values = {1, 0.3f, 0.1f, 1},
                .play = [](Fight& fight) { EXPECT_EQ(Speed(fight) * 2, fight.Enemy(1).Attribute().GetMoveSpeed()); },
                .check =
                    [](Fight& fight) {
                        EXPECT_EQ(fight.HitsOn(fight.caster), 4);
                        EXPECT_NEAR(fight.HarmOn(fight.caster), 400, 20);
                    }},
       BuffCase{.script = "BuffCure",
                .values = {1, 0.5f, 30},
                .prepare = [](Fight& fight) { Fight::Strike(nullptr, fight.Caster(), 100); },
                .check = [](Fight& fight) { EXPECT_EQ(fight.Caster().HP(), Fight::HP - 40); }},
       BuffCase{.script = "BuffCure",
                .variant = "WithoutInterval",
                .values = {1, 0, 30},
                .prepare = [](Fight& fight) { Fight::Strike(nullptr, fight.Caster(), 100); },
                .check = [](Fight& fight) { EXPECT_EQ(fight.Caster().HP(), Fight::HP - 100); }},
       BuffCase{.script = "BuffHarmRound", .values = {1, 3, 0.4f, 0, 1}, .check = HasHit(2, 0)},
       BuffCase{.script = "BuffGetHurtExplode",
                .values = {1, 3, 50, 500, 900, 10, 20, 30},
                .play =
                    [](Fight& fight) {
                        // The harm of 100 lies between the steps 50 and 500, which calls for the
                        // second of the harms 10, 20 and 30. It comes when the buff ends after 1
                        // s.
                        Fight::Strike(nullptr, fight.Caster(), 100);
                        fight.Step(1.1f);
                        EXPECT_NEAR(fight.HarmOn(fight.enemies[0]), 20, 1);
                    }},
       BuffCase{.script = "BuffLateExplode",
                .values = {1, 0.5f, 3},
                .look = Glowing,
                .check = [](Fight& fight) { EXPECT_NEAR(fight.HarmOn(fight.caster), 500, 25); }},
       BuffCase{.script = "BuffFanShang", .values = {1, 0.5f, 10}, .look = Glowing, .play = Shows(1)},
       BuffCase{.script = "BuffAttackXiXue",
                .values = {1, 0.25f},
                .play =
                    [](Fight& fight) {
                        // He has to be hurt first, or there would be nothing to heal: 100 lost,
                        // then a quarter of the 100 he deals comes back.
                        Fight::Strike(nullptr, fight.Caster(), 100);
                        Deals(100)(fight);
                        EXPECT_EQ(fight.Caster().HP(), Fight::HP - 75);
                    }},
       BuffCase{.script = "BuffBindTogether", .values = {1}, .play = [](Fight& fight) {
                    // Only the first hit of a use is spread.
                    for (int i = 0; i < 2; ++i) EXPECT_EQ(Lost(fight.Enemy(), fight.Enemy(1), 7), 100);
                    // The carrier stands by while the other enemy is struck twice under the same
                    // skill number, and shares one blow of the two.
                    EXPECT_EQ(fight.HarmOn(fight.caster), 100);
                }});
