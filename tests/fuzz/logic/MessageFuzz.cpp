#include "support/logic/MessageCheck.h"

#include <cstdio>
#include <cstdlib>

/// Reads any bytes as any message: the first two choose the id, the rest is the body.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, std::size_t size) {
    static const bool isRegistered = (ClientLogic::PacketRegister::Register(), true);
    if (!isRegistered || size < 2) return 0;
    const uint16_t id = 502 + (data[0] | data[1] << 8) % 373;
    if (!ClientLogic::PacketPool::GetSingleton().IsRegister(id)) return 0;
    const std::string fault = CheckMessage(id, {data + 2, data + size});
    if (fault.empty()) return 0;
    std::fprintf(stderr, "message %d %s\n", id, fault.c_str());
    std::abort();
}
