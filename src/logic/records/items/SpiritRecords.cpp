/*
 * Instantiates Record for the spirits and their heart.
 */
#include "logic/records/items/SpiritRecords.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {
template class Record<DBSpiritHeartBox>;
template class Record<PlayerDBSpiritBox>;

} // namespace ClientLogic
