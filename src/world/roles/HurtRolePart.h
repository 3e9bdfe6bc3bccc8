#pragma once

#include "world/battle/BattleTarget.h"

/// Stands on the hurt collider of a model, and answers for the role that wears it. Without one it counts as dead.
class HurtRolePart final : public BattleTarget {
public:
    void Init(Role& role, int index, engine::Collider* collider);
    /// The model has left its role.
    void Disconnect();
    int Index() const { return _index; }

    base::ObjectRef Owner() const override;
    Role* OwnerRole() const override { return _role.Get(); }
    engine::Collider* GetCollider() const override { return myCollider.Get(); }
    GroupType Group() const override;
    int SelectPriority() const override;
    void Hurt(HarmInfo& info) override;
    bool IsTargetAvailable() const override;
    bool IsBattleTarget() const override;
    bool IsDead() const override;
    float GetTargetRadius() const override;
    bool IsFriendly(const ITargetable& target) const override;
    bool IsStaticTarget() const override;

private:
    base::Ref<Role> _role;
    base::Ref<engine::Collider> myCollider;
    int _index = 0;
};
