/*
 * Packs a value into the bytes of an object graph and back, either raw or as Base64 text. Both
 * forms pass through the same check before they are written, and each has its own way back:
 * DeserializeToObject takes a raw file, while the text of a SerializeToStringFile file has to go
 * through DeserializeStringToObject.
 */
#include "common/files/SDerializeToolkit.h"

#include "base/Files.h"
#include "base/ObjectGraph.h"
#include "base/Text.h"

namespace GameFormatters {

namespace {

// Refuses an empty value, a null object and an object whose class is unknown or not storable.
// Values that are no objects pass without a look at a class. `failure` is the whole message of the
// exception.
std::string Serialize(const base::Variant& obj, const std::string& failure) {
    const bool isObject = obj.GetKind() == base::Variant::Kind::Object;
    if (obj.IsNone() || (isObject && !(obj.ToObject() && obj.ToObject().Type() && obj.ToObject().Type()->IsStorable())))
        throw base::ArgumentError(failure);
    return base::WriteObjectGraph(obj);
}

void Write(const std::string& fileName, std::string_view content) {
    if (fileName.empty()) throw base::ArgumentError("SerializeToFile error : ");
    if (!base::WriteFile(fileName, content)) throw base::InvalidOperation("can't write " + fileName);
}

} // namespace

void SDerializeToolkit::SerializeToFile(const std::string& fileName, const base::Variant& obj) {
    // The graph is complete before Write is entered, so an object that can't be stored leaves an
    // existing file untouched.
    Write(fileName, Serialize(obj, "SerializeToFile error : " + fileName));
}

base::Variant SDerializeToolkit::DeserializeToObject(const std::string& fileName) {
    const auto content = base::ReadFile(fileName);
    // Missing and unreadable files end alike here.
    if (!content) throw base::ArgumentError("SerializeToFile error : " + fileName);
    return base::ReadObjectGraph(*content);
}

void SDerializeToolkit::SerializeToStringFile(const std::string& fileName, const base::Variant& obj) {
    Write(fileName, base::Base64Encode(Serialize(obj, "SerializeToFile error : " + fileName)));
}

std::string SDerializeToolkit::SerializeToString(const base::Variant& obj) {
    return base::Base64Encode(Serialize(obj, "SerializeToString error !"));
}

base::Variant SDerializeToolkit::DeserializeStringToObject(std::string_view filedata) {
    return base::ReadObjectGraph(StringToBytes(filedata));
}

std::string SDerializeToolkit::BytesToString(std::string_view obj) { return base::Base64Encode(obj); }

// An empty text is refused before decoding, so DeserializeStringToObject throws for it too.
std::string SDerializeToolkit::StringToBytes(std::string_view filedata) {
    if (filedata.empty()) throw base::ArgumentError("DeserializeStringToObject error : ");
    return base::Base64Decode(filedata);
}

} // namespace GameFormatters
