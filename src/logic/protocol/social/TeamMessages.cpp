/*
 * Instantiates the record code of the team messages and registers the packets built on it. Bases
 * shared by several packets are instantiated but not registered, while packets that merely derive
 * from them are registered but not instantiated.
 */
#include "logic/protocol/social/TeamMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

template class Record<PDTeamAssemble, IPacket>;
template class Record<PDTeamInvite, IPacket>;
template class Record<PDTeamMemberFreshSceneID, IPacket>;
template class Record<PDTeamMapUpdate, IPacket>;
template class Record<PDInviteInfo>;
template class Record<PDTeamInviteSC, IPacket>;
template class Record<PDTeamInviteReturn, IPacket>;
template class Record<PDTeamJoin, IPacket>;
// Used twice: alone in PDTeamJoinSC and as the list element of PDApplyListResult.
template class Record<PDJoinInfo>;
template class Record<PDTeamJoinSC, IPacket>;
template class Record<PDTeamJoinReturn, IPacket>;
template class Record<PDApplyListResult, IPacket>;
template class Record<PDApplyOpt, IPacket>;
template class Record<PDTeamAddMemberSC, IPacket>;
// Serves PDTeamInfoQuery, PDTeamLeave, PDTeamEnterScene and PDInviteChat, which add no fields.
template class Record<TeamRequest, IPacket>;
template class Record<PDTeamInfoSC, IPacket>;
// Serves PDTeamPromote and PDTeamKick in the same way.
template class Record<TeamMemberRequest, IPacket>;
template class Record<PDTeamNoticeSC, IPacket>;
template class Record<PDTeamQueryMemberDetail, IPacket>;
template class Record<PDMemberDetail, IPacket>;
template class Record<PDTeamFightMessage, IPacket>;
template class Record<PDTeamMemberFreshLevel, IPacket>;
// Also covers PDAutoAcceptResult, which derives from it.
template class Record<PDAutoAccept, IPacket>;

void AddTeamMessages() {
    // A new packet must be added to this list even when its base already has an instantiation
    // above.
    PacketRegister::Add<PDTeamAssemble, PDTeamInvite, PDTeamMemberFreshSceneID, PDTeamMapUpdate, PDTeamInviteSC,
                        PDTeamInviteReturn, PDTeamJoin, PDTeamJoinSC, PDTeamJoinReturn, PDApplyListResult, PDApplyOpt,
                        PDTeamAddMemberSC, PDTeamInfoQuery, PDTeamLeave, PDTeamEnterScene, PDInviteChat, PDTeamInfoSC,
                        PDTeamPromote, PDTeamKick, PDTeamNoticeSC, PDTeamQueryMemberDetail, PDMemberDetail,
                        PDTeamFightMessage, PDTeamMemberFreshLevel, PDAutoAccept, PDAutoAcceptResult>();
}

} // namespace ClientLogic
