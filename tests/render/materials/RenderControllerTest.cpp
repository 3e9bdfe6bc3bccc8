/*
 * Checks how render settings, material fades, particles and small scene effects are applied to
 * objects and taken back. The fixture builds a body with one skinned renderer; tests hand it to a
 * controller, change settings and compare the renderer, often again after Recycle or RemoveGO.
 * Others drive single components by stepping frames or by calling their spawn and release methods.
 */
#include "render/materials/RenderController.h"

#include "client/Register.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "engine/physics/Collider.h"
#include "engine/render/Terrain.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectManager.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/KemoObj.h"
#include "render/materials/BodyDispear.h"
#include "render/materials/ParticleController.h"
#include "render/materials/RenderObjectPool.h"
#include "render/materials/SurfaceEffects.h"
#include "support/game/Arena.h"
#include "support/game/TestScene.h"

using namespace Engine;
using base::Vec3;
using engine::Material;
using engine::Node;
using Slots = engine::Renderer::MaterialList;

namespace {

class RenderControllerTest : public testing::Test, protected TestScene {
protected:
    RenderControllerTest() {
        // The empty slot is dropped once the controller has had the body: the lists compared later
        // hold a and b side by side, even after Recycle.
        skin->SetSharedMaterials({a, nullptr, b});
        node->SetLayer(3);
        body.FindChildRender();
    }

    Material *a = engine::NewAsset<Material>(), *b = engine::NewAsset<Material>(),
             *extra = engine::NewAsset<Material>();
    Node* node = Node::Create("body");
    engine::Renderer* skin = node->Add<engine::SkinnedMeshRenderer>();
    PrefabInstance body{1, *node};
    RenderController controller;
};

} // namespace

TEST_F(RenderControllerTest, ItsSettingsReachLaterRenderersAndEndWithIt) {
    // The calls are counted: two to disable and one to enable leave the renderer off until
    // Recycle. These settings precede the body, so AddGO has to apply them.
    controller.EnableRender(false);
    controller.EnableRender(false);
    controller.SetAllRenderLayer(9);
    controller.SetAllRenderSortingOrder(4);
    controller.AddGO(body, true);
    controller.EnableRender(true);
    EXPECT_FALSE(skin->IsEnabled());
    EXPECT_EQ(node->Layer(), 9);
    EXPECT_EQ(skin->sortingOrder, 4);
    controller.RenderInstance()[0]->AddMaterial(extra);
    EXPECT_EQ(skin->SharedMaterials(), (Slots{a, b, extra}));

    controller.Recycle();
    EXPECT_TRUE(skin->IsEnabled());
    EXPECT_EQ(node->Layer(), 3);
    EXPECT_EQ(skin->SharedMaterials(), (Slots{a, b}));
}

TEST_F(RenderControllerTest, ForgetsRenderersThatWereDestroyed) {
    controller.AddGO(body, true);
    // The controller is not told, so the layer change meets a dead entry, which must be gone after
    // RemoveGO.
    engine::DestroyNow(skin);
    controller.SetAllRenderLayer(9);
    controller.RemoveGO(body);
    EXPECT_TRUE(controller.RenderInstance().empty());
}

TEST_F(RenderControllerTest, FadesOnlyItsOwnCopyOfAMaterial) {
    // The row is keyed by the hash of the shader's name, so it has to match the name set below; it
    // tells which colour property fades.
    Add("Shader", base::Format("INT STRING\nID FadeColor\n{0} _Color", base::StringHash("Ghost")));
    a->shader = engine::NewAsset<engine::Shader>();
    a->shader->SetName("Ghost");
    a->SetColor("_Color", {1, 0, 0, 0.8f});
    controller.AddGO(body, true);
    Render::RenderInstance& instance = *controller.RenderInstance()[0];
    auto fade = instance.CreatFadeInstance();
    fade->SetFadeValue(0.5f);
    // Two fades of 0.5 on one material take its alpha from 0.8 to 0.6, not to the 0.2 that
    // multiplying by both would give.
    instance.MaterialList()[0]->CreatFadeInstance()->SetValue(0.5f);
    EXPECT_FLOAT_EQ(skin->SharedMaterial()->GetColor("_Color").a, 0.6f);
    EXPECT_EQ(a->GetColor("_Color").a, 0.8f) << "other bodies share it";

    controller.Recycle();
    EXPECT_EQ(skin->SharedMaterial()->GetColor("_Color").a, 0.8f);
    // The handle is still held after Recycle, but must no longer reach the material.
    fade->SetFadeValue(1);
    Render::RenderInstance::RecycleFadeInstance(fade);
    EXPECT_EQ(skin->SharedMaterial()->GetColor("_Color").a, 0.8f) << "a fade that was given back too late";
}

TEST_F(RenderControllerTest, ScalesParticlesByQuality) {
    auto* sparks = Node::Create("sparks", node)->Add<engine::ParticleSystem>();
    sparks->maxParticles = 10;
    node->Add<ParticleObj>();
    Node* grass = Node::Create("grass");
    grass->Add<GrassObj>();
    auto* meadow = grass->Add<TerrainObj>();
    meadow->terrain = grass->Add<engine::Terrain>();
    std::tie(meadow->orignDensity, meadow->orignDis) = std::tuple(0.8f, 60.0f);
    controller.SetParticleQuality(0.3f);
    controller.AddGO(body, true);
    SceneKemoObjManager::Instance().SetQuality(0.5f);
    // Half quality halves the noted 0.8 and 60. Grass still shows at exactly 0.5 and is hidden
    // just below it.
    EXPECT_EQ(meadow->terrain->detailDensity, 0.4f);
    EXPECT_EQ(meadow->terrain->detailDistance, 30);
    EXPECT_EQ(sparks->maxParticles, 2);
    EXPECT_TRUE(grass->ActiveSelf());
    SceneKemoObjManager::Instance().SetQuality(0.49f);
    EXPECT_FALSE(grass->ActiveSelf());
    controller.ActiveParticle(false);
    EXPECT_FALSE(sparks->GetNode()->ActiveSelf());
}

TEST_F(RenderControllerTest, GivesParticlesBackAsTheyWere) {
    auto* drops = node->Add<engine::ParticleSystem>();
    drops->maxParticles = 99;
    body.FindParticles();
    ParticleController particles;
    particles.AddGO(body);
    particles.SetParticleAmount(0.5f);
    particles.StopEmit();
    // Half of 99 is 49.5, which is cut to 49. RemoveGO has to bring back the 99 itself, as
    // doubling would give 98.
    EXPECT_EQ(drops->maxParticles, 49);
    EXPECT_FALSE(drops->emitting);
    particles.RemoveGO(body);
    EXPECT_EQ(drops->maxParticles, 99);
    EXPECT_TRUE(drops->emitting);
}

TEST_F(RenderControllerTest, FlipsThroughTheFramesOfASheet) {
    auto* sheet = node->Add<SimpleUVAnimation>();
    sheet->render = skin;
    sheet->xNum = sheet->yNum = 2;
    engine::Frame::Step(0);
    const auto next = [&] {
        engine::Frame::Step(0.25f);
        return skin->SharedMaterial()->GetTextureOffset("_MainTex");
    };
    // Each quarter second moves one frame on, through the row at y 0.5 and then the one at 0. The
    // first frame, (0, 0.5), comes last here because the first step already leaves it. With Once,
    // the sheet stops at (0.5, 0) however many steps follow.
    for (const base::Vec2 offset : {base::Vec2{0.5f, 0.5f}, {0, 0}, {0.5f, 0}, {0, 0.5f}}) EXPECT_EQ(next(), offset);
    sheet->wrapMod = SimpleUVAnimation::Once;
    for (int i = 0; i < 5; ++i) next();
    EXPECT_EQ(next(), base::Vec2(0.5f, 0));
}

TEST_F(RenderControllerTest, AStainNeedsGroundBelowIt) {
    Node* ground = Node::Create("ground");
    ground->SetLayer(10);
    ground->SetPosition({0, -0.5f, 0});
    ground->Add<engine::BoxCollider>();
    auto* stain = node->Add<BloodPlane>();
    stain->renders = {skin};
    node->SetPosition({0, 1.5f, 0});
    stain->OnSpwan();
    EXPECT_FALSE(skin->IsEnabled());
    stain->OnRelease();
    node->SetPosition({0, 0.5f, 0});
    // From 1.5 no ground was found and the renderer went off, so this second spawn has to switch
    // it on again, besides laying the stain at 0.2.
    stain->OnSpwan();
    EXPECT_TRUE(skin->IsEnabled());
    EXPECT_TRUE(IsNear(node->Position(), {0, 0.2f, 0}));
}

TEST(BloodPlaneTest, AStainShowsEachTimeItsEffectComes) {
    RegisterClient();
    Arena arena;
    Node* blood = arena.AddEffect(77);
    auto* stain = Node::Create("stain", blood)->Add<BloodPlane>();
    stain->GetNode()->SetLocalPosition({1, 0.1f, 0});
    stain->renders = {stain->GetNode()->Add<engine::MeshRenderer>()};
    blood->Get<EffectBase>()->effectComponents = {stain};

    const base::Ref<Node> hand = Node::Create("hand");
    hand->SetPosition({-20, 0.4f, 0});
    // A hidden stain is reported as the zero vector, which differs from the places expected of
    // shown ones.
    const auto lies = [&](EffectObject& effect) {
        arena.Step(0.1f);
        const auto* drop = effect.EffectCom()->GetEffectComponent<BloodPlane>();
        const Vec3 place = drop->GetNode()->Position();
        const bool isShown = drop->renders.at(0)->IsEnabled();
        Man::Effect()->DestroyEffect(&effect);
        return isShown ? place : Vec3();
    };
    const struct {
        Vec3 effect, stain;
    } cases[] = {
        {{3, 0.5f, 0}, {4, 0.2f, 0}}, {{3, 0.8f, 9}, {4, 0.2f, 9}}, {{3, 30, 9}, {}}, {{5, 0.3f, 9}, {6, 0.2f, 9}}};
    // The stain hangs one unit aside, so an effect at x 3 puts it at 4. At height 30 it finds no
    // ground, and the case after that shows that it appears again.
    for (const auto& [place, expected] : cases) {
        EffectObject* effect = nullptr;
        Man::Effect()->CreatEffect(effect, 77, place, Vec3());
        EXPECT_TRUE(IsNear(lies(*effect), expected)) << place.y;
        Man::Effect()->CreatEffect(effect, 77, Vec3(), Vec3());
        // The effect was made at the origin, so the stain has to find its ground after the move:
        // -20 plus 1 is -19.
        effect->SetParent(hand.Get());
        effect->GetNode()->SetLocalPosition({});
        EXPECT_TRUE(IsNear(lies(*effect), {-19, 0.2f, 0})) << "hung up after it was made";
    }
}

TEST_F(RenderControllerTest, ACorpseSinksAndGoesUnlessItIsKept) {
    StartManagers();
    const base::Ref<Node> corpse = Node::Create("corpse"), kept = Node::Create("kept");
    corpse->Add<BodyDispear>()->Init();
    kept->Add<BodyDispear>()->Init();
    kept->Get<BodyDispear>()->destroyType = BodyDispear::DESTROY_TYPE::KEEP;
    for (int i = 0; i < 4; ++i) engine::Frame::Step(0.25f);
    EXPECT_TRUE(IsNear(corpse->Position(), {0, -2, 0}));
    for (int i = 0; i < 4; ++i) engine::Frame::Step(0.25f);
    // After the second second the corpse may be destroyed or merely inactive; both count as gone.
    EXPECT_TRUE(!corpse || !corpse->ActiveInHierarchy());
    EXPECT_EQ(kept->Position(), Vec3());
}
