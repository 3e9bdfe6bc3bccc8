/*
 * Instantiates the record code for the ranking request, its answer and the player line within it;
 * only the two packets are registered.
 */
#include "logic/protocol/RankMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/net/RecordOperations.h"
#include "logic/protocol/RegisterMessages.h"

namespace ClientLogic {

template class Record<PDRank, IPacket>;
template class Record<PlayerRankClientDataBase>;
template class Record<PDPlayerRankResult, IPacket>;

void AddRankMessages() { PacketRegister::Add<PDRank, PDPlayerRankResult>(); }

} // namespace ClientLogic
