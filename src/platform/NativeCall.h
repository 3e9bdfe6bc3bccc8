#pragma once

#include "engine/NativeBridge.h"
#include "logic/net/Debug.h"

/// Runs a call to the device's native side. What fails there is logged, and the client goes on.
template<class F>
void GuardNative(F&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogWarning(error.what());
    }
}
