// The checkpoints that wait for somebody to enter a marked object.
#include "common/framework/Man.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/content/checkpoints/Register.h"
#include "world/level/CheckpointBase.h"
#include "world/level/HurtItems.h"
#include "world/level/MarkSceneObject.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"
#include "world/scene/Register.h"
#include "world/scene/Visitors.h"
#include "world/skills/RoleSkill.h"

namespace {

struct VolumeRow : CheckpointConfigItem {
    int trigger = 0; // the marked object; without one only events reach the checkpoint

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("trigger", trigger);
    }
};

template<class Row>
class VolumeCheckpoint : public CheckpointOf<Row> {
public:
    void Init() override {
        trigger = CheckpointBase::FindSceneObj(this->Data->trigger);
        if (trigger) trigger->EnableCollider({this, &VolumeCheckpoint::OnEnter}, {this, &VolumeCheckpoint::OnExit});
    }
    void Cleanup() override { CleanupFunc::Cleanup(trigger); }

protected:
    virtual void OnEnter(engine::Collider& own, engine::Collider& other) = 0;
    virtual void OnExit(engine::Collider& /*own*/, engine::Collider& /*other*/) {}
    bool IsShown() const { return trigger && trigger->GetNode()->ActiveInHierarchy(); }
    void StopListening() {
        if (trigger) trigger->DisableCollider({this, &VolumeCheckpoint::OnEnter}, {this, &VolumeCheckpoint::OnExit});
    }

private:
    base::Ref<MarkSceneObject> trigger;
};

struct CheckpointTriggerActionConfigItem final : VolumeRow {
    CheckpointActiveLineConfigItem doneActive;
    bool control = false; // the player only watches meanwhile

    template<class V>
    void Fields(V& v) {
        VolumeRow::Fields(v);
        v("doneActive", doneActive);
        v("control", control);
    }
};

/// Runs a line, at the first entry.
class CheckpointTriggerAction final : public VolumeCheckpoint<CheckpointTriggerActionConfigItem> {
public:
    void Init() override {
        VolumeCheckpoint::Init();
        doneActive = std::make_unique<CheckpointActiveLineConfigItemFunc>(Data->doneActive);
        doneActive->SetOnEnd([this] {
            if (--runs_ == 0) lock_.Release();
        });
    }

    void Active() {
        StopListening();
        if (!doneActive || doneActive->IsEmpty()) return;
        if (Data->control) lock_.Hold();
        ++runs_;
        doneActive->Active();
    }

    void Disactive() {
        CleanupFunc::Cleanup(doneActive);
        runs_ = 0;
        lock_.Release();
    }

    void Cleanup() override {
        VolumeCheckpoint::Cleanup();
        Disactive();
    }

private:
    void OnEnter(engine::Collider&, engine::Collider&) override { Active(); }

    std::unique_ptr<CheckpointActiveLineConfigItemFunc> doneActive;
    int runs_ = 0; // of the line, which other events may start meanwhile
    PlayerLock lock_;
};

struct CheckpointTriggerDieConfigItem final : VolumeRow {};

/// A pit: the player falls and dies.
class CheckpointTriggerDie final : public VolumeCheckpoint<CheckpointTriggerDieConfigItem> {
public:
    void Active() {
        MainPlayer* player = Man::Roles()->Current();
        if (!player) return;
        player->Behavior().Start<Fall>();
        player->Die();
    }

private:
    void OnEnter(engine::Collider&, engine::Collider&) override { Active(); }
};

struct CheckpointTriggerDeliverConfigItem final : VolumeRow {
    GroupType filterGroup = GroupType::None; // for all
    Tran tran;                               // the skill's target, and a direction in the place of the angles
    int SkillID = 0;
    std::vector<std::string> messages;

    template<class V>
    void Fields(V& v) {
        VolumeRow::Fields(v);
        v("filterGroup", filterGroup);
        v("tran", tran);
        v("SkillID", SkillID);
        v("messages", messages);
    }
};

/// A jump pad: whoever enters uses a skill towards a point, as soon as he is free to.
class CheckpointTriggerDeliver final : public VolumeCheckpoint<CheckpointTriggerDeliverConfigItem> {
public:
    CheckpointTriggerDeliver() { Wants(EachFrame); }

    /// For the role that has entered last.
    void Active() {
        if (otherRole && !Deliver(*otherRole)) called_ = otherRole;
    }

private:
    void OnEnter(engine::Collider&, engine::Collider& other) override {
        Role* role = RoleManager::GetRoleByGameObject(other.GetNode());
        if (!role || !visitors_.Enter(other)) return;
        otherRole = role;
        if (!Deliver(*role)) waiting_.emplace_back(role);
    }
    void OnExit(engine::Collider&, engine::Collider& other) override { visitors_.Exit(other); }
    void OnFrame() override {
        if (!IsShown()) visitors_.Clear();
        if (called_ && Deliver(*called_)) called_ = nullptr;
        std::erase_if(waiting_,
                      [&](const auto& role) { return !role || !visitors_.Has(role->Owner()) || Deliver(*role); });
    }
    /// False while he is busy.
    bool Deliver(Role& role) {
        RoleSkill* skills = role.Skill();
        if (!skills || (Data->filterGroup != GroupType::None && Data->filterGroup != role.Group())) return true;
        if (skills->AddNormalSkill(Data->SkillID) && !skills->IsSpellAvalible(Data->SkillID)) return false;
        role.Data().CurrentSkillTargetPoint = Data->tran.GetPos();
        role.Data().CurrentDirection = Data->tran.GetRot();
        skills->UseSkillByID(Data->SkillID, role.Body().Forward());
        SendTextEvents(Data->messages);
        return true;
    }

    Visitors visitors_;
    base::Ref<Role> otherRole;
    // Until they may use the skill: whom an event sends on, wherever he is, and who stand there.
    base::Ref<Role> called_;
    std::vector<base::Ref<Role>> waiting_;
};

struct CheckpointAddIntervalHurtConfigItem final : CheckpointConfigItem {
    base::Shared<MarkSceneObjectIntervalHurtConfigItem> activeData;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("activeData", activeData);
    }
};

/// Switches a marked object that hurts on and off.
class CheckpointAddIntervalHurt final : public CheckpointOf<CheckpointAddIntervalHurtConfigItem> {
public:
    void Init() override {
        activeFunc = std::make_unique<MarkSceneObjectIntervalHurtConfigItemFunc>(*Data->activeData);
    }
    void Active() { CleanupFunc::Active(activeFunc); }
    void Disactive() { CleanupFunc::CleanupKept(activeFunc); }
    void Cleanup() override { Disactive(); }

private:
    std::unique_ptr<LevelRunner> activeFunc;
};

template<class Kind>
void RegisterKind(const std::string& name) {
    auto kind = Kind::template Register<Kind>(name);
    kind.Operation("Active", &Kind::Active);
    if constexpr (requires { &Kind::Disactive; }) kind.Operation("Disactive", &Kind::Disactive);
}

} // namespace

void RegisterCheckpoints() {
    RegisterMaps();
    RegisterKind<CheckpointTriggerAction>("CheckpointTriggerAction");
    RegisterKind<CheckpointTriggerDie>("CheckpointTriggerDie");
    RegisterKind<CheckpointTriggerDeliver>("CheckpointTriggerDeliver");
    RegisterKind<CheckpointAddIntervalHurt>("CheckpointAddIntervalHurt");
}
