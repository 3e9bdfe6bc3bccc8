/*
 * Instantiates the Record base for the daily quest, goal and rebirth records, and defines the
 * lookups by id in their lists.
 */
#include "logic/records/activities/GoalRecords.h"

#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const DailyQuest& EachDailyQuest::FindQuest(uint16_t quest_id) const {
    return QuestList.FindItem(KeyOf(&DailyQuest::QuestID, quest_id));
}

const CommonGoal& CommonGoalBox::FindGoal(uint16_t piece_id) const {
    // The argument is matched against GoalID, although it is called piece_id.
    return GoalList.FindItem(KeyOf(&CommonGoal::GoalID, piece_id));
}

template class Record<DailyQuest>;
template class Record<EachDailyQuest>;
template class Record<PlayerDBDailyQuestBox>;
template class Record<CommonGoal>;
template class Record<CommonGoalBox>;
template class Record<DDailyGoalBox>;
template class Record<DRebornBox>;

} // namespace ClientLogic
