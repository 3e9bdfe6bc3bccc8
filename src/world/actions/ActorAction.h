#pragma once

#include "common/objects/ObjectInterfaces.h"
#include "common/pools/IPoolObject.h"
#include "world/actions/ActionBase.h"

namespace Com::GameAction {

class ActionController;
class ActionInstance;
class ActionParam;

/// Base of the kinds of action that rows name by their "ActionType". An object is loaded once for its row and then
/// bound to one actor after another. It fails to start when the row lacks what it needs, or the actor the part.
class ActorAction : public ActionBase, public Common::IPoolObject, public Common::IStaticIDObject {
public:
    int StageID = 0;
    int Type = 0;
    const char* KindName = "";

    int ID() const override { return Type; }
    void Load(int stageID, const ClientLogic::DBCList& dbc);
    void SetController(ActionInstance* instance);
    virtual void SetActorInterface(Common::IInterfaceObject* /*interfaceObj*/) {}
    virtual void SetParam(const ActionParam& /*param*/) {}

    ActionInstance& Controller() const { return base::Deref(m_Controller); }
    ActionController& MyActionController() const { return base::Deref(m_ActionController); }

    using ActionBase::Active;
    void Active() override;
    /// Starts it again, at the time that it had reached or at another.
    void ResetAction() { ResetAction(RuningTime()); }
    void ResetAction(float time);

    /// Whether it runs in a repeated pass of its row.
    bool IsLoopActive() const { return m_IsLoopActive; }
    void SetLoopActive() { m_IsLoopActive = true; }
    // A pass of its row begins and ends, whether the action runs in it or not.
    void Add();
    void Remove();
    void EnableVisual(bool enable) { OnVisualEnable(enable); }

    /// The action doesn't start on an actor that is hidden.
    virtual bool IsVisualAction() const { return false; }
    /// The action doesn't start on an actor without details.
    virtual bool IsDetailAction() const { return false; }
    /// What it does outlasts it, so it is done also for who comes when its time is over.
    virtual bool StaysInEffect() const { return false; }

    void Recycle() override { ClearRefrence(); }
    void Release() override { ClearRefrence(); }
    void ClearRefrence() override;

protected:
    /// Sets all parameters, those that the list leaves out to their defaults.
    virtual void LoadDBC(const ClientLogic::DBCList& /*dbc*/) {}
    /// For LoadDBC: whether the list has that many entries. If not, it says so, and the action will not start.
    bool Require(const ClientLogic::DBCList& dbc, std::size_t count);
    void LogParamError() const;
    /// For LoadDBC: the action will not start.
    void Refuse() { isUsable_ = false; }

    virtual bool HasActor() const { return true; }
    virtual void OnAdd() {}
    virtual void OnRemove() {}
    virtual void OnVisualEnable(bool /*enable*/) {}

private:
    ActionInstance* m_Controller = nullptr;
    ActionController* m_ActionController = nullptr;
    bool m_IsLoopActive = false, isAdded_ = false;
    bool isUsable_ = true;
};

/// A kind that drives the actor itself, or the first part of it that is a T.
template<class T>
class ActorActionT : public ActorAction {
public:
    void SetActorInterface(Common::IInterfaceObject* obj) override {
        m_Actor = obj ? obj->GetInterfaceObject<T>() : nullptr;
    }
    void ClearRefrence() override {
        ActorAction::ClearRefrence();
        m_Actor = nullptr;
    }

protected:
    bool HasActor() const override { return static_cast<bool>(m_Actor); }

    base::Ref<T> m_Actor;
};

/// Makes the kinds by their type numbers.
class ActionCreator {
public:
    struct Kind {
        int type;
        const char* name;
        std::unique_ptr<ActorAction> (*make)();
    };
    template<class T>
    static std::unique_ptr<ActorAction> Make() {
        return std::make_unique<T>();
    }

    /// Null for a number without a kind.
    static std::unique_ptr<ActorAction> CreatActionScript(int type);

private:
    // Each family lists its kinds in its own source file.
    static std::span<const Kind> AvatarKinds();
    static std::span<const Kind> ControlKinds();
    static std::span<const Kind> EffectKinds();
    static std::span<const Kind> MoveKinds();
};

#define ACTION_KIND(type, Class)                                                                                       \
    { type, #Class, &ActionCreator::Make<Class> }

} // namespace Com::GameAction
