#pragma once

#include "engine/canvas/CanvasGraphic.h"

/// A graphic that shows nothing.
class URaycast final : public engine::Graphic {
    void PopulateMesh(engine::UiMesh& mesh) override { mesh.Clear(); }
};
