#pragma once

#include "base/Delegate.h"

#include <algorithm>
#include <vector>

namespace Common {

/// A switch that several parties can hold off without knowing of each other: on while nobody does.
class Switcher {
public:
    using SwitchFunc = base::Delegate<void(bool)>;

    explicit Switcher(SwitchFunc fun = {}) : switchFunc(std::move(fun)) {}

    /// Every false needs one true. Calls back when the switch flips.
    void Enable(bool enable) { Set(std::max(0, enable ? disable - 1 : disable + 1), isForced); }
    /// Keeps the switch on, whoever holds it off, until the call with false.
    void Force(bool on) { Set(disable, on); }
    bool IsEnable() const { return isForced || disable < 1; }
    /// How many hold it off.
    int Count() const { return disable; }
    /// Without calling back.
    void ResetToDefault() {
        disable = 0;
        isForced = false;
    }

private:
    void Set(int count, bool force);

    int disable = 0;
    bool isForced = false;
    SwitchFunc switchFunc;
};

/// Combines the values of several controls. While the callback runs, the combined value is still the old one.
template<class V, class Combine>
class CombinedControls {
public:
    using Handle = base::Delegate<void(V)>;

    V Current() const { return current_; }
    void SetHandle(Handle handle) { handle_ = std::move(handle); }

protected:
    explicit CombinedControls(V start) : current_(start) {}

    int Add(V value) {
        values_.push_back(value);
        return static_cast<int>(values_.size()) - 1;
    }
    /// An index that no control has is ignored.
    void Set(int index, V value) {
        if (index < 0 || index >= std::ssize(values_) || values_[static_cast<std::size_t>(index)] == value) return;
        values_[static_cast<std::size_t>(index)] = value;
        Calculate();
    }
    void Calculate() {
        V combined = Combine::Neutral;
        for (const V value : values_) combined = Combine()(combined, value);
        if (combined != current_) handle_(combined);
        current_ = combined;
    }

    std::vector<V> values_;
    V current_;
    Handle handle_;
};

namespace detail {
struct And : std::logical_and<bool> {
    static constexpr bool Neutral = true;
};
struct Or : std::logical_or<bool> {
    static constexpr bool Neutral = false;
};
struct Product : std::multiplies<float> {
    static constexpr float Neutral = 1;
};
} // namespace detail

template<class Combine>
class BoolControls : public CombinedControls<bool, Combine> {
public:
    explicit BoolControls(bool startDefault = false) : CombinedControls<bool, Combine>(startDefault) {}
    /// The index of the new control.
    int AddControl(bool defaultValue) {
        const int index = this->Add(defaultValue);
        this->Calculate();
        return index;
    }
    void SetControl(int index, bool value) { this->Set(index, value); }
};

/// True while all controls are.
using SwitcherBool = BoolControls<detail::And>;
/// True while any control is.
using SwitcherBoolOr = BoolControls<detail::Or>;

/// The product of the factors of several parties.
class MultiplyFloat : public CombinedControls<float, detail::Product> {
public:
    MultiplyFloat() : CombinedControls(1) {}
    /// The index of the new factor. The first one sets the value without calling back.
    int AddControl(float startValue, bool calculate) {
        if (values_.empty()) current_ = startValue;
        const int index = Add(startValue);
        if (calculate) Calculate();
        return index;
    }
    void SetFloat(int index, float value) { Set(index, value); }
    void CalculateValue() { Calculate(); }
    /// All factors 1, without calling back.
    void Reset() {
        values_.assign(values_.size(), 1);
        current_ = 1;
    }
};

} // namespace Common
