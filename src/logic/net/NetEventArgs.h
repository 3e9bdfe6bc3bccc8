#pragma once

#include "logic/support/EventBox.h"
#include "logic/support/ValueHelper.h"

#include <array>

namespace ClientLogic {

/// The ids with which a socket raises its events. The one before sending has the id of the message instead.
enum NetEvent : uint32_t {
    NET_EVENT_CONNECT_RESULT = 3,
    NET_EVENT_RECV_PACKET = 4,
    NET_EVENT_BAD_BODY = 5,
    NET_EVENT_DISCONNECT = 6,
    NET_EVENT_BAD_HEADER = 8
};

/// What comes with an event of a socket. Each event reads what it has set.
class NetEventArgs : public Args {
public:
    static constexpr int NET_EVENT_ARGS_NUM = 3;
    /// The items keep their values.
    void CleanUp() { m_SockID = INVALID_ID; }

    void ConnectResultEvent_SetArgs(bool IsSuccess) { m_List[0].AVBool = IsSuccess; }
    bool ConnectResultEvent_GetArgs() const { return m_List[0].AVBool; }

    void DisconnectPakcetEvent_SetArgs(int32_t reason, uint32_t socket_id) {
        m_List[0].AVInt = reason;
        m_SockID = socket_id;
    }
    void DisconnectPakcetEvent_GetArgs(int32_t& reason, uint32_t& socket_id) const {
        reason = m_List[0].AVInt;
        socket_id = m_SockID;
    }

    /// The size is the announced one for a bad header, and the unpacked one for a bad body.
    void RecvErrorPacketEvent_SetArgs(uint16_t pack_id, uint32_t pack_size) {
        m_List[0].AVUshort = pack_id;
        m_List[1].AVUInt = pack_size;
    }
    void RecvErrorPacketEvent_GetArgs(uint16_t& pack_id, uint32_t& pack_size) const {
        pack_id = m_List[0].AVUshort;
        pack_size = m_List[1].AVUInt;
    }

    void SendPacketEvent_SetArgs(uint16_t pack_id) { m_List[0].AVUshort = pack_id; }

private:
    uint32_t m_SockID = INVALID_ID;
    std::array<AutoVar, NET_EVENT_ARGS_NUM> m_List;
};

} // namespace ClientLogic
