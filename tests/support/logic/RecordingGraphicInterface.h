/*
 * Turns what the client tells its graphic interface into text that a test can compare. An override
 * passes its own name and its parameters, in their order, to Note. Append adds a piece for each
 * parameter that can be shown and hands class objects to the look that Watch has set; then Note
 * stores the line in calls and runs onCall. Take joins the stored lines and empties the list, so
 * the next Take shows only what came later. Looks and onCall stay in place across Take and have to
 * be set before the message arrives that a test wants to examine.
 */
#pragma once

#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace ClientLogic {

/// Notes every notification as a line: "OnUpdateTeam(1,7)". Numbers and texts are shown, world objects by their id,
/// messages and records not at all.
class RecordingGraphicInterface : public GraphicInterface {
public:
    // Oldest first, one finished line per notification. Tests may also read or clear it directly:
    // SocketSession::BeatUntilCall searches it for an exact line, so the arguments have to match
    // as well as the name, and Connect clears it once the connection stands.
    std::vector<std::string> calls;
    /// Runs inside the notification, after it was noted.
    std::function<void(const std::string& call)> onCall;

    /// Looks into the messages, records or objects of one class, while a notification shows them:
    /// `graphics.Watch<PDChat>([&](const PDChat& chat) { text = chat.Words.GetString(); });`
    template<class T>
    void Watch(std::function<void(const T&)> look) {
        // The key is the class that the notification declares for its parameter, not the dynamic
        // type of the object: an object of a derived class, passed as const ClientPlayer&, reaches
        // the look for ClientPlayer only. A second Watch for the same class replaces the first.
        // The cast from const void* holds because Append finds the look by the same T whose
        // address it passes. Whatever the look captures by reference has to live as long as
        // notifications can come.
        looks_[&ClassKey<T>] = [look](const void* shown) { look(*static_cast<const T*>(shown)); };
    }

    /// Everything since the last Take, separated by blanks.
    std::string Take() {
        // Without notifications the answer is "". After OnConnect(0) and OnCharGetList() it is
        // "OnConnect(0) OnCharGetList()". A blank inside a shown text is not marked in any way, so
        // a test should compare the whole answer and not split it at blanks.
        std::string text;
        for (const auto& call : calls) text += (text.empty() ? "" : " ") + call;
        calls.clear();
        return text;
    }

    /// Stand-ins of modules note here what they are told, too.
    template<class... A>
    void Note(const char* name, const A&... arguments) {
        std::string text = std::string(name) + "(";
        (Append(text, arguments), ...);
        // Each shown piece ends in a comma, and only the last comma goes: 1 and 7 give "(1,7,",
        // then "(1,7)". Without any piece the text ends in "(" and stays, so a notification that
        // has only records gives "OnItemAdd()". An empty text at the end keeps its separator: 7
        // and "" give "(7,,", then "(7,)".
        if (text.back() == ',') text.pop_back();
        // The line is stored after the looks have run. Inside a look, calls still ends with the
        // notification before this one.
        calls.push_back(text + ")");
        // The callback gets a reference into calls, which holds only until calls grows or is
        // emptied. A callback that uses Take or causes a further notification has to copy the text
        // first. Such a further notification runs onCall again from within, so the callback needs
        // a condition that ends this.
        if (onCall) onCall(calls.back());
    }

private:
    // There is one variable for each T, and different variables have different addresses, so
    // &ClassKey<T> identifies the class without run-time type information. Its value is not read.
    template<class T>
    static inline const char ClassKey = 0;
    // At most one look per class. The map is ordered by address, which says nothing about the
    // classes; it is used only to set and to find a look.
    std::map<const char*, std::function<void(const void*)>> looks_;

    // Adds "value," for an argument that can be shown, else nothing. T is deduced from a const
    // reference, so it has no const of its own and matches the plain class name that a test gives
    // to Watch.
    template<class T>
    void Append(std::string& text, const T& value) {
        // This comes before the text and apart from it: a watched world object is both looked at
        // and shown by its id. Texts are classes, too, so Watch<std::string> sees every text
        // argument. Numbers are not, and a look for a number type would not be called.
        if constexpr (std::is_class_v<T>)
            if (const auto look = looks_.find(&ClassKey<T>); look != looks_.end()) look->second(&value);
        // The first branch that fits wins, and bool has to come first: it is arithmetic as well
        // and would show as 1 or 0. A uint8_t becomes an int in to_string, so 7 shows as "7" and
        // not as a control character. An enumeration is not arithmetic and leaves nothing. The
        // last branch takes whatever class has GetObjID, so a new kind of world object needs no
        // change here.
        if constexpr (std::is_same_v<T, bool>)
            text += value ? "true," : "false,";
        else if constexpr (std::is_arithmetic_v<T>)
            text += std::to_string(value) + ",";
        else if constexpr (std::is_same_v<T, std::string>)
            text += value + ",";
        else if constexpr (requires { value.GetObjID(); })
            text += std::to_string(value.GetObjID()) + ",";
    }
    // clang-format off
    void OnConnect(int err) override { Note("OnConnect", err); }
    // The overrides are private. The client reaches them through GraphicInterface, and a test sees
    // them through calls, the looks and onCall. Signed codes keep their sign, as in
    // "OnDisconnect(-1)".
    void OnDisconnect(int err) override { Note("OnDisconnect", err); }
    void OnAccountLogin(int err) override { Note("OnAccountLogin", err); }
    // The three overloads share a name and differ only in their arguments: the message gives
    // "OnServerError()", a code with a text gives "OnServerError(3,text)", and a code with two
    // numbers gives "OnServerError(3,1,2)".
    void OnServerError(const PDError& input) override { Note("OnServerError", input); }
    void OnServerError(int err, const std::string& err_str) override { Note("OnServerError", err, err_str); }
    void OnServerError(int err, uint64_t arg1, uint64_t arg2) override { Note("OnServerError", err, arg1, arg2); }
    void OnLogicClientInfo(int err, const std::string& err_str) override { Note("OnLogicClientInfo", err, err_str); }
    void PacketInfo(const std::string& err_str) override { Note("PacketInfo", err_str); }
    void OperateNotice(int type, int result) override { Note("OperateNotice", type, result); }
    // Flags are spelled out, as in "OnUpdateObstacle(3,true)".
    void OnUpdateObstacle(int door_id, bool is_obstacle) override { Note("OnUpdateObstacle", door_id, is_obstacle); }
    // The brackets stay even where there is nothing to show, so a test has to wait for
    // "OnResetDaily()" and not for the bare name.
    void OnResetDaily() override { Note("OnResetDaily"); }
    void OnResetWeek() override { Note("OnResetWeek"); }
    void OnResetMonth() override { Note("OnResetMonth"); }
    // Only pack_id is shown. Note takes the stream as const and doesn't read from it, so the
    // recorder leaves the contents to others; a look gets the stream as const, too.
    void OnCommonServerToClient(int pack_id, PacketStream& input) override { Note("OnCommonServerToClient", pack_id, input); }
    void OnCharGetList() override { Note("OnCharGetList"); }
    void OnLoginLineNo(const PDLoginLineNo& input) override { Note("OnLoginLineNo", input); }
    void OnCharCreate(const PDCreateCharResult& input) override { Note("OnCharCreate", input); }
    // The result is a field of the message and doesn't show. A login with Result 0 and one with
    // another value both give "OnCharLogin()" if the client reports them here, so a test that
    // cares needs Watch<PDCharLoginResult>.
    void OnCharLogin(const PDCharLoginResult& input) override { Note("OnCharLogin", input); }
    void OnCharDelete(const PDDeleteCharResult& input) override { Note("OnCharDelete", input); }
    void OnLeaveScene() override { Note("OnLeaveScene"); }
    // The scene is hidden in the message and only the two last arguments show, as in
    // "OnEnterScene(true,0)". To check SceneID or SceneKey, watch PDEnterSceneNotify.
    void OnEnterScene(const PDEnterSceneNotify& input, bool is_change_scene, int flag) override { Note("OnEnterScene", input, is_change_scene, flag); }
    void OnEnterSceneComplete() override { Note("OnEnterSceneComplete"); }
    void OnCharLogout() override { Note("OnCharLogout"); }
    // The main player arrives as a ClientPlayer, like the other players below, so one look for
    // that class sees them all. The names keep them apart in the text: with the object id 100 this
    // is "OnNewMainPlayerModel(100)".
    void OnNewMainPlayerModel(const ClientPlayer& player) override { Note("OnNewMainPlayerModel", player); }
    void OnNewPlayerModel(const ClientPlayer& player) override { Note("OnNewPlayerModel", player); }
    // The line says whose model has changed, not what. The look for ClientPlayer runs first and
    // the one for PDPlayerModelInfo second, which gets the old state, so a test can keep the first
    // and compare in the second.
    void OnUpdatePlayerModel(const ClientPlayer& player, const PDPlayerModelInfo& old_info) override { Note("OnUpdatePlayerModel", player, old_info); }
    void OnMainPlayerFirstEnterScene() override { Note("OnMainPlayerFirstEnterScene"); }
    void OnFirstEnterScene() override { Note("OnFirstEnterScene"); }
    // Players, monsters and other objects all come as ClientObj here. A look for ClientPlayer
    // isn't called even when a player goes; the shown id tells which object it was.
    void OnDeleteObj(const ClientObj& obj) override { Note("OnDeleteObj", obj); }
    void OnUpdateObjBaseInfo(const ClientLogicObj& logic_obj, const PDLogicObjBaseInfo& old_info) override { Note("OnUpdateObjBaseInfo", logic_obj, old_info); }
    // Both details have the same class, so one look runs twice for a single notification: first
    // with the new detail, then with the old one. A look that merely assigns would be left with
    // the old values. The text has only the flag.
    void OnUpdatePlayerDetail(const PDPlayerDetail& new_detail, const PDPlayerDetail& old_detail, bool is_ushort_msg) override { Note("OnUpdatePlayerDetail", new_detail, old_detail, is_ushort_msg); }
    // All four numbers show, also when value2 is 0: "OnUpdatePropertyNotice(1,20,-5,0)".
    void OnUpdatePropertyNotice(uint8_t type, uint16_t pid, int value, int value2) override { Note("OnUpdatePropertyNotice", type, pid, value, value2); }
    void OnExpUp(bool is_add, int add_exp, int world_add, int prop_add) override { Note("OnExpUp", is_add, add_exp, world_add, prop_add); }
    // The id is unsigned, so FFFFFFFF shows as 4294967295 and not as -1.
    void OnLockObj(uint32_t obj_id) override { Note("OnLockObj", obj_id); }
    void OnMainPlayerDataChanged() override { Note("OnMainPlayerDataChanged"); }
    void OnUpdateMainPlayerCharName() override { Note("OnUpdateMainPlayerCharName"); }
    void OnShowMainPlayerCharName() override { Note("OnShowMainPlayerCharName"); }
    // This is the GUID of the character and not the object id. For the player of a LogicSession
    // the one is 1 and the other 100, so the line is "OnUpdatePlayerCharName(1)".
    void OnUpdatePlayerCharName(uint64_t char_guid) override { Note("OnUpdatePlayerCharName", char_guid); }
    // FindPlayerBaseInfo and OnRecruitReqTeleport bring the same message class, so a look for it
    // runs for all three. It can't tell them apart by itself; onCall, which runs right after it,
    // gets the name.
    void EnterSceneNotifyPos(const PDWorldClientToClientSC& input) override { Note("EnterSceneNotifyPos", input); }
    void OnPlayerDie(const PDPlayerDie& input) override { Note("OnPlayerDie", input); }
    void OnPlayerDieResult() override { Note("OnPlayerDieResult"); }
    // The object comes as a plain number and is shown, while OnPlayerDie has only a message and
    // gives "OnPlayerDie()".
    void OnPlayerKill(uint32_t obj_id) override { Note("OnPlayerKill", obj_id); }
    void OnNewMonsterModel(const ClientMonster& mon) override { Note("OnNewMonsterModel", mon); }
    void OnUpdateMonsterModel(const ClientMonster& mon, const PDMonsterModelInfo& old_info) override { Note("OnUpdateMonsterModel", mon, old_info); }
    // The five notifications from here to OnNewSpecialObjModel share the class ClientSpecialObj
    // and thus one look. Display boxes have a class of their own and need another.
    void OnUpdateFacilityModel(const ClientSpecialObj& spec_obj) override { Note("OnUpdateFacilityModel", spec_obj); }
    void OnNewFacilityModel(const ClientSpecialObj& obj) override { Note("OnNewFacilityModel", obj); }
    void OnUpdateForceField(const ClientSpecialObj& spec_obj) override { Note("OnUpdateForceField", spec_obj); }
    void OnNewForceField(const ClientSpecialObj& obj) override { Note("OnNewForceField", obj); }
    void OnNewSpecialObjModel(const ClientSpecialObj& obj) override { Note("OnNewSpecialObjModel", obj); }
    void OnNewDisplayBoxModel(const ClientDisplayBox& obj) override { Note("OnNewDisplayBoxModel", obj); }
    // Here the object id is a signed int, unlike in most notifications: an id of FFFFFFFF would
    // show as -1.
    void OnDisplayBoxPick(int obj_id) override { Note("OnDisplayBoxPick", obj_id); }
    // The number is the level before the step. From 38 to 39 the line is "OnPlayerLevelUp(38)";
    // the rest is in the message.
    void OnPlayerLevelUp(const PDObjLevelUp& obj, uint16_t old_level) override { Note("OnPlayerLevelUp", obj, old_level); }
    void OnCampUpdate(uint32_t obj_id) override { Note("OnCampUpdate", obj_id); }
    void OnSelectCampResult(const PDSelectCampResult& input) override { Note("OnSelectCampResult", input); }
    void CampSettlement(const PDCampSettlement& input) override { Note("CampSettlement", input); }
    void OtherPlayerInfo(const PDOtherPlayerInfoResult& input) override { Note("OtherPlayerInfo", input); }
    // This is a template id, as in NewMonster's first argument, and not the id of an object in the
    // scene. It can't be matched with the number in "OnNewMonsterModel(7)".
    void OnUpdateNpcQuestStatus(int npc_template_id) override { Note("OnUpdateNpcQuestStatus", npc_template_id); }
    void OnNpcGossipShow() override { Note("OnNpcGossipShow"); }
    void OnTouchObjResult(const PDTouchObjResult& input) override { Note("OnTouchObjResult", input); }
    void OnNpcListUpdated() override { Note("OnNpcListUpdated"); }
    // Says which property has changed, but not its value. A test reads the value from the client
    // afterwards or inside onCall.
    void OnPlayerCustomDataUpdate(uint16_t propID) override { Note("OnPlayerCustomDataUpdate", propID); }
    void OnPlayerUpdateHorse(uint32_t obj_id, bool is_udpate) override { Note("OnPlayerUpdateHorse", obj_id, is_udpate); }
    void OnSceneLineNumList() override { Note("OnSceneLineNumList"); }
    void OnGetCreateTime(uint32_t create_time) override { Note("OnGetCreateTime", create_time); }
    void OnRecvChatMessage(const PDChat& input) override { Note("OnRecvChatMessage", input); }
    void OnClientShowMessage(const PDClientShowMessage& input) override { Note("OnClientShowMessage", input); }
    void OnClientScriptEvent(const PDClientScriptEvent& input) override { Note("OnClientScriptEvent", input); }
    void OnClientScriptEventEx(const PDClientScriptEventEx& input) override { Note("OnClientScriptEventEx", input); }
    void OnGetWorldLevel(uint8_t level_id) override { Note("OnGetWorldLevel", level_id); }
    // The new level comes before the old one: a step from 4 to 5 reads
    // "OnWorldLevelUpdate(5,4,name)".
    void OnWorldLevelUpdate(uint8_t new_level_id, uint8_t old_level_id, const std::string& char_name) override { Note("OnWorldLevelUpdate", new_level_id, old_level_id, char_name); }
    void FindPlayerBaseInfo(const PDWorldClientToClientSC& input) override { Note("FindPlayerBaseInfo", input); }
    // The spelling of the name is part of the recorded text, so a test has to write
    // "OnChatNofity()" as well.
    void OnChatNofity(const PDChatNotify& input) override { Note("OnChatNofity", input); }
    void OnRecruitReqTeleport(const PDWorldClientToClientSC& input) override { Note("OnRecruitReqTeleport", input); }
    void OnItemAdd(const PDAddItem& input) override { Note("OnItemAdd", input); }
    // Neither argument shows. Watch<PDUpdateItem> gets the change and Watch<DItem> the item as it
    // was, in this order. The look for DItem runs for OnItemDelete, too, again with the old item.
    void OnItemUpdate(const PDUpdateItem& input, const DItem& old_item) override { Note("OnItemUpdate", input, old_item); }
    void OnItemDelete(const PDDeleteItemResult& input, const DItem& old_item) override { Note("OnItemDelete", input, old_item); }
    // The object id comes first, since other players' equipment can be told here as well as one's
    // own: "OnUpdateEquip(100,3,true)".
    void OnUpdateEquip(uint32_t obj_id, uint32_t box_index, bool is_item_valid) override { Note("OnUpdateEquip", obj_id, box_index, is_item_valid); }
    // A position is a record and leaves only "OnUpdateBoxPos()". The box and the slot have to be
    // taken with Watch<BOX_POS>, from BoxType and BoxIndex.
    void OnUpdateBoxPos(const BOX_POS& box_pos) override { Note("OnUpdateBoxPos", box_pos); }
    // The box type is a uint8_t and still shows as a number, as in "OnItemBoxUpdate(2,true)".
    void OnItemBoxUpdate(uint8_t box_type, bool init_data) override { Note("OnItemBoxUpdate", box_type, init_data); }
    void OnGetSuitBox() override { Note("OnGetSuitBox"); }
    void OnSuitLevelUp(uint8_t slot_idx) override { Note("OnSuitLevelUp", slot_idx); }
    void OnDragonUpdate() override { Note("OnDragonUpdate"); }
    void OnRewardItemMessage(const PDItemRewardNoticeResult& input) override { Note("OnRewardItemMessage", input); }
    // OnGambItemMsg further down has the same message class, so a look for PDGambItemMsg sees
    // both.
    void OnOwnerGambItemMsg(const PDGambItemMsg& input) override { Note("OnOwnerGambItemMsg", input); }
    void OnFashionUpdate(int fashion_id) override { Note("OnFashionUpdate", fashion_id); }
    void OnGetShopBox() override { Note("OnGetShopBox"); }
    void OnFashionUse(int fashion_id) override { Note("OnFashionUse", fashion_id); }
    void OnFashionUnuse(int fashion_id) override { Note("OnFashionUnuse", fashion_id); }
    void OnFashionUpStar(int fashion_id, uint8_t star) override { Note("OnFashionUpStar", fashion_id, star); }
    void OnFashionUpStarExp(int fashion_id, int exp) override { Note("OnFashionUpStarExp", fashion_id, exp); }
    void OnUpdateSpiritExp(int slot_type) override { Note("OnUpdateSpiritExp", slot_type); }
    void OnUpdateSpiritLevel(int slot_type) override { Note("OnUpdateSpiritLevel", slot_type); }
    void OnFashionEffectUse(int fashion_id, int effect_idx) override { Note("OnFashionEffectUse", fashion_id, effect_idx); }
    void OnFashionEffectUnuse(int fashion_id, int effect_idx) override { Note("OnFashionEffectUnuse", fashion_id, effect_idx); }
    void OnLotterInfoUpdate(uint8_t lottery_type) override { Note("OnLotterInfoUpdate", lottery_type); }
    void OnGetLotteryBox() override { Note("OnGetLotteryBox"); }
    void OnUpdateShopItemBox() override { Note("OnUpdateShopItemBox"); }
    void OnUpdateShopItem(uint32_t item_id, int num) override { Note("OnUpdateShopItem", item_id, num); }
    void OnUpdateRandShop(const PDRandShop& input) override { Note("OnUpdateRandShop", input); }
    void OnSellItemBatch(const PDSellItemBatchResult& input) override { Note("OnSellItemBatch", input); }
    void OnHorseTransfer(int horse_id) override { Note("OnHorseTransfer", horse_id); }
    // The name begins with a small letter, and so does the recorded line, unlike that of
    // OnHorseTransfer.
    void onHorseUnTransfer(int horse_id) override { Note("onHorseUnTransfer", horse_id); }
    void OnHorseUse(int horse_id) override { Note("OnHorseUse", horse_id); }
    void OnHorseUnuse(int horse_id) override { Note("OnHorseUnuse", horse_id); }
    void OnHorseUpdate(int horse_id) override { Note("OnHorseUpdate", horse_id); }
    void OnHorseStarUp(int star) override { Note("OnHorseStarUp", star); }
    void OnHorseSlotUpdate(uint8_t horse_type, int slot_idx) override { Note("OnHorseSlotUpdate", horse_type, slot_idx); }
    void OnHorseDataUpdateExp(int horse_id, int cur_exp) override { Note("OnHorseDataUpdateExp", horse_id, cur_exp); }
    void OnHorseDataStarUp(int horse_id, int star) override { Note("OnHorseDataStarUp", horse_id, star); }
    void OnHorseQualityUp(int quality) override { Note("OnHorseQualityUp", quality); }
    // Old before new, contrary to OnWorldLevelUpdate: a rise from 10 to 20 for type 1 reads
    // "OnHorseBlessUp(1,10,20)".
    void OnHorseBlessUp(uint8_t horse_type, int old_bless, int new_bless) override { Note("OnHorseBlessUp", horse_type, old_bless, new_bless); }
    void OnHorseExp(uint8_t horse_type, int cur_exp) override { Note("OnHorseExp", horse_type, cur_exp); }
    // The box type comes last here, after the slots: slots 10 to 14 of box 2 read
    // "OnBuyBagSlot(10,14,2)".
    void OnBuyBagSlot(int min_slot, int max_slot, int box_type) override { Note("OnBuyBagSlot", min_slot, max_slot, box_type); }
    void OnHorseAddTime(int horse_id) override { Note("OnHorseAddTime", horse_id); }
    void OnGetHorseBox() override { Note("OnGetHorseBox"); }
    // Both arguments are object ids. First comes opt_obj_id, then the vehicle, and OnVehicleLeave
    // keeps this order.
    void OnVehicleRide(uint32_t opt_obj_id, uint32_t vehicle_obj_id) override { Note("OnVehicleRide", opt_obj_id, vehicle_obj_id); }
    void OnVehicleLeave(uint32_t opt_obj_id, uint32_t vehicle_obj_id) override { Note("OnVehicleLeave", opt_obj_id, vehicle_obj_id); }
    void OnGetWishBox() override { Note("OnGetWishBox"); }
    // One class and two arguments: a look for WishInfo runs with the new state and then with the
    // old one, while the text stays "OnWishInfoUpdate()". OnDailyGoalUpdate does the same with
    // CommonGoal.
    void OnWishInfoUpdate(const WishInfo& new_info, const WishInfo& old_info) override { Note("OnWishInfoUpdate", new_info, old_info); }
    void OnWishSlotUnlock(int wish_slot_idx) override { Note("OnWishSlotUnlock", wish_slot_idx); }
    void OnWishWear(int wish_slot_idx, uint16_t wish_id) override { Note("OnWishWear", wish_slot_idx, wish_id); }
    void OnSuitActiveLevelUpdate(uint8_t active_level) override { Note("OnSuitActiveLevelUpdate", active_level); }
    void OnGetDailyGoalBox() override { Note("OnGetDailyGoalBox"); }
    void OnDailyGoalUpdate(const CommonGoal& new_goal, const CommonGoal& old_goal) override { Note("OnDailyGoalUpdate", new_goal, old_goal); }
    void OnDailyGoalReward() override { Note("OnDailyGoalReward"); }
    void OnEquipBoxRandCountUpdate(int slot_idx) override { Note("OnEquipBoxRandCountUpdate", slot_idx); }
    void OnSpiritHeartRandCountUpdate(int slot_idx) override { Note("OnSpiritHeartRandCountUpdate", slot_idx); }
    void OnGetRebornBox() override { Note("OnGetRebornBox"); }
    void OnUnlockRebornGoal(int goal_index) override { Note("OnUnlockRebornGoal", goal_index); }
    void OnDoReborn() override { Note("OnDoReborn"); }
    void OnHangUpEnterSceneTime() override { Note("OnHangUpEnterSceneTime"); }
    void OnHangUpResetSceneTime() override { Note("OnHangUpResetSceneTime"); }
    void OnFirstCharge() override { Note("OnFirstCharge"); }
    void OnFirstChargeReward(uint32_t reward_index, uint32_t reward_day) override { Note("OnFirstChargeReward", reward_index, reward_day); }
    void OnUseItemSuccess(uint32_t item_id, int use_count) override { Note("OnUseItemSuccess", item_id, use_count); }
    void OnUseSkillResult(const PDUseSkillResult& input) override { Note("OnUseSkillResult", input); }
    void OnBreakSkill(const PDBreakSkill& input) override { Note("OnBreakSkill", input); }
    void OnSkillLoadSuccess(const PDSkillLoadSuccess& input) override { Note("OnSkillLoadSuccess", input); }
    void OnSkillChange(uint8_t pos, uint32_t skill_id) override { Note("OnSkillChange", pos, skill_id); }
    void OnGetSkills() override { Note("OnGetSkills"); }
    // The same arguments as OnSkillChange, the position before the skill: "OnSkillDelete(2,1001)".
    void OnSkillDelete(uint8_t pos, uint32_t skill_id) override { Note("OnSkillDelete", pos, skill_id); }
    void OnSpreadRune(const PDSpreadRune& input) override { Note("OnSpreadRune", input); }
    void OnDieRewardSpread(const PDDieRewardSpread& input) override { Note("OnDieRewardSpread", input); }
    // Nothing shows in the text. The two looks have different classes here, so PDSkillSlotChange
    // always means the message and SkillSlotInfo the slot before it.
    void OnSkillSlotChange(const PDSkillSlotChange& input, const SkillSlotInfo& old_slot_info) override { Note("OnSkillSlotChange", input, old_slot_info); }
    void OnGetSkillSlots() override { Note("OnGetSkillSlots"); }
    // The old list comes first and the new one second, the reverse of OnUpdatePlayerDetail. One
    // look for EFFECT_ID_LIST runs for both, so a look that assigns is left with the new list. The
    // text has the object and the flag: "OnEffectListUpdate(100,false)".
    void OnEffectListUpdate(uint32_t obj_id, const EFFECT_ID_LIST& old_effect_list, const EFFECT_ID_LIST& new_effect_list, bool is_skip_start_motion) override { Note("OnEffectListUpdate", obj_id, old_effect_list, new_effect_list, is_skip_start_motion); }
    // Begin, refresh and end show the same three numbers. The second is ins_id, by which a test
    // can match an end with its begin even where the effect id in third place comes twice.
    void OnEffectBegin(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) override { Note("OnEffectBegin", obj_id, ins_id, effect_id); }
    void OnEffectRefresh(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) override { Note("OnEffectRefresh", obj_id, ins_id, effect_id); }
    void OnEffectEnd(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) override { Note("OnEffectEnd", obj_id, ins_id, effect_id); }
    void OnEffectTip(uint16_t eff_id) override { Note("OnEffectTip", eff_id); }
    void OnSkillTip(uint32_t skill_id) override { Note("OnSkillTip", skill_id); }
    // Healing and damage share the class PDDamageInfo. A look gets both kinds, and only the name
    // in the line tells which of them it was.
    void OnHealInfo(const PDDamageInfo& input) override { Note("OnHealInfo", input); }
    void OnDamageInfo(const PDDamageInfo& input) override { Note("OnDamageInfo", input); }
    void OnSkillSlotCDChange(uint8_t skill_slot) override { Note("OnSkillSlotCDChange", skill_slot); }
    // OnInitCD and OnItemCDChange pass the same class, so a look for it runs for all three, and
    // the lines differ only in their names.
    void OnUpdateCD(const CD& cd_info) override { Note("OnUpdateCD", cd_info); }
    void OnInitCD(const CD& cd_info) override { Note("OnInitCD", cd_info); }
    void OnChangeBranch(uint8_t breanch) override { Note("OnChangeBranch", breanch); }
    void OnItemCDChange(const CD& cd_info) override { Note("OnItemCDChange", cd_info); }
    // The number shown is the old energy. The new one is in the message and needs
    // Watch<PDUpdateRuneEnergy>.
    void OnRuneEnergyUpdate(uint8_t old_rune_energy, const PDUpdateRuneEnergy& rune_energy) override { Note("OnRuneEnergyUpdate", old_rune_energy, rune_energy); }
    void OnNotifyRuneBall(const PDNotifyRuneBall& input) override { Note("OnNotifyRuneBall", input); }
    void OnHurtBack(const PDHurtBack& input) override { Note("OnHurtBack", input); }
    void OnBeControl(const PDBeControl& input) override { Note("OnBeControl", input); }
    void OnDieAction(const PDDieAction& input) override { Note("OnDieAction", input); }
    void OnHatred(uint32_t obj_id) override { Note("OnHatred", obj_id); }
    void OnDispelEffect(uint32_t tar_obj_id) override { Note("OnDispelEffect", tar_obj_id); }
    void OnImmuneEffect(uint32_t obj_id, uint16_t eff_id) override { Note("OnImmuneEffect", obj_id, eff_id); }
    void OnCombatDamageList() override { Note("OnCombatDamageList"); }
    // Only the id of the object shows, not where it goes. A look for ClientObj can ask the object
    // itself.
    void OnObjMoveTo(const ClientObj& obj) override { Note("OnObjMoveTo", obj); }
    void OnMoveFail(const PDMoveToError& input) override { Note("OnMoveFail", input); }
    // The destination is a record and is left out, so the second number is the end type and not a
    // coordinate: "OnObjMoveEnd(100,1)".
    void OnObjMoveEnd(const ClientObj& obj, const POS& dest_pos, uint8_t end_type) override { Note("OnObjMoveEnd", obj, dest_pos, end_type); }
    void OnUpdateObjSpeed(const ClientLogicObj& obj) override { Note("OnUpdateObjSpeed", obj); }
    void OnUpdateObjDir(const ClientLogicObj& obj) override { Note("OnUpdateObjDir", obj); }
    void OnFindPath(const PDFindPathResult& input) override { Note("OnFindPath", input); }
    void OnObjGotoPos(const PDGotoPos& input) override { Note("OnObjGotoPos", input); }
    // The time stands in the middle, and OnSkillTransmissionBreak has none:
    // "OnSkillTransmission(5,3000,2)" is matched by "OnSkillTransmissionBreak(5,2)".
    void OnSkillTransmission(int transmission_id, int time_out, uint16_t opt_type) override { Note("OnSkillTransmission", transmission_id, time_out, opt_type); }
    void OnSkillTransmissionBreak(int transmission_id, uint16_t opt_type) override { Note("OnSkillTransmissionBreak", transmission_id, opt_type); }
    void TeamInfoUpdate(uint8_t team_type) override { Note("TeamInfoUpdate", team_type); }
    void OnUpdateTeamRealInfo(const PDTeamUpdateRealTimeInfo& input) override { Note("OnUpdateTeamRealInfo", input); }
    // Type, character, result and param show in this order, the last two with their sign:
    // "TeamNotice(1,7,-3,0)".
    void TeamNotice(uint8_t team_type, uint64_t char_guid, int result, int64_t param) override { Note("TeamNotice", team_type, char_guid, result, param); }
    void OnEnterTeam(uint8_t team_type, uint64_t char_guid) override { Note("OnEnterTeam", team_type, char_guid); }
    void OnDismissTeam(uint8_t team_type) override { Note("OnDismissTeam", team_type); }
    void OnDismissTeamEnd(uint8_t team_type) override { Note("OnDismissTeamEnd", team_type); }
    void OnLeaveTeam(uint8_t team_type, uint64_t char_guid) override { Note("OnLeaveTeam", team_type, char_guid); }
    // The old team comes first but leaves no text, so the numbers are the same as in OnLeaveTeam:
    // "OnLeaveTeamEnd(1,7)". Watch<TeamData> shows the old team.
    void OnLeaveTeamEnd(const TeamData& old_team_data, uint8_t team_type, uint64_t char_guid) override { Note("OnLeaveTeamEnd", old_team_data, team_type, char_guid); }
    void OnNewLeader(uint8_t team_type, uint64_t char_guid) override { Note("OnNewLeader", team_type, char_guid); }
    void TeamJoinUpdate() override { Note("TeamJoinUpdate"); }
    void OnJoinTeam(const PDJoinInfo& input) override { Note("OnJoinTeam", input); }
    void TeamInviteSC(const PDInviteInfo& input) override { Note("TeamInviteSC", input); }
    void TeamInviteDelete() override { Note("TeamInviteDelete"); }
    void TeamMultiCopySceneList(const PDTeamMultiCopyListInfo& input) override { Note("TeamMultiCopySceneList", input); }
    void TeamFightMessage(const PDTeamFightMessage& input) override { Note("TeamFightMessage", input); }
    void OwnerRecruitUpdate() override { Note("OwnerRecruitUpdate"); }
    void OwnerRecruitOpenSuccess(uint8_t team_type) override { Note("OwnerRecruitOpenSuccess", team_type); }
    void OwnerRecruitEditSuccess(uint8_t team_type) override { Note("OwnerRecruitEditSuccess", team_type); }
    void RecruitAutoMatchingUpdate(const PDAutoMatcher& input) override { Note("RecruitAutoMatchingUpdate", input); }
    // The key is a record, so lists for different keys all give "RecruitListUpdate()".
    void RecruitListUpdate(const TEAM_KEY& team_key) override { Note("RecruitListUpdate", team_key); }
    void OnAutoAcceptUpdate(const PDAutoAcceptResult& input) override { Note("OnAutoAcceptUpdate", input); }
    void OnTeamFollow(uint8_t team_type) override { Note("OnTeamFollow", team_type); }
    // The answer shows as a word: a refusal by character 7 in a team of type 1 is
    // "OnTeamAgreeFollow(1,7,false)".
    void OnTeamAgreeFollow(uint8_t team_type, uint64_t member_id, bool is_agree) override { Note("OnTeamAgreeFollow", team_type, member_id, is_agree); }
    void OnServiceResult(const PDNpcServiceResult& input) override { Note("OnServiceResult", input); }
    void OnInitQuest() override { Note("OnInitQuest"); }
    void OnAcceptQuest(uint16_t quest_id) override { Note("OnAcceptQuest", quest_id); }
    void OnSubmitQuest(uint16_t quest_id) override { Note("OnSubmitQuest", quest_id); }
    void OnRemoveQuest(uint16_t quest_id) override { Note("OnRemoveQuest", quest_id); }
    void OnUpdateQuest(uint16_t quest_id) override { Note("OnUpdateQuest", quest_id); }
    void OnNotifyAcceptQuest(uint16_t quest_id) override { Note("OnNotifyAcceptQuest", quest_id); }
    void OnUpdateRepestTimes(int repeat_type) override { Note("OnUpdateRepestTimes", repeat_type); }
    void OnPlayerScenario(const PDPlayScenario& input) override { Note("OnPlayerScenario", input); }
    void OnNotifyClient(const PDNotifyClient& input) override { Note("OnNotifyClient", input); }
    void OnFriendInfoList() override { Note("OnFriendInfoList"); }
    void OnFriendCharLogin(uint64_t char_guid) override { Note("OnFriendCharLogin", char_guid); }
    void OnFriendCharLogout(uint64_t char_guid) override { Note("OnFriendCharLogout", char_guid); }
    void OnFriendAddFriend(uint64_t char_guid) override { Note("OnFriendAddFriend", char_guid); }
    // The name is shown as it is. When it is empty, the line ends in a comma, as in
    // "OnFriendDelFriend(7,)", which differs from the one-argument form of OnFriendAddFriend.
    void OnFriendDelFriend(uint64_t char_guid, const std::string& name) override { Note("OnFriendDelFriend", char_guid, name); }
    void OnFriendAddBlack(uint64_t char_guid) override { Note("OnFriendAddBlack", char_guid); }
    void OnFriendDelBlack(uint64_t char_guid, const std::string& name) override { Note("OnFriendDelBlack", char_guid, name); }
    void OnFriendAddKill(uint64_t char_guid) override { Note("OnFriendAddKill", char_guid); }
    void OnFriendDelKill(uint64_t char_guid, const std::string& name) override { Note("OnFriendDelKill", char_guid, name); }
    // Eight pieces, all shown. An empty guild name keeps its place between two commas, so campID
    // stays the last: "OnFriendByAddFriend(7,1,0,39,1000,-1,,0)".
    void OnFriendByAddFriend(uint64_t add_char_guid, uint8_t role, uint8_t sex, uint16_t level, int fighting, int64_t guildID, const std::string& guildName, uint16_t campID) override { Note("OnFriendByAddFriend", add_char_guid, role, sex, level, fighting, guildID, guildName, campID); }
    void OnFriendBothFriend(uint64_t add_char_guid, uint64_t target_char_guid) override { Note("OnFriendBothFriend", add_char_guid, target_char_guid); }
    void FriendRandList(const PDRandFriendInfoListResult& src) override { Note("FriendRandList", src); }
    void OnStarReward() override { Note("OnStarReward"); }
    void OnRankUpdate(uint8_t rank_type) override { Note("OnRankUpdate", rank_type); }
    void OnRankRewardUpdate(uint8_t rank_type) override { Note("OnRankRewardUpdate", rank_type); }
    void OnRankPraiseInfo() override { Note("OnRankPraiseInfo"); }
    void OnRankPraiseUpdate() override { Note("OnRankPraiseUpdate"); }
    void OnRankPraiseWin(uint64_t char_guid, int prase_num, const std::string& char_name) override { Note("OnRankPraiseWin", char_guid, prase_num, char_name); }
    void OnDailyFightUpdate(int fight_type, int fight_value) override { Note("OnDailyFightUpdate", fight_type, fight_value); }
    void OnDailyFightRewarded(int fight_type) override { Note("OnDailyFightRewarded", fight_type); }
    void OnGetOtherBox() override { Note("OnGetOtherBox"); }
    // A look has to name the whole list class, CustomArray<DKeyValue>. A look for DKeyValue isn't
    // called, because Append doesn't go into the entries.
    void OnWizardID(const CustomArray<DKeyValue>& list) override { Note("OnWizardID", list); }
    void OnInitWizardData() override { Note("OnInitWizardData"); }
    void OnGetSettingData() override { Note("OnGetSettingData"); }
    void OnClientDataFlag(int idx, bool flag) override { Note("OnClientDataFlag", idx, flag); }
    void OnGetDonateResult(const PDGetDonateResult& input) override { Note("OnGetDonateResult", input); }
    void OnAchieveTitleResult() override { Note("OnAchieveTitleResult"); }
    // The kind of update comes before the title, and the time is a plain unsigned number:
    // "OnAchieveTitleUpdate(1,12,1700000000)".
    void OnAchieveTitleUpdate(uint8_t update_type, int title_id, uint32_t update_time) override { Note("OnAchieveTitleUpdate", update_type, title_id, update_time); }
    void OnGetAchieveResult() override { Note("OnGetAchieveResult"); }
    void OnAchieveUpdate(const PDAchieveUpdate& input) override { Note("OnAchieveUpdate", input); }
    void OnMallOpenResult(bool is_update) override { Note("OnMallOpenResult", is_update); }
    void OnMallItemListUpdate() override { Note("OnMallItemListUpdate"); }
    void OnCarnivalStatusList() override { Note("OnCarnivalStatusList"); }
    void OnCarnivalResult() override { Note("OnCarnivalResult"); }
    void OnCarnivalLivenessUpdate() override { Note("OnCarnivalLivenessUpdate"); }
    void OnGetFestivalBox(const PDGetFestivalBoxResult& input) override { Note("OnGetFestivalBox", input); }
    void OnCarnivalLivenessRewardFlagUpdate() override { Note("OnCarnivalLivenessRewardFlagUpdate"); }
    // The carnival is a record here and shows nothing, whereas OnUpdateCarnivalStatus gives its id
    // and a flag, as in "OnUpdateCarnivalStatus(3,true)".
    void OnCarnivalUpdate(const CarnivalInfo& info) override { Note("OnCarnivalUpdate", info); }
    void OnUpdateCarnivalStatus(uint16_t carnival_id, bool is_start) override { Note("OnUpdateCarnivalStatus", carnival_id, is_start); }
    void OnCarnivalNotifyMsg(int idx) override { Note("OnCarnivalNotifyMsg", idx); }
    void OnCarnivalNotifyMsgList() override { Note("OnCarnivalNotifyMsgList"); }
    void OnCarnivalNotifyRecordMsgList() override { Note("OnCarnivalNotifyRecordMsgList"); }
    void OnCarnivalNotifyRecordMsg(const PDKillBossRecordMsg& input) override { Note("OnCarnivalNotifyRecordMsg", input); }
    void OnCarnivalNotify1v1RecordMsgList() override { Note("OnCarnivalNotify1v1RecordMsgList"); }
    void OnKillHonorRecordMsgList() override { Note("OnKillHonorRecordMsgList"); }
    void OnDieHonorRecordMsgList() override { Note("OnDieHonorRecordMsgList"); }
    // Several names in this group differ by a single word, such as All or List. A test that looks
    // for a part of a line should include the opening bracket.
    void OnCarnivalNotify1v1AllRecordMsgList() override { Note("OnCarnivalNotify1v1AllRecordMsgList"); }
    void OnCarnivalNotify1v1RecordMsg(const PDCarnival1v1RecordMsg& input) override { Note("OnCarnivalNotify1v1RecordMsg", input); }
    void OnKillHonorRecordMsg(const PDKillHonorRecordMsg& input) override { Note("OnKillHonorRecordMsg", input); }
    void OnDieHonorRecordMsg(const PDDieHonorRecordMsg& input) override { Note("OnDieHonorRecordMsg", input); }
    void OnCarnivalNotify1v1AllRecordMsg(const PDCarnival1v1AllRecordMsg& input) override { Note("OnCarnivalNotify1v1AllRecordMsg", input); }
    void OnCarnivalNotifyCombatMsg(uint8_t msg_type) override { Note("OnCarnivalNotifyCombatMsg", msg_type); }
    void OnGambItemMsgList() override { Note("OnGambItemMsgList"); }
    void OnGambItemMsg(const PDGambItemMsg& input) override { Note("OnGambItemMsg", input); }
    void OnRetrieveUpdate(const PDRetrieveUpdate& input) override { Note("OnRetrieveUpdate", input); }
    void OnRewardFestivalSign(int flag_idx, bool is_signed) override { Note("OnRewardFestivalSign", flag_idx, is_signed); }
    void OnFestivalReset(int fesitval_id) override { Note("OnFestivalReset", fesitval_id); }
    void OnUpdateFestivalAccMoneyCount(int acc_money_count) override { Note("OnUpdateFestivalAccMoneyCount", acc_money_count); }
    // The 2 belongs to the name and not to the count: 30 reads
    // "OnUpdateFestivalAccMoneyCount2(30)". A search for the shorter name without its bracket
    // would find this line as well.
    void OnUpdateFestivalAccMoneyCount2(int acc_money_count) override { Note("OnUpdateFestivalAccMoneyCount2", acc_money_count); }
    void OnRewardFestivalAccMoney(int flag_idx, bool is_signed) override { Note("OnRewardFestivalAccMoney", flag_idx, is_signed); }
    void OnRewardFestivalAccMoney2(int flag_idx, bool is_signed) override { Note("OnRewardFestivalAccMoney2", flag_idx, is_signed); }
    void OnRewardFestivalHotSpot(int flag_idx, bool is_signed) override { Note("OnRewardFestivalHotSpot", flag_idx, is_signed); }
    // Only the day shows. A look for FestivalHotSpot runs twice, with the new quest first.
    void OnHotSpotUpdate(uint16_t day, const FestivalHotSpot& new_quest, const FestivalHotSpot& old_quest) override { Note("OnHotSpotUpdate", day, new_quest, old_quest); }
    void OnRewardFestivalGuildSubject() override { Note("OnRewardFestivalGuildSubject"); }
    void OnFestivalFirstAccMoneyDayCountUpdate(int cur_day, int count) override { Note("OnFestivalFirstAccMoneyDayCountUpdate", cur_day, count); }
    void OnFestivalFirstAccMoneyDayRewarded(int cur_day, int reward_index) override { Note("OnFestivalFirstAccMoneyDayRewarded", cur_day, reward_index); }
    void OnFestivalFirstAccMoneyWeekCountUpdate(int count) override { Note("OnFestivalFirstAccMoneyWeekCountUpdate", count); }
    void OnFestivalFirstAccMoneyWeekRewarded(int reward_index) override { Note("OnFestivalFirstAccMoneyWeekRewarded", reward_index); }
    // The four FirstWeek notifications show the same arguments as their namesakes above, so only
    // the longer name tells which of the two was called.
    void OnFestivalFirstAccMoneyDayCountUpdateFirstWeek(int cur_day, int count) override { Note("OnFestivalFirstAccMoneyDayCountUpdateFirstWeek", cur_day, count); }
    void OnFestivalFirstAccMoneyDayRewardedFirstWeek(int cur_day, int reward_index) override { Note("OnFestivalFirstAccMoneyDayRewardedFirstWeek", cur_day, reward_index); }
    void OnFestivalFirstAccMoneyWeekCountUpdateFirstWeek(int count) override { Note("OnFestivalFirstAccMoneyWeekCountUpdateFirstWeek", count); }
    void OnFestivalFirstAccMoneyWeekRewardedFirstWeek(int reward_index) override { Note("OnFestivalFirstAccMoneyWeekRewardedFirstWeek", reward_index); }
    void OnFestivalFirstAccMoneyWeekReset() override { Note("OnFestivalFirstAccMoneyWeekReset"); }
    void OnFestivalRaffleListUpdate() override { Note("OnFestivalRaffleListUpdate"); }
    void OnFestivalRaffleLotteryHit(int raffile_index) override { Note("OnFestivalRaffleLotteryHit", raffile_index); }
    void OnFestivalRaffleAccReward(int reward_index) override { Note("OnFestivalRaffleAccReward", reward_index); }
    void OnFestivalRaffleAccMoneyUpdate() override { Note("OnFestivalRaffleAccMoneyUpdate"); }
    // Mail ids are 64 bits wide and show in full, without sign, so a test can compare ids beyond
    // the range of an int.
    void OnMailNew(uint64_t mail_id) override { Note("OnMailNew", mail_id); }
    void OnUpdateMailFlag(uint64_t mail_id) override { Note("OnUpdateMailFlag", mail_id); }
    void OnUpdateMailAttachent(uint64_t mail_id) override { Note("OnUpdateMailAttachent", mail_id); }
    void OnUpdateMailDelete(uint64_t mail_id) override { Note("OnUpdateMailDelete", mail_id); }
    void OnMailList() override { Note("OnMailList"); }
    void OnFullSignUpdate(int sign_id) override { Note("OnFullSignUpdate", sign_id); }
    void OnGetSigns() override { Note("OnGetSigns"); }
    void OnSignUpdate() override { Note("OnSignUpdate"); }
    void OnGetWelfare() override { Note("OnGetWelfare"); }
    void OnBagSlotTimeUpdate() override { Note("OnBagSlotTimeUpdate"); }
    // A look for HangUpReward runs with the new state and then with the old one; the text has
    // neither.
    void OnHangUpUpdate(const HangUpReward& new_info, const HangUpReward& old_info) override { Note("OnHangUpUpdate", new_info, old_info); }
    // New before old, as in the notification above: a rise from 3600 to 7200 reads
    // "OnAddMaxHangUpTime(7200,3600)".
    void OnAddMaxHangUpTime(uint32_t new_time, uint32_t old_time) override { Note("OnAddMaxHangUpTime", new_time, old_time); }
    void OnGetVipBox() override { Note("OnGetVipBox"); }
    void OnVipBoxUpdate() override { Note("OnVipBoxUpdate"); }
    void OnMonthCardUpdate(const PDMonthCard& input) override { Note("OnMonthCardUpdate", input); }
    // This name and the next differ by one letter, and both lines have empty brackets. Their
    // messages have different classes, so a look tells them apart.
    void OnChargeFlagUpdate(const PDChargeFlag& input) override { Note("OnChargeFlagUpdate", input); }
    void OnChargedFlagUpdate(const PDChargedFlag& input) override { Note("OnChargedFlagUpdate", input); }
    void OnChargeResult(const PDChargeResult& input) override { Note("OnChargeResult", input); }
    void OnVipMemberUpdate(uint32_t timeout) override { Note("OnVipMemberUpdate", timeout); }
    void OnBoard(const PDBoard& input) override { Note("OnBoard", input); }
    // The guild id is signed here, so -1 stays -1. OnInviteMember takes it as unsigned, where the
    // same bits would show as 18446744073709551615.
    void OnGuildCreate(int64_t guild_id, const std::string& guild_name) override { Note("OnGuildCreate", guild_id, guild_name); }
    void OnGuildList() override { Note("OnGuildList"); }
    void OnGuildInfo() override { Note("OnGuildInfo"); }
    void OnGuildApplyJoinSuccess(int64_t guild_id, const std::string& guild_name) override { Note("OnGuildApplyJoinSuccess", guild_id, guild_name); }
    void OnGuildJoinSuccess(int64_t guild_id, const std::string& guild_name) override { Note("OnGuildJoinSuccess", guild_id, guild_name); }
    void OnGuildRecvApplicantList() override { Note("OnGuildRecvApplicantList"); }
    // The member is a record and doesn't show. The notifications for online, offline and a changed
    // position pass the same class, so a look for GUILD_MEMBER sees them, too.
    void OnGuildNewMember(const GUILD_MEMBER& member) override { Note("OnGuildNewMember", member); }
    void OnUpdateMaterial(int type, int num) override { Note("OnUpdateMaterial", type, num); }
    void OnGuildKickMember(uint64_t target_guid, const std::string& target_name, uint8_t position) override { Note("OnGuildKickMember", target_guid, target_name, position); }
    void OnGuildLeave(uint64_t target_guid, const std::string& target_name, uint8_t position) override { Note("OnGuildLeave", target_guid, target_name, position); }
    // The numbers are the index of the member and the old position, as in
    // "OnGuildChangePosition(3,2)". What the member is now has to be read from the record in a
    // look.
    void OnGuildChangePosition(const GUILD_MEMBER& member, int mb_idx, uint8_t old_position) override { Note("OnGuildChangePosition", member, mb_idx, old_position); }
    void OnGuildMemberOnline(const GUILD_MEMBER& member) override { Note("OnGuildMemberOnline", member); }
    void OnGuildMemberOffline(const GUILD_MEMBER& member) override { Note("OnGuildMemberOffline", member); }
    void OnGuildChangeBulletin() override { Note("OnGuildChangeBulletin"); }
    void OnGuildNameChange() override { Note("OnGuildNameChange"); }
    void OnGuildMemberUpdate(uint64_t member_guid) override { Note("OnGuildMemberUpdate", member_guid); }
    void OnGuildMemberUpdatePoint(uint64_t member_guid) override { Note("OnGuildMemberUpdatePoint", member_guid); }
    void OnGuildWeekReset() override { Note("OnGuildWeekReset"); }
    void OnGuildDailyReset() override { Note("OnGuildDailyReset"); }
    void OnInviteMember(uint64_t char_guid, uint64_t guild_id, const std::string& guild_name) override { Note("OnInviteMember", char_guid, guild_id, guild_name); }
    void OnGuildBuildLevelUp(int build_type, int new_build_level) override { Note("OnGuildBuildLevelUp", build_type, new_build_level); }
    void OnGuildSkillPropLevelUp(int group_id, int new_level) override { Note("OnGuildSkillPropLevelUp", group_id, new_level); }
    // The index shows, the two states don't. A look for PendRedPacketInfo gets the new state first
    // and the old one second; OnGuildRedPacketUpdate works alike with RedPacketInfo.
    void OnGuildPendRedPacketUpdate(uint16_t index, const PendRedPacketInfo& new_info, const PendRedPacketInfo& old_info) override { Note("OnGuildPendRedPacketUpdate", index, new_info, old_info); }
    void OnGuildRedPacketUpdate(uint16_t index, const RedPacketInfo& new_info, const RedPacketInfo& old_info) override { Note("OnGuildRedPacketUpdate", index, new_info, old_info); }
    void OnGuildPublishPendRedPacketSuccess(uint16_t index) override { Note("OnGuildPublishPendRedPacketSuccess", index); }
    void OnGuildGrabRedPacketSuccess(uint16_t index) override { Note("OnGuildGrabRedPacketSuccess", index); }
    void OnGuildEditRedPacketSuccess(uint16_t index, uint16_t new_num) override { Note("OnGuildEditRedPacketSuccess", index, new_num); }
    // The answer is the last piece and is not escaped: "a,b" by character 7 on subject 3 reads
    // "(7,3,a,b)", which looks like four arguments.
    void OnGuildSubjectAnswerSuceess(uint64_t char_guid, uint16_t subject_id, const std::string& answer_str) override { Note("OnGuildSubjectAnswerSuceess", char_guid, subject_id, answer_str); }
    void OnGuildSubjectUpdateSubject(uint16_t subject_id) override { Note("OnGuildSubjectUpdateSubject", subject_id); }
    void OnGuildSubjectBegin() override { Note("OnGuildSubjectBegin"); }
    void OnGuildSubjectEnd() override { Note("OnGuildSubjectEnd"); }
    void GuildNotifyJoinCarnival(int carnival_id) override { Note("GuildNotifyJoinCarnival", carnival_id); }
    // Seven numbers without labels, in the order of the parameters. The third is the map and the
    // fourth the attacker, so "OnDieGuildHelp(7,0,1,9,2,0,5)" names map 1 and attacker 9.
    void OnDieGuildHelp(uint64_t char_guid, int info_index, uint16_t map_id, uint64_t attacker, uint8_t role_type, uint8_t param, int tran_id) override { Note("OnDieGuildHelp", char_guid, info_index, map_id, attacker, role_type, param, tran_id); }
    void OnGetWisperResult(const PDGetWisperResult& input) override { Note("OnGetWisperResult", input); }
    // Nothing shows. The message has the update, and Watch<WisperPiece> gets the piece as it was
    // before.
    void OnWisperPieceUpdate(const PDWisperPieceUpdate& input, const WisperPiece& old_info) override { Note("OnWisperPieceUpdate", input, old_info); }
    void OnWisperUpdate(const PDWisperUpdate& input) override { Note("OnWisperUpdate", input); }
    void OnGetDailyQuest() override { Note("OnGetDailyQuest"); }
    void OnDailyQuestUpdateDay() override { Note("OnDailyQuestUpdateDay"); }
    // The line tells the day only. A look for DailyQuest runs twice, first for the new quest and
    // then for the old one.
    void OnDailyQuestUpdate(uint8_t day, const DailyQuest& new_quest, const DailyQuest& old_quest) override { Note("OnDailyQuestUpdate", day, new_quest, old_quest); }
    void OnDailyRewarded() override { Note("OnDailyRewarded"); }
    void OnDailyBuyCount() override { Note("OnDailyBuyCount"); }
    void OnDailyBuyCount2() override { Note("OnDailyBuyCount2"); }
    void OnQueryRefundResult() override { Note("OnQueryRefundResult"); }
    void OnRefundSuceess() override { Note("OnRefundSuceess"); }
    void OnGetFundRewardResult(int fund_id) override { Note("OnGetFundRewardResult", fund_id); }
    void OnBuyFundResult(uint8_t fund_type) override { Note("OnBuyFundResult", fund_type); }
    void OnGambGambCountUpdate(int gamb_type) override { Note("OnGambGambCountUpdate", gamb_type); }
    void OnGambLuckNumUpdate(int gamb_type) override { Note("OnGambLuckNumUpdate", gamb_type); }
    // The type comes before the index of the reward: "OnGambRewardFlagUpdate(1,0)". An index of 0
    // shows like any other number.
    void OnGambRewardFlagUpdate(int gamb_type, int reward_index) override { Note("OnGambRewardFlagUpdate", gamb_type, reward_index); }
    void OnGambRollCountUpdate(int gamb_id, uint16_t buy_count) override { Note("OnGambRollCountUpdate", gamb_id, buy_count); }
    void OnGambPoolIndexUpdate(int gamb_id, uint8_t buy_count) override { Note("OnGambPoolIndexUpdate", gamb_id, buy_count); }
    void OnGetWorldRollCount(int roll_count, int roll_index) override { Note("OnGetWorldRollCount", roll_count, roll_index); }
    void OnAccMoneyCountUpdate() override { Note("OnAccMoneyCountUpdate"); }
    void OnAccMoneyFlagUpdate(int acc_type) override { Note("OnAccMoneyFlagUpdate", acc_type); }
    void OnAccMoneyTimeOut(uint32_t timeout) override { Note("OnAccMoneyTimeOut", timeout); }
    void OnDailyAccMoneyCountUpdate() override { Note("OnDailyAccMoneyCountUpdate"); }
    void OnDailyAccMoneyFlagUpdate(int acc_type) override { Note("OnDailyAccMoneyFlagUpdate", acc_type); }
    void OnContDailyAccMoneyCountUpdate() override { Note("OnContDailyAccMoneyCountUpdate"); }
    void OnContDailyAccMoneyFlagUpdate(int acc_type) override { Note("OnContDailyAccMoneyFlagUpdate", acc_type); }
    void OnContDailyAccMoneyReset() override { Note("OnContDailyAccMoneyReset"); }
    void OnHonorKillCountUpdate() override { Note("OnHonorKillCountUpdate"); }
    void OnHonorKillRewarded() override { Note("OnHonorKillRewarded"); }
    void OnFortuneDayAccMoney() override { Note("OnFortuneDayAccMoney"); }
    // Unlike OnFortuneDayAccMoney, which only says that something has happened, the weekly one
    // gives an index: "OnFortuneWeekAccMoney(2)".
    void OnFortuneWeekAccMoney(int index) override { Note("OnFortuneWeekAccMoney", index); }
    void OnFortuneScoreUpdate() override { Note("OnFortuneScoreUpdate"); }
    void OnFortuneLotteryReset() override { Note("OnFortuneLotteryReset"); }
    void OnFortuneLotteryHit(int hit_index) override { Note("OnFortuneLotteryHit", hit_index); }
    void OnFortuneWeekTotalCoseMoney() override { Note("OnFortuneWeekTotalCoseMoney"); }
    void OnFortuneWeekTotalScore() override { Note("OnFortuneWeekTotalScore"); }
    void OnOpenTimeGift(uint16_t gift_id) override { Note("OnOpenTimeGift", gift_id); }
    void OnBuyTimeGift(uint16_t gift_id) override { Note("OnBuyTimeGift", gift_id); }
    void OnTimeGiftOfferRewardBegin(uint16_t gift_id) override { Note("OnTimeGiftOfferRewardBegin", gift_id); }
    void OnTimeGiftGetOfferReward(uint16_t gift_id) override { Note("OnTimeGiftGetOfferReward", gift_id); }
    // Not the same as OnRankRewardUpdate further up, although both show just the rank type:
    // "OnRankRewarded(2)" and "OnRankRewardUpdate(2)" are different notifications.
    void OnRankRewarded(uint8_t rank_type) override { Note("OnRankRewarded", rank_type); }
    // clang-format on
};

} // namespace ClientLogic
