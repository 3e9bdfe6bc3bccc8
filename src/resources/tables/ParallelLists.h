#pragma once

#include "base/ClassRegistry.h"

#include <string>
#include <vector>

/// The lists of a row that have fewer entries than another one with the same mark (see LocalLogicData.h), each as in
/// "hitType is shorter than hitDistance (1 and 2)".
std::vector<std::string> ShortLists(const base::ObjectRef& row);
