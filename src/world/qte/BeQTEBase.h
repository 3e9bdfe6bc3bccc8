#pragma once

#include "resources/tables/LocalMapConfig.h"

class Role;

struct BeQTEConfigItem {
    virtual ~BeQTEConfigItem() = default;

    int ID = 0;
    base::ClassName scriptType;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("scriptType", scriptType);
    }
};
struct BeQTESubConfigItem : BeQTEConfigItem {};

class BeQTEConfig : public LocalListConfig<BeQTEConfig, BeQTEConfigItem, &BeQTEConfigItem::ID> {};

/// The monster's side of a quick-time event: it waits for the script, then is held by it.
class BeQTEBase {
public:
    virtual ~BeQTEBase() = default;

    void SetSelf(Role& role);
    void SetData(base::Shared<const BeQTEConfigItem> data) { _data = std::move(data); }
    /// Whether the role is ready for it.
    virtual bool Check() const;
    /// From now on the role is invincible and can't be targeted.
    virtual void Enter();
    virtual void Update() {}
    virtual bool Finished() const = 0;
    virtual bool Destroyed() const { return Finished(); }

    void SetBeQte();
    void FinishBeQte();
    bool IsWaiting() const { return waitingBeQte; }
    bool IsBeQte() const { return beQte; }

protected:
    void Hold();

    base::Ref<Role> _role;
    base::Shared<const BeQTEConfigItem> _data;

private:
    void Protect();

    bool waitingBeQte = false, beQte = false;
};

/// What a monster gets that has none of its own.
class BeQTESub : public BeQTEBase {
public:
    enum class BeQTESubState { None, Running };

    bool Check() const override { return false; }
    void Enter() override;
    void Update() override;
    bool Finished() const override { return State == BeQTESubState::None; }
    std::string ToString() const { return Finished() ? "BeQTESub[0]:None" : "BeQTESub[0]:Running"; }

private:
    BeQTESubState State = BeQTESubState::None;
};
