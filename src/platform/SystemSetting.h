#pragma once

/// The player's settings. None are applied yet.
class SystemSetting {
public:
    static void Init() {}
};
