#pragma once

#include "common/objects/Singleton.h"

/// Pauses the AI of all roles, also of those that wake meanwhile.
class AIManager : public Common::Singleton<AIManager> {
public:
    /// Each pause needs one resumption.
    void SetAllAIActive(bool bActive);
    /// Forgets the pause; the roles keep theirs.
    void ResetState() { PauseAllAI = false; }

    bool PauseAllAI = false;
};
