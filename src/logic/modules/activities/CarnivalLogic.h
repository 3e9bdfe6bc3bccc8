#pragma once

#include "logic/protocol/activities/CarnivalMessages.h"
#include "logic/protocol/activities/CarnivalNewsMessages.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"
#include "logic/support/TimeAPI.h"

#include <string_view>
#include <unordered_set>

namespace ClientLogic {

class CarnivalNotices;

/// The parts of a festival, as the configuration numbers them. Each is run as a carnival.
struct FestivalPart {
    enum : uint8_t {
        Sign = 0,
        AccMoney = 1,
        HotSpot = 2,
        Firework = 3,
        Monster = 4,
        Shop = 5,
        Gamb = 6,
        AccMoney2 = 7,
        GuildSubject = 8,
        FirstAccMoney = 9,
        Raffle = 10,
        Fortune = 11,
    };
};

/// The world's activities: which of them are held, where the main player stands in each, what it missed and can still
/// retrieve, and what players did there. The festival belongs here too.
class CarnivalLogic : public ClientLogicBase, public ICarnivalLogic {
public:
    static constexpr int GetLogicType() { return 19; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void HeartBeat(uint32_t tick) override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    // Carnivals are named by their row in the configuration, which is also their place in the lists.
    const DCarnivalBox& CarnivalBox() const { return m_CarnivalBox; }
    const CustomArray<CarnivalStatus>& CarnivalStatusList() const { return m_StatusList; }
    /// Null beyond the list; invalid for a carnival that isn't held.
    const CarnivalStatus* FindCarnivalStatus(uint16_t carnival_id) const;
    /// Asks for CQT_OWNER_LIST; for the other list nothing is sent.
    void CarnivalListQuery_OnRequest(PDCarnivalQuery::CARNIVAL_QUERY_TYPE query_type);
    /// Takes a reward, COT_REWARD, by its id; nothing is sent for the other operations.
    void CarnivalOpr_OnRequest(PDCarnivalOpr::CARNIVAL_OPR_TYPE operate_type, uint64_t operate_id);
    void JoinRandPvp(int32_t tran_id);

    // The festival.
    const DFestivalBox& GetFestivalBox() const { return m_FestivalBox; }
    bool IsFestivalActive(uint8_t festival_type) const;
    void GetFestivalBox_Request();
    void GetWorldRollCount_OnRequest();
    void OnPropertyUpdate_Carnival(const PDPlayerToClientSC& input) override;

    // News. The oldest come first; the requests ask for what is newer than the list.
    const CustomArray<NotifyMsgParam>& GetParamList() const { return m_ParamList; }
    /// A notice of that list, or one that was told by itself behind it; null where none has come.
    const NotifyMsgParam* FindNotice(int32_t idx) const;
    const CustomArray<PDKillBossRecordMsg>& GetRecordParamList() const { return m_RecordParamList; }
    const CustomArray<PDKillBossRecordMsg>& GetCombatParamList() const { return m_CombatParamList; }
    const CustomArray<PDKillBossRecordMsg>& GetCombatParamList2() const { return m_CombatParamList2; }
    /// Null for a type other than 0 to 3.
    const CustomArray<PDGambItemMsg>* GetGambItemList(int32_t gamb_type) const;
    const CustomArray<PDCarnival1v1RecordMsg>& GetCarnival1v1RecordList() const {
        return m_Carnival1v1RecordList.RecordList;
    }
    const CustomArray<PDCarnival1v1AllRecordMsg>& GetCarnival1v1AllRecordList() const {
        return m_Carnival1v1AllRecordList.RecordList;
    }
    const CustomArray<PDKillHonorRecordMsg>& GetKillHonorRecordList() const { return m_KillHonorRecordList.RecordList; }
    const CustomArray<PDDieHonorRecordMsg>& GetDieHonorRecordList() const { return m_DieHonorRecordList.RecordList; }
    void Carnival1v1Record_OnRequest();
    void Carnival1v1AllRecord_OnRequest();
    void KillHonorRecord_OnRequest();
    void DieHonorRecord_OnRequest();

private:
    void OnEnterSceneFirst();
    void OnResetDay_Carnival();
    void OnResetWeek_Carnival();

    void CarnivalLivenessUpdate_OnResult(const PDCarnivalLivenessUpdate& input);
    void CarnivalStatus_OnResult(const PDCarnivalStatus& input);
    void CarnivalPlayerStatus_OnResult(const PDCarnivalPlayerStatus& input);
    void RetrieveUpdate_OnResult(const PDRetrieveUpdate& input);
    void HeartBeat_RetrieveDay();
    void HeartBeat_RetrieveWeek();
    void RollOver(uint32_t& last_time, uint8_t& periods, uint32_t now, std::string_view time_range);

    void RegisterNews();
    template<class List, class Msg>
    void RegisterRecords(List& own, void (CarnivalNotices::*on_list)(), void (CarnivalNotices::*on_record)(const Msg&));
    void OnCarnivalNotifyMsgList(const PDCarnivalNotifyMsgList& input);
    void OnCarnivalNotifyMsg(const PDCarnivalNotifyMsg& input);
    void OnCarnivalNotifyRecordMsg(const PDKillBossRecordMsg& input);
    void OnCarnivalNotifyCombatMsg(const PDCarnivalNotifyKillBossCombatMsgList& input);
    void OnGambItemMsgList(const PDGambItemMsgList& input);
    void OnGambItemMsg(const PDGambItemMsg& input);

    void OnHotSpotUpdate_OnResult(const PDHotSpotUpdate& input);
    bool ResetFestival(int32_t festival_id);
    void OnFirstAccMoneyNotice(const PDPlayerToClientSC& input);

    DCarnivalBox m_CarnivalBox;
    DFestivalBox m_FestivalBox;
    CustomArray<CarnivalStatus, 256, uint16_t> m_StatusList;
    TickTimer m_SlowTicker;

    CustomArray<NotifyMsgParam, 250> m_ParamList;
    std::unordered_set<int32_t> m_SingleNotices; // told by themselves since the last list
    CustomArray<PDKillBossRecordMsg, 50> m_RecordParamList;
    CustomArray<PDKillBossRecordMsg, 10> m_CombatParamList, m_CombatParamList2;
    std::array<CustomArray<PDGambItemMsg, 20>, 4> m_GambItemList;
    // with the time of their last change
    PDCarnival1v1RecordMsgList m_Carnival1v1RecordList;
    PDCarnival1v1AllRecordMsgList m_Carnival1v1AllRecordList;
    PDKillHonorRecordMsgList m_KillHonorRecordList;
    PDDieHonorRecordMsgList m_DieHonorRecordList;
};

class FestivalFirstAccMoneyHelper {
public:
    /// How many days ago the festival part of the first charges began, and its present day: the same number in the
    /// first week, later the day of the week from Monday, 0, on. Both are -1 when there is no such part.
    static void GetCurDay(const DCarnivalBox& carnival_box, int32_t& out_cur_day, int32_t& out_delta_day);
};

} // namespace ClientLogic
