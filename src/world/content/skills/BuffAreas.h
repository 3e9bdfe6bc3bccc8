#pragma once

#include "world/buffs/BuffInfo.h"
#include "world/targeting/ITargetable.h"

// For areas whose buff lasts while a target stands in them. Where several give the same one, it goes with the last. One
// whose source is gone gives nothing more, but still takes back.
void EnterBuffArea(const BuffInfo& buff, const TargetList& targets);
void LeaveBuffArea(const BuffInfo& buff, const TargetList& targets);

/// For an area that gives and takes its buff by itself: for those that it keeps, the buff comes back after a shorter
/// one of its class.
class BuffKeeper {
public:
    explicit BuffKeeper(int buffID) : buffID_(buffID) {}
    void Keep(const TargetList& targets);
    /// Leaves others alone.
    void Forget(const TargetList& targets);

private:
    int buffID_;
    TargetList kept_;
};
