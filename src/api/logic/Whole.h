#pragma once

#include "script/binding/Value.h"

namespace LuaInterfaces {

/// An object of a class, as scripts hold it: with whoever keeps it alive. An operation takes it in order to hand out
/// records of it that stay good as long as it does.
template<class T>
class Whole {
public:
    explicit Whole(base::ObjectRef object) : object_(std::move(object)) {}

    /// Scripts may write to what they get.
    T& operator*() const { return base::Deref(object_.As<T>()); }
    T* operator->() const { return &**this; }
    /// A record that stays in its place inside the object.
    template<class P>
    base::ObjectRef Part(const P& part) const {
        const base::ObjectRef plain(const_cast<P*>(&part));
        return {plain.Get(), plain.Type(), object_.Life(), object_.Owner()};
    }

private:
    base::ObjectRef object_;
};

} // namespace LuaInterfaces

template<class T>
struct script::Value<LuaInterfaces::Whole<T>> {
    static constexpr Parameter parameter = Value<T>::parameter;
    static LuaInterfaces::Whole<T> Read(const Stack& stack, int index) {
        return LuaInterfaces::Whole<T>(stack.ToPresentObject(index));
    }
};
