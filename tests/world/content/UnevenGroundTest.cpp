/*
 * Builds hills, ramps, roofs and ledges and checks that blinks, summons, raised roles and arrows
 * come out at the right height. Unlike a fixture that is the fight, this one holds helpers alone,
 * and every case makes its own Fight, so ground and roles start afresh. The order within a case is
 * to make the Fight, then lay the ground, write the rows, place the roles and use the skill.
 * Expected heights are worked out from the same slopes and sizes that the floors are built with.
 */
#include "base/Format.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "support/game/Fight.h"
#include "support/game/RoleChecks.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/magic/MagicObjectConfig.h"

#include <gtest/gtest.h>

// Where skills put roles and send shots on uneven ground.

namespace {

using base::Ref;
using base::Vec3;

class UnevenGroundTest : public testing::Test {
protected:
    enum { ID = 301, Summon = 701, Arrow = 501 };
    // Passed to the blinks, which are used with no target.
    static constexpr const char* AnyWay = R"("targetType": 2)";

    // The position is the middle of the box, so its top lies half the height above it: a centre at
    // 2.5 with a size of 0.2 is walked on at 2.6. The slope is in degrees about the x axis, and a
    // negative one rises towards +z.
    static engine::Node& AddFloor(Vec3 centre, Vec3 size, float slope = 0) {
        engine::Node* floor = engine::Node::Create("floor");
        floor->SetLayer(static_cast<int>(engine::Layer::Ground));
        floor->SetPosition(centre);
        floor->SetEulerAngles({slope, 0, 0});
        floor->Add<engine::BoxCollider>()->SetSize(size);
        return *floor;
    }
    // Measured from the ground beneath where the role is now. Below zero it has sunk in.
    static float Above(const Fight& fight, const Role& role) {
        return role.Position().y - fight.GroundAt(role.Position());
    }
    // May contain null references and dead roles, which a caller that looks at more than the first
    // has to sort out.
    static std::vector<Ref<Role>> Called() { return Man::Roles()->FindRolesByStaticID(Summon); }
};

} // namespace

TEST_F(UnevenGroundTest, WhoeverBlinksOnAHillStandsOnIt) {
    for (int seed = 0; seed < 8; ++seed)
        for (const float yaw : {0.0f, 90.0f, 180.0f, 270.0f}) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", yaw " << yaw);
            Fight fight;
            fight.LayGround(seed);
            Fight::AddSkill(ID, "SkillMagicshanxian", R"("shanxianDis": 5)", AnyWay);
            Role& player = fight.SpawnPlayer({}, {.yaw = yaw});
            // Gives him time to settle on the hill before he blinks from it.
            fight.Step(0.1f);
            ASSERT_TRUE(Fight::Use(player, ID, nullptr));
            // The length is measured flat, as the height changes with the hill. No step comes
            // between the use and the checks, so the blink has to be complete, height included,
            // when Use returns.
            EXPECT_NEAR(Horizontal(player.Position()).Length(), 5, 0.01f);
            EXPECT_NEAR(Above(fight, player), 0, 0.1f);
        }
}

TEST_F(UnevenGroundTest, ABlinkLeadsToNoOtherStorey) {
    struct Case {
        const char* name;
        std::function<void()> build;
        Vec3 from;
        float height; // where he ends, 6 m ahead
    };
    const Case cases[] = {
        {"under a roof",
         [] {
             // The roof covers z = 4 to 8 with its top at 2.6. He ends beneath it and not on it,
             // whereas the terrace below, at 1.2, is climbed.
             AddFloor({0, 2.5f, 6}, {8, 0.2f, 4});
         },
         {},
         0},
        {"up a slope under a roof",
         [] {
             // Where he ends, at z = 6, the slope's top is 0.5 + 0.5 / cos 10°, about 1.0. The
             // roof runs parallel to it 3 m higher.
             AddFloor({0, 0.5f, 6}, {8, 1, 12}, -10);
             AddFloor({0, 3.5f, 6}, {8, 0.2f, 12}, -10);
         },
         {},
         1.0f},
        {"over a chasm",
         [] {
             // Two blocks with a gap from z = 2 to 4. The drop between them must not pull him
             // down, since he ends on the second.
             AddFloor({0, 1.5f, 0}, {8, 3, 4});
             AddFloor({0, 1.5f, 6}, {8, 3, 4});
         },
         {0, 3, 0},
         3},
        {"off an edge",
         [] {
             // The block ends at z = 2, so there is nothing but the ground 3 m below where he
             // arrives.
             AddFloor({0, 1.5f, 0}, {8, 3, 4});
         },
         {0, 3, 0},
         0},
        {"over a bump",
         [] {
             // The bump spans z = 2 to 4 and is behind him at 6, so it must not raise him.
             AddFloor({0, 0.2f, 3}, {8, 0.4f, 2});
         },
         {},
         0},
        {"onto a terrace",
         [] {
             AddFloor({0, 0.6f, 6}, {8, 1.2f, 4});
         },
         {},
         1.2f},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Fight fight;
        each.build();
        Fight::AddSkill(ID, "SkillMagicshanxian", R"("shanxianDis": 6)", AnyWay);
        Role& player = fight.SpawnPlayer(each.from);
        fight.Step(0.1f);
        ASSERT_TRUE(Fight::Use(player, ID, nullptr));
        // Too short for a fall of 3 m, which takes about 0.8 s. He who blinks off the edge has to
        // be put on the ground, not dropped from the old height.
        fight.Step(0.1f);
        EXPECT_NEAR(player.Position().z, 6, 0.02f);
        EXPECT_NEAR(player.Position().y, each.height, 0.1f);
    }
}

TEST_F(UnevenGroundTest, WhoeverIsCalledOnAHillStandsOnIt) {
    const std::pair<const char*, const char*> calls[] = {
        {"SkillJuLongHaoJiao", R"("callCount": 4, "dragonID": 701, "dragonLifetime": 5, "attackRange": [5])"},
        {"SkillSiWangQiShi",
         R"("totalTime": 5, "fireTime": 0.1, "monsterNums": 4, "monsterId": 701, "distance": 5, "delayTime": 0.1)"},
        {"SkillWangZheShiJieSiShen",
         R"("roleID": 701, "roleRadius": 0.5, "roleNum": 5, "fireTime": 0.1, "distance": 5)"},
        {"SkillSWLZZhaoHuan", R"("callMonsterID": [701], "callMonsterAmount": [4], "attackRange": [5])"},
        {"SkillBingJingYongCu", R"("monsterID": 701, "distance": 1, "totalTime": 1, "intervalTime": 0.5)"},
    };
    for (int seed = 0; seed < 4; ++seed)
        for (const auto& [script, row] : calls) {
            SCOPED_TRACE(testing::Message() << script << ", seed " << seed);
            Fight fight;
            fight.LayGround(seed);
            fight.AddRoleRow({.hp = 500}, Summon);
            Fight::AddSkill(ID, script, Fight::Stages(1, 1, row),
                            R"("attValue": [1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 4, 1])");
            fight.LineUp(false, {{0, 0, 5}});
            fight.Enemy().SetGroup(GroupType::Neutral);
            ASSERT_TRUE(Fight::Use(fight.Caster(), ID, &fight.Enemy()));
            ASSERT_TRUE(fight.StepUntil([] { return !Called().empty(); }, 2));
            // Looks at every frame, as some rows call several roles one after another and they may
            // move once they are there. Only sinking in by more than 0.2 m counts; coming down
            // from above is allowed.
            for (int frames = 0; frames < 60; ++frames, fight.Step())
                for (const auto& role : Called())
                    if (role && !role->IsDead()) ASSERT_GT(Above(fight, *role), -0.2f) << role->Position().z;
        }
}

TEST_F(UnevenGroundTest, WhoeverIsRaisedComesAMetreAboveHisHealerButNotIntoTheHill) {
    // The same as the attackRange in the row, which is how far from the healer the dead man is
    // put.
    constexpr float Reach = 5;
    for (const float slope : {0.0f, -5.0f, -30.0f, 30.0f}) {
        SCOPED_TRACE(slope);
        Fight fight;
        // Takes the flat ground far out of the way, so that the tilted floor is the one that
        // counts.
        engine::Node::Find("ground")->SetPosition({0, -60, 0});
        AddFloor({0, -0.5f, 0}, {80, 1, 80}, slope);
        // How much higher the hill is at that distance: about 0.44 at -5 degrees, 2.89 at -30 and
        // -2.89 at 30.
        const float rise = Reach * -std::tan(slope * base::DegToRad);
        Fight::AddSkill(ID, "SkillFuHuo",
                        Fight::Stages(1, 1, R"("radius": 9, "HPper": 0.5, "delayTime": 0.3, "attackRange": [5])"));
        fight.LineUp(false, {{18, 0, 0}});
        Role& dead = fight.AddMonster({-5, 0, 0});
        fight.Step(0.1f);
        dead.Die();
        ASSERT_TRUE(Fight::Use(fight.Caster(), ID, nullptr));
        ASSERT_TRUE(fight.StepUntil([&] { return !dead.IsDead(); }, 2));
        const float height = dead.Position().y - fight.Caster().Position().y;
        // One metre above the healer, yet neither below the hill nor more than a metre over it.
        // Level and at -5 degrees this gives 1, at -30 it gives 2.89, because the hill is higher
        // than a metre there, and at 30 it gives -1.89, a metre above the falling ground.
        EXPECT_NEAR(height, std::clamp(1.0f, rise, rise + 1), 0.25f);
    }
}

TEST_F(UnevenGroundTest, ThoseWhomItsRowPutsOnABalconyOrBelowItStayThere) {
    for (const float from : {0.0f, 4.0f})
        for (const Vec3 place : {Vec3{0, 4, 6}, Vec3{0, 0, 6}}) {
            SCOPED_TRACE(testing::Message() << from << " to " << place.y);
            Fight fight;
            AddFloor({0, 2, -3}, {8, 0.2f, 11}, -23); // the ramp to it
            AddFloor({0, 3.9f, 6}, {8, 0.2f, 8});
            fight.AddRoleRow({}, Summon);
            Fight::AddSkill(
                ID, "SkillMonsterZhaoHuan",
                Fight::Stages(
                    1, 1, base::Format(R"("callID": 701, "callPos": [[0, {0}, 6]], "callAngle": [{{}}])", place.y)));
            fight.LineUp(false, {{20, 0, 0}});
            // Short of the ramp on the ground, or up on the balcony. The height of the caller must
            // not decide on which storey the summon appears.
            fight.Caster().SetPosition(from == 0 ? Vec3{0, 0, -10} : Vec3{0, 4, 3});
            ASSERT_TRUE(Fight::Use(fight.Caster(), ID, &fight.Enemy()));
            ASSERT_TRUE(fight.StepUntil([] { return !Called().empty(); }, 2));
            EXPECT_NEAR(Called().front()->Position().y, place.y, 0.05f);
        }
}

TEST_F(UnevenGroundTest, ArrowsRiseAndFallWithTheGround) {
    constexpr float Reach = 6;
    const std::pair<const char*, std::string> shots[] = {
        {"SkillFireBulletOnce", R"("animationName": "attack", "bulletID": 501)"},
        {"SkillFireBulletMultiple",
         Fight::Stages(1, 1, R"("fireBulletID": [501], "fireBulletTime": [0.3], "firePointType": [0],
             "posOffset": [{}], "fireAngleOffset": [0])")}};
    enum { Standing, OnFourFeet, ThrownUp, Flying };
    for (const auto& [script, row] : shots)
        for (const float slope : {0.0f, -20.0f, 20.0f})
            for (const int how : {Standing, OnFourFeet, ThrownUp, Flying}) {
                SCOPED_TRACE(testing::Message() << script << ", slope " << slope << ", how " << how);
                Fight fight;
                engine::Node::Find("ground")->SetPosition({0, -60, 0});
                AddFloor({0, -0.5f, 0}, {80, 1, 80}, slope);
                // A point on the slope at z, 0.1 above it so that nobody starts inside the floor.
                // At -20 degrees and z = 6 that is 2.18 + 0.1.
                const auto at = [&](float z) { return Vec3{0, z * -std::tan(slope * base::DegToRad) + 0.1f, z}; };
                Fight::AddScript<MagicObjectConfig>(Arrow, "MagicFlashBullet", R"("bulletID": 9101, "moveSpeed": 20,
                    "maxMoveLength": 15, "radiusuCorrect": 0.1, "hitTargetDestroy": true, "hitWallDestroy": true)");
                Fight::AddSkill(ID, script, row);
                // The flag is set on the model before the archer who may use it is added.
                fight.AddModel(Arena::OtherModel)->Get<RoleModelInfo>()->Is4FootAnimal = true;
                Role& archer = fight.AddPlayer(at(0), how == OnFourFeet ? R"("mModel": 9002)" : "");
                Role &target = fight.AddMonster(at(Reach)), &behind = fight.AddMonster(at(Reach + 3));
                fight.Step(1);
                // Gravity goes first, or he would come down again from the 4 m he is lifted by.
                if (how == Flying) target.Motion().SetUseGravity(false);
                if (how == Flying) target.SetPosition(at(Reach) + Vec3::Up * 4);
                ASSERT_TRUE(Fight::Use(archer, ID, &target));
                // Thrown up after the shot has been ordered, so an arrow that followed him into
                // the air would miss the one behind.
                if (how == ThrownUp) target.Motion().AddFlyForceSpeed({0, 15, 0}, 25, 0);
                fight.Step(1);
                // HitsOn gives a number, and true compares as 1: where a hit is expected, a second
                // one fails as well.
                EXPECT_EQ(fight.HitsOn(&target), how == Standing || how == OnFourFeet);
                // Whoever stands behind is reached only if the arrow passes the target, since a
                // hit destroys it. For a flying target this is expected on level ground and not on
                // the slopes.
                EXPECT_EQ(fight.HitsOn(&behind), how == ThrownUp || (how == Flying && slope == 0));
            }
}

TEST_F(UnevenGroundTest, ArrowsHitWhoStandsOnTheVeryEdgeOfALedge) {
    constexpr float High = 3, Edge = 5, Foot = 0.3f; // beyond the edge
    for (const bool up : {true, false}) {
        SCOPED_TRACE(up);
        Fight fight;
        // The block reaches from z = 5 to 25 and is 3 m high.
        AddFloor({0, High / 2, Edge + 10}, {20, High, 20}, 0);
        Fight::AddScript<MagicObjectConfig>(Arrow, "MagicFlashBullet", R"("bulletID": 9101, "moveSpeed": 20,
            "maxMoveLength": 15, "radiusuCorrect": 0.1, "hitTargetDestroy": true, "hitWallDestroy": true)");
        Fight::AddSkill(ID, "SkillFireBulletOnce",
                        R"("animationName": "attack", "bulletID": 501, "firePos": {"_y": 1})");
        // The upper one has his middle at z = 4.7, 0.3 m out over the drop, so he is held up by
        // the rest of his width.
        const Vec3 below{0, 0, 1}, above{0, High, Edge - Foot};
        Role &archer = fight.AddPlayer(up ? below : above), &target = fight.AddMonster(up ? above : below);
        fight.Step(0.5f);
        // Had he slipped off in the half second, the shot would no longer test the edge.
        ASSERT_GT((up ? target : archer).Position().y, High - 0.3f);
        archer.LookAt(target.Position());
        ASSERT_TRUE(Fight::Use(archer, ID, &target));
        fight.Step(1);
        // The arrow is destroyed by walls, so a hit shows that it got past the edge, from below as
        // well as from above.
        EXPECT_EQ(fight.HitsOn(&target), 1);
    }
}
