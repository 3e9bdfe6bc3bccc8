/*
 * Instantiates Record for the mine and for its miners.
 */
#include "logic/records/items/RuneMineRecords.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<RuneMinerInfo>;
template class Record<DPlayerRuneMineBox>;

} // namespace ClientLogic
