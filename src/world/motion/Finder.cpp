/*
 * Finds ways on the navigation graph, either to a place or away from one, and reports them through
 * a callback. StartFind and StartFlee note the kind of search and leave it to the seeker, whose
 * answer arrives in PathFinish. There the way is fitted to a carrier before the caller gets it.
 * Afterwards the finder goes back to its manager, unless autoDestroy is off or the callback has
 * begun another search.
 */
#include "world/motion/Finder.h"

#include "common/framework/Man.h"
#include "engine/navigation/Seeker.h"
#include "world/motion/WayOnBoard.h"
#include "world/scene/PointFinderManager.h"

using base::Vec3;

// A path from the place to itself, with its end snapped to a cell, has the known place as its last
// point. Without a graph or a path the place is returned unchanged.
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
    // PathFinish tells the two kinds of search apart by this, so what an earlier flight left must
    // go.
    flight_.reset();
    _seeker->prefersRoads = UseMainPath;
    // The callback has to be in place before the seeker starts, because PathFinish takes it from
    // there.
    Begin(std::move(finishCall));
    _seeker->StartPath(startPoint, endPoint, {this, &Finder::PathFinish});
}

void Finder::StartFlee(Vec3 startPoint, Vec3 avoidPoint, float fleeLength, HanleFinishSearch finishCall) {
    if (!_seeker || !engine::NavGraph::Active()) return AnswerNothing(finishCall);
    flight_ = {avoidPoint, fleeLength};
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
    // The callback may release or destroy this finder, which ends the life noted here. The flag
    // and the callback are cleared beforehand, so that a search begun inside the callback isn't
    // wiped out afterwards. A failed or empty path skips the callback but still hands the finder
    // back.
    const base::Life life = Life();
    isFinding = false;
    const HanleFinishSearch finishCall = std::exchange(OnPathFinish, nullptr);
    if (!path.failed && !path.points.empty()) {
        engine::NavPath way{path.points};
        if (!flight_)
            way.points = WayOnBoard(std::move(way.points), EndPoint, carrier.Get(), UseMainPath);
        else if (carrier)
            way.points = FlightOnBoard(std::move(way.points), flight_->avoided, flight_->length);
        finishCall(way.points, way.Length(), base::Variant(par));
    }
    // The callback may have handed it back, or begun the next search.
    if (life.IsCurrent() && !isFinding) HandBack();
}

void Finder::HandBack() {
    if (autoDestroy) Man::PointFinderMng()->DestroyPathFinder(this);
}

// An idle finder keeps its `par`, since nothing happens unless a search is under way.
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

// The borrower's settings are dropped so that they don't affect the next one. Ending the life
// keeps a PathFinish that is still running from handing the finder back a second time.
void Finder::Release() {
    AbortFind();
    if (_seeker) _seeker->GetNode()->SetActive(false);
    isInRecycle = true;
    UseMainPath = false;
    carrier = nullptr;
    par = {};
    EndLife();
}
