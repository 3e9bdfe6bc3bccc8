/*
 * Carries out the operations of a record by passing a visitor to its Fields method, which calls it
 * for the listed fields with name, member and marks. The type and marks of a field choose the
 * branch at compile time, while OnBit and OnlyIf are answered from current values. Measurer,
 * Reader and Writer share one test for presence and the order of the list, so that size, input and
 * output describe the same layout.
 */
#pragma once

#include "logic/wire/Record.h"

// The operations that Record.h declares. Only source files that instantiate records include this.

namespace ClientLogic {

namespace detail {

// OnBit takes precedence: an OnlyIf beside it is not looked at. A bit outside the mask counts as
// not set, so index 12 of a mask with 12 flags leaves the field out.
template<class... Marks>
bool IsPresent([[maybe_unused]] const Marks&... marks) {
    if constexpr (base::HasMark<OnBit, Marks...>) {
        const OnBit& on = base::GetMark<OnBit>(marks...);
        return on.mask.Get(on.bit);
    } else if constexpr (base::HasMark<OnlyIf, Marks...>) {
        return base::GetMark<OnlyIf>(marks...).holds;
    } else {
        return true;
    }
}

/// Shows the member of another object that lies where a member of this one does.
class Counterpart {
public:
    // Both objects must be of the same T, so that a member lies equally deep in each. With objects
    // at 1000 and 1400 the distance is 400, and the member at 1012 has its counterpart at 1412.
    template<class T>
    Counterpart(const T& object, const T& other)
        : distance_(reinterpret_cast<const char*>(&other) - reinterpret_cast<const char*>(&object)) {}
    template<class M>
    const M& Of(const M& member) const {
        return *reinterpret_cast<const M*>(reinterpret_cast<const char*>(&member) + distance_);
    }

private:
    std::ptrdiff_t distance_;
};

// CopyFrom is preferred because plain assignment of an embedded record would also overwrite its
// fields marked NotCopied.
template<class M>
void Copy(M& to, const M& from) {
    if constexpr (requires { to.CopyFrom(from); })
        to.CopyFrom(from);
    else
        to = from;
}

/// Embedded records and lists clean themselves; a plain value becomes what it is in a new object.
struct Cleaner {
    Counterpart fresh;

    template<class M, class... Marks>
    void operator()(const char*, M& member, const Marks&... marks) const {
        // The order of the branches is their precedence: Kept, then ResetTo, then the member's own
        // CleanUp. The sample object serves only members that have none of these.
        if constexpr (base::HasMark<Kept, Marks...>)
            return;
        else if constexpr (base::HasMarkOf<base::ResetTo, Marks...>) {
            const auto& value = base::GetMarkOf<base::ResetTo>(marks...).value;
            if constexpr (requires { member.CleanUp(value); })
                member.CleanUp(value);
            else
                member = static_cast<M>(value);
        } else if constexpr (requires { member.CleanUp(); })
            member.CleanUp();
        else
            Copy(member, fresh.Of(member));
    }
};

struct Copier {
    Counterpart source;
    /// Masks are fields themselves, so they are copied before it asks for them.
    bool onlyPresent = false;

    template<class M, class... Marks>
    void operator()(const char*, M& member, const Marks&... marks) const {
        if constexpr (!base::HasMark<NotCopied, Marks...>)
            if (!onlyPresent || IsPresent(marks...)) Copy(member, source.Of(member));
    }
};

struct Measurer {
    uint32_t size = 0;

    template<class M, class... Marks>
    void operator()(const char*, const M& member, const Marks&... marks) {
        // Presence is tested before CountsAs, so an absent field adds nothing. CountsAs changes
        // this sum alone, not what Reader and Writer move.
        if constexpr (base::HasMark<NotOnWire, Marks...>)
            return;
        else if (!IsPresent(marks...))
            return;
        else if constexpr (base::HasMark<CountsAs, Marks...>)
            size += base::GetMark<CountsAs>(marks...).size;
        else if constexpr (std::is_arithmetic_v<M>)
            size += sizeof(M);
        else if constexpr (base::HasMark<Uncounted, Marks...>)
            for (int32_t i = 0; i < member.GetMaxNum(); ++i) size += member[i].GetPacketSize();
        else
            size += member.GetPacketSize();
    }
};

struct Reader {
    PacketStream& stream;

    // The results of the reads are dropped: after a failure the walk still goes on to the end of
    // the list, and the stream's IsFail tells of it afterwards.
    template<class M, class... Marks>
    void operator()(const char*, M& member, const Marks&... marks) const {
        if constexpr (base::HasMark<NotOnWire, Marks...>)
            return;
        else if (!IsPresent(marks...))
            return;
        else if constexpr (std::is_arithmetic_v<M>)
            stream.Read(member);
        else if constexpr (base::HasMark<Uncounted, Marks...>)
            for (int32_t i = 0; i < member.GetMaxNum(); ++i) member[i].Read(stream);
        else
            member.Read(stream);
    }
};

struct Writer {
    PacketStream& stream;

    template<class M, class... Marks>
    void operator()(const char*, const M& member, const Marks&... marks) const {
        if constexpr (base::HasMark<NotOnWire, Marks...>)
            return;
        else if (!IsPresent(marks...))
            return;
        else if constexpr (std::is_arithmetic_v<M>)
            stream.Write<M>(member);
        else if constexpr (base::HasMark<Uncounted, Marks...>)
            for (int32_t i = 0; i < member.GetMaxNum(); ++i) member[i].Write(stream);
        else
            member.Write(stream);
    }
};

} // namespace detail

/// Takes over what a partial update holds: its masks, and then only the fields whose bit is set.
template<class T>
void CopyPresentFields(T& target, const T& update) {
    // With only bit 2 set in the update, a field under OnBit(mask, 2) is copied and one under bit
    // 3 keeps the target's value. Fields without a condition are copied too.
    detail::Copier copier{{target, update}, true};
    target.Fields(copier);
}

template<class T, class Base>
void Record<T, Base>::CleanUp() {
    // Main thread only, as all records. While the sample itself is made, by a constructor that calls this, every field
    // is new already.
    static const T* sample = nullptr;
    // Without this flag, a constructor of T that calls CleanUp would find no sample yet and make
    // another one, without end.
    static bool isMaking = false;
    if (isMaking) return;
    if (!sample) {
        isMaking = true;
        sample = new T();
        isMaking = false;
    }
    T& self = static_cast<T&>(*this);
    detail::Cleaner cleaner{{self, *sample}};
    self.Fields(cleaner);
}

template<class T, class Base>
void Record<T, Base>::CopyFrom(const T& source) {
    T& self = static_cast<T&>(*this);
    detail::Copier copier{{self, source}};
    self.Fields(copier);
}

template<class T, class Base>
uint32_t Record<T, Base>::GetPacketSize() const {
    detail::Measurer measurer;
    // Fields isn't const, since other visitors change members through it. The cast changes nothing
    // here, as Measurer takes the members by const reference.
    const_cast<T&>(static_cast<const T&>(*this)).Fields(measurer);
    return measurer.size;
}

template<class T, class Base>
void Record<T, Base>::Read(PacketStream& stream) {
    detail::Reader reader{stream};
    static_cast<T&>(*this).Fields(reader);
}

template<class T, class Base>
void Record<T, Base>::Write(PacketStream& stream) const {
    detail::Writer writer{stream};
    const_cast<T&>(static_cast<const T&>(*this)).Fields(writer);
}

} // namespace ClientLogic
