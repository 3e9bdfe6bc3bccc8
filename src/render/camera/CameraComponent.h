#pragma once

#include "base/Delegate.h"
#include "base/Math.h"
#include "common/pools/IPoolObject.h"

namespace Engine::Camera {

class GameCamera;

/// One side of the game camera's behaviour. The camera ticks those that are active.
class CameraComponent : public base::Tracked {
public:
    virtual ~CameraComponent() = default;

    virtual void InitController(GameCamera& controller) { m_Controller = &controller; }
    virtual void Init() {}
    virtual void Release() {}
    /// The lowest camera quality that has it switched on.
    virtual int GetQualityLevel() const { return 0; }

    void Tick(float delta) {
        if (m_Active) OnTick(delta);
    }
    void Active();
    void DeActive();
    bool IsActive() const { return m_Active; }
    /// The rig has got its engine camera.
    void CameraCreat() { OnCameraCreat(); }
    /// The switch of the quality setting. It doesn't stop the ticks: each component decides what it means.
    void EnableComponent(bool enable);
    bool ComEnable() const { return m_ComponentEnable; }

protected:
    virtual void OnTick(float /*delta*/) {}
    virtual void OnActive() {}
    virtual void OnDeactive() {}
    virtual void OnCameraCreat() {}
    virtual void OnComEnable(bool /*enable*/) {}

    GameCamera* m_Controller = nullptr;

private:
    bool m_Active = false;
    bool m_ComponentEnable = true;
};

/// One party's share of an offset that several parties move.
class VectorInstance final : public Common::IPoolObject {
public:
    base::Delegate<void(base::Vec3 current, base::Vec3 old)> OnDisChange;
    bool ForceSet = false; // reports also a value that is the same

    base::Vec3 CurrentDis() const { return m_Dis; }
    void SetVec(base::Vec3 v);

    void Spwan() override { m_Dis = {}; }
    void Recycle() override { *this = {}; }
    void Release() override { Recycle(); }

private:
    base::Vec3 m_Dis;
};

/// The shares of one offset.
class VectorSum {
public:
    /// Gets the sum whenever a share is set.
    explicit VectorSum(base::Delegate<void(base::Vec3)> apply) : apply_(std::move(apply)) {}

    VectorInstance* Creat();
    /// Clears the pointer, unless the share is another sum's. The offset moves with the next change.
    void Destroy(VectorInstance*& ins);
    void Clear() { shares_.clear(); }

private:
    void OnChange(base::Vec3 current, base::Vec3 old);

    base::Delegate<void(base::Vec3)> apply_;
    std::vector<std::unique_ptr<VectorInstance>> shares_;
};

} // namespace Engine::Camera
