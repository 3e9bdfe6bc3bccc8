#pragma once

namespace engine {

/// A component with outlines for developers. It is asked for them in each frame for as long as Gizmos are recorded.
class GizmoDrawer {
public:
    virtual ~GizmoDrawer() = default;
    virtual void OnDrawGizmos() = 0;

    /// For the frame.
    static void DrawAll();
};

} // namespace engine
