#pragma once

#include "world/framework/LogicObject.h"

/// The tutorial guide.
class WizardManager : public LogicObject {};
