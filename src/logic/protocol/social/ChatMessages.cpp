/*
 * Generates the Record code of the chat messages and registers them.
 */
#include "logic/protocol/social/ChatMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<VoiceInfo>;
// Also serves PDChatToClient and PDChat2, which inherit all fields from PDChat but are registered
// as types of their own.
template class Record<PDChat, IPacket>;
template class Record<PDChatNotify, IPacket>;
template class Record<PDGetChatItem, IPacket>;
template class Record<PDGetChatItemResult, IPacket>;
template class Record<PDGMCmd, IPacket>;

void AddChatMessages() {
    PacketRegister::Add<PDChat, PDChatToClient, PDChat2, PDChatNotify, PDGetChatItem, PDGetChatItemResult, PDGMCmd>();
}

} // namespace ClientLogic
