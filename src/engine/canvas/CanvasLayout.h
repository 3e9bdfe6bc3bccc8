#pragma once

#include "engine/core/RectTransform.h"

namespace engine {

/// A component that says how large its node should be. Axis 0 is the width, 1 the height. A negative size is none.
class LayoutSource {
public:
    virtual ~LayoutSource() = default;
    /// Comes before the questions, when everything below has answered. Heights come when the widths are settled.
    virtual void MeasureLayout(int /*axis*/) {}
    virtual float MinSize(int /*axis*/) const { return -1; }
    virtual float PreferredSize(int /*axis*/) const { return -1; }
    /// Its share of what is left over.
    virtual float FlexibleSize(int /*axis*/) const { return -1; }
    /// The highest one on a node that has a size decides; among equals the largest size.
    virtual int LayoutPriority() const { return 0; }
};

/// A component that sizes or places rectangles.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    virtual void ApplyLayout(int axis) = 0;
};

struct LayoutSizes {
    float min = 0, preferred = 0, flexible = 0;
    /// Of all sources on the node.
    static LayoutSizes Of(const Node& node, int axis);
};

/// The node, or something in it that layouts look at, has changed: it is laid out at the end of the frame.
void MarkLayout(Node& node);
/// Lays out everything at and below the node now.
void RebuildLayout(Node& node);

/// Sizes set by hand.
class LayoutElement : public Component, public LayoutSource {
public:
    bool ignoreLayout = false;
    Vec2 min{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
    int priority = 1;

    float MinSize(int axis) const override { return axis ? min.y : min.x; }
    float PreferredSize(int axis) const override { return axis ? preferred.y : preferred.x; }
    float FlexibleSize(int axis) const override { return axis ? flexible.y : flexible.x; }
    int LayoutPriority() const override { return priority; }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("ignoreLayout", ignoreLayout);
        v("min", min);
        v("preferred", preferred);
        v("flexible", flexible);
        v("priority", priority);
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

enum class TextAnchor {
    UpperLeft = 0,
    UpperCenter = 1,
    UpperRight = 2,
    MiddleLeft = 3,
    MiddleCenter = 4,
    MiddleRight = 5,
    LowerLeft = 6,
    LowerCenter = 7,
    LowerRight = 8
};
/// 0 for left and top, 0.5, 1.
constexpr float AnchorShare(TextAnchor anchor, int axis) {
    const int number = static_cast<int>(anchor);
    return static_cast<float>(axis ? number / 3 : number % 3) * 0.5f;
}

/// Places the active children of its node.
class LayoutGroup : public Component, public LayoutSource, public LayoutController {
public:
    struct Padding {
        int left = 0, right = 0, top = 0, bottom = 0;
        template<class V>
        void Fields(V& v) {
            v("left", left);
            v("right", right);
            v("top", top);
            v("bottom", bottom);
        }
    };
    TextAnchor childAlignment = TextAnchor::UpperLeft;

    const Padding& GetPadding() const { return padding_; }
    void SetPadding(Padding padding);

    float MinSize(int axis) const override { return sizes_[axis].min; }
    float PreferredSize(int axis) const override { return sizes_[axis].preferred; }
    float FlexibleSize(int axis) const override { return sizes_[axis].flexible; }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("padding", padding_);
        v("childAlignment", childAlignment);
    }

protected:
    LayoutGroup() { Wants(EachChildChange); }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectChanged() override;
    void OnChildrenChanged() override;

    /// The active children that take part.
    void CollectChildren();
    float PaddingStart(int axis) const { return static_cast<float>(axis ? padding_.top : padding_.left); }
    float PaddingBoth(int axis) const {
        return PaddingStart(axis) + static_cast<float>(axis ? padding_.bottom : padding_.right);
    }
    /// Where content of a size begins, from the left or from the top.
    float StartOf(int axis, float contentSize) const;

    std::vector<RectTransform*> children_;
    LayoutSizes sizes_[2];

private:
    Padding padding_;
};

/// Children in a row or a column.
class LineLayoutGroup : public LayoutGroup {
public:
    float spacing = 0;
    /// Else the children keep their own sizes.
    bool controlWidth = true, controlHeight = true;
    /// Children share the room that is left over, also those that did not ask for it.
    bool expandWidth = true, expandHeight = true;

    void MeasureLayout(int axis) override;
    void ApplyLayout(int axis) override;

    template<class V>
    void Fields(V& v) {
        LayoutGroup::Fields(v);
        v("spacing", spacing);
        v("controlWidth", controlWidth);
        v("controlHeight", controlHeight);
        v("expandWidth", expandWidth);
        v("expandHeight", expandHeight);
    }

protected:
    explicit LineLayoutGroup(int direction) : direction_(direction) {}

private:
    LayoutSizes ChildSizes(const RectTransform& child, int axis) const;
    int direction_;
};
class HorizontalLayoutGroup : public LineLayoutGroup {
public:
    HorizontalLayoutGroup() : LineLayoutGroup(0) {}
};
class VerticalLayoutGroup : public LineLayoutGroup {
public:
    VerticalLayoutGroup() : LineLayoutGroup(1) {}
};

/// Children in cells of one size, row by row from the upper left.
class GridLayoutGroup : public LayoutGroup {
public:
    enum class Constraint { Flexible = 0, FixedColumnCount = 1, FixedRowCount = 2 };
    Vec2 cellSize{100, 100}, spacing;
    Constraint constraint = Constraint::Flexible;
    int constraintCount = 2;

    void MeasureLayout(int axis) override;
    void ApplyLayout(int axis) override;

    template<class V>
    void Fields(V& v) {
        LayoutGroup::Fields(v);
        v("cellSize", cellSize);
        v("spacing", spacing);
        v("constraint", constraint);
        v("constraintCount", constraintCount);
    }

private:
    int Columns(float width) const;
};

/// Makes its node as large as its content wants.
class ContentSizeFitter : public Component, public LayoutController {
public:
    enum class Fit { Unconstrained = 0, MinSize = 1, PreferredSize = 2 };
    Fit horizontalFit = Fit::Unconstrained, verticalFit = Fit::Unconstrained;

    void ApplyLayout(int axis) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("horizontalFit", horizontalFit);
        v("verticalFit", verticalFit);
    }

protected:
    void OnEnabled() override;
};

} // namespace engine
