/*
 * Instantiates the record code for the two spirit boxes.
 */
#include "logic/records/SpiritRecords.h"

#include "logic/net/RecordOperations.h"

namespace ClientLogic {
template class Record<DBSpiritHeartBox>;
template class Record<PlayerDBSpiritBox>;

} // namespace ClientLogic
