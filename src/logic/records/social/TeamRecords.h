/*
 * Holds what the client knows of the player's teams and of teams that recruit. TeamHelper pairs a
 * TeamData with a pending ReqTeleport; TeamData holds MemberInfo entries, and each of these a
 * MemberRealInfo for the values that change often. On the recruiting side, RecruitInfo joins a
 * RecruitOwner with a RecruitAttrib, and both sides use TEAM_KEY to tell what a team is for.
 * Positions are part of the data, since LeaderPos is an index into MemberList, so entries must not
 * be moved without correcting it.
 */
#pragma once

#include "logic/records/items/FashionRecords.h"
#include "logic/records/player/Positions.h"

namespace ClientLogic {

/// What a team is formed for: a kind in the low half, and which one of it in the high half.
class TEAM_KEY : public Record<TEAM_KEY> {
public:
    enum CreateType : uint8_t { Carnival = 0, PvpMap = 1, Free = 2 };
    uint32_t m_TeamKey = INVALID_ID;

    TEAM_KEY() = default;
    TEAM_KEY(uint8_t create_type, uint16_t value) { Init(create_type, value); }
    void Init(uint8_t create_type, uint16_t value) { m_TeamKey = ValueHelper::ToMaskUint(create_type, value); }
    // The narrowing cast keeps the low 16 bits. A key of 0x00070001 has type 1, PvpMap, and
    // GetValue returns 7 for it.
    uint16_t GetTeamCreateType() const { return static_cast<uint16_t>(m_TeamKey); }
    uint16_t GetValue() const { return m_TeamKey >> 16; }
    // Looks at the type alone; the value in the high half does not matter.
    bool IsValid() const { return GetTeamCreateType() != INVALID_ID; }
    // Compares both halves at once. The std::hash below uses the same number, so equal keys hash
    // alike; change the two together.
    friend bool operator==(const TEAM_KEY& a, const TEAM_KEY& b) { return a.m_TeamKey == b.m_TeamKey; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("m_TeamKey", m_TeamKey);
    }
};

/// What changes all the time about a member. Hit points come in bars, of which some are in store.
class MemberRealInfo : public Record<MemberRealInfo> {
public:
    int32_t HP = 0;
    int32_t MaxHP = 1;
    int32_t StoreNum = 0;
    int32_t MaxStoreNum = 0;
    int32_t Fighting = 0;
    int32_t VipLevel = 0;
    POS Pos;
    uint8_t EternalLevel = 0;

    // HP is what is left of the current bar, and StoreNum counts full bars behind it. HP 50, MaxHP
    // 100 and StoreNum 2 give 250. A negative StoreNum counts as none, and widening MaxHP first
    // lets the product exceed 32 bits.
    int64_t GetRealHP() const { return HP + int64_t{MaxHP} * std::max(StoreNum, 0); }
    int64_t GetRealMaxHP() const { return MaxHP + int64_t{MaxHP} * std::max(MaxStoreNum, 0); }
    float GetHPPct() const {
        // An integer division would cut a share below 1 to 0, so both sides become double first.
        // With 250 of 500 the result is 0.5. MaxHP starts at 1, so a fresh record gives 0 of 1 and
        // does not divide by zero.
        return static_cast<float>(static_cast<double>(GetRealHP()) / static_cast<double>(GetRealMaxHP()));
    }

    template<class V>
    void Fields(V& v) {
        v("HP", HP);
        v("MaxHP", MaxHP);
        v("StoreNum", StoreNum);
        v("MaxStoreNum", MaxStoreNum);
        v("Fighting", Fighting);
        v("VipLevel", VipLevel);
        v("Pos", Pos);
        v("EternalLevel", EternalLevel);
    }
};

class MemberInfo : public Record<MemberInfo> {
public:
    enum State { Robot = 0, AgreedToFollow = 1 };
    uint64_t MemberID = INVALID_ID;
    uint32_t SceneID = INVALID_ID; // the map in the low half
    uint32_t ObjID = INVALID_ID;
    CustomBitArray<2> MemberState; // by State
    uint16_t CharLevel = INVALID_ID;
    int32_t PVPLevel = 0;
    int32_t PVPStar = 0;
    uint8_t CharRole = INVALID_ID;
    uint8_t CharSex = INVALID_ID;
    CustomArrayByte<56> CharName;
    uint8_t Branch = INVALID_ID;
    MemberRealInfo RealInfo;
    int32_t Param = INVALID_ID;
    uint16_t WorldID = INVALID_ID;
    EquipModelList EquipList;
    ClientFashionInfoList FashionInfoList;

    bool IsValid() const { return MemberID != INVALID_ID; }
    bool IsRobot() const { return MemberState[Robot]; }
    bool IsOffline() const { return SceneID == INVALID_ID; }
    // Tells an entry whose character data is filled in from one that has just an id: level and
    // role must be set besides the GUID.
    bool IsPlayerInfo() const { return IsValid() && CharLevel != INVALID_ID && CharRole != INVALID_ID; }
    // Keeps the low 16 bits: scene 0x00030065 is on map 101. An offline member has no scene, so
    // ask IsOffline first.
    uint16_t GetMapID() const { return static_cast<uint16_t>(SceneID); }

    template<class V>
    void Fields(V& v) {
        v("MemberID", MemberID);
        v("SceneID", SceneID);
        v("ObjID", ObjID);
        v("MemberState", MemberState);
        v("CharLevel", CharLevel);
        v("PVPLevel", PVPLevel);
        v("PVPStar", PVPStar);
        v("CharRole", CharRole);
        v("CharSex", CharSex);
        v("CharName", CharName);
        v("Branch", Branch);
        v("RealInfo", RealInfo);
        v("Param", Param);
        v("WorldID", WorldID);
        v("EquipList", EquipList);
        v("FashionInfoList", FashionInfoList);
    }
};

/// A team, which exists while its id is valid. Members keep their places: who leaves is cleared.
class TeamData : public Record<TeamData> {
public:
    uint64_t TeamID = INVALID_ID;
    uint8_t TeamType = INVALID_ID; // 0 a team, 1 a group
    TEAM_KEY TeamKey;
    uint32_t CreateTime = INVALID_ID;
    uint8_t LeaderPos = INVALID_ID;
    uint16_t MapID = INVALID_ID;
    CustomArray<MemberInfo, 20> MemberList;
    uint8_t MaxMemberNum = 0;
    uint8_t IsCrossTeam = 0;

    bool IsValid() const { return TeamID != INVALID_ID; }
    int32_t GetValidNum() const;
    // Returned without the 20 in its type, so callers do not depend on that size. The list can
    // include cleared places; check IsValid on an entry, or use GetValidNum for a head count.
    CustomArray<MemberInfo>& GetMemberList() { return MemberList; }
    const CustomArray<MemberInfo>& GetMemberList() const { return MemberList; }
    /// 255 when there is no such member.
    uint8_t FindMemberPos(uint64_t guid) const;
    // By GUID or by object id; null when there is no such member.
    const MemberInfo* FindMemberInfo(uint64_t guid) const;
    // The argument's type picks the search: a uint32_t looks by object id, a uint64_t by GUID. A
    // plain int fits both equally well and does not compile.
    const MemberInfo* FindMemberInfo(uint32_t obj_id) const;
    MemberInfo* FindMemberInfo(uint64_t guid);
    MemberInfo* FindMemberInfo(uint32_t obj_id);
    /// One of the first five places, taken or not; else null.
    const MemberInfo* GetMemberInfo(uint8_t index) const { return index < 5 ? &MemberList[index] : nullptr; }
    // A result other than null can still be an empty place, so check its IsValid, too.
    const MemberInfo* GetLeader() const { return GetMemberInfo(LeaderPos); }
    uint64_t GetLeaderGUID() const;
    bool IsLeader(uint64_t guid) const;
    bool DelMember(uint64_t guid);

    template<class V>
    void Fields(V& v) {
        v("TeamID", TeamID);
        v("TeamType", TeamType);
        v("TeamKey", TeamKey);
        v("CreateTime", CreateTime);
        v("LeaderPos", LeaderPos);
        v("MapID", MapID);
        v("MemberList", MemberList);
        v("MaxMemberNum", MaxMemberNum);
        v("IsCrossTeam", IsCrossTeam);
    }
};

/// A member's request that the player come over.
struct ReqTeleport {
    uint64_t CharGUID = INVALID_ID;

    bool IsValid() const { return CharGUID != INVALID_ID; }
    void CleanUp() { CharGUID = INVALID_ID; }
};

/// What the client keeps for one type of team.
class TeamHelper {
public:
    TeamData m_TeamInfo;
    ReqTeleport m_ReqTeleport;

    bool IsValid() const { return m_TeamInfo.IsValid(); }
    // Clears the request along with the team, so that it does not outlive the team it belongs to.
    void CleanUp() {
        m_TeamInfo.CleanUp();
        m_ReqTeleport.CleanUp();
    }
    const TeamData& GetTeamData() const { return m_TeamInfo; }
    const ReqTeleport& GetReqTeleport() const { return m_ReqTeleport; }
    uint8_t FindMemberPos(uint64_t guid) const { return m_TeamInfo.FindMemberPos(guid); }
};

/// The leader of a team that looks for members.
class RecruitOwner : public Record<RecruitOwner> {
public:
    uint64_t LeaderID = INVALID_ID;
    uint64_t TeamID = INVALID_ID;
    CustomArrayByte<56> UserName;
    uint16_t Level = 1;
    uint8_t Role = INVALID_ID;
    uint8_t Sex = INVALID_ID;
    uint16_t MapID = INVALID_ID;

    // The team decides, not the leader: LeaderID is not looked at.
    bool IsValid() const { return TeamID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("LeaderID", LeaderID);
        v("TeamID", TeamID);
        v("UserName", UserName);
        v("Level", Level);
        v("Role", Role);
        v("Sex", Sex);
        v("MapID", MapID);
    }
};

/// Whom it looks for.
class RecruitAttrib : public Record<RecruitAttrib> {
public:
    TEAM_KEY TeamKey;
    uint16_t MinLevel = 1;
    uint16_t MaxLevel = 200;
    int32_t MinFight = 0;
    int32_t MaxFight = 100000;
    CustomBitArray<3> ExcludeRole;
    uint8_t Aim = INVALID_ID;
    CustomArrayByte<31> Enounce; // what the leader says about it
    uint8_t EternalLevel = 0;

    template<class V>
    void Fields(V& v) {
        v("TeamKey", TeamKey);
        v("MinLevel", MinLevel);
        v("MaxLevel", MaxLevel);
        v("MinFight", MinFight);
        v("MaxFight", MaxFight);
        v("ExcludeRole", ExcludeRole);
        v("Aim", Aim);
        v("Enounce", Enounce);
        v("EternalLevel", EternalLevel);
    }
};

class RecruitInfo : public Record<RecruitInfo> {
public:
    CustomBitArray<3> State;
    RecruitOwner OwnerInfo;
    RecruitAttrib Attrib;

    // Stands or falls with the owner's TeamID; State and Attrib have no say.
    bool IsValid() const { return OwnerInfo.IsValid(); }

    template<class V>
    void Fields(V& v) {
        v("State", State);
        v("OwnerInfo", OwnerInfo);
        v("Attrib", Attrib);
    }
};

} // namespace ClientLogic

// Lets TEAM_KEY serve as a key in unordered containers. The specialization must be visible before
// the first such use, which is why it sits beside the class.
template<>
struct std::hash<ClientLogic::TEAM_KEY> {
    std::size_t operator()(const ClientLogic::TEAM_KEY& key) const { return key.m_TeamKey; }
};
