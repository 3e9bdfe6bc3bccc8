/*
 * Checks which object a pool hands out next, comparing addresses and counting constructions.
 * Returned objects are reused latest first, idle ones are swept by HeartBeat, and an object still
 * shared elsewhere is not reused.
 */
#include "logic/support/ClientObjectPool.h"

#include "base/Tracked.h"
#include "support/logic/ManualClock.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {
struct Thing : base::Tracked {};
} // namespace

TEST(ClientObjectPool, ReusesTheLatestAndSweepsTheIdle) {
    ManualClock clock;
    ClientObjectPool<Thing> pool(3, false, 1);
    auto a = pool.New(), b = pool.New(), c = pool.New(), surplus = pool.New();
    Thing *first = a.get(), *second = b.get();
    const base::Ref<Thing> ref = first;
    pool.Delete(std::move(a));
    EXPECT_FALSE(ref) << "an object in the pool is gone for those who refer to it";
    pool.Delete(std::move(b));
    EXPECT_EQ((b = pool.New()).get(), second);
    pool.Delete(std::move(b));
    pool.Delete(std::move(c));
    pool.Delete(std::move(surplus));

    pool.HeartBeat(30000);
    clock.Advance(30001);
    pool.HeartBeat(TimeAPI::GetTick());
    // Without the sweep New would hand out an object returned later than this one.
    EXPECT_EQ(pool.New().get(), first) << "the sweep keeps the one that came back first";
}

TEST(ClientObjectPool, FillsItselfOnlyFromTen) {
    ManualClock clock;
    // A local struct cannot have a static data member, so the count lives in the function and is
    // reset for repeated runs.
    static int made;
    struct Counted {
        Counted() { ++made; }
    };
    made = 0;
    // The pool of 9 makes nothing in advance and that of 10 makes ten.
    ClientObjectPool<Counted> small(9, true, 1), large(10, true, 1);
    EXPECT_EQ(made, 10);
    const auto kept = large.New();
    EXPECT_EQ(made, 10);
}

TEST(ClientObjectPool, NeverReusesWhatSomebodyElseHolds) {
    ManualClock clock;
    ClientObjectPool<Thing, std::shared_ptr<Thing>> pool(30, false, 1);
    auto object = pool.New();
    const auto script = object;
    pool.Delete(std::move(object));
    EXPECT_NE(pool.New(), script);

    auto twice = pool.New();
    // Returning the same object twice must not let two callers get it.
    auto again = twice;
    pool.Delete(std::move(twice));
    pool.Delete(std::move(again));
    const auto x = pool.New(), y = pool.New();
    EXPECT_NE(x, y);
}
