#include "world/actions/ActionPool.h"

namespace Com::GameAction {

ActionPool::ActionPool() {
    m_StagePool.SetCreatMethod(&CreatStage);
    m_ActionPool.SetCreatMethod(&ActionCreator::CreatActionScript);
}

std::unique_ptr<ActionStage> ActionPool::CreatStage(int id) {
    auto stage = std::make_unique<ActionStage>();
    stage->Init(id);
    return stage;
}

void ActionPool::ClearPool() {
    m_StagePool.Clear();
    m_InstancePool.Clear();
    m_ActionPool.Clear();
}

} // namespace Com::GameAction
