/*
 * Turns a password into text for the preferences and back, with AES-256-GCM. Enciphering builds
 * one buffer, nonce then tag then text, and puts its Base64 behind the mark; deciphering cuts the
 * same buffer apart at the same offsets. IsProtectedPassword has to say yes before RevealPassword
 * is called, since the mark is cut off there by its length without being compared.
 */
#include "platform/StoredPassword.h"

#include "base/Error.h"
#include "base/Text.h"
#include "engine/device/KeyStore.h"

#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

// AES-256-GCM: nonce, tag, then as many bytes as the password has.
constexpr std::string_view Mark = "protected:";
constexpr int NonceSize = 12, TagSize = 16;

unsigned char* Bytes(char* text) { return reinterpret_cast<unsigned char*>(text); }
const unsigned char* Bytes(const char* text) { return reinterpret_cast<const unsigned char*>(text); }

struct FreeCipher {
    void operator()(EVP_CIPHER_CTX* cipher) const { EVP_CIPHER_CTX_free(cipher); }
};
std::unique_ptr<EVP_CIPHER_CTX, FreeCipher> Open(bool encrypt, const char* nonce) {
    std::unique_ptr<EVP_CIPHER_CTX, FreeCipher> cipher(EVP_CIPHER_CTX_new());
    // EVP reads 32 bytes from the key's pointer without being told a length, so the key must have
    // at least that many. The 12 bytes of the nonce are what GCM takes by default.
    const std::string& key = engine::KeyStore::InstallationKey();
    if (!cipher ||
        EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, Bytes(key.data()), Bytes(nonce), encrypt) != 1)
        throw base::InvalidOperation("the cipher of the stored password can't be had");
    return cipher;
}

} // namespace

std::string ProtectPassword(std::string_view password) {
    std::string sealed(NonceSize + TagSize + password.size(), '\0');
    char* const nonce = sealed.data();
    char* const tag = nonce + NonceSize;
    char* const text = tag + TagSize;
    int size = 0;
    // GCM must not meet the same nonce twice under one key, so each call draws a new one.
    if (RAND_bytes(Bytes(nonce), NonceSize) != 1) throw base::InvalidOperation("no random bytes");
    const auto cipher = Open(true, nonce);
    // The tag can be fetched only after EVP_CipherFinal_ex, though its place in the buffer is
    // before the text.
    if (EVP_CipherUpdate(cipher.get(), Bytes(text), &size, Bytes(password.data()), static_cast<int>(password.size())) !=
            1 ||
        EVP_CipherFinal_ex(cipher.get(), Bytes(text) + size, &size) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, TagSize, tag) != 1)
        throw base::InvalidOperation("the password can't be enciphered");
    return std::string(Mark) + base::Base64Encode(sealed);
}

bool IsProtectedPassword(std::string_view stored) { return stored.starts_with(Mark); }

std::optional<std::string> RevealPassword(std::string_view stored) {
    std::string sealed;
    try {
        sealed = base::Base64Decode(stored.substr(Mark.size()));
    } catch (const base::FormatError&) {
        return {};
    }
    // Exactly 28 bytes is an empty password; one of five bytes has 33.
    if (sealed.size() < NonceSize + TagSize) return {};
    char* const tag = sealed.data() + NonceSize;
    const char* const text = tag + TagSize;
    const int length = static_cast<int>(sealed.size()) - NonceSize - TagSize;
    std::string password(static_cast<std::size_t>(length), '\0');
    int size = 0;
    const auto cipher = Open(false, sealed.data());
    // The tag has to be set before EVP_CipherFinal_ex, which compares it. Until then the bytes in
    // password are unproven, so a failure gives none of them back.
    if (EVP_CipherUpdate(cipher.get(), Bytes(password.data()), &size, Bytes(text), length) != 1 ||
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, TagSize, tag) != 1 ||
        EVP_CipherFinal_ex(cipher.get(), Bytes(password.data()) + size, &size) != 1)
        return {};
    return password;
}
