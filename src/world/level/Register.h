#pragma once

/// Names the parts of level scripts to the class registry, but not the kinds of checkpoints. For RegisterMaps.
void RegisterLevel();
