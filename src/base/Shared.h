#pragma once

#include "base/Error.h"

#include <memory>
#include <utility>

namespace base {

/// A shared pointer whose access is checked, as with `Ref`: `->` and `*` on null throw NullReference.
template<class T>
class Shared : public std::shared_ptr<T> {
public:
    using std::shared_ptr<T>::shared_ptr;
    Shared(std::shared_ptr<T> object) : std::shared_ptr<T>(std::move(object)) {}

    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!this->get()) ThrowNullReference();
        return *this->get();
    }
};

} // namespace base
