/*
 * Instantiates the record code of the two messages about another player, and enters both in the
 * packet register.
 */
#include "logic/protocol/OtherPlayerMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/net/RecordOperations.h"
#include "logic/protocol/RegisterMessages.h"

namespace ClientLogic {

template class Record<PDOtherPlayerInfo, IPacket>;
template class Record<PDOtherPlayerInfoResult, IPacket>;

void AddOtherPlayerMessages() { PacketRegister::Add<PDOtherPlayerInfo, PDOtherPlayerInfoResult>(); }

} // namespace ClientLogic
