#pragma once

#include "base/Delegate.h"
#include "base/Enums.h"
#include "render/paths/GoSplineSolvers.h"

/// All but the straight line are the same smooth curve.
#define GO_SPLINE_TYPES(X) X(StraightLine, 0) X(QuadraticBezier, 1) X(CubicBezier, 2) X(CatmullRom, 3)
BASE_ENUM(GoSplineType, int, GO_SPLINE_TYPES)

/// A path through nodes, each with a rotation and perhaps a depth of field, sampled by shares of its length. It keeps
/// and edits the very lists that it is given. Edit it, measure it with `buildPath`, then sample it.
class GoSpline {
public:
    using Vec3 = base::Vec3;
    using Quat = base::Quat;
    using Points = AbstractGoSplineSolver::Points;
    using Rotations = AbstractGoSplineSolver::Rotations;
    /// Focal distance, near and far blur.
    using DofHandler = base::Delegate<void(Vec3 dof)>;

    GoSpline(GoSplineType splineType, Points nodes, Rotations rotations, Points controlNodes = {},
             Rotations controlRotations = {}, Points dofs = {});

    DofHandler OnGetDOF; // hears of every point that is sampled

    GoSplineType SplineType() const { return type_; }
    bool isClosed() const { return isClosed_; }
    AbstractGoSplineSolver& Solver() { return *_solver; }
    const Points& nodes() const { return _solver->nodes(); }
    const Rotations& rotations() const { return _solver->rotations(); }
    const Points& cnodes() const { return _solver->controlNodes(); }
    const Rotations& crotations() const { return _solver->controlRotations(); }
    const Points& dofs() const { return _solver->dofs(); }
    Vec3 getFirstNode() const { return _solver->NodeAt(0); }
    Quat getFirstRotation() const { return _solver->RotationAt(0); }
    Vec3 getLastNode() const { return _solver->NodeAt(_solver->Count() - 1); }
    Quat getLastRotation() const { return _solver->RotationAt(_solver->Count() - 1); }

    /// Each node has its own; else all samples of it are zero.
    bool HasDof() const { return _solver->HasDof(); }
    void SetDOF(Points dofs) { _solver->SetDOF(std::move(dofs)); }
    void InitDof() { _solver->InitDofAndControl(); }
    void Insert(int index, Vec3 pos, Quat rot) { _solver->Insert(index, pos, rot); }
    void Insert(int index, Vec3 pos, Quat rot, Vec3 dof) { _solver->Insert(index, pos, rot, dof); }
    void Append(Vec3 pos, Quat rot) { _solver->Append(pos, rot); }
    void Append(Vec3 pos, Quat rot, Vec3 dof) { _solver->Append(pos, rot, dof); }
    void RemoveAt(int index) { _solver->RemoveAt(index); }
    void closePath();
    void reverseNodes() { SetReversed(true); }
    void unreverseNodes() { SetReversed(false); }
    void buildPath() { _solver->buildPath(); }

    // Beyond its ends an open path stops, and a closed one goes round once more.
    Vec3 getPointOnPath(float t);
    Quat getRotationOnPath(float t) const { return _solver->getRotationOnPath(InRange(t)); }
    /// Of the point that was sampled last.
    Vec3 getDOFOnPath(float /*t*/) const { return currentDOF; }

    void drawGizmos(int resolution, Vec3 relativePos, Quat relativeRotation);

private:
    float InRange(float t) const;
    void SetReversed(bool reversed);

    GoSplineType type_;
    bool isClosed_ = false, _isReversed = false;
    std::unique_ptr<AbstractGoSplineSolver> _solver;
    Vec3 currentDOF;
};
