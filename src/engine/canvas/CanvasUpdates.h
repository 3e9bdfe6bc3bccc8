#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGraphic.h"

#include <vector>

namespace engine {

/// What has to be brought up to date on the canvases. For the sources of the canvas only.
class CanvasUpdates {
public:
    static CanvasUpdates& Get();
    CanvasUpdates();

    void Update();

    std::vector<Canvas*> canvases;  // the enabled ones
    std::vector<Graphic*> graphics; // the same, in no order
    std::vector<Ref<Graphic>> dirty;
    std::vector<Ref<Graphic>> fading;
    std::vector<Ref<Node>> layouts;  // the topmost nodes of those that have to be laid out
    const Node* layingOut = nullptr; // what changes in it meanwhile is its own doing
    const Node* early = nullptr;     // what was destroyed below it has no room any more

private:
    void EachFrame();
    std::vector<Ref<Node>> nowLayouts_;
    std::vector<Ref<Graphic>> nowDirty_;
    bool updating_ = false;
};

} // namespace engine
