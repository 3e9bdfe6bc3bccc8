#include "base/Log.h"
#include "base/Statics.h"
#include "common/Register.h"
#include "common/geometry/ClientTools.h"
#include "common/nodes/EngineParts.h"
#include "common/nodes/PrefabInfo.h"
#include "common/nodes/TransformObject.h"
#include "common/nodes/TransformTool.h"
#include "common/nodes/UtilityEngineFunction.h"
#include "common/nodes/VexaExpand.h"
#include "engine/core/Frame.h"
#include "engine/core/Instantiate.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/render/Terrain.h"

#include <gtest/gtest.h>

using namespace engine;
using Assets::Scripts::Utility::UtilityEngineFunction;
using Utility::VexaExpand;

namespace {

// Both events raise one counter, so a watcher added to an active node stands at 1, and one switch
// off brings it to 2. A call that changes nothing leaves the number as it was.
struct Watcher : Component {
    int switches = 0;
    void OnEnabled() override { ++switches; }
    void OnDisabled() override { ++switches; }
};

/// The tree root(a(x, b(deep)), b, c).
class SceneToolsTest : public testing::Test {
protected:
    // The body runs after the member initialisers, so the seven nodes exist before RegisterUtil is
    // called.
    SceneToolsTest() { RegisterUtil(); }
    ~SceneToolsTest() override { base::Statics::Reset(); }

    // Members are initialised in the order of their declaration. A parent must therefore stand
    // above its children here: innerB needs a, and deep needs innerB.
    Node* const root = Node::Create("root");
    Node* const a = Node::Create("a", root);
    Node* const b = Node::Create("b", root);
    Node* const c = Node::Create("c", root);
    Node* const x = Node::Create("x", a);
    Node* const innerB = Node::Create("b", a);
    Node* const deep = Node::Create("deep", innerB);
};

// The size is the full extent around the center: center y 0.5 with height 1 puts the upper face at
// y = 1.
BoxCollider* Box(Vec3 center, Vec3 size, Layer layer) {
    Node* node = Node::Create("box");
    node->SetPosition(center);
    node->SetLayer(static_cast<int>(layer));
    auto* box = node->Add<BoxCollider>();
    box->SetSize(size);
    return box;
}

} // namespace

TEST_F(SceneToolsTest, SearchesGoDeep) {
    // innerB comes first in a walk that finishes a before it looks at b. DeepSearch returns root's
    // own child all the same, as it tries the direct children before it goes down.
    EXPECT_EQ(TransformTool::DeepSearch(root, "b"), b) << "direct children first";
    EXPECT_EQ(TransformTool::DeepSearch(root, "b/deep"), deep);
    EXPECT_EQ(VexaExpand::FindChild(root, "b", true), innerB) << "all below one child first";
    EXPECT_EQ(VexaExpand::FindChild(root, "b", false), b);
    // DeepSearch accepts a path such as "b/deep", but FindChild takes the text as one name, and no
    // node is called "a/x".
    EXPECT_EQ(VexaExpand::FindChild(root, "a/x", true), nullptr);
    base::LogRecorder log;
    EXPECT_EQ(VexaExpand::FindChild(nullptr, "b", true), nullptr);
    EXPECT_EQ(TransformTool::DeepSearch(nullptr, "b"), nullptr);
    // Both null searches return null, but the two together leave just one warning.
    EXPECT_EQ(log.Texts(base::LogType::Warning), std::vector<std::string>{"transform is null:"});
}

TEST_F(SceneToolsTest, ChangesReachWhatLiesBelow) {
    auto* watcher = x->Add<Watcher>();
    TransformTool::SetActiveSelf(x, true);
    EXPECT_EQ(watcher->switches, 1) << "on already";
    // The flag of deep goes off too, so the call reaches past the direct children. The watcher
    // hears of it once, which makes 2.
    TransformTool::SetActiveChildren(a, false);
    EXPECT_EQ(watcher->switches, 2);
    EXPECT_FALSE(x->ActiveSelf() || deep->ActiveSelf());
    EXPECT_TRUE(root->ActiveSelf() && b->ActiveSelf());

    TransformTool::SetLayerChildren(a, 31);
    // The name picks out b and innerB at different depths, but what lies below a match is left
    // alone: deep keeps the 31 from the call before.
    TransformTool::SetLayerChildrenByName(root, "b", 7);
    const auto layers = [&] {
        return std::vector{root->Layer(), a->Layer(), b->Layer(), innerB->Layer(), deep->Layer()};
    };
    EXPECT_EQ(layers(), (std::vector{0, 31, 7, 7, 31}));
    // The node that is passed in keeps its layer: a stays at 31 while innerB and deep go to 5, the
    // number of "UI". An unknown layer name throws.
    VexaExpand::ChangeLayerRecursively(a, "UI");
    EXPECT_EQ(layers(), (std::vector{0, 31, 7, 5, 5}));
    EXPECT_THROW(VexaExpand::ChangeLayerRecursively(a, "no layer"), base::ArgumentError);

    VexaExpand::AddChildComponent<Watcher>(a);
    // The count takes in the watcher that x had from the start. Removal from innerB then takes the
    // ones on innerB and deep, which leaves 2 without waiting for a frame.
    EXPECT_EQ(a->AllBelow<Watcher>(true).size(), 4u);
    EXPECT_EQ(TransformTool::AddMissingComponent<Watcher>(x), watcher);
    VexaExpand::RemoveChildComponent<Watcher>(innerB);
    EXPECT_EQ(a->AllBelow<Watcher>(true).size(), 2u);

    // The calls differ on null: these two return quietly, while SetActiveSelf throws.
    TransformTool::SetActive(nullptr, true);
    TransformTool::SetLayerChildren(nullptr, 3);
    EXPECT_THROW(TransformTool::SetActiveSelf(nullptr, true), base::NullReference);
}

TEST_F(SceneToolsTest, ReplacesAndDestroys) {
    Node* other = Node::Create("other");
    Node* otherX = Node::Create("x", other);
    Node* otherY = Node::Create("y", other);
    otherY->SetLocalPosition({0, 0, 1});
    a->SetPosition({1, 2, 3});
    a->SetLocalScale({2, 2, 2});
    x->SetPosition({5, 5, 5});
    // Children are matched by name. otherX has a counterpart in a and takes over its world
    // position. otherY has none and keeps its local offset, so (1, 2, 3) + (0, 0, 1) gives (1, 2,
    // 4). The offset isn't doubled, because the scale of a is not taken over.
    TransformTool::ReplaceGameObject(a, other);
    EXPECT_EQ(other->Parent(), root);
    EXPECT_EQ(otherX->Position(), Vec3(5, 5, 5));
    EXPECT_EQ(otherY->Position(), Vec3(1, 2, 4)) << "moved along only";
    EXPECT_EQ(other->LocalScale(), Vec3::One);
    Frame::Step(0.1f);
    // a is gone after the step, and root holds b, c and other.
    EXPECT_EQ(root->ChildCount(), 3);

    TransformTool::DestroyChildren(other);
    // The children are switched off at once but stay attached until the frame ends, so code that
    // counts them in the same frame still sees both.
    EXPECT_FALSE(otherX->ActiveSelf());
    EXPECT_EQ(other->ChildCount(), 2);
    TransformTool::RemoveAllChild(root, false);
    EXPECT_EQ(root->ChildCount(), 3);
    Frame::Step(0.1f);
    EXPECT_EQ(root->ChildCount(), 0);
    for (const char* name : {"1", "2", "3"}) Node::Create(name, root);
    // With true the children leave within the call. With false, as above, the three stay until the
    // next step.
    TransformTool::RemoveAllChild(root, true);
    EXPECT_EQ(root->ChildCount(), 0);
}

TEST_F(SceneToolsTest, MaterialsJoinOthersOnly) {
    Material* skin = NewAsset<Material>();
    Material* glow = NewAsset<Material>();
    auto* renderer = x->Add<MeshRenderer>();
    UtilityEngineFunction::AddMaterial(renderer, glow);
    // A renderer without materials is left as it is, so there must be at least one material before
    // another can join.
    EXPECT_TRUE(renderer->SharedMaterials().empty());
    renderer->SetSharedMaterials({glow, skin});
    UtilityEngineFunction::AddMaterial(renderer, glow);
    // Adding doesn't look for duplicates: {glow, skin} becomes three entries with glow twice.
    // Removal then takes out both of them.
    EXPECT_EQ(renderer->SharedMaterials().size(), 3u);
    UtilityEngineFunction::RemoveMateria(renderer, glow);
    EXPECT_EQ(renderer->SharedMaterials(), Renderer::MaterialList{skin});
}

TEST(VexaExpand, SortsAsTheComparisonAsks) {
    // The comparison gives -1, 0 or 1, as the bool of l > r turns into an int. The last argument
    // of the sort calls sets the direction: 1 sorts upwards, -1 turns the order round.
    const auto order = [](int l, int r) { return l < r ? -1 : l > r; };
    std::vector<int> list{3, 1, 2, 1};
    EXPECT_EQ(VexaExpand::SortListCustomNew(list, order, 1), (std::vector{1, 1, 2, 3}));
    VexaExpand::SortListCustom(list, order, -1);
    EXPECT_EQ(list, (std::vector{3, 2, 1, 1}));
}

TEST_F(SceneToolsTest, FindsTheGround) {
    // Each row gives one box and the heights that three lookups should find from the same point.
    // GetMapY changes the point only for the first row, to half a unit above the top: 1 + 0.5 =
    // 1.5. PhysicsCheckGroundY reaches far further, down to -60 and up to 850, but takes only the
    // ground layer. GetDownRayCastPoint accepts the default layer too, and yields y = 0 when
    // nothing lies within its 5 units.
    const struct {
        const char* what;
        float top; // of the ground
        Layer layer;
        Vec3 point;
        float mapY, groundY; // unchanged where there is none
        float below;         // within 5
    } cases[] = {
        {"ground", 1, Layer::Ground, {5, 2, 5}, 1.5f, 1, 1},
        {"other things", 1, Layer::Default, {5, 2, 5}, 2, 2, 1},
        {"deep ground", -60, Layer::Ground, {5, 0, 5}, 0, -60, 0},
        {"ground in the sky", 850, Layer::Ground, {5, 100, 5}, 100, 850, 0},
        {"another place", 1, Layer::Ground, {50, 2, 5}, 2, 2, 0},
    };
    for (const auto& c : cases) {
        // The box is 1 high, so its center lies half a unit below the wanted top. It spans x and z
        // from -10 to 10, which leaves the point at x = 50 beside it.
        auto* ground = Box({0, c.top - 0.5f, 0}, {20, 1, 20}, c.layer);
        Vec3 point = c.point;
        // The second operand is the expected result: the call should report success exactly where
        // the table has a changed height.
        EXPECT_EQ(VexaExpand::GetMapY(point), c.mapY != c.point.y) << c.what;
        EXPECT_NEAR(point.y, c.mapY, 1e-3) << c.what;
        EXPECT_NEAR(Common::ClientTools::PhysicsCheckGroundY(c.point).y, c.groundY, 1e-3) << c.what;
        EXPECT_NEAR(UtilityEngineFunction::GetDownRayCastPoint(c.point, 5).y, c.below, 1e-3) << c.what;
        // The box must go at once, or the next row would still find it under its own point.
        DestroyNow(ground->GetNode());
    }
    auto* terrain = Node::Create("terrain")->Add<Terrain>();
    Vec3 point{1, 2, 3};
    // A terrain without data counts as no ground. Once it has data, the height is taken as it is:
    // the flat field of 7 gives y = 7, without the half unit that is added above a box.
    EXPECT_FALSE(VexaExpand::GetMapY(point));
    terrain->data = NewAsset<TerrainData>();
    terrain->data->columns = 2;
    terrain->data->heights = {7, 7, 7, 7};
    EXPECT_TRUE(VexaExpand::GetMapY(point));
    EXPECT_EQ(point, Vec3(1, 7, 3));
}

TEST_F(SceneToolsTest, SeesWhatIsAhead) {
    const int walls = LayerMask({Layer::Wall});
    // The wall covers x from 0 to 2 and its near face lies at z = 5, so a ray slightly right of
    // the middle hits it and one to the left passes by.
    Collider* wall = Box({1, 0, 5.5f}, {2, 10, 1}, Layer::Wall);
    auto* camera = root->Add<Camera>();
    const Vec2 middle = camera->PixelSize() / 2;
    const Vec2 left = middle - Vec2{60, 0};
    EXPECT_EQ(VexaExpand::GetScreenPositionHitInfo(9, 0, middle + Vec2{9, 0}, camera, walls).collider, wall);
    EXPECT_FALSE(VexaExpand::GetScreenPositionHitInfo(9, 0, left, camera, walls));
    // The second argument is the radius of the cast. With radius 1 the ray on the left still
    // touches the wall's edge at x = 0, but a reach of 3 ends short of the face at z = 5.
    EXPECT_TRUE(VexaExpand::GetScreenPositionHitInfo(9, 1, left, camera, walls)) << "a sphere is wider";
    EXPECT_FALSE(VexaExpand::GetScreenPositionHitInfo(3, 1, middle, camera, walls));

    auto* body = Node::Create("body")->Add<CharacterController>();
    // The body shares the layer that is searched, so a cast that counted the body's own collider
    // would report it blocked everywhere.
    body->GetNode()->SetLayer(static_cast<int>(Layer::Wall));
    const auto isBlocked = [&](float distance, float lift) {
        return UtilityEngineFunction::ControllerRaycastForward(distance, lift, body, Vec3::Forward, walls);
    };
    // The face is 5 units ahead, yet the limit lies between 3.9 and 4.1: the body's width uses up
    // about one unit.
    EXPECT_FALSE(isBlocked(3.9f, 0)) << "the body itself doesn't count";
    EXPECT_TRUE(isBlocked(4.1f, 0)) << "its radius does";
    DestroyNow(wall->GetNode());
    // The slab reaches from y = -1.35 to -1.25. The wall is destroyed first so that only this low
    // edge can block the way.
    Box({0, -1.3f, 2}, {4, 0.1f, 1}, Layer::Wall);
    EXPECT_TRUE(isBlocked(4, 0));
    EXPECT_FALSE(isBlocked(4, -1)) << "it can climb that";
}

TEST_F(SceneToolsTest, PlacesOutliveTheirNodes) {
    TransformObject place;
    EXPECT_EQ(place.Position(), Vec3());
    // Without a node the rotation is all but empty: w is 0, not the 1 of an identity. Forward
    // still gives a usable direction.
    EXPECT_EQ(place.Rotation().w, 0);
    EXPECT_EQ(place.Forward(), Vec3::Forward);
    EXPECT_EQ(place.TransformPoint({1, 2, 3}), Vec3());
    place.SetEulerAngles({0, 90, 0});
    EXPECT_EQ(place.Forward(), Vec3::Right);
    place.TurnY180();
    place.TurnY180();
    // The angle is summed up without wrapping: 90 + 180 + 180 = 450.
    EXPECT_EQ(place.LastAngle(), Vec3(0, 450, 0));

    base::LogRecorder log;
    // The parent is remembered while there is no node, and is applied when SetTrans brings one. A
    // null node only leaves a log line.
    place.SetParent(root);
    place.SetTrans(nullptr);
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"transformobj init a null trans"});
    Node* body = Node::Create("body");
    body->SetPosition({1, 0, 0});
    body->SetEulerAngles({0, 30, 0});
    place.SetTrans(body);
    EXPECT_EQ(body->Parent(), root);
    EXPECT_EQ(body->Position(), Vec3(1, 0, 0)) << "the node keeps its place";
    // The point lies on the axis the body is turned about, so the 30 degrees don't show: (1, 0, 0)
    // + (0, 1, 0).
    EXPECT_EQ(place.TransformPoint({0, 1, 0}), Vec3(1, 1, 0));
    body->SetPosition({2, 0, 0});
    body->SetEulerAngles({0, 60, 0});
    // The body was moved directly, so the remembered position is still the old one. This check
    // must come before the next line, whose read refreshes it.
    EXPECT_EQ(place.LastPos(), Vec3(1, 0, 0));
    EXPECT_EQ(place.GetLookTargetPosition(), Vec3(2, 0, 0));
    EXPECT_NEAR(place.GetLookTargetAngle().y, 60, 1e-3);
    DestroyNow(body);
    EXPECT_FALSE(place.IsValid());
    EXPECT_EQ(place.Position(), Vec3(2, 0, 0)) << "as last read";
    // Reading a position stores it, but reading the angle of 60 did not. What remains is the 30
    // that the body had when it was handed over.
    EXPECT_NEAR(place.EulerAngles().y, 30, 1e-3) << "as last written";
    // With no node this changes only the remembered value. The next node gets the remembered
    // parent, but not this position.
    place.SetPosition({3, 0, 0});
    Node* next = Node::Create("next");
    place.SetTrans(next);
    EXPECT_EQ(next->Position(), Vec3()) << "what was remembered moves no new node";
    EXPECT_EQ(next->Parent(), root);
}

TEST_F(SceneToolsTest, RecordsOfATemplatePointIntoItsCopies) {
    using namespace KemoComponents;
    Node* original = Node::CreateTemplate("hero");
    Node* head = Node::Create("head", original);
    auto* records = original->Add<PrefabCharactorInfo>();
    EXPECT_EQ(records->orignScale, Vec3::One);
    // The value differs from the initial one, so a copy that shows 2 must have got it from the
    // template's record.
    records->orignScale = {2, 2, 2};
    records->heardTrans = head;
    auto& trail = records->trailRenderInfo.emplace_back();
    trail.name = "trail";
    trail.renderCom = trail.trailRenderCom = head->Add<TrailRenderer>();
    trail.orignParent = original;
    trail.materialList.emplace_back().shaderHash = 5;

    Node* copy = Instantiate(*original);
    const auto* copied = copy->Get<PrefabGOInfo>();
    ASSERT_TRUE(copied);
    EXPECT_EQ(copied->orignScale, Vec3(2, 2, 2));
    // References to nodes and components inside the template must lead to their counterparts in
    // the copy, at nested levels too: head becomes the copy's first child, and original becomes
    // the copy itself. Plain values such as the hash are carried over.
    EXPECT_EQ(dynamic_cast<const PrefabCharactorInfo*>(copied)->heardTrans, copy->Child(0));
    EXPECT_EQ(copied->trailRenderInfo.at(0).trailRenderCom, copy->Child(0)->Get<TrailRenderer>());
    EXPECT_EQ(copied->trailRenderInfo[0].orignParent, copy);
    EXPECT_EQ(copied->trailRenderInfo[0].materialList.at(0).shaderHash, 5);
}

TEST_F(SceneToolsTest, ComponentsPassOnWhatHappens) {
    std::string calls;
    auto* trigger = x->Add<SphereCollider>();
    trigger->SetTrigger(true);
    x->Add<DetectCol>()->callback = [&](bool entered, Collider& other) {
        // The parentheses are needed, as + binds tighter than the conditional operator.
        calls += (entered ? "in " : "out ") + other.Name() + ";";
    };
    Collider* visitor = Box({}, Vec3::One, Layer::Default);
    x->Add<Animator>();
    x->Add<KemoComponents::AnimatorIK>();
    b->Add<KemoComponents::GODestroy>()->OnDestroyEvent = [&](Node& node) { calls += "gone " + node.Name() + ";"; };
    Frame::Step(0.02f);
    // The first step reports the overlap at the origin. Moving the visitor 9 units away lets the
    // second step report that it left.
    visitor->GetNode()->SetPosition({9, 0, 0});
    Frame::Step(0.02f);
    DestroyNow(b);
    EXPECT_EQ(calls, "in box;out box;gone b;");

    Texture* white = WhiteTexture::Instance().WhiteImage();
    EXPECT_EQ(white->GetPixel(0, 0), (base::Color{1, 1, 1, 1}));
    EXPECT_EQ(WhiteTexture::Instance().WhiteImage(), white);
}
