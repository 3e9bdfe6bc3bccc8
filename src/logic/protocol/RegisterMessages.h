#pragma once

namespace ClientLogic {

/// Names every message class to the registry (PacketRegister::Add).
void RegisterMessages();

} // namespace ClientLogic
