#pragma once

#include "world/buffs/BuffInfo.h"
#include "world/targeting/ITargetable.h"

class RoleBuff;

/// Null for the dead, and for whoever can have none.
RoleBuff* BuffsOf(const base::Ref<ITargetable>& target);

// For areas whose buff lasts while a target stands in them. Where several give the same one, it goes with the last. One
// whose source is gone gives nothing more, but still takes back.
void EnterBuffArea(const BuffInfo& buff, const TargetList& targets);
void LeaveBuffArea(const BuffInfo& buff, const TargetList& targets);
