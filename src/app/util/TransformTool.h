#pragma once

#include "app/util/AreaTests.h"
#include "app/util/NodeTools.h"
#include "app/util/RandomTools.h"
#include "app/util/VectorTools.h"

/// The name under which most of the client knows these operations.
class TransformTool : public Utility::NodeTools,
                      public Utility::VectorTools,
                      public Utility::RandomTools,
                      public Utility::AreaTests {};
