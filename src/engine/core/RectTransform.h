#pragma once

#include "engine/core/Component.h"

#include <array>
#include <optional>

namespace engine {

class Camera;

/// Gives its node a rectangle, whose place and size hang on the rectangle of the parent.
///
/// The anchors are two points of the parent's rectangle, from (0, 0) for its lower left to (1, 1) for its upper right
/// corner. The size is that of the field between them plus the size delta. The pivot is the point of the own rectangle
/// that lies at the node's position; the anchored position is its distance from the same point of the anchors' field.
///
/// Position and anchored position always agree, whichever of them is set. A node without a rectangle is a point to its
/// children.
class RectTransform final : public Component {
public:
    // The rectangle is up to date after each call; OnRectChanged has been called where it is another one now.
    Vec2 AnchorMin() const { return anchorMin_; }
    Vec2 AnchorMax() const { return anchorMax_; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 Pivot() const { return pivot_; }
    void SetPivot(Vec2 pivot);
    Vec2 SizeDelta() const { return sizeDelta_; }
    void SetSizeDelta(Vec2 size);
    Vec2 AnchoredPosition() const { return anchoredPosition_; }
    void SetAnchoredPosition(Vec2 position);
    /// With the node's local z.
    Vec3 AnchoredPosition3D() const;
    void SetAnchoredPosition3D(Vec3 position);
    /// From the lower left anchor to the lower left corner.
    Vec2 OffsetMin() const;
    void SetOffsetMin(Vec2 offset);
    /// From the upper right anchor to the upper right corner.
    Vec2 OffsetMax() const;
    void SetOffsetMax(Vec2 offset);

    /// In the node's own space.
    const base::Rect& GetRect() const { return rect_; }
    Vec2 Size() const { return {rect_.width, rect_.height}; }
    /// Changes the size delta so that the rectangle has this size now.
    void SetSize(Vec2 size);

    /// Hangs it on one side of the parent: the left for axis 0, the top for axis 1.
    void SetInset(int axis, float inset, float size);

    /// Lower left, upper left, upper right, lower right.
    std::array<Vec3, 4> LocalCorners() const;
    std::array<Vec3, 4> WorldCorners() const;
    /// The smallest box, in this node's space, around the other node's rectangle and all below it that are active.
    /// Its first and last corner.
    std::pair<Vec3, Vec3> BoundsOf(const Node& other) const;

    // Screen points are pixels; without a camera they are points of the world, as on an overlay canvas.
    /// The point of the rectangle's plane behind a screen point; none when the plane isn't met.
    std::optional<Vec3> ScreenToWorld(Vec2 point, const Camera* camera) const;
    std::optional<Vec2> ScreenToLocal(Vec2 point, const Camera* camera) const;
    bool ContainsScreenPoint(Vec2 point, const Camera* camera) const;

    /// The node's, added when it is missing.
    static RectTransform& Of(Node& node);
    /// Counts what may put a rectangle on another canvas.
    static unsigned treeVersion;
    /// Works out the rectangles of a tree whose members were filled without the calls above.
    static void PlaceAll(Node& root);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("anchorMin", anchorMin_);
        v("anchorMax", anchorMax_);
        v("pivot", pivot_);
        v("sizeDelta", sizeDelta_);
        v("anchoredPosition", anchoredPosition_);
    }

protected:
    void End() override;

private:
    friend class Node;

    void OnAttached() override;
    /// Works out the rectangle anew and passes the change on. The node keeps either its position or its distance from
    /// the anchors.
    void Update(bool keepPosition = false);
    /// Works out this rectangle alone, without the hooks; tells whether it is another one now.
    bool Place(bool keepPosition);
    void UpdateBelow(std::vector<Ref<Node>>& changed);
    /// The node was moved.
    void Follow();

    Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f};
    Vec2 pivot_{0.5f, 0.5f};
    Vec2 sizeDelta_{100, 100};
    Vec2 anchoredPosition_;

    base::Rect rect_{-50, -50, 100, 100};
    Vec2 reference_; // the anchors' point, in the parent's space
};

} // namespace engine
