#pragma once

#include "common/objects/StateMachine.h"
#include "render/camera/CamPointMove.h"
#include "render/camera/GameCamera.h"

namespace engine {
class Animation;
}

namespace Engine::Camera {

class CamStateAnimation;
class CamStateFollowTwo;
class CamStateFree;
class CamStateLookTarget;
class CamStatePointMove;

/// Lets one state at a time steer the rig. It has none until the camera gets a mode.
class CameraStateM final : public Com::State::StateMachine {
public:
    explicit CameraStateM(GameCamera& camera) : m_Camera(camera) {}

    void Init() override;

    GameCamera& GetCamera() const { return m_Camera; }
    CamStatePointMove& PointMoveState() const;
    CamStateAnimation& AnimationState() const;
    CamStateFollowTwo& FollowTwoState() const;
    CamStateLookTarget& LookTargetState() const;
    CamStateFree& FreeControl() const;

private:
    bool IsSwitchable(int current, int target) override { return current != target; }
    template<class T>
    void Add();
    template<class T>
    T& Get(CAMERA_STATE type) const;

    GameCamera& m_Camera;
};

/// A state switches on the components that it needs, and off again when it ends. It lasts until another is asked for.
class CameraState : public Com::State::SateBaseT<CameraStateM> {
public:
    int GetStateType() const final { return static_cast<int>(type_); }
    void Init() override {}
    void Tick(float /*deltaTime*/) override {}
    int CheckTransition() override { return Com::State::INVALID_STATE; }

protected:
    CameraState(CameraStateM& machine, CAMERA_STATE type) : SateBaseT(&machine), type_(type) {}

    GameCamera& Cam() const { return base::Deref(m_Controller).GetCamera(); }

private:
    CAMERA_STATE type_;
};

class CamStateIdle final : public CameraState {
public:
    explicit CamStateIdle(CameraStateM& machine) : CameraState(machine, CAMERA_STATE::IDLE) {}

    void Enter() override;
    void Exit() override;
};

/// Follows the camera's target, from the distance and the angle that the level asks for.
class CamStateFollowOne : public CameraState {
public:
    explicit CamStateFollowOne(CameraStateM& machine, CAMERA_STATE type = CAMERA_STATE::FOLLOW_ONE)
        : CameraState(machine, type) {}

    void Enter() override;
    void Exit() override;
};

/// Follows the camera's target on the maps of the server, with their fog.
class CamStateFollow final : public CamStateFollowOne {
public:
    explicit CamStateFollow(CameraStateM& machine) : CamStateFollowOne(machine, CAMERA_STATE::FOLLOW) {}

    void Enter() override;
    void Exit() override;
};

/// Keeps two targets in the picture.
class CamStateFollowTwo final : public CameraState {
public:
    explicit CamStateFollowTwo(CameraStateM& machine) : CameraState(machine, CAMERA_STATE::FOLLOW_TWO) {}

    void SetTarget(base::Ref<Common::ICameraTarget> a, base::Ref<Common::ICameraTarget> b) {
        m_TargetA = a, m_TargetB = b;
    }
    const base::Ref<Common::ICameraTarget>& TargetA() const { return m_TargetA; }
    const base::Ref<Common::ICameraTarget>& TargetB() const { return m_TargetB; }
    void Enter() override;
    void Tick(float deltaTime) override;
    void Exit() override;

private:
    /// Steps back far enough, and gives the point between the two.
    base::Vec3 Frame();

    base::Ref<Common::ICameraTarget> m_TargetA, m_TargetB;
    base::Vec3 m_Speed;
};

/// Follows the camera's target while it looks at another.
class CamStateLookTarget final : public CameraState {
public:
    explicit CamStateLookTarget(CameraStateM& machine) : CameraState(machine, CAMERA_STATE::LOOK_TARGET) {}

    void SetLookTarget(base::Ref<Common::ICameraTarget> target) { m_Tartet = target; }
    void SetOffset(base::Vec3 offset) { m_Offset = offset; }
    const base::Ref<Common::ICameraTarget>& Target() const { return m_Tartet; }
    base::Vec3 Offset() const { return m_Offset; }
    void Enter() override;
    void Tick(float deltaTime) override;
    void Exit() override;

private:
    base::Vec3 m_Offset;
    base::Ref<Common::ICameraTarget> m_Tartet;
};

/// Takes the camera out of its rig and moves it with the points of an animated object.
class CamStateAnimation final : public CameraState {
public:
    explicit CamStateAnimation(CameraStateM& machine) : CameraState(machine, CAMERA_STATE::ANIMATION) {}

    void SetObj(engine::Node& obj, base::Vec3 position, base::Vec3 rotation, base::Vec3 euler);
    void Play(const std::string& clip, float fov);
    /// Its object is there.
    bool IsShown() const { return _transform || _target; }
    /// The lens that comes back at the end of the film.
    void SetOldLens(float fov, float far) { oldFov = fov, oldFar = far; }
    void Enter() override;
    void Tick(float deltaTime) override;
    void Exit() override;

private:
    float oldFov = 0, oldFar = 0;
    base::Ref<engine::Node> _transform, _target; // where the camera is, and what it looks at
    base::Ref<engine::Animation> _animation;
    base::Vec3 _CameraEuler;
};

/// Flights as a state of their own, which gives way to the default state when none runs.
class CamStatePointMove final : public base::Tracked, public CameraState, public CameraFlights {
public:
    explicit CamStatePointMove(CameraStateM& machine) : CameraState(machine, CAMERA_STATE::POINT_MOVE) {}

    base::Life Life() const override { return Tracked::Life(); }
    void Enter() override;
    void Exit() override;
    int CheckTransition() override;

private:
    GameCamera& Rig() const override { return Cam(); }
    void HandleEnd() override;
};

} // namespace Engine::Camera
