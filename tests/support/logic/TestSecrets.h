#pragma once

#include "logic/support/EncryptAPI.h"

/// Deployment values of our own; the challenge 5 is answered with 446865 under them.
inline void SetTestSecrets() {
    ClientLogic::EncryptAPI::SetSecrets({.reloginKey = "ReloginKey--Test",
                                         .passwordKey = "PasswordKey-Test",
                                         .risingWeight = 3,
                                         .fallingWeight = 5,
                                         .equalWeight = 7,
                                         .multiplier = 31});
}
