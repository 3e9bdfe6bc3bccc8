#pragma once

#include "world/roles/RoleElement.h"
#include "world/skills/FuWenData.h"

#include <map>

class RoleSkillInstance;
namespace ClientLogic {
class SkillInfo;
}

/// The runes of the main player on maps that the client runs: the energy that pays for them, and the draw of those that
/// are offered.
class RoleClientFuWen : public RoleElement {
public:
    static constexpr int MaxEnergyCount = 100;

    int Energy() const { return energy; }
    void UpdateEnergy(int count);
    /// Without telling anybody.
    void NewUpdateEnergy(int count);
    void SetDefaultEnergyData() { energy = 0; }

    /// Offers the runes that the player has learned, at every position again.
    void AutoAddFuWen();
    void AddRuneData(int branch, int pos, ClientFuWenData cd);
    /// Draws one of the positions of the present weapon that haven't been drawn, and appends the skills of its runes:
    /// null for one that the player doesn't know.
    int RandomRunePos(std::vector<const ClientLogic::SkillInfo*>& lst);
    const ClientFuWenData* FindClientData(int branch, int pos, int skill_id) const;
    static const ClientLogic::SkillInfo* GetSkillInfo(int skill_id);
    /// The rune of that skill at the position that was drawn last. It takes all of the energy.
    bool UseFuWen(int id);

protected:
    void OnRender(bool bIsRender) override;
    void OnScene(const MapInfo& mapData, int type) override;

private:
    void StartCommonSkill(RoleSkillInstance& instance);

    int energy = 0;
    std::map<std::pair<int, int>, std::vector<ClientFuWenData>> RuneData; // by branch and position
    std::map<int, std::vector<int>> SelectRuneData;                       // by branch: the positions to be drawn
    int CurrentRandomPos = 0, CurrentBranch = 0;
};
