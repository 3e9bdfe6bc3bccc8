/*
 * Instantiates the Record base for the carnival records, and defines how a retrieve record is
 * cleaned and found by its id.
 */
#include "logic/records/activities/CarnivalRecords.h"

#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

void RetrieveInfo::CleanUp() {
    Record::CleanUp();
    // Fills all seven days with zeros after the base cleaning; the constructor comes through here
    // too.
    for (int32_t day = 0; day < 7; ++day) {
        DayFreeCountList.Set(day, 0);
        DayAccCountList.Set(day, 0);
    }
}

const RetrieveInfo& DCarnivalBox::FindRetrieve(uint16_t retrieve_id) const {
    return RetrieveList.FindItem(KeyOf(&RetrieveInfo::RetrieveID, retrieve_id));
}

template class Record<CarnivalKey>;
template class Record<CarnivalInfo>;
template class Record<CarnivalThing>;
template class Record<CarnivalStatus>;
template class Record<RetrieveInfo>;
template class Record<DCarnivalBox>;
template class Record<Carnival1v1RecordInfo>;
template class Record<KillHonorRecordInfo>;

} // namespace ClientLogic
