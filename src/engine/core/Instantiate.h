#pragma once

#include "engine/core/Node.h"

namespace engine {

/// A copy of a template, or of any node, with all below it: described fields with their authored values, references
/// into the tree pointing into the copy, assets shared. All other members start as their class makes them. The creation
/// hooks have run when the call returns. The copy keeps name and local pose.
Node* Instantiate(const Node& source, Node* parent = nullptr);
/// A copy at a place in the world.
Node* Instantiate(const Node& source, Vec3 position, Quat rotation, Node* parent = nullptr);

} // namespace engine
