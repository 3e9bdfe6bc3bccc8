#pragma once

#include "logic/wire/PacketStream.h"

#include <algorithm>
#include <memory>

namespace ClientLogic {

// Every container comes in two forms that are one class to their users. `CArray<int32_t, 7>` has its seven slots inside
// and is what records hold; `CArray<int32_t>`, its base class, is a container of any capacity: what functions take,
// what scripts see, and what they make with a capacity of their own.
inline constexpr int AnyCapacity = -1;

namespace detail {

/// What an access outside a container reaches: an object of its own, as new, that nothing keeps. Some accesses later
/// the object serves anew.
template<class T>
T& Outside() {
    constexpr std::size_t Count = 16;
    static T* const objects = new T[Count]();
    static std::size_t next = 0;
    return objects[next++ % Count] = T();
}

/// The slots of a container of values: inside the object around it, or on the heap from the first use on.
template<class T>
class Slots {
public:
    Slots(T* place, int32_t count) : data_(place), count_(count) {}
    explicit Slots(int32_t count) : count_(count), owned_(true) {
        if (count < 0 || int64_t{count} * static_cast<int64_t>(sizeof(T)) > INT32_MAX)
            throw base::Overflow("a container of " + std::to_string(count) + " slots");
    }
    Slots(const Slots& other) : Slots(other.count_) {
        if (other.data_) std::copy_n(other.data_, count_, Data());
    }
    Slots& operator=(const Slots&) = delete;
    ~Slots() {
        if (owned_) delete[] data_;
    }

    int32_t Count() const { return count_; }
    int32_t Bytes() const { return count_ * static_cast<int32_t>(sizeof(T)); }
    bool Has(int32_t index) const { return index >= 0 && index < count_; }
    bool InUse() const { return data_ != nullptr; }
    /// New slots on the heap are free ones.
    T* Data() const {
        if (!data_) {
            data_ = new T[count_];
            std::fill_n(data_, count_, Free());
        }
        return data_;
    }
    T* begin() const { return Data(); }
    T* end() const { return Data() + count_; }
    T& operator[](int32_t index) const { return Has(index) ? Data()[index] : Outside<T>(); }

    /// What marks a slot as free. Plain structures have no invalid id: there all zero is free.
    static constexpr T Free() {
        if constexpr (std::is_arithmetic_v<T>)
            return ValueHelper::INVALID_ID<T>();
        else
            return T();
    }
    /// The first of `count` slots that holds the value, or -1.
    int32_t Find(const T& value, int32_t count) const {
        const T* found = std::find(begin(), begin() + count, value);
        return found == begin() + count ? -1 : static_cast<int32_t>(found - begin());
    }
    /// ArgumentError unless there is room for all of `count` slots.
    void Require(int32_t count) const {
        if (count_ < count) throw base::ArgumentError("the other field is shorter than this one");
    }

    // The first `count` slots travel as one block, through a staging buffer that is made on first use. When the stream
    // lacks the block, they take what last travelled through that buffer, in either direction: zeros at first.
    void ReadBlock(PacketStream& stream, int32_t count) {
        const int32_t bytes = count * static_cast<int32_t>(sizeof(T));
        stream.ReadBytes(Staging(), bytes);
        std::memcpy(Data(), Staging(), bytes);
    }
    void WriteBlock(PacketStream& stream, int32_t count) const {
        const int32_t bytes = count * static_cast<int32_t>(sizeof(T));
        std::memcpy(Staging(), Data(), bytes);
        stream.WriteBytes(Staging(), bytes);
    }

private:
    uint8_t* Staging() const {
        if (!staging_) staging_ = std::make_unique<uint8_t[]>(Bytes());
        return staging_.get();
    }

    mutable T* data_ = nullptr;
    mutable std::unique_ptr<uint8_t[]> staging_;
    int32_t count_;
    bool owned_ = false;
};

/// The slots of a container whose capacity is known: they lie beside it.
template<class Container, class T, int N>
class Inside : public Container {
public:
    Inside(const Inside& other) : Container(place_, N) { Container::CopyFrom(other); }
    Inside& operator=(const Inside& other) {
        Container::CopyFrom(other);
        return *this;
    }

protected:
    Inside() : Container(place_, N) {}

private:
    T place_[N];
};

} // namespace detail

} // namespace ClientLogic
