/*
 * Generates the Record code of the quest messages and registers eleven types with only eight
 * instantiations.
 */
#include "logic/protocol/quests/QuestMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// Serves PDAcceptQuest and PDSubmitQuest, which add no fields of their own. The base itself has no
// message number and isn't registered.
template class Record<NpcQuestRequest, IPacket>;
template class Record<PDAcceptQuestResult, IPacket>;
// Likewise serves PDSubmitQuestResult, PDAbandonQuest and PDNotifyAcceptQuest.
template class Record<QuestMessage, IPacket>;
template class Record<PDQuestStatus, IPacket>;
template class Record<PDQuestList, IPacket>;
template class Record<PDRemoveQuestResult, IPacket>;
template class Record<PDQuestUpdateInfo, IPacket>;
template class Record<PDQuestClientHookEvent, IPacket>;

void AddQuestMessages() {
    PacketRegister::Add<PDAcceptQuest, PDAcceptQuestResult, PDSubmitQuest, PDSubmitQuestResult, PDQuestStatus,
                        PDQuestList, PDAbandonQuest, PDRemoveQuestResult, PDQuestUpdateInfo, PDNotifyAcceptQuest,
                        PDQuestClientHookEvent>();
}

} // namespace ClientLogic
