/*
 * Checks that Lua scripts can drive nodes and widgets of the engine and that the C++ side sees the
 * outcome. Each test builds a small canvas in C++, defines a Lua function Use through RunText,
 * calls it with the node and then compares what it returned with what the widgets report. The
 * script state lives in an inner block, so that it is destroyed before the statics are reset.
 */
#include "api/Register.h"
#include "base/Statics.h"
#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Frame.h"
#include "script/binding/State.h"

using namespace engine;

/// What a script sets on a widget has to show, and others have to hear of it.
TEST(EngineScripts, SetWhatWidgetsShowAndTell) {
    {
        script::State state;
        RegisterEngineScripts(state);
        Node* canvas = Node::Create("canvas");
        canvas->Add<Canvas>();
        Node* node = DefaultControls::Slider();
        node->SetParent(canvas, false);
        auto* slider = node->Get<Slider>();
        float told = 0;
        slider->onValueChanged.Add([&](float value) { told = value; });

        // Size and place are read into a local, changed and assigned back whole. Once both anchors
        // are equal, the size is sizeDelta itself and no longer depends on the parent. maxValue
        // goes up to 8 before value becomes 6, so that 6 lies within the range; the fill then
        // covers 6/8 of the 320 wide slider, which is 240.
        state.RunText("function Use(node)\n"
                      "  local rect = node:GetComponent('RectTransform')\n"
                      "  local size = rect.sizeDelta\n"
                      "  size.x = size.x * 2\n"
                      "  rect.sizeDelta = size\n"
                      "  rect.anchorMin = rect.anchorMax\n"
                      "  local place = rect.position\n"
                      "  place.x = place.x + 5\n"
                      "  rect.position = place\n"
                      "  assert(node.position.x == place.x and rect.parent == node.parent)\n"
                      "  assert(rect:Find('Fill Area') == rect:GetChild(1) and rect:GetSiblingIndex() == 0)\n"
                      "  local slider = node:GetComponent('Slider')\n"
                      "  slider.maxValue = 8\n"
                      "  slider.value = 6\n"
                      "  slider.enabled = false\n"
                      "  return slider.fillRect.rect.width\n"
                      "end");
        const float width = state.GetFunction("Use").Call<float>(node);
        EXPECT_EQ(told, 6);
        EXPECT_EQ(node->GetRect()->Size().x, 320);
        EXPECT_EQ(width, 240);
        EXPECT_FALSE(slider->IsActiveAndEnabled());
    }
    base::Statics::Reset();
}

TEST(EngineScripts, MoveNodesPlayTweensAndChangeDescribedParts) {
    {
        script::State state;
        RegisterEngineScripts(state);
        Node* canvas = Node::Create("canvas");
        canvas->Add<Canvas>();
        // Takes sibling index 0, so that the panel starts at 1 and SetSiblingIndex(0) in the
        // script really has to move it.
        Node::Create("first")->SetParent(canvas, false);
        Node* node = Node::Create("panel");
        node->SetParent(canvas, false);
        auto* text = node->Add<Text>();
        text->SetText("some words");
        auto* layout = node->Add<VerticalLayoutGroup>();
        auto* scroll = node->Add<ScrollRect>();
        scroll->velocity = {3, 4};
        auto* tween = node->Add<TweenScale>();
        tween->from = Vec3::One;
        tween->to = Vec3::One * 3;
        // Switched off here, so that reaching the scale of 3 depends on the script starting the
        // tween.
        tween->SetEnabled(false);
        node->Add<Button>();

        // padding.left and style.fontSize are set through a nested object that is not assigned
        // back, so these writes have to reach the component itself. The width is taken before the
        // font grows, for the comparison at the end.
        state.RunText(R"(
            function Use(node)
                local angles = node.eulerAngles
                angles.y = 90
                node.eulerAngles, node.layer = angles, 5
                node:SetSiblingIndex(0)
                node:GetComponent('Button').onClick:AddListener(function() clicked = true end)
                node:GetComponent('VerticalLayoutGroup').padding.left = 7
                local scroll = node:GetComponent('ScrollRect')
                assert(scroll.velocity.y == 4)
                scroll:StopMovement()
                local tween = node:GetComponent('TweenScale')
                tween:ResetToBeginning()
                tween:PlayForward()
                local text = node:GetComponent('Text')
                local width = text.preferredWidth
                text.style.fontSize = text.fontSize * 2
                return width
            end)");
        const float narrow = state.GetFunction("Use").Call<float>(node);
        // The listener is a Lua closure that sets the global clicked, so it has to run while the
        // state is alive.
        node->Get<Button>()->onClick.Invoke();
        // Six steps of 0.25 make 1.5 in all, enough for the tween to arrive at its end.
        for (int i = 0; i < 6; ++i) Frame::Step(0.25f);

        EXPECT_NEAR(node->EulerAngles().y, 90, 0.01f);
        EXPECT_EQ(node->Layer(), 5);
        EXPECT_EQ(node->SiblingIndex(), 0);
        EXPECT_TRUE(state.RunText("return clicked == true").at(0).ToBool());
        EXPECT_EQ(layout->GetPadding().left, 7);
        EXPECT_EQ(scroll->velocity, Vec2());
        EXPECT_EQ(node->LocalScale(), Vec3::One * 3);
        EXPECT_GT(text->PreferredWidth(), narrow * 1.5f);
    }
    base::Statics::Reset();
}
