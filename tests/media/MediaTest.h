#pragma once

#include "common/framework/Framework.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "support/game/LocalTables.h"
#include "support/game/TestMedia.h"
#include "support/logic/ManualClock.h"
#include "world/Register.h"

#include <cmath>
#include <gtest/gtest.h>

/// The managers of the local world, with empty tables and no map.
class MediaTest : public testing::Test {
protected:
    MediaTest() {
        RegisterWorldFramework();
        assets = std::make_unique<TestAssets>();
        InstallEmptyTables();
        Framework::Instance().OnInitialize();
    }
    /// In frames of a sixteenth of a second, which add up exactly.
    static void Pass(float seconds) {
        for (long frames = std::lround(seconds * 16); frames > 0; --frames) engine::Frame::Step(1 / 16.0f);
    }
    static void Settle() {
        for (int i = 0; i < 4; ++i) engine::Frame::Step(0);
    }

    ManualClock clock;
    std::unique_ptr<TestAssets> assets;
};
