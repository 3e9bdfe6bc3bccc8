/*
 * Drives the widgets with simulated touches, mouse and typing, and compares what their handlers
 * were told, in order. Touches and mouse moves are followed by Frames, in which the engine acts on
 * them, so a check comes after that. Handlers append to the shared text heard, which the fixture
 * clears and Take reads and empties, so that each check sees only what came since the last one.
 * Place, Panel and List build nodes in pixels counted from the lower left of the screen; Tap and
 * Swipe use the same points.
 */
#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "support/engine/EngineTest.h"

namespace engine {
namespace {

std::string heard;

/// Notes the events of some kinds.
struct Listener : Component, PointerHandler {
    std::string name;
    std::vector<PointerKind> kinds;
    bool Handles(PointerKind kind) const override { return std::find(kinds.begin(), kinds.end(), kind) != kinds.end(); }
    void OnPointer(PointerKind kind, PointerEventData&) override {
        // Indexed by the number of the kind, so the order has to follow PointerKind; the blank
        // entries belong to kinds that no test here listens for.
        static const char* const names[] = {"enter", "exit", "down", "up", "click", "drag",  "drop", "scroll",
                                            "",      "",     "",     "",   "init",  "begin", "end"};
        heard += name + names[static_cast<int>(kind)] + ' ';
    }
};

class WidgetTest : public EngineTest {
protected:
    WidgetTest() {
        heard.clear();
        Screen::Get().SetResolution(1000, 500, true);
        canvas = Node::Create("Canvas");
        canvas->Add<Canvas>();
        canvas->Add<GraphicRaycaster>();
    }
    static std::string Take() { return std::exchange(heard, {}); }

    /// A rectangle whose lower left corner lies at a pixel.
    static Node* Place(Node* node, Node* parent, base::Rect place) {
        node->SetParent(parent, false);
        auto& rect = RectTransform::Of(*node);
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetPivot({0, 0});
        rect.SetAnchoredPosition({place.x, place.y});
        rect.SetSizeDelta({place.width, place.height});
        return node;
    }
    Node* Panel(const char* name, base::Rect place, std::vector<PointerKind> kinds, Node* parent = nullptr) const {
        Node* node = Place(Node::Create(name), parent ? parent : canvas, place);
        node->Add<EmptyGraphic>();
        // Without kinds the panel can be hit but hears nothing itself.
        if (kinds.empty()) return node;
        auto* listener = node->Add<Listener>();
        listener->name = std::string(name) + '.';
        listener->kinds = std::move(kinds);
        return node;
    }
    /// Makes it scroll up and down, without gliding, over content that is 1000 high.
    static ScrollRect& List(Node* view) {
        auto* scroll = view->Add<ScrollRect>();
        Node* content = Place(Node::Create("content"), view, {});
        // Hung on the upper edge, the content is as wide as the view, and its y is the way
        // scrolled: 0 at the top, 1000 - 400 = 600 at the end of a view 400 high.
        content->GetRect()->SetAnchors({0, 1}, {1, 1});
        content->GetRect()->SetPivot({0, 1});
        content->GetRect()->SetSizeDelta({0, 1000});
        content->GetRect()->SetAnchoredPosition({0, 0});
        scroll->content = content->GetRect();
        scroll->horizontal = false;
        scroll->movementType = ScrollRect::Movement::Clamped;
        scroll->inertia = false;
        return *scroll;
    }
    static void Frames(int count = 1) {
        for (int i = 0; i < count; ++i) Frame::Step(0.02f);
    }
    static void Tap(Vec2 point) {
        Input::Get().TouchDown(0, point);
        Frames();
        Input::Get().TouchUp(0, point);
        Frames(2);
    }
    static void Swipe(Vec2 from, Vec2 to, int steps) {
        Input::Get().TouchDown(0, from);
        Frames();
        for (int i = 1; i <= steps; ++i) {
            // Each step is a share of the whole way, so the last lands exactly on to; steps has to
            // be at least 1 for any move at all.
            Input::Get().TouchMove(0, from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
            Frames();
        }
        Input::Get().TouchUp(0, to);
        Frames(2);
    }

    Node* canvas;
};

using enum PointerKind;

TEST_F(WidgetTest, EventsGoToTheNearestHandler) {
    Node* list = Panel("list", {0, 0, 400, 400}, {InitializeDrag, BeginDrag, Drag, EndDrag, Click});
    Panel("item", {0, 0, 400, 100}, {Enter, Exit, Down, Up, Click}, list);
    Panel("other", {500, 0, 100, 100}, {Drop, Click});
    Tap({50, 50});
    // Each kind looks for its own nearest handler: item knows nothing of drags, so the drag's
    // start is announced to the list above it.
    EXPECT_EQ(Take(), "item.enter item.down list.init item.up item.click item.exit ");
    Tap({50, 200});
    EXPECT_EQ(Take(), "list.init list.click ");
    Swipe({50, 50}, {550, 50}, 1);
    // Once the list begins to drag, item gets exit and up but no click; the release then gives the
    // drop to what lies under the finger, before the end.
    EXPECT_EQ(Take(), "item.enter item.down list.init item.exit list.begin item.up list.drag other.drop list.end ")
        << "a drag takes the finger from the item";
    Swipe({50, 50}, {53, 50}, 1);
    EXPECT_EQ(Take(), "item.enter item.down list.init item.up item.click item.exit ") << "so small a way is a tap";
    Tap({900, 400});
    EXPECT_EQ(Take(), "");
    EXPECT_EQ(Pointers::Get().Position(), Vec2(900, 400));
    Pointers::Click(list);
    EXPECT_EQ(Take(), "list.click ");
}

TEST_F(WidgetTest, ATapMaySlipByTheSameShareOfEveryScreen) {
    Node* list = Panel("list", {0, 0, 400, 400}, {BeginDrag, Drag, EndDrag});
    Panel("item", {0, 0, 400, 100}, {Click}, list);
    // The limit lies between 9 and 11 pixels at heights 480 and 720 and between 19 and 21 at 1440.
    // Item hears a click only if the list has not begun to drag.
    for (const auto& [height, slip, isDrag] : {std::tuple{480, 9.0f, false},
                                               {480, 11.0f, true},
                                               {720, 9.0f, false},
                                               {720, 11.0f, true},
                                               {1440, 19.0f, false},
                                               {1440, 21.0f, true}}) {
        Screen::Get().SetResolution(height * 2, height, true);
        Swipe({50, 50}, {50 + slip, 50}, 1);
        EXPECT_EQ(Take(), isDrag ? "list.begin list.drag list.end " : "item.click ") << height << ", " << slip;
    }
}

TEST_F(WidgetTest, AFingerThatTheDeviceTakesAwayClicksAndDropsNothing) {
    Panel("buy", {0, 0, 100, 100}, {Down, Up, Click});
    Panel("item", {200, 0, 100, 100}, {BeginDrag, Drag, EndDrag});
    Panel("bag", {400, 0, 100, 100}, {Drop});
    // A cancel closes what was open, with up for a press and end for a drag, but gives neither the
    // click nor the drop that lifting the finger there would bring.
    for (const auto& [from, to, events] : {std::tuple{Vec2{50, 50}, Vec2{50, 50}, "buy.down buy.up "},
                                           {Vec2{250, 50}, Vec2{450, 50}, "item.begin item.drag item.end "}}) {
        Input::Get().TouchDown(0, from);
        Frames();
        Input::Get().TouchMove(0, to);
        Frames();
        Input::Get().TouchCancel(0, to);
        Frames(2);
        EXPECT_EQ(Take(), events);
    }
}

TEST_F(WidgetTest, AMousePointsClicksAndTurnsItsWheel) {
    Panel("a", {100, 100, 50, 50}, {Enter, Exit, Click, Scroll});
    Input& input = Input::Get();
    input.MouseMove({120, 120});
    Frames();
    EXPECT_EQ(Take(), "a.enter ");
    EXPECT_TRUE(Pointers::IsOverUi());
    // Pressed and released within one frame, the key must still click.
    input.KeyDown(0);
    input.KeyUp(0);
    input.MouseWheel(1);
    Frames(2);
    EXPECT_EQ(Take(), "a.scroll a.click ");
    input.MouseMove({20, 20});
    Frames();
    EXPECT_EQ(Take(), "a.exit ");
}

TEST_F(WidgetTest, TheUppermostGraphicTakesTheHit) {
    const auto hit = [](Vec2 point) {
        const Node* node = Canvas::HitAt(point).node;
        return node ? node->Name() : "";
    };
    Node* low = Panel("low", {0, 0, 100, 100}, {});
    Node* high = Panel("high", {50, 0, 100, 100}, {});
    // inner reaches 300 to the right out of low, which is only 100 wide, and can be hit there
    // until low gets a mask.
    Panel("inner", {0, 0, 300, 20}, {}, low);
    EXPECT_EQ(hit({75, 10}), "high");
    EXPECT_EQ(hit({200, 10}), "inner");
    low->SetSiblingIndex(-1);
    EXPECT_EQ(hit({75, 50}), "low");
    low->Add<Mask>();
    EXPECT_EQ(hit({200, 10}), "") << "outside of the mask";

    auto* lifted = high->Add<Canvas>();
    lifted->overrideSorting = true;
    lifted->sortingOrder = 1001;
    EXPECT_EQ(hit({75, 50}), "low") << "a canvas of its own takes hits with a ray-caster only";
    high->Add<GraphicRaycaster>();
    EXPECT_EQ(hit({75, 50}), "high");
    high->Add<CanvasGroup>()->SetBlocksRaycasts(false);
    EXPECT_EQ(hit({75, 50}), "low");
    low->SetActive(false);
    EXPECT_EQ(hit({75, 50}), "");

    // The touch comes while nothing is there to hit; low appears before the frame that looks for a
    // target, so finger 3 is over it.
    Input::Get().TouchDown(3, {10, 10});
    low->SetActive(true);
    Frames();
    EXPECT_TRUE(Pointers::IsOverUi(3));
    EXPECT_FALSE(Pointers::IsOverUi(4));
}

TEST_F(WidgetTest, ButtonsClickWhileTheyAreInteractable) {
    Node* node = Place(DefaultControls::Button("OK"), canvas, {0, 0, 100, 50});
    auto* button = node->Get<Button>();
    int clicks = 0, later = 0;
    button->onClick.Add([&] {
        ++clicks;
        // The rest of this handler and the second one still have to run, so the call must hold on
        // to the old handlers; what is added now waits for the next click.
        button->onClick = {}; // replaced while it runs
        button->onClick.Add([&] { ++later; });
    });
    button->onClick.Add([&] { ++clicks; });
    Tap({50, 25});
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(later, 0);
    Tap({50, 25});
    EXPECT_EQ(later, 1);
    button->interactable = false;
    Tap({50, 25});
    button->interactable = true;
    auto* group = canvas->Add<CanvasGroup>();
    group->SetInteractable(false);
    Tap({50, 25});
    EXPECT_EQ(later, 1);
}

TEST_F(WidgetTest, ValuesAreToldWhenTheyDiffer) {
    std::string told;
    auto* slider = Place(DefaultControls::Slider(), canvas, {100, 0, 200, 20})->Get<Slider>();
    slider->SetRange(0, 10);
    slider->onValueChanged.Add([&](float value) { told += std::to_string(static_cast<int>(value)) + ' '; });
    // An equal value is not told, and 99 is told as the limit 10.
    slider->SetValue(3);
    slider->SetValue(3);
    slider->SetValue(99);
    EXPECT_EQ(std::exchange(told, {}), "3 10 ");
    Swipe({200, 10}, {140, 10}, 2);
    // x = 200, 170 and 140 on a slider from 100 to 300 give 5, 3.5 and 2; the cast to int shows
    // 3.5 as 3.
    EXPECT_EQ(std::exchange(told, {}), "5 3 2 ");
    EXPECT_EQ(slider->fillRect->Size(), Vec2(40, 20));

    std::vector<Toggle*> toggles;
    auto* group = canvas->Add<ToggleGroup>();
    for (float i = 0; i < 3; ++i) {
        auto* toggle = Place(DefaultControls::Toggle(), canvas, {i * 100, 100, 100, 20})->Get<Toggle>();
        // A new toggle is on, and joining the group turns off the one before it. Each listens only
        // after it has joined, so what is told are the earlier ones going off: 0-, then 1-.
        toggle->SetGroup(group);
        toggle->onValueChanged.Add(
            [&told, i](bool on) { told += std::to_string(static_cast<int>(i)) + (on ? "+ " : "- "); });
        toggles.push_back(toggle);
    }
    EXPECT_EQ(std::exchange(told, {}), "0- 1- ");
    EXPECT_EQ(group->ActiveToggle(), toggles[2]) << "one of them at most";
    Tap({50, 105});
    EXPECT_EQ(std::exchange(told, {}), "2- 0+ ");
    Tap({50, 105});
    EXPECT_EQ(std::exchange(told, {}), "") << "the last one stays on";

    auto* dropdown = canvas->Add<Dropdown>();
    dropdown->onValueChanged.Add([&](int value) { told += std::to_string(value) + ' '; });
    dropdown->SetOptions({{"a", {}}, {"b", {}}, {"c", {}}});
    dropdown->SetValue(1);
    dropdown->SetValue(7);
    // 7 became 2, the last of three options. With one option left the value falls to 0, and that
    // is not told.
    dropdown->SetOptions({{"a", {}}});
    EXPECT_EQ(told, "1 2 ");
    EXPECT_EQ(dropdown->Value(), 0);
}

TEST_F(WidgetTest, AnInputFieldTellsEachCharacter) {
    auto* field = Place(DefaultControls::InputField(), canvas, {0, 0, 200, 30})->Get<InputField>();
    field->onValueChanged.Add([&](const std::string& text) {
        heard += text + ' ';
        // Called from inside the handler, so onValueChanged runs again with the shortened text.
        // The limit counts bytes: a and a three-byte character are just 4.
        if (text.size() > 4) field->SetText(text.substr(0, 4)); // a limit of its own
    });
    field->onEndEdit.Add([](const std::string& text) { heard += "end " + text; });
    InputField::Type("nobody listens");
    Tap({100, 15});
    ASSERT_TRUE(field->IsFocused());
    InputField::Type("a\xC3\xA4\b\xE4\xB8\x80z");
    EXPECT_EQ(Take(), "a a\xC3\xA4 a a\xE4\xB8\x80 a\xE4\xB8\x80z a\xE4\xB8\x80 ");
    EXPECT_EQ(field->textComponent->GetText(), "a\xE4\xB8\x80");
    EXPECT_FALSE(field->placeholder->IsEnabled());
    Tap({900, 400});
    EXPECT_EQ(Take(), "end a\xE4\xB8\x80");

    field->SetText("");
    field->contentType = InputField::Content::DecimalNumber;
    field->characterLimit = 4;
    field->Activate();
    // x, the second minus and the second point are refused; -1.5 then has four characters, so the
    // 0 is over the limit.
    InputField::Type("-1x.-.50");
    EXPECT_EQ(field->GetText(), "-1.5");
}

TEST_F(WidgetTest, AFieldTakesAnEmojiWholeOrNotAtAll) {
    auto* field = Place(DefaultControls::InputField(), canvas, {0, 0, 200, 30})->Get<InputField>();
    // An emoji counts as two of the four, so abc leaves no room for one, while ab leaves exactly
    // enough.
    field->characterLimit = 4;
    for (const auto& [text, kept] : {std::pair{"abc😀", "abc"}, {"ab😀c", "ab😀"}, {"😀😀😀", "😀😀"}, {"a😀😀", "a😀"}}) {
        field->SetText(text);
        EXPECT_EQ(field->GetText(), kept);
        field->SetText("");
        field->Activate();
        InputField::Type(text);
        EXPECT_EQ(field->GetText(), kept) << "typed";
    }
}

TEST_F(WidgetTest, AScrollRectFollowsFingerAndCode) {
    ScrollRect* scroll = &List(Panel("view", {0, 0, 200, 400}, {}));
    std::vector<float> told;
    scroll->onValueChanged.Add([&](Vec2 position) { told.push_back(position.y); });
    const auto y = [&] { return scroll->content->AnchoredPosition().y; };
    Frames(2);
    told.clear();

    // Position is 1 at the top and 0 at the end, 1 - y / 600, so 0.5 stands for y = 300.
    EXPECT_EQ(scroll->NormalizedPosition().y, 1) << "the top";
    scroll->content->SetAnchoredPosition({0, 600});
    Frames(2);
    EXPECT_EQ(told, std::vector<float>{0}) << "code has moved it to the end";
    scroll->SetNormalizedPosition({0, 0.5f});
    EXPECT_EQ(y(), 300);

    Swipe({100, 100}, {150, 200}, 2);
    EXPECT_NEAR(y(), 400, 0.01f);
    EXPECT_EQ(scroll->content->AnchoredPosition().x, 0);
    Swipe({100, 300}, {100, 0}, 2);
    Swipe({100, 300}, {100, 0}, 2);
    EXPECT_NEAR(y(), 0, 0.01f) << "held at the top";

    scroll->movementType = ScrollRect::Movement::Elastic;
    Input::Get().TouchDown(0, {100, 300});
    Frames();
    Input::Get().TouchMove(0, {100, 200});
    Frames();
    EXPECT_LT(y(), -10);
    EXPECT_GT(y(), -100) << "it resists";
    Input::Get().TouchUp(0, {100, 200});
    Frames(60);
    EXPECT_NEAR(y(), 0, 0.5f);

    scroll->inertia = true;
    Swipe({100, 100}, {100, 200}, 5);
    const float released = y();
    Frames(5);
    EXPECT_GT(y(), released + 10) << "it glides on";
    scroll->StopMovement();
    const float stopped = y();
    Frames(5);
    EXPECT_EQ(y(), stopped);
}

TEST_F(WidgetTest, AScrollRectFollowsTheFingerThatBegan) {
    ScrollRect& scroll = List(Panel("view", {0, 0, 200, 400}, {}));
    const auto y = [&] { return scroll.content->AnchoredPosition().y; };
    Input& input = Input::Get();
    input.TouchDown(0, {100, 100});
    Frames();
    input.TouchMove(0, {100, 150});
    // Finger 1 comes down on a list that finger 0 is dragging: neither its moves nor its release
    // may count, so y follows finger 0 alone from 50 to 70.
    input.TouchDown(1, {50, 350});
    Frames();
    EXPECT_NEAR(y(), 50, 0.01f);
    input.TouchMove(1, {50, 200});
    Frames();
    EXPECT_NEAR(y(), 50, 0.01f);
    input.TouchMove(0, {100, 160});
    Frames();
    EXPECT_NEAR(y(), 60, 0.01f);
    input.TouchUp(1, {50, 200});
    Frames();
    input.TouchMove(0, {100, 170});
    Frames();
    EXPECT_NEAR(y(), 70, 0.01f) << "it ends its own drag only";

    scroll.GetNode()->SetActive(false);
    Frames();
    scroll.GetNode()->SetActive(true);
    input.TouchDown(1, {50, 100});
    Frames();
    input.TouchMove(1, {50, 130});
    // Finger 0 still belongs to the drag that hiding cut off; its release in the frame of finger
    // 1's move must not end the new one: 70 + 30 = 100.
    input.TouchUp(0, {100, 170});
    Frames(2);
    EXPECT_NEAR(y(), 100, 0.01f) << "a list that was hidden under a finger takes the next";
    input.TouchUp(1, {50, 130});
    Frames(2);
}

TEST_F(WidgetTest, AScrollBarMovesTheContentOfItsView) {
    auto* bar = Panel("bar", {300, 0, 20, 400}, {})->Add<Scrollbar>();
    bar->direction = Slider::Direction::BottomToTop;
    Node* first = Panel("first", {0, 0, 200, 400}, {});
    ScrollRect& scroll = List(first);
    scroll.verticalScrollbar = bar;
    const auto y = [&] { return scroll.content->AnchoredPosition().y; };
    Frames();
    EXPECT_EQ(bar->Value(), 1) << "the top";

    // The finger ends at 200 of the bar's 400, so the value is 0.5 and y is (1 - 0.5) * 600 = 300.
    Swipe({310, 390}, {310, 200}, 4);
    EXPECT_NEAR(bar->Value(), 0.5f, 0.01f);
    EXPECT_NEAR(y(), 300, 5);
    bar->SetValue(0.25f);
    Frames();
    EXPECT_NEAR(y(), 450, 0.01f);
    Frames(20);
    EXPECT_NEAR(y(), 450, 0.01f);

    // A second finger leads neither the bar away from the first one, nor the handle away from a list that is held.
    Input& input = Input::Get();
    // The first finger holds the bar in one round and the list in the other. This first is a point
    // and hides the node of that name, which is used again below.
    for (const Vec2 first : {Vec2{310, 200}, Vec2{100, 100}}) {
        input.TouchDown(0, first);
        Frames();
        input.TouchMove(0, first + Vec2{0, 20});
        Frames();
        const float held = y();
        input.TouchDown(1, {310, 390});
        Frames(2);
        EXPECT_EQ(y(), held) << first.x;
        EXPECT_NEAR(bar->Value(), 1 - held / 600, 0.01f) << first.x;
        for (const int finger : {1, 0}) input.TouchUp(finger, first);
        Frames();
    }

    // Beyond its end the list gives way, whatever the bar can show of that.
    scroll.movementType = ScrollRect::Movement::Elastic;
    Input::Get().TouchDown(0, {100, 50});
    Frames();
    Input::Get().TouchMove(0, {100, 390});
    // y goes past the end at 600 while the bar stops at 0; a list led by its bar would be pulled
    // back to 600.
    Frames(3);
    EXPECT_GT(y(), 620);
    EXPECT_EQ(bar->Value(), 0);
    Input::Get().TouchUp(0, {100, 390});
    Frames(100);
    EXPECT_NEAR(y(), 600, 0.5f);

    // Two lists that take turns at the same bar.
    Node* second = Panel("second", {0, 0, 200, 400}, {});
    ScrollRect& other = List(second);
    other.verticalScrollbar = bar;
    first->SetActive(false);
    Frames();
    EXPECT_EQ(bar->Value(), 1);
    Swipe({310, 390}, {310, 200}, 4);
    EXPECT_NEAR(other.content->AnchoredPosition().y, 300, 5);
    // The list shown again leads the bar back to its own place, y = 600, and does not take over
    // the 0.5 that the other list left.
    second->SetActive(false);
    first->SetActive(true);
    Frames(20);
    EXPECT_NEAR(y(), 600, 0.5f);
    EXPECT_NEAR(bar->Value(), 0, 0.01f);
}

TEST_F(WidgetTest, MeshTextsKnowTheirLinks) {
    Node* node = Place(Node::Create("text"), canvas, {0, 0, 200, 24});
    auto* text = node->Add<MeshText>();
    TextStyle style;
    style.fontSize = 10;
    text->SetStyle(style);
    text->SetText("Go <link=\"4,17\"><x=115> Shop</link>\nnow <link=\"2,1\">or never");
    auto* events = node->Add<MeshTextEvents>();
    events->onLinkSelection.Add([](const std::string& id, const std::string& name, int index) {
        heard += id + '/' + name + '/' + std::to_string(index) + ' ';
    });
    events->onLineSelection.Add([](int index, const std::string&, int first, int count) {
        heard += "line " + std::to_string(index) + ' ' + std::to_string(first) + '+' + std::to_string(count) + ' ';
    });
    // Lines are 12 high and the upper one covers y from 12 to 24. Counts include tags and the
    // newline, hence 36 and 24. The second link has no end tag and is not told.
    Tap({40, 18});
    EXPECT_EQ(Take(), "4,17/ Shop/0 line 0 0+36 ");
    Tap({30, 6});
    EXPECT_EQ(Take(), "line 1 36+24 ");
}

TEST_F(WidgetTest, TriggersRunTheirEntries) {
    Node* node = Panel("node", {0, 0, 100, 100}, {});
    auto* trigger = node->Add<EventTrigger>();
    const auto add = [&](PointerKind kind, std::string mark) {
        trigger->triggers.push_back(std::make_shared<TriggerEntry>());
        trigger->triggers.back()->kind = kind;
        trigger->triggers.back()->callback.Add([mark](PointerEventData& data) {
            heard += mark + std::to_string(data.pointerId) + ' ';
            if (mark == "bad") throw base::Error("a bad script");
        });
    };
    add(Click, "bad");
    add(Click, "good");
    add(Down, "down");
    base::LogRecorder log;
    Tap({50, 50});
    EXPECT_EQ(Take(), "down0 bad0 good0 ");
    EXPECT_TRUE(log.Contains("a bad script"));
}

TEST_F(WidgetTest, TweensEndOnceAndMayStartAgain) {
    Node* node = Panel("node", {0, 0, 100, 100}, {});
    auto* tween = UITweener::Begin<TweenPosition>(node, 0.1f);
    tween->to = {100, 0, 0};
    int ends = 0;
    tween->onFinished.Add([] { ADD_FAILURE() << "replaced"; });
    // Replaces the handler added before, so the failing one never runs. Starting again inside the
    // handler has to outlast the tween's own ending.
    tween->SetOnFinished([&] {
        if (++ends == 1) tween->PlayReverse();
    });
    // The tween does not follow the time scale: 3 frames of 0.02 out of 0.1 seconds are 60 of 100
    // even at scale 0.
    Time::SetScale(0);
    Frames(3);
    EXPECT_NEAR(node->LocalPosition().x, 60, 0.01f);
    node->SetActive(false);
    Frames(3);
    node->SetActive(true);
    EXPECT_NEAR(node->LocalPosition().x, 60, 0.01f) << "a hidden one waits";
    // Two frames to 100, where it ends and turns, and two back to 60; the 9 later ones must not
    // end it a third time.
    Frames(4);
    EXPECT_EQ(ends, 1);
    EXPECT_NEAR(node->LocalPosition().x, 60, 0.01f) << "on its way back";
    Frames(9);
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(node->LocalPosition().x, 0);
    EXPECT_FALSE(tween->IsEnabled());

    tween->duration = 0;
    tween->PlayForward();
    Frames();
    EXPECT_EQ(node->LocalPosition().x, 100);
    tween->ResetToBeginning();
    EXPECT_EQ(node->LocalPosition().x, 0);
}

TEST_F(WidgetTest, AHandlerThatEndsItselfCostsTheNextOneNothing) {
    Node* node = Panel("a", {0, 0, 100, 100}, {});
    auto* once = node->Add<Button>();
    // The handler destroys the button that owns it while the click is still going through the
    // node's components.
    once->onClick.Add([=] { DestroyNow(once); });
    node->Add<Button>()->onClick.Add([] { heard += "second"; });
    Tap({50, 50});
    EXPECT_EQ(Take(), "second");
}

} // namespace
} // namespace engine
