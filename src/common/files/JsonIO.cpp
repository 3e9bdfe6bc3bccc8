/*
 * Turns described objects into JSON files and back, for the templates in the header that supply
 * the type. Saving writes the object as one compact line, raises the digits of its escapes and
 * hands the text to FileIO; reading goes the other way through FileIO and the parser.
 */
#include "common/files/JsonIO.h"

#include "common/files/FileIO.h"
#include "engine/assets/Json.h"
#include "logic/support/Debug.h"

#include <cctype>

namespace Utility {

namespace {

/// The escapes of a JSON text with upper-case digits, as the readers of these files have always seen them.
void RaiseDigits(std::string& json) {
    for (std::size_t at = json.find('\\'); at != std::string::npos; at = json.find('\\', at)) {
        const bool isCode = json[at + 1] == 'u';
        if (isCode) std::transform(&json[at + 2], &json[at + 6], &json[at + 2], [](char c) { return std::toupper(c); });
        at += isCode ? 6 : 2;
    }
}

} // namespace

void JsonIO::LogNull() { ClientLogic::Debug::LogWarning("Json obj is null!"); }

void JsonIO::Save(const base::TypeInfo& type, const void* obj, const std::string& path, bool inToHex) {
    // Bytes that are no valid UTF-8 are replaced instead of making dump throw.
    std::string text =
        engine::JsonWriter().Write(type, obj).dump(-1, ' ', inToHex, engine::Json::error_handler_t::replace);
    RaiseDigits(text);
    FileIO::WriteFile(text, path);
}

std::string JsonIO::ReadText(const std::string& path) { return FileIO::ReadFile(path).value_or(""); }

void JsonIO::Read(const base::TypeInfo& type, void* obj, std::string_view text) {
    engine::JsonReader reader;
    reader.isStrict = false;
    reader.Read(type, obj, engine::ParseJson(text));
}

engine::Json JsonIO::ReadJson(const std::string& path) { return engine::ParseJson(ReadText(path)); }

} // namespace Utility
