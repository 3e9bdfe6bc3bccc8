#pragma once

#include "logic/session/ClientLogicBase.h"

namespace ClientLogic {

/// Holds its slot and does nothing: properties arrive through BaseLogic.
class PropLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 10; }
};

} // namespace ClientLogic
