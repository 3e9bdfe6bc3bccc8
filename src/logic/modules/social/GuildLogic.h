#pragma once

#include "logic/protocol/social/GuildMessages.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"

#include <initializer_list>
#include <string>

namespace ClientLogic {

class SocialNotices;

/// The main player's guild, and the guilds to choose from. Requests only ask; what is kept here changes when the server
/// answers. The record of the guild is always there: without a guild it is an invalid one.
class GuildLogic : public ClientLogicBase, public IGuildLogic {
public:
    static constexpr int GetLogicType() { return 21; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnPreEnterScene(int flag) override;
    void OnLeaveScene(int flag) override;
    /// The list of guilds stays.
    void CleanUp();
    /// Whose server or camp may have other guilds.
    void OnOtherCharacter() { m_GuildList = {}; }

    const DGuild& GetGuild() const { return m_Data; }
    int32_t GetOnlineMemberNum() const;
    const PDGuildApplicantList& GetGuildApplicantList() const { return m_PDGuildApplicantList; }
    /// Its ClientGuildList holds the guilds of all pages.
    const PDGuildList& GetGuildList() const { return m_GuildList; }
    /// The ids of the guilds that the player has applied to.
    const CustomArrayValue<int64_t, 20>& GetRecentApplyList() const { return m_RecentApplyList; }
    DBPlayerGuildBox& GetPlayerGuildBox() override { return m_PlayerGuildBox; }

    /// Sends a copy of any command.
    void GuildCmd_Request(const PDGuildCmd_WorldClient& src);
    void GetGuildInfo_Request();
    void AnswerSubject_Request(const std::string& answer_str);
    void NotifyJoinCarnival_Request(int32_t carnival_id);
    /// Goes to a member who has called for help.
    void DieGuildHelpGoto_Request(int32_t info_index);
    void ChangeBulletin_Request(const std::string& bulletin);

    // A name that isn't allowed is reported as a server's error, and nothing is sent.
    void GuildCreate_Request(uint16_t banner, const std::string& guild_name);
    void GuildNamgeChange_Request(uint16_t banner, const std::string& guild_name);
    void GuildDestroy_Request();

    // Red packets, by their place in the guild's lists.
    void PublishPendRedPacket_Request(uint16_t index, uint16_t new_num);
    void GrabPendRedPacket_Request(uint16_t index);

private:
    void OnEnterSceneFirst();
    void DoCleanUp();
    void SendCommand(PDGuildCmd_WorldClient::Command cmd, std::initializer_list<int64_t> args = {},
                     const std::string& text = "");
    void SendName(uint8_t cmd_id, uint16_t banner, const std::string& guild_name, bool isAllowed);

    /// Masks what players may not write.
    static void FilterText(FixedString<uint8_t>& text);

    void OnGuildInfo(const PDGuildInfo& input);
    void OnGuildApplicantList(const PDGuildApplicantList& input);
    void OnGuildList(const PDGuildList& input);
    void OnNewMember(const PDGuildNewMember& input);
    void OnMemberStatus(const PDGuildMemberStatus& input);
    void OnChangeBulletinResult(const PDChangeBulletinResult& input);
    void OnRecentApply(const PDGuildRecentApply& input);
    void OnGuildBox(const PDPlayerGuild& input);

    // in the order in which a command's number is looked for
    void OnGuildCmd_OnResult(const PDGuildCmd_Client& input);
    void OnMemberCmd(const PDGuildCmd_Client& input);
    void OnEventCmd(const PDGuildCmd_Client& input);
    void OnCreated(int64_t guild_id, uint16_t banner, const std::string& guild_name);
    /// The player loses the guild with its own membership.
    void RemoveMember(uint64_t target_guid);
    void SetGuildPosition(int32_t position);

    void OnPendRedPacket_OnResult(const PDGuildCmdPendRedPacketSC& input);
    void OnRedPacket_OnResult(const PDGuildCmdRedPacketSC& input);
    template<class Message, class RedPacket>
    void UpdateRedPacket(CustomArray<RedPacket>& list, const Message& input,
                         void (SocialNotices::*notification)(uint16_t, const RedPacket&, const RedPacket&));

    DGuild m_Data;
    CustomArrayValue<int64_t, 20> m_RecentApplyList;
    PDGuildApplicantList m_PDGuildApplicantList;
    PDGuildList m_GuildList;
    DBPlayerGuildBox m_PlayerGuildBox;
};

} // namespace ClientLogic
