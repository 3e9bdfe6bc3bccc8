#pragma once

#include "base/Error.h"
#include "logic/net/NetDefine.h"
#include "logic/net/ProtocolMessages.h"
#include "logic/support/ClientObjectPool.h"
#include "logic/wire/IPacket.h"

#include <array>
#include <bitset>
#include <memory>
#include <typeinfo>

namespace ClientLogic {

/// One message object with its id. It is made once, and cleaned each time the packet goes back to its id's pool.
class Packet {
public:
    uint16_t PacketID = 0;
    uint8_t SenderType = 0; // the kinds of both ends, as the id was registered
    uint8_t ReceiverType = 0;
    std::unique_ptr<IPacket> Data;

    uint32_t GetSize() const { return Data->GetSize(); }
    /// False when the stream has ended before the message.
    bool Read(PacketStream& stream) {
        Data->Read(stream);
        return !stream.IsFail();
    }
    void Write(PacketStream& stream) const { Data->Write(stream); }

    /// The message; InvalidCast unless it is of that class.
    template<class M>
    M& As() const {
        IPacket& data = *Data;
        if (typeid(data) == typeid(M)) return static_cast<M&>(data);
        if (auto* message = dynamic_cast<M*>(&data)) return *message;
        throw base::InvalidCast("message " + std::to_string(PacketID) + " is of another class");
    }

    /// Hands a packet back to its pool.
    struct QuickDispose {
        void operator()(Packet* packet) const noexcept;
    };
};

/// Whoever holds it owns the packet, so that it goes back exactly once, also past an exception.
using PacketPtr = std::unique_ptr<Packet, Packet::QuickDispose>;

/// What was sent, by message id.
class PacketCountInfo {
public:
    struct CountItem {
        int64_t SendTimes = 0;
        int64_t SendSize = 0;         // bytes of frames since the last disconnect
        int64_t LastSendSize = 0;     // the same, up to the last disconnect
        int64_t LastSecSendTimes = 0; // sends per second over the last finished window
        int64_t LastSecSendCount = 0; // sends in the present window
        uint32_t LastSec = 0;         // when the window began
    };
    static constexpr uint32_t LastSecArg = 2; // seconds that a window lasts

    const CountItem& GetItem(uint16_t packid) const { return base::At(Packets, packid); }
    void OnSend(uint16_t packid, int32_t send_size);
    void Disconnect();

private:
    std::array<CountItem, NetDefine::MAX_PACKET_ID> Packets;
};

using CreatePacketEventHandler = std::unique_ptr<IPacket> (*)();

/// What is known of one message id.
struct PacketRegisterInfo {
    CreatePacketEventHandler CreateBuilder;
    uint8_t SenderType;
    uint8_t ReceiverType;
    uint16_t PackPoolSize; // the most packets that wait idle
    ClientObjectPool<Packet> PackPool{PackPoolSize, false, 1};

    bool IsSentByClient() const { return SenderType == 0; }
    static bool IsClient(uint8_t receiver_type) { return receiver_type == 1 || receiver_type == 2; }
};

/// Knows every message id and gives out packets from a pool for each. An id beyond MAX_PACKET_ID can't be registered,
/// and is unknown to all who ask.
class PacketPool {
public:
    static PacketPool& GetSingleton();

    /// An id that is registered already stays as it is. Received messages get room for at least 10 packets.
    void RegisterPacket(uint16_t packid, uint8_t send_type, uint8_t receiver_type, CreatePacketEventHandler hander,
                        uint16_t pack_pool_size);
    /// Once all ids are registered.
    void Init(bool is_enable_count);

    bool IsRegister(uint16_t pack_id) const { return Find(pack_id) != nullptr; }
    /// Null for an id that is not registered.
    const PacketRegisterInfo* GetRegisterInfo(uint16_t pack_id) const { return Find(pack_id); }
    bool IsDisablePacketCompress(uint16_t pack_id) const { return Has(m_DisablePacketCompress, pack_id); }
    bool IsShortCompressPacket(uint16_t pack_id) const { return Has(m_ShortCompressPacket, pack_id); }

    /// Notes the size of a new message of each id that the client sends or receives, and answers their checksum.
    uint32_t ParseClientPacketCRC();
    /// The checksum over these sizes, which the server compares at the login. It is summed up when asked for, because
    /// its weights may be set after the registry is filled.
    uint32_t GetClientPacketCRC() const;

    /// Null for an id that is not registered.
    PacketPtr NewPacket(uint16_t packid);
    void DoDelPakcet(std::unique_ptr<Packet> packet);

    /// Counts a frame that was queued.
    void OnSendPacket(const Packet& pack, int32_t send_size) {
        if (m_EnableCount) m_PacketCount.OnSend(pack.PacketID, send_size);
    }
    PacketCountInfo& GetPacketCountInfo() { return m_PacketCount; }

private:
    using IdSet = std::bitset<NetDefine::MAX_PACKET_ID>;
    static bool Has(const IdSet& ids, uint16_t pack_id) { return pack_id < ids.size() && ids[pack_id]; }
    PacketRegisterInfo* Find(uint16_t pack_id) const {
        return pack_id < m_RegPacket.size() ? m_RegPacket[pack_id].get() : nullptr;
    }
    static std::unique_ptr<Packet> DoNewPacket(PacketRegisterInfo& info);

    std::array<std::unique_ptr<PacketRegisterInfo>, NetDefine::MAX_PACKET_ID> m_RegPacket;
    std::array<int32_t, NetDefine::MAX_PACKET_ID> max_pack_size{};
    IdSet m_DisablePacketCompress;
    IdSet m_ShortCompressPacket; // no id is
    bool m_EnableCount = false;
    PacketCountInfo m_PacketCount;
};

/// A message to be filled and sent:
///
///     Request<PDLockObj> request;
///     request->ObjID = obj_id;
///     SendPacket(std::move(request));
template<class M>
class Request {
public:
    explicit Request(uint16_t packid = MessageId<M>)
        : m_Packet(PacketPool::GetSingleton().NewPacket(packid)), m_Data(&base::Deref(m_Packet).template As<M>()) {}

    M* operator->() const { return m_Data; }
    M& operator*() const { return *m_Data; }
    operator PacketPtr() && { return std::move(m_Packet); }

private:
    PacketPtr m_Packet;
    M* m_Data;
};

/// Fills the pool's registry with the protocol.
class PacketRegister {
public:
    /// Each group of message classes names its own: Add<PDLockObj, PDLockObjResult>().
    template<class... M>
    static void Add() {
        ((Builder<M> = &CreateBuilder<M>), ...);
    }
    static void Register();

private:
    template<class M>
    static inline CreatePacketEventHandler Builder = nullptr;
};

} // namespace ClientLogic
