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
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"
#include "world/scene/Register.h"
#include "world/scene/Visitors.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/Skill.h"
#include "world/story/StoryManager.h"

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
        if (otherRole) Receive({.role = otherRole, .isCalled = true});
    }

private:
    struct Guest {
        base::Ref<Role> role;
        bool isCalled = false;                 // by an event, wherever he is
        bool isOnWay = false, hasTold = false; // the messages are out
    };

    void OnEnter(engine::Collider&, engine::Collider& other) override {
        Role* role = RoleManager::GetRoleByGameObject(other.GetNode());
        if (!role || !visitors_.Enter(other)) return;
        otherRole = role;
        Receive({.role = role});
    }
    void OnExit(engine::Collider&, engine::Collider& other) override { visitors_.Exit(other); }
    void OnFrame() override {
        if (!IsShown()) visitors_.Clear();
        std::erase_if(guests_, [this](Guest& guest) { return IsDone(guest); });
    }
    void Receive(Guest guest) {
        const auto isHe = [&](const Guest& other) { return other.role == guest.role && !other.isOnWay; };
        if (const auto same = std::ranges::find_if(guests_, isHe); same != guests_.end())
            same->isCalled |= guest.isCalled;
        else if (!IsDone(guest))
            guests_.push_back(guest);
    }
    /// The guest waits until he may use the skill, and again when something cuts it off.
    bool IsDone(Guest& guest) {
        RoleSkill* skills = guest.role ? guest.role->Skill() : nullptr;
        if (!skills || (Data->filterGroup != GroupType::None && Data->filterGroup != guest.role->Group())) return true;
        if (!guest.isCalled && !guest.hasTold && !visitors_.Has(guest.role->Owner())) return true;
        if (guest.isOnWay) {
            if (IsUsing(*skills)) return false;
            if (!IsHeldUp(*guest.role) || !skills->ContainsSkill(Data->SkillID) ||
                skills->GetSkillInstance(Data->SkillID)->OrignSkill()->SpellSuccess() || IsThere(*guest.role))
                return true;
            guest.isOnWay = false;
        }
        // None of his own: no button uses it, no AI, and the server doesn't bar it.
        if (skills->AddSpecialSkill(Data->SkillID) && !skills->IsSpellAvalible(Data->SkillID)) return false;
        guest.role->Data().CurrentSkillTargetPoint = Data->tran.GetPos();
        guest.role->Data().CurrentDirection = Data->tran.GetRot();
        skills->UseSkillByID(Data->SkillID, guest.role->Body().Forward());
        if (!std::exchange(guest.hasTold, true)) SendTextEvents(Data->messages);
        guest.isOnWay = guest.role && IsUsing(*skills);
        return !guest.isOnWay;
    }
    /// By what may have cut the skill off: a blow, a death, a story, a quick-time event.
    static bool IsHeldUp(const Role& role) {
        return role.IsDead() || StoryManager::IsTelling() || role.Behavior().CurrentAs<BeControledState>() ||
               (role.QTE() && role.QTE()->IsQtingOrBeqting());
    }
    /// Few skills tell that they have done their work.
    bool IsThere(const Role& role) const {
        constexpr float Tolerance = 2;
        return Distance(role.Position(), Data->tran.GetPos()) < Tolerance;
    }
    bool IsUsing(const RoleSkill& skills) const {
        return skills.ContainsSkill(Data->SkillID) && skills.GetSkillInstance(Data->SkillID)->HasRuningSkill();
    }

    Visitors visitors_;
    base::Ref<Role> otherRole;
    std::vector<Guest> guests_;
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
