/*
 * Keeps a key-value map in memory and mirrors it as one JSON object in a file. The constructor
 * loads the file once and joins Save to the render stage; setting and deleting only mark a change,
 * and the next Save writes the whole map. Without a persistent folder the path stays empty,
 * nothing is joined, and Save returns at once.
 */
#include "engine/device/Preferences.h"

#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/device/Application.h"

#include <nlohmann/json.hpp>

namespace engine {

using Json = nlohmann::json;
using base::Variant;

Preferences& Preferences::Get() {
    static base::StaticSlot<Preferences, base::ResetStage::Engine> slot;
    return slot.Get();
}

Preferences::Preferences() {
    const base::Path& folder = Application::Get().persistentFolder;
    if (folder.empty()) return;
    file_ = folder / "preferences.json";
    Load();
    Frame::Join(FrameStage::Render, {this, &Preferences::Save});
}

Preferences::~Preferences() {
    // A failed writing has already cleared changed_, so the failure is turned back into a change
    // for this last try.
    changed_ |= failed_;
    Save();
}

void Preferences::Load() {
    const auto content = base::ReadFile(file_);
    if (!content) return;
    const Json json = Json::parse(*content, nullptr, false);
    if (!json.is_object()) {
        // The client starts with its defaults; what can still be read by hand is kept.
        base::Log::Warning("the preferences are damaged; they are kept aside");
        // Without the move, the next Save would write over the damaged file. If the move fails,
        // loading ends all the same.
        std::error_code ignored;
        std::filesystem::rename(file_, base::Path(file_) += ".damaged", ignored);
        return;
    }
    // Other kinds, such as true, null or lists, are passed over and so vanish from the file with
    // the next Save.
    for (const auto& [key, value] : json.items()) {
        if (value.is_number_integer())
            values_.Set(key, value.get<std::int32_t>());
        else if (value.is_number_float())
            values_.Set(key, value.get<float>());
        else if (value.is_string())
            values_.Set(key, value.get<std::string>());
    }
}

void Preferences::Save() {
    if (!changed_ || file_.empty()) return;
    changed_ = false;
    Json json = Json::object();
    for (const auto& [key, value] : values_) {
        Json& place = json[key];
        if (value.IsText())
            place = value.ToText();
        else if (value.IsInteger())
            place = value.ToInt32();
        else
            place = value.ToFloat();
    }
    // With "replace", invalid UTF-8 gets a substitute character, where dump would otherwise throw.
    failed_ = !base::WriteFile(file_, json.dump(1, '\t', false, Json::error_handler_t::replace));
}

int Preferences::GetInt(std::string_view key, int fallback) const {
    const Variant* value = values_.Find(key);
    return value && value->IsInteger() ? value->ToInt32() : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
    const Variant* value = values_.Find(key);
    return value && value->GetKind() == Variant::Kind::Float ? value->ToFloat() : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string_view fallback) const {
    const Variant* value = values_.Find(key);
    return std::string(value && value->IsText() ? std::string_view(value->ToText()) : fallback);
}

void Preferences::Set(std::string_view key, Variant value) {
    Variant& place = values_[std::string(key)];
    // Setting the value that is already held marks no change, so it causes no writing.
    if (place == value) return;
    place = std::move(value);
    changed_ = true;
}

void Preferences::Delete(std::string_view key) { changed_ |= values_.Remove(key); }

void Preferences::DeleteAll() {
    changed_ |= !values_.empty();
    values_.clear();
}

} // namespace engine
