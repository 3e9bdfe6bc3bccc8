/*
 * Checks how a property's value is computed from a base value and registered modifiers, from a
 * single operator up to the box that stores results. UpdateInfo applies one modifier,
 * PropertyUpdater orders the modifiers of one property, and PropertyUpdaterBox flushes the due
 * properties into a PropertyLogicBox. UpdateInitProperty and RegisterUpdate change the inputs;
 * Flush or FlushAll then computes, stores and calls OnUpdate. Until such a flush the data box
 * keeps its old number.
 */
#include "logic/objects/PropertyUpdater.h"

#include "base/Log.h"
#include "logic/support/TimeAPI.h"
#include "support/logic/ManualClock.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

// Valid ids run from 0 to 76, so the writes to 77 and -1 are dropped and reading 77 gives 0. An
// array of 77 values is copied; one of 78 is refused as a whole and logged, which is why id 76
// still holds 3.
TEST(PropertyLogicBox, TakesWholeArraysAndKnownIdsOnly) {
    PropertyLogicBox box;
    box.SetPropValue(77, 5);
    box.SetPropValue(-1, 5);
    EXPECT_EQ(box.GetPropValue(77), 0);
    std::vector<int32_t> values(77, 3);
    box.CopyFrom(values);
    EXPECT_EQ(box.GetPropValue(76), 3);
    base::LogRecorder log;
    values.assign(78, 4);
    box.CopyFrom(values);
    EXPECT_EQ(box.GetPropValue(76), 3);
    EXPECT_TRUE(log.Contains("属性长度不一致"));
}

// Division truncates towards zero, so -7 / 2 is -3. Dividing by 0 keeps the value, and so does
// dividing the lowest int64 by -1, whose result would overflow. Rates are per cent: OS_ADD_RATE
// takes -15 % of the base 50, cuts -7.5 to -7 and adds it to 7, while OS_MUL_RATE takes 50 % of
// the current -7. OS_FUNC0 without a function and the unknown sign 6 change nothing.
TEST(UpdateInfo, Calculates) {
    constexpr int64_t lowest = std::numeric_limits<int64_t>::min();
    struct Case {
        int sign;
        int64_t val, cur, result;
    };
    const Case cases[] = {
        {OS_ADD, 5, -7, -2},       {OS_MUL, 5, -7, -35},         {OS_DIV, 2, -7, -3},
        {OS_DIV, 0, -7, -7},       {OS_DIV, -1, lowest, lowest}, {OS_ADD_RATE, -15, 7, 0}, // of the base, 50
        {OS_MUL_RATE, 50, -7, -3}, {OS_FUNC0, 5, -7, -7},        {6, 5, -7, -7},
    };
    for (const auto& [sign, val, cur, result] : cases)
        EXPECT_EQ((UpdateInfo{.Val = val, .OptSign = static_cast<OPT_SIGN>(sign)}.Calc({}, cur, 50)), result) << sign;
}

// The plain addition goes first although it is registered last: 100 + 100 = 200, which is also the
// base for the rates. Source type 0 multiplies to 600, type 1 adds 50 % of 200 for 700, and type 7
// adds 10 % of 200 for 720. GetPreLastResult is the 700 from before type 7.
TEST(PropertyUpdater, AddsFirstAndLetsSourceType7End) {
    PropertyUpdater updater;
    updater.UpdateInitProperty(100);
    const UpdateInfo modifiers[] = {
        {.Val = 10, .OptSign = OS_ADD_RATE, .SrcType = 7}, {.Val = 1000, .OptSign = OS_ADD, .SrcType = 7}, // never
        {.Val = 1000, .OptSign = OS_MUL, .SrcType = 8},                                                    // never
        {.Val = 50, .OptSign = OS_ADD_RATE, .SrcType = 1}, {.Val = 3, .OptSign = OS_MUL, .SrcType = 0},
        {.Val = 100, .OptSign = OS_ADD, .SrcType = 6},
    };
    for (const UpdateInfo& modifier : modifiers) updater.DoRegisterUpdate(modifier);
    EXPECT_EQ(updater.DoUpdate({}, 0), 720);
    EXPECT_EQ(updater.GetPreLastResult(), 700);
}

TEST(PropertyUpdater, ComputesOnlyWhatIsDue) {
    int calls = 0;
    const auto count = [&](const PropertyLogicBox&, int64_t value) { return ++calls, value; };
    PropertyUpdater updater(true);
    EXPECT_EQ(updater.RegisterUpdate(nullptr, OS_FUNC0, 0, 0, INVALID_ID), 0);
    EXPECT_EQ(updater.RegisterUpdate(count, OS_FUNC0, 0, 0, INVALID_ID), 0)
        << "without a function the slot stayed free";
    EXPECT_EQ(updater.RegisterUpdate(nullptr, OS_FUNC0, 0, 0, INVALID_ID), 1);
    updater.UpdateInitProperty(30'000);
    int64_t current = 3;
    // The base 30'000 lies above the upper bound, so the result is cut to 25'000 and also written
    // to current. With current at 3 the second call finds nothing due and returns it without
    // running the function, hence one call in total.
    EXPECT_EQ(updater.DoUpdate({}, current, 0, 25'000), 25'000);
    EXPECT_EQ(current, 25'000);
    current = 3; // the last result, in fixed point
    EXPECT_EQ(updater.DoUpdate({}, current, 0, 25'000), 3);
    EXPECT_EQ(calls, 1);
}

// The box writes into data, so data is declared before it and outlives it.
struct PropertyUpdaterBoxTest : testing::Test {
    ManualClock clock;
    PropertyLogicBox data;
    PropertyUpdaterBox box;

    PropertyUpdaterBoxTest() { box.Create(data); }
    int32_t Register(int32_t pid, PROP_UPD_FUNC function, uint8_t src_type = 0, uint32_t duration = 0) {
        return box.RegisterUpdate(pid, std::move(function), OS_FUNC0, src_type, 0, INVALID_ID, duration);
    }
    static int64_t Double(const PropertyLogicBox&, int64_t value) { return value * 2; }
};

// Type 7 is registered first but runs last, and modifiers of equal type keep their order of
// registration: (10 + 1) * 10 = 110, doubled to 220. The stored value is held between 0 and the
// largest int32, so -380 becomes 0 and a base of 2^40 ends at 2147483647.
TEST_F(PropertyUpdaterBoxTest, AppliesModifiersBySourceType) {
    box.UpdateInitProperty(PropertyType::CRIT, 10);
    Register(PropertyType::CRIT, Double, 7);
    Register(PropertyType::CRIT, [](auto&, int64_t value) { return value + 1; });
    Register(PropertyType::CRIT, [](auto&, int64_t value) { return value * 10; });
    box.Flush(PropertyType::CRIT);
    EXPECT_EQ(data.GetPropValue(PropertyType::CRIT), 220);

    box.UpdateInitProperty(PropertyType::CRIT, -20);
    box.Flush(PropertyType::CRIT);
    EXPECT_EQ(data.GetPropValue(PropertyType::CRIT), 0);
    box.UpdateInitProperty(PropertyType::CRIT, int64_t{1} << 40);
    box.Flush(PropertyType::CRIT);
    EXPECT_EQ(data.GetPropValue(PropertyType::CRIT), 2147483647);
}

TEST_F(PropertyUpdaterBoxTest, TellsChangesOnce) {
    std::vector<int64_t> told;
    for (int pid = 0; pid < 77; ++pid) box.UpdateInitProperty(pid, 100);
    box.GetUpdater(PropertyType::MAX_HP).OnUpdate = [&](int32_t, int64_t value, int64_t) { told.push_back(value); };
    data.SetPropValue(PropertyType::HP, 7);
    box.Flush(PropertyType::HP);
    EXPECT_EQ(told, std::vector<int64_t>{100}) << "the cap is recomputed first";
    EXPECT_EQ(data.GetPropValue(PropertyType::HP), 7) << "hit points are no computed property";
    box.FlushAll();
    // -1 marks the whole box as due. The recomputation yields the same 100, so OnUpdate stays
    // silent and the list keeps one entry.
    box.SetUpdateFlag(-1);
    box.FlushAll();
    EXPECT_EQ(told.size(), 1u);
    data.SetPropValue(PropertyType::MAX_HP, 1); // somebody else changed it
    box.Flush(PropertyType::MAX_HP);
    EXPECT_EQ(data.GetPropValue(PropertyType::MAX_HP), 100);
}

// Property 5 changes its neighbours from inside the flush. 6 is still ahead in the pass and gets
// its 60 at once; 4 has been passed already and stays pending until the next pass that runs.
TEST_F(PropertyUpdaterBoxTest, FlushesInOneAscendingPass) {
    box.FlushAll();
    box.GetUpdater(5).OnUpdate = [&](int32_t, int64_t, int64_t) {
        box.UpdateInitProperty(4, 40);
        box.UpdateInitProperty(6, 60);
    };
    box.UpdateInitProperty(5, 50);
    box.FlushAll();
    EXPECT_EQ(data.GetPropValue(6), 60);
    EXPECT_TRUE(box.GetUpdater(4).HasUpdate());

    Register(6, Double);
    box.SetUpdateFlag(67);
    box.FlushAll();
    EXPECT_EQ(data.GetPropValue(6), 60) << "neither makes the box due";
    data.SetPropValue(5, 1);
    // Marking the box as due brings in what was waiting: the 40 for property 4, the 50 that
    // restores property 5, and the doubling registered for 6, 60 * 2 = 120.
    box.SetUpdateFlag(-1);
    box.FlushAll();
    EXPECT_EQ(data.GetPropValue(4), 40);
    EXPECT_EQ(data.GetPropValue(5), 50);
    EXPECT_EQ(data.GetPropValue(6), 120);
}

TEST_F(PropertyUpdaterBoxTest, NotesWhenModifiersRunOut) {
    // Moving the clock first keeps the expected end, a tick, apart from the bare duration of 500.
    clock.Advance(700);
    for (const int32_t outside : {-1, 67}) EXPECT_EQ(Register(outside, Double, 0, 500), -1);
    // 66 is the last id that takes modifiers. Durations of 0 and INVALID_ID mean no end, so just
    // the third registration enters the time list, with its slot number 2 as UpdID.
    EXPECT_EQ(Register(66, Double, 0, 0), 0);
    EXPECT_EQ(Register(66, Double, 0, INVALID_ID), 1);
    EXPECT_EQ(Register(66, Double, 0, 500), 2);
    ASSERT_EQ(box.GetTimeUpdList().size(), 1u);
    const TimeUpdInfo& timed = box.GetTimeUpdList()[0];
    EXPECT_EQ(timed.PID, 66);
    EXPECT_EQ(timed.UpdID, 2);
    EXPECT_EQ(timed.DurationTick, TimeAPI::GetTick() + 500);
}
