#pragma once

#include "base/ClassRegistry.h"

#include <string>
#include <string_view>

namespace base {

// Stored object graphs, in the published MS-NRBF format. A class takes part with its field list and its registered full
// name; members are bound by name, and the type of the described member says how the stored one is read:
//
//     bool, integers, float, double, enumerations     numbers, converted where the file holds another width
//     std::string, std::optional<std::string>         texts; the second tells an absent one from ""
//     a described class by value                      an object, copied where the file shares it
//     std::shared_ptr<Class>                          an object of that class or a derived one; shared ones stay shared
//     std::vector<T>                                  an array or a generic list
//     SharedArray<T>                                  an array that may be absent; shared ones stay shared
//     OrderedMap<K, V>, std::unordered_map<K, V>      a generic dictionary
//     ClassName                                       a reference to a class
//     std::variant<std::monostate, A, B…>             a member of any class: the first type that fits
//     Variant                                         the same for plain values, lists of them and registered classes
//
// Described members that the file lacks, and those marked NotStored, are zero or empty after reading, whatever their
// initialisers say. Stored members that the class does not describe are passed over. An object by value that stands as
// null is zero too, and hears of it where its class has an operation `void OnLeftOut()`.

/// The root may be an object, a list or a plain value. Anything damaged is a FormatError.
Variant ReadObjectGraph(std::string_view bytes);

/// The root as an object of a class; InvalidCast when the file holds something else.
template<class T>
std::shared_ptr<T> ReadObjectGraphAs(std::string_view bytes) {
    auto object = FromVariant<std::shared_ptr<T>>(ReadObjectGraph(bytes));
    if (!object) throw InvalidCast("the file holds no such object");
    return object;
}

/// The bytes of a graph, for this reader and others of the format.
std::string WriteObjectGraph(const Variant& root);

} // namespace base
