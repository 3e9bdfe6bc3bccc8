#pragma once

#include "base/Variant.h"

#include <string>
#include <string_view>

namespace base {

/// Reads a stored object graph (the published MS-NRBF format). Objects come from registered classes only, members are
/// bound by name, shared objects stay shared. What the file lacks is zero or empty. The root may be an object, a list or
/// a plain value. Anything damaged is a FormatError with the place in the file.
Variant ReadObjectGraph(std::string_view bytes);

/// The root as an object of a class; InvalidCast when the file holds something else.
template<class T>
std::shared_ptr<T> ReadObjectGraphAs(std::string_view bytes) {
    auto object = FromVariant<std::shared_ptr<T>>(ReadObjectGraph(bytes));
    if (!object) throw InvalidCast("the file holds no such object");
    return object;
}

/// Writes a graph that this reader and others of the format understand.
std::string WriteObjectGraph(const Variant& root);

} // namespace base
