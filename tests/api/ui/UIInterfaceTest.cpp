/*
 * Checks the UI calls that scripts make against real widgets on a test screen. Widget and List
 * build nodes at known pixels and publish them as Lua globals; the tests then run script lines,
 * simulate touches and step frames before they read positions, values and the log kept by say.
 * Layout, tweens and scrolling advance with the frames, so the number of steps between an action
 * and its check is part of what is tested. Reading the log with Said empties it, which lets each
 * check cover just what happened since the previous one.
 */
#include "engine/canvas/CanvasLayout.h"
#include "engine/canvas/CanvasText.h"
#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/Tween.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Frame.h"
#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "script/binding/State.h"
#include "support/base/Seed.h"
#include "support/engine/TestScreen.h"
#include "support/game/RandomCalls.h"
#include "support/game/UiTest.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/UICamera.h"
#include "ui/text/InlineText.h"
#include "ui/widgets/GridAndLoop.h"
#include "ui/widgets/ScrollWidgets.h"

#include <random>

using namespace engine;

namespace {

class UIInterfaceTest : public UiTest {
protected:
    // The rectangle is x, y, width and height in pixels, with y growing upwards: the default one
    // reaches from (100, 100) to (300, 200), so a tap at (150, 150) hits it. A second widget of
    // the same name takes over the Lua global.
    Node* Widget(const char* name, Node* node, base::Rect pixels = {100, 100, 200, 100}) {
        node->SetName(name);
        Give(name, Place(node, pixels));
        Step();
        return node;
    }
    /// A view of 200 by 200 that scrolls up and down over so many items of 100.
    ScrollRect& List(int items) {
        auto& view = *Widget("view", DefaultControls::Image(), {100, 100, 200, 200})->Add<ScrollRect>();
        // Without inertia a released view rests where the finger left it, which lets the tests
        // expect exact places.
        view.horizontal = view.inertia = false;
        Node* content = Node::Create("Content", view.GetNode());
        view.content = &RectTransform::Of(*content);
        // Anchors and pivot at the top left make the content's y the distance scrolled down: 0
        // shows the top, and the end lies at the content's height minus 200. Six items give 600 -
        // 200 = 400.
        view.content->SetAnchors({0, 1}, {0, 1});
        view.content->SetPivot({0, 1});
        view.content->SetAnchoredPosition({});
        view.content->SetSizeDelta({200, 100 * static_cast<float>(items)});
        for (int i = 0; i < items; i++)
            RectTransform::Of(*Node::Create("Item" + std::to_string(i), content)).SetAnchors({0, 1}, {0, 1});
        Give("scroll", &view);
        return view;
    }
    /// Adds a line to a chat.
    static void AddLine(Node* content) {
        Node* line = Node::Create("line", content);
        line->Add<RectTransform>();
        // The fixed height of 60 is what the chat tests calculate with: n lines are 60 * n high.
        line->Add<LayoutElement>()->preferred = {200, 60};
    }
};

TEST_F(UIInterfaceTest, AChatFollowsItsNewestLine) {
    struct Case {
        const char* jump;
        bool isFitted;    // by its own layout, else by the jump
        bool isStretched; // the view, to its panel
    };
    constexpr const char *SetToEnd = "UI.ScrollRect_SetToEnd(scroll)",
                         *ScrollTo = "UI.ScrollVelocity_ScrollTo(scroll, 0, 0, true)";
    // The cases cross the two ways to jump with who sizes the content and whether the view
    // stretches. In the last one nothing but the jump itself makes the content grow with its
    // lines.
    for (const auto& [jump, isFitted, isStretched] :
         {Case{SetToEnd, true, false}, {SetToEnd, true, true}, {ScrollTo, true, false}, {ScrollTo, false, true}}) {
        const std::string told = std::string(jump) + (isFitted ? ", fitted" : "") + (isStretched ? ", stretched" : "");
        ScrollRect& view = List(0);
        Node* panel = Place(Node::Create("panel"), {100, 100, 200, 200});
        if (isStretched) {
            RectTransform& rect = *view.GetNode()->GetRect();
            view.GetNode()->SetParent(panel, false);
            // Stretched over the panel and without a size of its own, the view gets the same 200
            // by 200, so the expected places hold for these cases too.
            rect.SetAnchors({0, 0}, {1, 1});
            rect.SetAnchoredPosition({});
            rect.SetSizeDelta({});
        }
        Node* content = view.content->GetNode();
        // Lines have to keep their own 60 instead of sharing spare height, or the sums below would
        // be wrong while the chat is short.
        content->Add<VerticalLayoutGroup>()->expandHeight = false;
        if (isFitted) content->Add<ContentSizeFitter>()->verticalFit = ContentSizeFitter::Fit::PreferredSize;
        const auto add = [&] { AddLine(content); };
        // This is what a chat script does: it asks whether the reader is near the end after the
        // new line is there, and jumps only then. The command is put together once and kept in the
        // lambda.
        const auto follow = [&, go = "if UI.ScrollRect_IsNearEnd(scroll) then " + std::string(jump) + " end"] {
            Run(go);
        };
        // The first look comes before any step, so the jump has to work at once, and the four
        // frames after it must not shift the view. A failed assertion leaves this lambda only; the
        // test itself goes on.
        const auto expectAt = [&](int place, const std::string& what) {
            for (int frame = 0; frame < 5; ++frame, Step())
                ASSERT_EQ(std::lround(view.content->AnchoredPosition().y), place) << told << ", " << what << frame;
        };
        Step();
        for (int lines = 1; lines <= 9; ++lines) {
            add();
            follow();
            // Up to three lines fit into the view and leave it at 0, as 3 * 60 = 180. With the
            // fourth, 240 - 200 = 40 are scrolled away, with the ninth 340.
            expectAt(std::max(60 * lines - 200, 0), "lines, frame " + std::to_string(lines));
        }
        // It is full now: the oldest one goes as the newest comes, before or after the jump.
        for (int i = 0; i < 3; ++i) {
            // The rounds differ in when the oldest line goes: before the new one comes, between
            // its coming and the jump, or after the jump. Nine lines remain each time, hence 540 -
            // 200 = 340.
            if (i == 0) Destroy(content->Child(0));
            add();
            if (i == 1) Destroy(content->Child(0));
            follow();
            if (i == 2) {
                Destroy(content->Child(0));
                Step();
            }
            expectAt(340, "full, frame " + std::to_string(i));
        }
        // A line that shows only later how high it is.
        add();
        follow();
        // The tenth line grows from 60 to 90 after the jump has been made. The content is then 9 *
        // 60 + 90 = 630 high, and the view must follow to 430.
        content->Child(9)->Get<LayoutElement>()->preferred.y = 90;
        // The height is written straight into a field, so the layout has to be told that it is out
        // of date.
        MarkLayout(*content->Child(9));
        Step();
        expectAt(430, "a higher one, frame ");
        // A line that comes after the jump has to ask for another one.
        Run(jump);
        add();
        Step();
        // The content has grown to 690 and its end lies at 490, but the view stays at 430: a jump
        // covers the lines there were, not those that come later.
        expectAt(430, "a later one, frame ");
        // Whoever reads above isn't disturbed.
        Run("UI.ScrollRect_SetPosition(scroll, 0, 100)");
        add();
        follow();
        // At 100 the view is far from the end, so the condition in the script is false and the new
        // line leaves the reader's place alone.
        expectAt(100, "above, frame ");
        // The next case builds its view on the same pixels, so this one must be gone at once.
        DestroyNow(view.GetNode());
    }
}

TEST_F(UIInterfaceTest, AChatFollowsALineThatShowsItsHeightAFrameLater) {
    ScrollRect& view = List(0);
    RectTransform& rect = *view.GetNode()->GetRect();
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2{10, 20} / 7); // the world's numbers can't tell it exactly
    rect.SetSizeDelta(rect.SizeDelta() + Vec2{10, 20} / 7);
    Node* content = view.content->GetNode();
    content->Add<VerticalLayoutGroup>()->expandHeight = false;
    content->Add<ContentSizeFitter>()->verticalFit = ContentSizeFitter::Fit::PreferredSize;
    // The flag starts as false and is shared with the frame handler, which holds its own copy of
    // the pointer and so can't outlive it.
    const auto isDue = std::make_shared<bool>();
    // The line is added from within a frame, in its Deliver stage, and not between two frames as
    // in the test above. The exchange clears the flag, so that one request adds one line however
    // many frames follow.
    Frame::Join(FrameStage::Deliver, [=, this] {
        if (!std::exchange(*isDue, false)) return;
        AddLine(content);
        Run("UI.ScrollRect_SetToEnd(scroll)");
    });
    for (int lines = 1; lines < 40; ++lines) {
        *isDue = true;
        Step();
        Node& line = *content->Children().back();
        // Each line first counts as 60 high and gets its true height only after the frame that
        // added it: about 70.14 for the first, 75.57 for the last. Such fractions add up to ends
        // that aren't whole pixels, where the view must still pass as near its end.
        line.Get<LayoutElement>()->preferred.y = 70 + static_cast<float>(lines) / 7;
        MarkLayout(line);
        Step(5);
        ASSERT_EQ(Run("return UI.ScrollRect_IsNearEnd(scroll)"), "True") << lines;
    }
}

/// Each run is another one with --gtest_filter=*ALongChat* --gtest_shuffle --gtest_repeat=100.
TEST_F(UIInterfaceTest, ALongChatGrowsUnderTheFingerThatReadsIt) {
    std::minstd_rand chance(static_cast<unsigned>(3 + Seed()));
    // Gives a number from 0 up to but not including the range. Every choice of the test comes from
    // this one generator, so the same seed repeats the same run.
    const auto draw = [&](int range) { return static_cast<int>(chance() % static_cast<unsigned>(range)); };
    ScrollRect& view = List(0);
    Node* content = view.content->GetNode();
    content->Add<VerticalLayoutGroup>()->expandHeight = false;
    content->Add<ContentSizeFitter>()->verticalFit = ContentSizeFitter::Fit::PreferredSize;
    const auto place = [&] { return view.content->AnchoredPosition().y; };
    // The place of the end, worked out from the number of lines and not from the view: ten lines
    // give 600 - 200 = 400.
    const auto hidden = [&] { return static_cast<float>(60 * content->ChildCount() - 200); };
    const auto add = [&] {
        AddLine(content);
        Run("if UI.ScrollRect_IsNearEnd(scroll) then UI.ScrollRect_SetToEnd(scroll) end");
    };
    // Ten lines put the end at 400, which leaves room for the longest pull back, 109 pixels.
    for (int i = 0; i < 10; ++i) add();
    while (content->ChildCount() < 300) {
        // The finger pulls the chat back to earlier lines, or on beyond its end, to see the newest one.
        const bool isOn = draw(2) == 0;
        // A pull measures 30 to 109 pixels either way. Upwards it starts at 110 and ends at 219 at
        // most, downwards it starts at 290 and ends at 181 at the lowest, so the finger stays
        // within the view, which covers 100 to 300.
        const int pull = isOn ? 30 + draw(80) : -30 - draw(80);
        const float from = place(), start = isOn ? 110 : 290;
        const auto finger = [&](int frame) { return OnScreen({200, start + static_cast<float>(pull * frame) / 15}); };
        Input::Get().TouchDown(0, finger(0));
        for (int frame = 1; frame <= 15; ++frame) {
            Step();
            Input::Get().TouchMove(0, finger(frame));
            // Eight of the fifteen frames may add a line, so a pull brings none to eight of them.
            // They arrive while the finger holds the content, and the script may jump in the
            // middle of the drag.
            if (frame > 7 && draw(3) == 0) add(); // it is dragged by then
        }
        Step();
        Input::Get().TouchUp(0, finger(15));
        // A chat pulled beyond its end needs these frames to spring back.
        Step(60);
        // A pull beyond the end has to finish at the end of all lines, including those added on
        // the way. A pull back has to finish exactly as far from its start as the finger moved,
        // whatever was added below.
        ASSERT_NEAR(place(), isOn ? hidden() : from + static_cast<float>(pull), 1)
            << content->ChildCount() << " lines, pulled by " << pull;
        // Every pull starts from the end, or several pulls back in a row would run into the top of
        // the chat.
        Run("UI.ScrollRect_SetToEnd(scroll)");
        Step(3);
    }
}

TEST_F(UIInterfaceTest, PointerHandlersReplaceEachOtherButForTheOwnOnes) {
    Widget("icon", DefaultControls::Image());
    // The second AddClick takes the place of the first, so 'old' is not heard, while the handler
    // from AddOwnClick stands beside it and runs earlier. The one from AddDown is heard for the
    // first tap only.
    Run(R"(UI.AddClick(icon, function() say('old') end)
           UI.AddClick(icon, function(node, data, params) say('f', node.name, data.position.x) end)
           UI.AddOwnClick(icon, function() say('g') end)
           UI.AddDown(icon, function() say('once') end))");
    Tap({150, 150});
    EXPECT_EQ(Said(), "once() g() f(icon,150)");
    Tap({150, 150});
    // This tap misses the icon, which begins at 100, and must add nothing to the log.
    Tap({50, 50});
    EXPECT_EQ(Said(), "g() f(icon,150)");
    Run(R"(UI.RemoveClick(icon)
           for _, hookup in ipairs{'AddPressDown', 'AddDrag', 'AddDragEnd', 'AddPressUp'} do
               UI[hookup](icon, function() say(hookup) end)
           end)");
    Swipe({150, 150}, {250, 150}, 1);
    // The release is told before the end of the drag. Nothing comes from the click handlers, which
    // were removed before.
    EXPECT_EQ(Said(), "AddPressDown() AddDrag() AddPressUp() AddDragEnd()");
}

TEST_F(UIInterfaceTest, AHandlerMayFailReplaceItselfOrDestroyItsWidget) {
    Give("button", Widget("node", DefaultControls::Button("go"))->Get<Button>());
    // Scripts get a way to destroy a node on the spot, so that the widget goes while its own
    // handler is still running.
    lua->GetModule("_G").Function("destroy", [](Node* node) { DestroyNow(node); });
    Run(R"(UI.AddClick(button, function()
               UI.AddClick(button, function() say('second'); destroy(node) end)
               error('broken')
           end))");
    // The first tap swaps the handler and then fails, the second runs the new one, which destroys
    // the button, and the third finds nothing to hit. The error must not undo the swap that came
    // before it.
    for (int i = 0; i < 3; i++) Tap({150, 150});
    EXPECT_EQ(Said(), "second()");
    // The scripts still hold the destroyed node and button: the calls have to take them as null
    // objects and not fail. Text asked of nil is empty, hence nothing after the last bar.
    Expect({{"UI.SetActive(node, true); return UI.IsNull(button), UI.IsActive(node), UI.GetInputText(nil)",
             "True|False|"}});
}

TEST_F(UIInterfaceTest, WidgetsTellTheirValues) {
    Give("toggle", Widget("a", DefaultControls::Toggle())->Get<Toggle>());
    Give("slider", Widget("b", DefaultControls::Slider(), {400, 100, 200, 20})->Get<Slider>());
    Give("input", Widget("c", DefaultControls::InputField(), {700, 100, 200, 30})->Get<InputField>());
    // Codes of one or two digits are shown as # and two digits, so <x=5> becomes #05 and <x=123>
    // stays as it is. In '#1#007' only '#00' is such a code, which leaves '#1' and '7' as plain
    // text. The limit counts bytes: of three characters with three bytes each, two fit into 7, and
    // none is cut in half.
    Expect(
        {{R"(UI.Toggle_OnValueChanged(toggle, function(t) say('toggle', t.isOn) end)
                UI.Slider_OnValueChanged(slider, function(_, value) say('slider', value) end)
                toggle.isOn = false; toggle.isOn = true; UI.SetSliderValue(b, 0.5))",
          ""},
         {"UI.SetInputText(input, 'a<x=5><x=12><x=123>'); return input.text, UI.GetInputText(input)",
          "a#05#12<x=123>|a<x=5><x=12><x=123>"},
         {"UI.UIInputLimit_SetLimit(input, 7); input.text = '你好吗'; return input.text", "你好"},
         {"return UI.GetUtf8Len('a你😀'), UI.GetUtf8ByAscii('abc', 5), UI.KeyboardToText('#1#007')", "3|ab|#1<x=0>7"}});
    // Only the end of the log is compared, as the first switch to false may or may not be a change
    // that is told.
    EXPECT_TRUE(Said().ends_with("toggle(true) slider(0.5)"));
}

TEST_F(UIInterfaceTest, TweensRunToTheirEndAndTellOnce) {
    Node* node = Widget("node", DefaultControls::Image());
    Run("UI.TweenPosition_FromTo(node, 0.5, 3, Vector3.New(0, 0, 0), Vector3.New(100, 0, 0), function() say('there') "
        "end)");
    // A quarter of a second is half of the tween's 0.5 seconds, which puts the node halfway, at
    // 50.
    Step(1, 0.25f);
    EXPECT_EQ(Run("return math.floor(UI.GetPosition(node).x + 0.5)"), "50") << "where it is just now";
    Step(40);
    EXPECT_EQ(node->LocalPosition().x, 100);
    // The node is switched off before the call, and the tween has to reach its end all the same.
    // The function and its argument are passed apart, so say is called with 'again'.
    Run("node:SetActive(false) UI.SetTweenPosition(node, Vector3.New(0, 0, 0), Vector3.New(0, 50, 0), say, 'again')");
    Step(40);
    EXPECT_EQ(node->LocalPosition(), Vec3(0, 50, 0));

    Node* bar = Widget("bar", DefaultControls::Slider());
    // Disabled, the tween can't move the slider before the script asks for it.
    bar->Add<TweenSlider>()->SetEnabled(false);
    Run("UI.SetTweenSlider(bar, 0.25, 0.75, 0.2, true, say, 'full')");
    Step(20);
    EXPECT_EQ(bar->Get<Slider>()->Value(), 0.75f);
    EXPECT_EQ(Said(), "there() again() full()");
}

// A tween that has run backwards must run forwards again when a script starts it anew. Each text
// is one way to start it, and each round first plays the tween back to its beginning.
TEST_F(UIInterfaceTest, TweensAreAimedAnewAfterAWayBack) {
    Node* node = Widget("node", DefaultControls::Slider());
    Give("ui", node->Add<BaseUI>());
    for (const char* text : {"UI.TweenPosition_FromTo(node, 1, 0, Vector3.New(0, 0, 0), Vector3.New(100, 0, 0), nil)",
                             "UI.SetTweenPosition(node, Vector3.New(0, 0, 0), Vector3.New(100, 0, 0), nil)",
                             "ui:PlayTween(node, -1, true)",
                             "node.transform.localPosition = Vector3.New(0, 0, 0) Other.SetUnlockData(node, 100, 0)"}) {
        auto* tween = node->GetOrAdd<TweenPosition>();
        tween->from = {};
        tween->to = {100, 0, 0};
        tween->duration = 1;
        tween->PlayReverse();
        Step(60);
        Run(text);
        Step(1, 0.25f);
        // After 0.25 of 1 second a quarter of the way must be done, for instance 25 of 100. It is
        // measured between the tween's own ends, because a call may set others than the loop did.
        // A tween still running backwards would lie at its start.
        EXPECT_NEAR(node->LocalPosition().x - tween->from.x, (tween->to.x - tween->from.x) / 4, 0.5f) << text;
        EXPECT_TRUE(tween->IsEnabled()) << text;
    }
    auto* bar = node->Add<TweenSlider>();
    bar->PlayReverse();
    Step(60);
    // The second call leaves out the duration. The slider at 0.25 after a quarter of a second
    // shows that one second is in force.
    Run("UI.SetTweenSlider(node, 0, 1, 1, true)");
    Run("UI.SetTweenSlider(node, 0, 1, true)");
    Step(1, 0.25f);
    EXPECT_NEAR(node->Get<Slider>()->Value(), 0.25f, 0.01f);
}

TEST_F(UIInterfaceTest, NodesKnowWhereTheyLieOnTheScreen) {
    Widget("node", DefaultControls::Image());
    Widget("child", DefaultControls::Image(), {500, 500, 10, 10});
    Give("canvas", UICamera::Current()->canvas.Get());
    Give("camera", UICamera::Current()->camera.Get());
    // Places that went through the camera may be off by a fraction, so they are rounded before
    // they are compared as text.
    Run("round = function(x) return math.floor(x + 0.5) end");
    // The node covers x from 100 to 300, so 299 is inside and 301 outside, and its third corner is
    // the one opposite (100, 100). A child moved to a new parent starts at local 0 even if it lay
    // at 500 before. ChangeActive flips the state, here from on to off.
    Expect(
        {{"local p = UI.GetSpacePos(node, canvas, camera); return round(p.x), round(p.y)", "100|100"},
         {"local c = {}; UI.GetSpaceCorners(node, canvas, c, camera); return round(c[3].x), round(c[3].y)", "300|200"},
         {"return UI.RectContainsScreenPoint(Vector2.New(299, 101), canvas, node, camera), "
          "UI.RectContainsScreenPoint(Vector2.New(301, 101), canvas, node, camera)",
          "True|False"},
         {"UI.SetParent(child, node, true); return child.transform.localPosition.x", "0"},
         {"UI.SetParentAndPos(child, node, Vector3.New(1, 1, 1), Vector3.New(0, 0, 0), Vector3.New(1, 1, 1)); return "
          "child.transform.localPosition.x",
          "0"},
         {"UI.ChangeActive(child); return UI.IsActive(child)", "False"}});
}

TEST_F(UIInterfaceTest, ViewsScrollToTheirEndAndRestOnPages) {
    const ScrollRect& view = List(6);
    Expect({{"return UI.ScrollRect_IsNearEnd(scroll)", "False"},
            {"UI.ScrollRect_SetToEnd(scroll); return UI.ScrollRect_IsNearEnd(scroll), UI.GetScrollEdgeLength(scroll)",
             "True|200"},
            {"UI.ScrollRect_SetPosition(scroll, 0, 0); UI.ScrollPage_Init(scroll, nil, nil)", ""}});
    Step(20);
    // The content is 600 high, which makes three pages at 0, 200 and 400. A swipe of 60 pixels is
    // less than half a page and still has to turn to page 1.
    Swipe({200, 150}, {200, 210});
    Step(80);
    EXPECT_EQ(Run("return UI.ScrollPage_GetPage(scroll)"), "1");
    EXPECT_NEAR(view.content->AnchoredPosition().y, 200, 1);
    // There is no page 7: the view goes to the last one, at 400.
    Run("UI.ScrollPage_SetPage(scroll, 7)");
    Step(80);
    EXPECT_NEAR(view.content->AnchoredPosition().y, 400, 1);
}

TEST_F(UIInterfaceTest, AListThatGlidesStaysWhereAScriptPutsIt) {
    ScrollRect& view = List(30);
    view.inertia = true;
    auto* grid = view.content->GetNode()->Add<GridAndLoop>();
    grid->mParentScroll = &view;
    Give("grid", grid);
    Step(2);
    grid->SetMaxIndex(40);
    const auto place = [&] { return view.content->AnchoredPosition().y; };
    // Each text is another way for a script to move the list. All of them must also end the glide,
    // or the old speed would carry the list away from its new place.
    for (const char* text :
         {"UI.ScrollRect_SetPosition(scroll, 0, 1000)", "UI.ScrollRect_SetToEnd(scroll)",
          "UI.ScrollVelocity_ScrollTo(scroll, 0, 0, true)", "scroll.normalizedPosition = Vector2.New(0, 0.5)",
          "grid:JumpContentIndex(11)", "grid:MoveToTop()"}) {
        view.content->SetAnchoredPosition({0, 500});
        Step();
        view.velocity = {0, 2000};
        Step(2);
        const float gliding = place();
        // Makes sure that the list really glides, as the rest would prove nothing about a list at
        // rest.
        ASSERT_GT(gliding, 550);
        Run(text);
        const float put = place();
        // The jump must be clearly visible at once, before any frame; only then does staying there
        // mean something.
        EXPECT_GT(std::abs(put - gliding), 100) << text;
        Step(10);
        EXPECT_NEAR(place(), put, 1) << text;
    }
    view.velocity = {0, 2000};
    Step(2);
    const float caught = place();
    // Putting the list where it already is moves nothing but has to stop it as well, so the place
    // is compared exactly.
    Run("UI.ScrollRect_SetPosition(scroll, 0, scroll.content.anchoredPosition.y)");
    Step(10);
    EXPECT_EQ(place(), caught);
}

TEST_F(UIInterfaceTest, TheWayBackBeginsAtTheLastPageWhenPagesHaveGone) {
    const ScrollRect& view = List(12);
    // Twelve items make six pages, and page 5 begins at 5 * 200 = 1000.
    Run("UI.ScrollPage_Init(scroll, nil, nil) UI.ScrollPage_SetPage(scroll, 5)");
    Step(80);
    EXPECT_NEAR(view.content->AnchoredPosition().y, 1000, 1);
    // The children are copied into a vector first, since the loop destroys them and must not walk
    // over a list that changes.
    for (const Node* item :
         std::vector(view.content->GetNode()->Children().begin() + 4, view.content->GetNode()->Children().end()))
        Destroy(const_cast<Node*>(item));
    view.content->SetSizeDelta({200, 400});
    Step(80);
    // Four items are left and with them two pages, so the view has to come back by itself to the
    // last one, at 200.
    EXPECT_NEAR(view.content->AnchoredPosition().y, 200, 1);
    Run("UI.ScrollPage_SetPage(scroll, UI.ScrollPage_GetPage(scroll))"); // as scripts do that fill a list anew
    for (int page = 1; page >= 0; --page) {                              // the second time only one is left
        // The step back counts from a page that still exists: from page 1 it leads to 0. Counted
        // from the old page 5 it would lead to 4, and the view would seem stuck at its end.
        Run("UI.ScrollPage_NextPage(scroll, -1)");
        Step(80);
        EXPECT_EQ(Run("return UI.ScrollPage_GetPage(scroll)"), "0");
        EXPECT_NEAR(view.content->AnchoredPosition().y, 0, 1);
        Run("UI.ScrollPage_SetPage(scroll, 1)");
        Destroy(view.content->GetNode()->Children().back());
        view.content->SetSizeDelta({200, 200});
        Step(80);
    }
}

TEST_F(UIInterfaceTest, PagesAreTurnedByNumberAndTellOfAChange) {
    const ScrollRect& view = List(6);
    // Calls that only refresh or clean up must not create a pager, and a nil view has its own
    // answers: page -1, False and 0.
    Expect({{"UI.ScrollPage_UpdatePages(scroll) UI.ScrollPage_CleanUp(scroll) UI.ScrollVelocity_CleanUp(scroll)", ""},
            {"return UI.ScrollPage_GetPage(nil), UI.ScrollPage_IsLeftover(nil), UI.ScrollVelocity_GetScrollPos(nil)",
             "-1|False|0"}});
    EXPECT_FALSE(view.GetNode()->Get<UIPageScroll>());
    // Asking about a page is what adds the pager to the view, so it can be handed to the scripts
    // only after this line.
    EXPECT_EQ(Run("return UI.ScrollPage_IsLeftover(scroll)"), "True");
    Give("pages", view.GetNode()->Get<UIPageScroll>());
    Step(20);
    // Handlers hear of changes only: page 0 is already the current one, the step to page 1 is
    // told, and setting page 1 again is not. As the middle one of three, page 1 is over neither
    // edge.
    Expect({{R"(UI.OnValueChanged(pages, function() say('page', UI.ScrollPage_GetPage(scroll)) end)
                UI.ScrollPage_SetPage(scroll, 0) UI.ScrollPage_NextPage(scroll, 1) UI.ScrollPage_SetPage(scroll, 1)
                return UI.ScrollPage_IsLeftover(scroll), UI.ScrollPage_IsRightover(scroll))",
             "False|False"}});
    EXPECT_EQ(Said(), "page(1)");
    // A step beyond the last page is counted: 2 + 1 gives 3, which is over the right edge, and the
    // step back gives 2 again and not 1.
    Expect({{R"(UI.ScrollPage_SetPage(scroll, 2) UI.ScrollPage_NextPage(scroll, 1)
                local isBeyond = UI.ScrollPage_IsRightover(scroll)
                UI.ScrollPage_NextPage(scroll, -1)
                return isBeyond, UI.ScrollPage_GetPage(scroll))",
             "True|2"}});
}

TEST_F(UIInterfaceTest, EachKindOfWidgetTakesItsOwnFormOfAHookup) {
    Give("image", Widget("icon", DefaultControls::Image())->Get<Image>());
    Give("trigger", Widget("pad", DefaultControls::Image(), {400, 100, 100, 100})->Add<EventTrigger>());
    // A widget's handler gets the node, the event and the extra arguments as a table, so params[2]
    // is 'mine', while a trigger's handler gets the event alone. AddClick with nil leaves the
    // earlier handler in place, and the second AddPressDown replaces the first, which is why it is
    // heard once.
    Expect({{R"(UI.AddClick(image, function(node, _, params) say('image', node.name, params[2]) end, 0, 'mine')
                UI.AddFunc(icon, 2, function() say('down') end)
                UI.AddClick(icon, nil)
                for _, hookup in ipairs{'AddPressDown', 'AddPressDown', 'AddPressUp', 'AddClick'} do
                    UI[hookup](trigger, function(data) say(hookup, data.position.x) end)
                end)",
             ""}});
    Tap({150, 150});
    Tap({450, 150});
    EXPECT_EQ(Said(), "down() image(icon,mine) AddPressDown(450) AddPressUp(450) AddClick(450)");
    // RemoveFunc needs the same number that AddFunc was given. The click on the icon is separate
    // from it and stays.
    Run("UI.RemoveFunc(icon, 2) UI.ClearTrigger(trigger)");
    Tap({150, 150});
    Tap({450, 150});
    EXPECT_EQ(Said(), "image(icon,mine)");
}

TEST_F(UIInterfaceTest, SomeValueHandlersAddUpUntilALimitDropsThem) {
    auto* input = Widget("node", DefaultControls::InputField())->Get<InputField>();
    Give("input", input);
    Give("slider", Widget("bar", DefaultControls::Slider(), {400, 100, 200, 20})->Get<Slider>());
    // Both handlers of the input field are kept, but on the slider the second replaces the first,
    // and nil removes that one too. Hooked up through its node, a slider passes the value alone,
    // not itself first. The limit takes the input's text event for itself, so the last text is not
    // told. Ending an edit that was not begun is ignored, which is why 'lost' is missing from the
    // log.
    Expect(
        {{R"(for _, name in ipairs{'a', 'b'} do
                    UI.InputField_OnValueChanged(input, function(field) say(name, field.text) end)
                    UI.Slider_OnValueChanged(bar, function(value) say(name, value) end)
                end
                input.text = 'x'; UI.SetSliderValue(bar, 0.25)
                UI.Slider_OnValueChanged(slider, nil, 7); UI.SetSliderValue(bar, 0.5)
                UI.UIInputLimit_SetLimit(input, 8); input.text = '#05'
                return input.text)",
          "<x=5"},
         {"UI.ShowEdit_End('lost') UI.ShowEdit('', function(text) say('edit', text) end) UI.ShowEdit_End('hi')", ""}});
    EXPECT_EQ(Said(), "a(x) b(x) b(0.25) edit(hi)");
}

TEST_F(UIInterfaceTest, RectanglesAreSizedPlacedAndMeasured) {
    Node* node = Widget("node", DefaultControls::Image());
    Give("image", node->Get<Image>());
    Give("canvas", UICamera::Current()->canvas.Get());
    // Corner 0 lies to the left of corner 2. The corners end at 3, and 4 gives the position of the
    // rectangle itself.
    Expect(
        {{"UI.SetRectTransform(node, Vector2.New(30, 40)) UI.SetRectPosition(node, Vector3.New(5, 6, 0))"
          "UI.SetEnable(image, false) UI.SetCanvasOrderLayer(canvas, 7) return UI.GetCanvasOrderLayer(canvas)",
          "7"},
         {"local rect = UI.GetRectTransform(node) local low, high = UI.GetWorldCorner(rect, 0), "
          "UI.GetWorldCorner(rect, 2) return high.x > low.x, UI.GetWorldCorner(rect, 4).x == rect.transform.position.x",
          "True|True"}});
    EXPECT_EQ(node->GetRect()->SizeDelta(), Vec2(30, 40));
    EXPECT_EQ(node->LocalPosition(), Vec3(5, 6, 0));
    // The scale is set to zero so that the call has something to restore.
    node->SetLocalScale({});
    Run("UI.Transform_Normalize(node)");
    EXPECT_EQ(node->LocalPosition(), Vec3());
    EXPECT_EQ(node->LocalScale(), Vec3::One);
}

TEST_F(UIInterfaceTest, VariablesOfWidgetsKeepWhatTheyAreGiven) {
    Node* icon = Widget("icon", DefaultControls::Image());
    Give("rect", icon->GetRect());
    Give("image", icon->Get<Image>());
    Give("group", icon->Add<CanvasGroup>());
    Give("slider", Widget("a", DefaultControls::Slider())->Get<Slider>());
    Give("toggle", Widget("b", DefaultControls::Toggle())->Get<Toggle>());
    Give("input", Widget("c", DefaultControls::InputField())->Get<InputField>());
    Give("dropdown", Widget("d", Node::Create(""))->Add<Dropdown>());
    Give("toggles", Widget("e", Node::Create(""))->Add<ToggleGroup>());
    Give("canvas", UICamera::Current()->canvas.Get());
    List(3);
    // Writes each value, reads it back and returns the names of those that came back different.
    // Vectors are compared axis by axis, on the axes the given value has, with a tolerance because
    // some are converted on the way. The function is global, as a later run calls it.
    Run(R"(
        local function isSame(a, b)
            if type(b) ~= 'table' then return a == b end
            for _, axis in ipairs{'x', 'y', 'z', 'w'} do
                if b[axis] and math.abs(a[axis] - b[axis]) > 1e-3 then return false end
            end
            return true
        end
        function lost(cases)
            local names = {}
            for _, case in ipairs(cases) do
                local object, name, value = unpack(case)
                object[name] = value
                if not isSame(object[name], value) then table.insert(names, name) end
            end
            return table.concat(names, ' ')
        end)");
    // The cases are written in order, and the order matters: minValue has to be -1 before the
    // value can be -0.5, and the normalized value is then (-0.5 + 1) / 2 = 0.25. The toggle joins
    // its group first, so that SetAllTogglesOff reaches it. The table is built before the first
    // write, so icon.rotation is the rotation from before the turn by 90 degrees.
    Expect({{R"(return lost{
                {rect, 'anchoredPosition', Vector2.New(3, 4)}, {rect, 'anchoredPosition3D', Vector3.New(1, 2, 3)},
                {rect, 'offsetMin', Vector2.New(-5, -6)}, {rect, 'offsetMax', Vector2.New(7, 8)},
                {rect, 'pivot', Vector2.New(0, 1)}, {rect, 'localScale', Vector3.New(2, 3, 4)},
                {icon, 'localEulerAngles', Vector3.New(0, 0, 90)}, {icon, 'localRotation', icon.rotation},
                {group, 'alpha', 0.5}, {group, 'blocksRaycasts', false}, {group, 'interactable', false},
                {image, 'fillAmount', 0.25}, {image, 'enabled', false}, {slider, 'minValue', -1}, {slider, 'value', -0.5},
                {toggle, 'group', toggles}, {toggle, 'isOn', true}, {input, 'text', 'words'},
                {scroll, 'normalizedPosition', Vector2.New(0, 0.5)}})",
             ""},
            {"toggles:SetAllTogglesOff() dropdown:AddOptions({'a', 'b'}) dropdown.value = 1 "
             "return toggle.isOn, dropdown.value, slider.normalizedValue, canvas.scaleFactor",
             "False|1|0.25|1"},
            {"dropdown:ClearOptions() input:ActivateInputField() local on = input.isFocused "
             "input:DeactivateInputField() return dropdown.value, on, input.isFocused",
             "0|True|False"},
            {"return image.gameObject == icon, image.rectTransform == rect, icon.activeSelf, icon.activeInHierarchy, "
             "icon:GetInstanceID() == icon:GetInstanceID(), a.childCount > 0",
             "True|True|True|True|True|True"}});
}

TEST_F(UIInterfaceTest, ViewsTakeArrowsSiblingsAndLayouts) {
    ScrollRect& view = List(4);
    for (const char* name : {"up", "down", "source", "copy"})
        Widget(name, DefaultControls::Image(), {500, 100, 60, 30});
    Give("layout", view.content->GetNode()->Add<VerticalLayoutGroup>());
    Give("last", view.content->GetNode()->Child(3));
    Expect({{"UI.ScrollArraw_Init(scroll, up, down) UI.ScrollSibling_SetSibling(scroll, last, 0) "
             "UI.FixSize_SetWidth(copy, source) UI.FixSize_SetHeight(copy, source) "
             "UI.SetVerticalLayoutGroup(layout, 1, 2, 3, 4) UI.ForceRebuildLayoutImmediate(layout.gameObject) "
             "UI.ForceUpdateCanvases()",
             ""}});
    // The arrows follow the view's place with the frames, so they are read only after a few of
    // them.
    Step(3);
    // The four numbers are taken as top, bottom, left and right. The last item has moved from
    // index 3 to 0, and at the top of the list only the arrow for down is shown.
    Expect({{"local p = layout.padding return p.top, p.bottom, p.left, p.right, last:GetSiblingIndex()", "1|2|3|4|0"},
            {"return up.activeSelf, down.activeSelf", "False|True"},
            {"UI.ScrollVelocity_ScrollTo(scroll, 1, 1, true) UI.ScrollSibling_CleanUp(scroll) "
             "return UI.ScrollRect_IsNearEnd(scroll)",
             "True"}});
}

TEST_F(UIInterfaceTest, OtherInterfacePlaysTweensAndCutsNumbers) {
    Node* node = Widget("node", DefaultControls::Image());
    auto* tween = node->Add<TweenPosition>();
    // The tweens start out disabled, so whatever is enabled later was started by a call.
    tween->SetEnabled(false);
    node->Add<TweenAlpha>()->SetEnabled(false);
    node->Add<TweenScale>()->SetEnabled(false);
    // The number calls keep the low bits of a value and read them in the target's range: 65537
    // becomes 1, 65535 as a signed short becomes -1, and -1 as an unsigned int becomes 4294967295.
    // Calls with nil or for a player 9 who isn't there do nothing, and the table stays empty.
    Expect({{"Other.SetUnlockData(node, 50, 60) Other.SetUnlockData(nil, 1, 2) Other.TweenAlphaPlay(node, true) "
             "Other.TweenScalePlay(nil, true)",
             ""},
            {"return Other.LONG_TO_UINT(-1), Other.LONG_TO_INT(2 ^ 32 + 7), Other.LONG_TO_USHORT(65537), "
             "Other.LONG_TO_SHORT(65535), Other.LONG_TO_BYTE(257), Other.LONG_TO_ULONG(5)",
             "4294967295|7|1|-1|1|5"},
            {"Other.SetFrameRate(30) Other.RessetCameraReslution() Other.SetAllAIActive(true) "
             "return Other.StoryIsRuning(), Other.IsAndroid()",
             "False|True"},
            {"local t = {} Other.GetPlayerBuffInfo(9, 1, t) Other.PlayRoleEffect(9, 1) Other.PlayCaneramShake(9, 1) "
             "Other.PlayRoleEffectAction(9, 1) Other.SetPlayerPosition(1, 2) return next(t) == nil",
             "True"}});
    Step(100);
    EXPECT_EQ(tween->to, Vec3(50, 60, 0));
    // Its call was given nil instead of the node, so this tween is still off. That makes it the
    // one that shows below that the player starts the tweens of its node.
    EXPECT_FALSE(node->Get<TweenScale>()->IsEnabled());
    Give("player", node->Add<UIPlayTween>());
    Run("player:Play(true)");
    EXPECT_TRUE(node->Get<TweenScale>()->IsEnabled());
}

TEST_F(UIInterfaceTest, PointersThatLeaveAndTextsThatAreTyped) {
    Widget("icon", DefaultControls::Image());
    Give("input", Widget("field", DefaultControls::InputField(), {700, 100, 200, 30})->Get<InputField>());
    Give("dropdown", Widget("menu", Node::Create(""))->Add<Dropdown>());
    auto* text = Widget("text", Node::Create(""), {400, 300, 400, 200})->Add<MeshText>();
    text->SetText("one\ntwo\nthree");
    Give("text", text);
    Give("canvas", UICamera::Current()->canvas.Get());
    Give("camera", UICamera::Current()->camera.Get());
    auto* sprite = Node::Create("sprite", Widget("group", Node::Create("")))->Add<SpriteRenderer>();
    Run(R"(UI.AddPointerExit(icon, function() say('left') end)
           UI.Dropdown_OnValueChanged(dropdown, function(menu) say('chosen', menu.value) end)
           dropdown:AddOptions({'a', 'b'}) dropdown.value = 1
           UI.SetSpriteRenderer(group, 5) UI.UpdateUMask(group) UI.SetAndroidInput(input))");
    // The value was changed by the script before the tap, so 'chosen' is told first. The exit
    // comes when the finger is lifted, although it didn't move off the icon.
    Tap({150, 150});
    EXPECT_EQ(Said(), "chosen(1) left()");
    // The order was set on the group and has to reach the renderer on its child.
    EXPECT_EQ(sprite->sortingOrder, 5);
    // The pointer is still taken to be where the last tap was, inside the icon. The lines of the
    // text are numbered from 0.
    Expect({{"return UI.IsMouseInTransform(icon), UI.IsMouseInTransform(field), UI.IsMouseInTransform(nil)",
             "True|False|False"},
            {"return math.floor(UI.GetSpaceRect(canvas, icon, camera).width + 0.5)", "200"},
            {"return UI.TextToKeyboard('a<x=5>')", "a#05"},
            {"local lines = {} UI.MeshText_GetLineInfo(text, lines) return table.concat(lines, ' ')", "0 1 2"}});
}

// Under the sanitizers this finds what outlives its memory or reaches beyond it.
TEST_F(UIInterfaceTest, NoRowOfCallsAndTouchesCrashesTheClient) {
    ScrollRect& view = List(4);
    const auto bare = [&] { return Widget("node", Node::Create("")); };
    const std::vector<Object*> objects{view.GetNode(),
                                       view.content->GetNode(),
                                       &view,
                                       view.content.Get(),
                                       view.GetNode()->Add<UIPageScroll>(),
                                       Widget("node", DefaultControls::Button("go"))->Get<Button>(),
                                       Widget("node", DefaultControls::Toggle())->Get<Toggle>(),
                                       Widget("node", DefaultControls::Slider())->Add<TweenSlider>(),
                                       Widget("node", DefaultControls::Slider())->Get<Slider>(),
                                       Widget("node", DefaultControls::InputField())->Get<InputField>(),
                                       Widget("node", DefaultControls::Image())->Get<Image>(),
                                       bare()->Add<Dropdown>(),
                                       bare()->Add<EventTrigger>(),
                                       bare()->Add<InlineText>(),
                                       bare()->Add<MeshText>(),
                                       bare()->Add<VerticalLayoutGroup>(),
                                       UICamera::Current()->canvas.Get(),
                                       UICamera::Current()->camera.Get()};
    // Plain vectors are among the possible arguments too, since many calls take a place or a size.
    Run("widgets = {Vector3.New(1, 2, 3), Vector2.New(150, 150)}");
    for (Object* object : objects) {
        Give("widget", object);
        // The global is bound anew for each object, but the table keeps them all, including those
        // whose name has since been taken over by another widget.
        Run("table.insert(widgets, widget)");
    }
    RandomCalls calls(*lua, "{UI, LuaInterfaces.MediaInterface, LuaInterfaces.ResourceInterface}", "widgets");
    for (std::size_t round = 0; round < 30; ++round) {
        calls.Make(1500);
        // Frames run between the batches of calls, with a touch each time, so that handlers and
        // tweens set up at random get their turn.
        base::Guard("frames", [&] { round % 2 ? Tap({150, 150}) : Swipe({150, 120}, {160, 190}, 2); });
        // The view is destroyed after 25 of the 30 rounds but stays in the table, so the remaining
        // five pass a dead object and its parts to the calls.
        if (round == 24) Destroy(view.GetNode());
    }
    // Guards the test itself: if most calls were turned away because of their arguments, a run
    // without a crash would say little.
    EXPECT_GT(calls.ShareReached(), 0.8) << "the share that took a call at all";
}

TEST_F(UIInterfaceTest, AFewChildrenStandForALongList) {
    ScrollRect& view = List(3);
    auto* grid = view.content->GetNode()->Add<GridAndLoop>();
    grid->mParentScroll = &view;
    Give("grid", grid);
    Step(2);
    // Three children stand for four items. The render function tells which child shows which item,
    // the other one which item has lost its child.
    Run(R"(grid:SetRenderItemFunc(function(item, index, real) say(item.name, real) end)
           grid:SetUnbindReadItemFunc(function(real) say('off', real) end)
           grid:SetMaxIndex(4))");
    EXPECT_EQ(Said(), "Item0(0) Item1(1) Item2(2)");
    // At 100.5 the view shows the content from 100.5 to 300.5. Item 0 is just out of sight and
    // item 3 just in, so the child of the one is used again for the other.
    Run("UI.ScrollRect_SetPosition(scroll, 0, 100.5)");
    Step();
    EXPECT_EQ(Said(), "off(0) Item0(3)");
    // The content is as high as all four items, not as the three children.
    EXPECT_EQ(view.content->SizeDelta().y, 400);
    Run("UI.ScrollRect_SetPosition(scroll, 0, 0); grid:SetMaxIndex(1)");
    // With a single item left the second child has nothing to show and must be switched off.
    EXPECT_FALSE(view.content->GetNode()->FindChild("Item1")->ActiveSelf());
}

} // namespace
