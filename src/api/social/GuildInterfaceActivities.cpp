/*
 * Adds to the same script module as the guild bindings: levels of buildings and skills, red
 * packets, the quiz and calls for help. Red packets are reached by place: the two list functions
 * give scripts the places of the packets that fit, and the functions for details and shares take
 * such a place back. A place holds only as long as the list behind it stays as it is, and pending
 * packets are numbered apart from the others.
 */
#include "api/social/SocialFacades.h"
#include "logic/modules/activities/CarnivalLogic.h"
#include "logic/modules/activities/RankLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/social/GuildLogic.h"

// The guild's buildings and skills, its red packets, its quiz, and the calls that go to all members.

namespace LuaInterfaces::Facade {

namespace {

/// 0 for a building that there isn't.
uint16_t GetGuildBuildLevel(uint16_t buildType) {
    return buildType < Guild().BuildList.GetMaxNum() ? Guild().BuildList[buildType].Level : 0;
}

void GetGuildBuildData(uint16_t buildType, uint16_t buildLevel, LuaTable& table) {
    const RowPtr row = Config().GetGuildBuild(buildType, buildLevel);
    // A building and level without a row leave the table as it was.
    if (!row) return;
    table.Push("BuildName", row->GetString("BuildName"));
    for (const char* column :
         {"BuildLevel", "MemberNum", "SkillNum", "MoneyNum", "AllianceNum", "Welfare", "ConsumeMoney", "BuildLevelUp"})
        table.Push(column, row->GetInt(column, 0));
}

int32_t GetGuildSkillLevel(int32_t groupID) {
    // as_const picks the reading operator[], so asking for a level can't change the list. A level
    // equal to INVALID_ID is told as 0.
    const uint16_t level = std::as_const(Guilds().GetPlayerGuildBox()).PropLevelList[groupID];
    return level == INVALID_ID ? 0 : level;
}

/// A table {Index = place} for each packet that fits.
template<class Packet, class Fits>
void AppendPlaces(LuaTable& table, const CustomArray<Packet>& packets, Fits fits) {
    // The places are those in the full list, not in the outcome: when the second and fourth of
    // four packets fit, scripts get 1 and 3.
    for (int32_t i = 0; i < packets.GetSize(); ++i)
        if (fits(packets[i])) AppendTable(table).Push("Index", i);
}

/// Null beyond the list.
template<class Packet>
const Packet* PacketAt(const CustomArray<Packet>& packets, int32_t index) {
    // Both ends are tested because the index comes from scripts and is signed here.
    return index >= 0 && index < packets.GetSize() ? &packets[index] : nullptr;
}

template<class Packet>
void PushPacket(const Packet& packet, LuaTable& table) {
    table.Push("CharGUID", packet.CharGUID);
    table.Push("Timeout", packet.Timeout);
    table.Push("Num", packet.Num);
    table.Push("Price", packet.Price);
}

bool IsUsedUp(const RedPacketInfo& packet) {
    // Used up when as many have drawn as Num allows, or when the shares add up to Price. With Num
    // 5 and Price 100, shares of 60 and 40 are enough, though just two have drawn. The sum is kept
    // in 64 bits so that large shares don't overflow it.
    uint64_t taken = 0;
    for (const RedPacketMemberInfo& share : packet.MemberList) taken += share.Price;
    return packet.MemberList.GetSize() >= packet.Num || taken >= packet.Price;
}

void GetRedPacketDetail(bool is_pend, int32_t array_index, LuaTable& table) {
    if (is_pend) {
        const PendRedPacketInfo* packet = PacketAt(Guild().PendRedPacketList, array_index);
        if (!packet) return;
        PushPacket(*packet, table);
        table.Push("PendType", packet->PendType);
    } else if (const RedPacketInfo* packet = PacketAt(Guild().RedPacketList, array_index)) {
        PushPacket(*packet, table);
        table.Push("PacketName", packet->PacketName.GetString());
        // IsGet tells that nothing is left in the packet, not that this player has drawn from it.
        table.Push("IsGet", IsUsedUp(*packet));
    }
}

void GetGrabRedPacketMemberList(uint16_t array_index, LuaTable& table) {
    const RedPacketInfo* packet = PacketAt(Guild().RedPacketList, array_index);
    if (!packet) return;
    for (const RedPacketMemberInfo& share : packet->MemberList) {
        LuaTable entry = AppendTable(table);
        entry.Push("CharGUID", share.CharGUID);
        entry.Push("Price", share.Price);
    }
}

} // namespace

void BindGuildActivities(script::State& state) {
    script::Module facade = state.GetModule("LuaInterfaces.GuildInterface");
    // Without a level GetGuildBuildData takes the present one; for a building that there isn't,
    // that means asking for level 0.
    facade.Function("GetGuildBuildLevel", &GetGuildBuildLevel)
        .Function("GetGuildBuildData", &GetGuildBuildData,
                  [](uint16_t type, LuaTable& table) { GetGuildBuildData(type, GetGuildBuildLevel(type), table); })
        .Function("GetGuildBuildConfig",
                  [](uint16_t type, uint16_t level) { return Config().GetGuildBuild(type, level); })
        .Function("GUILDBUILDDATA2Lua", [](const GUILD_BUILD_DATA*, LuaTable&) {}) // the table has nothing of it
        .Function("GuildBuildLevelUp",
                  [](uint16_t /*buildType*/) { GuildCommand(PDGuildCmd_WorldClient::LevelUpBuild); })
        .Function("GetGuildSkillLevel", &GetGuildSkillLevel)
        .Function("GuildSkillLevelUp", [](int groupID) { NpcService(NPC_SERVICE_CMD_GUILD, 0, {groupID}); })
        .Function("GetMaterialData", [](uint8_t material_type) { return Guild().GetMaterialData(material_type); });

    facade
        .Function("GetPendRedPacketList",
                  [](LuaTable& table) {
                      // A player is shown just the pending packets that carry their own id.
                      AppendPlaces(table, Guild().PendRedPacketList,
                                   [](const auto& packet) { return packet.CharGUID == LogicPlayer().GetCharGUID(); });
                  })
        .Function("GetRedPacketList",
                  [](LuaTable& table) {
                      // The time is read once and captured, so all packets are judged by the same
                      // moment. A packet whose Timeout equals it is already left out.
                      AppendPlaces(table, Guild().RedPacketList, [now = TimeAPI::GetTime()](const auto& packet) {
                          return packet.IsValid() && now < packet.Timeout;
                      });
                  })
        .Function("GetRedPacketDetail", &GetRedPacketDetail)
        .Function("GetGrabRedPacketMemberList", &GetGrabRedPacketMemberList)
        .Function("PublishPendRedPacket_Request",
                  [](uint16_t index, uint16_t new_num) { Guilds().PublishPendRedPacket_Request(index, new_num); })
        .Function("GrabPendRedPacket", [](uint16_t index) { Guilds().GrabPendRedPacket_Request(index); });

    // Number and score come from the guild's data, but the reward flag is the first one in
    // CarnivalLogic's GuildSubjectInfo.
    facade
        .Function("AnswerSubject_Request",
                  [](const std::string& answer_id) { Guilds().AnswerSubject_Request(answer_id); })
        .Function("AnswerSuccessNum", [] { return Guild().Subject.Num; })
        .Function("AnswerSuccessScore", [] { return static_cast<int32_t>(Guild().Subject.Score); })
        .Function("IsGetReward",
                  [] { return LogicModule<CarnivalLogic>().GetFestivalBox().GuildSubjectInfo.FlagList[0]; })
        .Function("GetRankGuildSubjectReward_OnRequest",
                  [] { LogicModule<RankLogic>().GetRankGuildSubjectReward_OnRequest(); });

    facade
        .Function("DieGuildHelp_Request",
                  [](uint64_t attacker, uint8_t role_type, uint8_t param) {
                      LogicModule<BaseLogic>().DieGuildHelp_Request(attacker, role_type, param);
                  })
        .Function("DieGuildHelpGoto_Request", [](int indexID) { Guilds().DieGuildHelpGoto_Request(indexID); })
        .Function("NotifyJoinCarnival_Request",
                  [](int carnival_id) { Guilds().NotifyJoinCarnival_Request(carnival_id); });
}

} // namespace LuaInterfaces::Facade
