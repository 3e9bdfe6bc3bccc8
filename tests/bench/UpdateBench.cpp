/*
 * Measures how fast, and with how much memory, the client takes a large patch, picks its chain of
 * patches from a long record and reads a manifest of nearly 8 MB. Each benchmark prepares its
 * input before the timed loop, so files, texts and the launch of the client stay out of the
 * result. For the large patch, curl and unzip fetch the same random content from the same server
 * first, and the client's time is given as a multiple of theirs. Memory is read from the process
 * itself, as growth over a value taken just before the loop.
 */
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
    // The first number in statm is the whole address space and the second the resident part. Both
    // go into the same variable, so the second stays; a file that can't be opened leaves 0. The
    // numbers count pages: 25600 pages of 4096 bytes give 100.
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
        // The loose copy is written before the content is moved into the list below.
        client.Write("loose/" + std::to_string(i), content);
        files.push_back({"AssetBundles/" + std::to_string(i), std::move(content)});
    }
    const std::string pack = PackArchive(files);
    client.Write("pack", pack);
    client.server.SetFileOnDisk(PatchClient::PackPath("1.0.0_1.0.1"), client.root / "pack");
    client.AnnouncePatch("1.0.0_1.0.1", files, pack.size(), client.DigestOf(pack));
    // The benchmark makes this archive later, from the loose files; it has to exist before curl
    // asks for it.
    client.server.SetFileOnDisk("pack.zip", client.root / "pack.zip");
}

/// Within twice the time of curl and unzip, in less than 50 MB, while no frame waits.
void FetchAndUnpack200Megabytes(benchmark::State& state) {
    PatchClient client;
    PublishLargePatch(client);
    // Each call of std::system starts a shell of its own, so the change of directory goes before
    // each command.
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
            // The pause comes after the frame was timed, so it adds to the whole time but not to
            // the longest frame.
            usleep(2000);
        }
        state.counters["times curl and unzip"] = SecondsSince(start) / toolSeconds;
    }
    // The loop above also ends when the download has failed, so the installed version decides.
    if (client.Installed("ResVersion.txt") != "1.0.1") state.SkipWithError("the update has failed");
    state.counters["more MB"] = mostMemory - memory;
    state.counters["longest frame ms"] = longestFrame * 1000;
}
BENCHMARK(FetchAndUnpack200Megabytes)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);

/// The longest list that an answer holds, of patches that each lead one version on. Time grows with the list.
void ChooseFromLongPatchRecord(benchmark::State& state) {
    std::string record;
    int last = 0;
    while (record.size() < static_cast<std::size_t>(state.range(0))) {
        record += base::Format("1.{0}_1.{1}=1+a\n", last, last + 1);
        ++last;
    }
    const std::string server = "1." + std::to_string(last);
    for (auto _ : state) {
        const auto packs = PatchChain::ReadPatchRecord(record, "1.0", server);
        const auto chain = PatchChain::GetNeedDownLoadVersionList("1.0", server, packs, "1.0");
        // The record holds one patch for each step, so a whole chain has as many links as there
        // were steps.
        if (!chain || std::ssize(*chain) != last) state.SkipWithError("the chain isn't whole");
    }
}
BENCHMARK(ChooseFromLongPatchRecord)->Range(1 << 17, 1 << 20)->Unit(benchmark::kMillisecond);

/// What a server could make the client hold with a manifest of the largest size that is fetched.
void ReadLargestManifest(benchmark::State& state) {
    PatchClient client;
    client.Launch();
    std::string manifest = "{";
    for (int i = 0; manifest.size() < (8 << 20) - 20; ++i) manifest += '"' + std::to_string(i) + "\":{},";
    // The last comma becomes the closing brace.
    manifest.back() = '}';
    const ManifestRecord& record = PatchClient::Patch().Records.Res;
    client.Write("private/Android/Record/ResManifest.json.download", manifest);
    const double memory = ResidentMegabytes();
    for (auto _ : state) {
        const Manifest content = record.ReadDownloaded();
        state.counters["more MB"] = ResidentMegabytes() - memory;
    }
}
BENCHMARK(ReadLargestManifest)->Unit(benchmark::kMillisecond);

} // namespace
