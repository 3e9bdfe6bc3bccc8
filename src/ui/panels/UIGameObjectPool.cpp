/*
 * Keeps idle panels as a stack and hands them out again instead of copying the template anew.
 * Recycle hides a panel and stamps it with an expiry, GetOne shows the newest one, and HeartBeat
 * destroys those whose time is up.
 */
#include "ui/panels/UIGameObjectPool.h"

#include "engine/core/Instantiate.h"
#include "engine/core/Node.h"
#include "logic/support/TimeAPI.h"
#include "ui/panels/BaseUI.h"

BaseUI* UIGameObjectPool::GetOne(engine::Node* parent) {
    while (!m_Pool.empty()) {
        BaseUI* ui = m_Pool.back().ui.Get();
        m_Pool.pop_back();
        if (!ui) continue;
        if (parent) ui->GetNode()->SetParent(parent);
        ActiveUI(*ui, true);
        ui->Spwan();
        return ui;
    }
    return nullptr;
}

BaseUI* UIGameObjectPool::Create(const engine::Node& orign, engine::Node* parent) {
    BaseUI* idle = GetOne(parent);
    return idle ? idle : Instantiate(orign, parent)->GetOrAdd<BaseUI>();
}

void UIGameObjectPool::Recycle(BaseUI& ui) {
    if (GetPoolNum() >= m_MaxCount) return DestroyUI(ui);
    ActiveUI(ui, false);
    ui.Recycle();
    // A panel that has ended by now must not be handed out again.
    if (ui.IsEnded()) return;
    ui.EndLife();
    m_Pool.push_back({&ui, ClientLogic::TimeAPI::GetTick() + m_TickInterval});
}

void UIGameObjectPool::ActiveUI(BaseUI& ui, bool active) const {
    // Its last user may have switched it off.
    if (active || !m_MovePosDeactive) ui.GetNode()->SetActive(active);
    if (!m_MovePosDeactive) return;
    ui.SetEnabled(active);
    if (!active) ui.GetNode()->SetLocalPosition(m_RecyclePos);
}

void UIGameObjectPool::HeartBeat(std::uint32_t tick) {
    if (m_MaxCount < 2) return;
    // With 2 prewarmed and 5 idle, places 4, 3 and 2 are looked at. The signed difference survives
    // the wrap of the tick: 0xFFFFFFF0 less an expiry of 5 is -21, so not due yet. The size is
    // checked again because a destruction may shrink the pool.
    for (int i = GetPoolNum() - 1; i >= m_PrewarmAmount; --i)
        if (i < GetPoolNum() && static_cast<std::int32_t>(tick - base::At(m_Pool, i).expiry) >= 0) DestroyAt(i);
}

void UIGameObjectPool::Clear() {
    while (!m_Pool.empty()) DestroyAt(GetPoolNum() - 1);
}

void UIGameObjectPool::DestroyAt(int index) {
    BaseUI* ui = base::At(m_Pool, index).ui.Get();
    // Out of the pool before its Release, which so can't meet it there.
    m_Pool.erase(m_Pool.begin() + index);
    if (ui) DestroyUI(*ui);
}

void UIGameObjectPool::DestroyUI(BaseUI& ui) {
    ui.Release();
    engine::Destroy(ui.GetNode());
}

bool UIGameObjectPool::IsShown(const engine::Node& node) {
    if (!node.ActiveInHierarchy()) return false;
    for (const engine::Node* above = &node; above; above = above->Parent())
        if (above->LocalPosition() == HiddenPlace) return false;
    return true;
}
