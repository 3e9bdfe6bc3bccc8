#pragma once

/// Names the classes of the local world's configuration to the class registry. Safe to repeat.
void RegisterWorldConfig();
