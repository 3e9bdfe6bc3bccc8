/*
 * Checks what a camera computes and what it sets off when a frame is drawn. The first tests turn
 * world points into pixels, rays and back, on a screen of 1200 by 600 with the camera at (1, 2,
 * 3). Later ones step frames and look at the recorded draws of image effects and at the calls that
 * components get. The terrain test needs no camera and only reads heights.
 */
#include "engine/render/Camera.h"

#include "engine/device/Device.h"
#include "engine/physics/Physics.h"
#include "engine/render/Graphics.h"
#include "engine/render/Terrain.h"
#include "support/engine/EngineTest.h"

using namespace engine;

namespace {

class CameraTest : public EngineTest {
protected:
    CameraTest() {
        Screen::Get().width = 1200;
        Screen::Get().height = 600;
        camera->GetNode()->SetPosition({1, 2, 3});
    }
    Camera* camera = Node::Create("camera")->Add<Camera>();
};

void ExpectNear(Vec3 actual, Vec3 expected) {
    EXPECT_LT(Distance(actual, expected), 2e-3f) << actual.ToString() << " is not " << expected.ToString();
}

} // namespace

TEST_F(CameraTest, PointsGoToTheScreenAndBack) {
    const struct {
        const char* what;
        Vec3 angles;
        bool orthographic;
        // In pixels from the lower left, with the distance ahead as z. At 90 degrees and 10 ahead,
        // half the view is 10 high and, as the screen is twice as wide, 20 wide: y = 2 + 10 is the
        // upper border, x = 1 + 20 the right one. Without perspective 5 above the middle is the
        // border at any distance.
        Vec3 world, screen;
    } cases[] = {
        {"straight ahead", {}, false, {1, 2, 13}, {600, 300, 10}},
        {"on the upper border", {}, false, {1, 12, 13}, {600, 600, 10}},
        {"on the right border", {}, false, {21, 2, 13}, {1200, 300, 10}},
        {"turned to the right", {0, 90, 0}, false, {11, 2, 3}, {600, 300, 10}},
        {"looking down", {90, 0, 0}, false, {1, -8, 13}, {600, 600, 10}},
        {"behind", {}, false, {1, 2, -7}, {600, 300, -10}},
        {"without perspective", {}, true, {1, 7, 53}, {600, 600, 50}},
    };
    camera->fieldOfView = 90;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        camera->GetNode()->SetEulerAngles(c.angles);
        camera->orthographic = c.orthographic;
        ExpectNear(camera->WorldToScreen(c.world), c.screen);
        ExpectNear(camera->ScreenToWorld(c.screen), c.world);
        // The ray leads forward from the camera, so it can't meet a point behind it.
        if (c.screen.z < 0) continue;

        const base::Ray ray = camera->ScreenRay({c.screen.x, c.screen.y});
        const float ahead = Dot(c.world - ray.origin, ray.direction);
        ExpectNear(ray.At(ahead), c.world);
        // the matrices tell shaders the same
        const Vec3 clip = (camera->ProjectionMatrix() * camera->ViewMatrix()).Project(c.world);
        // Clip coordinates run from -1 to 1, so half the screen size scales them to pixels: x = 1
        // gives (1 + 1) * 600 = 1200.
        ExpectNear({(clip.x + 1) * 600, (clip.y + 1) * 300, 0}, {c.screen.x, c.screen.y, 0});
    }
}

TEST_F(CameraTest, ATapPicksWhatStandsThere) {
    Node* hero = Node::Create("hero");
    hero->SetPosition({4, 2, 20});
    hero->SetLayer(26);
    hero->Add<SphereCollider>();
    const Vec3 place = camera->WorldToScreen(hero->Position());
    const auto tap = [&](Vec2 point) {
        const base::Ray ray = camera->ScreenRay(point);
        return static_cast<bool>(Physics::RayCast(ray.origin, ray.direction, 100, 1 << 26));
    };
    EXPECT_TRUE(tap({place.x, place.y}));
    EXPECT_FALSE(tap({place.x + 40, place.y}));
}

TEST_F(CameraTest, TheMainCameraIsFoundByItsTag) {
    EXPECT_EQ(Camera::Main(), nullptr);
    camera->GetNode()->SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), camera);
    camera->GetNode()->SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

namespace {

struct Tint : Component, ImageEffect {
    std::function<void()> also;
    void OnRenderImage(RenderTexture& source, RenderTexture* target) override {
        Material* material = NewAsset<Material>();
        material->SetFloat("_Amount", amount);
        Graphics::Draw(&source, target, material);
        // Comes after the draw, so that an effect can fail with its picture already made.
        if (also) also();
    }
    float amount = 0;
};

} // namespace

TEST_F(CameraTest, ImageEffectsWorkOneAfterTheOther) {
    Graphics::Recorder().emplace();
    const auto add = [&](float amount) {
        Tint* tint = camera->GetNode()->Add<Tint>();
        tint->amount = amount;
        return tint;
    };
    // The first effect throws and the second is switched off, yet the third must still get the
    // first one's picture.
    add(1)->also = [] { throw base::Error("fails after drawing"); };
    Tint* second = add(2);
    add(3);
    second->SetEnabled(false);
    // The second frame shows that an effect that has failed once is still asked to draw.
    for (int frame = 0; frame < 2; ++frame) {
        Graphics::Recorder()->clear();
        Frame::Step(0.1f);
        const auto& drawn = *Graphics::Recorder();
        ASSERT_EQ(drawn.size(), 2u);
        EXPECT_EQ(drawn[0].values.GetFloat("_Amount"), 1);
        EXPECT_EQ(drawn[1].values.GetFloat("_Amount"), 3);
        EXPECT_EQ(drawn[1].source, drawn[0].target.Get());
        EXPECT_EQ(drawn[0].source->width, 1200);
        EXPECT_FALSE(drawn[1].target); // the screen
        // Also holds after the throw, which must not leave a borrowed texture behind.
        EXPECT_EQ(RenderTexture::TemporaryCount(), 0);
    }
}

namespace {
struct Water : Component {
    Water() { Wants(EachRender); }
    int renders = 0;
    void OnWillRender() override { ++renders; }
};
} // namespace

TEST_F(CameraTest, ComponentsHearWhenCamerasDraw) {
    Water* water = Node::Create("water")->Add<Water>();
    Frame::Step(0.1f);
    EXPECT_EQ(water->renders, 1);
    camera->SetEnabled(false);
    Frame::Step(0.1f);
    EXPECT_EQ(water->renders, 1);
}

TEST_F(CameraTest, TerrainTellsItsHeight) {
    EXPECT_EQ(Terrain::Active(), nullptr);
    auto* terrain = Node::Create("terrain")->Add<Terrain>();
    terrain->GetNode()->SetPosition({10, 5, 0});
    EXPECT_FALSE(Terrain::Active()->HasHeights());
    auto* data = NewAsset<TerrainData>();
    terrain->data = data;
    data->size = {20, 10};
    data->columns = 3;
    // Two rows of three, the row at z = 0 first, with 10 units between neighbours.
    data->heights = {0, 1, 2, 10, 11, 14};
    const struct {
        // World height, with the terrain's own y of 5 added. At (25, 5) the point is in the middle
        // of the cell with corners 1, 2, 11 and 14, whose mean 7 gives 12. Points outside take the
        // nearest edge: (-50, 20) reads 10 and gives 15.
        float x, z, height;
    } cases[] = {{10, 0, 5}, {20, 0, 6}, {15, 0, 5.5f}, {25, 5, 12}, {30, 10, 19}, {-50, 20, 15}, {99, -1, 7}};
    for (const auto& c : cases) EXPECT_FLOAT_EQ(terrain->SampleHeight({c.x, 99, c.z}), c.height) << c.x << " " << c.z;
    DestroyNow(terrain->GetNode());
    EXPECT_EQ(Terrain::Active(), nullptr);
}

TEST_F(CameraTest, ARayKeepsItsDirectionHoweverNearThePlaneIs) {
    camera->fieldOfView = 90;
    camera->GetNode()->SetPosition({3000, 0, 3000});
    // Near 3000 neighbouring floats lie about 0.00024 apart, so a direction taken from two world
    // points 0.001 apart would be badly rounded, and with a near plane at 0 there would be none.
    for (const float near : {0.0f, 0.001f, 0.3f}) {
        camera->nearPlane = near;
        // Three quarters is halfway from the middle to the border, which is 2 to the side and 1 up
        // at distance 1: hence (1, 0.5, 1).
        ExpectNear(camera->ViewportRay({0.75f, 0.75f}).direction, Vec3(1, 0.5f, 1).Normalized());
    }
}
