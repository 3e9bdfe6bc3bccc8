#pragma once

#include "engine/canvas/ScrollRect.h"

#include <vector>

/// On the content of a scroll view: its few children stand for any number of items. Those that leave the view move to
/// the cells that come in, and are filled anew. It can also roll by itself.
///
/// Places are in the content, whose upper left corner is (0, 0); downwards is negative.
class GridAndLoop final : public engine::Component, public engine::PointerHandler {
public:
    enum class ArrangeType { Horizontal = 0 /* row by row */, Vertical = 1 /* column by column */ };
    /// The child, its number among the children, and the item that it is to show.
    using OnBind = base::Delegate<void(engine::Node* item, int index, int realIndex)>;
    using OnUnbind = base::Delegate<void(int realIndex)>;

    int cell_x = 100, cell_y = 100;
    int minIndex = 0, maxIndex = 0; // the first item, and one behind the last
    ArrangeType arrangeType = ArrangeType::Horizontal;
    int ConstraintCount = 0; // cells in a row or column; one at least
    float LoopSpeed = 0.1f;
    int LoopNum = 0; // where it rolls on from, when it has reached the end
    bool AutoLoop = false;
    base::Ref<engine::ScrollRect> mParentScroll;

    GridAndLoop() { Wants(EachFrame); }

    void SetRenderItemFunc(OnBind func) { initItemFunc = std::move(func); }
    void SetUnbindReadItemFunc(OnUnbind func) { unbindItemFunc = std::move(func); }
    /// The view stays where it is, or shows the last items where there are fewer now. With force all that is in it is
    /// filled anew, also at the top.
    void SetMaxIndex(int count, bool isForce = false);
    void SetLoopNum(int num) { LoopNum = num; }
    void SetAutoLoop(bool on);
    /// Drops the two functions and the children.
    void Release();

    /// Takes the children anew; without force they begin with the first item.
    void InitList(bool forceUpdate);
    void RePosition() { InitList(false); }
    void ResetPosition();
    void MoveToTop();
    /// Brings the children to the cells that are in view.
    void WrapContent(bool forceUpdate);
    void ForceUpdateItem();
    void UpdateItem(engine::Node& item, int index, int realIndex);
    /// To the row of an item, counted from 1.
    void JumpContentIndex(int realIndex);
    void JumpContentPostion(float x, float y);

    int getRealIndex(base::Vec2 position) const;
    base::Vec2 GetCenterPositionByRealIndex(int realIndex) const;
    /// The content ends with the cell around the position.
    void UpdateRectsize(base::Vec2 position);
    /// And not below the last row.
    void FixMaxRectsize();

    bool Handles(engine::PointerKind kind) const override;
    void OnPointer(engine::PointerKind kind, engine::PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("cell_x", cell_x);
        v("cell_y", cell_y);
        v("minIndex", minIndex);
        v("maxIndex", maxIndex);
        v("arrangeType", arrangeType);
        v("ConstraintCount", ConstraintCount);
        v("LoopSpeed", LoopSpeed);
        v("LoopNum", LoopNum);
        v("AutoLoop", AutoLoop);
        v("mParentScroll", mParentScroll);
    }

protected:
    void OnFirstFrame() override { LayOut(); }
    void OnEnabled() override { startLoop = true; } // a finger that was on it while it was hidden
    void OnFrame() override;
    void OnDestroyed() override { Release(); }

private:
    struct Child {
        base::Ref<engine::Node> node;
        std::optional<int> boundTo;
    };
    void InitValue();
    void ResetChildPosition();
    /// As InitList does, but scripts that have moved the list already find it there.
    void LayOut();
    void AutoChangeRect();
    bool HasRolledOver() const;
    void OnScrolled(base::Vec2) { WrapContent(false); }
    void MoveContent(base::Vec2 position);
    void PlaceChild(engine::Node& child, int realIndex) const;
    engine::RectTransform& Content() const;
    engine::Node* ChildAt(int index) const;
    int ChildCount() const { return static_cast<int>(mChild.size()); }
    int IndexOf(const engine::Node& child) const;
    int TopIndex() const;
    /// How far it is scrolled, and how far it can be.
    float Scrolled() const;
    float LastOffset() const;
    bool IsScrolledDown() const;
    int Across() const { return std::max(ConstraintCount, 1); }
    base::Vec2 Cell() const { return {static_cast<float>(cell_x), static_cast<float>(cell_y)}; }
    /// The content ends before it.
    bool IsOutside(base::Vec2 position) const;
    bool IsItem(int realIndex) const { return realIndex >= minIndex && realIndex < maxIndex; }

    std::vector<Child> mChild;
    OnBind initItemFunc;
    OnUnbind unbindItemFunc;
    base::Vec2 startPos; // the anchored position of the content, at the top of the list
    bool isInit = false, mHorizontal = false;
    bool startLoop = true; // no finger holds it
};
