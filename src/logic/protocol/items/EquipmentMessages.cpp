/*
 * Compiles the record code of the equipment and box messages and enters them in the packet
 * register. Types that are just entries of a list are instantiated without IPacket and stay out of
 * the register. Result types that derive from a request appear in the register alone, since they
 * inherit the request's record.
 */
#include "logic/protocol/items/EquipmentMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDItemLockInfo, IPacket>;
template class Record<PDEquipSlotPropertyUpdate, IPacket>;
// Entry of PDEquipSlotLevel, hence no packet base.
template class Record<EquipSlotLevel_Info>;
template class Record<PDEquipSlotLevel, IPacket>;
template class Record<PDThroneSlotPropertyUpdate, IPacket>;
template class Record<EquipBoxStar_Info>;
template class Record<PDEquipBoxStar, IPacket>;
template class Record<PDUseItem, IPacket>;
template class Record<PDGetRuneBagResult, IPacket>;
template class Record<PDGetFashionBoxResult, IPacket>;
template class Record<PDItemFashion, IPacket>;
template class Record<PDGetHorseBoxResult, IPacket>;
template class Record<PDGetWingBoxResult, IPacket>;
template class Record<PDItemHorse, IPacket>;
template class Record<PDHorseBoxResult, IPacket>;
template class Record<PDRuneMineOpt, IPacket>;
template class Record<PDGetRuneMineBoxResult, IPacket>;

void AddEquipmentMessages() {
    // PDItemFashionResult and PDItemHorseResult must be named here themselves; registering their
    // base classes doesn't cover them.
    PacketRegister::Add<PDItemLockInfo, PDEquipSlotPropertyUpdate, PDEquipSlotLevel, PDThroneSlotPropertyUpdate,
                        PDEquipBoxStar, PDUseItem, PDGetRuneBagResult, PDGetFashionBoxResult, PDItemFashion,
                        PDItemFashionResult, PDGetHorseBoxResult, PDGetWingBoxResult, PDItemHorse, PDItemHorseResult,
                        PDHorseBoxResult, PDRuneMineOpt, PDGetRuneMineBoxResult>();
}

} // namespace ClientLogic
