#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/physics/Collider.h"
#include "engine/playback/Animation.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "support/game/LevelFight.h"
#include "support/game/TestScene.h"
#include "world/battle/PlayerBattle.h"
#include "world/body/RoleBody.h"
#include "world/input/InputManager.h"
#include "world/level/CheckpointConfig.h"
#include "world/level/CheckpointManager.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/scene/MapCopyManager.h"
#include "world/story/ChatManager.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using base::Vec3;

namespace {

enum Rows { Imp = 50, Guide = 61, Boss = 109 };
enum Marks { Lift = 1, Door = 2, Gate = 4, RaftMark = 5, Plane = 6, Fence = 8 };
enum Waves { First = 12, Last = 13 };

/// A gate with a wave behind it, a story, an elevator, a raft with two stretches, and a boss who comes on a platform.
constexpr const char* Level = R"json({"dataList": [{"mapID": 1, "Name": "level", "checkpoints": [
    {"class": "CheckpointTriggerActionConfigItem", "cpType": "CheckpointTriggerAction", "ID": 1, "Name": "gate",
     "trigger": 4, "control": true, "doneActive": {"actives": [
        {"delay": 0.3, "actives": [{"ID": 2, "isActive": false}], "camera": 7, "messages": ["SceneObject(12,Active)"]}]}},
    {"class": "CheckpointDiantiConfigItem", "cpType": "CheckpointDianti", "ID": 2, "Name": "elevator",
     "dianti": 1, "walls": [8], "spawnTime": 1, "pointID": 7, "npcID": 61,
     "doneActive": {"actives": [{"messages": ["Stage(3,ActiveNpc)", "Stage(3,Active)"]}]}},
    {"class": "CheckpointTriggerRongyanOneConfigItem", "cpType": "CheckpointTriggerRongyanOne", "ID": 3, "Name": "raft",
     "PlaneID": 5, "NpcData": {"MonsterID": 61, "Trans": [{"Pos": [2, 0, 2]}]}, "spawnMonsters": [
        {"duration": 1, "movePoint": [12, 0, 0], "allDeath": "Stage(3,Active2,1)", "spawnMonsters": [
            {"IntervalTime": [0.2, 0.4], "SpawnData": {"MonsterID": 50, "Radius": 2, "Count": [2, 2]}},
            {"IntervalTime": [0.5, 0.5], "SpawnData": {"MonsterID": 50, "Radius": 2, "Count": [0, 2]}}]},
        {"duration": 1, "movePoint": [0, 0, 10], "allDeath": "Stage(4,Active)", "spawnMonsters": [
            {"IntervalTime": [0.2, 0.4], "SpawnData": {"MonsterID": 50, "Radius": 2, "Count": [1, 1]}}]}]},
    {"class": "CheckpointTimelineConfigItem", "cpType": "CheckpointTimeline", "ID": 4, "Name": "landing",
     "timeline": {"frames": [{"timePoint": 0.2, "messages": ["Stage(3,OutPlane)", "SceneObject(13,Active)", "Stage(5,Active)"]},
                             {"timePoint": 0.6, "messages": ["Stage(5,ScreenClose)"]}]}},
    {"class": "CheckpointMap3_bossConfigItem", "cpType": "CheckpointMap3_boss", "ID": 5, "Name": "boss",
     "playerStartPosition": [3, 0, 3], "onPlane": 6, "bossRelativePosition": [0, 0, 5],
     "plane": {"animationID": 6, "clipName": "down"}, "bossClipName": "attack", "activeFunc": {"actives": [{"delay": 0.5}]}}
    ]}]})json";

constexpr const char* Story = R"json({"StoryIdList": [
    {"id": 500, "storyType": 1, "storyTime": 0, "nextStoryID": 501, "isJump": true},
    {"id": 501, "storyType": 3, "storyTime": 0.3, "nextStoryID": 502, "cameraType": 1, "vPos": {"_x": 4}},
    {"id": 502, "storyType": 4, "storyTime": 0.1, "nextStoryID": 503, "isEnter": true, "int_0": 61, "vPos": {"_x": 2, "_z": 1}},
    {"id": 503, "storyType": 4, "storyTime": 0.5, "nextStoryID": 504, "isEnter": true, "int_0": 61, "roleCtrlType": 2, "vPos": {"_x": 1}},
    {"id": 504, "storyType": 8, "storyTime": 0.4, "nextStoryID": 505, "dialogueType": 0, "int_0": 3},
    {"id": 505, "storyType": 12, "messages": ["Stage(2,Active)"]},
    {"id": 600, "storyType": 2, "storyTime": 0.5}]})json";

class PlayedLevel : public LevelFight {
public:
    PlayedLevel() {
        AddRoleRow({}, Imp);
        AddRoleRow({}, Boss);
        AddRoleRow({}, Guide);
        auto* clip = engine::NewAsset<engine::AnimationClip>();
        clip->SetName("down");
        Mark(Door, {4, 0, 9});
        Mark(Gate, {0, 1, 5}).GetNode()->Add<engine::BoxCollider>();
        for (const int id : {Lift, RaftMark, Plane, Fence}) Mark(id);
        Marked(Plane).Add<engine::Animation>()->clips = {clip};
        AddWave(First, Imp, 3, "Story(500)");
        AddWave(Last, Boss, 1, "MapCopy(2)");
        AddToTable<StoryConfig>(Story);
        AddToTable<ChatStoryConfig>(
            R"json({"dataList": [{"id": 3, "sRoleStaticIDs": "61", "fNextIDTime": 0.6, "sNextIDs": "-1", "nSound": "-1", "sActionName": "-1"}]})json");
        AddToTable<CheckpointConfig>(Level);
        root = Caster().GetTrans()->Parent();
        Step(0.5f);
        Remember();
        Man::Checkpoint()->LoadMapCp(MapID);
        Step(0.1f);
        Caster().SetPosition({0, 0, 5});
    }
    static void AddWave(int id, int row, int count, const char* message) {
        engine::Node* node = engine::Node::Create("wave");
        node->SetActive(false);
        engine::Node::Create("point", node)->SetLocalPosition({-6, 0, 3});
        auto& wave = *node->Add<MobSpawnTrigger>();
        wave.ID = id;
        wave.AllDeadMessage = {message};
        MobSpawnData& entry = wave.MobRoles.emplace_back();
        entry.RoleStaticID = row;
        entry.MinCount = entry.MaxCount = count;
        node->SetActive(true);
    }
    /// The player fights as soon as he can, and kills one each time.
    bool PlayOn(float seconds) {
        for (float time = 0; time < seconds; time += FrameTime) {
            if (Man::Copy()->GetCopyState() == MapCopyManager::CopyState::Finsh) return true;
            if (++frame % 15 == 0 && Man::Input()->IsInputEnabled() && !Caster().IsDead())
                for (const int row : {Imp, Boss})
                    if (const auto alive = RolesOf(row); !alive.empty()) {
                        alive[0]->Die();
                        break;
                    }
            Step();
        }
        return Man::Copy()->GetCopyState() == MapCopyManager::CopyState::Finsh;
    }

    const engine::Node* root = nullptr;
    int frame = 0;
};

struct Incident {
    const char* name;
    void (*happens)(PlayedLevel&);
};
const Incident Incidents[] = {
    {"nothing", [](PlayedLevel&) {}},
    {"the player dies and is revived",
     [](PlayedLevel& level) {
         level.Caster().Die();
         level.PlayOn(1.5f);
         level.Caster().Resurrection();
         Man::Event().Send("MapCopy(3)");
     }},
    {"the player dies and is revived at once",
     [](PlayedLevel& level) {
         level.Caster().Die();
         level.Caster().Resurrection();
         Man::Event().Send("MapCopy(3)");
     }},
    {"the story is skipped",
     [](PlayedLevel& level) {
         for (int i = 0; i < 100 && !Man::Story()->IsRuning(); ++i) level.PlayOn(0.02f);
         level.PlayOn(0.2f);
         Man::Story()->JumpStory();
     }},
    {"the server plays a story", [](PlayedLevel&) { Man::Story()->StartStory(600); }},
    {"he is struck",
     [](PlayedLevel& level) {
         static_cast<MainPlayer&>(level.Caster()).PlayerBattle().HurtBehaviour(HitType::Hit_Down, 0, 0, {0, 0, 1});
     }},
    {"he changes his body", [](PlayedLevel& level) { level.Caster().ChangeBody(Arena::OtherModel); }},
    {"he goes back to the gate", [](PlayedLevel& level) { level.Caster().SetPosition({0, 0, 5}); }},
    {"all monsters die",
     [](PlayedLevel& level) {
         for (const int row : {Imp, Boss, Guide})
             for (const auto& role : level.RolesOf(row)) role->Die();
     }},
    {"the gate comes again", [](PlayedLevel&) { Man::Event().Send("Stage(1,Active)"); }},
    {"the elevator comes again", [](PlayedLevel&) { Man::Event().Send("Stage(2,Active)"); }},
    {"the raft comes again", [](PlayedLevel&) { Man::Event().Send("Stage(3,Active)"); }},
    {"the entrance comes again", [](PlayedLevel&) {
         Man::Event().Send("Stage(5,Active)");
         Man::Event().Send("Stage(5,ScreenClose)");
     }},
};

} // namespace

class PlayedLevels : public testing::TestWithParam<Incident> {};

TEST_P(PlayedLevels, ComeToTheirEnd) {
    for (float moment = 0; moment < 12; moment += 0.25f) {
        SCOPED_TRACE(moment);
        PlayedLevel level;
        if (level.PlayOn(moment)) break;
        GetParam().happens(level);
        if (!level.PlayOn(40)) {
            ADD_FAILURE() << "stuck: input " << Man::Input()->IsInputEnabled() << " story " << Man::Story()->IsRuning()
                          << " imps " << level.RolesOf(Imp).size() << " bosses " << level.RolesOf(Boss).size()
                          << " dead " << level.Caster().IsDead();
        }
        level.Step(3);
        if (!Man::Input()->IsInputEnabled()) ADD_FAILURE() << "no input";
        level.Unload();
        for (const int row : {Imp, Boss, Guide})
            for (const auto& role : level.RolesOf(row)) role->Die();
        level.Step(5);
        EXPECT_EQ(level.Caster().GetTrans()->Parent(), level.root);
        EXPECT_EQ(level.LeftBehind(), std::vector<std::string>());
        EXPECT_EQ(level.TakeErrors(), std::vector<std::string>());
    }
}

INSTANTIATE_TEST_SUITE_P(Through, PlayedLevels, testing::ValuesIn(Incidents), [](const auto& info) {
    std::string name = info.param.name;
    std::erase_if(name, [](char c) { return c == ' '; });
    return name;
});
