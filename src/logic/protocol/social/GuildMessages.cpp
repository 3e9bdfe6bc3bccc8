/*
 * Holds the shared command for the guild server, generates the Record code of the guild messages
 * and registers them.
 */
#include "logic/protocol/social/GuildMessages.h"

#include "base/Format.h"
#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// The object is built on the first call and lives until the program ends. Arguments of an earlier
// command stay in it until it is cleaned.
PDGuildCmd_WorldClient& PDGuildCmd_WorldClient::GetStaticIns() {
    static PDGuildCmd_WorldClient instance;
    return instance;
}

std::string GuildListItem::ToString() const {
    // The two literals join into one format, so the numbering runs on from {6} to {7}, and the
    // arguments must keep this order. LeaderGUID isn't printed.
    return base::Format("GuildID:{0}GuildName:{1}CampID:{2}Banner:{3}LivenessPoint:{4}LeaderName:{5}GuildLevel:{6}"
                        "MemberNum:{7}TotalFightling:{8}RecruitData:{9}",
                        GuildID, GuildName.GetString(), CampID, Banner, LivenessPoint, LeaderName.GetString(),
                        GuildLevel, MemberNum, TotalFightling, RecruitData.ToString());
}

template class Record<PDGuildMemberStatus, IPacket>;
template class Record<PDGuildCmd_Client, IPacket>;
template class Record<PDGuildCmd_WorldClient, IPacket>;
// Also serves PDChangeBulletinResult, which adds no fields.
template class Record<PDChangeBulletin, IPacket>;
template class Record<PDGuildNewMember, IPacket>;
template class Record<GuildApplicantInfo>;
template class Record<PDGuildApplicantList, IPacket>;
template class Record<PDGuildRecentApply, IPacket>;
template class Record<PDGuildInfo, IPacket>;
template class Record<GuildListItem>;
template class Record<PDGuildList, IPacket>;
template class Record<PDPlayerGuild, IPacket>;
template class Record<PDGuildCmdPendRedPacketSC, IPacket>;
template class Record<PDGuildCmdRedPacketSC, IPacket>;

// GuildApplicantInfo and GuildListItem are missing here because they travel only inside list
// messages.
void AddGuildMessages() {
    PacketRegister::Add<PDGuildMemberStatus, PDGuildCmd_Client, PDGuildCmd_WorldClient, PDChangeBulletin,
                        PDChangeBulletinResult, PDGuildNewMember, PDGuildApplicantList, PDGuildRecentApply, PDGuildInfo,
                        PDGuildList, PDPlayerGuild, PDGuildCmdPendRedPacketSC, PDGuildCmdRedPacketSC>();
}

} // namespace ClientLogic
