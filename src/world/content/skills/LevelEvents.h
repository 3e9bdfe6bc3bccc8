#pragma once

#include <string>

// Text events by which skills speak to the level script.

/// Of a row that writes "0" for none.
void SendUnlessZero(const std::string& message);
/// Tells a stage to begin.
void ActivateStage(int stageID);
