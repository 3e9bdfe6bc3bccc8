/*
 * Checks which objects the culler brings in and takes out as the camera moves along the x axis.
 * Rocks write to a log at Enter and Exit, so a string shows what happened and in what order; other
 * tests use rows of the scene and geometry placed in the map. Objects are added, Start is called,
 * and the ticks then work off what is due.
 */
#include "presentation/scene/SceneCuller.h"

#include "common/framework/Man.h"
#include "presentation/scene/CsSimpleObj.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "support/game/TestScene.h"

using namespace Engine::Scene;
using base::Vec3;

namespace {

/// A cube that writes its name, with + or -, when it comes and goes.
struct Rock final : base::Tracked, ICullObject {
    Rock(std::string& log, char name, float x, float size) : log(log), name(name), x(x), size(size) {}
    base::Life Life() const override { return Tracked::Life(); }
    float GetRadius() const override { return size; }
    Vec3 GetPosition() const override { return {x, 0, 0}; }
    engine::Bounds GetBounds() const override { return engine::Bounds::WithSize(GetPosition(), Vec3::One * size); }
    CULL_TYPE GetCullType() const override { return CULL_TYPE::DIS; }
    void Enter() override { log += {'+', name}; }
    void Exit() override { log += {'-', name}; }

    std::string& log;
    char name;
    float x, size;
};

class SceneCullerTest : public testing::Test, protected TestScene {
protected:
    SceneCullerTest() {
        StartManagers();
        Open();
        SceneCuller::SetCullQuality(0); // 25 to each side
    }
    SceneCuller& Culler() { return *scene->GetCuller(); }
    static void MoveCamera(float x) { Man::Cameras()->Current()->SetRigPosition({x, 0, 0}); }
    std::string Tick(int times) {
        for (int i = 0; i < times; ++i) Culler().Tick(0.1f);
        // Handing the log over also empties it, so a result holds what these ticks did and nothing
        // older.
        return std::exchange(log, {});
    }

    std::string log;
};

} // namespace

TEST_F(SceneCullerTest, BringsTheLargestFirstAndOneAtATime) {
    // With 25 in view, the box of touching starts at 27 - 2 = 25 and counts as inside, while that
    // of far starts at 25.5 and does not. The rock d is the smallest, so its turn has not come
    // when it is destroyed.
    Rock small{log, 's', 0, 1}, touching{log, 't', 27, 4}, far{log, 'f', 27.5f, 4};
    auto destroyed = std::make_unique<Rock>(log, 'd', 0, 0.5f);
    for (Rock* rock : {&small, &touching, &far, destroyed.get()}) Culler().AddCullObj(*rock);
    Culler().Start();
    EXPECT_EQ(Tick(2), "+t");
    destroyed.reset();
    EXPECT_EQ(Tick(5), "+s");
    MoveCamera(-100);
    EXPECT_EQ(Tick(5), "-s-t");

    Rock late{log, 'l', -100, 1}; // switched on by the level
    Culler().AddCullObj(late);
    EXPECT_EQ(Tick(3), "+l");
}

TEST_F(SceneCullerTest, LeavesAloneWhatTurnsBackBeforeItsTurn) {
    Rock rock{log, 'r', 0, 1};
    Culler().AddCullObj(rock);
    Culler().Start();
    MoveCamera(100);
    // These two calls act as a camera that comes and leaves again between ticks. The first makes
    // the rock due to enter, and the second has to withdraw that, or it would enter out of sight.
    Culler().UpdateCull({0, 0, 0});
    Culler().UpdateCull({100, 0, 0});
    EXPECT_EQ(Tick(3), "");
    MoveCamera(0);
    EXPECT_EQ(Tick(3), "+r");
    Culler().UpdateCull({100, 0, 0});
    Culler().UpdateCull({0, 0, 0});
    EXPECT_EQ(Tick(3), "");
}

TEST_F(SceneCullerTest, MakesAndDeletesTheObjectsOfTheScenesRows) {
    TestModels::AddProp(*assets, 600);
    Add("Rows",
        "INT INT FLOAT FLOAT FLOAT FLOAT FLOAT FLOAT\n"
        "ID TemplateID PosX ScaleX ScaleY ScaleZ BoundMinX BoundMaxX\n1 600 10 2 2 2 9 11\n2 600 90 1 1 1 89 91");
    const auto rows = ClientLogic::LogicClientConfig::Instance()->GetTable("Rows");
    scene->AddSceneTable("Static", rows);
    scene->AddSceneTable("Sound", rows); // which have no templates
    // The tables must have been added to the scene by now, as the culler makes its objects from
    // their rows.
    Culler().AddSceneTableObj();
    Culler().Start();
    Tick(4);
    const base::Ref near = static_cast<CsObject::CsStaticObj*>(scene->FindSceneObjBySceneID(1, SCENE_OBJ_STATIC));
    ASSERT_TRUE(near);
    EXPECT_EQ(near->GetPosition(), Vec3(10, 0, 0));
    EXPECT_EQ(near->GetPrefabInstance()->GO()->LossyScale(), Vec3::One * 2);
    EXPECT_TRUE(scene->GetObjList(SCENE_OBJ_SOUND)->empty());

    // Now 55 to 105 is in view: row 1 with its bounds of 9 to 11 leaves, and row 2 with 89 to 91
    // comes.
    MoveCamera(80);
    Tick(4);
    EXPECT_FALSE(near);
    EXPECT_EQ(scene->GetObjList(SCENE_OBJ_STATIC)->size(), 1u);
    EXPECT_TRUE(scene->FindSceneObjBySceneID(2, SCENE_OBJ_STATIC));
}

TEST_F(SceneCullerTest, GeometryOfTheMapHidesOnALayerOfItsOwn) {
    const auto geometry = [&](Vec3 corner) {
        engine::Node* node = engine::Node::Create("rock");
        node->SetActive(false);
        node->SetLayer(10);
        auto* culled = node->Add<StaticObj>();
        culled->m_BoundMin = culled->m_BoundMax = corner;
        node->SetActive(true);
        Culler().AddCullObj(*culled);
        return node;
    };
    const engine::Node *boxless = geometry({}), *distant = geometry({80, 0, 0});
    Culler().Start();
    Step(0.1f, 3);
    EXPECT_EQ(boxless->Layer(), 10);
    EXPECT_EQ(distant->Layer(), StaticObj::HiddenLayer);
    MoveCamera(80);
    Tick(3);
    // Coming back into view restores the layer the node had before, so hiding must remember it.
    EXPECT_EQ(distant->Layer(), 10);
}
