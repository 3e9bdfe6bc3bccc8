/*
 * Answers script queries about the main player from its logic object, its detail record and
 * several logic modules, and passes a few settings and requests the other way. Before a character
 * has been chosen the getters differ: many return a fixed value of their own, while those built on
 * Chosen or Detail go through base::Deref and have none. Property numbers that come from scripts
 * pass through Checked, whereas ExtProp takes the fixed property types used here. Queries about
 * other characters start from an object id or a GUID and tolerate one that is not found.
 * BindPropertyInterface publishes the functions, and the three getters outside the anonymous
 * namespace are shared through PlayerFacades.h.
 */
#include "api/player/PlayerFacades.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/player/SceneLogic.h"
#include "presentation/characters/MonsterOwnership.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "world/roles/Player.h"
#include "world/roles/RoleAttribute.h"

// What the main player is and has, and a little about the characters around it.

namespace LuaInterfaces::Facade {

namespace {

/// The main player's object serves the whole run, but stands for somebody only once a character has been chosen.
bool HasPlayer() { return LogicPlayer().GetCharGUID() != INVALID_ID || LogicPlayer().IsValid(); }
// Hands base::Deref a null pointer while nobody has been chosen, so a getter built on this has no
// fallback of its own. One that needs a fallback must ask HasPlayer first, as ExtProp does.
ClientMainPlayer& Chosen() { return base::Deref(HasPlayer() ? &LogicPlayer() : nullptr, "main player"); }
const PlayerDetail& Detail() { return Chosen().GetPlayerDetail().Detail; }

// The value fits into uint8_t, so the byte-sized getters and the int32_t ones can return the same
// number; anything larger would be cut off in the former.
constexpr int32_t NoNumber = 255; // what scripts get for some numbers in place of -1

// The test comes before the subscript because the type is chosen by a script. With 10 properties,
// 0 to 9 are read, while -1 and 10 go to ThrowIndexOutOfRange.
int32_t Checked(const CArray<int32_t>& properties, int32_t type) {
    if (type < 0 || type >= properties.GetSize())
        base::ThrowIndexOutOfRange(type, static_cast<std::size_t>(properties.GetSize()));
    return properties[type];
}
// The caller picks the fallback, since 0, -1 and 255 are all in use for different properties. The
// type is not checked here, so pass only known property types; numbers from scripts belong in
// GetMainPlayerExtProperty.
int32_t ExtProp(int32_t type, int32_t withoutPlayer) { return HasPlayer() ? Detail().ExtProp[type] : withoutPlayer; }

uint8_t GetMainPlayerRole() { return HasPlayer() ? LogicPlayer().GetRole() : NoNumber; }
// Packs both numbers into one: role 2 with branch 1 gives 21. The result can be taken apart again
// only while the branch stays below 10. The branch is used as stored, without the step from
// INVALID_ID to 0 that GetMainPlayerBranch makes.
int32_t GetMainPlayerRoleBranchIndex() {
    return HasPlayer() ? LogicPlayer().GetRole() * 10 + LogicPlayer().GetBranch() : NoNumber;
}
uint16_t GetMainPlayerFormID() { return LogicPlayer().GetBaseInfo()->FormID; }
int32_t GetMainPlayerFight() { return HasPlayer() ? Detail().BaseProp[PropertyType::FIGHTING] : NoNumber; }
int32_t GetCamp() { return HasPlayer() ? Client::MainPlayerCamp() : -1; }
int32_t GetWeaponType() {
    // The cast keeps the low 16 bits of the 32-bit property before OrMinusOne sees it, so a stored
    // 65537 is handled as 1.
    return HasPlayer() ? OrMinusOne(static_cast<uint16_t>(Detail().BaseProp[PropertyType::BRANCH_B])) : -1;
}
// Without a character this is 0 where GetCamp gives -1, so a script cannot test both for the same
// value.
int32_t GetRealCampID() { return HasPlayer() ? LogicPlayer().GetRealCampID() : 0; }
int32_t GetExchangeGoldCount() { return ExtProp(PlayerPropertyType::EXCHANGE_GOLD_COUNT, -1); }
int32_t GetExchangeAccCount() { return ExtProp(PlayerPropertyType::EXCHANGE_ACC_COUNT, -1); }
bool GetMainPlayerBehaviorFlag(int32_t flag) { return LogicPlayer().GetBaseInfo()->GetBehaviorFlag(flag); }
bool IsMainPlayerMove() {
    constexpr int32_t Moving = 3;
    return GetMainPlayerBehaviorFlag(Moving);
}
uint8_t GetMainPlayerSex() { return HasPlayer() ? LogicPlayer().GetSex() : NoNumber; }
int32_t GetMainPlayerVipLevel() { return ExtProp(PlayerPropertyType::VIP_LEVEL, 0); }
int32_t GetMainPlayerModelId() { return HasPlayer() ? LogicPlayer().GetInitModelID() : 0; }
uint64_t GetMainPlayerGUID() { return LogicPlayer().GetCharGUID(); }
uint32_t GetMainPlayerUniqueID() { return LogicPlayer().GetObjID(); }
std::string_view GetMainPlayerName() { return Chosen().GetName(); }
std::string_view GetMainPlayerOrgName() { return Chosen().GetOrgName(); }
uint32_t GetMainPlayerSceneID() { return Chosen().GetSceneID(); }

/// On a map of the client's own, it is the role that gets hurt.
int32_t GetMainPlayerBaseProperty(int32_t property_type, bool is_server_prop) {
    // Read before the role is considered, so a type out of range is rejected on every kind of map.
    // It is also the answer for all properties other than MAX_HP and HP.
    const int32_t stored = Checked(Detail().BaseProp, property_type);
    // Stays null when the caller wants the server's value, when the map is the server's, or when
    // there is no current role; each of these falls through to the stored number.
    const Role* role = is_server_prop || IsServerMap() ? nullptr : CurrentRole();
    if (role && property_type == PropertyType::MAX_HP) return base::ToInt32(role->Attribute().GetMaxHP());
    // A role can be hurt below zero, but scripts get at least 0: -40 is reported as 0.
    if (role && property_type == PropertyType::HP) return std::max(base::ToInt32(role->Attribute().GetHP()), 0);
    return stored;
}
int32_t GetMainPlayerExtProperty(int32_t property_type) { return Checked(Detail().ExtProp, property_type); }
int32_t GetMainPlayerCurrency(int32_t currency_type) { return Detail().CurrencyBox.GetAmount(currency_type); }

bool IsSelfOpenVip() { return LogicModule<OtherLogic>().GetVipBox().VipMember.IsVipMember(); }
int32_t GetFixVipLevel() { return LogicModule<OtherLogic>().GetFixVipLevel(); }
int32_t GetWorldLevel() { return LogicModule<SceneLogic>().GetWorldLevel(); }

// Counts units, not slots: matching stacks of 5 and 3 give 8.
int32_t GetLotteryNum() {
    constexpr uint8_t Type = 6, SubType = 1;
    DItemBox& bag = base::Deref(LogicModule<ItemLogic>().GetItemBox(ItemBoxType::Bag), "bag");
    int32_t count = 0;
    // A null from Get ends the search, while an empty slot inside the bag is an item that is not
    // valid. The latter must be skipped with continue, or items behind it would not be counted.
    for (uint32_t slot = 0; const DItem* item = bag.Get(slot); ++slot) {
        if (!item->IsValid()) continue;
        if (const ObjClient::ClientItem view(item); view.GetType() == Type && view.GetSubType1() == SubType)
            count += item->StackCount;
    }
    return count;
}

void OnSelectCampRequest(uint8_t campType) { Net().OnSelectCamp_Request(campType); }
void SetCampResID(int32_t camp_id, int32_t res_id) { StageManager::Instance().SetCampResID(camp_id, res_id); }
void SetVIPResID(int32_t res_id) { StageManager::Instance().SetVIPResID(res_id); }

/// The height comes last.
void GetMainPlayerPOsition(LuaTable& table) {
    // Without a character the table is left as the caller passed it.
    if (!MainCharacter()) return;
    const Vec3 place = MainCharacter()->GetPosition(true);
    // A place with x 10, y 2 and z 30 goes out as 10, 30, 2.
    PushValues(table, std::array{place.x, place.z, place.y});
}
bool CanUseSkill(uint32_t skill_id) {
    return MainCharacter() && MainCharacter()->UseSkillLogic().CanUseSkill(skill_id);
}
// std::as_const selects the const subscript of the list, so that a query cannot go through an
// overload that changes it.
int32_t GetMainPlayerModelFight(int32_t model_type) {
    return std::as_const(LogicModule<BaseLogic>().GetOtherBox().FightList)[model_type];
}

uint8_t PvpRank() { return static_cast<uint8_t>(ExtProp(PlayerPropertyType::PVP_STAR, 0)); }
uint8_t PvpLevel() { return static_cast<uint8_t>(ExtProp(PlayerPropertyType::PVP_LEVEL, 0)); }
// A level without a config row and a negative requirement both come out as 0. GetMainPlayerPVPExp
// relies on this to see that there is nothing to divide by.
float PvpLevelUpExp(uint8_t pvp_rank, uint8_t pvp_level) {
    const PvpLevelConfig* level = Config().GetPvpLevelConfig(pvp_rank, pvp_level);
    return level ? static_cast<float>(std::max(level->LevelUpExp(), 0)) : 0;
}
uint32_t PvpLevelUpAward(uint8_t pvp_rank, uint8_t pvp_level) {
    const PvpLevelConfig* level = Config().GetPvpLevelConfig(pvp_rank, pvp_level);
    return level ? level->RewardItem() : 0;
}
/// As a share of what the next level needs.
float GetMainPlayerPVPExp() {
    const float needed = PvpLevelUpExp(PvpRank(), PvpLevel());
    // The test keeps a zero requirement out of the division. With 30 points of 120 needed the
    // share is 0.25; it is not capped at 1.
    return needed > 0 ? static_cast<uint8_t>(ExtProp(PlayerPropertyType::PVP_EXP, 0)) / needed : 0;
}

bool GetIsmainplayer(uint32_t objID) { return FindChar(objID) && FindChar(objID)->IsMainPlayer(); }

// Must be asked while the type is still an int32_t. After the cast to uint8_t that both callers
// make, 256 would have become 0 and passed as a valid type.
bool IsTeamType(int32_t team_type) { return team_type == 0 || team_type == 1; }
uint64_t GetPlayerTeamID(uint64_t guid, int32_t team_type) {
    const auto player = LogicObjects().GetClientPlayerByGUID(guid);
    // An unknown player and an unknown team type give the same INVALID_ID, so a script cannot tell
    // them apart by the result.
    if (!player || !IsTeamType(team_type)) return INVALID_ID;
    return player->GetModelInfo().GetTeamGUID(static_cast<uint8_t>(team_type));
}
bool IsPlayerTeamLeader(uint64_t guid, int32_t team_type) {
    const auto player = LogicObjects().GetClientPlayerByGUID(guid);
    return player && IsTeamType(team_type) && player->GetModelInfo().IsTeamLeader(static_cast<uint8_t>(team_type));
}

// Despite the name, the character is found by its object id, not by its GUID. Nothing is pushed
// when there is no such character or when it has no logic object, so scripts should be ready for
// missing keys.
void GetPlayerPropertyByGUID(uint32_t unique_id, LuaTable& table) {
    const Character* character = FindChar(unique_id);
    const auto object = character ? character->GetClientLogicObj() : nullptr;
    if (!object) return;
    table.Push("ObjID", object->GetObjID());
    table.Push("CharGUID", object->GetCharGUID());
    table.Push("name", object->GetName());
    table.Push("level", object->GetLevel());
    table.Push("totalHp", object->GetMaxHP());
    table.Push("curHp", object->GetCurHP());
    table.Push("realMaxHp", object->GetRealMaxHP());
    table.Push("realHp", object->GetRealHP());
    table.Push("storeHp", object->GetStoreHP());
    table.Push("maxstoreHp", object->GetMaxStoreHP());
    table.Push("HpPct", object->GetHPPct());
    table.Push("isMonster", object->IsMonster());
    // The key is pushed for monsters alone; for other characters scripts find it unset rather than
    // false.
    if (object->IsMonster()) table.Push("isBoss", Client::TargetSummary::Of(character).isBoss);
    table.Push("isPlayer", object->IsPlayer());
    // The keys up to here apply to every kind of object. Those below need the model info of a
    // player, so anything else stops at the failed cast.
    const auto* player = dynamic_cast<const ClientPlayer*>(object.Get());
    if (!player) return;
    table.Push("GuildID", player->GetModelInfo().GuildID);
    table.Push("GuildName", player->GetModelInfo().GuildName.GetString());
    table.Push("Role", player->GetRole());
    table.Push("Sex", player->GetSex());
    table.Push("GUID", player->GetCharGUID());
    table.Push("Fighting", player->GetBaseInfo()->Fighting);
    table.Push("CampID", player->GetCampID());
}

/// Empty until the owner's name is known; the first call asks for it.
std::string GetMonsterRelationInfo(uint32_t unique_id) {
    const auto monster = FindChar(unique_id) ? FindChar(unique_id)->GetClientMonster() : nullptr;
    if (!monster || monster->GetModelInfo().OwnerGUID == INVALID_ID) return {};
    // A monster without a config row and a row without the column both give 255, so
    // MonsterOwnerText has a single value to handle for an unknown type.
    const uint8_t rewardType = monster->GetConfig() ? monster->GetConfig()->GetByte("RewardType", 255) : 255;
    // Shared with the callback because the name may arrive after this function has returned; a
    // reference to a local string would dangle by then.
    const auto text = std::make_shared<std::string>();
    Net().RequestCharName(monster->GetModelInfo().OwnerGUID,
                          [text, rewardType](uint64_t guid, const std::string& name) {
                              *text = Client::MonsterOwnerText(guid, name, rewardType);
                          });
    // Copies what the callback has written so far. A name that arrives later goes into a string
    // that this call no longer reads, so the script has to ask again to get it.
    return *text;
}

std::string_view GetPropertyInfoName(int32_t property_id) {
    return GamePropertyHelper::GetAllPropertyInfoByInt(property_id).Name;
}

} // namespace

// Two cases are kept apart: 255 means that no character has been chosen, 0 also covers a character
// whose branch is INVALID_ID. The 0 lets such a character be used in sums over the branch, as
// RuneSlotInterface.cpp does for skill positions.
uint8_t GetMainPlayerBranch() {
    if (!HasPlayer()) return NoNumber;
    return LogicPlayer().GetBranch() == INVALID_ID ? 0 : LogicPlayer().GetBranch();
}
uint16_t GetMainPlayerLevel() { return HasPlayer() ? LogicPlayer().GetLevel() : 0xFFFF; }
int32_t GetMainPlayerSituation() { return ExtProp(PlayerPropertyType::SITUATION_LEVEL, NoNumber); }

// The strings are what scripts call, so their spelling, GetMainPlayerPOsition included, has to
// stay even if the C++ functions are renamed. Three names carry a second, shorter form that fills
// in arguments: the base property takes is_server_prop as false, the level-up experience uses the
// current rank and level, and the level-up award uses the current rank.
void BindPropertyInterface(script::State& state) {
    state.GetModule("LuaInterfaces.PropertyInterface")
        .Function("GetMainPlayerRole", &GetMainPlayerRole)
        .Function("GetMainPlayerRoleBranchIndex", &GetMainPlayerRoleBranchIndex)
        .Function("GetMainPlayerFormID", &GetMainPlayerFormID)
        .Function("GetMainPlayerFight", &GetMainPlayerFight)
        .Function("GetMainPlayerSituation", &GetMainPlayerSituation)
        .Function("GetMainPlayerBranch", &GetMainPlayerBranch)
        .Function("GetCamp", &GetCamp)
        .Function("GetWeaponType", &GetWeaponType)
        .Function("GetRealCampID", &GetRealCampID)
        .Function("GetExchangeGoldCount", &GetExchangeGoldCount)
        .Function("GetExchangeAccCount", &GetExchangeAccCount)
        .Function("IsMainPlayerMove", &IsMainPlayerMove)
        .Function("GetMainPlayerBehaviorFlag", &GetMainPlayerBehaviorFlag)
        .Function("GetMainPlayerSex", &GetMainPlayerSex)
        .Function("GetMainPlayerVipLevel", &GetMainPlayerVipLevel)
        .Function("GetMainPlayerModelId", &GetMainPlayerModelId)
        .Function("GetMainPlayerGUID", &GetMainPlayerGUID)
        .Function("GetMainPlayerUniqueID", &GetMainPlayerUniqueID)
        .Function("GetMainPlayerLevel", &GetMainPlayerLevel)
        .Function("GetMainPlayerName", &GetMainPlayerName)
        .Function("GetMainPlayerOrgName", &GetMainPlayerOrgName)
        .Function("GetMainPlayerSceneID", &GetMainPlayerSceneID)
        .Function(
            "GetMainPlayerBaseProperty", [](int32_t type) { return GetMainPlayerBaseProperty(type, false); },
            &GetMainPlayerBaseProperty)
        .Function("GetMainPlayerExtProperty", &GetMainPlayerExtProperty)
        .Function("GetMainPlayerCurrency", &GetMainPlayerCurrency)
        .Function("IsSelfOpenVip", &IsSelfOpenVip)
        .Function("GetFixVipLevel", &GetFixVipLevel)
        .Function("GetLotteryNum", &GetLotteryNum)
        .Function("GetWorldLevel", &GetWorldLevel)
        .Function("OnSelectCampRequest", &OnSelectCampRequest)
        .Function("SetCampResID", &SetCampResID)
        .Function("SetVIPResID", &SetVIPResID)
        .Function("GetMainPlayerPOsition", &GetMainPlayerPOsition)
        .Function("CanUseSkill", &CanUseSkill)
        .Function("GetMainPlayerModelFight", &GetMainPlayerModelFight)
        .Function("GetMainPlayerPVPExp", &GetMainPlayerPVPExp)
        .Function(
            "GetMainPlayerPVPLevelUpExp", [] { return PvpLevelUpExp(PvpRank(), PvpLevel()); }, &PvpLevelUpExp)
        .Function(
            "GetMainPlayerPVPLevelUpAward", [](uint8_t level) { return PvpLevelUpAward(PvpRank(), level); },
            &PvpLevelUpAward)
        .Function("GetIsmainplayer", &GetIsmainplayer)
        .Function("GetPlayerTeamID", &GetPlayerTeamID)
        .Function("IsPlayerTeamLeader", &IsPlayerTeamLeader)
        .Function("GetPlayerPropertyByGUID", &GetPlayerPropertyByGUID)
        .Function("GetMonsterRelationInfo", &GetMonsterRelationInfo)
        .Function("GetPropertyInfoName", &GetPropertyInfoName);
    // The same function under a second module name, so a change to GetMainPlayerCurrency shows in
    // both.
    state.GetModule("LuaInterfaces.CurrencyInterface").Function("GetAmount", &GetMainPlayerCurrency);
}

} // namespace LuaInterfaces::Facade
