#pragma once

#include "script/binding/Value.h"

#include <span>

namespace script {

/// An array of integers as scripts hold it: `ByteArray.New(4)`, `array[0]` (counted from 0), `array.Length`. It is no
/// table: whoever has it sees the writes of everybody else. Copies are the same array.
template<class T>
class Array {
public:
    explicit Array(std::vector<T> values) {
        const auto own = std::make_shared<std::vector<T>>(std::move(values));
        values_ = *own;
        holder_ = {own.get(), nullptr, {}, own};
    }
    /// The values that lie inside an object; they last as long as that one.
    Array(std::span<T> values, base::ObjectRef holder) : values_(values), holder_(std::move(holder)) {}

    /// NullReference once their object is gone.
    std::span<T> Values() const {
        if (!holder_) base::ThrowNullReference("the object of the array is gone");
        return values_;
    }
    /// What keeps the values; null where they can go while the array is held.
    const std::shared_ptr<void>& Owner() const { return holder_.Owner(); }

private:
    std::span<T> values_;
    base::ObjectRef holder_;
};

/// An operation takes an array as a span; nil is an error, unless it is optional. A span as a result is taken to lie
/// inside the operation's first argument.
template<class T>
struct Value<std::span<T>> {
    using Held = Array<std::remove_const_t<T>>;
    static constexpr Parameter parameter = Value<Held>::parameter;
    static std::span<T> Read(const Stack& stack, int index) {
        return stack.ToPresentObject(index).template As<Held>()->Values();
    }
};

} // namespace script
