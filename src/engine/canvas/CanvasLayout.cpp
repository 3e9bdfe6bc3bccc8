/*
 * Lays out trees of nodes along one axis at a time: sizes are gathered from the leaves up, then
 * rectangles are set from the top down. MarkLayout only queues the topmost node concerned in the
 * shared CanvasUpdates; RebuildLayout does the work, with widths finished before heights are asked
 * for. Groups keep their measurements in sizes_, which both answers the node above and steers
 * their own ApplyLayout, so measuring has to come before applying.
 */
#include "engine/canvas/CanvasLayout.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "engine/canvas/CanvasUpdates.h"
#include "engine/core/Node.h"

namespace engine {

namespace {

RectTransform& RectOf(const Component& component) {
    return base::Deref(component.GetNode()->GetRect(), "the layout's node has no rectangle");
}

// Every new size runs hooks, which may change the tree. So all lists here are walked by index against their live size.

/// What was destroyed keeps its room until the frame ends.
bool HasRoom(const Node& child) {
    // The check for a rectangle lets CollectChildren store GetRect() without testing it again.
    if (!child.ActiveSelf() || !child.GetRect()) return false;
    return !child.IsDoomed() || !child.IsBelow(CanvasUpdates::Get().early);
}

template<class F>
void EachLaidOutChild(const Node& node, F&& visit) {
    for (int i = 0; i < node.ChildCount(); ++i)
        if (Node* child = node.Child(i); HasRoom(*child)) visit(*child);
}

// T is an interface that does not derive from Component, hence the dynamic cast across from each
// component.
template<class T, class F>
void EachEnabled(const Node& node, F&& visit) {
    const auto& components = node.Components();
    for (std::size_t i = 0; i < components.size(); ++i)
        if (auto* found = dynamic_cast<T*>(components[i]); found && components[i]->IsActiveAndEnabled()) visit(*found);
}

// Children go first, because a group's answer is built from theirs.
void Measure(Node& node, int axis) {
    EachLaidOutChild(node, [=](Node& child) { Measure(child, axis); });
    EachEnabled<LayoutSource>(node, [=](LayoutSource& source) { source.MeasureLayout(axis); });
}

void Apply(Node& node, int axis) {
    // a size that the node gives itself counts before it places its children
    for (const bool groups : {false, true})
        EachEnabled<LayoutController>(node, [=](LayoutController& controller) {
            if ((dynamic_cast<LayoutGroup*>(&controller) != nullptr) == groups) controller.ApplyLayout(axis);
        });
    // Children come last: a group among them divides the size that this node has just given it.
    EachLaidOutChild(node, [=](Node& child) { Apply(child, axis); });
}

bool HasController(const Node& node) {
    for (const Component* component : node.Components())
        if (dynamic_cast<const LayoutController*>(component) && component->IsActiveAndEnabled()) return true;
    return false;
}

} // namespace

// Each of the three questions is settled on its own, so the minimum may come from one source and
// the preferred size from another. With no answer at all a size is 0.
LayoutSizes LayoutSizes::Of(const Node& node, int axis) {
    using Ask = float (LayoutSource::*)(int) const;
    const auto ask = [&](Ask question) {
        float size = 0;
        int priority = std::numeric_limits<int>::min();
        for (const Component* component : node.Components()) {
            const auto* source = dynamic_cast<const LayoutSource*>(component);
            if (!source || !component->IsActiveAndEnabled() || source->LayoutPriority() < priority) continue;
            const float answer = (source->*question)(axis);
            // A source without an answer must not raise the priority, or it would silence lower
            // ones. An element of priority 1 with minimum -1 leaves a group of priority 0 its 40;
            // with minimum 30 it decides, and the result is 30.
            if (answer < 0) continue;
            size = source->LayoutPriority() > priority ? answer : std::max(size, answer);
            priority = source->LayoutPriority();
        }
        return size;
    };
    const float min = ask(&LayoutSource::MinSize);
    // Keeps preferred at or above min, which the interpolation between them in LineLayoutGroup
    // relies on.
    return {min, std::max(min, ask(&LayoutSource::PreferredSize)), ask(&LayoutSource::FlexibleSize)};
}

// Climbs through an unbroken run of nodes with controllers and keeps the highest. The starting
// node may lack one, as a plain text in a row does; the first ancestor without one ends the climb.
// If none was found, nothing is queued.
void MarkLayout(Node& node) {
    CanvasUpdates& updates = CanvasUpdates::Get();
    Node* top = nullptr;
    for (Node* at = &node; at; at = at->Parent()) {
        if (HasController(*at))
            top = at;
        else if (at != &node)
            break;
    }
    // Changes that a running layout makes lead back to its own node and are dropped here;
    // otherwise each layout would queue itself again.
    if (top && top != updates.layingOut &&
        std::find(updates.layouts.begin(), updates.layouts.end(), top) == updates.layouts.end())
        updates.layouts.emplace_back(top);
}

void RebuildLayout(Node& node) {
    const Node*& layingOut = CanvasUpdates::Get().layingOut;
    // The former value is put back at the end, so that a rebuild started within another one leaves
    // the outer mark intact.
    const Node* const before = std::exchange(layingOut, &node);
    base::Guard("layout", [&] {
        // The width is applied before the height is measured, since the height of wrapped text
        // depends on the width it got.
        for (const int axis : {0, 1}) {
            Measure(node, axis);
            Apply(node, axis);
        }
    });
    layingOut = before;
}

void ContentSizeFitter::OnEnabled() {
    RectTransform::Of(*GetNode());
    MarkLayout(*GetNode());
}

void LayoutElement::OnEnabled() { MarkLayout(*GetNode()); }
void LayoutElement::OnDisabled() { MarkLayout(*GetNode()); }

// ---- groups

void LayoutGroup::OnEnabled() {
    RectTransform::Of(*GetNode());
    MarkLayout(*GetNode());
}
void LayoutGroup::OnDisabled() { MarkLayout(*GetNode()); }
void LayoutGroup::OnRectChanged() { MarkLayout(*GetNode()); }
void LayoutGroup::OnChildrenChanged() { MarkLayout(*GetNode()); }

void LayoutGroup::SetPadding(Padding padding) {
    padding_ = padding;
    MarkLayout(*GetNode());
}

// Leaving a child out only keeps this group from counting and placing it; Measure and Apply still
// descend into it. A disabled LayoutElement cannot exclude its node.
void LayoutGroup::CollectChildren() {
    children_.clear();
    EachLaidOutChild(*GetNode(), [this](Node& child) {
        const auto* element = child.Get<LayoutElement>();
        if (!element || !element->IsActiveAndEnabled() || !element->ignoreLayout) children_.push_back(child.GetRect());
    });
}

// With size 200, content 80 and padding 10 and 20, room is 90: content starts at 10 on the left,
// 55 centred, 100 on the right. Negative room lets centred content stick out on both sides.
float LayoutGroup::StartOf(int axis, float contentSize) const {
    const float room = RectOf(*this).Size()[axis] - contentSize - PaddingBoth(axis);
    return PaddingStart(axis) + room * AnchorShare(childAlignment, axis);
}

LayoutSizes LineLayoutGroup::ChildSizes(const RectTransform& child, int axis) const {
    LayoutSizes sizes;
    if (axis ? controlHeight : controlWidth)
        sizes = LayoutSizes::Of(*child.GetNode(), axis);
    else
        sizes.min = sizes.preferred = child.Size()[axis];
    if (axis ? expandHeight : expandWidth) sizes.flexible = std::max(sizes.flexible, 1.0f);
    return sizes;
}

void LineLayoutGroup::MeasureLayout(int axis) {
    CollectChildren();
    LayoutSizes total;
    for (const RectTransform* child : children_) {
        const LayoutSizes sizes = ChildSizes(*child, axis);
        if (axis == direction_) {
            total.min += sizes.min + spacing;
            total.preferred += sizes.preferred + spacing;
            total.flexible += sizes.flexible;
        } else {
            total.min = std::max(total.min, sizes.min);
            total.preferred = std::max(total.preferred, sizes.preferred);
            total.flexible = std::max(total.flexible, sizes.flexible);
        }
    }
    // Every child added one spacing, but there is one gap fewer than children. Three of 50 with
    // spacing 10 and padding 5 on both sides: 180 + 10 - 10 = 180. An empty group is just its
    // padding.
    const float around = PaddingBoth(axis) - (axis == direction_ && !children_.empty() ? spacing : 0);
    total.min += around;
    total.preferred = std::max(total.min, total.preferred + around);
    sizes_[axis] = total;
}

void LineLayoutGroup::ApplyLayout(int axis) {
    CollectChildren(); // a hook may have brought this group in unmeasured
    const float size = RectOf(*this).Size()[axis];
    const bool control = axis ? controlHeight : controlWidth;
    const auto place = [&](RectTransform& child, float start, float room) {
        // A child that keeps its own size is aligned within its room: 60 in a room of 100,
        // centred, begins 20 further on.
        const float own = control ? room : child.Size()[axis];
        child.SetInset(axis, start + (room - own) * AnchorShare(childAlignment, axis), own);
    };
    if (axis != direction_) {
        const float inner = size - PaddingBoth(axis);
        for (std::size_t i = 0; i < children_.size(); ++i) {
            RectTransform* child = children_[i];
            const LayoutSizes sizes = ChildSizes(*child, axis);
            // For an inner size of 100, a child with min 20 and preferred 60 gets 60, or 100 if
            // flexible. A min of 120 wins and overflows.
            const float room = std::max(sizes.min, std::min(inner, sizes.flexible > 0 ? inner : sizes.preferred));
            place(*child, StartOf(axis, room), room);
        }
        return;
    }
    const LayoutSizes& total = sizes_[axis];
    const float surplus = size - total.preferred;
    // A surplus of 100 over flexible sizes 1 and 3 makes 25 a share, so the children gain 25 and
    // 75.
    const float perShare = surplus > 0 && total.flexible > 0 ? surplus / total.flexible : 0;
    // Between the two totals all children grow in step: size 150 with min 100 and preferred 200
    // gives 0.5. Equal totals would divide by zero and count as fully grown.
    const float growth =
        total.preferred > total.min ? base::Clamp01((size - total.min) / (total.preferred - total.min)) : 1.0f;
    // Alignment matters only if no child takes the surplus. StartOf subtracts the padding itself,
    // so it is removed from the total first.
    float start =
        total.flexible == 0 && surplus > 0 ? StartOf(axis, total.preferred - PaddingBoth(axis)) : PaddingStart(axis);
    for (std::size_t i = 0; i < children_.size(); ++i) {
        RectTransform* child = children_[i];
        const LayoutSizes sizes = ChildSizes(*child, axis);
        const float room = base::Lerp(sizes.min, sizes.preferred, growth) + sizes.flexible * perShare;
        place(*child, start, room);
        start += room + spacing;
    }
}

// The result is at least 1 in every case, as callers divide by it. Seven children in three fixed
// rows need (7 + 2) / 3 = 3 columns.
int GridLayoutGroup::Columns(float width) const {
    const int count = static_cast<int>(children_.size()), fixed = std::max(constraintCount, 1);
    if (constraint == Constraint::FixedColumnCount) return fixed;
    if (constraint == Constraint::FixedRowCount) return std::max((count + fixed - 1) / fixed, 1);
    const float cell = cellSize.x + spacing.x;
    if (cell <= 0) return std::max(count, 1);
    // The last column needs no spacing, so one is added to the width: 320 with cells of 100 and
    // spacing 10 gives 330 / 110 = 3. The small extra keeps rounding from losing a column that
    // just fits.
    return std::clamp(base::ToInt32((width - PaddingBoth(0) + spacing.x + 0.001f) / cell), 1, std::max(count, 1));
}

void GridLayoutGroup::MeasureLayout(int axis) {
    CollectChildren();
    const int count = static_cast<int>(children_.size());
    const bool flexible = constraint == Constraint::Flexible;
    const auto sizeOf = [&](int cells) {
        return PaddingBoth(axis) + (cellSize[axis] + spacing[axis]) * static_cast<float>(cells) -
               (cells > 0 ? spacing[axis] : 0);
    };
    if (axis == 0) {
        // A flexible grid asks for one column at least and prefers a nearly square shape: ten
        // children prefer four columns.
        const int square = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
        // Columns(0) is reached only with a fixed constraint, where the width is not read.
        const int columns = flexible ? square : std::min(Columns(0), count);
        sizes_[0] = {sizeOf(flexible ? std::min(count, 1) : columns), sizeOf(columns), 0};
    } else {
        const int columns = Columns(RectOf(*this).Size().x);
        sizes_[1].min = sizes_[1].preferred = sizeOf((count + columns - 1) / columns);
    }
}

void GridLayoutGroup::ApplyLayout(int axis) {
    CollectChildren();
    const int columns = Columns(RectOf(*this).Size().x);
    const int count = static_cast<int>(children_.size());
    // Counts only columns in use, so that a short single row is aligned by its real width.
    const int lines = axis ? (count + columns - 1) / columns : std::min(columns, count);
    const float step = cellSize[axis] + spacing[axis];
    const float start = StartOf(axis, step * static_cast<float>(lines) - spacing[axis]);
    // Child 4 in three columns lands in column 4 % 3 = 1 and row 4 / 3 = 1.
    for (int i = 0; i < std::ssize(children_); ++i)
        children_[static_cast<std::size_t>(i)]->SetInset(
            axis, start + step * static_cast<float>(axis ? i / columns : i % columns), cellSize[axis]);
}

void ContentSizeFitter::ApplyLayout(int axis) {
    const Fit fit = axis ? verticalFit : horizontalFit;
    if (fit == Fit::Unconstrained) return;
    // Reads the sources on this same node, such as a group or a text, which Measure has brought up
    // to date for this axis.
    const LayoutSizes sizes = LayoutSizes::Of(*GetNode(), axis);
    RectTransform& rect = RectOf(*this);
    const float size = fit == Fit::MinSize ? sizes.min : sizes.preferred;
    rect.SetSize(axis ? Vec2{rect.Size().x, size} : Vec2{size, rect.Size().y});
}

} // namespace engine
