#pragma once

/// Names the guide's table and its rows to the class registry. Safe to repeat.
void RegisterGuide();
