/*
 * Shows a long list with few children. A cell's number and its place are computed from each other,
 * so a child's position tells which item it stands for. Jumps, resets and rolling go through
 * MoveContent; WrapContent then spreads the children over the cells from the first one in view
 * onwards, and UpdateItem calls the script functions for those that need filling. Offsets are
 * measured from startPos, which InitValue records, so it has to run before them.
 */
#include "ui/widgets/GridAndLoop.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"

#include <limits>

using namespace engine;

// The two functions are scripts, and may do anything to the list: children are taken one by one, by their number.

namespace {
Vec2 PlaceOf(const Node& node) { return {node.LocalPosition().x, node.LocalPosition().y}; }
} // namespace

Node* GridAndLoop::ChildAt(int index) const {
    return index < ChildCount() ? base::At(mChild, index).node.Get() : nullptr;
}

// Inverse of GetCenterPositionByRealIndex. With cells of 100 by 100 and three across, (150, -250)
// gives row 2 and column 1, thus 3 * 2 + 1 = 7 when arranged row by row. A point on the border of
// two cells counts to the earlier one.
int GridAndLoop::getRealIndex(Vec2 position) const {
    const int row = base::ToInt32(std::ceil(-position.y / Cell().y)) - 1;
    const int column = base::ToInt32(std::ceil(position.x / Cell().x)) - 1;
    return arrangeType == ArrangeType::Horizontal ? Across() * row + column : Across() * column + row;
}

Vec2 GridAndLoop::GetCenterPositionByRealIndex(int realIndex) const {
    int column = realIndex % Across(), row = realIndex / Across();
    if (arrangeType == ArrangeType::Vertical) std::swap(column, row);
    return {(static_cast<float>(column) + 0.5f) * Cell().x, -(static_cast<float>(row) + 0.5f) * Cell().y};
}

int GridAndLoop::IndexOf(const Node& child) const { return getRealIndex(PlaceOf(child)); }

// Can be negative: unscrolled, the row comes out as -1, so three across give -3, and WrapContent
// raises that to a valid first number. Scrolled by 250 with cells 100 high, it is row 2 and number
// 6.
int GridAndLoop::TopIndex() const { return getRealIndex({static_cast<float>(cell_x / 2), -Scrolled()}); }

RectTransform& GridAndLoop::Content() const { return RectTransform::Of(*GetNode()); }

float GridAndLoop::Scrolled() const { return Content().AnchoredPosition().y - startPos.y; }

bool GridAndLoop::IsScrolledDown() const {
    if (!isInit || !mParentScroll || mHorizontal || arrangeType != ArrangeType::Horizontal) return false;
    const Node* view = GetNode()->Parent();
    const RectTransform* rect = view ? view->GetRect() : nullptr;
    const float top = rect ? rect->GetRect().y + rect->GetRect().height : 0;
    // A list that begins further down may be scrolled, and its first row still be in view.
    return Scrolled() > 0 && GetNode()->LocalPosition().y > top;
}

// Ten items, three across, make four rows; at 100 each in a view 250 high, that leaves 150 to
// scroll. Without a scroll view, or column by column, the huge value means that no offset counts
// as too far.
float GridAndLoop::LastOffset() const {
    if (!mParentScroll || arrangeType != ArrangeType::Horizontal) return std::numeric_limits<float>::max();
    const auto& view =
        mParentScroll->viewport ? *mParentScroll->viewport : RectTransform::Of(*mParentScroll->GetNode());
    const float rows = std::ceil(static_cast<float>(maxIndex) / static_cast<float>(Across()));
    return std::max(rows * Cell().y - view.Size().y, 0.0f);
}

void GridAndLoop::PlaceChild(Node& child, int realIndex) const {
    const Vec2 centre = GetCenterPositionByRealIndex(realIndex);
    child.SetLocalPosition({centre.x, centre.y, 0});
}

void GridAndLoop::MoveContent(Vec2 position) {
    const Vec2 before = Content().AnchoredPosition();
    Content().SetAnchoredPosition(position);
    // A finger or another jump may bring it back before the view has seen it here.
    if (mParentScroll && position != before) mParentScroll->TellAgain();
}

void GridAndLoop::InitValue() {
    ConstraintCount = Across();
    if (minIndex < -1) minIndex = 0;
    if (maxIndex < -1) maxIndex = 0;
    minIndex = std::min(minIndex, maxIndex);
    Content().SetPivot({0, 1});
    if (mParentScroll) {
        mHorizontal = mParentScroll->horizontal;
        // Taken off before it is added, as InitValue runs with every InitList and must leave one
        // subscription.
        mParentScroll->onValueChanged.Remove({this, &GridAndLoop::OnScrolled});
        mParentScroll->onValueChanged.Add({this, &GridAndLoop::OnScrolled});
    }
    // Recorded the first time only; later the content may be scrolled, and that place would pass
    // for the top.
    if (!std::exchange(isInit, true)) startPos = Content().AnchoredPosition();
}

void GridAndLoop::InitList(bool forceUpdate) {
    InitValue();
    mChild.clear();
    // A new entry is bound to nothing, so its first UpdateItem makes no unbind call.
    for (Node* child : GetNode()->Children()) mChild.push_back({child, std::nullopt});
    if (!forceUpdate) ResetChildPosition();
}

void GridAndLoop::ResetChildPosition() {
    for (int index = 0; index < ChildCount(); ++index) {
        Node* child = ChildAt(index);
        if (!child) continue;
        PlaceChild(*child, index);
        child->SetActive(IsItem(index));
        if (!IsItem(index)) continue;
        // The numbers rise, so the content ends up reaching to the last child that has an item.
        UpdateRectsize(PlaceOf(*child));
        UpdateItem(*child, index, index);
    }
}

void GridAndLoop::LayOut() {
    // Read before InitList, which puts the children back to the first cells and resizes the
    // content for them.
    const float scrolled = isInit ? std::min(Scrolled(), LastOffset()) : 0;
    InitList(false);
    if (mHorizontal || scrolled <= 0) return;
    JumpContentPostion(0, scrolled);
}

// A negative count leaves minIndex alone, and InitValue then limits both. If the view stays,
// InitList only collects the children, and the forced WrapContent fills them where the view is.
void GridAndLoop::SetMaxIndex(int count, bool isForce) {
    maxIndex = count;
    if (count >= 0) minIndex = 0;
    // Put back to the first cells, the few children would make the content too short for where the view is.
    const bool stays = isForce || IsScrolledDown();
    InitList(stays);
    if (!stays) return;
    FixMaxRectsize();
    // Items may have gone from where the view is.
    if (!mHorizontal && Scrolled() > LastOffset()) MoveContent(startPos + Vec2{0, LastOffset()});
    WrapContent(true);
}

void GridAndLoop::SetAutoLoop(bool on) {
    AutoLoop = on;
    if (on) SetEnabled(true);
}

void GridAndLoop::Release() {
    initItemFunc.Reset();
    unbindItemFunc.Reset();
    mChild.clear();
}

void GridAndLoop::ResetPosition() {
    if (isInit) MoveContent(startPos);
}

void GridAndLoop::MoveToTop() {
    ResetPosition();
    WrapContent(false);
}

// A number always falls to the child of its remainder, so children still in view keep their cells.
// With five children, numbers 6 to 10 belong to children 1, 2, 3, 4 and 0; when the first becomes
// 9, children 4 and 0 stay and only 1, 2 and 3 move, to 11, 12 and 13.
void GridAndLoop::WrapContent(bool forceUpdate) {
    if (mHorizontal) return;
    const int first = std::max({std::min(TopIndex(), maxIndex), minIndex, 0});
    for (int i = 0; i < ChildCount(); ++i) {
        const int realIndex = first + i;
        if (realIndex < 0) return; // the numbers have run out
        const int index = realIndex % ChildCount();
        // The script behind UpdateItem may destroy the child, hence the second test before
        // SetActive.
        const Ref<Node> child = ChildAt(index);
        if (!child) continue;
        const int oldIndex = IndexOf(*child);
        if (oldIndex != realIndex || forceUpdate) {
            PlaceChild(*child, realIndex);
            if (IsItem(realIndex)) {
                UpdateItem(*child, index, realIndex);
                const Vec2 place = GetCenterPositionByRealIndex(realIndex);
                // On the way down the content grows with the cells. On the way up it keeps its
                // length, unless the cell lies outside it.
                if (oldIndex < realIndex || forceUpdate || IsOutside(place)) UpdateRectsize(place);
            }
        }
        if (child) child->SetActive(IsItem(realIndex));
    }
}

// Fills the children where they stand, taking each item from the child's position. In a list that
// scrolls sideways it hides children without an item but doesn't show hidden ones.
void GridAndLoop::ForceUpdateItem() {
    if (!isInit) InitValue();
    for (int index = 0; index < ChildCount(); ++index) {
        const Ref<Node> child = ChildAt(index);
        if (!child) continue;
        const int realIndex = IndexOf(*child);
        const bool isItem = IsItem(realIndex);
        if (isItem) UpdateItem(*child, index, realIndex);
        if (child && (!isItem || !mHorizontal)) child->SetActive(isItem);
    }
}

void GridAndLoop::UpdateItem(Node& item, int index, int realIndex) {
    const auto child = std::ranges::find_if(mChild, [&](const Child& each) { return each.node == &item; });
    // The new number is stored before any script runs, and the iterator isn't used after that,
    // since a script may rebuild mChild. A child going from item 4 to 9 gets an unbind for 4 and a
    // bind for 9; filling 9 again only binds.
    const auto before = child == mChild.end() ? std::nullopt : std::exchange(child->boundTo, realIndex);
    // One that fails leaves the others their places.
    if (before && *before != realIndex) base::Guard("item of a list", [&] { unbindItemFunc(*before); });
    base::Guard("item of a list", [&] { initItemFunc(&item, index, realIndex); });
}

// For a centre of (150, -250), cells of 100 and three across, row by row, the content becomes 300
// wide and 50 + 250 = 300 high.
void GridAndLoop::UpdateRectsize(Vec2 position) {
    const Vec2 full = Cell() * static_cast<float>(Across());
    Content().SetSizeDelta(arrangeType == ArrangeType::Vertical ? Vec2{position.x + Cell().x / 2, full.y}
                                                                : Vec2{full.x, Cell().y / 2 - position.y});
}

bool GridAndLoop::IsOutside(Vec2 position) const {
    const Vec2 size = Content().SizeDelta();
    return arrangeType == ArrangeType::Vertical ? position.x > size.x : -position.y > size.y;
}

void GridAndLoop::FixMaxRectsize() {
    if (arrangeType != ArrangeType::Horizontal) return;
    const auto across = static_cast<float>(Across());
    const float height = std::ceil(static_cast<float>(maxIndex) / across) * Cell().y;
    if (height < Content().SizeDelta().y) Content().SetSizeDelta({Cell().x * across, height});
}

void GridAndLoop::JumpContentIndex(int realIndex) {
    // With three across and cells of 100, item 8 is number 7 in row 2, whose centre is at -250;
    // 250 - 50 scrolls to its upper edge at 200. Zero and below lead to the first item.
    JumpContentPostion(0, -GetCenterPositionByRealIndex(std::max(realIndex, 1) - 1).y - static_cast<float>(cell_y / 2));
}

void GridAndLoop::JumpContentPostion(float x, float y) {
    if (!isInit) InitValue();
    // The content is first made long enough for the target and a row per child, then moved, and
    // only then cut back to the last row.
    UpdateRectsize({x, -y - static_cast<float>(ChildCount()) * Cell().y});
    const Vec2 before = Content().AnchoredPosition(), place = startPos + Vec2{x, y};
    MoveContent(place);
    FixMaxRectsize();
    if ((place - before).Length() < 1) WrapContent(false); // the view tells only of what has moved
}

void GridAndLoop::OnFrame() {
    if (AutoLoop) return AutoChangeRect();
    // Without rolling, one frame's layout is enough. Switching off comes first, so that a script
    // that calls SetAutoLoop(true) during the layout isn't overruled.
    SetEnabled(false);
    LayOut();
}

bool GridAndLoop::HasRolledOver() const {
    // With one cell across, 20 items and 6 children, this holds when number 14 is on top: 14 + 1
    // equals 20 + 1 - 6.
    if ((TopIndex() + 1) / Across() == maxIndex + 1 - ChildCount()) return true;
    return Scrolled() > LastOffset(); // a finger may have moved it past that row, or items have gone
}

void GridAndLoop::AutoChangeRect() {
    constexpr float UnitsPerSecond = 10; // at a LoopSpeed of 1
    const bool isAllInView = LastOffset() <= 0;
    if (!startLoop || isAllInView || !Application::Get().isPlaying) return;
    // With a LoopNum of 10, 6 children and cells 100 high, it goes on from 400 below the start.
    // Otherwise it advances by time: a LoopSpeed of 0.1 makes one unit per second.
    if (HasRolledOver())
        MoveContent(startPos + Vec2{0, Cell().y * static_cast<float>(LoopNum - ChildCount())});
    else
        MoveContent(Content().AnchoredPosition() + Vec2{0, Time::Delta() * UnitsPerSecond * LoopSpeed});
    WrapContent(false);
}

bool GridAndLoop::Handles(PointerKind kind) const { return IsOneOf(kind, PointerKind::Down, PointerKind::Up); }

void GridAndLoop::OnPointer(PointerKind kind, PointerEventData&) { startLoop = kind == PointerKind::Up; }
