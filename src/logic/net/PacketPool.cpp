#include "logic/net/PacketPool.h"

#include "base/Statics.h"
#include "logic/net/EncryptAPI.h"
#include "logic/protocol/RegisterMessages.h"

namespace ClientLogic {

void ReturnPacket::operator()(Packet* packet) const noexcept {
    PacketPool::GetSingleton().DoDelPakcet(std::unique_ptr<Packet>(packet));
}

void PacketCountInfo::OnSend(uint16_t packid, int32_t send_size) {
    CountItem& item = base::At(Packets, packid);
    const uint32_t now = TimeAPI::GetTime();
    if (now - item.LastSec >= LastSecArg) {
        item.LastSecSendTimes = item.LastSecSendCount / LastSecArg;
        item.LastSec = now;
        item.LastSecSendCount = 0;
    }
    ++item.SendTimes;
    item.SendSize += send_size;
    ++item.LastSecSendCount;
}

void PacketCountInfo::Disconnect() {
    for (CountItem& item : Packets) item.LastSendSize = std::exchange(item.SendSize, 0);
}

PacketPool& PacketPool::GetSingleton() {
    static base::StaticSlot<PacketPool, base::ResetStage::Base> slot;
    return slot.Get();
}

PacketPool::PacketRegisterInfo* PacketPool::Find(uint16_t pack_id) const {
    return pack_id < m_RegPacket.size() ? m_RegPacket[pack_id].get() : nullptr;
}

void PacketPool::RegisterPacket(uint16_t packid, uint8_t receiver_type, Builder builder, uint16_t pack_pool_size) {
    auto& info = base::At(m_RegPacket, packid);
    if (info) return;
    const bool isReceived = receiver_type == 1 || receiver_type == 2;
    const int size = isReceived ? std::max<int>(pack_pool_size, 10) : pack_pool_size;
    info = std::make_unique<PacketRegisterInfo>(PacketRegisterInfo{builder, {size, false, 1}});
}

void PacketPool::Init() {
    // One message at a time: some hold thousands of records.
    for (std::size_t id = 0; id < max_pack_size.size(); ++id)
        if (m_RegPacket[id]) max_pack_size[id] = static_cast<int32_t>(m_RegPacket[id]->builder()->GetSize());
}

uint32_t PacketPool::GetClientPacketCRC() const { return EncryptAPI::CRC(ValueHelper::IntsToBytes(max_pack_size)); }

PacketPtr PacketPool::NewPacket(uint16_t packid) {
    PacketRegisterInfo* info = Find(packid);
    if (!info) return nullptr;
    PacketPtr packet(info->PackPool.New().release());
    packet->PacketID = packid;
    if (!packet->Data) packet->Data = info->builder();
    return packet;
}

void PacketPool::DoDelPakcet(std::unique_ptr<Packet> packet) {
    PacketRegisterInfo* info = Find(packet->PacketID);
    if (!info) return;
    packet->Data->CleanUp();
    info->PackPool.Delete(std::move(packet));
}

void PacketRegister::Register() {
    RegisterMessages();
    PacketPool& pool = PacketPool::GetSingleton();
#define REGISTER_MESSAGE(id, Message, sender, receiver, size)                                                          \
    if (Builder<Message>) pool.RegisterPacket(id, receiver, Builder<Message>, size);
    PROTOCOL_MESSAGES(REGISTER_MESSAGE, REGISTER_MESSAGE)
#undef REGISTER_MESSAGE
    pool.Init();
}

} // namespace ClientLogic
