/*
 * Compiles the Record operations for the mail records in one place.
 */
#include "logic/records/social/MailRecords.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<MailItemInfo>;
template class Record<DMailInfo>;

} // namespace ClientLogic
