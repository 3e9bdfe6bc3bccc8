/*
 * Compiles the record code of the carnival news, names fifteen message classes to the packet
 * registry and holds the comparison of two lottery wins.
 */
#include "logic/protocol/activities/CarnivalNewsMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// Compares five of the seven fields; CharName and SkillID don't count. Two wins of one player with
// the same GambType, ItemID and ItemGUID still differ if their CreateTime is 100 and 101.
bool PDGambItemMsg::Equals(const PDGambItemMsg& other) const {
    return CharGUID == other.CharGUID && GambType == other.GambType && CreateTime == other.CreateTime &&
           ItemID == other.ItemID && ItemGUID == other.ItemGUID;
}

// These two are plain records inside other messages. They have no IPacket base and aren't
// registered below.
template class Record<BossKillMsgParam>;
template class Record<NotifyMsgParam>;
template class Record<PDCarnivalNotifyMsg, IPacket>;
template class Record<PDCarnivalNotifyMsgList, IPacket>;
template class Record<PDKillBossRecordMsg, IPacket>;
template class Record<PDCarnivalNotifyKillBossRecordMsgList, IPacket>;
template class Record<PDCarnivalNotifyKillBossCombatMsgList, IPacket>;
template class Record<PDGambItemMsg, IPacket>;
template class Record<PDGambItemMsgList, IPacket>;
// From here on the fields come from the EncounterMsg and EncounterMsgList templates. The
// instantiation still names the concrete class, because that is the Self which the templates pass
// on to Message.
template class Record<PDCarnival1v1RecordMsg, IPacket>;
template class Record<PDCarnival1v1RecordMsgList, IPacket>;
template class Record<PDCarnival1v1AllRecordMsg, IPacket>;
template class Record<PDCarnival1v1AllRecordMsgList, IPacket>;
template class Record<PDKillHonorRecordMsg, IPacket>;
template class Record<PDKillHonorRecordMsgList, IPacket>;
template class Record<PDDieHonorRecordMsg, IPacket>;
template class Record<PDDieHonorRecordMsgList, IPacket>;

void AddCarnivalNewsMessages() {
    PacketRegister::Add<PDCarnivalNotifyMsg, PDCarnivalNotifyMsgList, PDKillBossRecordMsg,
                        PDCarnivalNotifyKillBossRecordMsgList, PDCarnivalNotifyKillBossCombatMsgList, PDGambItemMsg,
                        PDGambItemMsgList, PDCarnival1v1RecordMsg, PDCarnival1v1RecordMsgList,
                        PDCarnival1v1AllRecordMsg, PDCarnival1v1AllRecordMsgList, PDKillHonorRecordMsg,
                        PDKillHonorRecordMsgList, PDDieHonorRecordMsg, PDDieHonorRecordMsgList>();
}

} // namespace ClientLogic
