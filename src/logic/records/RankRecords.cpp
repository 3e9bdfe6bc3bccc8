/*
 * Instantiates the record code for rank values and rewards.
 */
#include "logic/records/RankRecords.h"

#include "logic/net/RecordOperations.h"

namespace ClientLogic {

template class Record<InputRankValue>;
template class Record<PDRankRewardInfo>;

} // namespace ClientLogic
