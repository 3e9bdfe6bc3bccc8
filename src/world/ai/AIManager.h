#pragma once

#include "app/foundation/Singleton.h"

class AIManager : public Common::Singleton<AIManager> {
public:
    bool PauseAllAI = false;
};
