/*
 * Instantiates the record code of the recruiting, matching and map team messages, then registers
 * fourteen packets through one call.
 */
#include "logic/protocol/social/RecruitMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDTeamMultiCopyListQuery, IPacket>;
// Not a packet itself but an element of PDTeamMultiCopyListInfo, hence no IPacket base;
// PDRecruitInfo below is the same kind.
template class Record<CopySceneTeamInfo>;
template class Record<PDTeamMultiCopyListInfo, IPacket>;
template class Record<PDTeamMultiCopyAppointQuery, IPacket>;
template class Record<PDTeamMatchJoin, IPacket>;
template class Record<PDOpenRecruit, IPacket>;
template class Record<PDRecruitInfo>;
template class Record<PDOwnerRecruitResult, IPacket>;
template class Record<PDAutoMatcher, IPacket>;
template class Record<PDQueryRecruitList, IPacket>;
template class Record<PDRecruitListResult, IPacket>;
template class Record<PDAskJoinRecruit, IPacket>;
template class Record<PDAutoMatchRecruit, IPacket>;

void AddRecruitMessages() {
    // Three of these have no instantiation above, because they add nothing to PDCommonCmd:
    // PDTeamMultiCopyStart, PDTeamMatchQuit and PDQueryOwnerRecruit.
    PacketRegister::Add<PDTeamMultiCopyListQuery, PDTeamMultiCopyListInfo, PDTeamMultiCopyAppointQuery,
                        PDTeamMultiCopyStart, PDTeamMatchJoin, PDTeamMatchQuit, PDOpenRecruit, PDQueryOwnerRecruit,
                        PDOwnerRecruitResult, PDAutoMatcher, PDQueryRecruitList, PDRecruitListResult, PDAskJoinRecruit,
                        PDAutoMatchRecruit>();
}

} // namespace ClientLogic
