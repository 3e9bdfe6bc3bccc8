#include "world/scene/Visitors.h"

#include "engine/core/Time.h"
#include "world/roles/RoleManager.h"

bool Visitors::Enter(engine::Collider& collider) {
    Role* role = RoleManager::GetRoleByGameObject(collider.GetNode());
    if (!role) return true;
    const bool isNew = !Has(*role);
    std::erase_if(entries_, [&](const Entry& entry) {
        return !entry.role || !entry.collider || entry.putAwayTime >= 0 || entry.collider == &collider;
    });
    entries_.push_back({role, &collider});
    return isNew;
}

void Visitors::Exit(const engine::Collider& collider) {
    const auto entry = std::ranges::find(entries_, &collider, [](const Entry& known) { return known.collider.Get(); });
    if (entry == entries_.end()) return;
    if (entry->role && entry->role == RoleManager::GetRoleByGameObject(collider.GetNode()))
        entries_.erase(entry);
    else
        entry->putAwayTime = engine::Time::Now();
}

bool Visitors::Has(const Role& role) const {
    constexpr float ChangeTime = 0.1f; // until the next body has been noticed
    return std::ranges::any_of(entries_, [&](const Entry& entry) {
        return entry.role == &role && (entry.putAwayTime < 0 || engine::Time::Now() - entry.putAwayTime < ChangeTime);
    });
}
