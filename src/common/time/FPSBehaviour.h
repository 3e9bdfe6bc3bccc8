#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "common/objects/Singleton.h"
#include "engine/canvas/CanvasText.h"
#include "engine/core/Routine.h"

/// A small window over everything that shows the frame rate, coloured by how good it is. A finger can drag it.
class FPSBehaviour : public Com::Base::BaseKemoBehaviour, public engine::PointerHandler {
public:
    FPSBehaviour();

    base::Rect startRect; // pixels from the upper left corner of the screen
    bool updateColor = true;
    bool allowDrag = true;
    float frequency = 0.5f; // seconds of game time between two readings

    bool Handles(engine::PointerKind kind) const override { return allowDrag && kind == engine::PointerKind::Drag; }
    void OnPointer(engine::PointerKind kind, engine::PointerEventData& data) override;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    engine::Routine Evaluate();
    void MakeWindow();
    void PlaceWindow();

    float accum = 0; // of the rates of all frames since the last reading
    int frames = 0;
    base::Ref<engine::RectTransform> window_;
    base::Ref<engine::Text> label_;
};

namespace Engine {

/// What a pixel is of the screen's width and height.
class EngineValue : public Common::Singleton<EngineValue> {
public:
    EngineValue() { CalculateScreenSize(); }
    void Init() { CalculateScreenSize(); }
    void CalculateScreenSize();
    float ScreenWidthScale() const { return screenWidthScale; }
    float ScreenHeightScale() const { return screenHeightScale; }

private:
    float screenWidthScale, screenHeightScale;
};

} // namespace Engine
