/*
 * Compiles the record code of the messages for sign-in, welfare, VIP and charging, and names
 * seventeen message classes to the packet registry.
 */
#include "logic/protocol/activities/WelfareMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDSign, IPacket>;
template class Record<PDSignResult, IPacket>;
template class Record<PDSignUpdate, IPacket>;
template class Record<PDLevelSign, IPacket>;
template class Record<PDFightSign, IPacket>;
template class Record<PDOnlineSign, IPacket>;
template class Record<PDGetWelfareResult, IPacket>;
template class Record<PDVipGiftFlag, IPacket>;
template class Record<PDGetVipBoxResult, IPacket>;
template class Record<PDMonthCard, IPacket>;
template class Record<PDChargeFlag, IPacket>;
template class Record<PDChargedFlag, IPacket>;
template class Record<PDHangUpUpdate, IPacket>;
template class Record<PDGetOtherBoxResult, IPacket>;

void AddWelfareMessages() {
    // Three of these have no instantiation above: PDGetWelfare, PDGetVipBox and PDGetHangUpReward.
    // They derive from PDCommonCmd and add no fields. A new message with its own Fields needs an
    // entry in both lists.
    PacketRegister::Add<PDSign, PDSignResult, PDSignUpdate, PDLevelSign, PDFightSign, PDOnlineSign, PDGetWelfare,
                        PDGetWelfareResult, PDVipGiftFlag, PDGetVipBox, PDGetVipBoxResult, PDMonthCard, PDChargeFlag,
                        PDChargedFlag, PDGetHangUpReward, PDHangUpUpdate, PDGetOtherBoxResult>();
}

} // namespace ClientLogic
