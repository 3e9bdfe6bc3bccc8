#pragma once

#include "world/framework/LogicObject.h"

/// The skills of the local world.
class SkillManager : public LogicObject {};
