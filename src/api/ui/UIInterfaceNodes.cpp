// Nodes and their rectangles, and where they lie on the screen.
#include "api/ui/UIFacades.h"
#include "engine/canvas/Widgets.h"
#include "engine/render/Renderer.h"
#include "ui/ScriptValues.h"
#include "ui/panels/UICamera.h"
#include "ui/widgets/RendererMasks.h"

namespace LuaInterfaces {
namespace {

using namespace engine;

// AnyNode lets scripts pass different kinds of objects for a node; the test covers those that lead
// to none.
void SetActive(AnyNode go, bool is_active) {
    if (go) go->SetActive(is_active);
}

bool IsActive(AnyNode comp) { return comp && comp->ActiveSelf(); }

void SetEnable(Component* comp, bool is_active) {
    if (comp) comp->SetEnabled(is_active);
}

void SetRectTransform(AnyNode go, Vec2 sizeDelta) {
    if (go.Rect()) go.Rect()->SetSizeDelta(sizeDelta);
}

void SetRectPosition(AnyNode go, Vec3 pos) {
    // The rectangle only decides whether anything happens; the position is set on the node itself,
    // relative to its parent.
    if (go.Rect()) go->SetLocalPosition(pos);
}

void SetSliderValue(AnyNode go, float value) {
    // Get finds no slider on a missing node or on one without the component, and then nothing
    // changes.
    if (auto* slider = go.Get<Slider>()) slider->SetValue(value);
}

void SetSpriteRenderer(AnyNode go, int sortingOrder) {
    if (!go) return;
    for (SpriteRenderer* renderer : go->AllBelow<SpriteRenderer>(true)) renderer->sortingOrder = sortingOrder;
}

void UpdateUMask(AnyNode go) {
    if (auto* mask = go.Get<UMask>()) mask->UpdateMask();
}

// A node that hangs under the parent already keeps its pose.

void SetPose(Node& tran, Vec3 pos, Vec3 rot, Vec3 scale) {
    tran.SetLocalPosition(pos);
    tran.SetLocalEulerAngles(rot);
    tran.SetLocalScale(scale);
}

void Transform_Normalize(AnyNode tran) {
    if (!tran) return;
    // Each part is written only if it differs, so a node that is already normal is not touched.
    if (tran->LocalPosition() != Vec3::Zero) tran->SetLocalPosition(Vec3::Zero);
    if (tran->LocalEulerAngles() != Vec3::Zero) tran->SetLocalEulerAngles(Vec3::Zero);
    if (tran->LocalScale() != Vec3::One) tran->SetLocalScale(Vec3::One);
}

// Returns true only if the parent really changed; SetParent and SetParentAndPos set a pose only
// then.
bool Reparent(Node* tran, Node* parent) {
    if (!tran || tran->Parent() == parent) return false;
    tran->SetParent(parent);
    return true;
}

void SetParent(AnyNode tran, AnyNode parent, bool is_normalize) {
    // A missing parent is refused here. The two-argument form of SetParent calls Reparent
    // directly, so there a null parent is passed on and detaches the node.
    if (parent && Reparent(tran, parent) && is_normalize) Transform_Normalize(tran);
}

void SetParentAndPos(AnyNode tran, AnyNode parent, Vec3 pos, Vec3 rot, Vec3 scale) {
    if (parent && Reparent(tran, parent)) SetPose(*tran, pos, rot, scale);
}

Vec3 GetPosition(AnyNode go) {
    // A missing node gives the zero point, which a script cannot tell from a node that lies there.
    // The depth is dropped: z is 0 in the result.
    const Vec2 point = go ? UICamera::PlaceOnCanvas(go->Position()) : Vec2();
    return {point.x, point.y, 0};
}

/// On an overlay canvas the points of the world are those of the screen.
Vec3 ToScreen(Vec3 point, const Canvas& canvas, const Camera* camera) {
    // The camera is looked at only when the canvas is not an overlay, so callers may leave it null
    // for an overlay.
    return canvas.mode == CanvasMode::Overlay ? point : base::Deref(camera, "camera").WorldToScreen(point);
}

Vec3 GetSpacePos(AnyNode rect, Canvas* canvas, Camera* camera) {
    return rect && canvas ? ToScreen(rect->Position(), *canvas, camera) : Vec3();
}

base::Rect GetSpaceRect(Canvas* canvas, AnyNode rect, Camera* camera) {
    if (!canvas || !rect.Rect()) return {};
    const base::Rect& own = rect.Rect()->GetRect();
    const Vec3 place = GetSpacePos(rect, canvas, camera), scale = rect->LossyScale();
    // The rectangle's own corner is relative to the node's position, so it is scaled and then
    // added to the place on the screen. With place (100, 50), own rectangle (-20, -10, 40, 20) and
    // scale 2, the result is (60, 30, 80, 40). Rotation plays no part.
    return {place.x + own.x * scale.x, place.y + own.y * scale.y, own.width * scale.x, own.height * scale.y};
}

void GetSpaceCorners(AnyNode rect, Canvas* canvas, script::LuaTable corners, Camera* camera) {
    if (!canvas || !rect.Rect() || !corners) return;
    int number = 0;
    // The corners are written into the caller's table from index 1. This is the one conversion
    // here that falls back to the main camera when none is given; GetSpacePos and GetSpaceRect
    // pass a null camera on.
    for (const Vec3 corner : rect.Rect()->WorldCorners())
        corners.Push(++number, ToScreen(corner, *canvas, camera ? camera : Camera::Main()));
}

Vec3 GetWorldCorner(AnyNode rect, int index) {
    if (!rect.Rect()) return {};
    // Indexes 0 to 3 choose a corner, counted from 0 unlike the table of GetSpaceCorners. Any
    // other index gives the node's position.
    return index >= 0 && index < 4 ? base::At(rect.Rect()->WorldCorners(), index) : rect->Position();
}

bool Contains(Vec2 point, Canvas* canvas, AnyNode rect, Camera* camera) {
    if (!canvas || !rect.Rect()) return false;
    // On an overlay the test uses the upright rectangle from GetSpaceRect, so a rotated node is
    // tested as if it were not rotated. Other canvases leave the test to the rectangle itself,
    // with the camera.
    if (canvas->mode == CanvasMode::Overlay) return GetSpaceRect(canvas, rect, camera).Contains(point);
    return rect.Rect()->ContainsScreenPoint(point, camera);
}

bool RectContainsScreenPoint(Vec3 point, Canvas* canvas, AnyNode rect, Camera* camera) {
    // Scripts may hold the point as a Vec3; its depth has no meaning on the screen and is dropped.
    return Contains({point.x, point.y}, canvas, rect, camera);
}

bool IsMouseInTransform(AnyNode comp) {
    const UICamera* view = UICamera::Current();
    // Canvas and camera come from the current UI view; with no view, or a view without a canvas,
    // the answer is false.
    return view && Contains(Pointers::Get().Position(), view->canvas.Get(), comp, view->camera.Get());
}

} // namespace

void RegisterUINodes(script::Module& facade) {
    // ChangeActive needs no test of its own: a missing node counts as inactive, and SetActive then
    // does nothing with it. The two canvas order functions take a reference, so unlike their
    // neighbours they have no branch for a missing canvas.
    facade.Function("IsNull", [](const base::ObjectRef& obj) { return !obj; })
        .Function("SetActive", &SetActive)
        .Function("IsActive", &IsActive)
        .Function("ChangeActive", [](AnyNode go) { SetActive(go, !IsActive(go)); })
        .Function("SetEnable", &SetEnable)
        .Function("GetRectTransform", [](AnyNode go) { return go.Rect(); })
        .Function("SetRectTransform", &SetRectTransform)
        .Function("SetRectPosition", &SetRectPosition)
        .Function("SetSliderValue", &SetSliderValue)
        .Function("SetSpriteRenderer", &SetSpriteRenderer)
        .Function("SetCanvasOrderLayer", [](Canvas& canvas, int order) { canvas.sortingOrder = order; })
        .Function("GetCanvasOrderLayer", [](Canvas& canvas) { return canvas.sortingOrder; })
        .Function("UpdateUMask", &UpdateUMask)

        .Function("SetParent", &SetParent, [](AnyNode tran, AnyNode parent) { Reparent(tran, parent); })
        .Function("SetParentAndPos", &SetParentAndPos)
        .Function("Transform_Normalize", &Transform_Normalize)

        .Function("GetPosition", &GetPosition)
        .Function("GetSpacePos", &GetSpacePos)
        .Function("GetSpaceRect", &GetSpaceRect)
        .Function("GetSpaceCorners", &GetSpaceCorners)
        .Function("GetWorldCorner", &GetWorldCorner)
        .Function("RectContainsScreenPoint", &RectContainsScreenPoint, &Contains)
        .Function("IsMouseInTransform", &IsMouseInTransform);
}

} // namespace LuaInterfaces
