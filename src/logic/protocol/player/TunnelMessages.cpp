/*
 * Provides the shared senders' instances for two command packets, and builds and registers the
 * tunnel messages.
 */
#include "logic/protocol/player/TunnelMessages.h"

#include "base/Statics.h"
#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

PDClientToWorldClientCS& PDClientToWorldClientCS::GetIns() {
    static base::StaticSlot<PDClientToWorldClientCS, base::ResetStage::Logic> slot;
    // Each call wipes what an earlier caller filled in through the same reference, so finish with
    // the record before calling again.
    slot.Get().CleanUp();
    return slot.Get();
}

PDClientToPlayerCS& PDClientToPlayerCS::GetIns() {
    static base::StaticSlot<PDClientToPlayerCS, base::ResetStage::Logic> slot;
    // Not cleaned here: without the sender's own cleaning, the three arguments of DieGuildHelp
    // could still be set under a later VehicleLeave.
    return slot.Get();
}

template class Record<PDClientToWorldClientCS, IPacket>;
template class Record<PDWorldClientToClientSC, IPacket>;
template class Record<PDClientToPlayerCS, IPacket>;
// Also serves the five PDCommon classes derived from it, which are registered separately below.
template class Record<PDCommonServerToClientSC, IPacket>;

void AddTunnelMessages() {
    PacketRegister::Add<PDClientToWorldClientCS, PDWorldClientToClientSC, PDClientToPlayerCS, PDCommonServerToClientSC,
                        PDCommonWorldToClientSC, PDCommonClientToServerCS, PDCommonClientToWorldCS,
                        PDCommonClientToWorldClientCS, PDCommonClientToSceneCS>();
}

} // namespace ClientLogic
