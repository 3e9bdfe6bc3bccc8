#pragma once

#include "engine/physics/Collider.h"

namespace engine {

/// An upright capsule that walks: it slides along what stops it, climbs slopes and low steps, and knows no forces.
/// Setting the node's position puts it elsewhere without any test.
class CharacterController : public Collider {
public:
    /// Where the last move was stopped; sums of these.
    enum Stops { None = 0, Sides = 1, Above = 2, Below = 4 };

    int Move(Vec3 way);
    int LastStops() const { return stops_; }
    /// The last move was stopped from below. Never after a move upward.
    bool IsGrounded() const { return stops_ & Below; }
    /// What came of the last move, per second.
    Vec3 Velocity() const { return velocity_; }

    /// Whether it goes through other walkers. They don't go through it. Nor does it go through those that are fixed,
    /// unless it is asked for.
    bool Passes() const { return passes_; }
    void SetPasses(bool passes, bool fixedToo = false) {
        passes_ = passes, passesFixed_ = passes && fixedToo;
        hasSunk_ = false;
    }
    /// One that nobody can move.
    void SetFixed(bool isFixed) { isFixed_ = isFixed; }
    /// Away from the walkers that it stands in; about zero in the middle between some, and none where it is free. Those
    /// that pass others don't count: they leave it.
    std::optional<Vec3> WayOut() const;

    float Radius() const { return radius_; }
    void SetRadius(float radius) { Set(radius_, radius); }
    float Height() const { return height_; }
    void SetHeight(float height) { Set(height_, height); }
    float StepOffset() const { return stepOffset_; }
    void SetStepOffset(float height) { stepOffset_ = height; }
    /// Degrees; steeper slopes are walls.
    float SlopeLimit() const { return slopeLimit_; }
    void SetSlopeLimit(float degrees) { slopeLimit_ = degrees; }

    template<class V>
    void Fields(V& v) {
        Collider::Fields(v);
        v("radius", radius_);
        v("height", height_);
        v("stepOffset", stepOffset_);
        v("slopeLimit", slopeLimit_);
    }

private:
    friend class CharacterMove;
    void BuildShape(CollisionShape& shape, Vec3 scale) const override;

    float radius_ = 0.5f;
    float height_ = 2;
    float stepOffset_ = 0.3f;
    float slopeLimit_ = 45;
    int stops_ = None;
    bool passes_ = false, passesFixed_ = false, isFixed_ = false;
    bool hasSunk_ = false; // into another one, which it passes until it stands free
    Vec3 velocity_;
};

} // namespace engine
