#pragma once

#include "engine/canvas/ScrollRect.h"

#include <optional>
#include <vector>

// Additions to the scroll view of their node. They work along its height where it scrolls vertically, else along its
// width.

/// Lets the view rest on whole pages, each as large as the view.
class UIPageScroll final : public engine::Component, public engine::PointerHandler {
public:
    base::Delegate<void(UIPageScroll& scroll)> OnPageChanged;
    base::Ref<engine::Button> BeginArraw, EndArraw; // shown while there is a page before, and after
    int PageCount = 1;
    float delay = 0.1f;              // seconds until it begins, also while the game stands still
    float SmoothSpeed = 0.1f;        // seconds to come to a page
    float MinSpeed = 1;              // what is slower has come to rest
    float OverScrollPercent = 0.01f; // a shorter drag turns no page

    UIPageScroll() { Wants(EachLateFrame); }
    void Init();
    /// The buttons do nothing but turn pages from now on.
    void SetArraw(engine::Button* begin_btn, engine::Button* end_btn);

    /// The number may be that of a page that isn't there; the view then rests on the nearest.
    int CurrentPage() const { return currentPageIndex; }
    void SetCurrentPage(int page);
    void NextPage(int value);
    int GetFixedPage() const { return std::clamp(currentPageIndex, 0, std::max(PageCount - 1, 0)); }
    bool IsLeftover() const { return currentPageIndex < 1; }
    bool IsRightover() const { return currentPageIndex >= PageCount; }

    /// Counts the pages where the number of active items is another.
    void UpdatePages();
    void UpdateArrow();
    /// The next update counts them in any case.
    void CleanUp() { OldChildCount = -1; }
    /// Back to where the last frame ended.
    void SetVP();

    bool Handles(engine::PointerKind kind) const override;
    void OnPointer(engine::PointerKind kind, engine::PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("BeginArraw", BeginArraw);
        v("EndArraw", EndArraw);
        v("PageCount", PageCount);
        v("delay", delay);
        v("SmoothSpeed", SmoothSpeed);
        v("MinSpeed", MinSpeed);
        v("OverScrollPercent", OverScrollPercent);
    }

protected:
    void OnAdded() override { Init(); }
    void OnEnabled() override { IsDrag = false; } // the end of a drag doesn't reach a hidden view
    void OnLateFrame() override;

private:
    void OnEndDrag();

    base::Ref<engine::ScrollRect> Scroll;
    int currentPageIndex = 0, OldChildCount = 0;
    float vp = 0, LastScrollPos = 0, currentVelocity = 0, startime = 0;
    std::optional<int> finger;            // that drags it, also while the view is hidden
    bool IsDrag = false, hasGone = false; // the latter: the current page was taken away with its items
};

/// Makes the content as large as its vertical layout wants it, and jumps to its end.
class UIVelocityScroll final : public engine::Component, public engine::PointerHandler {
public:
    base::Delegate<void()> OnEndFunc;

    void Init();
    /// Only `IsToEnd` counts.
    void ScrollTo(float target_pos, float speed, bool IsToEnd);
    float GetScrollPos() const { return ScrollPos; }
    void CleanUp() { OnEndFunc.Reset(); }

    bool Handles(engine::PointerKind kind) const override;
    void OnPointer(engine::PointerKind, engine::PointerEventData&) override { m_IsEnd = false; }

protected:
    void OnEnabled() override;

private:
    void Fit();

    base::Ref<engine::ScrollRect> Scroll;
    base::Ref<engine::VerticalLayoutGroup> ContentLayout;
    float ScrollPos = 0, m_LastLayoutValue = 0;
    bool m_IsEnd = false;
};

/// Puts the items in the order that it was told, whenever their number changes.
class UISiblingScroll final : public engine::Component {
public:
    UISiblingScroll() { Wants(EachFrame); }
    void SetSibling(engine::Node* tran, int index);
    void CleanUp();

protected:
    void OnFrame() override;

private:
    struct SiblingObject {
        int Index;
        base::Ref<engine::Node> Tran;
    };
    std::vector<SiblingObject> SiblingList;
    int LastChildCount = 0;
};

/// Shows an arrow at each end of the view beyond which there is more.
class UIArrawScroll final : public engine::Component {
public:
    base::Ref<engine::Node> BeginArraw, EndArraw;

    UIArrawScroll() { Wants(EachFrame); }
    void ShowArraw(bool is_up, bool is_down);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("BeginArraw", BeginArraw);
        v("EndArraw", EndArraw);
    }

protected:
    void OnFrame() override;

private:
    base::Ref<engine::ScrollRect> Scroll;
};
