/*
 * Instantiates the record code of the mail messages and registers five packets for the pool.
 */
#include "logic/protocol/social/MailMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// The two packets without a line here inherit their Fields from a base.
template class Record<PDMailList, IPacket>;
template class Record<PDMailItemInfo>;
template class Record<PDMailSend, IPacket>;
template class Record<PDMailOperate, IPacket>;

void AddMailMessages() { PacketRegister::Add<PDMailQuery, PDMailList, PDMailSend, PDMailOperate, PDMailOperate2>(); }

} // namespace ClientLogic
