// Scroll views, what is added to them, and layouts.
#include "api/ui/UIFacades.h"
#include "ui/ScriptValues.h"
#include "ui/widgets/ScrollWidgets.h"
#include "ui/widgets/SmallWidgets.h"

namespace LuaInterfaces {
namespace {

using namespace engine;

// Tests all that Overhang dereferences without a test of its own, so it must be asked before
// Overhang.
bool IsWhole(const ScrollRect* scroll) { return scroll && scroll->content && scroll->GetNode()->GetRect(); }

/// How much higher the content is than the view.
float Overhang(const ScrollRect& scroll) { return scroll.content->Size().y - scroll.GetNode()->GetRect()->Size().y; }

void ScrollRect_SetPosition(ScrollRect* scroll, float x, float y) {
    if (!IsWhole(scroll)) return;
    scroll->StopMovement(); // also where it is just then
    scroll->content->SetAnchoredPosition({x, y});
}

void ScrollRect_SetToEnd(ScrollRect* scroll) {
    if (IsWhole(scroll)) scroll->ScrollToEnd(1);
}

/// As it was laid out last: scripts ask behind a new item whether the reader was at the end before it.
bool ScrollRect_IsNearEnd(ScrollRect* scroll) {
    // A tolerance in units of the content's position. With content 500 high in a view of 300 the
    // overhang is 200, and a position from 199.9 on counts as the end. Content that fits into the
    // view is at its end wherever it stands; a scroll view without content or rect is not.
    constexpr float Near = 0.1f;
    return IsWhole(scroll) &&
           (Overhang(*scroll) <= 0 || scroll->content->AnchoredPosition().y >= Overhang(*scroll) - Near);
}

// Measures from the scrolled position to the content's end and doesn't take off the view's height:
// 500 of content at position 200 gives 300. A negative height counts as 0. The view's own rect
// isn't used, so the test is weaker than IsWhole.
float GetScrollEdgeLength(ScrollRect* scroll) {
    if (!scroll || !scroll->content) return 0;
    return std::max(scroll->content->SizeDelta().y, 0.0f) - scroll->content->AnchoredPosition().y;
}

/// An operation of a component on the view's node, which gets one where it has none.
template<auto Operation>
struct OnAdded;
// Reads class, result and arguments from the member pointer, so that Call takes the node and then
// just what the operation takes. For an empty node it returns R(): false, 0, or nothing for void.
template<class C, class R, class... A, R (C::*Operation)(A...)>
struct OnAdded<Operation> {
    static R Call(AnyNode scroll, A... arguments) {
        return scroll ? (scroll.GetOrAdd<C>()->*Operation)(arguments...) : R();
    }
};
// A pointer to a const member is another type and doesn't match the case above, so the queries
// need this one. They too add the component when it is absent.
template<class C, class R, R (C::*Operation)() const>
struct OnAdded<Operation> {
    static R Call(AnyNode scroll) { return scroll ? (scroll.GetOrAdd<C>()->*Operation)() : R(); }
};

/// Calls the operation of the node's component, where it has one.
template<class C, void (C::*Operation)()>
void OnExisting(AnyNode scroll) {
    // Unlike OnAdded it makes no component, so updating or cleaning up a node that never had one
    // leaves it unchanged.
    if (C* component = scroll.Get<C>()) (component->*Operation)();
}

// Not done through OnAdded, whose answer for an empty node would be 0; -1 can be told from a page
// number.
int ScrollPage_GetPage(AnyNode scroll) { return scroll ? scroll.GetOrAdd<UIPageScroll>()->CurrentPage() : -1; }

void ScrollVelocity_ScrollTo(AnyNode scroll, float normalize_postion, float speed, bool IsToEnd) {
    auto* velocity = scroll.GetOrAdd<UIVelocityScroll>();
    if (!velocity) return;
    // Runs before each ScrollTo, also when the component was there already.
    velocity->Init();
    velocity->ScrollTo(normalize_postion, speed, IsToEnd);
}

// Sets both arrows at each call, so one that the script leaves empty replaces an earlier one with
// null.
void ScrollArraw_Init(AnyNode scroll, AnyNode begin_arraw, AnyNode end_arraw) {
    auto* arrows = scroll.GetOrAdd<UIArrawScroll>();
    if (!arrows) return;
    arrows->BeginArraw = begin_arraw.node;
    arrows->EndArraw = end_arraw.node;
}

void ScrollSibling_SetSibling(AnyNode scroll, AnyNode tran, int index) {
    if (scroll) scroll.GetOrAdd<UISiblingScroll>()->SetSibling(tran, index);
}

// The template argument chooses whether the width or the height follows the source. The source's
// rect is tested before GetOrAdd, so a source without one doesn't leave an idle component on the
// node.
template<void (UIFixSize::*Follow)(RectTransform*)>
void FixSize(AnyNode comp, AnyNode source) {
    if (comp && source.Rect()) (comp.GetOrAdd<UIFixSize>()->*Follow)(source.Rect());
}

void SetVerticalLayoutGroup(VerticalLayoutGroup* vertical, int top, int bottom, int left, int right) {
    // The script's order is top, bottom, left, right, but the padding starts with left and right:
    // 1, 2, 3, 4 is passed on as {3, 4, 1, 2}.
    if (vertical) vertical->SetPadding({left, right, top, bottom});
}

void ForceRebuildLayoutImmediate(engine::Object* comp) {
    // The script may pass any engine object. Null and objects that are no RectTransform fail the
    // cast and are ignored.
    if (auto* rect = dynamic_cast<RectTransform*>(comp)) RebuildLayout(*rect->GetNode());
}

} // namespace

void RegisterUIScrolling(script::Module& facade) {
    // Operations with a plain signature are registered through OnAdded or OnExisting; those that
    // need another default, a conversion or several steps have a function of their own above.
    facade.Function("ScrollRect_SetPosition", &ScrollRect_SetPosition)
        .Function("ScrollRect_SetToEnd", &ScrollRect_SetToEnd)
        .Function("ScrollRect_IsNearEnd", &ScrollRect_IsNearEnd)
        .Function("GetScrollEdgeLength", &GetScrollEdgeLength)

        .Function("ScrollPage_Init", &OnAdded<&UIPageScroll::SetArraw>::Call)
        .Function("ScrollPage_UpdatePages", &OnExisting<UIPageScroll, &UIPageScroll::UpdatePages>)
        .Function("ScrollPage_SetPage", &OnAdded<&UIPageScroll::SetCurrentPage>::Call)
        .Function("ScrollPage_GetPage", &ScrollPage_GetPage)
        .Function("ScrollPage_NextPage", &OnAdded<&UIPageScroll::NextPage>::Call)
        .Function("ScrollPage_IsLeftover", &OnAdded<&UIPageScroll::IsLeftover>::Call)
        .Function("ScrollPage_IsRightover", &OnAdded<&UIPageScroll::IsRightover>::Call)
        .Function("ScrollPage_CleanUp", &OnExisting<UIPageScroll, &UIPageScroll::CleanUp>)

        .Function("ScrollVelocity_ScrollTo", &ScrollVelocity_ScrollTo)
        .Function("ScrollVelocity_GetScrollPos", &OnAdded<&UIVelocityScroll::GetScrollPos>::Call)
        .Function("ScrollVelocity_CleanUp", &OnExisting<UIVelocityScroll, &UIVelocityScroll::CleanUp>)

        .Function("ScrollArraw_Init", &ScrollArraw_Init)
        .Function("ScrollSibling_SetSibling", &ScrollSibling_SetSibling)
        .Function("ScrollSibling_CleanUp", &OnAdded<&UISiblingScroll::CleanUp>::Call)
        .Function("FixSize_SetWidth", &FixSize<&UIFixSize::SetWidth>)
        .Function("FixSize_SetHeight", &FixSize<&UIFixSize::SetHeight>)

        .Function("SetVerticalLayoutGroup", &SetVerticalLayoutGroup)
        .Function("ForceUpdateCanvases", &Canvas::UpdateAll)
        .Function("ForceRebuildLayoutImmediate", &ForceRebuildLayoutImmediate);
}

} // namespace LuaInterfaces
