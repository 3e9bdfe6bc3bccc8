/*
 * Instantiates the Record base for the festival records and defines the lookup of a hot spot by
 * its id.
 */
#include "logic/records/activities/FestivalRecords.h"

#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const FestivalHotSpot& FestivalHotSpotBox::FindQuest(uint16_t quest_id) const {
    // The key names the member to compare and the wanted value, so State and FlagList play no
    // part.
    return HotSpotList.FindItem(KeyOf(&FestivalHotSpot::HotSpotID, quest_id));
}

template class Record<FestivalSign>;
template class Record<FestivalAccMoney>;
template class Record<FestivalHotSpot>;
template class Record<FestivalHotSpotBox>;
template class Record<FestivalGambBox>;
template class Record<FestivalGuildSubject>;
template class Record<FestivalFirstAccMoneyDayData>;
template class Record<FestivalFirstAccMoneyWeekData>;
template class Record<FestivalFirstAccMoney>;
template class Record<FestivalRaffle>;
template class Record<DFestivalBox>;

} // namespace ClientLogic
