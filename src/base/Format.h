#pragma once

#include "base/Variant.h"

#include <span>

namespace base {

/// Fills "{0}", "{0,5}" and "{0:##.##}" in a text. Never throws: what has no argument, or is no valid place, stays as
/// it stands. "{{" and "}}" give single braces.
std::string FormatList(std::string_view text, std::span<const Variant> arguments);

template<class... A>
std::string Format(std::string_view text, const A&... arguments) {
    const Variant list[] = {ToVariant(arguments)..., Variant()};
    return FormatList(text, {list, sizeof...(A)});
}
template<std::size_t N>
Variant ToVariant(const char (&text)[N]) {
    return Variant(static_cast<const char*>(text));
}

/// One number by a pattern: "0.00", "#.##", "D3", "X8", "F2", "00".
std::string FormatNumber(const Variant& number, std::string_view pattern);

} // namespace base
