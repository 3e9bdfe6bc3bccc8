/*
 * Plays a small level from its gate to its boss and disturbs it on the way; it must still be won
 * and leave nothing behind. The parts of the level call each other by messages, such as
 * Stage(3,Active,61), and the incidents send such messages at odd moments or meddle with the
 * roles. PlayedLevel builds the tables and enters the map, PlayOn acts as the player, and
 * LeftAtTheEnd takes the map down and lists what remains. A run goes in that order, with the
 * incidents between two calls of PlayOn.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/playback/Animation.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "support/base/Seed.h"
#include "support/game/LevelFight.h"
#include "support/game/TestScene.h"
#include "world/battle/PlayerBattle.h"
#include "world/battle/RoleBattle.h"
#include "world/body/RoleBody.h"
#include "world/input/InputManager.h"
#include "world/level/CheckpointConfig.h"
#include "world/level/CheckpointManager.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleDataElement.h"
#include "world/scene/MapCopyManager.h"
#include "world/skills/RoleSkill.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

#include <random>

using base::Vec3;

namespace {

// The tables below repeat these numbers as literals, so a change here must be made there too: 61
// is the npcID of the elevator and the int_0 of two story steps, 50 the MonsterID on the raft.
enum { Imp = 50, Guide = 61, Mount = 70, Boss = 109 };                               // rows of the role table
enum { Lift = 1, Door = 2, Gate = 4, RaftMark = 5, Plane = 6, Fence = 8, Pad = 10 }; // marked objects
// Waves are called like marked objects: the pad sends SceneObject(12,Active), the landing
// SceneObject(13,Active).
enum { FirstWave = 12, LastWave = 13 };
constexpr Vec3 Start{0, 0, -15}; // off the way of the raft, which would bring the player there again

/// A gate and a pad that brings the first wave, a story, a guide to an elevator, a raft with two stretches, and a boss
/// who comes on a platform. Each part starts the next.
constexpr const char* Level = R"json({"dataList": [{"mapID": 1, "Name": "level", "checkpoints": [
    {"class": "CheckpointTriggerActionConfigItem", "cpType": "CheckpointTriggerAction", "ID": 1, "Name": "gate",
     "trigger": 4, "control": true, "doneActive": {"actives": [
        {"delay": 0.3, "actives": [{"ID": 2, "isActive": false}], "camera": 7}]}},
    {"class": "CheckpointTriggerDeliverConfigItem", "cpType": "CheckpointTriggerDeliver", "ID": 2, "Name": "pad",
     "trigger": 10, "filterGroup": 1, "SkillID": 201, "tran": {"PosZ": 2, "RotY": 90},
     "messages": ["SceneObject(12,Active)"]},
    {"class": "CheckpointTriggerRongyanTwoConfigItem", "cpType": "CheckpointTriggerRongyanTwo", "ID": 3,
     "Name": "guide", "parts": [
        {"controlType": 0, "moveto": {"moveto": [4, 0, 4]},
         "doneActive": {"actives": [{"messages": ["Stage(3,Active2,1)"]}]}},
        {"controlType": 3, "rotateto": {"rotateto": [1, 0, 0]},
         "doneActive": {"actives": [{"messages": ["Stage(3,Active2,2)"]}]}},
        {"controlType": 2, "wait": {"waitingDistance": 15},
         "doneActive": {"actives": [{"messages": ["Stage(4,Active)"]}]}}]},
    {"class": "CheckpointDiantiConfigItem", "cpType": "CheckpointDianti", "ID": 4, "Name": "elevator",
     "dianti": 1, "walls": [8], "spawnTime": 1, "pointID": 7, "npcID": 61,
     "doneActive": {"actives": [{"messages": ["Stage(5,ActiveNpc)", "Stage(5,Active)"]}]}},
    {"class": "CheckpointTriggerRongyanOneConfigItem", "cpType": "CheckpointTriggerRongyanOne", "ID": 5, "Name": "raft",
     "PlaneID": 5, "NpcData": {"MonsterID": 61, "Trans": [{"Pos": [2, 0, 2]}]}, "spawnMonsters": [
        {"duration": 1, "movePoint": [12, 0, 0], "allDeath": "Stage(5,Active2,1)", "spawnMonsters": [
            {"IntervalTime": [0.2, 0.4], "SpawnData": {"MonsterID": 50, "Radius": 2, "Count": [2, 2]}},
            {"IntervalTime": [0.5, 0.5], "SpawnData": {"MonsterID": 50, "Radius": 2, "Count": [0, 2]}}]},
        {"duration": 1, "movePoint": [0, 0, 10], "allDeath": "Stage(6,Active)", "spawnMonsters": [
            {"IntervalTime": [0.2, 0.4], "SpawnData": {"MonsterID": 50, "Radius": 2, "Count": [1, 1]}}]}]},
    {"class": "CheckpointTimelineConfigItem", "cpType": "CheckpointTimeline", "ID": 6, "Name": "landing",
     "timeline": {"frames": [
        {"timePoint": 0.2, "messages": ["Stage(5,OutPlane)", "SceneObject(13,Active)", "Stage(7,Active)"]},
        {"timePoint": 0.6, "messages": ["Stage(7,ScreenClose)"]}]}},
    {"class": "CheckpointMap3_bossConfigItem", "cpType": "CheckpointMap3_boss", "ID": 7, "Name": "boss",
     "playerStartPosition": [3, 0, 3], "onPlane": 6, "bossRelativePosition": [0, 0, 5],
     "plane": {"animationID": 6, "clipName": "down"}, "bossClipName": "attack",
     "activeFunc": {"actives": [{"delay": 0.5}]}}]}]})json";

// The death of the first wave starts 500. The steps follow each other by nextStoryID up to 505,
// whose message starts the guide; the storyTime of those before it adds up to 1.3 (0, 0.3, 0.1,
// 0.5 and 0.4). 510 has no successor and is started by incidents alone.
constexpr const char* Story = R"json({"StoryIdList": [
    {"id": 500, "storyType": 1, "storyTime": 0, "nextStoryID": 501},
    {"id": 501, "storyType": 3, "storyTime": 0.3, "nextStoryID": 502, "vPos": {"_x": 4}},
    {"id": 502, "storyType": 4, "storyTime": 0.1, "nextStoryID": 503, "isEnter": true, "int_0": 61,
     "vPos": {"_x": 2, "_z": 1}},
    {"id": 503, "storyType": 4, "storyTime": 0.5, "nextStoryID": 504, "isEnter": true, "int_0": 61, "roleCtrlType": 2,
     "vPos": {"_x": 1}},
    {"id": 504, "storyType": 8, "storyTime": 0.4, "nextStoryID": 505, "dialogueType": 0, "int_0": 3},
    {"id": 505, "storyType": 12, "messages": ["Stage(3,Active,61)"]},
    {"id": 510, "storyType": 3, "storyTime": 0.6, "cameraType": 3}]})json";

class PlayedLevel : public LevelFight {
public:
    PlayedLevel() {
        for (const int row : {Imp, Guide, Boss, Mount}) AddRoleRow({}, row);
        engine::Node::Create("Camera001", assets.Template(600, "rig", TestAssets::Soon));
        AddToTable<QTEConfig>(R"json({"data": {"1": {"class": "QTEBoss1000ConfigItem", "ID": 1,
            "scriptType": "QTEBoss1000", "cameraID": 600}}})json");
        AddSkill(201, "SkillDeliver", R"("animationName": ["attack"], "timeEventID": [0], "effectPlay": [0],
                                         "soundPlay": [0], "shakePlay": [0])",
                 R"("targetType": 1)");
        for (const int id : {Lift, Door, RaftMark, Plane, Fence}) Mark(id);
        // Gate and pad lie one unit above the point where Enter puts the player, so he needs no
        // walk to set them off.
        for (const int id : {Gate, Pad}) Mark(id, Start + Vec3::Up).GetNode()->Add<engine::BoxCollider>();
        auto* clip = engine::NewAsset<engine::AnimationClip>();
        // The boss's checkpoint asks for a clip of this name on the plane.
        clip->SetName("down");
        Marked(Plane).Add<engine::Animation>()->clips = {clip};
        AddWave(FirstWave, Imp, 3, "Story(500)");
        AddWave(LastWave, Boss, 1, "MapCopy(2)");
        AddToTable<StoryConfig>(Story);
        AddToTable<ChatStoryConfig>(R"json({"dataList": [{"id": 3, "sRoleStaticIDs": "61", "fNextIDTime": 0.6,
            "sNextIDs": "-1", "nSound": "-1", "sActionName": "attack"}]})json");
        AddToTable<CheckpointConfig>(Level);
        // The parent that the player must have again at the end, after platforms and mounts.
        root_ = Caster().GetTrans()->Parent();
        CamerasManager::Current()->SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, true);
        Step(0.5f);
        // This comes after the set-up has settled and before the level is entered, so whatever the
        // level makes counts as left behind if it is still there at the end.
        Remember();
        Enter();
    }
    // Also used to come back after the map was left. The player is moved one step after loading,
    // to the gate and the pad.
    void Enter() {
        Man::Checkpoint()->LoadMapCp(MapID);
        Step(0.1f);
        Caster().SetPosition(Start);
    }
    /// The player kills somebody as often as he can, and follows the guide. True when the level is won.
    bool PlayOn(float seconds) {
        // The player's kills are at least 0.3 s apart, so a wave of three takes him 0.6 s or more
        // from the first to the last, which leaves time for incidents in between.
        constexpr float Blow = 0.3f, Sight = 15;
        return StepUntil(
            [&] {
                // While the input is off or the player is dead he does nothing, but time goes on.
                const bool isWon = Man::Copy()->GetCopyState() == MapCopyManager::CopyState::Finsh;
                if (isWon || !Man::Input()->IsInputEnabled() || Caster().IsDead()) return isWon;
                if (engine::Time::Now() < lastBlow_ + Blow) return false;
                // Kept in the level and not in this call, so that many short calls, as
                // SkippedStory makes, strike no faster than one long one.
                lastBlow_ = engine::Time::Now();
                for (const int row : {Imp, Boss})
                    if (const auto alive = RolesOf(row); !alive.empty()) {
                        alive[0]->Die();
                        return false;
                    }
                const auto guides = RolesOf(Guide);
                if (!guides.empty() && Distance(guides[0]->Position(), Caster().Position()) > Sight)
                    Caster().SetPosition(guides[0]->Position() + Vec3::Right);
                return false;
            },
            seconds);
    }
    // A role may be gone when its turn comes, hence the test of each reference.
    static void Each(std::initializer_list<int> rows, void (*act)(Role&)) {
        for (const int row : rows)
            for (const auto& role : RolesOf(row))
                if (role) act(*role);
    }
    void Revive() {
        Caster().Resurrection();
        Man::Event().Send("MapCopy(3)");
        Caster().SetPosition(Start);
    }
    // Gives the names of what remains; an empty list is success. Two seconds let the end of the
    // level play out, then roles, map and story are cleared, and five more seconds let what fades
    // or is on its way go before the count.
    std::vector<std::string> LeftAtTheEnd() {
        Step(2);
        Each({Imp, Guide, Boss}, [](Role& role) { role.Destroy(); });
        Unload();
        Man::Story()->LeaveMap();
        Caster().Data().CurrentDirection = {}; // as the stick does
        Step(5);
        auto left = LeftBehind();
        if (Caster().GetTrans()->Parent() != root_) left.emplace_back("platform");
        if (!CamerasManager::Current()->IsInState(Engine::Camera::CAMERA_STATE::FOLLOW_ONE))
            left.emplace_back("camera");
        return left;
    }

private:
    // The node is inactive while it is filled, so the trigger wakes with its ID, message and entry
    // set. Active from the start, it could wake before it has them.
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

    const engine::Node* root_ = nullptr;
    float lastBlow_ = 0;
};

// The name becomes the last part of the test's name, so it must be unique and made of letters and
// digits. Chains list it when they fail.
struct Incident {
    std::string name;
    void (*happens)(PlayedLevel&);
};

void Fell(Role& role) { role.Ele<RoleBattle>()->HurtBehaviour(HitType::Hit_Down, 0, 0, {0, 0, 1}); }
// Sends for example Stage(4,Active). The guide's checkpoint is told the role row as well, so 3
// gives Stage(3,Active,61), as step 505 of the story does. The number is a template argument,
// which makes each instance a plain function for the table.
template<int Checkpoint>
void StartAgain(PlayedLevel&) {
    Man::Event().Send("Stage(" + std::to_string(Checkpoint) + ",Active" + (Checkpoint == 3 ? ",61)" : ")"));
}

// Puts the player on a mount for 0.8 s while the level goes on, then takes him off, or lets the
// mount die under him.
template<bool Dies>
void Ride(PlayedLevel& level) {
    const base::Ref<Role> mount = Man::Roles()->CreatRole(Mount, level.Caster().Position(), {}, true);
    mount->SetGroup(GroupType::Player);
    level.PlayOn(0.1f);
    mount->Body().AttachRole(level.Caster(), CHILD_EFFECT_POINT::TOP, {}, {});
    level.PlayOn(0.8f);
    if (!mount) return;
    if (Dies)
        mount->Die();
    else
        mount->Body().DetachRole(level.Caster());
    level.PlayOn(0.3f);
    // LeftAtTheEnd removes no mounts, so one that is still there would count as left behind.
    if (mount) mount->Destroy();
}

// Each of these can come at any of the moments, even in a level that is already won, so those that
// need an imp or a guide do nothing when there is none. Nothing is the run for comparison.
const Incident Incidents[] = {
    {"Nothing", [](PlayedLevel&) {}},
    {"Death",
     [](PlayedLevel& level) {
         level.Caster().Die();
         level.PlayOn(1.5f);
         level.Revive();
     }},
    {"ShortDeath",
     [](PlayedLevel& level) {
         level.Caster().Die();
         level.Revive();
     }},
    {"SkippedStory",
     [](PlayedLevel& level) {
         // Slices of 0.02 s catch the start of a story closely, so that the jump 0.2 s later falls
         // into its first steps. A level that is won first ends the search too.
         level.StepUntil([&] { return level.PlayOn(0.02f) || Man::Story()->IsRuning(); });
         level.PlayOn(0.2f);
         Man::Story()->JumpStory();
     }},
    {"Blow", [](PlayedLevel& level) { Fell(level.Caster()); }},
    {"BlowOnTheGuide", [](PlayedLevel&) { PlayedLevel::Each({Guide}, Fell); }},
    {"NewBody", [](PlayedLevel& level) { level.Caster().ChangeBody(Arena::OtherModel); }},
    {"WayBack", [](PlayedLevel& level) { level.Caster().SetPosition(Start); }},
    {"Massacre",
     [](PlayedLevel&) {
         PlayedLevel::Each({Imp, Boss}, [](Role& role) { role.Die(); });
     }},
    {"NobodyLeft",
     [](PlayedLevel&) {
         PlayedLevel::Each({Imp, Boss}, [](Role& role) { role.Perish(); });
     }},
    {"AnotherStory",
     [](PlayedLevel&) {
         PlayedLevel::Each({Imp}, [](Role& role) { role.Die(); });
         Man::Story()->StartStory(510); // before that of the wave, which is on its way
     }},
    {"MapLeft",
     [](PlayedLevel& level) {
         // The same clearing as at the end, but the level is entered again after 0.5 s and must be
         // won from its gate. Meanwhile the player waits 6 units off the gate, so that Enter
         // brings him to it anew.
         PlayedLevel::Each({Imp, Guide, Boss}, [](Role& role) { role.Destroy(); });
         level.Unload();
         Man::Story()->LeaveMap();
         level.Caster().Skill()->StopAllSkill(); // he comes as another role
         level.Caster().SetPosition({0, 0, -9});
         level.Step(0.5f);
         level.Enter();
     }},
    {"Speech", [](PlayedLevel&) { Man::Event().Send("Chatbubble_TXT_Delay(3,0)"); }},
    {"GateAgain", StartAgain<1>},
    {"PadAgain", StartAgain<2>},
    {"GuideAgain", StartAgain<3>},
    {"ElevatorAgain", StartAgain<4>},
    {"RaftAgain", StartAgain<5>},
    {"LandingAgain", StartAgain<6>},
    {"BossAgain",
     [](PlayedLevel&) {
         // The landing sends these 0.4 s apart; here no time passes between them.
         for (const char* event : {"Stage(7,Active)", "Stage(7,ScreenClose)"}) Man::Event().Send(event);
     }},
    {"WaveAgain", [](PlayedLevel&) { Man::Event().Send("SceneObject(12,Active)"); }},
    {"StoryEvent", [](PlayedLevel&) { Man::Event().Send("Story(510)"); }},
    {"StoryTwice",
     [](PlayedLevel& level) {
         // 510 has a storyTime of 0.6, so 500 breaks in halfway, at 0.3.
         Man::Event().Send("Story(510)");
         level.PlayOn(0.3f);
         Man::Event().Send("Story(500)");
     }},
    {"Raised",
     [](PlayedLevel& level) {
         const auto alive = PlayedLevel::RolesOf(Imp);
         if (alive.empty()) return;
         alive[0]->Die();
         // The body may be gone after 0.2 s, hence the second test. Otherwise the imp rises and
         // has to die again.
         level.PlayOn(0.2f);
         if (alive[0]) alive[0]->Resurrection();
     }},
    {"Ride", Ride<false>},
    {"LastRide", Ride<true>},
    {"Event",
     [](PlayedLevel& level) {
         const auto alive = PlayedLevel::RolesOf(Imp);
         if (!alive.empty()) level.Caster().QTE()->PlayQte(1, alive[0].Get());
     }},
    {"TimeStands",
     [](PlayedLevel& level) {
         // Frames pass but no game time does. The scale is global and must be set back, or the
         // clock that PlayOn strikes by would stand still.
         engine::Time::SetScale(0);
         level.Step(0.5f);
         engine::Time::SetScale(1);
     }},
};

class PlayedLevels : public testing::TestWithParam<Incident> {};

} // namespace

TEST_P(PlayedLevels, AreWonWheneverItHappens) {
    for (const float moment : {0.5f, 2.9f, 4.1f, 6.5f, 7.5f, 8.4f, 9.3f, 10.4f}) {
        SCOPED_TRACE(moment);
        // Each moment gets a level of its own, as an incident can't be undone. The first PlayOn
        // may win already; the second then has nothing left to do.
        PlayedLevel level;
        level.PlayOn(moment);
        GetParam().happens(level);
        EXPECT_TRUE(level.PlayOn(40));
        EXPECT_EQ(level.LeftAtTheEnd(), std::vector<std::string>());
        EXPECT_EQ(level.TakeErrors(), std::vector<std::string>());
    }
}

/// Always the same chains, but others with --gtest_filter=PlayedLevel* --gtest_shuffle --gtest_repeat=100.
TEST(PlayedLevelTest, IsWonAfterAnyChainOfThem) {
    const int seed = Seed();
    // This generator takes a seed of 0 for 1, so without the addition the seeds 0 and 1 would give
    // the same chains.
    std::minstd_rand chance(static_cast<unsigned>(1 + seed));
    const auto draw = [&](std::size_t range) { return chance() / 7 % range; };
    for (int chain = 0; chain < 30; ++chain) {
        PlayedLevel level;
        std::string acts;
        // A chain starts after 0 to 9.9 s and has two to four incidents with 0 to 2.4 s before
        // each; it ends early when the level is won. All draws share one sequence, so one more or
        // less changes whatever is drawn after it.
        level.PlayOn(0.1f * static_cast<float>(draw(100)));
        for (std::size_t left = 2 + draw(3); left > 0 && !level.PlayOn(0.1f * static_cast<float>(draw(25))); --left) {
            const Incident& incident = Incidents[draw(std::size(Incidents))];
            acts += incident.name + " ";
            incident.happens(level);
        }
        EXPECT_TRUE(level.PlayOn(40)) << acts;
        EXPECT_EQ(level.LeftAtTheEnd(), std::vector<std::string>()) << acts;
        EXPECT_EQ(level.TakeErrors(), std::vector<std::string>()) << acts;
    }
}

INSTANTIATE_TEST_SUITE_P(Through, PlayedLevels, testing::ValuesIn(Incidents),
                         [](const auto& info) { return info.param.name; });
