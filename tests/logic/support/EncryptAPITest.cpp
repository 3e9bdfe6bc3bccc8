/*
 * Checks hashes, a block cipher and the byte forms of the login against fixed values. Hex turns a
 * container of bytes into text so that a mismatch can be read, and Range builds keys and plain
 * bytes from a run of numbers. The login forms need shared keys, which SetTestSecrets puts in
 * place, so the order inside that test matters.
 */
#include "logic/support/EncryptAPI.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/Text.h"
#include "support/logic/ManualClock.h"
#include "support/logic/TestSecrets.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {
template<class Bytes>
std::string Hex(const Bytes& bytes) {
    return base::ToHex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}
std::vector<std::uint8_t> Range(int from, int count, int step = 1) {
    std::vector<std::uint8_t> bytes;
    for (int i = 0; i < count; ++i) bytes.push_back(static_cast<std::uint8_t>(from + i * step));
    return bytes;
}
} // namespace

TEST(EncryptAPI, HashesNames) {
    EXPECT_EQ(EncryptAPI::CRC("a"), 64u);
    EXPECT_EQ(EncryptAPI::CRC("abc"), 73029u);
    EXPECT_EQ(EncryptAPI::CRC("Item"), 1567246u);
    EXPECT_EQ(EncryptAPI::CRC(""), 0u);
    // U+0161 keeps its low byte 0x61, which is 'a', so the hash equals that of abc.
    EXPECT_EQ(EncryptAPI::CRC("\u0161bc"), 73029u) << "only the low byte of each unit counts";
}

TEST(EncryptAPI, EnciphersOneBlock) {
    // the example of the published standard
    const auto key = Range(0, 16), plain = Range(0, 16, 0x11);
    const auto cipher = EncryptAPI::AESEncrypt_ECB16(plain, key);
    EXPECT_EQ(Hex(cipher), "69c4e0d86a7b0430d8cdb78070b4c55a");
    EXPECT_EQ(Hex(EncryptAPI::AESDecrypt_ECB16(cipher, key)), Hex(plain));
    // Ten bytes are filled up with zeros to sixteen, and of twenty only the first sixteen count,
    // so both inputs decipher the same block.
    const auto ten = Range(1, 10);
    auto padded = ten;
    padded.resize(20);
    padded[17] = 9; // beyond the block
    EXPECT_EQ(EncryptAPI::AESDecrypt_ECB16(ten, key), EncryptAPI::AESDecrypt_ECB16(padded, key));
}

TEST(EncryptAPI, BuildsTheFormsOfTheLogin) {
    ManualClock clock;
    // Must run before SetTestSecrets: the missing keys are what makes it throw.
    EXPECT_THROW(EncryptAPI::EncPassword("secret"), base::InvalidOperation) << "no keys yet";
    SetTestSecrets();
    base::LogRecorder log;
    // The first half enciphered, the second the digest's own digits.
    EXPECT_EQ(Hex(EncryptAPI::EncPassword("secret")),
              "1bbb086b908f5e2344664d0eb7bf2808" + base::ToHex("8EAB7690D2A6EE69"));
    EXPECT_THROW(EncryptAPI::EncPassword(""), base::ArgumentError);

    const std::uint8_t token[] = {0x7d, 0xb7, 0x78, 0x63, 0x56, 0x1d, 0xe2, 0xbe,
                                  0xa5, 0xd4, 0x68, 0x77, 0x5f, 0xe1, 0xff, 0xd5};
    std::array<std::uint8_t, 4> output{};
    // The sixteen bytes decipher to a number of four, low byte first: 2a000000 is 42.
    EXPECT_EQ(EncryptAPI::DECOther(token, output), 4);
    EXPECT_EQ(Hex(output), "2a000000");

    EXPECT_EQ(EncryptAPI::CRC(std::vector<std::uint8_t>{5, 0, 0, 0}), 446865u);
    EXPECT_EQ(EncryptAPI::CRC(std::vector<std::uint8_t>{4, 4, 4}), 12428u);
    EXPECT_TRUE(log.Entries().empty());
}
