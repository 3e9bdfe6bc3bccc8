/*
 * Measures the round trip to the server and handles its notices about time, resets and errors.
 * Ping_OnRequest and OnPing_OnResult share m_SendPingTick and m_IsSendPing, which keep a single
 * ping under way at a time. A reset first raises the main player's event and tells the
 * presentation last, so that it reads values already cleared. Errors end at the presentation
 * unless the switch drops them or sends them elsewhere.
 */
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/session/GameplayModules.h"
#include "logic/session/LogicClient.h"
#include "logic/support/GameError.h"

namespace ClientLogic {

void BaseLogic::Ping_OnRequest() {
    const uint32_t now = TimeAPI::GetTick();
    if (!GetMainPlayer().GetIsEnterSceneComplete()) {
        m_SendPingTick = now;
        // Forgets a ping whose answer is still out; otherwise, if that answer never came, none
        // would be sent in the next scene.
        m_IsSendPing = false;
    } else if (m_IsSendPing) {
        // The next ping leaves some time after the answer, however late that is.
        m_SendPingTimer.Reset();
    } else if (m_SendPingTimer.IsTimeout(now, 5000, true)) {
        m_SendPingTick = now;
        m_IsSendPing = true;
        SendPacket(Request<PDPing>());
    }
}

void BaseLogic::OnPing_OnResult() {
    // Sent at tick 10000 and answered at 10080 gives 80. Being unsigned, the difference stays
    // right when the counter wraps in between.
    m_LastPingResult = TimeAPI::GetTick() - m_SendPingTick;
    m_IsSendPing = false;
}

void BaseLogic::OnUpdateServerTime(const PDServerTime& input) {
    // A time notice carries no offset, so the current one is handed back unchanged.
    TimeAPI::Reset(input.NewServerTime, TimeAPI::GetUTCOffset());
}

void BaseLogic::OnResetDaily() {
    GetMainPlayer().GetEventBox().DoEvent(MainPlayerEvent::ResetDaily);
    DPlayerSetting& setting = GetMainPlayer().GetSetting();
    for (int32_t i = 0; i < setting.CustomData.GetSize(); ++i)
        if (setting.CustomDataFlag[i]) setting.CustomData[i] = 0;
    m_OtherBox.OnDailyReset();
    GetGraphicInterface().OnResetDaily();
}

void BaseLogic::OnResetWeek() {
    GetMainPlayer().GetEventBox().DoEvent(MainPlayerEvent::ResetWeek);
    m_OtherBox.OnWeekReset();
    GetGraphicInterface().OnResetWeek();
}

void BaseLogic::OnResetMonth() {
    GetMainPlayer().GetEventBox().DoEvent(MainPlayerEvent::ResetMonth);
    GetGraphicInterface().OnResetMonth();
}

void BaseLogic::OnServerError(const PDError& input) {
    constexpr int success = 1;
    switch (input.Error) {
    case success:
    case ERR_SKILL_CASTER_DEAD:
    case ERR_SKILL_INVALID_PRE_SKILL_ID:
    case ERR_SKILL_ON_BEHAVIOR:
        // These never reach the player.
        return;
    case ERR_ITEM_RESET_CONT_DAILY_ACC:
        // This number announces a reset: the three values are cleared first, then a notice of its
        // own replaces the general error.
        m_OtherBox.AccMoney.ContDailyAccCount = 0;
        m_OtherBox.AccMoney.ContDailyAccMoney = 0;
        m_OtherBox.AccMoney.ContDailyAccFlag.CleanUp();
        return GetGraphicInterface().OnContDailyAccMoneyReset();
    case ERR_GET_CHAT_ITEM_INFO:
        return GetLogic<IChatLogic>().OnGetChatItemResult_Error(input.Arg1);
    case ERR_ACCOUNT_KICKED_BY_OTHER:
        m_IsReloginMode = RELOGIN_MODE_NONE; // or the two would go on to drive each other out
        break;
    }
    // Reached by the kick above and by each error without a case.
    GetGraphicInterface().OnServerError(input);
}

void BaseLogic::OnBoard(const PDBoard& input) { GetGraphicInterface().OnBoard(input); }

void BaseLogic::OperateNotice_OnResult(const PDOperateNotice& input) {
    GetGraphicInterface().OperateNotice(input.OprateType, input.Result);
}

} // namespace ClientLogic
