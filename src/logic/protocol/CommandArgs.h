#pragma once

#include "logic/wire/CustomArrayValue.h"

namespace ClientLogic {

/// The arguments of a message that carries commands. All of them travel in 64 bits: senders widen, receivers narrow.
template<int N>
class CommandArgs {
public:
    CustomArrayValue<int64_t, N> Args;

    /// -1 for an argument that didn't come.
    int32_t GetArg(uint8_t arg_idx) const { return static_cast<int32_t>(Args[arg_idx]); }
    uint8_t GetArg_BYTE(uint8_t arg_idx) const { return static_cast<uint8_t>(Args[arg_idx]); }
    int16_t GetArg_Short(uint8_t arg_idx) const { return static_cast<int16_t>(Args[arg_idx]); }
    int64_t GetArg_INT64(uint8_t arg_idx) const { return Args[arg_idx]; }

    /// Beyond the capacity nothing is stored.
    void SetArg(uint8_t arg_idx, int32_t arg_val) { Args.Set(arg_idx, arg_val); }
    void SetArg_BYTE(uint8_t arg_idx, uint8_t arg_val) { Args.Set(arg_idx, arg_val); }
    void SetArg_Short(uint8_t arg_idx, int16_t arg_val) { Args.Set(arg_idx, arg_val); }
    void SetArg_INT64(uint8_t arg_idx, int64_t arg_val) { Args.Set(arg_idx, arg_val); }
};

} // namespace ClientLogic
