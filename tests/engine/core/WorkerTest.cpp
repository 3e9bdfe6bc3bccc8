/*
 * Checks that a worker's body is told to stop, is waited for, and can't let an exception escape.
 * The bodies sleep for an hour, so a test ends soon only if the stop interrupts the sleep.
 */
#include "engine/core/Worker.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/Statics.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>

using engine::StopToken, engine::Worker;

namespace {
constexpr int Hour = 3'600'000;
}

TEST(Worker, AStopEndsItsSleepAndANewStartTheBodyBefore) {
    std::atomic<int> woken = 0;
    const auto sleeper = [&](const StopToken& stop) { woken += !stop.Sleep(Hour) && stop.IsStopped(); };
    Worker worker;
    worker.Start("first", sleeper);
    worker.Start("second", sleeper);
    // Exactly one right after the second Start, so Start has already stopped the first body and
    // waited for it.
    EXPECT_EQ(woken, 1);
    EXPECT_TRUE(worker.IsRunning());
    worker.Stop();
    EXPECT_EQ(woken, 2);
    EXPECT_FALSE(worker.IsRunning());
}

TEST(Worker, WhatItThrowsIsLogged) {
    base::LogRecorder log;
    Worker worker;
    worker.Start("thrower", [](const StopToken&) { throw base::InvalidOperation("no luck"); });
    while (worker.IsRunning()) std::this_thread::yield();
    EXPECT_TRUE(log.Contains("no luck"));
}

TEST(Worker, TheResetWaitsForItAndForThoseThatItStarted) {
    std::atomic<int> ended = 0, endedBeforeTheWorld = 0;
    // Copies the count at the World stage. Two means that both the outer and the inner body had
    // ended before that stage ran.
    base::Statics::OnReset(base::ResetStage::World, [&] { endedBeforeTheWorld = ended.load(); });
    Worker outer;
    outer.Start("outer", [&](const StopToken& stop) {
        Worker inner;
        inner.Start("inner", [&](const StopToken& own) { ended += !own.Sleep(Hour); });
        ended += !stop.Sleep(Hour);
    });
    base::Statics::Reset();
    EXPECT_EQ(endedBeforeTheWorld, 2);
}
