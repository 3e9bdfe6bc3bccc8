#pragma once

#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"

#include <gtest/gtest.h>

namespace engine {

/// Starts each test with an empty scene and clocks at 0.
class EngineTest : public testing::Test {
protected:
    ~EngineTest() override { base::Statics::Reset(); }
};

} // namespace engine
