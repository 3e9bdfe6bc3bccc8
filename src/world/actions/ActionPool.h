#pragma once

#include "common/objects/Singleton.h"
#include "common/pools/GeneralPool.h"
#include "common/pools/KeyedPools.h"
#include "world/actions/ActionInstance.h"
#include "world/actions/ActionStage.h"
#include "world/actions/ActorAction.h"

namespace Com::GameAction {

/// Keeps the stages that were played last, whole, so that playing one again reads no table. Those that have to make
/// room serve to build others, and so do their rows and actions.
class ActionPool : public Common::Singleton<ActionPool, base::ResetStage::Presentation> {
public:
    ActionPool();

    /// Also for an id without rows.
    std::unique_ptr<ActionStage> CreatActionStage(int id) { return m_StagePool.Create(id); }
    void ReleaseStage(std::unique_ptr<ActionStage>& stage);
    std::unique_ptr<ActionInstance> CreatInstance() { return m_InstancePool.Create(); }
    void ReleaseInstance(std::unique_ptr<ActionInstance>& ins) { m_InstancePool.Release(std::move(ins)); }
    /// Null for a type without a kind.
    std::unique_ptr<ActorAction> CreatAction(int type) { return m_ActionPool.Create(type); }
    void ReleaseAction(std::unique_ptr<ActorAction>& action) { m_ActionPool.Release(std::move(action)); }
    void ClearPool();

    const Common::CustomIDObjectPool<ActionStage>& StagePool() const { return m_StagePool; }
    const Common::GeneralPool<ActionInstance>& InstancePool() const { return m_InstancePool; }
    const Common::CustomIDObjectPool<ActorAction>& ActorActionPool() const { return m_ActionPool; }

private:
    std::unique_ptr<ActionStage> CreatStage(int id);

    Common::CustomIDObjectPool<ActionStage> m_StagePool{60};
    Common::GeneralPool<ActionStage> m_StageObjectPool{100}; // without rows
    Common::GeneralPool<ActionInstance> m_InstancePool{200};
    Common::CustomIDObjectPool<ActorAction> m_ActionPool{200};
};

} // namespace Com::GameAction
