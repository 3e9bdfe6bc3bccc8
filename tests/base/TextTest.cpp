/*
 * Fixes how text is hashed, repaired, counted, converted between encodings, parsed and printed.
 * Strings are UTF-8 throughout, while lengths and positions in the Utf16 functions count UTF-16
 * units. Input that can't be represented gives a replacement character, a question mark or the
 * nearest number; an unknown encoding name throws instead. Printing and formatting work on the
 * decimal digits of a number, which is why some results differ from rounding its binary value.
 */
#include "base/Text.h"

#include "base/Error.h"
#include "base/Format.h"
#include "base/Numbers.h"

#include <gtest/gtest.h>

using namespace base;

TEST(Text, StringHashIsTheCrcOfTheBytes) {
    EXPECT_EQ(StringHash("Type"), 753727511);
    EXPECT_EQ(StringHash("SubType2"), 451893950);
    EXPECT_EQ(StringHash(""), 0);
    // The value is above the signed maximum, so the hash is negative here.
    EXPECT_EQ(StringHash("123456789"), static_cast<std::int32_t>(0xCBF43926)); // the check value of CRC-32
}

TEST(Text, ACutOrBrokenCharacterGivesOneReplacement) {
    // A valid beginning that breaks off counts as one character: E4 BD gives one U+FFFD. In ED A0
    // 80 the second byte may not follow the first, so there is no such beginning and the three
    // bytes are replaced one by one.
    const struct {
        std::string_view bytes;
        std::string_view text;
    } cases[] = {
        {"a\xE4\xBD\xA0", "a\xE4\xBD\xA0"},     // whole
        {"a\xE4\xBD", "a\uFFFD"},               // three bytes cut to two
        {"\xF0\x9F\x98", "\uFFFD"},             // four cut to three
        {"\xE4\xBDz\xBD", "\uFFFDz\uFFFD"},     // cut by another character; a lone later byte
        {"\xC0\x80", "\uFFFD\uFFFD"},           // longer than needed
        {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"}, // half of a pair
        {"\uFFFD", "\uFFFD"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ValidUtf8(c.bytes), c.text);
        // The two functions must agree: text is valid exactly when the repair changes nothing. A
        // U+FFFD that was there before is no fault.
        EXPECT_EQ(IsValidUtf8(c.bytes), c.bytes == c.text);
    }
}

TEST(Text, CountsUtf16Units) {
    const std::string_view text = "a你😀b"; // 1 + 1 + 2 + 1
    EXPECT_EQ(Utf16Length(text), 5u);
    EXPECT_EQ(Utf16Substring(text, 1, 3), "你😀");
    // Unit 3 is the second half of the emoji, which takes units 2 and 3.
    EXPECT_EQ(Utf16Substring(text, 3), "\uFFFDb") << "half a pair";
    EXPECT_EQ(Utf16Substring(text, 9), "");
    EXPECT_EQ(FromUtf16(ToUtf16(text)), text);
}

TEST(Text, ConvertsEncodings) {
    using namespace std::string_view_literals;
    // The last bytes contain a zero, so they need the sv suffix; a plain literal would end there.
    const struct {
        std::string_view text;
        const char* encoding;
        std::string_view bytes;
    } cases[] = {
        {"你!", "GB2312", "\xC4\xE3!"},
        {"你!", "Big5", "\xA7\x41!"},
        {"😀", "UTF-16LE", "\x3D\xD8\x00\xDE"sv},
    };
    for (const auto& [text, encoding, bytes] : cases) {
        EXPECT_EQ(Encode(text, encoding), bytes) << encoding;
        EXPECT_EQ(Decode(bytes, encoding), text) << encoding;
    }
    // Encoding puts a question mark for what the target lacks; decoding puts U+FFFD for bytes that
    // mean nothing.
    EXPECT_EQ(Encode("a😀b", "GB2312"), "a?b");
    EXPECT_EQ(Decode("a\xFF", "ASCII"), "a\uFFFD");
    EXPECT_THROW(Decode("a", "no such"), ArgumentError);
    EXPECT_THROW(Decode("a", ""), ArgumentError);
}

TEST(Text, DecodingGoesOnBehindABrokenCharacter) {
    using namespace std::string_view_literals;
    // A lone half must not swallow its neighbour: in 3D D8 78 00 the x survives. The UTF-32 case
    // starts with 0x110000, one past the last code point, and ends with three bytes of four. Names
    // of encodings work in lower case too.
    const struct {
        const char* encoding;
        std::string_view bytes, text;
    } cases[] = {
        {"UTF-8", "a\xE4\xBDz\xF0\x9F\x98", "a\uFFFDz\uFFFD"},
        {"UTF-16LE", "\x3D\xD8x\0y\0"sv, "\uFFFDxy"}, // half of a pair
        {"utf-16be", "\xDE\0\0x\0"sv, "\uFFFDx\uFFFD"},
        {"UTF-32LE", "\0\0\x11\0x\0\0\0y\0\0"sv, "\uFFFDx\uFFFD"},
        {"GB2312", "\xC4\xE3\xC4", "你\uFFFD"},
    };
    for (const auto& [encoding, bytes, text] : cases) EXPECT_EQ(Decode(bytes, encoding), text) << encoding;
}

TEST(Numbers, ConvertWithoutSurprises) {
    EXPECT_EQ(ToInt32(-1.9), -1);
    // In C++ the bare cast is undefined for values out of range and for NaN, so these are held at
    // the limit or turned into 0.
    EXPECT_EQ(ToInt32(1e20), 2147483647);
    EXPECT_EQ(ToInt64(9.3e18), std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(ToInt32(std::nan("")), 0);
    // 300.7 is cut to 300, and 300 - 256 = 44.
    EXPECT_EQ(static_cast<std::uint8_t>(ToInt32(300.7)), 44) << "narrower types keep the low bits";

    EXPECT_EQ(RoundToInt(std::nanf("")), 0);
    // A half goes to the even neighbour, so 2.5 gives 2 and not 3.
    EXPECT_EQ(RoundToInt(2.5f), 2);
    // Above the signed 64-bit maximum, so the conversion can't take the way through std::int64_t.
    EXPECT_EQ(FromVariant<std::uint64_t>(1e19), 10000000000000000000u);

    EXPECT_EQ(ParseInt32(" +12\t"), 12);
    EXPECT_EQ(ParseFloat("1.5e2"), 150.0f);
    // The whole text has to be a number that fits; 2147483648 is one too large.
    for (const char* text : {"", " ", "12a", "+-1", "1,5", "0x10", "2147483648", "1 2"})
        EXPECT_FALSE(ParseInt32(text)) << text;
}

TEST(Numbers, PrintAsTheSystemDoes) {
    // Floats print as floats: widened to double first, 0.1f would show digits of its rounding
    // error. Vectors print one decimal, and the tie 2.25 goes to the even 2.2, unlike {0:F1} in
    // the format test.
    const struct {
        Variant value;
        const char* text;
    } cases[] = {{1.5f, "1.5"},         {2.0f, "2"},         {0.1f, "0.1"},
                 {0.1, "0.1"},          {1e20f, "1E+20"},    {1e-5f, "1E-05"},
                 {-0.0f, "0"},          {0.0001f, "0.0001"}, {12345678.0, "12345678"},
                 {true, "True"},        {-7, "-7"},          {Vec3{1, 2.25f, -3}, "(1.0, 2.2, -3.0)"},
                 {INFINITY, "Infinity"}};
    for (const auto& [value, text] : cases) EXPECT_EQ(value.Print(), text);
    EXPECT_EQ(Variant(-1e15).Print(), "-1000000000000000") << "the whole numbers of scripts have no exponent";
    EXPECT_EQ(Variant(VariantList{"", {}, 1, ""}).Print(), ",,1,");
    // The product is really 7.000000000000001; Print drops such noise, and PrintExactly keeps it.
    EXPECT_EQ(Variant(0.07 * 100).Print(), "7");
    EXPECT_EQ(Variant(0.1 + 0.2).Print(), "0.3");
    EXPECT_EQ(Variant(9007199254740991.0).Print(), "9007199254740991") << "an id keeps all digits";
    EXPECT_EQ(Variant(0.1 + 0.2).PrintExactly(), "0.30000000000000004");
}

TEST(Format, FillsPlacesAndLeavesTheRest) {
    // Halves round away from zero: 12.5% gives 13%. A result that rounds to zero loses its sign,
    // so -0.001 leaves nothing under "#.##". Widths count characters, not bytes, so 你 gets two
    // spaces in a field of 3. Places without a value, unclosed ones and huge widths stay as
    // written.
    const struct {
        const char* text;
        Variant value;
        const char* result;
    } cases[] = {
        {"{0}/{0}", 5, "5/5"},
        {"[{0,4}|{0,-4}]", 5, "[   5|5   ]"},
        {"[{0,3}]", "你", "[  你]"},
        {"{{{0}}}", 5, "{5}"},
        {"{0:0.00}", 1.005, "1.01"}, // rounds the digits that are read, not the binary value
        {"{0:##.##}", 0.5, ".5"},
        {"{0:#.##}", 0, ""},
        {"{0:#.##}", -0.001, ""},
        {"{0:00}", 7, "07"},
        {"{0:#,##0}", 1234567, "1,234,567"},
        {"{0:0%}", 0.125, "13%"},
        {"{0:D3}", -7, "-007"},
        {"{0:X4}", 255, "00FF"},
        {"{0:F1}", 2.25, "2.3"},
        {"{0:F}", 9.999, "10.00"},
        {"{0:F0}", 0.285 * 100, "29"}, // 28.499999999999996
        {"{0:D2}", 0.29 * 100, "29"},
        {"{0:N0}", 1e6, "1,000,000"},
        {"{0:0.#}", "text", "text"},
        {"{1} {x} {0", 5, "{1} {x} {0"},
        {"{0,99999}", 5, "{0,99999}"},
        {"{0,-2147483648}", 5, "{0,-2147483648}"},
        {"{0:0%} {0:P}", 0, "0% 0.00%"},
        {"{0:P}", 0.5, "50.00%"},
        {"}{", 5, "}{"},
    };
    // Cut to 100 characters so that a huge width, if it were obeyed, wouldn't flood the failure
    // message.
    for (const auto& [text, value, result] : cases) EXPECT_EQ(Format(text, value).substr(0, 100), result) << text;
}
