/*
 * Receives the logic client's notices as overridden virtual calls and turns them into changes of
 * stage, characters and script events. Where a notice concerns an object, the object id leads to
 * the character that shows it. The state kept here is about the main player alone: what has been
 * told of him, and his deaths. It bridges the time in which the server already speaks of him but
 * no character of his has arrived; OnNewMainPlayerModel then settles what is outstanding. Notices
 * that are listed in an include file are declared through a macro.
 */
#pragma once

#include "base/Variant.h"
#include "logic/notices/GraphicInterface.h"
#include "script/host/UI_EVENT_TYPE.h"

namespace Client {

// A forward declaration is enough, as this header only names pointers to it.
class Character;

/// Hears from the logic client what the player should see of the server's messages: changes the stage, keeps the
/// characters in step and tells the scripts. Their handlers run before a notice returns.
class LogicGraphicInterface final : public ClientLogic::GraphicInterface {
public:
    LogicGraphicInterface();
    // Has its body outside this header: toldState_ is a unique_ptr, and wherever it is destroyed
    // the type that it owns must be complete.
    ~LogicGraphicInterface();

    // The connection and what the server says of itself.
    void OnConnect(int err) override;
    void OnDisconnect(int err) override;
    void OnAccountLogin(int err) override;
    // One of three overloads. If one of them were no longer declared here, the other two would
    // hide it from calls made through this class, though not from calls through the base.
    void OnServerError(const ClientLogic::PDError& input) override;
    void OnServerError(int err, const std::string& notify) override;
    void OnServerError(int err, std::uint64_t arg1, std::uint64_t arg2) override;
    void OperateNotice(int type, int result) override;
    void OnResetDaily() override;
    void OnResetWeek() override;
    void OnResetMonth() override;
    void OnCommonServerToClient(int pack_id, ClientLogic::PacketStream& input) override;

    // The account's characters.
    void OnCharGetList() override;
    void OnLoginLineNo(const ClientLogic::PDLoginLineNo& input) override;
    void OnCharCreate(const ClientLogic::PDCreateCharResult& input) override;
    void OnCharLogin(const ClientLogic::PDCharLoginResult& input) override;
    void OnCharDelete(const ClientLogic::PDDeleteCharResult& input) override;
    void OnCharLogout() override;

    // The way into a scene.
    void OnLeaveScene() override;
    void OnEnterScene(const ClientLogic::PDEnterSceneNotify& input, bool is_change_scene, int flag) override;
    void OnEnterSceneComplete() override;
    void OnMainPlayerFirstEnterScene() override;
    void OnFirstEnterScene() override;
    void EnterSceneNotifyPos(const ClientLogic::PDWorldClientToClientSC& input) override;
    void OnNpcGossipShow() override;
    void OnSceneLineNumList() override;
    void OnHangUpEnterSceneTime() override;
    void OnHangUpResetSceneTime() override;

    // What happens there.
    void OnUpdateObstacle(int door_id, bool is_obstacle) override;
    void OnTouchObjResult(const ClientLogic::PDTouchObjResult& input) override;
    void OnClientScriptEvent(const ClientLogic::PDClientScriptEvent& input) override;
    void OnClientScriptEventEx(const ClientLogic::PDClientScriptEventEx& input) override;
    void OnWorldLevelUpdate(std::uint8_t new_level_id, std::uint8_t old_level_id,
                            const std::string& char_name) override;
    void OnRecvChatMessage(const ClientLogic::PDChat& input) override;
    void OnChatNofity(const ClientLogic::PDChatNotify& input) override;
    void OnRecruitReqTeleport(const ClientLogic::PDWorldClientToClientSC& input) override;

    // Objects that come, change and go.
    void OnNewMainPlayerModel(const ClientLogic::ClientPlayer& player) override;
    void OnNewPlayerModel(const ClientLogic::ClientPlayer& player) override;
    // Needs the info from before the change: dressing, plate and horse are each renewed only where
    // the two infos differ.
    void OnUpdatePlayerModel(const ClientLogic::ClientPlayer& player,
                             const ClientLogic::PDPlayerModelInfo& old_info) override;
    void OnNewMonsterModel(const ClientLogic::ClientMonster& mon) override;
    // Plays the interlude on each update, but renews the plate only when the owner is another one.
    void OnUpdateMonsterModel(const ClientLogic::ClientMonster& mon,
                              const ClientLogic::PDMonsterModelInfo& old_info) override;
    void OnNewFacilityModel(const ClientLogic::ClientSpecialObj& obj) override;
    void OnUpdateFacilityModel(const ClientLogic::ClientSpecialObj& spec_obj) override;
    void OnNewForceField(const ClientLogic::ClientSpecialObj& obj) override;
    // Ends in OnDeleteObj once the field's status says that it is spent; other states change
    // nothing here.
    void OnUpdateForceField(const ClientLogic::ClientSpecialObj& spec_obj) override;
    void OnNewSpecialObjModel(const ClientLogic::ClientSpecialObj& obj) override;
    // Goes straight to the world instead of through the character budget, unlike the special
    // objects above.
    void OnNewDisplayBoxModel(const ClientLogic::ClientDisplayBox& obj) override;
    void OnDisplayBoxPick(int obj_id) override;
    // Is also called from OnUpdateForceField, so an object may leave the stage by either way.
    void OnDeleteObj(const ClientLogic::ClientObj& obj) override;
    void OnUpdateMainPlayerCharName() override;
    void OnUpdatePlayerCharName(uint64_t char_guid) override;
    void OnCampUpdate(uint32_t obj_id) override;
    // Treats the choice as a camp update of the main player's own object, then tells the scripts
    // which camp it is.
    void OnSelectCampResult(const ClientLogic::PDSelectCampResult& input) override;
    // Does nothing when `is_update` is false, not even raise the event.
    void OnPlayerUpdateHorse(uint32_t obj_id, bool is_update) override;
    // Links both sides, the rider's avatar to the vehicle and the vehicle's to the rider;
    // OnVehicleLeave must undo both.
    void OnVehicleRide(uint32_t opt_obj_id, uint32_t vehicle_obj_id) override;
    void OnVehicleLeave(uint32_t opt_obj_id, uint32_t vehicle_obj_id) override;

    // Their state, and that of the main player.
    void OnUpdateObjBaseInfo(const ClientLogic::ClientLogicObj& logic_obj,
                             const ClientLogic::PDLogicObjBaseInfo& old_info) override;
    void OnUpdatePlayerDetail(const ClientLogic::PDPlayerDetail& new_detail,
                              const ClientLogic::PDPlayerDetail& old_detail, bool is_ushort_msg) override;
    void OnUpdatePropertyNotice(uint8_t type, uint16_t pid, int value, int value2) override;
    void OnExpUp(bool is_add, int add_exp, int world_add, int prop_add) override;
    void OnLockObj(uint32_t obj_id) override;
    void OnPlayerLevelUp(const ClientLogic::PDObjLevelUp& obj, uint16_t old_level) override;
    void OnPlayerCustomDataUpdate(uint16_t propID) override;

    // Their moves.
    void OnObjMoveTo(const ClientLogic::ClientObj& obj) override;
    void OnObjMoveEnd(const ClientLogic::ClientObj& obj, const ClientLogic::POS& dest_pos, uint8_t end_type) override;
    void OnUpdateObjSpeed(const ClientLogic::ClientLogicObj& obj) override;
    void OnUpdateObjDir(const ClientLogic::ClientLogicObj& obj) override;
    void OnObjGotoPos(const ClientLogic::PDGotoPos& input) override;
    void OnSkillTransmission(int transmission_id, int time_out, uint16_t opt_type) override;
    void OnSkillTransmissionBreak(int transmission_id, uint16_t opt_type) override;

    // Fights.
    void OnUseSkillResult(const ClientLogic::PDUseSkillResult& input) override;
    // Tells the scripts also when the caster has no character, but nothing at all while there is
    // no world.
    void OnBreakSkill(const ClientLogic::PDBreakSkill& input) override;
    // Takes both rune lists only in full length, since the scripts get them as one flat row of
    // arguments.
    void OnDieRewardSpread(const ClientLogic::PDDieRewardSpread& input) override;
    void OnSkillChange(uint8_t pos, uint32_t skill_id) override;
    void OnSkillSlotChange(const ClientLogic::PDSkillSlotChange& input,
                           const ClientLogic::SkillSlotInfo& old_slot_info) override;
    void OnGetSkillSlots() override;
    void OnRuneEnergyUpdate(uint8_t old_rune_energy, const ClientLogic::PDUpdateRuneEnergy& rune_energy) override;
    void OnNotifyRuneBall(const ClientLogic::PDNotifyRuneBall& input) override;
    // Drives what is seen on the figure, whoever it is. The three notices for single effects below
    // drive the script events, and those only for the main player.
    void OnEffectListUpdate(uint32_t obj_id, const ClientLogic::EFFECT_ID_LIST& old_effect_list,
                            const ClientLogic::EFFECT_ID_LIST& new_effect_list, bool is_skip_start_motion) override;
    void OnEffectBegin(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) override;
    void OnEffectRefresh(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) override;
    void OnEffectEnd(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) override;
    void OnHealInfo(const ClientLogic::PDDamageInfo& input) override;
    void OnDamageInfo(const ClientLogic::PDDamageInfo& input) override;
    // Reports a single slot if the number lies within the two branches, and otherwise renews the
    // whole bar.
    void OnSkillSlotCDChange(uint8_t skill_slot) override;
    void OnChangeBranch(uint8_t branch) override;
    // Plays the push only where it can be seen; otherwise the target is merely put at the place
    // that the server names.
    void OnHurtBack(const ClientLogic::PDHurtBack& input) override;
    // May come twice for the same state: the action changes only if the target is not yet, or
    // still, held.
    void OnBeControl(const ClientLogic::PDBeControl& input) override;
    void OnDieAction(const ClientLogic::PDDieAction& input) override;
    void OnHatred(uint32_t obj_id) override;
    // May come before the main player's character exists; it is then kept in tellDeath_ and told
    // on arrival.
    void OnPlayerDie(const ClientLogic::PDPlayerDie& input) override;
    // Without a character it leaves isDeathTold_ as it is, so that the window of the death is
    // closed when he arrives alive.
    void OnPlayerDieResult() override;
    void OnPlayerKill(uint32_t obj_id) override;
    // Finds the killer's name in the same way as OnPlayerDie, so the event may come after this
    // call has returned.
    void OnDieGuildHelp(uint64_t char_guid, int info_index, uint16_t map_id, uint64_t attacker, uint8_t role_type,
                        uint8_t param, int tran_id) override;

    // What the player owns.
    void OnItemUpdate(const ClientLogic::PDUpdateItem& input, const ClientLogic::DItem& old_item) override;
    void OnItemBoxUpdate(uint8_t box_type, bool init_data) override;
    void OnRewardItemMessage(const ClientLogic::PDItemRewardNoticeResult& input) override;
    void OnFashionUse(int fashion_id) override;
    void OnFashionUnuse(int fashion_id) override;
    void OnWishInfoUpdate(const ClientLogic::WishInfo& new_info, const ClientLogic::WishInfo& old_info) override;

    // Quests and stories.
    void OnServiceResult(const ClientLogic::PDNpcServiceResult& input) override;
    void OnInitQuest() override;
    void OnAcceptQuest(uint16_t quest_id) override;
    void OnSubmitQuest(uint16_t quest_id) override;
    void OnRemoveQuest(uint16_t quest_id) override;
    void OnUpdateQuest(uint16_t quest_id) override;
    void OnPlayerScenario(const ClientLogic::PDPlayScenario& input) override;
    void OnNotifyClient(const ClientLogic::PDNotifyClient& input) override;
    void OnWizardID(const ClientLogic::CustomArray<ClientLogic::DKeyValue>& list) override;
    void OnInitWizardData() override;

    // Teams, the guild and activities.
    void TeamInfoUpdate(uint8_t team_type) override;
    void OnUpdateTeamRealInfo(const ClientLogic::PDTeamUpdateRealTimeInfo& input) override;
    void TeamNotice(uint8_t team_type, uint64_t char_guid, int result, int64_t param) override;
    void OnLeaveTeamEnd(const ClientLogic::TeamData& old_team_data, uint8_t team_type, uint64_t char_guid) override;
    void OnMailNew(uint64_t mail_id) override;
    void OnGuildPendRedPacketUpdate(uint16_t index, const ClientLogic::PendRedPacketInfo& new_info,
                                    const ClientLogic::PendRedPacketInfo& old_info) override;
    void OnGuildRedPacketUpdate(uint16_t index, const ClientLogic::RedPacketInfo& new_info,
                                const ClientLogic::RedPacketInfo& old_info) override;
    void OnAchieveTitleUpdate(uint8_t update_type, int title_id, uint32_t update_time) override;
    void OnAchieveUpdate(const ClientLogic::PDAchieveUpdate& input) override;
    void OnMallOpenResult(bool is_update) override;
    void OnCarnivalResult() override;
    void OnAddMaxHangUpTime(uint32_t new_time, uint32_t old_time) override;
    void OnWisperPieceUpdate(const ClientLogic::PDWisperPieceUpdate& input,
                             const ClientLogic::WisperPiece& old_info) override;
    void OnDailyQuestUpdate(uint8_t day, const ClientLogic::DailyQuest& new_quest,
                            const ClientLogic::DailyQuest& old_quest) override;

// Makes an override out of each entry of the list. The first argument is the function's name with
// its parameters in parentheses, whose commas therefore do not split it; further arguments are
// dropped here. Thanks to `override` an entry that fits no virtual function of the base does not
// compile.
#define NOTICE(notice, ...) void notice override;
#include "presentation/bridge/PlainNotices.inl"
#undef NOTICE

    // The first kind builds the avatar anew and takes horse and wings off a player before. The
    // second only dresses a player, and leaves one alone who is transformed at the time.
    enum MODEL_INFO_UPDATE_TYPE { UPDATE_AVATOR_INFO = 0, UPDATE_PLAYER_MODEL_INFO = 1 };
    /// Gives the character the model that its object has now, or only dresses it anew.
    static void UpdateCharModelInfo(const ClientLogic::ClientLogicObj* logic_obj, Character* cur_char,
                                    MODEL_INFO_UPDATE_TYPE update_type);
    /// Dresses the main player's role in the local world anew.
    static void UpdateRoleModelList();
    /// Tells the scripts who is in the team of a match.
    static void UpdateTeamInfo();
    // For events whose arguments are gathered in a list at run time, as OnDieRewardSpread does
    // with its runes.
    void DoLuaEventEx(Com::Define::UI_EVENT_TYPE event_type, const base::VariantList& args);

private:
    /// What of the main player's state has changed on the way to this map.
    void TellNewState();
    // Gets the earlier state as `old_info`. TellNewState passes a copy of toldState_, or of the
    // present state if none is kept, in which case both are alike.
    void TellState(const ClientLogic::ClientLogicObj& object, const ClientLogic::PDLogicObjBaseInfo& old_info);

    // Null as long as nothing has been kept; TellNewState then starts from the player's present
    // base info.
    std::unique_ptr<ClientLogic::PDLogicObjBaseInfo> toldState_; // of the main player, since he has entered the world
    // Set by OnPlayerDie once there is a character, cleared by OnPlayerDieResult or by his
    // arriving alive. It keeps the event that closes the death window from being raised on arrival
    // when no death is open.
    bool isDeathTold_ = false;                                   // of the main player, and nothing of its revival
    // Serves as the number of the latest death. A request for a killer's name remembers the number
    // that it was made for, and its answer counts only while both are equal.
    int deaths_ = 0;                                             // of the main player
    // Holds a copy of the message. A further death before the arrival replaces it, and
    // OnNewMainPlayerModel takes it out before it runs, so it is told once at most.
    std::function<void()> tellDeath_;                            // that the server has told of before he arrived
};

} // namespace Client
