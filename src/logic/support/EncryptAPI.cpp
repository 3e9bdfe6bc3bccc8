#include "logic/support/EncryptAPI.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "base/Text.h"

#include <openssl/evp.h>

namespace ClientLogic {

namespace {

base::StaticSlot<EncryptAPI::Secrets, base::ResetStage::Base> secrets;

std::span<const std::uint8_t> Bytes(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

EncryptAPI::Block FirstBlock(std::span<const std::uint8_t> bytes) {
    EncryptAPI::Block block{};
    std::copy_n(bytes.begin(), std::min(bytes.size(), block.size()), block.begin());
    return block;
}

EncryptAPI::Block RunAes(std::span<const std::uint8_t> input, std::span<const std::uint8_t> keyBytes, bool encrypt) {
    const EncryptAPI::Block key = FirstBlock(keyBytes), in = FirstBlock(input);
    std::array<std::uint8_t, 32> out{}; // the library may ask for one block more than it writes
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    int size = 0;
    if (!context || !EVP_CipherInit_ex(context.get(), EVP_aes_128_ecb(), nullptr, key.data(), nullptr, encrypt) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), 0) ||
        !EVP_CipherUpdate(context.get(), out.data(), &size, in.data(), static_cast<int>(in.size())) || size != 16)
        throw base::InvalidOperation("the cipher failed");
    return FirstBlock(out);
}

const std::string& Key(const std::string& key) {
    if (key.empty()) throw base::InvalidOperation("the deployment keys are not set");
    return key;
}

} // namespace

EncryptAPI::Secrets EncryptAPI::SetSecrets(Secrets values) { return std::exchange(secrets.Get(), std::move(values)); }

std::array<std::uint8_t, 32> EncryptAPI::EncPassword(std::string_view password) {
    if (password.empty()) throw base::ArgumentError("the password is empty");
    const std::string digest = MD5Encrypt(password);
    std::array<std::uint8_t, 32> form;
    std::copy_n(digest.begin(), form.size(), form.begin());
    // The second half stays as it is: the server expects the form so.
    const Block first = AESEncrypt_ECB16(form, Bytes(Key(secrets.Get().passwordKey)));
    std::copy(first.begin(), first.end(), form.begin());
    return form;
}

int EncryptAPI::DECOther(std::span<const std::uint8_t> token, std::span<std::uint8_t> output) {
    try {
        const Block plain = AESDecrypt_ECB16(token, Bytes(Key(secrets.Get().reloginKey)));
        std::copy_n(plain.begin(), std::min(output.size(), plain.size()), output.begin());
        return static_cast<int>(output.size());
    } catch (...) {
        base::LogCaughtException("relogin token");
        return 0;
    }
}

EncryptAPI::Block EncryptAPI::AESEncrypt_ECB16(std::span<const std::uint8_t> plain, std::span<const std::uint8_t> key) {
    return RunAes(plain, key, true);
}

EncryptAPI::Block EncryptAPI::AESDecrypt_ECB16(std::span<const std::uint8_t> cipher,
                                               std::span<const std::uint8_t> key) {
    return RunAes(cipher, key, false);
}

std::string EncryptAPI::MD5Encrypt(std::string_view text) {
    if (text.empty()) return {};
    std::array<char, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    if (!EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), &size, EVP_md5(),
                    nullptr))
        throw base::InvalidOperation("the digest failed");
    return base::ToHex({digest.data(), size}, true);
}

std::uint32_t EncryptAPI::CRC(std::span<const std::uint8_t> bytes) {
    const Secrets& weights = secrets.Get();
    std::uint32_t sum = 0;
    std::uint8_t previous = 0;
    for (const std::uint8_t byte : bytes) {
        const std::uint32_t weight = byte > previous   ? weights.risingWeight
                                     : byte < previous ? weights.fallingWeight
                                                       : weights.equalWeight;
        previous = byte;
        sum = sum * weights.multiplier + byte * weight;
    }
    return sum;
}

std::uint32_t EncryptAPI::CRC(std::string_view text) {
    if (text.empty()) return 0;
    std::uint32_t hash = 0xFFFFFFFF;
    std::size_t ascii = 0;
    for (; ascii < text.size() && static_cast<unsigned char>(text[ascii]) < 0x80; ++ascii)
        hash = hash * 33 + static_cast<unsigned char>(text[ascii]);
    for (const char16_t unit : base::Utf16Units(text.substr(ascii))) hash = hash * 33 + (unit & 0xFF);
    return hash;
}

} // namespace ClientLogic
