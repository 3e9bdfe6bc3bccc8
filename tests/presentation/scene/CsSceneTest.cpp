/*
 * Builds a scene from small tables and follows the objects it owns from creation to deletion. The
 * fixture writes the rows and opens the scene; a test then creates walls, magic objects, avatars,
 * sounds or scenery, steps time and looks at what is left. Stage rows time those lives, so the
 * expected moments follow from adding up the steps. A base::Ref reads false once the scene has
 * given its object up, which is how the tests of walls and magic objects see a deletion.
 */
#include "engine/playback/Audio.h"
#include "engine/render/Renderer.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/scene/CsObstacle.h"
#include "presentation/scene/CsSimpleObj.h"
#include "support/game/AvatarEvents.h"
#include "support/game/TestMedia.h"
#include "support/game/TestScene.h"

using namespace Engine::Scene;
using base::Vec3;
using CsObject::CsMagic;

namespace {

class CsSceneTest : public testing::Test, protected TestScene {
protected:
    // Row numbers of the stage table below, which the object tables use as their actions. Wait is
    // of another kind: it fills the second field of each stage row, so that it equals Stay means
    // nothing.
    enum { Wait = 2, Born = 1, Stay = 2, Fade = 3, Glow = 4, Endless = 5 };

    CsSceneTest() {
        // Map 10 has a negative client radius beside a plain one of 7, map 11 leaves its settings
        // empty, and map 12 has no row at all. The expected values show which radius counts and
        // where the default of 4 steps in.
        Add("Scene", R"(
            INT BOOL        INT  SET                                                    SET
            ID  IsServerMap Type ExtConfig                                              ClientExtConfig
            10  1           1    C_CLIENT_VIEW_ZONE_RADIUS=-1;C_VIEW_ZONE_RADIUS=7      禁用自动战斗=1
            11  0           0    -                                                      -)");
        Add("WallObj", "INT INT INT\nID IdleAction DieAction\n5 5 3");
        Add("Wall", R"(
            INT INT        FLOAT FLOAT FLOAT FLOAT
            ID  TemplateID PosX  PosY  PosZ  AngleY
            1   5          1.5   2     3     90
            2   6          1     1     1     0)");
        // Row 1 has a stage for each part of a life, rows 2 and 3 write a missing stage as 0 and
        // as -1, and row 4 starts straight in an idle stage that has no end.
        Add("MagicObj", R"(
            INT INT      INT        INT        INT       SET
            ID  PrefabID BornAction IdleAction DieAction StartAction
            1   600      1          2          3         1=0(0,4)
            2   0        0          0          0         1=0(4)
            3   0        -1         -1         -1        -
            4   0        0          5          3         -)");
        // The tests below find Born and Fade over after one second, Stay after two and Endless
        // still running after five, in step with the fourth value of their rows.
        Open({{Born, Wait, "", 1, 1},
              {Stay, Wait, "", 2, 1},
              {Fade, Wait, "", 1, 1},
              {Glow, Wait},
              {Endless, Wait, "", 0, 1}});
    }
    static ClientLogic::TablePtr Table(const char* name) {
        return ClientLogic::LogicClientConfig::Instance()->GetTable(name);
    }
};

} // namespace

TEST_F(CsSceneTest, ReadsTheRowOfItsMap) {
    const struct {
        int map;
        bool isServerMap, forbidsAutoCombat;
        int type, radius;
    } cases[] = {{10, true, true, 1, 7}, {11, false, false, 0, 4}, {12, false, false, 0, 4}};
    for (const auto& [map, isServerMap, forbidsAutoCombat, type, radius] : cases) {
        CsScene fresh;
        fresh.PreInit(map);
        fresh.Init();
        EXPECT_EQ(fresh.IsServerMap(), isServerMap) << map;
        EXPECT_EQ(fresh.IsForbidAutoCombat(), forbidsAutoCombat) << map;
        EXPECT_EQ(fresh.GetSceneType(), type) << map;
        EXPECT_EQ(fresh.GetClientViewRadius(), radius) << map;
        EXPECT_EQ(bool(fresh.GetSceneConf()), map != 12);
        // The action controller is not part of the fresh scene, so map 11, coming after map 10,
        // also shows that the PVP bit does not linger.
        EXPECT_EQ(Com::GameAction::ActionController().ContainsMask(Com::GameAction::PVP), isServerMap);
    }
}

TEST_F(CsSceneTest, OwnsTheObjectsOfItsMap) {
    scene->AddSceneTable("Obstacle", Table("Wall"));
    const base::Ref<CsObject::CsObj> wall = scene->CreatObstacle(1);
    ASSERT_TRUE(wall);
    EXPECT_EQ(wall->GetPosition(), Vec3(1.5f, 2, 3));
    EXPECT_EQ(wall->GetEulerAngle(), Vec3(0, 90, 0));
    EXPECT_EQ(scene->CreatObstacle(2), nullptr) << "without a template";
    EXPECT_EQ(scene->CreatObstacle(3), nullptr) << "without a row";
    EXPECT_EQ(scene->FindSceneObjBySceneID(1, SCENE_OBJ_OBSTACLE), wall.Get());
    EXPECT_EQ(scene->FindSceneObjBySceneID(1, SCENE_OBJ_MAGIC), nullptr);
    EXPECT_EQ(scene->GetObjList(SCENE_OBJ_MAX_NUM), nullptr);

    const base::Ref<CsAvatar> hero = scene->CreateAvatar(7, TestModels::Hero);
    const base::Ref<CsAvatar> pet = scene->CreateLocalAvatar(TestModels::Wolf);
    EXPECT_EQ(scene->FindSceneObj(7), hero.Get());
    // False deletes at once, without a die stage; where true is passed, that stage has to run out
    // first.
    scene->DeleteSceneObjByUniqueID(pet->GetUniqueID(), false);
    EXPECT_FALSE(pet);

    scene->Close();
    EXPECT_FALSE(wall) << "only this client knew it";
    EXPECT_TRUE(hero) << "its character gives it back";
    EXPECT_EQ(scene->GetSceneTable("Obstacle"), nullptr);
    scene->CleanUp();
    EXPECT_FALSE(hero);
}

TEST_F(CsSceneTest, DeletesEachObjectOnceAlsoWhereIdsCollide) {
    CsAvatar* first = scene->CreateAvatar(7, TestModels::Hero);
    CsAvatar* second = scene->CreateAvatar(7, TestModels::Wolf);
    scene->DeleteSceneObj(first);
    // The second call has to do nothing. Were the avatar put into the pool twice, avatars 8 and 9
    // below would be the same object; were it looked up by its ID, the call would hit the other
    // avatar 7.
    scene->DeleteSceneObj(first);
    EXPECT_EQ(scene->FindSceneObj(7), second);
    EXPECT_EQ(scene->GetObjList(SCENE_OBJ_AVATAR)->size(), 1u);
    EXPECT_EQ(scene->CreateAvatar(8, TestModels::Hero), first);
    EXPECT_NE(scene->CreateAvatar(9, TestModels::Hero), first) << "it lay in the pool once";
}

TEST_F(CsSceneTest, AnObstacleLeavesWhenItsLastStageHasEnded) {
    scene->AddSceneTable("Obstacle", Table("Wall"));
    const base::Ref<CsObject::CsObstacle> wall = scene->CreatObstacle(1);
    EXPECT_EQ(RunningStages(*wall), std::vector<int>{Endless});
    scene->DeleteSceneObj(1, SCENE_OBJ_OBSTACLE, true);
    Step(0.25f, 3);
    ASSERT_TRUE(wall);
    EXPECT_EQ(RunningStages(*wall), std::vector<int>{Fade});
    Step(0.25f);
    EXPECT_FALSE(wall);
}

TEST_F(CsSceneTest, AMagicObjectIsBornStaysAndDies) {
    TestModels::AddProp(*assets, 600, TestAssets::Late)->Add<engine::TrailRenderer>();
    const base::Ref<CsMagic> magic = scene->CreatLocalMagic(1);
    int renderUpdates = 0;
    magic->OnRenderUpdate = [&] { ++renderUpdates; };
    magic->SetPosition({1, 2, 3});
    Step(0.5f);
    EXPECT_EQ(RunningStages(*magic), (std::vector<int>{Born, Glow}));
    EXPECT_EQ(magic->GetModelID(), 0);

    assets->Deliver(600);
    // This second half second ends Born. The model that has just come takes over the position that
    // was set before it existed.
    Step(0.5f);
    EXPECT_EQ(magic->State(), CsMagic::STATE::IDLE);
    EXPECT_EQ(magic->GetModelID(), 600);
    EXPECT_EQ(magic->GetPosition(), Vec3(1, 2, 3));
    // A trail draws a streak along a jump of its node, so it has to be cleared once the model is
    // put in its place.
    EXPECT_EQ(magic->GetTrans()->Get<engine::TrailRenderer>()->ClearCount(), 1);
    EXPECT_EQ(magic->GetRendererList().size(), 1u);
    // Each stage gets its first tick in the frame that starts it.
    Step(0.5f, 3);
    // Idle had 0.5 s in the frame that began it and gets 1.5 s here, which makes its two seconds.
    // Die thus starts in the last of these frames and needs one more step to fill its second.
    EXPECT_EQ(magic->State(), CsMagic::STATE::DIE);
    Step(0.5f);
    EXPECT_FALSE(magic);
    EXPECT_EQ(renderUpdates, 1);
}

TEST_F(CsSceneTest, AMagicObjectWithoutStagesEndsInItsFirstTickWithOrWithoutAPool) {
    const base::LogRecorder log;
    for (const int capacity : {10, 0}) {
        for (const int id : {2, 3}) {
            // With a capacity of 10 an ended object can be kept for reuse, with 0 it cannot. In
            // both cases it leaves during its own tick, while the scene is busy with its objects,
            // so the log is searched for exceptions as well.
            scene->SetObjCsMagicCapacity(capacity);
            const base::Ref<CsMagic> magic = scene->CreatLocalMagic(id);
            Step(0.1f);
            EXPECT_FALSE(magic) << id;
        }
    }
    EXPECT_TRUE(scene->GetObjList(SCENE_OBJ_MAGIC)->empty());
    EXPECT_TRUE(log.Texts(base::LogType::Exception).empty());
}

TEST_F(CsSceneTest, AMagicObjectThatIsToldToDieTakesItsTime) {
    const base::Ref<CsMagic> magic = scene->CreatLocalMagic(4);
    Step(0.5f, 10);
    scene->DeleteSceneObjByUniqueID(magic->GetUniqueID(), true);
    Step(0.5f);
    ASSERT_TRUE(magic) << "the end of the idle stage is not that of the die stage";
    Step(0.5f);
    EXPECT_FALSE(magic);
}

TEST(SceneSoundTest, LoopsWhereItStandsUntilItIsDeleted) {
    TestScene world;
    world.StartManagers();
    AddTestSound(*world.assets, 70, 1, R"("loop": true, "is3D": true, "minDis": 2, "maxDis": 10)");
    world.Add("SceneSoundObj", "INT INT\nID SoundID\n5 70");
    world.Add("Static", "INT INT\nID TemplateID\n1 5\n2 6");
    world.Open();
    const auto table = ClientLogic::LogicClientConfig::Instance()->GetTable("Static");
    EXPECT_EQ(world.scene->CreatSound(table->GetRow(2)), nullptr);
    CsObject::CsSceneSound* river = world.scene->CreatSound(table->GetRow(1));
    river->SetPosition({4, 0, 5});
    world.Step(0.5f, 6);
    const auto sounds = [] { return engine::Node::FindAll<engine::AudioSource>(); };
    ASSERT_EQ(sounds().size(), 1u);
    EXPECT_TRUE(sounds()[0]->IsPlaying()) << "longer than its clip";
    EXPECT_EQ(sounds()[0]->maxDistance, 10);
    river->SetStartScale({3, 3, 3});
    // The reach grows with the scale: 10 from the sound's settings times 3. A scale of zero counts
    // as 1, or the sound would be left without any reach.
    EXPECT_EQ(sounds()[0]->maxDistance, 30);
    river->SetStartScale(Vec3());
    EXPECT_EQ(sounds()[0]->maxDistance, 10) << "its row has no scale";
    EXPECT_EQ(sounds()[0]->GetNode()->Position(), Vec3(4, 0, 5));
    world.scene->DeleteSceneObj(river);
    world.Step(0.5f);
    EXPECT_TRUE(sounds().empty() || !sounds()[0]->IsPlaying());
}

TEST_F(CsSceneTest, SceneryGetsItsNameScaleAndLightMapsWhenItsModelArrives) {
    TestModels::AddProp(*assets, 600, TestAssets::Late);
    engine::Node::Create("roof", TestModels::AddProp(*assets, 601, TestAssets::Late))->Add<engine::MeshRenderer>();
    // A light map entry is keyed by the hash of the child's name. Its first value becomes the
    // index, and its third, 25000000, becomes the 0.25 checked below, so it is counted in
    // hundred-millionths.
    Add("Static", base::Format("INT INT STRING SET\nID TemplateID Name LightMapInfo\n"
                               "1 601 hut {0}=0(3,50000000,25000000,0,100000000);5=0(1,2)\n2 600 well -",
                               base::StringHash("roof")));
    auto* hut = scene->CreatStatic(Table("Static")->GetRow(1));
    hut->SetPosition({4, 0, 5});
    hut->SetStartScale(2);
    // The well is deleted while its model is still on the way, so the delivery below must not
    // bring it to life.
    scene->DeleteSceneObj(scene->CreatStatic(Table("Static")->GetRow(2)));
    Step(0.1f);
    assets->Deliver(600);
    assets->Deliver(601);
    Step(0.1f);

    const engine::Node& body = *hut->GetPrefabInstance()->GO();
    EXPECT_EQ(body.Name(), "hut");
    EXPECT_EQ(body.Position(), Vec3(4, 0, 5));
    EXPECT_EQ(body.LossyScale(), Vec3(2, 2, 2));
    const auto* roof = base::Deref(body.FindChild("roof")).Get<engine::MeshRenderer>();
    EXPECT_EQ(roof->lightmapIndex, 3);
    EXPECT_FLOAT_EQ(roof->lightmapScaleOffset.y, 0.25f);
    EXPECT_FALSE(roof->castShadows);
    EXPECT_EQ(engine::Node::FindAll<engine::MeshRenderer>().size(), 2u) << "nothing came for the well";
}
