/*
 * Rewrites the vertices of a graphic, moving letters apart or tinting them by height. Setters only
 * store values and mark the graphic dirty; the change shows when ModifyMesh runs on its mesh.
 */
#include "ui/widgets/MeshEffects.h"

#include "engine/core/Node.h"

#include <limits>

using namespace engine;

void MeshEffect::Redraw() {
    if (auto* graphic = GetNode()->Get<Graphic>()) graphic->SetVerticesDirty();
}

void TextSpacing::SetSpacing(float spacing) {
    _textSpacing = spacing;
    Redraw();
}

// Four vertices make a letter: at a spacing of 2, vertices 0 to 3 stay, 4 to 7 move by 2, 8 to 11
// by 4.
void TextSpacing::ModifyMesh(UiMesh& mesh) {
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i)
        mesh.vertices[i].position.x += _textSpacing * static_cast<float>(i / 4);
}

void QV::Gradient::SetColors(base::Color top, base::Color bottom) {
    topColor = top;
    bottomColor = bottom;
    Redraw();
}

void QV::Gradient::ModifyMesh(UiMesh& mesh) {
    float low = std::numeric_limits<float>::max(), high = -low;
    for (const UiVertex& vertex : mesh.vertices) {
        low = std::min(low, vertex.position.y);
        high = std::max(high, vertex.position.y);
    }
    for (UiVertex& vertex : mesh.vertices) {
        // A mesh without height takes the top colour, which avoids dividing by zero.
        const base::Color by = Lerp(bottomColor, topColor, high > low ? (vertex.position.y - low) / (high - low) : 1);
        const base::Color own = vertex.color;
        vertex.color = {own.r * by.r, own.g * by.g, own.b * by.b, own.a * by.a};
    }
}
