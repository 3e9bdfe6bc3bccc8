#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace ClientLogic {

/// The password form and token of the login, its checksums, and the hash that keys tables and columns by name.
class EncryptAPI {
public:
    /// Values that the deployment shares with the server. They come from outside and are never logged.
    struct Secrets {
        std::string reloginKey; // 16 characters each
        std::string passwordKey;
        std::uint32_t risingWeight = 0; // of the byte checksum
        std::uint32_t fallingWeight = 0;
        std::uint32_t equalWeight = 0;
        std::uint32_t multiplier = 0;
    };
    /// Returns those that it replaces.
    static Secrets SetSecrets(Secrets secrets);

    using Block = std::array<std::uint8_t, 16>;
    /// The 32 bytes that stand for the password in the login request. ArgumentError for an empty password.
    static std::array<std::uint8_t, 32> EncPassword(std::string_view password);
    /// Deciphers the relogin token into `output`. Returns the size of `output`, 0 when anything fails.
    static int DECOther(std::span<const std::uint8_t> token, std::span<std::uint8_t> output);

    // One block of AES-128. Inputs and keys longer than 16 bytes are cut, shorter ones end in zeros.
    static Block AESEncrypt_ECB16(std::span<const std::uint8_t> plain, std::span<const std::uint8_t> key);
    static Block AESDecrypt_ECB16(std::span<const std::uint8_t> cipher, std::span<const std::uint8_t> key);

    /// 32 upper-case hexadecimal digits; "" for an empty text.
    static std::string MD5Encrypt(std::string_view text);

    /// The checksum of the login challenge and of the message layouts.
    static std::uint32_t CRC(std::span<const std::uint8_t> bytes);
    /// The name hash: "abc" gives 73029, "" gives 0.
    static std::uint32_t CRC(std::string_view text);
};

} // namespace ClientLogic
