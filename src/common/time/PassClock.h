#pragma once

#include <algorithm>
#include <cmath>
#include <utility>

/// Tells where the time line of a clip stands, from the time since its start. A clip that plays once stops at its end;
/// one that loops goes through the same times in each pass.
class PassClock {
public:
    /// With `isEndNextStart` the very moment at which a pass ends is the start of the next one.
    void Start(float length, bool loops, bool isEndNextStart = false) {
        length_ = length;
        loops_ = loops;
        isEndNextStart_ = isEndNextStart;
        begin_ = 0;
        isAfresh_ = true;
        isInPass_ = false;
    }
    float Now() const { return now_; }
    float Length() const { return length_; }
    /// Puts the time line there, outside of all passes.
    void SetNow(float time) {
        now_ = time;
        isInPass_ = false;
    }
    /// Whether what ends at that time is over. In a clip that loops, what lasts until its end never is: it goes on
    /// through all passes.
    bool IsOver(float time) const { return now_ >= time && (!isInPass_ || time < length_); }

    /// Goes on to a time since the start. Where another pass begins, `playDue` is called first, at the very end of the
    /// pass before, for what is still due there; then `beginAnew`, as everything comes again. Whoever begins in a later
    /// pass has missed what was due in those before.
    template<class Due, class Anew>
    void Advance(float time, const Due& playDue, const Anew& beginAnew) {
        const bool isFirst = std::exchange(isAfresh_, false), isMet = isEndNextStart_ || isFirst;
        now_ = time;
        isInPass_ = loops_ && length_ > 0;
        if (length_ <= 0) return;
        if (!loops_) {
            now_ = std::min(time, length_);
            return;
        }
        if (const float end = begin_ + length_; time > end || (isMet && time == end)) {
            now_ = length_;
            if (!isFirst) playDue();
            beginAnew();
            const float passes = (time - begin_) / length_; // after a long frame some are left out
            const float over = isMet ? std::floor(passes) : std::ceil(passes) - 1;
            begin_ = std::min(begin_ + std::max(over, 1.0f) * length_, time);
        }
        // By a rounding error, the remainder alone could still lie at the end of the pass before.
        now_ = time < begin_ ? std::fmod(time, length_) : std::min(time - begin_, length_);
    }

private:
    float now_ = 0, length_ = 0;
    float begin_ = 0; // of the present pass
    bool loops_ = false, isEndNextStart_ = false;
    bool isAfresh_ = true;  // no time has been told yet
    bool isInPass_ = false; // the time is that of a pass which another follows
};
