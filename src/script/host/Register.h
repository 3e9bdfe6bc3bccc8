#pragma once

/// Names the classes of the script host to the class registry. Safe to repeat.
void RegisterScriptHost();
