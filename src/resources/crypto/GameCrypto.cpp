/*
 * Enciphers texts, bytes, files and stored objects with AES, DES or RC2, and masks asset data with
 * a repeating key. The public methods check their arguments and wrap the data, and the ciphers all
 * end in Run. AES calls get there through RunAes, which digests key and vector first; DES and RC2
 * calls go through RunOld, which uses the key as it is and a fixed vector. Each deciphering method
 * must undo the wrapping of its counterpart in reverse order, be it Base64, filler or an object
 * graph. Failures are reported by exceptions.
 */
#include "resources/crypto/GameCrypto.h"

#include "base/Files.h"
#include "base/Numbers.h"
#include "base/ObjectGraph.h"
#include "base/Text.h"
#include "logic/support/EncryptAPI.h"
#include "resources/storage/GameConfig.h"

#include <openssl/evp.h>
#include <openssl/provider.h>

namespace Utility {

namespace {

/// Of the ciphers whose keys are used as they are. It hides nothing: those who have the key may know it.
constexpr std::string_view Vector = "\x5a\x1c\x93\xe7\x2f\x84\xb6\x0d";

unsigned char* Raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }
const unsigned char* Raw(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }

void Check(bool isFine, std::string_view message) {
    if (!isFine) throw base::ArgumentError(std::string(message));
}

// MD5 gives 16 bytes for text of any length, exactly what AES-128 needs for its key and for its
// vector.
std::string Digest(std::string_view text) {
    std::string digest(16, '\0');
    if (!EVP_Digest(text.data(), text.size(), Raw(digest), nullptr, EVP_md5(), nullptr))
        throw base::InvalidOperation("the digest failed");
    return digest;
}

/// CBC mode with PKCS#7 padding. Keys of any length are taken where the cipher allows it.
std::string Run(const char* name, std::string_view key, std::string_view vector, std::string_view input, bool encrypt) {
    const std::unique_ptr<EVP_CIPHER, decltype(&EVP_CIPHER_free)> cipher(EVP_CIPHER_fetch(nullptr, name, nullptr),
                                                                         EVP_CIPHER_free);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  EVP_CIPHER_CTX_free);
    // Padding adds at least one byte and at most a block, which is 16 bytes for AES and 8 for DES
    // and RC2. For AES, 20 bytes become 32, and 16 become 32 as well.
    std::string output(input.size() + 16, '\0');
    int size = 0, rest = 0;
    const int keyLength = static_cast<int>(key.size());
    // The first init only chooses the cipher, because the key length has to be set before the key
    // is read. A cipher with a fixed key length refuses another one here. The chain stops at the
    // first failure, so a missing cipher or context is never used.
    const bool done = cipher && context &&
                      EVP_CipherInit_ex2(context.get(), cipher.get(), nullptr, nullptr, encrypt, nullptr) &&
                      EVP_CIPHER_CTX_set_key_length(context.get(), keyLength) &&
                      EVP_CipherInit_ex2(context.get(), nullptr, Raw(key), Raw(vector), encrypt, nullptr) &&
                      EVP_CipherUpdate(context.get(), Raw(output), &size, Raw(input), static_cast<int>(input.size())) &&
                      EVP_CipherFinal_ex(context.get(), Raw(output) + size, &rest);
    // Deciphering with a wrong key usually fails only in the last step, where the padding is
    // checked.
    if (!done) throw base::FormatError(encrypt ? "the cipher failed" : "the data can't be deciphered");
    output.resize(static_cast<std::size_t>(size + rest));
    return output;
}

std::string RunAes(std::string_view input, std::string_view key, std::string_view iv, bool encrypt) {
    return Run("AES-128-CBC", Digest(key), Digest(iv), input, encrypt);
}

/// DES and RC2 stand apart from the library's other ciphers.
std::string RunOld(const char* name, std::string_view key, std::string_view input, bool encrypt) {
    using Ciphers = std::unique_ptr<OSSL_PROVIDER, decltype(&OSSL_PROVIDER_unload)>;
    // Once a provider is loaded by name, OpenSSL no longer loads the default one by itself. Both
    // are therefore loaded here, or AES and MD5 could stop working after the first use of an old
    // cipher. This happens once, in the first call; if it failed, later calls fail too.
    static const Ciphers usual(OSSL_PROVIDER_load(nullptr, "default"), OSSL_PROVIDER_unload),
        old(OSSL_PROVIDER_load(nullptr, "legacy"), OSSL_PROVIDER_unload);
    if (!usual || !old) throw base::InvalidOperation("the old ciphers are not installed");
    // Run passes on only the address of the vector, so it must have at least the 8 bytes of a DES
    // or RC2 block.
    return Run(name, key, Vector, input, encrypt);
}

std::string ReadWhole(const std::string& path) {
    auto content = base::ReadFile(path);
    Check(content.has_value(), "Path is no exists��");
    return std::move(*content);
}

// The result is never false, since a failure throws; callers can return it directly.
bool Write(const std::string& path, std::string_view content) {
    if (!base::WriteFile(path, content)) throw base::InvalidOperation("can't write " + path);
    return true;
}

/// Characters beyond ASCII become "?".
std::string Ascii(std::string_view text) {
    std::string ascii;
    for (const char16_t unit : base::Utf16Units(text)) ascii += unit < 0x80 ? static_cast<char>(unit) : '?';
    return ascii;
}

void CheckRc2Key(std::string_view key) {
    Check(!key.empty(), "dt key is null");
    // Counted in UTF-16 units, whereas Run takes the length in bytes.
    const std::size_t length = base::Utf16Length(key);
    Check(length >= 5 && length <= 16, "��Կ����Ϊ5-16λ");
}

} // namespace

// The result isn't random but the seed times the platform id: with id 3, a seed of 8 gives 24.
// Data from EncryptByte can therefore be restored only under a platform id that gives the same
// filler length.
int GameCrypto::GetRanLength(int seed) {
    const auto platform = base::ParseInt32(GameConfig::PLATFORM_ID.Get());
    if (!platform) throw base::FormatError("the platform id is no number");
    return seed * *platform;
}

std::string GameCrypto::EncryptByte(std::string_view data) {
    std::string longer(data);
    const int filler = GetRanLength(8);
    if (filler < 0) throw base::FormatError("the platform id is negative");
    // Each filler byte is the length reached so far, cut to its low eight bits. With platform id
    // 1, ten bytes of data get the bytes 10 to 17 and end up 18 long.
    for (int i = 0; i < filler; ++i) longer += static_cast<char>(longer.size());
    return longer;
}

std::string GameCrypto::DecryptByte(std::string_view data) {
    const int filler = GetRanLength(8);
    // Checked before the subtraction below, which would wrap around. The filler is cut off by
    // length alone; its content isn't compared.
    if (filler < 0 || static_cast<std::size_t>(filler) > data.size())
        throw base::FormatError("the data is shorter than its filler");
    return std::string(data.substr(0, data.size() - static_cast<std::size_t>(filler)));
}

std::string GameCrypto::AESEncryptBytes(std::string_view EncryptData, std::string_view EncryptKey,
                                        std::string_view IvKey) {
    Check(!EncryptData.empty(), "data is null");
    Check(!EncryptKey.empty() && !IvKey.empty(), "dt key is null");
    // The filler goes on before the cipher adds its own padding: 10 bytes with platform id 1
    // become 18 and then 32. AESEncrypt adds no filler, so its results don't fit AESDecryptBytes.
    return RunAes(EncryptByte(EncryptData), EncryptKey, IvKey, true);
}

std::string GameCrypto::AESDecryptBytes(std::string_view EncryptData, std::string_view DecryptKey,
                                        std::string_view IvKey) {
    Check(!EncryptData.empty(), "data is null");
    Check(!DecryptKey.empty(), "dt key is null");
    return DecryptByte(RunAes(EncryptData, DecryptKey, IvKey, false));
}

std::string GameCrypto::AESEncrypt(std::string_view EncryptString, std::string_view EncryptKey,
                                   std::string_view IvKey) {
    Check(!EncryptString.empty(), "dt file is null");
    Check(!EncryptKey.empty() && !IvKey.empty(), "dt key is null");
    // Base64 is the outer layer here, so AESDecrypt decodes before it deciphers.
    return base::Base64Encode(RunAes(EncryptString, EncryptKey, IvKey, true));
}

std::string GameCrypto::AESDecrypt(std::string_view DecryptString, std::string_view DecryptKey,
                                   std::string_view IvKey) {
    Check(!DecryptString.empty(), "dt file is null");
    Check(!DecryptKey.empty(), "dt key is null");
    return base::ValidUtf8(RunAes(base::Base64Decode(DecryptString), DecryptKey, IvKey, false));
}

bool GameCrypto::AESEncryptFile(const std::string& EncryptFile, const std::string& destFile,
                                std::string_view EncryptKey, std::string_view IvKey) {
    Check(!EncryptFile.empty(), "dt file is null");
    const std::string content = ReadWhole(EncryptFile);
    Check(!EncryptKey.empty(), "dt key is null");
    // The whole content is in memory and enciphered before Write opens the target, so a failing
    // cipher leaves destFile as it was.
    return Write(destFile, RunAes(content, Ascii(EncryptKey), Ascii(IvKey), true));
}

bool GameCrypto::AESDecryptFile(const std::string& DecryptFile, const std::string& destFile,
                                std::string_view DecryptKey, std::string_view IvKey) {
    Check(!DecryptFile.empty(), "dt file is null");
    const std::string content = ReadWhole(DecryptFile);
    Check(!DecryptKey.empty(), "dt key is null");
    // The bytes are written as deciphered, while AESDecryptFileToString passes them through
    // ValidUtf8.
    return Write(destFile, RunAes(content, DecryptKey, IvKey, false));
}

bool GameCrypto::AESEncryptStringToFile(std::string_view EncryptData, const std::string& destFile,
                                        std::string_view EncryptKey, std::string_view IvKey) {
    Check(!EncryptData.empty(), "dt file is null");
    Check(!EncryptKey.empty(), "dt key is null");
    // The file holds the bare cipher bytes without Base64, as AESDecryptFileToString expects.
    return Write(destFile, RunAes(EncryptData, EncryptKey, IvKey, true));
}

std::string GameCrypto::AESDecryptFileToString(const std::string& DecryptFile, std::string_view DecryptKey,
                                               std::string_view IvKey) {
    Check(!DecryptFile.empty(), "dt file is null");
    const std::string content = ReadWhole(DecryptFile);
    Check(!DecryptKey.empty(), "dt key is null");
    return base::ValidUtf8(RunAes(content, DecryptKey, IvKey, false));
}

void GameCrypto::AESEncryptObjectToFile(const std::string& EncryptFile, const base::Variant& targetObject,
                                        std::string_view EncryptKey, std::string_view IvKey) {
    const bool isObject = targetObject.GetKind() == base::Variant::Kind::Object;
    const base::ClassInfo* type = isObject ? targetObject.ToObject().Type() : nullptr;
    // Plain values such as numbers pass. An object needs a type that is marked as storable, and an
    // empty variant is refused.
    Check(!targetObject.IsNone() && (!isObject || (type && type->IsStorable())), "targetObject is error!");
    // Here Base64 lies inside the cipher, unlike in AESEncrypt. Reading has to decipher first,
    // then decode, then rebuild the graph.
    Write(EncryptFile, RunAes(base::Base64Encode(base::WriteObjectGraph(targetObject)), EncryptKey, IvKey, true));
}

base::Variant GameCrypto::AESDecryptFileToObject(const std::string& DecryptFile, std::string_view DecryptKey,
                                                 std::string_view IvKey) {
    const auto content = base::ReadFile(DecryptFile);
    Check(content.has_value(), DecryptFile + " is no exists!");
    return base::ReadObjectGraph(base::Base64Decode(RunAes(*content, DecryptKey, IvKey, false)));
}

std::string GameCrypto::MD5Encrypt(std::string_view EncryptString) {
    Check(!EncryptString.empty(), "dt file is null");
    return ClientLogic::EncryptAPI::MD5Encrypt(EncryptString);
}

std::string GameCrypto::GetStringByLength(std::string_view str, int length) {
    // Lengths below 1 are caught before the cast, which would turn -1 into a huge size.
    return length < 1 ? std::string() : base::Utf16Substring(str, 0, static_cast<std::size_t>(length));
}

std::string& GameCrypto::EncryptionAssetBundle(std::string& _data, std::string_view _key) {
    // Changes the caller's string in place and returns that same string.
    DecryptionBytes(_data, static_cast<int>(_data.size()), _key);
    return _data;
}

std::string GameCrypto::DecryptionAssetBundle(std::string_view data, std::string_view key) {
    std::string copy(data);
    // XOR with the same key undoes itself, so the masking function also unmasks. It works on a
    // copy, and the input stays as it is.
    return EncryptionAssetBundle(copy, key);
}

void GameCrypto::DecryptionBytes(std::string& _data, int _len, std::string_view _pstr) {
    const std::u16string key = base::ToUtf16(_pstr);
    for (int i = 0; i < _len; ++i) {
        // Without a key the remainder below would divide by zero. The check sits inside the loop,
        // so an empty key is no error when there are no bytes to change.
        if (key.empty()) base::ThrowIndexOutOfRange(0, 0);
        // The key repeats by UTF-16 units, and only the low byte of each unit counts. With the key
        // "ab", bytes 0, 2 and 4 are combined with "a", bytes 1 and 3 with "b". Bytes from _len on
        // stay unchanged.
        base::At(_data, i) ^= static_cast<char>(key[static_cast<std::size_t>(i) % key.size()]);
    }
}

std::string GameCrypto::DESEncryptBytes(std::string_view Encrypt, std::string_view EncryptKey) {
    Check(!EncryptKey.empty(), "dt key is null");
    Check(base::Utf16Length(EncryptKey) == 8, "��Կ����Ϊ8λ");
    // Empty input is accepted here and gives one block of padding; DESEncrypt refuses it.
    return RunOld("DES-CBC", EncryptKey, Encrypt, true);
}

std::string GameCrypto::DESDecryptBytes(std::string_view Decrypt, std::string_view EncryptKey) {
    Check(!EncryptKey.empty(), "dt key is null");
    Check(base::Utf16Length(EncryptKey) == 8, "��Կ����Ϊ8λ");
    const std::string plain = RunOld("DES-CBC", EncryptKey, Decrypt, false);
    // The result is text rather than raw bytes: a byte order mark is cut off and decides how the
    // rest is decoded.
    const base::ByteOrderMark* mark = base::FindByteOrderMark(plain);
    return mark ? base::Decode(std::string_view(plain).substr(mark->bytes.size()), mark->encoding)
                : base::ValidUtf8(plain);
}

std::string GameCrypto::DESEncrypt(std::string_view EncryptString, std::string_view EncryptKey) {
    Check(!EncryptString.empty(), "dt file is null");
    return base::Base64Encode(DESEncryptBytes(EncryptString, EncryptKey));
}

std::string GameCrypto::DESDecrypt(std::string_view DecryptString, std::string_view EncryptKey) {
    Check(!DecryptString.empty(), "dt file is null");
    return DESDecryptBytes(base::Base64Decode(DecryptString), EncryptKey);
}

std::string GameCrypto::DES3Encrypt(std::string_view EncryptString, std::string_view EncryptKey1,
                                    std::string_view EncryptKey2, std::string_view EncryptKey3) {
    // Three complete runs of DESEncrypt, each with its own padding and Base64, so it isn't the
    // standard Triple DES. Five bytes grow to 12 characters, then 24, then 44. The third key is
    // used first, which leaves the first key outermost.
    return DESEncrypt(DESEncrypt(DESEncrypt(EncryptString, EncryptKey3), EncryptKey2), EncryptKey1);
}

std::string GameCrypto::DES3Decrypt(std::string_view DecryptString, std::string_view DecryptKey1,
                                    std::string_view DecryptKey2, std::string_view DecryptKey3) {
    // The first key removes the outermost layer, so the keys are used in the opposite order to
    // DES3Encrypt.
    return DESDecrypt(DESDecrypt(DESDecrypt(DecryptString, DecryptKey1), DecryptKey2), DecryptKey3);
}

std::string GameCrypto::RC2Encrypt(std::string_view EncryptString, std::string_view EncryptKey) {
    Check(!EncryptString.empty(), "dt file is null");
    CheckRc2Key(EncryptKey);
    return base::Base64Encode(RunOld("RC2-CBC", EncryptKey, EncryptString, true));
}

std::string GameCrypto::RC2Decrypt(std::string_view DecryptString, std::string_view EncryptKey) {
    Check(!DecryptString.empty(), "dt file is null");
    CheckRc2Key(EncryptKey);
    // Undoes RC2Encrypt from the outside in: Base64 first, then the cipher.
    return base::ValidUtf8(RunOld("RC2-CBC", EncryptKey, base::Base64Decode(DecryptString), false));
}

} // namespace Utility
