// Checkpoints for the raft over the lava, and for the guide who leads there.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "world/body/RoleBody.h"
#include "world/content/checkpoints/LevelTools.h"
#include "world/content/checkpoints/Register.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/NPCControl.h"
#include "world/level/SpawnMonsters.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"

using base::Vec3;

namespace {

/// Null for a number that is missing or out of range.
template<class T>
T* Pick(const std::vector<std::unique_ptr<T>>& runners, std::optional<int> index) {
    // The signed size lets a negative number be refused rather than wrapped to a huge one. With
    // three runners, 0 to 2 give a runner, while -1, 3 and a missing number give null.
    return index && *index >= 0 && *index < std::ssize(runners) ? base::At(runners, *index).get() : nullptr;
}

struct CheckpointSpawnMonsterRandomPointConfigItem {
    Float2 IntervalTime; // the least and the most that it waits
    SpawnMonsterCircleConfigItem SpawnData;

    template<class V>
    void Fields(V& v) {
        v("IntervalTime", IntervalTime);
        v("SpawnData", SpawnData, ResourceMark);
    }
};

/// After a while, spawns a circle of monsters that ride on a platform.
class CheckpointSpawnMonsterRandomPointConfigItemFunc final : public LevelRunner {
public:
    explicit CheckpointSpawnMonsterRandomPointConfigItemFunc(const CheckpointSpawnMonsterRandomPointConfigItem& data)
        : intervalTime_(data.IntervalTime), spawnFunc(data.SpawnData) {}

    void SetPlane(MarkSceneObject* platform) { plane = platform; }
    // The flag goes up before the callback runs, because the callback asks IsOver of each circle
    // in the stretch, this one included. The other way round, the last circle to die would still
    // count as unfinished.
    void SetOnAllDeath(CallBack callback) {
        spawnFunc.SetOnAllDeath([this, callback = std::move(callback)] {
            hasDied_ = true;
            callback();
        });
    }
    // Both halves are needed: a circle that still waits for its timer hasn't reported a death
    // since its start, so it can't count as over, whatever the spawner says of a circle without
    // monsters.
    bool IsOver() const { return hasDied_ && spawnFunc.AreAllDead(); }
    void Active() override {
        hasDied_ = false;
        // The wait is drawn anew at each start, so circles with the same row can still appear at
        // different times.
        After(base::Random::Range(intervalTime_._x, intervalTime_._y), [this] { Spawn(); });
    }
    // The order matters. Stopping the timers first keeps a waiting circle from spawning
    // afterwards, and the monsters are taken off the platform while the spawner can still list
    // them.
    void Cleanup() override {
        StopTimers();
        LeavePlatform();
        spawnFunc.Cleanup();
    }

private:
    void Spawn() {
        if (!plane) return;
        // The centre is read when the wait is over, not at the start, because the platform has
        // moved on by then. On a stretch of 10 seconds, a wait of 2 puts the circle about a fifth
        // of the way along.
        spawnFunc.SetCenter(plane->GetNode()->Position());
        spawnFunc.Active();
        for (const auto& role : spawnFunc.GetAllRoles())
            if (role) role->Body().SetParent(plane->GetNode());
    }
    void LeavePlatform() {
        for (const auto& role : spawnFunc.GetAllRoles())
            if (role) role->Body().RecoverOrignParent();
    }

    Float2 intervalTime_;
    SpawnMonsterCircleConfigItemFunc spawnFunc;
    base::Ref<MarkSceneObject> plane;
    bool hasDied_ = false; // since the last start
};

/// One stretch of the crossing.
struct CheckpointTriggerRongyanOneSpawnMonsterPart {
    float duration = 0;
    Float3 movePoint;
    int shake = 0; // at the arrival
    SoundPairConfigItem moveSound;
    std::vector<CheckpointSpawnMonsterRandomPointConfigItem> spawnMonsters;
    CheckpointActiveLineConfigItem activeOther;
    std::string allDeath; // sent when the raft is there and its monsters are dead; never without monsters

    template<class V>
    void Fields(V& v) {
        v("duration", duration);
        v("movePoint", movePoint);
        v("shake", shake);
        v("moveSound", moveSound, ResourceMark);
        v("spawnMonsters", spawnMonsters, base::StoredArray(), ResourceMark);
        v("activeOther", activeOther, ResourceMark);
        v("allDeath", allDeath);
    }
};

// Moves the raft to one point while its circles spawn on it. Two things must happen before the
// closing event goes out, in either order: the arrival and the death of the last circle. Each sets
// its own flag and then calls CheckMsg, so the later one sends the event.
class CheckpointTriggerRongyanOneSpawnMonsterPartFunc final : public LevelRunner {
    using Self = CheckpointTriggerRongyanOneSpawnMonsterPartFunc;
    using Circle = CheckpointSpawnMonsterRandomPointConfigItemFunc;

public:
    explicit CheckpointTriggerRongyanOneSpawnMonsterPartFunc(const CheckpointTriggerRongyanOneSpawnMonsterPart& data)
        : Data(data), activeOther(data.activeOther), moveSoundFunc(data.moveSound) {
        // The death handlers are set once, here, and serve later starts of the stretch too; Active
        // resets only the flags.
        for (const auto& circle : data.spawnMonsters)
            spawnMonsters.emplace_back(std::make_unique<Circle>(circle))
                ->SetOnAllDeath(CallBack::ThisLife(this, &Self::OnCircleDead));
    }

    void SetPlane(MarkSceneObject* platform) {
        plane = platform;
        for (const auto& circle : spawnMonsters) circle->SetPlane(platform);
    }
    void Active() override {
        if (!plane) return;
        activeOther.Active();
        moveSoundFunc.Active();
        engine::Node& raft = *plane->GetNode();
        // A stretch that is started again drops its former move first, or two tweens would pull
        // the raft at the same time.
        CleanupFunc::Cleanup(moveto);
        // Reset before the move and the circles start, so that a flag from an earlier run can't
        // complete the pair too soon.
        endPoint = allDie = false;
        // The move begins where the raft is now, so one stretch joins the next without a jump. The
        // time is fixed and the speed follows from it: 30 units in 10 seconds make 3 a second.
        moveto = Level::Move(raft, raft.Position(), Vec3(Data.movePoint), Data.duration,
                             CallBack::ThisLife(this, &Self::Arrive));
        for (const auto& circle : spawnMonsters) circle->Active();
    }
    void Cleanup() override {
        CleanupFunc::Cleanup(spawnMonsters);
        CleanupFunc::Cleanup(moveto);
        activeOther.Cleanup();
        moveSoundFunc.Cleanup();
    }

private:
    void Arrive() {
        moveSoundFunc.Cleanup();
        CamerasManager::Camera().Shake().StartShake(Data.shake);
        endPoint = true;
        CheckMsg();
    }
    // Runs at the report of each circle and goes on only once none is left. With three circles the
    // first two reports return here and the third passes. A further report is stopped by allDie,
    // so the event isn't sent twice. Without circles there is no report, and allDie stays false.
    void OnCircleDead() {
        if (allDie || !std::ranges::all_of(spawnMonsters, &Circle::IsOver)) return;
        allDie = true;
        CheckMsg();
    }
    // If the raft arrives after 10 seconds and the last monster dies after 14, the event goes out
    // at 14; if the monsters are dead after 6, it goes out at 10.
    void CheckMsg() const {
        if (allDie && endPoint) SendTextEvent(Data.allDeath);
    }

    CheckpointTriggerRongyanOneSpawnMonsterPart Data;
    std::vector<std::unique_ptr<Circle>> spawnMonsters;
    CheckpointActiveLineConfigItemFunc activeOther;
    SoundPairConfigItemFunc moveSoundFunc;
    base::Ref<MarkSceneObject> plane;
    engine::TweenPtr moveto;
    bool endPoint = false, allDie = false;
};

struct CheckpointTriggerRongyanOneConfigItem : CheckpointConfigItem {
    int PlaneID = 0; // the raft
    std::vector<CheckpointTriggerRongyanOneSpawnMonsterPart> spawnMonsters;
    SpawnMonsterConfigItem NpcData;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("PlaneID", PlaneID);
        v("spawnMonsters", spawnMonsters, base::StoredArray(), ResourceMark);
        v("NpcData", NpcData, ResourceMark);
    }
};

/// The raft. The event of each stretch starts the next.
class CheckpointTriggerRongyanOne final : public CheckpointOf<CheckpointTriggerRongyanOneConfigItem> {
    using Stretch = CheckpointTriggerRongyanOneSpawnMonsterPartFunc;

public:
    CheckpointTriggerRongyanOne() { Wants(EachFrame); }

    void Init() override {
        plane = FindSceneObj(Data->PlaneID);
        // The order of the rows is the numbering that Active2 uses, so moving a row changes which
        // stretch an event starts.
        for (const auto& part : Data->spawnMonsters)
            spawns.emplace_back(std::make_unique<Stretch>(part))->SetPlane(plane.Get());
        spawnNPC = std::make_unique<SpawnMonsterConfigItemFunc>(Data->NpcData);
    }
    void Active() { Active2({"0"}); }
    void Active2(const Level::Arguments& arguments) {
        const std::optional<int> index = Level::FirstNumber(arguments);
        // Without a raft, a player or a number nothing happens at all. A number beyond the last
        // stretch still puts the player on the raft, but starts no move.
        if (!plane || !Client::CurrentRole() || !index) return;
        player_.Board(Client::CurrentRole(), *plane->GetNode());
        if (Stretch* stretch = Pick(spawns, index)) stretch->Active();
    }
    void ActiveNpc() {
        if (!plane) return;
        spawnNPC->Active();
        // The list is read straight after the start, so only a role that is in it by then can
        // board. The first living one is taken; others stay where they were spawned.
        const auto& spawned = spawnNPC->GetAllRoles();
        const auto alive = std::ranges::find_if(spawned, [](const auto& role) { return role && !role->IsDead(); });
        if (alive != spawned.end()) npc_.Board(alive->Get(), *plane->GetNode());
    }
    void OutPlane() { player_.Leave(); }
    // Player, NPC and the monsters of the stretches get off before the raft itself is cleaned up,
    // since they hang on its node until then.
    void Cleanup() override {
        player_.Leave();
        npc_.Leave();
        CleanupFunc::Cleanup(spawns);
        CleanupFunc::Cleanup(plane);
        CleanupFunc::Cleanup(spawnNPC);
    }

private:
    void OnFrame() override {
        if (Level::IsTestKey(*this, 'M')) Active();
    }

    base::Ref<MarkSceneObject> plane;
    std::vector<std::unique_ptr<Stretch>> spawns;
    std::unique_ptr<SpawnMonsterConfigItemFunc> spawnNPC;
    Level::Passenger player_, npc_;
};

struct CheckpointTriggerRongyanTwoConfigItem : CheckpointConfigItem {
    std::vector<NPCControlConfigItem> parts;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("parts", parts, base::StoredArray(), ResourceMark);
    }
};

/// Leads an NPC through steps. The line at the end of each starts the next.
class CheckpointTriggerRongyanTwo final : public CheckpointOf<CheckpointTriggerRongyanTwoConfigItem> {
public:
    void Init() override {
        for (const auto& part : Data->parts) ctrlFuncs.push_back(std::make_unique<NPCControlConfigItemFunc>(part));
    }
    /// With the static id of the NPC.
    void Active(const Level::Arguments& arguments) {
        const std::optional<int> id = Level::FirstNumber(arguments);
        Role* found = id ? Man::Roles()->FindAlive(*id) : nullptr;
        // When no living role has that id, the steps go on with the NPC found before, if there was
        // one.
        if (!found) return;
        npc = found;
        Active2({"0"});
    }
    void Active2(const Level::Arguments& arguments) {
        NPCControlConfigItemFunc* step = Pick(ctrlFuncs, Level::FirstNumber(arguments));
        // Active must have found an NPC before a later step can start; a line that comes too early
        // is ignored.
        if (!npc || !step) return;
        // All steps give up their walk, the chosen one too. This has to come before its Active, or
        // it would end the walk that has just begun.
        for (const auto& earlier : ctrlFuncs) earlier->LeaveWalk();
        step->SetRole(npc.Get());
        step->Active();
    }
    void Cleanup() override { CleanupFunc::Cleanup(ctrlFuncs); }

private:
    std::vector<std::unique_ptr<NPCControlConfigItemFunc>> ctrlFuncs;
    base::Ref<Role> npc;
};

} // namespace

// The texts are the names by which level data finds the classes and their operations. Renaming a
// C++ method is harmless, but changing its text here cuts off the events that use it.
void RegisterLavaCrossing() {
    using Classes = base::ClassRegistry;
    Classes::Register<CheckpointSpawnMonsterRandomPointConfigItem>("CheckpointSpawnMonsterRandomPointConfigItem");
    Classes::Register<CheckpointTriggerRongyanOneSpawnMonsterPart>("CheckpointTriggerRongyanOneSpawnMonsterPart");
    using Raft = CheckpointTriggerRongyanOne;
    Raft::Register<Raft>("CheckpointTriggerRongyanOne")
        .Operation("Active", &Raft::Active)
        .Operation("Active2", &Raft::Active2)
        .Operation("ActiveNpc", &Raft::ActiveNpc)
        .Operation("OutPlane", &Raft::OutPlane);
    using Guide = CheckpointTriggerRongyanTwo;
    Guide::Register<Guide>("CheckpointTriggerRongyanTwo")
        .Operation("Active", &Guide::Active)
        .Operation("Active2", &Guide::Active2);
}
