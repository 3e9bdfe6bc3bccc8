/*
 * Checks that the loader brings files and web addresses through one call and answers each listener
 * once, on success and on failure. Requests are started with StartLoad and finish while frames are
 * stepped, so answers are gathered in the fixture and awaited with StepUntil. Requests for an
 * address already under way share one transfer, and at most a hundred run at a time. The local
 * server records what it was asked, which shows how many transfers really took place.
 */
#include "resources/storage/Loader.h"

#include "support/game/ClientFolders.h"
#include "support/game/LocalWebServer.h"

using Com::Res::Loader;

namespace {

/// What the loader brings from files and a web server.
class LoaderTest : public testing::Test, protected ClientFolders {
protected:
    LoaderTest() {
        server.Set("/1", "answer 1");
        server.Set("/7", "answer 7");
    }
    // Runs before the members are destroyed, so the loader and its listeners, which hold this
    // fixture, are gone while server and answers still exist.
    ~LoaderTest() override { base::Statics::Reset(); }
    // Notes "mark:bytes", or "mark:failed" if the request has an error. The request is read inside
    // the callback and not kept.
    void Load(const std::string& url, const std::string& mark) {
        Loader::Instance()->StartLoad(
            url,
            [this](const base::Variant& par, engine::WebRequest* www) {
                answers.push_back(par.ToText() + ":" + (www->Error().empty() ? www->Bytes() : "failed"));
            },
            mark);
    }

    LocalWebServer server;
    std::vector<std::string> answers;
    using Texts = std::vector<std::string>;
};

} // namespace

TEST_F(LoaderTest, FetchesFilesAndWebAddresses) {
    Write("private/a b#1.txt", "file");
    const struct {
        std::string url;
        const char* answer;
    } cases[] = {
        {server.Address("/7"), "x:answer 7"},
        {root / "private/a b#1.txt", "x:file"},
        {"file://" + (root / "private/a b#1.txt"), "x:file"},
        {root / "private/none", "x:failed"},
        {server.Address("/missing"), "x:failed"},
        {"http://127.0.0.1:1/refused", "x:failed"},
    };
    for (const auto& [url, answer] : cases) {
        answers.clear();
        Load(url, "x");
        EXPECT_TRUE(answers.empty()) << "never inside the call";
        EXPECT_TRUE(StepUntil([&] { return !answers.empty(); }));
        EXPECT_EQ(answers, Texts{answer}) << url;
    }
}

TEST_F(LoaderTest, AnswersAllWhoAskForOneAddressAtOnce) {
    // All three ask before a frame is stepped, so the first request is still open when the others
    // join it.
    for (const char* mark : {"a", "b", "c"}) Load(server.Address("/1"), mark);
    Load(root / "none", "d");
    Load("file://" + (root / "none"), "e");
    EXPECT_TRUE(StepUntil([&] { return answers.size() == 5; }));
    EXPECT_EQ(server.TakeAsked(), Texts{"/1"});
    // Answers for different addresses may come in any order, so they are sorted by their mark, the
    // first letter.
    std::stable_sort(answers.begin(), answers.end(), [](const auto& a, const auto& b) { return a[0] < b[0]; });
    EXPECT_EQ(answers, (Texts{"a:answer 1", "b:answer 1", "c:answer 1", "d:failed", "e:failed"}));
}

TEST_F(LoaderTest, AFailingListenerKeepsNoneFromTheirAnswer) {
    // Throws before it notes anything, so it adds no answer. The two listeners behind it must
    // still get theirs.
    Loader::Instance()->StartLoad(server.Address("/1"), [](const base::Variant&, engine::WebRequest*) {
        throw base::InvalidOperation("the listener fails");
    });
    Loader::Instance()->StartLoad(server.Address("/1"), [this](const base::Variant&, engine::WebRequest*) {
        // Asked from inside an answer, this must start a new transfer instead of joining the one
        // being handed out. That is why the server sees "/1" twice and "again" comes after "b".
        Load(server.Address("/1"), "again"); // the old request is over
    });
    Load(server.Address("/1"), "b");
    EXPECT_TRUE(StepUntil([&] { return answers.size() == 2; }));
    EXPECT_EQ(answers, (Texts{"b:answer 1", "again:answer 1"}));
    EXPECT_EQ(server.TakeAsked(), (Texts{"/1", "/1"}));
}

TEST_F(LoaderTest, RunsAHundredRequestsAtATime) {
    // Counts connections and hangs up when told.
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    // The port is left at 0, so the system picks a free one; getsockname then tells which.
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t length = sizeof address;
    ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), length), 0);
    // Room for more than the 103 requests, so that a connection beyond the limit would be counted
    // and not turned away.
    ASSERT_EQ(listen(listener, 256), 0);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &length);
    std::vector<int> callers;
    // Takes in whoever is waiting and gives the number of callers gathered since the vector was
    // last emptied.
    const auto count = [&] {
        for (int caller; (caller = accept(listener, nullptr, nullptr)) >= 0;) callers.push_back(caller);
        return callers.size();
    };

    const std::string url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
    // Every address is different, otherwise the requests would be merged into one transfer.
    for (int i = 0; i < 103; ++i) Load(url + std::to_string(i), std::to_string(i));
    EXPECT_TRUE(StepUntil([&] { return count() == 100; }));
    // Gives a 101st connection time to appear, both in frames and in real time; without the wait
    // the check could pass too early.
    for (int i = 0; i < 50; ++i) engine::Frame::Step(0.01f);
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_EQ(count(), 100u);
    // Emptying the vector starts the count at 0 again. Closing the hundred connections ends their
    // requests and makes room for the remaining 3.
    for (const int caller : std::exchange(callers, {})) close(caller);
    EXPECT_TRUE(StepUntil([&] { return count() == 3; }));
    for (const int caller : callers) close(caller);
    EXPECT_TRUE(StepUntil([&] { return answers.size() == 103; }));
    // The marks differ, so 103 different answers mean that no request was answered twice in place
    // of another.
    EXPECT_EQ(std::set(answers.begin(), answers.end()).size(), 103u);
    close(listener);
}
