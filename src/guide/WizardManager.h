#pragma once

#include "common/framework/LogicObject.h"

/// Stand-in: the tutorial guide. It has nothing to show yet.
class WizardManager : public LogicObject {
public:
    /// Starts afresh for another character.
    void InitAllWizard() {}
    /// Forgets its configuration, too. OnCreate reads it again.
    void CleanUp() {}
};
