#include "engine/physics/CharacterController.h"

#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {

namespace {
/// The gap kept to everything, so that the next move does not begin in touch with it.
constexpr float Skin = 0.01f;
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
            Vec3 normal = hit.normal;
            if (normal.y < walkable_) {
                stops |= CharacterController::Sides;
                normal = Vec3{normal.x, 0, normal.z}.Normalized();
            }
            place += direction * hit.distance + normal * Skin;
            way = ProjectOnPlane(direction * (length - hit.distance), normal);
        }
    }

    Stop Sink(float height) {
        const Stop hit = Cast(-Vec3::Up, height + Skin);
        if (hit) stops |= CharacterController::Below;
        place.y -= hit ? hit.distance - Skin : height;
        return hit;
    }

    /// The same way again, begun a step higher; taken when it ends on something to stand on.
    void TryStep(Vec3 start, Vec3 way) {
        CharacterMove step(*this);
        step.place = start;
        step.stops = 0;
        step.Rise(controller_.stepOffset_);
        const float risen = step.place.y - start.y;
        step.Slide(way);
        const Stop ground = step.Sink(risen);
        const auto gain = [&](Vec3 end) { return Dot(end - start, way); };
        if (!ground || gain(step.place) <= gain(place) || !step.StandsOn(ground)) return;
        place = step.place;
        stops = step.stops;
    }

private:
    /// Round caps meet an edge at a slant, so the slope is that of the surface behind the edge.
    bool StandsOn(const Stop& ground) const {
        const Vec3 inward = Vec3{-ground.normal.x, 0, -ground.normal.z}.Normalized() * Skin;
        ShapeHit surface;
        surface.distance = radius_ * 2;
        return ground.by->shape.CastRay(ground.by->pose, ToBullet(ground.point + inward + Vec3::Up * radius_),
                                        ToBullet(-Vec3::Up), surface) &&
               surface.normal.y() >= walkable_;
    }

    Stop Cast(Vec3 direction, float distance) const {
        const btCapsuleShape capsule(radius_, half_ * 2);
        const Vec3 center = place + middle_;
        const btTransform start(btQuaternion::getIdentity(), ToBullet(center));
        Stop stop;
        stop.distance = distance;
        PhysicsWorld& world = PhysicsWorld::Get();
        world.Sweep(center, {radius_, half_ + radius_, radius_}, direction, stop.distance, Physics::AllLayers,
                    Physics::Triggers::Ignore, [&](CollisionBody& body) {
                        const Collider& other = *body.collider;
                        if (!world.Meet(controller_, other) || other.GetNode()->IsBelow(controller_.GetNode())) return;
                        ShapeHit hit;
                        hit.distance = stop.distance;
                        if (body.shape.Sweep(body.pose, capsule, start, ToBullet(direction), hit))
                            stop = {&body, hit.distance, FromBullet(hit.point), FromBullet(hit.normal)};
                    });
        return stop;
    }

    const CharacterController& controller_;
    Vec3 middle_;
    float radius_, half_, walkable_;
};

int CharacterController::Move(Vec3 way) {
    stops_ = None;
    velocity_ = {};
    if (!IsActiveAndEnabled() || !IsFinite(way)) return stops_;
    const Vec3 start = GetNode()->Position();
    CharacterMove move(*this);
    if (way.y > 0) move.Rise(way.y);
    const Vec3 level{way.x, 0, way.z}, from = move.place;
    move.Slide(level);
    if (way.y <= 0) {
        if (move.stops & Sides && stepOffset_ > 0) move.TryStep(from, level);
        move.Sink(-way.y);
    }
    stops_ = move.stops;
    GetNode()->SetPosition(move.place);
    if (Time::Delta() > 0) velocity_ = (move.place - start) / Time::Delta();
    return stops_;
}

void CharacterController::BuildShape(CollisionShape& shape, Vec3 scale) const {
    const float radius = radius_ * std::max(scale.x, scale.z);
    shape.SetCapsule(radius, height_ * scale.y / 2 - radius, 1);
}

} // namespace engine
