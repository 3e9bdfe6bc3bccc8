#pragma once

#include "media/effects/EffectObject.h"

/// Effects among the panels.
namespace UIEffects {

/// Seconds that an ended one waits for another use.
constexpr float KeepTime = 3;

/// In the place of the parent, which may be null, however many effects there are. Null while a map loads.
EffectObject* Add(int effectID, engine::Node* parent, const EffectObject::CreatHandle& onCreated = {});
void Remove(int uniqueID);

} // namespace UIEffects
