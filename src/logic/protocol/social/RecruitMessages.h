#pragma once

#include "logic/protocol/player/CommandMessages.h"
#include "logic/records/social/TeamRecords.h"

namespace ClientLogic {

// How players who don't know each other come to a team: by notices of teams that look for members, by matching, and by
// lists of teams that wait at a map.

/// 642
class PDTeamMultiCopyListQuery : public Message<PDTeamMultiCopyListQuery> {
public:
    uint16_t MapID = INVALID_ID;
    uint8_t TopNum = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("MapID", MapID);
        v("TopNum", TopNum);
    }
};

/// A team that waits at a map.
class CopySceneTeamInfo : public Record<CopySceneTeamInfo> {
public:
    uint64_t TeamID = INVALID_ID;
    uint16_t MapID = INVALID_ID;
    uint32_t CreateTime = INVALID_ID;
    uint8_t NowMemberNum = INVALID_ID;
    uint64_t LeaderID = INVALID_ID;
    uint8_t LeaderRole = INVALID_ID;
    uint8_t LeaderSex = INVALID_ID;
    uint16_t LeaderLevel = INVALID_ID;
    CustomArrayByte<56> LeaderName;

    /// Whether everything but the name is known.
    bool IsValid() const {
        return TeamID != INVALID_ID && MapID != INVALID_ID && CreateTime != INVALID_ID && NowMemberNum != INVALID_ID &&
               LeaderID != INVALID_ID && LeaderRole != INVALID_ID && LeaderSex != INVALID_ID &&
               LeaderLevel != INVALID_ID;
    }

    template<class V>
    void Fields(V& v) {
        v("TeamID", TeamID);
        v("MapID", MapID);
        v("CreateTime", CreateTime);
        v("NowMemberNum", NowMemberNum);
        v("LeaderID", LeaderID);
        v("LeaderRole", LeaderRole);
        v("LeaderSex", LeaderSex);
        v("LeaderLevel", LeaderLevel);
        v("LeaderName", LeaderName);
    }
};

/// 643
class PDTeamMultiCopyListInfo : public Message<PDTeamMultiCopyListInfo> {
public:
    CustomArray<CopySceneTeamInfo, 50> TeamList;

    template<class V>
    void Fields(V& v) {
        v("TeamList", TeamList);
    }
};

/// 644
class PDTeamMultiCopyAppointQuery : public Message<PDTeamMultiCopyAppointQuery> {
public:
    CustomArrayValue<uint64_t, 10> AppointList;

    template<class V>
    void Fields(V& v) {
        v("AppointList", AppointList);
    }
};

class PDTeamCmd : public PDCommonCmd {};
class PDTeamMultiCopyStart : public PDTeamCmd {}; // 645
class PDTeamMatchQuit : public PDTeamCmd {};      // 647

/// 646: waits to be matched for a carnival.
class PDTeamMatchJoin : public Message<PDTeamMatchJoin> {
public:
    uint8_t MatchType = INVALID_ID; // 0 to 2, as the carnival says
    TEAM_KEY TeamKey;

    template<class V>
    void Fields(V& v) {
        v("MatchType", MatchType);
        v("TeamKey", TeamKey);
    }
};

/// 650: puts up the player's own notice.
class PDOpenRecruit : public Message<PDOpenRecruit> {
public:
    RecruitAttrib Attrib;

    template<class V>
    void Fields(V& v) {
        v("Attrib", Attrib);
    }
};

class PDQueryOwnerRecruit : public PDCommonCmd {}; // 651

/// A notice, and how many members the team has and takes.
class PDRecruitInfo : public Record<PDRecruitInfo> {
public:
    RecruitInfo Info;
    uint8_t CurNum = 0;
    uint8_t MaxNum = 1;

    bool IsValid() const { return Info.IsValid(); }

    template<class V>
    void Fields(V& v) {
        v("Info", Info);
        v("CurNum", CurNum);
        v("MaxNum", MaxNum);
    }
};

/// 652
class PDOwnerRecruitResult : public Message<PDOwnerRecruitResult> {
public:
    PDRecruitInfo OwnerRecruit;

    template<class V>
    void Fields(V& v) {
        v("OwnerRecruit", OwnerRecruit);
    }
};

/// 653: what the server is matching the player for.
class PDAutoMatcher : public Message<PDAutoMatcher> {
public:
    TEAM_KEY TeamKey;

    template<class V>
    void Fields(V& v) {
        v("TeamKey", TeamKey);
    }
};

/// 654: asks for the notices of a key, if they are newer than the client's.
class PDQueryRecruitList : public Message<PDQueryRecruitList> {
public:
    TEAM_KEY TeamKey;
    uint32_t LastUpdateTime = 0;

    template<class V>
    void Fields(V& v) {
        v("TeamKey", TeamKey);
        v("LastUpdateTime", LastUpdateTime);
    }
};

/// 655: some of them.
class PDRecruitListResult : public Message<PDRecruitListResult> {
public:
    enum Piece : uint8_t { First = 0, Last = 2 }; // any other comes in between
    TEAM_KEY TeamKey;
    uint32_t LastUpdateTime = 0;
    CustomArray<PDRecruitInfo, 200, uint16_t> RecruitInfoList;
    uint8_t SendStatus = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamKey", TeamKey);
        v("LastUpdateTime", LastUpdateTime);
        v("RecruitInfoList", RecruitInfoList);
        v("SendStatus", SendStatus);
    }
};

/// 656: applies to a team that looks for members.
class PDAskJoinRecruit : public Message<PDAskJoinRecruit> {
public:
    uint64_t TeamID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamID", TeamID);
    }
};

/// 657
class PDAutoMatchRecruit : public Message<PDAutoMatchRecruit> {
public:
    TEAM_KEY TeamKey;
    uint8_t Result = 0; // 1: start matching, 0: stop

    template<class V>
    void Fields(V& v) {
        v("TeamKey", TeamKey);
        v("Result", Result);
    }
};

} // namespace ClientLogic
