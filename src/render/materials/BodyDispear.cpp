/*
 * Unless the type is KEEP, each frame advances an optional action on the node and, once there is
 * none or it has finished, destroys the component and hands the node back.
 */
#include "render/materials/BodyDispear.h"

#include "common/framework/GameObjManeger.h"
#include "common/framework/Man.h"
#include "world/motion/PhysicsMoves.h"

BodyDispear::BodyDispear() { Wants(EachFrame); }
BodyDispear::~BodyDispear() = default;

void BodyDispear::Init() {
    destroyType = DESTROY_TYPE::MOVE_DOWN;
    destroyBev = GetDestroyBev(destroyType);
}

std::unique_ptr<TimeActionBase> BodyDispear::GetDestroyBev(DESTROY_TYPE type) const {
    constexpr float Depth = 3, Speed = 2;
    if (type != DESTROY_TYPE::MOVE_DOWN) return nullptr;
    auto sinking = std::make_unique<TransMoveTarget>();
    // A node at height 1 heads for height -2.
    sinking->SetValue(GetNode(), GetNode()->Position() - base::Vec3::Up * Depth, Speed);
    return sinking;
}

void BodyDispear::OnFrame() {
    if (destroyType == DESTROY_TYPE::KEEP) return;
    if (destroyBev) destroyBev->Update();
    if (!destroyBev || destroyBev->IsFinished()) DestroyMe();
}

void BodyDispear::DestroyMe() {
    // Fetched first, because the component that knows the node is destroyed before the node goes
    // back.
    base::Ref<engine::Node> go = GetNode();
    engine::Destroy(this);
    base::Deref(Man::GameObj()).DestroyGO(go);
}
