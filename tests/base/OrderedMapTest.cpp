/*
 * Checks that OrderedMap walks its entries in order of arrival, whatever is set, removed or added
 * again, and that wrong keys are refused.
 */
#include "base/OrderedMap.h"

#include <gtest/gtest.h>

using namespace base;

TEST(OrderedMap, KeepsTheOrderOfArrivalAndRefusesWrongKeys) {
    OrderedMap<std::string, int> map{{"c", 1}, {"a", 2}, {"b", 3}};
    map.Set("c", 4); // keeps its place
    map.Remove("a");
    map.Add("a", 5); // comes last
    EXPECT_THROW(map.Add("b", 0), InvalidOperation);
    EXPECT_FALSE(map.TryAdd("b", 0));
    EXPECT_THROW(map.At("x"), InvalidOperation);

    const OrderedMap<std::string, int> copy = map;
    // Emptied before the walk, so a copy that still leaned on the source would show it.
    map.clear();
    std::string walked;
    for (const auto& [key, value] : copy) walked += key + std::to_string(value);
    EXPECT_EQ(walked, "c4b3a5");
    EXPECT_EQ(copy.At("b"), 3) << "a copy has an index of its own";
}
