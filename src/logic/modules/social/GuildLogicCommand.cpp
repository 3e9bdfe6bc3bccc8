/*
 * Applies the guild server's commands to the stored guild and tells the interface. One packet type
 * carries them all, with numbered arguments and a text whose meaning depends on Cmd. The number is
 * looked for in three steps: OnGuildCmd_OnResult handles the guild as a whole, its default case
 * hands on to OnMemberCmd, and that one's default to OnEventCmd, where an unknown command ends
 * without effect. The handlers share m_Data, and joining or losing the guild also changes the
 * position kept in the main player's details.
 */
#include "logic/modules/social/GuildLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/support/TimeAPI.h"

namespace ClientLogic {

// The commands of the guild server. What they say of an index that doesn't exist changes nothing, but is told.

void GuildLogic::OnGuildCmd_OnResult(const PDGuildCmd_Client& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    // Read ahead for every command, but it is a guild's id only for Created, Applied and Joined.
    // The other cases read argument 0 again in the form they need.
    const int64_t guild_id = input.GetArg_INT64(0);
    const std::string& text = input.StrArg.GetString();
    switch (input.Cmd) {
    case PDGuildCmd_Client::Created:
        OnCreated(guild_id, static_cast<uint16_t>(input.GetArg(1)), text);
        return graphics.OnGuildCreate(guild_id, text);
    case PDGuildCmd_Client::Applied:
        // The list has a fixed capacity of 20. Once it is full a further application isn't
        // recorded, though the interface still hears of it.
        if (m_RecentApplyList.GetSize() < m_RecentApplyList.GetMaxNum()) m_RecentApplyList.Add(guild_id);
        return graphics.OnGuildApplyJoinSuccess(guild_id, text);
    case PDGuildCmd_Client::Joined:
        // This message brings only the id and the name, so the full record is requested. Until it
        // arrives, the id and the position set here stand in for it. The applications are dropped
        // because the player now has a guild.
        GetGuildInfo_Request();
        m_Data.GuildID = guild_id;
        SetGuildPosition(4);
        m_RecentApplyList.CleanUp();
        return graphics.OnGuildJoinSuccess(guild_id, text);
    case PDGuildCmd_Client::Invited:
        return graphics.OnInviteMember(ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0)),
                                       ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(1)), text);

    case PDGuildCmd_Client::Material:
        m_Data.MaterialList[input.GetArg(0)] = input.GetArg(1);
        return graphics.OnUpdateMaterial(input.GetArg(0), input.GetArg(1));
    case PDGuildCmd_Client::BuildLevel:
        m_Data.ChangeBuildLevel(input.GetArg_BYTE(0), input.GetArg(1));
        return graphics.OnGuildBuildLevelUp(input.GetArg(0), input.GetArg(1));
    case PDGuildCmd_Client::Fighting:
        m_Data.TotalFighting = input.GetArg(0);
        return;
    case PDGuildCmd_Client::Renamed:
        m_Data.Banner = static_cast<uint16_t>(input.GetArg(0));
        m_Data.GuildName.SetString(text);
        return graphics.OnGuildNameChange();
    case PDGuildCmd_Client::Recruit:
        m_Data.RecruitData.PlayerLevel = static_cast<uint16_t>(input.GetArg(0));
        m_Data.RecruitData.PlayerFighting = input.GetArg(1);
        m_Data.RecruitData.RecruitType = input.GetArg_BYTE(2);
        m_Data.RecruitData.Bulletin.SetString(text);
        // The text has just been overwritten from the message, so it is masked again, as
        // OnGuildInfo does with the full record.
        return FilterText(m_Data.RecruitData.Bulletin);
    case PDGuildCmd_Client::RecruitReset:
        return m_Data.RecruitData.CleanUp();

    default:
        OnMemberCmd(input);
    }
}

void GuildLogic::OnMemberCmd(const PDGuildCmd_Client& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    const uint64_t char_guid = ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0));
    int32_t mb_idx;
    // Stays null for a player who isn't in the list, and mb_idx may be used only when a member was
    // found. The two resets concern the whole list and don't look at either.
    GUILD_MEMBER* member = m_Data.GetMember(char_guid, mb_idx);
    switch (input.Cmd) {
    case PDGuildCmd_Client::MemberKicked:
    case PDGuildCmd_Client::MemberLeft: {
        // Read before RemoveMember, after which the pointer must not be used: the member is taken
        // out of the list, or the whole guild is emptied. For an unknown player the notice carries
        // the position of a default GUILD_MEMBER.
        const uint8_t position = member ? member->Position : GUILD_MEMBER().Position;
        RemoveMember(char_guid);
        if (input.Cmd == PDGuildCmd_Client::MemberKicked)
            return graphics.OnGuildKickMember(char_guid, input.StrArg.GetString(), position);
        return graphics.OnGuildLeave(char_guid, input.StrArg.GetString(), position);
    }
    case PDGuildCmd_Client::MemberPosition: {
        if (!member) return;
        // The exchange stores the new position and keeps the old one for the notice: going from 4
        // to 1 leaves 1 in the member and 4 in old_position. UpdateOfficer comes after it because
        // it is given the member with the new position.
        const uint8_t old_position = std::exchange(member->Position, input.GetArg_BYTE(1));
        m_Data.UpdateOfficer(*member);
        return graphics.OnGuildChangePosition(*member, mb_idx, old_position);
    }
    case PDGuildCmd_Client::MemberScene:
        if (member) member->SceneID = input.GetArg(1);
        return;
    case PDGuildCmd_Client::MemberFighting:
        if (!member) return;
        member->Level = static_cast<uint16_t>(input.GetArg(1));
        member->Fighting = input.GetArg(2);
        return graphics.OnGuildMemberUpdate(char_guid);
    case PDGuildCmd_Client::MemberPoints:
        if (!member) return;
        // Argument 1 is an increase, not a new total, and goes to all three counters. With 10, a
        // member at 100 in total, 30 this week and 5 today moves to 110, 40 and 15.
        for (int32_t GUILD_MEMBER::*points :
             {&GUILD_MEMBER::TotalContribPoint, &GUILD_MEMBER::WeekContribPoint, &GUILD_MEMBER::DailyContribPoint})
            member->*points += input.GetArg(1);
        return graphics.OnGuildMemberUpdatePoint(char_guid);
    case PDGuildCmd_Client::WeekReset:
        // Only the weekly counter starts again; the total and the daily one keep their values.
        for (GUILD_MEMBER& each : m_Data.MemberList) each.WeekContribPoint = 0;
        return graphics.OnGuildWeekReset();
    case PDGuildCmd_Client::DailyReset:
        // The count of grabbed red packets runs by the day, so it is reset together with the daily
        // points.
        for (GUILD_MEMBER& each : m_Data.MemberList) {
            each.DailyContribPoint = 0;
            each.GrabRedPacketCount = 0;
        }
        return graphics.OnGuildDailyReset();

    default:
        OnEventCmd(input);
    }
}

/// Red packets, the quiz and calls to the members.
void GuildLogic::OnEventCmd(const PDGuildCmd_Client& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    // Arguments are signed, and the cast brings an index back into the unsigned range: -1 becomes
    // 65535. Only the red packet commands and SubjectNext use it.
    const uint16_t index = static_cast<uint16_t>(input.GetArg(0));
    switch (input.Cmd) {
    case PDGuildCmd_Client::RedPacketPublished:
        return graphics.OnGuildPublishPendRedPacketSuccess(index);
    case PDGuildCmd_Client::RedPacketGrabbed:
        // The server sends the count itself, so it replaces the old value instead of raising it.
        // If the player isn't in the list, only the notice goes out.
        if (GUILD_MEMBER* player = m_Data.GetMember(GetMainPlayer().GetCharGUID()))
            player->GrabRedPacketCount = static_cast<uint16_t>(input.GetArg(1));
        return graphics.OnGuildGrabRedPacketSuccess(index);
    case PDGuildCmd_Client::RedPacketEdited:
        return graphics.OnGuildEditRedPacketSuccess(index, static_cast<uint16_t>(input.GetArg(1)));

    case PDGuildCmd_Client::SubjectAnswered:
        // Num and Score are taken over as they come, so a repeated message doesn't count an answer
        // twice.
        m_Data.Subject.Num = static_cast<uint16_t>(input.GetArg(2));
        m_Data.Subject.Score = input.GetArg(3);
        return graphics.OnGuildSubjectAnswerSuceess(ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0)),
                                                    static_cast<uint16_t>(input.GetArg(1)), input.StrArg.GetString());
    case PDGuildCmd_Client::SubjectNext:
        return graphics.OnGuildSubjectUpdateSubject(index);
    case PDGuildCmd_Client::SubjectEnd:
        graphics.OnGuildSubjectEnd(); // which still shows the result
        return m_Data.Subject.OnReset();
    case PDGuildCmd_Client::SubjectBegin:
        // Reset before the notice, so that the interface starts from an empty quiz. SubjectEnd
        // does it the other way round.
        m_Data.Subject.OnReset();
        return graphics.OnGuildSubjectBegin();

    case PDGuildCmd_Client::JoinCarnival:
        return graphics.GuildNotifyJoinCarnival(input.GetArg(0));
    case PDGuildCmd_Client::DieHelp:
        // Nothing is stored for a call for help; its seven arguments go straight to the interface.
        return graphics.OnDieGuildHelp(ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0)), input.GetArg(1),
                                       static_cast<uint16_t>(input.GetArg(2)),
                                       ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(3)), input.GetArg_BYTE(4),
                                       input.GetArg_BYTE(5), input.GetArg(6));
    }
}

// The message holds only the id, banner and name, so the founder's member record is put together
// here from the main player's own data. Position 0 marks the founder, whereas a player who joins
// gets 4.
void GuildLogic::OnCreated(int64_t guild_id, uint16_t banner, const std::string& guild_name) {
    ClientMainPlayer& player = GetMainPlayer();
    const PlayerDetail& detail = player.GetPlayerDetail().Detail;
    GUILD_MEMBER founder;
    founder.Position = 0;
    founder.CharGUID = player.GetCharGUID();
    founder.JoinTime = TimeAPI::GetTime();
    founder.CharName.SetString(player.GetName());
    founder.SceneID = player.GetSceneID();
    founder.Level = player.GetLevel();
    founder.Role = player.GetRole();
    founder.Fighting = detail.BaseProp[PropertyType::FIGHTING];
    founder.LastLogoutTime = detail.ExtProp[PlayerPropertyType::LOGOUT_TIME_T];
    m_Data.OnCreate(guild_id, banner, guild_name, founder.CharGUID, founder);
    // The founder is the first member, so the guild's total takes in that fighting value as well.
    m_Data.TotalFighting += founder.Fighting;
}

// Writes to the main player's details, not to the member list. RemoveMember sets -1 when the guild
// is lost.
void GuildLogic::SetGuildPosition(int32_t position) {
    GetMainPlayer().GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::GUILD_POS] = position;
}

// When this is the main player, all guild data goes and not just one entry, so callers must not
// use pointers into the member list afterwards.
void GuildLogic::RemoveMember(uint64_t target_guid) {
    if (target_guid == GetMainPlayer().GetCharGUID()) {
        SetGuildPosition(-1);
        return DoCleanUp();
    }
    int32_t mb_idx;
    if (const GUILD_MEMBER* member = m_Data.GetMember(target_guid, mb_idx)) {
        // The officer entry is cleared first because member points into the list, and Remove takes
        // that place away. MemberNum drops only when somebody was found, so a second message about
        // the same player leaves it alone.
        m_Data.ClearOfficer(*member);
        m_Data.MemberList.Remove(mb_idx);
        --m_Data.MemberNum;
    }
    m_Data.MemberList.Shrink();
}

} // namespace ClientLogic
