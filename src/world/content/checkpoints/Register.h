#pragma once

/// Names the kinds of checkpoints, with their rows and the operations that level scripts call, to the class registry.
/// Safe to repeat.
void RegisterCheckpoints();
