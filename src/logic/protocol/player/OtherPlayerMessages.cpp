/*
 * Generates the record code for the request and the result about another player, and registers
 * both packet types when AddOtherPlayerMessages runs.
 */
#include "logic/protocol/player/OtherPlayerMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDOtherPlayerInfo, IPacket>;
template class Record<PDOtherPlayerInfoResult, IPacket>;

void AddOtherPlayerMessages() { PacketRegister::Add<PDOtherPlayerInfo, PDOtherPlayerInfoResult>(); }

} // namespace ClientLogic
