#pragma once

#include "common/objects/Singleton.h"

/// Stand-in: only what its callers need to compile.
class AIManager : public Common::Singleton<AIManager> {
public:
    bool PauseAllAI = false;
};
