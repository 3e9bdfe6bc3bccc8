// Messages that scripts write themselves, and the values that a script's numbers and texts can't hold.
#include "api/system/SystemGroups.h"
#include "base/Text.h"
#include "logic/net/PacketPool.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/session/LogicClient.h"
#include "script/binding/Array.h"
#include "script/binding/Module.h"

using namespace ClientLogic;
using script::Array;
using std::int64_t;

namespace LuaInterfaces {

namespace {

using Bytes = Array<uint8_t>;
using Text = std::optional<std::string_view>; // nil is an error

/// To the game server, the world server, the world's side of the client, or the scene.
void NewCommonClientToServerMsg(uint16_t to_msg_type, uint16_t lua_packet_id, const script::LuaFunction& lua_func) {
    // The position is the number that scripts pass, counted from 1: 1 is the server, 2 the world,
    // 3 the world's client side and 4 the scene. Reordering the list would send messages
    // elsewhere.
    constexpr uint16_t Ids[] = {MessageId<PDCommonClientToServerCS>, MessageId<PDCommonClientToWorldCS>,
                                MessageId<PDCommonClientToWorldClientCS>, MessageId<PDCommonClientToSceneCS>};
    // The type is unsigned, so 0 has to be refused by itself: less 1 it would index before the
    // table.
    if (to_msg_type < 1 || to_msg_type > std::size(Ids))
        throw base::ArgumentError("no message has the type " + std::to_string(to_msg_type));
    // All four kinds share the layout of this one message; only the id differs.
    Request<PDCommonServerToClientSC> message(Ids[to_msg_type - 1]);
    message->PacketID = lua_packet_id;
    // Without a function the message goes out with its packet id and no body written here.
    if (lua_func) {
        // Measured before the script writes, so it covers the frame header and the message without
        // the script's bytes. If the header took 10 bytes, the message 6 and the maximum were
        // 1000, the script could write 984.
        const auto rest = NetDefine::FRAME_HEADER_LEN + static_cast<int32_t>(message->GetSize());
        PacketStream stream;
        stream.Init(message->CommonBuff.ToArray(), NetDefine::MAX_PACKET_SIZE - rest);
        // The stream is a local that ends with this block, so the script must not keep it after
        // its function returns.
        lua_func.Call(script::Lent(stream));
        // Thrown before SendPacket, so a message that did not fit is not sent in part.
        if (stream.IsCut()) throw base::ArgumentError("the message is too long");
        message->CommonBuff.SetSize(stream.GetWriteSize());
    }
    LogicClient::GetSingleton().SendPacket(std::move(message));
}

Bytes ToBytes(std::string_view text) { return Bytes({text.begin(), text.end()}); }

Bytes EncodingGetBytes(const std::string& name, Text buff) {
    return ToBytes(base::Encode(base::Deref(buff, "the text"), name.c_str()));
}

std::string EncodingGetString(const std::string& name, std::span<const uint8_t> buff) {
    // The length is passed along, so a zero byte inside the array does not end the text.
    return base::Decode({reinterpret_cast<const char*>(buff.data()), buff.size()}, name.c_str());
}

// The given array is ignored and stays as it was; the result is a new one, exactly as long as the
// text.
Bytes CopyFixString(Text input_str, const Bytes* /*buff*/) { return ToBytes(base::Deref(input_str, "the text")); }

// Copies as much as fits and never grows the array. Five bytes into an array of three leave the
// last two out; two bytes into an array of four leave its last two elements as they were. Without
// an array the result is nil, but a nil text is an error even then.
std::optional<Bytes> CopyString(Text input_str, std::optional<Bytes> buff) {
    const std::string_view text = base::Deref(input_str, "the text");
    if (buff) std::copy_n(text.begin(), std::min(text.size(), buff->Values().size()), buff->Values().begin());
    return buff;
}

template<class T>
Array<T> NewArray(int max_num) {
    // Must come before the cast, which would turn -1 into an enormous length. The elements start
    // at zero, and a length of 0 gives an empty array.
    if (max_num < 0) throw base::ArgumentError("an array can't have a negative length");
    return Array<T>(std::vector<T>(static_cast<std::size_t>(max_num)));
}

// The first byte is the highest, and missing ones count as 0: (1, 2, 3, 4) gives 16909060 and (1)
// alone gives 16777216. The values are not masked, so one outside 0 to 255 spills into its
// neighbours. A first byte of 128 or more makes the result negative.
int BytesToInt(int a, std::optional<int> b, std::optional<int> c, std::optional<int> d) {
    return a << 24 | b.value_or(0) << 16 | c.value_or(0) << 8 | d.value_or(0);
}

/// Wraps at 64 bits.
template<class T>
int64_t SplitIntToYi(T x, T x_ext, T y, T y_ext) {
    // Multiplied as unsigned, because signed overflow is undefined. Ints are widened first, so (3,
    // 100000000, 5, 10000) gives 300050000 and 100000 times 100000 still fits.
    const auto bits = [](int64_t value) { return static_cast<uint64_t>(value); };
    return static_cast<int64_t>(bits(x) * bits(x_ext) + bits(y) * bits(y_ext));
}

} // namespace

void RegisterSystemValues(script::Module& facade) {
    // The masks on the shift offsets keep them within the width of the type, so an offset of 33
    // shifts an int by 1. Shifts bind tighter than | and &: "ToIntShift" of (1, 2, 8) is 1 | 512,
    // or 513, and "ToIntRight" of (513, 8, 255) gets the 2 back. "SplitLongToYi" and
    // "SplitLongToWan" cut towards zero, so 250000000 gives 2 and 25000. "LongToInt" keeps the low
    // 32 bits.
    facade.Function("NewCommonClientToServerMsg", &NewCommonClientToServerMsg)
        .Function("SetPacketMsgDealFps", [](int fps) { LogicClient::GetSingleton().SetPacketDealFps(fps); })
        .Function("EncodingGetBytes", &EncodingGetBytes)
        .Function("EncodingGetString", &EncodingGetString)
        .Function("CopyFixString", &CopyFixString)
        .Function("CopyString", &CopyString)
        .Function("NewArrayByte", &NewArray<uint8_t>)
        .Function("NewArrayUShort", &NewArray<uint16_t>)
        .Function("NewArrayShort", &NewArray<int16_t>)
        .Function("NewArrayUInt", &NewArray<uint32_t>)
        .Function("NewArrayInt", &NewArray<int32_t>)
        .Function("NewArrayLong", &NewArray<int64_t>)
        .Function("NewArrayULong", &NewArray<uint64_t>)
        .Function("BytesToInt", &BytesToInt)
        .Function("ToIntShift", [](int x, int y, int offset_val) { return x | y << (offset_val & 31); })
        .Function("ToIntRight", [](int x, int offset_val, int andvalue) { return x >> (offset_val & 31) & andvalue; })
        .Function("ToIntShiftEx", [](int64_t x, int64_t y, int offset_val) { return x | y << (offset_val & 63); })
        .Function("ToIntRightEx",
                  [](int64_t x, int offset_val, int andvalue) { return x >> (offset_val & 63) & andvalue; })
        .Function("IntToLong", [](int x) { return int64_t{x}; })
        .Function("ShortToLong", [](int16_t x) { return int64_t{x}; })
        .Function("ByteToLong", [](uint8_t x) { return int64_t{x}; })
        .Function("LongToInt", [](int64_t x) { return static_cast<int>(x); })
        .Function("SplitLongToYi", [](int64_t input) { return static_cast<int>(input / 100'000'000); })
        .Function("SplitLongToWan", [](int64_t input) { return static_cast<int>(input / 10'000); })
        .Function("SplitIntToYi", &SplitIntToYi<int>, &SplitIntToYi<int64_t>);
}

} // namespace LuaInterfaces
