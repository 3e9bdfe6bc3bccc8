/*
 * Answers what scripts ask about the timed activities and passes their requests on to
 * CarnivalLogic. Questions about one activity mostly go through Status or Progress, which turn a
 * missing and an invalid record alike into null, so that the functions above them can fall back to
 * a plain value such as 0 or false. Records of fights are copied into Lua tables, by the same fill
 * functions for a whole list and for a single record.
 */
#include "api/activities/ActivityFacades.h"
#include "base/Random.h"
#include "logic/modules/activities/CarnivalLogic.h"

// The timed activities: which are held, where the player stands in each, and what others did there.

namespace LuaInterfaces::Facade {

CarnivalLogic& Carnivals() { return LogicModule<CarnivalLogic>(); }
const DCarnivalBox& CarnivalBox() { return Carnivals().CarnivalBox(); }

namespace {

// Null for an activity that isn't held, or that the player has no part in.
const CarnivalStatus* Status(uint16_t activity_id) {
    const CarnivalStatus* status = Carnivals().FindCarnivalStatus(activity_id);
    return status && status->IsValid() ? status : nullptr;
}
const CarnivalInfo* Progress(uint16_t activity_id) {
    const CarnivalInfo* info = CarnivalBox().FindCarnival(activity_id);
    return info && info->IsValid() ? info : nullptr;
}

// Only the first status flag decides; an activity without a valid status isn't active.
bool IsMainPlayerActivityActive(uint16_t activity_id) {
    const CarnivalStatus* status = Status(activity_id);
    return status && status->StatusFlag[0];
}

// INVALID_ID in the field means that there is no time, and comes out as 0, as does an activity
// without a status. GetMainPlayerActivityStartTime reads ActiveTime as well, but gives INVALID_ID
// as it is.
template<uint32_t CarnivalStatus::*Time>
uint32_t TimeOrZero(uint16_t activity_id) {
    const CarnivalStatus* status = Status(activity_id);
    return status && status->*Time != INVALID_ID ? status->*Time : 0;
}
// The fields are bytes, so the result lies between 0 and 255. A 0 may mean a count of none or that
// the player has no record.
template<uint8_t CarnivalInfo::*Number>
int32_t ProgressNumber(uint16_t activity_id) {
    const CarnivalInfo* info = Progress(activity_id);
    return info ? info->*Number : 0;
}
// This list is indexed by the activity's id itself. The id is unsigned, so only the upper end
// needs a test: with a GetMaxNum of 300, 299 is read and 300 gives 0.
template<uint32_t CarnivalThing::*Number>
int32_t ThingNumber(uint16_t activity_id) {
    const auto& things = CarnivalBox().CarnivalThingList;
    return activity_id < things.GetMaxNum() ? static_cast<int32_t>(things[activity_id].*Number) : 0;
}

// Needs the player's record and a configuration row for the activity; if either is missing, the
// flag counts as 0.
int32_t GetCarnivalFlag(uint16_t activity_id, int32_t cond_idx) {
    const CarnivalInfo* info = Progress(activity_id);
    return info && Config().GetCarnivalConf(activity_id) ? info->CarnivalFlag[cond_idx] : 0;
}

/// `times` are turns beyond those that the activity allows everybody.
bool CanJoin(uint16_t activity_id, bool check_player_is_accept, int32_t times) {
    const CarnivalInfo* info = Progress(activity_id);
    const RowPtr row = Config().GetCarnivalConf(activity_id);
    if (!IsMainPlayerActivityActive(activity_id) || !row) return false;
    const int32_t level = LogicPlayer().GetLevel();
    // The first level is included and the second is not: with 30 and 60, players of level 30 to 59
    // pass. Without a JoinLevel condition every level does.
    const DBCPtr levels = row->GetSubFirstDBC("JoinLevel");
    if (levels && (level < levels->GetArg(0, 0) || level >= levels->GetArg(1, 100))) return false;
    // Without the check the answer rests on the activity and the level alone, even if the player
    // has no record of it yet.
    if (!check_player_is_accept) return true;
    constexpr int32_t Unlimited = -1;
    // A row without a JoinCount has no limit. With a JoinCount of 3 and no extra turns, a
    // FinishCount of 2 passes and 3 doesn't; with `times` at 1, 3 passes too. The CompleteState
    // has to be 1 even where turns are unlimited.
    const int32_t turns = row->GetInt("JoinCount", Unlimited);
    return info && info->CompleteState == 1 && (turns == Unlimited || info->FinishCount < turns + times);
}

// Draws one of the row's ways at random, so two calls with the same arguments may differ. No row
// and an empty list both give -1.
int32_t GetTransmissionID_Carnival(int32_t rand_map_id, uint16_t level, uint16_t camp_id) {
    const RowPtr row = Config().GetRandCopyMapConf(rand_map_id, level, camp_id);
    const DBCList ways = row ? row->GetDBCList("TransmissiomList") : DBCList();
    return ways.empty() ? -1 : base::At(ways, base::Random::Range(0, static_cast<int>(ways.size()))).IntValue;
}

void GetCarnivalNotifyMsg(int32_t idx, LuaTable& table) {
    const NotifyMsgParam* notice = Carnivals().FindNotice(idx);
    // ArgInt64 tells for each argument whether it is pushed with 64 bits or cut to 32. Lua counts
    // from 1, so argument 0 lands at key 1. The loop's condition also tests the notice: an unknown
    // one leaves the table as it was.
    for (int32_t i = 0; notice && i < notice->ArgList.GetSize(); ++i) {
        if (notice->ArgInt64[i])
            table.Push(i + 1, static_cast<uint64_t>(notice->ArgList[i]));
        else
            table.Push(i + 1, static_cast<int32_t>(notice->ArgList[i]));
    }
}

void GetCarnivalBossKillList(int32_t idx, LuaTable& table) {
    const NotifyMsgParam* notice = Carnivals().FindNotice(idx);
    if (!notice) return;
    PushTables(table, notice->KillMsgList, [](const BossKillMsgParam& kill, LuaTable& entry) {
        entry.Push("GUID", kill.CharGUID);
        entry.Push("Time", kill.CreateTime);
    });
}

// Both forms of a boss record take their parameters from here, so scripts find them in the same
// inner table.
void PushMsgParam(const PDKillBossRecordMsg& record, LuaTable& table) {
    LuaTable parameters = table.AddTable("MsgParam");
    PushValues(parameters, record.MsgParam);
}

void GetKillBossRecordMsg(const PDKillBossRecordMsg& record, LuaTable& table) {
    table.Push("CharGUID", record.CharGUID);
    table.Push("CreateTime", record.CreateTime);
    PushMsgParam(record, table);
}

// The form used in lists. It differs from GetKillBossRecordMsg: the character stands under GUID
// and not CharGUID, and there is no CreateTime.
void BossRecord2Lua(const PDKillBossRecordMsg& record, LuaTable& table) {
    table.Push("GUID", record.CharGUID);
    PushMsgParam(record, table);
}

// What duels and kills have in common. The record types are unrelated, so this is a template that
// needs only fields of the same names.
template<class Msg>
void PushEncounter(const Msg& record, LuaTable& table) {
    table.Push("CreateTime", record.Info.CreateTime);
    table.Push("TarGUID", record.Info.TarGUID);
    table.Push("SrcName", record.SrcName.GetString());
    table.Push("TarName", record.TarName.GetString());
}
template<class Msg>
void Duel2Lua(const Msg& record, LuaTable& table) {
    PushEncounter(record, table);
    table.Push("IsWin", record.Info.IsWin);
    table.Push("SrcGUID", record.Info.SrcGUID);
    table.Push("SrcRank", record.Info.SrcRank);
    table.Push("OldSrcRank", record.Info.OldSrcRank);
    table.Push("TarRank", record.Info.TarRank);
}
// Unlike a duel, a kill has no IsWin; scripts compare KillerGUID to see who won.
template<class Msg>
void Kill2Lua(const Msg& record, LuaTable& table) {
    PushEncounter(record, table);
    table.Push("KillerGUID", record.Info.KillerGUID);
}

/// One of the module's lists, a table for each record.
template<auto List, auto Fill>
void GetList(LuaTable& table) {
    // List is a getter of the module and Fill writes one record. As both are template arguments,
    // each instance is a plain function that takes only the table, and can be bound like any
    // other.
    PushTables(table, (Carnivals().*List)(), Fill);
}

void BindRecords(script::Module& facade) {
    using C = CarnivalLogic;
    // Each of these four serves twice below: inside GetList for a whole list, and under its own
    // name for a single record. A field added to one shows in both.
    constexpr auto OwnDuel = &Duel2Lua<PDCarnival1v1RecordMsg>;
    constexpr auto AnyDuel = &Duel2Lua<PDCarnival1v1AllRecordMsg>;
    constexpr auto Kill = &Kill2Lua<PDKillHonorRecordMsg>;
    constexpr auto Death = &Kill2Lua<PDDieHonorRecordMsg>;
    facade.Function("GetCarnivalNotifyMsg", &GetCarnivalNotifyMsg)
        .Function("GetCarnivalBossKillList", &GetCarnivalBossKillList)
        .Function("GetCarnivalBossItemRecordList", &GetList<&C::GetRecordParamList, BossRecord2Lua>)
        .Function("GetCarnivalBossHurtRank", &GetList<&C::GetCombatParamList, BossRecord2Lua>)
        .Function("GetCarnivalBossHurtRank2", &GetList<&C::GetCombatParamList2, BossRecord2Lua>)
        .Function("GetKillBossRecordMsg", &GetKillBossRecordMsg)
        .Function("GetCarnival1v1RecordList", &GetList<&C::GetCarnival1v1RecordList, OwnDuel>)
        .Function("GetCarnival1v1AllRecordList", &GetList<&C::GetCarnival1v1AllRecordList, AnyDuel>)
        .Function("GetKillHonorRecordList", &GetList<&C::GetKillHonorRecordList, Kill>)
        .Function("GetDieHonorRecordList", &GetList<&C::GetDieHonorRecordList, Death>)
        .Function("PDCarnival1v1RecordMsg2Lua", OwnDuel)
        .Function("PDCarnival1v1AllRecordMsg2Lua", AnyDuel)
        .Function("PDKillHonorRecordMsg2Lua", Kill)
        .Function("PDDieHonorRecordMsg2Lua", Death);
}

} // namespace

void BindCarnivals(script::Module& facade) {
    // Defaults differ: without a status, GetCarnivalClientStatus gives 255, while the times give
    // 0. CanJoin is bound in four forms that differ in number and type of arguments: an id alone
    // checks acceptance with no extra turns, an id with false skips that check, and an id with 2
    // checks it and allows two extra turns.
    facade.Function("GetMainPlayerActiveValue", [] { return CarnivalBox().CarnivalLiveness; })
        .Function("IsMainPlayerLivenessReward", [](int reward_id) { return CarnivalBox().LivenessReward[reward_id]; })
        .Function("IsMainPlayerActivityActive", &IsMainPlayerActivityActive)
        .Function("GetMainPlayerActivityStartTime", [](uint16_t id) { return Status(id) ? Status(id)->ActiveTime : 0; })
        .Function("GetActiveTime", &TimeOrZero<&CarnivalStatus::ActiveTime>)
        .Function("GetCloseTime", &TimeOrZero<&CarnivalStatus::CloseTime>)
        .Function("GetCarnivalClientStatus", [](uint16_t id) { return Status(id) ? Status(id)->ClientStatus : 255; })
        .Function("GetMainPlayerActivityFinishCount", &ProgressNumber<&CarnivalInfo::FinishCount>)
        .Function("GetMainPlayerActivityCompleteState", &ProgressNumber<&CarnivalInfo::CompleteState>)
        .Function("GetCarivalFirstActiveTime", &ThingNumber<&CarnivalThing::FirstActiveTime>)
        .Function("GetCarnivalFinishCount", &ThingNumber<&CarnivalThing::FinishCount>)
        .Function("GetCarnivalFlag", &GetCarnivalFlag)
        .Function("GetCarnivalTime", [](uint16_t activity_id) { return CarnivalBox().GetCarnivalTime(activity_id); })
        .Function(
            "CanJoin", &CanJoin, [](uint16_t id) { return CanJoin(id, true, 0); },
            [](uint16_t id, bool check) { return CanJoin(id, check, 0); },
            [](uint16_t id, int times) { return CanJoin(id, true, times); })
        .Function("GetTransmissionID_Carnival", &GetTransmissionID_Carnival)
        .Function("GetTransmissionID", [](int rand_map_id) {
            // The short form fills in the player's own level and camp, and draws at random like
            // the long one.
            return GetTransmissionID_Carnival(rand_map_id, LogicPlayer().GetLevel(),
                                              static_cast<uint16_t>(LogicPlayer().GetCampID()));
        });

    // The functions from here to the records ask for something and give the script nothing back.
    // To see records, a script calls the matching list getter, which reads what the module holds
    // at that moment.
    facade
        .Function("GetOwnerList_OnRequest",
                  [] { Carnivals().CarnivalListQuery_OnRequest(PDCarnivalQuery::CQT_OWNER_LIST); })
        .Function("CarnivalReward_OnRequest",
                  [](int reward_id) {
                      Carnivals().CarnivalOpr_OnRequest(PDCarnivalOpr::COT_REWARD, static_cast<uint64_t>(reward_id));
                  })
        .Function("JoinRandPvp", [](int tran_id) { Carnivals().JoinRandPvp(tran_id); })
        .Function("Carnival1v1Record_OnRequest", [] { Carnivals().Carnival1v1Record_OnRequest(); })
        .Function("Carnival1v1AllRecord_OnRequest", [] { Carnivals().Carnival1v1AllRecord_OnRequest(); })
        .Function("KillHonorRecord_OnRequest", [] { Carnivals().KillHonorRecord_OnRequest(); })
        .Function("DieHonorRecord_OnRequest", [] { Carnivals().DieHonorRecord_OnRequest(); })
        .Function("SendCarnivalOpenInfo", [](int openType, int secretZoneLevel) {
            // This one goes straight to the NPC service, not through the module; the order of the
            // two numbers is part of the request.
            NpcService(NPC_SERVICE_SET_CARNIVAL_OPEN_INFO, 0, {openType, secretZoneLevel});
        });
    BindRecords(facade);
}

} // namespace LuaInterfaces::Facade
