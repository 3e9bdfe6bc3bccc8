// Checkpoints for the machines of a map that are a danger.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/NodeMoves.h"
#include "engine/core/Time.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "presentation/stages/WorldAccess.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "world/battle/Battle.h"
#include "world/content/checkpoints/LevelTools.h"
#include "world/content/checkpoints/Register.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MediaItems.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/motion/Movers.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/targeting/TargetCollector.h"

using base::Vec2;
using base::Vec3;

namespace {

// Data of one thrower. Active uses the centre, the number of points and the delay for each round,
// DrawPoints the two radii, and Throw and Land the effects, the speed and the harm.
struct CheckpointExplosionConfigItem : CheckpointConfigItem {
    Float3 exploedPoint;
    int exploedEffectId = 0;
    // Radius of the flat disc about the centre from which targets are drawn; each target keeps the
    // height of the centre.
    float areaRadius = 10;
    int pointNum = 5;
    int waringEffectId = 0, bloodEffectId = 0; // at each point of impact, and on the way there
    // Also sets the flight time; 0 or less makes the area land without a flight time.
    float flySpeed = 10;
    int areaId = 0;         // a magic object
    float HarmValue = 0.1f; // a share of the player's full health
    // Used only to space the targets: a value of 1 keeps their centres at least 2 apart.
    float hitRadius = 1;
    float delayTime = 10; // between two rounds

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("exploedPoint", exploedPoint);
        v("exploedEffectId", exploedEffectId);
        v("areaRadius", areaRadius);
        v("pointNum", pointNum);
        v("waringEffectId", waringEffectId);
        v("bloodEffectId", bloodEffectId);
        v("flySpeed", flySpeed);
        v("areaId", areaId);
        v("HarmValue", HarmValue);
        v("hitRadius", hitRadius);
        v("delayTime", delayTime);
    }
};

/// Round after round, throws harmful areas about its centre. What is in the air lands, even when it is stopped.
class CheckpointExplosion final : public CheckpointOf<CheckpointExplosionConfigItem> {
public:
    void Active() {
        // Clearing the timer first means that a call during the wait starts a new round in place
        // of the pending one, so two cycles never run side by side.
        delayTime.Cleanup();
        // Set before the number of points is tested, so the cycle goes on even when a round throws
        // nothing.
        delayTime.AddTimepoint(Data->delayTime, CallBack::ThisLife(this, &CheckpointExplosion::Active));
        if (Data->pointNum <= 0) return;
        const Vec3 centre(Data->exploedPoint);
        const std::vector<Vec2> offsets = DrawPoints();
        Level::Effects().CreatEffect(Data->exploedEffectId, centre);
        // The drawn points lie in a plane, and their y becomes the z of the world.
        for (const Vec2 offset : offsets) Throw(centre, centre + Vec3(offset.x, 0, offset.y));
    }
    // Stops only the coming rounds. The timers in flights_ stay, since they also remove the
    // effects already in the air.
    void Cleanup() override { delayTime.Cleanup(); }

private:
    // Draws points at random and rejects each one that is too near to one already kept. The result
    // may hold fewer than pointNum, so callers must go by its size.
    std::vector<Vec2> DrawPoints() const {
        constexpr int MaxAttempts = 256;
        std::vector<Vec2> points;
        for (int attempt = 0; std::ssize(points) < Data->pointNum; ++attempt) {
            // Limits the attempts, accepted ones included, because the points may not fit at all.
            // With both radii at 1, two targets would have to lie on opposite edges of the disc,
            // so the loop would hardly ever end by itself.
            if (attempt == MaxAttempts) {
                ClientLogic::Debug::LogWarning("伤害区域半径过大，或者爆炸点个数过多！");
                break;
            }
            const Vec2 point = base::Random::InsideUnitCircle() * Data->areaRadius;
            // Exactly twice the hit radius is far enough, as only a smaller distance rejects the
            // point.
            const auto isNear = [&](Vec2 other) { return (other - point).Length() < 2 * Data->hitRadius; };
            if (std::ranges::none_of(points, isNear)) points.push_back(point);
        }
        return points;
    }

    void Throw(Vec3 centre, Vec3 target) {
        EffectManager& effects = Level::Effects();
        base::Ref<EffectObject> warning = FindEffect(effects.CreatEffect(Data->waringEffectId, target));
        // No warning effect means no throw: nothing flies and nothing lands.
        if (!warning) return;
        base::Ref<EffectObject> blood = FindEffect(effects.CreatEffect(Data->bloodEffectId, centre));
        // Twice the distance over the speed, so the ground is crossed at half of flySpeed: 10 away
        // at speed 10 takes 2 seconds. The test also avoids a division by zero.
        const float time = Data->flySpeed > 0 ? 2 * Distance(centre, target) / Data->flySpeed : 0;
        // Noted now because blood may have become empty by the time of landing. Without a flying
        // effect the warning still shows for its time, but no area follows.
        const bool flies = static_cast<bool>(blood);
        if (flies) {
            Parabola& flight = *blood->AddKemoComponent<Parabola>();
            flight.startPoint = centre;
            flight.endPoint = target;
            flight.SetParams(time, -2 * Data->flySpeed);
            flight.StartParabola(false);
        }
        // The timer lands it: the flight goes by another clock, and would end with its effect a step too early.
        flights_.AddTimepoint(time, [=, this]() mutable {
            EffectManager::DestroyEffect(warning, true);
            EffectManager::DestroyEffect(blood, true);
            if (flies) Land(target);
        });
    }

    // The harm is worked out at the moment of landing: with a full health of 2000 and a HarmValue
    // of 0.1 it is 200. Without a player there is nothing to take a share of, so no area is
    // created.
    void Land(Vec3 target) const {
        const Role* player = Client::CurrentRole();
        MagicObject* area =
            player ? Man::Magic()->CreatMagicObject(base::ObjectRef(), Data->areaId, target, {}) : nullptr;
        if (!area) return;
        HarmInfo::Ptr harm = HarmInfo::CreatBlank();
        harm->harm = player->Attribute().GetMaxHP() * Data->HarmValue;
        harm->harmType = HarmType::Pure;
        area->SetHarmInfo(std::move(harm));
        area->SetCheckValue(GroupType::BadGuy, CheckTargetType::Enemy);
    }

    // Two timelines, so that Cleanup can drop the next round without touching the flights.
    TimelineWrap delayTime, flights_;
};

// Data of one furnace. Each flame burns a rectangle that starts at its own position and reaches
// length forward, with width as the full breadth.
struct CheckPointFurnaceConfigItem : CheckpointConfigItem {
    float StartTime = 1;
    float TotalTime = 10;   // 0 or less: until it is ended
    float deltaTime = 0.5f; // between two blows
    float length = 10, width = 3;
    int ownerID = 0; // the static id of the role whose enemies it burns
    HurtInfoConfigItem hurtPoint;
    int sceneObjId = 0;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("StartTime", StartTime);
        v("TotalTime", TotalTime);
        v("deltaTime", deltaTime);
        v("length", length);
        v("width", width);
        v("ownerID", ownerID);
        v("hurtPoint", hurtPoint);
        v("sceneObjId", sceneObjId);
    }
};

/// The children of a marked object are flames, which burn what is in front of them.
class CheckPointFurnace final : public CheckpointOf<CheckPointFurnaceConfigItem> {
public:
    CheckPointFurnace() { Wants(EachFrame); }

    // The children are listed once, so flames added to the object later are neither switched nor
    // burning. Ending at once puts all of them out until StartFurnace.
    void Init() override {
        mso = FindSceneObj(Data->sceneObjId);
        if (mso) mTrans_List.assign(mso->GetNode()->Children().begin(), mso->GetNode()->Children().end());
        EndFurnace();
    }
    void StartFurnace() {
        // Both clocks restart, so the first blow falls one deltaTime after the start and not at
        // once. Calling this while it runs begins the full time anew.
        mTimeCount = mDeltaTime = 0;
        SetRunning(true);
    }
    void EndFurnace() { SetRunning(false); }
    void Cleanup() override { mTrans_List.clear(); }

private:
    void SetRunning(bool isRunning) {
        IsRunning = isRunning;
        // The list does not keep its nodes from going away, so each one is tested before use.
        for (const auto& flame : mTrans_List)
            if (flame) flame->SetActive(isRunning);
    }
    void OnFrame() override {
        if (!IsRunning || !mso) return;
        mTimeCount += engine::Time::Delta();
        mDeltaTime += engine::Time::Delta();
        if (mDeltaTime >= Data->deltaTime) {
            // Subtracting keeps the remainder: at 0.52 with a deltaTime of 0.5, 0.02 counts
            // towards the next blow. One frame deals one blow at most, so after a long frame the
            // rest is made up in the following ones.
            mDeltaTime -= Data->deltaTime;
            Burn();
        }
        // Tested after the blow, so one that falls due in the last frame is still dealt.
        if (Data->TotalTime > 0 && mTimeCount >= Data->TotalTime) EndFurnace();
    }
    void Burn() const {
        constexpr float Height = 20;
        // Looked up anew for each blow, since it decides who counts as an enemy. While no such
        // role is found the furnace runs on without doing harm.
        const base::Ref<Role> owner = Man::Roles()->FindRoleByStaticID(Data->ownerID);
        if (mTrans_List.empty() || !owner) return;
        const HarmInfo::Ptr harm = Data->hurtPoint.CreateHarmInfo();
        // The owner is dereferenced for each flame, so it is tested again each time round in case
        // it has gone. One harm object serves all flames, and a target within two rectangles can
        // be hit by both.
        for (std::size_t i = 0; i < mTrans_List.size() && owner; ++i)
            if (const engine::Node* flame = mTrans_List[i].Get())
                Battle::Harm(harm, TargetCollector::Instance().FindEnemyTargetByRect(*owner, flame->Position(),
                                                                                     flame->Forward(), Data->width / 2,
                                                                                     Data->length, Height));
    }

    base::Ref<MarkSceneObject> mso;
    std::vector<base::Ref<engine::Node>> mTrans_List;
    bool IsRunning = false;
    float mTimeCount = 0, mDeltaTime = 0;
};

struct CheckpointRotatingLaserConfigItem : CheckpointConfigItem {
    float startTime = 3, loopTime = -1, endTime = 3; // a loop of 0 or less goes on until it is ended
    SoundPairConfigItem startSound, loopSound, endSound;
    // Not scaled by the frame time: 5 gives 300 degrees a second at 60 frames, but 150 at 30.
    float rotSpeed = 5; // degrees per frame
    int sceneObjId = 0;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("startTime", startTime);
        v("startSound", startSound, ResourceMark);
        v("loopTime", loopTime);
        v("loopSound", loopSound, ResourceMark);
        v("endTime", endTime);
        v("endSound", endSound, ResourceMark);
        v("rotSpeed", rotSpeed);
        v("sceneObjId", sceneObjId);
    }
};

/// Spins a marked object up, round and down again, each with its sound.
class CheckpointRotatingLaser final : public CheckpointOf<CheckpointRotatingLaserConfigItem> {
public:
    CheckpointRotatingLaser() { Wants(EachFrame); }

    void Init() override { mso = FindSceneObj(Data->sceneObjId); }
    void StartLaser() { Enter(LaserType::Start, Data->startSound); }
    void LoopLaser() { Enter(LaserType::Loop, Data->loopSound); }
    void EndLaser() { Enter(LaserType::End, Data->endSound); }
    // Does not set the object turning; that takes StartLaser, LoopLaser or EndLaser, and each of
    // them can be called from any phase.
    void Active() {}
    /// The laser goes on turning.
    void Cleanup() override { CleanupFunc::Cleanup(soundFunc); }

private:
    enum class LaserType { Start = 1, Loop = 2, End = 3, Over = 4 };

    // Time is counted from 0 in each phase, and the sound of the last phase is cleaned up before
    // its runner is replaced.
    void Enter(LaserType phase, const SoundPairConfigItem& sound) {
        laserType = phase;
        timeCount = 0;
        Cleanup();
        soundFunc = std::make_unique<SoundPairConfigItemFunc>(sound);
        soundFunc->Active();
    }
    /// The full speed within the last second of a phase, less before that.
    float Ramp(float length) const { return Data->rotSpeed / std::max(1.0f, length - timeCount); }
    // Needs a live mso, which OnFrame, its only caller, has tested.
    void Turn(float degrees) const { engine::RotateSelf(*mso->GetNode(), base::Quat::AngleAxis(degrees, Vec3::Up)); }
    // Runs Start, Loop and End in turn, each left when its time is exceeded. With 3 seconds and a
    // speed of 5, Start turns 1.67 degrees a frame at first, 2.5 after one second and 5 from the
    // second second on. End subtracts the same ramp: 3.33, then 2.5, then 0. With a loopTime of 0
    // or less only EndLaser leads out of Loop.
    void OnFrame() override {
        if (!mso || laserType == LaserType::Over) return;
        timeCount += engine::Time::Delta();
        if (laserType == LaserType::Start)
            timeCount > Data->startTime ? LoopLaser() : Turn(Ramp(Data->startTime));
        else if (laserType == LaserType::Loop)
            Data->loopTime > 0 && timeCount > Data->loopTime ? EndLaser() : Turn(Data->rotSpeed);
        else if (timeCount > Data->endTime)
            laserType = LaserType::Over;
        else
            Turn(Data->rotSpeed - Ramp(Data->endTime));
    }

    base::Ref<MarkSceneObject> mso;
    std::unique_ptr<SoundPairConfigItemFunc> soundFunc;
    // Over is also the state before the first start, so the object rests until a script calls for
    // a phase.
    LaserType laserType = LaserType::Over;
    float timeCount = 0;
};

} // namespace

// Ties the names in the level data to these classes. "Disactive" is bound to Cleanup, so for the
// explosion it ends the rounds, while for the laser it ends only the sound.
void RegisterHarmfulMechanisms() {
    CheckpointExplosion::Register<CheckpointExplosion>("CheckpointExplosion")
        .Operation("Active", &CheckpointExplosion::Active)
        .Operation("Disactive", &CheckpointExplosion::Cleanup);
    CheckPointFurnace::Register<CheckPointFurnace>("CheckPointFurnace")
        .Operation("StartFurnace", &CheckPointFurnace::StartFurnace)
        .Operation("EndFurnace", &CheckPointFurnace::EndFurnace);
    using Laser = CheckpointRotatingLaser;
    Laser::Register<Laser>("CheckpointRotatingLaser")
        .Operation("StartLaser", &Laser::StartLaser)
        .Operation("LoopLaser", &Laser::LoopLaser)
        .Operation("EndLaser", &Laser::EndLaser)
        .Operation("Active", &Laser::Active)
        .Operation("Disactive", &Laser::Cleanup);
}
