#pragma once

#include "engine/tween/TweenChain.h"
#include "render/camera/CameraComponent.h"
#include "render/paths/GoPath.h"

namespace Engine::Camera {

/// Flies the node "CamFather" along paths. Each operation gives the chain that it started, which the caller may
/// destroy; null when there is no such path, and then no callback is ever called.
class CameraFlights {
public:
    using CallBack = base::Delegate<void()>;

    engine::TweenChainPtr StartMoveAnimator(int id, CallBack onFirst, CallBack onEnd);
    /// Puts the camera in the pose of `baseTran` first.
    engine::TweenChainPtr StartMoveAnimatorRelative(int id, engine::Node* baseTran, CallBack onFirst, CallBack onEnd);
    /// Through points in the axes of `baseTran`, without turning.
    engine::TweenChainPtr StartMoveAnimatorRelativeCustom(float duration, GoSpline::Points positions,
                                                          engine::Node* baseTran, CallBack onEnd);
    /// Sends the text events of the nodes as it passes them, and on request begins where the camera is.
    engine::TweenChainPtr StartMoveAnimatorSmooth(int id, CallBack onFirst, CallBack onEnd, bool insertCameraTrans);
    /// From where the camera is, whose pose goes in front of both lists.
    engine::TweenChainPtr StartMoveAnimatorRelativeSmoothCustom(float duration, GoSpline::Points positions,
                                                                GoSpline::Rotations rotations, engine::Node* baseTran,
                                                                CallBack onEnd);

    /// The flight that was started last has neither ended nor been stopped.
    bool IsRunning() const;
    /// The flights end where they are, and nobody hears of it.
    void StopAll();

protected:
    ~CameraFlights() = default;
    /// Null unless it is on.
    engine::TweenChainPtr Newest() const;

    virtual base::Life Life() const = 0;
    virtual GameCamera& Rig() const = 0;
    /// Before the caller hears of the end.
    virtual void HandleEnd() = 0;
    /// After each step of a flight.
    virtual void OnMoved() {}
    virtual void OnDOF(base::Vec3 /*dof*/) {}

private:
    engine::Node& Father() const;
    void PlaceAt(const engine::Node& baseTran);
    engine::TweenChainPtr Build(int id, CallBack onFirst, CallBack onEnd);
    GoPath::Handler EndHandler(CallBack onEnd);
    engine::TweenChainPtr Start(engine::TweenChainPtr chain);
    void OnUpdateHandler(engine::AbstractTween& tween);
    void SendDueMessages(const engine::AbstractTween& tween);
    void SendNextMessages();
    void SendAllMessages();

    std::vector<std::weak_ptr<engine::TweenChain>> running_; // by age
    // Of the newest smooth path.
    std::weak_ptr<engine::AbstractTween> smooth_;
    std::vector<TweenMessage> tweenMessage;
    std::vector<float> nodeTimes_; // for each of them
    std::size_t sent_ = 0;
};

/// Flies beside whatever state the camera is in, but unseen while a film or a story has taken it. At the end the camera
/// is back in its rig, unless it has no mode.
class CamPointMove final : public CameraComponent, public CameraFlights {
public:
    base::Life Life() const override { return Tracked::Life(); }
    /// The flight that is on goes on unseen as long as the camera is frozen.
    void Hide() { hidden_ = Newest(); }

private:
    GameCamera& Rig() const override { return *m_Controller; }
    void HandleEnd() override;
    void OnMoved() override;
    void OnDOF(base::Vec3 dof) override;

    std::weak_ptr<engine::TweenChain> hidden_;
};

} // namespace Engine::Camera
