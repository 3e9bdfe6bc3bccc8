#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Lighting.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "media/MediaTest.h"
#include "media/effects/EffectDebris.h"
#include "media/effects/EffectLines.h"
#include "media/effects/EffectManager.h"

using namespace engine;

namespace {

class EffectBodiesTest : public MediaTest {
protected:
    static constexpr int Id = 7;

    /// The root of the effect's template; a loop for 0.
    template<class Body>
    Body* Template(float lifeTime = 0) {
        AddEffectRow(Id, lifeTime);
        return assets->Template(Id, "Body")->Add<Body>();
    }
    static Node* Child(const Component& body, Vec3 position = {}) {
        Node* node = Node::Create("Part");
        node->SetParent(body.GetNode(), false);
        node->SetLocalPosition(position);
        return node;
    }
    template<class R>
    static R* WhiteRenderer(Node* node) {
        auto* material = NewAsset<Material>();
        material->SetColor("_Color", {1, 1, 1, 1});
        auto* renderer = node->Add<R>();
        renderer->SetSharedMaterial(material);
        return renderer;
    }
    static float Alpha(const Renderer& renderer) { return renderer.SharedMaterial()->GetColor("_Color").a; }
    template<class Body>
    Body& Create() {
        effect = effects.GetEffectByUniqueID(effects.CreatEffect(Id));
        Settle();
        return dynamic_cast<Body&>(base::Deref(effect->EffectCom()));
    }

    EffectManager& effects = *Man::Effect();
    base::Ref<EffectObject> effect;
};

TEST_F(EffectBodiesTest, FadingPartsComeInAndHoldUpTheEndUntilTheyAreOut) {
    auto* model = Template<EffectFadeCombine>();
    auto* color = Child(*model)->Add<EffectFadeColor>();
    color->render = WhiteRenderer<MeshRenderer>(color->GetNode());
    color->colorName = "_Color";
    auto* glow = Child(*model)->Add<EffectFadeLight>();
    glow->lightCom = glow->GetNode()->Add<Light>();
    glow->lightCom->intensity = 4;
    glow->fadeOutTime = 2;
    model->fadeObject = {color, glow};
    model->maxFadeInObject = model->maxFadeOutObject = glow;

    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        const auto& body = Create<EffectFadeCombine>();
        const Renderer& renderer = *body.fadeObject[0]->GetNode()->Get<Renderer>();
        const Light& light = *body.fadeObject[1]->GetNode()->Get<Light>();
        Pass(0.5f);
        EXPECT_NEAR(Alpha(renderer), 0.5f, 0.01f);
        Pass(1);
        EXPECT_EQ(light.intensity, 4);
        effect->Die();
        Pass(1.5f);
        EXPECT_EQ(Alpha(renderer), 0);
        EXPECT_NEAR(light.intensity, 1, 0.01f);
        EXPECT_EQ(effects.LiveCount(), 1);
        Pass(0.75f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

TEST_F(EffectBodiesTest, ABoltHasPointsByItsLengthAndIsSeenAgainAfterItsFade) {
    auto* model = Template<Lighting>(1);
    model->StartTrans = Child(*model);
    model->EndTrans = Child(*model, {1.1f, 0, 0});
    model->lineRenderer = WhiteRenderer<LineRenderer>(model->GetNode());

    auto& bolt = Create<Lighting>();
    EXPECT_EQ(bolt.lineRenderer->points.size(), 6u);
    bolt.EndTrans->SetPosition({0.3f, 0, 0});
    Pass(1.25f);
    EXPECT_EQ(bolt.lineRenderer->points, (std::vector<Vec3>{{}, {0.3f, 0, 0}}));
    EXPECT_LT(Alpha(*bolt.lineRenderer), 0.6f);
    Pass(0.5f);
    EXPECT_EQ(effects.LiveCount(), 0);
    EXPECT_EQ(&Create<Lighting>(), &bolt);
    EXPECT_EQ(Alpha(*bolt.lineRenderer), 1);
}

TEST_F(EffectBodiesTest, AChainConnectsOnceFollowsAndEndsWithItsPullOrItsTarget) {
    auto* model = Template<EffectConnectChain>();
    model->StartTrans = Child(*model, {1, 0, 0});
    model->EndTrans = Child(*model, {1, 0, 0});
    WhiteRenderer<LineRenderer>(model->GetNode());

    for (const bool isPulled : {true, false}) {
        SCOPED_TRACE(isPulled);
        Node* target = Node::Create("Target");
        target->SetPosition({9, 0, 0});
        auto& chain = Create<EffectConnectChain>();
        int connects = 0;
        chain.MoveToTarget(target, 0.5f, [&] { ++connects; });
        Pass(0.25f);
        EXPECT_NEAR(chain.EndTrans->Position().x, 5, 0.01f);
        EXPECT_EQ(connects, 0);
        Pass(0.25f);
        EXPECT_EQ(connects, 1);
        target->SetPosition({9, 0, 2});
        Pass(1);
        EXPECT_LT(Distance(chain.lineRenderer->points.back(), target->Position()), 0.001f);
        EXPECT_EQ(connects, 1);
        isPulled ? chain.StartPull(0.25f) : DestroyNow(target);
        Pass(0.5f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

TEST_F(EffectBodiesTest, DebrisFliesEndsItsTrailsOnTheGroundAndFadesOut) {
    Node* ground = Node::Create("Ground");
    ground->SetLayer(static_cast<int>(Layer::Ground));
    ground->SetPosition({0, -1, 0});
    ground->Add<BoxCollider>()->SetSize({200, 2, 200});
    auto* model = Template<EffectRigibodyPiece>(2);
    Node* part = Child(*model, {0, 1, 0});
    part->Add<BoxCollider>();
    model->rigidbodys = {part->Add<Rigidbody>()};
    model->pieces = {part->Add<EffectPiece>()};
    model->pieces[0]->render = WhiteRenderer<MeshRenderer>(part);
    model->pieces[0]->colorName = "_Color";
    model->pieces[0]->particles = {Child(*model)->Add<ParticleSystem>()};
    model->forceRandomRange = {1, 1};

    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        auto& debris = Create<EffectRigibodyPiece>();
        const EffectPiece& piece = *debris.pieces[0];
        EXPECT_LT(Distance(piece.GetNode()->Position(), {0, 1, 0}), 0.001f);
        EXPECT_EQ(Alpha(*piece.render), 1);
        EXPECT_TRUE(piece.particles[0]->emitting);
        debris.AddForce({200, 0, 0});
        Pass(2);
        EXPECT_GT(piece.GetNode()->Position().x, 0.3f);
        EXPECT_FALSE(piece.particles[0]->emitting);
        Pass(2);
        EXPECT_NEAR(Alpha(*piece.render), 0.5f, 0.02f);
        Pass(1.75f);
        EXPECT_EQ(effects.LiveCount(), 1);
        Pass(0.5f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

} // namespace
