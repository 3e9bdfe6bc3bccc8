#pragma once

#include "base/Variant.h"

#include <string>
#include <string_view>

namespace Utility {

/// Ciphers and digests over texts, bytes and files. What goes wrong is an exception. The IV of a cipher is the digest
/// of a text, as its key is.
class GameCrypto {
public:
    /// What the platform's build adds behind the bytes before it enciphers them, and its length for a factor.
    static std::string EncryptByte(std::string_view data);
    static std::string DecryptByte(std::string_view data);
    static int GetRanLength(int seed);

    // AES in the form of the package: bytes with their filler, and texts as Base64 without one.
    static std::string AESEncryptBytes(std::string_view EncryptData, std::string_view EncryptKey,
                                       std::string_view IvKey);
    static std::string AESDecryptBytes(std::string_view EncryptData, std::string_view DecryptKey,
                                       std::string_view IvKey);
    static std::string AESEncrypt(std::string_view EncryptString, std::string_view EncryptKey, std::string_view IvKey);
    static std::string AESDecrypt(std::string_view DecryptString, std::string_view DecryptKey, std::string_view IvKey);

    // The same for whole files, without filler. True, or an exception.
    static bool AESEncryptFile(const std::string& EncryptFile, const std::string& destFile, std::string_view EncryptKey,
                               std::string_view IvKey);
    static bool AESDecryptFile(const std::string& DecryptFile, const std::string& destFile, std::string_view DecryptKey,
                               std::string_view IvKey);
    static bool AESEncryptStringToFile(std::string_view EncryptData, const std::string& destFile,
                                       std::string_view EncryptKey, std::string_view IvKey);
    static std::string AESDecryptFileToString(const std::string& DecryptFile, std::string_view DecryptKey,
                                              std::string_view IvKey);
    static void AESEncryptObjectToFile(const std::string& EncryptFile, const base::Variant& targetObject,
                                       std::string_view EncryptKey, std::string_view IvKey);
    static base::Variant AESDecryptFileToObject(const std::string& DecryptFile, std::string_view DecryptKey,
                                                std::string_view IvKey);

    /// 32 upper-case hexadecimal digits.
    static std::string MD5Encrypt(std::string_view EncryptString);
    /// The first characters of a text.
    static std::string GetStringByLength(std::string_view str, int length);

    // Each byte with the low bits of the key's characters in turn. Twice gives the data back.
    static std::string& EncryptionAssetBundle(std::string& _data, std::string_view _key);
    static std::string DecryptionAssetBundle(std::string_view data, std::string_view key);
    static void DecryptionBytes(std::string& _data, int _len, std::string_view _pstr);

    // Keys of DES have 8 characters, those of RC2 5 to 16. Texts are carried as Base64.
    static std::string DESEncryptBytes(std::string_view Encrypt, std::string_view EncryptKey);
    static std::string DESDecryptBytes(std::string_view Decrypt, std::string_view DecryptKey);
    static std::string DESEncrypt(std::string_view EncryptString, std::string_view EncryptKey);
    static std::string DESDecrypt(std::string_view DecryptString, std::string_view DecryptKey);
    static std::string DES3Encrypt(std::string_view EncryptString, std::string_view EncryptKey1,
                                   std::string_view EncryptKey2, std::string_view EncryptKey3);
    static std::string DES3Decrypt(std::string_view DecryptString, std::string_view DecryptKey1,
                                   std::string_view DecryptKey2, std::string_view DecryptKey3);
    static std::string RC2Encrypt(std::string_view EncryptString, std::string_view EncryptKey);
    static std::string RC2Decrypt(std::string_view DecryptString, std::string_view DecryptKey);
};

} // namespace Utility
