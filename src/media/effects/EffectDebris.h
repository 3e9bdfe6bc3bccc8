#pragma once

#include "media/effects/EffectBodies.h"
#include "media/effects/EffectFadeObjects.h"
#include "resources/tables/RangeValue.h"

namespace engine {
class Rigidbody;
}

/// A piece of debris. Its trails end when it first touches the ground.
class EffectPiece final : public EffectFadeColor {
public:
    std::vector<base::Ref<engine::ParticleSystem>> particles;

    template<class V>
    void Fields(V& v) {
        EffectFadeColor::Fields(v);
        v("particles", particles);
    }

private:
    void OnCollisionEnter(const engine::Collision& collision) override;
    bool collideWithGround = false;
};

/// Something that breaks into pieces, which fly, and fade out when its time is up.
class EffectRigibodyPiece final : public EffectParticle {
public:
    /// Pushes each piece roughly that way, and sets it spinning.
    void AddForce(base::Vec3 force);

    List<engine::Rigidbody> rigidbodys;
    List<EffectPiece> pieces;
    RangeValue forceRandomRange{0.5f, 1.5f}, angleForceRandomRange{0, 10};
    float spreadStength = 1; // of the push against the spread upward
    float fadeTime = 4;

    template<class V>
    void Fields(V& v) {
        EffectParticle::Fields(v);
        v("rigidbodys", rigidbodys);
        v("pieces", pieces);
        v("forceRandomRange", forceRandomRange);
        v("angleForceRandomRange", angleForceRandomRange);
        v("spreadStength", spreadStength);
        v("fadeTime", fadeTime);
    }

private:
    void Step() override;
    void OnDie() override;
    bool SortsWithUI() const override { return false; }
    base::Vec3 GetRandomForce(base::Vec3 force) const;
};
