/*
 * Each test builds an effect template in code, lets the EffectManager create the effect from it,
 * steps frames by hand and reads the outcome from the created body's own nodes. The template must
 * be complete before Create is called, because Create settles the effect and hands back its body.
 * Parts are found again by their index in the body's lists, so the order in which a test fills
 * these lists matters. Many tests run the same life twice, new and from the pool, so that whatever
 * the first life leaves behind shows up in the second. LiveCount tells when a life is really over,
 * fades included.
 */
#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/playback/Animator.h"
#include "engine/render/Lighting.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "media/MediaTest.h"
#include "media/effects/EffectComponents.h"
#include "media/effects/EffectDebris.h"
#include "media/effects/EffectLines.h"
#include "media/effects/EffectManager.h"

using namespace engine;

namespace {

class EffectBodiesTest : public MediaTest {
protected:
    // Row, template and creation must agree on this id, so a test has one kind of effect at a
    // time.
    static constexpr int Id = 7;

    /// The root of the effect's template; a loop for 0.
    template<class Body>
    Body* Template(float lifeTime = 0) {
        AddEffectRow(Id, lifeTime);
        return assets->Template(Id, "Body")->Add<Body>();
    }
    // The position is local to the body's node, so tests give offsets from the effect's origin.
    static Node* Child(const Component& body, Vec3 position = {}) {
        Node* node = Node::Create("Part");
        node->SetParent(body.GetNode(), false);
        node->SetLocalPosition(position);
        return node;
    }
    // Each call makes a new material, so parts of one effect don't tint each other. It starts with
    // alpha 1, so the alpha read later is the fade's own factor.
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
        // The frames in Settle have no length: the body can arrive and start while its age stays
        // 0, so the times in the tests count from here. The cast to a reference throws if the
        // template carries another kind of body. The member effect is overwritten, so it stands
        // for the latest life.
        effect = effects.GetEffectByUniqueID(effects.CreatEffect(Id));
        Settle();
        return dynamic_cast<Body&>(base::Deref(effect->EffectCom()));
    }

    EffectManager& effects = *Man::Effect();
    base::Ref<EffectObject> effect;
};

// After Die the colour is out within 1.5 s, but the light takes 2 s. The effect has to stay live
// for the slower part: it still counts at 1.5 s and is gone at 2.25 s.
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
    // The body takes its fade times from the parts named here. It has to be the glow, whose fade
    // out of 2 s outlasts that of the colour.
    model->maxFadeInObject = model->maxFadeOutObject = glow;

    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        const auto& body = Create<EffectFadeCombine>();
        // Parts are looked up through the created body, since model belongs to the template. Index
        // 0 is the colour and 1 the light, as listed above.
        const Renderer& renderer = *body.fadeObject[0]->GetNode()->Get<Renderer>();
        const Light& light = *body.fadeObject[1]->GetNode()->Get<Light>();
        Pass(0.5f);
        EXPECT_NEAR(Alpha(renderer), 0.5f, 0.01f);
        Pass(1);
        EXPECT_EQ(light.intensity, 4);
        effect->Die();
        Pass(1.5f);
        EXPECT_EQ(Alpha(renderer), 0);
        // 1.5 of 2 s are over, so a quarter of the intensity is left: 4 * (1 - 1.5 / 2) = 1.
        EXPECT_NEAR(light.intensity, 1, 0.01f);
        EXPECT_EQ(effects.LiveCount(), 1);
        Pass(0.75f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

// A length of 1.1 gives six points and one of 0.3 only the two ends. The life of 1 s is followed
// by a fade, in which the bolt still counts as live.
TEST_F(EffectBodiesTest, ABoltHasPointsByItsLengthAndIsSeenAgainAfterItsFade) {
    auto* model = Template<Lighting>(1);
    model->StartTrans = Child(*model);
    model->EndTrans = Child(*model, {1.1f, 0, 0});
    model->lineRenderer = WhiteRenderer<LineRenderer>(model->GetNode());

    auto& bolt = Create<Lighting>();
    EXPECT_EQ(bolt.lineRenderer->points.size(), 6u);
    // The end is moved during the life, so the number of points must be worked out again and not
    // just once at the start.
    bolt.EndTrans->SetPosition({0.3f, 0, 0});
    Pass(1.25f);
    EXPECT_EQ(bolt.lineRenderer->points, (std::vector<Vec3>{{}, {0.3f, 0, 0}}));
    EXPECT_LT(Alpha(*bolt.lineRenderer), 0.6f);
    Pass(0.5f);
    EXPECT_EQ(effects.LiveCount(), 0);
    // The same address proves that the body came from the pool, which also keeps the reference
    // bolt usable. Its alpha must be back at 1, although the last life ended faded.
    EXPECT_EQ(&Create<Lighting>(), &bolt);
    EXPECT_EQ(Alpha(*bolt.lineRenderer), 1);
}

// The effect is a loop, so nothing but the pull or the loss of its target ends it here. Each way
// gets its own round.
TEST_F(EffectBodiesTest, AChainConnectsOnceFollowsAndEndsWithItsPullOrItsTarget) {
    auto* model = Template<EffectConnectChain>();
    model->StartTrans = Child(*model, {1, 0, 0});
    model->EndTrans = Child(*model, {1, 0, 0});
    // The renderer isn't assigned to the model, yet the test reads chain.lineRenderer below: the
    // body has to find it on its own node.
    WhiteRenderer<LineRenderer>(model->GetNode());

    for (const bool isPulled : {true, false}) {
        SCOPED_TRACE(isPulled);
        Node* target = Node::Create("Target");
        target->SetPosition({9, 0, 0});
        auto& chain = Create<EffectConnectChain>();
        int connects = 0;
        // The callback writes to a local of this round, so the chain must be over before the round
        // ends, as the last check makes sure.
        chain.MoveToTarget(target, 0.5f, [&] { ++connects; });
        Pass(0.25f);
        // Half of the 0.5 s is over, so the end is halfway from 1 to 9: 1 + 8 / 2 = 5. The
        // callback has to wait for the arrival.
        EXPECT_NEAR(chain.EndTrans->Position().x, 5, 0.01f);
        EXPECT_EQ(connects, 0);
        Pass(0.25f);
        EXPECT_EQ(connects, 1);
        // Once connected, the end keeps following a target that moves, without reporting a second
        // connection.
        target->SetPosition({9, 0, 2});
        Pass(1);
        EXPECT_LT(Distance(chain.lineRenderer->points.back(), target->Position()), 0.001f);
        EXPECT_EQ(connects, 1);
        isPulled ? chain.StartPull(0.25f) : DestroyNow(target);
        Pass(0.5f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

// The life of 2 s is followed by a slow fade: alpha is one half at 4 s, the effect still counts at
// 5.75 s and is gone at 6.25 s.
TEST_F(EffectBodiesTest, DebrisFliesEndsItsTrailsOnTheGroundAndFadesOut) {
    Node* ground = Node::Create("Ground");
    ground->SetLayer(static_cast<int>(Layer::Ground));
    ground->SetPosition({0, -1, 0});
    // The box is 2 high and centred at -1, so its top lies at height 0, one below the place where
    // the piece starts.
    ground->Add<BoxCollider>()->SetSize({200, 2, 200});
    auto* model = Template<EffectRigibodyPiece>(2);
    Node* part = Child(*model, {0, 1, 0});
    part->Add<BoxCollider>();
    model->rigidbodys = {part->Add<Rigidbody>()};
    model->pieces = {part->Add<EffectPiece>()};
    model->pieces[0]->render = WhiteRenderer<MeshRenderer>(part);
    model->pieces[0]->colorName = "_Color";
    model->pieces[0]->particles = {Child(*model)->Add<ParticleSystem>()};
    // Equal bounds leave a random choice no room, so each run pushes with the same strength.
    model->forceRandomRange = {1, 1};

    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        auto& debris = Create<EffectRigibodyPiece>();
        const EffectPiece& piece = *debris.pieces[0];
        // In the second round these three checks show that the pool gives back a piece in its
        // place, opaque and emitting, though the last life left it elsewhere, faded and with its
        // trail ended.
        EXPECT_LT(Distance(piece.GetNode()->Position(), {0, 1, 0}), 0.001f);
        EXPECT_EQ(Alpha(*piece.render), 1);
        EXPECT_TRUE(piece.particles[0]->emitting);
        debris.AddForce({200, 0, 0});
        Pass(2);
        // A lower bound is enough: the exact distance depends on the physics, and the test only
        // needs to know that the force has moved the piece.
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

// Four kinds of parts fade side by side under one body: two by clips, one by a number in its
// material, one by the alpha of its trail. Each phase is checked on all four at the same moment.
TEST_F(EffectBodiesTest, PartsFadeByTheirClipsTheirMaterialsAndTheirTrails) {
    const auto clip = [](const char* name, float length) {
        auto* made = NewAsset<AnimationClip>();
        made->SetName(name);
        made->length = length;
        return base::Ref(made);
    };
    // The parts pick these clips by name for fading in, holding and fading out, so the names must
    // stay as they are. The lengths differ, so that a mixed up clip shows in the timing.
    const std::vector clips = {clip("born", 0.5f), clip("idle", 1), clip("die", 0.75f)};
    auto* model = Template<EffectFadeCombine>();
    auto* door = Child(*model)->Add<EffectFadeAnimation>();
    door->animationCom = door->GetNode()->Add<Animation>();
    door->animationCom->clips = clips;
    // Otherwise the component might start a clip by itself, and the test couldn't tell whether the
    // fading part did it.
    door->animationCom->playAutomatically = false;
    auto* wings = Child(*model, {0, 1, 0})->Add<EffectFadeAnimator>();
    wings->animator = wings->GetNode()->Add<Animator>();
    auto* controller = NewAsset<AnimatorController>();
    // Each state bears the name of its clip, so one name serves to check both the Animation and
    // the Animator.
    for (const auto& each : clips) controller->states.push_back({each->Name(), each});
    wings->animator->SetController(controller);
    wings->fadeInTime = 0.5f;
    wings->fadeOutTime = 0.75f;
    auto* power = Child(*model)->Add<EffectFadeMaterialProperty>();
    power->render = WhiteRenderer<MeshRenderer>(power->GetNode());
    power->render->SharedMaterial()->SetFloat("_Power", 5);
    power->propertyName = "_Power";
    // The fade runs between this value and the 5 found in the material. A quarter in, that is 1 +
    // 4 * 0.25 = 2; half out, it is 1 + 4 * 0.5 = 3.
    power->minValue = 1;
    auto* trail = Child(*model)->Add<EffectFadeTrails>();
    trail->trail = trail->GetNode()->Add<SmoothTrail>();
    model->fadeObject = {door, wings, power, trail};
    model->maxFadeInObject = model->maxFadeOutObject = power;

    const auto& body = Create<EffectFadeCombine>();
    const Animation& hinge = *body.fadeObject[0]->GetNode()->Get<Animation>();
    const Animator& beat = *body.fadeObject[1]->GetNode()->Get<Animator>();
    const Renderer& skin = *body.fadeObject[2]->GetNode()->Get<Renderer>();
    const SmoothTrail& tail = *body.fadeObject[3]->GetNode()->Get<SmoothTrail>();
    // The Animation is asked whether the named state is enabled, the Animator for the hash of its
    // current state. The trace names the phase, since a failure is reported from inside this
    // lambda.
    const auto expect = [&](const char* clip, float strength, float alpha) {
        SCOPED_TRACE(clip);
        EXPECT_TRUE(hinge.State(clip)->enabled);
        EXPECT_EQ(beat.CurrentState(), base::StringHash(clip));
        EXPECT_NEAR(skin.SharedMaterial()->GetFloat("_Power"), strength, 0.01f);
        EXPECT_NEAR(tail.alpha, alpha, 0.01f);
    };
    Pass(0.25f);
    expect("born", 2, 0.25f);
    Pass(1);
    expect("idle", 5, 1);
    // In the idle phase the two parts switch themselves off, and Die has to wake them again, as
    // the next checks show.
    EXPECT_FALSE(body.fadeObject[0]->IsEnabled() || body.fadeObject[1]->IsEnabled()) << "they are still";
    effect->Die();
    Pass(0.5f);
    expect("die", 3, 0.5f);
    EXPECT_TRUE(body.fadeObject[0]->IsFading() && body.fadeObject[1]->IsFading());
    Pass(0.5f);
    // One second after Die, both fades of 0.75 s are over.
    EXPECT_FALSE(body.fadeObject[0]->IsFading() || body.fadeObject[1]->IsFading());
}

// Emission and alpha follow separate times: emission starts at 0.5 s, the fade out at 2 s, and
// emission goes on during the fade until the trail is out at 3 s.
TEST_F(EffectBodiesTest, ATrailEmitsInItsOwnTime) {
    Node* node = Node::Create("Trail");
    // The node stays off until the fields are set, so the part can't start with its default times.
    node->SetActive(false);
    auto* trail = node->Add<SmoothTrail>();
    auto* part = node->Add<EffectTrailsController>();
    part->trail = trail;
    part->startEmitTime = 0.5f;
    part->startFadeOutTime = 2;
    node->SetActive(true);
    part->FadeIn();
    // The seconds are steps, not moments: the checks fall at 0.25, 0.5, 1.75, 2.5 and 3 s. Only
    // the first row names its type; the bare ones are converted to it.
    for (const auto& [seconds, emits, alpha] : {std::tuple(0.25f, false, 0.25f),
                                                {0.25f, true, 0.5f},
                                                {1.25f, true, 1.0f},
                                                {0.75f, true, 0.5f},
                                                {0.5f, false, 0.0f}}) {
        Pass(seconds);
        EXPECT_EQ(trail->emit, emits);
        // One frame is 0.0625 s and the fades last a second, so this tolerance allows for a value
        // that is one frame behind.
        EXPECT_NEAR(trail->alpha, alpha, 0.07f);
    }
}

TEST_F(EffectBodiesTest, ATextureShowsTileAfterTileOrScrolls) {
    auto* renderer = WhiteRenderer<MeshRenderer>(Node::Create("Book"));
    auto* book = renderer->GetNode()->Add<UVAnimation>();
    book->render = renderer;
    book->xNum = book->yNum = 4;
    book->wrapMod = WrapMode::Once;
    const auto tile = [&] { return renderer->SharedMaterial()->GetTextureOffset("_MainTex"); };
    // A frame without length makes the component write its scale and first tile before time moves
    // on.
    Frame::Step(0);
    EXPECT_EQ(renderer->SharedMaterial()->GetTextureScale("_MainTex"), (Vec2{0.25f, 0.25f}));
    // Tiles run from the top row down while v counts from the bottom, so the first of four rows
    // starts at 1 - 1/4 = 0.75.
    EXPECT_EQ(tile(), (Vec2{0, 0.75f}));
    Pass(5 / 8.0f);
    // Index 5 in rows of four is column 1 in the second row: x = 1 / 4, y = 1 - 2 / 4.
    EXPECT_EQ(tile(), (Vec2{0.25f, 0.5f})) << "the sixth";
    Pass(2);
    // With Once, the animation stays on tile 15, column 3 of the bottom row, instead of starting
    // again.
    EXPECT_EQ(tile(), (Vec2{0.75f, 0})) << "the last";

    // Both components write the offset of the same texture, so the first has to go before the
    // second is measured.
    DestroyNow(book);
    auto* scroll = renderer->GetNode()->Add<UVScrollAnimation>();
    scroll->scrollXSpeed = 0.5f;
    Pass(1);
    // The offset is the speed times the global time, not the time since the component was added,
    // which has seen just the last second.
    EXPECT_FLOAT_EQ(tile().x, Time::Now() / 2);
}

// The tile animation is itself a fading part of the body, which is how a new life reaches it.
// Without a restart the second life would begin on the last tile, where the first one stopped.
TEST_F(EffectBodiesTest, EachLifeBeginsWithTheFirstTile) {
    auto* model = Template<EffectFadeCombine>();
    auto* book = Child(*model)->Add<UVAnimation>();
    book->render = WhiteRenderer<MeshRenderer>(book->GetNode());
    book->xNum = book->yNum = 2;
    book->wrapMod = WrapMode::Once;
    model->fadeObject = {book};

    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        const auto& body = Create<EffectFadeCombine>();
        const Material& material = *body.fadeObject[0]->GetNode()->Get<Renderer>()->SharedMaterial();
        Pass(1 / 8.0f);
        // A tile of this small sheet lasts longer than one of the four by four sheet: the first
        // still shows after 1/8 s, the second after 3/8 s.
        EXPECT_EQ(material.GetTextureOffset("_MainTex"), (Vec2{0, 0.5f}));
        Pass(1 / 4.0f);
        EXPECT_EQ(material.GetTextureOffset("_MainTex"), (Vec2{0.5f, 0.5f}));
        Pass(1);
        EXPECT_EQ(material.GetTextureOffset("_MainTex"), (Vec2{0.5f, 0})) << "the last";
        effect->Die();
        Pass(1.5f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

// The 9 s of the row don't decide the end: the effect is over as soon as its last part is. Time
// scale and colour are set on the body and read from the parts.
TEST_F(EffectBodiesTest, ACombinedBodyHandsOnWhatItIsToldAndEndsWithItsLastPart) {
    auto* model = Template<EffectCombine>(9);
    auto* sparks = Child(*model)->Add<EffectParticle>();
    sparks->particles = {sparks->GetNode()->Add<ParticleSystem>()};
    sparks->lifeTime = 1;
    sparks->maxParticleTime = 2;
    auto* flash = Child(*model)->Add<EffectSimpleColorSet>();
    flash->allRenderers = {WhiteRenderer<MeshRenderer>(flash->GetNode())};
    flash->lifeTime = 0.5f;
    model->child = {sparks, flash};

    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        auto& body = Create<EffectCombine>();
        const auto& drops = *body.child[0]->GetNode()->Get<ParticleSystem>();
        EXPECT_TRUE(drops.emitting);
        body.SetLocalTimeScale(2);
        body.SetColor({1, 0, 0, 0.5f});
        EXPECT_EQ(drops.simulationSpeed, 2);
        EXPECT_EQ(Alpha(*body.child[1]->GetNode()->Get<Renderer>()), 0.5f);
        Pass(0.75f);
        // At double speed 0.75 s count as 1.5 s, past the 1 s of emission but short of the 2 s
        // that the particles need.
        EXPECT_FALSE(drops.emitting) << "its second is over in half the time";
        EXPECT_EQ(effects.LiveCount(), 1);
        // 1.25 s count as 2.5 s, so the particles are gone, too.
        Pass(0.5f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

// A row with time 0 is a loop: the only part ends after 0.5 s, yet the effect is still live at 2 s
// and needs Die.
TEST_F(EffectBodiesTest, ACombinedLoopOutlivesItsPartsUntilItIsTold) {
    auto* model = Template<EffectCombine>();
    model->child = {Child(*model)->Add<EffectSimple>()};
    model->child[0]->lifeTime = 0.5f;
    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        Create<EffectCombine>();
        Pass(2);
        EXPECT_EQ(effects.LiveCount(), 1);
        effect->Die();
        Pass(0.25f);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

// Messages go to the body by name and reach the component that knows them. Calling Destroy then
// has to bring lines and trails back to a fresh state.
TEST_F(EffectBodiesTest, PartsOfABodyHearItsMessagesAndStartAfresh) {
    auto* model = Template<EffectSimple>();
    auto* shield = Child(*model)->Add<EffectHighLight>();
    shield->Renderer = WhiteRenderer<MeshRenderer>(shield->GetNode());
    shield->HighTime = 0.25f;
    shield->HighColor = {1, 0, 0, 0.25f};
    auto* path = Child(*model)->Add<LineRenderMultPoint>();
    path->linerender = path->GetNode()->Add<LineRenderer>();
    auto* rope = Child(*model)->Add<LineRenderTwoPoint>();
    rope->linerender = rope->GetNode()->Add<LineRenderer>();
    auto* tail = Child(*model)->Add<TrailRenderEnable>();
    tail->tr = {tail->GetNode()->Add<TrailRenderer>()};
    model->effectComponents = {shield, path, rope, tail};

    auto& body = Create<EffectSimple>();
    const Renderer& skin = *body.effectComponents[0]->GetNode()->Get<Renderer>();
    // These are references to the renderers' own lists, so later changes show without another
    // lookup. They are read even after Destroy, which relies on the body being kept.
    const auto& drawn = body.effectComponents[1]->GetNode()->Get<LineRenderer>()->points;
    const auto& pulled = body.effectComponents[2]->GetNode()->Get<LineRenderer>()->points;
    const std::vector<Vec3> corners = {{1, 0, 0}, {2, 0, 0}, {2, 0, 5}};
    effect->SendEffectMessage("StartHighLight", {}, true);
    effect->SendEffectMessage("SetPoints", base::ToVariant(corners), true);
    EXPECT_EQ(Alpha(skin), 0.25f);
    EXPECT_EQ(drawn, corners);
    Pass(0.25f);
    // The highlight lasts 0.25 s and then gives back the former colour.
    EXPECT_EQ(Alpha(skin), 1);

    Node* boat = Node::Create("Boat");
    TransformObject quay(Node::Create("Quay")), bow(boat);
    auto& line = *body.GetEffectComponent<LineRenderTwoPoint>();
    // A call with a single end comes first, to show that the following call with both replaces it.
    // The ends are locals, so the effect is destroyed while they still exist.
    line.SetStartEnd({&bow});
    line.SetStartEnd({&quay, &bow});
    boat->SetPosition({0, 0, 3});
    Pass(0.25f);
    EXPECT_EQ(pulled, (std::vector<Vec3>{{}, {0, 0, 3}}));
    effect->Destroy();
    Settle();
    // Two points at the origin: the reset line keeps its two points but forgets where they were.
    EXPECT_EQ(pulled, std::vector<Vec3>(2));
    EXPECT_GT(body.effectComponents[3]->GetNode()->Get<TrailRenderer>()->ClearCount(), 0);
}

TEST_F(EffectBodiesTest, ARectangleOnTheGroundIsAsLargeAsTheBlowThatItAnnounces) {
    auto* body = Template<EffectBase>(5);
    auto* rectangle = body->GetNode()->Add<RectWarning>();
    rectangle->filter = body->GetNode()->Add<MeshFilter>();
    body->effectComponents = {rectangle};
    // Create can't pass a size, so the effect is made here by hand. The 3 is the width, centred on
    // x = 5, and the 6 is the depth, measured forward from the position.
    effect = effects.GetEffectByUniqueID(effects.CreatRecWarning(Id, {5, 0, 0}, {}, 2, 3, 6));
    Settle();
    const Node& mark = *base::Deref(effect->EffectCom()).GetNode();
    const auto& corners = base::Deref(mark.Get<MeshFilter>()->sharedMesh.Get()).vertices;
    // Corners are compared in world space, so it doesn't matter whether the size lies in the mesh
    // or in the node's scale. The sides are at 5 - 1.5 and 5 + 1.5.
    EXPECT_EQ(mark.TransformPoint(corners.front()), Vec3(3.5f, 0, 6));
    EXPECT_EQ(mark.TransformPoint(corners.back()), Vec3(6.5f, 0, 0));
}

// The single bolts get no ends of their own, so they have to take those of the combined body.
TEST_F(EffectBodiesTest, SeveralBoltsShareTheirEndsAndEndTogether) {
    auto* model = Template<LightingCombine>();
    model->StartTrans = Child(*model);
    model->EndTrans = Child(*model);
    for (const float lifeTime : {0.5f, 1.0f}) {
        auto* bolt = Child(*model)->Add<Lighting>();
        bolt->lineRenderer = WhiteRenderer<LineRenderer>(bolt->GetNode());
        bolt->lifeTime = lifeTime;
        model->lighting.push_back(bolt);
    }
    for (const char* life : {"new", "from the pool"}) {
        SCOPED_TRACE(life);
        auto& storm = Create<LightingCombine>();
        storm.SetEndPosition({0, 0, 4});
        // Short of the 0.5 s of the shorter bolt, so both are still there to be compared.
        Pass(0.25f);
        for (const auto& bolt : storm.lighting) EXPECT_EQ(bolt->lineRenderer->points.back(), (Vec3{0, 0, 4}));
        effect->Die();
        Pass(2);
        EXPECT_EQ(effects.LiveCount(), 0);
    }
}

} // namespace
