#include "resources/storage/StoredValues.h"

#include "engine/device/Preferences.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"

namespace StoredValues {

using engine::Preferences;

std::string ServerId() { return Preferences::Get().GetText(LastServerID); }
std::string HasServerId() { return Preferences::Get().GetText(HasServerID); }

std::string Key(const std::string& key, bool isPublic) {
    if (isPublic) return key;
    const std::uint64_t guid = ClientLogic::LogicClient::GetSingleton().GetMainPlayer().GetCharGUID();
    if (guid == ClientLogic::INVALID_ID) throw base::InvalidOperation("no character plays whose '" + key + "' it is");
    return std::to_string(guid) + "_" + key;
}

int GetInt(const std::string& key, int fallback, bool isPublic) {
    return Preferences::Get().GetInt(Key(key, isPublic), fallback);
}
void SetInt(const std::string& key, int value, bool isPublic) { Preferences::Get().SetInt(Key(key, isPublic), value); }

} // namespace StoredValues
