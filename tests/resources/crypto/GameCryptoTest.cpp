/*
 * Tests the ciphers, file helpers and small text functions of GameCrypto. Some results are pinned
 * to fixed bytes, because data that is already stored must stay readable; the rest are checked by
 * enciphering and deciphering again. Further tests fix the exact error messages and the way data
 * is lengthened depending on GameConfig::PLATFORM_ID. Tests that use settings or files first
 * create a ClientFolders.
 */
#include "resources/crypto/GameCrypto.h"

#include "base/Error.h"
#include "base/Text.h"
#include "support/game/ClientFolders.h"

using Utility::GameCrypto;

namespace {

constexpr const char* Secret = "7c3e9b54";

// Returns the message of a base::Error, or an empty string if the call succeeds. Other exceptions
// pass through and fail the test.
template<class F>
std::string FailureOf(F&& call) {
    try {
        call();
    } catch (const base::Error& error) {
        return error.what();
    }
    return {};
}

} // namespace

TEST(GameCrypto, GivesTheBytesThatPackagesHold) {
    ClientFolders client;
    GameConfig::PLATFORM_ID = "1";
    const std::string stored = "6b08de7f8bc8cd8d000e04fe6583bf93";
    // The three bytes fill one block of 16, hence 32 hex digits. AESEncryptBytes returns raw
    // bytes, while AESEncrypt below returns Base64.
    EXPECT_EQ(base::ToHex(GameCrypto::AESEncryptBytes("\1\2\3", Secret, Secret)), stored);
    const std::string bytes = GameCrypto::AESEncryptBytes("\1\2\3", Secret, Secret);
    EXPECT_EQ(GameCrypto::AESDecryptBytes(bytes, Secret, Secret), "\1\2\3");
    EXPECT_EQ(GameCrypto::AESEncrypt("abc", Secret, Secret), "eK3WsMMHk2D8DKQscV5Bmf==");
    EXPECT_EQ(GameCrypto::AESDecrypt("eK3WsMMHk2D8DKQscV5Bmf==", Secret, Secret), "abc");
    // made with another program
    EXPECT_EQ(GameCrypto::DESEncrypt("abc", "12345678"), "LIUgiqq+P/E=");
    EXPECT_EQ(GameCrypto::RC2Encrypt("abc", "0123456789abcdef"), "hXH9U+Qk+xQ=");
}

TEST(GameCrypto, LengthensDataByThePlatform) {
    ClientFolders client;
    // Without a platform the data stays as it is.
    EXPECT_EQ(GameCrypto::EncryptByte("xyz"), "xyz");
    GameConfig::PLATFORM_ID = "1";
    // Each added byte holds its own position: after three bytes come 3 to 10.
    EXPECT_EQ(GameCrypto::EncryptByte("xyz"), "xyz\3\4\5\6\7\x08\x09\x0a");
    GameConfig::PLATFORM_ID = "40";
    const std::string longer = GameCrypto::EncryptByte("x");
    // Platform 40 adds 320 bytes to the one given. Positions are kept modulo 256, so 255 is
    // followed by 0, and the last byte, at position 320, is 64.
    ASSERT_EQ(longer.size(), 321u);
    EXPECT_EQ(longer.substr(254, 4), std::string("\xfe\xff\0\1", 4));
    EXPECT_EQ(longer.back(), 64);
    EXPECT_EQ(GameCrypto::DecryptByte(longer), "x");
    // The 319 bytes left are fewer than the 320 that this platform adds, so there is nothing to
    // cut back to.
    EXPECT_THROW(GameCrypto::DecryptByte(longer.substr(1, 319)), base::FormatError);
    GameConfig::PLATFORM_ID = "channel";
    // The platform must be a number, or the length to add can't be worked out.
    EXPECT_THROW(GameCrypto::EncryptByte("x"), base::FormatError);
}

TEST(GameCrypto, GivesBackWhatItEnciphered) {
    ClientFolders client;
    GameConfig::PLATFORM_ID = "3";
    const std::string file = client.root / "plain", secret = client.root / "secret", back = client.root / "back";
    // One text is shorter than a block, one fills a block exactly, and one holds a zero byte in
    // its middle. The explicit length of 10 (two characters of 3 bytes, the zero and "end") keeps
    // that last one from being cut short.
    for (const std::string& text : {std::string("a"), std::string(16, 'b'), std::string("剧本\0end", 10)}) {
        EXPECT_EQ(GameCrypto::AESDecryptBytes(GameCrypto::AESEncryptBytes(text, Secret, "iv"), Secret, "iv"), text);
        EXPECT_EQ(GameCrypto::AESDecrypt(GameCrypto::AESEncrypt(text, Secret, "iv"), Secret, "iv"), text);
        EXPECT_EQ(GameCrypto::DES3Decrypt(GameCrypto::DES3Encrypt(text, "key-one1", "key-two2", "key-3333"), "key-one1",
                                          "key-two2", "key-3333"),
                  text);
        EXPECT_EQ(GameCrypto::RC2Decrypt(GameCrypto::RC2Encrypt(text, "short"), "short"), text);
        // The same function serves both directions: applied twice with the same key, it gives the
        // input back.
        EXPECT_EQ(GameCrypto::DecryptionAssetBundle(GameCrypto::DecryptionAssetBundle(text, "xor"), "xor"), text);

        client.Write("plain", text);
        // The deciphered file is compared byte for byte. The target files are reused in every
        // round, so old content must be replaced completely.
        EXPECT_TRUE(GameCrypto::AESEncryptFile(file, secret, Secret, "iv"));
        EXPECT_TRUE(GameCrypto::AESDecryptFile(secret, back, Secret, "iv"));
        EXPECT_EQ(base::ReadFile(back), text);
        EXPECT_TRUE(GameCrypto::AESEncryptStringToFile(text, secret, Secret, "iv"));
        EXPECT_EQ(GameCrypto::AESDecryptFileToString(secret, Secret, "iv"), text);
    }
    GameCrypto::AESEncryptObjectToFile(secret, base::Variant(7), Secret, "iv");
    EXPECT_EQ(GameCrypto::AESDecryptFileToObject(secret, Secret, "iv").ToInt32(), 7);
}

TEST(GameCrypto, SaysWhatIsWrong) {
    ClientFolders client;
    client.Write("file", "content");
    const std::string file = client.root / "file", none = client.root / "none";
    // Each case pairs a call with the exact message expected, where "*" accepts any message that
    // isn't empty. Callers may see these texts, so a changed wording or a different check
    // answering first fails here.
    const struct {
        std::function<void()> call;
        std::string failure;
    } cases[] = {
        {[] { GameCrypto::AESEncryptBytes("", Secret, Secret); }, "data is null"},
        {[] { GameCrypto::AESEncryptBytes("x", "", Secret); }, "dt key is null"},
        {[] { GameCrypto::AESEncryptBytes("x", Secret, ""); }, "dt key is null"},
        {[] { GameCrypto::AESEncrypt("", Secret, Secret); }, "dt file is null"},
        {[] { GameCrypto::AESDecrypt("", Secret, Secret); }, "dt file is null"},
        {[] { GameCrypto::AESDecrypt("no Base64!", Secret, Secret); }, "*"},
        {[] { GameCrypto::AESDecrypt("eK3WsMMHk2D8DKQscV5Bmf==", "other", Secret); }, "the data can't be deciphered"},
        {[] { GameCrypto::AESDecryptBytes("not a block", Secret, Secret); }, "the data can't be deciphered"},
        {[&] { GameCrypto::AESEncryptFile(none, file, Secret, Secret); }, "Path is no exists\uFFFD\uFFFD"},
        {[&] { GameCrypto::AESEncryptFile(file, none, "", Secret); }, "dt key is null"},
        {[&] { GameCrypto::AESDecryptFileToObject(none, Secret, Secret); }, none + " is no exists!"},
        {[&] { GameCrypto::AESEncryptObjectToFile(file, {}, Secret, Secret); }, "targetObject is error!"},
        {[] { GameCrypto::MD5Encrypt(""); }, "dt file is null"},
        {[] { GameCrypto::DESEncrypt("x", "1234567"); }, "\uFFFD\uFFFDԿ\uFFFD\uFFFD\uFFFD\uFFFDΪ8λ"},
        {[] { GameCrypto::RC2Encrypt("x", "1234"); }, "\uFFFD\uFFFDԿ\uFFFD\uFFFD\uFFFD\uFFFDΪ5-16λ"},
        {[] { GameCrypto::RC2Encrypt("x", "12345678901234567"); }, "\uFFFD\uFFFDԿ\uFFFD\uFFFD\uFFFD\uFFFDΪ5-16λ"},
        {[] { GameCrypto::DecryptionAssetBundle("x", ""); }, "*"},
    };
    for (const auto& [call, failure] : cases) {
        const std::string found = FailureOf(call);
        if (failure == "*")
            EXPECT_NE(found, "") << &call - &cases[0].call;
        else
            EXPECT_EQ(found, failure);
    }
    // The missing path was also the target of a call with an empty key. That call must fail before
    // it creates the file.
    EXPECT_FALSE(std::filesystem::exists(none));
    // The same key and vector work with valid data, so the failures above come from the bad
    // arguments.
    EXPECT_NO_THROW(GameCrypto::AESDecrypt(GameCrypto::AESEncrypt("abc", Secret, Secret), Secret, Secret));
}

TEST(GameCrypto, CutsTextsByCharacters) {
    // Lengths count characters, not bytes: 4 gives "abc剧", which takes 6 bytes. Zero and negative
    // lengths give an empty text, and a length past the end gives the whole text.
    const struct {
        int length;
        const char* part;
    } cases[] = {{-1, ""}, {0, ""}, {3, "abc"}, {5, "abc剧本"}, {9, "abc剧本"}, {4, "abc剧"}};
    for (const auto& [length, part] : cases) EXPECT_EQ(GameCrypto::GetStringByLength("abc剧本", length), part);
    // The digest is written in upper-case hex digits.
    EXPECT_EQ(GameCrypto::MD5Encrypt("abc"), "900150983CD24FB0D6963F7D28E17F72");
}
