#pragma once

#include "engine/Bundle.h"
#include "engine/BundleWriter.h"
#include "engine/Canvas.h"
#include "engine/Widgets.h"
#include "ui/Register.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/WaitingPanel.h"

#include <initializer_list>

/// The canvas of the client with its layers, in the present scene.
inline engine::Node* MakeCanvas() {
    RegisterUi();
    engine::Node* canvas = engine::Node::Create("Canvas");
    canvas->Add<engine::Canvas>();
    for (const char* layer : {"BottomUI", "MiddleUI", "TopUI", "DialogUI", "StoryUI", "LoadingUI"})
        engine::Node::Create(layer, canvas)->Add<engine::RectTransform>();
    return canvas;
}

/// A template for a panel with such buttons and texts.
inline engine::Node* MakePanel(const std::string& name, std::initializer_list<const char*> buttons,
                               std::initializer_list<const char*> texts = {}) {
    engine::Node* panel = engine::Node::CreateTemplate(name);
    panel->Add<engine::RectTransform>();
    for (const char* button : buttons) engine::Node::Create(button, panel)->Add<engine::Button>();
    for (const char* text : texts) engine::Node::Create(text, panel)->Add<engine::Text>();
    return panel;
}

/// Builds the fixed panels into the program.
inline void AddFixedPanels() {
    RegisterUi();
    engine::Node* loading = MakePanel("LoadingPanel", {}, {"InfoText", "ProgressText"});
    engine::Node::Create("ProgressBar", loading)->Add<engine::Image>();
    loading->Add<LoadingPanel>();
    engine::Node* waiting = MakePanel("WaitingPanel", {});
    waiting->Add<WaitingPanel>();
    engine::BundleWriter writer;
    for (const engine::Node* panel : {loading, waiting}) writer.Add(*panel, "UI/Default/Panel/" + panel->Name());
    engine::BuiltIn::Add(engine::Bundle::Open(writer.Bytes()));
}
