/*
 * Checks what the client's log functions write, what is posted to a collector and what a switch
 * silences. Entries go through the shared log, where a recorder sees them, and on to a device that
 * stores posts, lines and breaks instead of acting on them. The client's own entries obey
 * SetLogTypeEx and KeepWholeLog, while errors logged directly through base::Log are still posted.
 */
#include "logic/support/Debug.h"

#include "logic/support/GameError.h"
#include "logic/support/WholeLog.h"
#include "support/logic/ManualClock.h"

#include <gtest/gtest.h>
#include <thread>

using namespace ClientLogic;

namespace {
struct PostingDevice : Device {
    std::string DeviceName() const override { return "phone"; }
    std::string DeviceModel() const override { return "model"; }
    void PostForm(const std::string& url, const Form& fields) override {
        urls.push_back(url);
        posts.push_back(fields);
        // Logs from inside a post, which leads back into posting; the tests use this to provoke a
        // recursion.
        if (logsItself) base::Log::Error("while posting");
    }
    void DrawLine(const Line& line) override { lines.push_back(line); }
    void DebugBreak() override { ++breaks; }
    std::vector<Line> lines;
    int breaks = 0;
    std::vector<std::string> urls;
    std::vector<Form> posts;
    bool logsItself = false;
};

// Replaces the shared device with a fresh recording one for each test, and keeps a pointer to read
// what it was given.
struct DebugTest : testing::Test {
    ManualClock clock;
    base::LogRecorder log;
    std::shared_ptr<PostingDevice> device = std::make_shared<PostingDevice>();
    DebugTest() { Device::Set(device); }
};
} // namespace

TEST_F(DebugTest, JoinsAndFormatsBehindItsSwitch) {
    Debug::Log("a", 1, std::uint64_t{1} << 63, true);
    Debug::LogErrorFormat("code {0}, same error key %s", ERR_ON_DIE);
    Debug::LogWarningOnce("again");
    Debug::LogErrorOnce("again");
    // The parts are joined without spaces: a, 1, 2 to the power of 63 and True. Only {0} is filled
    // in, with the name of the error, while %s stays as it is. The two calls with \"again\" share
    // their memory of the last text, so one entry remains.
    EXPECT_EQ(log.Texts(),
              (std::vector<std::string>{"a19223372036854775808True", "code ERR_ON_DIE, same error key %s", "again"}));
    Debug::SetLogTypeEx(0);
    Debug::LogError("unheard");
    EXPECT_FALSE(log.Contains("unheard"));
}

TEST_F(DebugTest, PostsWhatIsAllowed) {
    Debug::Init(true, false, true, "http://collector/");
    Debug::SetLogName("id");
    Debug::SetRunVersion("1.2");
    Debug::SetLogTypeEx(2);
    Debug::Log("plain");
    Debug::LogWarning("careful");
    Debug::LogError("broken");
    Debug::LogError("broken");
    // The plain entry is not posted, and the repeated error is posted once.
    ASSERT_EQ(device->posts.size(), 2u);
    EXPECT_EQ(device->posts[0], (Device::Form{{"fn", "id\n"},
                                              {"deviceName", "phone\n"},
                                              {"ver", "1.2\n"},
                                              {"logMsg", "Warning: careful stacktrace: \n"}}));
    // An error carries more fields than the four of a warning, but the message is still the last.
    EXPECT_EQ(device->posts[1].size(), 7u);
    EXPECT_EQ(device->posts[1].back().second, "Error: broken stacktrace: \n");
}

TEST_F(DebugTest, ShowsTheWholeLogWhateverTheServerSays) {
    KeepWholeLog();
    Debug::Init(true, true, true, "http://collector/");
    Debug::SetLogTypeEx(0);
    Debug::Log("kept");
    Debug::LogErrorFormat("broken {0}", 1);
    Debug::LogErrorOnce("once");
    Debug::LogException(base::Overflow("own"));
    // The level 0 would silence these entries, but the whole log is kept. They are written and not
    // posted.
    EXPECT_EQ(log.Texts(), (std::vector<std::string>{"kept", "broken 1", "once", "own"}));
    EXPECT_TRUE(device->posts.empty());
}

TEST_F(DebugTest, TheEnginesOwnErrorsArePostedThoughTheWholeLogIsKept) {
    KeepWholeLog();
    // While the client logs, a sink and another thread have an error.
    const auto sink = base::Log::AddSink([](const base::LogEntry& entry) {
        // The error logged below calls this sink again, so without the check it would recurse
        // without end.
        if (entry.text != "kept") return;
        base::Log::Error("of a sink");
        // The thread is joined inside the sink, so the test would hang if logging held a lock the
        // other thread needs.
        std::thread([] { base::Log::Error("of another thread"); }).join();
    });
    Debug::Init(true, true, true, "http://collector/");
    Debug::SetLogTypeEx(0);
    Debug::LogError("kept");
    base::Log::RemoveSink(sink);
    base::Log::Exception(base::Overflow("of the engine"));
    std::vector<std::string> posted;
    for (const Device::Form& post : device->posts) posted.push_back(post.back().second);
    EXPECT_EQ(posted,
              (std::vector<std::string>{"Error: of a sink stacktrace: \n", "Error: of another thread stacktrace: \n",
                                        "Exception: of the engine stacktrace: \n"}));
}

TEST_F(DebugTest, MayLogWhilePosting) {
    Debug::Init(true, true, true, "http://collector/");
    device->logsItself = true;
    Debug::LogError("first");
    // Posting \"first\" logs \"while posting\", whose own post logs the same text again; that
    // repetition is not posted, which ends the chain at two.
    EXPECT_EQ(device->posts.size(), 2u) << "the entry made while posting is posted once, and does not lock up";
}

TEST_F(DebugTest, AnEmptyFirstEntryIsNoRepetition) {
    Debug::Init(true, true, true, "http://collector/");
    // Nothing was logged before, so an empty text must not be mistaken for a repeat of an empty
    // last entry.
    Debug::LogErrorOnce("");
    EXPECT_EQ(device->posts.size(), 1u);
}

TEST_F(DebugTest, SwitchSilencesTheClientButNotTheEngine) {
    Debug::Init(true, true, true, "http://collector/");
    Debug::DrawRay({1, 0, 0}, {0, 2, 0}, {1, 0, 0, 0.5f}, 3, false);
    Debug::DebugBreak();
    Debug::SetLogTypeEx(0);
    Debug::DrawLine({}, {1, 1, 1});
    Debug::DebugBreak();
    ASSERT_EQ(device->lines.size(), 1u);
    // A ray is given by start and direction: (1, 0, 0) plus (0, 2, 0) ends at (1, 2, 0).
    EXPECT_EQ(device->lines[0].end, (base::Vec3{1, 2, 0}));
    EXPECT_EQ(device->lines[0].colour.a, 0.5f);
    // Two breaks were asked for, but the second came after the switch to 0, as did the second
    // line.
    EXPECT_EQ(device->breaks, 1);

    Debug::SetDeveloperConsoleVisible(true);
    EXPECT_TRUE(device->developerConsoleVisible);
    Debug::LogError("of the client");
    base::Log::Error("of the engine");
    ASSERT_EQ(device->posts.size(), 1u);
    EXPECT_EQ(device->posts[0].back().second, "Error: of the engine stacktrace: \n");
}
