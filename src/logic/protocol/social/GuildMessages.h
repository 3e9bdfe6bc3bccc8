#pragma once

#include "logic/protocol/CommandArgs.h"
#include "logic/records/social/GuildRecords.h"

#include <vector>

namespace ClientLogic {

/// 796: a member came online or left.
class PDGuildMemberStatus : public Message<PDGuildMemberStatus> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint32_t SceneID = INVALID_ID; // invalid: offline
    uint8_t Status = INVALID_ID;
    uint32_t LastLogoutTime = 0;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("SceneID", SceneID);
        v("Status", Status);
        v("LastLogoutTime", LastLogoutTime);
    }
};

/// 797: a command of the guild server.
class PDGuildCmd_Client : public Message<PDGuildCmd_Client>, public CommandArgs<7> {
public:
    // Where a guild is named, StrArg is its name; where a member leaves, the member's.
    enum Command : uint8_t {
        Created = 1,             // guild, banner
        Applied = 2,             // guild
        Joined = 3,              // guild
        Material = 4,            // type, amount
        MemberKicked = 5,        // member
        MemberLeft = 6,          // member
        MemberPosition = 7,      // member, position
        Recruit = 8,             // level, fighting power and recruit type; StrArg is the bulletin
        RecruitReset = 9,        //
        MemberScene = 10,        // member, scene
        Fighting = 11,           // fighting power of the guild
        MemberFighting = 12,     // member, level, fighting power
        Renamed = 13,            // banner; StrArg is the new name
        MemberPoints = 14,       // member, further points
        WeekReset = 15,          //
        DailyReset = 16,         //
        Invited = 17,            // character, guild
        BuildLevel = 18,         // building, level
        RedPacketPublished = 19, // place
        RedPacketGrabbed = 20,   // place, how many the player has grabbed
        RedPacketEdited = 21,    // place, number of shares
        SubjectAnswered = 22,    // character, question, questions answered, score; StrArg is the answer
        SubjectNext = 23,        // question
        SubjectEnd = 24,         //
        SubjectBegin = 25,       //
        JoinCarnival = 26,       // carnival
        DieHelp = 27,            // member, number of the call, map, attacker, role type, parameter, transmission
    };
    uint8_t Cmd = 0;
    FixedString<uint8_t, 64> StrArg;

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        v("Args", Args);
        v("StrArg", StrArg);
    }
};

/// 798: a command for the guild server.
class PDGuildCmd_WorldClient : public Message<PDGuildCmd_WorldClient>, public CommandArgs<3> {
public:
    enum Command : uint8_t {
        GetInfo = 1,           //
        SetRecruit = 2,        // recruit type, level, fighting power; StrArg is the bulletin
        RejectAll = 4,         //
        Kick = 5,              // member
        Leave = 6,             //
        ChangePosition = 7,    // member, position
        ApplyJoin = 8,         // guild
        Agree = 9,             // applicant
        Reject = 10,           // applicant
        GetList = 11,          // time stamp of the list that is known, camp
        Invite = 12,           // character
        AnswerInvite = 13,     // 1: agrees; guild, character
        LevelUpBuild = 14,     //
        PublishRedPacket = 15, // place, number of shares
        GrabRedPacket = 16,    // place
        AnswerSubject = 18,    // StrArg is the answer
        JoinCarnival = 19,     // carnival
        DieHelpGoto = 20,      // number of the call for help
    };
    uint8_t Cmd = 0;
    FixedString<uint8_t, 64> StrArg;

    /// One for everybody, to be cleaned, filled and handed on within a call.
    static PDGuildCmd_WorldClient& GetStaticIns();

    template<class V>
    void Fields(V& v) {
        v("Cmd", Cmd);
        v("Args", Args);
        v("StrArg", StrArg);
    }
};

/// 799
class PDChangeBulletin : public Message<PDChangeBulletin> {
public:
    FixedString<uint8_t, 151> Bulletin;

    template<class V>
    void Fields(V& v) {
        v("Bulletin", Bulletin);
    }
};
/// 800
class PDChangeBulletinResult : public PDChangeBulletin {};

/// 801: a new member, or new data of one.
class PDGuildNewMember : public Message<PDGuildNewMember> {
public:
    GUILD_MEMBER Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

class GuildApplicantInfo : public Record<GuildApplicantInfo> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint32_t ApplyTime = 0;
    CustomArrayByte<56> CharName;
    uint8_t Role = INVALID_ID;
    uint8_t Sex = 0;
    uint16_t Level = INVALID_ID;
    int32_t Fighting = 0;

    bool IsValid() const { return CharGUID != INVALID_ID; }
    bool Equals(const GuildApplicantInfo& other) const { return CharGUID == other.CharGUID; }

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("ApplyTime", ApplyTime);
        v("CharName", CharName);
        v("Role", Role);
        v("Sex", Sex);
        v("Level", Level);
        v("Fighting", Fighting);
    }
};
/// 802
class PDGuildApplicantList : public Message<PDGuildApplicantList> {
public:
    CustomArray<GuildApplicantInfo, 20> List;

    template<class V>
    void Fields(V& v) {
        v("List", List);
    }
};

/// 803: the guilds that the player applied to lately.
class PDGuildRecentApply : public Message<PDGuildRecentApply> {
public:
    CustomArrayValue<int64_t, 20> ApplyList;

    template<class V>
    void Fields(V& v) {
        v("ApplyList", ApplyList);
    }
};

/// 804: all about the player's guild.
class PDGuildInfo : public Message<PDGuildInfo> {
public:
    DGuild Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

class GuildListItem : public Record<GuildListItem> {
public:
    int64_t GuildID = INVALID_ID;
    CustomArrayByte<65> GuildName;
    uint16_t CampID = INVALID_ID;
    uint16_t Banner = INVALID_ID;
    int32_t LivenessPoint = INVALID_ID;
    uint64_t LeaderGUID = INVALID_ID;
    CustomArrayByte<56> LeaderName;
    uint16_t GuildLevel = 0;
    uint16_t MemberNum = 0;
    uint32_t TotalFightling = 0;
    GUILD_RECRUIT_DATA RecruitData;

    bool IsValid() const { return GuildID != INVALID_ID; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("GuildID", GuildID);
        v("GuildName", GuildName);
        v("CampID", CampID);
        v("Banner", Banner);
        v("LivenessPoint", LivenessPoint);
        v("LeaderGUID", LeaderGUID);
        v("LeaderName", LeaderName);
        v("GuildLevel", GuildLevel);
        v("MemberNum", MemberNum);
        v("TotalFightling", TotalFightling);
        v("RecruitData", RecruitData);
    }
};
/// 805: a page of all guilds. The first one starts a new list and brings no guilds itself.
class PDGuildList : public Message<PDGuildList> {
public:
    enum Notice : uint8_t { First = 0, Further = 1, Last = 2 };
    uint8_t NoticeType = INVALID_ID;
    uint32_t LastGetTick = 0;
    CustomArray<GuildListItem, 20> GuildList;
    /// What the receiver gathers over all pages. It neither travels nor is cleaned or copied.
    std::vector<GuildListItem> ClientGuildList;

    template<class V>
    void Fields(V& v) {
        v("NoticeType", NoticeType);
        v("LastGetTick", LastGetTick);
        v("GuildList", GuildList);
    }
};

/// 836: how far the player has learned the guild's skills.
class PDPlayerGuild : public Message<PDPlayerGuild> {
public:
    DBPlayerGuildBox GuildBox;

    template<class V>
    void Fields(V& v) {
        v("GuildBox", GuildBox);
    }
};

/// 846: one place of the guild's list of pending red packets.
class PDGuildCmdPendRedPacketSC : public Message<PDGuildCmdPendRedPacketSC> {
public:
    uint16_t Index = INVALID_ID;
    PendRedPacketInfo RedPacket;

    template<class V>
    void Fields(V& v) {
        v("Index", Index);
        v("RedPacket", RedPacket);
    }
};
/// 847: one place of the guild's list of red packets.
class PDGuildCmdRedPacketSC : public Message<PDGuildCmdRedPacketSC> {
public:
    uint16_t Index = INVALID_ID;
    RedPacketInfo RedPacket;

    template<class V>
    void Fields(V& v) {
        v("Index", Index);
        v("RedPacket", RedPacket);
    }
};

} // namespace ClientLogic
