/*
 * Fills a C++ record from a Lua table by letting the record's own Fields method drive the work.
 * FillFrom evaluates the text, and Set chooses a conversion by the member's type. For a described
 * type Set makes a FromTable from the nested table, and Fields calls it with names and members,
 * which leads back to Set.
 */
#pragma once

#include "logic/wire/Record.h"
#include "script/binding/State.h"

#include <map>
#include <stdexcept>

/// Writes what a script's table holds into a record: fields by their names, lists in their order, and of flags the
/// numbers of those that are set. Fields that the table lacks stay as they are.
///
///     FillFrom(lua, "{GuildID = 5, MemberList = {{CharGUID = 7}}, Subject = {Num = 2}}", guild);
class FromTable {
public:
    explicit FromTable(const base::Variant& table)
        : fields_(base::Deref(table.As<script::LuaTable>()).To<std::map<std::string, base::Variant>>()) {}

    template<class T, class... Marks>
    void operator()(const char* name, T& member, const Marks&...) {
        // Extracting takes the entry out of the map, so what remains after Fields has run is a
        // name that the record doesn't know.
        if (const auto field = fields_.extract(name)) Set(member, field.mapped());
    }

    template<class T>
    static void Set(T& member, const base::Variant& value) {
        // The first branch that fits wins, so a type that has both SetString and an index is
        // filled as a text, not element by element.
        if constexpr (std::is_floating_point_v<T>) {
            member = static_cast<T>(value.ToDouble());
        } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
            member = static_cast<T>(value.ToInt64());
        } else if constexpr (requires { member.SetString(""); }) {
            member.SetString(value.ToText());
        } else if constexpr (requires { member.GetValidNum(), member.Set(0, true); }) {
            for (const base::Variant& flag : Elements(value)) member.Set(flag.ToInt32(), true);
        } else if constexpr (base::Described<T>) {
            FromTable fields(value);
            member.Fields(fields);
            if (!fields.fields_.empty()) throw std::invalid_argument("no field " + fields.fields_.begin()->first);
        } else if constexpr (requires { member[0]; }) {
            int index = 0;
            for (const base::Variant& element : Elements(value)) SetElement(member, index++, element);
        } else {
            throw std::invalid_argument("a field that no table fills");
        }
    }

private:
    static base::VariantList Elements(const base::Variant& list) {
        return base::Deref(list.As<script::LuaTable>()).To<base::VariantList>();
    }
    template<class List>
    static void SetElement(List& list, int index, const base::Variant& value) {
        // The element starts from its defaults and is stored whole, so fields that its table lacks
        // don't keep what the list held at that index.
        auto element = std::decay_t<decltype(list[index])>();
        Set(element, value);
        if constexpr (requires { list.Update(index, element); })
            list.Update(index, element);
        else if constexpr (requires { list.Set(static_cast<uint8_t>(index), element); })
            list.Set(index, element);
        else
            list[index] = element;
    }

    std::map<std::string, base::Variant> fields_;
};

template<class T>
void FillFrom(script::State& lua, const std::string& table, T& record) {
    FromTable::Set(record, lua.RunText("return " + table).at(0));
}
