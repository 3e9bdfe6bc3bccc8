#pragma once

/// Names the kinds of magic objects, their rows and their table to the class registry. Safe to repeat.
void RegisterMagic();
