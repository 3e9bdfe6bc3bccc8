/*
 * Finds achievements and titles by id, through keys that hold only that id, and instantiates their
 * records.
 */
#include "logic/records/activities/AchieveRecords.h"

#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const AchieveInfo* PlayerDBAchieveBox::GetAchieve(uint16_t achieve_id) const {
    // A key with the invalid id would equal a blank entry, so it is turned away before the search.
    if (achieve_id == INVALID_ID) return nullptr;
    return &AchieveList.FindItem(KeyOf(&AchieveInfo::AchieveID, achieve_id));
}

void DPlayerTitleBox::InsertTitle(int32_t title_id, uint32_t end_time) {
    // Clearing the old entry first keeps one per id, so inserting again replaces the end time.
    RemoveTitle(title_id);
    TitleInfo title;
    title.TitleID = title_id;
    title.EndTime = end_time;
    TitleList.Add(title);
}

void DPlayerTitleBox::RemoveTitle(int32_t title_id) {
    const int32_t index = TitleList.Find(KeyOf(&TitleInfo::TitleID, title_id));
    // The entry is blanked in place.
    if (index >= 0) TitleList[index].CleanUp();
}

const TitleInfo& DPlayerTitleBox::GetTitleInfo(int32_t title_id) const {
    return TitleList.FindItem(KeyOf(&TitleInfo::TitleID, title_id));
}

template class Record<AchieveInfo>;
template class Record<PlayerDBAchieveBox>;
template class Record<TitleInfo>;
template class Record<DPlayerTitleBox>;

} // namespace ClientLogic
