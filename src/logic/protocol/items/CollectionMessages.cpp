/*
 * Compiles the record code of the collection messages and enters them in the packet register. The
 * nested records, such as FashionInfo or WishInfo, get no instantiation here.
 */
#include "logic/protocol/items/CollectionMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDFashionBoxResult, IPacket>;
template class Record<PDFashionBoxUpdate, IPacket>;
template class Record<PDGetChestsResult, IPacket>;
template class Record<PDGetSuitBoxResult, IPacket>;
template class Record<PDGetWishBoxResult, IPacket>;
template class Record<PDWishInfoUpdateSC, IPacket>;
template class Record<PDGetWisperResult, IPacket>;
template class Record<PDWisperPieceUpdate, IPacket>;
template class Record<PDWisperUpdate, IPacket>;

void AddCollectionMessages() {
    // Each type listed is also instantiated above; the two lists must grow together.
    PacketRegister::Add<PDFashionBoxResult, PDFashionBoxUpdate, PDGetChestsResult, PDGetSuitBoxResult,
                        PDGetWishBoxResult, PDWishInfoUpdateSC, PDGetWisperResult, PDWisperPieceUpdate,
                        PDWisperUpdate>();
}

} // namespace ClientLogic
