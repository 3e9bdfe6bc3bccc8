#pragma once

#include <optional>
#include <string>
#include <string_view>

/// A password as the preferences keep it: enciphered with the key of this installation. Each time another text.
std::string ProtectPassword(std::string_view password);
bool IsProtectedPassword(std::string_view stored);
/// Nothing when it was changed, or belongs to another installation.
std::optional<std::string> RevealPassword(std::string_view stored);
