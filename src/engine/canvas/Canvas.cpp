/*
 * Fits canvases to the screen or their camera, brings layouts and meshes up to date, and finds the
 * graphic under a screen point. Canvases enter the list of CanvasUpdates when enabled; each frame
 * steps the fades, then fits the canvases, then rebuilds marked layouts and graphics. HitAt goes
 * through the enabled graphics and compares them by canvas first and by place in the tree second.
 * Whenever a canvas comes or goes, treeVersion is raised, so that graphics look up their canvas
 * again.
 */
#include "engine/canvas/Canvas.h"

#include "base/Statics.h"
#include "engine/canvas/CanvasLayout.h"
#include "engine/canvas/CanvasUpdates.h"
#include "engine/canvas/Pointer.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"

#include <tuple>

namespace engine {

namespace {

Vec2 ScreenSize() {
    const Screen& screen = Screen::Get();
    return {static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

/// Whether `a` is drawn before `b`: parents before children, then in order of the siblings.
bool IsDrawnBefore(const Node* a, const Node* b) {
    const auto depthOf = [](const Node* node) {
        int depth = 0;
        while ((node = node->Parent())) ++depth;
        return depth;
    };
    int depthA = depthOf(a), depthB = depthOf(b);
    // Kept now, because the climb to equal depth loses the difference.
    const bool aIsHigher = depthA < depthB;
    while (depthA > depthB) a = a->Parent(), --depthA;
    while (depthB > depthA) b = b->Parent(), --depthB;
    // Meeting here means that one node encloses the other, and the enclosing one is drawn first.
    // For the same node twice the answer is false.
    if (a == b) return aIsHigher;
    while (a->Parent() != b->Parent()) a = a->Parent(), b = b->Parent();
    // Both are now siblings, or tops of two trees, and the lower index is drawn first.
    return a->SiblingIndex() < b->SiblingIndex();
}

bool PassesFilters(const Node& graphic, Vec2 point, const Camera* camera) {
    // Turns false at a group that ignores its parents. Groups further up then no longer count, but
    // raycast filters still do.
    bool groups = true;
    for (const Node* node = &graphic; node; node = node->Parent()) {
        for (Component* component : node->Components()) {
            if (!component->IsActiveAndEnabled()) continue;
            if (auto* filter = dynamic_cast<RaycastFilter*>(component); filter && !filter->TakesHit(point, camera))
                return false;
            if (const auto* group = dynamic_cast<const CanvasGroup*>(component); group && groups) {
                if (!group->BlocksRaycasts()) return false;
                groups = !group->ignoreParentGroups;
            }
        }
        // such a canvas lies above what encloses it
        if (const auto* canvas = node->Get<Canvas>(); canvas && canvas->overrideSorting) return true;
    }
    return true;
}

} // namespace

// ---- updates

CanvasUpdates& CanvasUpdates::Get() {
    static base::StaticSlot<CanvasUpdates, base::ResetStage::Engine> slot;
    return slot.Get();
}

CanvasUpdates::CanvasUpdates() { Frame::Join(FrameStage::Render, {this, &CanvasUpdates::EachFrame}); }

void CanvasUpdates::EachFrame() {
    // Drops the graphics that are gone and those whose step was their last.
    std::erase_if(fading, [](const Ref<Graphic>& graphic) { return !graphic || !graphic->StepFade(); });
    Update();
}

void CanvasUpdates::Update() {
    // A hook that asks for an update during an update returns here; the outer run goes on with
    // what it has marked.
    if (std::exchange(updating_, true)) return;
    // By index, as a canvas that gets enabled during a Fit grows this list.
    for (std::size_t i = 0; i < canvases.size(); ++i) base::Guard("canvas", [&] { canvases[i]->Fit(); });
    // hooks and meshes may call for more; what never comes to rest goes on in the next frame
    for (int round = 0; round < 10 && !(layouts.empty() && dirty.empty()); ++round) {
        // Swapped aside, so that marks made while this list is worked off land in the other one
        // and wait for the next round. Layouts come before graphics, since a changed rectangle
        // marks its mesh, which is then rebuilt in the same round.
        nowLayouts_.swap(layouts);
        for (const Ref<Node>& node : nowLayouts_)
            if (node && node->ActiveInHierarchy()) RebuildLayout(*node);
        nowLayouts_.clear();
        nowDirty_.swap(dirty);
        for (const Ref<Graphic>& graphic : nowDirty_)
            if (graphic) base::Guard("graphic", [&] { graphic->Rebuild(); });
        nowDirty_.clear();
    }
    updating_ = false;
}

void Canvas::UpdateAll() { CanvasUpdates::Get().Update(); }

// ---- canvases

void Canvas::OnEnabled() {
    CanvasUpdates::Get().canvases.push_back(this); // before any hook that could disable it again
    RectTransform::Of(*GetNode());
    Pointers::Get();
    Fit();
    Changed();
}

void Canvas::OnDisabled() {
    std::erase(CanvasUpdates::Get().canvases, this);
    Changed();
}

void Canvas::End() {
    Component::End();
    // Graphics remember their canvas together with this number; without a new one they would not
    // look for another canvas.
    ++RectTransform::treeVersion;
}

void Canvas::Changed() {
    // Raised before the hooks run, so that a hook asking a graphic for its canvas gets the new
    // answer.
    ++RectTransform::treeVersion;
    for (Component* component : GetNode()->AllBelow<Component>())
        if (!component->IsEnded())
            base::Guard("OnCanvasHierarchyChanged", [&] { component->OnCanvasHierarchyChanged(); });
}

Canvas* Canvas::Outer() const {
    // The search begins at the parent, so a canvas does not find itself.
    const Node* parent = GetNode()->Parent();
    return parent ? parent->GetAbove<Canvas>() : nullptr;
}

Canvas* Canvas::Root() const {
    const Canvas* canvas = this;
    while (const Canvas* outer = canvas->Outer()) canvas = outer;
    return const_cast<Canvas*>(canvas);
}

// Only a root fits itself, so a nested canvas has to ask the root for its scale.
float Canvas::ScaleFactor() const { return Root()->scaleFactor_; }

Camera* Canvas::GetCamera() const {
    const Canvas* root = Root();
    // The mode of the root decides for nested canvases too. In camera mode without a camera this
    // gives null, which Fit treats as an overlay.
    return root->mode == CanvasMode::Overlay ? nullptr : root->worldCamera.Get();
}

int Canvas::ActualOrder() const {
    const Canvas* canvas = this;
    // Climbs to the nearest canvas that overrides, or to the root. A nested canvas with order 5
    // that does not override counts as 2 below a root with order 2.
    for (; !canvas->overrideSorting; canvas = canvas->Outer())
        if (canvas->IsRoot()) break;
    return canvas->sortingOrder;
}

void Canvas::Fit() {
    if (mode == CanvasMode::World || !IsRoot()) return;
    Node& node = *GetNode();
    const Camera* camera = GetCamera();
    const Vec2 pixels = camera ? camera->PixelSize() : ScreenSize();
    const auto* scaler = node.Get<CanvasScaler>();
    scaleFactor_ = scaler && scaler->IsEnabled() ? scaler->ScaleFor(pixels) : 1;
    // Written as a negation so that NaN stops here as well. A height of zero would be divided by
    // further down.
    if (!(scaleFactor_ > 0) || pixels.y <= 0) return;

    RectTransform& rect = base::Deref(node.GetRect(), "the canvas's node has no rectangle");
    // A screen of 1920 by 1080 at factor 2 makes a canvas of 960 by 540. This runs in every
    // update, so size, place and scale are set only when they differ and an unchanged canvas sets
    // off nothing.
    if (const Vec2 size = pixels / scaleFactor_; rect.Size() != size) rect.SetSize(size);
    float pixel = 1; // in units of the world
    Vec3 position{pixels.x / 2, pixels.y / 2, 0};
    if (camera) {
        const Vec3 low = camera->ViewportToWorld({0.5f, 0, planeDistance});
        const Vec3 high = camera->ViewportToWorld({0.5f, 1, planeDistance});
        // The view's height at planeDistance, shared out over its pixels: 10 units over 1000
        // pixels make 0.01. At factor 2 the canvas is then scaled by 0.02.
        pixel = Distance(low, high) / pixels.y;
        position = (low + high) / 2;
    }
    // a camera that hangs on its canvas would run away from it
    if (!camera || !camera->GetNode()->IsBelow(&node)) {
        if (node.Position() != position) node.SetPosition(position);
        const Quat rotation = camera ? camera->GetNode()->Rotation() : Quat();
        if (node.Rotation() != rotation) node.SetRotation(rotation);
    }
    const Vec3 scale = Vec3::One * (scaleFactor_ * pixel);
    if (node.LocalScale() != scale) node.SetLocalScale(scale);
}

Canvas::Hit Canvas::HitAt(Vec2 screenPoint) {
    struct Found {
        const Graphic* graphic = nullptr;
        engine::Camera* camera = nullptr;
        std::tuple<bool, float, int> order; // overlay, depth of the camera, sorting
    } best;
    for (const Graphic* graphic : CanvasUpdates::Get().graphics) {
        if (!graphic->raycastTarget || !graphic->GetNode()->GetRect()) continue;
        const Canvas* canvas = graphic->GetCanvas();
        if (!canvas || !canvas->IsActiveAndEnabled()) continue;
        engine::Camera* const camera = canvas->GetCamera();
        if (!graphic->GetRectTransform().ContainsScreenPoint(screenPoint, camera)) continue;
        const auto* raycaster = canvas->GetNode()->Get<GraphicRaycaster>();
        if (!raycaster || !raycaster->IsEnabled()) continue;
        // Compared from left to right: a canvas without a camera beats any with one, then the
        // greater depth wins, then the greater order. So (true, 0, 0) lies above (false, 5, 9).
        const std::tuple order(!camera, camera ? camera->depth : 0, canvas->ActualOrder());
        if (best.graphic) {
            if (order < best.order) continue;
            if (order == best.order && IsDrawnBefore(graphic->GetNode(), best.graphic->GetNode())) continue;
        }
        // The filters are asked last, as they need a walk up the tree. A graphic they refuse
        // leaves the earlier find in place, so a hit can pass through to what lies beneath.
        if (PassesFilters(*graphic->GetNode(), screenPoint, camera)) best = {graphic, camera, order};
    }
    return best.graphic ? Hit{best.graphic->GetNode(), best.camera} : Hit();
}

float CanvasScaler::ScaleFor(Vec2 screen) const {
    if (mode == Mode::ConstantPixelSize) return scaleFactor;
    // A screen of 1600 by 600 against 800 by 600 gives 2 and 1. Expand takes 1, Shrink takes 2,
    // and a match of 0.5 gives about 1.41.
    const float x = screen.x / referenceResolution.x, y = screen.y / referenceResolution.y;
    if (screenMatchMode == Match::Expand) return std::min(x, y);
    if (screenMatchMode == Match::Shrink) return std::max(x, y);
    // halfway between a half and double the size lies the size itself
    return std::exp2(base::Lerp(std::log2(x), std::log2(y), match));
}

// Every setter comes through here and tells all components below, even when the value stays the
// same. A hook may end others in the list, hence the check before each call.
void CanvasGroup::Set(float alpha, bool interactable, bool blocksRaycasts) {
    alpha_ = alpha;
    interactable_ = interactable;
    blocksRaycasts_ = blocksRaycasts;
    for (Component* component : GetNode()->AllBelow<Component>())
        if (!component->IsEnded()) base::Guard("OnCanvasGroupChanged", [&] { component->OnCanvasGroupChanged(); });
}

bool CanvasGroup::IsInteractable(const Node& node) {
    // The nearest group speaks first: one that forbids settles it, and one that ignores its
    // parents ends the climb with yes.
    for (const Node* at = &node; at; at = at->Parent()) {
        const auto* group = at->Get<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        if (!group->interactable_) return false;
        if (group->ignoreParentGroups) return true;
    }
    return true;
}

} // namespace engine
