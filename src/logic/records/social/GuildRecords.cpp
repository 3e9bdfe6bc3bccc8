/*
 * Finds guild members and keeps the guild's officer fields in line with their positions. The
 * Officers table maps a Position to the DGuild field that holds that officer's guid, and both
 * officer methods work through it. The rest founds a guild, writes texts and instantiates the
 * guild records.
 */
#include "logic/records/social/GuildRecords.h"

#include "base/Format.h"
#include "logic/records/RecordKey.h"
#include "logic/support/TimeAPI.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

namespace {

/// By the Position of a member; 4 is no post.
constexpr uint64_t DGuild::*Officers[] = {&DGuild::Leader,   &DGuild::Manager0, &DGuild::Manager1, &DGuild::Manager2,
                                          nullptr,           &DGuild::Manager3, &DGuild::Manager4, &DGuild::Manager5,
                                          &DGuild::Manager6, &DGuild::Manager7, &DGuild::Manager8};

} // namespace

std::string GUILD_RECRUIT_DATA::ToString() const {
    return base::Format("RecruitType:{0}PlayerLevel:{1}PlayerFighting:{2}Bulletin:{3}", RecruitType, PlayerLevel,
                        PlayerFighting, Bulletin.GetString());
}

std::string DSubject::ToString() const { return base::Format("Score:{0},Num:{1}", Score, Num); }

GUILD_MEMBER* DGuild::GetMember(uint64_t guid, int32_t& mb_idx) {
    mb_idx = MemberList.Find(KeyOf(&GUILD_MEMBER::CharGUID, guid));
    // When nobody matches, mb_idx is left negative and must not be used as an index.
    return mb_idx >= 0 ? &MemberList[mb_idx] : nullptr;
}

GUILD_MEMBER* DGuild::GetMember(uint64_t guid) {
    int32_t index;
    return GetMember(guid, index);
}

// The cast only reuses the search above, which changes nothing in the guild.
const GUILD_MEMBER* DGuild::GetMember(uint64_t guid) const { return const_cast<DGuild*>(this)->GetMember(guid); }

void DGuild::OnCreate(int64_t guild_id, uint16_t banner, std::string_view name, uint64_t leader,
                      const GUILD_MEMBER& mb_info) {
    Banner = banner;
    GuildID = guild_id;
    GuildName.SetString(name);
    Leader = leader;
    CreateTime = TimeAPI::GetTime();
    // OnAddMember runs only if the list took the founder.
    if (MemberList.Add(mb_info) >= 0) OnAddMember();
}

void DGuild::ClearOfficer(const GUILD_MEMBER& mb) {
    for (uint64_t DGuild::*officer : Officers)
        if (officer && this->*officer == mb.CharGUID) this->*officer = INVALID_ID;
}

void DGuild::UpdateOfficer(const GUILD_MEMBER& mb) {
    // Clearing first keeps a member from holding two posts: a move from Position 1 to 5 empties
    // Manager0, then fills Manager3.
    ClearOfficer(mb);
    // Position 4, or 11 and above, leaves the member without a post.
    if (mb.Position < std::size(Officers) && Officers[mb.Position]) this->*Officers[mb.Position] = mb.CharGUID;
}

template class Record<GUILD_MEMBER>;
template class Record<GUILD_RECRUIT_DATA>;
template class Record<GUILD_APPLICANT>;
template class Record<GUILD_BUILD_DATA>;
template class Record<DSubject>;
template class Record<PendRedPacketInfo>;
template class Record<RedPacketMemberInfo>;
template class Record<RedPacketInfo>;
template class Record<DGuild>;
template class Record<DBPlayerGuildBox>;

} // namespace ClientLogic
