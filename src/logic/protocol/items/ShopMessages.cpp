/*
 * Builds the record operations of the six mall and shop messages and, once AddShopMessages is
 * called, enters those types in the packet register.
 */
#include "logic/protocol/items/ShopMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDMallOpen, IPacket>;
template class Record<PDMallOpenResult, IPacket>;
template class Record<PDMallItemList, IPacket>;
template class Record<PDRandShop, IPacket>;
template class Record<PDShopItemBox, IPacket>;
template class Record<PDShopItem, IPacket>;

// The same six types as instantiated above; a new message needs both.
void AddShopMessages() {
    PacketRegister::Add<PDMallOpen, PDMallOpenResult, PDMallItemList, PDRandShop, PDShopItemBox, PDShopItem>();
}

} // namespace ClientLogic
