#pragma once

namespace Common {

/// Names the components of the foundation to the class registry. Safe to repeat.
void RegisterFoundation();

} // namespace Common
