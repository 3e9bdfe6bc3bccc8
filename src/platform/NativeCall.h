#pragma once

#include "engine/device/NativeBridge.h"
#include "logic/support/Debug.h"

/// Runs a call to the device's native side. What fails there is logged, and the client goes on.
template<class F>
void GuardNative(F&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogWarning(error.what());
    }
}
