#pragma once

#include "base/Tracked.h"

class Role;
class Skill;
namespace engine {
class Node;
}

namespace Com::GameAction {

/// Whom the actions of an animation's time line act on.
struct Actor {
    base::Ref<Role> role;
    base::Ref<Skill> skill;
    base::Ref<engine::Node> gameObject;
};

} // namespace Com::GameAction
