#pragma once

#include "common/geometry/AreaTests.h"
#include "common/geometry/RandomTools.h"
#include "common/geometry/VectorTools.h"
#include "common/nodes/NodeTools.h"

/// These operations under one name. The client itself calls each class by its own.
class TransformTool : public Utility::NodeTools,
                      public Utility::VectorTools,
                      public Utility::RandomTools,
                      public Utility::AreaTests {};
