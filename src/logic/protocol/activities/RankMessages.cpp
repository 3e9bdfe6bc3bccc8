/*
 * Compiles the record code of the ranking messages and of the lines inside them, and names eight
 * message classes to the packet registry. PDGetRankReward is registered without an instantiation,
 * as it takes its fields from PDRank.
 */
#include "logic/protocol/activities/RankMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDRank, IPacket>;
template class Record<PlayerRankClientDataBase>;
template class Record<PDPlayerRankResult, IPacket>;
template class Record<GuildRankClientData>;
template class Record<PDGuildRankResult, IPacket>;
template class Record<PDRankCmd_Client, IPacket>;
template class Record<PDRankCmd_WorldClient, IPacket>;
// The second argument is the base class. Here it is the plain ranking line instead of IPacket, so
// this is a record and not a message.
template class Record<PlayerRankClientData, PlayerRankClientDataBase>;
template class Record<RankDataPraise>;
template class Record<PDPlayerRankPraiseResult, IPacket>;
template class Record<PDGetRankRewardResult, IPacket>;

void AddRankMessages() {
    PacketRegister::Add<PDRank, PDPlayerRankResult, PDGuildRankResult, PDRankCmd_Client, PDRankCmd_WorldClient,
                        PDPlayerRankPraiseResult, PDGetRankReward, PDGetRankRewardResult>();
}

} // namespace ClientLogic
