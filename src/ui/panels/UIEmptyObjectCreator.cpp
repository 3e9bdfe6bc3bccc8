/*
 * Hands out empty rectangles from a pool and remembers those in use by instance id, so that
 * scripts can hold a plain number. Creat enters one, Destroy takes it out and gives it back, and
 * Tick lets the pool age.
 */
#include "ui/panels/UIEmptyObjectCreator.h"

#include "engine/core/Time.h"

using engine::RectTransform;

RectTransform* UIEmptyObjectCreator::Creat() {
    constexpr int Capacity = 50;
    constexpr float LifeSeconds = 30;
    if (!m_Pool) {
        m_Pool.emplace(Capacity).SetMaxLife(LifeSeconds);
        m_Pool->Top().KeepAcrossSceneLoads();
    }
    const base::Ref<RectTransform> rect = m_Pool->Creat();
    m_LiveGO[rect->GetNode()->InstanceId()] = rect;
    return rect.Get();
}

int UIEmptyObjectCreator::CreatReturnInt() { return Creat()->GetNode()->InstanceId(); }

RectTransform* UIEmptyObjectCreator::GetRectTrans(int id) const {
    const auto found = m_LiveGO.find(id);
    return found == m_LiveGO.end() ? nullptr : found->second.Get();
}

void UIEmptyObjectCreator::Destroy(int id) {
    // Taken out before its release, so a second call with the same id does nothing. An entry
    // implies a pool, since only Creat adds one.
    if (const auto live = m_LiveGO.extract(id)) m_Pool->Release(live.mapped());
}

void UIEmptyObjectCreator::Destroy(engine::Node* node) {
    if (!node) return;
    m_LiveGO.contains(node->InstanceId()) ? Destroy(node->InstanceId()) : engine::Destroy(node);
}

void UIEmptyObjectCreator::Tick() {
    // Unscaled, so that time passes here while the game's own is slowed or stopped.
    if (m_Pool) m_Pool->Tick(engine::Time::UnscaledDelta());
}

void UIEmptyObjectCreator::Clear() {
    if (m_Pool) m_Pool->Clear();
    for (const auto& [id, rect] : std::exchange(m_LiveGO, {}))
        if (rect) engine::Destroy(rect->GetNode());
}
