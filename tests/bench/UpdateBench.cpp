#include "support/game/PatchClient.h"

#include <benchmark/benchmark.h>
#include <fstream>
#include <random>
#include <unistd.h>

namespace {

using Clock = std::chrono::steady_clock;
double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

double ResidentMegabytes() {
    double pages = 0;
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return pages * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

/// 200 MB as a patch pack and as a zip archive, both on the server's disk.
void PublishLargePatch(PatchClient& client) {
    PatchClient::Files files{{"ConfigRes/A.dat", "new"}};
    std::mt19937 random(1);
    for (int i = 0; i < 20; ++i) {
        std::string content(10 << 20, '\0');
        for (char& byte : content) byte = static_cast<char>(random());
        client.Write("loose/" + std::to_string(i), content);
        files.push_back({"AssetBundles/" + std::to_string(i), std::move(content)});
    }
    const std::string pack = PackArchive(files);
    client.Write("pack", pack);
    client.server.SetFileOnDisk(PatchClient::PackPath("1.0.0_1.0.1"), client.root / "pack");
    client.AnnouncePatch("1.0.0_1.0.1", files, pack.size(), client.DigestOf(pack));
    client.server.SetFileOnDisk("pack.zip", client.root / "pack.zip");
}

/// Within twice the time of curl and unzip, in less than 50 MB, while no frame waits.
void FetchAndUnpack200Megabytes(benchmark::State& state) {
    PatchClient client;
    PublishLargePatch(client);
    const std::string inRoot = "cd '" + (client.root / "") + "' && ";
    if (std::system((inRoot + "zip -q -0 -r pack.zip loose").c_str()) != 0) return state.SkipWithError("no zip");
    const auto toolStart = Clock::now();
    const std::string tools = "curl -s -o got.zip " + client.server.Address() + "pack.zip && unzip -q got.zip -d got";
    if (std::system((inRoot + tools).c_str()) != 0) return state.SkipWithError("no curl or unzip");
    const double toolSeconds = SecondsSince(toolStart);

    client.Launch();
    const double memory = ResidentMegabytes();
    double mostMemory = memory, longestFrame = 0;
    for (auto _ : state) {
        const auto start = Clock::now();
        PatchClient::StartUpdate();
        while (!PatchClient::Patch().PatchUpdateComplete && !PatchClient::Patch().DownLoadFailed) {
            const auto frame = Clock::now();
            engine::Frame::Step(0.01f);
            longestFrame = std::max(longestFrame, SecondsSince(frame));
            mostMemory = std::max(mostMemory, ResidentMegabytes());
            usleep(2000);
        }
        state.counters["times curl and unzip"] = SecondsSince(start) / toolSeconds;
    }
    if (client.Installed("ResVersion.txt") != "1.0.1") state.SkipWithError("the update has failed");
    state.counters["more MB"] = mostMemory - memory;
    state.counters["longest frame ms"] = longestFrame * 1000;
}
BENCHMARK(FetchAndUnpack200Megabytes)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
