/*
 * Keeps what the client knows of the player's guild as plain data records, with DGuild as the root
 * that holds members, applicants, buildings, red packets and quiz progress by value. The player's
 * own skill levels stand apart in DBPlayerGuildBox. Each record passes itself to Record as the
 * template argument and shows its fields to a visitor through Fields, so generic code can walk it
 * without knowing the type. Defaults double as the empty state: a fresh member, applicant or red
 * packet fails IsValid until its key fields are filled in.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

// Identity is CharGUID alone, so two snapshots of one character compare equal even if level, scene
// or contribution differ. Compare the fields themselves to find out whether something changed.
class GUILD_MEMBER : public Record<GUILD_MEMBER> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint8_t Position = 4; // the post; see DGuild::UpdateOfficer
    uint32_t JoinTime = 0;
    uint32_t LastLogoutTime = 0;
    uint32_t LoginTime = 0;
    uint8_t Role = 0;
    uint8_t Sex = 0;
    uint8_t Branch = INVALID_ID;
    int32_t TotalContribPoint = 0;
    int32_t DailyContribPoint = 0;
    int32_t WeekContribPoint = 0;
    int32_t ActivePoint = 0;
    uint16_t GrabRedPacketCount = 0;
    CustomArrayByte<56> CharName;
    uint32_t SocketID = INVALID_ID;
    uint32_t SceneID = INVALID_ID;
    uint16_t Level = 1;
    int32_t Fighting = 0;

    bool IsValid() const { return CharGUID != INVALID_ID; }
    // Presence is read from the scene: a member without one counts as offline, whatever LoginTime
    // and LastLogoutTime say.
    bool IsOnline() const { return SceneID != INVALID_ID; }
    bool Equals(const GUILD_MEMBER& other) const { return CharGUID == other.CharGUID; }
    friend bool operator==(const GUILD_MEMBER& a, const GUILD_MEMBER& b) { return a.Equals(b); }

    // Hands the visitor a name and a mutable reference for each field, in this order. A field
    // added to the class but not to this list stays unseen by whatever works through Fields, and
    // the names are literals that do not follow a renamed member.
    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("Position", Position);
        v("JoinTime", JoinTime);
        v("LastLogoutTime", LastLogoutTime);
        v("LoginTime", LoginTime);
        v("Role", Role);
        v("Sex", Sex);
        v("Branch", Branch);
        v("TotalContribPoint", TotalContribPoint);
        v("DailyContribPoint", DailyContribPoint);
        v("WeekContribPoint", WeekContribPoint);
        v("ActivePoint", ActivePoint);
        v("GrabRedPacketCount", GrabRedPacketCount);
        v("CharName", CharName);
        v("SocketID", SocketID);
        v("SceneID", SceneID);
        v("Level", Level);
        v("Fighting", Fighting);
    }
};

/// Whom a guild admits.
class GUILD_RECRUIT_DATA : public Record<GUILD_RECRUIT_DATA> {
public:
    uint8_t RecruitType = 1;
    uint16_t PlayerLevel = 0;
    int32_t PlayerFighting = 0;
    FixedString<uint8_t, 151> Bulletin;

    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("RecruitType", RecruitType);
        v("PlayerLevel", PlayerLevel);
        v("PlayerFighting", PlayerFighting);
        v("Bulletin", Bulletin);
    }
};

class GUILD_APPLICANT : public Record<GUILD_APPLICANT> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint32_t ApplyTime = 0;

    bool IsValid() const { return CharGUID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("ApplyTime", ApplyTime);
    }
};

class GUILD_BUILD_DATA : public Record<GUILD_BUILD_DATA> {
public:
    uint16_t Level = 1;
    int32_t Exp = 0;

    // A building has no id, because its type is its index in DGuild::BuildList, and level 1
    // without experience is a real state. Nothing marks an entry as empty, so it is valid from the
    // start.
    static bool IsValid() { return true; }

    template<class V>
    void Fields(V& v) {
        v("Level", Level);
        v("Exp", Exp);
    }
};

/// How far a guild has come with its quiz.
class DSubject : public Record<DSubject> {
public:
    uint32_t Score = 0;
    uint16_t Num = 0;

    void OnReset() { CleanUp(); }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("Score", Score);
        v("Num", Num);
    }
};

/// A red packet that its owner has still to give to the guild. Only itself is equal to a valid one.
class PendRedPacketInfo : public Record<PendRedPacketInfo> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint8_t PendType = INVALID_ID;
    uint32_t Timeout = INVALID_ID;
    uint32_t Price = 0;
    uint16_t Num = 0;

    // Owner, price and count must all be present. With an owner and a Price of 100 but a Num of 0
    // the packet still counts as empty.
    bool IsValid() const { return CharGUID != INVALID_ID && Price != 0 && Num != 0; }
    // No field identifies a single packet, so matching contents cannot prove that two are the same
    // one; hence the comparison of addresses. A copy of a valid packet is therefore unequal to its
    // source.
    bool Equals(const PendRedPacketInfo& other) const { return this == &other || (!IsValid() && !other.IsValid()); }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("PendType", PendType);
        v("Timeout", Timeout);
        v("Price", Price);
        v("Num", Num);
    }
};

/// What a member has taken of a red packet.
class RedPacketMemberInfo : public Record<RedPacketMemberInfo> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint32_t Price = 0;

    bool IsValid() const { return CharGUID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("Price", Price);
    }
};

/// A red packet for the whole guild. Only itself is equal to a valid one.
class RedPacketInfo : public Record<RedPacketInfo> {
public:
    CustomArrayByte<27> PacketName;
    uint32_t Price = 0;
    uint16_t Num = 0;
    uint32_t Timeout = INVALID_ID;
    uint64_t CharGUID = INVALID_ID;
    CustomArray<RedPacketMemberInfo, 60, uint16_t> MemberList;

    // PacketName, Timeout and MemberList have no say here, so a packet from which nobody has taken
    // anything yet is valid.
    bool IsValid() const { return CharGUID != INVALID_ID && Price != 0 && Num != 0; }
    bool Equals(const RedPacketInfo& other) const { return this == &other || (!IsValid() && !other.IsValid()); }

    template<class V>
    void Fields(V& v) {
        v("PacketName", PacketName);
        v("Price", Price);
        v("Num", Num);
        v("Timeout", Timeout);
        v("CharGUID", CharGUID);
        v("MemberList", MemberList);
    }
};

/// The player's guild.
class DGuild : public Record<DGuild> {
public:
    int64_t GuildID = INVALID_ID;
    CustomArrayByte<65> GuildName;
    uint16_t Banner = 0;
    uint8_t MemberNum = 0;
    int32_t TotalFighting = 0;
    uint32_t CreateTime = 0;
    uint64_t Leader = INVALID_ID;
    // The managers are nine separate fields, not an array, so code that looks for a post has to
    // name each of them, and a tenth would need its line in Fields, too.
    uint64_t Manager0 = INVALID_ID, Manager1 = INVALID_ID, Manager2 = INVALID_ID;
    uint64_t Manager3 = INVALID_ID, Manager4 = INVALID_ID, Manager5 = INVALID_ID;
    uint64_t Manager6 = INVALID_ID, Manager7 = INVALID_ID, Manager8 = INVALID_ID;
    FixedString<uint8_t, 151> Bulletin;
    GUILD_RECRUIT_DATA RecruitData;
    CustomArray<GUILD_MEMBER, 200, int32_t> MemberList;
    CustomArray<GUILD_APPLICANT, 20> ApplicantList;
    CArray<int32_t, 3> MaterialList;
    CustomArray<GUILD_BUILD_DATA, 4> BuildList;
    CustomArray<PendRedPacketInfo, 300, uint16_t> PendRedPacketList;
    CustomArray<RedPacketInfo, 150, uint16_t> RedPacketList;
    DSubject Subject;

    bool IsValid() const { return GuildID != INVALID_ID; }
    /// Also finds members beyond the count. Null and an index of -1 when there is none.
    GUILD_MEMBER* GetMember(uint64_t guid, int32_t& mb_idx);
    const GUILD_MEMBER* GetMember(uint64_t guid) const;
    GUILD_MEMBER* GetMember(uint64_t guid);
    void OnCreate(int64_t guild_id, uint16_t banner, std::string_view name, uint64_t leader,
                  const GUILD_MEMBER& mb_info);
    // Raises the count and leaves MemberList untouched, so the member has to be stored separately.
    // The list's size of 200 stays within the 255 that a uint8_t can hold.
    void OnAddMember() { ++MemberNum; }

    /// Null for types above 3.
    const GUILD_BUILD_DATA* GetBuildData(uint8_t build_type) const {
        // The limit of 4 matches the size in BuildList's type; change both together.
        return build_type < 4 ? &BuildList[build_type] : nullptr;
    }
    int32_t GetMaterialData(uint8_t material_type) const { return MaterialList[material_type]; }
    void ChangeBuildLevel(uint8_t build_type, int32_t new_level) {
        // Level has 16 bits, so the cast loses nothing as long as new_level lies between 0 and
        // 65535. Exp stays as it was. The caller keeps build_type within 0 to 3.
        BuildList[build_type].Level = static_cast<uint16_t>(new_level);
    }

    /// Takes all posts from a member.
    void ClearOfficer(const GUILD_MEMBER& mb);
    /// The post that a member's Position names, if any, becomes the only one that the member holds.
    void UpdateOfficer(const GUILD_MEMBER& mb);

    template<class V>
    void Fields(V& v) {
        v("GuildID", GuildID);
        v("GuildName", GuildName);
        v("Banner", Banner);
        v("MemberNum", MemberNum);
        v("TotalFighting", TotalFighting);
        v("CreateTime", CreateTime);
        v("Leader", Leader);
        v("Manager0", Manager0);
        v("Manager1", Manager1);
        v("Manager2", Manager2);
        v("Manager3", Manager3);
        v("Manager4", Manager4);
        v("Manager5", Manager5);
        v("Manager6", Manager6);
        v("Manager7", Manager7);
        v("Manager8", Manager8);
        v("Bulletin", Bulletin);
        v("RecruitData", RecruitData);
        v("MemberList", MemberList);
        v("ApplicantList", ApplicantList);
        v("MaterialList", MaterialList);
        v("BuildList", BuildList);
        v("PendRedPacketList", PendRedPacketList);
        v("RedPacketList", RedPacketList);
        v("Subject", Subject);
    }
};

/// How far the player has learned the guild's skills, by group. Invalid: not at all.
class DBPlayerGuildBox : public Record<DBPlayerGuildBox> {
public:
    CustomArrayValue<uint16_t, 10> PropLevelList;

    template<class V>
    void Fields(V& v) {
        v("PropLevelList", PropLevelList);
    }
};

} // namespace ClientLogic
