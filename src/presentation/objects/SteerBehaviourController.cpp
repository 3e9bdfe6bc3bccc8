/*
 * Steers in two passes: the first copies position and radius of the available objects into
 * walkers_, the second gives each object a velocity worked out against that copy. With the switch
 * off, ChangeSpeed passes the wanted velocity through. Otherwise it adds up what Push finds among
 * the neighbours.
 */
#include "presentation/objects/SteerBehaviourController.h"

using base::Vec3;
using Common::ISteerObject;

namespace Engine {

void SteerBehaviourController::OnUpdate(float /*delta*/) {
    if (collection.size() > 1) Calculate();
}

void SteerBehaviourController::Calculate() {
    walkers_.clear();
    ForEach([this](const ISteerObject& object) {
        if (object.Available()) walkers_.push_back({&object, object.GetFeetPos(), object.GetRadius()});
    });
    ForEach([this](ISteerObject& object) { ChangeSpeed(object); });
}

void SteerBehaviourController::ChangeSpeed(ISteerObject& object) const {
    const Vec3 wanted = object.GetDesireSpeed();
    if (!switcher.IsEnable()) return object.SetCalculatedSpeed(wanted);
    if (wanted == Vec3::Zero) return;

    const float speed = wanted.Length();
    const Vec3 push = object.Available() ? Push(object, speed) : Vec3::Zero;
    if (push == Vec3::Zero) return object.SetCalculatedSpeed(wanted);

    // The way blends wish and facing in equal parts before the push is added. Pushes from several
    // neighbours can add up to more than the wanted speed, so the sum is cut back to it.
    const Vec3 result = (wanted + object.GetCurrentForward() * speed).Normalized() * speed + push;
    object.SetCalculatedSpeed(result.SquaredLength() > speed * speed ? result.Normalized() * speed : result);
}

/// A neighbour pushes with the full speed when the bodies touch, and not at all from the clearance on.
Vec3 SteerBehaviourController::Push(const ISteerObject& object, float speed) const {
    constexpr float Clearance = 2;
    const Vec3 feet = object.GetFeetPos();
    const float radius = object.GetRadius(), height = object.GetHeight();
    Vec3 push;
    for (const Walker& other : walkers_) {
        const Vec3 away = Horizontal(feet - other.feet);
        const float touching = radius + other.radius, reach = touching + Clearance;
        if (away.SquaredLength() >= reach * reach || other.object == &object) continue;
        if (std::abs(feet.y - other.feet.y) > height || object.IsIgnore(*other.object)) continue;
        // With radii of 0.5 each, touching is 1 and reach 3; at distance 2 the factor is 1 - (2 -
        // 1) / 2, half the speed.
        push += away.Normalized() * (speed * (1 - (away.Length() - touching) / Clearance));
    }
    return push;
}

} // namespace Engine
