#pragma once

#include <map>
#include <string>

class Role;

/// What somebody has taken and has to give back, by its name.
using Traces = std::map<std::string, float>;

/// The name of each of the role's states ("BaTi"), "hidden", "plate hidden", "weapon hidden", "layer", "asleep",
/// "attributes", "elements", "value handlers", "role listeners".
Traces TracesOf(const Role& role);
/// How it stands there and moves. Some skills and AIs change that for good. Nothing while it has no body.
Traces TracesOfBody(const Role& role);
/// More is worse: "time scale", "slow motion's priority", "zoom", "input", "timers", "effects", "magic objects",
/// "roles", "message listeners", "event listeners", "touch checks".
Traces TracesOfWorld();
/// Nothing of its body can be seen.
bool IsHidden(const Role& role);
