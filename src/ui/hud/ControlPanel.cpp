/*
 * Turns a finger on the screen into a direction for the main player. The touch callbacks move two
 * images, the base and the stick, and OnFrame reads the direction back from the distance between
 * them, so the positions of the images are the real state. A touch begins with both images under
 * the finger, goes on with the stick held inside a circle, and ends with both at their resting
 * place and a zero direction sent out. InitListener has to connect the callbacks before any of
 * this happens.
 */
#include "ui/hud/ControlPanel.h"

#include "app/boot/AppFacade.h"
#include "common/geometry/VectorTools.h"
#include "common/gestures/TouchAndMouseInput.h"
#include "guide/WizardManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CameraManager.h"
#include "ui/panels/UICamera.h"

using namespace engine;
using Client::Command;

namespace {

Vec2 Flat(Vec3 point) { return {point.x, point.y}; }

Vec2 InWorld(Vec2 screenPos) {
    return Flat(base::Deref(UICamera::Current(), "UI camera").camera->ScreenToWorld({screenPos.x, screenPos.y, 0}));
}

/// At its own depth.
void MoveTo(const Ref<Node>& node, Vec2 point) {
    if (node) node->SetPosition({point.x, point.y, node->Position().z});
}

} // namespace

ControlPanel::ControlPanel() : touch(std::make_unique<TouchAndMouseInput>()) { Wants(EachFrame); }
// Defaulted here and not in the header, which only declares TouchAndMouseInput: the unique_ptr
// needs the whole type to delete it.
ControlPanel::~ControlPanel() = default;

void ControlPanel::Initialize() {
    BaseUI::Initialize();
    m_panel = GetTransform("/ControlPanel/Panel");
    m_buttonTrans = GetTransform("/ControlPanel/Panel/Rocker");
    m_backTrans = GetTransform("/ControlPanel/Panel/Back");
    SetRender(false);
}

void ControlPanel::InitListener(bool isShow) {
    if (isShow) {
        touch->OnStart = {this, &ControlPanel::OnJoystickStart};
        touch->OnHold = {this, &ControlPanel::OnJoystickHold};
        touch->OnEnd = {this, &ControlPanel::OnJoystickEnd};
        touch->ignorUI = true;
    } else {
        // The callbacks may go first, because SetRender(false) below reaches OnJoystickEnd by a
        // direct call and not through them.
        touch->OnStart = touch->OnEnd = nullptr;
        touch->OnHold = nullptr;
    }
    SetRender(isShow);
}

void ControlPanel::SetRender(bool isShow) {
    if (!isShow)
        InterruptTouch();
    else if (!touch->IsInTouch())
        FadeOut();
    BaseUI::SetRender(isShow);
}

void ControlPanel::ShowJoystick(bool active) { SetActive(m_panel.Get(), active); }

void ControlPanel::InterruptTouch() {
    OnJoystickEnd({});
    touch->InterruptTouch();
}

void ControlPanel::ResetControl() {
    // With both images in one place OnFrame measures no offset, so the old direction cannot come
    // back from their positions after Rest.
    if (m_buttonTrans && m_backTrans) m_backTrans->SetPosition(m_buttonTrans->Position());
    Rest();
    touch->Reset();
}

void ControlPanel::Rest() {
    m_currentDir = {};
    m_currentDistance = 0;
}

void ControlPanel::OnJoystickStart(Vec2 pos) {
    touch->ignorUI = true;
    ResetPos(pos);
    FadeIn(); // last: the guide may interrupt the touch that it hears of
}

void ControlPanel::OnJoystickHold(Vec2 pos, Vec2) {
    touch->ignorUI = false;
    SetCurrentPos(pos);
}

void ControlPanel::OnJoystickEnd(Vec2) {
    touch->ignorUI = true;
    FadeOut();
    SetEndPos();
}

void ControlPanel::FadeIn() {
    if (!m_panel) return;
    ShowJoystick(true);
    Command().ControlFadeIn();
    WizardManager::Report(WizardConditionType::UsingJoystick);
}

void ControlPanel::FadeOut() {
    if (!m_panel) return;
    // A zero direction is sent explicitly, since OnFrame sends nothing once the touch is over.
    Command().SetMotionDirection({});
    Command().ControlFadeOut();
}

void ControlPanel::ResetPos(Vec2 pos) {
    MoveTo(m_buttonTrans, InWorld(pos));
    MoveTo(m_backTrans, InWorld(pos));
    Rest();
}

void ControlPanel::SetCurrentPos(Vec2 pos) {
    if (!m_backTrans) return;
    const Vec2 centre = Flat(m_backTrans->Position()), offset = InWorld(pos) - centre;
    // Beyond the radius only the direction of the offset counts: with radius 1, an offset of (3,
    // 4) has length 5 and puts the stick at (0.6, 0.8) from the centre.
    MoveTo(m_buttonTrans, centre + (offset.Length() > m_radius ? offset.Normalized() * m_radius : offset));
}

void ControlPanel::SetEndPos() {
    constexpr Vec2 HalfCanvas{640, 360};
    // Local positions count from the middle of a 1280 by 720 canvas, so the default offsets of 140
    // give (-500, -220).
    for (const Ref<Node>& image : {m_buttonTrans, m_backTrans})
        if (image) image->SetLocalPosition({offsetX - HalfCanvas.x, offsetY - HalfCanvas.y, 0});
    Rest();
}

void ControlPanel::OnFrame() {
    constexpr float DeadZone = 0.05f; // of the radius
    if (!isRender) return;
    touch->UpdateInput();
    if (!touch->IsInTouch() || !m_buttonTrans || !m_backTrans) return;
    const Vec2 offset = Flat(m_buttonTrans->Position() - m_backTrans->Position());
    m_currentDistance = offset.Length();
    // Inside the dead zone the stick rests only while the finger is not moving. With radius 1, an
    // offset of 0.03 gives no direction for a still finger, but a full one of length 1 for a
    // moving finger.
    const bool rests = m_currentDistance <= DeadZone * m_radius && touch->CurrentTouchPhase() != TouchPhase::Moved;
    m_currentDir = rests ? Vec2() : offset.Normalized();
    Command().SetMotionDirection(GetCurrentGameDirection3D());
}

Vec3 ControlPanel::GetCurrentDirectionValue() {
    m_currentDir = m_currentDir * m_radiusP;
    return {m_currentDir.x, m_currentDir.y, 0};
}

Vec3 ControlPanel::GetCurrentGameDirection3D() const {
    const CameraManager* cameras = AppFacade::Instance().CameraMgr();
    const Camera* camera = cameras ? cameras->gameCamera->camera.Get() : nullptr;
    if (!camera || !Client::World()) return {};
    // Normalised again, because GetCurrentDirectionValue may have left the stored direction
    // multiplied by m_radiusP.
    return Utility::VectorTools::GetInputWorldDirction(camera->GetNode(),
                                                       Vec3{m_currentDir.x, m_currentDir.y, 0}.Normalized());
}
