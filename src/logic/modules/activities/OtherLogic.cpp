/*
 * Keeps the account's small features in step with the server. The first scene entry asks for each
 * record, and the answers fill the members through the handlers that RegisterWelfare and
 * RegisterGoals set up. After that, property updates and door messages change single values, and
 * the presentation is told once the value is stored. The player's own actions go out through
 * NPCLogic as service commands and change nothing here. A heartbeat watches for what comes with
 * time alone: bag slots and the VIP membership.
 */
#include "logic/modules/activities/OtherLogic.h"

#include "logic/modules/quests/NPCLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void OtherLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&OtherLogic::OnUpdateObstacle);
    RegisterPacketEvent(&OtherLogic::OnAllOpenObstacle);
    RegisterRelay(&GraphicInterface::OnClientShowMessage);
    RegisterRelay(&GraphicInterface::OnPlayerScenario);
    RegisterRelay(&GraphicInterface::OnNotifyClient);
    RegisterRelay(&GraphicInterface::OnChargeResult);
    // These two add the handlers for the records that OnEnterSceneFirst asks for, so they must be
    // in place before the answers arrive.
    RegisterWelfare();
    RegisterGoals();
}

bool OtherLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &OtherLogic::OnEnterSceneFirst);
    RegisterEvent(MainPlayerEvent::ResetDaily, &OtherLogic::OnDailyReset_OtherLogic);
    return true;
}

// Each request is answered by a message of its own, which overwrites the matching member. Until
// then the getters return what was there before.
void OtherLogic::OnEnterSceneFirst() {
    QuerySign_Request();
    GetWelfare_OnRequest();
    GetVipBox_OnRequest();
    GetWispserBox_OnRequest();
    GetDailyQuest_OnRequest();
    GetDailyGoal_OnRequest();
    GetReborn_OnRequest();
}

// The new day is applied to the local copies at once, and nothing is asked of the server here.
void OtherLogic::OnDailyReset_OtherLogic() {
    m_Welfare.OnDaliyReset();
    m_DailyQuest.OnDailyReset();
}

void OtherLogic::HeartBeat(uint32_t tick) {
    // The checks below run about once a second, however often the heartbeat comes.
    if (!m_HeartBeat.IsTimeout(tick, 1000, true)) return;
    // This stands before the membership check because that one returns early whenever nothing has
    // changed.
    HeartBeat_BagSlot(tick);
    const bool isMember = m_VipBox.VipMember.IsVipMember();
    // Only a change is reported. m_LastVipMember starts as false, so a running membership is
    // announced by the first check that sees it, and its end by the first check after it.
    if (isMember == m_LastVipMember) return;
    m_LastVipMember = isMember;
    GetGraphicInterface().OnVipMemberUpdate(m_VipBox.VipMember.Timeout);
}

// Stopping the timer lets the first check in the new scene claim a slot without waiting out the 5
// seconds of an earlier claim.
void OtherLogic::OnPreEnterScene(int /*flag*/) { m_HeartBeat_BagSlot.CleanUp(); }
// Door ids belong to the scene, so none may be carried into the next one.
void OtherLogic::OnLeaveScene(int /*flag*/) { m_Obstacles.clear(); }

void OtherLogic::OnUpdateObstacle(const PDUpdateObstacle& input) {
    // An invalid id isn't stored, but the presentation is still told of it.
    if (input.DoorID != INVALID_ID) m_Obstacles.Set(input.DoorID, input.IsObstacle);
    GetGraphicInterface().OnUpdateObstacle(input.DoorID, input.IsObstacle);
}

void OtherLogic::OnAllOpenObstacle(const PDOpenDynamicObstacles& input) {
    const auto& doors = input.OpenObstacles;
    // The message replaces the whole set, so doors that it doesn't name are forgotten.
    m_Obstacles.clear();
    // The two arrays run in parallel: flag i belongs to door i. All doors are stored before the
    // first notice goes out, so a listener that reads GetObstacles finds the complete set.
    for (int32_t i = 0; i < doors.GetSize(); ++i) m_Obstacles.Set(doors[i], input.ObstaclesFlag[i]);
    for (int32_t i = 0; i < doors.GetSize(); ++i)
        GetGraphicInterface().OnUpdateObstacle(doors[i], input.ObstaclesFlag[i]);
}

void OtherLogic::OnPropertyUpdate_Other(const PDPlayerToClientSC& input) {
    const int32_t val = input.Val, val2 = input.Val2;
    GraphicInterface& graphics = GetGraphicInterface();
    // Each case stores the value before its notice, so that listeners read the new state. Types
    // outside 128 to 134 change nothing here.
    switch (input.Type) {
    case 128:
        m_DailyGoalBox.IsAllReward = 1;
        return graphics.OnDailyGoalReward();
    case 129:
        m_RebornBox.GoalUnlockList.Set(val, true);
        return graphics.OnUnlockRebornGoal(val);
    case 130:
        m_RebornBox.CurPhase = static_cast<uint8_t>(val);
        // Unlocked goals count for one phase only. The list is emptied before the notice, so
        // listeners see the new phase with no goal unlocked.
        m_RebornBox.GoalUnlockList.CleanUp();
        return graphics.OnDoReborn();
    case 131:
        m_Welfare.HangUp.SceneTime = val;
        return graphics.OnHangUpEnterSceneTime();
    // This stores the same field as type 131, and only the notice tells a reset from an entry.
    case 132:
        m_Welfare.HangUp.SceneTime = val;
        return graphics.OnHangUpResetSceneTime();
    case 133:
        m_VipBox.FirstCharge.FirstChargeTime = val;
        return graphics.OnFirstCharge();
    case 134:
        m_VipBox.FirstCharge.LastFirstChargeRewardIndex = val;
        m_VipBox.FirstCharge.LastFirstChargeRewardTime = val2;
        return graphics.OnFirstChargeReward(val, val2);
    }
}

// Services that need no NPC. The server judges the arguments; what changes comes back as a notice or a message.

void OtherLogic::SignOnline(uint16_t id) { GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_SIGN_ONLINE, 0, {id}); }
void OtherLogic::SignLevel(uint16_t id) { GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_SIGN_LEVEL, 0, {id}); }
void OtherLogic::SignFight(uint16_t id) { GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_SIGN_FIGHT, 0, {id}); }
// The player names the slot here and sends 0 as the second argument. HeartBeat_BagSlot uses the
// same service with 1 and no slot.
void OtherLogic::BuyBagSlot(int32_t real_index) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_BUY_BAG_SLOT, 0, {real_index});
}
void OtherLogic::BuyGamb(int32_t gamb_id) { GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_GAMB, 0, {gamb_id}); }
void OtherLogic::BuyFund(int32_t fund_type) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_BUY_FUND, 0, {fund_type});
}
// Buying and claiming share one service, told apart by the second argument: 0 in BuyFund, 1 here.
void OtherLogic::GetFundReward(int32_t fund_id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_BUY_FUND, 1, {fund_id});
}
void OtherLogic::UnlockSituation(int32_t situation_id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_UNLOCK_SITUATION, 0, {situation_id});
}
void OtherLogic::GetCumulativeMoney(int32_t conf_id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_ACC_MONEY, 0, {conf_id});
}
void OtherLogic::GetEverydayMoneyDaily(int32_t conf_id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_DAILY_ACC_MONEY, 0, {conf_id});
}
// The service is that of GetEverydayMoneyDaily, with 1 in place of 0.
void OtherLogic::GetEverydayMoneyContinuity(int32_t conf_id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_DAILY_ACC_MONEY, 1, {conf_id});
}
// This and the next three methods share one service, and the second argument, 0 to 3, picks the
// kind of reward. Swapping two of them would claim the wrong one.
void OtherLogic::GetFestivalLoginReward(int32_t day) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERIVCE_FESTIVAL_CARNIVAL, 0, {day});
}
void OtherLogic::GetFestivalChargeReward(int32_t id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERIVCE_FESTIVAL_CARNIVAL, 1, {id});
}
void OtherLogic::GetFestivalHotReward(int32_t id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERIVCE_FESTIVAL_CARNIVAL, 2, {id});
}
void OtherLogic::GetLimitlChargeReward(int32_t id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERIVCE_FESTIVAL_CARNIVAL, 3, {id});
}
void OtherLogic::SweepCarnival(int32_t carnival_id, int32_t sweep_time) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERIVCE_SWEEP_CARNIVAL, 0, {carnival_id, sweep_time});
}
void OtherLogic::DailyQuestReward_OnRequest(uint8_t day) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_DAILY_QUEST, 0, {day});
}
// The same service as for the reward, where 0 claims and 1 buys.
void OtherLogic::DailyQuestBuy_OnRequest(uint8_t day) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_DAILY_QUEST, 1, {day});
}

} // namespace ClientLogic
