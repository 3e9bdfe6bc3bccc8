/*
 * Instantiates the record code for mails and their items.
 */
#include "logic/records/MailRecords.h"

#include "logic/net/RecordOperations.h"

namespace ClientLogic {

template class Record<MailItemInfo>;
template class Record<DMailInfo>;

} // namespace ClientLogic
