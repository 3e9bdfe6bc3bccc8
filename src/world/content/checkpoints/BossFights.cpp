// Checkpoints for the entrance of a boss and the dangers of its arena.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/content/checkpoints/LevelTools.h"
#include "world/content/checkpoints/Register.h"
#include "world/level/CheckpointBase.h"
#include "world/level/CheckpointManager.h"
#include "world/level/HurtItems.h"
#include "world/level/MarkSceneObject.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"

#include <numeric>

using base::Vec3;
using ClientLogic::Debug;

namespace {

using Line = CheckpointActiveLineConfigItemFunc;

/// A wave: so many different points at that time.
struct CheckpointTriggerBossHurtHurtConfigItem {
    // Delay handed to the timer when Active runs; waves are all counted from that one moment, not
    // from the wave before.
    float time = 0;
    // An upper limit: Fire stops earlier when the arena has fewer points, and 0 or less fires
    // nothing.
    int maxCount = 0;

    template<class V>
    void Fields(V& v) {
        v("time", time);
        v("maxCount", maxCount);
    }
};

struct CheckpointTriggerBossHurtConfigItem : CheckpointConfigItem {
    // Starts out with six default points, but Fire goes by the vector's real size, so no code
    // depends on the six.
    std::vector<CheckpointHurtConfigItem> points = std::vector<CheckpointHurtConfigItem>(6);
    std::vector<CheckpointTriggerBossHurtHurtConfigItem> timeline;
    CheckpointActiveLineConfigItem startActive;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("points", points, base::StoredArray(), ResourceMark);
        v("timeline", timeline, base::StoredArray());
        v("startActive", startActive, ResourceMark);
    }
};

/// Fires points of the arena at random, wave after wave, each with its warning.
class CheckpointTriggerBossHurt final : public CheckpointOf<CheckpointTriggerBossHurtConfigItem> {
public:
    CheckpointTriggerBossHurt() { Wants(EachFrame); }

    void Init() override { startActive = std::make_unique<Line>(Data->startActive); }
    void Active() {
        // Without a runner, before Init or after Cleanup, neither the opening line nor a wave is
        // started.
        if (!startActive) return;
        startActive->Active();
        // Each wave gets a timepoint of its own, so the order of the rows does not matter. The
        // count is copied into the callback, because the timer calls it long after this loop is
        // over.
        for (const auto& wave : Data->timeline)
            timers.AddTimepoint(wave.time, [this, count = wave.maxCount] { Fire(count); });
    }
    // Dropping the timers along with the runners matters: a wave still pending would otherwise
    // call Fire later and fill funcs again.
    void Cleanup() override {
        CleanupFunc::Cleanup(startActive);
        CleanupFunc::Cleanup(funcs);
        timers.Cleanup();
    }

private:
    // Draws without putting back, so one wave never uses a point twice, while the next wave starts
    // again from the full list. With 6 points and a count of 8, the loop ends after 6 draws
    // because candidates is empty.
    void Fire(int count) {
        std::vector<std::size_t> candidates(Data->points.size());
        std::iota(candidates.begin(), candidates.end(), 0);
        while (count-- > 0 && !candidates.empty()) {
            // This needs Range to leave out its upper bound: with 4 candidates left the offset
            // must be 0 to 3, as 4 would be end(). The value found there is the index into the
            // points, which differs from the offset once something has been erased.
            const auto drawn = candidates.begin() + base::Random::Range(0, static_cast<int>(candidates.size()));
            const CheckpointHurtConfigItem& point = Data->points[*drawn];
            // Only a warning: the point is still started below and still uses up one of the count.
            if (!point.effectHurt)
                Debug::LogWarningFormat("the hurt point {0} of the checkpoint {1} has no effect", *drawn, ID);
            // The runner is stored before it is started, since it has to outlive this call.
            // Runners pile up in funcs over the waves until Cleanup.
            funcs.emplace_back(std::make_unique<CheckpointHurtConfigItemFunc>(point))->Active();
            // Erasing makes the iterator invalid, so it has to be the last use of drawn. The
            // reference point is not affected, as it refers to the table row and not to
            // candidates.
            candidates.erase(drawn);
        }
    }
    void OnFrame() override {
        // The root of a map's own level has the map's id behind this name.
        const engine::Node* top = GetNode()->Parent() ? GetNode()->Parent()->Parent() : nullptr;
        // With fewer than two nodes above this one, top is null and the key is ignored.
        if (top && top->Name() == CheckpointManager::CHECKPOINT_NAME && Level::IsPressed('M')) Active();
    }

    std::unique_ptr<Line> startActive;
    // Owns the runners of the points fired so far, from every wave since the last Cleanup.
    std::vector<std::unique_ptr<CheckpointHurtConfigItemFunc>> funcs;
    TimelineWrap timers;
};

struct CheckpointTriggerSpotIntervalHurtConfigItem : CheckpointConfigItem {
    EffectHurtIntervalConfigItem activeData;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("activeData", activeData, ResourceMark);
    }
};

struct CheckpointTriggerRongyanFlameConfigItem : CheckpointConfigItem {
    EffectHurtIntervalConfigItem activeData;
    bool Recycle = false;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("activeData", activeData, ResourceMark);
        v("Recycle", Recycle);
    }
};

/// Shows and removes the effect of one harmful spot.
template<class Row>
class HurtSpot final : public CheckpointOf<Row> {
public:
    // The base class depends on Row, so its members are found only through this->, here and in the
    // methods below.
    HurtSpot() { this->Wants(engine::Component::EachFrame); }

    void Init() override { activeFunc = std::make_unique<EffectHurtIntervalConfigItemFunc>(this->Data->activeData); }
    void Active() { CleanupFunc::Active(activeFunc); }
    // Scripts reach this as "Disactive", so Active can follow with no Init in between. Only Init
    // creates the runner, which is why this calls CleanupKept and not the Cleanup that other
    // checkpoints use.
    void Cleanup() override { CleanupFunc::CleanupKept(activeFunc); }

    // Each Row makes a separate class, so each alias must be registered once under its own name.
    static void RegisterAs(const std::string& name) {
        CheckpointOf<Row>::template Register<HurtSpot>(name)
            .Operation("Active", &HurtSpot::Active)
            .Operation("Disactive", &HurtSpot::Cleanup);
    }

private:
    void OnFrame() override {
        if (Level::IsTestKey(*this, 'N')) Active();
    }

    std::unique_ptr<EffectHurtIntervalConfigItemFunc> activeFunc;
};
using CheckpointTriggerSpotIntervalHurt = HurtSpot<CheckpointTriggerSpotIntervalHurtConfigItem>;
using CheckpointTriggerRongyanFlame = HurtSpot<CheckpointTriggerRongyanFlameConfigItem>;

// Data of one entrance. ScreenClose uses the positions, the platform and the line, OnPlatformEnd
// the clip delay, and OnEntranceEnd the AI id that sets the boss going.
struct CheckpointMap3_bossConfigItem : CheckpointConfigItem {
    float delay = 0; // until the player is held
    Float3 playerStartPosition, playerStartRotation;
    int onPlane = 0; // the platform that brings the boss
    Float3 bossRelativePosition, bossRelativeRotation;
    AnimationPairConfigItem plane;
    CheckpointActiveLineConfigItem activeFunc; // the entrance lasts as long as this
    int bossAI = 0;
    float bossClipDelayTime = 0; // after the platform has come
    std::string bossClipName;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("delay", delay);
        v("playerStartPosition", playerStartPosition);
        v("playerStartRotation", playerStartRotation);
        v("onPlane", onPlane);
        v("bossRelativePosition", bossRelativePosition);
        v("bossRelativeRotation", bossRelativeRotation);
        v("plane", plane);
        v("activeFunc", activeFunc, ResourceMark);
        v("bossAI", bossAI);
        v("bossClipDelayTime", bossClipDelayTime);
        v("bossClipName", bossClipName);
    }
};

/// The entrance of a boss on a platform. The level script sends "ScreenClose" while the screen is dark.
class CheckpointMap3_boss final : public CheckpointOf<CheckpointMap3_bossConfigItem> {
    using Self = CheckpointMap3_boss;

public:
    CheckpointMap3_boss() { Wants(EachFrame); }

    // Builds both runners and ties their ends to the two finishing steps: the platform's end leads
    // to the clip, the line's end closes the entrance. Active calls it again after a Cleanup.
    void Init() override {
        activeFunc = std::make_unique<Line>(Data->activeFunc);
        activeFunc->SetOnEnd(CallBack::ThisLife(this, &Self::OnEntranceEnd));
        plane = std::make_unique<AnimationPairConfigItemFunc>(Data->plane);
        plane->SetOnEnd(CallBack::ThisLife(this, &Self::OnPlatformEnd));
        onPlane = FindSceneObj(Data->onPlane);
    }
    void Active() {
        if (!plane) Init(); // a clean-up has spent both runners
        // Lets only the first call through, so the lock is scheduled once. The flag stays set
        // after the entrance, and only Cleanup allows another start.
        if (std::exchange(hasBegun_, true)) return;
        delay.AddTimepoint(Data->delay, [this] { lock_.Hold(); });
    }
    // Does not ask whether Active came first: the entrance then plays in full, only without the
    // lock on the player.
    void ScreenClose() {
        constexpr int BossID = 109;
        if (!plane) return;
        // Without a player this step is skipped, and the boss still makes its entrance.
        if (Role* player = Level::TakePlayer()) {
            player->SetPosition(Vec3(Data->playerStartPosition));
            player->SetRotationEuler(Vec3(Data->playerStartRotation));
            player->Behavior().Start<Idle>();
        }
        boss = Man::Roles()->FindAlive(BossID);
        if (onPlane)
            ride_.Board(boss.Get(), *onPlane->GetNode(), Vec3(Data->bossRelativePosition),
                        Vec3(Data->bossRelativeRotation));
        plane->Active();
        activeFunc->Active();
        // With nothing to run on either side, the end is called by hand. Given a clip delay of 0,
        // OnPlatformEnd, PlayBossClip and OnEntranceEnd then all run inside this one call. A line
        // that has content closes the entrance through its own end callback.
        if (activeFunc->IsEmpty() && plane->Duration() == 0) OnPlatformEnd();
    }
    void ScreenOpen() {}
    void Cleanup() override {
        // The pending clip has to go before the runners do, because PlayBossClip dereferences
        // activeFunc.
        bossClip.Cleanup();
        LetGo();
        CleanupFunc::Cleanup(activeFunc);
        CleanupFunc::Cleanup(plane);
        // Makes a new start possible; Active then finds no plane and builds the runners again.
        hasBegun_ = false;
    }

private:
    void OnPlatformEnd() {
        // A delay of 0 or less plays the clip in the same call; 1.5 plays it 1.5 seconds after the
        // platform has stopped.
        if (Data->bossClipDelayTime <= 0) return PlayBossClip();
        bossClip.AddTimepoint(Data->bossClipDelayTime, CallBack::ThisLife(this, &Self::PlayBossClip));
    }
    void PlayBossClip() {
        if (boss) boss->Animation().PlayAnimation(Data->bossClipName, 0, 1, false);
        if (activeFunc->IsEmpty()) OnEntranceEnd(); // which else ends with its line
    }
    void OnEntranceEnd() {
        // LetGo empties boss, so a copy is kept to start the AI with. The AI comes last, when the
        // boss has left the platform and the player's lock is released.
        const base::Ref<Role> entered = boss;
        LetGo();
        if (entered) entered->AI().Play(Data->bossAI);
        hasBegun_ = true; // also when the script has left out "Active"
    }
    // Shared by the normal end and by Cleanup, so both undo the same things. With a delay of 5 and
    // an entrance that is over after 3 seconds, the lock due at 5 never comes.
    void LetGo() {
        delay.Cleanup(); // a lock that came now would stay
        ride_.Leave();
        boss = nullptr;
        lock_.Release();
    }
    void OnFrame() override {
        // Unlike a call of Active by the script, the key does nothing after a Cleanup, because
        // plane is empty then.
        if (plane && Level::IsPressed('P')) Active();
    }

    bool hasBegun_ = false;
    TimelineWrap delay, bossClip;
    base::Ref<Role> boss;
    base::Ref<MarkSceneObject> onPlane;
    std::unique_ptr<Line> activeFunc;
    std::unique_ptr<AnimationPairConfigItemFunc> plane;
    Level::Passenger ride_;
    PlayerLock lock_;
};

struct CheckpointMap3_posuiConfigItem : CheckpointConfigItem {
    float posuiZoomDistance = 9, posuiZoomDeltaTime = 3; // the break: its zoom, and how long that is held
    CheckpointActiveLineConfigItem posuiActive;
    // Counted from the end of posuiActive, not from its start: a line of 4 seconds and an interval
    // of 15 restore the arena 19 seconds after Active.
    float intervalTime = 15;
    float fuyuanZoomDistance = 9, fuyuanZoomDeltaTime = 3; // the same for the restoring
    CheckpointActiveLineConfigItem fuyuanActive;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("posuiZoomDistance", posuiZoomDistance);
        v("posuiZoomDeltaTime", posuiZoomDeltaTime);
        v("posuiActive", posuiActive, ResourceMark);
        v("intervalTime", intervalTime);
        v("fuyuanZoomDistance", fuyuanZoomDistance);
        v("fuyuanZoomDeltaTime", fuyuanZoomDeltaTime);
        v("fuyuanActive", fuyuanActive, ResourceMark);
    }
};

/// The arena breaks apart, and is whole again some time later.
class CheckpointMap3_posui final : public CheckpointOf<CheckpointMap3_posuiConfigItem> {
public:
    CheckpointMap3_posui() { Wants(EachFrame); }

    void Init() override {
        posuiActive = std::make_unique<Line>(Data->posuiActive);
        // The timer is set only when the breaking line has ended, so breaking and restoring do not
        // overlap within one run.
        posuiActive->SetOnEnd(CallBack::Guarded(this, [this] {
            intervalTime.AddTimepoint(Data->intervalTime, CallBack::ThisLife(this, &CheckpointMap3_posui::Restore));
        }));
        fuyuanActive = std::make_unique<Line>(Data->fuyuanActive);
    }
    void Active() {
        if (!posuiActive) return;
        Zoom(Data->posuiZoomDistance, Data->posuiZoomDeltaTime);
        posuiActive->Active();
    }
    void Cleanup() override {
        // Both timers go first. Restore could otherwise run on a spent fuyuanActive, and since the
        // timer that ends the zoom is gone too, ZoomBack is called directly.
        intervalTime.Cleanup();
        zoomTime.Cleanup();
        ZoomBack();
        CleanupFunc::Cleanup(posuiActive);
        CleanupFunc::Cleanup(fuyuanActive);
    }

private:
    static constexpr auto Ease = engine::EaseType::easeOutCubic;
    // The hold time is counted from the start of the zoom, so a hold of 3 leaves about 2.6 seconds
    // at the full distance.
    static constexpr float ZoomInTime = 0.4f, ZoomBackTime = 1;

    void Restore() {
        Zoom(Data->fuyuanZoomDistance, Data->fuyuanZoomDeltaTime);
        fuyuanActive->Active();
    }
    // Only the camera depends on the player: with none, a dead one or one in a QTE there is no
    // zoom, but the callers run their lines all the same. Returning early also leaves the timer of
    // an earlier zoom in place.
    void Zoom(float distance, float holdTime) {
        const Role* player = Client::CurrentRole();
        if (!player || player->IsDead() || (player->QTE() && player->QTE()->IsQting())) return;
        zoom_ = CamerasManager::Camera().Zoom().StartZoom(distance, ZoomInTime, Ease);
        // The earlier timer must not end the new zoom. If a second zoom came 2 seconds into a hold
        // of 3, it would be over after 1 second.
        zoomTime.Cleanup();
        zoomTime.AddTimepoint(holdTime, CallBack::ThisLife(this, &CheckpointMap3_posui::ZoomBack));
    }
    void ZoomBack() {
        // Taking the id and setting 0 in one step ends a zoom once, whether the timer or Cleanup
        // comes first.
        if (zoom_ != 0) CamerasManager::Camera().Zoom().End(std::exchange(zoom_, 0), ZoomBackTime, Ease);
    }
    void OnFrame() override {
        if (Level::IsPressed('O')) Active();
    }

    std::unique_ptr<Line> posuiActive, fuyuanActive;
    TimelineWrap intervalTime, zoomTime;
    // Id of the zoom in progress, 0 for none.
    int zoom_ = 0;
};

} // namespace

// Binds the names used in the level data to classes and methods. The strings must match that data
// exactly, whatever the C++ names are, and a method not listed as an operation cannot be called by
// its name.
void RegisterBossFights() {
    using Waves = CheckpointTriggerBossHurt;
    base::ClassRegistry::Register<CheckpointTriggerBossHurtHurtConfigItem>("CheckpointTriggerBossHurtHurtConfigItem");
    Waves::Register<Waves>("CheckpointTriggerBossHurt").Operation("Active", &Waves::Active);
    CheckpointTriggerSpotIntervalHurt::RegisterAs("CheckpointTriggerSpotIntervalHurt");
    CheckpointTriggerRongyanFlame::RegisterAs("CheckpointTriggerRongyanFlame");
    CheckpointMap3_boss::Register<CheckpointMap3_boss>("CheckpointMap3_boss")
        .Operation("Active", &CheckpointMap3_boss::Active)
        .Operation("ScreenClose", &CheckpointMap3_boss::ScreenClose)
        .Operation("ScreenOpen", &CheckpointMap3_boss::ScreenOpen);
    CheckpointMap3_posui::Register<CheckpointMap3_posui>("CheckpointMap3_posui")
        .Operation("Active", &CheckpointMap3_posui::Active);
}
