/*
 * Checks the geometry helpers against fixed values: vectors and rotations, area tests, paths,
 * random points, map directions, unit and mask conversion, outlines, boxes and circles. Most tests
 * go through a table of inputs and expected results and compare points with Near, which allows for
 * rounding. Random helpers are fed a prepared list of shares, so their results can be foretold.
 * Tests that change the screen or record drawn lines use GeometryTest, whose destructor resets
 * that shared state.
 */
#include "base/Log.h"
#include "base/Random.h"
#include "base/Statics.h"
#include "common/geometry/AABBBound.h"
#include "common/geometry/Circles.h"
#include "common/geometry/ClientTools.h"
#include "common/geometry/CommonHelper.h"
#include "common/nodes/GizmosDrawFunction.h"
#include "common/nodes/OldClientTools.h"
#include "common/nodes/TransformTool.h"
#include "common/nodes/VexaExpand.h"
#include "common/nodes/VexaLayerExpand.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"

#include <gtest/gtest.h>
#include <limits>

using namespace base;
using Common::ClientTools, Common::CommonHelper;
using Utility::VexaExpand, Utility::VexaLayerExpand;

namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN();

// A NaN distance is not below the limit, so a point with a NaN coordinate fails here.
testing::AssertionResult Near(Vec3 is, Vec3 expected) {
    if (Distance(is, expected) < 1e-4f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << is.x << ", " << is.y << ", " << is.z << " in place of " << expected.x << ", "
                                       << expected.y << ", " << expected.z;
}
testing::AssertionResult Near(const std::vector<Vec3>& is, const std::vector<Vec3>& expected) {
    // The sizes are compared first because the loop uses the same index in both lists.
    if (is.size() != expected.size()) return testing::AssertionFailure() << is.size() << " points";
    for (std::size_t i = 0; i < is.size(); ++i)
        if (auto near = Near(is[i], expected[i]); !near) return near << " at " << i;
    return testing::AssertionSuccess();
}

constexpr Vec3 X = Vec3::Right, Y = Vec3::Up, Z = Vec3::Forward;

// Screen settings and the line recorder outlive a test body, so they are reset here for the next
// test.
struct GeometryTest : testing::Test {
    ~GeometryTest() override { Statics::Reset(); }
};

} // namespace

TEST(VectorTools, TurnsMeasuresAndCrosses) {
    // A turn of 90 degrees about +y takes +z to +x; RotateVectorByAxe turns the opposite way, and
    // the length of its axis does not count. GetAplombVector gives up for X but needs another
    // answer for a vertical vector, and zero stays zero. GetEndPointInDistance moves a point only
    // if it is farther from the second point than the limit. When up and forward are the same, the
    // one named first in the method wins: GetUpForwardRotation keeps X as up, GetForwardUpRotation
    // keeps it as forward.
    const struct {
        const char* what;
        Vec3 is, expected;
    } cases[] = {
        {"about an axis", VexaExpand::GetRotateVector(Z, Y, 90), X},
        {"the other way", VexaExpand::RotateVectorByAxe(90, Y * 3, Z), -X},
        {"about a point", VexaExpand::RotateRound(X * 2, X, Y, 180), {}},
        {"across x", TransformTool::GetAplombVector(X), Y},
        {"across y", TransformTool::GetAplombVector(-Y), X},
        {"across a long y", TransformTool::GetAplombVector(Y * 5), X},
        {"across nothing", TransformTool::GetAplombVector({}), {}},
        {"crossing", VexaExpand::GetCrossLinePoint({0, 1, 0}, {2, 1, 0}, {1, 0, 0}, {1, 2, 0}), {1, 1, 0}},
        {"pulled near", VexaExpand::GetEndPointInDistance(X * 10, {}, 4), X * 4},
        {"near already", VexaExpand::GetEndPointInDistance(X * 10, {}, 20), X * 10},
        {"onto the spot", VexaExpand::GetEndPointInDistance(X * 10, X, 0), X},
        {"up, then forward", TransformTool::GetUpForwardRotation(X, X) * Z, -Y},
        {"forward, then up", TransformTool::GetForwardUpRotation(X, X) * Z, X},
    };
    for (const auto& [what, is, expected] : cases) EXPECT_TRUE(Near(is, expected)) << what;

    // The height of 5 is left out; on the ground the point is 1 away.
    EXPECT_FLOAT_EQ(VexaExpand::GetDisFromPointToLineXZ({0, 5, 1}, {}, X), 1);
    // The distance is taken to the segment: the endless line through both points would give 0.
    EXPECT_FLOAT_EQ(VexaExpand::GetDisFromPointToLineXZ({-3, 0, 0}, {}, X), 3) << "behind the start";
    // The tolerance lies between 0.09 and 0.11.
    EXPECT_TRUE(TransformTool::PosCompare({}, {0.09f, 0, 0}));
    EXPECT_FALSE(TransformTool::PosCompare({}, {0.11f, 0, 0}));

    // Two lines at the same height give NaN in place of a point, so a caller working on the ground
    // has to check for it.
    EXPECT_TRUE(std::isnan(VexaExpand::GetCrossLinePoint({}, X, Z, X - Z).x)) << "level lines";
    LogRecorder log;
    // The three calls fail in different ways: both pairs lie on the x axis, the lines pass each
    // other at different heights, and the lines are parallel.
    VexaExpand::GetCrossLinePoint({}, X, X * 2, X * 3);
    VexaExpand::GetCrossLinePoint({}, X, Y, Y + Z);
    VexaExpand::GetCrossLinePoint({}, X, Y, X + Y);
    EXPECT_EQ(log.Texts(), (std::vector<std::string>{"two line is one", "two line is not in one plane",
                                                     "two line has not cross point "}));
}

TEST(VectorTools, ArcsRunFromEndToEnd) {
    const float c = std::sqrt(3.0f) / 2;
    // A quarter circle in steps of 30 degrees has four points, both ends included. The number of
    // steps is rounded down: 90 / 50 leaves one step, so only the ends remain. A step of 0 also
    // gives just the ends.
    EXPECT_TRUE(Near(TransformTool::GetSectorPoint({}, X, Z, 30), {X, {c, 0, 0.5f}, {0.5f, 0, c}, Z}));
    EXPECT_TRUE(Near(TransformTool::GetSectorPoint({}, X, Z, 50), {X, Z}));
    EXPECT_TRUE(Near(TransformTool::GetSectorPoint({}, X, Z, 0), {X, Z}));
    // 90 / 20 rounds down to 4 steps and so 5 points. The ends lie 1 and 3 from the center, so
    // each step adds (3 - 1) / 4 = 0.5 to the radius.
    const auto widening = TransformTool::GetSectorPoint(Y, Y + X, Y + Z * 3, 20);
    ASSERT_EQ(widening.size(), 5u);
    for (std::size_t i = 0; i < 5; ++i) EXPECT_FLOAT_EQ(Distance(widening[i], Y), 1 + 0.5f * static_cast<float>(i));
}

TEST_F(GeometryTest, CamerasAndSlopesTurnDirections) {
    engine::Node* node = engine::Node::Create("camera");
    auto* camera = node->Add<engine::Camera>();
    engine::Screen::Get().SetResolution(1920, 1080, true);
    // Half the view height at distance 10 is 10 * tan(30) = 5.7735, and the 1920 by 1080 screen
    // makes the half width 16 / 9 of that, 10.264.
    EXPECT_TRUE(Near(VexaExpand::GetInCameraMaxPos(10, camera), {10.264f, 5.7735f, 10}));
    // Pitched by 90 degrees the node looks straight down. The y of the input follows the node's
    // forward axis and is not flattened to the ground; the input of length 3 comes back with
    // length 1.
    node->SetEulerAngles({90, 0, 0});
    EXPECT_TRUE(Near(VexaExpand::GetInputWorldDirction(node, {0, 1, 0}), -Y)) << "into the ground";
    EXPECT_TRUE(Near(VexaExpand::GetInputWorldDirction(node, {3, 0, 0}), X));

    node->SetEulerAngles({0, 90, 0});
    const Vec3 slope = Vec3{1, 1, 0}.Normalized();
    // Both forms turn up onto the slope's normal. With true the heading of 90 degrees is kept as
    // well, and facing +x on this slope means looking 45 degrees down.
    EXPECT_TRUE(Near(VexaExpand::GetNormalRotation(slope, node, false) * Y, slope));
    EXPECT_TRUE(Near(VexaExpand::GetNormalRotation(slope, node, true).EulerAngles(), {45, 90, 0}));
    // The result is a turn to apply to the node's present axes. Its forward is +x at this yaw, so
    // the turn has to take X to Z.
    EXPECT_TRUE(Near(VexaExpand::GetUpForwardRotation(Y, Z, node) * X, Z)) << "from its own axes";
    node = nullptr;
    EXPECT_THROW(VexaExpand::GetNormalRotation(Y, node, false), NullReference);
}

TEST(AreaTests, RectanglesHoldPointsAndTouchCircles) {
    // The raised v1 shows that the height of a corner does not count. Edges and corners belong to
    // the rectangle, and a NaN coordinate is outside.
    const Vec3 v0{0, 0, 0}, v1{1, 7, 0}, v2{1, 0, 1}, v3{0, 0, 1};
    const struct {
        Vec3 point;
        bool in;
    } points[] = {{{0.5f, 9, 0.5f}, true}, {{1, 0, 0.5f}, true}, {v2, true},
                  {{1.01f, 0, 0}, false},  {{NaN, 0, 0}, false}, {{0.5f, 0, -0.01f}, false}};
    for (const auto& [point, in] : points) {
        EXPECT_EQ(TransformTool::IsInRect(point, v0, v1, v2, v3), in) << point.ToString();
        EXPECT_EQ(TransformTool::IsInRect(point, v3, v2, v1, v0), in) << "the other way round";
    }
    // The radius is 0.5 and touching counts. Past the corner the distance to it decides: {1.3, 0,
    // 1.3} is 0.42 away and touches, {1.5, 0, 1.5} is 0.71 away and does not. Height enters that
    // corner distance, so raising the center by 1 makes it 1.09, while a center above the square
    // itself touches at any of the heights used here.
    const struct {
        Vec3 center;
        bool touches;
    } circles[] = {{{1.4f, 0, 0.5f}, true},   {{0.5f, 0, -0.5f}, true}, {{1.5f, 0, 1.5f}, false},
                   {{1.3f, 0, 1.3f}, true},   {{1.3f, 1, 1.3f}, false}, {{0.5f, 9, 0.5f}, true},
                   {{-0.51f, 0, 0.5f}, false}};
    for (const auto& [center, touches] : circles)
        EXPECT_EQ(VexaMathExpand::CycleInRect(center, 0.5f, {}, X, X + Z, Z), touches) << center.ToString();

    // The square of side 2 starts at the origin and runs forward, with 1 to each side: x from -1
    // to 1 and z from 0 to 2. A left of 1 moves it to x from -2 to 0, a forward of 1 to z from 1
    // to 3. At a yaw of 90 it runs along +x.
    const struct {
        Vec3 point;
        float yaw, left, forward;
        bool in;
    } squares[] = {
        {{0, 0, 1}, 0, 0, 0, true},      {{1, 0, 2}, 0, 0, 0, true},     {{0, 0, -0.01f}, 0, 0, 0, false},
        {{1.01f, 0, 1}, 0, 0, 0, false}, {{-1.9f, 0, 1}, 0, 1, 0, true}, {{0.1f, 0, 1}, 0, 1, 0, false},
        {{0, 0, 2.9f}, 0, 0, 1, true},   {{1, 0, 0}, 90, 0, 0, true},    {{-0.1f, 0, 0}, 90, 0, 0, false},
    };
    for (const auto& [point, yaw, left, forward, in] : squares)
        EXPECT_EQ(TransformTool::CheckPosInRect(point, {}, Quat::Euler(0, yaw, 0), 2, left, forward), in)
            << point.ToString() << " at " << yaw;
}

TEST(AreaTests, SectorsTouchCircles) {
    // Measures the angle from +z and lifts the center by 30, so each case also shows that height
    // is ignored.
    const auto at = [](float degrees, float distance) { return Quat::Euler(0, degrees, 0) * Z * distance + Y * 30; };
    // The three methods differ at the edges of the sector. At 50 degrees the center is 5 degrees
    // outside the half angle of 45, but the edge is only 5 * sin(5) = 0.44 away, less than the
    // radius of 1; the simple method misses it. At 48 degrees and 10.5 the nearest point is the
    // outer end of the edge, 0.73 away, which only the exact method finds.
    const struct {
        const char* what;
        Vec3 center;
        float angle;
        bool simple, byTangents, exact;
    } cases[] = {
        {"ahead", at(0, 5), 90, true, true, true},
        {"just within reach", at(0, 11), 90, true, true, true},
        {"too far", at(0, 11.01f), 90, false, false, false},
        {"behind", at(180, 5), 90, false, false, false},
        {"behind a full circle", at(180, 5), 360, true, true, true},
        {"around the apex", at(180, 0.9f), 90, true, true, true},
        {"reaching in from the right", at(50, 5), 90, false, true, true},
        {"reaching in from the left", at(-50, 5), 90, false, true, true},
        {"beside", at(70, 5), 90, false, false, false},
        {"at the outer end of an edge", at(48, 10.5f), 90, false, false, true},
        {"over a thin one", at(3, 5), 2, false, true, true},
    };
    for (const auto& c : cases) {
        // The directions Z * 9 and Z + Y show that neither the length nor the tilt of the
        // direction matters.
        EXPECT_EQ(VexaMathExpand::CycleInSectorAreaXZSimple(c.center, 1, {}, Z * 9, 10, c.angle), c.simple) << c.what;
        EXPECT_EQ(TransformTool::CycleInSectorAreaXZ(c.center, 1, {}, Z + Y, 10, c.angle), c.byTangents) << c.what;
        EXPECT_EQ(TransformTool::CycleInSector(c.center, 1, {}, Z, 10, c.angle), c.exact) << c.what;
        // Y has no direction on the ground, so the angle is dropped and only the reach counts: 10
        // + 1 = 11 touches and 11.01 does not.
        EXPECT_EQ(TransformTool::CycleInSector(c.center, 1, {}, Y, 10, c.angle), c.center != at(0, 11.01f))
            << "without a direction, " << c.what;
    }
    // The centers are 5 apart. Radii of 2 + 3 just touch, 2 + 2.9 do not.
    EXPECT_TRUE(TransformTool::TwoCycleIsCross(0, 0, 2, 3, 4, 3));
    EXPECT_FALSE(TransformTool::TwoCycleIsCross(0, 0, 2, 3, 4, 2.9f));
}

TEST(VexaMathExpand, PathsRunThroughTheirPoints) {
    const std::vector<Vec3> line{{}, X * 10}, bend{{}, {1, 2, 3}, X * 5}, loop{{}, X, Z, {}};
    // A percentage above 1 goes on beyond the end, 1.5 of a length of 10 being 15. The loop has
    // three parts, so 1 / 3 falls on its second point.
    const struct {
        const std::vector<Vec3>& path;
        float percent;
        Vec3 point;
    } cases[] = {{line, 0.25f, X * 2.5f}, {line, 1.5f, X * 15}, {bend, 0, {}},      {bend, 0.5f, {1, 2, 3}},
                 {bend, 1, X * 5},        {loop, 1, {}},        {loop, 1 / 3.0f, X}};
    for (const auto& [path, percent, point] : cases) {
        EXPECT_TRUE(Near(VexaMathExpand::PointOnPath(path, percent), point)) << percent;
        // PointOnPath must agree with the two steps done by hand: build the control points, then
        // interpolate.
        EXPECT_TRUE(Near(VexaMathExpand::Interp(VexaMathExpand::PathControlPointGenerator(path), percent), point));
    }
    // An open path gets one more point at each end, mirrored across the end: {} - {1, 2, 3} in
    // front, and 2 * {5, 0, 0} - {1, 2, 3} = {9, -2, -3} behind.
    EXPECT_TRUE(
        Near(VexaMathExpand::PathControlPointGenerator(bend), {{-1, -2, -3}, {}, {1, 2, 3}, X * 5, {9, -2, -3}}));
    // First and last point are equal, so the added points are taken from the other end of the loop
    // in place of mirrored ones.
    EXPECT_TRUE(Near(VexaMathExpand::PathControlPointGenerator(loop), {Z, {}, X, Z, {}, X})) << "smooth at the seam";
    EXPECT_NEAR(VexaMathExpand::PathLength(line), 10, 1e-4);
    EXPECT_NEAR(VexaMathExpand::PathLength(std::vector{Vec3(), X * 10, X * 20}), 20, 1e-4);

    // A path needs two points, and a percentage must be neither negative nor NaN, though it may
    // exceed 1.
    EXPECT_THROW(VexaMathExpand::PointOnPath(std::vector{X}, 0), ArgumentError);
    EXPECT_THROW(VexaMathExpand::PathLength({}), ArgumentError);
    EXPECT_THROW(VexaMathExpand::PointOnPath(line, -0.1f), ArgumentError);
    EXPECT_THROW(VexaMathExpand::PointOnPath(line, NaN), ArgumentError);

    // Both values fit 4x(1 - |x|): -2 * 0.5 = -1 and 8 * -1 = -8. The input is not limited, so
    // results can leave the range of a sine.
    EXPECT_EQ(VexaMathExpand::SimpleSin(-0.5f), -1);
    EXPECT_EQ(VexaMathExpand::SimpleSin(2), -8);
    EXPECT_EQ(Mathfex::InvSqrt(4), 0.5f);
    // Zero gives 0 and not infinity.
    EXPECT_EQ(Mathfex::InvSqrt(0), 0);
}

TEST(RandomTools, ChanceStaysInItsBounds) {
    std::vector<Vec3> points{X};
    // Sets the shares between 0 and 1 that the next random draws use, in this order.
    const auto next = [](std::vector<double> shares) { Random::SetNext(std::move(shares)); };
    // A quarter of the full turn points along +y, at the radius of 2.
    next({0.25});
    EXPECT_EQ(VexaExpand::GetOnSphereRandomPoint2D(2), Vec2(0, 2));
    next({0.25, 0});
    EXPECT_TRUE(Near(VexaExpand::GetRandomVectorInCycle(X, 2), -Y)) << "across the direction";
    // The first share picks the angle, here the end of -45 to 45, and the second the distance: 2 +
    // 0.5 * (4 - 2) = 3.
    next({1, 0.5});
    EXPECT_TRUE(Near(VexaExpand::GetRandomDirectionSectorXZ(Z * 7, 90, 2, 4), Vec3{1, 0, 1}.Normalized() * 3));
    // A share of 1 leans the direction by the full 30 degrees, so its x is cos(30) = sqrt(0.75).
    // The result has length 1 although the input has 2.
    next({1, 0.5});
    EXPECT_TRUE(Near(VexaExpand::GetRandomAngleDirection(X * 2, 30), {std::sqrt(0.75f), -0.5f, 0}));
    // Three shares serve four points because the first point is fixed on the edge of the sector,
    // at -90 / 2 = -45 degrees. A single point therefore lands there too.
    next({0.5, 1, 1});
    const auto turned = [](float degrees) { return Quat::Euler(0, degrees, 0) * Z; };
    EXPECT_TRUE(Near(VexaExpand::GetRandomDirectionPoint(Z * 3, 90, 1, 4),
                     {turned(-45), turned(-22.5f), turned(22.5f), turned(22.5f)}));
    EXPECT_TRUE(Near(VexaExpand::GetRandomDirectionPoint(Z, 90, 2, 1), std::vector{turned(-45) * 2}));

    // Each point takes a distance and then an angle: 0.5 * 4 = 2 at a quarter turn is +z, and 1 *
    // 4 = 4 at half a turn is -x. The point that was in the list before is dropped.
    next({0.5, 0.25, 1, 0.5});
    VexaExpand::RandomCycleAreaPoints(points, {1, 2, 3}, 4, 2, 1);
    EXPECT_TRUE(Near(points, {{1, 2, 5}, {-3, 2, 3}}));
    next({0.25, 0.25});
    // This one appends to the list, while RandomCycleAreaPoints replaces what is in it, even when
    // asked for no points.
    VexaMathExpand::GetRandomPointInCycleArea(points, Y, Y * 2, 4, 1);
    EXPECT_TRUE(Near(points, {{1, 2, 5}, {-3, 2, 3}, {2, 1, 0}}));
    VexaExpand::RandomCycleAreaPoints(points, {}, 4, 0, 1);
    EXPECT_TRUE(points.empty());

    // The values are the upper ends of four equal parts, so 0 itself is not among them.
    EXPECT_EQ(TransformTool::GetPartValue(0, 1, 4), (std::vector{0.25f, 0.5f, 0.75f, 1.0f}));
    // A share of 0.5 picks index 2 of the four values, 0.75, and a share of 1 the last one.
    next({0.5, 1});
    EXPECT_EQ(TransformTool::GetRadomValues(0, 1, 4, 2), (std::vector{0.75f, 1.0f}));
}

TEST(CommonHelper, DirectionsAndDistancesOnTheGround) {
    EXPECT_EQ(CommonHelper::SurfaceSqrDistance({0, 5, 0}, {3, -2, 4}), 25);
    // The distance on the ground is exactly 5: the limit itself counts as near and not as far.
    EXPECT_TRUE(CommonHelper::DistIsNear({}, {3, 9, 4}, 5));
    EXPECT_FALSE(CommonHelper::DistIsFar({}, {3, 9, 4}, 5));
    // Map directions are radians from +x towards +z, kept within half a turn either way by adding
    // or taking off a full turn. Client angles are degrees from +z towards +x, so each is 90 minus
    // the other: -120 gives 210, which becomes -150, and 500 gives -410, which becomes -50.
    // Positions are sent in hundredths, and the rest is cut off towards zero: -3.7 becomes -3.
    const struct {
        const char* what;
        float is, expected;
    } cases[] = {
        {"to +z", CommonHelper::GetRadian({}, Z), Pi / 2},
        {"to -x", CommonHelper::GetRadian({}, {-1, 0, 0}), Pi},
        {"opposite of 0", CommonHelper::INVERSE_DIR(0), Pi},
        {"opposite of +z", CommonHelper::INVERSE_DIR(Pi / 2), -Pi / 2},
        {"opposite of -z", CommonHelper::INVERSE_DIR(-Pi / 2), Pi / 2},
        {"too large", CommonHelper::ConvertRadianRange(Pi * 1.5f), -Pi / 2},
        {"too small", CommonHelper::ConvertRadianRange(Pi * -2.5f), -Pi / 2},
        {"in range", CommonHelper::ConvertRadianRange(1), 1},
        {"server 0", ClientTools::ConvertServerEuler(0), 90},
        {"server +z", ClientTools::ConvertServerEuler(Pi / 2), 0},
        {"client 90", ClientTools::ConvertClientAngle(90), 0},
        {"client 0", ClientTools::ConvertClientAngle(0), Pi / 2},
        {"client -120", ClientTools::ConvertClientAngle(-120), -150 * DegToRad},
        {"client 500", ClientTools::ConvertClientAngle(500), -50 * DegToRad},
        {"hundredths", ClientTools::ConvertPosValueToFloat(250), 2.5f},
        {"part of a hundredth", static_cast<float>(ClientTools::ConvertPosValueToInt(-0.037f)), -3},
    };
    for (const auto& [what, is, expected] : cases) EXPECT_NEAR(is, expected, 1e-5) << what;
    // Moves 2 along +x and sets the height to 0.
    EXPECT_TRUE(Near(CommonHelper::GetRotatePos({1, 7, 1}, 0, 2), {3, 0, 1}));

    // The sector opens 45 degrees to each side. {5, 0, 4} is at 39 degrees, {5, 0, 6} at 50, and
    // {9, 0, 5} fits the angle but is 10.3 away.
    for (const auto& [target, in] :
         {std::pair(Vec3{5, 0, 4}, true), {Vec3{5, 0, -4}, true}, {Vec3{5, 0, 6}, false}, {Vec3{9, 0, 5}, false}})
        EXPECT_EQ(CommonHelper::CheckInSector({}, 0, 10, Pi / 2, target), in) << target.ToString();
    // The target is at about -169 degrees and the direction at 180. They are 11 degrees apart only
    // if the difference is brought back into range.
    EXPECT_TRUE(CommonHelper::CheckInSector({}, Pi, 10, Pi / 2, {-5, 0, -1})) << "over the seam of the circle";
    // The rectangle is centered on the position: 5 to the front and back, 1 to each side.
    for (const auto& [target, in] : {std::pair(Vec3{4, 0, 0.9f}, true), {Vec3{-4, 0, 0.9f}, true}, {X * 6, false}})
        EXPECT_EQ(CommonHelper::CheckInRect({}, 0, 2, 10, target), in) << target.ToString();
}

TEST(CommonHelper, PointsReturnToTheMapAlongTheirWay) {
    // The map runs from 0 to 99 in x and from 0 to 49 in z. A point beyond an edge goes back along
    // its line, whichever way the direction points: from z = 70 at 60 degrees, 21 back in z means
    // 21 / sqrt(3) back in x. At 45 degrees from {120, 1, 10} the line reaches x = 99 at z = -11,
    // so z is set to 0 and the result is false.
    const struct {
        Vec3 from;
        float direction;
        Vec3 to;
        bool onLine;
    } cases[] = {
        {{120, 1, 10}, 0, {99, 1, 10}, true},
        {{120, 1, 10}, Pi, {99, 1, 10}, true},
        {{50, 1, 70}, Pi / 3, {50 - 21 / std::sqrt(3.0f), 1, 49}, true},
        {{50, 1, 70}, Pi / 2, {50, 1, 49}, true},
        {{120, 1, 10}, Pi / 4, {99, 1, 0}, false},
        {{-5, 1, 60}, -Pi / 2, {0, 1, 49}, true},
    };
    for (const auto& [from, direction, to, onLine] : cases) {
        Vec3 point = from;
        EXPECT_EQ(CommonHelper::GetIntersection(point, from, direction, 99, 49, 0, 0), onLine) << from.ToString();
        EXPECT_TRUE(Near(point, to));
        point = from;
        // Must end at the same place as GetIntersection, but reports nothing about the line.
        CommonHelper::FixPosByDir(point, direction, 99, 49, 0, 0);
        EXPECT_TRUE(Near(point, to));
    }
    // A point within the map is not moved, whatever its direction.
    Vec3 inside{98.5f, 0, 3};
    CommonHelper::FixPosByDir(inside, 1, 99, 49, 0, 0);
    EXPECT_EQ(inside, Vec3(98.5f, 0, 3));
}

TEST(CommonHelper, WritesTheTimeOfDay) {
    // Whole days are taken off first: 90061 - 86400 = 3661, one hour, one minute and one second. A
    // part that comes out negative is not written, so -30 lacks its seconds and -3600 its hours
    // with their colon. The text is added to what the string already holds.
    for (const auto& [seconds, text] : {std::pair(3725, "01:02:05"),
                                        {0, "00:00:00"},
                                        {86400, "00:00:00"},
                                        {90061, "01:01:01"},
                                        {-30, "00:00:"},
                                        {-3600, "00:00"}}) {
        std::string sb = "at ";
        CommonHelper::GetTimeStr(seconds, sb);
        EXPECT_EQ(sb, std::string("at ") + text) << seconds;
    }
}

TEST_F(GeometryTest, ScreensAndMasksConvert) {
    using Unit = VexaExpand::DistanceUnit;
    // A screen that reports a dpi of 0 is treated as one of 96.
    engine::Screen::Get().dpi = 0;
    EXPECT_EQ(VexaExpand::Convert(1, Unit::Inches, Unit::Pixels), 96);
    EXPECT_FLOAT_EQ(VexaExpand::Convert(96, Unit::Pixels, Unit::Centimeters), 2.54f);
    // Reset comes before the new dpi so that nothing kept from the 0 above enters the results
    // below.
    Statics::Reset();
    engine::Screen::Get().dpi = 320;
    // 320 / 2.54 = 125.98.
    EXPECT_NEAR(VexaExpand::Convert(1, Unit::Centimeters, Unit::Pixels), 125.98, 0.01);
    EXPECT_FLOAT_EQ(VexaExpand::Convert(1, Unit::Centimeters, Unit::Inches), 1 / 2.54f);

    // Layer numbers wrap at 32, so 35 asks for layer 3. Layer 31 is the sign bit, which is set in
    // -1.
    EXPECT_TRUE(VexaLayerExpand::ContainsLayer(0b1010, 35));
    EXPECT_TRUE(VexaLayerExpand::ContainsLayer(-1, 31));
    EXPECT_FALSE(VexaLayerExpand::ContainsLayer(0b1010, 2));
    // The second argument is a mask too, and all of its bits must be in the first. Bit 0 of 0b0011
    // is missing; an empty mask is always contained.
    EXPECT_TRUE(VexaLayerExpand::ContainsLayerCalculated(0b1110, 0b0110));
    EXPECT_FALSE(VexaLayerExpand::ContainsLayerCalculated(0b1110, 0b0011));
    EXPECT_TRUE(VexaLayerExpand::ContainsLayerCalculated(0, 0));

    using OldClient::OldClientTools;
    // Spaces around the name are dropped, and true ignores upper and lower case. Digits are taken
    // as the value itself.
    EXPECT_EQ(OldClientTools::ToEnum<engine::Layer>(" ground ", true), engine::Layer::Ground);
    EXPECT_EQ(OldClientTools::ToEnum<engine::Layer>("7", false), static_cast<engine::Layer>(7));
    EXPECT_THROW(OldClientTools::ToEnum<engine::Layer>("ground", false), ArgumentError);
    EXPECT_THROW(OldClientTools::ToEnum<int>("7", false), InvalidCast);
}

TEST_F(GeometryTest, OutlinesAreRingsAndLines) {
    // With a recorder in place the drawn lines are collected in order, so they can be checked by
    // index.
    auto& lines = engine::Gizmos::Recorder().emplace();
    // The ring has 30 points, 360 / 30 = 12 degrees apart, and line i runs from point i to the
    // next. The remainder by 30 closes it from the last point to the first.
    const auto ring = GizmosDrawFunction::Draw2DShpereLine(X, Y, 2);
    EXPECT_TRUE(Near(ring[0], X * 3));
    for (std::size_t i = 0; i < ring.size(); ++i) {
        EXPECT_NEAR(Angle(ring[i] - X, ring[(i + 1) % 30] - X), 12, 0.01);
        EXPECT_TRUE(Near(lines[i].from, ring[i]) && Near(lines[i].to, ring[(i + 1) % 30]));
    }
    lines.clear();
    GizmosDrawFunction::DrawColumnLine({}, Y * 5, 1, 2);
    // Two rings of 30 lines and 30 lines between them. The ring lies at a height of 1 although the
    // axis has length 5, so only the axis direction counts.
    ASSERT_EQ(lines.size(), 90u);
    EXPECT_TRUE(Near(lines[30].from, {2, 1, 0})) << "the upper ring";
    EXPECT_TRUE(Near(lines[60].to, {2, 1, 0}));
    lines.clear();
    GizmosDrawFunction::DrawCapsuleLine({}, Y, Z, 4, 2, 1);
    // Four rings of 30 lines come first, then 6 single ones.
    ASSERT_EQ(lines.size(), 126u);
    const Vec3 centers[] = {{0, 1, 1}, {0, -1, 1}, {0, 1, -1}, {0, -1, -1}};
    for (std::size_t i = 0; i < 4; ++i)
        EXPECT_TRUE(Near((lines[i * 30].from + lines[i * 30 + 15].from) / 2, centers[i]));
    EXPECT_TRUE(Near(lines[120].to, centers[2]) && Near(lines[125].to, centers[3] + X)) << "spine and last side";
}

TEST(Bounds, GrowPointByPoint) {
    Common::AABBBound box;
    EXPECT_TRUE(box.IsEmpty());
    // A NaN coordinate is skipped by itself: the last point adds nothing to x and y but raises the
    // largest z to 1.
    box.Caculate(std::vector<Vec3>{{0, 5, 0}, {2, 1, -1}, {NaN, NaN, 1}});
    EXPECT_EQ(box.Min(), Vec3(0, 1, -1));
    EXPECT_EQ(box.Max(), Vec3(2, 5, 1));
    // Without Clear the old corner would stay in the box and the smallest point would not be 9.
    box.Clear();
    box.AddPoint({9, 9, 9});
    EXPECT_EQ(box.Min(), Vec3(9, 9, 9));
}

TEST(Circles, GrowAndLieInPlanes) {
    // The result is the smallest circle around both. In the first case they reach from -1 to 4
    // along x, so the center is 1.5 and the radius 2.5. If one circle lies inside the other, the
    // larger one is the result unchanged.
    const struct {
        Circle2d circle, other, result;
    } cases[] = {
        {{{0, 0}, 1}, {{3, 0}, 1}, {{1.5f, 0}, 2.5f}},
        {{{0, 0}, 5}, {{1, 0}, 1}, {{0, 0}, 5}},
        {{{0, 0}, 1}, {{1, 0}, 5}, {{1, 0}, 5}},
        {{{0, 0}, 1}, {{4, 0}, 2}, {{2.5f, 0}, 3.5f}},
    };
    // The rows are copied because Include changes the circle it is called on.
    for (auto [circle, other, result] : cases) {
        circle.Include(other);
        EXPECT_EQ(circle.Center, result.Center);
        EXPECT_FLOAT_EQ(circle.Radius, result.Radius);
    }
    const Circle2d circle{{1, 0}, 2};
    // A point exactly on the edge is inside.
    EXPECT_TRUE(circle.Contains({3, 0}));
    EXPECT_FALSE(circle.Contains({3.01f, 0}));
    EXPECT_EQ(circle.Eval(Pi / 2), Vec2(1, 2));
    EXPECT_FLOAT_EQ(circle.CalcArea(), 4 * Pi);

    Vec3 u, v;
    Vector3ex::CreateOrthonormalBasis(u, v, Z);
    EXPECT_TRUE(Near(u, -X) && Near(v, -Y));
    // Normals along an axis and oblique ones, each of length 1, must all give a true circle:
    // points lie in the plane at the radius, and the parameter is an angle in radians.
    for (const Vec3 normal : {X, Y, Vec3{0.6f, 0.8f, 0}, Vec3{0.48f, 0.6f, 0.64f}}) {
        const Circle3d lying(Y, normal, 2);
        EXPECT_NEAR(Dot(lying.Eval(1) - Y, normal), 0, 1e-6);
        EXPECT_NEAR(Angle(lying.Eval(0) - Y, lying.Eval(1) - Y), RadToDeg, 1e-3);
        EXPECT_FLOAT_EQ(Distance(lying.Eval(1), Y), 2);
    }
}
