#pragma once

#include "engine/core/Component.h"

#include <memory>

class TimeActionBase;

/// Takes a corpse away: lets its node sink into the ground, and hands it back to the world's lender of nodes.
class BodyDispear final : public engine::Component {
public:
    /// How the body goes. The kinds without an action of their own remove it in the next frame.
    enum class DESTROY_TYPE { NONE = 1, MOVE_DOWN = 2, EFFECT = 3, DISSOLVE = 4, KEEP = 5 };

    BodyDispear();
    ~BodyDispear() override;

    DESTROY_TYPE destroyType = DESTROY_TYPE::NONE;

    /// Starts the sinking.
    void Init();
    void DestroyMe();

private:
    void OnFrame() override;
    std::unique_ptr<TimeActionBase> GetDestroyBev(DESTROY_TYPE type) const;

    std::unique_ptr<TimeActionBase> destroyBev;
};
