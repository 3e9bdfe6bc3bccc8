/*
 * Instantiates the record code for rune miners and boxes.
 */
#include "logic/records/RuneMineRecords.h"

#include "logic/net/RecordOperations.h"

namespace ClientLogic {

template class Record<RuneMinerInfo>;
template class Record<DPlayerRuneMineBox>;

} // namespace ClientLogic
