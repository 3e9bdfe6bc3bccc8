/*
 * Builds the record code for the main player's notices, settings, progress and choices, and makes
 * their packet types known to PacketRegister. The instantiations take effect at compile time, the
 * registration when AddPlayerMessages is called. A new message with its own Fields needs an entry
 * in both lists.
 */
#include "logic/protocol/player/PlayerMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// An explicit instantiation may be defined just once in the program, so no other source file may
// repeat one of these lines.
template class Record<PDPlayerToClientSC, IPacket>;
template class Record<PDChangeBranchResult, IPacket>;
template class Record<PDClientSettingResult, IPacket>;
template class Record<PDClientDataFlag, IPacket>;
template class Record<PDGetCharInfo, IPacket>;
template class Record<PDGetCharInfoResult, IPacket>;
template class Record<PDClientScript, IPacket>;
template class Record<PDTransmission, IPacket>;
template class Record<PDMapStarLevelResult, IPacket>;
template class Record<PDStarReward, IPacket>;
template class Record<PDSelectCamp, IPacket>;
template class Record<PDSelectCampResult, IPacket>;
template class Record<PDOperateNotice, IPacket>;
template class Record<PDClientDataUserGuide, IPacket>;
template class Record<PDClientShowMessage, IPacket>;

void AddPlayerMessages() {
    // Four more types than are instantiated above: PDClientDataFlagResult, PDMapStarLevel,
    // PDStarRewardResult and PDClientDataUserGuideResult inherit their fields and record code from
    // a listed class, but each is a packet type of its own.
    PacketRegister::Add<PDPlayerToClientSC, PDChangeBranchResult, PDClientSettingResult, PDClientDataFlag,
                        PDClientDataFlagResult, PDGetCharInfo, PDGetCharInfoResult, PDClientScript, PDTransmission,
                        PDMapStarLevelResult, PDMapStarLevel, PDStarReward, PDStarRewardResult, PDSelectCamp,
                        PDSelectCampResult, PDOperateNotice, PDClientDataUserGuide, PDClientDataUserGuideResult,
                        PDClientShowMessage>();
}

} // namespace ClientLogic
