/*
 * Glides a view to whole pages, fits content to its layout, reorders items and switches arrows,
 * each in a component of its own. For pages, a drag or a button only changes the page number; the
 * late frame then counts the pages and moves the content towards the nearest one that exists.
 * Order and arrows are polled each frame, while fitting waits for ScrollTo. The helpers below pick
 * height or width, so the rest serves both directions.
 */
#include "ui/widgets/ScrollWidgets.h"

#include "base/Numbers.h"
#include "common/nodes/NodeTools.h"
#include "engine/core/Time.h"

#include <limits>

using namespace engine;
using Utility::NodeTools;

namespace {

float& Along(const ScrollRect& scroll, Vec2& both) { return scroll.vertical ? both.y : both.x; }
float Along(const ScrollRect& scroll, Vec2&& both) { return Along(scroll, both); }
float ViewLength(const ScrollRect& scroll) { return Along(scroll, RectTransform::Of(*scroll.GetNode()).Size()); }
float ContentLength(const ScrollRect& scroll) { return Along(scroll, scroll.content->Size()); }
float Progress(const ScrollRect& scroll) { return Along(scroll, scroll.NormalizedPosition()); }
bool HasContent(const Ref<ScrollRect>& scroll) { return scroll && scroll->content; }
bool IsDragEdge(PointerKind kind) { return kind == PointerKind::BeginDrag || kind == PointerKind::EndDrag; }

} // namespace

// The wait of `delay` seconds counts from here. Page 0 is already current on the first call, so
// listeners hear nothing of it.
void UIPageScroll::Init() {
    Scroll = GetNode()->Get<ScrollRect>();
    if (Scroll) Scroll->movementType = ScrollRect::Movement::Unrestricted;
    startime = Time::UnscaledNow();
    SetCurrentPage(0);
}

void UIPageScroll::SetArraw(Button* begin_btn, Button* end_btn) {
    const auto take = [this](Ref<Button>& arrow, Button* button, int step) {
        if (!button) return;
        arrow = button;
        button->onClick = {};
        button->onClick.Add(base::Delegate<void()>::Guarded(this, [this, step] { NextPage(step); }));
    };
    take(BeginArraw, begin_btn, -1);
    take(EndArraw, end_btn, 1);
}

// The number isn't clamped. Listeners are called last, when the arrows already fit the new page.
void UIPageScroll::SetCurrentPage(int page) {
    const bool isNew = std::exchange(currentPageIndex, page) != page;
    hasGone &= !isNew;
    UpdateArrow();
    if (isNew) OnPageChanged(*this);
}

void UIPageScroll::NextPage(int value) {
    // From a page that has gone with its items, the way back begins at the one that shows instead.
    const bool isInstead = hasGone && currentPageIndex > GetFixedPage();
    // With 5 pages cut to 3 while on page 4, page 2 shows. One step back leads to 1, where 4 - 1 =
    // 3 would still show page 2.
    SetCurrentPage(value < 0 && isInstead ? std::max(GetFixedPage() + value, 0) : currentPageIndex + value);
}

void UIPageScroll::UpdateArrow() {
    if (BeginArraw) BeginArraw->GetNode()->SetActive(PageCount >= 1 && currentPageIndex > 0);
    if (EndArraw) EndArraw->GetNode()->SetActive(PageCount >= 1 && currentPageIndex < PageCount - 1);
}

void UIPageScroll::UpdatePages() {
    if (!HasContent(Scroll)) return;
    const auto count =
        static_cast<int>(std::ranges::count_if(Scroll->content->GetNode()->Children(), &Node::ActiveSelf));
    // A change of sizes alone brings no new count: the same number of active items ends it here
    // until CleanUp.
    if (std::exchange(OldChildCount, count) == count) return;
    Canvas::UpdateAll();
    const float content = ContentLength(*Scroll), page = ViewLength(*Scroll);
    // Taken with the old count, so that a page set ahead of its items isn't held to have gone.
    const bool wasThere = currentPageIndex < PageCount;
    // Content of 1000 in a view of 300 gives 3.33, thus 4 pages.
    PageCount = content > 0 && page > 0 ? base::ToInt32(std::ceil(content / page)) : 0;
    hasGone |= wasThere && currentPageIndex >= PageCount;
    UpdateArrow();
}

void UIPageScroll::SetVP() {
    if (!HasContent(Scroll)) return;
    Vec2 position = Scroll->NormalizedPosition();
    Along(*Scroll, position) = vp;
    Scroll->SetNormalizedPosition(position);
}

void UIPageScroll::OnLateFrame() {
    if (!HasContent(Scroll)) return;
    vp = Progress(*Scroll);
    if (Time::UnscaledNow() < startime + delay) return;
    UpdatePages();
    if (IsDrag) return;
    const float way = ViewLength(*Scroll) * static_cast<float>(GetFixedPage());
    Vec2 position = Scroll->content->AnchoredPosition();
    float& place = Along(*Scroll, position);
    // Page 2 of a view 300 long lies at 600 when vertical, at -600 when horizontal.
    place = base::SmoothDamp(place, Scroll->vertical ? way : -way, currentVelocity, SmoothSpeed,
                             std::numeric_limits<float>::infinity(), Time::UnscaledDelta());
    if (std::abs(currentVelocity) < MinSpeed) currentVelocity = 0;
    Scroll->content->SetAnchoredPosition(position);
}

bool UIPageScroll::Handles(PointerKind kind) const { return IsDragEdge(kind); }

void UIPageScroll::OnPointer(PointerKind kind, PointerEventData& data) {
    const bool begins = kind == PointerKind::BeginDrag;
    // An empty finger equals no id, so an end without a beginning is ignored. A finger left from
    // before the view was hidden blocks nobody, since OnEnabled cleared IsDrag.
    if (finger != data.pointerId && (IsDrag || !begins)) return; // another one holds it
    finger = begins ? std::optional(data.pointerId) : std::nullopt;
    IsDrag = begins;
    if (!HasContent(Scroll)) return;
    if (begins)
        LastScrollPos = Progress(*Scroll);
    else
        OnEndDrag();
}

void UIPageScroll::OnEndDrag() {
    const float moved = Progress(*Scroll) - LastScrollPos;
    if (std::abs(moved) < OverScrollPercent) return;
    // From 1.0 to 0.8 moved is -0.2: a step of 1 in a vertical view, of -1 in a horizontal one.
    NextPage((moved > 0) != Scroll->vertical ? 1 : -1); // a vertical view counts from its end
    // On page 3 of 4 pages a step onward sets 4 and this sets 3 again, so listeners are called
    // twice and can see the overstep in between.
    SetCurrentPage(GetFixedPage());
    if (Scroll) Scroll->StopMovement();
    currentVelocity = 0;
}

void UIVelocityScroll::Init() {
    if (!Scroll) Scroll = GetNode()->Get<ScrollRect>();
    if (!ContentLayout && HasContent(Scroll)) ContentLayout = Scroll->content->GetNode()->Get<VerticalLayoutGroup>();
}

void UIVelocityScroll::OnEnabled() {
    m_LastLayoutValue = 0;
    m_IsEnd = false;
}

bool UIVelocityScroll::Handles(PointerKind kind) const { return IsDragEdge(kind); }

void UIVelocityScroll::ScrollTo(float, float, bool IsToEnd) {
    m_IsEnd = IsToEnd;
    if (!HasContent(Scroll)) return;
    if (IsToEnd) return Scroll->ScrollToEnd(Scroll->vertical ? 1 : 0, {this, &UIVelocityScroll::Fit});
    Scroll->LayOutContent();
    Fit();
}

// Writes only when the wanted length differs from the last one. Without a layout the two are
// always the same, and the size stays.
void UIVelocityScroll::Fit() {
    if (!HasContent(Scroll)) return;
    const float wanted = ContentLayout ? ContentLayout->PreferredSize(Scroll->vertical ? 1 : 0) : m_LastLayoutValue;
    if (std::exchange(m_LastLayoutValue, wanted) == wanted) return;
    Vec2 size = Scroll->content->Size();
    Along(*Scroll, size) = wanted;
    Scroll->content->SetSize(size);
}

void UISiblingScroll::SetSibling(Node* tran, int index) {
    if (!tran) return;
    const auto found =
        std::ranges::find_if(SiblingList, [tran](const SiblingObject& item) { return item.Tran == tran; });
    if (found != SiblingList.end())
        found->Index = index;
    else
        SiblingList.push_back({index, tran});
}

void UISiblingScroll::CleanUp() {
    SiblingList.clear();
    // Lets the next frame order the content again, even if it has as many children as before.
    LastChildCount = 0;
}

void UISiblingScroll::OnFrame() {
    const Ref<ScrollRect> scroll = GetNode()->Get<ScrollRect>();
    const Node* content = HasContent(scroll) ? scroll->content->GetNode() : nullptr;
    const int count = content ? content->ChildCount() : 0;
    if (std::exchange(LastChildCount, count) == count) return;
    // Must come before the loop, which uses each Tran unchecked. Hidden items are forgotten too,
    // and have to be told again when they return.
    std::erase_if(SiblingList, [content](const SiblingObject& item) {
        return !item.Tran || item.Tran->Parent() != content || !item.Tran->ActiveSelf();
    });
    // Equal indices keep their order in the list. Indices 10, 3 and 7 become places 2, 0 and 1.
    std::ranges::stable_sort(SiblingList, {}, &SiblingObject::Index);
    int place = 0;
    for (const SiblingObject& item : SiblingList) item.Tran->SetSiblingIndex(place++);
}

void UIArrawScroll::ShowArraw(bool is_up, bool is_down) {
    NodeTools::SetActive(BeginArraw, is_up);
    NodeTools::SetActive(EndArraw, is_down);
}

void UIArrawScroll::OnFrame() {
    constexpr float Margin = 0.05f;
    if (!Scroll) Scroll = GetNode()->Get<ScrollRect>();
    if (!HasContent(Scroll)) return;
    if (ContentLength(*Scroll) <= ViewLength(*Scroll)) return ShowArraw(false, false);
    // At 1 a vertical view is at its top, so only the end arrow shows; a horizontal one begins at
    // 0, hence the swap. Within 5 percent of an end its arrow is already hidden.
    const bool below = Progress(*Scroll) > Margin, above = Progress(*Scroll) < 1 - Margin;
    Scroll->vertical ? ShowArraw(above, below) : ShowArraw(below, above);
}
