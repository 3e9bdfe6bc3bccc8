/*
 * Compiles the record code of the title and achievement messages and names eleven message classes
 * to the packet registry.
 */
#include "logic/protocol/activities/AchieveMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDTitleResult, IPacket>;
// Add, Del, Set and Upgrade derive from this class and add no fields, so they have no
// instantiation of their own. The shared base isn't registered itself.
template class Record<PDAchieveTitleOpr, IPacket>;
template class Record<PDTitleUpdate, IPacket>;
template class Record<PDGetAchieveResult, IPacket>;
template class Record<PDAchieveUpdate, IPacket>;
template class Record<PDAchieveSubmit, IPacket>;

void AddAchieveMessages() {
    PacketRegister::Add<PDAchieveTitleQuery, PDTitleResult, PDAchieveTitleAdd, PDAchieveTitleDel, PDAchieveTitleSet,
                        PDAchieveTitleUpgrade, PDTitleUpdate, PDGetAchieve, PDGetAchieveResult, PDAchieveUpdate,
                        PDAchieveSubmit>();
}

} // namespace ClientLogic
