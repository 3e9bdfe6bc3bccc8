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
    /// The piece is seen again, and has yet to touch the ground.
    void Restore();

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
    /// The pieces come together again.
    void Reborn() override;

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
    struct Place {
        base::Ref<engine::Rigidbody> body;
        base::Vec3 position;
        base::Quat rotation;
    };
    struct Trail {
        base::Ref<engine::ParticleSystem> system;
        bool loop;
    };

    void OnAdded() override;
    void Step() override;
    void OnDie() override;
    bool SortsWithUI() const override { return false; }
    base::Vec3 GetRandomForce(base::Vec3 force) const;

    // As the template has them.
    std::vector<Place> places_;
    std::vector<Trail> trails_;
};
