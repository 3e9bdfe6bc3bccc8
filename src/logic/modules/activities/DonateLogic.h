#pragma once

#include "logic/session/ClientLogicBase.h"

namespace ClientLogic {

/// Asks what players have given while this one was away, and passes the answers on.
class DonateLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 17; }
    void RegisterPacketEventList() override;
    bool Init() override;

    void GetOfflineDonate_OnRequest();
};

} // namespace ClientLogic
