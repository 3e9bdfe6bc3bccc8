#pragma once

#include "base/OrderedMap.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillRecords.h"

#include <optional>
#include <unordered_set>

/// The skills of a player: a set and a chain of attacks for each type of weapon, with the levels that the game server
/// knows, and what runes change of them until the scene is left.
class PlayerSkill : public RoleSkill {
public:
    /// Takes the sets of a type of weapon; those that it lacks are made of the ids.
    void SetCurrentUseSkill(int type, std::span<const int> attack, std::span<const int> skill);
    int CurrentSkillWeaponType() const { return currentUseWeaponSkill; }
    /// Takes the levels of the skills, and whether they may be used, from the skill slots of the main player.
    void UpdateLocalSkill();

    /// The index counts from 1.
    RoleSkillInstance* GetWeaponSkill(int type, int index) const;
    Instances GetAllWeaonSkill() const;
    std::vector<int> GetAllSkillID() const override;
    base::OrderedMap<int, std::vector<SkillUIInfo>> GetNormalSkillUiInfo() const;

    /// The rune's skill takes over slot, level and cool-down.
    bool ReplaceSkill(int weapon, int index, const ClientFuWenData& fuwen);
    /// Undoes all of that, and ends the cool-downs.
    void ResetWeaponSkill();
    RoleSkillInstance* SetCommonSkill(const ClientFuWenData& fuwen);
    void RemoveCommonSkill(bool destroy);
    int CommonSkill() const;
    RoleSkillInstance* CommonSkillInstance() const { return commonSkillInstance.get(); }

    void ChangeAttack(std::span<const int> attack) override;
    void RecoverAttack() override;
    void UpdateRushSkill(std::uint8_t role, std::uint8_t branch) override;

protected:
    void OnRelease() override;
    void OnRender(bool bIsRender) override;
    void OnUpdateBody(const RoleLocalData& localData) override;
    void OnScene(const MapInfo& mapData, int type) override;

private:
    using ByWeapon = base::OrderedMap<int, Instances>;

    void InitLocalSkill(int type, std::span<const int> skill);
    InstancePtr FindHeld(int id) const override;
    /// A skill may be on both weapons, in different slots: it takes that of the weapon in hand.
    void PlaceSkills();

    static constexpr int CommonSlot = 0;

    ByWeapon normalSkillInfo, normalAttackInfo;
    ByWeapon orignNormalSkillInfo;                  // without runes
    base::OrderedMap<int, std::vector<int>> slots_; // of those skills
    std::unordered_set<int> localInited;
    int currentUseWeaponSkill = -1;
    InstancePtr commonSkillInstance;
    std::optional<Instances> lastAttack; // its own chain, while it has the body of another role with one
    bool isTransformed_ = false;
};
