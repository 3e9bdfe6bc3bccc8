#pragma once

/// Names the components of the update to the class registry. Safe to repeat.
void RegisterUpdate();
