#pragma once

#include <utility>

namespace ClientLogic {

/// Tells whoever keeps something made from configuration tables when to make it anew:
///
///     if (tables.HaveChanged()) rows.clear();
class TableWatch {
public:
    /// True the first time, and again once tables have come or gone.
    bool HaveChanged() { return std::exchange(seen_, generation_) != generation_; }

    /// Whoever loads or drops tables says so.
    static void Raise() { ++generation_; }

private:
    static inline unsigned generation_ = 1;
    unsigned seen_ = 0;
};

} // namespace ClientLogic
