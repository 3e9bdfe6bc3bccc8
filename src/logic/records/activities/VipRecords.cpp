/*
 * Instantiates the VIP records and works out a membership's remaining time.
 */
#include "logic/records/activities/VipRecords.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

uint32_t VipMemberInfo::GetLeftTime() const {
    const uint32_t now = TimeAPI::GetTime();
    // Going first, this keeps the unsigned subtraction below from wrapping round.
    if (IsVipMemberTimeout(now)) return 0;
    return Timeout == INVALID_ID ? Timeout : Timeout - now;
}

template class Record<MonthCardInfo>;
template class Record<FirstChargeInfo>;
template class Record<VipMemberInfo>;
template class Record<PlayerDBVipBox>;

} // namespace ClientLogic
