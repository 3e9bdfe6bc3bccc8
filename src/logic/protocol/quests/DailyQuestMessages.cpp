/*
 * Generates the Record code of nine daily quest, goal and reborn box messages in this one
 * translation unit and registers the same nine types.
 */
#include "logic/protocol/quests/DailyQuestMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDAcceptRepeatQuest, IPacket>;
template class Record<PDUpdateRepeatQuestTimes, IPacket>;
template class Record<PDGetDailyQuestResult, IPacket>;
template class Record<PDDailyQuestUpdate, IPacket>;
template class Record<PDDailyQuestSubmit, IPacket>;
template class Record<PDGetEachDailyQuest, IPacket>;
template class Record<PDGetDailyGoalBoxResult, IPacket>;
template class Record<PDDailyGoalUpdate, IPacket>;
template class Record<PDGetRebornBoxResult, IPacket>;

// A message added to the header needs its instantiation above as well as its place in this list.
// Both name the same types, since none of them inherits its fields from another.
void AddDailyQuestMessages() {
    PacketRegister::Add<PDAcceptRepeatQuest, PDUpdateRepeatQuestTimes, PDGetDailyQuestResult, PDDailyQuestUpdate,
                        PDDailyQuestSubmit, PDGetEachDailyQuest, PDGetDailyGoalBoxResult, PDDailyGoalUpdate,
                        PDGetRebornBoxResult>();
}

} // namespace ClientLogic
