/*
 * Instantiates the record code for player settings, death information and the small records listed
 * beside them.
 */
#include "logic/records/PlayerSetting.h"

#include "logic/net/RecordOperations.h"

namespace ClientLogic {

template class Record<DMapStarLevel>;
template class Record<DKeyValue>;
template class Record<SectionRewradFlag>;
template class Record<SectionTypeList>;
template class Record<DPlayerSetting>;
template class Record<DPlayerDieInfo>;

} // namespace ClientLogic
