#pragma once

#include "world/framework/LogicObject.h"

/// The choice and the making of a character, in their scenes.
class LoginManager : public LogicObject {};
