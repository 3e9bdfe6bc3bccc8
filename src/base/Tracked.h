#pragma once

#include "base/Error.h"

#include <cstdint>
#include <functional>
#include <type_traits>

namespace base {

/// Names one life of a tracked object: its place in the table of lives and the number that the life had there.
/// Lives belong to the main thread.
class Life {
public:
    constexpr Life() = default;
    constexpr Life(std::uint32_t slot, std::uint32_t number) : slot_(slot), number_(number) {}

    bool IsCurrent() const { return slot_ != 0 && table_[slot_].life == number_; }
    /// True until the object is destroyed, also while it lies in a pool or lives another life.
    bool Exists() const { return slot_ != 0 && table_[slot_].birth <= number_ && table_[slot_].alive; }
    friend bool operator==(const Life&, const Life&) = default;

private:
    friend class Tracked;
    struct Entry {
        std::uint32_t life = 0;  // number of the present life; counts up at each end
        std::uint32_t birth = 0; // number of the first life of the object that has the slot
        bool alive = false;
    };
    static Entry* table_;

    std::uint32_t slot_ = 0;
    std::uint32_t number_ = 0;
};

/// Base of the objects that others keep pointing at (through Ref). A copy is an object of its own.
class Tracked {
public:
    Tracked() : slot_(Take()) {}
    Tracked(const Tracked&) : Tracked() {}
    Tracked& operator=(const Tracked&) { return *this; }

    base::Life Life() const { return {slot_, base::Life::table_[slot_].life}; }
    /// Makes every reference to this life null. Pools call it when an object comes back, `Retire` when it goes.
    void EndLife() { ++base::Life::table_[slot_].life; }
    /// The object is as good as destroyed: delegates that outlast pooling do nothing from now on either.
    void EndExistence() {
        EndLife();
        base::Life::table_[slot_].alive = false;
    }

protected:
    ~Tracked() { GiveBack(slot_); }

private:
    static std::uint32_t Take();
    static void GiveBack(std::uint32_t slot) noexcept;

    std::uint32_t slot_;
};

/// A weak reference to one life of an object: null when unset, destroyed or pooled since. `->` on null throws.
/// T answers `Life()`: from Tracked, or declared by an interface.
template<class T>
class Ref {
public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object), life_(object ? object->Life() : base::Life()) {}
    template<class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Ref(const Ref<U>& other) : object_(other.object_), life_(other.life_) {}

    T* Get() const { return life_.IsCurrent() ? object_ : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!life_.IsCurrent()) ThrowNullReference();
        return *object_;
    }
    explicit operator bool() const { return life_.IsCurrent(); }
    const base::Life& Life() const { return life_; }

    /// Two references are equal when they give the same object now; all null ones are equal.
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    template<class U>
    friend class Ref;
    T* object_ = nullptr;
    base::Life life_;
};

template<class T, class U>
Ref<T> DynamicCast(const Ref<U>& ref) {
    return Ref<T>(dynamic_cast<T*>(ref.Get()));
}

/// The part of an object that counts its lives, also where only an interface of it is known; null when it has none.
template<class T>
Tracked* TrackedPart(T* object) {
    if constexpr (std::is_base_of_v<Tracked, T>)
        return object;
    else if constexpr (std::is_polymorphic_v<T> && !std::is_final_v<T>)
        return dynamic_cast<Tracked*>(object);
    else
        return nullptr;
}

void RetireErased(void* object, void (*free)(void*));
/// Frees what was retired; what the destructors retire in turn goes in the same call.
void FreeRetired();

/// Ends the object's life at once and frees it at the end of the frame (see FreeRetired), so that an object may
/// retire itself inside its own update or callback.
template<class T>
void Retire(T* object) {
    if (!object) return;
    if (Tracked* tracked = TrackedPart(object)) tracked->EndExistence();
    RetireErased(object, [](void* p) { delete static_cast<T*>(p); });
}

} // namespace base
