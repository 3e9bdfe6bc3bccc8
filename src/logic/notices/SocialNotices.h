/*
 * Carries chat, team, friend, mail and guild events to the presentation as virtual calls that do
 * nothing by default. Where a call names a person in its own arguments it uses a 64-bit guid,
 * sometimes with the name beside it so that no lookup is needed. Many team calls add a team_type,
 * which a listener should keep as part of its key. Calls without arguments, such as OnMailList and
 * OnGuildInfo, say just that something is new. No state is held here, so the order of events is up
 * to the caller.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

class GUILD_MEMBER;
class PDInviteInfo;
class PDJoinInfo;
class PendRedPacketInfo;
class RedPacketInfo;
class TEAM_KEY;
class TeamData;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: chat, teams, friends, mail and the guild.
class SocialNotices {
public:
    // Chat, client messages and script events
    virtual void OnRecvChatMessage(const PDChat& input) {}
    virtual void OnClientShowMessage(const PDClientShowMessage& input) {}
    virtual void OnClientScriptEvent(const PDClientScriptEvent& input) {}
    virtual void OnClientScriptEventEx(const PDClientScriptEventEx& input) {}
    virtual void OnGetWorldLevel(uint8_t level_id) {}
    // The new level comes before the old one: 5 and 4 mean a change from 4 to 5. Both are uint8_t,
    // so the compiler accepts them the wrong way round.
    virtual void OnWorldLevelUpdate(uint8_t new_level_id, uint8_t old_level_id, const std::string& char_name) {}
    virtual void FindPlayerBaseInfo(const PDWorldClientToClientSC& input) {}
    virtual void OnChatNofity(const PDChatNotify& input) {}
    virtual void OnRecruitReqTeleport(const PDWorldClientToClientSC& input) {}

    // Teams and recruiting
    virtual void TeamInfoUpdate(uint8_t team_type) {}
    virtual void OnUpdateTeamRealInfo(const PDTeamUpdateRealTimeInfo& input) {}
    // param is 64 bits wide; storing it in an int would not keep values above 2147483647.
    virtual void TeamNotice(uint8_t team_type, uint64_t char_guid, int result, int64_t param) {}
    virtual void OnEnterTeam(uint8_t team_type, uint64_t char_guid) {}
    virtual void OnDismissTeam(uint8_t team_type) {}
    // Takes the same argument as OnDismissTeam. Neither calls the other, so clean-up placed in one
    // does not run for the other.
    virtual void OnDismissTeamEnd(uint8_t team_type) {}
    virtual void OnLeaveTeam(uint8_t team_type, uint64_t char_guid) {}
    // The former team is passed in, so an override can read it from here and need not depend on
    // what the current team data holds by now.
    virtual void OnLeaveTeamEnd(const TeamData& old_team_data, uint8_t team_type, uint64_t char_guid) {}
    virtual void OnNewLeader(uint8_t team_type, uint64_t char_guid) {}
    virtual void TeamJoinUpdate() {}
    virtual void OnJoinTeam(const PDJoinInfo& input) {}
    virtual void TeamInviteSC(const PDInviteInfo& input) {}
    virtual void TeamInviteDelete() {}
    virtual void TeamMultiCopySceneList(const PDTeamMultiCopyListInfo& input) {}
    virtual void TeamFightMessage(const PDTeamFightMessage& input) {}
    virtual void OwnerRecruitUpdate() {}
    virtual void OwnerRecruitOpenSuccess(uint8_t team_type) {}
    virtual void OwnerRecruitEditSuccess(uint8_t team_type) {}
    virtual void RecruitAutoMatchingUpdate(const PDAutoMatcher& input) {}
    virtual void RecruitListUpdate(const TEAM_KEY& team_key) {}
    virtual void OnAutoAcceptUpdate(const PDAutoAcceptResult& input) {}
    virtual void OnTeamFollow(uint8_t team_type) {}
    virtual void OnTeamAgreeFollow(uint8_t team_type, uint64_t member_id, bool is_agree) {}

    // Friends
    virtual void OnFriendInfoList() {}
    virtual void OnFriendCharLogin(uint64_t char_guid) {}
    virtual void OnFriendCharLogout(uint64_t char_guid) {}
    virtual void OnFriendAddFriend(uint64_t char_guid) {}
    // The name comes with the guid, unlike in OnFriendAddFriend, so a text for the player can be
    // built without looking up an entry that may be gone. OnFriendDelBlack and OnFriendDelKill do
    // the same.
    virtual void OnFriendDelFriend(uint64_t char_guid, const std::string& name) {}
    virtual void OnFriendAddBlack(uint64_t char_guid) {}
    virtual void OnFriendDelBlack(uint64_t char_guid, const std::string& name) {}
    virtual void OnFriendAddKill(uint64_t char_guid) {}
    virtual void OnFriendDelKill(uint64_t char_guid, const std::string& name) {}
    // Unlike OnFriendAddFriend, this passes role, level, fighting and guild one by one, so a
    // listener can show them without a friend record. role and sex are both uint8_t, so take care
    // with their order.
    virtual void OnFriendByAddFriend(uint64_t add_char_guid, uint8_t role, uint8_t sex, uint16_t level, int fighting,
                                     int64_t guildID, const std::string& guildName, uint16_t campID) {}
    virtual void OnFriendBothFriend(uint64_t add_char_guid, uint64_t target_char_guid) {}
    virtual void FriendRandList(const PDRandFriendInfoListResult& src) {}

    // Mail
    virtual void OnMailNew(uint64_t mail_id) {}
    virtual void OnUpdateMailFlag(uint64_t mail_id) {}
    virtual void OnUpdateMailAttachent(uint64_t mail_id) {}
    // Gives the id alone, so whatever a view wants to say about the mail has to come from what it
    // kept.
    virtual void OnUpdateMailDelete(uint64_t mail_id) {}
    virtual void OnMailList() {}

    // Guild
    virtual void OnGuildCreate(int64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildList() {}
    virtual void OnGuildInfo() {}
    virtual void OnGuildApplyJoinSuccess(int64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildJoinSuccess(int64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildRecvApplicantList() {}
    virtual void OnGuildNewMember(const GUILD_MEMBER& member) {}
    virtual void OnUpdateMaterial(int type, int num) {}
    virtual void OnGuildKickMember(uint64_t target_guid, const std::string& target_name, uint8_t position) {}
    virtual void OnGuildLeave(uint64_t target_guid, const std::string& target_name, uint8_t position) {}
    // The former position is an argument of its own because there is one member record here, not a
    // new and old pair.
    virtual void OnGuildChangePosition(const GUILD_MEMBER& member, int mb_idx, uint8_t old_position) {}
    virtual void OnGuildMemberOnline(const GUILD_MEMBER& member) {}
    virtual void OnGuildMemberOffline(const GUILD_MEMBER& member) {}
    virtual void OnGuildChangeBulletin() {}
    virtual void OnGuildNameChange() {}
    virtual void OnGuildMemberUpdate(uint64_t member_guid) {}
    virtual void OnGuildMemberUpdatePoint(uint64_t member_guid) {}
    virtual void OnGuildWeekReset() {}
    virtual void OnGuildDailyReset() {}
    // guild_id is uint64_t here but int64_t in OnGuildCreate and OnGuildJoinSuccess. An override
    // must repeat the exact type, and comparing the two converts the signed one: -1 becomes
    // 18446744073709551615.
    virtual void OnInviteMember(uint64_t char_guid, uint64_t guild_id, const std::string& guild_name) {}
    virtual void OnGuildBuildLevelUp(int build_type, int new_build_level) {}
    virtual void OnGuildSkillPropLevelUp(int group_id, int new_level) {}
    virtual void OnGuildPendRedPacketUpdate(uint16_t index, const PendRedPacketInfo& new_info,
                                            const PendRedPacketInfo& old_info) {}
    virtual void OnGuildRedPacketUpdate(uint16_t index, const RedPacketInfo& new_info, const RedPacketInfo& old_info) {}
    virtual void OnGuildPublishPendRedPacketSuccess(uint16_t index) {}
    virtual void OnGuildGrabRedPacketSuccess(uint16_t index) {}
    virtual void OnGuildEditRedPacketSuccess(uint16_t index, uint16_t new_num) {}
    virtual void OnGuildSubjectAnswerSuceess(uint64_t char_guid, uint16_t subject_id, const std::string& answer_str) {}
    virtual void OnGuildSubjectUpdateSubject(uint16_t subject_id) {}
    virtual void OnGuildSubjectBegin() {}
    virtual void OnGuildSubjectEnd() {}
    virtual void GuildNotifyJoinCarnival(int carnival_id) {}
    // char_guid and attacker are both uint64_t, and role_type and param both uint8_t, so the
    // compiler does not notice if an override names them in the wrong order.
    virtual void OnDieGuildHelp(uint64_t char_guid, int info_index, uint16_t map_id, uint64_t attacker,
                                uint8_t role_type, uint8_t param, int tran_id) {}

protected:
    ~SocialNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
