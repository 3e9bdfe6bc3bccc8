#pragma once

#include "base/Math.h"

namespace engine {
class Node;
}
class EffectObject;

/// An effect that a magic object shows and ends. It may also end by itself.
class MagicEffect {
public:
    /// Null when the effect manager makes none.
    EffectObject* Creat(int effectID, base::Vec3 position, base::Vec3 eulerAngles = {});
    /// Takes over one that was made elsewhere.
    EffectObject* Hold(int uniqueID);
    EffectObject* Get() const;
    engine::Node* Trans() const;
    /// Zero without an effect.
    base::Vec3 Position() const;
    void EnableEffect(bool enable) const;
    /// With its ending, or at once.
    void End(bool fade);

    // For those that nobody holds.
    static void Play(int effectID, base::Vec3 position, base::Vec3 eulerAngles = {});
    /// Standing on a surface.
    static void PlayOn(int effectID, base::Vec3 position, base::Vec3 normal);
    static void PlaySound(int soundID, base::Vec3 position);

private:
    int uniqueID_ = -1;
};
