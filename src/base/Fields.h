#pragma once

#include <type_traits>

namespace base {

// A described class lists its members once:
//
//     template<class V>
//     void Fields(V& v) {
//         Parent::Fields(v);                        // base class first
//         v("ID", ID, base::ResetTo(65535));        // name, member, marks
//         v("Cache", Cache, base::NotStored());
//     }
//
// Everything that goes over the members is a visitor of that list: stored object graphs, text rows, templates, script
// access, and for messages clean-up, copy, read, write and size. A visitor is any object with
// `template<class T, class... Marks> void operator()(const char* name, T& member, const Marks&... marks)`.
// Marks that a visitor does not know mean nothing to it.

/// The value of a clean member, where it isn't the type's own default.
template<class T>
struct ResetTo {
    explicit constexpr ResetTo(T v) : value(v) {}
    T value;
};
/// Left out of files and templates.
struct NotStored {};
/// A std::vector that data files hold as a plain array; they hold others as generic lists. Reading takes both.
struct StoredArray {};

template<class Mark, class... Marks>
inline constexpr bool HasMark = (std::is_same_v<Mark, Marks> || ...);

namespace detail {
template<template<class...> class Mark, class M>
struct IsMarkOf : std::false_type {};
template<template<class...> class Mark, class... T>
struct IsMarkOf<Mark, Mark<T...>> : std::true_type {};
} // namespace detail

/// Whether one of the marks is an instance of a mark template, as in HasMarkOf<ResetTo, Marks...>.
template<template<class...> class Mark, class... Marks>
inline constexpr bool HasMarkOf = (detail::IsMarkOf<Mark, Marks>::value || ...);

/// The first mark of a type.
template<class Mark, class First, class... Rest>
constexpr const Mark& GetMark(const First& first, const Rest&... rest) {
    if constexpr (std::is_same_v<Mark, First>)
        return first;
    else
        return GetMark<Mark>(rest...);
}

/// The first mark that is an instance of the template.
template<template<class...> class Mark, class First, class... Rest>
constexpr const auto& GetMarkOf(const First& first, const Rest&... rest) {
    if constexpr (detail::IsMarkOf<Mark, First>::value)
        return first;
    else
        return GetMarkOf<Mark>(rest...);
}

} // namespace base
