#pragma once

#include "world/framework/LogicObject.h"

/// Plays stories.
class StoryManager : public LogicObject {};
