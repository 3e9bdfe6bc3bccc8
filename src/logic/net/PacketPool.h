#pragma once

#include "base/Error.h"
#include "logic/net/ClientObjectPool.h"
#include "logic/net/IPacket.h"
#include "logic/net/NetDefine.h"
#include "logic/net/ProtocolMessages.h"

#include <array>
#include <memory>
#include <typeinfo>

namespace ClientLogic {

/// One message object with its id. It is made once, and cleaned each time the packet goes back to its id's pool.
class Packet {
public:
    uint16_t PacketID = 0;
    std::unique_ptr<IPacket> Data;

    /// The message; InvalidCast unless it is of that class.
    template<class M>
    M& As() const {
        IPacket& data = *Data;
        if (typeid(data) == typeid(M)) return static_cast<M&>(data);
        if (auto* message = dynamic_cast<M*>(&data)) return *message;
        throw base::InvalidCast("message " + std::to_string(PacketID) + " is of another class");
    }
};

/// Hands the packet back to its pool.
struct ReturnPacket {
    void operator()(Packet* packet) const noexcept;
};
/// Whoever holds it owns the packet.
using PacketPtr = std::unique_ptr<Packet, ReturnPacket>;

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

/// Knows every message id and gives out packets from a pool for each.
class PacketPool {
public:
    using Builder = std::unique_ptr<IPacket> (*)();

    static PacketPool& GetSingleton();

    /// An id that is registered already stays as it is. Received messages get room for at least 10 packets.
    void RegisterPacket(uint16_t packid, uint8_t receiver_type, Builder builder, uint16_t pack_pool_size);
    /// Notes the size of a new message of each id, once all are registered.
    void Init();
    bool IsRegister(uint16_t pack_id) const { return Find(pack_id) != nullptr; }
    /// The checksum over these sizes, which the server compares at the login.
    uint32_t GetClientPacketCRC() const;

    /// Null for an id that is not registered.
    PacketPtr NewPacket(uint16_t packid);
    void DoDelPakcet(std::unique_ptr<Packet> packet);

    PacketCountInfo& GetPacketCountInfo() { return m_PacketCount; }

private:
    struct PacketRegisterInfo {
        Builder builder;
        ClientObjectPool<Packet> PackPool;
    };
    PacketRegisterInfo* Find(uint16_t pack_id) const;

    std::array<std::unique_ptr<PacketRegisterInfo>, NetDefine::MAX_PACKET_ID> m_RegPacket;
    std::array<int32_t, NetDefine::MAX_PACKET_ID> max_pack_size{};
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
    static inline PacketPool::Builder Builder = nullptr;
};

} // namespace ClientLogic
