#pragma once

#include "base/Math.h"
#include "world/motion/RoleAction.h"

namespace engine {
class Rigidbody;
}

/// Throws the ragdoll of the role and waits until it rests. Nothing is restored afterwards.
class RoleActionRagdollFly final : public RoleAction {
public:
    base::Vec3 Force;

    bool IsEffective() const override { return enable && rootRigibody; }
    void Init(Role& role) override;
    void Active() override;
    void Update() override;
    void Reset() override;

private:
    void Throw();
    void Follow(base::Vec3 position);

    struct Part {
        base::Ref<engine::Rigidbody> body;
        base::Vec3 place = {};
        bool hangsOnAnother = false;
    };
    std::vector<Part> bodies_; // the root too
    base::Ref<engine::Rigidbody> rootRigibody;
    base::Vec3 lastPos;
    float timeCount = 0, starAddForceTime = 0;
};

/// A death: the role falls, lies, and is done. It stays as the action has left it.
class RoleActionDie : public RoleAction {
public:
    void Reset() override;

protected:
    enum class STATE { ACT = 0, STAY = 1, END = 2 };

    STATE state = STATE::ACT;
    float timeCount = 0;
};

class RoleAnimationDie final : public RoleActionDie {
public:
    void Active() override;
    void Update() override;
};

class RoleRagdollDie final : public RoleActionDie {
public:
    ~RoleRagdollDie() override { Count(false); }

    /// How many run in the whole world.
    static int RagdollDieCount() { return running; }
    /// Whether there is room for one more.
    static bool CheckLimitDieCount() { return running < 5; }
    void SetForce(base::Vec3 force) { fly->Force = force; }

    bool IsEffective() const override { return enable && fly; }
    void Init(Role& role) override;
    void Active() override;
    void Update() override;
    void DeActive() override;

private:
    void Count(bool runs) { running += runs - std::exchange(isCounted, runs); }

    static inline int running = 0;
    RoleActionRagdollFly* fly = nullptr;
    bool isCounted = false;
};
