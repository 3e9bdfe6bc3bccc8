/*
 * Instantiates the wish and suit records and defines the two lookups by wish id.
 */
#include "logic/records/activities/WishRecords.h"

#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const WishInfo& DWishBox::FindWish(uint16_t wish_id) const {
    return WishList.FindItem(KeyOf(&WishInfo::WishID, wish_id));
}

int32_t DWishBox::FindWishSlotIndex(uint16_t wish_id) const {
    // Searches the slots, so the result is an index into WishSlotList and not into WishList.
    return WishSlotList.Find(KeyOf(&WishSlotInfo::WishID, wish_id));
}

template class Record<WishInfo>;
template class Record<WishSlotInfo>;
template class Record<DWishBox>;
template class Record<DSuitSlot>;
template class Record<DSuitBox>;

} // namespace ClientLogic
