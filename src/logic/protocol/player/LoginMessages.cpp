/*
 * Builds the record operations of the messages from registration to scene entry, and registers
 * them when AddLoginMessages is called.
 */
#include "logic/protocol/player/LoginMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// Explicit instantiation needs the operations' definitions, hence the include of
// RecordOperations.h above.
template class Record<PDClientRegisterResult, IPacket>;
template class Record<PDAccountLogin, IPacket>;
template class Record<PDAccountReLogin, IPacket>;
template class Record<PDAccountLoginResult, IPacket>;
template class Record<PDGetCharListResult, IPacket>;
template class Record<PDCreateChar, IPacket>;
template class Record<PDCreateCharResult, IPacket>;
template class Record<PDCharLogin, IPacket>;
template class Record<PDDeleteCharResult, IPacket>;
template class Record<PDCharLoginResult, IPacket>;
template class Record<PDCharLogout, IPacket>;
template class Record<PDEnterSceneNotify, IPacket>;
template class Record<PDEnterSceneConfirm, IPacket>;

void AddLoginMessages() {
    // PDCharLogin stands here once although it serves two ids, 513 and 511, which have the same
    // single field. The order of the list is not that of the ids.
    PacketRegister::Add<PDClientRegisterResult, PDAccountLogin, PDAccountReLogin, PDAccountLoginResult,
                        PDGetCharListResult, PDCreateChar, PDCreateCharResult, PDCharLogin, PDDeleteCharResult,
                        PDCharLoginResult, PDCharLogout, PDEnterSceneNotify, PDEnterSceneConfirm>();
}

} // namespace ClientLogic
