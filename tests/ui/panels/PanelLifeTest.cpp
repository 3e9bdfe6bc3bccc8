/*
 * Drives whole panels through a simulated frame loop and checks when they open, close, wait in a
 * pool or are destroyed. The fixture fills the UIRes table and makes the templates; the tests then
 * run Lua against `panels`, step frames, and compare node state with what was said. Calls of `say`
 * and the events named to Hear gather in one text that Said() hands over and empties, so each read
 * covers what came since the last. Requests such as CreatePanel are answered in later frames, so
 * steps stand between asking and checking. Later tests add tweens, effects and the guide on top.
 */
#include "base/Format.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "guide/Wizard.h"
#include "guide/WizardOperationBase.h"
#include "media/effects/EffectBase.h"
#include "resources/bundles/ResourceManager.h"
#include "support/game/GuideTest.h"
#include "support/game/TestAssets.h"
#include "support/game/TestMedia.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/PanelInstance.h"
#include "ui/panels/UICamera.h"
#include "ui/text/InlineText.h"
#include "ui/widgets/RendererMasks.h"

#include <random>

using namespace engine;

namespace {

// GoogleTest builds a new fixture for each test, so a test may replace a template or add a table
// for itself. Resources 9004 to 9007 get no template here: a test that wants Card, Grows or Slides
// to open has to add one, and LostPanel (9004) gets none anywhere, which makes it the panel that
// can't be loaded.
class PanelLifeTest : public GuideTest {
protected:
    PanelLifeTest() {
        // Slot and Tip share resource 9002 and differ in CloseType, so one test can try both
        // values on the same template. Slot, Card and Tip have a PoolAmount of 4 and are opened
        // with ClonePanel; Grows and Slides are the rows with AutoAni set.
        tables.Add("UIRes", R"(
            INT      STRING    INT   BYTE     FLOAT            INT       INT        INT          BYTE      BOOL
            SystemID Name      ResId SaveType AndroidDelayTime InsAmount PoolAmount OnceCreatNum CloseType AutoAni
            500      ShopPanel 9001  3        2                1         1          1            255       0
            501      Slot      9002  2        10               5         4          2            255       0
            502      SlowPanel 9003  3        2                1         1          1            255       0
            503      LostPanel 9004  3        2                1         1          1            255       0
            504      Card      9005  2        10               5         4          2            255       0
            505      Tip       9002  2        10               5         4          2            2         0
            506      Grows     9006  3        2                1         1          1            255       1
            507      Slides    9007  3        2                1         1          1            255       1)");
        // The third value decides when a resource arrives. A Late one comes when the test calls
        // Deliver with its id, which leaves room to close a panel or destroy its parent while the
        // load is still under way.
        for (const auto& [id, when] :
             {std::pair{9001, TestAssets::Soon}, {9002, TestAssets::AtOnce}, {9003, TestAssets::Late}}) {
            Node* panel = assets.Template(id, "Panel", when);
            panel->Add<RectTransform>();
            Node* buy = DefaultControls::Button("buy");
            buy->SetName("Buy");
            buy->SetParent(panel, false);
        }
        // Event 252 carries the panel's name and comes when a closed panel is really gone, not
        // when ClosePanel is called. Tests use it to tell a panel that waits from one that was
        // destroyed.
        Hear({252});
    }
    /// All that hangs on the canvas or waits in a pool.
    int CountPanels() const {
        std::size_t count = 0;
        // Both roots are needed: a closed copy that a pool keeps must still be counted, or a leak
        // into the pool would go unnoticed. Tests compare the number with an earlier one instead
        // of expecting a fixed value.
        for (const Node* top : {panels->MiddleParent()->Parent(), panels->GetNode()})
            count += top->AllBelow<BaseUI>(true).size();
        return static_cast<int>(count);
    }

    TestAssets assets;
};

TEST_F(PanelLifeTest, APoolMakesWhatItLacks) {
    const Node* plain = assets.Template(9010, "Plate");
    Node& parent = *Node::Create("Parent");
    UIGameObjectPool pool;
    BaseUI* first = pool.Create(*plain, &parent);
    EXPECT_EQ(first->GetNode()->Parent(), &parent);
    EXPECT_EQ(first->GetNode()->Name(), "Plate");
    pool.Recycle(*first);
    // The one recycled copy is handed out again even without a parent. The next call finds the
    // pool empty and has to make a second node, hence the inequality below.
    EXPECT_EQ(pool.Create(*plain, nullptr), first);
    EXPECT_NE(pool.Create(*plain, nullptr), first);
}

TEST_F(PanelLifeTest, APanelOpensTellsTheGuideAndGoesAWhileAfterItIsClosed) {
    Begin(
        R"({"mWizard": {"10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnOpenUI$ShopPanel"], "wizardID": 1}},
              "mContent": {"1": [{"id": 1, "finishCondition": "OnCloseUI$ShopPanel"}]}})");
    Run("panels:CreatePanel('ShopPanel', function(node) say('f', node.parent.name) end)");
    while (!panels->IsActive(500) && Time::FrameCount() < 50) Step();
    // With no parent given, a panel lands under MiddleUI. This read also empties the text, which
    // the check for silence after closing relies on.
    EXPECT_EQ(Said(), "f(MiddleUI)");
    const Node& node = *panels->GetPanel(500)->GetNode();
    EXPECT_EQ(&node, panels->MiddleParent()->Children().back());
    EXPECT_EQ(node.LocalScale(), Vec3::One);
    EXPECT_EQ(node.LocalPosition(), Vec3());
    // The guide hears of the opening with a delay: 8 frames after the panel became active its
    // wizard has not started, after 8 + 4 = 12 it has. The guide checks in this file therefore
    // leave generous steps after CreatePanel.
    Step(8);
    EXPECT_FALSE(Guide().IsOnWizard(10000));
    Step(4);
    EXPECT_TRUE(Guide().IsOnWizard(10000));

    Run("panels:ClosePanel('ShopPanel')");
    Step(12);
    EXPECT_FALSE(Guide().IsOnWizard(10000));
    // The wait before destruction must not depend on game time, so the scale is set to zero. The
    // panel is still there 12 + 85 = 97 frames after closing and gone after 8 more, at 105. Other
    // tests build on this: reopening after 5 frames meets the waiting panel, after 200 a new one.
    Time::SetScale(0);
    Step(85);
    EXPECT_EQ(Said(), "");
    Step(8);
    EXPECT_EQ(Said() + Run("return panels:GetPanel('ShopPanel') == nil"), "252(ShopPanel)True");
}

TEST_F(PanelLifeTest, CopiesWaitInTheirPoolAndAreFewerAfterAWhile) {
    // The command limits how many copies are handed out per frame to two. Each callback captures
    // its own `i`, so the text shows both the order and the grouping of the answers.
    Run("Other.GMCommond('!!clone_count 2'); ids = {}; function open(n) for i = 1, n do ids[i] = "
        "panels:ClonePanel('Slot', "
        "function() say(i) end) end end");
    // Joins what was said in each frame and ends it with a bar. Silent frames add nothing, so the
    // result shows which answers shared a frame but not how many frames passed between them.
    const auto frames = [&](int count) {
        std::string said;
        while (count-- > 0) {
            Step();
            if (const std::string now = Said(); !now.empty()) said += now + "|";
        }
        return said;
    };
    Run("open(5)");
    // Five requests at two per frame give groups of 2, 2 and 1.
    EXPECT_EQ(frames(5), "1() 2()|3() 4()|5()|");
    const int before = CountPanels();
    Run("for _, id in ipairs(ids) do panels:ClosePanel('Slot', id) end");
    Step();
    // Five copies are closed but Slot's PoolAmount is 4, so four stay idle and the fifth is
    // destroyed. That is why the total drops by exactly one.
    EXPECT_EQ(panels->FindInstance(501)->IdleCount(), 4);
    EXPECT_EQ(CountPanels(), before - 1);
    // 82 steps of 0.25 seconds make 20.5 seconds of idling, after which the pool has shrunk from
    // four copies to two.
    Step(82, 0.25f);
    EXPECT_EQ(panels->FindInstance(501)->IdleCount(), 2);
    Run("open(3)");
    // Two idle copies can't serve three requests, so at least one is made anew. The limit of two
    // per frame holds for the mixture as well.
    EXPECT_EQ(frames(5), "1() 2()|3()|");
}

TEST_F(PanelLifeTest, ACopyFromThePoolBeginsAsItWasAuthored) {
    Node* model = assets.Template(9005, "Panel");
    model->Add<RectTransform>();
    const auto add = [&](Node* part, const char* name) {
        part->SetName(name);
        part->SetParent(model, false);
        return part;
    };
    Node* buy = add(DefaultControls::Button("buy"), "Buy");
    Node* icon = add(DefaultControls::Image(), "Icon");
    buy->Get<Image>()->SetSprite(NewAsset<Sprite>());
    assets.Asset<Sprite>(77);
    auto* ui = model->Add<BaseUI>();
    // These lists name the components whose state is to be restored when a copy is used again. The
    // saved values are left empty here, so the test also needs them to be taken from the template
    // as authored: text "buy", button interactable, icon active, sprite set.
    ui->recoverData.imageLst = {{buy->Get<Image>(), {}}};
    ui->recoverData.textLst = {{buy->GetBelow<TextGraphic>(true), {}, {}}};
    ui->recoverData.goLst = {{icon}};
    ui->recoverData.selectLst = {{buy->Get<Selectable>()}};
    ui->spritLoader = {{77, icon->Get<Image>()}};

    // Leaves `id` and `card` as Lua globals, because the script between the two calls changes and
    // closes the copy through them. The returned line reads one property for each kind of
    // recovered state, plus the sprite 77 that the loader entry brings.
    const auto open = [&] {
        Run("id = panels:ClonePanel('Card', function(node) card = node:GetComponent('BaseUI') end)");
        Step(5);
        return Run("return card:GetText('/Card/Buy/Text').text, card:GetButton('/Card/Buy').interactable, "
                   "card:GetGameObject('/Card/Icon').activeSelf, card:GetImage('/Card/Buy').sprite ~= nil, "
                   "card:GetImage('/Card/Icon').sprite.name");
    };
    EXPECT_EQ(open(), "buy|True|True|True|77");
    Run("card:GetText('/Card/Buy/Text').text = 'sold'; card:GetButton('/Card/Buy').interactable = false; "
        "card:GetGameObject('/Card/Icon'):SetActive(false); card:GetImage('/Card/Buy').sprite = nil; "
        "first = card.gameObject:GetInstanceID(); panels:ClosePanel('Card', id)");
    EXPECT_EQ(open(), "buy|True|True|True|77");
    // Without this the test would also pass with a freshly made copy, which has nothing to
    // recover.
    EXPECT_EQ(Run("return first == card.gameObject:GetInstanceID()"), "True");
}

TEST_F(PanelLifeTest, AnImagesOwnPictureComesUnlessAScriptHasPutAnotherThere) {
    Node* model = assets.Template(9005, "Panel");
    model->Add<RectTransform>();
    Node* icon = DefaultControls::Image();
    icon->SetParent(model, false);
    icon->SetName("Icon");
    icon->Get<Image>()->SetSprite(assets.Asset<Sprite>(76));
    auto* ui = model->Add<BaseUI>();
    // The sprite id 0 is a placeholder that each round overwrites on the template before cloning.
    // No copy is closed in between, so a round never gets a used one from the pool.
    ui->spritLoader = {{0, icon->Get<Image>()}};
    assets.Asset<Sprite>(77);
    assets.Asset<Sprite>(78, TestAssets::Late);
    Run("link = LuaInterfaces.ResourceInterface.LinkSprite");
    const std::string name = "return icon.sprite and icon.sprite.name or 'nil'";
    int own = 80;
    // Each case gives what the callback does, the picture seen while the image's own is still
    // loading, and whether that picture outlives the arrival of its own. A linked sprite that is
    // in place stays; a sprite set to nil, even after a link, gives way. A link still loading
    // leaves the authored 76 for the time being.
    for (const auto& [does, before, isKept] : {std::tuple{"", "76", false},
                                               {"link(77, icon)", "77", true},
                                               {"icon.sprite = nil", "nil", false},
                                               {"link(77, icon) icon.sprite = nil", "nil", false},
                                               {"link(78, icon)", "76", false}}) {
        // Every round needs an id of its own, from 81 to 85, because a delivered sprite would be
        // there at once in the next round.
        assets.Asset<Sprite>(++own, TestAssets::Late);
        ui->spritLoader[0].spritID = own;
        Run("panels:ClonePanel('Card', function(node) icon = node:GetComponent('BaseUI'):GetImage('/Card/Icon') " +
            std::string(does) + " end)");
        Step(5);
        EXPECT_EQ(Run(name), before) << does;
        assets.Deliver(own);
        Step(10);
        EXPECT_EQ(Run(name), isKept ? before : std::to_string(own)) << does;
    }
    // The last round asked for 78 from the script, and its own sprite 85 arrived first. The
    // script's request still counts when it is answered later, so 78 replaces 85.
    assets.Deliver(78);
    Step(10);
    EXPECT_EQ(Run(name), "78") << "which was still on its way";
}

TEST_F(PanelLifeTest, ACopyFromThePoolShowsItselfAndNothingOfItsLastUse) {
    tables.Add("UIParam", "INT INT INT\nID EffectShow EffectD\n3 0 60");
    assets.Template(60, "Sparkle")->Add<EffectBase>();
    AddEffectRow(60);
    Node* screen = Node::Create("Screen", panels->MiddleParent());
    Give("screen", screen);
    // Slot and Tip are the same template closed under different CloseType values; what is checked
    // after reuse must come out the same for both.
    for (const std::string kind : {"Slot", "Tip"}) {
        Run("id = panels:ClonePanel('" + kind + R"(', function(node)
                 first = node:GetInstanceID()
                 local ui = node:GetComponent('BaseUI')
                 ui:AddStaticEffect('/Panel/Buy', 3) ui:CreateStaticEffect() ui:SetRender(false)
                 UI.AddEffectID(60, node, function() end)
             end, false, screen))");
        Step(5);
        // One effect comes from the static list through UIParam row 3, the other from AddEffectID.
        // Both must be there first, or finding none after reuse would prove nothing.
        EXPECT_EQ(screen->AllBelow<EffectBase>(true).size(), 2u) << kind;
        Run("panels:ClosePanel('" + kind + "', id)");
        Step(2);
        Run("id = panels:ClonePanel('" + kind + "', function(node) copy = node end, false, screen)");
        Step(5);
        // The first user switched rendering off, and a closed panel may be moved far back in z to
        // hide it. The same node must come back active, rendering and at z 0.
        EXPECT_EQ(Run("return copy:GetInstanceID() == first, copy.activeInHierarchy, "
                      "copy:GetComponent('BaseUI').isRender, copy.transform.localPosition.z"),
                  "True|True|True|0")
            << kind;
        EXPECT_EQ(screen->AllBelow<EffectBase>(true).size(), 0u) << kind;
        Run("panels:ClosePanel('" + kind + "', id)");
    }
}

TEST_F(PanelLifeTest, ACopyThatWasClosedWhileItSlidInStaysWhereItsNextUserWantsIt) {
    Run(R"(id = panels:ClonePanel('Slot', function(node) first = node
               UI.TweenPosition_FromTo(node, 0.4, 0, Vector3.New(0, -900, 0), Vector3.New(0, 5, 0),
                                       function() say('there') end)
           end))");
    Step(10);
    // Closing and cloning happen in one script, so the copy is lent out again while its 0.4 second
    // tween is still running. A tween that lived on would carry it to y 5 and say 'there';
    // expected are y 0 and silence.
    Run("panels:ClosePanel('Slot', id) panels:ClonePanel('Slot', function(node) copy = node end)");
    Step(40);
    EXPECT_EQ(Run("return copy == first, copy.transform.localPosition.y") + Said(), "True|0");
}

/// Comes into a panel late in the frame in which that opens, as figures and effects do.
struct Latecomer : Component {
    Latecomer() { Wants(EachLateFrame); }
    void OnLateFrame() override {
        const PanelManager& panels = *PanelManager::Current();
        // Runs again in each late frame for as long as the component is enabled, so the test
        // disables it once the panel has been joined. The name must be set before the first step
        // after Add.
        if (panels.IsActive(panel)) GetNode()->SetParent(panels.GetPanel(panel)->GetNode());
    }
    std::string panel;
};

TEST_F(PanelLifeTest, APanelThatGrowsOrSlidesInIsNeverSeenWholeBefore) {
    const auto add = [&](int id, auto lead) {
        Node* panel = assets.Template(id, "Panel", TestAssets::Soon);
        panel->Add<RectTransform>();
        lead(panel);
    };
    // Points into the template, not into an opened panel. Changes made through it reach panels
    // that are built afterwards, which the end of the test uses.
    TweenScale* growth = nullptr;
    add(9006, [&](Node* panel) {
        growth = panel->Add<TweenScale>();
        growth->from = {0.2f, 0.2f, 1};
        growth->duration = 0.4f;
        growth->delay = 0.1f;
    });
    add(9007, [](Node* panel) {
        auto* place = panel->Add<TweenPosition>();
        place->from = {-900, 0, 0};
        place->to = {30, 0, 0};
        place->duration = 0.4f;
    });
    for (const char* name : {"Grows", "Slides"}) {
        const bool grows = name[0] == 'G';
        // The three visits cover three ways to open: the first builds the panel, the second
        // follows 5 frames after a close and meets the waiting one, the third follows 200 frames
        // after a close, when the old one is gone and another is built.
        for (int visit = 0; visit < 3; ++visit) {
            Node* icon = Place(Node::Create("icon"), {300, 300, 40, 40});
            Give("icon", icon);
            Run(base::Format("panels:CreatePanel('{0}', function(node) panel = node; "
                             "icon.transform:SetParent(node.transform) end)",
                             name));
            auto* late = Place(Node::Create("late"), {300, 300, 40, 40})->Add<Latecomer>();
            late->panel = name;
            // Stops in the very frame in which the panel becomes active, since that is the first
            // one a player could see. The bound on the frame count ends the test if the panel
            // never opens.
            do {
                Step();
                ASSERT_LT(Time::FrameCount(), 2000);
            } while (!panels->IsActive(name));
            const Node& panel = *panels->GetPanel(name)->GetNode();
            ASSERT_EQ(late->GetNode()->Parent(), &panel);
            late->SetEnabled(false);
            const auto shown = [&] { return grows ? panel.LocalScale().x : panel.LocalPosition().x; };
            // Starts just below the tween's own start, 0.2 in scale or -900 in x, so the first
            // comparison passes there. From then on the value may not fall: a single frame at full
            // size followed by a small one breaks the rule.
            float before = grows ? 0.19f : -901;
            EXPECT_LT(shown(), grows ? 0.3f : -800) << name << ", " << visit;
            for (int frame = 0; frame < 30; ++frame, Step()) {
                ASSERT_GE(shown(), before) << name << ", " << visit << ", " << frame;
                before = shown();
            }
            EXPECT_EQ(panel.LocalScale(), Vec3::One) << name << ", " << visit;
            EXPECT_EQ(panel.LocalPosition(), (Vec3{grows ? 0.0f : 30.0f, 0, 0})) << name << ", " << visit;
            for (const Node* part : {icon, late->GetNode()})
                EXPECT_EQ(part->LocalScale(), Vec3::One) << "it was put there before the panel began to move";
            // Whatever scripts do to it, it opens as it was made.
            Run("panel.transform.localPosition = Vector3.New(77, 88, 0) "
                "panel.transform.localScale = Vector3.New(3, 3, 3)");
            Run(base::Format("panels:ClosePanel('{0}')", name));
            Step(visit == 1 ? 200 : 5);
        }
    }
    // A tween that waits for the time of the game would keep the panel small for as long as that stands.
    growth->ignoreTimeScale = false;
    Time::SetScale(0);
    // The earlier Grows panels are gone by now, because the Slides visits ran for more than 200
    // frames. This call therefore builds a new panel from the changed template, and it must reach
    // full size although game time stands still.
    Run("panels:CreatePanel('Grows', function() end)");
    Step(30);
    EXPECT_EQ(panels->GetPanel("Grows")->GetNode()->LocalScale(), Vec3::One);
}

TEST_F(PanelLifeTest, AChatStandsAtItsEndAlsoWhileItsPanelHasHardlyBegunToGrow) {
    Node* panel = assets.Template(9006, "Panel");
    auto* growth = panel->Add<TweenScale>();
    // An empty vector means a scale of zero, so sizes measured in world space collapse while the
    // panel waits out its delay. The scroll position has to be worked out without them.
    growth->from = {};
    growth->delay = 0.1f;
    Node* view = Node::Create("View", panel);
    RectTransform::Of(*view).SetSizeDelta({200, 200});
    auto* chat = view->Add<ScrollRect>();
    chat->content = &RectTransform::Of(*Node::Create("Content", view));
    // The content hangs from the top edge, stretches over the view's width and is 600 high. In a
    // view of 200 it can scroll by 600 - 200 = 400.
    chat->content->SetAnchors({0, 1}, {1, 1});
    chat->content->SetPivot({0, 1});
    chat->content->SetSizeDelta({0, 600});
    for (const float units : {720.0f, 10.0f}) { // how high the canvas is in the world
        // The orthographic size is half the visible height, so the two rounds use 360 and 5. A
        // tolerance given in world units instead of canvas units would show up in one of them.
        UICamera::Current()->camera->orthographicSize = units / 2;
        Step(2);
        Run("panels:CreatePanel('Grows', function(node) "
            "chat = node.transform:Find('View'):GetComponent('ScrollRect') UI.ScrollRect_SetToEnd(chat) end)");
        for (int frame = 0; frame < 100; ++frame) {
            Step();
            if (panels->IsActive("Grows")) ASSERT_EQ(Run("return UI.ScrollRect_IsNearEnd(chat)"), "True") << frame;
        }
        // The loop above checks nothing as long as the panel is inactive, so this makes sure it
        // did open.
        EXPECT_TRUE(panels->IsActive("Grows"));
        // 600 lies 200 beyond the furthest position of 400. After 60 frames the content must have
        // returned to 400, and the script rounds to the nearest whole number so that a small
        // remainder of the movement doesn't matter.
        Run("UI.ScrollRect_SetPosition(chat, 0, 600)");
        Step(60);
        EXPECT_EQ(Run("return math.floor(UI.GetScrollEdgeLength(chat) + 0.5)"), "200") << "it comes back";
        Run("panels:ClosePanel('Grows')");
        Step(2);
    }
}

TEST_F(PanelLifeTest, MasksAndPicturesLieRightInAPanelThatHasOnlyBegunToMove) {
    auto* atlas = NewAsset<SpriteAtlas>();
    atlas->id = 1;
    atlas->groups.push_back({"smile", {SpriteAtlas::Frame{{0, 0, 30, 20}, {}}}, 1, 1, {}});
    // The three templates differ in their tween alone: none, growing from zero scale, and sliding
    // in from x -900. The first serves as the measure for the other two.
    for (const int id : {9001, 9006, 9007}) {
        Node* panel = assets.Template(id, "Panel", TestAssets::Soon);
        panel->Add<RectTransform>();
        if (id == 9006) panel->Add<TweenScale>()->from = {};
        if (id == 9007) panel->Add<TweenPosition>()->from = {-900, 0, 0};
        panel->Add<InlineManager>();
        const auto add = [&](const char* name, Vec2 place) {
            Node* node = Node::Create(name, panel);
            RectTransform::Of(*node).SetSizeDelta({200, 100});
            node->GetRect()->SetAnchoredPosition(place);
            return node;
        };
        add("Pictures", {})->Add<SpriteGraphic>()->atlas = atlas;
        add("Line", {120, 70})->Add<InlineText>();
        for (const char* name : {"Page", "Tab"}) {
            Node* masked = add(name, {50, 50});
            masked->Add<UMask>();
            // Each mask gets a material of its own, because the test later reads the mask's limits
            // from it; a shared one would hold the values of whichever mask wrote last.
            masked->Add<MeshRenderer>()->SetSharedMaterial(NewAsset<Material>());
        }
        // Page is active from the start, whereas Tab is switched on by the script in the callback.
        // The two masks thus come to life at different moments of the opening, and must still
        // arrive at the same limits.
        panel->FindChild("Tab")->SetActive(false);
    }
    UICamera::Current()->camera->orthographicSize = 5;
    std::vector<Vec2> pictures, masks;
    for (const std::string name : {"ShopPanel", "Grows", "Slides"}) {
        Run("panels:CreatePanel('" + name +
            "', function(node) node.transform:Find('Tab').gameObject:SetActive(true) "
            "node.transform:Find('Line'):GetComponent('InlineText').text = 'a[1,smile]' end)");
        Step(100);
        const Node& panel = *panels->GetPanel(name)->GetNode();
        const auto& picture = panel.FindChild("Pictures")->Get<SpriteGraphic>()->GetRenderer().GetMesh().vertices;
        // Four vertices are one quad, the single picture that 'a[1,smile]' asks for: group "smile"
        // in the atlas with id 1.
        ASSERT_EQ(picture.size(), 4u) << name;
        pictures.emplace_back(picture[0].position.x, picture[0].position.y);
        EXPECT_LT(Distance(pictures.back(), pictures.front()), 0.5f) << name;
        for (const char* masked : {"Tab", "Page"}) {
            const Material& material = *panel.FindChild(masked)->Get<MeshRenderer>()->SharedMaterial();
            masks.emplace_back(material.GetFloat("_MinX"), material.GetFloat("_MaxY"));
            // All limits are compared with those of Page or Tab in the panel without a tween,
            // whichever came first, so a limit taken at a small scale or off to the side stands
            // out. The camera shows 10 units of height here, hence the narrow tolerance.
            EXPECT_LT(Distance(masks.back(), masks.front()), 0.01f) << name << ", " << masked;
        }
    }
}

TEST_F(PanelLifeTest, WhatAScreenHasAskedForGoesWithIt) {
    const int before = CountPanels();
    Run("function none(node) say('came') end id = panels:ClonePanel('Slot', function() end)");
    Step(5);
    // Leaves one copy in the pool, which is why each round expects `before + 1`. The third wish
    // asks for two Slots, so one can come from the pool while the other has to be made.
    Run("panels:ClosePanel('Slot', id)"); // one is idle
    for (const char* wish :
         {"panels:ClonePanel('SlowPanel', none, true, screen)", // it has to load
          "panels:CreatePanel('SlowPanel', none, true, screen)",
          "panels:ClonePanel('Slot', none, true, screen) panels:ClonePanel('Slot', none, true, screen)",
          "panels:ClonePanel('Card', none, true, screen)"}) {
        Node* screen = Node::Create("Screen", panels->MiddleParent());
        Give("screen", screen);
        Run(wish);
        // The parent goes before any frame has run, so every wish is still open at that moment.
        // Delivering 9003 afterwards lets a late load finish, and it must neither call back nor
        // leave a panel behind.
        DestroyNow(screen);
        Step();
        assets.Deliver(9003);
        Step(5);
        EXPECT_EQ(Said(), "") << wish;
        EXPECT_EQ(CountPanels(), before + 1) << wish;
    }
    // The pool must still work after the abandoned requests: a clone without a parent is answered
    // as usual.
    Run("panels:ClonePanel('Slot', function(node) say(node.parent.name) end)");
    Step(5);
    EXPECT_EQ(Said(), "MiddleUI()");
}

TEST_F(PanelLifeTest, APanelThatIsClosedWhileItSlidesInStaysAway) {
    for (const char* close : {"panels:HidePanel('ShopPanel')", "panels:ClosePanel('ShopPanel')"}) {
        Run(R"(panels:CreatePanel('ShopPanel', function(node)
                   shop = node
                   UI.TweenPosition_FromTo(node, 0.4, 0, Vector3.New(0, -900, 0), Vector3.New(0, 5, 0),
                                           function() say('there') end)
               end))");
        while (!panels->IsActive("ShopPanel") && Time::FrameCount() < 100) Step();
        Step(10);
        const Node& shop = *panels->GetPanel("ShopPanel")->GetNode();
        // Confirms that the slide from y -900 to 5 is still far from its end, so the close really
        // interrupts it.
        ASSERT_LT(shop.LocalPosition().y, -100);
        Run(close);
        for (int frame = 0; frame < 30; ++frame) {
            Step();
            // A hidden panel is kept far back in z. The tween goes on writing the position for
            // some of these 30 frames, and none of its writes may bring the panel back into view.
            ASSERT_LT(shop.LocalPosition().z, -1000) << close << ", frame " << frame;
        }
        EXPECT_EQ(Said(), "there()") << "whoever waits for the end hears of it";
        Run("panels:ActivePanel('ShopPanel')");
        // The interrupted slide counts as finished: the panel shows where the tween was to end, at
        // y 5, not where it stood when it was closed.
        EXPECT_EQ(shop.LocalPosition(), Vec3(0, 5, 0)) << close;
    }
}

TEST_F(PanelLifeTest, APanelThatIsHiddenWhileItSlidesOutShowsAgain) {
    Run("panels:CreatePanel('ShopPanel', function(node) shop = node end)");
    while (!panels->IsActive("ShopPanel") && Time::FrameCount() < 100) Step();
    // With 0 the panel is hidden before the tween has had a single frame, with 10 in the middle of
    // it. Both must lead back to y 5, the place the slide started from, since its end at -900
    // would leave an active panel out of sight.
    for (const int frames : {0, 10}) {
        Run("UI.TweenPosition_FromTo(shop, 0.4, 0, Vector3.New(0, 5, 0), Vector3.New(0, -900, 0), function() end)");
        Step(frames);
        Run("panels:HidePanel('ShopPanel')");
        Step(30);
        Run("panels:ActivePanel('ShopPanel')");
        Step();
        EXPECT_EQ(panels->GetPanel("ShopPanel")->GetNode()->LocalPosition(), Vec3(0, 5, 0)) << frames;
    }
}

TEST_F(PanelLifeTest, AClosedPanelThatIsShownAgainStays) {
    Run("panels:CreatePanel('ShopPanel', function() end)");
    Step(30);
    Run("panels:ClosePanel('ShopPanel')");
    Step(50);
    Run("panels:ActivePanel('ShopPanel')");
    // A closed panel is destroyed after roughly a hundred frames, and 50 have passed already.
    // Another 150 go well past that moment, so a destruction that was not called off would show
    // here as event 252.
    Step(150);
    EXPECT_EQ(Run("return panels:IsCreated('ShopPanel'), panels:IsActive('ShopPanel')") + Said(), "True|True");
    Run("panels:ClosePanel('ShopPanel')");
    Step(150);
    EXPECT_EQ(Said(), "252(ShopPanel)");
}

TEST_F(PanelLifeTest, APanelPlaysItsTweensAndShowsItsEffects) {
    tables.Add("UIParam", "INT INT INT\nID EffectShow EffectD\n3 0 60\n4 -1 60\n5 9 60");
    assets.Template(60, "Sparkle")->Add<EffectBase>();
    AddEffectRow(60);
    auto* panel = Node::Create("Panel", panels->MiddleParent());
    Node* spot = Node::Create("Spot", panel);
    auto* tween = spot->Add<TweenPosition>();
    tween->to = {10, 0, 0};
    // Disabled so that the tween moves when PlayTween starts it and not by itself.
    tween->SetEnabled(false);
    Give("ui", panel->Add<BaseUI>());
    Run("ui:PlayTween()");
    Step(1, 0.5f);
    EXPECT_EQ(spot->LocalPosition(), (Vec3{5, 0, 0}));
    Run("ui:PlayTweenBayKey('/Panel/Spot')");
    Step(1, 0.25f);
    // The tween runs over 10 units in one second, so a quarter of a second gives 2.5. Had it gone
    // on from the first half second instead of starting over, it would stand at 7.5.
    EXPECT_EQ(spot->LocalPosition(), (Vec3{2.5f, 0, 0}));

    const auto effects = [&] { return spot->AllBelow<EffectBase>().size(); };
    // Of the ids 3 to 6, just row 3 leads to an effect: row 4 has -1 and row 5 has 9 in
    // EffectShow, and 6 has no row. '/Panel/Lost' names no node, so it adds nothing either, and
    // the callback comes once.
    Run("for id = 3, 6 do ui:AddStaticEffect('/Panel/Spot', id) end ui:AddStaticEffect('/Panel/Lost', 3) "
        "ui:CreateStaticEffect(function(effect, node) say(node.name) end)");
    Step(5);
    EXPECT_EQ(effects(), 1u) << "the others have no row, or a row for better pictures or none";
    EXPECT_EQ(Said(), "Spot()");
    Run("ui:CreateStaticEffect()");
    Step(5);
    EXPECT_EQ(effects(), 1u) << "in place of the first";
    Run("ui:DeleteStaticEffect()");
    Step(2);
    EXPECT_EQ(effects(), 0u);
    // Without a node to hang on, nothing is created: the result is 0 and the callback, which would
    // fail the test, is not called.
    EXPECT_EQ(BaseUI::CreateEffect({.effetId = 3}, [](const base::ObjectRef&, Node*) { FAIL(); }), 0);
}

TEST_F(PanelLifeTest, EmptyNodesAreLentToScripts) {
    // Giving the same node back twice must be harmless, and the next request gets that very node
    // again.
    Run("first = panels:CreatEmptyReturnInt(); panels:DestroyEmpty(first); panels:DestroyEmpty(first); "
        "again = panels:CreatEmptyReturnInt()");
    EXPECT_EQ(Run("return first == again, panels:GetRectTrans(again) ~= nil"), "True|True");
    Run("panels:DestroyEmpty(again)");
    EXPECT_EQ(Run("return panels:GetRectTrans(first) == nil"), "True");
    Time::SetScale(0);
    // 20 steps of 4 seconds are 80 seconds of waiting. Game time stands still, so the idle limit
    // has to be measured in real time.
    Step(20, 4);
    EXPECT_EQ(Run("return panels:CreatEmptyReturnInt() ~= first"), "True") << "it has waited too long";
}

TEST_F(PanelLifeTest, APanelThatIsClosedWhileItLoadsNeverShows) {
    Run("panels:CreatePanel('SlowPanel', function() say('first') end)");
    Step(5);
    Run("panels:ClosePanel('SlowPanel')");
    assets.Deliver(9003);
    Step(5);
    EXPECT_FALSE(panels->IsActive(502));
    Run("panels:CreatePanel('SlowPanel', function() say('second') end)");
    Step(5);
    // The reply to the first request must be dropped together with the panel, even though the
    // resource did arrive; otherwise "first()" would stand here too.
    EXPECT_EQ(Said(), "second()");
}

TEST_F(PanelLifeTest, NothingStaysBehindWhateverTheScriptsDoInTheirCallbacks) {
    assets.Deliver(9003);
    const int before = CountPanels();
    // The fixed seed makes a failing run repeatable. LostPanel has a row but no resource, and
    // Nobody has no row at all. Callbacks act again until depth 3, so a request can start a chain
    // of further ones. Choices 7 and 8 need a node and fall through to closing all or destroying
    // when there is none.
    Run(R"(math.randomseed(11)
           names, opened, answered = {'ShopPanel', 'Slot', 'SlowPanel', 'LostPanel', 'Nobody'}, 0, 0
           function act(node, depth)
               local name, what = names[math.random(#names)], math.random(9)
               local function answer(own) answered = answered + 1; if depth < 3 then act(own, depth + 1) end end
               if what <= 2 then opened = opened + 1; panels:CreatePanel(name, answer)
               elseif what <= 4 then opened = opened + 1; last = panels:ClonePanel(name, answer)
               elseif what == 5 then panels:ClosePanel(name)
               elseif what == 6 then panels:ClosePanel(name, last or 0)
               elseif what == 7 and node then panels:ClosePanel(node); panels:ClosePanel(node)
               elseif what == 8 and node then error('broken')
               elseif math.random(10) == 1 then panels:CloseAllPanel()
               else panels:DestroyPanel(name, true) end
           end)");
    while (Run("return opened >= 1000") != "True") {
        // Must stay silent: error('broken') needs a node, which these outer calls don't pass, so
        // it is raised inside callbacks. The manager has to survive it there.
        ASSERT_EQ(Run("act(nil, 0) act(nil, 0)"), "");
        Step(1, 0.3f);
    }
    // Makes sure that the storm reached the callbacks in earnest and did not just cancel its own
    // requests.
    EXPECT_EQ(Run("return answered > 300"), "True");

    // Each kind still answers.
    Run("said = {}; for i = 1, 3 do panels:CreatePanel(names[i], function() say('ok') end) end");
    Step(30);
    const std::string said = Said();
    // Three answers cut the text into four pieces. Counting pieces lets reports of event 252 stand
    // between the answers without disturbing the check.
    EXPECT_EQ(base::Split(said, "ok()").size(), 4u) << said;
    Run("panels:CloseAllPanel()");
    Step(2);
    EXPECT_EQ(CountPanels(), before);
}

TEST_F(PanelLifeTest, TheGuideHidesAndShowsElements) {
    Begin("{}");
    Run("panels:CreatePanel('ShopPanel', function(node) ui = node:GetComponent('BaseUI') "
        "buy = ui:GetGameObject('/ShopPanel/Buy') ui:AddGameObject('Buy', buy) end)");
    Step(10);
    // The cases run on one button and build on each other. A panel that isn't open must leave the
    // state alone, so LostPanel with 1 still finds Buy hidden, and the last case brings it back.
    for (const auto& [param, isShown] : {std::pair{"ShopPanel,Buy,0", "False"},
                                         {"ShopPanel,Buy", "False"},
                                         {"LostPanel,Buy,1", "False"},
                                         {"ShopPanel,Buy,1", "True"}}) {
        WizardOperationBase(WizardOperationType::ActiveUIObject, param).DoAction();
        EXPECT_EQ(Run("return buy.activeSelf"), isShown) << param;
    }
}

TEST_F(PanelLifeTest, TheGuideLiftsAnElementAndClicksItForAPlayerWhoDoesNot) {
    Begin(R"json({"mWizard": {"10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0],
                                        "triggerID": ["OnOpenUI$ShopPanel"], "wizardID": 1},
                              "10001": {"id": 10001, "type": 1, "wizardID": 1}},
        "mContent": {"1": [{"id": 1, "wizard": ["ShowWizard(ui=ShopPanel,Buy,Deal;layer=900)"], "finishCondition": "OnClickUI$Deal"},
                           {"id": 1, "wizard": ["ShowWizard(ui=ShopPanel,Buy,Again;delay=1)"], "finishCondition": "OnClickUI$Again",
                            "exitActions": ["HideWizard", "UnlockUI(ShopPanel,Buy,0,1)"]}]},
        "mParams": {"ShopPanel_Buy": "10000"}, "mType": {"ShopPanel_Buy": "2"}})json");
    Run(R"(panels:CreatePanel('ShopPanel', function(node)
               local ui = node:GetComponent('BaseUI')
               ui:AddGameObject('Buy', ui:GetButton('Buy'))
               UI.AddClick(ui:GetButton('Buy'), function() say('bought') end)
           end))");
    Step(30);
    Node& buy = *panels->GetPanel(500)->GetTransform("Buy");
    // The first step asks for layer 900, and Buy gets a canvas of its own that sorts at that
    // value.
    EXPECT_EQ(base::Deref(buy.Get<Canvas>()).sortingOrder, 900);
    Tap({640, 360});
    // The tap has ended the first step. The second one names no layer, so Buy moves to 1001.
    EXPECT_EQ(buy.Get<Canvas>()->sortingOrder, 1001);
    Step(60);
    // One purchase comes from the tap, the other from the guide, which clicks by itself once the
    // second step's delay of 1 has passed. Its exit actions then take the sorting off the button
    // again.
    EXPECT_EQ(Said(), "bought() bought()");
    EXPECT_EQ(Guide().MainWizardID(), 10001);
    EXPECT_FALSE(buy.Get<Canvas>()->overrideSorting);
}

TEST_F(PanelLifeTest, TheGuidePointsToWhereAPanelThatSlidesOrGrowsWillStand) {
    for (const int id : {9006, 9007}) {
        Node* panel = assets.Template(id, "Panel");
        panel->Add<RectTransform>();
        // Grows starts at zero scale and Slides at x -900. Measured at the start, Buy at {200,
        // 100} would seem to be at {0, 0} in one and at x -700 in the other.
        if (id == 9006) panel->Add<TweenScale>()->from = {};
        if (id == 9007) panel->Add<TweenPosition>()->from = {-900, 0, 0};
        Node* buy = DefaultControls::Button("buy");
        buy->SetName("Buy");
        buy->SetParent(panel, false);
        buy->GetRect()->SetAnchoredPosition({200, 100});
    }
    Hear({174});
    for (const std::string name : {"Grows", "Slides"}) {
        Begin(R"json({"mWizard": {"10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnOpenUI$)json" +
              name + R"json("], "wizardID": 1}}, "mContent": {"1": [{"id": 1, "wizard": ["ShowEffect(ui=)json" + name +
              R"json(,Buy;effect=3)"], "finishCondition": "OnClickUI$Buy"}]}})json");
        Run("panels:CreatePanel('" + name +
            "', function(node) local ui = node:GetComponent('BaseUI') "
            "ui:AddGameObject('Buy', ui:GetButton('Buy')) end)");
        Step(30);
        const std::string said = Said();
        // The expected event holds 200,100, the button's place once the panel has arrived. Just
        // the end of the text is compared, because other reports may stand before it.
        EXPECT_TRUE(said.ends_with("174(true,7,nil,nil,200,100,nil,nil,nil,nil,nil,3)")) << said;
    }
}

TEST_F(PanelLifeTest, ATapEndsOneStepOfTheGuide) {
    Begin(R"json({"mWizard": {"10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnOpenUI$ShopPanel"],
                                        "wizardID": 1},
                              "10001": {"id": 10001, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"],
                                        "wizardID": 2}},
        "mContent": {"2": [
            {"id": 2, "wizard": ["ShowWizard(ui=ShopPanel,Buy)"], "finishCondition": "OnClickUI$ShopPanel", "delayTime": 1},
            {"id": 2, "wizard": ["ShowWizard(ui=ShopPanel,Buy)"], "finishCondition": "OnClickUI$ShopPanel"},
            {"id": 2, "wizard": ["ShowWizard(ui=ShopPanel,Buy)"], "finishCondition": "OnClickUI$ShopPanel"}],
        "1": [
            {"id": 1, "wizard": ["ShowWizard(ui=ShopPanel,Buy)"], "finishCondition": "OnClickUI$ShopPanel"},
            {"id": 1, "finishCondition": "OnClickScreen"},
            {"id": 1, "wizard": ["ShowWizard(ui=ShopPanel,Buy)"], "finishCondition": "OnClickScreen"},
            {"id": 1, "wizard": ["ShowWizard(ui=ShopPanel,Buy;highlight=3)"], "finishCondition": "OnClickUI$ShopPanel"},
            {"id": 1, "wizard": ["ShowWizard(ui=ShopPanel,Buy)"], "finishCondition": "OnClickUI$ShopPanel"},
            {"id": 1, "finishCondition": "OnClickScreen"},
            {"id": 1, "finishCondition": "OnClickUI$ShopPanel"}]}})json");
    Run("panels:CreatePanel('ShopPanel', function(node) local ui = node:GetComponent('BaseUI') "
        "ui:AddGameObject('Buy', ui:GetButton('Buy')) end)");
    Step(30);
    ASSERT_TRUE(Guide().IsOnWizard(10000));
    // Breaks the guide off and triggers it afresh, so the taps below are counted on a second run,
    // which has to start at step 0 again.
    Guide().TryInterruptWizard();
    WizardManager::Report(WizardConditionType::OnOpenUI, "ShopPanel");
    // Every tap lands on Buy and on the screen at once, and the steps wait for one or the other in
    // turn. If a tap also counted for the step it has just brought on, the number would jump
    // ahead. Six taps leave the seventh step open, so the wizard is still running.
    for (int step = 0; step < 6; ++step) {
        EXPECT_EQ(Guide().MainWizard()->Content().CurrentStep(), step);
        Tap({640, 360});
    }
    EXPECT_TRUE(Guide().IsOnWizard(10000));

    Guide().ResetMainWizard(10001);
    WizardManager::Report(WizardConditionType::OnStoryEnd);
    // The first step of wizard 10001 has a delayTime of 1 and passes without a tap within these
    // frames. The second has none and waits.
    Step(60);
    EXPECT_EQ(Guide().MainWizard()->Content().CurrentStep(), 1) << "the first one by itself";
    Tap({640, 360});
    EXPECT_EQ(Guide().MainWizard()->Content().CurrentStep(), 2);
    // All three steps lift the same button. Ending the second must not undo what the third has
    // just set.
    EXPECT_TRUE(base::Deref(panels->GetPanel("ShopPanel")->GetTransform("Buy")->Get<Canvas>()).overrideSorting);
}

TEST_F(PanelLifeTest, AFingerThatTheDeviceTakesAwayHasNotTappedTheScreen) {
    Begin("{}");
    Hear({34});
    Input::Get().TouchDown(0, {640, 360});
    Step();
    Input::Get().TouchCancel(0, {640, 360});
    Step(2);
    EXPECT_EQ(Said(), "");
    // An ordinary tap is reported, which shows that the silence before was due to the cancelled
    // touch and not to a listener that was missing.
    Tap({640, 360});
    EXPECT_EQ(Said(), "34(640,360)");
}

TEST_F(PanelLifeTest, ATapThatBringsAGuideDoesNotEndItsFirstStep) {
    Begin(R"json({"mWizard": {"10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"],
                                        "wizardID": 1}},
        "mContent": {"1": [{"id": 1, "finishCondition": "OnClickScreen"}, {"id": 1, "finishCondition": "OnClickScreen"}]}})json");
    Run("panels:CreatePanel('ShopPanel', function(node) "
        "UI.AddClick(node:GetComponent('BaseUI'):GetButton('Buy'), function() Other.SendCondition(9) end) end)");
    Step(30);
    // The first tap clicks Buy, whose handler starts the wizard, and the same tap must not finish
    // a step that waits for OnClickScreen: the step stays 0. The second tap ends that step, and
    // although it clicks Buy again, the wizard doesn't start over.
    for (int step = 0; step < 2; ++step) {
        Tap({640, 360});
        EXPECT_TRUE(Guide().IsOnWizard(10000));
        EXPECT_EQ(Guide().MainWizard()->Content().CurrentStep(), step);
    }
}

} // namespace
