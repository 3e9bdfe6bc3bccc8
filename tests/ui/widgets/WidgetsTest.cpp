/*
 * Drives list, page, mask, tween and clone widgets through simulated frames, touches and Lua
 * snippets, and checks what a player would see. The fixture builds a scroll view at a fixed place,
 * fills it with rows when a list is wanted, and notes in one shared map which node was rendered
 * for which item. List tests compare the items in view with literal rows or with rows worked out
 * from the grid's geometry. The map outlives a single list, so tests that read it for several
 * lists in turn clear it. A plain step lasts 0.02 seconds: 25 of them make half of a one-second
 * tween.
 */
#include "engine/canvas/Widgets.h"

#include "base/Format.h"
#include "engine/canvas/CanvasText.h"
#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/Tween.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/device/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "media/effects/EffectBodies.h"
#include "support/base/Seed.h"
#include "support/engine/TestScreen.h"
#include "support/game/UiTest.h"
#include "ui/panels/BaseLuaBehaviour.h"
#include "ui/panels/UICamera.h"
#include "ui/widgets/GridAndLoop.h"
#include "ui/widgets/MeshEffects.h"
#include "ui/widgets/RendererMasks.h"
#include "ui/widgets/ScrollWidgets.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TweenMultiPosition.h"
#include "ui/widgets/UAutoMask.h"

#include <random>

using namespace engine;

namespace {

// Place takes a lower left corner and a size on a canvas whose middle is (640, 360). A node put at
// {740, 460, 200, 50} thus spans 100 to 300 and 100 to 150 as seen from that middle.
class WidgetsTest : public UiTest {
protected:
    static Node* Below(Node* parent, const char* name, Vec2 size = {}) {
        Node* node = Node::Create(name, parent);
        RectTransform::Of(*node).SetSizeDelta(size);
        return node;
    }
    /// A view that is 100 high.
    ScrollRect& View(float contentHeight) const {
        // The view covers x 600 to 700 and y 300 to 400, and the touches of the scroll tests are
        // aimed at that square.
        auto* scroll = Place(Node::Create("view"), {600, 300, 100, 100})->Add<ScrollRect>();
        scroll->horizontal = false;
        scroll->content = Below(scroll->GetNode(), "content", {100, contentHeight})->GetRect();
        return *scroll;
    }
    /// In such a view, rows of 25. The children are as many as fill it, and two rows more.
    GridAndLoop& List(int columns = 1) {
        ScrollRect& scroll = View(0);
        Node* content = scroll.content->GetNode();
        // Anchored and pivoted at the upper left, the content's y equals the distance scrolled: 0
        // at the first row, 225 with row 9 on top.
        scroll.content->SetAnchors({0, 1}, {0, 1});
        scroll.content->SetPivot({0, 1});
        scroll.content->SetAnchoredPosition({});
        for (int i = 0; i < 6 * columns; ++i) Below(content, "item", {50, 25})->GetRect()->SetAnchors({0, 1}, {0, 1});
        auto* grid = content->Add<GridAndLoop>();
        grid->mParentScroll = &scroll;
        grid->ConstraintCount = columns;
        grid->cell_x = 50;
        grid->cell_y = 25;
        // Rendering only adds or overwrites entries. A node that is reused for another item stays
        // listed under its old number too, which InView has to sort out.
        grid->SetRenderItemFunc([&](Node* item, int, int real) { places[real] = item; });
        return *grid;
    }
    /// The items whose middle is seen.
    std::string InView(const GridAndLoop& grid) const {
        std::string inView;
        for (const auto& [real, item] : places) {
            // Distance of the item's middle from the view's upper edge, counted downwards. Item 9
            // of one column stands at y -237.5; with the content scrolled by 225 it is 12.5 below
            // the edge and counts as seen.
            const float below = -item->LocalPosition().y - grid.mParentScroll->content->AnchoredPosition().y;
            // An entry is stale once its node has moved to another row. The node's place is
            // therefore turned back into an item number, and only a match counts, so no node is
            // reported under two numbers.
            const bool isItem = grid.getRealIndex({item->LocalPosition().x, item->LocalPosition().y}) == real;
            if (isItem && item->ActiveSelf() && below > 0 && below < 100) inView += std::to_string(real) + " ";
        }
        return inView;
    }
    /// Which of so many items have to be in view.
    static std::string ExpectedInView(const GridAndLoop& grid, int items) {
        std::string expected;
        const float scrolled = grid.mParentScroll->content->AnchoredPosition().y;
        for (int item = 0; item < items; ++item) {
            // Taken from the grid's formula for places and not from the nodes, so a row that was
            // never rendered shows up as a difference from InView.
            const float below = -grid.GetCenterPositionByRealIndex(item).y - scrolled;
            if (below > 0 && below < 100) expected += std::to_string(item) + " ";
        }
        return expected;
    }
    /// A mesh whose material is shared.
    static Renderer* Mesh(Node* parent) {
        auto* mesh = Below(parent, "mesh")->Add<MeshRenderer>();
        // Each mesh gets a new material, so what a mask writes for one can be told from what it
        // writes for another.
        mesh->SetSharedMaterial(NewAsset<Material>());
        return mesh;
    }
    /// The rectangle outside of which nothing is drawn.
    std::vector<float> AreaOf(const Renderer* renderer) const {
        const Vec3 middle = panels->MiddleParent()->Position();
        const float unit = panels->MiddleParent()->LossyScale().x; // of the canvas
        // The material holds world coordinates. Taking off the canvas middle and dividing by the
        // scale gives canvas units, and rounding removes the float remainder.
        const auto side = [&](const char* name, float origin) {
            return std::round((renderer->SharedMaterial()->GetFloat(name) - origin) / unit);
        };
        return {side("_MinX", middle.x), side("_MinY", middle.y), side("_MaxX", middle.x), side("_MaxY", middle.y)};
    }
    using Area = std::vector<float>;

    // The pointers own nothing and dangle once a list is destroyed, so clear the map along with
    // the list.
    std::map<int, const Node*> places; // of the list's items
};

TEST_F(WidgetsTest, ArrowsShowWhereThereIsMore) {
    // Progress counts from the bottom: 1 is the top of the content, 0 its end. Content of 300 at 1
    // has more only below; content of 90 fits into the view of 100, so neither arrow shows.
    for (const auto& [height, progress, up, down] : {std::tuple{300.0f, 1.0f, false, true},
                                                     {300.0f, 0.5f, true, true},
                                                     {300.0f, 0.0f, true, false},
                                                     {90.0f, 1.0f, false, false}}) {
        ScrollRect& scroll = View(height);
        auto* arrows = scroll.GetNode()->Add<UIArrawScroll>();
        arrows->BeginArraw = Node::Create("up");
        arrows->EndArraw = Node::Create("down");
        scroll.SetNormalizedPosition({0, progress});
        Step();
        EXPECT_EQ(arrows->BeginArraw->ActiveSelf(), up) << height << ", " << progress;
        EXPECT_EQ(arrows->EndArraw->ActiveSelf(), down) << height << ", " << progress;
    }
}

TEST_F(WidgetsTest, ContentThatIsSmallerThanItsViewRestsAtTheUpperLeft) {
    for (const auto movement : {ScrollRect::Movement::Elastic, ScrollRect::Movement::Clamped}) {
        ScrollRect& scroll = View(40);
        scroll.horizontal = true;
        scroll.movementType = movement;
        scroll.content->SetSizeDelta({30, 40});
        scroll.content->SetAnchors({0, 1}, {0, 1});
        scroll.content->SetPivot({0, 1});
        // From rest and from 20 off either way; 60 steps, or 1.2 seconds, give an elastic view
        // time to spring back.
        for (const Vec2 start : {Vec2{0, 0}, Vec2{20, -20}, Vec2{-20, 20}}) {
            scroll.content->SetAnchoredPosition(start);
            Step(60);
            // Three frames in a row, because content that swings around the corner could pass a
            // single look by luck.
            for (int frame = 0; frame < 3; ++frame) {
                Step();
                const Vec2 place = scroll.content->AnchoredPosition();
                EXPECT_LT(place.Length(), 0.1f) << start.x << ", " << frame << ": " << place.x << ", " << place.y;
            }
        }
        // Put exactly at the corner it has to stay exactly there, so this check allows no
        // tolerance.
        scroll.content->SetAnchoredPosition({});
        Step();
        EXPECT_EQ(scroll.content->AnchoredPosition(), Vec2());
    }
}

TEST_F(WidgetsTest, AListThatGetsFewerItemsShowsItsLastOnes) {
    // Ten rows are 250 high, so the lowest place is 150 and rows 6 to 9 are seen. Seventeen items
    // in two columns make nine rows, 225 high; from 125 on these are rows 5 to 8, which hold items
    // 10 to 16. Three items fit and begin at 0.
    for (const auto& [columns, items, isForce, shown] : {std::tuple{1, 10, false, "6 7 8 9 "},
                                                         {1, 10, true, "6 7 8 9 "},
                                                         {1, 3, false, "0 1 2 "},
                                                         {2, 17, false, "10 11 12 13 14 15 16 "}}) {
        GridAndLoop& grid = List(columns);
        Step();
        grid.SetMaxIndex(40);
        for (int i = 0; i < 50; ++i) {
            grid.mParentScroll->SetNormalizedPosition({0, 0});
            Step();
        }
        // From here on the map holds only newly rendered items, so the expected rows must have
        // been rendered after the count changed, also when isForce is false.
        places.clear();
        grid.SetMaxIndex(items, isForce);
        Step(100);
        EXPECT_EQ(InView(grid), shown) << columns << ", " << isForce;
    }
}

TEST_F(WidgetsTest, AListStaysWhereItIsWhenItemsComeAndGo) {
    // JumpContentIndex counts from 1: 10 brings item 9 to the top. In two columns item 9 sits in
    // row 4, which begins with item 8. Twelve rows end at 300, so the place falls back from 225 to
    // 200 and item 8 leads.
    for (const auto& [columns, items, shown, first] : {std::tuple{1, 39, "9 10 11 12 ", "0 1 2 3 "},
                                                       {1, 41, "9 10 11 12 ", "0 1 2 3 "},
                                                       {1, 12, "8 9 10 11 ", "0 1 2 3 "},
                                                       {1, 2, "0 1 ", "0 1 "},
                                                       {1, 0, "", ""},
                                                       {2, 39, "8 9 10 11 12 13 14 15 ", "0 1 2 3 4 5 6 7 "}}) {
        GridAndLoop& grid = List(columns);
        Step();
        grid.SetMaxIndex(40);
        grid.JumpContentIndex(10);
        Step(10);
        grid.SetMaxIndex(items);
        for (int i = 0; i < 100; ++i) {
            Step();
            // Looked at after each frame, so a list that jumps away and comes back is caught too.
            ASSERT_EQ(InView(grid), shown) << columns << ", " << items << ", frame " << i;
        }
        // The wish for the top has to win whether it comes before or after the new count in the
        // same frame.
        for (const bool isBefore : {true, false}) {
            grid.SetMaxIndex(40);
            grid.JumpContentIndex(10);
            Step(10);
            if (isBefore) grid.MoveToTop();
            grid.SetMaxIndex(items);
            if (!isBefore) grid.MoveToTop();
            Step(100);
            EXPECT_EQ(InView(grid), first) << columns << ", " << items << ", " << isBefore;
        }
        places.clear();
    }
}

TEST_F(WidgetsTest, AListBeginsWithItsFirstItemInAViewOfAnyHeight) {
    // The count is set while the view is flat, half as high or three times as high as it will be,
    // so whatever the list derives from the height at that time no longer fits later.
    for (const float before : {0.0f, 50.0f, 300.0f}) {
        GridAndLoop& grid = List();
        RectTransform& view = *grid.mParentScroll->GetNode()->GetRect();
        view.SetSizeDelta({100, before});
        grid.SetMaxIndex(40);
        Step(2);
        view.SetSizeDelta({100, 100});
        // These run in turn on the same list, so the count of 39 stays for what follows.
        const std::pair<const char*, std::function<void()>> ways[]{
            {"it opens", [] {}},
            {"to the top", [&] { grid.MoveToTop(); }},
            {"to the first", [&] { grid.JumpContentIndex(1); }},
            {"a new count", [&] { grid.SetMaxIndex(39, true); }},
            {"a finger",
             [&] {
                 Swipe({620, 380}, {620, 320});
             }},
        };
        for (const auto& [name, go] : ways) {
            go();
            Step(100);
            EXPECT_EQ(InView(grid), "0 1 2 3 ") << before << ", " << name;
            EXPECT_NEAR(grid.mParentScroll->content->AnchoredPosition().y, 0, 1) << before << ", " << name;
        }
        // Shows that the list can still leave its beginning: 20 brings item 19 to the top, at 475.
        grid.JumpContentIndex(20);
        Step(2);
        EXPECT_EQ(InView(grid), "19 20 21 22 ") << before;
        places.clear();
    }
}

TEST_F(WidgetsTest, AListThatIsMovedWhileItsScreenOpensStaysThere) {
    GridAndLoop& grid = List();
    grid.SetMaxIndex(40);
    // No frame has passed since the list was built, so the jump is asked for before the grid has
    // had its first step.
    grid.JumpContentIndex(20);
    Step(100);
    EXPECT_EQ(InView(grid), "19 20 21 22 ");
    // Each visit sets the same count and jumps within one frame; the unchanged count must not
    // swallow the jump. Item 34 then leads at 850, short of the end at 900.
    for (int visit = 0; visit < 2; ++visit) {
        grid.SetMaxIndex(40);
        grid.JumpContentIndex(35);
        Step(100);
        EXPECT_EQ(InView(grid), "34 35 36 37 ") << visit;
    }
}

TEST_F(WidgetsTest, AListThatIsSentAwayAndBackIsFilled) {
    // Index 37 is item 36 at 900, the very end of 40 rows. Index 40 would lie at 975, but the
    // clamped view stops at 900, so all three cases show items 36 to 39.
    for (const auto& [isHidden, lastly] : {std::pair{false, 37}, {true, 37}, {true, 40}}) {
        GridAndLoop& grid = List();
        grid.mParentScroll->movementType = ScrollRect::Movement::Clamped;
        grid.SetMaxIndex(40);
        grid.JumpContentIndex(37);
        Step(100);
        grid.mParentScroll->GetNode()->SetActive(!isHidden);
        // To the top and back without a frame between: the content ends where it began, so its
        // place alone does not tell the list that its rows need care.
        grid.MoveToTop();
        grid.JumpContentIndex(lastly);
        Step();
        grid.mParentScroll->GetNode()->SetActive(true);
        Step(100);
        EXPECT_EQ(InView(grid), "36 37 38 39 ") << isHidden;
        places.clear();
    }
}

/// Others each time with --gtest_filter=Widgets* --gtest_shuffle --gtest_repeat=100.
TEST_F(WidgetsTest, WhateverAScriptAndAFingerDoAListShowsTheItemsOfItsPlace) {
    // The same seed repeats the same chains. One draw more or less shifts the choices after it, so
    // keep their order when a failure is to be repeated.
    std::minstd_rand chance(static_cast<unsigned>(3 + Seed()));
    const auto draw = [&](int range) { return static_cast<int>(chance() % static_cast<unsigned>(range)); };
    // Five moves with a frame before each, then the finger lifts. An x of 620 lies in the first
    // column, and 75 up from 310 or down from 390 stays inside the view.
    const auto flick = [](float from, float step) {
        Input::Get().TouchDown(0, OnScreen({620, from}));
        for (int i = 1; i < 6; ++i) {
            Step();
            Input::Get().TouchMove(0, OnScreen({620, from + step * static_cast<float>(i)}));
        }
        Input::Get().TouchUp(0, OnScreen({620, from + step * 5}));
    };
    for (int chain = 0; chain < 300; ++chain) {
        const int columns = 1 + draw(2);
        GridAndLoop& grid = List(columns);
        grid.mParentScroll->movementType = draw(2) ? ScrollRect::Movement::Elastic : ScrollRect::Movement::Clamped;
        for (Node* item : grid.GetNode()->Children()) item->Add<Image>();
        Node* view = grid.mParentScroll->GetNode();
        std::string told = std::to_string(chain);
        int items = 0;
        for (int link = 2 + draw(8); link > 0; --link) {
            // Acts 0 and 1 set the count, unforced and forced; the others jump, go to the top,
            // hide or show, and flick. Values run from 0 to 59, so a list may be empty and a jump
            // may lie before its first or beyond its last item.
            const int act = draw(6), value = draw(60);
            told += base::Format(", {0} {1}", act, value);
            if (act < 2) grid.SetMaxIndex(items = value, act == 1);
            if (act == 2) grid.JumpContentIndex(value);
            if (act == 3) grid.MoveToTop();
            if (act == 4) view->SetActive(!view->ActiveSelf());
            if (act == 5) value % 2 ? flick(310, 15) : flick(390, -15);
            // Two waits of three on average are shorter than 12 frames and may be none, so acts
            // can meet in one frame or break into a movement.
            Step(draw(3) ? draw(12) : draw(100));
        }
        view->SetActive(true);
        // Five seconds, for flicks and springs to come to rest before the comparison.
        Step(250);
        const std::string expected = ExpectedInView(grid, items);
        ASSERT_EQ(InView(grid), expected) << told;
        // Both texts could also agree by being empty with the content scrolled far away, so a list
        // with items has to show some of them.
        ASSERT_EQ(expected.empty(), items == 0) << told;
        // The lists stand on the same spot, so the old view goes before its rows can catch touches
        // meant for the next one.
        DestroyNow(view);
        places.clear();
    }
}

/// Each run is another one with --gtest_filter=*ALongList* --gtest_shuffle --gtest_repeat=100.
TEST_F(WidgetsTest, ALongListGrowsUnderTheFingerThatScrollsIt) {
    std::minstd_rand chance(static_cast<unsigned>(3 + Seed()));
    const auto draw = [&](int range) { return static_cast<int>(chance() % static_cast<unsigned>(range)); };
    for (const auto& [columns, isGliding] : {std::pair{1, false}, {1, true}, {2, true}}) {
        GridAndLoop& grid = List(columns);
        for (Node* item : grid.GetNode()->Children()) item->Add<Image>();
        const RectTransform& content = *grid.mParentScroll->content;
        grid.mParentScroll->inertia = isGliding;
        // Clamped and without inertia, a released list stands still at once, which the check after
        // the release relies on.
        if (!isGliding) grid.mParentScroll->movementType = ScrollRect::Movement::Clamped;
        int items = 20;
        grid.SetMaxIndex(items);
        Step(2);
        // Plays frames in which the list may grow by one item, and wants the rows in view complete
        // after each frame, also in the middle of a drag.
        const auto play = [&](int frames) {
            for (; frames > 0; --frames) {
                const float place = content.AnchoredPosition().y;
                if (items < 300 && draw(3) == 0) {
                    grid.SetMaxIndex(++items, draw(2) == 0);
                    // The lowest place for the new count: rows rounded up, times 25, less the
                    // view. 21 items in two columns give 22 / 2 = 11 rows, so 275 - 100 = 175.
                    const auto end = static_cast<float>((items + columns - 1) / columns * 25 - 100);
                    // Growth must not shift the content at all, unless it was pulled past the new
                    // end; then it is set back to that end.
                    ASSERT_EQ(content.AnchoredPosition().y, std::min(place, end)) << columns << ", " << items;
                }
                Step();
                ASSERT_EQ(InView(grid), ExpectedInView(grid, items)) << columns << ", " << items;
            }
        };
        while (items < 300) {
            // Three drags of four on average lead on through the list by 25 to 70, the others back
            // by 25 to 45.
            const float from = 310, step = static_cast<float>(draw(4) ? 5 + draw(10) : -5 - draw(5));
            Input::Get().TouchDown(0, OnScreen({620, from}));
            for (int i = 1; i < 6; ++i) {
                play(1);
                Input::Get().TouchMove(0, OnScreen({620, from + step * static_cast<float>(i)}));
            }
            Input::Get().TouchUp(0, OnScreen({620, from + step * 5}));
            // One frame lets the release take effect before the place is noted that has to be
            // kept.
            play(1);
            const float left = content.AnchoredPosition().y;
            play(draw(30));
            if (!isGliding) ASSERT_EQ(content.AnchoredPosition().y, left) << items;
            // A fatal check inside the lambda leaves only the lambda, so the loop has to ask
            // whether to stop.
            if (HasFatalFailure()) return;
        }
        DestroyNow(grid.mParentScroll->GetNode());
        places.clear();
    }
}

TEST_F(WidgetsTest, AListThatRollsGoesOnAfterAFingerAndWithFewerItems) {
    GridAndLoop& grid = List();
    grid.LoopNum = 6;
    grid.LoopSpeed = 5; // a row in half a second
    grid.SetMaxIndex(20);
    grid.SetAutoLoop(true);
    // Looks 30 times, 25 steps or one row apart, which gives a list of up to 20 items time to come
    // round to item 1.
    const auto expectToRoll = [&] {
        std::set<std::string> seen;
        for (int i = 0; i < 30; ++i) {
            Step(25);
            seen.insert(InView(grid));
        }
        EXPECT_TRUE(seen.contains("1 2 3 4 ")) << testing::PrintToString(seen);
    };
    expectToRoll();
    grid.mParentScroll->SetNormalizedPosition({0, 0});
    expectToRoll();
    // Item 11 leads at 275, while eight items end at 100, so the roll has to go on from a place
    // that the shorter list no longer has.
    grid.JumpContentIndex(12);
    grid.SetMaxIndex(8, true);
    expectToRoll();
    Node* view = grid.mParentScroll->GetNode();
    for (Node* item : grid.GetNode()->Children()) item->Add<Image>();
    // The finger lifts while the view is hidden. A list that still waited for it would rest for
    // good once shown again.
    Input::Get().TouchDown(0, OnScreen({620, 350}));
    Step(2);
    view->SetActive(false);
    Step();
    Input::Get().TouchUp(0, OnScreen({620, 350}));
    Step();
    view->SetActive(true);
    expectToRoll();
    grid.SetMaxIndex(3, true);
    Step(200);
    EXPECT_EQ(InView(grid), "0 1 2 ");
}

TEST_F(WidgetsTest, AListThatRollsRestsWhileAllItsItemsAreInView) {
    for (const int rewind : {0, 3, 6}) {
        // Four rows fill the view of 100 exactly, the largest count that must not roll.
        for (const int items : {1, 3, 4}) {
            GridAndLoop& grid = List();
            const float top = grid.GetNode()->LocalPosition().y;
            grid.LoopNum = rewind;
            grid.SetMaxIndex(items);
            grid.SetAutoLoop(true);
            for (int i = 0; i < 50; ++i) {
                Step();
                ASSERT_NEAR(grid.GetNode()->LocalPosition().y, top, 1) << rewind << ", " << items;
            }
        }
    }
}

TEST_F(WidgetsTest, PagesTurnAgainWhenTheirViewWasHiddenUnderAFinger) {
    ScrollRect& scroll = View(300);
    scroll.GetNode()->Add<Image>();
    scroll.content->SetAnchors({0, 1}, {0, 1});
    scroll.content->SetPivot({0, 1});
    for (int i = 0; i < 3; ++i) Below(scroll.content->GetNode(), "page");
    auto* pages = scroll.GetNode()->Add<UIPageScroll>();
    Step(20);
    Input::Get().TouchDown(0, OnScreen({650, 310}));
    // Up by 40 in two moves. The check below makes sure that a drag is under way before the view
    // is hidden.
    for (const float y : {330.0f, 350.0f}) {
        Step();
        Input::Get().TouchMove(0, OnScreen({650, y}));
    }
    Step();
    EXPECT_GT(scroll.content->AnchoredPosition().y, 5);
    // The lift falls into the time when the view is hidden. A drag that still counted as open
    // afterwards would keep page 1 from settling at 100, one view's height down.
    scroll.GetNode()->SetActive(false);
    Step();
    Input::Get().TouchUp(0, OnScreen({650, 350}));
    Step();
    scroll.GetNode()->SetActive(true);
    pages->SetCurrentPage(1);
    Step(100);
    EXPECT_NEAR(scroll.content->AnchoredPosition().y, 100, 0.1f);

    // A view that was hidden, but is back before the finger goes, still hears of that.
    Input::Get().TouchDown(0, OnScreen({650, 310}));
    for (const float y : {330.0f, 350.0f}) {
        Step();
        Input::Get().TouchMove(0, OnScreen({650, y}));
    }
    Step();
    // Off and on within one frame while the finger is down, so the lift still has to turn page 1
    // to page 2.
    scroll.GetNode()->SetActive(false);
    scroll.GetNode()->SetActive(true);
    Input::Get().TouchUp(0, OnScreen({650, 350}));
    Step(100);
    EXPECT_EQ(pages->CurrentPage(), 2);
}

TEST_F(WidgetsTest, PagesTurnWhileTheGameStandsStillAndOnlyForTheFingerThatBegan) {
    // Scaled time stands still at 0, so a turn that waited for it would never end.
    Time::SetScale(0);
    ScrollRect& scroll = View(400);
    scroll.GetNode()->Add<Image>();
    scroll.content->SetAnchors({0, 1}, {0, 1});
    scroll.content->SetPivot({0, 1});
    for (int i = 0; i < 4; ++i) Below(scroll.content->GetNode(), "page");
    auto* pages = scroll.GetNode()->Add<UIPageScroll>();
    Step(20);
    EXPECT_EQ(pages->PageCount, 4);
    // A swipe of 40, less than half a page, is enough to turn.
    Swipe({650, 310}, {650, 350});
    Step(50);
    EXPECT_EQ(pages->CurrentPage(), 1);
    EXPECT_NEAR(scroll.content->AnchoredPosition().y, 100, 0.1f);

    Input& input = Input::Get();
    // Both fingers go the same way, 5 times 8, so only the order of their lifts tells them apart.
    for (const int finger : {0, 1}) input.TouchDown(finger, OnScreen({650, 310}));
    for (int i = 1; i <= 5; ++i) {
        Step();
        for (const int finger : {0, 1}) input.TouchMove(finger, OnScreen({650, 310 + 8 * static_cast<float>(i)}));
    }
    input.TouchUp(1, OnScreen({650, 350}));
    Step(2);
    EXPECT_EQ(pages->CurrentPage(), 1) << "the first finger still holds it";
    input.TouchUp(0, OnScreen({650, 350}));
    Step(50);
    EXPECT_EQ(pages->CurrentPage(), 2);
    // The scale is static and would stay 0 for whatever runs next. The checks above are not fatal,
    // so this line is reached even when one fails.
    Time::SetScale(1);
}

TEST_F(WidgetsTest, ItemsTakeTheirOrderWhenAnotherComes) {
    ScrollRect& scroll = View(300);
    Node* content = scroll.content->GetNode();
    auto* order = scroll.GetNode()->Add<UISiblingScroll>();
    const auto add = [&](const char* name, int index) { order->SetSibling(Below(content, name), index); };
    const auto names = [&] {
        Step();
        std::string all;
        for (const Node* item : content->Children()) all += item->Name();
        return all;
    };
    // This one gets no number and stays behind those that have one.
    Below(content, "x");
    add("b", 2);
    add("a", 1);
    EXPECT_EQ(names(), "abx");
    // A new number moves nothing by itself. It counts when the next item comes: after c with 0, a
    // with 3 stands behind b with 2.
    order->SetSibling(content->Child(0), 3);
    EXPECT_EQ(names(), "abx");
    add("c", 0);
    EXPECT_EQ(names(), "cbax");
}

TEST_F(WidgetsTest, MeshesLearnTheRectangleOfTheirMask) {
    Node* masked = Place(Node::Create("masked"), {740, 460, 200, 50});
    const Renderer *shown = Mesh(masked), *hidden = Mesh(masked);
    hidden->GetNode()->SetActive(false);
    masked->Add<UMask>();
    Step();
    EXPECT_EQ(AreaOf(shown), (Area{100, 100, 300, 150}));
    // UMask has not written to the inactive mesh, so the value is still 0.
    EXPECT_EQ(hidden->SharedMaterial()->GetFloat("_MaxX"), 0);
    masked->Add<URectMask>();
    Step(60);
    EXPECT_EQ(AreaOf(hidden), (Area{100, 100, 300, 150})) << "after a second, and the hidden ones too";

    auto* way = TweenPosition::Begin<TweenPosition>(masked, 1);
    way->from = masked->LocalPosition();
    way->to = way->from + Vec3{100, 0, 0};
    // 25 steps are half of the one-second way and move the rectangle by 50, from 100 and 300 to
    // 150 and 350.
    Step(25);
    masked->Get<UMask>()->UpdateMask();
    EXPECT_EQ(AreaOf(shown), (Area{150, 100, 350, 150})) << "as it stands on its way";
}

TEST_F(WidgetsTest, EffectsGetMaterialsOfTheirOwnThatFollowTheMask) {
    Node* masked = Place(Node::Create("masked"), {740, 460, 200, 50});
    Renderer* mesh = Mesh(masked);
    // Kept to show that the mask gives the mesh another material and leaves this one, which other
    // meshes could share, as it was.
    Material* shared = mesh->SharedMaterial();
    auto* effect = mesh->GetNode()->Add<EffectSimple>();
    effect->loop = true;
    effect->renderers = {mesh};
    auto* mask = masked->Add<UEffectMask>();
    Step();
    mask->UpdateEffectMaterial(effect);
    ASSERT_NE(mesh->SharedMaterial(), shared);
    EXPECT_EQ(mesh->SharedMaterial()->GetFloat("_UseAreaMask"), 1);
    EXPECT_EQ(AreaOf(mesh), (Area{100, 100, 300, 150}));
    // Only the mask's node moves, by 10, with no further call for an update, so the effect's
    // material has to follow by itself.
    masked->GetRect()->SetAnchoredPosition({110, 100});
    Step();
    EXPECT_EQ(AreaOf(mesh), (Area{110, 100, 310, 150}));
    EXPECT_EQ(shared->GetFloat("_MaxX"), 0);
}

TEST_F(WidgetsTest, AFingerTurnsTheModelThatItHasTouched) {
    Node* stand = Place(Node::Create("stand"), {640, 360, 10, 10});
    Node* model = Node::Create("model", stand);
    model->SetLayer(static_cast<int>(Layer::UI));
    model->Add<BoxCollider>()->SetSize({100, 100, 100});
    stand->Add<UIModelContrl>();
    const Vec3 ahead = model->Forward();
    // Begins well outside the model's box, so passing touches must not turn it.
    Swipe({900, 360}, {800, 360});
    EXPECT_EQ(model->Forward(), ahead);
    Swipe({640, 360}, {740, 360}); // at 45 degrees for each pixel and second
    // 100 pixels times 45 degrees times 0.02 seconds are 90 degrees, a quarter turn, which takes
    // forward to minus x.
    EXPECT_NEAR(model->Forward().x, -1, 1e-3f);
}

TEST_F(WidgetsTest, TheCoverTakesAllTouchesButThoseOfItsTarget) {
    Node* cover = Place(Node::Create("cover"), {640, 360, 10, 10});
    auto* mask = cover->Add<UAutoMask>();
    const Node* target = Place(Node::Create("target"), {700, 400, 50, 50});
    const Camera* eye = UICamera::Current()->camera.Get();
    mask->SetTarget(target->GetRect());
    // False lets a touch through to what lies below. The target spans x 700 to 750, so 710 passes
    // and 690, just left of it, is held back.
    EXPECT_FALSE(mask->TakesHit(OnScreen({710, 410}), eye));
    EXPECT_TRUE(mask->TakesHit(OnScreen({690, 410}), eye));

    mask->FadeImage = Below(cover, "fade")->Add<Image>();
    mask->_Tips = Below(cover, "tips")->Add<Text>();
    mask->SetFadeColor(false);
    // The image may go only once it has faded, for which 80 steps leave 1.6 seconds; coming back
    // has to show it within one step.
    Step(80);
    EXPECT_FALSE(mask->FadeImage->GetNode()->ActiveSelf());
    mask->SetFadeColor(true);
    Step();
    EXPECT_TRUE(mask->FadeImage->GetNode()->ActiveSelf());
    EXPECT_EQ(mask->_Tips->GetText(), "省电模式中，轻触屏幕恢复。");
}

TEST_F(WidgetsTest, LettersMoveApartAndAreTintedFromTopToBottom) {
    Text* text = Place(Node::Create("title"), {100, 100, 600, 50})->Add<Text>();
    text->SetText("abcde");
    text->SetColor({1, 1, 1, 1});
    // A letter has four vertices, so 4 * index is its first corner. The step before lets the mesh
    // be rebuilt after a change.
    const auto letter = [&](int index) {
        Step();
        return text->GetRenderer().GetMesh().vertices.at(4 * index);
    };
    const float fifth = letter(4).position.x, first = letter(0).position.x;
    auto* spacing = text->GetNode()->Add<TextSpacing>();
    spacing->SetSpacing(2);
    // A letter moves by the spacing times its index: the fifth by 4 * 2 = 8, the first not at all.
    EXPECT_EQ(letter(4).position.x, fifth + 8);
    EXPECT_EQ(letter(0).position.x, first);
    spacing->SetEnabled(false);
    EXPECT_EQ(letter(4).position.x, fifth);

    text->GetNode()->Add<QV::Gradient>()->SetColors({1, 0, 0, 1}, {0, 0, 1, 0.5f});
    EXPECT_EQ(letter(0).color, (base::Color{1, 0, 0, 1}));
    EXPECT_EQ(text->GetRenderer().GetMesh().vertices.at(2).color.r, 0) << "at its foot";
}

TEST_F(WidgetsTest, ANodeFollowsItsPathInStretchesOfEqualTime) {
    Node* boat = Below(panels->MiddleParent(), "boat");
    Give("boat", boat);
    // Three nodes make two stretches of one second each, though one is 10 long and the other 40.
    // After 0.5 seconds the boat is halfway along the first, after 1.5 halfway along the second,
    // at (10, 20, 0).
    Run("tween = TweenMultiPosition.Begin(boat, 2, Vector3.New(10, 0, 0)); tween.XRandomFlip = false; "
        "tween.path = {Vector3.New(0, 0, 0), Vector3.New(10, 0, 0), Vector3.New(10, 40, 0)}");
    Step(1, 0.5f);
    EXPECT_EQ(boat->LocalPosition(), (Vec3{5, 0, 0}));
    Step(1, 1);
    EXPECT_EQ(boat->LocalPosition(), (Vec3{10, 20, 0}));
    Run("tween:SetCurrentValue(1)");
    EXPECT_EQ(boat->LocalPosition(), (Vec3{10, 40, 0}));
    // Path nodes count from 0 here: 2 is the last one, and 3 lies past the end and changes
    // nothing. Backwards, 0.5 seconds lead halfway from (10, 80, 0) to (10, 0, 0).
    Run("tween:SetPathNode(2, Vector3.New(10, 80, 0)); tween:SetPathNode(3, Vector3.New(0, 0, 0)); "
        "tween:PlayPathReverse()");
    Step(1, 0.5f);
    EXPECT_EQ(boat->LocalPosition(), (Vec3{10, 40, 0}));

    Run("tween.XRandomFlip = true");
    std::set<float> sides;
    // The value 0.5 is the middle node, whose x of 10 may be mirrored. If both sides are equally
    // likely, 40 runs miss one of them about once in 2 to the power of 39.
    for (int run = 0; run < 40; ++run) {
        Run("tween:ResetToBeginning(); tween:SetCurrentValue(0.5)");
        sides.insert(boat->LocalPosition().x);
    }
    EXPECT_EQ(sides, (std::set<float>{-10, 10}));
}

TEST_F(WidgetsTest, AButtonOpensTheRulesThatItIsNamedAfter) {
    Node* button = DefaultControls::Button("?");
    button->SetName("Arena");
    button->Add<Client::ButtonRule>();
    Place(button, {100, 100, 50, 50});
    Hear({409});
    Step();
    Tap({120, 120});
    EXPECT_EQ(Said(), "409(Arena)");
}

TEST_F(WidgetsTest, AnEventHidesWhatItNamesWhileItIsOn) {
    // Class and method are both looked up by text, so a renamed one is noticed only at run time.
    Component& reverse = *Node::Create("hint")->Add(*base::ClassRegistry::Find("UIEventFunc"));
    for (const bool on : {true, false}) {
        reverse.Call("SetActiveReverse", {on});
        EXPECT_EQ(reverse.GetNode()->ActiveSelf(), !on);
    }
}

TEST_F(WidgetsTest, PanelsOfScriptsCopyTheirWidgets) {
    auto* panel = Below(panels->MiddleParent(), "panel", {600, 300})->Add<BaseLuaBehaviour>();
    Node* list = Below(panel->GetNode(), "list", {600, 300});
    Node* button = DefaultControls::Button("?");
    Node* toggle = DefaultControls::Toggle();
    // The patterns are inactive, yet tell reports true for the copies, so cloning has to switch
    // them on.
    for (Node* pattern : {button, toggle}) pattern->SetActive(false);
    button->SetParent(panel->GetNode(), false);
    button->SetName("pattern");
    Give("panel", panel);
    Give("list", list);
    Give("button", button->Get<Button>());
    Give("toggle", toggle->Get<Toggle>());
    // The button called Lost is given no parent, so no copy is made and its callback stays silent.
    // The copy made by path keeps its pattern's name and does not land in the list.
    Run("function tell(copy) say(copy.name, copy.gameObject.activeInHierarchy) end "
        "panel:CloneButton(button, list, 'Buy', 'buy it', tell); panel:CloneToggle(toggle, list, 'Auto', 'by itself', "
        "tell); "
        "panel:CloneButton(button, nil, 'Lost', 'lost', tell); panel:CloneGameObject('/panel/pattern', tell); "
        "panel:AddDisableCall(function() say('off') end)");
    EXPECT_EQ(Said(), "Buy(true) Auto(true) pattern(true)");
    ASSERT_EQ(list->Children().size(), 2u);
    EXPECT_EQ(list->Child(0)->GetBelow<TextGraphic>()->GetText(), "buy it");
    EXPECT_EQ(list->Child(1)->GetBelow<TextGraphic>()->GetText(), "by itself");
    // The function added above has to run now and not earlier: off was not among what was said
    // before.
    panel->GetNode()->SetActive(false);
    EXPECT_EQ(Said(), "off()");
}

} // namespace
