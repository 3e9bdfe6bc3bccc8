/*
 * Opens the social record types to scripts and then binds the social interfaces, all on the one
 * script state it is given. The records come first, as the functions bound afterwards take and
 * return them.
 */
#include "api/Register.h"
#include "api/logic/Records.h"
#include "api/social/SocialFacades.h"
#include "logic/protocol/social/FriendMessages.h"
#include "logic/protocol/social/GuildMessages.h"
#include "logic/protocol/social/RecruitMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "logic/records/activities/VipRecords.h"
#include "logic/records/social/MailRecords.h"

void RegisterSocialFacades(script::State& state) {
    using namespace LuaInterfaces::Facade;
    Records records(state);
    records.Open<TEAM_KEY>()
        .Function("GetTeamCreateType", &TEAM_KEY::GetTeamCreateType)
        .Function("GetValue", &TEAM_KEY::GetValue);
    records.Open<MemberRealInfo>()
        .Function("GetRealHP", &MemberRealInfo::GetRealHP)
        .Function("GetRealMaxHP", &MemberRealInfo::GetRealMaxHP)
        .Function("GetHPPct", &MemberRealInfo::GetHPPct);
    records.Open<MemberInfo>();
    records.Open<PDRecruitInfo>();
    records.Open<PDInviteInfo>();
    records.Open<PDJoinInfo>();
    records.Open<DGuild>();
    records.Open<PDGuildList>();
    records.Open<PDGuildApplicantList>();
    records.Open<PDRandFriendInfoListResult>();
    // Scripts hand this record and MonthCardInfo back as arguments, to DMailInfo2Lua and
    // MonthCardInfo2Lua.
    records.Open<DMailInfo>();
    records.Open<MonthCardInfo>();

    BindChatInterface(state);
    BindChatVoice(state);
    BindTeamInterface(state);
    // Adds to the LuaInterfaces.TeamInterface module that the call before it fills, so both share
    // one set of function names.
    BindTeamRecruiting(state);
    BindGuildInterface(state);
    BindGuildActivities(state);
    BindFriendInterface(state);
    BindMailInterface(state);
    BindRechargeInterface(state);
}
