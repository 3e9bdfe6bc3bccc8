/*
 * Compiles the record code of the carnival and festival messages and names them to the packet
 * registry. The two lists match: the twelve classes instantiated are the twelve registered, so a
 * new message with fields of its own belongs in both.
 */
#include "logic/protocol/activities/CarnivalMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// An explicit instantiation compiles Record's ordinary members for this class here. The records
// nested in the messages, such as DCarnivalBox, aren't instantiated in this list.
template class Record<PDCarnivalQuery, IPacket>;
template class Record<PDCarnivalResult, IPacket>;
template class Record<PDCarnivalLivenessUpdate, IPacket>;
template class Record<PDCarnivalLivenessRewardFlagUpdate, IPacket>;
template class Record<PDCarnivalOpr, IPacket>;
template class Record<PDRetrieveUpdate, IPacket>;
template class Record<PDCarnivalStatus, IPacket>;
template class Record<PDCarnivalStatusList, IPacket>;
template class Record<PDCarnivalPlayerStatus, IPacket>;
template class Record<PDGetFestivalBoxResult, IPacket>;
template class Record<PDHotSpotUpdate, IPacket>;
template class Record<PDRaffleList, IPacket>;

void AddCarnivalMessages() {
    PacketRegister::Add<PDCarnivalQuery, PDCarnivalResult, PDCarnivalLivenessUpdate, PDCarnivalLivenessRewardFlagUpdate,
                        PDCarnivalOpr, PDRetrieveUpdate, PDCarnivalStatus, PDCarnivalStatusList, PDCarnivalPlayerStatus,
                        PDGetFestivalBoxResult, PDHotSpotUpdate, PDRaffleList>();
}

} // namespace ClientLogic
