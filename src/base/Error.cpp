/*
 * Builds and throws the errors for the inline checks Deref and At; a null text selects the plain
 * message.
 */
#include "base/Error.h"

namespace base {

void ThrowNullReference(const char* what) {
    if (what) throw NullReference(what);
    throw NullReference();
}

void ThrowIndexOutOfRange(long long index, std::size_t size) {
    throw IndexOutOfRange("index " + std::to_string(index) + " is outside of a list of " + std::to_string(size));
}

} // namespace base
