#pragma once

#include "presentation/objects/BodyLoader.h"
#include "presentation/objects/CsLogicObj.h"
#include "render/materials/ParticleController.h"

namespace Engine::Scene::CsObject {

/// The particles of a weather effect, which deletes it.
class CsWeatherObj : public CsLogicObj, public Common::ITickObject {
public:
    base::Life Life() const override { return Tracked::Life(); }

    void Spwan() override;
    void Recycle() override;
    void Release() override;
    void Tick(float delta) override;
    void SetModelID(int id) override { m_ModelID = id; }
    void UpdateAppearance(std::uint32_t unique_id) override;

    using CsLogicObj::Die;
    /// Emits no more, and counts as dead after so many seconds.
    void Die(float time);
    bool IsDead() const { return m_IsDead; }

protected:
    void OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) override;

    ParticleController m_ParticleController;

private:
    int m_ModelID = 0;
    bool m_IsDie = false, m_IsDead = false;
    float timeLeft_ = 0;
    BodyLoader m_Loader{{this, &CsWeatherObj::SetBody}};
};

class CsRain final : public CsWeatherObj {
public:
    void Spwan() override;
    void Tick(float delta) override;

    /// A factor for the particles of its model.
    void SetRainAmount(float amount);
    /// The offset goes along the other's right axis, up, and along the level part of its forward axis.
    void SetFollowTrans(Common::ITransformObject* followTrans, base::Vec3 offset);

private:
    void OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) override;
    void UpdateFollow();

    float m_Amount = 1;
    base::Ref<Common::ITransformObject> m_FollowTrans;
    base::Vec3 m_FollowOffset;
};

} // namespace Engine::Scene::CsObject
