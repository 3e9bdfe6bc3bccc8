#pragma once

/// Tells how the battery is. Not yet.
class BatteryLevel {
public:
    static void Initialized() {}
};
