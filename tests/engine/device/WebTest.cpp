/*
 * Tests web requests, forgotten posts and file downloads against an HTTP server that runs in a
 * thread of the same process. WebRequest finishes at a frame, so its tests drive frames through
 * StepUntil, while downloads and posts go on without frames and are waited for by sleeping. The
 * server's handlers share the fixture's fields with the test, and the slow one blocks until
 * Release is called or five seconds have passed.
 */
#include "engine/device/Web.h"

#include "base/Log.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"

#include <httplib.h>
#include <malloc.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

using namespace engine;
using namespace std::chrono_literals;

namespace {

/// A server on this machine and a folder for its client.
class WebFixture : public testing::Test {
protected:
    void SetUp() override {
        base::Statics::Reset();
        folder_ = std::filesystem::temp_directory_path() / ("web" + std::to_string(getpid()));
        std::filesystem::create_directories(folder_);
    }
    // The statics are reset while the server still answers, and only then is it stopped and its
    // thread joined. Tests that never call Serve have no server, hence the check.
    void TearDown() override {
        base::Statics::Reset();
        if (server_) {
            server_->stop();
            thread_.join();
        }
        std::filesystem::remove_all(folder_);
    }
    // Takes the server as an argument so that the same handlers can be served over HTTPS. It must
    // be called before Address, which needs the port.
    void Serve(std::unique_ptr<httplib::Server> server = std::make_unique<httplib::Server>()) {
        server_ = std::move(server);
        server_->Get("/text", [](const auto& request, auto& response) {
            response.set_content(request.get_param_value("name") + "!", "text/plain");
        });
        server_->Post("/form", [this](const auto& request, auto& response) {
            posted_ = request.body;
            response.set_content("taken", "text/plain");
        });
        // An answer that never ends. The offset tells the test how much has been sent so far.
        server_->Post("/chatty", [this](const auto&, auto& response) {
            response.set_content_provider("text/plain", [this](std::size_t offset, httplib::DataSink& sink) {
                const std::string piece(1 << 16, 'x');
                answered_ = offset;
                return sink.write(piece.data(), piece.size());
            });
        });
        server_->Get("/away", [](const auto&, auto& response) { response.set_redirect("file:///etc/hostname"); });
        // A redirect status without a Location header, which leaves the client nowhere to go.
        server_->Get("/nowhere", [](const auto&, auto& response) { response.status = 302; });
        server_->Get("/endless", [](const auto&, auto& response) {
            response.set_content_provider("text/plain", [](std::size_t, httplib::DataSink& sink) {
                const std::string piece(1 << 16, 'x');
                return sink.write(piece.data(), piece.size());
            });
        });
        // Sends five bytes without announcing a length and then falls silent. The wait is limited,
        // so a test that forgets Release delays the server's end but doesn't block it for good.
        server_->Get("/slow", [this](const auto&, auto& response) {
            response.set_content_provider("text/plain", [this](std::size_t offset, httplib::DataSink& sink) {
                if (offset == 0) sink.os << "first";
                std::unique_lock lock(mutex_);
                released_.wait_for(lock, 5s, [this] { return release_; });
                sink.done();
                return true;
            });
        });
        // Binding happens on the test's thread, so the port is known before the first request is
        // made. Only the blocking accept loop goes to the other thread.
        port_ = server_->bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { server_->listen_after_bind(); });
    }
    // Lets the waiting handlers finish at once. Tests that used /slow call it last, or stopping
    // the server would have to wait for the handler's limit.
    void Release() {
        std::lock_guard lock(mutex_);
        release_ = true;
        released_.notify_all();
    }
    std::string Address(const std::string& path, const std::string& scheme = "http") const {
        return scheme + "://127.0.0.1:" + std::to_string(port_) + path;
    }
    // Steps frames until the condition holds, giving up after 2000 rounds of at least 2 ms, about
    // four seconds. The condition is evaluated once more for the result, so it must bear being
    // called repeatedly.
    template<class F>
    static bool StepUntil(F&& done) {
        for (int i = 0; i < 2000 && !done(); ++i) {
            Frame::Step(0.01f);
            std::this_thread::sleep_for(2ms);
        }
        return done();
    }

    base::Path folder_;
    std::string posted_;
    std::atomic<std::size_t> answered_ = 0;
    int port_ = 0;
    std::mutex mutex_;
    std::condition_variable released_;
    bool release_ = false;
    std::unique_ptr<httplib::Server> server_;
    std::thread thread_;
};

} // namespace

TEST_F(WebFixture, RequestsEndAtTheStartOfAFrameAndCallBackOnce) {
    Serve();
    std::vector<std::string> calls;
    const auto note = [&](WebRequest& request) { calls.push_back(request.Bytes() + "|" + request.Error()); };

    // The address is given with a raw space and a Chinese character, so the request has to encode
    // them itself for the server to echo the same text.
    const auto get = WebRequest::Get(Address("/text?name=a b甲"), note);
    std::this_thread::sleep_for(50ms);
    EXPECT_FALSE(get->IsDone()) << "no frame has passed";
    EXPECT_TRUE(StepUntil([&] { return get->IsDone(); }));
    EXPECT_EQ(get->Bytes(), "a b甲!");

    const auto missing = WebRequest::Get(Address("/missing"), note);
    const auto away = WebRequest::Get(Address("/away"));
    const auto unknown = WebRequest::Get("gopher://127.0.0.1/");
    EXPECT_TRUE(StepUntil([&] { return missing->IsDone() && away->IsDone() && unknown->IsDone(); }));
    EXPECT_NE(missing->Error().find("404"), std::string::npos) << missing->Error();
    // Only the 404 counts as missing. A refused redirect and an unknown scheme are errors of
    // another kind.
    EXPECT_TRUE(missing->IsMissing() && !away->IsMissing() && !unknown->IsMissing());
    EXPECT_NE(away->Error(), "") << "a server can't send the client to its own files";
    EXPECT_EQ(away->Bytes(), "");
    EXPECT_NE(unknown->Error(), "");

    const auto nowhere = WebRequest::Get(Address("/nowhere"));
    EXPECT_TRUE(StepUntil([&] { return nowhere->IsDone(); }));
    EXPECT_NE(nowhere->Error().find("302"), std::string::npos) << "sent on without an address";

    auto cancelled = WebRequest::Get(Address("/text"), note);
    cancelled->Cancel();
    EXPECT_EQ(cancelled->Error(), "cancelled");
    EXPECT_TRUE(cancelled->IsDone()) << "else a routine would wait for it for ever";
    WebRequest::Get(Address("/text?name=kept"), note); // held by nobody
    // The three calls are the first request, the missing page and the one that nobody holds. The
    // cancelled request was given the same callback, so a call from it would shift the last entry.
    EXPECT_TRUE(StepUntil([&] { return calls.size() == 3; }));
    EXPECT_EQ(calls[0], "a b甲!|");
    EXPECT_EQ(calls[2], "kept!|");
}

TEST_F(WebFixture, AnAnswerWithoutAnEndFails) {
    Serve();
    const auto request = WebRequest::Get(Address("/endless"));
    ASSERT_TRUE(StepUntil([&] { return request->IsDone(); }));
    EXPECT_EQ(request->Error(), "the answer is too long");
    // The answer is cut off at the limit, so an endless server can't fill the memory.
    EXPECT_LE(request->Bytes().size(), Web::MaxAnswerBytes);
}

TEST_F(WebFixture, ASilentServerHoldsOnlySoManyForgottenPosts) {
    // A bare listening socket takes connections and never answers, so each post that has connected
    // stays under way. It is non-blocking, so that accept returns at once when no connection is
    // waiting.
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(listener, 256), 0);
    // Port 0 let the system choose, and this reads back the choice for Address.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);

    for (int i = 0; i < 3 * Web::MaxPostsUnderWay; ++i) Web::PostForm(Address("/log"), {{"log", "line"}});
    std::vector<int> held;
    // Accepts whatever is waiting and keeps it open. Closing a connection here would end its post
    // and make room for another.
    const auto isFull = [&] {
        for (int peer; (peer = accept(listener, nullptr, nullptr)) >= 0;) held.push_back(peer);
        return std::ssize(held) >= Web::MaxPostsUnderWay;
    };
    EXPECT_TRUE(StepUntil(isFull));
    // Gives posts beyond the limit time to connect. The second call collects them, so the equality
    // fails if there are too many as well as too few.
    std::this_thread::sleep_for(100ms);
    isFull();
    EXPECT_EQ(std::ssize(held), Web::MaxPostsUnderWay);
    for (const int peer : held) close(peer);
    close(listener);
}

TEST_F(WebFixture, NobodyKeepsTheAnswerToAForgottenPost) {
    // Bytes in use on the heap plus those in blocks that malloc mapped separately. Large buffers
    // are usually of the second sort and would be missed by the first figure alone.
    const auto used = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    constexpr std::size_t Much = 8 << 20;
    Serve();
    const std::size_t before = used();
    Web::PostForm(Address("/chatty"), {{"log", "line"}});
    ASSERT_TRUE(StepUntil([&] { return answered_ > Much; }));
    // More than 8 MiB have been sent by now, so a client that stored the answer would go well past
    // the 4 MiB allowed here. The server's own buffers count too, as it lives in the same process.
    EXPECT_LT(used(), before + Much / 2);
}

TEST_F(WebFixture, LocalFiles) {
    // The space, percent sign and question mark must be taken as they are: "%20" isn't decoded,
    // and the "?" doesn't begin a query.
    const base::Path file = folder_ / "a b%20甲?.txt";
    base::WriteFile(file, "content");
    const auto found = WebRequest::Get("file://" + file.string());
    const auto missing = WebRequest::Get("file://" + file.string() + "x");
    EXPECT_FALSE(found->IsDone());
    EXPECT_TRUE(StepUntil([&] { return found->IsDone() && missing->IsDone(); }));
    EXPECT_EQ(found->Bytes() + found->Error(), "content");
    EXPECT_NE(missing->Error(), "");
}

TEST_F(WebFixture, ForgottenPostsNeverLog) {
    Serve();
    base::LogRecorder log;
    std::thread([&] {
        Web::PostForm(Address("/form"), {{"b", "1 &="}, {"a", "甲"}, {"b", ""}});
        Web::PostForm("http://127.0.0.1:1/nobody", {{"log", "line"}});
        Web::PostForm("", {});
    }).join();
    for (int i = 0; i < 500 && posted_.empty(); ++i) std::this_thread::sleep_for(5ms);
    // Fields keep their order, a repeated name is sent twice and an empty value stays. The space,
    // "&" and "=" inside a value are escaped, and the Chinese character becomes its three UTF-8
    // bytes.
    EXPECT_EQ(posted_, "b=1%20%26%3D&a=%E7%94%B2&b=");
    EXPECT_TRUE(log.Entries().empty());
}

TEST_F(WebFixture, DownloadsGoIntoTheirFile) {
    Serve();
    std::atomic<int> done{0};
    std::string error;
    std::int64_t received = 0, total = 0;
    const auto download = [&](const std::string& path, const base::Path& target, int timeout) {
        return std::make_unique<FileDownload>(
            Address(path), target, FileDownload::Options{timeout, 1, false},
            [&](std::int64_t now, std::int64_t all) {
                received = now;
                total = all;
            },
            [&](const std::string& text) {
                // The text is stored before the counter goes up. The test reads the counter first,
                // so it then sees the error and the progress that belong to that download.
                error = text;
                ++done;
            });
    };
    // Waits up to about five seconds for the given number of endings. Asking for equality also
    // catches a download that reports its end twice.
    const auto wait = [&](int count) {
        for (int i = 0; i < 1000 && done < count; ++i) std::this_thread::sleep_for(5ms);
        return done == count;
    };

    auto first = download("/text?name=1234567", folder_ / "file", 5000);
    ASSERT_TRUE(wait(1));
    EXPECT_EQ(error, "");
    EXPECT_EQ(base::ReadFile(folder_ / "file"), "1234567!");
    // Seven digits and the "!" that the server adds.
    EXPECT_EQ(received, 8);
    EXPECT_EQ(total, 8);

    first = download("/missing", folder_ / "missing", 5000);
    ASSERT_TRUE(wait(2));
    EXPECT_NE(error, "");

    first = download("/text", folder_ / "no" / "folder", 5000);
    ASSERT_TRUE(wait(3));
    EXPECT_EQ(error, "the file can't be written");

    // A silent server: the length is not announced, the first bytes stay.
    first = download("/slow", folder_ / "slow", 200);
    ASSERT_TRUE(wait(4));
    EXPECT_EQ(error, "timed out");
    EXPECT_EQ(base::ReadFile(folder_ / "slow"), "first");
    EXPECT_EQ(total, -1);

    // One place per server: the second waits until the first is cancelled, which calls nobody.
    first = download("/slow", folder_ / "slow", 5000);
    const auto second = download("/text?name=next", folder_ / "next", 5000);
    std::this_thread::sleep_for(150ms);
    // Still four: the second download has been waiting for 150 ms though its answer would be
    // immediate. After the reset the count reaches five through the second alone.
    EXPECT_EQ(done, 4);
    first.reset();
    ASSERT_TRUE(wait(5));
    EXPECT_EQ(error, "");
    EXPECT_EQ(base::ReadFile(folder_ / "next"), "next!");
    Release();
}

TEST_F(WebFixture, ACancelledDownloadLeavesItsFileToTheNext) {
    Serve();
    std::atomic<bool> begun{false}, done{false};
    {
        const FileDownload::Options options;
        FileDownload first(Address("/slow"), folder_ / "file", options,
                           [&](std::int64_t, std::int64_t) { begun = true; }, {});
        // Waits for the first progress call, so the first download has already begun to receive
        // when it is cancelled. Anything it wrote later would spoil the text of the second, which
        // goes to the same path.
        ASSERT_TRUE(StepUntil([&] { return begun.load(); }));
        first.Cancel();
        const FileDownload second(Address("/text?name=the second"), folder_ / "file", options, {},
                                  [&](const std::string&) { done = true; });
        ASSERT_TRUE(StepUntil([&] { return done.load(); }));
    }
    EXPECT_EQ(base::ReadFile(folder_ / "file"), "the second!");
    Release();
}

TEST_F(WebFixture, WhatADownloadsCallsThrowEndsThoseCallsOnly) {
    Serve();
    base::LogRecorder log;
    const FileDownload download(
        Address("/text"), folder_ / "file", {}, [](std::int64_t, std::int64_t) { throw base::Error("on the way"); },
        [](const std::string& error) { throw base::Error("at the end" + error + "."); });
    // The final dot follows the error text directly, so this matches only if the error was empty:
    // the exception thrown by the progress call didn't make the download fail.
    EXPECT_TRUE(StepUntil([&] { return log.Contains("at the end."); }));
    EXPECT_TRUE(log.Contains("on the way"));
}

namespace {
/// A certificate for 127.0.0.1 that vouches for itself.
std::pair<X509*, EVP_PKEY*> MakeCertificate() {
    EVP_PKEY* key = EVP_RSA_gen(2048);
    X509* certificate = X509_new();
    // X.509 counts versions from zero, so 2 means version 3, the one that allows extensions.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    // Valid from a minute ago, so that it is already in force when the handshake checks it, and
    // for an hour from now.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    // The client connects by address, so the certificate has to name the IP address. The common
    // name "test" wouldn't match it.
    X509_EXTENSION* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate, address, -1);
    X509_EXTENSION_free(address);
    X509_sign(certificate, key, EVP_sha256());
    return {certificate, key};
}
} // namespace

TEST_F(WebFixture, OnlyTrustedServersAnswerOverHttps) {
    const auto [certificate, key] = MakeCertificate();
    Serve(std::make_unique<httplib::SSLServer>(certificate, key));
    const base::Path file = folder_ / "authority.pem";
    FILE* out = std::fopen(file.c_str(), "w");
    // The certificate is its own authority, so the same one is written out for the client to check
    // against.
    PEM_write_X509(out, certificate);
    std::fclose(out);

    const auto refused = WebRequest::Get(Address("/text", "https"));
    EXPECT_TRUE(StepUntil([&] { return refused->IsDone(); }));
    EXPECT_NE(refused->Error().find("certificate"), std::string::npos) << refused->Error();

    Web::SetCertificateFile(file);
    const auto trusted = WebRequest::Get(Address("/text", "https"));
    EXPECT_TRUE(StepUntil([&] { return trusted->IsDone(); }));
    EXPECT_EQ(trusted->Bytes() + trusted->Error(), "!");
    // The setting outlives this request, and the file is deleted with the folder, so it is cleared
    // again.
    Web::SetCertificateFile({});
    // OpenSSL counts references, so this gives up the test's share and the running server keeps
    // its own.
    X509_free(certificate);
    EVP_PKEY_free(key);
}
