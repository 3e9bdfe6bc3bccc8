/*
 * Converts between JSON text and C++ objects whose members are described by TypeInfo and
 * FieldInfo. ParseJson first builds a whole document; the reader then walks it side by side with
 * the type description, choosing a way by the kind of each type and calling itself for what lies
 * inside. The writer takes the same walk in the other direction, so the cases of Read and Write
 * have to match. Engine objects are reached through the callbacks `resolve`, `make` and `nameOf`.
 * An error collects its place in the document on the way out.
 */
#include "engine/assets/Json.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/core/Object.h"

#include <limits>
#include <unordered_map>

namespace engine {

namespace {

using base::FormatError;
using base::TypeInfo;
using base::TypeKind;
using base::Variant;

// The functions that read a document call themselves for each level, so this also bounds the depth
// of the stack.
constexpr int DeepestLevel = 200;
constexpr const char* ClassKey = "class";
constexpr const char* NameKey = "name";

/// The number of floats in the small structures that stand as arrays; 0 for other types.
std::size_t FloatsIn(const TypeInfo& type) {
    // Types are compared by address, which relies on TypeOf giving the same object for a type each
    // time.
    static const std::pair<const TypeInfo*, std::size_t> counts[] = {
        {&base::TypeOf<Vec2>(), 2},       {&base::TypeOf<Vec3>(), 3},        {&base::TypeOf<Quat>(), 4},
        {&base::TypeOf<base::Vec4>(), 4}, {&base::TypeOf<base::Color>(), 4}, {&base::TypeOf<base::Rect>(), 4}};
    for (const auto& [known, count] : counts)
        if (known == &type) return count;
    return 0;
}

float ReadFloat(const Json& json) {
    // NAN stands for anything that is no number. The negated comparison below is true for it as
    // well, so one check refuses wrong types, infinities and numbers beyond a float, such as 1e39.
    const double number = json.is_number() ? json.get<double>() : NAN;
    if (!(std::abs(number) <= std::numeric_limits<float>::max())) throw FormatError("expected a number");
    return static_cast<float>(number);
}

Variant ReadValue(const Json& json) {
    switch (json.type()) {
    case Json::value_t::boolean:
        return json.get<bool>();
    case Json::value_t::number_integer:
    case Json::value_t::number_unsigned: // in the narrowest of the usual widths
        // Must come first, since a number above the range of int64 would turn negative in the next
        // check. So 5 becomes an Int32, 3000000000 an Int64 and 9223372036854775808 a UInt64.
        if (json.is_number_unsigned() && !std::in_range<std::int64_t>(json.get<std::uint64_t>()))
            return json.get<std::uint64_t>();
        if (!std::in_range<std::int32_t>(json.get<std::int64_t>())) return json.get<std::int64_t>();
        return json.get<std::int32_t>();
    case Json::value_t::array: {
        base::VariantList list;
        for (const Json& element : json) list.push_back(ReadValue(element));
        return list;
    }
    case Json::value_t::number_float:
        return json.get<double>();
    case Json::value_t::string:
        return json.get<std::string>();
    case Json::value_t::null:
        return {};
    default:
        throw FormatError("expected a plain value");
    }
}

// Relies on the enumerators from Int8 to UInt64 standing together, with nothing but integers
// between them.
bool IsInteger(Variant::Kind kind) { return kind >= Variant::Kind::Int8 && kind <= Variant::Kind::UInt64; }

/// An integer for a member or key of that type, which must be able to hold it.
Variant ReadInteger(const TypeInfo& type, const Variant& value) {
    using Kind = Variant::Kind;
    if (value.IsText()) {
        const std::string& text = value.ToText();
        // Only four-byte types take a hash. With other sizes a text that starts with # is looked
        // up like any enumerator's name, or refused.
        if (text.starts_with('#') && type.size == 4) return base::StringHash(std::string_view(text).substr(1));
        if (const auto named = type.enumeration ? type.enumeration->ValueOf(text) : std::nullopt) return *named;
        throw FormatError(type.enumeration ? "unknown name " + text : "expected a whole number");
    }
    if (!value.IsInteger()) throw FormatError("expected a whole number");
    const bool isSigned =
        type.value == Kind::Int8 || type.value == Kind::Int16 || type.value == Kind::Int32 || type.value == Kind::Int64;
    // For one byte the shift is by 7. Signed: 127 gives 0 and -128 gives -1, which fit, while 128
    // gives 1 and doesn't. Unsigned: 255 gives 1 and fits, while 256 gives 2 and -1 stays -1, and
    // both are refused.
    const std::int64_t number = value.ToInt64(), above = number >> (type.size * 8 - 1); // the member's top bit and up
    // ReadValue makes a UInt64 only of numbers that int64 can't hold, so no other type has room
    // for one.
    const bool fits = value.GetKind() == Kind::UInt64 ? type.value == Kind::UInt64
                      : isSigned                      ? above == 0 || above == -1
                                                      : above == 0 || above == 1;
    if (!fits) throw FormatError(value.Print() + " is out of range");
    return value;
}

Json WriteValue(const Variant& value) {
    using Kind = Variant::Kind;
    switch (value.GetKind()) {
    case Kind::None:
        return nullptr;
    case Kind::Bool:
        return value.ToBool();
    case Kind::Text:
        return value.ToText();
    case Kind::Float:
    case Kind::Double:
        return value.ToDouble();
    // Apart from the other integers, because its upper half doesn't fit into the int64 of the
    // default case.
    case Kind::UInt64:
        return value.ToUInt64();
    case Kind::List: {
        Json json = Json::array();
        for (const Variant& element : value.ToList()) json.push_back(WriteValue(element));
        return json;
    }
    default:
        return value.ToInt64();
    }
}

bool HoldsEngineObject(const TypeInfo& type) {
    // This is the class that the member is declared with, not that of the object it holds at the
    // moment.
    const base::ClassInfo* target = type.objectClass();
    return target && target->IsA(base::ClassOf<Object>());
}

/// Adds the place to the text of an error below it.
template<class F>
void Within(const std::string& place, F&& read) {
    try {
        read();
    } catch (const std::exception& error) {
        // Each level puts its place in front while the error passes through, so the outermost
        // comes first: "skills: 2: damage: expected a number". Whatever standard exception came
        // from below leaves as a FormatError.
        throw FormatError(place + ": " + error.what());
    }
}

/// Builds a document in linear time. The library's own builder searches all members of an object for each new one.
class DocumentBuilder final : public Json::json_sax_t {
public:
    // For {"a": [1]} the object opens a level, the key is noted there, and the array opens a
    // second level that takes the 1. Closing the array adds it to the object's values; closing the
    // object pairs names with values by index and adds the result to the document.
    explicit DocumentBuilder(Json& document) : document_(document) {}

    bool null() override { return Add(nullptr); }
    bool boolean(bool value) override { return Add(value); }
    bool number_integer(number_integer_t value) override { return Add(value); }
    bool number_unsigned(number_unsigned_t value) override { return Add(value); }
    bool number_float(number_float_t value, const string_t&) override { return Add(value); }
    bool string(string_t& value) override { return Add(std::move(value)); }
    bool binary(binary_t&) override { throw FormatError("binary data in a text"); }
    bool start_array(std::size_t) override { return Open(); }
    bool start_object(std::size_t) override { return Open(); }
    bool key(string_t& name) override {
        open_.back().names.push_back(std::move(name));
        return true;
    }
    // Close has to take the level off before Add runs, so that the finished array lands in the
    // level around it.
    bool end_array() override { return Add(Close().values); }
    /// A repeated name keeps its first place and its last value.
    bool end_object() override {
        Level level = Close();
        Json::object_t members;
        // `known` points into `members`, so the vector must not grow past this capacity while the
        // loop runs.
        members.reserve(level.names.size());
        // The keys are views into `level.names`; that is why the loop copies the names instead of
        // moving them.
        std::unordered_map<std::string_view, Json*> known;
        for (std::size_t i = 0; i < level.names.size(); ++i) {
            // Null for a name not seen before. {"a": 1, "b": 2, "a": 3} becomes {"a": 3, "b": 2}.
            Json*& member = known[level.names[i]];
            if (!member) member = &members.emplace_back(level.names[i], nullptr).second;
            *member = std::move(level.values[i]);
        }
        return Add(std::move(members));
    }
    bool parse_error(std::size_t, const std::string&, const Json::exception& error) override {
        // Has to throw: otherwise a failure would show only in the result of sax_parse, which
        // ParseJson doesn't look at.
        throw FormatError(error.what());
    }

private:
    struct Level {
        std::vector<std::string> names; // none in an array
        Json::array_t values;
    };

    bool Open() {
        // Checked before the level is added: with 201 levels open, the next one is refused.
        if (std::ssize(open_) > DeepestLevel) throw FormatError("nested too deeply");
        open_.emplace_back();
        return true;
    }
    Level Close() {
        Level level = std::move(open_.back());
        open_.pop_back();
        return level;
    }
    bool Add(Json value) {
        (open_.empty() ? document_ : open_.back().values.emplace_back()) = std::move(value);
        return true;
    }

    Json& document_;
    // The arrays and objects begun but not yet ended, the innermost last.
    std::vector<Level> open_;
};

} // namespace

Json ParseJson(std::string_view text) {
    Json document;
    DocumentBuilder builder(document);
    // Strict means that nothing but white space and comments may follow the value.
    Json::sax_parse(text, &builder, Json::input_format_t::json, /*strict=*/true, /*ignore_comments=*/true);
    return document;
}

void JsonReader::ReadFields(const std::vector<base::FieldInfo>& fields, void* object, const Json& json) const {
    if (!json.is_object()) throw FormatError("expected an object with members");
    for (const auto& member : json.items())
        Within(member.key(), [&] {
            const auto field =
                std::find_if(fields.begin(), fields.end(), [&](const auto& f) { return f.name == member.key(); });
            // A described field that isn't stored is treated like one that doesn't exist, so a
            // strict reader refuses it.
            if (field != fields.end() && field->stored)
                Read(*field->type, field->In(object), member.value());
            else if (isStrict && member.key() != ClassKey)
                throw FormatError("there is no such member");
        });
}

void JsonReader::ReadInOrder(const std::vector<base::FieldInfo>& fields, void* object, const Json& json) const {
    // An array has no names to tell which value is left out, so the count must match exactly. All
    // fields count, stored or not.
    if (json.size() != fields.size()) throw FormatError("expected " + std::to_string(fields.size()) + " values");
    for (std::size_t i = 0; i < fields.size(); ++i)
        Within(fields[i].name, [&] { Read(*fields[i].type, fields[i].In(object), json[i]); });
}

void JsonReader::ReadPlain(const TypeInfo& type, void* member, const Json& json) const {
    // Floats skip the Variant and get the range check of ReadFloat; whole numbers are welcome too.
    if (type.value == Variant::Kind::Float) return void(*static_cast<float*>(member) = ReadFloat(json));
    Variant value = ReadValue(json);
    // The range is checked before `set`, while the number still has its full width.
    if (IsInteger(type.value)) value = ReadInteger(type, value);
    const bool namesClass = type.kind == TypeKind::Class && value.IsText() && !value.ToText().empty();
    // An empty text passes as it is, and a reader that isn't strict also stores names of unknown
    // classes.
    if (namesClass && isStrict && !base::ClassName{value.ToText()}.Find())
        throw FormatError("there is no class " + value.ToText());
    type.set(member, value);
}

void JsonReader::ReadObject(const TypeInfo& type, void* member, const Json& json) const {
    if (json.is_null()) return type.reset(member);
    const bool isOfEngine = HoldsEngineObject(type);
    // An engine object is built in place only from a JSON object and only with `make`. Everything
    // else must be a name for `resolve`, which is also told the member's declared class.
    if (isOfEngine && !(json.is_object() && make)) {
        if (!json.is_string() || !resolve) throw FormatError("expected the name of an object");
        return type.set(member, base::ObjectRef(resolve(json.get<std::string>(), type.objectClass())));
    }
    const base::ClassInfo* wanted = &base::Deref(type.objectClass(), "the class is not registered");
    if (json.contains(ClassKey)) {
        const std::string name = ReadValue(json[ClassKey]).ToText();
        const base::ClassInfo* named = base::ClassRegistry::Find(name);
        // The named class must be the declared one or derived from it, since the member will hold
        // the object as the declared class.
        if (!named || !named->IsA(wanted)) throw FormatError(name + " is no class of " + wanted->ShortName());
        wanted = named;
    }
    if (isOfEngine) {
        Object* asset = make(*wanted);
        // A copy without the name, which belongs to the asset itself; a strict ReadFields would
        // refuse it as an unknown member.
        Json fields = json;
        if (fields.erase(NameKey) != 0) asset->SetName(ReadValue(json[NameKey]).ToText());
        ReadFields(wanted->Fields(), dynamic_cast<void*>(asset), fields);
        return type.set(member, base::ObjectRef(asset));
    }
    // Owned from the start, so that an error while its members are read frees the object.
    const std::shared_ptr<void> object = wanted->Create();
    if (json.is_array())
        ReadInOrder(wanted->Fields(), object.get(), json);
    else
        ReadFields(wanted->Fields(), object.get(), json);
    type.set(member, base::ObjectRef(object.get(), wanted, {}, object));
    // Reads the member back to see whether it still knows the object's real class. If it doesn't,
    // JsonWriter would later write the object as its base class and lose the derived members.
    if (type.get(member).ToObject().Type() != wanted)
        throw FormatError("the member can't tell a " + wanted->ShortName() + " from its base class");
}

/// The first of the types that can take the value.
void JsonReader::ReadChoice(const TypeInfo& type, void* member, const Json& json) const {
    if (json.is_null()) return type.reset(member);
    std::string refusals;
    for (std::size_t i = 0; i < type.choices.size(); ++i) {
        const TypeInfo& choice = type.choices[i]();
        // Booleans and Bool types go only with each other, whatever the order of the types.
        if ((choice.value == Variant::Kind::Bool) != json.is_boolean()) continue;
        try {
            // The order of the types decides: with a 32-bit integer before a float, 3 ends as the
            // integer, while 2.5 is refused there and goes on to the float.
            return Read(choice, type.choose(member, i), json);
        } catch (const base::Error& error) {
            // An error deep inside the value also counts as a refusal. The texts are kept, since
            // only the author of the file can tell which type was meant.
            refusals += std::string("; ") + error.what();
        }
    }
    throw FormatError("none of the member's types takes this" + refusals);
}

void JsonReader::Read(const TypeInfo& type, void* member, const Json& json) const {
    // Comes before the look at the kind, so these types are read from arrays only, never from
    // objects with member names.
    if (const std::size_t count = FloatsIn(type)) {
        if (!json.is_array() || json.size() != count)
            throw FormatError("expected " + std::to_string(count) + " numbers");
        // Treats the member as `count` floats in a row, so a type listed in FloatsIn must hold
        // nothing else and have no gaps.
        for (std::size_t i = 0; i < count; ++i) static_cast<float*>(member)[i] = ReadFloat(json[i]);
        return;
    }
    switch (type.kind) {
    case TypeKind::Value:
    case TypeKind::Class:
        return ReadPlain(type, member, json);
    case TypeKind::Struct:
        return json.is_array() ? ReadInOrder(type.fields(), member, json) : ReadFields(type.fields(), member, json);
    case TypeKind::Object:
        return ReadObject(type, member, json);
    case TypeKind::Choice:
        return ReadChoice(type, member, json);
    case TypeKind::List:
        // Only lists with `share` can be absent, which is different from being empty; for the
        // others null is an error.
        if (json.is_null() && type.share) return type.reset(member);
        if (!json.is_array()) throw FormatError("expected a list");
        if (!type.at) return type.set(member, ReadValue(json)); // bools
        // Sized before any element is read, so that no later growth moves the elements.
        type.resize(member, json.size());
        for (std::size_t i = 0; i < json.size(); ++i)
            Within(std::to_string(i), [&] { Read(type.element(), type.at(member, i), json[i]); });
        return;
    case TypeKind::Map:
        if (!json.is_object()) throw FormatError("expected an object with keys");
        for (const auto& entry : json.items())
            Within(entry.key(), [&] {
                Variant key = entry.key();
                if (IsInteger(type.key().value)) {
                    // JSON keys are texts. "1002" becomes a number here, while "#attack" or an
                    // enumerator's name stays a text that ReadInteger resolves.
                    if (const auto number = base::ParseInt64(entry.key())) key = *number;
                    key = ReadInteger(type.key(), key);
                }
                Read(type.element(), type.insert(member, key), entry.value());
            });
        return;
    default:
        throw FormatError("members of this type can't be read");
    }
}

Json JsonWriter::WriteFields(const std::vector<base::FieldInfo>& fields, const void* object) const {
    Json json = Json::object();
    for (const base::FieldInfo& field : fields)
        if (field.stored) json[field.name] = Write(*field.type, field.In(object));
    return json;
}

Json JsonWriter::Write(const TypeInfo& type, const void* member) const {
    if (const std::size_t count = FloatsIn(type)) {
        const float* floats = static_cast<const float*>(member);
        return std::vector<float>(floats, floats + count);
    }
    switch (type.kind) {
    case TypeKind::Value:
    case TypeKind::Class:
        return WriteValue(type.get(member));
    case TypeKind::Struct:
        return WriteFields(type.fields(), member);
    case TypeKind::Object: {
        const Variant value = type.get(member);
        if (value.IsNone()) return nullptr;
        // Just the name, even for an asset that stood in place when read. The walk therefore never
        // enters an engine object, and such objects may refer to each other in circles.
        if (HoldsEngineObject(type)) return nameOf(base::Deref(value.As<Object>()));
        const base::ObjectRef& object = value.ToObject();
        const base::ClassInfo& held = base::Deref(object.Type(), "the class is not registered");
        // The class is named only when it differs from the declared one, which ReadObject assumes
        // when the key is missing.
        Json json = &held == type.objectClass() ? Json::object() : Json{{ClassKey, held.FullName()}};
        json.update(WriteFields(held.Fields(), object.Get()));
        return json;
    }
    case TypeKind::Choice: {
        // A negative index means that no type is chosen; it is written as null, which ReadChoice
        // turns back into a reset.
        const auto [index, held] = type.chosen(member);
        return index < 0 ? Json() : Write(type.choices[static_cast<std::size_t>(index)](), held);
    }
    case TypeKind::List: {
        // Keeps an absent list (null) apart from an empty one ([]), as Read does.
        if (type.share && !type.share(member)) return nullptr;
        if (!type.at) return WriteValue(type.get(member));
        Json json = Json::array();
        // `at` takes only a mutable list, hence the cast; the elements are just read.
        for (std::size_t i = 0; i < type.count(member); ++i)
            json.push_back(Write(type.element(), type.at(const_cast<void*>(member), i)));
        return json;
    }
    case TypeKind::Map: {
        Json::object_t entries; // appended without a search, since no key comes twice
        type.each(member, [&](const Variant& key, const void* value) {
            entries.emplace_back(key.PrintExactly(), Write(type.element(), value));
        });
        return entries;
    }
    default:
        throw base::InvalidOperation("members of this type can't be written");
    }
}

} // namespace engine
