/*
 * Puts the client's cameras, canvas and fixed panels into the program as built-in content, without
 * asset files. AddUiTemplates builds the node trees in memory, using MakePanel for the panels,
 * writes them all into one bundle and opens that bundle from its bytes. Node names become part of
 * the bundle paths, so renaming a template also moves it.
 */
#pragma once

#include "engine/assets/Bundle.h"
#include "engine/assets/BundleWriter.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/render/Camera.h"
#include "ui/Register.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/WaitingPanel.h"

#include <initializer_list>

/// A template for a panel with such buttons and texts.
inline engine::Node* MakePanel(const std::string& name, std::initializer_list<const char*> buttons,
                               std::initializer_list<const char*> texts = {}) {
    // Buttons come first among the children and texts after them, each named by its string and
    // left without a layout of its own.
    engine::Node* panel = engine::Node::CreateTemplate(name);
    panel->Add<engine::RectTransform>();
    for (const char* button : buttons) engine::Node::Create(button, panel)->Add<engine::Button>();
    for (const char* text : texts) engine::Node::Create(text, panel)->Add<engine::Text>();
    return panel;
}

/// Builds the cameras, the canvas with its layers and the fixed panels into the program.
inline void AddUiTemplates() {
    using engine::Node;
    RegisterUi();
    Node* canvas = Node::CreateTemplate("Canvas");
    canvas->Add<engine::RectTransform>()->SetSizeDelta({1280, 720});
    canvas->Add<engine::Canvas>()->mode = engine::CanvasMode::Camera;
    auto* scaler = canvas->Add<engine::CanvasScaler>();
    scaler->mode = engine::CanvasScaler::Mode::ScaleWithScreenSize;
    scaler->screenMatchMode = engine::CanvasScaler::Match::Expand;
    scaler->referenceResolution = {1280, 720};
    canvas->Add<engine::GraphicRaycaster>();
    for (const char* layer : {"BottomUI", "MiddleUI", "TopUI", "DialogUI", "StoryUI", "LoadingUI"})
        Node::Create(layer, canvas)->Add<engine::RectTransform>();
    // The camera is a child of the canvas, so worldCamera can only be set once both exist. Its
    // size 360 is half of the reference height: 720 / 2.
    auto* camera = Node::Create("UICamera", canvas)->Add<engine::Camera>();
    camera->GetNode()->SetLocalPosition({0, 0, -1000});
    camera->orthographic = true;
    camera->orthographicSize = 360;
    canvas->Get<engine::Canvas>()->worldCamera = camera;
    Node* world = Node::CreateTemplate("Camera");
    world->Add<engine::Camera>();
    Node* names = Node::CreateTemplate("3DCanvas");
    names->Add<engine::Canvas>()->mode = engine::CanvasMode::World;
    Node* loading = MakePanel("LoadingPanel", {}, {"InfoText", "ProgressText"});
    // MakePanel makes only buttons and texts, so the image is added by hand.
    Node::Create("ProgressBar", loading)->Add<engine::Image>();
    loading->Add<LoadingPanel>();
    Node* waiting = MakePanel("WaitingPanel", {});
    waiting->Add<WaitingPanel>();

    engine::BundleWriter writer;
    // The node name ends the path: "Camera/3DCanvas" here, "UI/Default/Panel/LoadingPanel" below.
    for (const Node* node : {canvas, world, names}) writer.Add(*node, "Camera/" + node->Name());
    for (const Node* panel : {loading, waiting}) writer.Add(*panel, "UI/Default/Panel/" + panel->Name());
    engine::BuiltIn::Add(engine::Bundle::Open(writer.Bytes()));
}
