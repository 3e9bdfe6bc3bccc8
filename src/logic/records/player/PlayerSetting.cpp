/*
 * Instantiates the records of the player's settings and death, using the member definitions that
 * RecordOperations.h brings in.
 */
#include "logic/records/player/PlayerSetting.h"

#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<DMapStarLevel>;
template class Record<DKeyValue>;
template class Record<SectionRewradFlag>;
template class Record<SectionTypeList>;
template class Record<DPlayerSetting>;
template class Record<DPlayerDieInfo>;

} // namespace ClientLogic
