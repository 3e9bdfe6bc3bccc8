/*
 * Joins the node, vector and physics helpers by inheritance, so that one class name reaches them
 * all without code of its own.
 */
#pragma once

#include "common/geometry/VectorTools.h"
#include "common/nodes/NodeTools.h"
#include "common/nodes/VexaPhysicsExpand.h"

namespace Assets::Scripts::Utility {

class UtilityEngineFunction : public ::Utility::NodeTools,
                              public ::Utility::VectorTools,
                              public ::Utility::VexaPhysicsExpand {};

} // namespace Assets::Scripts::Utility
