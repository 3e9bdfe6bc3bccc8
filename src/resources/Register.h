#pragma once

/// Names the loaders, and the tables that resources, sounds and effects are kept in, to the class registry. Safe to
/// repeat.
void RegisterResources();
