#pragma once

namespace Common {

/// Names the components of the foundation to the class registry. Safe to repeat.
void RegisterFoundation();

} // namespace Common

/// Names the components and template records of the tools to the class registry. Safe to repeat.
void RegisterUtil();
