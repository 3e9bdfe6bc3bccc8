/*
 * Runs the client against an in-memory server, so that a test can send messages and read back game
 * events and message ids. The constructor registers the client, its scripts and a reader for data
 * files; Login goes as far as the list of characters, and Enter goes on from there to a map.
 * Tables have to be added before the first of these, as Login initializes the framework with them.
 * Requests for files wait in a queue that Frame empties, so a map loads only while frames run.
 */
#include "support/game/TestWorld.h"

#include "api/Register.h"
#include "client/Register.h"
#include "common/framework/Framework.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/objects/InterfaceCenter.h"
#include "resources/storage/DataFiles.h"
#include "support/game/HeardEvents.h"
#include "support/game/LocalTables.h"

using namespace ClientLogic;
using base::Vec3;
using Client::StageManager;

// Cells go along x first and then along z. With size 2 and only the cell x = 1, z = 0 closed, the
// mask is "1|0|1|1|".
std::string GridTable(int size, const std::function<bool(int x, int z)>& isOpen) {
    std::string heights, mask;
    for (int cell = 0; cell < size * size; ++cell) {
        heights += "10|"; // the grid lies a tenth above the ground
        mask += isOpen(cell % size, cell / size) ? "1|" : "0|";
    }
    return "INT INT ARRAYUINT16 ARRAYBYTE\nID Size PointsY Mask\n1 " + std::to_string(size) + " " + heights + " " +
           mask;
}

TestWorld::TestWorld() : bridge(std::make_unique<Client::LogicGraphicInterface>()) {
    SetTestSecrets();
    RegisterClient();
    assets = std::make_unique<TestAssets>();
    for (const int body : {TestModels::HeroBody, TestModels::WolfBody}) TestModels::AddBody(*assets, body);
    RegisterScripts(scripts);
    engine::Node::Create("GameManager")->Add<Com::Manager::UIEventManager>()->InitStart(scripts);
    GatherEvents(scripts);
    // The reader only queues an answer. The text in grid is read when the answer runs, so a test
    // may replace it until then; any path that doesn't end in grid.dat is answered with nothing.
    Com::Res::DataFiles::SetReader([this](const std::string& path, Com::Res::DataFiles::Done done) {
        answers_.push_back([this, path, done = std::move(done)] {
            done(path.ends_with("grid.dat") ? std::optional(Pack("grid", grid)) : std::nullopt);
        });
    });
    Logic().Init(*bridge);
}

// The body runs before the members are destroyed, so server, scripts, bridge and assets still
// exist during the reset.
TestWorld::~TestWorld() { base::Statics::Reset(); }

void TestWorld::Login() {
    // Of two tables with one name the first stays, which is the test's own.
    TestModels::AddTables(*this, actions);
    Add("Scene", "INT BOOL SET\nMapID IsServerMap ClientFiles\n10 1 Path=grid\n11 1 Path=grid\n12 0 -");
    Add("ClientRoleTemplate", "INT BYTE BYTE INT\nID Role Sex ModelID\n1 0 0 7");
    Add("Monster", "INT STRING INT BYTE STRING\nID Name ModelID Rank Title\n31 Wolf 8 0 -\n32 Alpha 8 1 BOSS");
    // Comes after the rows above, since the first table of a name stays.
    InstallEmptyTables();
    Framework::Instance().OnInitialize();
    StageManager& stages = StageManager::Instance();
    stages.Init();
    stages.EnterGame();
    Reconnect();
}

// Plays both sides of a login: the client starts, then the server's answers follow in the order
// registration, account, characters. The events of the last frame are dropped.
void TestWorld::Reconnect() {
    StageManager::Instance().ChangeStage(Client::STAGE_LOGIN, true);
    Logic().Start("127.0.0.1", 1, "account", "secret", 1, 2, 3, RELOGIN_MODE_NONE);
    Logic().HeartBeat();
    Tell(PDClientRegisterResult());
    PDAccountLoginResult login;
    login.Result = 0;
    login.NowServerTime = 1'700'000'000;
    login.UTCOffset = 0;
    Tell(login);
    PDGetCharListResult list;
    CharModel character;
    // Enter logs in with this GUID and gives it to the main player, so the three have to agree.
    character.CharGUID = 1;
    list.Data.Add(character);
    Tell(list);
    Step();
}

void TestWorld::Enter(Vec3 place, std::uint16_t map) {
    // Both steps are skipped when already done, so a test can call Enter again to change the map.
    if (!StageManager::Instance().GetActiveStage()) Login();
    if (!Client::World()) LogicModule<BaseLogic>().CharLogin_Request(1);
    PDEnterSceneNotify scene;
    scene.SceneID = 0x30000u + map;
    scene.SceneKey.MapID = map;
    Tell(scene);
    // Sent takes the ids away as it reads them, so each round sees only new ones. After 200 frames
    // of 0.05 s, ten seconds of game time, it gives up.
    for (int frames = 0; std::ranges::count(Sent(), MessageId<PDEnterSceneConfirm>) == 0; ++frames) {
        if (frames == 200) throw base::InvalidOperation("the map doesn't load");
        Step();
    }
    Client::CharacterManager::Instance().SetMonsterViewCount(200);
    PDNewPlayer player = PlayerAt(PlayerID, place);
    player.CharGUID = 1;
    Tell(player);
    Tell(PDEnterSceneComplete());
    // Both results are thrown away, so that the test's first look starts empty.
    Step(6);
    Sent();
}

void TestWorld::Frame(float seconds) {
    engine::Frame::Step(seconds);
    // The queue is swapped for an empty one before the answers run, as an answer may ask for
    // another file and so append to it. Such a request waits for the next frame.
    if (!answers_.empty())
        for (const auto& answer : std::exchange(answers_, {})) answer();
    Logic().HeartBeat();
    StageManager::Instance().HeartBeat(TimeAPI::GetTick());
    Engine::InterfaceCenter::Instance().Update(seconds);
    Engine::InterfaceCenter::Instance().LateUpdate(seconds);
}

std::string TestWorld::Step(int frames, float seconds) {
    for (int i = 0; i < frames; ++i) Frame(seconds);
    return Events();
}

std::string TestWorld::Events() { return TakeEvents(scripts); }

void TestWorld::StopListening() { scripts.RunText("said = nil"); }

std::vector<int> TestWorld::Sent() {
    // Without the flush, messages that the client still holds would be missing from this look.
    Logic().GetNetHandler().Flush();
    std::vector<int> ids = server.ReceiveIds();
    std::erase(ids, MessageId<PDPing>);
    return ids;
}

PDNewPlayer TestWorld::PlayerAt(std::uint32_t id, Vec3 place) {
    PDNewPlayer player = NewPlayer(id, id);
    player.Pos = {place.x, place.z};
    player.BaseInfo.MaxHP = player.BaseInfo.CurHP = 100;
    player.BaseInfo.Speed = Speed;
    player.BaseInfo.Level = 10;
    player.BaseInfo.Branch = player.ModelInfo.Role = player.ModelInfo.Sex = 0;
    return player;
}

PDMoveToResult TestWorld::WalkOf(std::uint32_t id, POS from, POS to) {
    PDMoveToResult walk;
    walk.ObjID = id;
    walk.OwnerPos = from;
    walk.TargetPos = to;
    return walk;
}

PDNewMonster TestWorld::MonsterAt(std::uint32_t id, Vec3 place, int template_id, int hp) {
    PDNewMonster monster = NewMonster(template_id, id);
    monster.Pos = {place.x, place.z};
    // Has to come before the lines below, or it would overwrite them. The maximum stays at the
    // player's 100, so hp = 30 makes a wounded monster.
    monster.BaseInfo.CopyFrom(PlayerAt(id, place).BaseInfo);
    monster.BaseInfo.TemplateID = template_id;
    monster.BaseInfo.ModelID = TestModels::Wolf;
    monster.BaseInfo.CurHP = hp;
    return monster;
}

void TestWorld::AddEnemy(std::uint32_t id, Vec3 place, int template_id, int hp) {
    // The monster goes first, as the message about its camp refers to it by id.
    Tell(MonsterAt(id, place, template_id, hp));
    PDCampUpdateResult camp;
    camp.ObjID = id;
    camp.CampRelation = CAMP_ENEMY;
    Tell(camp);
}

void TestWorld::Learn(const std::vector<std::uint32_t>& skills) {
    PDGetSkillsResult learned;
    for (const std::uint32_t id : skills) {
        SkillInfo skill;
        skill.SkillID = id;
        learned.Skills.SkillList.Add(skill);
    }
    Tell(learned);
    PDGetSkillSlotResult slots;
    // Needs at least one skill, as front() of an empty list is undefined.
    slots.SkillSlot.SkillSlotList[1].SkillID = skills.front();
    slots.SkillSlot.SkillSlotList[1].IsActive = 1;
    Tell(slots);
    Sent();
}
