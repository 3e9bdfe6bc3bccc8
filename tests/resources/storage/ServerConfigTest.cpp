/*
 * Checks how the client reads its configuration texts and how the answer of the update server
 * changes addresses, flags and numbers. A test puts a reply on a local web server, starts a
 * request and steps the client until a callback or a log line shows that the request has ended.
 * The results lie in static members of ServerConfig, so the answers within a test build on each
 * other and their order matters. The server list and the options are fetched from addresses built
 * on MAIN_URL, which therefore has to be set before those requests.
 */
#include "resources/storage/ServerConfig.h"

#include "resources/storage/AssetsPath.h"
#include "script/binding/State.h"
#include "support/game/ClientFolders.h"
#include "support/game/LocalWebServer.h"
#include "update/ServerOption.h"

namespace {

class ServerConfigTest : public testing::Test, protected ClientFolders {
protected:
    /// Asks the update server, which answers so; whether there was a call back at once.
    bool Ask(const std::string& reply, bool reLoad = true) {
        // The reply is filed under the path alone; the query in the address below plays no part in
        // finding it.
        server.Set("/", reply);
        bool done = false;
        ServerConfig::StartDownLoadResUpdate(
            server.Address("/?a=getGroup"), [&] { done = true; }, reLoad);
        // Read before any stepping, so it is true only if the callback ran inside
        // StartDownLoadResUpdate, which means that no new request was waited for.
        const bool atOnce = done;
        EXPECT_TRUE(StepUntil([&] { return done; }));
        return atOnce;
    }

    LocalWebServer server;
    base::LogRecorder log;
};

} // namespace

TEST_F(ServerConfigTest, ReadsTheConfiguration) {
    ServerConfig::MAIN_URL = "before";
    // Keys and values are trimmed, and lines without a sign or a key are passed over. The lookup
    // keeps the first value, so A stays 1 despite "A=4", but the empty "B=" does not stand in the
    // way of "B=2=3", whose value ends at the second sign: 2. The static members follow the last
    // line instead, even an empty one: NOTICE_URL is "second" and OPEN_DJ is "".
    ServerConfig::SetGameConfig(" A = 1 \r\n\r\nno sign\nB=\nB=2=3\nA=4\n=5\nMAIN_URL1=http://one/\n"
                                "NOTICE_URL=first\nNOTICE_URL=second\nOPEN_DJ=1\nOPEN_DJ=\n");
    const std::pair<const char*, const char*> values[] = {
        {"A", "1"}, {"B", "2"}, {"", "none"}, {"C", "none"}, {"MAIN_URL1", "http://one/"}, {"NOTICE_URL", "first"}};
    for (const auto& [key, value] : values) EXPECT_EQ(ServerConfig::GetGameConfig(key, "none"), value) << key;
    EXPECT_EQ(ServerConfig::MAIN_URL, "before") << "that of another region";
    EXPECT_EQ(ServerConfig::NOTICE_URL, "second");
    EXPECT_EQ(ServerConfig::OPEN_DJ, "");

    // With a region set, the member MAIN_URL is taken from the key with the region's number behind
    // it, here MAIN_URL1, and the plain key loses.
    GameConfig::REGION_ID = "1";
    ServerConfig::SetGameConfig("MAIN_URL=http://none/\nMAIN_URL1=http://one/");
    EXPECT_EQ(ServerConfig::MAIN_URL, "http://one/");
    // A new text replaces the old one as a whole, so A from the first text is gone.
    EXPECT_EQ(ServerConfig::GetGameConfig("A"), "");
}

TEST_F(ServerConfigTest, KeepsWhatAnAnswerLeavesOut) {
    ServerConfig::MAIN_URL = "http://main/";
    // Until an answer names an address for resources, the main address serves.
    EXPECT_EQ(ServerConfig::GetResUpdateUrl(), "http://main/");
    // The answer is split at the bars and goes by position: flag, debug number, addresses for
    // resources, server list and program, mask, a field not checked here, number of threads. The
    // flag may be in capitals, addresses are trimmed, and a ninth field does no harm.
    Ask("TRUE|7| http://res/ |http://list/|http://app/|260|http://other/|3|more\n");
    EXPECT_TRUE(ServerConfig::GetIgnoreVer());
    EXPECT_EQ(ServerConfig::GetDebug(), 7);
    EXPECT_EQ(ServerConfig::GetResUpdateUrl(), "http://res/");
    EXPECT_EQ(ServerConfig::GetAppMask(), 260);
    EXPECT_EQ(ServerConfig::GetFirstPackUpdateThredNum(), 3);

    // Three fields suffice. Those behind them are absent and keep their values from the answer
    // before.
    Ask("no|7|http://new/");
    EXPECT_FALSE(ServerConfig::GetIgnoreVer());
    EXPECT_EQ(ServerConfig::GetResUpdateUrl(), "http://new/");
    EXPECT_EQ(ServerConfig::GetServerListUrl(), "http://list/");
    EXPECT_EQ(ServerConfig::GetAppUpdateUrl(), "http://app/");
    EXPECT_EQ(ServerConfig::GetAppMask(), 260);

    // A field that is there but holds no number does not keep the old value: the mask 260 falls to
    // 0 and the thread number 3 to 1.
    Ask("false|7|r|s|a|many|b|few");
    EXPECT_EQ(ServerConfig::GetAppMask(), 0);
    EXPECT_EQ(ServerConfig::GetFirstPackUpdateThredNum(), 1);
}

TEST_F(ServerConfigTest, KnowsWhereNewProgramsComeFrom) {
    // Besides the web, an unknown scheme counts as that of a store app, with or without slashes
    // behind the colon.
    for (const char* store :
         {"https://s/", "HTTP://s/", "market://details?id=our.game", "ourstore://app/7", "x-store:7"})
        EXPECT_TRUE(ServerConfig::IsStoreAddress(store)) << store;
    // Refused are schemes for local content or code in any case of letters, texts without a
    // scheme, and a scheme hidden by a line break or a leading space.
    for (const char* other : {"file:///data/x.apk", "Content://media/1", "javascript:run()", "data:text/html,x",
                              "INTENT:#Intent;end", "", "store", "://x", "java\nscript:run()", " file:///x"})
        EXPECT_FALSE(ServerConfig::IsStoreAddress(other)) << other;
}

TEST_F(ServerConfigTest, AsksAgainUntilTheServerHasAnswered) {
    ServerConfig::MAIN_URL = "http://main/";
    GameConfig::PLATFORM_ID = "3";
    const struct {
        const char *reply, *told;
    } failures[] = {
        {" \n", "www data is null:http://127.0.0.1"},
        {"<html>\n<body>Sign in | to the network</body>", "www answers with a page:http://127.0.0.1"},
    };
    // A failed answer still calls back, so a caller never hangs, but it sets nothing and does not
    // count as answered: the next Ask with reLoad false goes out again. The page has a bar in it,
    // which alone must not make it pass for a list of fields.
    for (const auto& [reply, told] : failures) {
        EXPECT_FALSE(Ask(reply, false));
        EXPECT_TRUE(log.Contains(told));
        EXPECT_EQ(ServerConfig::GetResUpdateUrl(), "http://main/");
    }
    // Without an address from the server, the one for the list is built from MAIN_URL, with
    // PLATFORM_ID as gi.
    EXPECT_EQ(ServerConfig::GetServerListUrl(), "http://main/?p=I&c=Server&a=getServer&gi=3");
    bool done = false;
    ServerConfig::StartDownLoadResUpdate(
        "http://127.0.0.1:1/", [&] { done = true; }, false);
    EXPECT_TRUE(StepUntil([&] { return done; }));
    EXPECT_TRUE(log.Contains("www is error:http://127.0.0.1:1/"));

    // The first good answer counts from here on: the next call without reLoad returns at once and
    // leaves the address alone, while reLoad true fetches again.
    EXPECT_FALSE(Ask("false|7|http://res/", false));
    EXPECT_TRUE(Ask("false|7|http://later/", false));
    EXPECT_EQ(ServerConfig::GetResUpdateUrl(), "http://res/");
    EXPECT_FALSE(Ask("false|7|http://later/", true));
    EXPECT_EQ(ServerConfig::GetResUpdateUrl(), "http://later/");
}

TEST_F(ServerConfigTest, HandsTheServerListToAScript) {
    script::State state;
    state.RunText("function Take(text) List = text end");
    ServerConfig::MAIN_URL = server.Address("/list?x=1");
    server.Set("/list", " ");
    ServerConfig::StartDownLoadServerList([&](const std::string& text) { state.GetFunction("Take").Call(text); });
    // The first request has to end before the reply is changed, or it might pick up the new list.
    EXPECT_TRUE(StepUntil([&] { return log.Contains("www data is null!"); }));
    server.Set("/list", "one;two\n");
    ServerConfig::StartDownLoadServerList([&](const std::string& text) { state.GetFunction("Take").Call(text); });
    EXPECT_TRUE(StepUntil([&] { return state.Globals().GetString("List") == "one;two"; }));
}

TEST_F(ServerConfigTest, OptionsComeFromTheServer) {
    ServerConfig::MAIN_URL = server.Address("/");
    const auto load = [&] {
        bool done = false;
        ServerOption::InitServerOption([&] { done = true; });
        EXPECT_TRUE(StepUntil([&] { return done; }));
    };
    // Nothing is filed for the options yet. The callback comes all the same, and the defaults
    // hold.
    load();
    EXPECT_TRUE(log.Contains("Server lose Options.txt,please check"));
    EXPECT_TRUE(ServerOption::IsShowPatchUpdateSize());
    EXPECT_EQ(ServerOption::HttpRequestNum(), 200);

    // Lookup and flag differ for a repeated key: GetValueByKey gives the first value, 1, while
    // IsUseNewPatchUpdate follows the later line. An empty value is a value, so the default is not
    // used for EMPTY, and "yes" does not count as true.
    server.Set("/Android/Options.txt", "USE_NEW_PATCH_UPDATE=1\r\n\r\nEMPTY=\r\nno sign\r\nUSE_NEW_PATCH_UPDATE=0=1\r\n"
                                       "SHOW_PATCH_UPDATE_SIZE=yes\r\nUSE_BACK_GROUND_THREADNUM = 1\r\n"
                                       "HTTP_REQUEST_NUM=30\r\n");
    load();
    EXPECT_FALSE(ServerOption::IsUseNewPatchUpdate());
    EXPECT_EQ(ServerOption::GetValueByKey("USE_NEW_PATCH_UPDATE", ""), "1");
    EXPECT_EQ(ServerOption::GetValueByKey("EMPTY", "default"), "");
    EXPECT_EQ(ServerOption::GetValueByKey("NONE", "default"), "default");
    EXPECT_FALSE(ServerOption::IsShowPatchUpdateSize());
    EXPECT_TRUE(ServerOption::IsUseBackGroundThreadNum());
    EXPECT_EQ(ServerOption::HttpRequestNum(), 30);

    // An unreadable number becomes 0, neither the default 200 nor the 30 loaded before.
    server.Set("/Android/Options.txt", "HTTP_REQUEST_NUM=many");
    load();
    EXPECT_EQ(ServerOption::HttpRequestNum(), 0) << "the downloads go by the usual one then";
}
