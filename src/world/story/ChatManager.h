#pragma once

#include "world/framework/LogicObject.h"

/// Scripted dialogues.
class ChatManager : public LogicObject {};
