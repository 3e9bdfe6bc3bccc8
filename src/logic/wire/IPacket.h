#pragma once

#include "logic/wire/PacketStream.h"

#include <memory>

namespace ClientLogic {

/// The body of one message. The registry makes messages by id, pools them and cleans them for the next use.
class IPacket {
public:
    virtual ~IPacket() = default;
    virtual void CleanUp() = 0;
    virtual void Read(PacketStream& stream) = 0;
    virtual void Write(PacketStream& stream) const = 0;
    /// What the frame header announces, and what the layout checksum of the login covers for a new message.
    virtual uint32_t GetPacketSize() const = 0;
    uint32_t GetSize() const { return GetPacketSize(); }

protected:
    IPacket() = default;
    IPacket(const IPacket&) = default;
    IPacket& operator=(const IPacket&) = default;
};

template<class Message>
std::unique_ptr<IPacket> CreateBuilder() {
    return std::make_unique<Message>();
}

/// What a class offers whose objects are the elements of lists in messages.
template<class T>
concept ICustomArray = requires(T& record, const T& source, PacketStream& stream) {
    record.CleanUp();
    record.CopyFrom(source);
    record.Read(stream);
    source.Write(stream);
    { source.GetPacketSize() } -> std::same_as<uint32_t>;
};

} // namespace ClientLogic
