#pragma once

namespace ClientLogic {

/// Names the classes of the logic to the class registry, for stored files and calls by name. Safe to repeat.
void RegisterLogic();

// One for each group of classes; RegisterLogic calls them in order.
void RegisterConfig();

} // namespace ClientLogic
