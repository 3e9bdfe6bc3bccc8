#include "engine/assets/Json.h"

#include "base/Numbers.h"
#include "engine/core/Object.h"

#include <limits>

namespace engine {

namespace {

using base::FormatError;
using base::TypeInfo;
using base::TypeKind;
using base::Variant;

constexpr int DeepestLevel = 200;

/// The number of floats in the small structures that stand as arrays; 0 for other types.
std::size_t FloatsIn(const TypeInfo& type) {
    static const std::pair<const TypeInfo*, std::size_t> counts[] = {
        {&base::TypeOf<Vec2>(), 2},       {&base::TypeOf<Vec3>(), 3},        {&base::TypeOf<Quat>(), 4},
        {&base::TypeOf<base::Vec4>(), 4}, {&base::TypeOf<base::Color>(), 4}, {&base::TypeOf<base::Rect>(), 4}};
    for (const auto& [known, count] : counts)
        if (known == &type) return count;
    return 0;
}

float ReadFloat(const Json& json) {
    const double number = json.is_number() ? json.get<double>() : NAN;
    if (!(std::abs(number) <= std::numeric_limits<float>::max())) throw FormatError("expected a number");
    return static_cast<float>(number);
}

Variant ReadValue(const Json& json) {
    switch (json.type()) {
    case Json::value_t::boolean:
        return json.get<bool>();
    case Json::value_t::number_integer:
        return json.get<std::int64_t>();
    case Json::value_t::number_unsigned:
        return json.get<std::uint64_t>();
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
    case Kind::UInt64:
        return value.ToUInt64();
    default:
        return value.ToInt64();
    }
}

bool HoldsEngineObject(const TypeInfo& type) {
    const base::ClassInfo* target = type.objectClass();
    return target && target->IsA(base::ClassOf<Object>());
}

/// Adds the place to the text of an error below it.
template<class F>
void Within(const std::string& place, F&& read) {
    try {
        read();
    } catch (const std::exception& error) {
        throw FormatError(place + ": " + error.what());
    }
}

} // namespace

Json ParseJson(std::string_view text) {
    try {
        return Json::parse(text, [](int depth, Json::parse_event_t, Json&) {
            if (depth > DeepestLevel) throw FormatError("nested too deeply");
            return true;
        });
    } catch (const Json::exception& error) {
        throw FormatError(error.what());
    }
}

void JsonReader::ReadFields(const std::vector<base::FieldInfo>& fields, void* object, const Json& json) const {
    if (!json.is_object()) throw FormatError("expected an object with members");
    for (const auto& member : json.items())
        Within(member.key(), [&] {
            const auto field =
                std::find_if(fields.begin(), fields.end(), [&](const auto& f) { return f.name == member.key(); });
            if (field != fields.end() && field->stored)
                Read(*field->type, field->In(object), member.value());
            else if (isStrict)
                throw FormatError("there is no such member");
        });
}

void JsonReader::Read(const TypeInfo& type, void* member, const Json& json) const {
    if (const std::size_t count = FloatsIn(type)) {
        if (!json.is_array() || json.size() != count)
            throw FormatError("expected " + std::to_string(count) + " numbers");
        for (std::size_t i = 0; i < count; ++i) static_cast<float*>(member)[i] = ReadFloat(json[i]);
        return;
    }
    switch (type.kind) {
    case TypeKind::Value:
        if (type.enumeration && json.is_string()) {
            const auto value = type.enumeration->ValueOf(json.get<std::string>());
            if (!value) throw FormatError("unknown name " + json.get<std::string>());
            type.set(member, *value);
            return;
        }
        if (type.value == Variant::Kind::Float) return void(*static_cast<float*>(member) = ReadFloat(json));
        [[fallthrough]];
    case TypeKind::Class:
        type.set(member, ReadValue(json));
        return;
    case TypeKind::Struct:
        ReadFields(type.fields(), member, json);
        return;
    case TypeKind::Object:
        if (json.is_null()) {
            type.reset(member);
        } else if (HoldsEngineObject(type)) {
            if (!json.is_string()) throw FormatError("expected the name of an object");
            type.set(member, base::ObjectRef(resolve(json.get<std::string>(), type.objectClass())));
        } else {
            const base::ClassInfo& data = base::Deref(type.objectClass(), "the class is not registered");
            const std::shared_ptr<void> object = data.Create();
            ReadFields(data.Fields(), object.get(), json);
            type.set(member, base::ObjectRef(object.get(), &data, {}, object));
        }
        return;
    case TypeKind::List:
        if (!json.is_array()) throw FormatError("expected a list");
        if (!type.at) { // bools
            base::VariantList values;
            for (const Json& element : json) values.push_back(ReadValue(element));
            type.set(member, values);
            return;
        }
        type.resize(member, json.size());
        for (std::size_t i = 0; i < json.size(); ++i)
            Within(std::to_string(i), [&] { Read(type.element(), type.at(member, i), json[i]); });
        return;
    case TypeKind::Map:
        if (!json.is_object()) throw FormatError("expected an object with keys");
        for (const auto& entry : json.items())
            Within(entry.key(), [&] {
                Variant key = entry.key();
                if (type.key().value != Variant::Kind::Text) {
                    const auto number = base::ParseInt64(entry.key());
                    if (!number) throw FormatError("expected a number as key");
                    key = *number;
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
        if (HoldsEngineObject(type)) return nameOf(base::Deref(value.As<Object>()));
        const base::ObjectRef& object = value.ToObject();
        return WriteFields(base::Deref(object.Type(), "the class is not registered").Fields(), object.Get());
    }
    case TypeKind::List: {
        Json json = Json::array();
        if (!type.at) {
            for (const Variant& value : type.get(member).ToList()) json.push_back(WriteValue(value));
            return json;
        }
        for (std::size_t i = 0; i < type.count(member); ++i)
            json.push_back(Write(type.element(), type.at(const_cast<void*>(member), i)));
        return json;
    }
    case TypeKind::Map: {
        Json json = Json::object();
        type.each(member,
                  [&](const Variant& key, const void* value) { json[key.Print()] = Write(type.element(), value); });
        return json;
    }
    default:
        throw base::InvalidOperation("members of this type can't be written");
    }
}

} // namespace engine
