/*
 * Handles sign-in, welfare, bag slots earned by time, and the VIP box. Messages that replace a
 * record are bound to it directly, while those that need a range check or the former value have a
 * handler. Online and bag slot times are worked out on demand from the clock and a stored base, so
 * no counter has to be kept running. The bag slot check, called from HeartBeat, compares such a
 * time with the configured need and sends the claim itself.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void OtherLogic::RegisterWelfare() {
    // The answer and the later update both replace all of m_SignData; only the notice differs.
    RegisterCopy(&PDSignResult::Data, m_SignData, &GraphicInterface::OnGetSigns);
    RegisterCopy(&PDSignUpdate::Data, m_SignData, &GraphicInterface::OnSignUpdate);
    // These three refresh one part of m_Welfare each and send no notice. PDGetWelfareResult below
    // replaces the whole record, these parts included.
    RegisterCopy(&PDLevelSign::SignData, m_Welfare.Level);
    RegisterCopy(&PDFightSign::SignData, m_Welfare.Fight);
    RegisterCopy(&PDOnlineSign::SignData, m_Welfare.Online);
    RegisterCopy(&PDGetWelfareResult::WelfareData, m_Welfare, &GraphicInterface::OnGetWelfare);
    RegisterPacketEvent(&OtherLogic::OnHangUpUpdate_OnResult);
    RegisterCopy(&PDGetVipBoxResult::VipBox, m_VipBox, &GraphicInterface::OnGetVipBox);
    RegisterCopy(&PDVipGiftFlag::GiftFlag, m_VipBox.GiftFlag, &GraphicInterface::OnVipBoxUpdate);
    RegisterPacketEvent(&OtherLogic::OnMonthCardUpdate_OnResult);
    RegisterCopy(&PDChargeFlag::ChargeFlag, m_VipBox.ChargeFlag, &GraphicInterface::OnChargeFlagUpdate);
    RegisterCopy(&PDChargedFlag::ChargedFlag, m_VipBox.ChargedFlag, &GraphicInterface::OnChargedFlagUpdate);
}

void OtherLogic::QuerySign_Request() { SendPacket(Request<PDQuerySign>()); }
void OtherLogic::UnlockSign_Request() { SendPacket(Request<PDUnlockSign>()); }
void OtherLogic::SevenSign_Request() { SendPacket(Request<PDSevenSign>()); }
void OtherLogic::Sign_Request(uint8_t day) {
    Request<PDSign> request;
    request->Day = day;
    SendPacket(std::move(request));
}
// This goes out as a player command, and the outcome comes in through FullSignResult.
void OtherLogic::FullSign_Request(int32_t sign_id) {
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::FullSign, {sign_id});
}
void OtherLogic::FullSignResult(int32_t sign_id) {
    // The notice depends on what Set returns, so an entry that it turns down stays silent.
    if (m_SignData.FullSignList.Set(sign_id, true)) GetGraphicInterface().OnFullSignUpdate(sign_id);
}

void OtherLogic::GetWelfare_OnRequest() { SendPacket(Request<PDGetWelfare>()); }
void OtherLogic::GetHangUpReward_OnRequest() { SendPacket(Request<PDGetHangUpReward>()); }

void OtherLogic::OnHangUpUpdate_OnResult(const PDHangUpUpdate& input) {
    // This has to be a copy taken before CopyFrom, since a reference would show the new values.
    const HangUpReward before = m_Welfare.HangUp;
    m_Welfare.HangUp.CopyFrom(input.HangUp);
    GetGraphicInterface().OnHangUpUpdate(input.HangUp, before);
}

uint32_t OtherLogic::GetOnlineTime() const {
    const uint32_t now = TimeAPI::GetTime(), today = TimeAPI::GetDailyTime(now, 0);
    // Counts from the login or from the start of today, whichever is later, and adds the time
    // already stored for the day. With now 50000, today 40000, login 45000 and 600 stored, the
    // result is 5600; with a login at 30000 it is 10600.
    return now - std::max(today, GetLogic<BaseLogic>().GetLoginTime()) + m_Welfare.OneDayTime;
}

// Bag slots open one after the other with the time that the player spends online. The client claims each itself.

void OtherLogic::SetBagSlotTime(uint16_t slot, uint32_t time) {
    m_Welfare.BagInfo.SetBagSlotTime(slot, time);
    GetGraphicInterface().OnBagSlotTimeUpdate();
}

int32_t OtherLogic::GetCurrentyBagSlotTime() const {
    // Adds the time since BaseTime to what was saved up before it. With now 1000, BaseTime 700 and
    // BagSlotTime 200, that is 500 seconds.
    return static_cast<int32_t>(TimeAPI::GetTime() + m_Welfare.BagInfo.BagSlotTime - m_Welfare.BagInfo.BaseTime);
}

void OtherLogic::HeartBeat_BagSlot(uint32_t tick) {
    // Rows of the Level table are counted from this slot, so a BagSlotIndex of 103 reads row 3.
    constexpr int32_t first_earned_slot = 100;
    // A lost connection leaves the player in his scene, but with nobody to claim for.
    if (!GetMainPlayer().GetIsEnterScene() || !GetMainPlayer().GetIsEnterSceneComplete()) return;
    // After a claim, no further one is sent for 5 seconds. When they have passed, the claim may be
    // repeated, so a lost answer doesn't stop the slots for good.
    if (m_HeartBeat_BagSlot.IsStart() && !m_HeartBeat_BagSlot.IsTimeout(tick, 5000, false)) return;
    m_HeartBeat_BagSlot.CleanUp();
    const DItemBox* bag = GetLogic<ItemLogic>().GetItemBox(ItemBoxType::Bag);
    // A bag at its maximum has no slot left to claim.
    if (!bag || bag->GetSlotNum() == bag->GetMaxNum()) return;
    const RowPtr level = GetClientConfig()->GetRow("Level", m_Welfare.BagInfo.BagSlotIndex - first_earned_slot);
    // A missing row and a missing value both give -1, which means that this slot can't be earned
    // by time.
    const int32_t need = level ? level->GetInt("OfflineOpenBagSlotTime", -1) : -1;
    // The cast back to unsigned and the comparison in 64 bits keep a time above 2147483647 seconds
    // from counting as negative.
    if (need == -1 || int64_t{static_cast<uint32_t>(GetCurrentyBagSlotTime())} < need) return;
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_BUY_BAG_SLOT, 1, {});
    // Starts the wait, which ends after 5 seconds or when another scene is entered.
    m_HeartBeat_BagSlot.Reset();
}

void OtherLogic::GetVipBox_OnRequest() { SendPacket(Request<PDGetVipBox>()); }

int32_t OtherLogic::GetFixVipLevel() const {
    // The level stays in the player's properties after the membership has run out, so the
    // membership decides first.
    if (!m_VipBox.VipMember.IsVipMember()) return 0;
    return GetMainPlayer().GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::VIP_LEVEL];
}

void OtherLogic::GetFirstChargeReward_Request() {
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::GetFirstChargeReward, {});
}

void OtherLogic::OnMonthCardUpdate_OnResult(const PDMonthCard& input) {
    // The type indexes the list, so one beyond its end is dropped without a notice.
    if (input.MonthCardType >= m_VipBox.MonthCardList.GetSize()) return;
    m_VipBox.MonthCardList[input.MonthCardType].CopyFrom(input.CardInfo);
    GetGraphicInterface().OnMonthCardUpdate(input);
}

} // namespace ClientLogic
