#pragma once

#include "logic/protocol/player/CommandMessages.h"
#include "logic/records/social/TeamRecords.h"

namespace ClientLogic {

// A player can be in two teams at once, a team and a group. TeamType says which one is meant: 0 or 1.

/// 621
class PDTeamAssemble : public Message<PDTeamAssemble> {
public:
    TEAM_KEY TeamKey;
    uint8_t TeamType = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamKey", TeamKey);
        v("TeamType", TeamType);
    }
};

/// 622: invites a player into a team, which TeamID names. Without one it asks the player to form a team together, for
/// which type and key are given.
class PDTeamInvite : public Message<PDTeamInvite> {
public:
    uint64_t TarGUID = INVALID_ID;
    uint64_t TeamID = INVALID_ID;
    uint8_t TeamType = INVALID_ID;
    TEAM_KEY TeamKey;

    template<class V>
    void Fields(V& v) {
        v("TarGUID", TarGUID);
        v("TeamID", TeamID);
        v("TeamType", TeamType);
        v("TeamKey", TeamKey);
    }
};

/// 623
class PDTeamMemberFreshSceneID : public Message<PDTeamMemberFreshSceneID> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint32_t SceneID = INVALID_ID; // the map in the low half
    uint32_t ObjID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("SceneID", SceneID);
        v("ObjID", ObjID);
    }
};

/// 624: a team turned to something else.
class PDTeamMapUpdate : public Message<PDTeamMapUpdate> {
public:
    uint8_t TeamType = INVALID_ID;
    uint16_t MapID = INVALID_ID;
    TEAM_KEY TeamKey;

    template<class V>
    void Fields(V& v) {
        v("TeamType", TeamType);
        v("MapID", MapID);
        v("TeamKey", TeamKey);
    }
};

/// An invitation as the invited player sees it. Without TeamID it asks to form a team together.
class PDInviteInfo : public Record<PDInviteInfo> {
public:
    uint64_t SrcGUID = INVALID_ID;
    CustomArrayByte<56> SrcName;
    uint8_t SrcRole = INVALID_ID;
    uint8_t SrcSex = INVALID_ID;
    uint16_t SrcLevel = INVALID_ID;
    uint64_t TeamID = INVALID_ID;
    CustomArrayByte<31> Enounce; // what the team says about itself
    uint8_t TeamType = INVALID_ID;
    TEAM_KEY TeamKey;

    template<class V>
    void Fields(V& v) {
        v("SrcGUID", SrcGUID);
        v("SrcName", SrcName);
        v("SrcRole", SrcRole);
        v("SrcSex", SrcSex);
        v("SrcLevel", SrcLevel);
        v("TeamID", TeamID);
        v("Enounce", Enounce);
        v("TeamType", TeamType);
        v("TeamKey", TeamKey);
    }
};

/// 625
class PDTeamInviteSC : public Message<PDTeamInviteSC> {
public:
    PDInviteInfo InviteInfo;

    template<class V>
    void Fields(V& v) {
        v("InviteInfo", InviteInfo);
    }
};

/// 626: the answer. To an invitation it names the team, else the player who asked and the team to be formed.
class PDTeamInviteReturn : public Message<PDTeamInviteReturn> {
public:
    uint64_t TeamID = INVALID_ID;
    uint8_t Result = 0; // 1: accepted
    uint64_t CharGUID = INVALID_ID;
    uint8_t TeamType = INVALID_ID;
    TEAM_KEY TeamKey;

    template<class V>
    void Fields(V& v) {
        v("TeamID", TeamID);
        v("Result", Result);
        v("CharGUID", CharGUID);
        v("TeamType", TeamType);
        v("TeamKey", TeamKey);
    }
};

/// 627: applies to a team.
class PDTeamJoin : public Message<PDTeamJoin> {
public:
    uint64_t TeamID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamID", TeamID);
    }
};

/// An applicant.
class PDJoinInfo : public Record<PDJoinInfo> {
public:
    uint64_t SrcGUID = INVALID_ID;
    CustomArrayByte<56> SrcName;
    uint8_t SrcRole = INVALID_ID;
    uint8_t SrcSex = INVALID_ID;
    uint16_t SrcLevel = INVALID_ID;
    uint64_t TeamID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("SrcGUID", SrcGUID);
        v("SrcName", SrcName);
        v("SrcRole", SrcRole);
        v("SrcSex", SrcSex);
        v("SrcLevel", SrcLevel);
        v("TeamID", TeamID);
    }
};

/// 628
class PDTeamJoinSC : public Message<PDTeamJoinSC> {
public:
    PDJoinInfo Info;

    template<class V>
    void Fields(V& v) {
        v("Info", Info);
    }
};

/// 629: the answer.
class PDTeamJoinReturn : public Message<PDTeamJoinReturn> {
public:
    uint64_t TeamID = 255;
    uint64_t SrcGUID = INVALID_ID;
    uint8_t Result = 0; // 1: accepted

    template<class V>
    void Fields(V& v) {
        v("TeamID", TeamID);
        v("SrcGUID", SrcGUID);
        v("Result", Result);
    }
};

/// 630: all applicants.
class PDApplyListResult : public Message<PDApplyListResult> {
public:
    uint8_t TeamType = INVALID_ID;
    CustomArray<PDJoinInfo, 50, uint16_t> ApplyList;

    template<class V>
    void Fields(V& v) {
        v("TeamType", TeamType);
        v("ApplyList", ApplyList);
    }
};

/// 631: takes one or all applicants off the list.
class PDApplyOpt : public Message<PDApplyOpt> {
public:
    enum Operation : uint8_t { RemoveAll = 0, RemoveOne = 1 };
    uint64_t TeamID = 255;
    uint8_t Opt = INVALID_ID;
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamID", TeamID);
        v("Opt", Opt);
        v("CharGUID", CharGUID);
    }
};

/// 632
class PDTeamAddMemberSC : public Message<PDTeamAddMemberSC> {
public:
    uint8_t TeamType = INVALID_ID;
    uint8_t Index = INVALID_ID; // the member's place, 0 to 4
    MemberInfo Member;

    template<class V>
    void Fields(V& v) {
        v("TeamType", TeamType);
        v("Index", Index);
        v("Member", Member);
    }
};

/// A request that only names the team.
class TeamRequest : public Message<TeamRequest> {
public:
    uint8_t TeamType = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamType", TeamType);
    }
};
class PDTeamInfoQuery : public TeamRequest {};  // 633
class PDTeamLeave : public TeamRequest {};      // 637
class PDTeamEnterScene : public TeamRequest {}; // 641
class PDInviteChat : public TeamRequest {};     // 658: invites in the chat

/// 634: the team that its own TeamType names.
class PDTeamInfoSC : public Message<PDTeamInfoSC> {
public:
    TeamData Team;

    template<class V>
    void Fields(V& v) {
        v("Team", Team);
    }
};

/// A request about one member.
class TeamMemberRequest : public Message<TeamMemberRequest> {
public:
    uint8_t TeamType = INVALID_ID;
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamType", TeamType);
        v("CharGUID", CharGUID);
    }
};
class PDTeamPromote : public TeamMemberRequest {}; // 635: makes the member leader
class PDTeamKick : public TeamMemberRequest {};    // 636

/// 638: news of a team.
class PDTeamNoticeSC : public Message<PDTeamNoticeSC> {
public:
    enum Notice : uint8_t {
        Entered = 0,
        Left = 1,
        Left2 = 2,
        NewLeader = 3,
        Dismissed = 4,
        MemberChanged = 5,
        Matched = 6,
    };
    uint8_t TeamType = INVALID_ID;
    uint64_t CharGUID = INVALID_ID;
    uint8_t Result = INVALID_ID;
    int64_t Param = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("TeamType", TeamType);
        v("CharGUID", CharGUID);
        v("Result", Result);
        v("Param", Param);
    }
};

/// 639
class PDTeamQueryMemberDetail : public Message<PDTeamQueryMemberDetail> {
public:
    uint64_t CharGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
    }
};

/// 640
class PDMemberDetail : public Message<PDMemberDetail> {
public:
    CustomBitArray<5> UpdateFlag;
    uint64_t CharGUID = INVALID_ID;
    int32_t HP = 0;
    int32_t MaxHP = 1;
    int32_t Fight = 0;
    uint16_t Level = 1;

    template<class V>
    void Fields(V& v) {
        v("UpdateFlag", UpdateFlag);
        v("CharGUID", CharGUID, OnBit(UpdateFlag, 0));
        v("HP", HP, OnBit(UpdateFlag, 1));
        v("MaxHP", MaxHP, OnBit(UpdateFlag, 2));
        v("Fight", Fight, OnBit(UpdateFlag, 3));
        v("Level", Level, OnBit(UpdateFlag, 4));
    }
};

/// 648
class PDTeamFightMessage : public Message<PDTeamFightMessage> {
public:
    static constexpr int32_t MAX_ARG_NUM = 4;
    uint32_t MsgType = 3002;
    CustomArrayValue<uint64_t, MAX_ARG_NUM> ParamList;

    template<class V>
    void Fields(V& v) {
        v("MsgType", MsgType);
        v("ParamList", ParamList);
    }
};

/// 649
class PDTeamMemberFreshLevel : public Message<PDTeamMemberFreshLevel> {
public:
    uint64_t CharGUID = INVALID_ID;
    uint16_t Level = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharGUID", CharGUID);
        v("Level", Level);
    }
};

/// 659: whether applicants, or invitations, are accepted without asking.
class PDAutoAccept : public Message<PDAutoAccept> {
public:
    enum Type : uint8_t { Join = 0, Invite = 1 };
    uint8_t AutoType = INVALID_ID;
    uint8_t IsAutoAccept = 0;

    template<class V>
    void Fields(V& v) {
        v("AutoType", AutoType);
        v("IsAutoAccept", IsAutoAccept);
    }
};
class PDAutoAcceptResult : public PDAutoAccept {}; // 660

} // namespace ClientLogic
