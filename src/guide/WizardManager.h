#pragma once

#include "world/framework/LogicObject.h"

/// The tutorial guide. It has nothing to show yet.
class WizardManager : public LogicObject {
public:
    /// Starts afresh for another character.
    void InitAllWizard() {}
    /// Forgets its configuration, too. OnCreate reads it again.
    void CleanUp() {}
};
