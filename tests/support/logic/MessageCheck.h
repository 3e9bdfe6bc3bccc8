#pragma once

#include "logic/net/PacketPool.h"
#include "support/logic/WireBytes.h"

/// Reads a message from any bytes. When they are enough, it must announce as many bytes as it then writes, and read
/// these as the same message. Answers what is wrong, or nothing.
inline std::string CheckMessage(uint16_t id, std::vector<uint8_t> body) {
    using namespace ClientLogic;
    std::string last;
    for (int round = 0;; ++round) {
        // A new one, not one of the pool: some fields survive the way through it.
        const std::unique_ptr<Packet> packet(PacketPool::GetSingleton().NewPacket(id).release());
        PacketStream stream;
        stream.Init(body);
        packet->Data->Read(stream);
        const std::string written = Written(*packet->Data);
        const std::size_t size = written.size() / 2;
        if (stream.IsFail()) return round == 0 ? "" : "can't read what it wrote: " + last;
        if (round > 0 && size != body.size()) return "writes " + last + " and, having read that, " + written;
        // The first round replaces what isn't UTF-8, and the second what is left of a character that was cut.
        if (round == 2) return written == last ? "" : "writes " + last + " and, having read that, " + written;

        const bool countsOtherwise = id == MessageId<PDItemLockInfo> || id == MessageId<PDGetDailyQuestResult>;
        if (!countsOtherwise && packet->Data->GetSize() != size)
            return "announces " + std::to_string(packet->Data->GetSize()) + " bytes and writes " + written;
        body = Bytes(written);
        last = written;
    }
}
