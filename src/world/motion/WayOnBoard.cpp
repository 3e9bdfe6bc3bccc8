#include "world/motion/WayOnBoard.h"

#include "engine/navigation/NavGraph.h"
#include "engine/physics/Physics.h"
#include "world/motion/Finder.h"
#include "world/motion/Ground.h"

#include <limits>

using base::Vec3;

namespace {

constexpr float Slim = 0.3f, Height = 1; // where the body has to get through
constexpr float HighestStep = 0.35f;     // that one can climb

engine::RayHit Meet(Vec3 from, Vec3 way) {
    return engine::Physics::SphereCast(from + Vec3::Up * Height, Slim, way, way.Length(), engine::FixedLayers,
                                       engine::Physics::Triggers::Ignore);
}

bool IsFarOff(Vec3 place) {
    constexpr float Far = 1.5f; // a place close behind a wall is nearer to what the graph knows
    return Horizontal(OnGraph(place) - place).Length() > Far;
}

/// The graph knows neither a wall nor the margin beside it. But a wall between two on a raft or a stage is only a cabin
/// or a pillar there: they are far from all that the graph knows, or would fall on the way to it.
bool IsWalledOff(Vec3 start, Vec3 end, Vec3 known) {
    constexpr float Stance = 0.39f; // of whoever stands right beside a wall
    return !engine::Physics::OverlapSphere(end + Vec3::Up * Height, Stance, engine::FixedLayers,
                                           engine::Physics::Triggers::Ignore)
                .empty() ||
           (Meet(start, end - start) && FollowGround(start, known).isWhole && !(IsFarOff(start) && IsFarOff(end)));
}

/// Where the raft has set off or lands, the graph may know the ground below a part of it. Then the graph's way ends
/// there, at the edge, which the raft leaves behind.
bool LeadsOverboard(const std::vector<Vec3>& way, Vec3 end, const engine::Node* carrier) {
    const engine::NavGraph* graph = engine::NavGraph::Active();
    if (!graph || way.size() < 2) return false;
    const Vec3 start = way.front();
    const bool isFar = carrier && (IsFarOff(start) || IsFarOff(end));
    if (!isFar && (graph->IsWalkable(start) || graph->IsWalkable(end))) return false;
    if (carrier && IsPartOf(GroundBelow(end, PinLift, GroundRayLength), *carrier)) return true;
    const GroundWay straight = FollowGround(start, end);
    end.y = start.y + straight.rise; // whoever is there may be in the air
    return straight.IsEven() &&
           (isFar || !(FollowGround(start, way[1]).IsEven() && FollowGround(end, way.back()).IsEven())) &&
           (carrier || !IsWalledOff(start, end, way[1]));
}

/// Whether the ground leads there in steps that one can climb. From lava up to a shore it doesn't.
bool CanWalk(const GroundWay& way) { return way.isWhole && way.highestStep < HighestStep; }

/// How much of the straight way leads over lava or nothing: where the ground lies deeper than at both ends, and doesn't
/// rise from there in low steps, such as a ramp.
float AbyssBetween(Vec3 from, Vec3 to) {
    constexpr float Stride = 0.1f;
    const Vec3 way = Horizontal(to - from), stride = way.Normalized() * Stride;
    const float top = std::max(from.y, to.y) + PinLift, bottom = std::min(from.y, to.y) - HighestStep;
    float abyss = 0, low = 0;
    for (float left = way.Length(); left > 0; left -= Stride) {
        from += stride;
        const engine::RayHit ground = GroundBelow(from, std::max(top - from.y, PinLift), GroundRayLength);
        const float before = std::exchange(from.y, ground ? ground.point.y : top - GroundRayLength);
        if (from.y > before + HighestStep) abyss += std::exchange(low, 0.0f);
        low = from.y < bottom ? low + Stride : 0;
    }
    return abyss + low;
}

/// A way that leads past the mast, if one stands between the two.
std::vector<Vec3> PastMast(Vec3 start, Vec3 end) {
    constexpr float Least = 1, Most = 5, Step = 0.5f; // how far beside the mast it may pass
    const auto meet = [](Vec3 from, Vec3 to) { return Meet(from, Horizontal(to - from)); };
    const engine::RayHit mast = meet(start, end);
    if (!mast) return {start, end};
    const Vec3 ahead = Horizontal(end - start).Normalized(), side = Cross(Vec3::Up, ahead);
    const Vec3 before = start + ahead * std::max(mast.distance - Slim, 0.0f);
    for (float aside = Least; aside <= Most; aside += Step)
        for (const Vec3 corner : {before - side * aside, before + side * aside})
            if (!meet(start, corner) && !meet(corner, corner + ahead) && FollowGround(start, corner).IsEven())
                return {start, corner, end};
    return {start, end};
}

} // namespace

std::vector<Vec3> WayOnBoard(std::vector<Vec3> way, Vec3 end, const engine::Node* carrier, bool prefersRoads) {
    if (LeadsOverboard(way, end, carrier)) return PastMast(way.front(), end);
    if (way.size() < 2 || !IsFarOff(way.front())) return way;
    const Vec3 start = way.front();
    // The nearest place that the graph knows may be where the raft first lay, from which no way leads on.
    const bool isGone = !GroundBelow(way[1], GroundRayLength, GroundRayLength + HighestStep);
    if ((isGone || !FollowGround(start, way[1]).isWhole) && Horizontal(way.back() - OnGraph(end)).Length() > 1) {
        std::vector<Vec3> back;
        engine::NavGraph::Active()->FindPath(OnGraph(end), start, engine::NavGraph::End::SnapToCell, prefersRoads,
                                             back);
        // The way found back from the goal may lead from a tower right into the moat, if the goal lies across. Between
        // gaps of about the same width it is the better one.
        if (carrier || isGone || AbyssBetween(start, back.back()) <= AbyssBetween(start, way[1]) + Slim) {
            way.assign(back.rbegin(), back.rend());
            way.insert(way.begin(), start);
        }
    }
    const std::vector<Vec3> landing = PastMast(start, way[1]); // he may land behind the mast
    way.insert(way.begin() + 1, landing.begin() + 1, landing.end() - 1);
    return way;
}

std::vector<Vec3> FlightOnBoard(std::vector<Vec3> way, Vec3 avoided, float length) {
    constexpr int Directions = 16;
    constexpr float Stride = 0.5f;
    const auto leadsOverEdge = [](Vec3 from, Vec3 to) { return !FollowGround(from, to).IsEven(); };
    if (std::ranges::adjacent_find(way, leadsOverEdge) == way.end()) return way;
    const Vec3 start = way.front();
    way = {start, start};
    for (int i = 0; i < Directions; ++i) {
        const Vec3 stride = base::Quat::Euler(0, i * 360.0f / Directions, 0) * Vec3::Forward * Stride;
        const engine::RayHit mast = Meet(start, stride * (length / Stride));
        Vec3 place = start, next = start; // the raft might leave him behind right at the edge
        for (float reach = mast ? mast.distance : length; reach >= Stride; reach -= Stride) {
            const GroundWay ground = FollowGround(next, next + stride);
            if (!ground.IsEven()) break;
            place = std::exchange(next, next + stride + Vec3::Up * ground.rise);
        }
        if (Horizontal(place - avoided).Length() > Horizontal(way.back() - avoided).Length()) way.back() = place;
    }
    return way;
}

bool LeadsOverEdge(const engine::Node& carrier, Vec3 from, Vec3 step, Vec3 goal) {
    constexpr float Gap = 1, Drop = 1.05f; // a foot rests a little above the deck
    constexpr float Ripple = 0.1f;
    const auto isOnBoard = [&](Vec3 place) {
        return IsPartOf(GroundBelow(place, Headroom, GroundRayLength), carrier) || CanWalk(FollowGround(from, place));
    };
    if (isOnBoard(from + step) || !isOnBoard(from)) return false;
    Vec3 deck = from, edge = from + step;
    for (int halvings = 7; halvings > 0; --halvings) { // a rush is some metres long
        const Vec3 middle = (deck + edge) / 2;
        (isOnBoard(middle) ? deck : edge) = middle;
    }
    const Vec3 ahead = step.Normalized() * Gap;
    if (isOnBoard(edge + ahead)) return false; // the deck has a gap
    std::vector<Vec3> known;                   // the nearest place to his goal, with its height
    if (engine::NavGraph* graph = engine::NavGraph::Active())
        graph->FindPath(goal, goal, engine::NavGraph::End::SnapToCell, false, known);
    if (known.empty()) return true;
    // The shore may lie aslant to his way, and rise or sink right behind the gap. One look at the lava is enough.
    float lava = std::numeric_limits<float>::lowest();
    for (const float turn : {0.f, -45.f, 45.f})
        for (const float part : {1.f, 0.7f, 0.4f}) {
            const Vec3 landing = edge + base::Quat::Euler(0, turn, 0) * ahead * part;
            const engine::RayHit ground = GroundBelow(landing, PinLift, PinLift + Drop);
            if (!ground || std::abs(ground.point.y - lava) < Ripple || isOnBoard(landing)) continue;
            // The graph may still know where the raft first lay, high above the lava that is there now.
            const GroundWay shore = FollowGround(ground.point, known.back());
            if (CanWalk(shore) && std::abs(ground.point.y + shore.rise - known.back().y) < HighestStep) return false;
            lava = ground.point.y;
        }
    return true;
}
