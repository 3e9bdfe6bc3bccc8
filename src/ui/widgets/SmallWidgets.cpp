/*
 * Turns a model under a finger, copies sizes between rectangles and raises the event that asks for
 * rules. The model's drag begins when a ray from the first touch meets a body on the UI layer, and
 * lasts until no touch is left, even off the model. The sizes are compared each frame, so they
 * follow their sources without being told.
 */
#include "ui/widgets/SmallWidgets.h"

#include "engine/core/Time.h"
#include "engine/device/Input.h"
#include "engine/physics/Physics.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/UICamera.h"

using namespace engine;

// The camera is looked up only here; with none at this moment the model never turns.
void UIModelContrl::OnAdded() {
    if (const UICamera* camera = UICamera::Current()) uiCamera = camera->camera;
}

void UIModelContrl::OnFrame() {
    if (!uiCamera) return;
    const auto& touches = Input::Get().Touches();
    if (touches.empty()) return EndDragModel();
    StartDragModel({touches.front().position.x, touches.front().position.y, 0});
    if (canDrag) DragRotationModel();
}

void UIModelContrl::StartDragModel(Vec3 screenPos) {
    if (canDrag || !uiCamera) return;
    const base::Ray ray = uiCamera->ScreenRay({screenPos.x, screenPos.y});
    const RayHit hit = Physics::RayCast(ray.origin, ray.direction);
    canDrag = hit && hit.collider->GetNode()->Layer() == static_cast<int>(Layer::UI);
}

void UIModelContrl::DragRotationModel() {
    if (!targetGo && GetNode()->ChildCount() > 0) targetGo = GetNode()->Child(0);
    const auto& touches = Input::Get().Touches();
    if (!targetGo || touches.empty()) return;
    // At 45, ten pixels to the right in a frame of 0.02 seconds turn it by -9 degrees. Multiplying
    // from the left turns it about the world's upright axis, however the model is tilted.
    const float degrees = -rotSpeed * Time::Delta() * touches.front().delta.x;
    targetGo->SetRotation(Quat::AngleAxis(degrees, Vec3::Up) * targetGo->Rotation());
}

void UIModelContrl::EndDragModel() {
    canDrag = false;
    // The next drag looks for the first child again, which may be another model by then.
    targetGo = nullptr;
}

void UIFixSize::SetWidth(RectTransform* width_tran) {
    m_WidthTran = width_tran;
    FixHeight();
}

void UIFixSize::SetHeight(RectTransform* height_tran) {
    m_HeightTran = height_tran;
    FixHeight();
}

void UIFixSize::FixHeight() {
    if (!m_OwnerTran) m_OwnerTran = GetNode()->GetRect();
    if (!m_OwnerTran) return;
    const Vec2 own = m_OwnerTran->Size();
    const Vec2 size{m_WidthTran ? m_WidthTran->Size().x : own.x, m_HeightTran ? m_HeightTran->Size().y : own.y};
    // A missing source keeps the present size on its axis, and equal sizes cause no write.
    if (!base::Approximately(size.x, own.x) || !base::Approximately(size.y, own.y)) m_OwnerTran->SetSize(size);
}

void Client::ButtonRule::OnFirstFrame() {
    if (auto* button = GetNode()->Get<Button>()) button->onClick.Add({this, &ButtonRule::OnClick});
}

void Client::ButtonRule::OnClick() {
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_OPENRULERPANEL, Name());
}
