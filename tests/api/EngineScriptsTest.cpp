#include "api/Register.h"
#include "base/Statics.h"
#include "engine/canvas/DefaultControls.h"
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

        state.RunText("function Use(node)\n"
                      "  local rect = node:GetComponent('RectTransform')\n"
                      "  local size = rect.sizeDelta\n"
                      "  size.x = size.x * 2\n"
                      "  rect.sizeDelta = size\n"
                      "  rect.anchorMin = rect.anchorMax\n"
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
