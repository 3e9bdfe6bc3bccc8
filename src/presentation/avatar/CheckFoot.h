#pragma once

#include "base/Delegate.h"
#include "engine/core/Node.h"

#include <span>

namespace Engine {

/// Looks for the ground under each foot when the animation puts it down, once in each cycle.
class CheckFoot {
public:
    using Feet = std::span<const base::Ref<engine::Node>>;
    using Times = std::span<const float>;

    base::Delegate<void(base::Vec3 pos, engine::Node& ground)> OnHitGround;

    /// Begins a cycle, too.
    void SetFootTrans(Feet right, Feet left);
    /// For each foot the progress at which it lands.
    void SetFootPoint(Times right, Times left);
    /// Begins a cycle.
    void Reset();
    void UpdateProgress(float progress);
    void Release();

private:
    struct Side {
        std::vector<base::Ref<engine::Node>> feet;
        std::vector<float> times;
        std::vector<bool> touched; // for each foot
    };
    void CheckGround(const engine::Node* foot) const;

    std::array<Side, 2> sides_; // right, left
};

} // namespace Engine
