#include "world/motion/Finder.h"

#include "common/framework/Man.h"
#include "engine/navigation/Seeker.h"
#include "engine/physics/Physics.h"
#include "world/motion/Ground.h"
#include "world/scene/PointFinderManager.h"

using base::Vec3;

namespace {

bool IsFarOff(Vec3 place) {
    constexpr float Far = 1.5f; // a place close behind a wall is nearer to what the graph knows
    return Horizontal(OnGraph(place) - place).Length() > Far;
}

/// The graph knows no raft: for two who stand on one, its way leads over the edge, and along the shore. Where the raft
/// has set off or lands, the graph may know the ground below a part of it. Then its way ends there, at the edge, which
/// the raft leaves behind.
bool LeadsOverboard(const std::vector<Vec3>& way, Vec3 end, bool isForPassenger) {
    const engine::NavGraph* graph = engine::NavGraph::Active();
    if (!graph || way.size() < 2) return false;
    const Vec3 start = way.front();
    const bool isFar = isForPassenger && (IsFarOff(start) || IsFarOff(end));
    if (!isFar && (graph->IsWalkable(start) || graph->IsWalkable(end))) return false;
    const GroundWay straight = FollowGround(start, end);
    end.y = start.y + straight.rise; // whoever is there may be in the air
    return straight.IsEven() &&
           (isFar || !(FollowGround(start, way[1]).IsEven() && FollowGround(end, way.back()).IsEven()));
}

/// A way that leads past the mast, if one stands between the two.
std::vector<Vec3> WayOnBoard(Vec3 start, Vec3 end) {
    constexpr float Slim = 0.3f, Height = 1;          // where the body has to get through
    constexpr float Least = 1, Most = 5, Step = 0.5f; // how far beside the mast it may pass
    const auto meet = [](Vec3 from, Vec3 to) {
        const Vec3 way = Horizontal(to - from);
        return engine::Physics::SphereCast(from + Vec3::Up * Height, Slim, way, way.Length(), engine::FixedLayers,
                                           engine::Physics::Triggers::Ignore);
    };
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

Vec3 OnGraph(Vec3 place) {
    engine::NavGraph* graph = engine::NavGraph::Active();
    if (!graph || graph->IsWalkable(place)) return place;
    std::vector<Vec3> way;
    graph->FindPath(place, place, engine::NavGraph::End::SnapToCell, false, way);
    return way.empty() ? place : way.back();
}

void Finder::CreatSeeker() { _seeker = engine::Node::Create("PointSeeker")->Add<engine::Seeker>(); }

void Finder::SetParent(engine::Node* parent) {
    if (!_seeker) CreatSeeker();
    _seeker->GetNode()->SetParent(parent);
}

void Finder::StartFind(Vec3 startPoint, Vec3 endPoint, HanleFinishSearch finishCall) {
    if (!_seeker || !PointFinderManager::PathValid()) return AnswerNothing(finishCall);
    EndPoint = endPoint;
    isFlight_ = false;
    _seeker->prefersRoads = UseMainPath;
    Begin(std::move(finishCall));
    _seeker->StartPath(startPoint, endPoint, {this, &Finder::PathFinish});
}

void Finder::StartFlee(Vec3 startPoint, Vec3 avoidPoint, float fleeLength, HanleFinishSearch finishCall) {
    if (!_seeker || !engine::NavGraph::Active()) return AnswerNothing(finishCall);
    isFlight_ = true;
    Begin(std::move(finishCall));
    _seeker->StartFlight(startPoint, avoidPoint, fleeLength, {this, &Finder::PathFinish});
}

void Finder::Begin(HanleFinishSearch finishCall) {
    OnPathFinish = std::move(finishCall);
    isFinding = true;
}

void Finder::AnswerNothing(const HanleFinishSearch& finishCall) {
    finishCall({}, 0, base::Variant(par));
    HandBack();
}

void Finder::PathFinish(const engine::NavPath& path) {
    const base::Life life = Life();
    isFinding = false;
    const HanleFinishSearch finishCall = std::exchange(OnPathFinish, nullptr);
    if (!path.failed && !path.points.empty()) {
        const bool isOnBoard = !isFlight_ && LeadsOverboard(path.points, EndPoint, isForPassenger);
        engine::NavPath way{path.points};
        if (isOnBoard) {
            way.points = WayOnBoard(way.points.front(), EndPoint);
        } else if (!isFlight_ && way.points.size() > 1 && IsFarOff(way.points.front())) { // he may land behind the mast
            const std::vector<Vec3> landing = WayOnBoard(way.points[0], way.points[1]);
            way.points.insert(way.points.begin() + 1, landing.begin() + 1, landing.end() - 1);
        }
        finishCall(way.points, way.Length(), base::Variant(par));
    }
    // The callback may have handed it back, or begun the next search.
    if (life.IsCurrent() && !isFinding) HandBack();
}

void Finder::HandBack() {
    if (autoDestroy) Man::PointFinderMng()->DestroyPathFinder(this);
}

void Finder::AbortFind() {
    if (!std::exchange(isFinding, false)) return;
    if (_seeker) _seeker->Cancel();
    OnPathFinish = nullptr;
    par = {};
}

void Finder::Abort() {
    AbortFind();
    HandBack();
}

void Finder::Destroy() {
    AbortFind();
    if (_seeker) engine::Destroy(std::exchange(_seeker, nullptr)->GetNode());
    EndLife();
}

void Finder::Spwan() {
    if (_seeker) _seeker->GetNode()->SetActive(true);
    isInRecycle = false;
}

void Finder::Release() {
    AbortFind();
    if (_seeker) _seeker->GetNode()->SetActive(false);
    isInRecycle = true;
    UseMainPath = isForPassenger = false;
    par = {};
    EndLife();
}
