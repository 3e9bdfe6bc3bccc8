/*
 * Measures the frame rate and shows it in a window that is built when first enabled and merely
 * hidden when disabled. OnFrame adds up the rates of single frames; the Evaluate routine averages
 * them at each reading, writes the label and starts the sum again. Dragging changes startRect,
 * from which the window is placed. The last function stands apart and computes the screen's pixel
 * scales.
 */
#include "common/time/FPSBehaviour.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"

#include <limits>

namespace {

constexpr base::Color White{1, 1, 1, 1}, Blue{0, 0, 1, 1}, Red{1, 0, 0, 1}, Yellow{1, 1, 0, 1};

} // namespace

// On a screen 1920 pixels wide the window reaches from x = 1740 to 1815.
FPSBehaviour::FPSBehaviour() : startRect{static_cast<float>(engine::Screen::Get().width) - 180, 20, 75, 50} {
    Wants(EachFrame);
}

void FPSBehaviour::OnFirstFrame() {
    if (!GetNode()->Parent()) GetNode()->KeepAcrossSceneLoads();
    StartRoutine(Evaluate());
}

void FPSBehaviour::OnFrame() {
    if (engine::Time::Delta() == 0) return; // the game stands still
    // The scale cancels the one in the game's delta: at scale 2 and a delta of 0.04, 2 / 0.04
    // gives the real rate of 50.
    accum += engine::Time::Scale() / engine::Time::Delta();
    ++frames;
}

engine::Routine FPSBehaviour::Evaluate() {
    while (true) {
        // No frame may have been counted yet, hence the 0. Fractions are cut: a sum of 89.7 over 3
        // frames is 29.9, which shows as 29 and in red.
        const int fps = frames ? static_cast<int>(accum / static_cast<float>(frames)) : 0;
        accum = 0;
        frames = 0;
        label_->SetText(std::to_string(fps) + " FPS");
        label_->SetColor(!updateColor ? White : fps >= 30 ? Blue : fps > 10 ? Red : Yellow);
        co_await engine::GameSeconds{frequency};
    }
}

// ---- the window

void FPSBehaviour::OnEnabled() {
    if (!window_) MakeWindow();
    window_->GetNode()->SetActive(true);
}

void FPSBehaviour::OnDisabled() {
    if (window_) window_->GetNode()->SetActive(false);
}

void FPSBehaviour::MakeWindow() {
    engine::Node* canvas = engine::Node::Create("FPS", GetNode());
    canvas->Add<engine::Canvas>()->sortingOrder = std::numeric_limits<std::int16_t>::max();
    canvas->Add<engine::GraphicRaycaster>();

    engine::Node* window = engine::Node::Create("Window", canvas);
    window_ = window->Add<engine::RectTransform>();
    window->Add<engine::Image>()->SetColor({0, 0, 0, 0.5f});
    PlaceWindow();

    engine::Node* label = engine::Node::Create("Label", window);
    auto* area = label->Add<engine::RectTransform>();
    area->SetAnchors({0, 0}, {1, 1});
    area->SetSizeDelta({});
    label_ = label->Add<engine::Text>();
    engine::TextStyle style;
    style.alignment = engine::TextAnchor::MiddleCenter;
    label_->SetStyle(style);
}

void FPSBehaviour::PlaceWindow() {
    window_->SetInset(0, startRect.x, startRect.width);
    window_->SetInset(1, startRect.y, startRect.height);
}

void FPSBehaviour::OnPointer(engine::PointerKind, engine::PointerEventData& data) {
    startRect.x += data.delta.x;
    // startRect.y grows downwards and delta.y upwards, so a drag of 5 up takes y from 20 to 15.
    startRect.y -= data.delta.y;
    PlaceWindow();
}

void Engine::EngineValue::CalculateScreenSize() {
    // With a width of 1920, 96 pixels times the scale give 0.05. The scales stay as they are until
    // the next call, even if the resolution changes.
    const engine::Screen& screen = engine::Screen::Get();
    screenWidthScale = 1 / static_cast<float>(screen.width);
    screenHeightScale = 1 / static_cast<float>(screen.height);
}
