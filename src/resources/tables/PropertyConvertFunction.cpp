/*
 * Turns a text row into an object of a class that is known only by its description.
 * CreatConfigData pairs stored fields with cells by position, asks GetConvertFunction for a handle
 * that suits the field's type, and lets it write straight into the new object. The handles lie in
 * a map that is built on first use; those for enumerations are made on request.
 */
#include "resources/tables/PropertyConvertFunction.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "common/files/XmlForm.h"
#include "logic/support/Debug.h"
#include "resources/tables/ConfigFunction.h"

using base::ClassName, base::ClassRegistry, base::TypeInfo;
using Handle = PropertyConvertFunction::ConvertProprtyHandle;

namespace {

/// For the numbers that are never guessed.
template<class T>
T Need(const std::optional<T>& number) {
    // Reaches CreatConfigData, which logs the field and gives up the row.
    if (!number) throw base::FormatError("the cell holds no such number");
    return *number;
}

// The key is the address of a type's description, so a type is found only through the very object
// that TypeOf gives.
struct Converters {
    std::unordered_map<const TypeInfo*, Handle> byType;

    template<class T, class F>
    void Add(F read) {
        // The cast is right only because the handle is stored under T itself: it must be used on
        // no member of another type.
        byType[&base::TypeOf<T>()] = [read](std::string_view cell, void* member) {
            *static_cast<T*>(member) = T(read(cell));
        };
    }
    /// For members that tell an absent array from an empty one, and for those that don't.
    template<class T, class F>
    void AddArray(F read) {
        Add<base::SharedArray<T>>(read);
        Add<std::vector<T>>([read](std::string_view cell) {
            const base::SharedArray<T> array = read(cell);
            return array ? *array : std::vector<T>();
        });
    }

    Converters() {
        using Cell = std::string_view;
        using C = ConfigFunction;
        // The cell UNEFFECTIVE_WORD gives an empty string here but nullopt for the optional below,
        // where an empty cell remains a present, empty string.
        Add<std::string>([](Cell cell) { return cell == C::UNEFFECTIVE_WORD ? Cell() : cell; });
        Add<std::optional<std::string>>(
            [](Cell cell) { return cell == C::UNEFFECTIVE_WORD ? std::nullopt : std::optional(std::string(cell)); });
        // A signed number that doesn't parse becomes 0, whereas the unsigned and floating-point
        // ones below throw.
        Add<std::int32_t>([](Cell cell) { return base::ParseInt32(cell).value_or(0); });
        Add<std::uint32_t>([](Cell cell) { return Need(base::ParseUInt32(cell)); });
        Add<float>([](Cell cell) { return Need(base::ParseFloat(cell)); });
        Add<double>([](Cell cell) { return Need(base::ParseDouble(cell)); });
        Add<bool>(&C::GetBoolFromStr);
        Add<Float2>(&C::GetVector2FromStr);
        Add<Float3>(&C::GetVector3FromStr);
        Add<Float4>(&C::GetVector4FromStr);
        // A name that the registry doesn't know is stored as an empty one, so classes have to be
        // registered before the rows that name them are read.
        Add<ClassName>([](Cell cell) { return ClassName{std::string(ClassRegistry::Find(cell) ? cell : Cell())}; });

        AddArray<std::int32_t>([](Cell cell) { return C::GetIntFromCombineStr(cell); });
        AddArray<std::uint32_t>(&C::GetUInt32FromCombineStr);
        AddArray<float>(&C::GetFloatFromCombineStr);
        AddArray<double>(&C::GetDoubleFromCombineStr);
        AddArray<bool>(&C::GetBooltFromCombineStr);
        AddArray<Float3>(&C::GetFloat3FromCombineStr);
        AddArray<ClassName>(&C::GetTypetFromCombineStr);
        AddArray<std::string>([](Cell cell) { return C::GetStringFromCombineStr(cell, "|"); });
    }
};

} // namespace

Handle PropertyConvertFunction::GetConvertFunction(const TypeInfo& type) {
    // An enumeration is read as its number, not its name. The handle refers to the description,
    // which has to outlive it.
    if (type.enumeration)
        return [&type](std::string_view cell, void* member) { type.set(member, Need(base::ParseInt32(cell))); };
    static const Converters converters;
    const auto found = converters.byType.find(&type);
    return found == converters.byType.end() ? nullptr : found->second;
}

std::vector<const base::FieldInfo*> PropertyConvertFunction::PushFieldInfo(const base::ClassInfo& type) {
    std::vector<const base::FieldInfo*> fields;
    // The order here decides which cell a member gets: if the first and third of three fields are
    // stored, they take cells 0 and 1.
    for (const base::FieldInfo& field : type.Fields())
        if (field.stored) fields.push_back(&field);
    return fields;
}

base::ObjectRef PropertyConvertFunction::CreatConfigData(const base::ClassInfo& type,
                                                         std::span<const std::string> data) {
    // A row without cells gives an empty result and no log entry; past this line data[0], which
    // the messages show, exists.
    if (data.empty()) return {};
    const auto fields = PushFieldInfo(type);
    // Surplus cells are ignored: with four fields, a row of five cells is read and a row of three
    // is refused.
    if (data.size() < fields.size()) {
        ClientLogic::Debug::LogErrorFormat("config line count error,type:{0},id:{1},len1:{2},len2:{3}", type.FullName(),
                                           data[0], fields.size(), data.size());
        return {};
    }
    const std::shared_ptr<void> object = type.Create();
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const base::FieldInfo& field = *fields[i];
        try {
            const Handle convert = GetConvertFunction(*field.type);
            if (!convert) throw base::InvalidOperation("no cell holds such a value");
            convert(data[i], field.In(object.get()));
        } catch (const std::exception& error) {
            ClientLogic::Debug::LogErrorFormat("type:{0},i:{1},Name:{2},FieldType:{3},data:{4},Message:{5},data0:{6}",
                                               type.FullName(), i, field.name, Utility::XmlNameOf(*field.type), data[i],
                                               error.what(), data[0]);
            // The half-filled object is released on the way out, so nobody gets a row that was
            // read in part.
            throw;
        }
    }
    // Passing the shared pointer along keeps the object alive after this function returns.
    return {object.get(), &type, {}, object};
}

Float3 PropertyConvertFunction::ConvertFloat3(std::string_view cell) {
    return Float3(ConfigFunction::GetVector3FromStr(cell));
}

std::string PropertyConvertFunction::ConvertExcelString(std::string_view str) {
    // The outer characters go only if the cell holds a comma, so a quoted 1,2 becomes 1,2. Doubled
    // quotes become single ones in either case.
    if (str.size() > 1 && str.find(',') != str.npos) str = str.substr(1, str.size() - 2);
    return base::Replace(str, "\"\"", "\"");
}
