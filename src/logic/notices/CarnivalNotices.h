/*
 * Passes carnival and festival events to the presentation as virtual calls that do nothing until
 * overridden. Several come in pairs, a method without arguments for a list and one with a record
 * for a single message, so a view that shows such a list has to handle both. The class stores none
 * of those lists or records. An override runs inside the call, so slow work in it holds up the
 * logic side until it returns.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

class CarnivalInfo;
class FestivalHotSpot;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: carnivals and festivals.
class CarnivalNotices {
public:
    virtual void OnCarnivalStatusList() {}
    virtual void OnCarnivalResult() {}
    virtual void OnCarnivalLivenessUpdate() {}
    virtual void OnGetFestivalBox(const PDGetFestivalBoxResult& input) {}
    virtual void OnCarnivalLivenessRewardFlagUpdate() {}
    virtual void OnCarnivalUpdate(const CarnivalInfo& info) {}
    // One method reports both cases, so an override has to branch on is_start.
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
    // Takes the same parameters as OnRewardFestivalAccMoney, yet is a separate method. flag_idx
    // alone does not tell the two apart, so a listener should keep their flags in separate places.
    virtual void OnRewardFestivalAccMoney2(int flag_idx, bool is_signed) {}
    virtual void OnRewardFestivalHotSpot(int flag_idx, bool is_signed) {}
    // The new record comes before the old one; they share a type, so the compiler will not catch a
    // swap.
    virtual void OnHotSpotUpdate(uint16_t day, const FestivalHotSpot& new_quest, const FestivalHotSpot& old_quest) {}
    virtual void OnRewardFestivalGuildSubject() {}
    virtual void OnFestivalFirstAccMoneyDayCountUpdate(int cur_day, int count) {}
    virtual void OnFestivalFirstAccMoneyDayRewarded(int cur_day, int reward_index) {}
    virtual void OnFestivalFirstAccMoneyWeekCountUpdate(int count) {}
    virtual void OnFestivalFirstAccMoneyWeekRewarded(int reward_index) {}
    // The four methods ending in FirstWeek mirror the four Day and Week methods above, with the
    // same parameters. Neither set forwards to the other, so a listener that wants both has eight
    // methods to override.
    virtual void OnFestivalFirstAccMoneyDayCountUpdateFirstWeek(int cur_day, int count) {}
    virtual void OnFestivalFirstAccMoneyDayRewardedFirstWeek(int cur_day, int reward_index) {}
    virtual void OnFestivalFirstAccMoneyWeekCountUpdateFirstWeek(int count) {}
    virtual void OnFestivalFirstAccMoneyWeekRewardedFirstWeek(int reward_index) {}
    virtual void OnFestivalFirstAccMoneyWeekReset() {}
    virtual void OnFestivalRaffleListUpdate() {}
    virtual void OnFestivalRaffleLotteryHit(int raffile_index) {}
    virtual void OnFestivalRaffleAccReward(int reward_index) {}
    virtual void OnFestivalRaffleAccMoneyUpdate() {}

protected:
    // Deleting a listener through a base without a virtual destructor would be undefined
    // behaviour; making this one protected turns the attempt into a compile error.
    ~CarnivalNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
