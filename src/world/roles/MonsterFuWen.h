#pragma once

#include "base/OrderedMap.h"
#include "world/roles/RoleElement.h"
#include "world/skills/FuWenData.h"

class RoleSkillInstance;

/// The runes of a role that is no player, as a mount; whoever needs them adds this element. Whenever its energy fills
/// up, some of the runes that it knows are offered, and one of them may then be used.
class MonsterFuWen final : public RoleElement {
public:
    using Rune = std::shared_ptr<ClientFuWenData>;

    /// Nothing for one that the tables lack.
    void AddFuWen(int id);
    /// Null for an unknown one.
    Rune GetFuWenData(int id) const;
    const base::OrderedMap<int, Rune>& FuWenData() const { return fuWenData; }

    // The offer. Each change raises FuWenUseUpdate, whose object is this element.
    const std::vector<Rune>& CurrentUseFuWen() const { return currentFuWenData; }
    bool HaveUseFuWen() const { return !currentFuWen.empty(); }
    void SetCurrentFuWen(std::vector<int> current, bool reachMaxTime);
    void SelectFuWenFromPool(int selectCount);
    /// Withdraws it. An error for an unknown rune.
    bool SetCurrentUse(int id);

    /// Pays for an offered rune, whose skill takes the first slot until it is cast.
    bool UseFuWen(int id);
    bool UseFuWenByIndex(int index) {
        return index >= 0 && index < std::ssize(currentFuWen) && UseFuWen(base::At(currentFuWen, index));
    }

    int Energy() const { return energy; }
    void UpdateEnergy(int count);
    void SetEnergy(int count) { UpdateEnergy(count - energy); }
    void SetEnergyProgress(float progress);
    /// The energy follows at its next change.
    void SetMaxEnergy(int max) { MaxEnergyCount = max; }

    void OnSpwan() override;
    void OnRelease() override { fuWenData.clear(); }

private:
    static constexpr int UsualMaxEnergy = 100, OfferSize = 3;

    void RemoveSkill(RoleSkillInstance& instance);

    base::OrderedMap<int, Rune> fuWenData;
    std::vector<int> currentFuWen;
    std::vector<Rune> currentFuWenData; // side by side with them
    int energy = 0, MaxEnergyCount = UsualMaxEnergy;
};
