/*
 * Turns a share of a path's length into a point, a rotation or a depth of field, along a
 * Catmull-Rom curve or along straight lines. buildPath sums up lengths into a table which the
 * samplers then search, so it has to run again once nodes have changed. The curve solver keeps the
 * curve parameter of its last point for getDOFOnPath, so the point comes first. The base class
 * edits the parallel lists of nodes, rotations and depth of field, and the curve solver keeps its
 * two control entries in step.
 */
#include "render/paths/GoSplineSolvers.h"

#include "engine/render/Graphics.h"

using base::Quat;
using base::Vec3;

namespace {

template<class T>
base::SharedArray<T> OrEmpty(base::SharedArray<T> list) {
    // A list of its own instead of null lets the solver dereference its lists without asking.
    return list ? list : std::make_shared<std::vector<T>>();
}

/// The nearest element where the index has none.
template<class T>
T Clamped(const std::vector<T>& list, int index) {
    // Index -1 gives the first element, and 7 in a list of three gives the last. The empty list is
    // sorted out first, because clamp must not get an upper bound of -1 below its lower bound of
    // 0.
    return list.empty() ? T()
                        : list[static_cast<std::size_t>(std::clamp<std::ptrdiff_t>(index, 0, std::ssize(list) - 1))];
}

template<class T>
void EraseAt(std::vector<T>& list, int index) {
    // Other indexes do nothing, so parallel lists of unequal length can all be given the same one.
    if (index >= 0 && index < std::ssize(list)) list.erase(list.begin() + index);
}

/// Leaves exactly two entries; missing ones are the ends of the path.
template<class T>
void MakeEnds(std::vector<T>& ends, T first, T last) {
    // A single given entry counts as the one before the path, and only the other is filled in.
    if (ends.empty()) ends.push_back(first);
    if (ends.size() == 1) ends.push_back(last);
    // Of five entries the first and the fifth stay; with two the erased range is empty.
    ends.erase(ends.begin() + 1, ends.end() - 1);
}

// The points are spread evenly over t, whatever their distances. `before` and `after` serve as the
// neighbours that the first and the last segment lack.
Vec3 CatmullRom(const std::vector<Vec3>& points, Vec3 before, Vec3 after, float t) {
    const int n = static_cast<int>(points.size());
    if (n < 2) return Clamped(points, 0);
    // With five points and t = 0.6, u is 2.4: segment 2, at f = 0.4.
    const float u = (t > 0 ? std::min(t, 1.0f) : 0) * static_cast<float>(n - 1);
    // At t = 1 u is n - 1, where no segment starts. The limit picks the last segment with f = 1
    // instead, which is the last point.
    const int i = std::min(static_cast<int>(u), n - 2);
    const float f = u - static_cast<float>(i);
    const Vec3 p0 = i == 0 ? before : Clamped(points, i - 1), p1 = Clamped(points, i), p2 = Clamped(points, i + 1);
    const Vec3 p3 = i == n - 2 ? after : Clamped(points, i + 2);
    // At f = 0 this is p1 and at f = 1 it is p2, so the curve meets every point. Its slope at p1
    // is half of p2 - p0, which the segment before shares, so there is no kink.
    return 0.5f * ((3 * p1 - p0 - 3 * p2 + p3) * (f * f * f) + (2 * p0 - 5 * p1 + 4 * p2 - p3) * (f * f) +
                   (p2 - p0) * f + 2 * p1);
}

// The axis times half the angle, for a unit quaternion: a quarter turn about y gives (0, pi/4, 0).
Vec3 Logarithm(Quat q) {
    const Vec3 axis{q.x, q.y, q.z};
    return axis.Normalized() * std::atan2(axis.Length(), q.w);
}

// The helper rotation that Squad bends towards at a node. When the turns to both neighbours are
// equal and opposite, their logarithms cancel and it is `at` itself.
Quat SquadTangent(Quat before, Quat at, Quat after) {
    const Vec3 turn = (Logarithm(at.Inverse() * before) + Logarithm(at.Inverse() * after)) * -0.25f;
    const Vec3 axis = turn.Normalized() * std::sin(turn.Length());
    return (at * Quat{axis.x, axis.y, axis.z, std::cos(turn.Length())}).Normalized();
}

/// From q1 to q2, without a jerk towards their neighbours.
Quat Squad(Quat q0, Quat q1, Quat q2, Quat q3, float f) {
    // q and -q are the same rotation, but blending between opposite signs takes the long way
    // round. The parameters are copies, so the lists keep their signs.
    for (Quat* q : {&q0, &q2, &q3})
        if (Dot(*q, q1) < 0) *q = {-q->x, -q->y, -q->z, -q->w};
    const Quat inner = Slerp(SquadTangent(q0, q1, q2), SquadTangent(q1, q2, q3), f);
    // The weight is 0 at both ends, so q1 and q2 are met exactly, and peaks at 0.5 halfway.
    return Slerp(Slerp(q1, q2, f), inner, 2 * f * (1 - f));
}

} // namespace

AbstractGoSplineSolver::AbstractGoSplineSolver(Points nodes, Rotations rotations, Points controlNodes,
                                               Rotations controlRotations)
    : _nodes(OrEmpty(std::move(nodes))), _controlNodes(OrEmpty(std::move(controlNodes))),
      _rotations(OrEmpty(std::move(rotations))), _controlRotations(OrEmpty(std::move(controlRotations))) {
    // This lengthens the caller's own list when it is shorter than the nodes.
    FillRotations();
}

void AbstractGoSplineSolver::SetRotations(Rotations rotations) {
    _rotations = OrEmpty(std::move(rotations));
    FillRotations();
}

void AbstractGoSplineSolver::FillRotations() {
    // Surplus rotations stay; the list only grows here.
    if (_rotations->size() < _nodes->size()) _rotations->resize(_nodes->size());
}

Vec3 AbstractGoSplineSolver::NodeAt(int index) const { return Clamped(*_nodes, index); }
Quat AbstractGoSplineSolver::RotationAt(int index) const { return Clamped(*_rotations, index); }

void AbstractGoSplineSolver::closePath() {
    // The qualified call skips the override in the curve solver, which sets both its control
    // entries itself after closing. A path of one node or none equals its own end and gets nothing
    // added.
    if (NodeAt(0) != NodeAt(Count() - 1)) AbstractGoSplineSolver::Append(NodeAt(0), RotationAt(0));
}

void AbstractGoSplineSolver::reverseNodes() {
    std::ranges::reverse(*_nodes);
    std::ranges::reverse(*_rotations);
    // The curve solver's two control entries trade places with this, so each stays beside its end.
    std::ranges::reverse(*_controlNodes);
    std::ranges::reverse(*_controlRotations);
    if (_dofs) std::ranges::reverse(*_dofs);
}

float AbstractGoSplineSolver::getPointConstantPercent(int index) const {
    // The first node, and any index that no node has, is at 0. Together with the next line this
    // answers for both ends without a table; only inner nodes need buildPath.
    if (index < 1 || index >= Count()) return 0;
    if (index == Count() - 1) return 1;
    return _pathLength > 0 ? LengthTo(index) / _pathLength : 0;
}

// With nodes at shares 0, 0.25 and 1, both 0.25 and 0.5 give node 1, and a share of 1 gives the
// last node.
int AbstractGoSplineSolver::getPreIndex(float t) const {
    for (int i = 0; i + 1 < Count(); ++i)
        if (t < getPointConstantPercent(i + 1)) return i;
    return std::max(Count() - 1, 0);
}

// Scans the path in tenths, then searches around the best sample in ever finer steps, and finally
// settles between the best two. The samples go through getPointOnPath, so in the curve solver they
// replace the parameter that getDOFOnPath reads.
float AbstractGoSplineSolver::GetNearestPoint(Vec3 fromPosition) {
    struct Sample {
        float t, distance;
    };
    const auto sample = [&](float t) { return Sample{t, (getPointOnPath(t) - fromPosition).SquaredLength()}; };

    float step = 0.1f;
    Sample best = sample(0);
    for (float t = step; t < 1; t += step)
        if (const Sample next = sample(t); next.distance < best.distance) best = next;

    Sample second = best;
    // Longer paths get more passes: a length of 100 gives 1000^0.2, about 3.98, so four passes
    // down to a step of 0.00001.
    for (int passes = base::RoundToInt(std::pow(_pathLength * 10, 0.2f)); passes > 0 && step > 1e-7f; --passes) {
        // Held fixed for the pass, since best may move while its surroundings are sampled.
        const float centre = best.t;
        step /= 10;
        for (int i = -5; i < 5; ++i) {
            const Sample next = sample(centre + static_cast<float>(i) * step);
            if (next.distance < best.distance)
                second = std::exchange(best, next);
            else if (next.distance < second.distance)
                second = next;
        }
    }
    const float sum = best.distance + second.distance;
    // Squared distances of 1 and 3 move the result a quarter of the way from best to second. The
    // clamp is needed because samples near the start can have a negative t.
    return base::Clamp01(base::Lerp(best.t, second.t, sum > 0 ? best.distance / sum : 0));
}

bool AbstractGoSplineSolver::IsOnTheSpot() const {
    const auto isFirst = [this](Vec3 point) { return point == NodeAt(0); };
    // The control nodes count too, since one that lies elsewhere would pull the curve off the
    // spot.
    return Count() > 2 && std::ranges::all_of(*_nodes, isFirst) && std::ranges::all_of(*_controlNodes, isFirst);
}

void AbstractGoSplineSolver::InitDof() {
    // A list of the wrong length is replaced by zeros, not padded.
    if (!_dofs || _dofs->size() != _nodes->size()) _dofs = std::make_shared<std::vector<Vec3>>(_nodes->size());
}

void AbstractGoSplineSolver::Insert(int index, Vec3 pos, Quat rot) {
    // The index equal to Count() is refused as well; adding at the end is left to Append.
    if (index < 0 || index >= Count()) return;
    FillRotations();
    _nodes->insert(_nodes->begin() + index, pos);
    _rotations->insert(_rotations->begin() + index, rot);
}

void AbstractGoSplineSolver::Insert(int index, Vec3 pos, Quat rot, Vec3 dof) {
    // Has to come before the node goes in: afterwards a matching list would seem one short and be
    // replaced by zeros.
    InitDof();
    // A virtual call, so the curve solver also moves its control node.
    Insert(index, pos, rot);
    if (index >= 0 && index < std::ssize(*_dofs)) _dofs->insert(_dofs->begin() + index, dof);
}

void AbstractGoSplineSolver::Append(Vec3 pos, Quat rot) {
    _nodes->push_back(pos);
    _rotations->push_back(rot);
}

void AbstractGoSplineSolver::Append(Vec3 pos, Quat rot, Vec3 dof) {
    InitDof();
    Append(pos, rot);
    _dofs->push_back(dof);
}

void AbstractGoSplineSolver::RemoveAt(int index) {
    EraseAt(*_nodes, index);
    EraseAt(*_rotations, index);
    if (_dofs) EraseAt(*_dofs, index);
}

GoSplineCatmullRomSolver::GoSplineCatmullRomSolver(Points nodes, Rotations rotations, Points controlNodes,
                                                   Rotations controlRotations)
    : AbstractGoSplineSolver(std::move(nodes), std::move(rotations), std::move(controlNodes),
                             std::move(controlRotations)) {
    // Control nodes that were not given lie on the ends of the path.
    MakeEnds(*_controlNodes, NodeAt(0), NodeAt(Count() - 1));
    MakeEnds(*_controlRotations, RotationAt(0), RotationAt(Count() - 1));
}

void GoSplineCatmullRomSolver::SetDOF(Points dofs) {
    _dofs = std::move(dofs);
    // Without usable values controlDOF stays as it was, and GetDOF returns zero without reading
    // it.
    if (HasDof()) controlDOF = {_dofs->front(), _dofs->back()};
}

// Takes five samples for each segment and adds up the straight distances between them. Three nodes
// give ten entries, with entry 4 holding the length up to node 1 and entry 9 the whole.
void GoSplineCatmullRomSolver::buildPath() {
    const int samples = totalSubdivisionsPerNodeForLookupTable * (Count() - 1);
    const bool isOnTheSpot = IsOnTheSpot();
    _segmentTimeForDistance.clear();
    _pathLength = 0;
    Vec3 previous = getPoint(0);
    for (int i = 1; i <= samples; ++i) {
        const Vec3 point = getPoint(static_cast<float>(i) / static_cast<float>(samples));
        const float step = Distance(point, std::exchange(previous, point));
        // A path that only turns has no length to divide, so each sample counts as 1 and time is
        // shared evenly among the segments.
        _pathLength += isOnTheSpot ? 1 : step;
        _segmentTimeForDistance.push_back(_pathLength);
    }
}

// The base has to close the path first, so that Count() - 2 is the last node before the seam. With
// the seam at the origin, the next node at (2, 0, 0) and the previous at (0, 1, 0), the control
// nodes become (0, 2, 0) and (1, 0, 0).
void GoSplineCatmullRomSolver::closePath() {
    AbstractGoSplineSolver::closePath();
    // Beyond each end the curve heads along the segment on the other side of the seam.
    const Vec3 seam = NodeAt(0), out = NodeAt(1) - seam, back = NodeAt(Count() - 2) - seam;
    *_controlNodes = {seam + back.Normalized() * out.Length(), seam + out.Normalized() * back.Length()};
    *_controlRotations = {RotationAt(0), RotationAt(0)};
}

Vec3 GoSplineCatmullRomSolver::getPoint(float t) const {
    return CatmullRom(*_nodes, Clamped(*_controlNodes, Before), Clamped(*_controlNodes, After), t);
}

Vec3 GoSplineCatmullRomSolver::GetDOF(float t) const {
    return HasDof() ? CatmullRom(*_dofs, controlDOF[Before], controlDOF[After], t) : Vec3();
}

float GoSplineCatmullRomSolver::LengthTo(int node) const {
    // Node 2 reads entry 9. An unmeasured path has an empty table and gives 0.
    return node > 0 ? Clamped(_segmentTimeForDistance, totalSubdivisionsPerNodeForLookupTable * node - 1) : 0;
}

int GoSplineCatmullRomSolver::EntryAt(float length) const {
    // The binary search relies on lengths that never fall from entry to entry, which buildPath
    // ensures by adding no negative step.
    return static_cast<int>(std::ranges::lower_bound(_segmentTimeForDistance, length) -
                            _segmentTimeForDistance.begin());
}

// Finds the table entry for the wanted length and interpolates inside it, which evens out the
// speed along the curve. With ten entries that begin 2, 4, 7, a target of 5 is a third into entry
// 2, so the parameter is (2 + 1/3) / 10, about 0.233.
Vec3 GoSplineCatmullRomSolver::getPointOnPath(float t) {
    const float target = _pathLength * t;
    const int entry = EntryAt(target), entries = static_cast<int>(_segmentTimeForDistance.size());
    // Stays so when the table is empty or the target lies beyond its end; getPoint limits it.
    currentPecent = t;
    if (entry < entries) {
        const float from = entry > 0 ? Clamped(_segmentTimeForDistance, entry - 1) : 0;
        const float span = Clamped(_segmentTimeForDistance, entry) - from;
        currentPecent =
            (static_cast<float>(entry) + (span > 0 ? (target - from) / span : 1)) / static_cast<float>(entries);
    }
    return getPoint(currentPecent);
}

Quat GoSplineCatmullRomSolver::getRotationOnPath(float t) const {
    const int last = Count() - 2; // of the segments
    if (last < 0) return RotationAt(0);
    const float target = _pathLength * t;
    // Five entries belong to each segment, so entry 7 is in segment 1. A target past the table
    // would give one segment too many without the limit.
    const int s = std::min(EntryAt(target) / totalSubdivisionsPerNodeForLookupTable, last);
    const float start = LengthTo(s), length = LengthTo(s + 1) - start;
    // The first and the last segment lack an outer neighbour and take a control rotation for it.
    return Squad(s == 0 ? Clamped(*_controlRotations, Before) : RotationAt(s - 1), RotationAt(s), RotationAt(s + 1),
                 s == last ? Clamped(*_controlRotations, After) : RotationAt(s + 2),
                 length > 0 ? (target - start) / length : 1);
}

void GoSplineCatmullRomSolver::drawGizmos(Vec3 rpos, Quat rrot) const {
    if (Count() < 2) return;
    engine::Gizmos::SetColor({1, 1, 1, 0.3f});
    engine::Gizmos::DrawLine(rpos + rrot * Clamped(*_controlNodes, Before), rpos + rrot * _nodes->front());
    engine::Gizmos::DrawLine(rpos + rrot * Clamped(*_controlNodes, After), rpos + rrot * _nodes->back());
    // Leaves opaque white for whatever is drawn next.
    engine::Gizmos::SetColor({1, 1, 1, 1});
}

// With the control node on the end itself, the curve leaves that end straight towards its
// neighbour, with half their difference as slope.
void GoSplineCatmullRomSolver::Snap(End end) {
    const int node = end == Before ? 0 : Count() - 1;
    base::At(*_controlNodes, end) = NodeAt(node);
    base::At(*_controlRotations, end) = RotationAt(node);
}

void GoSplineCatmullRomSolver::Insert(int index, Vec3 pos, Quat rot) {
    AbstractGoSplineSolver::Insert(index, pos, rot);
    if (index == 0) Snap(Before);
}

void GoSplineCatmullRomSolver::Insert(int index, Vec3 pos, Quat rot, Vec3 dof) {
    AbstractGoSplineSolver::Insert(index, pos, rot, dof);
    // The base has already reached the three-argument override, which snapped the control node, so
    // only the depth of field is left.
    if (index == 0) controlDOF[Before] = dof;
}

void GoSplineCatmullRomSolver::Append(Vec3 pos, Quat rot) {
    AbstractGoSplineSolver::Append(pos, rot);
    Snap(After);
}

void GoSplineCatmullRomSolver::Append(Vec3 pos, Quat rot, Vec3 dof) {
    AbstractGoSplineSolver::Append(pos, rot, dof);
    controlDOF[After] = dof;
}

void GoSplineCatmullRomSolver::RemoveAt(int index) {
    AbstractGoSplineSolver::RemoveAt(index);
    // Count() has already dropped: removing node 3 of four leaves three, so an index equal to it
    // was the last.
    if (index != 0 && index != Count()) return;
    const End end = index == 0 ? Before : After;
    Snap(end);
    if (HasDof()) controlDOF[end] = end == Before ? _dofs->front() : _dofs->back();
}

GoSplineStraightLineSolver::GoSplineStraightLineSolver(Points nodes, Rotations rotations, Points controlNodes,
                                                       Rotations controlRotations)
    : AbstractGoSplineSolver(std::move(nodes), std::move(rotations), std::move(controlNodes),
                             std::move(controlRotations)) {
    // Empties the shared lists too. IsOnTheSpot then depends on the nodes alone.
    _controlNodes->clear();
    _controlRotations->clear();
}

void GoSplineStraightLineSolver::buildPath() {
    lengthTo_.clear();
    _pathLength = 0;
    const bool isOnTheSpot = IsOnTheSpot();
    for (int i = 0; i < Count(); ++i) {
        // Nodes at 0, 3 and 7 on a line give the entries 0, 3, 7; three nodes on one spot give 0,
        // 1, 2.
        if (i > 0) _pathLength += isOnTheSpot ? 1 : Distance(NodeAt(i), NodeAt(i - 1));
        lengthTo_.push_back(_pathLength);
    }
}

float GoSplineStraightLineSolver::LengthTo(int node) const { return Clamped(lengthTo_, node); }

GoSplineStraightLineSolver::Place GoSplineStraightLineSolver::getIndexAndInnerPercent(float t) const {
    // In a single segment the share of the length is already the share of the segment. With one
    // node, both ends are clamped to it.
    if (Count() < 3) return {0, t};
    const float target = _pathLength * t;
    // Stops at the last segment, so current + 1 is a node even when t exceeds 1.
    int current = 0;
    while (current < Count() - 2 && LengthTo(current + 1) < target) ++current;
    const float length = LengthTo(current + 1) - LengthTo(current);
    // With lengths 0, 3, 7 and t = 0.5 the target is 3.5: segment 1, at 0.5 / 4 = 0.125. A segment
    // without length counts as passed.
    return {current, length > 0 ? (target - LengthTo(current)) / length : 1};
}

Vec3 GoSplineStraightLineSolver::getPointOnPath(float t) {
    const auto [current, percent] = getIndexAndInnerPercent(t);
    return Lerp(NodeAt(current), NodeAt(current + 1), percent);
}

Vec3 GoSplineStraightLineSolver::getDOFOnPath(float t) const {
    if (!HasDof()) return {};
    // Worked out from t itself, so unlike in the curve solver no point has to be sampled before.
    const auto [current, percent] = getIndexAndInnerPercent(t);
    return Lerp(Clamped(*_dofs, current), Clamped(*_dofs, current + 1), percent);
}

Quat GoSplineStraightLineSolver::getRotationOnPath(float t) const {
    const auto [current, percent] = getIndexAndInnerPercent(t);
    return Lerp(RotationAt(current), RotationAt(current + 1), percent);
}
