#pragma once

/// Names the components and tables of sounds and effects to the class registry. Safe to repeat.
void RegisterMedia();
