/*
 * Finds, counts and clears the members of a team and writes a team key as text. The const
 * FindMemberInfo overloads do the searching; the mutable overloads, FindMemberPos and DelMember
 * build on them.
 */
#include "logic/records/social/TeamRecords.h"

#include "base/Format.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

std::string TEAM_KEY::ToString() const { return base::Format("{0},{1}", GetTeamCreateType(), GetValue()); }

int32_t TeamData::GetValidNum() const {
    return static_cast<int32_t>(std::count_if(MemberList.begin(), MemberList.end(), std::mem_fn(&MemberInfo::IsValid)));
}

const MemberInfo* TeamData::FindMemberInfo(uint64_t guid) const {
    // Empty places hold INVALID_ID as their MemberID, so without this test a search for it would
    // return an empty place as a member.
    if (guid == INVALID_ID) return nullptr;
    for (const MemberInfo& member : MemberList)
        if (member.MemberID == guid) return &member;
    return nullptr;
}

const MemberInfo* TeamData::FindMemberInfo(uint32_t obj_id) const {
    if (obj_id == INVALID_ID) return nullptr;
    for (const MemberInfo& member : MemberList)
        if (member.ObjID == obj_id) return &member;
    return nullptr;
}

MemberInfo* TeamData::FindMemberInfo(uint64_t guid) {
    // The as_const picks the const overload; without it this would call itself endlessly. Casting
    // const away is allowed because this object is not const here.
    return const_cast<MemberInfo*>(std::as_const(*this).FindMemberInfo(guid));
}

MemberInfo* TeamData::FindMemberInfo(uint32_t obj_id) {
    return const_cast<MemberInfo*>(std::as_const(*this).FindMemberInfo(obj_id));
}

uint8_t TeamData::FindMemberPos(uint64_t guid) const {
    const MemberInfo* member = FindMemberInfo(guid);
    // The distance from the first place is the index: the third place gives 2.
    return member ? static_cast<uint8_t>(member - MemberList.begin()) : 255;
}

uint64_t TeamData::GetLeaderGUID() const {
    return LeaderPos < MemberList.GetSize() ? MemberList[LeaderPos].MemberID : INVALID_ID;
}

bool TeamData::IsLeader(uint64_t guid) const {
    const MemberInfo* leader = GetLeader();
    return leader && leader->MemberID == guid;
}

bool TeamData::DelMember(uint64_t guid) {
    MemberInfo* member = FindMemberInfo(guid);
    // Clearing in place keeps the positions of the others, and thereby the meaning of LeaderPos.
    if (member) member->CleanUp();
    return member != nullptr;
}

template class Record<TEAM_KEY>;
template class Record<MemberRealInfo>;
template class Record<MemberInfo>;
template class Record<TeamData>;
template class Record<RecruitOwner>;
template class Record<RecruitAttrib>;
template class Record<RecruitInfo>;

} // namespace ClientLogic
