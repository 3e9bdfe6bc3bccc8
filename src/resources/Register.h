#pragma once

/// Names the loaders, and the tables that say how resources are kept, to the class registry. Safe to repeat.
void RegisterResources();
