/*
 * Holds the shared service command, generates the Record code of the NPC messages and registers
 * them.
 */
#include "logic/protocol/quests/NpcMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

PDNpcService& PDNpcService::GetNpcServiceInstance() {
    static PDNpcService instance;
    return instance;
}

template class Record<PDNpcService, IPacket>;
template class Record<PDNpcServiceResult, IPacket>;
template class Record<PDNpcServiceAddItemResult, IPacket>;
template class Record<PDNpcServiceRemoveItemResult, IPacket>;
// Instantiated without IPacket because it travels only inside PDNpcInfo and PDNpcList. For the
// same reason AddNpcMessages doesn't list it.
template class Record<NpcInfo>;
template class Record<PDNpcInfo, IPacket>;
template class Record<PDNpcList, IPacket>;

void AddNpcMessages() {
    PacketRegister::Add<PDNpcService, PDNpcServiceResult, PDNpcServiceAddItemResult, PDNpcServiceRemoveItemResult,
                        PDNpcInfo, PDNpcList>();
}

} // namespace ClientLogic
