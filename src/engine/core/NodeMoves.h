#pragma once

#include "engine/core/Node.h"

namespace engine {

// Moves and turns of a node from where it is: in the world, or along and about its own axes. Scale doesn't count.

inline void Translate(Node& node, Vec3 way) { node.SetPosition(node.Position() + way); }
inline void TranslateSelf(Node& node, Vec3 way) { Translate(node, node.TransformDirection(way)); }
inline void Rotate(Node& node, Quat turn) { node.SetRotation(turn * node.Rotation()); }
inline void RotateSelf(Node& node, Quat turn) { node.SetLocalRotation(node.LocalRotation() * turn); }
/// Carries the node round the line through a point, and turns it along.
inline void RotateAround(Node& node, Vec3 point, Vec3 axis, float degrees) {
    const Quat turn = Quat::AngleAxis(degrees, axis);
    node.SetPosition(point + turn * (node.Position() - point));
    Rotate(node, turn);
}

/// Any rotation, each as likely as the others.
Quat RandomRotation();

} // namespace engine
