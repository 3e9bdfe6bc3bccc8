#include "logic/modules/social/GuildLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/session/LogicClient.h"

#include <benchmark/benchmark.h>

using namespace ClientLogic;

namespace {

/// The body of the message for a full guild: 200 members with names, and as many red packets as one message has room
/// for beside them.
std::vector<uint8_t> FullGuild(int redPackets) {
    PDGuildInfo info;
    info.Data.GuildID = 9;
    for (uint64_t guid = 1; guid <= 200; ++guid) {
        GUILD_MEMBER member;
        member.CharGUID = guid;
        member.CharName.SetString("一个长名字的人" + std::to_string(guid));
        info.Data.MemberList.Add(member);
    }
    RedPacketInfo redPacket;
    redPacket.CharGUID = 1;
    redPacket.Price = redPacket.Num = 60;
    for (uint64_t guid = 1; guid <= 60; ++guid) {
        RedPacketMemberInfo share;
        share.CharGUID = guid;
        redPacket.MemberList.Add(share);
    }
    for (int i = 0; i < redPackets; ++i) info.Data.RedPacketList.Add(redPacket);
    std::vector<uint8_t> body(info.GetPacketSize());
    PacketStream stream;
    stream.Init(body);
    info.Write(stream);
    return body;
}

/// Reads a guild from the bytes of its message and lets the module take it over.
void DecodeAndMirror(benchmark::State& state) {
    static GraphicInterface graphics;
    static LogicClient& client = [&]() -> LogicClient& {
        LogicClient& made = LogicClient::GetSingleton();
        made.Init(graphics);
        return made;
    }();
    std::vector<uint8_t> body = FullGuild(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        const PacketPtr packet = PacketPool::GetSingleton().NewPacket(MessageId<PDGuildInfo>);
        PacketStream stream;
        stream.Init(body);
        packet->Data->Read(stream);
        client.GetLogicBox().DoEvent(packet->PacketID, packet.get(), nullptr);
    }
    const DGuild& guild = client.GetLogicBox().GetLogic<GuildLogic>()->GetGuild();
    if (!guild.GetMember(200) || guild.RedPacketList.GetSize() != state.range(0)) state.SkipWithError("wrong guild");
    state.counters["bytes"] = static_cast<double>(body.size());
}

} // namespace

BENCHMARK(DecodeAndMirror)->Arg(0)->Arg(130)->Unit(benchmark::kMicrosecond); // aim: well under a frame
