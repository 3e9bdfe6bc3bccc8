#pragma once

#include "base/Clock.h"
#include "base/Statics.h"
#include "logic/support/TimeAPI.h"

/// A fresh process in which time moves by Advance only. Everything static is gone again at its end.
class ManualClock {
public:
    explicit ManualClock(int zoneOffsetSeconds = 0) {
        base::Statics::Reset();
        base::Clock::SetManual(5000, 1'700'000'000'000, zoneOffsetSeconds);
        ClientLogic::TimeAPI::Init();
    }
    ~ManualClock() {
        base::Statics::Reset();
        base::Clock::SetAutomatic();
    }
    ManualClock(const ManualClock&) = delete;
    ManualClock& operator=(const ManualClock&) = delete;

    void Advance(int milliseconds) { base::Clock::Advance(milliseconds); }
};
