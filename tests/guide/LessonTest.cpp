/*
 * Plays small guides, written as JSON, against panels, buttons and touches, and checks that they
 * lead a player on and give back the mask, the time and the monsters. The basic fixture builds
 * three panels and a mask that a script switches on event 174. A test starts guides with `Teach`
 * or `Begin`, moves them with taps, reported events and waiting, and then asks which step is on,
 * what is lifted and what the scripts have said. Each new `Teach` or `Begin` takes the place of
 * the guides before it, so one test can run several in a row. Later fixtures add a monster, and a
 * simulated player who goes through guides second by second.
 */
#include "common/framework/EventManager.h"
#include "engine/assets/Bundle.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGraphic.h"
#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "guide/Wizard.h"
#include "guide/WizardManager.h"
#include "presentation/stages/StageManager.h"
#include "support/base/Seed.h"
#include "support/game/GuideTest.h"
#include "support/game/TestAssets.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/LoadingPanel.h"
#include "world/ai/AIManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/roles/Monster.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleManager.h"
#include "world/story/ChatManager.h"
#include "world/story/ChatStoryConfig.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

#include <random>

using namespace engine;
using enum WizardConditionType;

namespace {

/// Screens with buttons, and a mask that takes all touches but those on what the guide has lifted above it.
class LessonTest : public GuideTest {
protected:
    // Builds everything the tests share: the panel table, a template for each panel, the mask and
    // the scripts. Table and templates must be there before a test calls `show`, since the panel
    // is created from them by name.
    LessonTest() {
        // The first row holds the types, the second the names, then one row follows per panel.
        // `ResId` has to match the ids of the templates below. `IsBreak` is set for NewsPanel
        // alone, which is why tests open it whenever they want to interrupt a guide.
        tables.Add("UIRes", R"json(
            INT      STRING    INT   BYTE     INT       BYTE      BOOL
            SystemID Name      ResId SaveType InsAmount CloseType IsBreak
            500      MainPanel 9001  1        1         1         0
            501      BagPanel  9002  1        1         2         0
            502      NewsPanel 9003  1        1         1         1)json");
        // The offsets are measured from the middle of the screen. The tap positions further down
        // are worked out from them, so a button that moves here must move there too.
        const std::pair<int, std::vector<std::pair<const char*, Vec2>>> buttons[] = {
            {9001, {{"Bag", {-400, -200}}, {"Quest", {-200, -200}}}}, {9002, {{"Item", {200, 0}}}}, {9003, {}}};
        // NewsPanel has an empty list and gets no buttons; it only serves to break in.
        for (const auto& [id, places] : buttons) {
            Node* panel = assets.Template(id, "Panel");
            panel->Add<RectTransform>();
            for (const auto& [name, place] : places) {
                Node* button = DefaultControls::Button(name);
                // The script finds the button by this name with `GetButton`, and the simulated
                // player later decides by it where to tap.
                button->SetName(name);
                button->SetParent(panel, false);
                button->GetRect()->SetAnchoredPosition(place);
            }
        }
        // Covers the whole 1280 by 720 screen, so a touch that lands on nothing lifted ends here
        // and not on a panel.
        Node* mask = Place(DefaultControls::Image(), {0, 0, 1280, 720});
        Canvas* canvas = mask->Add<Canvas>();
        // With its own sorting, the mask lies above the panels whatever their place in the tree. A
        // lifted button gets a canvas of its own in the same way, which is what `IsLifted` looks
        // for.
        canvas->overrideSorting = true;
        canvas->sortingOrder = 1000;
        // Without a raycaster on this canvas the mask would be drawn but would catch no touches.
        mask->Add<GraphicRaycaster>();
        // Off at first, so that a mask seen later was switched on by an event of the guide.
        mask->SetActive(false);
        // Makes the node known to the scripts as `mask`; the handler below and `IsMasked` both use
        // that name.
        Give("mask", mask);
        // Event 174 switches the mask: a false first argument takes it away, otherwise the third
        // argument decides. Kind 7 is left out, as an effect comes with no mask of its own and
        // must not touch the one that is there. `show` creates a panel, enters its buttons under
        // their names, so that `GetWizardObject` can find them, and lets each one say its name
        // when clicked: a click on Bag appears in `Said` as "Bag()".
        Run(R"json(
            RegisterEvent(174, function()
                local list = __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index]
                if not list[1] then mask:SetActive(false) elseif list[2] ~= 7 then mask:SetActive(list[3]) end
            end)
            function show(name)
                panels:CreatePanel(name, function(node)
                    local ui = node:GetComponent('BaseUI')
                    for _, each in ipairs{'Bag', 'Quest', 'Item'} do
                        local button = ui:GetButton(each)
                        if button then
                            ui:AddGameObject(each, button)
                            UI.AddClick(button, function() say(each) end)
                        end
                    end
                end)
            end)json");
    }

    /// The only guide begins; it starts with `OnStoryEnd`.
    void Teach(const std::string& steps, const std::string& more = "") {
        // `more` is put inside the braces of guide 10000, behind its last key. It can therefore
        // add keys, and it can even close the object and begin another guide, as long as it leaves
        // that last one open. Guide 10001 has no content; it is there to be the next one when
        // 10000 is done.
        Begin(R"json({"mWizard": {"10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "wizardID": 1,
                                        "triggerID": ["OnStoryEnd"])json" +
              more + R"json(}, "10001": {"id": 10001, "type": 1}}, "mContent": {"1": [)json" + steps + "]}}");
        WizardManager::Report(OnStoryEnd);
        // A failed assertion leaves this function but not the test that called it, so the checks
        // after `Teach` still run and may fail as well.
        ASSERT_TRUE(Guide().IsOnWizard(10000));
    }
    // The step of guide 10000, counted from 0, or -1 as soon as that guide isn't running. A result
    // of -1 thus means finished, skipped or interrupted alike.
    int At() { return Guide().IsOnWizard(10000) ? Guide().MainWizard()->Content().CurrentStep() : -1; }
    // The short wait, two frames, gives the panel time to be created before a test looks for its
    // buttons.
    void Open(const std::string& panel) {
        Run("show('" + panel + "')");
        Wait(0.1f);
    }
    // Turns seconds into frames of 0.05 s, rounded to the nearest: 1.2 s become 24 frames, 0.1 s
    // become 2. The half that is added keeps a product just below a whole number from losing a
    // frame.
    static void Wait(float seconds) { Step(static_cast<int>(seconds * 20 + 0.5f), 0.05f); }
    /// A scene of so many seconds.
    static void TellStory(int seconds) {
        // Story 200 takes no time and leads to 201, which lasts for the given seconds. The rows
        // have to be in the table before the story is started.
        AddToTable<StoryConfig>(R"json({"StoryIdList": [
            {"id": 200, "storyType": 1, "storyTime": 0, "nextStoryID": 201},
            {"id": 201, "storyType": 3, "cameraType": 1, "storyTime": )json" +
                                std::to_string(seconds) + "}]}");
        Man::Story()->StartStory(200);
    }
    // Looks the element up under the name that `AddGameObject` gave it, not by its place in the
    // tree, so it finds a button that is switched off too. Null if the panel isn't there.
    Node* Button(const char* panel, const char* name) const {
        BaseUI* ui = panels->GetPanel(panel);
        return ui ? ui->GetWizardObject(name) : nullptr;
    }
    // Lifted means that the button has a canvas that sorts for itself. A closed panel, a missing
    // button and a button without a canvas all count as not lifted.
    bool IsLifted(const char* panel, const char* name) const {
        const Node* button = Button(panel, name);
        const Canvas* canvas = button ? button->Get<Canvas>() : nullptr;
        return canvas && canvas->overrideSorting;
    }
    // Asks the script side, where the state of the mask comes back as printed text.
    bool IsMasked() { return Run("return mask.activeSelf") == "True"; }

    // Screen positions of the buttons: the middle of the screen plus the offset from the
    // constructor. Bag is at 640 - 400 = 240 and 360 - 200 = 160, Item at 640 + 200 = 840 and 360.
    static constexpr Vec2 Bag{240, 160}, Item{840, 360};
    TestAssets assets;
};

// One step that lights Item in BagPanel and ends with a tap on it. The part after `$` is what the
// event must carry. With two names in `ui=` the tap is reported under the panel's name; steps that
// give a third name, such as `Wear`, wait for that one instead.
constexpr const char* TapItem =
    R"json({"wizard": ["ShowWizard(ui=BagPanel,Item)"], "finishCondition": "OnClickUI$BagPanel"})json";

// It leads on.

TEST_F(LessonTest, APanelThatIsOpenedLaterIsWaitedFor) {
    // BagPanel isn't open yet, so the step begins without anything to show. Until the element is
    // there no mask may appear, or the player couldn't reach whatever opens the panel.
    Teach(TapItem);
    Wait(2);
    EXPECT_FALSE(IsMasked());
    Open("BagPanel");
    // The guide looks for a missing element from time to time; 0.6 s are enough for one more look,
    // here and in the tests below.
    Wait(0.6f);
    EXPECT_TRUE(IsLifted("BagPanel", "Item"));
    Tap(Item);
    EXPECT_EQ(At(), -1);
    EXPECT_FALSE(IsMasked());
}

// An element that can't be found must not hold the guide up for good. After 10 s the guide still
// waits, after 12 s it has gone on as if the element had been tapped.
TEST_F(LessonTest, WhatNeverComesCountsAsTapped) {
    // The second step can't end here, so the guide stays on and `At` can show 1 instead of -1.
    Teach(TapItem + std::string(R"json(, {"finishCondition": "OnClickUI$Never"})json"));
    Wait(10);
    EXPECT_EQ(At(), 0);
    Wait(2);
    EXPECT_EQ(At(), 1);
    // The same with `highlight=2`, whose taps would otherwise be reported by scripts.
    Teach(
        R"json({"wizard": ["ShowWizard(ui=BagPanel,Item;highlight=2)"], "finishCondition": "OnClickUI$BagPanel"})json");
    Wait(12);
    EXPECT_EQ(At(), -1) << "though only scripts would have told of it";
}

// The guide has to notice that the node it lit is gone or out of sight, and look up the name again
// rather than keep to the old node.
TEST_F(LessonTest, AnElementThatGoesIsLookedForAgain) {
    Open("BagPanel");
    Teach(TapItem);
    // No wait is needed: the panel was open before the step began, so the element is found at the
    // first look.
    ASSERT_TRUE(IsLifted("BagPanel", "Item"));
    // A list is built anew.
    Node* old = Button("BagPanel", "Item");
    Node* made = DefaultControls::Button("Item");
    made->SetParent(old->Parent(), false);
    // The same place as before, so that `Tap(Item)` hits the new button.
    made->GetRect()->SetAnchoredPosition({200, 0});
    Destroy(old);
    // Enters the new button under the old name. The guide and `Button` both go by this entry and
    // would otherwise still get the destroyed one.
    panels->GetPanel("BagPanel")->AddGameObject("Item", made);
    Wait(0.6f);
    EXPECT_TRUE(IsLifted("BagPanel", "Item"));
    // The player closes the panel, which is only moved away, and opens it again.
    Run("panels:HidePanel('BagPanel')");
    Wait(0.6f);
    // The node still lives and is active, but its panel is hidden. A mask that stayed would have
    // nothing on it to tap.
    EXPECT_FALSE(IsMasked());
    Run("panels:ActivePanel('BagPanel')");
    Wait(0.6f);
    EXPECT_TRUE(IsMasked());
    Tap(Item);
    EXPECT_EQ(At(), -1);
}

// Two cases in which a mask has to go although its step isn't over: a tap that doesn't bring what
// the step waits for, and a target that isn't on the screen.
TEST_F(LessonTest, NoMaskStaysThatThePlayerCannotTapAway) {
    Open("MainPanel");
    // Whose tap brings nothing, as he has to do it otherwise.
    Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": "OnOpenUI$BagPanel"})json");
    // The click handler of the fixture says "Bag" but opens no panel, so the `OnOpenUI` that the
    // step waits for doesn't come.
    Tap(Bag);
    EXPECT_TRUE(IsMasked());
    Wait(4);
    // The mask is gone but the step is still on: opening the panel below, by whatever way, ends
    // it.
    EXPECT_FALSE(IsMasked());
    Open("BagPanel");
    Wait(0.3f);
    EXPECT_EQ(At(), -1);
    // After a text, for something that he has to open first.
    Run("panels:ClosePanel('BagPanel')");
    // Three steps: a text, a text together with an element of a closed panel, and that element
    // alone.
    Teach(R"json({"wizard": ["ShowWizard(type=4)"], "finishCondition": "OnClickScreen"},
                 {"wizard": ["ShowWizard(type=4)", "ShowWizard(ui=BagPanel,Item)"], "finishCondition": "OnClickUI$BagPanel"},
                 {"wizard": ["ShowWizard(ui=BagPanel,Item)"], "finishCondition": "OnCloseUI$BagPanel"})json");
    // A place with no button under it. For a text this is enough, since any touch of the screen
    // ends it.
    Tap({100, 600});
    EXPECT_EQ(At(), 1);
    Wait(2);
    EXPECT_TRUE(IsMasked()) << "with the text of the same step";
    // Together with the 2 s before, this is 12 s, after which the element that never came counts
    // as tapped and the second step ends.
    Wait(10);
    EXPECT_EQ(At(), 2);
    Wait(1);
    // The third step looks for the same missing element, but has no text of its own. The text of
    // the step before must not stay on behind it.
    EXPECT_FALSE(IsMasked());
}

// BagPanel is open already, so a tap on the lit button can't cause the opening that the step waits
// for. The mask has to give way some time after the first tap that hits the button.
TEST_F(LessonTest, ALitButtonThatBringsNothingFreesTheScreen) {
    Open("MainPanel");
    Open("BagPanel"); // which the button would open
    Wait(0.3f);
    Teach(
        R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag;highlight=2)"], "finishCondition": "OnOpenUI$BagPanel"})json");
    // Misses the button. The time until the mask goes must not start with it, so the mask is still
    // there 4 s later.
    Tap({100, 600});
    Wait(4);
    EXPECT_TRUE(IsMasked()) << "that wasn't on it";
    // Taps at about 0, 1 and 2 s. The mask is still up before each of them, as the game may yet
    // answer.
    for (const float moment : {0.f, 1.f, 1.f}) {
        Wait(moment);
        EXPECT_TRUE(IsMasked());
        Tap(Bag);
    }
    // Now 3.5 s have passed since the first tap but only 1.5 s since the last. The mask would
    // still be there if each tap started the time anew.
    Wait(1.5f);
    EXPECT_FALSE(IsMasked()) << "however often he taps";
    // Hiding and showing the panel again counts as opening it, which at last ends the step.
    Run("panels:HidePanel('BagPanel')");
    Run("panels:ActivePanel('BagPanel')");
    Wait(0.3f);
    EXPECT_EQ(At(), -1);
}

// What a step has shown may stay when the step ends. It goes either with the next tap or, if a tap
// ended the step, after a while without an answer from the game.
TEST_F(LessonTest, ADisplayOutlivesItsStepUntilATap) {
    Open("MainPanel");
    const char* shown[] = {"ShowWizard(ui=MainPanel,Bag)", "ShowWizard(type=4)"};
    for (const char* display : shown) {
        SCOPED_TRACE(display);
        // Here a tap ends the first step, and the second shows nothing. The mask stays for a
        // moment, so that the player can't touch anything before the game has reacted.
        Teach(R"json({"wizard": [")json" + std::string(display) + R"json("], "finishCondition": "OnClickScreen"},
                     {"finishCondition": "OnMonsterDie$1"})json");
        Tap(Bag);
        ASSERT_EQ(At(), 1);
        EXPECT_TRUE(IsMasked()) << "until the game has answered";
        Wait(4);
        EXPECT_FALSE(IsMasked());

        // Here something other than a tap ends the step. The player may still be reading, so no
        // time limit applies and his next tap takes the mask away at once.
        Teach(R"json({"wizard": [")json" + std::string(display) + R"json("], "finishCondition": "OnMonsterDie$1"},
                     {"finishCondition": "OnMonsterDie$1"})json");
        WizardManager::Report(OnMonsterDie, 1);
        Wait(4);
        EXPECT_TRUE(IsMasked());
        Tap(Bag);
        EXPECT_FALSE(IsMasked());
    }
    // Four taps were made, two for each display. Those on the lit button reach it; those under the
    // text are caught by the mask and say nothing.
    EXPECT_EQ(Said(), "Bag() Bag()");
    // The next display is nobody's answer.
    Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": "OnClickUI$MainPanel"},
                 {"trigCondition": "OnStoryEnd", "wizard": ["ShowWizard(type=4)"], "finishCondition": "OnMonsterDie$1"})json");
    // Starts the time after which the mask of the first step would go. The text of the next step
    // comes 1 s later, and that old time must not take it away.
    Tap(Bag);
    Wait(1);
    WizardManager::Report(OnStoryEnd);
    Wait(4);
    EXPECT_TRUE(IsMasked());
    // A transparent layer is meant to block the screen, so neither the end of its step nor a tap
    // removes it.
    Teach(R"json({"wizard": ["ShowTransparentLayer(1)"], "finishCondition": "OnMonsterDie$1"},
                 {"finishCondition": "OnMonsterDie$1"})json");
    WizardManager::Report(OnMonsterDie, 1);
    Tap(Bag);
    Wait(4);
    EXPECT_TRUE(IsMasked()) << "nobody is to tap there";

    // With `blank=0` there is no mask, only the lifted button. It blocks nothing, so a tap beside
    // it needn't clear it.
    Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag;highlight=2;blank=0)"], "finishCondition": "OnMonsterDie$1"},
                 {"finishCondition": "OnMonsterDie$1"})json");
    WizardManager::Report(OnMonsterDie, 1);
    Tap(Item);
    Wait(4);
    EXPECT_TRUE(IsLifted("MainPanel", "Bag")) << "a hint without a mask is in nobody's way";
}

// The guide has to learn of a tap even when scripts replace the handlers of the lit button after
// it was lit, and even when the click itself hides the button.
TEST_F(LessonTest, ATapCountsWhateverScriptsMakeOfTheElement) {
    Open("BagPanel");
    const std::string item = "panels:GetPanel('BagPanel'):GetButton('Item')";
    for (const char* highlight : {"1", "3"}) {
        SCOPED_TRACE(highlight);
        Teach(R"json({"wizard": ["ShowWizard(ui=BagPanel,Item;highlight=)json" + std::string(highlight) +
              R"json()"], "finishCondition": "OnClickUI$BagPanel"})json");
        // A list sets its handlers anew, and a gift is gone with its tap.
        Run("UI.AddPressDown(" + item + ".gameObject, function() end)");
        Run("UI.AddClick(" + item + ".gameObject, function() end)");
        Run("UI.AddClick(" + item + ", function() " + item + ".gameObject:SetActive(false) end)");
        Wait(0.6f);
        Tap(Item);
        EXPECT_EQ(At(), -1);
        EXPECT_FALSE(Button("BagPanel", "Item")->ActiveSelf());
        // The same button is used in the next round, which would find it hidden otherwise.
        Button("BagPanel", "Item")->SetActive(true);
    }
}

// With "0" as its condition a step waits for no event and ends after `delayTime`. The first step
// is still on at 0.9 s and over at 1.2 s, the second is over at 2.2 s, and the mask goes with it.
TEST_F(LessonTest, ATextIsShownForAWhile) {
    Teach(R"json({"wizard": ["ShowWizard(type=4)"], "finishCondition": "0", "delayTime": 1},
             {"wizard": ["ShowWizard(type=4)"], "finishCondition": "0", "delayTime": 1})json");
    Wait(0.9f);
    EXPECT_EQ(At(), 0);
    Wait(0.3f);
    EXPECT_EQ(At(), 1);
    Wait(1);
    EXPECT_EQ(At(), -1);
    EXPECT_FALSE(IsMasked());
}

// The only step left has a condition that this player doesn't meet. The guide doesn't end by
// itself when its first step is over; the next event, whichever it is, makes it find that nothing
// is left.
TEST_F(LessonTest, AGuideWhoseOtherStepsAreForOthersEndsWithTheNextEvent) {
    Teach(R"json({"finishCondition": "0", "delayTime": 1},
                 {"preCondition": "[职业]=9", "finishCondition": "OnClickUI$x"})json");
    Wait(1.2f);
    EXPECT_TRUE(Guide().IsOnWizard(10000));
    WizardManager::Report(OnStoryEnd);
    EXPECT_FALSE(Guide().IsOnWizard(10000));
}

// `ManualAct(go)` reports the very event that ends the step while the actions of that step are
// still being carried out. The actions behind it must still run, which is why "small" is heard,
// but the display among them must not stay on for a step that is over.
TEST_F(LessonTest, AStepMayBringAboutItsOwnEnd) {
    Hear({151});
    // With "0" the step begins with the guide, and the event reported below comes too late to
    // matter. With the other trigger that event begins it. Both must end up in the second step,
    // with the actions done once.
    for (const char* trigger : {"0", "OnOpenUI$BagPanel"}) {
        SCOPED_TRACE(trigger);
        Teach(R"json({"trigCondition": ")json" + std::string(trigger) + R"json(", "finishCondition": "OnManualAct$go",
                  "wizard": ["ManualAct(go)", "ShowWizard()", "ChangeMainUI(small)"]}, {"finishCondition": "OnClickUI$x"})json");
        WizardManager::Report(OnOpenUI, "BagPanel");
        EXPECT_EQ(At(), 1);
        EXPECT_FALSE(IsMasked());
        EXPECT_EQ(Said(), "151(small)");
    }
}

// The chain runs 10000, 10001, 20, 21, 10002 and mixes main guides with trigger guides. Progress
// 10001 says which main guide was done last, while finished trigger guides are kept as flags, so
// both are needed to find the place to go on: here 21, as 20 is flagged.
TEST_F(LessonTest, TheNextLoginGoesOnWithATriggerGuide) {
    SetProgress(10001);
    session->Player().GetSetting().CommonFlag.Set(20, true);
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "nextID": 10001},
        "10001": {"id": 10001, "type": 1, "nextID": 20, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1},
        "20": {"id": 20, "type": 3, "nextID": 21},
        "21": {"id": 21, "type": 3, "nextID": 10002, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1},
        "10002": {"id": 10002, "type": 1},
        "30": {"id": 30, "type": 3, "nextID": 31},
        "31": {"id": 31, "type": 3, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$5"], "wizardID": 1}},
      "mContent": {"1": [{"finishCondition": "OnClickUI$Bag"}]}, "mParams": {"MainPanel_Bag": "10000", "MainPanel_Quest": "10001"}})json");
    // Each button waits for the guide named in `mParams`. Guide 10001 and the one before it are
    // done, so both buttons are open.
    Expect({{"return Other.IsUIUnlock('MainPanel', 'Bag')", "True"},
            {"return Other.IsUIUnlock('MainPanel', 'Quest')", "True"}});
    WizardManager::Report(OnMonsterDie, 5);
    // Guide 31 has a fitting trigger, but 30 leads to it and hasn't been done.
    EXPECT_FALSE(Guide().IsOnWizard(31)) << "the one before it isn't done";
    WizardManager::Report(OnStoryEnd);
    ASSERT_TRUE(Guide().IsOnWizard(21));
    WizardManager::Report(OnClickUI, "Bag");
    // Finishing 21, a trigger guide, moves the main line on, since it stands in the chain before
    // 10002.
    EXPECT_EQ(Guide().MainWizardID(), 10002);

    // The next login, with the stored progress still at 10001. The flags alone have to carry the
    // main line past 20 and 21, and the flag of 30 now lets 31 begin.
    for (const int done : {20, 21, 30}) session->Player().GetSetting().CommonFlag.Set(done, true);
    Guide().OnInitWizardData();
    Step(3);
    EXPECT_EQ(Guide().MainWizardID(), 10002);
    WizardManager::Report(OnMonsterDie, 5);
    EXPECT_TRUE(Guide().IsOnWizard(31));
}

// Guide 20 lies between two main guides and is done before the first begins. The main line has to
// step over it, and when 20 runs once more later, its `nextID` must not pull the main line back to
// 10001.
TEST_F(LessonTest, AMainGuideLeadsOnPastTriggerGuidesThatAreDoneAndNoneOfThemLeadsBack) {
    session->Player().GetSetting().CommonFlag.Set(20, true);
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "nextID": 20, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1},
        "20": {"id": 20, "type": 3, "nextID": 10001, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$5"], "wizardID": 1},
        "10001": {"id": 10001, "type": 1, "nextID": 10002, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1},
        "10002": {"id": 10002, "type": 1}}, "mContent": {"1": [{"finishCondition": "OnClickUI$Bag"}]}})json");
    for (const int next : {10001, 10002}) {
        WizardManager::Report(OnStoryEnd);
        WizardManager::Report(OnClickUI, "Bag");
        EXPECT_EQ(Guide().MainWizardID(), next);
    }
    // Marks guide 20 as not done, so that its trigger works again.
    Guide().UpdateTriggerWizard(20, false);
    WizardManager::Report(OnMonsterDie, 5);
    ASSERT_TRUE(Guide().IsOnWizard(20));
    WizardManager::Report(OnClickUI, "Bag");
    EXPECT_EQ(Guide().MainWizardID(), 10002);
}

// The first action of guide 20 reports the event that triggers guide 21. If 21 began then, two
// trigger guides would run at once, and what one of them took could be left over when the other
// ends.
TEST_F(LessonTest, ATriggerGuideStartsNoOtherBesideIt) {
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "commonTrigIDs": [20, 21]},
        "20": {"id": 20, "type": 3, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "preActions": ["ManualAct(go)"],
               "wizardID": 1},
        "21": {"id": 21, "type": 3, "sceneTypeID": [0], "triggerID": ["OnManualAct$go"], "wizardID": 1}},
      "mContent": {"1": [{"preActions": ["PauseAI(0)"], "finishCondition": "OnClickUI$Bag"}]}})json");
    WizardManager::Report(OnStoryEnd);
    WizardManager::Report(OnClickUI, "Bag");
    EXPECT_FALSE(Guide().TriggerWizard());
    EXPECT_FALSE(Man::AI().PauseAllAI);
}

// Guide 20 is flagged as done, and `ActiveWizard(20)` in the main guide opens it once more. An
// interruption doesn't use up this second chance, but finishing it does.
TEST_F(LessonTest, AFinishedTriggerGuideCanBeRunAgain) {
    session->Player().GetSetting().CommonFlag.Set(20, true);
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1},
        "10001": {"id": 10001, "type": 1},
        "20": {"id": 20, "type": 3, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$5"], "wizardID": 2}},
      "mContent": {"1": [{"wizard": ["ActiveWizard(20)"], "finishCondition": "OnClickUI$Bag"}],
                   "2": [{"finishCondition": "OnClickUI$Bag"}]}})json");
    WizardManager::Report(OnStoryEnd);
    WizardManager::Report(OnClickUI, "Bag");
    for (const char* often : {"once", "after an interruption"}) {
        WizardManager::Report(OnMonsterDie, 5);
        EXPECT_TRUE(Guide().IsOnWizard(20)) << often;
        // NewsPanel is the breaking panel. It ends guide 20 without marking it as done, so the
        // next round can begin it again.
        Open("NewsPanel");
        EXPECT_FALSE(Guide().IsOnWizard(20));
        Run("panels:ClosePanel('NewsPanel')");
    }
    WizardManager::Report(OnMonsterDie, 5);
    WizardManager::Report(OnClickUI, "Bag");
    WizardManager::Report(OnMonsterDie, 5);
    EXPECT_FALSE(Guide().IsOnWizard(20));
}

// Going to the character stage ends the guide that is on, and the event that began it does nothing
// there. After `OnInitWizardData` and three frames, which is how a login starts, the same event
// works again.
TEST_F(LessonTest, NoneBeginsAmongTheCharacters) {
    auto& stages = Client::StageManager::Instance();
    stages.DoChangeStage(Client::STAGE_WORLD);
    Teach(R"json({"finishCondition": "OnClickUI$Bag"})json");
    stages.DoChangeStage(Client::STAGE_CHAR);
    WizardManager::Report(OnStoryEnd);
    EXPECT_FALSE(Guide().IsOnWizard(10000));
    Guide().OnInitWizardData();
    Step(3);
    WizardManager::Report(OnStoryEnd);
    EXPECT_TRUE(Guide().IsOnWizard(10000));
}

// Two assistants with the same content, which holds the mask, the time and the monsters. Assistant
// 30 belongs to the main guide and comes with `OnMonsterDie` 1; 31 belongs to trigger guide 20 and
// comes with 2. The main guide has two steps of its own: one second of waiting, then a click.
constexpr const char* Assisted = R"json({"mWizard": {
    "10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1,
              "assistID": [30], "commonTrigIDs": [20]},
    "10001": {"id": 10001, "type": 1},
    "20": {"id": 20, "type": 3, "sceneTypeID": [0], "triggerID": ["OnMonsterBorn$9"], "wizardID": 1, "assistID": [31]},
    "30": {"id": 30, "type": 5, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$1"], "wizardID": 2},
    "31": {"id": 31, "type": 5, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$2"], "wizardID": 2}},
  "mContent": {"1": [{"finishCondition": "0", "delayTime": 1}, {"finishCondition": "OnClickUI$Bag"}],
               "2": [{"wizard": ["ShowWizard()", "ControlTimeContinue(0)", "PauseAI(0)"], "finishCondition": "OnClickUI$x"}]}})json";

// An interruption takes the mask of an assistant away but doesn't count as having done it. The
// third round brings back the first assistant, after another has been there in between.
TEST_F(LessonTest, AnAssistantComesAgainAfterABreak) {
    Begin(Assisted);
    for (const int monster : {1, 2, 1}) {
        SCOPED_TRACE(monster);
        WizardManager::Report(OnMonsterDie, monster);
        EXPECT_TRUE(IsMasked());
        Open("NewsPanel");
        EXPECT_FALSE(IsMasked());
        Run("panels:ClosePanel('NewsPanel')");
    }
}

// The second step of the assistant merely waits and holds nothing, so a trigger guide may begin
// meanwhile. The assistant then stands still, and goes on with its third step when the other is
// done.
TEST_F(LessonTest, AnAssistantThatHoldsNothingGoesOnAfterOtherGuides) {
    Hear({151});
    Open("MainPanel");
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "assistID": [30], "commonTrigIDs": [20]},
        "20": {"id": 20, "type": 3, "sceneTypeID": [0], "triggerID": ["OnMonsterBorn$9"], "wizardID": 1},
        "30": {"id": 30, "type": 5, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$1"], "wizardID": 2}},
      "mContent": {
        "1": [{"finishCondition": "OnClickScreen"}],
        "2": [{"wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": "OnClickUI$MainPanel"},
              {"finishCondition": "0", "delayTime": 1},
              {"wizard": ["ChangeMainUI(third)"], "finishCondition": "OnClickUI$Bag"}]}})json");
    WizardManager::Report(OnMonsterDie, 1);
    Tap(Bag);
    EXPECT_TRUE(IsMasked()) << "until the game has answered";
    WizardManager::Report(OnMonsterBorn, 9);
    Wait(2);
    // Guide 20 waits for a touch of the screen. The time since the tap on Bag runs out during
    // these 2 s and must not be taken for such a touch.
    EXPECT_TRUE(Guide().IsOnWizard(20)) << "the time of another is no tap";
    // "151(third)" isn't there yet, so the third step of the assistant hasn't begun beside the
    // other guide.
    EXPECT_EQ(Said(), "Bag()");
    WizardManager::Report(OnClickScreen);
    Wait(0.1f);
    EXPECT_EQ(Said(), "151(third)");
}

// The text of guide 20 takes the place of the assistant's hint. The interrupted assistant has
// `HideWizard()` as its action for this case, and that must not remove the mask, which belongs to
// the other guide by now.
TEST_F(LessonTest, AnAssistantsHintComesBackAfterTheShowOfAnotherGuide) {
    Open("MainPanel");
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "assistID": [30], "commonTrigIDs": [20]},
        "20": {"id": 20, "type": 4, "sceneTypeID": [0], "triggerID": ["OnMonsterBorn$9"], "wizardID": 1},
        "30": {"id": 30, "type": 5, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$1"], "wizardID": 2,
               "interruptAction": ["HideWizard()"]}},
      "mContent": {
        "1": [{"wizard": ["ShowWizard(type=4)"], "finishCondition": "OnClickScreen"}],
        "2": [{"wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": "OnClickUI$MainPanel"}]}})json");
    WizardManager::Report(OnMonsterDie, 1);
    ASSERT_TRUE(IsLifted("MainPanel", "Bag"));
    WizardManager::Report(OnMonsterBorn, 9);
    EXPECT_TRUE(IsMasked());
    EXPECT_FALSE(IsLifted("MainPanel", "Bag"));
    Wait(0.1f);
    Tap({100, 600});
    EXPECT_FALSE(IsMasked() || Guide().IsOnWizard(20));
    // The assistant doesn't come back by itself; its trigger has to be reported again.
    WizardManager::Report(OnMonsterDie, 1);
    EXPECT_TRUE(IsLifted("MainPanel", "Bag"));
}

// The assistant's first step lasts 1 s, and its second would put up a mask. Waiting 2 s after the
// end shows whether the pending step has really been dropped.
TEST_F(LessonTest, NoAssistantOutlivesTheGame) {
    const std::pair<const char*, std::function<void()>> ends[] = {{"lost connection", [] { Guide().EndRunning(); }},
                                                                  {"finished", [] { Guide().FinshAllWizard(); }}};
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        Begin(R"json({"mWizard": {
            "10000": {"id": 10000, "type": 1, "commonTrigIDs": [20]}, "20": {"id": 20, "type": 3, "assistID": [30]},
            "30": {"id": 30, "type": 5, "sceneTypeID": [0], "triggerID": ["OnMonsterDie$1"], "wizardID": 1},
            "65000": {"id": 65000, "type": 1}},
          "mContent": {"1": [{"finishCondition": "0", "delayTime": 1}, {"wizard": ["ShowWizard()"], "finishCondition": "0"}]}})json");
        WizardManager::Report(OnMonsterDie, 1);
        end();
        Wait(2);
        EXPECT_FALSE(IsMasked());
    }
}

// Skipping takes effect on the assistant that is showing, though no main guide has begun. Unlike
// an interruption it marks the assistant as done, so the same event doesn't bring it back.
TEST_F(LessonTest, AnAssistantCanBeSkipped) {
    Begin(Assisted);
    for (const int monster : {1, 2}) {
        SCOPED_TRACE(monster);
        WizardManager::Report(OnMonsterDie, monster);
        ASSERT_TRUE(IsMasked());
        Run("Other.JumpWizard()");
        EXPECT_FALSE(IsMasked());
        WizardManager::Report(OnMonsterDie, monster);
        EXPECT_FALSE(IsMasked()) << "it counts as done";
    }
}

// Guides hold back while a breaking panel is shown. This one hangs below BagPanel, so nobody
// closes it by name when its parent is hidden or destroyed. The answer has to follow what can be
// seen, not a count of panels opened and closed.
TEST_F(LessonTest, ABreakingPanelThatWentWithItsParentHoldsNoGuideUp) {
    Open("BagPanel");
    Run("panels:CreatePanel('NewsPanel', 4, function() end, true, panels:GetPanel('BagPanel').gameObject)");
    Wait(0.1f);
    ASSERT_TRUE(panels->IsShowBreakPanel());
    Run("panels:HidePanel('BagPanel')");
    EXPECT_FALSE(panels->IsShowBreakPanel());
    Run("panels:ActivePanel('BagPanel')");
    EXPECT_TRUE(panels->IsShowBreakPanel());
    Destroy(panels->GetPanel("BagPanel")->GetNode());
    // The node is gone only after the frame in which it was destroyed.
    Step();
    EXPECT_FALSE(panels->IsShowBreakPanel());
}

// It gives back what it took, and only that.

TEST_F(LessonTest, TimeGoesOnWithoutAnAssistant) {
    // An assistant that has stopped the time and the monsters gives way to the main guide. Nobody
    // taps the assistant's hint, so what it took has to be given back without its own end; the
    // main guide has no action that would do so.
    for (const int monster : {1, 2}) {
        SCOPED_TRACE(monster);
        Begin(Assisted);
        WizardManager::Report(OnMonsterDie, monster);
        Step();
        ASSERT_EQ(Time::Scale(), 0);
        WizardManager::Report(OnStoryEnd);
        Wait(1.2f);
        WizardManager::Report(OnClickUI, "Bag");
        Step();
        EXPECT_EQ(Guide().MainWizardID(), 10001);
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_FALSE(Man::AI().PauseAllAI);
        EXPECT_FALSE(IsMasked());
    }
}

// Adds a living monster, as `PauseAllAI` says only what holds for all of them, and not whether a
// single one sleeps.
class LessonWithMonster : public LessonTest {
protected:
    LessonWithMonster() {
        // The role is created from this row, so it has to be in the table first.
        AddToTable<RoleBaseConfig>(R"json({"dataList": [{"mStaticID": 7, "mRoleType": 3}]})json");
        monster = Man::Roles()->CreatRole(7, true);
    }
    bool Sleeps() const { return monster->AI().IsPauseAI(); }
    base::Ref<Role> monster;
};

// Two steps pause the monsters and no action wakes them. If pauses were counted, one of them would
// be left when the guide ends and the monster would sleep for good.
TEST_F(LessonWithMonster, WakesOnceHoweverOftenItWasPaused) {
    Teach(R"json({"preActions": ["PauseAI(0)"], "finishCondition": "OnClickUI$Bag"},
             {"wizard": ["PauseAI(0)"], "finishCondition": "OnClickUI$Bag"})json");
    EXPECT_TRUE(Sleeps());
    WizardManager::Report(OnClickUI, "Bag");
    EXPECT_TRUE(Sleeps());
    WizardManager::Report(OnClickUI, "Bag");
    EXPECT_FALSE(Sleeps());
}

// `ActiveAI(false)` puts this one monster to sleep without any guide, as a level does. An
// interruption wakes what a guide has paused, but not this one; skipping, interrupting by script
// and `PauseAI(1)` do wake it.
TEST_F(LessonWithMonster, SleepsOnWhenOnlyALevelHasPutItToSleep) {
    Teach(R"json({"wizard": ["PauseAI(0)"], "finishCondition": "OnClickUI$Bag"})json");
    monster->AI().ActiveAI(false);
    // In the first round the panel interrupts a guide that holds the monsters, in the second no
    // guide is on.
    for (const char* guide : {"held", "none"}) {
        Open("NewsPanel");
        EXPECT_TRUE(Sleeps()) << guide;
        Run("panels:ClosePanel('NewsPanel')");
    }
    for (const char* script : {"Other.TryInterruptWizard()", "Other.JumpWizard()"}) {
        EXPECT_TRUE(Sleeps());
        Run(script);
        EXPECT_FALSE(Sleeps()) << script;
        // Puts it to sleep again, so that each way of waking is tried by itself.
        monster->AI().ActiveAI(false);
    }
    WizardOperationBase(WizardOperationType::PauseAI, "1").DoAction();
    EXPECT_FALSE(Sleeps());
}

// What a step's exit actions set lasts beyond the step. The pause from the first step therefore
// still holds during the second, and ends with the guide. The slowed time comes from the exit of
// the last step and outlives the guide, until its own time is over.
TEST_F(LessonTest, WhatTheLastActionsSetStays) {
    Teach(R"json({"finishCondition": "OnClickUI$Bag", "exitActions": ["PauseAI(0)"]},
             {"finishCondition": "OnClickUI$Bag", "exitActions": ["ControlTimeContinue(0.5,1,1)"]})json");
    WizardManager::Report(OnClickUI, "Bag");
    EXPECT_TRUE(Man::AI().PauseAllAI);
    WizardManager::Report(OnClickUI, "Bag");
    Step();
    EXPECT_FALSE(Man::AI().PauseAllAI);
    EXPECT_EQ(Time::Scale(), 0.5f);
    // The action itself limits how long the time is slowed; a little more than 1 s later it runs
    // at full speed again.
    Wait(1.1f);
    EXPECT_EQ(Time::Scale(), 1);
}

// The exit actions of the last step leave the monsters asleep, the time stopped and a layer over
// the screen with no guide left to undo it. Each way of leaving the game or the guides has to
// clean up all three at once, without waiting for a frame.
TEST_F(LessonTest, WhatTheLastActionsSetEndsWithTheGame) {
    const std::pair<const char*, std::function<void()>> ends[] = {{"skipped", [] { Guide().JumpWizard(); }},
                                                                  {"logged out", [] { Guide().InitAllWizard(); }},
                                                                  {"lost connection", [] { Guide().EndRunning(); }}};
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        Teach(R"json({"finishCondition": "OnClickUI$Bag",
                      "exitActions": ["PauseAI(0)", "ControlTimeContinue(0)", "ShowTransparentLayer(1)"]})json");
        WizardManager::Report(OnClickUI, "Bag");
        EXPECT_TRUE(IsMasked());
        end();
        EXPECT_FALSE(IsMasked());
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_FALSE(Man::AI().PauseAllAI);
    }
}

// A hold may outlive its guide if a later guide in the chain gives it back. Guide 10000 takes the
// time, the monsters and the quests; 10001 gives back the time, 10002 the other two.
TEST_F(LessonTest, WhatALaterGuideGivesBackLastsUntilThen) {
    using Holds = WizardHolds;
    const auto begin = [this] {
        Begin(R"json({"mWizard": {
            "10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1,
                      "preActions": ["PauseAI(0)", "ControlTimeContinue(0.5)", "StopPlayerMissionAI(0)"]},
            "10001": {"id": 10001, "type": 1, "nextID": 10002, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1,
                      "exitActions": ["ControlTimeContinue(1)"]},
            "10002": {"id": 10002, "type": 1, "nextID": 10003, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1,
                      "exitActions": ["PauseAI(1)", "StopPlayerMissionAI(3)"]},
            "10003": {"id": 10003, "type": 1}},
          "mContent": {"1": [{"finishCondition": "OnClickUI$Bag"}]}})json");
    };
    // Goes through one guide from its trigger to its end. The frame at the end comes before the
    // time scale is read.
    const auto learn = [](int guide) {
        WizardManager::Report(OnStoryEnd);
        ASSERT_TRUE(Guide().IsOnWizard(guide));
        WizardManager::Report(OnClickUI, "Bag");
        ASSERT_FALSE(Guide().IsOnWizard(guide));
        Step();
    };
    // True for what is held, in this order: time, monsters, quests.
    const auto held = [] {
        return std::tuple(Time::Scale() != 1, Man::AI().PauseAllAI, Guide().Holds().IsHeld(Holds::Quests));
    };
    begin();
    learn(10000);
    EXPECT_EQ(held(), std::tuple(true, true, true));
    learn(10001);
    // Only the time is back, by the exit action of 10001; the other two still wait for 10002.
    EXPECT_EQ(held(), std::tuple(false, true, true));
    learn(10002);
    EXPECT_EQ(held(), std::tuple(false, false, false));

    // Something comes between them.
    begin();
    learn(10000);
    // First with no guide running, then with 10001 just begun. Either way the interruption frees
    // time and monsters, so that the player can move, while the quests stay held for 10002.
    for (const bool runs : {false, true}) {
        if (runs) WizardManager::Report(OnStoryEnd);
        Open("NewsPanel");
        Run("panels:ClosePanel('NewsPanel')");
        EXPECT_EQ(held(), std::tuple(false, false, true)) << "an interruption wakes the monsters";
    }
    learn(10001);
    // No guide is running, and 10002, which would give the quests back, is still to come. Skipping
    // now must not free them early.
    Guide().JumpWizard();
    EXPECT_EQ(held(), std::tuple(false, false, true));
    WizardManager::Report(OnStoryEnd);
    // This time 10002 itself is skipped. No later guide would give the quests back, so skipping
    // has to do it.
    Guide().JumpWizard();
    EXPECT_EQ(held(), std::tuple(false, false, false)) << "the one that would have given them back is done";

    begin();
    learn(10000);
    // A logout in the middle of the chain gives back everything, whatever later guides would have
    // done.
    Guide().InitAllWizard();
    EXPECT_EQ(held(), std::tuple(false, false, false));
}

// Both 10000 and the guide after it take the quests and give them back. Since a later guide gives
// them back too, a skipped 10000 might seem allowed to keep them; but it would have returned them
// itself, so they have to be free at once.
TEST_F(LessonTest, ASkippedGuideHoldsNothingThatItWouldHaveGivenBackItself) {
    const std::string pair =
        R"json(, "preActions": ["StopPlayerMissionAI(0)"], "exitActions": ["StopPlayerMissionAI(3)"])json";
    // The text closes the object of 10000 and begins that of 10002, which `Teach` then closes. The
    // later guide thus gets the same pair of actions.
    Teach(R"json({"finishCondition": "OnClickUI$Bag"})json",
          pair + R"json(, "nextID": 10002}, "10002": {"id": 10002, "type": 1)json" + pair);
    ASSERT_TRUE(Guide().Holds().IsHeld(WizardHolds::Quests));
    Guide().JumpWizard();
    EXPECT_FALSE(Guide().Holds().IsHeld(WizardHolds::Quests));
}

// It does nothing behind the player's back.

TEST_F(LessonTest, NothingOutlivesItsStep) {
    // The first step leaves two things behind when it ends early: a delay of 2 s and a search for
    // Item. If either went on, the guide would leave the second step or light the wrong button.
    Open("MainPanel");
    Teach(R"json({"preActions": ["DelayTimeWithingContent$2"], "wizard": ["ShowWizard(ui=BagPanel,Item)"],
              "finishCondition": "OnMonsterDie$1"},
             {"wizard": ["ShowWizard(ui=MainPanel,Bag;delay=99)"], "finishCondition": "NoCondition"},
             {"finishCondition": "OnClickUI$x"})json");
    WizardManager::Report(OnMonsterDie, 1);
    Open("BagPanel");
    // Longer than the delay of the first step, and far shorter than the 99 s after which the
    // second step would tap for the player.
    Wait(3);
    EXPECT_EQ(At(), 1);
    EXPECT_FALSE(IsLifted("BagPanel", "Item"));
    EXPECT_TRUE(IsLifted("MainPanel", "Bag"));
}

// Item is hidden, so the guide is still looking for it when it ends. Shown afterwards, Item must
// not get a mask, as there is no step left that a tap could end.
TEST_F(LessonTest, NothingOutlivesItsGuide) {
    Open("BagPanel");
    Button("BagPanel", "Item")->SetActive(false);
    Teach(R"json({"wizard": ["ShowWizard(ui=BagPanel,Item)"], "finishCondition": "OnMonsterDie$1"})json",
          R"(, "nextID": 0)"); // so it stays
    WizardManager::Report(OnMonsterDie, 1);
    Button("BagPanel", "Item")->SetActive(true);
    Wait(1);
    EXPECT_FALSE(IsMasked());
}

// `delay=1` lets the guide press the button itself after 1 s. The player is quicker here, and the
// step is still on because his click opened nothing; the guide must not press a second time.
TEST_F(LessonTest, AButtonIsTappedOnce) {
    Open("MainPanel");
    Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag;delay=1)"], "finishCondition": "OnOpenUI$BagPanel"})json");
    Tap(Bag);
    Wait(3);
    EXPECT_EQ(Said(), "Bag()");
}

// The wait of 2 s before the guide presses the button must not run while a story covers the
// screen.
TEST_F(LessonTest, NothingIsTappedBehindAStory) {
    Open("MainPanel");
    Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag;delay=2)"], "finishCondition": "OnClickUI$MainPanel"})json");
    Wait(1);
    TellStory(99);
    Wait(12);
    EXPECT_EQ(Said(), "");
    Man::Story()->EndStory();
    // The 1 s from before the story doesn't count: the wait starts anew when the story ends, so
    // nothing has happened after 1.8 s and the button is pressed by 2.2 s. Had it gone on from
    // before, 1 s would have been enough.
    Wait(1.8f);
    EXPECT_EQ(Said(), "");
    Wait(0.4f);
    EXPECT_EQ(Said(), "Bag()");
    EXPECT_EQ(At(), -1);
}

// A loading screen covers the panels as a story does. Afterwards the guide has to show its mask
// again, as whatever was on the screen may have been reset.
TEST_F(LessonTest, NothingIsTappedWhileAMapLoadsAndThereItShowsAgain) {
    // The loading panel comes from a built-in bundle and not from the panel table, so the test
    // writes such a bundle and adds it before `ShowLoading`.
    Node* loading = Node::CreateTemplate("LoadingPanel");
    loading->Add<RectTransform>();
    loading->Add<LoadingPanel>();
    BundleWriter writer;
    writer.Add(*loading, "UI/Default/Panel/LoadingPanel");
    BuiltIn::Add(Bundle::Open(writer.Bytes()));
    Open("MainPanel");
    Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag;delay=2)"], "finishCondition": "OnClickUI$MainPanel"})json");
    panels->ShowLoading();
    Wait(4);
    // Stands for a mask that got lost during loading. It can be back below only if the guide has
    // sent its display once more.
    Run("mask:SetActive(false)");
    panels->Loading()->Hide();
    Wait(1);
    EXPECT_TRUE(IsMasked());
    EXPECT_EQ(Said(), "");
    Wait(2);
    EXPECT_EQ(Said(), "Bag()");

    // A talk waits as well, but not for the time that the guide has stopped.
    AddToTable<ChatStoryConfig>(R"({"dataList": [{"id": 7, "sRoleStaticIDs": "5", "sChatTxt": 2, "sNextIDs": "-1"}]})");
    // The guide stops the time and waits for the end of a talk that is asked for during loading.
    // If the talk waited by the stopped time it would never begin, and the guide that holds the
    // time would never end.
    Teach(R"json({"wizard": ["ControlTimeContinue(0)"], "finishCondition": "OnDialogueEnd$7"})json");
    panels->ShowLoading();
    Man::Chat()->ShowRoleChatStory(7, 0, {});
    Wait(1);
    panels->Loading()->Hide();
    // The talk has begun by now, so the tap that leads it on can end it.
    Wait(0.2f);
    Man::Chat()->OnClickNextChat();
    EXPECT_EQ(At(), -1);
}

// The guide waits behind the story, and the story would wait for the time that the guide has
// stopped. So the story has to run in spite of that: 3 s of it are over within 4, and then the
// button is pressed after its own 2 s.
TEST_F(LessonTest, AStoryIsToldThoughAGuideHasStoppedTheTime) {
    Open("MainPanel");
    Teach(R"json({"wizard": ["ControlTimeContinue(0)", "ShowWizard(ui=MainPanel,Bag;delay=2)"],
                  "finishCondition": "OnClickUI$MainPanel"})json");
    TellStory(3);
    Wait(4);
    EXPECT_FALSE(Man::Story()->IsRuning());
    Wait(2);
    EXPECT_EQ(At(), -1);
}

// The first guide leaves the time stopped for the second to free. The second begins with the end
// of a story, so if the story stood still as well, nothing would ever set the time going again.
TEST_F(LessonTest, AStoryIsToldBetweenTheGuideThatStopsTheTimeAndTheOneThatFreesIt) {
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1,
                  "preActions": ["ControlTimeContinue(0)"]},
        "10001": {"id": 10001, "type": 1, "sceneTypeID": [0], "triggerID": ["OnStoryEnd"], "wizardID": 1,
                  "preActions": ["ControlTimeContinue(1)"]}},
      "mContent": {"1": [{"finishCondition": "OnClickUI$Bag"}]}})json");
    WizardManager::Report(OnStoryEnd);
    WizardManager::Report(OnClickUI, "Bag");
    Wait(0.1f);
    ASSERT_EQ(Time::Scale(), 0);
    TellStory(1);
    Wait(1.5f);
    EXPECT_FALSE(StoryManager::IsTelling());
    EXPECT_TRUE(Guide().IsOnWizard(10001));
}

// An effect has no mask, and flies over a mask that was there before it. A mask of the same step
// stays until a tap; one left over from an earlier step has to go when the effect comes, and
// taking it away must not take the effect along.
TEST_F(LessonTest, NoMaskStaysUnderAnEffect) {
    Open("MainPanel");
    const std::string effect = "ShowEffect(pos=1,2;effect=3)",
                      next = R"json(, {"finishCondition": "OnMonsterDie$1"})json";
    Teach(R"json({"wizard": ["ShowWizard(type=4)", ")json" + effect +
          R"json("], "finishCondition": "OnMonsterDie$1"})json" + next);
    WizardManager::Report(OnMonsterDie, 1);
    EXPECT_TRUE(IsMasked());
    Tap({100, 600});
    EXPECT_FALSE(IsMasked());
    // In a later step, whether its tap brings that or something else does.
    for (const char* end : {"OnClickScreen", "OnMonsterDie$1"}) {
        SCOPED_TRACE(end);
        Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": ")json" + std::string(end) +
              R"json("}, {"wizard": [")json" + effect + R"json("], "finishCondition": "OnMonsterDie$2"})json" + next);
        Hear({174});
        // The third letter tells the two conditions apart: `C` in `OnClickScreen`, `M` in
        // `OnMonsterDie`.
        end[2] == 'C' ? Tap(Bag) : WizardManager::Report(OnMonsterDie, 1);
        EXPECT_EQ(At(), 1);
        EXPECT_FALSE(IsMasked());
        const std::string shown = Said();
        // Looks at the last 174 event alone. It has to be the one that shows the effect; a later
        // one that hides would remove the effect together with the old mask.
        EXPECT_TRUE(shown.substr(shown.rfind("174(")).starts_with("174(true,7")) << shown;
        Wait(4);
        // No late 174 arrives either, such as one from the time that the tap has started.
        EXPECT_EQ(Said(), "") << "it stays";
    }
    // After the last step, where it stays.
    for (const char* shown : {"type=4", "type=4;blank=0", "ui=MainPanel,Bag"}) {
        SCOPED_TRACE(shown);
        // The effect is now an exit action of the last step, so no further step follows that could
        // clear the mask of this one.
        Teach(R"json({"wizard": ["ShowWizard()json" + std::string(shown) +
              R"json()"], "finishCondition": "OnMonsterDie$1", "exitActions": [")json" + effect + R"json("]})json");
        Hear({174});
        WizardManager::Report(OnMonsterDie, 1);
        EXPECT_EQ(At(), -1);
        Wait(4);
        EXPECT_FALSE(IsMasked());
        const std::string said = Said();
        EXPECT_TRUE(said.substr(said.rfind("174(")).starts_with("174(true,7")) << said;
    }
    // One that no guide shows is no reason to take the mask away.
    Teach(R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": "OnClickUI$MainPanel"})json");
    // Done directly and not by a guide. The mask belongs to a step that is still on, and it stays
    // until its button is tapped.
    WizardOperationBase(WizardOperationType::ShowEffect, "pos=1,2;effect=3").DoAction();
    EXPECT_TRUE(IsMasked());
    Tap(Bag);
    EXPECT_FALSE(IsMasked());
}

// An effect may point at an element that is about to appear, so an inactive button in an open
// panel will do. A panel that is hidden won't: the effect waits until it is shown again.
TEST_F(LessonTest, AnEffectFliesToWhatIsStillHiddenInAnOpenPanel) {
    Open("BagPanel");
    Button("BagPanel", "Item")->SetActive(false);
    Hear({174});
    const char* steps =
        R"json({"wizard": ["ShowEffect(ui=BagPanel,Item;effect=3)"], "finishCondition": "OnMonsterDie$1"})json";
    Teach(steps);
    // Kept to compare with the event that comes later, which must have the same arguments, place
    // included.
    const std::string shown = Said();
    EXPECT_NE(shown.find("174(true,7"), std::string::npos) << shown;
    Run("panels:HidePanel('BagPanel')"); // which only moves it away
    Teach(steps);
    // Empties the log of what starting the guide has caused, so that the next check sees only what
    // comes while the panel is hidden.
    Said();
    Wait(1);
    EXPECT_EQ(Said(), "");
    Run("panels:ActivePanel('BagPanel')");
    Wait(0.6f);
    EXPECT_EQ(Said(), shown);
}

// Three steps light the same button. The first one ends by its time and leaves nothing to react to
// taps; if it did, or if the third step took the tap of the second as its own, one tap would end
// two steps.
TEST_F(LessonTest, OneTapEndsOneStep) {
    Open("MainPanel");
    const std::string step =
        R"json("wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": "OnClickUI$MainPanel")json";
    Teach("{" + step + R"json(, "delayTime": 1, "exitActions": ["HideWizard"]}, {)json" + step + "}, {" + step + "}");
    Wait(1.2f);
    ASSERT_EQ(At(), 1);
    Tap(Bag);
    EXPECT_EQ(At(), 2);
}

// It opens what it promises.

TEST_F(LessonTest, ASkippedGuideOpensAllThatItWouldHave) {
    Open("MainPanel");
    Open("BagPanel");
    for (const char* name : {"Bag", "Quest"}) Button("MainPanel", name)->SetActive(false);
    Button("BagPanel", "Item")->SetActive(false);
    Hear({151});
    std::string heard;
    Man::Event().Register(EventDefine::MapCopy,
                          [&](EventDefine, const base::VariantList& param) { heard += param.front().Print(); });
    // The skip comes during the first step. Bag is unlocked by the second, Item by a third that
    // isn't meant for this player, and Quest at the end of the guide.
    Teach(R"json({"finishCondition": "OnClickUI$x"},
             {"preActions": ["UnlockUI(MainPanel,Bag,0,1)", "ChangeMainUI(small)"], "finishCondition": "OnClickUI$x"},
             {"preCondition": "[职业]=9", "wizard": ["UnlockUI(BagPanel,Item,0,1)"], "finishCondition": "OnClickUI$x"})json",
          R"json(, "exitActions": ["UnlockUI(MainPanel,Quest,0,1)", "SendEvent$MapCopy(5)", "ChangeMainUI(big)"])json");
    Run("Other.JumpWizard()");
    Step();
    for (const char* name : {"Bag", "Quest"}) EXPECT_TRUE(Button("MainPanel", name)->ActiveSelf()) << name;
    EXPECT_FALSE(Button("BagPanel", "Item")->ActiveSelf()) << "which is meant for others";
    EXPECT_EQ(heard, "5");
    // Event 151 would be heard here if `ChangeMainUI` had been carried out as well.
    EXPECT_EQ(Said(), "");
}

// The script skips the guide inside the guide's own first action. The start that is still under
// way must notice this and set up neither the step nor its wait of 1 s.
TEST_F(LessonTest, AGuideThatIsSkippedAsItBeginsWaitsForNothing) {
    Run("RegisterEvent(174, function() Other.JumpWizard() end)"); // for a player who wants none
    Begin(R"json({"mWizard": {
        "10000": {"id": 10000, "type": 1, "sceneTypeID": [0], "wizardID": 1, "triggerID": ["OnStoryEnd"], "commonTrigIDs": [20]},
        "20": {"id": 20, "type": 3, "sceneTypeID": [0], "wizardID": 2, "triggerID": ["OnClickScreen"]}},
      "mContent": {
        "1": [{"preActions": ["ShowTransparentLayer(1)"], "finishCondition": "OnClickUI$x", "delayTime": 1}],
        "2": [{"finishCondition": "OnClickUI$x"}]}})json");
    WizardManager::Report(OnStoryEnd);
    // Longer than `delayTime`. A leftover wait would end in a touch of the screen that never was,
    // and guide 20 begins with just such an event.
    Wait(2);
    EXPECT_TRUE(Guide().IsOnFinished(10000));
    EXPECT_FALSE(Guide().IsOnWizard(20)) << "nobody has touched the screen";
}

// Both actions wait for a panel that isn't there yet. The last number says whether the element is
// opened (1) or closed (0). When the panel comes after 9 s, both have to be carried out, not just
// the one asked for last.
TEST_F(LessonTest, AllElementsOfAPanelOpenWithIt) {
    Begin("{}");
    for (const char* param : {"MainPanel,Bag,0,0", "MainPanel,Quest,0,0"})
        WizardOperationBase(WizardOperationType::UnlockUI, param).DoAction();
    Wait(9);
    Open("MainPanel");
    Wait(0.6f);
    for (const char* name : {"Bag", "Quest"}) EXPECT_FALSE(Button("MainPanel", name)->ActiveSelf()) << name;
}

// The search for a panel has to find it while the time is stopped, and to last longer then: 15 s
// go by with the time standing, against 9 s with the time running.
TEST_F(LessonTest, AnElementOpensWithItsPanelAlsoWhileTheTimeStands) {
    Begin("{}");
    WizardOperationBase(WizardOperationType::ControlTimeContinue, "0").DoAction();
    WizardOperationBase(WizardOperationType::UnlockUI, "MainPanel,Bag,0,0").DoAction();
    Wait(15); // a player who hesitates uses up no looks
    Open("MainPanel");
    Wait(0.6f);
    EXPECT_FALSE(Button("MainPanel", "Bag")->ActiveSelf());
    WizardOperationBase(WizardOperationType::ControlTimeContinue, "1").DoAction();
    WizardOperationBase(WizardOperationType::UnlockUI, "BagPanel,Item,0,0").DoAction();
    Wait(9);
    Open("BagPanel");
    Wait(0.6f);
    EXPECT_FALSE(Button("BagPanel", "Item")->ActiveSelf());
}

// The button belongs to guide 10000, which isn't done, so it starts out locked. What an `UnlockUI`
// action says comes first from then on, in both directions.
TEST_F(LessonTest, AButtonStaysClickableUntilAGuideLocksIt) {
    Open("MainPanel");
    Begin(R"json({"mWizard": {"10000": {"id": 10000, "type": 1}}, "mParams": {"MainPanel_Bag": "10000"},
              "mType": {"MainPanel_Bag": "2"}, "mPanelTypeList": {"MainPanel": ["Bag"]}})json");
    const auto isClickable = [&] {
        // 500 is the `SystemID` of MainPanel in the table of the fixture. The call works out anew
        // which of its buttons can be used.
        Run("Other.SetUIUnlock(500)");
        return Button("MainPanel", "Bag")->Get<Selectable>()->interactable;
    };
    EXPECT_FALSE(isClickable());
    WizardOperationBase(WizardOperationType::UnlockUI, "MainPanel,Bag,0,1").DoAction();
    EXPECT_TRUE(isClickable());
    WizardOperationBase(WizardOperationType::UnlockUI, "MainPanel,Bag,0,0").DoAction();
    EXPECT_FALSE(isClickable());
}

// Guides measure their waits apart from the game time, or one that stops it could never go on. The
// first step is over at 1 s, the second presses its button 2 s later: not yet at 2.9 s, done by
// 3.2 s.
TEST_F(LessonTest, AGuideDoesNotWaitForTheTimeThatItHasStopped) {
    Open("MainPanel");
    Teach(R"json({"wizard": ["ControlTimeContinue(0)", "ShowWizard(type=4)"], "finishCondition": "0", "delayTime": 1},
                 {"wizard": ["ShowWizard(ui=MainPanel,Bag;delay=2)"], "finishCondition": "OnClickUI$MainPanel"})json");
    Wait(1.1f);
    EXPECT_EQ(At(), 1);
    Wait(1.8f);
    EXPECT_EQ(At(), 1);
    Wait(0.3f);
    EXPECT_EQ(At(), -1);
    EXPECT_EQ(Said(), "Bag()");

    // The search for an element must go on with the time stopped as well.
    Teach(R"json({"wizard": ["ControlTimeContinue(0)", "ShowEffect(ui=BagPanel,Item;effect=3)"],
                  "finishCondition": "OnClickUI$x"})json");
    Hear({174});
    Open("BagPanel");
    Wait(0.6f);
    EXPECT_NE(Said(), "");

    // Nor does a narrator, who may have begun before that; but he waits for all others.
    AddToTable<ChatStoryConfig>(
        R"({"dataList": [{"id": 7, "sRoleStaticIDs": "-1", "sChatTxt": 2, "fDuration": 2, "fNextIDTime": -1, "sNextIDs": "-1"}]})");
    // The narrator speaks for 2 s. If a guide has stopped the time he goes on at normal speed: not
    // done at 1.9 s, done at 2.2 s. At half speed he slows down with the rest: 0.1 s before the
    // guide and 4.1 s at half make 2.15 s, so he is done only after the last wait.
    for (const char* scale : {"0", "0.5"}) {
        Man::Chat()->ShowChatStory(7, 0);
        Wait(0.1f);
        Teach(R"json({"wizard": ["ControlTimeContinue()json" + std::string(scale) +
              R"json()"], "finishCondition": "OnDialogueEnd$7"})json");
        Wait(1.8f);
        EXPECT_EQ(At(), 0);
        Wait(0.3f);
        // Both scales begin with '0', so the second character decides: the end of the text means a
        // stopped time.
        EXPECT_EQ(At(), *scale == '0' && scale[1] == 0 ? -1 : 0);
        Wait(2);
        EXPECT_EQ(At(), -1);
    }
    Man::Chat()->ShowChatStory(7, 0);
    Wait(0.1f);
    Teach(R"json({"finishCondition": "OnDialogueEnd$7"})json");
    // This time the time is stopped by someone else and not by a guide, and the narrator has to
    // wait for it.
    Time::SetScale(0);
    Wait(3);
    EXPECT_EQ(At(), 0);
    Time::SetScale(1);
    Wait(2.2f);
    EXPECT_EQ(At(), -1);
}

// A single frame of 60 s, as after a pause of the app, must not use up a wait. The three steps
// cover the press on behalf of the player, a timed step and a narrator, each lasting 2 s.
TEST_F(LessonTest, AGuideThatHasStoppedTheTimeWaitsForAPlayerWhoTakesACall) {
    AddToTable<ChatStoryConfig>(
        R"({"dataList": [{"id": 7, "sRoleStaticIDs": "-1", "sChatTxt": 2, "fDuration": 2, "fNextIDTime": -1, "sNextIDs": "-1"}]})");
    Open("MainPanel");
    for (const char* step :
         {R"json("ShowWizard(ui=MainPanel,Bag;delay=2)"], "finishCondition": "OnClickUI$MainPanel")json",
          R"json("ShowWizard(type=4)"], "finishCondition": "0", "delayTime": 2)json",
          R"json("ShowWizard(type=4)"], "finishCondition": "OnDialogueEnd$7")json"}) {
        SCOPED_TRACE(step);
        Teach(R"json({"wizard": ["ControlTimeContinue(0)", )json" + std::string(step) + "}");
        Man::Chat()->ShowChatStory(7, 0);
        Wait(0.5f);
        // One frame that lasts 60 s. Counted in full, it would end each of the three steps at
        // once.
        Step(1, 60);
        Wait(1);
        EXPECT_EQ(At(), 0);
        // Without the long frame 0.5 + 1 + 0.5 s have passed, which makes up the 2 s.
        Wait(0.5f);
        EXPECT_EQ(At(), -1);
    }
}

// The first hour.

constexpr const char* FirstHour = R"json({"mWizard": {
    "10000": {"id": 10000, "type": 1, "nextID": 10001, "sceneTypeID": [0], "triggerID": ["OnOpenUI$MainPanel"],
              "preActions": ["StopPlayerMissionAI(0)"], "wizardID": 1, "exitActions": ["StopPlayerMissionAI(3)"],
              "assistID": [40], "commonTrigIDs": [20]},
    "10001": {"id": 10001, "type": 1, "nextID": 21, "sceneTypeID": [0], "triggerID": ["OnMonsterBorn$5"], "wizardID": 2,
              "assistID": [41], "interruptCondition": ["LeaveScene$0"]},
    "10002": {"id": 10002, "type": 1},
    "20": {"id": 20, "type": 3, "nextID": 22, "sceneTypeID": [0], "triggerID": ["OnStoryEnd$3"], "wizardID": 3},
    "21": {"id": 21, "type": 3, "nextID": 10002, "sceneTypeID": [0], "triggerID": ["OnMissionEnd$7"], "wizardID": 4},
    "22": {"id": 22, "type": 3, "sceneTypeID": [0], "triggerID": ["OnStoryEnd$3"], "wizardID": 5},
    "40": {"id": 40, "type": 5, "sceneTypeID": [0], "triggerID": ["UsingJoystick"], "wizardID": 5},
    "41": {"id": 41, "type": 5, "sceneTypeID": [0], "triggerID": ["UsingJoystick"], "wizardID": 6}},
  "mContent": {
    "1": [{"wizard": ["ShowWizard(type=4;desc=1)"], "finishCondition": "0", "delayTime": 2},
          {"wizard": ["ShowWizard(ui=MainPanel,Bag)"], "finishCondition": "OnOpenUI$BagPanel"},
          {"wizard": ["ShowWizard(ui=BagPanel,Item,Wear)"], "finishCondition": "OnClickUI$Wear",
           "exitActions": ["UnlockUI(MainPanel,Quest,0,1)"]}],
    "2": [{"preActions": ["PauseAI(0)"], "wizard": ["ControlTimeContinue(0)", "ShowWizard(type=4;desc=2)"],
           "finishCondition": "OnClickScreen", "exitActions": ["ControlTimeContinue(1)"]},
          {"preActions": ["PauseAI(0)"], "wizard": ["ShowWizard(type=4;desc=3)"], "finishCondition": "0", "delayTime": 3,
           "exitActions": ["PauseAI(1)", "HideWizard"]},
          {"wizard": ["ControlTimeContinue(0)", "ShowWizard(ui=MainPanel,Quest,Quest)"], "finishCondition": "OnClickUI$Quest",
           "exitActions": ["ControlTimeContinue(1)"]},
          {"finishCondition": "OnMonsterDie$5"}],
    "3": [{"trigCondition": "OnOpenUI$BagPanel", "wizard": ["ShowWizard(ui=BagPanel,Item,Wear;highlight=3)"],
           "finishCondition": "OnClickUI$Wear", "delayTime": 12}],
    "4": [{"wizard": ["ShowWizard(ui=MainPanel,Quest,Quest;delay=5)"], "finishCondition": "OnClickUI$Quest"}],
    "5": [{"wizard": ["ControlTimeContinue(0.2)", "ShowTransparentLayer(1)"], "finishCondition": "OnClickScreen"}],
    "6": [{"wizard": ["ControlTimeContinue(0)", "PauseAI(0)", "ShowWizard(ui=BagPanel,Item)"],
           "finishCondition": "OnClickUI$BagPanel"}]}})json";

// A simulated player for the guides of `FirstHour`. Each public method is one way to behave and is
// called once per second; they are public because the list of test parameters takes their
// addresses from outside the class. They share `second_` with `Happens`, so that some things done
// in one second are undone in the next.
class FirstHourTest : public LessonTest {
public:
    // What the player does in each second.
    void DoesAsTold() {
        // Goes by what the guide has lit: Item and Quest by name, anything else is taken for Bag.
        // If nothing is lit he taps an empty place, which is enough to end a text.
        const Node* shown = Guide().Highlighted();
        Tap(!shown ? Nowhere : shown->Name() == "Item" ? Item : shown->Name() == "Quest" ? Quest : Bag);
    }
    void TapsElsewhere() { Tap(Nowhere); }
    // Hides the panel while something is lit, which may well be the button inside it. The guide
    // then has to look for it again or give up.
    void ClosesThePanel() {
        if (second_ % 4 == 0 && Guide().Highlighted()) Run("panels:HidePanel('BagPanel')");
        if (second_ % 4 == 3) Tap(Nowhere);
    }
    void Dies() {
        // Opens the breaking panel in seconds 4, 13, 22 and so on. `Happens` closes it one second
        // later, so each time a guide is interrupted for a second.
        if (second_ % 9 == 4) Run("show('NewsPanel')"); // whether he wants to come back to life
        DoesAsTold();
    }
    // Logs out and in again in seconds 7, 19, 31 and so on. What the game would have stored is
    // carried over by hand, everything else has to be built up anew.
    void ComesBack() {
        DoesAsTold();
        if (second_ % 12 != 7) return;
        // The progress names the last main guide that was done. The second line comes after the
        // first and replaces it when the current main guide is finished too.
        if (Guide().IsOnFinished(10000)) SetProgress(10000);
        if (Guide().MainWizard()->State() == WizardState::Finish) SetProgress(Guide().MainWizardID());
        auto& flags = session->Player().GetSetting().CommonFlag;
        // Remembers the finished trigger guides and assistants. All their ids in `FirstHour`, 20
        // to 41, lie within 10 to 49; main guides are covered by the progress.
        std::vector<int> done;
        for (int id = 10; id < 50; ++id)
            if (flags.Get(id)) done.push_back(id);
        auto& stages = Client::StageManager::Instance();
        stages.DoChangeStage(Client::STAGE_CHAR);
        Wait(1);
        // Checked before the reset below, since leaving the world alone has to free the time and
        // the screen.
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_FALSE(IsMasked());
        // The order counts: first the reset, then the stored flags, then the world, and at last
        // the start of the guides, which reads the flags to see what is already done.
        Guide().InitAllWizard();
        for (const int id : done) flags.Set(id, true);
        stages.DoChangeStage(Client::STAGE_WORLD);
        Guide().OnInitWizardData();
        Step(3);
    }

    // Picks one of the five ways anew each second, so that they meet in orders that no single way
    // would bring about. The method isn't in its own list, which would let it call itself.
    void DoesNowThisNowThat() {
        static constexpr void (FirstHourTest::*Ways[])() = {&FirstHourTest::DoesAsTold, &FirstHourTest::TapsElsewhere,
                                                            &FirstHourTest::ClosesThePanel, &FirstHourTest::Dies,
                                                            &FirstHourTest::ComesBack};
        (this->*Ways[chance_() / 7 % std::size(Ways)])();
    }

protected:
    /// What the world does meanwhile: its fights need the time and the monsters.
    void Happens() {
        // The events come in a fixed rhythm, whether a guide waits for them or not. One that comes
        // too early is lost and has to be waited for until its next turn.
        if (second_ % 5 == 1) WizardManager::Report(UsingJoystick);
        if (second_ % 5 == 2) WizardManager::Report(OnStoryEnd, 3);
        if (second_ % 5 == 3) WizardManager::Report(OnMonsterBorn, 5);
        // A monster can die only if the time runs and the monsters are awake. A guide that fails
        // to give either back would never reach the end of its `OnMonsterDie` step, and the test
        // would notice.
        if (second_ % 5 == 4 && Time::Scale() > 0 && !Man::AI().PauseAllAI) WizardManager::Report(OnMonsterDie, 5);
        if (second_ % 7 == 0) WizardManager::Report(OnMissionEnd, 7);
        if (second_ % 9 == 5) Run("panels:ClosePanel('NewsPanel')");
        if (second_ % 11 == 0) Run("show('BagPanel')"); // he looks into it now and then
    }
    // Guide 10000 needn't be asked for, as 10001 comes after it. A trigger guide that is still
    // running counts as not finished, even if its flag is already set.
    bool HasLearnedAll() const {
        const auto isDone = [](int id) { return Guide().IsOnFinished(id); };
        return isDone(10001) && isDone(20) && isDone(21) && isDone(22) && !Guide().TriggerWizard();
    }

    // Quest is at 640 - 200 = 440 and 360 - 200 = 160. No button of the panels lies at `Nowhere`.
    static constexpr Vec2 Quest{440, 160}, Nowhere{100, 600};
    int second_ = 0;
    // Depends on the seed alone, so a failing run can be repeated with the same one.
    std::minstd_rand chance_{static_cast<unsigned>(3 + Seed())};
};

// Joins steps at random into 60 guides and lets a careless player go through them. Whatever the
// order, each guide has to end within 150 s and leave no mask behind.
TEST_F(FirstHourTest, AnyStepsLeadOn) {
    static constexpr const char* Steps[] = {
        R"json({"wizard": ["ShowWizard(type=4)"], "finishCondition": "OnClickScreen"})json",
        R"json({"wizard": ["ShowWizard(type=4)"], "finishCondition": "0", "delayTime": 2})json",
        R"json({"wizard": ["ShowWizard(ui=MainPanel,Quest)"], "finishCondition": "OnClickUI$MainPanel"})json",
        R"json({"wizard": ["ShowWizard(ui=BagPanel,Item,Wear;highlight=3)"], "finishCondition": "OnClickUI$Wear"})json",
        R"json({"wizard": ["ShowWizard(ui=BagPanel,Gone;highlight=2)"], "finishCondition": "OnClickScreen"})json",
        R"json({"wizard": ["ShowWizard(ui=MainPanel,Bag;delay=3)"], "finishCondition": "OnOpenUI$BagPanel"})json",
        R"json({"preActions": ["ControlTimeContinue(0)"], "trigCondition": "OnStoryEnd", "wizard": ["ShowWizard(type=4)"],
                "finishCondition": "OnClickScreen", "exitActions": ["ControlTimeContinue(1)"]})json",
        R"json({"finishCondition": "OnMonsterDie$5"})json"};
    // A number from 0 to `count` - 1.
    const auto draw = [this](std::size_t count) { return chance_() / 7 % count; };
    Open("MainPanel");
    // Replaces the handler of the fixture, which merely says the name. Now a tap on Bag opens
    // BagPanel, as the step that waits for `OnOpenUI` needs.
    Run("UI.AddClick(panels:GetPanel('MainPanel'):GetButton('Bag'), function() show('BagPanel') end)");
    for (int lesson = 0; lesson < 60; ++lesson) {
        std::string steps = Steps[draw(std::size(Steps))];
        // One to four steps are added to the first, so a guide has two to five.
        for (std::size_t more = 1 + draw(4); more > 0; --more)
            steps += std::string(",\n") + Steps[draw(std::size(Steps))];
        // A failure then prints the steps that led to it.
        SCOPED_TRACE(steps);
        Teach(steps);
        // `At` gives -1 as soon as the guide is over. `second_` is the limit that keeps a stuck
        // guide from running for ever.
        for (second_ = 0; At() >= 0 && second_ < 150; ++second_) {
            // Three times out of four he does as he is told.
            draw(4) > 0 ? DoesAsTold() : TapsElsewhere();
            if (draw(3) == 0) WizardManager::Report(OnStoryEnd);
            if (!IsMasked()) WizardManager::Report(OnMonsterDie, 5); // else he couldn't fight
            // Now and then the panel goes away under the guide. This also lets a later tap on Bag
            // open it once more, which a step may be waiting for.
            if (draw(5) == 0) Run("panels:HidePanel('BagPanel')");
            Wait(1);
        }
        // Ends the test at the first guide that gets stuck, as the ones after it would tell
        // nothing new.
        ASSERT_EQ(At(), -1);
        EXPECT_FALSE(IsMasked());
    }
}

// The parameter is a name for the report and the way in which this player behaves.
class Learner : public FirstHourTest,
                public testing::WithParamInterface<std::pair<const char*, void (FirstHourTest::*)()>> {};

// Runs the guides of `FirstHour` with one kind of player until all is learned. However he behaves,
// he has to get through, and time, monsters and mask have to be free at the end.
TEST_P(Learner, ComesToTheEnd) {
    Client::StageManager::Instance().DoChangeStage(Client::STAGE_WORLD);
    Open("MainPanel");
    Run("UI.AddClick(panels:GetPanel('MainPanel'):GetButton('Bag'), function() show('BagPanel') end)");
    Begin(FirstHour);
    // The seconds begin at 1, as the count goes up before the first round, and end at 399. In each
    // of them the world comes first, then the player, then one second passes.
    while (!HasLearnedAll() && ++second_ < 400) {
        Happens();
        (this->*GetParam().second)();
        Wait(1);
    }
    // Tells on failure which main guide he is stuck at; the second number is the step of guide
    // 10000, or -1 if that isn't the one running.
    EXPECT_TRUE(HasLearnedAll()) << "he is at " << Guide().MainWizardID() << ", " << At();
    Wait(1);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(Man::AI().PauseAllAI);
    EXPECT_FALSE(IsMasked());
}

// Makes one test for each way to behave. The last function takes the name from the pair, so a
// report shows, for example, `ComesBack` instead of a number.
INSTANTIATE_TEST_SUITE_P(Who, Learner,
                         testing::Values(std::pair("DoesAsTold", &FirstHourTest::DoesAsTold),
                                         std::pair("TapsElsewhere", &FirstHourTest::TapsElsewhere),
                                         std::pair("ClosesThePanel", &FirstHourTest::ClosesThePanel),
                                         std::pair("Dies", &FirstHourTest::Dies),
                                         std::pair("ComesBack", &FirstHourTest::ComesBack),
                                         std::pair("DoesNowThisNowThat", &FirstHourTest::DoesNowThisNowThat)),
                         [](const auto& info) { return std::string(info.param.first); });

} // namespace
