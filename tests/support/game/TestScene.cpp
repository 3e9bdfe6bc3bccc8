/*
 * Sets up a client scene for tests and drives it by hand. The constructor registers the client and
 * loads the three test bodies, Open fills the tables and starts the scene, and Step advances
 * engine, scene, characters and interface in turn. Step, Settle and NewAvatar use the scene, so
 * Open has to come before them.
 */
#include "support/game/TestScene.h"

#include "client/Register.h"
#include "common/framework/Framework.h"
#include "engine/core/Frame.h"
#include "presentation/objects/InterfaceCenter.h"
#include "support/game/LocalTables.h"

TestScene::TestScene() {
    RegisterClient();
    assets = std::make_unique<TestAssets>();
    for (const int body : {TestModels::HeroBody, TestModels::WolfBody, TestModels::FeathersBody})
        TestModels::AddBody(*assets, body);
}

void TestScene::StartManagers() {
    // The tables have to be in place before the managers initialize.
    InstallEmptyTables();
    Framework::Instance().OnInitialize();
}

void TestScene::Open(const std::vector<ActionRow>& actions) {
    TestModels::AddTables(*this, actions);
    // The row for map 1, the id that PreInit gets below; 0 marks it as no server map.
    Add("Scene", "INT BOOL\nID IsServerMap\n1 0");
    scene = std::make_unique<Ground>();
    // Goes through the setters as member pointers, giving each pool room for 10.
    for (const auto capacity :
         {&Ground::SetObjCsAvatarCapacity, &Ground::SetObjCsMagicCapacity, &Ground::SetObjCsStaticObjCapacity,
          &Ground::SetCharGOCreatorCapacity, &Ground::SetOtherGOCreatorCapacity, &Ground::SetStaticGOCreatorCapacity,
          &Ground::SetDefaultCreatorCapacity})
        (*scene.*capacity)(10);
    scene->PreInit(1);
    scene->Init();
    Engine::Characters::CsCharacterManager::Instance().SetScene(scene.get());
}

void TestScene::Step(float seconds, int frames) {
    for (int i = 0; i < frames; ++i) {
        engine::Frame::Step(seconds);
        // Read once per frame, so that scene and characters beat with the same time.
        const std::uint32_t tick = ClientLogic::TimeAPI::GetTick();
        scene->HeartBeat(tick);
        Engine::Characters::CsCharacterManager::Instance().HeartBeat(tick, mainPlayer.Get());
        Engine::InterfaceCenter::Instance().Update(seconds);
        Engine::InterfaceCenter::Instance().LateUpdate(seconds);
    }
}

TestScene::CsAvatar& TestScene::NewAvatar(int model, base::Vec3 position) {
    CsAvatar& avatar = *scene->CreateLocalAvatar(model);
    avatar.SetPosition(position);
    // The position is set first, so the body arrives with the avatar already in place.
    Settle();
    return avatar;
}

testing::AssertionResult IsNear(base::Vec3 actual, base::Vec3 expected, float tolerance) {
    if (Distance(actual, expected) <= tolerance) return testing::AssertionSuccess();
    return testing::AssertionFailure() << '(' << actual.x << ", " << actual.y << ", " << actual.z << ") instead of ("
                                       << expected.x << ", " << expected.y << ", " << expected.z << ')';
}
