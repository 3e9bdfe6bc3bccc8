#pragma once

#include "world/battle/RoleBattle.h"

namespace Utils {
class Timer;
}

/// How a player takes harm, and the death of the main player up to the panel that offers the revival.
class PlayerBattle : public RoleBattle {
public:
    /// The material in which he flashes when he is hit, and with him what he sits in.
    static constexpr int HitFlash = 594649625;

    using RoleBattle::Die;

    void Hurt(HarmInfo& harmInfo) override;
    void HurtBehaviour(HitType hitType, float hDis, float vDis, base::Vec3 sourceDirection) override;
    void Die() override;
    void DieBehavior() override;
    /// Counts one more revival.
    void ReliveCount() { ++m_ReliveCount; }
    /// Opens the panel that offers a revival.
    void ShowDeadUI() const;

protected:
    void OnReset() override { m_ReliveCount = 0; }
    void OnScene(const MapInfo& mapData, int type) override;

private:
    float Luck() const override;

    int m_ReliveCount = 0; // in this scene
    std::shared_ptr<Utils::Timer> panel_;
};
