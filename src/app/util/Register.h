#pragma once

/// Names the components and template records of the tools to the class registry. Safe to repeat.
void RegisterUtil();
