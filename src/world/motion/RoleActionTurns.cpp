/*
 * Both actions take the role's node in Init and pass a fresh direction to the turner in each
 * update, so a moving target is followed and only a fixed direction can finish them.
 */
#include "world/motion/RoleActionTurns.h"

#include "world/roles/Role.h"

void RoleActionRotate::Init(Role& role) {
    RoleAction::Init(role);
    rotate.trans = role.GetTrans();
    rotate.rotateSpeed = 15;
}

void RoleActionRotate::Update() {
    rotate.dirction = targetTrans ? targetTrans->Position() - _role->Position() : dirction;
    rotate.Update();
    if (targetTrans)
        rotate.Reset();
    else
        isFinished = rotate.IsFinished();
}

void RoleActionSpeedRotate::Init(Role& role) {
    RoleAction::Init(role);
    rotate.trans = role.GetTrans();
}

void RoleActionSpeedRotate::Update() {
    rotate.dirction = targetTrans ? targetTrans->Position() - _role->Position() : dirction;
    // A turner that has finished does nothing until it is reset, and the target may move on.
    if (targetTrans) rotate.Reset();
    rotate.Update();
    if (!targetTrans) isFinished = rotate.IsFinished() || !rotate.IsEffective();
}
