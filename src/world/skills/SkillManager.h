#pragma once

#include "common/framework/LogicObject.h"

/// Stand-in: the skills of the local world.
class SkillManager : public LogicObject {};
