#include "logic/objects/PropertyUpdater.h"

#include "base/Log.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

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

TEST(PropertyUpdaterBox, AppliesModifiersBySourceType) {
    PropertyLogicBox data;
    PropertyUpdaterBox box(data);
    box.UpdateInitProperty(PropertyType::CRIT, 10);
    box.RegisterUpdate(
        PropertyType::CRIT, [](auto&, int64_t value) { return value * 2; }, 7);
    box.RegisterUpdate(
        PropertyType::CRIT, [](auto&, int64_t value) { return value + 1; }, 0);
    box.RegisterUpdate(
        PropertyType::CRIT, [](auto&, int64_t value) { return value * 10; }, 0);
    box.Flush(PropertyType::CRIT);
    EXPECT_EQ(data.GetPropValue(PropertyType::CRIT), 220);

    box.UpdateInitProperty(PropertyType::CRIT, -20);
    box.Flush(PropertyType::CRIT);
    EXPECT_EQ(data.GetPropValue(PropertyType::CRIT), 0);
    box.UpdateInitProperty(PropertyType::CRIT, int64_t{1} << 40);
    box.Flush(PropertyType::CRIT);
    EXPECT_EQ(data.GetPropValue(PropertyType::CRIT), 2147483647);
}

TEST(PropertyUpdaterBox, TellsChangesOnce) {
    PropertyLogicBox data;
    PropertyUpdaterBox box(data);
    std::vector<int64_t> told;
    for (int pid = 0; pid < 77; ++pid) box.UpdateInitProperty(pid, 100);
    box.SetListener(PropertyType::MAX_HP, [&](int32_t, int64_t value) {
        told.push_back(value);
        box.SetUpdateFlag(PropertyType::MAX_HP_PCT); // a lower id waits for the next time
    });
    data.SetPropValue(PropertyType::HP, 7);
    box.Flush(PropertyType::HP);
    EXPECT_EQ(told, std::vector<int64_t>{100}) << "the cap is recomputed first";
    EXPECT_EQ(data.GetPropValue(PropertyType::HP), 7) << "hit points are no computed property";
    box.FlushAll();
    box.FlushAll();
    EXPECT_EQ(told.size(), 1u);
    data.SetPropValue(PropertyType::MAX_HP, 1); // somebody else changed it
    box.Flush(PropertyType::MAX_HP);
    EXPECT_EQ(data.GetPropValue(PropertyType::MAX_HP), 100);
}
