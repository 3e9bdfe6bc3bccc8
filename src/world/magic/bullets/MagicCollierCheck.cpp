/*
 * Lends a node a collider and a body for a flight and passes their contacts on as walls or
 * targets. Creat first undoes an earlier loan, then notes the node's state in found_ and changes
 * it; Restore puts that state back. Handlers must be set after Creat, which clears them.
 */
#include "world/magic/bullets/MagicCollierCheck.h"

#include "engine/core/Layers.h"
#include "world/roles/FightTools.h"

using namespace engine;

MagicCollierCheck* MagicCollierCheck::Creat(Node& node, bool isTrigger, bool checkWall, bool checkTarget,
                                            bool resetRadius, float radius) {
    MagicCollierCheck& check = *node.GetOrAdd<MagicCollierCheck>();
    // Has to come before the state is read, or the changes of the last loan would be noted as the
    // node's own.
    check.Restore();
    Collider* collider = node.Get<Collider>();
    Rigidbody* body = node.Get<Rigidbody>();
    Found found{
        .layer = node.Layer(), .hadCollider = collider && collider->IsEnabled(), .hadBody = body && body->IsEnabled()};

    // Without checkTarget the layer is Default, whatever checkWall says.
    const Layer layer = !checkTarget ? Layer::Default : checkWall ? Layer::TargetWallArea : Layer::TargetArea;
    node.SetLayer(static_cast<int>(layer));
    if (!collider) collider = node.Add<SphereCollider>();
    if (auto* sphere = dynamic_cast<SphereCollider*>(collider)) {
        found.radius = sphere->Radius();
        // The radius is meant in world units and the sphere scales with its node: 0.5 at scale 2
        // becomes 0.25. A scale of 0 can't be divided by and leaves the sphere as it is.
        if (resetRadius && node.LocalScale().x != 0) sphere->SetRadius(radius / node.LocalScale().x);
    }
    found.isTrigger = collider->IsTrigger();
    collider->SetTrigger(isTrigger);
    collider->SetEnabled(true);
    // A body that was there keeps its own gravity setting.
    if (!body) (body = node.Add<Rigidbody>())->SetUseGravity(false);
    body->SetEnabled(true);

    check.found_ = found;
    check.colliderCom = collider;
    check.rigidBodyCom = body;
    return &check;
}

void MagicCollierCheck::ClearHandle() {
    OnHitWall = nullptr;
    OnHitTargetEnter = OnHitTargetExit = nullptr;
}

// What it has added stays switched off, to serve again.
void MagicCollierCheck::Restore() {
    ClearHandle();
    // Taking the record out makes a second call harmless to changes made since.
    const auto found = std::exchange(found_, std::nullopt);
    if (!found || !colliderCom || !rigidBodyCom) return;
    rigidBodyCom->SetEnabled(found->hadBody);
    colliderCom->SetEnabled(found->hadCollider);
    colliderCom->SetTrigger(found->isTrigger);
    if (const auto sphere = base::DynamicCast<SphereCollider>(colliderCom)) sphere->SetRadius(found->radius);
    GetNode()->SetLayer(found->layer);
}

void MagicCollierCheck::Enter(Collider& other, Vec3 point, Vec3 normal) {
    // Without a wall handler, ground goes through the target lookup like anything else.
    if (OnHitWall && other.GetNode()->Layer() == static_cast<int>(Layer::Ground))
        return OnHitWall(other, point, normal);
    if (ITargetable* target = FightTools::GetTargetFromCollider(&other)) OnHitTargetEnter(*target, point, normal);
}

void MagicCollierCheck::Exit(Collider& other, Vec3 point, Vec3 normal) {
    if (ITargetable* target = FightTools::GetTargetFromCollider(&other)) OnHitTargetExit(*target, point, normal);
}
