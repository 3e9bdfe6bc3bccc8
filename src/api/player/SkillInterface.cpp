/*
 * Lets scripts use skills, ask the server for improvements and read skills, runes and cool-downs
 * into tables that they pass in. Reads mostly go through Combat() and Config(); GetSlotSkillID and
 * GetSkillCD turn to the role's own skill object when the map isn't a server map. Rune details are
 * found by FindRune and cached in the world by GetRuneInfo, so scripts have to call
 * CleanUpRuneDataList after a change that the cached entries should show. BindSkillInterface ties
 * the script names to the functions.
 */
#include "api/player/PlayerFacades.h"
#include "base/Statics.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/combat/CombatLogic.h"
#include "ui/text/GUIToolkit.h"
#include "world/roles/Player.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"

// Using, improving and describing the main player's skills and runes: by the logic's modules on a server map, by its
// role on a map of the client's own.

namespace LuaInterfaces::Facade {

// Stands outside the unnamed namespace, so other source files can link to it.
CombatLogic& Combat() { return LogicModule<CombatLogic>(); }

namespace {

constexpr uint32_t RuneSkills = 10; // a rune's skill is ten times its id, and its quality

// Hands out a reference, so the script variable's setter writes to the very number that FindRune
// reads. The value has to stay below RuneSkills: with a limit of 10, the range of rune 305 would
// reach 3060, which belongs to rune 306.
int32_t& MaxRuneQuality() {
    struct Quality {
        int32_t most = 6;
    };
    static base::StaticSlot<Quality, base::ResetStage::Scripts> quality;
    return quality.Get().most;
}

RoleSkill* RoleSkills() { return CurrentRole() ? CurrentRole()->Skill() : nullptr; }

// UseAttack and UseSkill call this before their own command, so that a skill recorded earlier is
// cleared before the new one starts. Without a character it does nothing.
void ClearDelayRecordSkillInfo() {
    if (const auto& player = MainCharacter())
        player->DoEvent(Client::CHARACTGER_EVENT::CHARACTER_CLEAR_RECORD_SKILL, base::ObjectRef(player));
}
void UseAttack(SKILL_POS pos) {
    ClearDelayRecordSkillInfo();
    Command().UseAttack(pos, INVALID_ID, true);
}
void UseSkill(int32_t skillID) {
    if (!IsServerMap()) return;
    ClearDelayRecordSkillInfo();
    Command().UseSkill(static_cast<uint32_t>(skillID), INVALID_ID, true);
}
// The role's skills are fetched only while there is an acting role. The event goes out after
// UseSkillByID has reported success, so a failed use leaves the interface as it was.
void UseTempSkill() {
    if (RoleSkill* skills = Client::ActingRole() ? RoleSkills() : nullptr;
        skills && skills->UseSkillByID(skills->TempSkill(), {}))
        UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_ADD_TEMP_SKILL, false);
}

void ChangeWeapon() { Command().ChangeWeapon(); }

// Improvements. The server decides whether the player can afford them.
constexpr uint8_t Several = 1; // the command of a service
// Packs two numbers into one service argument, the first in the upper 32 bits: Pair(5, 3) is 5 *
// 4294967296 + 3 = 21474836483. The low number must not be negative, because it is widened with
// its sign before the addition and would then take one from the upper half.
int64_t Pair(int32_t high, int32_t low) {
    return static_cast<int64_t>((static_cast<uint64_t>(high) << 32) + static_cast<uint64_t>(low));
}

// One skill or rune per call, under command 0; the calls for many use Several. The service is a
// template argument, so each script name is bound to its own instance.
template<NPC_SERVICE_TYPE Service>
void Improve(uint32_t skill_id) {
    NpcService(Service, 0, {skill_id});
}
// Wraps any network request that takes a single id. The request is a template argument, which
// gives the binder a plain function to register for each one.
template<void (NetworkInterface::*Request)(uint32_t)>
void Ask(int32_t id) {
    (Net().*Request)(static_cast<uint32_t>(id));
}
// Sends the same request as SkillBranckLevelUp; the two differ in the type of the argument that
// the script may pass.
void AskSkillOneKeyLevelUp(int32_t branch) { Net().AskOneKeySkillLevelUp(branch); }
void SkillBranckLevelUp(uint8_t branch) { Net().AskOneKeySkillLevelUp(branch); }
void AskRuneCoreLevelUp() { Net().AskRuneCoreLevelUp(); }
// Each value carries a skill's id in the upper half and what is added to it in the lower half. The
// server is sent four values in one request.
void SkillLevelUpAll(int skill1, int add1, int skill2, int add2, int skill3, int add3, int skill4, int add4) {
    NpcService(NPC_SERVICE_SKILL_LEVELUP, Several,
               {Pair(skill1, add1), Pair(skill2, add2), Pair(skill3, add3), Pair(skill4, add4)});
}
// No ids are sent, so the place of a number tells which rune it is for. Within a pair the later
// number takes the upper half: add1 = 1 and add2 = 2 give 2 * 4294967296 + 1 = 8589934593. The
// seventh has no partner and travels alone as the fourth value.
void RuneLevelUpAll(int add1, int add2, int add3, int add4, int add5, int add6, int add7) {
    NpcService(NPC_SERVICE_RUNE_LEVELUP, Several, {Pair(add2, add1), Pair(add4, add3), Pair(add6, add5), add7});
}

// What the configuration lists.
void GetCommonSkills(LuaTable table) { PushValues(table, Config().GetCommonSkills()); }
int32_t GetRuneIDByRuneItemID(int32_t runeItemID) { return Config().GetRuneIDByRuneItemID(runeItemID); }
void GetRuneIDByJobBranchPos(int32_t job_type, uint8_t branch, uint8_t skill_pos, LuaTable table) {
    PushValues(table, base::Deref(Config().GetRuneIDByJobBranchPos(job_type, branch, skill_pos), "list of runes"));
}
void GetRuneSkillIDByJobBranchPos(int32_t job_type, uint8_t branch, uint8_t skill_pos, LuaTable table) {
    PushValues(table, base::Deref(Config().GetRuneSkillIDByJobBranchPos(job_type, branch, skill_pos), "list of runes"));
}
/// The ids of the runes, not of their skills.
void GetCurrentRuneSkillIDByBranchPos(uint8_t branch, uint8_t skill_pos, LuaTable table) {
    GetRuneIDByJobBranchPos(LogicPlayer().GetRole(), branch, skill_pos, table);
}

const auto& UsualSkills(int32_t job) {
    return base::Deref(Config().GetInitUsualSkillByJob(job), "skills of the profession");
}
void GetCurrentJobBranchSkill(uint8_t branch, LuaTable table) {
    PushValues(table, base::Deref(UsualSkills(LogicPlayer().GetRole()).Find(branch), "skills of the branch"));
}
// Lists the skills of branches 0 and 1 one after the other under running keys: with four skills in
// branch 0, branch 1 begins at key 5. The profession comes from the current role here, and without
// a role the table stays as it was.
void GetCurrentSkillList(LuaTable table) {
    if (!CurrentRole()) return;
    const auto& branches = UsualSkills(CurrentRole()->JopType());
    int key = 0;
    for (int32_t branch = 0; branch < std::min(2, static_cast<int32_t>(branches.size())); ++branch)
        for (const uint32_t id : base::Deref(branches.Find(branch), "skills of the branch")) table.Push(++key, id);
}
RowPtr GetSkillTemplateConfBySkillID(int32_t skillID) {
    return Config().GetSkillTemplateConfBySkillID(static_cast<uint32_t>(skillID));
}

/// The skills that the player begins with at the place of that one; null without a character.
const LogicClientConfig::IDList* InitSkillsBeside(uint32_t skill_id) {
    // Branch and place are taken from the skill's own template row, then looked up for the
    // player's profession. Null also comes back when the skill has no such row, so callers must
    // test the result.
    const RowPtr row = MainCharacter() ? Config().GetSkillTemplateConfBySkillID(skill_id) : nullptr;
    if (!row) return nullptr;
    return Config().GetInitSkillByJobBranchPos(LogicPlayer().GetRole(), static_cast<uint8_t>(row->GetInt("Branch", -1)),
                                               static_cast<uint8_t>(row->GetInt("Pos", -1)));
}
bool IsInitSkill(uint32_t skill_id, uint8_t /*pos*/) {
    // The place isn't taken from the script, since InitSkillsBeside reads it from the
    // configuration.
    const auto* skills = InitSkillsBeside(skill_id);
    return skills && std::ranges::count(*skills, skill_id) > 0;
}

/// In the best quality that the player has learned. Its level is that of the skill which it changes.
Client::RuneInfoData FindRune(int32_t rune_id) {
    // Rune 305 has the plain skill 3050, and with a limit of 6 its learned forms lie between 3050
    // and 3056.
    const uint32_t plain = static_cast<uint32_t>(rune_id) * RuneSkills;
    const SkillInfo* best = nullptr;
    // The highest id in the range wins, whatever the order of the learned skills: 3054 beats 3052.
    // The lower bound is tested before the subtraction because the ids are unsigned, and the
    // difference is widened so that it compares as a signed number with the limit.
    for (const SkillInfo* skill : Combat().GetSkills().GetLearned())
        if (skill->SkillID >= plain && int64_t{skill->SkillID - plain} <= MaxRuneQuality() &&
            (!best || skill->SkillID > best->SkillID))
            best = skill;
    // A rune that isn't learned is described by its plain skill at level 1 and marked inactive. If
    // the configuration doesn't know that skill either, the id is -1.
    if (!best)
        return {
            Config().GetSkillConf(plain) ? static_cast<int>(plain) : -1, 1, Combat().GetRuneLevel(plain), 0, 0, false};
    // The first initial skill at the same branch and place lends its level. Where there is none,
    // the level is 1.
    const auto* changed = InitSkillsBeside(best->SkillID);
    const int level = changed && !changed->empty() ? Combat().GetSkill(changed->front()).Level : 1;
    return {static_cast<int>(best->SkillID),
            level,
            Combat().GetRuneLevel(best->SkillID),
            best->RuneQuality,
            best->RuneStar,
            true};
}

/// Remembered until the scripts call CleanUpRuneDataList.
void GetRuneInfo(int32_t rune_id, LuaTable table) {
    if (!table || !World()) return;
    auto& known = World()->GetRuneDataList();
    // This has to be asked before the map is indexed, because indexing inserts an entry and would
    // make every rune look known.
    const bool isKnown = known.contains(rune_id);
    const Client::RuneInfoData rune = isKnown ? known[rune_id] : known[rune_id] = FindRune(rune_id);
    table.Push("skillid", rune.SkillID);
    table.Push("level", rune.Level);
    // For a cached rune the level is read anew, so it follows level-ups without a clean-up. Skill
    // id, skill level, quality, star and activity keep their cached values. A new entry has just
    // had its level read by FindRune.
    table.Push("runelevel", isKnown ? Combat().GetRuneLevel(static_cast<uint32_t>(rune.SkillID)) : rune.RuneLevel);
    table.Push("runestage", rune.RuneQuality);
    table.Push("runestar", rune.RuneStar);
    table.Push("isactive", rune.IsActive);
}
void CleanUpRuneDataList() {
    if (World()) World()->CleanUpRuneDataList();
}

// Writes into the caller's table and returns nothing. GetUsualSkillInfo ends here too, so both
// script overloads fill the same keys.
void GetSkillInfo(int32_t skill_id, LuaTable table) {
    if (!table) return;
    const SkillInfo& skill = Combat().GetSkill(static_cast<uint32_t>(skill_id));
    table.Push("name", skill.GetName());
    table.Push("level", skill.Level);
    table.Push("runelevel", skill.RuneLevel);
    table.Push("runestage", skill.RuneQuality);
    table.Push("runestar", skill.RuneStar);
    table.Push("config", skill.GetSkillConfig());
    table.Push("tmpconfig", skill.GetSkillTmpConfig());
    table.Push("skillid", static_cast<int32_t>(skill.SkillID));
}
/// `pos` counts the usual skills from 0.
void GetUsualSkillInfo(int32_t branch, int32_t pos, LuaTable table) {
    // A missing table or an unknown branch ends the call with nothing written.
    const auto* skills = table ? UsualSkills(LogicPlayer().GetRole()).Find(branch) : nullptr;
    if (!skills) return;
    // Several skills can share a branch and a place, so the first active one is taken. For `pos` 2
    // the row's Pos must be SP_USUAL_SKILL_BEGIN + 2; the sum is made in 64 bits so that a large
    // number from a script can't overflow. With no match the table stays as it was.
    for (const uint32_t id : *skills) {
        const RowPtr row = Config().GetSkillTemplateConfBySkillID(id);
        if (row && row->GetInt("Branch", -1) == branch &&
            row->GetInt("Pos", -1) == int64_t{pos} + SP_USUAL_SKILL_BEGIN && Combat().IsActiveSkill(id))
            return GetSkillInfo(static_cast<int32_t>(id), table);
    }
}
std::string GetSkillDesc(int32_t skill_id) {
    const SkillInfo& skill = Combat().GetSkill(static_cast<uint32_t>(skill_id));
    // A negative id or an invalid skill gives an empty text. The skill itself is passed along to
    // ParseDesc together with its raw description.
    return skill_id >= 0 && skill.IsValid() ? GUIToolkit::ParseDesc(std::string(skill.GetDescInfo()), &skill)
                                            : std::string();
}

// Puts a missing slot and an inactive one on the same footing: both give -1.
int32_t SkillOf(const SkillSlotInfo* slot) { return slot && slot->IsActive ? static_cast<int32_t>(slot->SkillID) : -1; }
int32_t GetSkillIDBySlot(uint8_t slot_pos) {
    return SkillOf(&base::Deref(Combat().GetSkillSlot(slot_pos), "skill slot"));
}
bool IsRuneSkill(uint8_t slot_pos) {
    // With no active skill in the slot, -1 is looked up as 4294967295, and an absent row makes the
    // answer false.
    const RowPtr row = GetSkillTemplateConfBySkillID(SkillOf(Combat().GetSkillSlot(slot_pos)));
    return row && row->GetInt("SubType", -1) == SkillInfo::RuneType;
}
int32_t GetSlotSkillID(SKILL_POS skill_pos) {
    if (IsServerMap()) return SkillOf(Combat().GetSkillSlotBySkillPos(skill_pos));
    // Positions before the usual skills are refused here, since the subtraction below would
    // otherwise wrap round to a huge index.
    if (!RoleSkills() || skill_pos < SP_USUAL_SKILL_BEGIN) return -1;
    const auto& usual = RoleSkills()->NormalSkillInstance();
    // The role's list starts at the first usual skill, so SP_USUAL_SKILL_BEGIN + 2 reads entry 2.
    // Entries may be null, and those give -1 like an index past the end.
    const auto index = static_cast<std::size_t>(skill_pos - SP_USUAL_SKILL_BEGIN);
    return index < usual.size() && usual[index] ? usual[index]->ID() : -1;
}

// Serves items and coins alike, depending on the cost function given as template argument. The
// table gets the key at 1, the amount at 2, the per cent flag at 3 and any further arguments from
// 4 on. Without a cost it isn't touched.
template<DBCPtr (*Cost)(int, int, int)>
void GetRuneStarCost(int32_t RuneStage, int32_t RuneStar, int32_t Qua, LuaTable table) {
    const DBCPtr cost = Cost(RuneStage, RuneStar, Qua);
    if (!cost) return;
    table.Push(1, cost->KeyInt);
    table.Push(2, cost->IntValue);
    table.Push(3, cost->IsPecent == 1);
    int key = 3;
    for (const int32_t argument : cost->IntArray) table.Push(++key, argument);
}

// Scripts that pass just the id reach this with ignoreActive set to true.
int32_t GetSkillFightValue(uint32_t skill_id, bool ignoreActive) {
    return Combat().SkillFighting(skill_id, ignoreActive);
}
// Counts learned skills of the rune type, with ignoreActive false, unlike the script call that
// takes an id alone. The sum is kept in 64 bits and narrowed at the end.
int32_t GetAllRuneSkillFightValue() {
    int64_t sum = 0;
    for (const SkillInfo* skill : Combat().GetSkills().GetLearned())
        if (skill->GetTemplateType() == SkillInfo::RuneType) sum += Combat().SkillFighting(skill->SkillID, false);
    return static_cast<int32_t>(sum);
}
int32_t GetRuneMasterFightValue(int32_t level) {
    // Entries with the same key are added up before they are valued: 10 and 15 for one property
    // count as 25. A level without a row is valued as an empty list.
    LogicClientConfig::Map<int32_t, int32_t> properties;
    if (const RowPtr row = Config().GetRow("Level", level))
        for (const auto& property : row->GetDBCList("RuneMasterProp")) properties[property.KeyInt] += property.IntValue;
    return Config().PropListFighting(properties);
}

/// In milliseconds; but what is left of a cool-down that the server counts in seconds is in seconds.
void GetSkillCD(int32_t skill_pos, LuaTable table) {
    constexpr float Milliseconds = 1000;
    if (skill_pos < 0 || skill_pos >= SP_END) return;
    // Position 0 is slot 0 as it stands; the others are translated by the combat module. The slot
    // serves the server's cool-downs, while the role's own are asked for by position.
    const uint8_t slot =
        skill_pos == 0 ? 0 : Combat().GetMainPlayer_SKILL_NORMAL_SLOT_2_POS(static_cast<uint8_t>(skill_pos));
    // On a server map a slot without a cool-down leaves the table untouched. Elsewhere the role's
    // times are multiplied up, so 1.5 becomes 1500.
    if (IsServerMap()) {
        const CD* cd = Combat().FindCDItem(slot);
        if (!cd) return;
        table.Push("TotalTime", Client::GetCDTotalTime(cd->ID));
        table.Push("LeftTime", cd->GetLeftTime());
    } else if (const RoleSkill* skills = RoleSkills()) {
        table.Push("TotalTime", skills->GetSkillTotalCDByIndex(skill_pos) * Milliseconds);
        table.Push("LeftTime", skills->GetSkillLeftCDByIndex(skill_pos) * Milliseconds);
    }
}
int32_t GetCDID(uint8_t slot_pos) {
    const CD* cd = Combat().FindCDItem(slot_pos);
    return cd ? cd->ID : -1;
}
// Takes a cool-down's id, such as GetCDID returns, and not a slot. An unknown or no longer valid
// one has 0 left. Scripts reach it under two names, GetCD and GetCDLeftTime.
int32_t GetCD(int32_t cd_id) {
    const CD* cd = LogicModule<CDLogic>().FindCD(cd_id);
    return cd && cd->IsValid() ? static_cast<int32_t>(cd->GetLeftTime()) : 0;
}
// Takes a position and translates it to a slot first, whereas GetCDID expects the slot itself.
bool IsSkillCD(uint8_t skill_pos) { return Combat().IsCD(Combat().GetMainPlayer_SKILL_NORMAL_SLOT_2_POS(skill_pos)); }

} // namespace

void BindSkillInterface(script::State& state) {
    // The strings are what scripts call, so their spelling has to stay even where it differs from
    // the function behind it. Two functions under one name are overloads told apart by their
    // arguments.
    state.GetModule("LuaInterfaces.SkillInterface")
        .Variable(
            "MaxRuneQuality", [] { return MaxRuneQuality(); }, [](int32_t quality) { MaxRuneQuality() = quality; })
        .Function("UseAttack", &UseAttack)
        .Function("ClearDelayRecordSkillInfo", &ClearDelayRecordSkillInfo)
        .Function("UseSkill", &UseSkill)
        .Function("UseTempSkill", &UseTempSkill)
        .Function("ChangeWeapon", &ChangeWeapon)
        .Function("AskSkillLevelUp", &Ask<&NetworkInterface::AskSkillLevelUp>)
        .Function("AskAvticeRune", &Ask<&NetworkInterface::AskClickActive>)
        .Function("AskRuneLevelUp", &Ask<&NetworkInterface::AskRuneLevelUp>)
        .Function("AskRuneUpStar", &Ask<&NetworkInterface::AskRuneUpStar>)
        .Function("AskRuneQualityUp", &Ask<&NetworkInterface::AskRuneQualityUp>)
        .Function("AskSkillOneKeyLevelUp", &AskSkillOneKeyLevelUp)
        .Function("AskRuneCoreLevelUp", &AskRuneCoreLevelUp)
        .Function("SkillBranckLevelUp", &SkillBranckLevelUp)
        .Function("SkillLevelUp", &Improve<NPC_SERVICE_SKILL_LEVELUP>)
        .Function("RuneLevelUp", &Improve<NPC_SERVICE_RUNE_LEVELUP>)
        .Function("RuneStarUp", &Improve<NPC_SERVICE_RUNE_STARUP>)
        .Function("RuneQualityUp", &Improve<NPC_SERVICE_RUNE_STAGEUP>)
        .Function("SkillLevelUpAll", &SkillLevelUpAll)
        .Function("RuneLevelUpAll", &RuneLevelUpAll)
        .Function("GetCommonSkills", &GetCommonSkills)
        .Function("GetRuneIDByRuneItemID", &GetRuneIDByRuneItemID)
        .Function("GetCurrentRuneSkillIDByBranchPos", &GetCurrentRuneSkillIDByBranchPos)
        .Function("GetRuneIDByJobBranchPos", &GetRuneIDByJobBranchPos)
        .Function("GetRuneSkillIDByJobBranchPos", &GetRuneSkillIDByJobBranchPos)
        .Function("GetCurrentSkillList", &GetCurrentSkillList)
        .Function("GetCurrentJobBranchSkill", &GetCurrentJobBranchSkill)
        .Function("CleanUpRuneDataList", &CleanUpRuneDataList)
        .Function("GetRuneInfo", &GetRuneInfo)
        .Function("GetSkillInfo", &GetSkillInfo, &GetUsualSkillInfo)
        .Function("GetSkillTemplateConfBySkillID", &GetSkillTemplateConfBySkillID)
        .Function("IsInitSkill", &IsInitSkill)
        .Function("IsRuneSkill", &IsRuneSkill)
        .Function("GetSkillIDBySlot", &GetSkillIDBySlot)
        .Function("GetSlotSkillID", &GetSlotSkillID)
        .Function("GetSkillDesc", &GetSkillDesc)
        .Function("GetRuneStarItems", &GetRuneStarCost<&GUIToolkit::GetRuneStarUpItems>)
        .Function("GetRuneStarMoney", &GetRuneStarCost<&GUIToolkit::GetRuneStarUpCoins>)
        .Function(
            "GetSkillFightValue", [](uint32_t skill_id) { return GetSkillFightValue(skill_id, true); },
            &GetSkillFightValue)
        .Function("GetAllRuneSkillFightValue", &GetAllRuneSkillFightValue)
        .Function("GetRuneMasterFightValue", &GetRuneMasterFightValue)
        .Function("GetSkillCD", &GetSkillCD)
        .Function("GetCDTotalTime", &Client::GetCDTotalTime)
        .Function("GetCDLeftTime", &GetCD)
        .Function("GetCDID", &GetCDID)
        .Function("GetCD", &GetCD)
        .Function("IsSkillCD", &IsSkillCD);
}

} // namespace LuaInterfaces::Facade
