/*
 * Turns a role toward a direction over several updates: StartRotate arms one turner, OnUpdate
 * advances it while enabled, and a body change hands it the role's new node.
 */
#include "world/body/RoleRotation.h"

#include "world/roles/Role.h"

void RoleRotation::StartRotate(base::Vec3 direction, float speed) {
    if (direction == base::Vec3::Zero) return;
    enable = true;
    smoothRotate.Reset();
    smoothRotate.dirction = direction;
    smoothRotate.rotateSpeed = speed;
}

bool RoleRotation::OnUpdate() {
    if (enable) smoothRotate.Update();
    return true;
}

void RoleRotation::OnRender(bool bIsRender) {
    SetUpdate(bIsRender);
    bIsRender ? OnBodyChanged() : StopRotate();
}

void RoleRotation::OnBodyChanged() { smoothRotate.trans = _Role->GetTrans(); }
