/*
 * Shows scripts which runes sit in the main player's skill slots and passes on requests to mount,
 * equip, remove or reset them. The slots come from CombatLogic; on a map of the client's own,
 * GetRuneSlotInfo and SelectRuneSkill work with the current role's RoleClientFuWen instead. Both
 * sources end in PushRune, so scripts read one table layout whichever map they are on.
 */
#include "api/player/PlayerFacades.h"
#include "logic/modules/combat/CombatLogic.h"
#include "world/roles/Player.h"
#include "world/skills/RoleClientFuWen.h"

// The runes in the slots of the skill bar. On a map of the client's own they are drawn during the fight.

namespace LuaInterfaces::Facade {

namespace {

// Has no members and serves only as the type under which OpenFacadeClass registers the module.
struct RuneSlotInterface {};

// For callers that need the slot to exist. IsEquipRune and IsSlotEquipRune have an answer for a
// missing slot and therefore call GetSkillSlot themselves.
const SkillSlotInfo& Slot(uint8_t slot_pos) { return base::Deref(Combat().GetSkillSlot(slot_pos), "skill slot"); }
RoleClientFuWen* RoleRunes() { return CurrentRole() ? CurrentRole()->Ele<RoleClientFuWen>() : nullptr; }

/// A rune that is missing leaves its keys free.
void PushRune(LuaTable& table, int index, const SkillInfo& rune, int32_t usualSkill) {
    // Each rune owns four keys, counted from 1: index 0 fills 1 to 4, index 2 fills 9 to 12.
    constexpr int RuneInfoNum = 4;
    table.Push(index * RuneInfoNum + 1, rune.GetIcon());
    table.Push(index * RuneInfoNum + 2, usualSkill);
    table.Push(index * RuneInfoNum + 3, rune.GetName());
    table.Push(index * RuneInfoNum + 4, rune.SkillID);
}

void SetSlotRuneInfo(const SkillSlotInfo& slot, LuaTable& table) {
    for (int i = 0; i < slot.RuneIDList.GetSize(); ++i)
        if (const SkillInfo& rune = Combat().GetSkill(slot.RuneIDList[i]); rune.IsValid())
            PushRune(table, i, rune, rune.GetPos() - SP_USUAL_SKILL_BEGIN);
}

bool IsOpenRuneSlot(uint8_t slot) { return Slot(slot).IsSpread != 0; }

/// On a map of the client's own, each call draws anew.
void GetRuneSlotInfo(uint8_t slot, LuaTable table) {
    // A slot that is not open leaves the table untouched. The void() gives both branches of the
    // conditional the same type.
    if (IsServerMap()) return IsOpenRuneSlot(slot) ? SetSlotRuneInfo(Slot(slot), table) : void();
    std::vector<const SkillInfo*> drawn;
    // The call fills the list and returns the skill's offset within its branch; without a role's
    // runes the offset is 0 and the list stays empty, yet the event below is still raised.
    const int usualSkill = RoleRunes() ? RoleRunes()->RandomRunePos(drawn) : 0;
    // Turns the offset into a position on the whole skill bar by adding the start of the branch's
    // block.
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_RUNE_SKILL_SLOT,
                          usualSkill + SP_NORMAL_SKILL_NUM * GetMainPlayerBranch() + SP_USUAL_SKILL_BEGIN, false);
    for (int i = 0; i < std::ssize(drawn); ++i)
        if (const SkillInfo* rune = base::At(drawn, i)) PushRune(table, i, *rune, usualSkill);
}
void GetRuneSettingInfo(uint8_t slot, LuaTable table) {
    if (IsServerMap()) SetSlotRuneInfo(Slot(slot), table);
}

// Each kind of map uses its own arguments: the server's request needs the two positions and
// ignores skill_id, the client's draw needs only skill_id.
void SelectRuneSkill(uint8_t pos, uint8_t sp_pos, int32_t skill_id) {
    if (IsServerMap())
        Combat().MountRune_OnRequest(pos, sp_pos);
    else if (RoleRunes())
        RoleRunes()->UseFuWen(skill_id);
}

uint8_t Get_SKILL_NORMAL_SLOT_2_POS(uint8_t pos) { return Combat().GetMainPlayer_SKILL_NORMAL_SLOT_2_POS(pos); }
uint8_t Get_SKILL_POS_2_SLOT(uint8_t slot_pos) {
    return CombatLogic::Get_SKILL_POS_2_SLOT(GetMainPlayerBranch(), slot_pos);
}
void EquipRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos, uint32_t rune_id) {
    Combat().EquipRune_OnRequest(slot_pos, spread_pos, rune_id);
}
void UnequipRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos) {
    Combat().UnequipRune_OnRequest(slot_pos, spread_pos);
}
void ResetRuneSkill(uint8_t slot_pos) { Combat().ResetRune_OnRequest(slot_pos); }
int32_t GetRuneEnergyPercent(uint8_t type) { return Combat().GetRuneEnergyPercent(type); }

// Places in a slot count from 1; -1 is none. The slots of the two common skills hold a rune in place of their skill.
int32_t IsEquipRune(uint32_t rune_id, uint8_t slot_pos) {
    constexpr uint8_t SecondCommonSlot = 13;
    const SkillSlotInfo* slot = Combat().GetSkillSlot(slot_pos);
    if (!slot) return -1;
    // Slot 0 goes on to search its rune list when this does not match, while slot 13 is kept out
    // of the loop and ends at -1.
    if ((slot_pos == 0 || slot_pos == SecondCommonSlot) && rune_id == slot->RealSkillID) return 1;
    for (int i = 0; slot_pos != SecondCommonSlot && i < slot->RuneIDList.GetSize(); ++i)
        if (slot->RuneIDList[i] == rune_id) return i + 1;
    return -1;
}
bool IsSlotEquipRune(uint8_t slot_pos) {
    const SkillSlotInfo* slot = Combat().GetSkillSlot(slot_pos);
    return slot && slot->RealSkillID != INVALID_ID;
}
// Finds the place where a skill could be put; -1 means that it is already in the slot or that no
// place is free.
int32_t GetEquipSlot(uint8_t slot_pos, uint32_t skill_id) {
    const SkillSlotInfo& slot = Slot(slot_pos);
    // Slot 0 has a single place, which is free while its SkillID is INVALID_ID.
    if (slot_pos == 0) return slot.SkillID == INVALID_ID ? 1 : -1;
    int32_t place = -1;
    // Runs from back to front so that the last free place noted is the lowest, and through the
    // whole list so that a duplicate is found wherever it is. If only the first of three places is
    // taken, by another rune, the answer is 2.
    for (int i = slot.RuneIDList.GetSize(); i-- > 0;) {
        if (slot.RuneIDList[i] == skill_id) return -1;
        if (slot.RuneIDList[i] == INVALID_ID) place = i + 1;
    }
    return place;
}

void PushRuneIDs(const SkillSlotInfo& slot, LuaTable& table) {
    for (int i = 0; i < slot.RuneIDList.GetSize(); ++i) table.Push(i + 1, static_cast<int32_t>(slot.RuneIDList[i]));
}
void GetEquipRuneID(uint8_t slot_pos, LuaTable table) {
    // Slot 0 reports its skill under key 1 instead of a rune list.
    slot_pos == 0 ? table.Push(1, static_cast<int32_t>(Slot(0).SkillID)) : PushRuneIDs(Slot(slot_pos), table);
}
void GetEquipRuneIDByPos(uint8_t pos, LuaTable table) {
    PushRuneIDs(base::Deref(Combat().GetSkillSlotBySkillPos(SKILL_POS{pos}), "skill slot"), table);
}
void GetSlotSkillsCurrentBranch(LuaTable table) {
    // Each branch has a block of SP_NORMAL_SKILL_NUM positions: branch 0 starts at
    // SP_USUAL_SKILL_BEGIN, branch 1 one block later.
    const int first = SP_NORMAL_SKILL_NUM * GetMainPlayerBranch() + SP_USUAL_SKILL_BEGIN;
    for (int i = 0; i < SP_USUAL_SKILL_NUM; ++i) table.Push(i + 1, Slot(static_cast<uint8_t>(first + i)).SkillID);
}

} // namespace

void BindRuneSlotInterface(script::State& state) {
    OpenFacadeClass<RuneSlotInterface>(state, "LuaInterfaces.RuneSlotInterface")
        .Function("GetRuneSlotInfo", &GetRuneSlotInfo)
        .Function("GetMainPlayerBranch", &GetMainPlayerBranch)
        .Function("IsOpenRuneSlot", &IsOpenRuneSlot)
        .Function("SelectRuneSkill", &SelectRuneSkill)
        .Function("Get_SKILL_NORMAL_SLOT_2_POS", &Get_SKILL_NORMAL_SLOT_2_POS)
        .Function("Get_SKILL_POS_2_SLOT", &Get_SKILL_POS_2_SLOT)
        .Function("EquipRune_OnRequest", &EquipRune_OnRequest)
        .Function("UnequipRune_OnRequest", &UnequipRune_OnRequest)
        .Function("IsEquipRune", &IsEquipRune)
        .Function("IsSlotEquipRune", &IsSlotEquipRune)
        .Function("GetEquipSlot", &GetEquipSlot)
        .Function("GetEquipRuneID", &GetEquipRuneID)
        .Function("GetEquipRuneIDByPos", &GetEquipRuneIDByPos)
        .Function("GetSlotSkillsCurrentBranch", &GetSlotSkillsCurrentBranch)
        .Function("GetRuneSettingInfo", &GetRuneSettingInfo)
        .Function("ResetRuneSkill", &ResetRuneSkill)
        .Function("GetRuneEnergyPercent", &GetRuneEnergyPercent);
}

} // namespace LuaInterfaces::Facade
