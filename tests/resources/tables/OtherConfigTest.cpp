/*
 * Feeds rows and stages for a few maps and checks that the first entry of a map wins.
 */
#include "resources/tables/OtherConfig.h"

TEST(OtherConfig, KeepsTheFirstRowOfAMap) {
    OtherConfig config;
    // For map 11 the 0 is left out and 5 appears once.
    const std::vector<std::string> rows[] = {{"10", "7", "8", "remark"}, {"10", "9", "x"}, {"11", "0", "5", "5", "6"}};
    for (const auto& row : rows) config.ReadData(row);
    // "none" is no number and sets nothing, so 4 counts as the first.
    for (const char* stage : {"none", "4", "5"}) config.ReadStage(10, stage);
    EXPECT_EQ(config.GetOtherList(10), (std::vector<int>{7, 8}));
    EXPECT_EQ(config.GetOtherList(11), std::vector<int>{5});
    EXPECT_TRUE(config.GetOtherList(12).empty());
    EXPECT_EQ(config.GetStageID(10), 4);
    EXPECT_EQ(config.GetStageID(11), 0);
}
