#pragma once

#include "logic/support/ValueHelper.h"

namespace ClientLogic {

/// Two ids of one type packed into a number of twice their width: the first part, the id proper, in the low half.
template<class BaseType, class EqualType>
class SafeID {
public:
    static_assert(sizeof(EqualType) == 2 * sizeof(BaseType));

    SafeID() = default;
    SafeID(BaseType val, BaseType validid) { Init(val, validid); }
    explicit SafeID(EqualType val) { Init(val); }
    /// One for everybody: to be filled and read at once.
    static SafeID& GetStaticIns() {
        static SafeID instance;
        return instance;
    }

    void Init(BaseType val, BaseType validid) {
        first_ = val;
        second_ = validid;
    }
    void Init(EqualType val) { Init(static_cast<BaseType>(val), static_cast<BaseType>(val >> Half)); }
    void CleanUp() { *this = SafeID(); }
    /// Asks the first part only.
    bool IsValid() const { return first_ != INVALID_ID; }
    BaseType GetFirst() const { return first_; }
    BaseType GetSecond() const { return second_; }
    BaseType GetID() const { return first_; }
    EqualType GetFinalValue() const {
        using Part = std::make_unsigned_t<BaseType>;
        return static_cast<EqualType>(EqualType{static_cast<Part>(first_)} | EqualType{static_cast<Part>(second_)}
                                                                                 << Half);
    }

private:
    static constexpr int Half = 8 * sizeof(BaseType);
    BaseType first_ = INVALID_ID;
    BaseType second_ = INVALID_ID;
};

/// A key and its value, as search results list them.
template<class TKey, class TValue>
struct CPair {
    TKey Key{};
    TValue Value{};
};

} // namespace ClientLogic
