#pragma once

#include "base/Delegate.h"
#include "common/nodes/TransformObject.h"
#include "common/objects/EventHubs.h"
#include "common/objects/LogicScriptBase.h"
#include "common/objects/ObjectInterfaces.h"
#include "common/objects/Switcher.h"

#include <limits>
#include <optional>

namespace engine {
class AudioListener;
class Camera;
enum class CameraClear;
class TweenChain;
} // namespace engine
namespace Com::GameAction {
class ActionController;
}
namespace Engine {
class TransContainer;
}

namespace Engine::Camera {

class CameraComponent;
class CameraStateM;
class CamAirEffect; // these in RigComponents.h
class CamAngleRotate;
class CamBoatEffect;
class CamCheckCollider;
class CamDistance;
class CamListenerReverb;
class CamSmoothDis;
class CamSmoothFollow;
class CamSmoothFOV;
class CamThirdListener;
class CamTransEffect;
class CamZoom;
class CamBloom; // these in render/effects/CamPostEffects.h
class CamDarkBorder;
class CamDOF;
class CamRadialBlur;
class CamPointMove;
class CamShake;

/// Which state the camera returns to: none, following, free, or what the player has chosen of the last two.
enum class CAMERA_MOD { NONE = 0, AUTO = 1, FREE = 2, MULTI = 3 };
enum class CAMERA_STATE {
    IDLE = 0,
    FOLLOW_ONE = 1,
    FOLLOW = 2,
    FOLLOW_TWO = 3,
    FREE_CONTROL = 4,
    POINT_MOVE = 5,
    ANIMATION = 6,
    LOOK_TARGET = 7
};

/// The values of the lens.
struct CameraProperty {
    static constexpr float Unlimited = std::numeric_limits<float>::max();

    float near = 0, fov = 0;
    float far = 0;                 // as asked for: before the factor and the limit
    float farQuality = 1;          // the factor
    bool inTempFar = false;        // a far plane of a short while is in force
    float farMax = Unlimited;      // the limit
    float orignMaxFar = Unlimited; // the limit to come back to after it was lifted
};

/// The one camera of the world. It hangs in a chain of nodes, each moved by somebody else:
///
///     Rig        follows the target and turns          the states
///     Pivot      the distance from it                  CamDistance
///     Effect     sways                                 CamTransEffect
///     Waggle     in front of walls                     CamCheckCollider
///     CamFather  flights and animations                CamPointMove
///     the camera shakes                                CamShake
///
/// Asking for the state that it is in changes nothing but the state's targets.
class GameCamera final : public base::Tracked,
                         public Common::LogicScriptBase,
                         public Common::IInterfaceObject,
                         public Common::IHumanBoneObject,
                         public Common::ITransformObject {
    using Vec3 = base::Vec3;
    using Quat = base::Quat;
    using Node = engine::Node;
    using CameraTarget = base::Ref<Common::ICameraTarget>;
    using CallBack = base::Delegate<void()>;
    using Flight = std::shared_ptr<engine::TweenChain>;

public:
    /// How steeply it looks down on the player when he arrives. Several steps of an arrival place it, and it would jump
    /// between them if they didn't agree.
    static constexpr float ArrivalPitch = 30;

    GameCamera();
    ~GameCamera() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// Builds the rig around the camera; without one it makes its own.
    void InitCamera(engine::Camera* camera = nullptr);
    /// After InitCamera: the components and the states.
    void Init() override;
    void Tick(float delta) override;
    void Release() override;
    /// Only kept.
    void Enable(bool on) { m_Enable = on; }

    // Modes and states.
    void SetCameraMod(CAMERA_MOD mod, bool apply);
    CAMERA_MOD GetCameraMod() const { return m_CurrentMod; }
    void ResetToDefautMod();
    /// Back to the mode, but a camera that looks at something goes on with it, and MULTI keeps its state.
    void ResetToCurrentMod();
    /// Back to the mode, unless a film or a story has taken the camera meanwhile.
    void GiveBack();
    /// Films move it with an animated object; stories show what is in front of a place.
    bool IsTaken() const;
    // The player's choice; only in the mode MULTI.
    void StartFreeSetting() { StartSetting(CAMERA_STATE::FREE_CONTROL); }
    /// Keeps the angle of the free view, unless the map then asks for another.
    void StartFollowOneSetting();
    void StartIdle() { ChangeState(CAMERA_STATE::IDLE); }
    void StartFollowOne(CameraTarget target);
    void StartLookAt(CameraTarget target, Vec3 offset);
    void SetLookTargetOffset(Vec3 offset);
    void StartFolowTwo(CameraTarget a, CameraTarget b);
    /// Goes with the point "Camera001" of an animated object, turned by `euler`.
    void StartAnimation(Node& obj, Vec3 position, Vec3 angle, Vec3 euler = {0, -90, 0});
    void PlayCamAnimation(const std::string& name, float fov, float far = 0);
    /// Leaves its mode and stands still, for the stage of that instance id, which places it until Return. Another stage
    /// may take it over, with the lens of before both. Harmless when repeated.
    void Take(int stage);
    /// Does again what it did before Take, with the lens of then, also behind a screen, a film or a story. Nothing
    /// happens when another stage has taken it since.
    void Return(int stage);
    bool IsWithOther(int stage) const { return m_Loan && m_Loan->stage != stage; }
    /// Stands still there, without a mode, until StartRecover or a new mode.
    void FrozenCamera(Vec3 position, Vec3 angle);
    /// Puts the rig there; one that shows a story's shot gets there after it.
    void StandAt(Vec3 position, Vec3 angle);
    bool IsFrozen() const { return m_Frost.has_value(); }
    /// Looks from there until EndShot. Whoever sends the camera back to its mode before that brings it back here.
    void ShowShot(Vec3 position, Vec3 angle);
    /// The story flies on from there. The flight shows, until the next shot.
    void LeaveShot();
    /// Back to the mode, and without one to where it stood if it follows somebody.
    void EndShot();
    bool IsInState(CAMERA_STATE state) const;
    bool IsFreeState() const { return IsInState(CAMERA_STATE::FREE_CONTROL); }
    bool IsFollowState() const { return IsInState(CAMERA_STATE::FOLLOW); }
    /// By the player's settings, on a map of the server; a frozen camera gets that view afterwards.
    bool IsViewLocked() const {
        return ModeAfterwards() == CAMERA_MOD::MULTI && m_SettingState == CAMERA_STATE::FOLLOW;
    }

    // The free camera, see CamStateFree.
    void SetRotateSensitivity(float android, float iphone);
    void SetRotateSmoothSensitivity(float smooth, float smoothMaxTime);
    void SetCameraVerticalAngle();
    void EnabledFreeControl(bool enabled);
    void StartRecover();
    void StartFollowBack();
    void StopFollowBack();

    // The following camera. At once with a time of 0.
    void SetLookDis(Vec3 dis, float time);
    Vec3 GetLookDis() const;
    void SetLookAngle(Vec3 angle, float time);
    /// As at the start of a map, where nobody has asked for either yet.
    void ForgetView();
    /// Stands still, without a mode, and nothing of the map is left on it.
    void LeaveMap();

    // Flights along configured paths, see CameraFlights. Null when nothing starts.
    Flight StartMoveAnimator(int id, CallBack onFirst, CallBack onEnd);
    Flight StartMoveAnimatorRelative(int id, Node* baseTran, CallBack onFirst, CallBack onEnd);
    Flight StartMoveAnimatorSmooth(int id, CallBack onFirst, CallBack onEnd, bool insertCameraTrans);

    // The rig, in the world.
    void SetTarget(CameraTarget target) { m_Target = target; }
    Common::ICameraTarget* Target() const { return m_Target.Get(); }
    void ResetPosToTarget();
    Vec3 GetRigPosition() const { return m_CameraRig->Position(); }
    void SetRigPosition(Vec3 position) { m_CameraRig->SetPosition(position); }
    Vec3 GetRigAngle() const { return m_CameraRig->EulerAngles(); }
    void SetRigAngle(Vec3 degrees) { SetRigRotation(Quat::Euler(degrees)); }
    Quat GetRigRotation() const { return m_CameraRig->Rotation(); }
    void SetRigRotation(Quat rotation);
    Vec3 GetCameraAngle() const { return m_CameraTrans->EulerAngles(); }
    void FatherLookAt(const Node& target);
    void SetFatherRotation(Quat rotation);
    /// Back into the chain, after a flight or an animation.
    void ResetCameraFatherTrans();

    // The pivot, in the axes of the rig.
    /// Held within the limits.
    void SetDistance(Vec3 distance);
    void SetPivotRestrict(Vec3 min, Vec3 max) { m_CamPivotRestrictMin = min, m_CamPivotRestrictMax = max; }
    void SetPivotRestrict(float zMin, float zMax) { SetPivotRestrict({0, 0, zMin}, {0, 0, zMax}); }
    void SetPivotNoRestrict() {
        SetPivotRestrict(Vec3::One * -CameraProperty::Unlimited, Vec3::One * CameraProperty::Unlimited);
    }
    void RevertRestrict() { SetPivotRestrict(0, 0); }
    Vec3 PivotRestrictMin() const { return m_CamPivotRestrictMin; }
    Vec3 PivotRestrictMax() const { return m_CamPivotRestrictMax; }

    // The lens.
    float GetFov() const;
    float GetNear() const;
    float GetFar() const;
    /// As it was asked for; what SetFar takes.
    float GetOrignFar() const { return m_CurrentProperty.far; }
    void SetFov(float fov);
    void SetNear(float near);
    /// 300 at least; the factor of the quality and the limit then make the plane of it.
    void SetFar(float far);
    void SetNearFar(float near, float far) { SetNear(near), SetFar(far); }
    void SetFarQuality(float quality);
    /// Below 0 for no limit.
    void SetMaxFar(float maxFar);
    void CancleMaxFarTemp();
    void RecoverMaxFarTemp();
    /// Until RecoverFar, while the world is hidden; touches don't turn the camera meanwhile.
    void SetFarTemp(float far);
    void RecoverFar();
    void ApplyOrignProperty();
    /// Whether the point is in front of the camera and not beside or above the screen. Below it counts as seen.
    bool IsVisiblePosition(Vec3 point) const;

    // The camera that draws the sky first, and turns with this one.
    void SetSkyCamera(engine::Camera* camera);
    void SetSkyCameraFarTemp(float far);
    void RecoverSkyCameraFar() { SetSkyCameraFarTemp(150); }
    void SetSkyCameraRoltation(Quat rotation);
    void UpdateSkyCameraToFather();

    /// 0 has no shakes and no effects over the picture, 1 no bloom and no depth of field.
    void SetCameraQuality(int quality);
    /// The camera draws a picture of the depths while anybody asks for it.
    Common::SwitcherBoolOr& GetDepthSwicher() { return m_DepthSwicher; }

    /// One that is playing is not begun anew.
    void PlayMainAction(int action);
    void StopMainAction();
    void StopAllAction();
    Com::GameAction::ActionController& ActionPlayer() const { return base::Deref(m_ActionPlayer); }

    CamDistance& DisController() const { return *m_DisController; }
    CamTransEffect& TransEffect() const { return *m_TransEffect; }
    CamSmoothFollow& SmoothFollow() const { return *m_SmoothFollow; }
    CamThirdListener& ThirdListener() const { return *m_ThirdListener; }
    CamSmoothDis& SmoothDis() const { return *m_SmoothDis; }
    CamAngleRotate& AngleRotate() const { return *m_AngleRotate; }
    CamCheckCollider& CheckCollider() const { return *m_CheckCollider; }
    CamPointMove& PointMove() const { return *m_PointMove; }
    CamShake& Shake() const { return *m_Shake; }
    CamZoom& Zoom() const { return *m_Zoom; }
    CamDarkBorder& DarkBorder() const { return *m_DarkBorder; }
    CamDOF& DOF() const { return *m_Dof; }
    CamBloom& Bloom() const { return *m_Bloom; }
    CamRadialBlur& RadialBlur() const { return *m_RadialBlur; }
    CamSmoothFOV& SmoothFov() const { return *m_SmoothFov; }
    CamBoatEffect& BoatEffect() const { return *m_BoatEffect; }
    CamAirEffect& AirEffect() const { return *m_AirEffect; }
    CamListenerReverb& ListenerReverb() const { return *m_ListenerReverb; }
    CameraStateM& States() const { return base::Deref(m_Sate); }

    Node* CameraRig() const { return m_CameraRig.Get(); }
    Node* CameraPivot() const { return m_CameraPivot.Get(); }
    Node* CameraEffectTrans() const { return m_CameraTransEffect.Get(); }
    Node* CameraWaggle() const { return m_CameraWaggle.Get(); }
    Node* CameraFatherTrans() const { return m_CameraFatherTrans.Get(); }
    Node* CameraTrans() const { return m_CameraTrans.Get(); }
    engine::Camera* EngineCamera() const { return m_Camera.Get(); }
    engine::AudioListener* Listener() const { return m_Listener.Get(); }

    Node* GetTrans() const override { return CameraTrans(); }
    /// "CamFather", for every point.
    Common::ITransformObject* GetEffectTrans(CHILD_EFFECT_POINT pointType) override;
    /// Its body never changes.
    Common::HunanBoneEventSender& BoneEvent() override { return boneEvent_; }

private:
    /// What the camera does while nobody has taken it.
    struct View {
        CAMERA_MOD mod;
        Vec3 position, distance; // for one that stood still without a mode
        Quat rotation;
        CameraTarget looked, framed[2];
        Vec3 lookOffset;
    };
    struct Loan {
        View view;
        float fov, far;
        int stage; // that has taken it last
    };

    template<class T>
    T* AddComponent(bool startActive);
    LogicScriptBase* InterfacePart(std::size_t index) override;
    void ChangeState(CAMERA_STATE state);
    void StartSetting(CAMERA_STATE state);
    CAMERA_MOD ModeAfterwards() const { return m_Frost ? m_Frost->mod : m_CurrentMod; }
    /// What a camera that isn't frozen does now, and a frozen one afterwards.
    View PresentView() const;
    void Show(const View& view);
    void TakeShot();
    void ApplyFar(float far);
    void OnDepthEnable(bool enable);

    CameraProperty m_OrignProperty, m_CurrentProperty;
    std::unique_ptr<Com::GameAction::ActionController> m_ActionPlayer;
    int m_CurrentPlayID = 0;
    base::Ref<Node> m_CameraRig, m_CameraPivot, m_CameraTransEffect, m_CameraWaggle, m_CameraFatherTrans, m_CameraTrans;
    base::Ref<engine::Camera> m_Camera, m_SkyCamera;
    base::Ref<engine::AudioListener> m_Listener;
    CameraTarget m_Target;
    std::unique_ptr<TransContainer> m_CameraTransObj;
    Common::HunanBoneEventSender boneEvent_;
    Vec3 m_CamPivotRestrictMin, m_CamPivotRestrictMax;
    bool m_Enable = true;
    CAMERA_MOD m_CurrentMod = CAMERA_MOD::NONE;
    std::optional<engine::CameraClear> m_OrignClear;  // while there is a sky camera
    CAMERA_STATE m_SettingState = CAMERA_STATE::IDLE; // what MULTI returns to
    std::optional<View> m_Frost;                      // that of before, while it is frozen
    std::optional<Loan> m_Loan;                       // the same while a stage has it
    struct Shot {
        Vec3 position, angle;
        Vec3 oldPosition; // of the rig before
        Quat oldRotation;
        bool isLeft = false;
    };
    std::optional<Shot> m_Shot;
    Common::SwitcherBoolOr m_DepthSwicher;

    std::vector<std::unique_ptr<CameraComponent>> m_Components; // in the order of their ticks
    CamDistance* m_DisController = nullptr;
    CamTransEffect* m_TransEffect = nullptr;
    CamSmoothFollow* m_SmoothFollow = nullptr;
    CamThirdListener* m_ThirdListener = nullptr;
    CamSmoothDis* m_SmoothDis = nullptr;
    CamAngleRotate* m_AngleRotate = nullptr;
    CamCheckCollider* m_CheckCollider = nullptr;
    CamPointMove* m_PointMove = nullptr;
    CamShake* m_Shake = nullptr;
    CamZoom* m_Zoom = nullptr;
    CamDarkBorder* m_DarkBorder = nullptr;
    CamDOF* m_Dof = nullptr;
    CamBloom* m_Bloom = nullptr;
    CamRadialBlur* m_RadialBlur = nullptr;
    CamSmoothFOV* m_SmoothFov = nullptr;
    CamBoatEffect* m_BoatEffect = nullptr;
    CamAirEffect* m_AirEffect = nullptr;
    CamListenerReverb* m_ListenerReverb = nullptr;
    std::unique_ptr<CameraStateM> m_Sate;
};

} // namespace Engine::Camera
