#pragma once

#include "common/nodes/TransformObject.h"
#include "engine/core/Component.h"
#include "world/targeting/ITargetable.h"

/// Makes a node of the scene a target. By itself it stands on the player's side and takes no harm.
class BattleTarget : public engine::Component, public ITargetable {
public:
    base::Life Life() const final { return Component::Life(); }
    /// Lets the queries for targets find it.
    void Regist();
    void RemoveRegist();

    std::uint64_t TargetID() const override { return 0; }
    int TargetType() const override { return -1; }
    base::ObjectRef Owner() const override { return base::ObjectRef(const_cast<BattleTarget*>(this)); }
    base::Vec3 Position() const override { return base::Deref(GetFeetTrans()).Position(); }
    void SetPosition(base::Vec3 position) override { base::Deref(GetFeetTrans()).SetPosition(position); }
    float GetTargetRadius() const override { return 0; }
    TransformObject* GetTargetTrans() const override { return targetTrans.Get(); }
    TransformObject* GetFeetTrans() const override { return feetTrans.Get(); }
    bool IsTargetAvailable() const override { return true; }
    bool IsBattleTarget() const override { return true; }
    engine::Collider* GetCollider() const override { return nullptr; }
    bool IsStaticTarget() const override { return false; }
    int SelectPriority() const override { return 1; }
    bool IsFriendly(const ITargetable&) const override { return false; }
    GroupType Group() const override { return GroupType::Player; }
    void Hurt(HarmInfo&) override {}
    bool IsDead() const override { return false; }

    // Whoever sets it up keeps these.
    base::Ref<TransformObject> feetTrans, targetTrans;
};
