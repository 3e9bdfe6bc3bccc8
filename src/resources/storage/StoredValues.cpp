/*
 * Keeps small values in the engine preferences, per character or public. GetInt and SetInt build
 * the same key through Key, which asks Owner for the playing character unless the value is public.
 */
#include "resources/storage/StoredValues.h"

#include "engine/device/Preferences.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/session/LogicClient.h"

namespace StoredValues {

using engine::Preferences;

std::string ServerId() { return Preferences::Get().GetText(LastServerID); }
std::string HasServerId() { return Preferences::Get().GetText(HasServerID); }

std::uint64_t Owner() {
    const auto* session = ClientLogic::FindLogicModule<ClientLogic::BaseLogic>();
    const std::uint64_t guid = base::Deref(session, "session module").GetPlayingCharGUID();
    if (guid == ClientLogic::INVALID_ID) throw base::InvalidOperation("no character plays for which to keep a value");
    return guid;
}

// For GUID 42, "Volume" becomes "42_Volume". A public key skips Owner and so works without a
// character.
std::string Key(const std::string& key, bool isPublic) { return isPublic ? key : std::to_string(Owner()) + "_" + key; }

int GetInt(const std::string& key, int fallback, bool isPublic) {
    return Preferences::Get().GetInt(Key(key, isPublic), fallback);
}
void SetInt(const std::string& key, int value, bool isPublic) { Preferences::Get().SetInt(Key(key, isPublic), value); }

} // namespace StoredValues
