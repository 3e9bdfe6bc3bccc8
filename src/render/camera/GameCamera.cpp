/*
 * Runs the world's camera at the end of a chain of nodes: the rig stands and turns, the pivot
 * below it holds the distance, and the last link, the father, can be taken out for films. A mode
 * chooses the state that steers the rig. A shot, a frozen view and a loan can lie over the mode,
 * and each keeps what has to come back afterwards. ResetToDefautMod settles which of them is
 * shown, so most changes end there. States and components exist only after Init, and the nodes
 * only after InitCamera.
 */
#include "render/camera/GameCamera.h"

#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "presentation/objects/TransContainer.h"
#include "render/camera/CamPointMove.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamStateFree.h"
#include "render/camera/CameraStates.h"
#include "render/camera/RigComponents.h"
#include "render/effects/CamPostEffects.h"
#include "world/actions/ActionController.h"

using base::Quat;
using base::Vec3;
using engine::Node;

namespace Engine::Camera {

namespace {

// The node ends exactly on its parent, whatever place it had in the world before.
void Hang(Node& node, Node* parent) {
    if (node.Parent() != parent) node.SetParent(parent, false);
    node.SetLocalPosition({});
    node.SetLocalRotation({});
}

} // namespace

GameCamera::GameCamera() = default;
GameCamera::~GameCamera() = default;

// Can run again with another camera: the links stay, the new camera is hung on the last one, and
// the components hear of it through CameraCreat.
void GameCamera::InitCamera(engine::Camera* camera) {
    if (!camera) {
        Node* node = Node::Create("MainCam");
        node->SetTag("MainCamera");
        camera = node->Add<engine::Camera>();
    }
    m_Camera = camera;
    m_CameraTrans = camera->GetNode();

    Node* parent = nullptr;
    for (const auto& [link, name] : {std::pair{&m_CameraRig, "Rig"},
                                     {&m_CameraPivot, "Pivot"},
                                     {&m_CameraTransEffect, "Effect"},
                                     {&m_CameraWaggle, "Waggle"},
                                     {&m_CameraFatherTrans, "CamFather"}}) {
        // Each link becomes the parent of the next: Rig, Pivot, Effect, Waggle, CamFather, and
        // then the camera. Only the rig has to be kept across scene loads, as the rest hangs below
        // it.
        if (!*link) *link = Node::Create(name, parent);
        parent = link->Get();
    }
    m_CameraRig->KeepAcrossSceneLoads();
    Hang(*m_CameraTrans, parent);
    m_CameraTransObj = std::make_unique<TransContainer>();
    m_CameraTransObj->SetTrans(parent);
    m_Listener = m_CameraTrans->Get<engine::AudioListener>();

    // Near and far come from the camera, but the field of view is 55 whatever it had. They are
    // read before ApplyOrignProperty writes to the same camera. The fresh current property also
    // drops an earlier quality, cap and temporary far.
    m_OrignProperty = {.near = camera->nearPlane, .fov = 55, .far = camera->farPlane};
    m_CurrentProperty = {};
    ApplyOrignProperty();
    for (const auto& component : m_Components) component->CameraCreat();
}

// A component gets its controller before Init, and its camera before it becomes active. Without a
// camera yet, InitCamera makes up for CameraCreat later. The returned pointer stays good when the
// list grows, because the list moves only the owning pointers.
template<class T>
T* GameCamera::AddComponent(bool startActive) {
    CameraComponent& component = *m_Components.emplace_back(std::make_unique<T>());
    component.InitController(*this);
    component.Init();
    if (m_Camera) component.CameraCreat();
    if (startActive) component.Active();
    return static_cast<T*>(&component);
}

void GameCamera::Init() {
    m_DepthSwicher.SetHandle({this, &GameCamera::OnDepthEnable});
    m_ActionPlayer = std::make_unique<Com::GameAction::ActionController>();
    m_ActionPlayer->Init();
    m_ActionPlayer->SetActor(this);

    // The order here is also the order in which Tick runs the components. Those added with false
    // wait until something switches them on, such as the Enter of a state.
    m_DisController = AddComponent<CamDistance>(false);
    m_TransEffect = AddComponent<CamTransEffect>(false);
    m_SmoothFollow = AddComponent<CamSmoothFollow>(false);
    m_ThirdListener = AddComponent<CamThirdListener>(false);
    m_SmoothDis = AddComponent<CamSmoothDis>(false);
    m_AngleRotate = AddComponent<CamAngleRotate>(false);
    m_CheckCollider = AddComponent<CamCheckCollider>(false);
    m_PointMove = AddComponent<CamPointMove>(false);
    m_Shake = AddComponent<CamShake>(true);
    m_Zoom = AddComponent<CamZoom>(true);
    m_DarkBorder = AddComponent<CamDarkBorder>(true);
    m_Dof = AddComponent<CamDOF>(true);
    m_Bloom = AddComponent<CamBloom>(true);
    m_RadialBlur = AddComponent<CamRadialBlur>(true);
    m_SmoothFov = AddComponent<CamSmoothFOV>(true);
    m_BoatEffect = AddComponent<CamBoatEffect>(true);
    m_AirEffect = AddComponent<CamAirEffect>(true);
    m_ListenerReverb = AddComponent<CamListenerReverb>(true);

    m_Sate = std::make_unique<CameraStateM>(*this);
    m_Sate->Init();
}

// The state comes before the components, so they work with what it has decided in the same frame.
// The sky camera comes last, when the father has its rotation for this frame.
void GameCamera::Tick(float delta) {
    m_ActionPlayer->Tick(delta);
    m_Sate->Tick(delta);
    for (const auto& component : m_Components) component->Tick(delta);
    UpdateSkyCameraToFather();
}

void GameCamera::Release() {
    m_ActionPlayer->Release();
    m_Sate->Release();
    for (const auto& component : m_Components) component->Release();
}

Common::LogicScriptBase* GameCamera::InterfacePart(std::size_t index) {
    return index == 0 ? m_ActionPlayer.get() : nullptr;
}
Common::ITransformObject* GameCamera::GetEffectTrans(CHILD_EFFECT_POINT /*pointType*/) {
    return m_CameraTransObj.get();
}

void GameCamera::ChangeState(CAMERA_STATE state) { States().ChangeStateImmediately(static_cast<int>(state), false); }
bool GameCamera::IsInState(CAMERA_STATE state) const {
    return States().GetCurrentStateType() == static_cast<int>(state);
}

// Choosing a mode also ends a freeze, without showing the view of before. MULTI leaves the default
// state alone, because StartSetting sets it. Without apply only the record changes, and the
// picture waits for the next reset.
void GameCamera::SetCameraMod(CAMERA_MOD mod, bool apply) {
    m_CurrentMod = mod;
    m_Frost.reset();
    if (mod == CAMERA_MOD::FREE) States().SetDefaultState(static_cast<int>(CAMERA_STATE::FREE_CONTROL));
    if (mod == CAMERA_MOD::AUTO) States().SetDefaultState(static_cast<int>(CAMERA_STATE::FOLLOW_ONE));
    if (apply) ResetToDefautMod();
}

// A shot goes before the mode, even one that has been left, until EndShot removes it. With mode
// NONE a state such as LOOK_TARGET goes on; only a film is ended.
void GameCamera::ResetToDefautMod() {
    ResetCameraFatherTrans();
    if (m_Shot) return TakeShot();
    if (m_CurrentMod == CAMERA_MOD::AUTO) ChangeState(CAMERA_STATE::FOLLOW_ONE);
    if (m_CurrentMod == CAMERA_MOD::FREE) ChangeState(CAMERA_STATE::FREE_CONTROL);
    if (m_CurrentMod == CAMERA_MOD::MULTI) ChangeState(m_SettingState);
    if (m_CurrentMod == CAMERA_MOD::NONE && IsInState(CAMERA_STATE::ANIMATION))
        StartIdle(); // the film's lens goes, too
    for (View* before : {m_Frost ? &*m_Frost : nullptr, m_Loan ? &m_Loan->view : nullptr})
        if (before && before->mod != CAMERA_MOD::NONE)
            before->looked = before->framed[0] = nullptr; // it faces and frames nobody any more
}

// A view that somebody has chosen within its mode survives; just the father goes back to its
// place. In mode AUTO, for example, LOOK_TARGET stays but FOLLOW_TWO gives way to FOLLOW_ONE.
void GameCamera::ResetToCurrentMod() {
    const bool stays = m_Frost || m_CurrentMod == CAMERA_MOD::MULTI ||
                       (m_CurrentMod == CAMERA_MOD::AUTO && IsInState(CAMERA_STATE::LOOK_TARGET));
    stays ? ResetCameraFatherTrans() : ResetToDefautMod();
}

// A film counts from the moment its object is set, and a shot no longer counts once LeaveShot has
// marked it.
bool GameCamera::IsTaken() const { return (m_Shot && !m_Shot->isLeft) || States().AnimationState().IsShown(); }

void GameCamera::GiveBack() {
    if (!IsTaken()) ResetToDefautMod();
}

void GameCamera::StartSetting(CAMERA_STATE state) {
    // Whoever chooses while the camera is frozen sees it afterwards.
    if (ModeAfterwards() != CAMERA_MOD::MULTI) return;
    // Kept even while a shot is up: the reset below then shows the shot again, and the one in
    // EndShot brings the chosen state.
    m_SettingState = state;
    States().SetDefaultState(static_cast<int>(state));
    ResetToDefautMod();
}

// Hands the angle of the free view over with a time of 0, before the state changes, so that the
// following view starts from the same direction.
void GameCamera::StartFollowOneSetting() {
    if (m_CurrentMod == CAMERA_MOD::MULTI && IsFreeState()) SetLookAngle(States().FreeControl().WantedAngle(), 0);
    StartSetting(CAMERA_STATE::FOLLOW);
}

void GameCamera::StartFollowOne(CameraTarget target) {
    // The target comes first, because Enter sets the rig onto it.
    SetTarget(target);
    ChangeState(CAMERA_STATE::FOLLOW_ONE);
}

void GameCamera::StartLookAt(CameraTarget target, Vec3 offset) {
    SetLookTargetOffset(offset);
    States().LookTargetState().SetLookTarget(target);
    ChangeState(CAMERA_STATE::LOOK_TARGET);
}

void GameCamera::SetLookTargetOffset(Vec3 offset) { States().LookTargetState().SetOffset(offset); }

void GameCamera::StartFolowTwo(CameraTarget a, CameraTarget b) {
    States().FollowTwoState().SetTarget(a, b);
    ChangeState(CAMERA_STATE::FOLLOW_TWO);
}

void GameCamera::StartAnimation(Node& obj, Vec3 position, Vec3 angle, Vec3 euler) {
    States().AnimationState().SetObj(obj, position, angle, euler);
    ChangeState(CAMERA_STATE::ANIMATION);
}

void GameCamera::PlayCamAnimation(const std::string& name, float fov, float /*far*/) {
    if (IsInState(CAMERA_STATE::ANIMATION)) States().AnimationState().Play(name, fov);
}

// Gives the view that should come back, not always the one on screen. While frozen it is the view
// from before the freeze, and during a shot the rig's place comes from the shot's record.
GameCamera::View GameCamera::PresentView() const {
    if (m_Frost) return *m_Frost;
    const auto& look = States().LookTargetState();
    const auto& frame = States().FollowTwoState();
    return {.mod = m_CurrentMod,
            .position = m_Shot ? m_Shot->oldPosition : GetRigPosition(),
            .distance = m_CameraPivot->LocalPosition(),
            .rotation = m_Shot ? m_Shot->oldRotation : GetRigRotation(),
            .looked = look.Target(),
            .framed = {frame.TargetA(), frame.TargetB()},
            .lookOffset = look.Offset()};
}

// The view is read first: SetCameraMod drops the frozen view, and the end of a state clears its
// targets.
void GameCamera::Take(int stage) {
    const View before = PresentView();
    SetCameraMod(CAMERA_MOD::NONE, false);
    StartIdle(); // first: the end of a film gives back the lens of before
    if (!m_Loan) {
        m_Loan = {before, GetFov(), GetOrignFar(), stage};
    } else if (std::exchange(m_Loan->stage, stage) != stage) {
        // The first loan keeps its view and lens, however many stages follow. If stage 3 takes the
        // camera at a field of view of 55 and sets 40, stage 7 starts with 55 again. A second Take
        // by the same stage leaves the lens alone.
        SetFov(m_Loan->fov);
        SetFar(m_Loan->far);
    }
}

// The loan is emptied at once, so a second Return does nothing.
void GameCamera::Return(int stage) {
    if (IsWithOther(stage)) return;
    const auto loan = std::exchange(m_Loan, std::nullopt);
    if (!loan) return;
    if (States().AnimationState().IsShown()) {
        // The film puts its own old lens back when it ends and would overwrite one set now, so it
        // is given the right one to put back.
        States().AnimationState().SetOldLens(loan->fov, loan->far);
    } else {
        SetFov(loan->fov);
        SetFar(loan->far);
    }
    if (ModeAfterwards() != CAMERA_MOD::NONE) return; // somebody has given it another one meanwhile
    // Still frozen, so the view waits for StartRecover to show it.
    if (m_Frost) return void(m_Frost = loan->view);
    StandAt(loan->view.position, loan->view.rotation.EulerAngles()); // a free view looks on from there
    Show(loan->view);
}

void GameCamera::FrozenCamera(Vec3 position, Vec3 angle) {
    // Freezing twice keeps the first view, because PresentView hands back the frozen one if there
    // is any. The mode is then set directly, as SetCameraMod would throw this view away.
    m_Frost = PresentView();
    m_CurrentMod = CAMERA_MOD::NONE;
    StartIdle();
    ResetCameraFatherTrans();
    m_PointMove->Hide();
    // Comes after StartIdle: the end of a following state lifts the pivot's restriction, which
    // would otherwise hold the distance away from zero.
    SetDistance({});
    SetRigPosition(position);
    SetRigAngle(angle);
    if (m_Shot) m_Shot->oldPosition = position, m_Shot->oldRotation = GetRigRotation(); // for its end
}

// A shot remembers the new place for its end. The rig itself moves at once only if neither a shot
// nor a film has the camera.
void GameCamera::StandAt(Vec3 position, Vec3 angle) {
    if (m_Shot) {
        m_Shot->oldPosition = position;
        m_Shot->oldRotation = Quat::Euler(angle);
    }
    if (IsTaken()) return;
    SetRigPosition(position);
    SetRigAngle(angle);
}

void GameCamera::ShowShot(Vec3 position, Vec3 angle) {
    // Shots in a row keep the place from before the first. With the rig at (10, 0, 10), shots A
    // and B both lead back to (10, 0, 10).
    if (!m_Shot) m_Shot = {.oldPosition = GetRigPosition(), .oldRotation = GetRigRotation()};
    m_Shot->position = position;
    m_Shot->angle = angle;
    m_Shot->isLeft = false;
    ResetToDefautMod();
}

// The picture stays, since the record is still there for ResetToDefautMod; only IsTaken lets go.
void GameCamera::LeaveShot() {
    if (m_Shot) m_Shot->isLeft = true;
}

void GameCamera::TakeShot() {
    StartIdle(); // or its state would follow the player again
    if (m_CurrentMod == CAMERA_MOD::FREE ||
        (m_CurrentMod == CAMERA_MOD::MULTI && m_SettingState == CAMERA_STATE::FREE_CONTROL))
        m_DisController->SetBaseDis({0, 0, CamStateFree::StartDis}); // and not from where the player has pinched it
    SetRigPosition(m_Shot->position);
    SetRigAngle(m_Shot->angle);
}

void GameCamera::EndShot() {
    // Where it follows nobody, as at the choice of a character, the view stays until something else is shown.
    if (const auto shot = std::exchange(m_Shot, std::nullopt); shot && (m_Target || m_Frost)) {
        SetRigPosition(shot->oldPosition);
        SetRigRotation(shot->oldRotation);
    }
    // The record is already gone here, or this would take the same shot again.
    ResetToDefautMod();
}

void GameCamera::SetRotateSensitivity(float android, float iphone) {
    States().FreeControl().SetRotateSensitivity(android, iphone);
}
void GameCamera::SetRotateSmoothSensitivity(float smooth, float smoothMaxTime) {
    States().FreeControl().SetRotateSmoothSensitivity(smooth, smoothMaxTime);
}
void GameCamera::SetCameraVerticalAngle() { States().FreeControl().ResetAngle(); }
void GameCamera::EnabledFreeControl(bool enabled) { States().FreeControl().SetEnabled(enabled); }
void GameCamera::StartRecover() {
    if (const auto before = std::exchange(m_Frost, std::nullopt)) Show(*before);
    States().FreeControl().SwitchToRecover();
}

// The view passed in must be a copy, not the one inside m_Frost or m_Loan: SetCameraMod drops the
// first, and its reset clears targets in both.
void GameCamera::Show(const View& before) {
    SetDistance(before.distance);         // for a story's shot
    if (before.mod == CAMERA_MOD::NONE) { // as a level has placed it
        SetRigPosition(before.position);
        SetRigRotation(before.rotation);
        if (m_Shot) m_Shot->oldPosition = before.position, m_Shot->oldRotation = before.rotation;
    }
    SetCameraMod(before.mod, !States().AnimationState().IsShown()); // a film goes on, and gives it back at its end
    if (IsTaken()) return;
    // Comes after the mode, whose own state would replace these. While a shot or a film has the
    // camera they aren't started at all.
    if (before.looked) StartLookAt(before.looked, before.lookOffset);
    if (before.framed[0] && before.framed[1]) StartFolowTwo(before.framed[0], before.framed[1]);
}
void GameCamera::StartFollowBack() { States().FreeControl().SwitchToAutoFollow(); }
void GameCamera::StopFollowBack() { States().FreeControl().StopAutoFollow(); }

void GameCamera::SetLookDis(Vec3 dis, float time) { m_SmoothDis->SetValue(dis, time); }
Vec3 GameCamera::GetLookDis() const { return m_SmoothDis->GetDis(); }
void GameCamera::SetLookAngle(Vec3 angle, float time) { m_AngleRotate->SetRotateAngle(angle, time); }
void GameCamera::ForgetView() {
    m_SmoothDis->SetValue({}, 0);
    m_AngleRotate->SetRotateAngle({ArrivalPitch, 0, 0}, 0);
}

// The shot has to go before the mode is applied, or the reset would show it once more. The loan
// goes too, so a late Return finds nothing to give back.
void GameCamera::LeaveMap() {
    SetTarget(nullptr);
    StopAllAction();
    m_PointMove->StopAll();
    m_Shot.reset();
    m_Loan.reset();
    SetCameraMod(CAMERA_MOD::NONE, true);
    StartIdle(); // first: the end of a film gives back the lens of before
    ApplyOrignProperty();
    m_Shake->StopAllShake();
    m_Dof->StopEffect(0);
}

GameCamera::Flight GameCamera::StartMoveAnimator(int id, CallBack onFirst, CallBack onEnd) {
    return m_PointMove->StartMoveAnimator(id, onFirst, onEnd);
}

GameCamera::Flight GameCamera::StartMoveAnimatorRelative(int id, Node* baseTran, CallBack onFirst, CallBack onEnd) {
    return m_PointMove->StartMoveAnimatorRelative(id, baseTran, onFirst, onEnd);
}

GameCamera::Flight GameCamera::StartMoveAnimatorSmooth(int id, CallBack onFirst, CallBack onEnd,
                                                       bool insertCameraTrans) {
    return m_PointMove->StartMoveAnimatorSmooth(id, onFirst, onEnd, insertCameraTrans);
}

void GameCamera::ResetPosToTarget() {
    if (m_Target) SetRigPosition(m_Target->GetLookTargetPosition());
}

void GameCamera::SetRigRotation(Quat rotation) {
    // One infinite or NaN part makes the whole product so, and a single test covers all four.
    if (!std::isfinite(Dot(rotation, rotation))) return; // it would never turn back from there
    m_CameraRig->SetRotation(rotation);
    SetSkyCameraRoltation(rotation);
}

void GameCamera::FatherLookAt(const Node& target) {
    m_CameraFatherTrans->LookAt(target.Position());
    UpdateSkyCameraToFather();
}

void GameCamera::SetFatherRotation(Quat rotation) {
    m_CameraFatherTrans->SetRotation(rotation);
    SetSkyCameraRoltation(rotation);
}

// Undoes what a film or a flight has done to the father: it hangs below the waggle node again,
// without an offset.
void GameCamera::ResetCameraFatherTrans() {
    if (m_CameraFatherTrans && m_CameraWaggle) Hang(*m_CameraFatherTrans, CameraWaggle());
}

// Each axis is limited on its own. Under a StayBehind of 5 a z of -2 becomes -5, while -12 stays.
void GameCamera::SetDistance(Vec3 distance) {
    const Vec3 min = m_CamPivotRestrictMin, max = m_CamPivotRestrictMax;
    m_CameraPivot->SetLocalPosition({base::Clamp(distance.x, min.x, max.x), base::Clamp(distance.y, min.y, max.y),
                                     base::Clamp(distance.z, min.z, max.z)});
}

float GameCamera::GetFov() const { return m_Camera->fieldOfView; }
float GameCamera::GetNear() const { return m_Camera->nearPlane; }
float GameCamera::GetFar() const { return m_Camera->farPlane; }

void GameCamera::SetFov(float fov) {
    if (m_Camera) m_Camera->fieldOfView = fov;
    m_CurrentProperty.fov = fov;
}

void GameCamera::SetNear(float near) {
    if (m_Camera) m_Camera->nearPlane = near;
    m_CurrentProperty.near = near;
}

// Quality scales first and the cap comes last: a far of 600 at quality 0.5 under a cap of 250
// gives 250. The record isn't touched, which is what makes a temporary far possible.
void GameCamera::ApplyFar(float far) {
    if (m_Camera) m_Camera->farPlane = std::min(m_CurrentProperty.farMax, m_CurrentProperty.farQuality * far);
}

// The minimum holds for the record, not for the plane: SetFar(100) records 300, which is a plane
// of 150 at quality 0.5. During a temporary far only the record changes, and RecoverFar applies
// it.
void GameCamera::SetFar(float far) {
    constexpr float LeastFar = 300;
    m_CurrentProperty.far = std::max(LeastFar, far);
    if (!m_CurrentProperty.inTempFar) ApplyFar(m_CurrentProperty.far);
}

void GameCamera::SetFarQuality(float quality) {
    m_CurrentProperty.farQuality = quality;
    // Starts again from the recorded far, so that repeated changes of quality don't multiply up.
    SetFar(m_CurrentProperty.far);
}

void GameCamera::SetMaxFar(float maxFar) {
    // Below zero means no cap, but zero is a real one. The new cap counts at once, even after
    // CancleMaxFarTemp.
    m_CurrentProperty.orignMaxFar = maxFar < 0 ? CameraProperty::Unlimited : maxFar;
    RecoverMaxFarTemp();
}

// orignMaxFar keeps the cap for RecoverMaxFarTemp.
void GameCamera::CancleMaxFarTemp() {
    m_CurrentProperty.farMax = CameraProperty::Unlimited;
    SetFar(m_CurrentProperty.far);
}

void GameCamera::RecoverMaxFarTemp() {
    m_CurrentProperty.farMax = m_CurrentProperty.orignMaxFar;
    SetFar(m_CurrentProperty.far);
}

void GameCamera::SetFarTemp(float far) {
    ApplyFar(far);
    m_CurrentProperty.inTempFar = true;
    States().FreeControl().EnableTouch(false);
}

void GameCamera::RecoverFar() {
    // Must be cleared first: while it is set, the SetFar within RecoverMaxFarTemp leaves the plane
    // alone.
    m_CurrentProperty.inTempFar = false;
    RecoverMaxFarTemp();
    States().FreeControl().EnableTouch(true);
}

void GameCamera::ApplyOrignProperty() {
    SetFov(m_OrignProperty.fov);
    SetNearFar(m_OrignProperty.near, m_OrignProperty.far);
}

bool GameCamera::IsVisiblePosition(Vec3 point) const {
    if (!m_Camera) return false;
    const Vec3 pixel = m_Camera->WorldToScreen(point);
    const engine::Screen& screen = engine::Screen::Get();
    return pixel.z >= 0 && pixel.x >= 0 && pixel.x <= static_cast<float>(screen.width) &&
           pixel.y <= static_cast<float>(screen.height);
}

void GameCamera::SetSkyCamera(engine::Camera* camera) {
    m_SkyCamera = camera;
    if (!m_Camera) return;
    // Saved only once, since a second sky camera would find Depth here and take it for the
    // original. Clearing just the depth keeps the sky that is already drawn behind the world.
    if (!m_OrignClear) m_OrignClear = m_Camera->clear;
    m_Camera->clear = engine::CameraClear::Depth;
}

void GameCamera::SetSkyCameraFarTemp(float far) {
    if (m_SkyCamera) m_SkyCamera->farPlane = far;
}

void GameCamera::SetSkyCameraRoltation(Quat rotation) {
    if (m_SkyCamera) m_SkyCamera->GetNode()->SetRotation(rotation);
}

void GameCamera::UpdateSkyCameraToFather() {
    // It has gone with its map.
    if (!m_SkyCamera && m_Camera && m_OrignClear) m_Camera->clear = *std::exchange(m_OrignClear, std::nullopt);
    if (!m_SkyCamera || !m_CameraFatherTrans) return;
    // A father without any rotation leaves the sky camera as it is.
    if (const Quat rotation = m_CameraFatherTrans->Rotation(); rotation != Quat::Identity)
        SetSkyCameraRoltation(rotation);
}

void GameCamera::SetCameraQuality(int quality) {
    // A component of level 2 is off at quality 1 and on at 2 and above.
    for (const auto& component : m_Components) component->EnableComponent(quality >= component->GetQualityLevel());
}

void GameCamera::OnDepthEnable(bool enable) {
    if (m_Camera) m_Camera->depthTexture = enable;
    engine::Shader::Globals().SetKeyword("DEPTH_ON", enable);
}

// Zero stands for no action. The same action isn't restarted while its main stage lasts, but can
// be played again after that.
void GameCamera::PlayMainAction(int action) {
    if (action == 0 || (action == m_CurrentPlayID && ActionPlayer().IsMainStageExist())) return;
    ActionPlayer().PlayAction(action);
    m_CurrentPlayID = action;
}

// The id is back at 0 afterwards, so the same action can start anew.
void GameCamera::StopMainAction() { ActionPlayer().StopAction(std::exchange(m_CurrentPlayID, 0)); }

void GameCamera::StopAllAction() {
    StopMainAction();
    ActionPlayer().ClearAction();
}

} // namespace Engine::Camera
