/*
 * Lays out rectangles inside their parent's. Place turns anchors, pivot, size delta and anchored
 * position into a size and a local position; Update places a node, goes down through the children
 * whose rectangles change, and then runs the hooks. The corner and screen functions read the
 * result. rect_ is in the node's own coordinates with the pivot at the origin, while reference_ is
 * in the parent's.
 */
#include "engine/core/RectTransform.h"

#include "engine/core/Node.h"
#include "engine/render/Camera.h"

#include <limits>

namespace engine {

namespace {

Vec2 Scale(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }

} // namespace

unsigned RectTransform::treeVersion = 1;

RectTransform& RectTransform::Of(Node& node) { return node.rect_ ? *node.rect_ : *node.Add<RectTransform>(); }

void RectTransform::OnAttached() {
    Node& node = *GetNode();
    // A second RectTransform on the same node leaves the first in charge.
    if (node.rect_) return;
    node.rect_ = this;
    Update(true);
    // The list is copied because Update runs hooks, which may add or remove children.
    for (Node* child : std::vector(node.children_)) // they hung on a point so far
        if (child->rect_) child->rect_->Update();
}

void RectTransform::End() {
    Node& node = *GetNode();
    // Cleared before the children are updated, so that they are placed as below a parent without a
    // rectangle.
    if (node.rect_ == this) node.rect_ = nullptr;
    Component::End();
    for (Node* child : std::vector(node.children_))
        if (child->rect_) child->rect_->Update();
}

// ---- the rectangle

bool RectTransform::Place(bool keepPosition) {
    Node& node = *GetNode();
    const Node* parent = node.parent_;
    const base::Rect outer = parent && parent->rect_ ? parent->rect_->rect_ : base::Rect();
    const Vec2 outerSize{outer.width, outer.height};
    const Vec2 span = anchorMax_ - anchorMin_;
    const Vec2 size = sizeDelta_ + Scale(outerSize, span);
    // With a parent 200 wide, anchors 0 and 1, size delta -20 and pivot 0.5, the width is 180 and
    // x is -90.
    const base::Rect before = std::exchange(rect_, {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y});

    reference_ = Vec2{outer.x, outer.y} + Scale(outerSize, anchorMin_ + Scale(span, pivot_));
    // Either the node stays and its anchored position is worked out anew, or the anchored position
    // stays and the node moves.
    if (keepPosition) {
        Follow();
    } else {
        const Vec2 place = reference_ + anchoredPosition_;
        if (node.localPosition_.x != place.x || node.localPosition_.y != place.y) {
            node.localPosition_ = {place.x, place.y, node.localPosition_.z};
            node.Moved(false);
        }
    }
    // A mere move gives false: children are placed relative to this node, so theirs stay right.
    return !(before == rect_);
}

void RectTransform::Follow() {
    const Vec3 position = GetNode()->localPosition_;
    anchoredPosition_ = Vec2{position.x, position.y} - reference_;
}

void RectTransform::Update(bool keepPosition) {
    if (!GetNode() || !Place(keepPosition)) return;
    if (GetNode()->parent_) GetNode()->parent_->TellChildrenChanged();
    // the hooks run when all rectangles are right; one list, used as a stack
    static std::vector<Ref<Node>> changed;
    // A hook may call Update again. If the list holds 3 entries, the inner call starts at 3 and
    // cuts it back to 3, leaving the outer ones alone. Indices outlast a reallocation, and a Ref
    // turns null when a hook destroys its node.
    const std::size_t begin = changed.size();
    changed.emplace_back(GetNode());
    UpdateBelow(changed);
    for (std::size_t i = begin; i < changed.size(); ++i)
        if (Node* node = changed[i].Get(); node && node->active_) node->Notify(false, &Component::OnRectChanged);
    changed.resize(begin);
}

void RectTransform::UpdateBelow(std::vector<Ref<Node>>& changed) {
    for (Node* child : GetNode()->children_) {
        // An unchanged rectangle ends the descent, as those below depend on nothing else from
        // above.
        if (!child->rect_ || !child->rect_->Place(false)) continue;
        changed.emplace_back(child);
        child->rect_->UpdateBelow(changed);
    }
}

// Parents go first, since each child reads its parent's rectangle. Unlike Update it goes on below
// unchanged rectangles and calls no OnRectChanged.
void RectTransform::PlaceAll(Node& root) {
    if (root.rect_) root.rect_->Place(false);
    for (Node* child : root.children_) PlaceAll(*child);
}

// Size delta and anchored position stay, so the rectangle may move and change its size.
void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    anchorMin_ = min;
    anchorMax_ = max;
    Update();
}
void RectTransform::SetPivot(Vec2 pivot) {
    pivot_ = pivot;
    Update();
}
void RectTransform::SetSizeDelta(Vec2 size) {
    sizeDelta_ = size;
    Update();
}
// Only the difference goes into the size delta, as the anchors' share stays: -20 at a width of 180
// becomes -50 for 150.
void RectTransform::SetSize(Vec2 size) { SetSizeDelta(sizeDelta_ + size - Size()); }

void RectTransform::SetAnchoredPosition(Vec2 position) {
    const Vec2 place = reference_ + position;
    GetNode()->SetLocalPosition({place.x, place.y, GetNode()->LocalPosition().z});
}
Vec3 RectTransform::AnchoredPosition3D() const {
    return {anchoredPosition_.x, anchoredPosition_.y, GetNode()->LocalPosition().z};
}
void RectTransform::SetAnchoredPosition3D(Vec3 position) {
    const Vec2 place = reference_ + Vec2{position.x, position.y};
    GetNode()->SetLocalPosition({place.x, place.y, position.z});
}

// Distance of the lower left corner from the lower anchor: position 10, size delta 40 and pivot
// 0.5 give -10, and 30 for OffsetMax.
Vec2 RectTransform::OffsetMin() const { return anchoredPosition_ - Scale(sizeDelta_, pivot_); }
Vec2 RectTransform::OffsetMax() const { return OffsetMin() + sizeDelta_; }

void RectTransform::SetOffsetMin(Vec2 offset) {
    const Vec2 change = offset - OffsetMin();
    sizeDelta_ = sizeDelta_ - change;
    // Keeps the opposite corner in place: raising the offset from -10 to 0 makes size delta 30 and
    // position 15, so OffsetMax is still 30.
    anchoredPosition_ = anchoredPosition_ + Scale(change, Vec2{1, 1} - pivot_);
    Update();
}
void RectTransform::SetOffsetMax(Vec2 offset) {
    const Vec2 change = offset - OffsetMax();
    sizeDelta_ = sizeDelta_ + change;
    anchoredPosition_ = anchoredPosition_ + Scale(change, pivot_);
    Update();
}

// Axis 0 measures from the parent's left edge, any other from its top. Inset 10, size 40 and pivot
// 0.5 give 30 for x and -30 for y.
void RectTransform::SetInset(int axis, float inset, float size) {
    if (axis == 0) {
        anchorMin_.x = anchorMax_.x = 0;
        sizeDelta_.x = size;
        anchoredPosition_.x = inset + size * pivot_.x;
    } else {
        anchorMin_.y = anchorMax_.y = 1;
        sizeDelta_.y = size;
        anchoredPosition_.y = -inset - size * (1 - pivot_.y);
    }
    Update();
}

// ---- corners

std::array<Vec3, 4> RectTransform::LocalCorners() const {
    const float right = rect_.x + rect_.width, top = rect_.y + rect_.height;
    // Clockwise from the lower left.
    return {{{rect_.x, rect_.y, 0}, {rect_.x, top, 0}, {right, top, 0}, {right, rect_.y, 0}}};
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    std::array<Vec3, 4> corners = LocalCorners();
    for (Vec3& corner : corners) corner = GetNode()->TransformPoint(corner);
    return corners;
}

std::pair<Vec3, Vec3> RectTransform::BoundsOf(const Node& other) const {
    constexpr float Far = std::numeric_limits<float>::max();
    Vec3 low{Far, Far, Far}, high{-Far, -Far, -Far};
    for (const RectTransform* rect : other.AllBelow<RectTransform>()) {
        for (const Vec3 corner : rect->WorldCorners()) {
            const Vec3 point = GetNode()->InverseTransformPoint(corner);
            low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
            high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
        }
    }
    // Low is still above high when no active rectangle was found.
    return low.x > high.x ? std::pair<Vec3, Vec3>() : std::pair(low, high);
}

std::optional<Vec3> RectTransform::ScreenToWorld(Vec2 point, const Camera* camera) const {
    const Node& node = *GetNode();
    // Without a camera, screen points are taken as world x and y, and the ray starts far back on
    // z.
    const base::Ray ray = camera ? camera->ScreenRay(point) : base::Ray{{point.x, point.y, -1e4f}, Vec3::Forward};
    const Vec3 normal = node.Forward();
    const float slope = Dot(ray.direction, normal);
    // The ray runs nearly along the node's plane, and dividing would give a huge or infinite
    // distance.
    if (std::abs(slope) < 1e-6f) return std::nullopt;
    const float distance = Dot(node.Position() - ray.origin, normal) / slope;
    if (distance < 0) return std::nullopt;
    return ray.At(distance);
}

std::optional<Vec2> RectTransform::ScreenToLocal(Vec2 point, const Camera* camera) const {
    const std::optional<Vec3> world = ScreenToWorld(point, camera);
    if (!world) return std::nullopt;
    const Node::WorldPose& pose = GetNode()->World();
    const Vec3 distance = *world - pose.position;
    const float width = pose.x.SquaredLength(), height = pose.y.SquaredLength();
    if (width == 0 || height == 0) return std::nullopt;
    // The axes carry the scale, so the squared length takes it out: axis (2, 0, 0) and distance 6
    // give 12 / 4 = 3.
    return Vec2{Dot(distance, pose.x) / width, Dot(distance, pose.y) / height};
}

bool RectTransform::ContainsScreenPoint(Vec2 point, const Camera* camera) const {
    const std::optional<Vec2> local = ScreenToLocal(point, camera);
    return local && rect_.Contains(*local);
}

} // namespace engine
