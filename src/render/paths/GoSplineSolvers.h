#pragma once

#include "base/ClassRegistry.h"
#include "base/Math.h"

/// The geometry behind a GoSpline. It works on the very lists that it is given. A node without a rotation has the
/// identity; a path of one node stays there, and one without nodes at the origin.
class AbstractGoSplineSolver {
public:
    using Vec3 = base::Vec3;
    using Quat = base::Quat;
    using Points = base::SharedArray<Vec3>;
    using Rotations = base::SharedArray<Quat>;

    /// Absent lists count as empty.
    AbstractGoSplineSolver(Points nodes, Rotations rotations, Points controlNodes, Rotations controlRotations);
    virtual ~AbstractGoSplineSolver() = default;

    const Points& nodes() const { return _nodes; }
    const Rotations& rotations() const { return _rotations; }
    void SetRotations(Rotations rotations);
    const Points& controlNodes() const { return _controlNodes; }
    const Rotations& controlRotations() const { return _controlRotations; }
    const Points& dofs() const { return _dofs; }
    int Count() const { return static_cast<int>(_nodes->size()); }
    Vec3 NodeAt(int index) const;
    Quat RotationAt(int index) const;

    /// One triple of the depth of field for each node; with another number all samples of it are zero.
    virtual void SetDOF(Points dofs) { _dofs = std::move(dofs); }
    bool HasDof() const { return _dofs && !_dofs->empty() && _dofs->size() == _nodes->size(); }
    /// Measures the path: after the last edit, before the first sample.
    virtual void buildPath() = 0;
    virtual void closePath();
    void reverseNodes();

    // `t` is a share of the length.
    virtual Vec3 getPointOnPath(float t) = 0;
    /// Of the point that was sampled last.
    virtual Vec3 getDOFOnPath(float t) const = 0;
    virtual Quat getRotationOnPath(float t) const = 0;
    /// The share of the length up to a node.
    float getPointConstantPercent(int index) const;
    /// The node at or before a share.
    int getPreIndex(float t) const;
    float GetNearestPoint(Vec3 fromPosition);
    virtual void drawGizmos(Vec3 /*rpos*/, Quat /*rrot*/) const {}

    // Indexes that no node has are ignored.
    virtual void Insert(int index, Vec3 pos, Quat rot);
    virtual void Insert(int index, Vec3 pos, Quat rot, Vec3 dof);
    virtual void Append(Vec3 pos, Quat rot);
    virtual void Append(Vec3 pos, Quat rot, Vec3 dof);
    virtual void RemoveAt(int index);
    virtual void InitDofAndControl() { InitDof(); }

protected:
    /// As last measured; 0 where nothing was.
    virtual float LengthTo(int node) const = 0;
    /// The path only turns. Then its nodes count as evenly spaced.
    bool IsOnTheSpot() const;
    void InitDof();

    Points _nodes, _controlNodes, _dofs;
    Rotations _rotations, _controlRotations;
    float _pathLength = 0;

private:
    void FillRotations();
};

/// A smooth curve through every node. Its two control nodes lie before the first node and after the last.
class GoSplineCatmullRomSolver final : public AbstractGoSplineSolver {
public:
    GoSplineCatmullRomSolver(Points nodes, Rotations rotations, Points controlNodes, Rotations controlRotations);

    void SetDOF(Points dofs) override;
    void buildPath() override;
    void closePath() override;

    // By the parameter of the curve, which runs evenly through the nodes however far apart they are.
    Vec3 getPoint(float t) const;
    Vec3 GetDOF(float t) const;

    Vec3 getPointOnPath(float t) override;
    Vec3 getDOFOnPath(float /*t*/) const override { return GetDOF(currentPecent); }
    Quat getRotationOnPath(float t) const override;
    void drawGizmos(Vec3 rpos, Quat rrot) const override;

    void Insert(int index, Vec3 pos, Quat rot) override;
    void Insert(int index, Vec3 pos, Quat rot, Vec3 dof) override;
    void Append(Vec3 pos, Quat rot) override;
    void Append(Vec3 pos, Quat rot, Vec3 dof) override;
    void RemoveAt(int index) override;

private:
    static constexpr int totalSubdivisionsPerNodeForLookupTable = 5;
    enum End { Before = 0, After = 1 };

    float LengthTo(int node) const override;
    /// The first entry of the table that is at least so long; its size when there is none.
    int EntryAt(float length) const;
    /// Puts the control node on the end of the path.
    void Snap(End end);

    std::vector<float> _segmentTimeForDistance; // the length up to each sample of the curve
    std::array<Vec3, 2> controlDOF{};
    float currentPecent = 0;
};

/// Straight from node to node. With two nodes it needs no measuring.
class GoSplineStraightLineSolver final : public AbstractGoSplineSolver {
public:
    GoSplineStraightLineSolver(Points nodes, Rotations rotations, Points controlNodes, Rotations controlRotations);

    struct Place {
        int current;   // the segment
        float percent; // inside it
    };
    Place getIndexAndInnerPercent(float t) const;

    void buildPath() override;
    Vec3 getPointOnPath(float t) override;
    Vec3 getDOFOnPath(float t) const override;
    Quat getRotationOnPath(float t) const override;

private:
    float LengthTo(int node) const override;

    std::vector<float> lengthTo_; // by node
};
