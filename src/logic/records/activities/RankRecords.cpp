/*
 * Instantiates the Record base for the two ranking records.
 */
#include "logic/records/activities/RankRecords.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<InputRankValue>;
template class Record<PDRankRewardInfo>;

} // namespace ClientLogic
