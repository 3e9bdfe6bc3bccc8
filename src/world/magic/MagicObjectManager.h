#pragma once

#include "common/framework/LogicObject.h"

/// Stand-in: bullets, areas and the other short-lived objects of a fight.
class MagicObjectManager : public LogicObject {};
