#pragma once

#include "common/framework/LogicObject.h"

/// Stand-in: plays stories.
class StoryManager : public LogicObject {};
