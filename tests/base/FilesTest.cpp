/*
 * Checks two promises of the file functions: a name from outside is joined to a folder without
 * leading out of it, and a write either replaces the content as a whole or fails and leaves
 * nothing behind. The second test works in a folder of its own and clears it at both ends, so an
 * aborted run doesn't disturb the next.
 */
#include "base/Files.h"

#include "base/Log.h"

#include <gtest/gtest.h>

using namespace base;

TEST(Files, NamesFromOutsideStayInTheirFolder) {
    using namespace std::string_view_literals;
    // Climbing above the folder is refused even if the path comes back: "a/../../data/b" would end
    // at /data/b. A name that comes out as the folder itself, such as "a/..", is refused too.
    const struct {
        std::string_view name;
        const char* path; // null: refused
    } cases[] = {
        {"a.txt", "/data/a.txt"},
        {"a/b.txt", "/data/a/b.txt"},
        {"a/../b", "/data/b"},
        {"./a", "/data/a"},
        {"", nullptr},
        {"..", nullptr},
        {"../a", nullptr},
        {"a/../../data/b", nullptr},
        {"/etc/passwd", nullptr},
        {"a\\..\\b", nullptr},
        {"c:a", nullptr},
        {"a\0b"sv, nullptr},
        {"a/..", nullptr},
        {".", nullptr},
    };
    for (const auto& [name, path] : cases) {
        const auto joined = SafeJoin("/data", name);
        EXPECT_EQ(joined, path ? std::optional<Path>(path) : std::nullopt) << name;
    }
}

TEST(Files, AFailedWriteLeavesTheOldContent) {
    const Path folder = Path(testing::TempDir()) / "FilesTest";
    std::filesystem::remove_all(folder);
    const Path file = folder / "sub/record";
    EXPECT_EQ(ReadFile(file), std::nullopt);
    EXPECT_TRUE(WriteFile(file, "old and longer"));
    // The shorter text must not keep the tail of the longer one.
    EXPECT_TRUE(WriteFile(file, "new"));
    EXPECT_EQ(ReadFile(file), "new");

    LogRecorder log;
    EXPECT_FALSE(WriteFile(folder / "sub", "a folder stands in the way"));
    // The cause has to outlast the warning that the failed write logs.
    EXPECT_EQ(errno, EISDIR);
    EXPECT_FALSE(WriteFile(file / "below", "a file stands in the way"));
    EXPECT_EQ(errno, ENOTDIR);
    EXPECT_EQ(log.Texts(LogType::Warning).size(), 2u);
    EXPECT_EQ(ReadFile(folder / "sub"), std::nullopt);
    // The entry is "sub"; a helper file left by the failed write to it would make two.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1) << "nothing is left aside";
    std::filesystem::remove_all(folder);
}
