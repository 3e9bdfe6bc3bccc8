#pragma once

/// Stand-in: tells how the battery is. Not yet.
class BatteryLevel {
public:
    static void Initialized() {}
};
