/*
 * Keeps a position and angles with or without a scene node. Setters store the value and pass it on
 * to the node if there is one; a parent set early is applied once SetTrans brings the node.
 */
#include "common/nodes/TransformObject.h"

#include "logic/support/Debug.h"

void TransformObject::SetTrans(base::Ref<engine::Node> t) {
    trans = t;
    if (!trans) return ClientLogic::Debug::Log("transformobj init a null trans");
    SetPosition(trans->Position());
    SetEulerAngles(trans->EulerAngles());
    if (parent) trans->SetParent(parent.Get());
}

void TransformObject::SetParent(base::Ref<engine::Node> par) {
    parent = par;
    if (trans) trans->SetParent(parent.Get());
}

void TransformObject::SetChild(base::Ref<engine::Node> child) {
    if (trans) child->SetParent(trans.Get());
}

base::Vec3 TransformObject::Position() const {
    // Refreshes the stored value, so the last position read outlives the node.
    if (trans) lastPos = trans->Position();
    return lastPos;
}

void TransformObject::SetPosition(Vec3 value) {
    lastPos = value;
    if (trans) trans->SetPosition(value);
}

void TransformObject::SetEulerAngles(Vec3 value) {
    lastAngle = value;
    if (trans) trans->SetEulerAngles(value);
    lastRotation = base::Quat::Euler(value);
}
