#pragma once

/// Names the components that maps carry, the checkpoints' base classes, and the tables of level scripts, stories and
/// dialogues to the class registry. Safe to repeat.
void RegisterMaps();
