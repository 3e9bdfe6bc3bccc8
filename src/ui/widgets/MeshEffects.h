#pragma once

#include "engine/canvas/CanvasGraphic.h"

/// Changes the mesh of the graphic beside it while it is enabled.
class MeshEffect : public engine::Component, public engine::MeshModifier {
protected:
    MeshEffect() = default;
    void OnEnabled() override { Redraw(); }
    void OnDisabled() override { Redraw(); }
    void Redraw();
};

/// Moves each letter of a text further to the right than the one before.
class TextSpacing final : public MeshEffect {
public:
    float Spacing() const { return _textSpacing; }
    void SetSpacing(float spacing);
    void ModifyMesh(engine::UiMesh& mesh) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("_textSpacing", _textSpacing);
    }

private:
    float _textSpacing = 1;
};

namespace QV {

/// Tints a graphic from one colour at its top to another at its bottom.
class Gradient final : public MeshEffect {
public:
    base::Color TopColor() const { return topColor; }
    base::Color BottomColor() const { return bottomColor; }
    void SetColors(base::Color top, base::Color bottom);
    void ModifyMesh(engine::UiMesh& mesh) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("topColor", topColor);
        v("bottomColor", bottomColor);
    }

private:
    base::Color topColor{1, 1, 1, 1}, bottomColor{0, 0, 0, 1};
};

} // namespace QV
