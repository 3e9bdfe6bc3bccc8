#pragma once

#include "base/Statics.h"
#include "engine/device/Application.h"
#include "support/base/TempFolder.h"

/// The client's private storage for one test. What is written when the client ends is gone with it.
class TempStorage {
public:
    TempStorage() {
        auto& application = engine::Application::Get();
        application.cacheFolder = application.persistentFolder = folder_.Path();
    }
    ~TempStorage() { base::Statics::Reset(); }

private:
    TempFolder folder_;
};
