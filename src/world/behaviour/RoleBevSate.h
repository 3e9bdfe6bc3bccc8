#pragma once

#include "base/Variant.h"
#include "common/objects/CallBack.h"
#include "world/roles/RoleTypes.h"

#include <bitset>
#include <initializer_list>

class ITargetable;
class Role;

/// One phase of what a role does, or of what its AI wants.
class StateBase : public base::Tracked {
public:
    virtual ~StateBase() = default;

    virtual void Enter() {
        enable = true;
        isFinished = false;
    }
    virtual void Exit() { enable = false; }
    virtual void Update() {}

    /// One that is switched off is dropped without having finished.
    bool Enable() const { return enable; }
    void SetEnable(bool on) { enable = on; }
    bool Finished() const { return isFinished; }

protected:
    bool enable = false, isFinished = false;
};

/// What a state is started with. Each kind fills it in its CreatParam and reads it in its SetData.
struct BehaviourParam {
    base::ObjectRef ObjectParam;
    std::string StringParam, StringParam2;
    base::Vec3 VecParam;
    base::Ref<Role> RoleParam;
    base::Ref<ITargetable> TargetParam;
    float FloatParam = 0, FloatParam2 = 0;
    int IntParam = 0, IntParam2 = 0, IntParam3 = 0;
    bool BoolParam = false, BoolParam2 = false;
};

/// A kind of behaviour state: its class, registered with the kind that it is a case of as its base.
/// `base::ClassOf<Idle>()`; null for none.
using StateKind = const base::ClassInfo*;

/// A behaviour state of a role. The role has one object of each kind, which serves every run of it.
class RoleBevSate : public StateBase {
public:
    CallBack OnFinishTemp;   // for this run
    CallBack OnExitCallback; // for every run

    virtual void Init(Role& role) { _role = &role; }
    /// Before Enter. Not called for a start without parameters.
    virtual void SetData(const BehaviourParam& /*param*/) {}
    void Enter() override;
    /// Lowers what the state still holds.
    void Exit() override;
    /// After the exit of a state that has finished.
    virtual void FinishHandle();

    /// Only a kind of the same or a higher one replaces it.
    virtual int Priority() const { return 0; }
    virtual bool IsFree() const;
    /// False: a start while it runs only hands it the parameters.
    virtual bool EnterSelf() const { return true; }
    virtual bool Loop() const { return false; }
    /// A start without parameters is an error.
    virtual bool NeedsData() const { return false; }

protected:
    /// Raises counters of the role until they are let go or the state is left, and each only once.
    void Hold(std::initializer_list<RoleStateValue> values) { SetHeld(values, true); }
    void LetGo(std::initializer_list<RoleStateValue> values) { SetHeld(values, false); }

    Role* _role = nullptr;

private:
    void SetHeld(std::initializer_list<RoleStateValue> values, bool held);

    std::bitset<static_cast<std::size_t>(RoleStateValue::Max)> held_;
};

/// A state in which the role is its own master.
class FreeState : public RoleBevSate {
public:
    bool IsFree() const override { return true; }
};

/// Keeps the role busy from its start until it gives control back, at its exit or earlier.
class ControlledState : public RoleBevSate {
public:
    void Enter() override;
    void Exit() override;
    void EndControl();

protected:
    // Once each per run.
    virtual void OnStartControl();
    virtual void OnEndControl();

private:
    bool hasControl = false;
};

/// Somebody else has control: the role may neither attack nor cast. By itself it never finishes.
class BeControledState : public ControlledState {
protected:
    void OnStartControl() override;
    void OnEndControl() override;
};
