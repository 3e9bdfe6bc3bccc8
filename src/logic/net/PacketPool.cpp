/*
 * Registers message ids with their builders and gives out packets for them, reusing those that
 * came back. Register fills the registry and then calls Init, which notes the message sizes behind
 * the login checksum. NewPacket returns a pointer whose deleter leads to DoDelPakcet, where the
 * packet's id finds the right pool again. Sends are counted separately, by id.
 */
#include "logic/net/PacketPool.h"

#include "base/Statics.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/support/EncryptAPI.h"

namespace ClientLogic {

void Packet::QuickDispose::operator()(Packet* packet) const noexcept {
    PacketPool::GetSingleton().DoDelPakcet(std::unique_ptr<Packet>(packet));
}

void PacketCountInfo::OnSend(uint16_t packid, int32_t send_size) {
    CountItem& item = base::At(Packets, packid);
    const uint32_t now = TimeAPI::GetTime();
    // Only a send closes a window, so the rate changes with the first send after the window has
    // run out; 7 sends give 7 / 2 = 3. If the clock was set back, the unsigned difference wraps to
    // a large number and a new window begins as well.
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

void PacketPool::RegisterPacket(uint16_t packid, uint8_t send_type, uint8_t receiver_type,
                                CreatePacketEventHandler hander, uint16_t pack_pool_size) {
    auto& info = base::At(m_RegPacket, packid);
    if (info) return;
    // Must come before the info is built, because PackPool takes its limit from PackPoolSize at
    // construction.
    if (PacketRegisterInfo::IsClient(receiver_type)) pack_pool_size = std::max<uint16_t>(pack_pool_size, 10);
    info = std::make_unique<PacketRegisterInfo>(PacketRegisterInfo{hander, send_type, receiver_type, pack_pool_size});
}

void PacketPool::Init(bool is_enable_count) {
    m_EnableCount = is_enable_count;
    for (const uint16_t id : {MessageId<PDDeleteObj>, MessageId<PDMoveToResult>, MessageId<PDSetDirResult>})
        m_DisablePacketCompress.set(id);
    ParseClientPacketCRC();
}

uint32_t PacketPool::ParseClientPacketCRC() {
    // One message at a time: some hold thousands of records.
    for (uint16_t id = 0; id < NetDefine::MAX_PACKET_ID; ++id) {
        const PacketRegisterInfo* info = Find(id);
        // Ids skipped here keep size 0 but still take part in the checksum, which runs over the
        // whole array.
        if (info && (info->IsSentByClient() || PacketRegisterInfo::IsClient(info->ReceiverType)))
            max_pack_size[id] = static_cast<int32_t>(info->CreateBuilder()->GetSize());
    }
    return GetClientPacketCRC();
}

uint32_t PacketPool::GetClientPacketCRC() const { return EncryptAPI::CRC(ValueHelper::IntsToBytes(max_pack_size)); }

std::unique_ptr<Packet> PacketPool::DoNewPacket(PacketRegisterInfo& info) {
    std::unique_ptr<Packet> packet = info.PackPool.New();
    // A reused packet still holds its message, cleaned by DoDelPakcet; one without a message gets
    // it here.
    if (!packet->Data) packet->Data = info.CreateBuilder();
    return packet;
}

PacketPtr PacketPool::NewPacket(uint16_t packid) {
    PacketRegisterInfo* info = Find(packid);
    if (!info) return nullptr;
    // The change of pointer type gives the packet its way back to the pool; the plain unique_ptr
    // would delete it.
    PacketPtr packet(DoNewPacket(*info).release());
    packet->PacketID = packid;
    packet->SenderType = info->SenderType;
    packet->ReceiverType = info->ReceiverType;
    return packet;
}

void PacketPool::DoDelPakcet(std::unique_ptr<Packet> packet) {
    PacketRegisterInfo* info = Find(packet->PacketID);
    // A packet whose id is not registered has no pool to go to and is destroyed on return.
    if (!info) return;
    packet->Data->CleanUp();
    info->PackPool.Delete(std::move(packet));
}

void PacketRegister::Register() {
    // Comes first, because the macro below leaves out messages whose Builder is still null. Init
    // comes last, because it measures what has been registered.
    RegisterMessages();
    PacketPool& pool = PacketPool::GetSingleton();
#define REGISTER_MESSAGE(id, Message, sender, receiver, size)                                                          \
    if (Builder<Message>) pool.RegisterPacket(id, sender, receiver, Builder<Message>, size);
    PROTOCOL_MESSAGES(REGISTER_MESSAGE, REGISTER_MESSAGE)
#undef REGISTER_MESSAGE
    pool.Init(true);
}

} // namespace ClientLogic
