#pragma once

#include <algorithm>
#include <cmath>
#include <utility>

/// Where the time line of a clip stands whose owner tells the time since its start. One that plays once stops at its
/// end; one that loops goes through the same times in each pass.
class PassClock {
public:
    /// The very moment at which a pass ends may count as the start of the next one.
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
    /// A time that belongs to no pass.
    void SetNow(float time) {
        now_ = time;
        isInPass_ = false;
    }
    /// What ends at that time has ended, and not only with a pass that another follows: then it lasts through all.
    bool IsOver(float time) const { return now_ >= time && (!isInPass_ || time < length_); }

    /// Before another pass begins, `playDue` is called at the very end of the one before, for what is still due then,
    /// and `beginAnew` for what comes in each pass. Whoever comes in later passes has missed those before.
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
        // The remainder alone could still be that of the pass before, by a hair.
        now_ = time < begin_ ? std::fmod(time, length_) : std::min(time - begin_, length_);
    }

private:
    float now_ = 0, length_ = 0;
    float begin_ = 0; // of the present pass
    bool loops_ = false, isEndNextStart_ = false;
    bool isAfresh_ = true;  // no time has been told yet
    bool isInPass_ = false; // the time is that of a pass which another follows
};
