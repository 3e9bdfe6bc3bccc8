#pragma once

#include "common/framework/CSScriptBase.h"
#include "common/objects/ILifeObject.h"
#include "common/text/PropertyCollection.h"
#include "common/time/TimeActionBase.h"
#include "resources/tables/WithRow.h"
#include "world/magic/MagicEffect.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/roles/HarmInfo.h"
#include "world/targeting/ITargetable.h"

class MagicObject;

/// Whom a magic object has met. The list is good for the call only, and may hold null entries.
struct EventMagicObjHandleTarget {
    MagicObject* mo;
    base::Vec3 pos;
    int index; // which of its reports this is; each kind says
    const TargetList& targets;
};
using MagicObjectHandleTarget =
    base::Delegate<void(MagicObject& sender, const EventMagicObjHandleTarget& event, const base::VariantList& par)>;
using MagicObjectHandle = base::Delegate<void(MagicObject& sender, const base::VariantList& par)>;

/// Something short-lived that fights for its owner: a bullet, an area, a chain. Its creator sets it up right after the
/// manager has made it; it is born with the manager's next frame. It goes back to a pool after its end, so keep a Ref.
class MagicObject : public CSScriptBase, public ILocalTime, public ILifeObject, public Common::IPoolObject {
protected:
    using Vec3 = base::Vec3;

public:
    void LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) override;

    void SetOwner(base::ObjectRef owner) { _owner = std::move(owner); }
    void InitOwner(base::ObjectRef owner) { SetOwner(std::move(owner)); }
    /// Without this it touches nobody.
    void SetCheckValue(GroupType myGroup, CheckTargetType checkType) { _group = myGroup, _checkType = checkType; }
    /// The object deals copies of the record until it ends.
    virtual void SetHarmInfo(HarmInfo::Ptr info);
    /// For kinds that aim. The target may be null.
    virtual void SetTarget(base::Ref<ITargetable> /*target*/, Vec3 /*targetPoint*/) {}
    void AddTargetHandle(MagicObjectHandleTarget handle, base::VariantList par = {});
    void AddEndHandle(MagicObjectHandle handle, base::VariantList par = {});
    void SetLifeTime(float seconds) { lifeTime = seconds; }
    void SetLocalTimeScale(float scale) override { localtimeScale = scale; }
    void SetBornPosAngle(Vec3 pos, Vec3 angle) { bornPos = pos, bornAngle = angle; }
    virtual void Scale(float scale) { currentScale = scale; }
    /// For one that stands for an object of the server.
    void SetObjBaseInfo(std::uint32_t objID, float speed, std::uint32_t ownerID);
    /// Switched off, it neither acts nor ages.
    void Enable(bool on);

    // Only the first of them counts.
    /// What it shows plays its ending.
    void Die() final { End(true); }
    void Destroy() final { End(false); }

    bool IsDead() const { return isDead; }
    float TimeScale() const override { return localtimeScale; }
    static float Time() { return engine::Time::Now(); }
    float DeltaTime() const { return localtimeScale * engine::Time::Delta(); }
    /// Of its body; zero without one.
    virtual Vec3 Position() const { return {}; }
    const base::ObjectRef& Owner() const { return _owner; }
    PropertyCollection& PD() { return pd; }
    /// Null without one, and after its end.
    HarmInfo* GetHarmInfo() const { return _harmInfo.get(); }
    bool IsValidTarget(const ITargetable* target) const;
    bool IsFriendly(const ITargetable& target) const;

    int ID = 0; // of its row
    std::uint32_t ObjectID = 0, OwnerID = 0;
    float MoveSpeed = 0;

    // For the manager and its pool.
    bool IsStarted() const { return Started; }
    void Born();
    void Update();
    void FixedUpdate();
    /// Told when the physics has done the frame's fixed steps.
    void StepsDone();
    void Spwan() override;
    void Recycle() override;

protected:
    static constexpr float ExitMargin = 1.1f; // a target leaves an area this much further out than it enters
    static constexpr float AnyHeight = 20;    // the band in which it looks for enemies

    virtual void OnBorn() {}
    virtual void OnUpdate() {}
    virtual void OnFixedUpdate() {}
    virtual void OnStepsDone() {}
    virtual void OnEnable(bool /*on*/) {}
    /// Its time is up; it dies after this.
    virtual void OnLifeEnd() {}
    /// Ends what it shows and runs, after the end handlers. One that ended before its birth gets it again after that.
    virtual void OnEnded(bool /*fade*/) {}

    /// The owner where that can be aimed at, or null.
    ITargetable* OwnerTarget() const;
    bool Accepts(ITargetable& target) { return IsValidTarget(&target); }
    void HandleTarget(const TargetList& targets, Vec3 pos, int index = 0);
    /// Nothing happens without a record.
    void Harm(const TargetList& targets);
    /// Harms with the place that the blow comes from.
    void Harm(const TargetList& targets, Vec3 sourcePoint);
    /// Who has a collider in the sphere, once for each collider.
    static TargetList TargetsInSphere(Vec3 pos, float radius);
    TargetList GetValidTarget(TargetList targets) const;
    TargetList GetEnemyTarget(TargetList targets) const;
    /// Harms all in the sphere that are no friends, and reports those that it may touch.
    void ExplodeAmong(Vec3 pos, float radius);
    /// Tells the server of a touch on its maps; false when nothing was sent.
    bool SendTargetMsg(const ITargetable& target) const;
    void DoShake(int index, Vec3 pos) const;
    /// Green for the player's side, else red.
    base::Color GetWaringAreaColor() const;

    base::ObjectRef _owner;
    GroupType _group = GroupType::None;
    CheckTargetType _checkType = CheckTargetType::None;
    HarmInfo::Ptr _harmInfo;
    Vec3 bornPos, bornAngle;
    float currentScale = 1;
    float lifeTime = 0, bornTime = 0;
    float timeCount = 0; // its age, counted only while it has a life time

private:
    template<class Handle>
    struct Handler {
        Handle handle;
        base::VariantList par;
    };

    void End(bool fade);
    void HandleEnd();
    bool NetIsValidTarget(const Role& role) const;

    base::Shared<const MagicObjectData> _baseData;
    std::vector<Handler<MagicObjectHandleTarget>> handleTargetData;
    std::vector<Handler<MagicObjectHandle>> handleEndData;
    PropertyCollection pd;
    int m_CheckTargetType = 0; // the server's type of those whose touch it wants to hear of; below 0 any
    float localtimeScale = 1;
    bool enable = true, Started = false, isDead = false, fades = false;
};
