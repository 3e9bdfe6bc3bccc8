#include "platform/Account.h"

#include "engine/device/Preferences.h"
#include "logic/support/EncryptAPI.h"
#include "platform/StoredPassword.h"
#include "resources/storage/GameConfig.h"

namespace Account {

using engine::Preferences;

namespace {
constexpr const char* UserNameKey = "Account_UserName";
constexpr const char* PasswordKey = "Account_UserPassword";
} // namespace

std::string UserName() { return Preferences::Get().GetText(UserNameKey); }

std::string Password() {
    const std::string stored = Preferences::Get().GetText(PasswordKey);
    if (IsProtectedPassword(stored)) return RevealPassword(stored).value_or("");
    // written before passwords were protected
    if (!stored.empty()) Preferences::Get().SetText(PasswordKey, ProtectPassword(stored));
    return stored;
}

void Store(const std::string& userName, const std::string& password) {
    Preferences::Get().SetText(UserNameKey, userName);
    Preferences::Get().SetText(PasswordKey, ProtectPassword(password));
}

std::string DerivePassword(const std::string& publisherId) {
    return ClientLogic::EncryptAPI::MD5Encrypt(publisherId + GameConfig::BuildSetting("PASSWORD_SALT"));
}

} // namespace Account
