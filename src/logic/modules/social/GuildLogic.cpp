/*
 * Keeps the main player's guild data in step with the server and sends the player's guild
 * requests. The first scene entry asks for the guild's record; the handlers registered here then
 * write what arrives into the members, above all m_Data, which the command and red packet handlers
 * change too. Text written by players is masked after it is stored, and member names are passed on
 * to BaseLogic. Creating, renaming and destroying a guild go through NPCLogic as NPC services,
 * while guild commands and the bulletin are packets sent directly.
 */
#include "logic/modules/social/GuildLogic.h"

#include "logic/config/StringChecker.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/session/LogicBox.h"
#include "logic/support/GameError.h"

namespace ClientLogic {

void GuildLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&GuildLogic::OnGuildInfo);
    RegisterPacketEvent(&GuildLogic::OnGuildCmd_OnResult);
    RegisterPacketEvent(&GuildLogic::OnGuildApplicantList);
    RegisterPacketEvent(&GuildLogic::OnGuildList);
    RegisterPacketEvent(&GuildLogic::OnNewMember);
    RegisterPacketEvent(&GuildLogic::OnMemberStatus);
    RegisterPacketEvent(&GuildLogic::OnChangeBulletinResult);
    RegisterPacketEvent(&GuildLogic::OnRecentApply);
    RegisterPacketEvent(&GuildLogic::OnGuildBox);
    RegisterPacketEvent(&GuildLogic::OnPendRedPacket_OnResult);
    RegisterPacketEvent(&GuildLogic::OnRedPacket_OnResult);
}

bool GuildLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &GuildLogic::OnEnterSceneFirst);
    return true;
}

void GuildLogic::OnEnterSceneFirst() {
    GetGuildInfo_Request();
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::GuildEnterScene, {});
}

// Flag 1 empties the data on the way in, just as OnLeaveScene does on the way out. With another
// flag the guild outlives the change of scene.
void GuildLogic::OnPreEnterScene(int flag) {
    if (flag == 1) CleanUp();
}

void GuildLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

void GuildLogic::CleanUp() {
    DoCleanUp();
    m_PlayerGuildBox.CleanUp();
}

// Spares the player's guild box, which CleanUp empties as well. RemoveMember calls this one when
// the player loses the guild, so the box outlasts the membership.
void GuildLogic::DoCleanUp() {
    m_Data.CleanUp();
    m_RecentApplyList.CleanUp();
    m_PDGuildApplicantList.CleanUp();
}

// Counted afresh on each call. Places in the list can be invalid, so validity is tested before the
// online state.
int32_t GuildLogic::GetOnlineMemberNum() const {
    return static_cast<int32_t>(std::ranges::count_if(
        m_Data.MemberList, [](const GUILD_MEMBER& member) { return member.IsValid() && member.IsOnline(); }));
}

// The caller keeps src; it is the copy that is moved into SendPacket.
void GuildLogic::GuildCmd_Request(const PDGuildCmd_WorldClient& src) {
    Request<PDGuildCmd_WorldClient> request;
    request->CopyFrom(src);
    SendPacket(std::move(request));
}

void GuildLogic::SendCommand(PDGuildCmd_WorldClient::Command cmd, std::initializer_list<int64_t> args,
                             const std::string& text) {
    Request<PDGuildCmd_WorldClient> request;
    request->Cmd = cmd;
    // Each argument is set at the current end of Args, which keeps their order: {7, 3} puts 7 at 0
    // and 3 at 1.
    for (const int64_t arg : args) request->Args.Set(request->Args.GetSize(), arg);
    request->StrArg.SetString(text);
    SendPacket(std::move(request));
}

void GuildLogic::GetGuildInfo_Request() { SendCommand(PDGuildCmd_WorldClient::GetInfo); }
void GuildLogic::AnswerSubject_Request(const std::string& answer_str) {
    SendCommand(PDGuildCmd_WorldClient::AnswerSubject, {}, answer_str);
}
void GuildLogic::NotifyJoinCarnival_Request(int32_t carnival_id) {
    SendCommand(PDGuildCmd_WorldClient::JoinCarnival, {carnival_id});
}
void GuildLogic::DieGuildHelpGoto_Request(int32_t info_index) {
    SendCommand(PDGuildCmd_WorldClient::DieHelpGoto, {info_index});
}

void GuildLogic::ChangeBulletin_Request(const std::string& bulletin) {
    Request<PDChangeBulletin> request;
    request->Bulletin.SetString(bulletin);
    SendPacket(std::move(request));
}

void GuildLogic::GuildCreate_Request(uint16_t banner, const std::string& guild_name) {
    // The limit counts bytes, not characters. Six characters of three bytes make 18 and pass,
    // seven make 21 and are refused.
    constexpr std::size_t maxBytes = 19;
    SendName(0, banner, guild_name, guild_name.size() <= maxBytes);
}
void GuildLogic::GuildNamgeChange_Request(uint16_t banner, const std::string& guild_name) {
    SendName(1, banner, guild_name, true);
}

// Creating and renaming use the same NPC service and differ only in CmdID: 0 creates, 1 renames.
// When isAllowed is false the name checker isn't asked and the error is reported at once.
void GuildLogic::SendName(uint8_t cmd_id, uint16_t banner, const std::string& guild_name, bool isAllowed) {
    if (!isAllowed || !StringChecker::Instance().Check(CHK_CHAR_NAME, guild_name))
        return GetGraphicInterface().OnServerError(ERR_GUILD_NAME_INVALID, "");
    PDNpcService command;
    command.ServiceType = NPC_SERVICE_CREATE_GUILD;
    command.CmdID = cmd_id;
    command.SetArg_Short(0, ValueHelper::USHORT_TO_SHORT(banner));
    command.CmdStrArg.SetString(guild_name);
    GetLogic<NPCLogic>().SendNpcServiceCmd(command);
}

void GuildLogic::GuildDestroy_Request() { GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_DESTROY_GUILD, 0, {}); }

// Changes the stored field itself, so it has to run again after every copy from a message, which
// overwrites the masked text.
void GuildLogic::FilterText(FixedString<uint8_t>& text) {
    std::string shown = text.GetString();
    StringChecker::Instance().CheckAndReplace(CHK_CHAT_CONT, shown);
    text.SetString(shown);
}

void GuildLogic::OnGuildInfo(const PDGuildInfo& input) {
    m_Data.CopyFrom(input.Data);
    FilterText(m_Data.Bulletin);
    FilterText(m_Data.RecruitData.Bulletin);
    // The names are registered before the interface is told, so they are already known when it
    // reacts. Invalid places carry no player and are skipped.
    BaseLogic& names = GetLogic<BaseLogic>();
    for (const GUILD_MEMBER& member : m_Data.MemberList)
        if (member.IsValid()) names.OnNewCharNameGUID(member.CharGUID, member.CharName.GetString());
    GetGraphicInterface().OnGuildInfo();
}

void GuildLogic::OnGuildApplicantList(const PDGuildApplicantList& input) {
    m_PDGuildApplicantList.CopyFrom(input);
    GetGraphicInterface().OnGuildRecvApplicantList();
}

// The list comes in pages. First only empties what was gathered, Further adds to it, and Last adds
// the rest and is the only one to tell the interface. Pages of 50 and 20 guilds after a First give
// one notice for 70.
void GuildLogic::OnGuildList(const PDGuildList& input) {
    std::vector<GuildListItem>& guilds = m_GuildList.ClientGuildList;
    const auto append = [&] { guilds.insert(guilds.end(), input.GuildList.begin(), input.GuildList.end()); };
    switch (input.NoticeType) {
    case PDGuildList::First:
        m_GuildList.CleanUp();
        return guilds.clear();
    case PDGuildList::Further:
        return append();
    case PDGuildList::Last:
        append();
        m_GuildList.CopyFrom(input);
        return GetGraphicInterface().OnGuildList();
    }
}

void GuildLogic::OnNewMember(const PDGuildNewMember& input) {
    if (!input.Data.IsValid()) return;
    const uint64_t char_guid = input.Data.CharGUID;
    const std::string name = input.Data.CharName.GetString();
    BaseLogic& names = GetLogic<BaseLogic>();
    // A player who is already in the list is overwritten in place, without OnAddMember or a
    // notice, so a repeated message doesn't add the member twice.
    if (GUILD_MEMBER* member = m_Data.GetMember(char_guid)) {
        if (!member->CharName.Compare(input.Data.CharName)) {
            // The old name must be withdrawn while the member still holds it; the CopyFrom below
            // replaces it.
            names.RemoveCharNameToCharGUID(char_guid, member->CharName.GetString());
            names.OnNewCharNameGUID(char_guid, name);
        }
        return member->CopyFrom(input.Data);
    }
    // A full list leaves the newcomer out; the others hear of it all the same.
    if (m_Data.MemberList.Add(input.Data) >= 0) m_Data.OnAddMember();
    names.OnNewCharNameGUID(char_guid, name);
    GetGraphicInterface().OnGuildNewMember(input.Data);
}

void GuildLogic::OnMemberStatus(const PDGuildMemberStatus& input) {
    GUILD_MEMBER* member = m_Data.GetMember(input.CharGUID);
    // A status for somebody who isn't in the list is dropped without a notice.
    if (!member) return;
    // Both values are stored before IsOnline is asked, so the notice follows the new status and
    // not the previous one.
    member->LastLogoutTime = input.LastLogoutTime;
    member->SceneID = input.SceneID;
    if (member->IsOnline())
        GetGraphicInterface().OnGuildMemberOnline(*member);
    else
        GetGraphicInterface().OnGuildMemberOffline(*member);
}

void GuildLogic::OnChangeBulletinResult(const PDChangeBulletinResult& input) {
    m_Data.Bulletin.CopyFrom(input.Bulletin);
    FilterText(m_Data.Bulletin);
    GetGraphicInterface().OnGuildChangeBulletin();
}

void GuildLogic::OnRecentApply(const PDGuildRecentApply& input) { m_RecentApplyList.CopyFrom(input.ApplyList); }

void GuildLogic::OnGuildBox(const PDPlayerGuild& input) { m_PlayerGuildBox.CopyFrom(input.GuildBox); }

} // namespace ClientLogic
