#pragma once

#include <gtest/gtest.h>

/// For tests that draw: they play the same each time, but something else with --gtest_shuffle, and with
/// --gtest_random_seed=7 beside it that of seed 7 again.
inline int Seed() { return GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() : 0; }
