#pragma once

#include "base/Shared.h"
#include "logic/protocol/social/RecruitMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"

#include <array>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace ClientLogic {

/// The notices of teams that look for members, for one key.
struct MapRecruit {
    std::vector<base::Shared<const PDRecruitInfo>> RecruitList;
    uint32_t UpdateTime = 0; // of the server's list
};

/// The two teams of the main player, a team (type 0) and a group (1), and the ways to come to one: invitations,
/// applications, notices and matching. Requests only ask; what is kept here changes when the server answers.
///
/// Scripts keep the entries of the lists, so these are shared.
class TeamLogic : public ClientLogicBase, public ITeamLogic {
public:
    static constexpr int GetLogicType() { return 11; }
    static constexpr std::array<std::string_view, 2> TeamTypeNameList{"队伍", "团组"};
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnLeaveScene(int flag) override;
    /// Invitations and applications stay.
    void CleanUp();

    // Null for another type; a type without a team has an invalid one.
    const TeamHelper* GetTeam(uint8_t team_type) const {
        return team_type < m_TeamInfo.size() ? &m_TeamInfo[team_type] : nullptr;
    }
    const TeamData* GetTeamData(uint8_t team_type) const {
        return team_type < m_TeamInfo.size() ? &m_TeamInfo[team_type].m_TeamInfo : nullptr;
    }
    bool HaveTeam(uint8_t team_type) const { return team_type < m_TeamInfo.size() && m_TeamInfo[team_type].IsValid(); }
    // Null when there is no such member.
    const MemberInfo* GetTeamMemberInfo(uint8_t team_type, uint64_t char_guid) const;
    const TeamData* FindTeamByMemberID(uint64_t char_guid) const;
    /// The team, else the group; without either an invalid one.
    const TeamData& GetFirstTeamInfo() const;
    /// The group before the team; -1 without either.
    int32_t GetPriorTeamType() const { return HaveTeam(1) ? 1 : HaveTeam(0) ? 0 : -1; }
    /// Of that one; invalid without either.
    uint64_t GetPriorTeamID() const { return GetTeamData(HaveTeam(1) ? 1 : 0)->TeamID; }
    /// Whether the player is in the same team or group.
    bool IsFriend(uint64_t char_guid) const;

    void TeamJoin_Request(uint64_t team_id);
    void TeamKick_Request(uint8_t team_type, uint64_t char_guid);
    void TeamLeave_Request(uint8_t team_type);
    void TeamEnterScene_Request(uint8_t team_type);

    // Following the leader, and coming over to a member who asks for it.
    void TeamFollow_Request(uint8_t team_type);
    void AgreeTeamFollow(uint8_t team_type, bool agree);
    void OnTeamFollow_OnResult(uint8_t team_type) override;
    void OnAgreeTeamFollow_OnResult(uint8_t team_type, int64_t member_id, bool agree) override;
    void RecruitReqTeleport_OnResult(const PDWorldClientToClientSC& input) override;
    void RecruitRetTeleport_Request(uint8_t team_type, bool accept);

    // Recruiting and matching.
    const PDRecruitInfo& GetOwnerRecruit() const { return m_OwnerRecruit; }
    /// Null when the server has sent none.
    const MapRecruit* GetRecruitList(const TEAM_KEY& team_key) const;
    /// Where a team with that key goes; invalid when that isn't settled.
    uint16_t GetRecruitMapID(const TEAM_KEY& team_key) const;
    const TEAM_KEY& GetAutoMatcherTeamKey() const { return m_AutoMatcherTeamKey; }
    bool IsAutoMatch() const { return m_AutoMatcherTeamKey.IsValid(); }
    void QueryOwnerRecruit_Request();
    void OpenRecruit_Request(const RecruitAttrib& attrib);
    /// Asks for what is new since the last list, or by force for all.
    void QueryRecruitList_Request(const TEAM_KEY& team_key, bool is_force);
    void AskJoinRecruit_Request(uint64_t team_id);
    void AutoMatchRecruit_Request(const TEAM_KEY& team_key);
    void CancelAutoMatchRecruit_Request();
    void TeamMatchJoinCarnival_Request(int32_t carnival_id);
    void TeamMatchQuit_Request();

    // Invitations into a team, requests to form one together, and applications to the player's own.
    const std::vector<base::Shared<PDInviteInfo>>& GetInviteList() const { return m_InviteList; }
    const std::vector<base::Shared<PDInviteInfo>>& GetCombineList() const { return m_CombineList; }
    const std::vector<base::Shared<PDJoinInfo>>& GetJoinList() const { return m_JoinList; }
    /// Drops the invitations and applications, which were for another character.
    void OnOtherCharacter() {
        m_InviteList.clear();
        m_CombineList.clear();
        m_JoinList.clear();
    }
    // Null when there is none.
    base::Shared<PDInviteInfo> FindInvite(uint64_t team_id) const;
    base::Shared<PDInviteInfo> FindCombine(uint64_t char_guid, uint8_t team_type) const;
    base::Shared<PDJoinInfo> FindAskJoin(uint64_t char_guid) const;
    void DelInvite(int64_t team_id) override;
    void TeamInvite_Request(uint64_t target_guid, uint64_t team_id);
    void TeamCombine_Request(uint64_t target_guid, uint8_t team_type, const TEAM_KEY& team_key);
    /// Invites into the player's team, or without one asks to form it.
    void ComInvite_Request(uint64_t target_guid, uint8_t team_type, const TEAM_KEY& team_key);
    void TeamInviteReturn_Request(uint64_t team_id, bool accept);
    void TeamCombineReturn_Request(uint64_t char_guid, uint8_t team_type, bool accept, const TEAM_KEY& team_key);
    void TeamJoinReturn_Request(uint64_t char_guid, uint64_t team_id, bool accept);
    void InviteChat_Request(uint8_t team_type);

    // Whether the server accepts applications and invitations for the player.
    bool IsAutoJoin() const { return m_IsAutoJoin; }
    bool IsAutoInvite() const { return m_IsAutoInvite; }
    void SetAutoAccept_Request(uint8_t auto_type, bool is_auto_accept);
    void SetAutoJoin_Request(bool is_auto_accept) { SetAutoAccept_Request(PDAutoAccept::Join, is_auto_accept); }
    void SetAutoInvite_Request(bool is_auto_accept) { SetAutoAccept_Request(PDAutoAccept::Invite, is_auto_accept); }

private:
    void OnEenterSceneFirst();

    void TeamInfoResult_OnResult(const PDTeamInfoSC& input);
    void TeamAddMember_OnResult(const PDTeamAddMemberSC& input);
    void TeamNotice_OnResult(const PDTeamNoticeSC& input);
    void OnMemberLeft(uint8_t team_type, uint64_t char_guid);
    /// Forgets the team, and with the team of type 0 the notice by which it looked for members.
    void OnTeamEnd(uint8_t team_type);
    void TeamMemberFreshSceneID_OnResult(const PDTeamMemberFreshSceneID& input);
    void TeamMemberFreshLevel_OnResult(const PDTeamMemberFreshLevel& input);
    void TeamKeyUpdate_OnResult(const PDTeamMapUpdate& input);
    void TeamUpdateRealTimeInfo_OnResult(const PDTeamUpdateRealTimeInfo& input);
    MemberInfo* FindMember(uint8_t team_type, uint64_t char_guid);
    void OnNewMemberName(const MemberInfo& member);

    void RecruitListResult_OnResult(const PDRecruitListResult& input);

    void TeamInviteSC_OnResult(const PDTeamInviteSC& input);
    void TeamJoinSC_OnResult(const PDTeamJoinSC& input);
    void TeamApplyListResult_OnResult(const PDApplyListResult& input);
    void TeamApplyOpt_OnResult(const PDApplyOpt& input);
    void RemoveAskJoin(uint64_t char_guid);
    void AutoAcceptResult_OnResult(const PDAutoAcceptResult& input);

    std::array<TeamHelper, 2> m_TeamInfo;

    std::unordered_map<TEAM_KEY, MapRecruit> m_RecruitInfoList;
    PDRecruitInfo m_OwnerRecruit;
    TEAM_KEY m_AutoMatcherTeamKey; // what the player is being matched for

    std::vector<base::Shared<PDInviteInfo>> m_InviteList;
    std::vector<base::Shared<PDInviteInfo>> m_CombineList;
    std::vector<base::Shared<PDJoinInfo>> m_JoinList;
    bool m_IsAutoJoin = true;
    bool m_IsAutoInvite = true;
};

} // namespace ClientLogic
