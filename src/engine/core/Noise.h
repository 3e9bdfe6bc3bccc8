#pragma once

#include "base/Math.h"

namespace engine {

/// Smooth gradient noise within [-1, 1], zero at whole coordinates; the same for the same place in every run.
float PerlinNoise(float x);
float PerlinNoise(base::Vec3 point);

} // namespace engine
