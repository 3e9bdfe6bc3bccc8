/*
 * Checks the centre that keeps registered objects in a list per interface and passes each update
 * on to them, to the distance hiding and to the steering. Thing and Walker are stand-alone objects
 * whose public fields set the input and record the outcome. Both expose a Life, and an object
 * destroyed without Deregister must be passed over.
 */
#include "presentation/objects/InterfaceCenter.h"

#include "engine/render/Camera.h"
#include "presentation/objects/LodController.h"
#include "presentation/objects/SteerBehaviourController.h"
#include "support/engine/EngineTest.h"

using namespace Engine;
using base::Vec3;

namespace {

struct Thing final : base::Tracked, Common::ITickObject, Common::ILodObject {
    base::Life Life() const override { return Tracked::Life(); }
    void Tick(float) override {
        ++ticks;
        // The callback is moved out before it runs, so it fires once and may change the
        // registration of its own object.
        if (onTick) std::exchange(onTick, {})();
    }
    bool IsVisiable() const override { return shown; }
    Vec3 Position() const override { return pos; }
    float Radius() const override { return 1; }
    bool EnableLOD() const override { return true; }
    float CutDis() const override { return cut; }
    void SetVisiable(bool visible) override { shown = visible; }

    int ticks = 0;
    std::function<void()> onTick;
    bool shown = true;
    Vec3 pos;
    float cut = -1;
};

struct Walker final : base::Tracked, Common::ISteerObject {
    base::Life Life() const override { return Tracked::Life(); }
    Vec3 CalculatedSpeed() const override { return result; }
    void SetCalculatedSpeed(Vec3 speed) override { result = speed; }
    float GetRadius() const override { return 0.5f; }
    bool Available() const override { return available; }
    Vec3 GetDesireSpeed() const override { return wanted; }
    Vec3 GetFeetPos() const override { return feet; }
    Vec3 GetCurrentForward() const override { return Vec3::Forward; }
    bool IsIgnore(const ISteerObject&) const override { return false; }
    float GetHeight() const override { return 2; }

    Vec3 feet, wanted, result;
    bool available = true;
};

class InterfaceCenterTest : public engine::EngineTest {
protected:
    InterfaceCenter& center = InterfaceCenter::Instance();
};

} // namespace

TEST_F(InterfaceCenterTest, ServesObjectsThatComeAndGoDuringAPass) {
    Thing leaving, next, late;
    auto ended = std::make_unique<Thing>();
    for (Thing* thing : {&leaving, &next, ended.get()}) center.Register(thing);
    ended.reset();
    // Leaving the list from within its own tick moves next from place 1 to place 0, while the pass
    // goes on at place 1. So next misses this pass and gets its tick in the following one.
    leaving.onTick = [&] {
        center.Deregister(&leaving);
        center.Register(&late);
    };
    center.Update(0.1f);
    center.LateUpdate(0.1f);
    EXPECT_EQ(next.ticks, 0) << "it moved up into the present place";
    EXPECT_EQ(late.ticks, 1);
    center.Update(0.1f);
    EXPECT_EQ(leaving.ticks + next.ticks, 2);
    EXPECT_EQ(center.GetInterfaceLst<Common::ILodObject>()->Count(), 2);
    EXPECT_EQ(center.GetInterfaceLst<Thing>(), nullptr);
}

TEST_F(InterfaceCenterTest, HidesFarObjectsAndShowsThemOnlyWellWithinTheDistance) {
    Thing thing, landmark;
    landmark.cut = 0;
    landmark.pos = {500, 0, 0};
    center.Register(&thing);
    center.Register(&landmark);
    LodController& lod = center.LodController();
    lod.SetData(engine::Node::Create("camera")->Add<engine::Camera>());
    lod.SetLodDis(30);
    lod.SetEnableLOD(true);
    lod.SetEnableUpdate(true);
    // The radius of 1 comes off the distance: 31 counts as 30 and stays shown, 31.5 counts as 30.5
    // and is hidden. Coming back, 27.5 is not yet near enough but 26.9 is, so an object near the
    // limit does not flicker.
    for (const auto& [x, shown] :
         {std::pair{31.0f, true}, {31.5f, false}, {28.5f, false}, {27.9f, true}, {40.0f, false}}) {
        thing.pos = {x, 0, 0};
        center.Update(0.1f);
        EXPECT_EQ(thing.shown, shown) << x;
    }
    EXPECT_TRUE(landmark.shown);
    // The last case left the thing hidden at 40, and it must show again without another Update.
    lod.SetEnableLOD(false);
    EXPECT_TRUE(thing.shown);
}

TEST_F(InterfaceCenterTest, PushesWalkersApart) {
    Walker walker, other;
    walker.wanted = {0, 0, 4};
    center.Register(&walker);
    center.Register(&other);
    // The gap is the distance less both radii of 0.5. Results fit a push away from the neighbour
    // of 4 * (1 - gap / 2): a gap of 1 ahead takes 2 off the speed. At the side, a gap of 0.5
    // pushes by 3, and (3, 0, 4) is cut back to length 4. A neighbour 2.5 higher, beyond the
    // height of 2, does not count.
    const struct {
        Vec3 feet;
        bool available;
        Vec3 result;
    } cases[] = {{{0, 0, 2}, true, {0, 0, 2}},  {{0, 0, 1}, true, {0, 0, 0}},
                 {{0, 0, 3}, true, {0, 0, 4}},  {{0, 2.5f, 1}, true, {0, 0, 4}},
                 {{0, 0, 1}, false, {0, 0, 4}}, {{-1.5f, 1, 0}, true, {2.4f, 0, 3.2f}}};
    for (const auto& [feet, available, result] : cases) {
        other.feet = feet;
        other.available = available;
        center.Update(0.1f);
        EXPECT_EQ(walker.result, result) << feet.ToString();
    }
    center.SteerController().Enable(false);
    center.Update(0.1f);
    EXPECT_EQ(walker.result, walker.wanted);
}
