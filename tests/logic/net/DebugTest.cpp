/*
 * Checks which debug calls reach the log and which are posted as forms. PostingDevice takes the
 * place of the phone and keeps each form; the fixture installs it through Device::Set, and Debug's
 * static calls then reach it. The switches belong to Debug as a whole, so each posting test calls
 * Init first.
 */
#include "logic/net/Debug.h"

#include "logic/net/GameError.h"
#include "support/logic/ManualClock.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {
struct PostingDevice : Device {
    std::string DeviceName() const override { return "phone"; }
    std::string DeviceModel() const override { return "model"; }
    void PostForm(const std::string& url, const Form& fields) override {
        urls.push_back(url);
        posts.push_back(fields);
        // The form is stored before this entry is logged, so a nested post lands behind the outer
        // one.
        if (logsItself) base::Log::Error("while posting");
    }
    std::vector<std::string> urls;
    std::vector<Form> posts;
    bool logsItself = false;
};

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
    // Warnings and errors share one memory of texts: the error with the same text adds no second
    // entry.
    Debug::LogWarningOnce("again");
    Debug::LogErrorOnce("again");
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
    // Four calls give two forms: the plain entry isn't posted, and the second "broken" repeats the
    // first.
    ASSERT_EQ(device->posts.size(), 2u);
    EXPECT_EQ(device->posts[0], (Device::Form{{"fn", "id\n"},
                                              {"deviceName", "phone\n"},
                                              {"ver", "1.2\n"},
                                              {"logMsg", "Warning: careful stacktrace: \n"}}));
    EXPECT_EQ(device->posts[1].size(), 7u);
    EXPECT_EQ(device->posts[1].back().second, "Error: broken stacktrace: \n");
}

TEST_F(DebugTest, MayLogWhilePosting) {
    Debug::Init(true, true, true, "http://collector/");
    // PostForm now logs an error on each call. Posting "while posting" logs the same text again,
    // which must not start a third post.
    device->logsItself = true;
    Debug::LogError("first");
    EXPECT_EQ(device->posts.size(), 2u) << "the entry made while posting is posted once, and does not lock up";
}
