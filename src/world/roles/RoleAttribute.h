#pragma once

#include "world/roles/AttributeSet.h"
#include "world/roles/RoleElement.h"

#include <optional>
#include <string>

namespace ClientLogic {
class ClientMainPlayer;
}

/// The numbers that a role fights with: base values from a table or from the server, what buffs add to them for a
/// while (the flow), and its hit points.
class RoleAttribute final : public RoleElement {
public:
    static constexpr std::uint32_t INVALIDE_ATTR_ID = 0xFFFFFFFF;
    static bool IsComAttr(std::uint32_t attr) { return attr < EnumComAttr_Num; }
    static bool IsAttr(std::uint32_t attr) { return attr != INVALIDE_ATTR_ID; }
    static std::uint32_t ToComAttr(std::uint32_t attr) { return attr; }
    static std::uint32_t ToLocalComAttr(std::uint32_t attr) { return attr; }

    /// Base and flow.
    float GetAllAttrByIndex(std::uint32_t attr) const { return BaseAttr.GetValue(attr) + FlowAttr.GetValue(attr); }
    /// Base and flow, with the attribute's rate where it has one.
    float GetAttrByIndex(std::uint32_t attr) const { return CalculateAttr(attr, GetAllAttrByIndex(attr)); }
    float CalculateAttr(std::uint32_t attr, float val) const;
    // Its name and its value, the same in all three.
    std::string GetAttributeDesc(std::uint32_t attr) const;
    std::string GetBaseAttributeDesc(std::uint32_t attr) const { return GetAttributeDesc(attr); }
    std::string GetFlowAttributeDesc(std::uint32_t attr) const { return GetAttributeDesc(attr); }

    float GetMaxHP() const { return GetAttrByIndex(EnumComAttr_MAX_HP); }
    float GetHP() const { return mHP; }
    float GetHPPercent() const;
    /// Held between 0 and the maximum.
    void SetHP(float hp);
    void AlterHP(float hp) { SetHP(mHP + hp); }

    void SetBaseAttr(std::uint32_t attr, float val) { BaseAttr.SetValue(attr, val); }
    const AttributeSet& GetBaseAttrs() const { return BaseAttr; }
    void SetBaseAttrs(const AttributeSet& set) { BaseAttr = set; }
    // These two start the battle.
    void LoadFromSet(const AttributeSet& set);
    void LoadFromConfig(std::uint32_t id);
    void UpdateAtt(ClientLogic::ClientMainPlayer& playerInfo);
    /// With its rate, as the server has told it last.
    static float ToldAttack(ClientLogic::ClientMainPlayer& playerInfo);
    /// Nothing when a table lacks the level or this monster.
    std::optional<AttributeSet> CalMonsterLevelAttr(int level) const;

    float GetFlowAttr(std::uint32_t attr) const { return FlowAttr.GetValue(attr); }
    void SetFlowAttr(std::uint32_t attr, float val) { FlowAttr.SetValue(attr, val); }
    void AddFlowAttr(std::uint32_t attr, float val) { SetFlowAttr(attr, GetFlowAttr(attr) + val); }
    /// No flow, and full hit points.
    void StartForBattle();

    float GetMoveSpeed() const;
    float GetAttackSpeed() const;
    /// The local world knows no fight value.
    std::uint32_t GetFight() const { return 0; }

    void OnSpwan() override;
    void OnRender(bool bIsRender) override;
    void OnScene(const MapInfo& mapData, int type) override;

private:
    void InitMonster();
    float SpeedFactor(EnumComAttr own, EnumComAttr suffered) const;

    AttributeSet FlowAttr, BaseAttr;
    float mHP = 0;
};
