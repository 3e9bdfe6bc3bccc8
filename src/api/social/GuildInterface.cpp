/*
 * Serves scripts with guild data as tables and turns their wishes into guild commands. Data is
 * read from GuildLogic at the moment of the call and copied field by field by the functions ending
 * in 2Lua, which nest the recruiting terms as a table of their own. Many changes run through
 * GuildCommand, which packs a command, its numbers and a text into one request; others call
 * GuildLogic directly. Looking up a guild or member that isn't there leaves the script's table
 * untouched. Rights are answered from the configuration by CheckGuildAuth, apart from the sending.
 */
#include "api/social/SocialFacades.h"
#include "logic/modules/social/GuildLogic.h"
#include "presentation/stages/StageManager.h"

// The player's guild and its members, the guilds to choose from, and what officers may do. Commands go out unchecked.

namespace LuaInterfaces::Facade {

// Kept outside the unnamed namespace, like GuildCommand, because the bindings for guild activities
// use it too.
GuildLogic& Guilds() { return LogicModule<GuildLogic>(); }
const DGuild& Guild() { return Guilds().GetGuild(); }

namespace {

using enum PDGuildCmd_WorldClient::Command;

void GuildRecruitData2Lua(const GUILD_RECRUIT_DATA& recruit, LuaTable& table) {
    table.Push("Bulletin", recruit.Bulletin.GetString());
    table.Push("PlayerFighting", recruit.PlayerFighting);
    table.Push("PlayerLevel", recruit.PlayerLevel);
    table.Push("RecruitType", recruit.RecruitType);
}

// The members aren't included; scripts fetch them through GetGuildMemberList.
void DGuild2Lua(const DGuild& guild, LuaTable& table) {
    table.Push("Banner", guild.Banner);
    table.Push("CreateTime", guild.CreateTime);
    table.Push("GuildID", guild.GuildID);
    table.Push("GuildName", guild.GuildName.GetString());
    table.Push("Leader", guild.Leader);
    table.Push("Manager0", guild.Manager0);
    table.Push("Manager1", guild.Manager1);
    table.Push("Manager2", guild.Manager2);
    table.Push("MemberNum", guild.MemberNum);
    table.Push("TotalFighting", guild.TotalFighting);
    table.Push("Bulletin", guild.Bulletin.GetString());
    LuaTable recruit = table.AddTable("RecruitData");
    GuildRecruitData2Lua(guild.RecruitData, recruit);
}

void GuildMember2Lua(const GUILD_MEMBER& member, LuaTable& table) {
    table.Push("ActivePoint", member.ActivePoint);
    table.Push("CharGUID", member.CharGUID);
    table.Push("CharName", member.CharName.GetString());
    table.Push("Fighting", member.Fighting);
    table.Push("JoinTime", member.JoinTime);
    table.Push("LastLogoutTime", member.LastLogoutTime);
    table.Push("Level", member.Level);
    table.Push("LoginTime", member.LoginTime);
    table.Push("Position", member.Position);
    table.Push("Role", member.Role);
    table.Push("Branch", member.Branch);
    table.Push("Sex", member.Sex);
    table.Push("SceneID", member.SceneID);
    table.Push("SocketID", member.SocketID);
    table.Push("TotalContribPoint", member.TotalContribPoint);
    table.Push("WeekContribPoint", member.WeekContribPoint);
    table.Push("IsOnline", member.IsOnline());
    table.Push("LastWeekContribPoint", member.DailyContribPoint); // scripts know it under both names
    table.Push("GrabRedPacketCount", member.GrabRedPacketCount);
    table.Push("DailyContribPoint", member.DailyContribPoint);
}

void MemberList2Lua(const decltype(DGuild::MemberList)& members, LuaTable& table) {
    PushTables(table, members, GuildMember2Lua);
}

void GuildListItem2Lua(const GuildListItem& guild, LuaTable& table) {
    table.Push("GuildID", guild.GuildID);
    table.Push("GuildLevel", guild.GuildLevel);
    table.Push("GuildName", guild.GuildName.GetString());
    table.Push("LeaderName", guild.LeaderName.GetString());
    table.Push("MemberNum", guild.MemberNum);
    // The key is TotalFightling here but TotalFighting in DGuild2Lua, so a script can't read both
    // kinds of table with one key.
    table.Push("TotalFightling", guild.TotalFightling);
    table.Push("Banner", guild.Banner);
    table.Push("LivenessPoint", guild.LivenessPoint);
    table.Push("LeaderGUID", guild.LeaderGUID);
    table.Push("CampID", guild.CampID);
    LuaTable recruit = table.AddTable("RecruitData");
    GuildRecruitData2Lua(guild.RecruitData, recruit);
}

void GuildList2Lua(const PDGuildList& list, LuaTable& table) {
    PushTables(table, list.ClientGuildList, GuildListItem2Lua);
}

void GetGuildInfo(int64_t guildID, LuaTable& table) {
    const auto& guilds = Guilds().GetGuildList().ClientGuildList;
    // Searches the list of guilds to choose from, which needn't hold the guild asked for;
    // RequestGuildList asks for that list.
    const auto found = std::ranges::find(guilds, guildID, &GuildListItem::GuildID);
    if (found != guilds.end()) GuildListItem2Lua(*found, table);
}

int RequestGuildList(int16_t camp_id) {
    // Sends the tick of the list at hand along with the camp. The cast keeps the lower 32 bits as
    // a signed number, which is then widened: 3000000000 travels as -1294967296.
    GuildCommand(GetList, {static_cast<int32_t>(Guilds().GetGuildList().LastGetTick), camp_id});
    return 0;
}

void RequestGuildInvite(int64_t InviteGuild, int64_t InviteCharGuild, bool isAgree) {
    // The answer comes first in the request though last among the parameters: agreeing to an
    // invitation from player 9 to guild 7 sends 1, 7, 9.
    GuildCommand(AnswerInvite, {isAgree, InviteGuild, InviteCharGuild});
}

void GuildApplicantInfo2Lua(const GuildApplicantInfo& applicant, LuaTable& table) {
    table.Push("ApplyTime", applicant.ApplyTime);
    table.Push("CharGUID", applicant.CharGUID);
    table.Push("CharName", applicant.CharName.GetString());
    table.Push("Level", applicant.Level);
    table.Push("Role", applicant.Role);
    table.Push("Fighting", applicant.Fighting);
    table.Push("Sex", applicant.Sex);
}

void PDGuildApplicantList2Lua(const PDGuildApplicantList& applicants, LuaTable& table) {
    PushTables(table, applicants.List, GuildApplicantInfo2Lua);
}

/// About a character or a guild, whose id travels signed.
template<uint8_t Command>
void CommandFor(int64_t id) {
    // With the command as a template argument, the function can be registered by address for
    // ApplyJoin, Invite, Agree, Reject and Kick without a lambda for each.
    GuildCommand(Command, {id});
}

void AgreAllPlayerJoinGuild() {
    // Sends a separate Agree for each applicant known at the time, so three applicants make three
    // requests, whereas RejectAll is a single one. An empty list sends nothing.
    for (const GuildApplicantInfo& applicant : Guilds().GetGuildApplicantList().List)
        CommandFor<Agree>(static_cast<int64_t>(applicant.CharGUID));
}

void SendRecruit(uint8_t recruitType, uint16_t level, int32_t fighting, std::string_view bulletin) {
    // The terms go out as a whole, so a caller who changes one part must fill in the rest from the
    // guild's present data, or it would be overwritten.
    GuildCommand(SetRecruit, {recruitType, static_cast<int16_t>(level), fighting}, bulletin);
}

/// Appointing and dismissing somebody depend on that member's position alone.
bool CheckGuildAuth(uint8_t position, std::string_view auth_type, std::optional<uint8_t> targetPosition) {
    const RowPtr powers = Config().GetRow("GuildPower", position);
    if (!powers) return false;
    // The value 255 counts as no target, the same as leaving it out. Then, and for other rights,
    // the column named by auth_type decides, and a missing one means no. With position 2, Appoint
    // and target 3, that column isn't read; what counts is whether row 2 lists 3 in
    // PowerPositionSet.
    if (targetPosition.value_or(255) == 255 || (auth_type != "Appoint" && auth_type != "LeaveMember"))
        return powers->GetBool(auth_type, false);
    return powers->GetSubDBCByValue("PowerPositionSet", int32_t{*targetPosition}) != nullptr;
}

} // namespace

void GuildCommand(uint8_t command, std::initializer_list<int64_t> args, std::string_view text) {
    PDGuildCmd_WorldClient request;
    request.Cmd = command;
    // Writing at the present size appends, so three numbers land at 0, 1 and 2 in the order of the
    // call, and that order is part of what a command means. RejectAll and Leave pass none.
    for (const int64_t arg : args) request.Args.Set(request.Args.GetSize(), arg);
    request.StrArg.SetString(text);
    Guilds().GuildCmd_Request(request);
}

void BindGuildInterface(script::State& state) {
    script::Module facade = state.GetModule("LuaInterfaces.GuildInterface");
    // GetGuildID cuts the id to 32 bits; GetGuildIDForLong gives it whole, which matters beyond
    // 2147483647. The recruiting terms are registered under two names that lead to the same
    // function.
    facade.Function("HaveGuild", [] { return Guild().IsValid(); })
        .Function("GetGuildID", [] { return static_cast<int32_t>(Guild().GuildID); })
        .Function("GetGuildIDForLong", [] { return Guild().GuildID; })
        .Function("GetGuildLeaderID", [] { return Guild().Leader; })
        .Function("GetGuildDetailInfo", [](LuaTable& table) { DGuild2Lua(Guild(), table); })
        .Function("DGuild2Lua", &DGuild2Lua)
        .Function("GUILDRECRUITDATA2Lua", &GuildRecruitData2Lua)
        .Function("GuildRecruitData2Lua", &GuildRecruitData2Lua)
        .Function("GetGuildMemberList", [](LuaTable& table) { MemberList2Lua(Guild().MemberList, table); })
        .Function("MemberList2Lua", &MemberList2Lua)
        .Function("GetMemberByGUID",
                  [](uint64_t guid, LuaTable& table) {
                      if (const GUILD_MEMBER* member = Guild().GetMember(guid)) GuildMember2Lua(*member, table);
                  })
        .Function("GuildMember2Lua", &GuildMember2Lua)
        .Function("GetOnlineMemberNum", [] { return Guilds().GetOnlineMemberNum(); });

    facade.Function("RequestGuildList", &RequestGuildList)
        .Function("GetGuildList", [](LuaTable& table) { GuildList2Lua(Guilds().GetGuildList(), table); })
        .Function("GuildList2Lua", &GuildList2Lua)
        .Function("GuildListItem2Lua", &GuildListItem2Lua)
        .Function("GetGuildInfo", &GetGuildInfo)
        .Function("RequestCreateGuild",
                  [](uint16_t banner, const std::string& name) { Guilds().GuildCreate_Request(banner, name); })
        .Function("RequestChangeName",
                  [](uint16_t banner, const std::string& name) { Guilds().GuildNamgeChange_Request(banner, name); })
        .Function("RequestJoinGuild", &CommandFor<ApplyJoin>)
        .Function("InviteTargetGuild", &CommandFor<Invite>)
        .Function("RequestGuildInvite", &RequestGuildInvite)
        .Function("AgreeGuildInvite", [](int64_t guild, int64_t inviter) { RequestGuildInvite(guild, inviter, true); })
        .Function("DeclineGuildInvite",
                  [](int64_t guild, int64_t inviter) { RequestGuildInvite(guild, inviter, false); });

    facade
        .Function("GetGuildApplicantList",
                  [](LuaTable& table) { PDGuildApplicantList2Lua(Guilds().GetGuildApplicantList(), table); })
        .Function("PDGuildApplicantList2Lua", &PDGuildApplicantList2Lua)
        .Function("GuildApplicantInfo2Lua", &GuildApplicantInfo2Lua)
        .Function("AgreeOnePlayerJoinGuild", &CommandFor<Agree>)
        .Function("AgreAllPlayerJoinGuild", &AgreAllPlayerJoinGuild)
        .Function("RejectOnePlayerJoinGuild", &CommandFor<Reject>)
        .Function("RejectAllPlayerJoinGuild", [] { GuildCommand(RejectAll); });

    facade
        .Function("SetGuildRecruit",
                  [](uint8_t recruitType, int32_t fighting, uint16_t level) {
                      // Scripts give fighting before level, SendRecruit takes level first; both
                      // are numbers, so the compiler wouldn't notice a swap. The present bulletin
                      // is sent along to keep it.
                      SendRecruit(recruitType, level, fighting, Guild().RecruitData.Bulletin.GetString());
                  })
        .Function("SetGuildRecruitBulletin",
                  [](std::string_view bulletin) {
                      // Type, level and fighting are repeated from the present terms so that only
                      // the bulletin changes.
                      const GUILD_RECRUIT_DATA& present = Guild().RecruitData;
                      SendRecruit(present.RecruitType, present.PlayerLevel, present.PlayerFighting, bulletin);
                  })
        .Function("ChangeGuildBulletin", [](const std::string& bulletin) { Guilds().ChangeBulletin_Request(bulletin); })
        .Function("ChangeGuildPosition",
                  [](int64_t GUID, int position) {
                      GuildCommand(ChangePosition, {GUID, position});
                  })
        .Function("RemoveGuildPlayer", &CommandFor<Kick>)
        .Function("QuitGuild", [] { GuildCommand(Leave); })
        .Function("RequestBossLevelGuild", [] { Guilds().GuildDestroy_Request(); })
        .Function("CheckGuildAuth", &CheckGuildAuth)
        .Function("SetGuildPositionName", [](int idx, std::string name) {
            // This name goes to the stage manager and isn't sent as a guild command. The text is
            // taken by value, so it can be moved on without another copy.
            Client::StageManager::Instance().SetGuildPositionName(idx, std::move(name));
        });
}

} // namespace LuaInterfaces::Facade
