/*
 * Recycles stages at two levels: whole under their id, and, once surplus, emptied of rows so that
 * CreatStage can fill them for another id.
 */
#include "world/actions/ActionPool.h"

namespace Com::GameAction {

ActionPool::ActionPool() {
    m_StagePool.SetCreatMethod([this](int id) { return CreatStage(id); });
    m_ActionPool.SetCreatMethod(&ActionCreator::CreatActionScript);
}

std::unique_ptr<ActionStage> ActionPool::CreatStage(int id) {
    auto stage = m_StageObjectPool.Create();
    stage->Init(id);
    return stage;
}

void ActionPool::ReleaseStage(std::unique_ptr<ActionStage>& stage) {
    // A null stage evicts nothing. Release gives the rows back before the stage is pooled empty,
    // since Init appends to m_Actions.
    if (auto oldest = stage ? m_StagePool.TakeSurplus() : nullptr) {
        oldest->Release();
        m_StageObjectPool.Release(std::move(oldest));
    }
    m_StagePool.Release(std::move(stage));
}

void ActionPool::ClearPool() {
    m_StagePool.Clear();
    m_StageObjectPool.Clear();
    m_InstancePool.Clear();
    m_ActionPool.Clear();
}

} // namespace Com::GameAction
