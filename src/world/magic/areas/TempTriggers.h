#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "world/roles/HarmInfo.h"
#include "world/scene/Visitors.h"
#include "world/targeting/ITargetable.h"

// Components that give a node a trigger with a simple effect on roles. Whoever attaches one fills it in.

namespace engine {
class Rigidbody;
}
class EffectBase;
class EffectObject;

/// Makes its own trigger and has a time to live. Its node stays afterwards.
class TempLifeTrigger : public Com::Base::BaseKemoBehaviour {
public:
    TempLifeTrigger() { Wants(EachFrame); }

    base::Ref<ITargetable> owner;
    float lifeTime = 0, timeCount = 0;
    bool lifeEnd = false;

protected:
    void OnFirstFrame() override;
    /// True in the frame in which its time is up.
    bool Age();
    void CloseTrigger();

    base::Ref<engine::Rigidbody> _rigidBody;
};

/// Flies straight on, and hurts each role that it enters and that is no friend of its owner.
class TempBullet final : public TempLifeTrigger {
public:
    base::Ref<EffectObject> effect; // dies when its time is up
    HarmInfo::Ptr info;
    float speed = 0, addSpeed = 0;

private:
    void OnFrame() override;
    void OnTriggerEnter(engine::Collider& other) override;
};

/// Hands the living roles inside to a callback: in its first frame, and then every so many seconds.
class TempRoleFrequencyAra final : public TempLifeTrigger {
public:
    base::Ref<EffectObject> effect;
    base::Delegate<void(Role&)> OnHandleRole;
    float frequency = 0;

private:
    void OnFrame() override;
    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;

    std::vector<base::Ref<Role>> stayRole;
    float handleTimeCount = 0;
    bool isDue = true;
};

/// Tells who comes and who goes; at its end all go. Without a callback for that, each role comes only once.
class TempTargetArea final : public TempLifeTrigger {
public:
    base::Ref<EffectBase> effect;
    base::Delegate<void(Role&)> OnEnterRole, OnExitRole;

private:
    void OnFrame() override;
    void OnTriggerEnter(engine::Collider& other) override;
    void OnTriggerExit(engine::Collider& other) override;

    std::vector<base::Ref<Role>> stayRole;
};

/// Hurts the roles of one group inside the trigger that its node has.
class TempHurtZone : public Com::Base::BaseKemoBehaviour {
public:
    TempHurtZone() { Wants(EachFrame); }

    GroupType group = GroupType::None;
    HarmInfo::Ptr harmInfo;

protected:
    struct Inside {
        base::Ref<Role> role;
        std::optional<float> lastHurt;
        bool isUnseen = false; // the zone was hidden with him inside, and hasn't met him since
    };
    void Hurt(Role& role, base::Vec3 from) const;
    bool IsHere(const Inside& inside) const;

    std::vector<Inside> roleEnters; // also who has left

private:
    void OnTriggerEnter(engine::Collider& other) final;
    void OnTriggerExit(engine::Collider& other) final { visitors_.Exit(other); }
    void OnDisabled() final;

    Visitors visitors_;
};

/// Each of them at once, and then every so many seconds.
class TempIntervalHurt final : public TempHurtZone {
public:
    float interval = 0;
    bool isEnable = false;

private:
    void OnFrame() override;
};

/// Once, at a time of the game's clock.
class TempTimepointHurt final : public TempHurtZone {
public:
    float fHurtTime = 0;
    bool hurted = false;

private:
    void OnFrame() override;
};
