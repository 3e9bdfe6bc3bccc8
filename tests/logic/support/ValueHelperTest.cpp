/*
 * Checks conversions between numbers, variants, texts and raw bytes at the edges of their ranges.
 * Numbers are read from bytes with the low byte first. Input that doesn't fit is treated in two
 * ways: the small helpers clamp it or give an empty result, while GetValue and the copies of
 * native layouts throw.
 */
#include "logic/support/ValueHelper.h"

#include "base/Variant.h"
#include "logic/records/items/ItemBox.h"
#include "logic/wire/DynamicArea.h"
#include "support/logic/WireBytes.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(ValueHelper, IdsRangesAndBytes) {
    EXPECT_EQ(ValueHelper::INVALID_ID<uint16_t>(), 0xFFFF);
    EXPECT_FALSE(ValueHelper::IS_VALID(0.0f));
    EXPECT_TRUE(ValueHelper::IS_VALID(uint8_t{254}));
    EXPECT_FALSE(ValueHelper::IS_INVALID_ID(5, 5));
    EXPECT_TRUE(ValueHelper::IS_INVALID_ID(5, 5u)) << "another kind is another value";
    EXPECT_FALSE(std::signbit(ValueHelper::fabs(-0.0f)));
    // A value below the lower bound becomes that bound, even where it lies above the upper one.
    EXPECT_EQ(ValueHelper::FIX_VALUE(7, 9, 3), 9);
    EXPECT_EQ(ValueHelper::FIX_VALUE(8, 1, 3), 3);
    EXPECT_FALSE(ValueHelper::Between(10, 0, 10));
    EXPECT_EQ(ValueHelper::UpperBound(-2.5f), -3);
    EXPECT_EQ(ValueHelper::UpperBound(1e20f), 2147483647);
    EXPECT_EQ(ValueHelper::ToUInt(Bytes("0102030405")), 0u);
    EXPECT_EQ(ValueHelper::BytesToInts(Bytes("0100000002000000")), (std::vector<int32_t>{1, 2}));
    EXPECT_TRUE(ValueHelper::BytesToInts(Bytes("01000000020000")).empty());
    EXPECT_EQ(ValueHelper::SizeOf<bool>(), 4);
    int32_t buf[5] = {};
    // The last two arguments are an end, not included, and a start: 3 and 1 set the places 1 and
    // 2. An end of 100 stops at the array's last place.
    ValueHelper::Memset<int32_t>(buf, 7, 3, 1);
    ValueHelper::Memset<int32_t>(buf, 8, 100, 4);
    EXPECT_EQ(std::vector(buf, buf + 5), (std::vector{0, 7, 7, 0, 8}));
    const auto four = Bytes("01020304");
    EXPECT_TRUE(ValueHelper::Memcmp_Byte(four, 0, four, 0, 4));
    EXPECT_FALSE(ValueHelper::Memcmp_Byte(four, 0, four, 0, 5));
    EXPECT_EQ(ValueHelper::ToMaskUint(210, 3), 0x300D2u);
    EXPECT_EQ(Common::Base::Float3(1, 2.5f, -3).ToString(), "(1,2.5,-3)");
}

TEST(ValueHelper, ConvertsOnlyWhatFits) {
    EXPECT_EQ(ValueHelper::GetValue<int32_t>({}, 9), 9);
    // Halves go to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. No expected value is 9, so
    // falling back to the default would show.
    const std::pair<base::Variant, int> toByte[] = {{255, 255}, {true, 1}, {2.5, 2},
                                                    {3.5f, 4},  {-0.5, 0}, {" 12 ", 12}};
    for (const auto& [value, expected] : toByte)
        EXPECT_EQ(ValueHelper::GetValue<uint8_t>(value, 9), expected) << value.Print();
    // 255.5 is rounded before its range is checked: it becomes 256 and no longer fits.
    for (const base::Variant& value : base::VariantList{256, -1, 255.5, std::nan(""), "256", "-1", ~uint64_t{0}})
        EXPECT_THROW(ValueHelper::GetValue<uint8_t>(value, 9), base::Overflow) << value.Print();

    EXPECT_EQ(ValueHelper::GetValue<uint64_t>("18446744073709551615", 0), ~uint64_t{0});
    EXPECT_EQ(ValueHelper::GetValue<int64_t>(-0x1p63, 0), INT64_MIN);
    EXPECT_THROW(ValueHelper::GetValue<int64_t>(0x1p63, 0), base::Overflow);
    EXPECT_THROW(ValueHelper::GetValue<int64_t>(uint64_t{1} << 63, 0), base::Overflow);
    EXPECT_EQ(ValueHelper::GetValue<float>("1.5", 0), 1.5f);
    EXPECT_TRUE(ValueHelper::GetValue<bool>("True", false));
    EXPECT_THROW(ValueHelper::GetValue<int32_t>("1.5", 0), base::FormatError);
    EXPECT_THROW(ValueHelper::GetValue<int32_t>(base::Vec3(), 0), base::InvalidCast);
}

TEST(ValueHelper, CopiesNativeLayouts) {
    // The int 0x102 and the byte 5 are followed by three bytes of padding; bb lies past the size
    // of 8.
    const BOX_POS pos = ValueHelper::GetByteToObject<BOX_POS>(Bytes("02010000 05 aaaaaa | bb"), 8);
    EXPECT_EQ(pos, BOX_POS(5, 0x102));
    EXPECT_EQ(ValueHelper::GetObjectToByte(pos), Bytes("02010000 05 000000")) << "padding tells nothing";
    EXPECT_EQ(ValueHelper::GetObjectToByte(true), Bytes("01000000"));
    // A native bool takes four bytes and is true if they aren't zero: 00020000 is 512.
    EXPECT_TRUE(ValueHelper::GetByteToObject<bool>(Bytes("00020000"), 4));

    const std::vector<uint8_t> bytes(36);
    EXPECT_EQ(ValueHelper::GetByteToObject<DynamicArea>(bytes, 36), DynamicArea());
    for (const int size : {-1, 35, 37})
        EXPECT_THROW(ValueHelper::GetByteToObject<DynamicArea>(bytes, size), base::ArgumentError) << size;
}
