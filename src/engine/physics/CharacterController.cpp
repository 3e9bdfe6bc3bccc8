#include "engine/physics/CharacterController.h"

#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

namespace {
/// The gap kept to everything, so that the next move does not begin in touch with it.
constexpr float Skin = 0.01f;
/// The horizontal part of a normal that leads nowhere.
constexpr float Upright = 0.1f;

/// Effects, ragdolls and what is there to be hit stop no walker; one on the layer of other players meets scenery only.
bool Blocks(int walker, int other) {
    constexpr int NoObstacles = LayerMask({Layer::Effect, Layer::Ragdoll, Layer::Hurt, Layer::OtherPlayer});
    return (walker == static_cast<int>(Layer::OtherPlayer) ? FixedLayers : ~NoObstacles) >> other & 1;
}

bool IsWalker(const Collider& collider) { return dynamic_cast<const CharacterController*>(&collider); }
} // namespace

/// One move in the making.
class CharacterMove {
public:
    struct Stop {
        CollisionBody* by = nullptr;
        float distance = 0;
        Vec3 point, normal;
        explicit operator bool() const { return by; }
    };
    Vec3 place;
    int stops = 0;
    bool hasSunk = false; // into another walker

    explicit CharacterMove(const CharacterController& controller)
        : place(controller.GetNode()->Position()), controller_(controller) {
        const Vec3 scale = controller.GetNode()->LossyScale();
        const Vec3 offset = controller.GetNode()->TransformPoint(controller.Center()) - place;
        const float radius = controller.radius_ * std::max(std::abs(scale.x), std::abs(scale.z));
        half_ = std::max(controller.height_ * std::abs(scale.y) / 2 - radius, 0.0f);
        middle_ = offset;
        radius_ = radius;
        walkable_ = std::cos(controller.slopeLimit_ * base::DegToRad);
    }

    void Rise(float height) {
        const Stop hit = Cast(Vec3::Up, height + Skin);
        if (hit) stops |= CharacterController::Above;
        place.y += hit ? std::max(hit.distance - Skin, 0.0f) : height;
    }

    /// Over the ground, which may rise; a slope costs no speed.
    void Slide(Vec3 way) {
        const Vec3 wanted = way;
        for (int corner = 0; corner < 4 && way.SquaredLength() > 1e-10f && Dot(way, wanted) > 0; ++corner) {
            const float length = way.Length();
            const Vec3 direction = way / length;
            const Stop hit = Cast(direction, length);
            if (!hit) {
                place += way;
                return;
            }
            place += direction * hit.distance;
            way = Horizontal(direction * (length - hit.distance));
            if (IsSlope(hit)) {
                place.y += Skin;
                way.y = std::max(-Dot(way, hit.normal) / hit.normal.y, 0.0f);
            } else {
                const Vec3 normal = Horizontal(hit.normal).Normalized();
                stops |= CharacterController::Sides;
                place += normal * Skin;
                way = ProjectOnPlane(way, normal);
            }
        }
    }

    /// Straight down.
    Stop Sink(float height) {
        const Stop hit = Cast(-Vec3::Up, height + Skin);
        place.y -= hit ? hit.distance - Skin : height;
        return hit;
    }

    /// Down, and along what is too steep to stand on.
    void Fall(float height) {
        const float bottom = place.y - height;
        Stop hit = Sink(height);
        bool hasMetWalker = false;
        for (int corner = 0; hit && !StandsOn(hit); ++corner) {
            const bool isWedgedIn = corner == 3, isOnWalker = IsWalker(*hit.by->collider);
            if (place.y <= bottom) return;
            hasMetWalker |= isOnWalker;
            if (isWedgedIn ? hasMetWalker : isOnWalker && Horizontal(hit.normal).Length() < Upright) {
                // Nobody gets down from the middle of a head, or between two who stand there, or between one and a
                // wall: so he sinks into them, and finds his way out later.
                hasSunk = true;
                hasMetWalker = false;
                hit = Sink(place.y - bottom);
                corner = 0;
                continue;
            }
            if (isWedgedIn) break;
            place += Horizontal(hit.normal) * Skin;
            const Vec3 way = ProjectOnPlane(Vec3::Up * (bottom - place.y), hit.normal), direction = way.Normalized();
            hit = Cast(direction, way.Length());
            place += hit ? direction * hit.distance + hit.normal * Skin : way;
        }
        if (hit) stops |= CharacterController::Below;
    }

    std::optional<Vec3> WayOut() const {
        std::optional<Vec3> way;
        VisitObstacles(Vec3::Up, 0, [&](CollisionBody& body) {
            const auto* other = dynamic_cast<const CharacterController*>(body.collider);
            if (!other || other->passes_ || !body.shape.Overlaps(body.pose, Shape(), Start())) return;
            way = way.value_or(Vec3()) + Horizontal(place + middle_ - FromBullet(body.pose.getOrigin())).Normalized();
        });
        return way;
    }

    /// Goes the way again, begun a step higher, and takes that when it ends on something to stand on.
    void TryStep(Vec3 start, Vec3 way) {
        CharacterMove step(*this);
        step.place = start;
        step.stops = 0;
        step.Rise(controller_.stepOffset_);
        const float risen = step.place.y - start.y;
        step.Slide(way);
        const Stop ground = step.Sink(risen);
        const auto gain = [&](Vec3 end) { return Dot(end - start, way); };
        if (!ground || gain(step.place) <= gain(place) || IsAboveStep(ground, start) || !step.StandsOn(ground)) return;
        place = step.place;
        stops = step.stops;
    }

private:
    bool IsAboveStep(const Stop& hit, Vec3 standingAt) const {
        const float sole = standingAt.y + middle_.y - half_ - radius_;
        return hit.point.y - sole > controller_.stepOffset_ + Skin;
    }

    /// Round caps meet an edge at a slant. This is the upward part of the normal of the surface behind it.
    float Flatness(const Stop& hit) const {
        const Vec3 inward = Horizontal(-hit.normal).Normalized() * Skin;
        ShapeHit surface;
        surface.distance = radius_ * 2;
        const Vec3 above = hit.point + inward + Vec3::Up * radius_;
        return hit.by->shape.CastRay(hit.by->pose, ToBullet(above), ToBullet(-Vec3::Up), surface) ? surface.normal.y()
                                                                                                  : 0;
    }

    bool IsSlope(const Stop& hit) const {
        if (hit.normal.y < std::max(walkable_, 0.01f) || IsWalker(*hit.by->collider)) return false;
        return !IsAboveStep(hit, place) || std::abs(Flatness(hit) - hit.normal.y) < 0.05f;
    }
    bool StandsOn(const Stop& ground) const {
        return !IsWalker(*ground.by->collider) && (ground.normal.y >= walkable_ || Flatness(ground) >= walkable_);
    }

    btCapsuleShape Shape() const { return {radius_, half_ * 2}; }
    btTransform Start() const { return btTransform(btQuaternion::getIdentity(), ToBullet(place + middle_)); }

    /// One that a walker doesn't pass which passes others, not even from the layer where it meets none of them.
    bool IsGate(const Collider& other) const {
        if (!controller_.passes_ || controller_.passesFixed_ || &other == &controller_) return false;
        const auto* walker = dynamic_cast<const CharacterController*>(&other);
        return walker && walker->isFixed_;
    }

    template<class F>
    void VisitObstacles(Vec3 direction, const float& distance, F&& visit) const {
        PhysicsWorld& world = PhysicsWorld::Get();
        world.Sweep(place + middle_, {radius_, half_ + radius_, radius_}, direction, distance, Physics::AllLayers,
                    Physics::Triggers::Ignore, [&](CollisionBody& body) {
                        const Collider& other = *body.collider;
                        if (other.GetNode()->IsBelow(controller_.GetNode())) return;
                        if (IsGate(other) || (Blocks(controller_.GetNode()->Layer(), other.GetNode()->Layer()) &&
                                              world.Meet(controller_, other)))
                            visit(body);
                    });
    }

    Stop Cast(Vec3 direction, float distance) const {
        const btCapsuleShape capsule = Shape();
        const btTransform start = Start();
        Stop stop;
        stop.distance = distance;
        VisitObstacles(direction, stop.distance, [&](CollisionBody& body) {
            if (PassesThrough(*body.collider)) return;
            ShapeHit hit;
            hit.distance = stop.distance;
            if (body.shape.Sweep(body.pose, capsule, start, ToBullet(direction), hit))
                stop = {&body, hit.distance, FromBullet(hit.point), FromBullet(hit.normal)};
        });
        return stop;
    }

    bool PassesThrough(const Collider& other) const {
        if (!hasSunk && !controller_.passes_) return false;
        const auto* walker = dynamic_cast<const CharacterController*>(&other);
        return walker && (hasSunk || controller_.passesFixed_ || !walker->isFixed_);
    }

    const CharacterController& controller_;
    Vec3 middle_;
    float radius_, half_, walkable_;
};

int CharacterController::Move(Vec3 way) {
    stops_ = None;
    velocity_ = {};
    if (!IsActiveAndEnabled() || !IsFinite(way)) return stops_;
    if (hasSunk_ && !WayOut()) SetPasses(false);
    const Vec3 start = GetNode()->Position();
    CharacterMove move(*this);
    if (way.y > 0) move.Rise(way.y);
    const Vec3 level = Horizontal(way), from = move.place;
    move.Slide(level);
    // What a slope has lifted it by is taken back, as far as the ground allows.
    if (way.y <= 0) {
        if (move.stops & Sides && stepOffset_ > 0) move.TryStep(from, level);
        move.Fall(move.place.y - from.y - way.y);
    } else if (move.place.y > from.y) {
        move.Sink(move.place.y - from.y);
    }
    stops_ = move.stops;
    if (move.hasSunk) passes_ = hasSunk_ = true;
    GetNode()->SetPosition(move.place);
    if (Time::Delta() > 0) velocity_ = (move.place - start) / Time::Delta();
    return stops_;
}

std::optional<Vec3> CharacterController::WayOut() const { return CharacterMove(*this).WayOut(); }

void CharacterController::BuildShape(CollisionShape& shape, Vec3 scale) const {
    const float radius = radius_ * std::max(scale.x, scale.z);
    shape.SetCapsule(radius, height_ * scale.y / 2 - radius, 1);
}

} // namespace engine
