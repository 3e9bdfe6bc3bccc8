/*
 * Throws random actions at eight monsters for 1200 frames and checks that none is left broken.
 * Strike picks a slot: an empty one gets a new monster, a filled one goes to Meddle. Listeners and
 * callbacks call Strike again, so actions also land in the middle of others, up to three deep.
 * Afterwards the storm is switched off, deaths are given time to end, and both the survivors and
 * eight new monsters are checked for leftovers. The seed is the test's parameter, so a failing run
 * can be repeated.
 */
#include "base/Log.h"
#include "base/Random.h"
#include "common/framework/Man.h"
#include "support/game/Arena.h"
#include "support/game/RoleChecks.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/HitStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/roles/RoleDataElement.h"

using base::Random;
using base::Ref;
using base::Vec3;

namespace {

/// Does anything to any of its roles, also from inside what they tell and call back.
class Storm : public Arena {
public:
    std::vector<Ref<Role>> roles{8};
    // Once false, the listeners still attached to living roles do nothing, so the checks after the
    // storm stay undisturbed.
    bool isRaging = true;

    Storm() {
        AddModel(77, TestAssets::Soon);
        AddWall({6, 0, 0}, 1, 8);
        SpawnPlayer({-15, 0, -15});
    }
    void Strike() {
        // Lets depths 0, 1 and 2 through and so ends the recursion; the callbacks in Meddle have
        // no limit of their own.
        if (!isRaging || depth_ > 2) return;
        ++depth_;
        Ref<Role>& slot = roles[static_cast<std::size_t>(Random::Range(0, 8))];
        slot ? Meddle(*slot) : Spawn(slot);
        --depth_;
    }

private:
    // The braces fix the order of the two draws, x before z, which a seed needs to give the same
    // storm again.
    static Vec3 Place() { return {Random::Range(-5.f, 5.f), 0, Random::Range(-5.f, 5.f)}; }
    void Sometimes() {
        if (Random::Value() < 0.3f) Strike();
    }
    void Spawn(Ref<Role>& slot) {
        slot = &SpawnMonster(Place());
        for (const EventNotify type :
             {EventNotify::Death, EventNotify::Destroy, EventNotify::UpdateBody, EventNotify::ModelChange})
            slot->AddEvent(type, [this](EventNotify, Role&, const RoleEventParam*) { Sometimes(); });
        slot->Behavior().OnStateChange.Add([this](StateKind, StateKind) { Sometimes(); });
    }
    void Meddle(Role& role) {
        RoleBehaviour& machine = role.Behavior();
        const float distance = Random::Range(0, 3) * 1.5f;
        // One time in ten the direction has no length, and the distance above is 0, 1.5 or 3, so
        // the states must cope with a push that leads nowhere.
        const Vec3 way = Random::Value() < 0.1f ? Vec3() : Place().Normalized();
        const CallBack again = [this] { Strike(); };
        switch (Random::Range(0, 16)) {
        case 0:
            machine.Start<HitBack>(HitBack::CreatParam(distance, way));
            break;
        case 1:
            machine.Start<HitDown>(HitDown::CreatParam(distance, way));
            break;
        case 2:
            machine.Start<HitFly>(HitFly::CreatParam(distance, way, Random::Range(0, 3)));
            break;
        case 3:
            machine.Start<HitUp>(HitUp::CreatParam(distance, way));
            break;
        case 4:
            machine.Start<Daze>();
            break;
        case 5:
            machine.Start<Frozen>();
            break;
        case 6:
            machine.Start(again, base::ClassOf<LayDownUp>());
            break;
        case 7:
            machine.Start(again, base::ClassOf<RunToPoint>(), RunToPoint::CreatParam(Place()));
            break;
        case 8:
            // The target may be an empty slot or the role itself.
            machine.Start<RunToTarget>(RunToTarget::CreatParam(roles.front()));
            break;
        case 9:
            machine.Start<RotateBySpeed>(RotateBySpeed::CreatParam(way, nullptr));
            break;
        case 10:
            machine.Stop(false);
            break;
        case 11:
            role.ChangeBody(Random::Value() < 0.5f ? 77 : OtherModel, [this](auto&&...) { Strike(); });
            break;
        case 12:
            role.RecoverOldBody();
            break;
        case 13:
            role.Body().ScaleBody(Random::Range(0.5f, 2.f), 0.2f);
            break;
        case 14:
            role.Die(DieInfo(static_cast<DieType>(Random::Range(0, 7)), 0, way * 5, false));
            break;
        default:
            role.Destroy();
        }
    }

    int depth_ = 0;
};

} // namespace

class RoleStorm : public testing::TestWithParam<int> {};

TEST_P(RoleStorm, LeavesEveryRoleWhole) {
    Storm storm;
    base::LogRecorder log;
    Random::Seed(static_cast<std::uint64_t>(GetParam()));
    for (int frame = 0; frame < 1200; ++frame) {
        storm.Strike();
        storm.Step();
        // A NaN in the position fails too, as no comparison with it is true.
        for (const Ref<Role>& role : storm.roles)
            if (role)
                ASSERT_TRUE(role->Position().Length() < 150 && std::isfinite(role->RotationEuler().Length())) << frame;
    }
    storm.isRaging = false;
    storm.Step(6);
    for (const Ref<Role>& role : storm.roles) {
        if (!role) continue;
        EXPECT_FALSE(role->IsDead()) << "every death has ended";
        // Ending the current state must take back the counters it set; one still set after that
        // was left by something earlier.
        role->Behavior().Stop(false);
        EXPECT_EQ(SetCounters(*role), "");
    }

    Man::Roles()->ClearRole();
    for (int i = 0; i < 8; ++i) {
        // The places run from z = -12 to 16 in steps of 4, so the pushes of 2 along x do not make
        // neighbours meet.
        const Vec3 place{-8, 0, static_cast<float>(i) * 4 - 12};
        Monster& role = storm.SpawnMonster(place);
        storm.Step(0.1f);
        EXPECT_TRUE(IsAt(role, place));
        EXPECT_EQ(SetCounters(role), "");
        EXPECT_TRUE(role.IsTargetAvailable() && role.Motion().UseGravity() && !role.Motion().IsFly());
        EXPECT_EQ(role.GetTrans()->LocalScale(), Vec3::One);
        EXPECT_FLOAT_EQ(role.GetTargetRadius(), Arena::Radius);
        role.Behavior().Start<HitBack>(HitBack::CreatParam(2, -Vec3::Right));
        storm.Step(1.1f);
        EXPECT_TRUE(IsAt(role, place - Vec3::Right * 2, 0.3f));
    }
    for (const base::LogEntry& entry : log.Entries())
        EXPECT_TRUE(entry.type != base::LogType::Exception && entry.type != base::LogType::Error) << entry.text;
}

// The end is exclusive: the seeds are 1 to 4.
INSTANTIATE_TEST_SUITE_P(Seeds, RoleStorm, testing::Range(1, 5));
