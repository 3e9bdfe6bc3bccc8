#pragma once

#include <cstdint>
#include <string>

/// What the preferences keep for scripts and client alike.
namespace StoredValues {

inline constexpr const char* LastServerID = "Account_LastServerID";
inline constexpr const char* HasServerID = "Account_HasServerID";

/// The server that was chosen last.
std::string ServerId();
/// The servers on which the account has a character, as the scripts wrote them down.
std::string HasServerId();

/// The character that plays. When there is none, nothing can be kept for it: that throws.
std::uint64_t Owner();
/// The key of a script's entry: each character has its own, unless it is public.
std::string Key(const std::string& key, bool isPublic);
int GetInt(const std::string& key, int fallback, bool isPublic);
void SetInt(const std::string& key, int value, bool isPublic);

} // namespace StoredValues
