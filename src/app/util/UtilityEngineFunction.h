/*
 * Joins three sets of tools under one class name by inheritance and adds no members of its own.
 */
#pragma once

#include "app/util/NodeTools.h"
#include "app/util/VectorTools.h"
#include "app/util/VexaPhysicsExpand.h"

namespace Assets::Scripts::Utility {

class UtilityEngineFunction : public ::Utility::NodeTools,
                              public ::Utility::VectorTools,
                              public ::Utility::VexaPhysicsExpand {};

} // namespace Assets::Scripts::Utility
