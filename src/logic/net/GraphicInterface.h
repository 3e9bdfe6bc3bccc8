#pragma once

#include "logic/net/CustomArray.h"
#include "logic/net/ProtocolMessages.h"

#include <string>

namespace ClientLogic {

class ClientDisplayBox;
class ClientLogicObj;
class ClientMonster;
class ClientObj;
class ClientPlayer;
class ClientSpecialObj;
class BOX_POS;
class CarnivalInfo;
class CD;
class CommonGoal;
class DailyQuest;
class DItem;
class DKeyValue;
class EFFECT_ID_LIST;
class FestivalHotSpot;
class GUILD_MEMBER;
class HangUpReward;
class PDInviteInfo;
class PDJoinInfo;
class PendRedPacketInfo;
class POS;
class RedPacketInfo;
class SkillSlotInfo;
class TEAM_KEY;
class TeamData;
class WishInfo;
class WisperPiece;

// The empty operations name their arguments for those who override them.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// What the logic side tells the presentation. The presentation overrides what it listens to; every call comes on the
/// main thread, and no caller waits for an answer. It may call back into the logic side, to connect or disconnect too.
/// Messages, streams and "old" records are valid only during the call: copy what is kept.
class GraphicInterface {
public:
    virtual ~GraphicInterface() = default;

    // Connection, errors and server notices
    virtual void OnConnect(int err) {}
    virtual void OnDisconnect(int err) {}
    virtual void OnAccountLogin(int err) {}
    virtual void OnServerError(const PDError& input) {}
    virtual void OnServerError(int err, const std::string& err_str) {}
    virtual void OnServerError(int err, uint64_t arg1, uint64_t arg2) {}
    virtual void OnLogicClientInfo(int err, const std::string& err_str) {}
    virtual void PacketInfo(const std::string& err_str) {}
    virtual void OperateNotice(int type, int result) {}
    virtual void OnUpdateObstacle(int door_id, bool is_obstacle) {}
    virtual void OnResetDaily() {}
    virtual void OnResetWeek() {}
    virtual void OnResetMonth() {}
    virtual void OnCommonServerToClient(int pack_id, PacketStream& input) {}

    // Characters, login line and scene entry
    virtual void OnCharGetList() {}
    virtual void OnLoginLineNo(const PDLoginLineNo& input) {}
    virtual void OnCharCreate(const PDCreateCharResult& input) {}
    virtual void OnCharLogin(const PDCharLoginResult& input) {}
    virtual void OnCharDelete(const PDDeleteCharResult& input) {}
    virtual void OnLeaveScene() {}
    virtual void OnEnterScene(const PDEnterSceneNotify& input, bool is_change_scene, int flag) {}
    virtual void OnEnterSceneComplete() {}
    virtual void OnCharLogout() {}

    // World objects, players and NPCs
    virtual void OnNewMainPlayerModel(const ClientPlayer& player) {}
    virtual void OnNewPlayerModel(const ClientPlayer& player) {}
    virtual void OnUpdatePlayerModel(const ClientPlayer& player, const PDPlayerModelInfo& old_info) {}
    virtual void OnMainPlayerFirstEnterScene() {}
    virtual void OnFirstEnterScene() {}
    virtual void OnDeleteObj(const ClientObj& obj) {}
    virtual void OnUpdateObjBaseInfo(const ClientLogicObj& logic_obj, const PDLogicObjBaseInfo& old_info) {}
    virtual void OnUpdatePlayerDetail(const PDPlayerDetail& new_detail, const PDPlayerDetail& old_detail,
                                      bool is_ushort_msg) {}
    virtual void OnUpdatePropertyNotice(uint8_t type, uint16_t pid, int value, int value2) {}
    virtual void OnExpUp(bool is_add, int add_exp, int world_add, int prop_add) {}
    virtual void OnLockObj(uint32_t obj_id) {}
    virtual void OnMainPlayerDataChanged() {}
    virtual void OnUpdateMainPlayerCharName() {}
    virtual void OnShowMainPlayerCharName() {}
    virtual void OnUpdatePlayerCharName(uint64_t char_guid) {}
    virtual void EnterSceneNotifyPos(const PDWorldClientToClientSC& input) {}
    virtual void OnPlayerDie(const PDPlayerDie& input) {}
    virtual void OnPlayerDieResult() {}
    virtual void OnPlayerKill(uint32_t obj_id) {}
    virtual void OnNewMonsterModel(const ClientMonster& mon) {}
    virtual void OnUpdateMonsterModel(const ClientMonster& mon, const PDMonsterModelInfo& old_info) {}
    virtual void OnUpdateFacilityModel(const ClientSpecialObj& spec_obj) {}
    virtual void OnNewFacilityModel(const ClientSpecialObj& obj) {}
    virtual void OnUpdateForceField(const ClientSpecialObj& spec_obj) {}
    virtual void OnNewForceField(const ClientSpecialObj& obj) {}
    virtual void OnNewSpecialObjModel(const ClientSpecialObj& obj) {}
    virtual void OnNewDisplayBoxModel(const ClientDisplayBox& obj) {}
    virtual void OnDisplayBoxPick(int obj_id) {}
    virtual void OnPlayerLevelUp(const PDObjLevelUp& obj, uint16_t old_level) {}
    virtual void OnCampUpdate(uint32_t obj_id) {}
    virtual void OnSelectCampResult(const PDSelectCampResult& input) {}
    virtual void CampSettlement(const PDCampSettlement& input) {}
    virtual void OtherPlayerInfo(const PDOtherPlayerInfoResult& input) {}
    virtual void OnUpdateNpcQuestStatus(int npc_template_id) {}
    virtual void OnNpcGossipShow() {}
    virtual void OnTouchObjResult(const PDTouchObjResult& input) {}
    virtual void OnNpcListUpdated() {}
    virtual void OnPlayerCustomDataUpdate(uint16_t propID) {}
    virtual void OnPlayerUpdateHorse(uint32_t obj_id, bool is_udpate) {}
    virtual void OnSceneLineNumList() {}
    virtual void OnGetCreateTime(uint32_t create_time) {}

    // Chat, client messages and script events
    virtual void OnRecvChatMessage(const PDChat& input) {}
    virtual void OnClientShowMessage(const PDClientShowMessage& input) {}
    virtual void OnClientScriptEvent(const PDClientScriptEvent& input) {}
    virtual void OnClientScriptEventEx(const PDClientScriptEventEx& input) {}
    virtual void OnGetWorldLevel(uint8_t level_id) {}
    virtual void OnWorldLevelUpdate(uint8_t new_level_id, uint8_t old_level_id, const std::string& char_name) {}
    virtual void FindPlayerBaseInfo(const PDWorldClientToClientSC& input) {}
    virtual void OnChatNofity(const PDChatNotify& input) {}
    virtual void OnRecruitReqTeleport(const PDWorldClientToClientSC& input) {}

    // Items, equipment, outfits and shops
    virtual void OnItemAdd(const PDAddItem& input) {}
    virtual void OnItemUpdate(const PDUpdateItem& input, const DItem& old_item) {}
    virtual void OnItemDelete(const PDDeleteItemResult& input, const DItem& old_item) {}
    virtual void OnUpdateEquip(uint32_t obj_id, uint32_t box_index, bool is_item_valid) {}
    virtual void OnUpdateBoxPos(const BOX_POS& box_pos) {}
    virtual void OnItemBoxUpdate(uint8_t box_type, bool init_data) {}
    virtual void OnGetSuitBox() {}
    virtual void OnSuitLevelUp(uint8_t slot_idx) {}
    virtual void OnDragonUpdate() {}
    virtual void OnRewardItemMessage(const PDItemRewardNoticeResult& input) {}
    virtual void OnOwnerGambItemMsg(const PDGambItemMsg& input) {}
    virtual void OnFashionUpdate(int fashion_id) {}
    virtual void OnGetShopBox() {}
    virtual void OnFashionUse(int fashion_id) {}
    virtual void OnFashionUnuse(int fashion_id) {}
    virtual void OnFashionUpStar(int fashion_id, uint8_t star) {}
    virtual void OnFashionUpStarExp(int fashion_id, int exp) {}
    virtual void OnUpdateSpiritExp(int slot_type) {}
    virtual void OnUpdateSpiritLevel(int slot_type) {}
    virtual void OnFashionEffectUse(int fashion_id, int effect_idx) {}
    virtual void OnFashionEffectUnuse(int fashion_id, int effect_idx) {}
    virtual void OnLotterInfoUpdate(uint8_t lottery_type) {}
    virtual void OnGetLotteryBox() {}
    virtual void OnUpdateShopItemBox() {}
    virtual void OnUpdateShopItem(uint32_t item_id, int num) {}
    virtual void OnUpdateRandShop(const PDRandShop& input) {}
    virtual void OnSellItemBatch(const PDSellItemBatchResult& input) {}

    // Mounts, bag slots and vehicles
    virtual void OnHorseTransfer(int horse_id) {}
    virtual void onHorseUnTransfer(int horse_id) {}
    virtual void OnHorseUse(int horse_id) {}
    virtual void OnHorseUnuse(int horse_id) {}
    virtual void OnHorseUpdate(int horse_id) {}
    virtual void OnHorseStarUp(int star) {}
    virtual void OnHorseSlotUpdate(uint8_t horse_type, int slot_idx) {}
    virtual void OnHorseDataUpdateExp(int horse_id, int cur_exp) {}
    virtual void OnHorseDataStarUp(int horse_id, int star) {}
    virtual void OnHorseQualityUp(int quality) {}
    virtual void OnHorseBlessUp(uint8_t horse_type, int old_bless, int new_bless) {}
    virtual void OnHorseExp(uint8_t horse_type, int cur_exp) {}
    virtual void OnBuyBagSlot(int min_slot, int max_slot, int box_type) {}
    virtual void OnHorseAddTime(int horse_id) {}
    virtual void OnGetHorseBox() {}
    virtual void OnVehicleRide(uint32_t opt_obj_id, uint32_t vehicle_obj_id) {}
    virtual void OnVehicleLeave(uint32_t opt_obj_id, uint32_t vehicle_obj_id) {}

    // Wishes, goals, rebirth and first charge
    virtual void OnGetWishBox() {}
    virtual void OnWishInfoUpdate(const WishInfo& new_info, const WishInfo& old_info) {}
    virtual void OnWishSlotUnlock(int wish_slot_idx) {}
    virtual void OnWishWear(int wish_slot_idx, uint16_t wish_id) {}
    virtual void OnSuitActiveLevelUpdate(uint8_t active_level) {}
    virtual void OnGetDailyGoalBox() {}
    virtual void OnDailyGoalUpdate(const CommonGoal& new_goal, const CommonGoal& old_goal) {}
    virtual void OnDailyGoalReward() {}
    virtual void OnEquipBoxRandCountUpdate(int slot_idx) {}
    virtual void OnSpiritHeartRandCountUpdate(int slot_idx) {}
    virtual void OnGetRebornBox() {}
    virtual void OnUnlockRebornGoal(int goal_index) {}
    virtual void OnDoReborn() {}
    virtual void OnHangUpEnterSceneTime() {}
    virtual void OnHangUpResetSceneTime() {}
    virtual void OnFirstCharge() {}
    virtual void OnFirstChargeReward(uint32_t reward_index, uint32_t reward_day) {}
    virtual void OnUseItemSuccess(uint32_t item_id, int use_count) {}

    // Skills, effects and combat
    virtual void OnUseSkillResult(const PDUseSkillResult& input) {}
    virtual void OnBreakSkill(const PDBreakSkill& input) {}
    virtual void OnSkillLoadSuccess(const PDSkillLoadSuccess& input) {}
    virtual void OnSkillChange(uint8_t pos, uint32_t skill_id) {}
    virtual void OnGetSkills() {}
    virtual void OnSkillDelete(uint8_t pos, uint32_t skill_id) {}
    virtual void OnSpreadRune(const PDSpreadRune& input) {}
    virtual void OnDieRewardSpread(const PDDieRewardSpread& input) {}
    virtual void OnSkillSlotChange(const PDSkillSlotChange& input, const SkillSlotInfo& old_slot_info) {}
    virtual void OnGetSkillSlots() {}
    virtual void OnEffectListUpdate(uint32_t obj_id, const EFFECT_ID_LIST& old_effect_list,
                                    const EFFECT_ID_LIST& new_effect_list, bool is_skip_start_motion) {}
    virtual void OnEffectBegin(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {}
    virtual void OnEffectRefresh(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {}
    virtual void OnEffectEnd(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {}
    virtual void OnEffectTip(uint16_t eff_id) {}
    virtual void OnSkillTip(uint32_t skill_id) {}
    virtual void OnHealInfo(const PDDamageInfo& input) {}
    virtual void OnDamageInfo(const PDDamageInfo& input) {}
    virtual void OnSkillSlotCDChange(uint8_t skill_slot) {}
    virtual void OnUpdateCD(const CD& cd_info) {}
    virtual void OnInitCD(const CD& cd_info) {}
    virtual void OnChangeBranch(uint8_t breanch) {}
    virtual void OnItemCDChange(const CD& cd_info) {}
    virtual void OnRuneEnergyUpdate(uint8_t old_rune_energy, const PDUpdateRuneEnergy& rune_energy) {}
    virtual void OnNotifyRuneBall(const PDNotifyRuneBall& input) {}
    virtual void OnHurtBack(const PDHurtBack& input) {}
    virtual void OnBeControl(const PDBeControl& input) {}
    virtual void OnDieAction(const PDDieAction& input) {}
    virtual void OnHatred(uint32_t obj_id) {}
    virtual void OnDispelEffect(uint32_t tar_obj_id) {}
    virtual void OnImmuneEffect(uint32_t obj_id, uint16_t eff_id) {}
    virtual void OnCombatDamageList() {}

    // Movement and transmission
    virtual void OnObjMoveTo(const ClientObj& obj) {}
    virtual void OnMoveFail(const PDMoveToError& input) {}
    virtual void OnObjMoveEnd(const ClientObj& obj, const POS& dest_pos, uint8_t end_type) {}
    virtual void OnUpdateObjSpeed(const ClientLogicObj& obj) {}
    virtual void OnUpdateObjDir(const ClientLogicObj& obj) {}
    virtual void OnFindPath(const PDFindPathResult& input) {}
    virtual void OnObjGotoPos(const PDGotoPos& input) {}
    virtual void OnSkillTransmission(int transmission_id, int time_out, uint16_t opt_type) {}
    virtual void OnSkillTransmissionBreak(int transmission_id, uint16_t opt_type) {}

    // Teams and recruiting
    virtual void TeamInfoUpdate(uint8_t team_type) {}
    virtual void OnUpdateTeamRealInfo(const PDTeamUpdateRealTimeInfo& input) {}
    virtual void TeamNotice(uint8_t team_type, uint64_t char_guid, int result, int64_t param) {}
    virtual void OnEnterTeam(uint8_t team_type, uint64_t char_guid) {}
    virtual void OnDismissTeam(uint8_t team_type) {}
    virtual void OnDismissTeamEnd(uint8_t team_type) {}
    virtual void OnLeaveTeam(uint8_t team_type, uint64_t char_guid) {}
    virtual void OnLeaveTeamEnd(const TeamData& old_team_data, uint8_t team_type, uint64_t char_guid) {}
    virtual void OnNewLeader(uint8_t team_type, uint64_t char_guid) {}
    virtual void TeamJoinUpdate() {}
    virtual void OnJoinTeam(const PDJoinInfo& input) {}
    virtual void TeamInviteSC(const PDInviteInfo& input) {}
    virtual void TeamInviteDelete() {}
    virtual void TeamMultiCopySceneList(const PDTeamMultiCopyListInfo& input) {}
    virtual void TeamFightMessage(const PDTeamFightMessage& input) {}
    virtual void OwnerRecruitUpdate() {}
    virtual void OwnerRecruitOpenSuccess(uint8_t team_type) {}
    virtual void OwnerRecruitEditSuccess(uint8_t team_type) {}
    virtual void RecruitAutoMatchingUpdate(const PDAutoMatcher& input) {}
    virtual void RecruitListUpdate(const TEAM_KEY& team_key) {}
    virtual void OnAutoAcceptUpdate(const PDAutoAcceptResult& input) {}
    virtual void OnTeamFollow(uint8_t team_type) {}
    virtual void OnTeamAgreeFollow(uint8_t team_type, uint64_t member_id, bool is_agree) {}

    // NPC services, quests and scenarios
    virtual void OnServiceResult(const PDNpcServiceResult& input) {}
    virtual void OnInitQuest() {}
    virtual void OnAcceptQuest(uint16_t quest_id) {}
    virtual void OnSubmitQuest(uint16_t quest_id) {}
    virtual void OnRemoveQuest(uint16_t quest_id) {}
    virtual void OnUpdateQuest(uint16_t quest_id) {}
    virtual void OnNotifyAcceptQuest(uint16_t quest_id) {}
    virtual void OnUpdateRepestTimes(int repeat_type) {}
    virtual void OnPlayerScenario(const PDPlayScenario& input) {}
    virtual void OnNotifyClient(const PDNotifyClient& input) {}

    // Friends
    virtual void OnFriendInfoList() {}
    virtual void OnFriendCharLogin(uint64_t char_guid) {}
    virtual void OnFriendCharLogout(uint64_t char_guid) {}
    virtual void OnFriendAddFriend(uint64_t char_guid) {}
    virtual void OnFriendDelFriend(uint64_t char_guid, const std::string& name) {}
    virtual void OnFriendAddBlack(uint64_t char_guid) {}
    virtual void OnFriendDelBlack(uint64_t char_guid, const std::string& name) {}
    virtual void OnFriendAddKill(uint64_t char_guid) {}
    virtual void OnFriendDelKill(uint64_t char_guid, const std::string& name) {}
    virtual void OnFriendByAddFriend(uint64_t add_char_guid, uint8_t role, uint8_t sex, uint16_t level, int fighting,
                                     int64_t guildID, const std::string& guildName, uint16_t campID) {}
    virtual void OnFriendBothFriend(uint64_t add_char_guid, uint64_t target_char_guid) {}
    virtual void FriendRandList(const PDRandFriendInfoListResult& src) {}

    // Ranks and daily fights
    virtual void OnStarReward() {}
    virtual void OnRankUpdate(uint8_t rank_type) {}
    virtual void OnRankRewardUpdate(uint8_t rank_type) {}
    virtual void OnRankPraiseInfo() {}
    virtual void OnRankPraiseUpdate() {}
    virtual void OnRankPraiseWin(uint64_t char_guid, int prase_num, const std::string& char_name) {}
    virtual void OnDailyFightUpdate(int fight_type, int fight_value) {}
    virtual void OnDailyFightRewarded(int fight_type) {}

    // Personal data, settings, donations, achievements and mall
    virtual void OnGetOtherBox() {}
    virtual void OnWizardID(const CustomArray<DKeyValue>& list) {}
    virtual void OnInitWizardData() {}
    virtual void OnGetSettingData() {}
    virtual void OnClientDataFlag(int idx, bool flag) {}
    virtual void OnGetDonateResult(const PDGetDonateResult& input) {}
    virtual void OnAchieveTitleResult() {}
    virtual void OnAchieveTitleUpdate(uint8_t update_type, int title_id, uint32_t update_time) {}
    virtual void OnGetAchieveResult() {}
    virtual void OnAchieveUpdate(const PDAchieveUpdate& input) {}
    virtual void OnMallOpenResult(bool is_update) {}
    virtual void OnMallItemListUpdate() {}

    // Carnivals and festivals
    virtual void OnCarnivalStatusList() {}
    virtual void OnCarnivalResult() {}
    virtual void OnCarnivalLivenessUpdate() {}
    virtual void OnGetFestivalBox(const PDGetFestivalBoxResult& input) {}
    virtual void OnCarnivalLivenessRewardFlagUpdate() {}
    virtual void OnCarnivalUpdate(const CarnivalInfo& info) {}
    virtual void OnUpdateCarnivalStatus(uint16_t carnival_id, bool is_start) {}
    virtual void OnCarnivalNotifyMsg(int idx) {}
    virtual void OnCarnivalNotifyMsgList() {}
    virtual void OnCarnivalNotifyRecordMsgList() {}
    virtual void OnCarnivalNotifyRecordMsg(const PDKillBossRecordMsg& input) {}
    virtual void OnCarnivalNotify1v1RecordMsgList() {}
    virtual void OnKillHonorRecordMsgList() {}
    virtual void OnDieHonorRecordMsgList() {}
    virtual void OnCarnivalNotify1v1AllRecordMsgList() {}
    virtual void OnCarnivalNotify1v1RecordMsg(const PDCarnival1v1RecordMsg& input) {}
    virtual void OnKillHonorRecordMsg(const PDKillHonorRecordMsg& input) {}
    virtual void OnDieHonorRecordMsg(const PDDieHonorRecordMsg& input) {}
    virtual void OnCarnivalNotify1v1AllRecordMsg(const PDCarnival1v1AllRecordMsg& input) {}
    virtual void OnCarnivalNotifyCombatMsg(uint8_t msg_type) {}
    virtual void OnGambItemMsgList() {}
    virtual void OnGambItemMsg(const PDGambItemMsg& input) {}
    virtual void OnRetrieveUpdate(const PDRetrieveUpdate& input) {}
    virtual void OnRewardFestivalSign(int flag_idx, bool is_signed) {}
    virtual void OnFestivalReset(int fesitval_id) {}
    virtual void OnUpdateFestivalAccMoneyCount(int acc_money_count) {}
    virtual void OnUpdateFestivalAccMoneyCount2(int acc_money_count) {}
    virtual void OnRewardFestivalAccMoney(int flag_idx, bool is_signed) {}
    virtual void OnRewardFestivalAccMoney2(int flag_idx, bool is_signed) {}
    virtual void OnRewardFestivalHotSpot(int flag_idx, bool is_signed) {}
    virtual void OnHotSpotUpdate(uint16_t day, const FestivalHotSpot& new_quest, const FestivalHotSpot& old_quest) {}
    virtual void OnRewardFestivalGuildSubject() {}
    virtual void OnFestivalFirstAccMoneyDayCountUpdate(int cur_day, int count) {}
    virtual void OnFestivalFirstAccMoneyDayRewarded(int cur_day, int reward_index) {}
    virtual void OnFestivalFirstAccMoneyWeekCountUpdate(int count) {}
    virtual void OnFestivalFirstAccMoneyWeekRewarded(int reward_index) {}
    virtual void OnFestivalFirstAccMoneyDayCountUpdateFirstWeek(int cur_day, int count) {}
    virtual void OnFestivalFirstAccMoneyDayRewardedFirstWeek(int cur_day, int reward_index) {}
    virtual void OnFestivalFirstAccMoneyWeekCountUpdateFirstWeek(int count) {}
    virtual void OnFestivalFirstAccMoneyWeekRewardedFirstWeek(int reward_index) {}
    virtual void OnFestivalFirstAccMoneyWeekReset() {}
    virtual void OnFestivalRaffleListUpdate() {}
    virtual void OnFestivalRaffleLotteryHit(int raffile_index) {}
    virtual void OnFestivalRaffleAccReward(int reward_index) {}
    virtual void OnFestivalRaffleAccMoneyUpdate() {}

    // Mail
    virtual void OnMailNew(uint64_t mail_id) {}
    virtual void OnUpdateMailFlag(uint64_t mail_id) {}
    virtual void OnUpdateMailAttachent(uint64_t mail_id) {}
    virtual void OnUpdateMailDelete(uint64_t mail_id) {}
    virtual void OnMailList() {}

    // Sign-in, welfare, hang-up, VIP, charging and board
    virtual void OnFullSignUpdate(int sign_id) {}
    virtual void OnGetSigns() {}
    virtual void OnSignUpdate() {}
    virtual void OnGetWelfare() {}
    virtual void OnBagSlotTimeUpdate() {}
    virtual void OnHangUpUpdate(const HangUpReward& new_info, const HangUpReward& old_info) {}
    virtual void OnAddMaxHangUpTime(uint32_t new_time, uint32_t old_time) {}
    virtual void OnGetVipBox() {}
    virtual void OnVipBoxUpdate() {}
    virtual void OnMonthCardUpdate(const PDMonthCard& input) {}
    virtual void OnChargeFlagUpdate(const PDChargeFlag& input) {}
    virtual void OnChargedFlagUpdate(const PDChargedFlag& input) {}
    virtual void OnChargeResult(const PDChargeResult& input) {}
    virtual void OnVipMemberUpdate(uint32_t timeout) {}
    virtual void OnBoard(const PDBoard& input) {}

    // Guild
    virtual void OnGuildCreate(int64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildList() {}
    virtual void OnGuildInfo() {}
    virtual void OnGuildApplyJoinSuccess(int64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildJoinSuccess(int64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildRecvApplicantList() {}
    virtual void OnGuildNewMember(const GUILD_MEMBER& member) {}
    virtual void OnUpdateMaterial(int type, int num) {}
    virtual void OnGuildKickMember(uint64_t target_guid, const std::string& target_name, uint8_t position) {}
    virtual void OnGuildLeave(uint64_t target_guid, const std::string& target_name, uint8_t position) {}
    virtual void OnGuildChangePosition(const GUILD_MEMBER& member, int mb_idx, uint8_t old_position) {}
    virtual void OnGuildMemberOnline(const GUILD_MEMBER& member) {}
    virtual void OnGuildMemberOffline(const GUILD_MEMBER& member) {}
    virtual void OnGuildChangeBulletin() {}
    virtual void OnGuildNameChange() {}
    virtual void OnGuildMemberUpdate(uint64_t member_guid) {}
    virtual void OnGuildMemberUpdatePoint(uint64_t member_guid) {}
    virtual void OnGuildWeekReset() {}
    virtual void OnGuildDailyReset() {}
    virtual void OnInviteMember(uint64_t char_guid, uint64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildBuildLevelUp(int build_type, int new_build_level) {}
    virtual void OnGuildSkillPropLevelUp(int group_id, int new_level) {}
    virtual void OnGuildPendRedPacketUpdate(uint16_t index, const PendRedPacketInfo& new_info,
                                            const PendRedPacketInfo& old_info) {}
    virtual void OnGuildRedPacketUpdate(uint16_t index, const RedPacketInfo& new_info, const RedPacketInfo& old_info) {}
    virtual void OnGuildPublishPendRedPacketSuccess(uint16_t index) {}
    virtual void OnGuildGrabRedPacketSuccess(uint16_t index) {}
    virtual void OnGuildEditRedPacketSuccess(uint16_t index, uint16_t new_num) {}
    virtual void OnGuildSubjectAnswerSuceess(uint64_t char_guid, uint16_t subject_id, const std::string& answer_str) {}
    virtual void OnGuildSubjectUpdateSubject(uint16_t subject_id) {}
    virtual void OnGuildSubjectBegin() {}
    virtual void OnGuildSubjectEnd() {}
    virtual void GuildNotifyJoinCarnival(int carnival_id) {}
    virtual void OnDieGuildHelp(uint64_t char_guid, int info_index, uint16_t map_id, uint64_t attacker,
                                uint8_t role_type, uint8_t param, int tran_id) {}

    // Whispers, daily quests, refunds, funds, gambling, payment rewards, fortune, time gifts and rank rewards
    virtual void OnGetWisperResult(const PDGetWisperResult& input) {}
    virtual void OnWisperPieceUpdate(const PDWisperPieceUpdate& input, const WisperPiece& old_info) {}
    virtual void OnWisperUpdate(const PDWisperUpdate& input) {}
    virtual void OnGetDailyQuest() {}
    virtual void OnDailyQuestUpdateDay() {}
    virtual void OnDailyQuestUpdate(uint8_t day, const DailyQuest& new_quest, const DailyQuest& old_quest) {}
    virtual void OnDailyRewarded() {}
    virtual void OnDailyBuyCount() {}
    virtual void OnDailyBuyCount2() {}
    virtual void OnQueryRefundResult() {}
    virtual void OnRefundSuceess() {}
    virtual void OnGetFundRewardResult(int fund_id) {}
    virtual void OnBuyFundResult(uint8_t fund_type) {}
    virtual void OnGambGambCountUpdate(int gamb_type) {}
    virtual void OnGambLuckNumUpdate(int gamb_type) {}
    virtual void OnGambRewardFlagUpdate(int gamb_type, int reward_index) {}
    virtual void OnGambRollCountUpdate(int gamb_id, uint16_t buy_count) {}
    virtual void OnGambPoolIndexUpdate(int gamb_id, uint8_t buy_count) {}
    virtual void OnGetWorldRollCount(int roll_count, int roll_index) {}
    virtual void OnAccMoneyCountUpdate() {}
    virtual void OnAccMoneyFlagUpdate(int acc_type) {}
    virtual void OnAccMoneyTimeOut(uint32_t timeout) {}
    virtual void OnDailyAccMoneyCountUpdate() {}
    virtual void OnDailyAccMoneyFlagUpdate(int acc_type) {}
    virtual void OnContDailyAccMoneyCountUpdate() {}
    virtual void OnContDailyAccMoneyFlagUpdate(int acc_type) {}
    virtual void OnContDailyAccMoneyReset() {}
    virtual void OnHonorKillCountUpdate() {}
    virtual void OnHonorKillRewarded() {}
    virtual void OnFortuneDayAccMoney() {}
    virtual void OnFortuneWeekAccMoney(int index) {}
    virtual void OnFortuneScoreUpdate() {}
    virtual void OnFortuneLotteryReset() {}
    virtual void OnFortuneLotteryHit(int hit_index) {}
    virtual void OnFortuneWeekTotalCoseMoney() {}
    virtual void OnFortuneWeekTotalScore() {}
    virtual void OnOpenTimeGift(uint16_t gift_id) {}
    virtual void OnBuyTimeGift(uint16_t gift_id) {}
    virtual void OnTimeGiftOfferRewardBegin(uint16_t gift_id) {}
    virtual void OnTimeGiftGetOfferReward(uint16_t gift_id) {}
    virtual void OnRankRewarded(uint8_t rank_type) {}
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
