/*
 * Collects the news of carnivals: notices, boss fights, draws, duels and honour records. Each kind
 * comes in two ways, as a list that replaces the one held or as a single item that is added to it,
 * except the combat lists, which only come whole. The handlers store first and tell the interface
 * afterwards, so a screen that reads the list back finds the new item. Four of the lists also
 * carry an UpdateTime, which the requests at the end send to the world server.
 */
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

/// A list that one message replaces, with the time of its last change, and another one appends to.
template<class List, class Msg>
void CarnivalLogic::RegisterRecords(List& own, void (CarnivalNotices::*on_list)(),
                                    void (CarnivalNotices::*on_record)(const Msg&)) {
    // The handler holds own by reference and outlives this call, so own must be a member that
    // lasts as long as the registration. The two method pointers are copied.
    RegisterMessage<List>([=, this, &own](const List& input) {
        own.CopyFrom(input);
        (GetGraphicInterface().*on_list)();
    });
    RegisterMessage<Msg>([=, this, &own](const Msg& input) {
        // A single record goes into RecordList alone and leaves UpdateTime as it was, so the next
        // request still carries the former time.
        own.RecordList.Push(input);
        (GetGraphicInterface().*on_record)(input);
    });
}

void CarnivalLogic::RegisterNews() {
    RegisterPacketEvent(&CarnivalLogic::OnCarnivalNotifyMsgList);
    RegisterPacketEvent(&CarnivalLogic::OnCarnivalNotifyMsg);
    RegisterCopy(&PDCarnivalNotifyKillBossRecordMsgList::ParamList, m_RecordParamList,
                 &GraphicInterface::OnCarnivalNotifyRecordMsgList);
    RegisterPacketEvent(&CarnivalLogic::OnCarnivalNotifyRecordMsg);
    RegisterPacketEvent(&CarnivalLogic::OnCarnivalNotifyCombatMsg);
    RegisterPacketEvent(&CarnivalLogic::OnGambItemMsgList);
    RegisterPacketEvent(&CarnivalLogic::OnGambItemMsg);
    // The message types are deduced from the member and from the interface method, so the two
    // arguments after it must belong to the same kind of record.
    RegisterRecords(m_Carnival1v1RecordList, &GraphicInterface::OnCarnivalNotify1v1RecordMsgList,
                    &GraphicInterface::OnCarnivalNotify1v1RecordMsg);
    RegisterRecords(m_Carnival1v1AllRecordList, &GraphicInterface::OnCarnivalNotify1v1AllRecordMsgList,
                    &GraphicInterface::OnCarnivalNotify1v1AllRecordMsg);
    RegisterRecords(m_KillHonorRecordList, &GraphicInterface::OnKillHonorRecordMsgList,
                    &GraphicInterface::OnKillHonorRecordMsg);
    RegisterRecords(m_DieHonorRecordList, &GraphicInterface::OnDieHonorRecordMsgList,
                    &GraphicInterface::OnDieHonorRecordMsg);
}

void CarnivalLogic::OnCarnivalNotifyMsgList(const PDCarnivalNotifyMsgList& input) {
    m_ParamList.CopyFrom(input.ParamList);
    // A new list makes the earlier single notices void; kept indices would make FindNotice return
    // places beyond the new list.
    m_SingleNotices.clear();
    GetGraphicInterface().OnCarnivalNotifyMsgList();
}

void CarnivalLogic::OnCarnivalNotifyMsg(const PDCarnivalNotifyMsg& input) {
    // The capacity is the limit here, not the size: a single notice may stand beyond the end of
    // the list.
    if (input.Index >= m_ParamList.GetMaxNum()) return;
    m_ParamList[input.Index].CopyFrom(input.Param);
    // Writing an entry by index doesn't count it into the list, so its place is remembered for
    // FindNotice.
    m_SingleNotices.insert(input.Index);
    GetGraphicInterface().OnCarnivalNotifyMsg(input.Index);
}

const NotifyMsgParam* CarnivalLogic::FindNotice(int32_t idx) const {
    const bool isListed = idx >= 0 && idx < m_ParamList.GetSize();
    // With 10 notices listed and one told by itself at 40, indices 0 to 9 and 40 are found, and 39
    // gives null.
    return isListed || m_SingleNotices.contains(idx) ? &m_ParamList[idx] : nullptr;
}

void CarnivalLogic::OnCarnivalNotifyRecordMsg(const PDKillBossRecordMsg& input) {
    m_RecordParamList.Push(input);
    GetGraphicInterface().OnCarnivalNotifyRecordMsg(input);
}

void CarnivalLogic::OnCarnivalNotifyCombatMsg(const PDCarnivalNotifyKillBossCombatMsgList& input) {
    // Types 0 and 1 have a list each. Another type changes neither, but the interface still hears
    // of it.
    if (input.MsgType == 0) m_CombatParamList.CopyFrom(input.ParamList);
    if (input.MsgType == 1) m_CombatParamList2.CopyFrom(input.ParamList);
    GetGraphicInterface().OnCarnivalNotifyCombatMsg(input.MsgType);
}

const CustomArray<PDGambItemMsg>* CarnivalLogic::GetGambItemList(int32_t gamb_type) const {
    // The range is tested while the type is still signed, since a negative one would become a huge
    // index in the cast.
    const bool isType = gamb_type >= 0 && gamb_type < std::ssize(m_GambItemList);
    return isType ? &m_GambItemList[static_cast<std::size_t>(gamb_type)] : nullptr;
}

void CarnivalLogic::OnGambItemMsgList(const PDGambItemMsgList& input) {
    // The lists of all four types are replaced at once.
    m_GambItemList = input.ItemList;
    GetGraphicInterface().OnGambItemMsgList();
}

void CarnivalLogic::OnGambItemMsg(const PDGambItemMsg& input) {
    // GambType selects the list, so an unknown one is dropped before it can index past the array.
    if (input.GambType >= m_GambItemList.size()) return;
    m_GambItemList[input.GambType].Push(input);
    GetGraphicInterface().OnGambItemMsg(input);
}

// Sends the time of the list held here, so that the server can tell what is newer. The three
// requests below work the same way, each with the time of its own list.
void CarnivalLogic::Carnival1v1Record_OnRequest() {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::Carnival1v1Record,
                                           {m_Carnival1v1RecordList.UpdateTime});
}
void CarnivalLogic::Carnival1v1AllRecord_OnRequest() {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::Carnival1v1AllRecord,
                                           {m_Carnival1v1AllRecordList.UpdateTime});
}
void CarnivalLogic::KillHonorRecord_OnRequest() {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::KillHonorRecord,
                                           {m_KillHonorRecordList.UpdateTime});
}
void CarnivalLogic::DieHonorRecord_OnRequest() {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::DieHonorRecord, {m_DieHonorRecordList.UpdateTime});
}

} // namespace ClientLogic
