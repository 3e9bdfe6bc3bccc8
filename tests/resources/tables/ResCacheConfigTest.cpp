/*
 * Fills a cache list, saves it and loads it into a second object, with the application's data
 * folder pointing to a temporary one from before Save until after Load, so that both meet the same
 * file.
 */
#include "resources/tables/ResCacheConfig.h"

#include "engine/device/Application.h"
#include "support/base/TempFolder.h"

TEST(ResCacheConfig, KeepsItsListsInATextFile) {
    TempFolder data;
    auto& folder = engine::Application::Get().dataFolder;
    const base::Path before = std::exchange(folder, data.Path());
    ResDisposal::ResCacheConfig lists;
    for (const int id : {7, 8, 7}) lists.AddCache("102", id);
    lists.DelCache("102", 9);
    lists.DelCache("5", 7);
    lists.Save();
    ResDisposal::ResCacheConfig read;
    read.AddCache("0", 1);
    read.Load();
    folder = before;
    EXPECT_EQ(read.GetCacheList("102"), (std::vector<int>{7, 8}));
    EXPECT_TRUE(read.GetCacheList("0").empty());
    EXPECT_TRUE(read.GetCacheList("5").empty());
}
