/*
 * Wraps the solver that does the curve's maths, and adds the state around it: whether the path is
 * closed or reversed, and the last depth of field sampled. The type picks the solver once, at
 * construction. Samples first pass through InRange, then go to the solver.
 */
#include "render/paths/GoSpline.h"

#include "engine/render/Graphics.h"

using base::Vec3;
using engine::Gizmos;

GoSpline::GoSpline(GoSplineType splineType, Points nodes, Rotations rotations, Points controlNodes,
                   Rotations controlRotations, Points dofs)
    : type_(splineType) {
    if (splineType == GoSplineType::StraightLine)
        _solver = std::make_unique<GoSplineStraightLineSolver>(nodes, rotations, controlNodes, controlRotations);
    else
        _solver = std::make_unique<GoSplineCatmullRomSolver>(nodes, rotations, controlNodes, controlRotations);
    SetDOF(std::move(dofs));
}

void GoSpline::closePath() {
    // The solver is told only on the first call, so repeated calls do no more.
    if (!std::exchange(isClosed_, true)) _solver->closePath();
}

void GoSpline::SetReversed(bool reversed) {
    // Reversing flips the solver's nodes, so it happens only when the state changes: two calls of
    // reverseNodes flip once.
    if (std::exchange(_isReversed, reversed) != reversed) _solver->reverseNodes();
}

float GoSpline::InRange(float t) const {
    if (!isClosed_) return base::Clamp01(t);
    // Closed, 1.25 becomes 0.25 and -0.25 becomes 0.75; exactly 1 stays 1.
    return t < 0 ? t + 1 : t > 1 ? t - 1 : t;
}

Vec3 GoSpline::getPointOnPath(float t) {
    t = InRange(t);
    const Vec3 point = _solver->getPointOnPath(t);
    // getDOFOnPath ignores its argument and returns this value, so sample the point first.
    currentDOF = _solver->getDOFOnPath(t);
    OnGetDOF(currentDOF);
    return point;
}

void GoSpline::drawGizmos(int resolution, Vec3 relativePos, Quat relativeRotation) {
    constexpr base::Color White{1, 1, 1}, Magenta{1, 0, 1}, Green{0, 1, 0};
    constexpr float RayLength = 3;
    const auto place = [&](Vec3 point) { return relativePos + relativeRotation * point; };

    Gizmos::SetColor(White);
    _solver->drawGizmos(relativePos, relativeRotation);

    Gizmos::SetColor(Magenta);
    const int lines = resolution * _solver->Count();
    // Asks the solver directly, so drawing neither calls OnGetDOF nor changes currentDOF.
    Vec3 from = place(_solver->getPointOnPath(0));
    for (int i = 1; i <= lines; ++i) {
        const Vec3 to = place(_solver->getPointOnPath(static_cast<float>(i) / static_cast<float>(lines)));
        Gizmos::DrawLine(std::exchange(from, to), to);
    }

    Gizmos::SetColor(Green);
    for (int i = 0; i < _solver->Count(); ++i) {
        const Vec3 node = place(_solver->NodeAt(i));
        Gizmos::DrawLine(node, node + relativeRotation * _solver->RotationAt(i) * Vec3::Forward * RayLength);
    }
    Gizmos::SetColor(White);
}
