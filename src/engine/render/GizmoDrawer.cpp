/*
 * Runs the hook of each drawer under its own guard, and looks for none while gizmos aren't
 * recorded.
 */
#include "engine/render/GizmoDrawer.h"

#include "engine/core/Node.h"
#include "engine/render/Graphics.h"

namespace engine {

void GizmoDrawer::DrawAll() {
    if (!Gizmos::Recorder()) return;
    for (GizmoDrawer* drawer : Node::FindAll<GizmoDrawer>()) base::Guard("gizmo hook", [=] { drawer->OnDrawGizmos(); });
}

} // namespace engine
