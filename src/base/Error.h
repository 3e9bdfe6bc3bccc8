#pragma once

#include <cstddef>
#include <iterator>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace base {

/// Root of the errors that the client raises on purpose. A guard at the border of each callback catches them, so one
/// failure ends one callback, one row or one message, never the client.
class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class NullReference : public Error {
public:
    NullReference() : Error("null reference") {}
    explicit NullReference(const std::string& what) : Error("null reference: " + what) {}
};
class IndexOutOfRange : public Error {
public:
    IndexOutOfRange() : Error("index out of range") {}
    using Error::Error;
};
class InvalidCast : public Error {
public:
    using Error::Error;
};
class InvalidOperation : public Error {
public:
    using Error::Error;
};
class ObjectDisposed : public Error {
public:
    using Error::Error;
};
class Overflow : public Error {
public:
    using Error::Error;
};
/// A text or a block of data does not have the form that its reader expects.
class FormatError : public Error {
public:
    using Error::Error;
};
class ArgumentError : public Error {
public:
    using Error::Error;
};

// Out of line, so that checked access costs its callers one compare and one cold call.
[[noreturn]] void ThrowNullReference(const char* what = nullptr);
[[noreturn]] void ThrowIndexOutOfRange(long long index, std::size_t size);

/// The object behind a pointer that may be null.
template<class P>
auto& Deref(P&& pointer, const char* what = nullptr) {
    if (!pointer) ThrowNullReference(what);
    return *pointer;
}

/// Checked element access: for every index that comes from the server, a script or a file.
template<class C, class I>
decltype(auto) At(C&& list, I index) {
    static_assert(std::is_integral_v<I> || std::is_enum_v<I>);
    const auto wide = static_cast<long long>(index);
    if (wide < 0 || static_cast<unsigned long long>(wide) >= std::size(list))
        ThrowIndexOutOfRange(wide, std::size(list));
    return list[static_cast<std::size_t>(wide)];
}

} // namespace base
