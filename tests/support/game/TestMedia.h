#pragma once

#include "support/game/TestAssets.h"

class EffectBase;

// Effects and sounds for tests: each a row and its resource, under one id. The media have to be registered.

/// A simple body that lasts so many seconds; a loop for 0.
EffectBase* AddTestEffect(TestAssets& assets, int id, float lifeTime = 0, TestAssets::When when = TestAssets::AtOnce);
/// Only the row, for a body of the test's own.
void AddEffectRow(int id, float lifeTime = 0);
/// A clip of so many seconds. `fields` are further members of the row: R"("volume": 0.5, "loop": true)".
void AddTestSound(TestAssets& assets, int id, float length = 1, const std::string& fields = {},
                  TestAssets::When when = TestAssets::AtOnce);
