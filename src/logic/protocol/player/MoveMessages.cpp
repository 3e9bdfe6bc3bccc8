/*
 * Builds the record operations of the walking, turning, path and placement messages, and registers
 * them in one call of AddMoveMessages.
 */
#include "logic/protocol/player/MoveMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDMoveTo, IPacket>;
template class Record<PDMoveToResult, IPacket>;
template class Record<PDMoveToError, IPacket>;
template class Record<PDMoveUpdatePos, IPacket>;
template class Record<PDMoveEnd, IPacket>;
template class Record<PDUpdateSpeed, IPacket>;
template class Record<PDSetDir, IPacket>;
template class Record<PDSetDirResult, IPacket>;
template class Record<PDFindPath, IPacket>;
template class Record<PDFindPathResult, IPacket>;
template class Record<PDGotoPos, IPacket>;

// Takes the eleven types instantiated above. The POS values inside them are no messages of their
// own and so don't appear here.
void AddMoveMessages() {
    PacketRegister::Add<PDMoveTo, PDMoveToResult, PDMoveToError, PDMoveUpdatePos, PDMoveEnd, PDUpdateSpeed, PDSetDir,
                        PDSetDirResult, PDFindPath, PDFindPathResult, PDGotoPos>();
}

} // namespace ClientLogic
