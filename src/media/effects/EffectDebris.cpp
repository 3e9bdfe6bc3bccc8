/*
 * Throws the pieces of a broken object about, ends their trails, fades them out and can put them
 * together again. OnAdded records where each body stands and which particle systems loop; Reborn
 * reads these records back, so they must be taken before anything moves. Step lets the effect die
 * at lifeTime and destroys it once timeCount reaches fadeTime, while OnDie gives the pieces that
 * same fadeTime.
 */
#include "media/effects/EffectDebris.h"

#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Particles.h"

using base::Random;
using base::Vec3;

namespace {

void EndParticles(const std::vector<base::Ref<engine::ParticleSystem>>& particles) {
    for (const auto& system : particles)
        if (system) system->loop = system->emitting = false;
}

} // namespace

void EffectPiece::OnCollisionEnter(const engine::Collision& collision) {
    // The layer is tested first, so hitting anything else leaves the flag alone, and the exchange
    // lets only the first touch of the ground through.
    if (collision.GetNode()->Layer() == static_cast<int>(engine::Layer::Ground) &&
        !std::exchange(collideWithGround, true))
        EndParticles(particles);
}

void EffectPiece::Restore() {
    collideWithGround = false;
    fade.FadeIn(shown, shown, 0);
    // Called by hand because OnFrame is what passes the value of the fade on to the material.
    OnFrame();
}

void EffectRigibodyPiece::OnAdded() {
    Each(rigidbodys, [this](engine::Rigidbody& body) {
        places_.push_back({&body, body.GetNode()->LocalPosition(), body.GetNode()->LocalRotation()});
    });
    const auto remember = [this](engine::ParticleSystem& system) { trails_.push_back({&system, system.loop}); };
    Each(particles, remember);
    // EndParticles clears loop on the trails of pieces too, so theirs are remembered as well.
    Each(pieces, [&](EffectPiece& piece) { Each(piece.particles, remember); });
}

void EffectRigibodyPiece::Reborn() {
    EffectParticle::Reborn();
    for (const auto& [body, position, rotation] : places_) {
        if (!body) continue;
        const bool isEnabled = body->IsEnabled();
        body->SetEnabled(false); // which takes its speed
        body->GetNode()->SetLocalPosition(position);
        body->GetNode()->SetLocalRotation(rotation);
        body->SetEnabled(isEnabled);
    }
    for (const auto& [system, loops] : trails_) {
        if (!system) continue;
        system->loop = loops;
        system->emitting = true;
    }
    Each(pieces, [](EffectPiece& piece) { piece.Restore(); });
}

Vec3 EffectRigibodyPiece::GetRandomForce(Vec3 force) const {
    constexpr float Spread = 30; // degrees
    const float pitch = Random::Range(-Spread, Spread), roll = Random::Range(-Spread, Spread);
    // The sum only gives the direction. A force 10 long with a random factor of 1.5 comes out 15
    // long, whatever the tilt.
    const Vec3 direction = force.Normalized() * spreadStength + base::Quat::Euler(pitch, 0, roll) * Vec3::Up;
    return direction.Normalized() * (force.Length() * forceRandomRange.GetRandomValue());
}

void EffectRigibodyPiece::AddForce(Vec3 force) {
    constexpr Vec3 axes[] = {Vec3::Right, Vec3::Forward, Vec3::Up};
    Each(rigidbodys, [&](engine::Rigidbody& body) {
        if (body.Mass() <= 0) return;
        body.AddForce(GetRandomForce(force / body.Mass()));
        body.SetMaxAngularVelocity(1000);
        const Vec3 axis = axes[Random::Range(0, 3)];
        // Guards the division when time stands still. Mass 2 at a time scale of 0.5 gives 1, so a
        // random 6 stays a torque of 6.
        const float inertia = body.Mass() * engine::Time::Scale();
        if (inertia > 0) body.AddTorque(axis * (angleForceRandomRange.GetRandomValue() / inertia));
    });
}

void EffectRigibodyPiece::Step() {
    if (Ages() && time >= lifeTime) {
        EndParticles(particles);
        Die();
    } else if (state == State::Die && (timeCount += DeltaTime()) >= fadeTime) {
        Destroy();
    }
}

void EffectRigibodyPiece::OnDie() {
    EffectParticle::OnDie();
    Each(pieces, [this](EffectPiece& piece) {
        // Set first, since FadeOut reads it when it starts the fade.
        piece.fadeOutTime = fadeTime;
        piece.FadeOut();
    });
}
