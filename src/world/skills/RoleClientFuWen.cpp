/*
 * Builds the offer of runes from the skills learned, draws positions from it and trades energy for
 * a rune. AutoAddFuWen fills RuneData and SelectRuneData; RandomRunePos takes a position out of
 * the latter and remembers it with its branch. UseFuWen searches just that remembered place, so a
 * draw has to come before it. PlayerSkill then puts the rune's skill to use, and the energy is
 * spent after that has succeeded.
 */
#include "world/skills/RoleClientFuWen.h"

#include "base/Random.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "world/battle/Battle.h"
#include "world/body/RoleWeapon.h"
#include "world/roles/Player.h"
#include "world/scene/MapInfo.h"
#include "world/skills/PlayerSkill.h"
#include "world/skills/RoleSkillInstance.h"

using ClientLogic::Debug;

namespace {

const ClientLogic::CombatLogic* Combat() { return ClientLogic::FindLogicModule<ClientLogic::CombatLogic>(); }

// The first row in the order of RuneInfo wins if several belong to the same skill of the server.
const FuWenData* FindOfferedRune(std::uint32_t skillID) {
    for (const auto& [id, row] : SkillConfig::Instance().RuneInfo())
        if (row && row->useType != FuWenData::NotOffered && row->useType != FuWenData::NotOfferedEither &&
            static_cast<std::uint32_t>(row->NewSkillID) == skillID)
            return row.get();
    return nullptr;
}

} // namespace

void RoleClientFuWen::NewUpdateEnergy(int count) {
    // The sum is made in 64 bits so that a large count can't overflow before it is clamped: 80 and
    // 30 give 100, 20 and -50 give 0.
    energy = static_cast<int>(std::clamp<std::int64_t>(std::int64_t{energy} + count, 0, MaxEnergyCount));
}

void RoleClientFuWen::UpdateEnergy(int count) {
    const int old = energy;
    NewUpdateEnergy(count);
    Debug::Log(" test code current energy:", energy);
    // The second number is what really changed, after the clamp: 30 added to 80 is told as 100,
    // 20, 100. At a limit nothing changes and nothing is told.
    if (energy != old)
        _Role->OnEvent(EventNotify::FuWenEnergyUpdate,
                       {.IntParam = energy, .IntParam2 = energy - old, .IntParam3 = MaxEnergyCount});
}

void RoleClientFuWen::OnRender(bool bIsRender) {
    if (bIsRender) AutoAddFuWen();
}

void RoleClientFuWen::OnScene(const MapInfo& mapData, int type) {
    if (type != SceneEntered) return;
    Battle::Instance().CreatEnergy = true;
    if (mapData.IsServerMap) return;
    SetDefaultEnergyData();
    AutoAddFuWen();
}

void RoleClientFuWen::AutoAddFuWen() {
    // The old offer goes first, even if CombatLogic is lacking. Positions that were drawn before
    // come back with the new one.
    RuneData.clear();
    SelectRuneData.clear();
    CurrentRandomPos = 0;
    if (!Combat()) return;
    for (const ClientLogic::SkillInfo* skill : Combat()->GetSkills().GetLearned()) {
        if (skill->GetRoleType() != _Role->JopType() || skill->GetTemplateType() != ClientLogic::SkillInfo::RuneType)
            continue;
        const FuWenData* row = FindOfferedRune(skill->SkillID);
        if (!row) continue;
        ClientFuWenData rune;
        rune.SetInfo({.uiSkillRuneID = static_cast<std::uint32_t>(row->id), .uiSkillRuneLevel = skill->RuneLevel});
        // Positions are kept relative to the first normal one, so that one counts as 0.
        AddRuneData(skill->GetBranch(), skill->GetPos() - RoleSkill::FirstNormalPos, std::move(rune));
    }
}

void RoleClientFuWen::AddRuneData(int branch, int pos, ClientFuWenData cd) {
    RuneData[{branch, pos}].push_back(std::move(cd));
    std::vector<int>& positions = SelectRuneData[branch];
    // A position is listed once however many runes it has, so three runes at one place are still a
    // single draw.
    if (std::ranges::count(positions, pos) == 0) positions.push_back(pos);
}

int RoleClientFuWen::RandomRunePos(std::vector<const ClientLogic::SkillInfo*>& lst) {
    const int branch = static_cast<Player*>(_Role)->Weapons().WeaponType();
    Debug::Log("Man.Roles.Current.Weapons.WeaponType:", branch);
    int pos = 0;
    if (const auto found = SelectRuneData.find(branch); found != SelectRuneData.end()) {
        std::vector<int>& positions = found->second;
        if (positions.empty()) {
            Debug::Log("All skills Has been changed!");
            // Set directly, so no FuWenEnergyUpdate is raised here.
            energy = 0;
            return 0;
        }
        pos = base::At(positions, base::Random::Range(0, static_cast<int>(positions.size())));
        // Used up by the draw itself, whether or not a rune is taken afterwards, until
        // AutoAddFuWen fills the list again.
        std::erase(positions, pos);
    }
    Debug::Log("random_num:", pos);
    if (const auto runes = RuneData.find({branch, pos}); runes != RuneData.end()) {
        for (const ClientFuWenData& rune : runes->second) lst.push_back(GetSkillInfo(rune.data->NewSkillID));
        // UseFuWen looks here for the rune. A draw that finds no runes leaves the former place in
        // force.
        CurrentRandomPos = pos;
        CurrentBranch = branch;
    }
    return pos;
}

const ClientFuWenData* RoleClientFuWen::FindClientData(int branch, int pos, int skill_id) const {
    if (const auto runes = RuneData.find({branch, pos}); runes != RuneData.end())
        for (const ClientFuWenData& rune : runes->second)
            if (rune.data->NewSkillID == skill_id) return &rune;
    return nullptr;
}

const ClientLogic::SkillInfo* RoleClientFuWen::GetSkillInfo(int skill_id) {
    const auto* skill = Combat() ? &Combat()->GetSkill(static_cast<std::uint32_t>(skill_id)) : nullptr;
    return skill && skill->IsValid() ? skill : nullptr;
}

bool RoleClientFuWen::UseFuWen(int id) {
    if (Battle::IsPVPBattle()) return true;
    const ClientFuWenData* rune = FindClientData(CurrentBranch, CurrentRandomPos, id);
    PlayerSkill* skills = _Role->Ele<PlayerSkill>();
    // The cost is a threshold and not the price: with 70 energy a rune of cost 50 may be used, and
    // the energy falls to 0.
    if (!skills || !rune || energy < rune->data->cost) return false;
    if (const FuWenData& row = *rune->data; row.useType == FuWenData::ReplacesSkill) {
        if (!skills->ReplaceSkill(row.weaponType, row.skillIndex, *rune)) return false;
    } else {
        RoleSkillInstance* common = skills->SetCommonSkill(*rune);
        if (!common) return false;
        // The common skill is for one use: this handler removes it when its spell starts.
        common->OnSpellStart.Add({this, &RoleClientFuWen::StartCommonSkill});
    }
    // Reached after the skill is in its place; a failure above leaves the energy as it was. The
    // clamp turns the full amount into whatever was there.
    UpdateEnergy(-MaxEnergyCount);
    return true;
}

void RoleClientFuWen::StartCommonSkill(RoleSkillInstance& instance) {
    // It lives on, and is used again, if it is also one of the weapon's.
    instance.OnSpellStart.Remove({this, &RoleClientFuWen::StartCommonSkill});
    auto* skills = _Role->Ele<PlayerSkill>();
    // Another rune may have taken the common place in the meantime, and that one must stay. False,
    // because the skill is just starting and must not be stopped.
    if (skills->CommonSkillInstance() == &instance) skills->RemoveCommonSkill(false);
}
