/*
 * Runs the byte stream, conversion helpers and fixed-size containers of ClientLogic from Lua and
 * compares what comes back with text. The fixture registers the classes and defines script helpers
 * that turn written bytes into hex. Each row pairs a chunk with its expected outcome: returned
 * values joined by '|', with nil as nothing between the bars, or the message of the error the
 * chunk raises. Rows of one test run in order in one Lua state, so globals set in one row are used
 * by later ones and rows can't be shuffled freely.
 */
#include "api/Register.h"
#include "base/Statics.h"
#include "logic/wire/CustomArrayByte.h"
#include "support/game/ScriptTest.h"

using namespace ClientLogic;

namespace {

// The globals its script defines carry the tests: over() gives a stream together with the array
// beneath it, written() shows just the bytes a write produced, and wire() does the same for a
// container's Write.
class WireScripts : public ScriptTest {
protected:
    // Registration has to come first, because the script already looks up ClientLogic. The
    // metatable on _G lets rows name its classes without a prefix. over() returns two values, so
    // rows that pass only the stream on wrap the call in parentheses; otherwise the array would
    // arrive as a further argument. written() has 64 bytes of room, and a longer write would not
    // fit. big is 2^64 - 2, given as text because a Lua number can't hold it exactly.
    WireScripts() {
        RegisterLogicScripts(lua);
        lua.RunText(R"(
            setmetatable(_G, {__index = ClientLogic})
            Helper = ValueHelper
            function hex(bytes, count)
                local text = ''
                for i = 0, (count or bytes.Length) - 1 do text = text .. string.format('%02X', bytes[i]) end
                return text
            end
            -- a stream over new bytes, given as a count or as a list
            function over(content, size)
                local stream, bytes = PacketStream.New(), ByteArray.New(content)
                stream:Init(bytes, size or bytes.Length)
                return stream, bytes
            end
            function written(write)
                local stream, bytes = over(64)
                write(stream)
                return hex(bytes, stream:GetWriteSize())
            end
            function wire(container) return written(function(stream) container:Write(stream) end) end
            big = uint64.New('18446744073709551614')
            ints = ComparerCustomArrayValueInt.GetStaticIns())");
    }
    // Clears the static state, such as what GetStaticIns hands out, so that nothing from one test
    // reaches the next.
    ~WireScripts() override { base::Statics::Reset(); }
};

} // namespace

// Numbers go out with the low byte first and are cut to their width: WriteByte(300) leaves 300 -
// 256 = 44, hex 2C, and WriteUShort(258) gives 0201. Texts carry a count of UTF-8 bytes before
// them, four bytes wide for WriteString, two for WriteUShortString and one for WriteByteString, so
// the single character '你' is counted as 3. Arrays go out without any count, so the reader has to
// know their length.
TEST_F(WireScripts, AStreamWritesAndReadsEveryKindOfValue) {
    // WriteWriteSize may copy from the stream's own array: after the 9 it holds 09 02 03 04, and
    // moving three bytes up by one gives 09 09 02 03, where a plain forward copy would smear the
    // 09. Reads that run short give the largest value of their type, and after the failed ReadInt
    // the ReadByte fails too, though three bytes were there. ReadArrayUShort leaves the given
    // array alone and returns another, while ReadArrayByte fills the one it is given.
    Expect({
        {"return written(function(s) s:WriteBool(true) s:WriteByte(300) s:WriteShort(-2) s:WriteUShort(258) end)",
         "012CFEFF0201"},
        {"return written(function(s) s:WriteInt(-2) s:WriteUInt(4294967294) s:WriteFloat(1.5) end)",
         "FEFFFFFFFEFFFFFF0000C03F"},
        {"return written(function(s) s:WriteULong(big) s:WriteLong(int64.New('9007199254740993')) end)",
         "FEFFFFFFFFFFFFFF0100000000002000"},
        {"return written(function(s) s:WriteString('a') s:WriteUShortString('') s:WriteByteString('你') end)",
         "0100000061000003E4BDA0"},
        {"return written(function(s) s:WriteArrayShort(ShortArray.New({1, -1})) s:Write(UIntArray.New({2})) end)",
         "0100FFFF02000000"},
        {"return written(function(s) s:Write(true) s:Write(big) s:Write(ByteArray.New({7, 8}), 1) end)",
         "01FEFFFFFFFFFFFFFF07"},
        {"local s = over({1, 2, 254, 255, 254, 255}) return s:ReadBool(), s:ReadByte(), s:ReadShort(), s:ReadUShort()",
         "True|2|-2|65534"},
        {"return over({254, 255, 255, 255, 255, 255, 255, 255}):ReadULong() == big", "True"},
        {"return over({1, 0, 0, 0, 0, 0, 32, 0}):Read(int64.New(0))", "True|9007199254740993"},
        {"local s, own = over({1, 2, 3, 4}) s:WriteByte(9) s:WriteWriteSize(own, 3) return hex(own, 4)", "09090203"},
        {"local s, own = over({1, 2, 3, 4}) s:ReadByte() s:ReadReadSize(own, 3) return hex(own, 4)", "02030404"},
        {"local s = over(3) return s:ReadInt(), s:ReadByte(), s:ReadULong(), s:WriteByte(1)",
         "2147483647|255|18446744073709551615|False"},
        // no text and no array are nil, not empty
        {"return over({2, 104, 105}):ReadByteString()", "True|hi"},
        {"local ok, text = over({0, 0}):ReadUShortString(nil) return ok, text == nil", "False|True"},
        {"return over({0, 0, 0, 0}):ReadString('as it was')", "False|as it was"},
        {"local given = UShortArray.New(2) local a = over({1, 0, 2, 1}):ReadArrayUShort(given) return a[1], given[1]",
         "258|0"},
        {"local a = over(7):Read(IntArray.New({5, 5})) return a.Length, a[0]", "2|0"},
        {"return over(4):ReadArrayInt(IntArray.New(0)) == nil", "True"},
        {"local a = ByteArray.New(2) over({3, 4}):ReadArrayByte(a) return hex(a)", "0304"},
    });
}

// Narrowing drops high bits and then reads the rest in the target's sign, so 65535 becomes -1 as a
// short and 257 becomes 1 as a byte. Nothing is clamped and no error is raised.
TEST_F(WireScripts, ConversionsKeepTheLowBits) {
    // The three set bits lie far apart to show where each cut falls: 32 bits keep 65536 + 2 =
    // 65538, while 16 and 8 bits keep only the 2.
    Run("wide = int64.New('1099511693314')"); // 2 ^ 40 + 2 ^ 16 + 2
    // FLOAT_IS_ZERO works with a tolerance that takes in 0.0005 but not -0.01. The byte helpers
    // use the stream's order, low byte first, so 258 becomes 0201 as a ushort and 02010000 as a
    // uint.
    Expect({
        {"return Helper.INT64_TO_INT(wide), Helper.INT64_TO_UINT(wide), Helper.INT64_TO_USHORT(wide), "
         "Helper.INT64_TO_SHORT(wide), Helper.INT64_TO_BYTE(wide), Helper.INT64_TO_UINT64(wide) == uint64.New("
         "'1099511693314')",
         "65538|65538|2|2|2|True"},
        {"return Helper.UINT64_TO_INT(big), Helper.UINT64_TO_UINT(big), Helper.UINT64_TO_INT64(big)",
         "-2|4294967294|-2"},
        {"return Helper.UINT_TO_INT(4294967295), Helper.INT_TO_UINT(-1), Helper.INT_TO_SHORT(65535), "
         "Helper.INT_TO_USHORT(-1), Helper.INT_TO_BYTE(257)",
         "-1|4294967295|-1|65535|1"},
        {"return Helper.USHORT_TO_SHORT(65535), Helper.SHORT_TO_USHORT(-1), Helper.SHORT_TO_BYTE(-1), "
         "Helper.USHORT_TO_BYTE(258)",
         "-1|65535|255|2"},
        {"return Helper.MAX(-1, 2), Helper.MIN(-1, 2), Helper.FLOAT_IS_ZERO(0.0005), Helper.FLOAT_IS_ZERO(-0.01)",
         "2|-1|True|False"},
        {"local b = ByteArray.New(2) Helper.UShortToByte(b, 258) return hex(b), hex(Helper.UintsToBytes("
         "UIntArray.New({258})))",
         "0201|02010000"},
    });
}

// Sizes named by a script are held against the real array: a claim of 1e9 over two bytes still
// refuses WriteInt, and the refused write uses up no room, so WriteShort fits afterwards. A
// negative size or a stream without Init leaves no room at all. A text whose count says 2147483647
// with nothing behind it reads as False and an empty text.
TEST_F(WireScripts, AStreamStaysInsideItsBuffer) {
    // A boolean or a uint64 object tells Write how many bytes it needs, but a plain Lua number
    // does not, so such a call is refused instead of picking a width.
    const char* noWidth = "a number has no width: use an operation that names one, as WriteInt or ReadInt";
    // The global s is made once and then survives a row of refused calls, after which its write
    // size is still 0 and IsFail is False. In the last two rows the weak table shows that the
    // container itself was collected, yet its bytes live on through the stream. The 50 new
    // containers would likely overwrite freed memory, and 'abcd' must still read as hex 64636261,
    // which is 1684234849.
    Expect({
        {"local s = over(2, 1e9) return s:WriteInt(1), s:WriteShort(1)", "False|True"},
        {"return over(2, -5):WriteByte(1), PacketStream.New():WriteByte(1), PacketStream.New():ReadByte()",
         "False|False|255"},
        {"local s, a = over(8), ByteArray.New(2) return s:WriteWriteSize(a, 3), s:Write(a, -1), s:GetWriteSize()",
         "False|False|0"},
        {"local s, a = over(8), ByteArray.New(2) return s:ReadReadSize(a, 3), s:Read(a, -2^31), s:GetReadSize()",
         "False|False|0"},
        {"return over({255, 255, 255, 127}):ReadString()", "False|"},
        {"s = over(8) s:WriteString(nil)", "null reference: the text"},
        {"s:WriteArrayInt(nil)", "null reference: argument 2 is nil"},
        {"s:ReadArrayInt(ByteArray.New(4))",
         "bad argument #2 to 'ClientLogic.PacketStream.ReadArrayInt' (IntArray expected, got ByteArray)"},
        {"s:Write(1)", noWidth},
        {"s:Read(1)", noWidth},
        {"s.WriteInt(CustomBitArray.New(1), 1)",
         "bad argument #1 to 'ClientLogic.PacketStream.WriteInt' (PacketStream expected, got CustomBitArray)"},
        {"return s:GetWriteSize(), s:IsFail()", "0|False"},
        // it keeps a buffer that the script has let go of
        {"local field = CustomArrayByte.New(4) watch = setmetatable({field}, {__mode = 'v'}) field:SetString('abcd') "
         "s:Init(field:GetBuf(), 4)",
         ""},
        {"collectgarbage() collectgarbage() for i = 1, 50 do CustomArrayByte.New(4) end return watch[1], s:ReadUInt()",
         "|1684234849"},
    });
}

// A stream that C++ passes to a script by reference lives on the C++ stack, so the script's handle
// has to go dead when the call returns, even if the script stored it in a global.
TEST_F(WireScripts, AStreamOfTheClientIsLentForOneCall) {
    // The stream writes into body, so body must outlive it and may be resized only once the script
    // has finished. Cutting to the write size leaves 2 of the 8 bytes after WriteShort(513), which
    // are 1 and 2.
    lua.GetModule("Test").Function("Build", [](const std::function<void(PacketStream&)>& write) {
        std::vector<uint8_t> body(8);
        PacketStream stream;
        stream.Init(body);
        write(stream);
        body.resize(static_cast<std::size_t>(stream.GetWriteSize()));
        return body;
    });
    // The last row shows that a script may not point a borrowed stream at an array of its own:
    // Init raises an error even during the call, while the stream is still there.
    Expect({
        {"return table.concat(Test.Build(function(s) kept = s s:WriteShort(513) end), ' ')", "1 2"},
        {"kept:WriteInt(1)", "null reference: the PacketStream is gone"},
        {"CustomBitArray.New(8):Read(kept)", "null reference: the PacketStream is gone"},
        {"Test.Build(function(s) ok = pcall(s.Init, s, ByteArray.New(99), 99) end) return ok", "False"},
    });

    // The field belongs to this function, while the stream made in attach belongs to Lua and could
    // be collected much later. Lending the field must therefore fail once its buffer is still held
    // after the call.
    CustomArrayByte<> field(4);
    Run("function attach(field) PacketStream.New():Init(field:GetBuf(), 4) end");
    EXPECT_THROW(lua.GetFunction("attach").Call(script::Lent(field)), script::ScriptError) << "the field ends first";
}

// The type is named by a string, which decides width, sign and invalid value: 255 for 'byte', -1
// for 'int'. SizeOf('bool') is 4, although a stream writes a bool as one byte. GetValue parses
// text, takes the default for nil, and refuses 256 as a byte instead of cutting it.
TEST_F(WireScripts, ValueHelper) {
    // FIX_VALUE lets the lower limit win when the limits cross: 7 between 9 and 3 gives 9. Between
    // leaves out its upper end. Array conversions want whole elements, so seven bytes give nil for
    // ints. Memset's third argument is an end, not a count: with 3 and start 1 it sets slots 1 and
    // 2, giving 07010107, and limits far outside are cut to the array.
    Expect({
        {"return Helper.INVALID_ID('byte'), Helper.INVALID_ID('int'), Helper.INVALID_ID('ulong'), "
         "Helper.SizeOf('bool')",
         "255|-1|18446744073709551615|4"},
        {"return Helper.GetValue('byte', '12', 1), Helper.GetValue('int', nil, 7), (pcall(Helper.GetValue, 'byte', "
         "256, 0))",
         "12|7|False"},
        {"local b = Helper.GetObjectToByte('ulong', big) return hex(b), Helper.GetByteToObject('short', b, 8), "
         "Helper.IS_INVALID_ID(1, 2)",
         "FEFFFFFFFFFFFFFF|-2|True"},
        {"return Helper.INVALID_ID('double')", "'double' is no type of value"},
        {"return Helper.IS_VALID(-1), Helper.IS_VALID(4294967295), Helper.IS_VALID(255), Helper.IS_VALID(false)",
         "False|False|True|False"},
        {"return Helper.IS_INVALID_ID(big), Helper.IS_INVALID_ID(big + 1), Helper.IS_INVALID_ID(int64.New(-1))",
         "False|True|True"},
        {"return Helper.FIX_VALUE(7, 9, 3), Helper.FIX_VALUE(big, 1, 10), Helper.FIX_VALUE(int64.New(-2), 1, 10)",
         "9|10|1"},
        {"return Helper.Between(10, 0, 10), Helper.UpperBound(-2.5), Helper.UpperBound(0/0)", "False|-3|0"},
        {"return Helper.UINT64_TO_INT64(big), Helper.UINT64_TO_UINT(big), Helper.INT_TO_BYTE(300)", "-2|4294967294|44"},
        {"local b = ByteArray.New(8) Helper.ULongToByte(b, big) return Helper.ToULong(b) == big, Helper.ToUInt(b), "
         "Helper.ToUShort(nil)",
         "True|0|0"},
        {"Helper.UIntToByte(ByteArray.New(3), 1)", "index 4 is outside of a list of 3"},
        {"return Helper.BytesToInts(ByteArray.New(7)) == nil, "
         "Helper.BytesToUints(Helper.IntsToBytes(IntArray.New({-1})))[0]",
         "True|4294967295"},
        {"return Helper.BytesTo('short', Helper.ToBytes(UShortArray.New({1, 65534})))[1], Helper.BytesTo('int', "
         "ByteArray.New(0))",
         "-2|"},
        {"local a = ByteArray.New(4) Helper.Memset(a, 7, 1e9, -5) Helper.Memset(a, 1, 3, 1) return hex(a)", "07010107"},
        {"local a = ByteArray.New(4) return Helper.Memcmp_Byte(a, 0, a, 0, 4), Helper.Memcmp_Byte(a, 2^31, a, 0, 2^31)",
         "True|False"},
    });
}

// Text is cut by bytes, not characters: '你好' needs six, so four slots keep E4BDA0E5 and the half
// character reads back as U+FFFD. Copying three bytes in leaves the fourth slot as it was, hence
// 'abc!'.
TEST_F(WireScripts, BytesBitsAndTexts) {
    // Bit 9 is bit 1 of the second byte, so bits 0 and 9 give 0102, and setting bit 12 of 12 is
    // ignored. A FixedString keeps longer text in memory but sends only its capacity: 'abc' in two
    // places goes out as 026162. The suffix of its name sets the width of the count before the
    // text.
    Expect({
        {"f = CustomArrayByte.New(4) f:SetString('你好') return f:GetString(), wire(f)", "你\uFFFD|E4BDA0E5"},
        {"f:GetBuf()[3] = 33 return f:GetString(), f:GetBuf() == f:GetBuf()", "你!|True"},
        {"f:CopyFrom(ByteArray.New({97, 98, 99})) local g = CustomArrayByte.New(4) f:CopyTo(g) return g:GetString(), "
         "g:Compare(f)",
         "abc!|True"},
        {"b = CustomBitArray.New(12) b[0] = true b:Set(9, true) b[12] = true return wire(b), b[9], b[-1], b:Get(12, "
         "true)",
         "0102|True|False|True"},
        {"b:GetData()[0] = 255 return b:GetValidNum()", "9"},
        {"local c = CustomBitArray.New(12) local was = c == b c:CopyFrom(b) return was, c == b, c == f, c == nil",
         "False|True|False|False"},
        {"b:CleanUp(-2^31, 3) local half = wire(b) b:CleanUp() return half, wire(b)", "0002|0000"},
        {"local t = FixedString_byte.New(2) t:SetString('abc') return wire(t), t:GetString(), t:GetPacketSize()",
         "026162|abc|3"},
        {"local t = FixedString_ushort.New(9) t:Read((over({1, 0, 120}))) return t:GetString()", "x"},
        {"return wire(FixedString_int.New(9))", "00000000"},
        {"FixedString_int.New(9):SetString(nil)", "null reference: the text"},
        {"return CustomArrayByte.New(-1)", "a container of -1 slots"},
        {"return CustomBitArray.New(-1)", "a capacity of -1"},
        {"return FixedString_int.New(-1)", "a capacity of -1"},
        {"f:Compare(nil)", "null reference: argument 2 is nil"},
        {"f:CopyFrom(b)", "invalid arguments to method: ClientLogic.CustomArrayByte.CopyFrom"},
    });
}

// A model starts with a flag byte and sends its four value bytes only if that flag is set, so an
// untouched one takes a single byte.
TEST_F(WireScripts, WhatACharacterWearsTravelsByItself) {
    // The list has 55 slots, with 54 as the last. One filled model of 5 bytes and 54 empty ones of
    // 1 byte make the 59 written. Flags count in the comparison, so clearing one makes equal
    // models differ.
    Expect({
        {"a, b = EquipModel.New(), EquipModel.New() a:SetItemID(5) return wire(a), wire(b), a == b",
         "01050000F0|00|False"},
        {"b:Read((over({1, 5, 0, 0, 240}))) return a == b, b:GetPacketSize()", "True|5"},
        {"b.UpdateFlag[0] = false return a == b", "False"},
        {"l, m = EquipModelList.New(), EquipModelList.New() l.Model[54]:CopyFrom(a) local stream, bytes = over(60) "
         "l:Write(stream) m:Read((over(bytes:ToTable()))) return stream:GetWriteSize(), l == m, m.Model[54] == a, "
         "m == EquipModelList.New()",
         "59|True|True|False"},
    });
}

// CArray sends all its slots without a count, including the filler, while CustomArrayValue sends a
// count byte and then only the used ones.
TEST_F(WireScripts, EveryIntegerTypeHasItsContainersAndItsComparer) {
    // Reading list[1] past the single entry gives the type's invalid value. Compare sorts larger
    // values first, which reveals the sign: the invalid byte 255 is above 1 and gives -1, the
    // invalid short -1 is below 1 and gives 1.
    Run(R"(
        function try(type, name)
            local comparer = ClientLogic['ComparerCustomArrayValue' .. name].GetStaticIns()
            local none = Helper.INVALID_ID(type)
            local array = ClientLogic['CArray_' .. type].New(2, comparer, none)
            local list = ClientLogic['CustomArrayValue_' .. type].New(3, comparer)
            array:Add(5)
            list:Add(array[0])
            return wire(array), wire(list), list[1] == none, comparer:Compare(none, 1)
        end)");
    Expect({
        {"return try('byte', 'Byte')", "05FF|0105|True|-1"},
        {"return try('short', 'Short')", "0500FFFF|010500|True|1"},
        {"return try('ushort', 'Ushort')", "0500FFFF|010500|True|-1"},
        {"return try('int', 'Int')", "05000000FFFFFFFF|0105000000|True|1"},
        {"return try('uint', 'UInt')", "05000000FFFFFFFF|0105000000|True|-1"},
        {"return try('long', 'Long')", "0500000000000000FFFFFFFFFFFFFFFF|010500000000000000|True|1"},
        {"return try('ulong', 'ULong')", "0500000000000000FFFFFFFFFFFFFFFF|010500000000000000|True|-1"},
    });
}

// GetBuf and ToArray return views, not copies: a write through slots is found by the container,
// and the view stays usable after the container's last name is dropped.
TEST_F(WireScripts, ContainersAreLiveAndKeepToTheirSlots) {
    // Writes outside the slots are ignored and such reads give the invalid value, here 0; Set and
    // Add report -1. SetSize is cut to the capacity, so 1e9 becomes 2. An incoming count of 3 for
    // two slots leaves the list empty. Finding big - 1 must fail, although both numbers would be
    // the same as a double.
    Expect({
        {"a = CArray_int.New(2, ints, 0) slots = a:GetBuf() slots[1] = 7 a[0] = 6 return a:Find(7), slots[0], "
         "a:IsFull()",
         "1|6|True"},
        {"a[2] = 9 a[-1] = 9 return a[2], a[-1], a:Set(2^31, 1), a:Add(1)", "0|0|-1|-1"},
        {"a = nil collectgarbage() collectgarbage() return slots[1]", "7"},
        {"l = CustomArrayValue_int.New(2, 'ushort', ints) l:ToArray()[1] = 4 l:SetSize(1e9) return wire(l)",
         "02000000000004000000"},
        {"l:SetSize(-3) l:Set(200, 1) return l:GetSize(), wire(l)", "0|0000"},
        {"l:Read((over({3, 0, 1, 1, 1, 1}))) return l:GetSize()", "0"},
        {"l:CleanUp(0) l:Set(1, 8) l:Remove(8, 3) return l:GetSize(), l[0], l[1]", "2|-1|3"},
        {"local g = CustomArrayValue_ulong.New(1, ComparerCustomArrayValueULong.New()) g:Add(big) return g[0] == big, "
         "g:Find(big - 1)",
         "True|-1"},
        {"return ints == ComparerCustomArrayValueInt.GetStaticIns()", "True"},
        {"return CArray_int.New(2^30, ints, 0)", "a container of 1073741824 slots"},
        {"return CArray_byte.New(2, ints, 0)", "invalid arguments to ctor method: ClientLogic.CArray_byte.New"},
        {"l:CopyFrom(CArray_int.New(2, ints, 0))", "bad argument #2 to 'ClientLogic.CustomArrayValue_int.CopyFrom' "
                                                   "(CustomArrayValue_int expected, got CArray_int)"},
    });
}
