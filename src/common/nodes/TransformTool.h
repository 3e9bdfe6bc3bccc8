#pragma once

#include "common/geometry/AreaTests.h"
#include "common/geometry/RandomTools.h"
#include "common/geometry/VectorTools.h"
#include "common/nodes/NodeTools.h"

/// The name under which most of the client knows these operations.
class TransformTool : public Utility::NodeTools,
                      public Utility::VectorTools,
                      public Utility::RandomTools,
                      public Utility::AreaTests {};
