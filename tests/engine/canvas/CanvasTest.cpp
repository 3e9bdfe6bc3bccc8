/*
 * Builds small trees of rectangles and compares the sizes, corners, line breaks and vertices that
 * come out with values worked out by hand. MakeRect makes the nodes; its short form puts anchors
 * and pivot in the middle, so the size given is the size had. Changes to a rectangle can be read
 * back at once, while layout groups and graphics need Frame::Step, Canvas::UpdateAll or
 * RebuildLayout before they are looked at. Later tests change nodes from inside hooks or take a
 * rectangle away from components that use it.
 */
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleWriter.h"
#include "engine/canvas/CanvasText.h"
#include "engine/core/Instantiate.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "support/engine/EngineTest.h"

namespace engine {
namespace {

class CanvasTest : public EngineTest {
protected:
    static RectTransform* MakeRect(Node* parent, Vec2 min, Vec2 max, Vec2 pivot, Vec2 position, Vec2 size) {
        auto* rect = Node::Create("rect", parent)->Add<RectTransform>();
        rect->SetAnchors(min, max);
        rect->SetPivot(pivot);
        rect->SetSizeDelta(size);
        rect->SetAnchoredPosition(position);
        return rect;
    }
    static RectTransform* MakeRect(Node* parent, Vec2 size) {
        return MakeRect(parent, {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, size);
    }
};

TEST_F(CanvasTest, RectanglesHangOnTheirAnchors) {
    struct Case {
        const char* what;
        Vec2 min, max, pivot, position, size;
        base::Rect rect;
        Vec2 lowerLeft; // seen from the parent's pivot, its middle
    };
    // A side is as long as the anchors' distance times the parent's side plus the size delta: with
    // a border, 800 - 10 = 790. A pivot lies at its anchor plus the position: at the upper left,
    // (-400, 300) + (10, -20) = (-390, 280), and 50 below that is the lower corner at 230.
    const Case cases[] = {
        {"in the middle", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, {100, 50}, {-50, -25, 100, 50}, {-50, -25}},
        {"at the upper left", {0, 1}, {0, 1}, {0, 1}, {10, -20}, {100, 50}, {0, -50, 100, 50}, {-390, 230}},
        {"filling the parent", {0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {}, {-400, -300, 800, 600}, {-400, -300}},
        {"filling all but a border", {0, 0}, {1, 1}, {0, 0}, {5, 5}, {-10, -10}, {0, 0, 790, 590}, {-395, -295}},
        {"a bar at the bottom", {0, 0}, {1, 0}, {0.5f, 0}, {}, {0, 40}, {-400, 0, 800, 40}, {-400, -300}},
    };
    RectTransform* parent = MakeRect(nullptr, {800, 600});
    for (const Case& c : cases) {
        const RectTransform* rect = MakeRect(parent->GetNode(), c.min, c.max, c.pivot, c.position, c.size);
        EXPECT_EQ(rect->GetRect(), c.rect) << c.what;
        const Vec3 corner = rect->WorldCorners()[0];
        EXPECT_EQ(Vec2(corner.x, corner.y), c.lowerLeft) << c.what;
        EXPECT_EQ(rect->AnchoredPosition(), c.position) << c.what;
    }
}

struct SizeWatcher : Component {
    int changes = 0;
    void OnRectChanged() override { ++changes; }
};

TEST_F(CanvasTest, PositionAndAnchoredPositionAgree) {
    RectTransform* parent = MakeRect(nullptr, {200, 100});
    RectTransform* rect = MakeRect(parent->GetNode(), {1, 1}, {1, 1}, {0.5f, 0.5f}, {-10, -10}, {20, 20});
    RectTransform* fill = MakeRect(rect->GetNode(), {0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {});
    auto* watcher = fill->GetNode()->Add<SizeWatcher>();
    EXPECT_EQ(rect->GetNode()->LocalPosition(), Vec3(90, 40, 0));
    parent->SetSizeDelta({400, 300});
    EXPECT_EQ(rect->GetNode()->LocalPosition(), Vec3(190, 140, 0)) << "it keeps to its corner";
    // The fill has moved along with rect, but its size is still 20 by 20, so its hook has not run.
    EXPECT_EQ(watcher->changes, 0);
    rect->GetNode()->SetPosition({0, 0, 5});
    EXPECT_EQ(rect->AnchoredPosition3D(), Vec3(-200, -150, 5));
    // Seen from the anchor, rect now reaches from (-210, -160) to (-190, -140). Moving the lower
    // left corner to (-400, -300) gives -190 + 400 = 210 by -140 + 300 = 160, told to the fill
    // once.
    rect->SetOffsetMin({-400, -300});
    EXPECT_EQ(fill->Size(), Vec2(210, 160)) << "up to the upper right corner, which stays";
    EXPECT_EQ(watcher->changes, 1);

    Node* other = MakeRect(nullptr, {1000, 1000})->GetNode();
    const Vec3 world = rect->GetNode()->Position();
    // Without a second argument SetParent keeps the place in the world and works out a new
    // anchored position; with false it keeps the anchored position and lets the node move.
    rect->GetNode()->SetParent(other);
    EXPECT_EQ(rect->GetNode()->Position(), world);
    const Vec2 anchored = rect->AnchoredPosition();
    rect->GetNode()->SetParent(parent->GetNode(), false);
    EXPECT_EQ(rect->AnchoredPosition(), anchored);
}

TEST_F(CanvasTest, ATemplateTakesItsPlaceUnderEachParent) {
    Bundle* bundle = Bundle::Open(BundleWriter()
                                      .File("Panel.Node.json", R"({
        "components": [{"class": "RectTransform", "fields": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]}}],
        "children": [{"name": "Close", "components": [{"class": "RectTransform", "fields": {
            "anchorMin": [1, 1], "anchorMax": [1, 1], "pivot": [1, 1], "sizeDelta": [40, 40]}}]}]})")
                                      .Bytes());
    for (const Vec2 size : {Vec2{300, 200}, Vec2{1000, 500}}) {
        // The panel stretches to its parent, so Close sits at half of each side from the middle:
        // (150, 100) in 300 by 200.
        Node* panel = Instantiate(*bundle->Load<Node>("Panel"), MakeRect(nullptr, size)->GetNode());
        EXPECT_EQ(panel->GetRect()->Size(), size);
        EXPECT_EQ(panel->FindChild("Close")->LocalPosition(), Vec3(size.x / 2, size.y / 2, 0));
        EXPECT_EQ(Instantiate(*panel)->FindChild("Close")->GetRect()->Size(), Vec2(40, 40));
    }
}

TEST_F(CanvasTest, ACanvasCoversTheScreen) {
    Screen::Get().SetResolution(2048, 1536, true);
    Node* node = Node::Create("Canvas");
    auto* scaler = node->Add<CanvasScaler>();
    scaler->mode = CanvasScaler::Mode::ScaleWithScreenSize;
    scaler->referenceResolution = {1280, 720};
    scaler->screenMatchMode = CanvasScaler::Match::Expand;
    auto* canvas = node->Add<Canvas>();
    // Expand takes the smaller of 2048 / 1280 = 1.6 and 1536 / 720 = 2.13, so no side falls below
    // the reference: 1536 / 1.6 = 960 high.
    EXPECT_FLOAT_EQ(canvas->ScaleFactor(), 1.6f);
    EXPECT_EQ(node->GetRect()->Size(), Vec2(1280, 960));
    EXPECT_EQ(node->GetRect()->WorldCorners()[2], Vec3(2048, 1536, 0)) << "an overlay canvas counts in pixels";

    auto* camera = Node::Create("Camera")->Add<Camera>();
    camera->orthographic = true;
    camera->GetNode()->SetPosition({100, 0, 0});
    canvas->worldCamera = camera;
    canvas->mode = CanvasMode::Camera;
    canvas->planeDistance = 50;
    Canvas::UpdateAll();
    EXPECT_EQ(node->GetRect()->Size(), Vec2(1280, 960));
    // The view reaches 5 up from the camera and 5 * 2048 / 1536 = 20 / 3 to the side, and the
    // camera stands at x = 100. The canvas fills it at its plane distance without changing its
    // size in units.
    EXPECT_EQ(node->GetRect()->WorldCorners()[2], Vec3(100 + 20.0f / 3, 5, 50));
    const std::optional<Vec2> local = node->GetRect()->ScreenToLocal({2048, 768}, camera);
    ASSERT_TRUE(local);
    EXPECT_NEAR(local->x, 640, 0.01f);
    EXPECT_NEAR(local->y, 0, 0.01f);

    scaler->screenMatchMode = CanvasScaler::Match::WidthOrHeight;
    scaler->match = 1;
    Frame::Step(0.01f);
    EXPECT_EQ(node->GetRect()->Size(), Vec2(960, 720));
}

TEST_F(CanvasTest, GroupsPlaceTheirChildren) {
    const auto boxes = [](const Node* group) {
        std::string text;
        for (const Node* child : group->Children()) {
            const Vec3 corner = child->GetRect()->WorldCorners()[1];
            const Vec2 size = child->GetRect()->Size();
            for (const float number : {corner.x, corner.y, size.x, size.y})
                text += std::to_string(static_cast<int>(std::lround(number))) + ' ';
            text += "| ";
        }
        return text;
    };
    const auto fill = [&](Node* group) {
        for (const float width : {50.0f, 70.0f}) {
            auto* element = MakeRect(group, {10, 10})->GetNode()->Add<LayoutElement>();
            element->preferred = {width, 20};
        }
        // Inactive, so the group must skip it: it keeps its 10 by 10 around the middle (100, -50),
        // which puts its corner at 95 -45.
        MakeRect(group, {10, 10})->GetNode()->SetActive(false);
    };
    // the corner of the group lies in the origin
    Node* column = MakeRect(nullptr, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 1}, {}, {200, 100})->GetNode();
    auto* vertical = column->Add<VerticalLayoutGroup>();
    vertical->spacing = 5;
    vertical->expandHeight = false;
    vertical->SetPadding({10, 20, 30, 10});
    fill(column);
    Frame::Step(0.01f);
    // The padding is left, right, top, bottom: 200 - 10 - 20 = 170 wide, the first child 30 down,
    // the second at 30 + 20 + 5 = 55.
    EXPECT_EQ(boxes(column), "10 -30 170 20 | 10 -55 170 20 | 95 -45 10 10 | ");
    EXPECT_EQ(vertical->PreferredSize(1), 85);
    EXPECT_EQ(vertical->PreferredSize(0), 100);

    column->Add<ContentSizeFitter>()->verticalFit = ContentSizeFitter::Fit::PreferredSize;
    column->Child(2)->SetActive(true);
    column->Child(2)->Add<LayoutElement>()->min = {0, 30};
    RebuildLayout(*column);
    // The third child now adds its least height 30 and a gap of 5: 85 + 35 = 120. Without the
    // first child and its gap, 25 go again.
    EXPECT_EQ(column->GetRect()->Size(), Vec2(200, 120));
    DestroyNow(column->Child(0));
    Canvas::UpdateAll();
    EXPECT_EQ(column->GetRect()->Size(), Vec2(200, 95)) << "children that go are noticed";

    Node* row = MakeRect(nullptr, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 1}, {}, {200, 100})->GetNode();
    auto* horizontal = row->Add<HorizontalLayoutGroup>();
    horizontal->childAlignment = TextAnchor::MiddleRight;
    horizontal->expandWidth = horizontal->expandHeight = false;
    fill(row);
    RebuildLayout(*row);
    // The children take 50 + 70 = 120 of 200, so they start at 80, and (100 - 20) / 2 = 40 is left
    // above them.
    EXPECT_EQ(boxes(row), "80 -40 50 20 | 130 -40 70 20 | 95 -45 10 10 | ");

    Node* table = MakeRect(nullptr, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 1}, {}, {100, 100})->GetNode();
    auto* grid = table->Add<GridLayoutGroup>();
    grid->cellSize = {40, 30};
    grid->spacing = {5, 5};
    for (int i = 0; i < 3; ++i) MakeRect(table, {1, 1});
    RebuildLayout(*table);
    EXPECT_EQ(boxes(table), "0 0 40 30 | 45 0 40 30 | 0 -35 40 30 | ");
}

TEST_F(CanvasTest, TextsBreakTheirLines) {
    struct Case {
        const char* text;
        float width;
        const char* lines; // first character and count
        Vec2 size;
    };
    const Case cases[] = {
        {"", 100, "", {0, 0}},
        {"four words in a text", 0, "0+20", {100, 12}},
        {"four words in a text", 60, "0+11 11+9", {55, 24}},
        {"unbreakable", 30, "0+6 6+5", {30, 24}},
        {"a\n\nb\n", 100, "0+2 2+1 3+2 5+0", {5, 48}},
        {"一二三四", 25, "0+2 2+2", {20, 24}},
        {"<size=20>ab</size>c", 0, "0+19", {25, 24}},
        {"<b>bold</b> <name> </b> <i>", 0, "0+27", {100, 12}},
        {"<quad size=30 width=2 />", 0, "0+24", {60, 36}},
        {"a<color=nothing>b", 0, "0+17", {85, 12}},
        {"\xF0\x9F\x98\x80", 0, "0+2", {20, 12}},
    };
    for (const Case& c : cases) {
        TextStyle style;
        style.fontSize = 10;
        const TextLayout layout(c.text, style, {c.width, 0});
        std::string lines;
        for (const TextLayout::Line& line : layout.Lines())
            lines += (lines.empty() ? "" : " ") + std::to_string(line.first) + '+' + std::to_string(line.count);
        EXPECT_EQ(lines, c.lines) << c.text;
        EXPECT_EQ(layout.Size(), c.size) << c.text << layout.Size().ToString();
    }
}

TEST_F(CanvasTest, ATextHasFourVerticesForEachCharacterThatFits) {
    Node* canvas = Node::Create("Canvas");
    canvas->Add<Canvas>();
    RectTransform* rect = MakeRect(canvas, {100, 24});
    auto* text = rect->GetNode()->Add<Text>();
    TextStyle style;
    style.fontSize = 10;
    style.alignment = TextAnchor::LowerRight;
    text->SetStyle(style);
    text->SetColor({0, 0, 0, 0.5f});
    text->SetText("ab<color=#ff0000>c</color>");
    Frame::Step(0.01f);
    // A reference, read again after the text changes below, so the renderer has to keep filling
    // the same mesh.
    const auto& vertices = text->GetRenderer().GetMesh().vertices;
    // Tags have vertices too, so those from 4 * i on belong to character i: 2 letters and 15 of
    // the opening tag put c at 17.
    ASSERT_EQ(vertices.size(), 4u * 26);
    EXPECT_EQ(vertices[0].position, Vec3(35, -1, 0)) << "upper left of the first letter";
    EXPECT_EQ(vertices[2].position, Vec3(40, -11, 0));
    const UiVertex& red = vertices[4 * 17];
    EXPECT_EQ(red.position.x, 45);
    EXPECT_EQ(red.color, (base::Color{1, 0, 0, 0.5f}));

    text->SetText("1\n2\n3");
    Canvas::UpdateAll();
    EXPECT_EQ(vertices.size(), 4u * 4) << "the third line does not fit";
}

TEST_F(CanvasTest, AGivenMeshStays) {
    Node* canvas = Node::Create("Canvas");
    canvas->Add<Canvas>();
    auto* graphic = MakeRect(canvas, {100, 100})->GetNode()->Add<SpriteGraphic>();
    auto* mesh = NewAsset<Mesh>();
    mesh->vertices = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}};
    mesh->triangles = {0, 1, 2};
    graphic->GetRenderer().SetMesh(*mesh);
    graphic->SetAllDirty();
    Frame::Step(0.01f);
    EXPECT_EQ(graphic->GetRenderer().GetMesh().Corners()[2].position, Vec3(1, 1, 0));
}

struct Resized : Component {
    std::function<void()> act;
    void OnRectChanged() override {
        // act is emptied before it runs, so a size change caused by it does not run it again. It
        // has to be set before the first change, since calling an empty std::function throws.
        std::exchange(act, [] {})();
    }
};

TEST_F(CanvasTest, HooksMayChangeWhatIsBeingLaidOut) {
    // a group that knew a child which is gone by now
    Node* stray = MakeRect(nullptr, {50, 50})->GetNode();
    stray->Add<VerticalLayoutGroup>();
    Node* gone = MakeRect(stray, {10, 10})->GetNode();
    Frame::Step(0.01f);
    Destroy(gone);
    stray->SetActive(false);
    Frame::Step(0.01f);

    Node* list = MakeRect(nullptr, {200, 400})->GetNode();
    list->Add<VerticalLayoutGroup>();
    Node* row = MakeRect(list, {10, 10})->GetNode();
    row->Add<VerticalLayoutGroup>();
    RectTransform* cell = MakeRect(row, {10, 10});
    MakeRect(list, {10, 10});
    cell->GetNode()->Add<Resized>()->act = [=] {
        for (int i = 0; i < 8; ++i) MakeRect(list, {10, 10}), row->Add<LayoutElement>();
        stray->SetParent(cell->GetNode());
        stray->SetActive(true);
    };
    Frame::Step(0.01f);
    RebuildLayout(*list);
    // The list then has 10 children, the two from the start and 8 more, so each gets 400 / 10 =
    // 40.
    EXPECT_EQ(cell->Size(), Vec2(200, 40));
}

TEST_F(CanvasTest, ChildrenFollowARectangleThatComesOrGoes) {
    Node* parent = Node::Create("parent");
    const RectTransform* child = MakeRect(parent, {0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {});
    parent->Add<RectTransform>();
    // Stretched anchors take the parent's size: 100 by 100 from a new rectangle, nothing once it
    // is gone.
    EXPECT_EQ(child->Size(), Vec2(100, 100));
    DestroyNow(parent->GetRect());
    EXPECT_EQ(child->Size(), Vec2(0, 0));
}

TEST_F(CanvasTest, ALostRectangleIsAnErrorOfItsNodeOnly) {
    base::LogRecorder log;
    Node* node = Node::Create("canvas");
    node->Add<Canvas>();
    node->Add<GridLayoutGroup>();
    node->Add<ContentSizeFitter>()->verticalFit = ContentSizeFitter::Fit::MinSize;
    // The canvas, grid and fitter all stay behind without a rectangle; the frame must log that and
    // go on.
    DestroyNow(node->GetRect());
    Frame::Step(0.01f);
    EXPECT_TRUE(log.Contains("no rectangle"));
}

} // namespace
} // namespace engine
