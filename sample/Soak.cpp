/*
 * Keeps one client running in the sample world and repeats what a player does, to see whether
 * memory stays level over many rounds. Step is what moves things on: game server and player live
 * in the client's frames, so a wait has to go on stepping. The checks run one after another on the
 * same client, and each has to leave it in the world for the next. An exception ends the run with
 * the last lines told; otherwise the exit code is 0 only if each check was steady and no error was
 * logged.
 */
#include "app/boot/AppFacade.h"
#include "base/Clock.h"
#include "base/Log.h"
#include "base/Random.h"
#include "base/Statics.h"
#include "client/Narrator.h"
#include "client/Program.h"
#include "engine/core/Frame.h"
#include "engine/device/NativeBridge.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "sample/HeapCensus.h"
#include "sample/SampleWorld.h"
#include "script/binding/State.h"
#include "script/host/LuaManager.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <deque>
#include <fstream>
#include <malloc.h>
#include <thread>
#include <unistd.h>

namespace {

// 1/32 is exact in binary and so are its sums: the 60 seconds of a round below are exactly 1920
// frames.
constexpr float FrameLength = 1 / 32.0f; // no remainder: it makes no difference when something begins

// Outside of Soak, because main prints them after an exception has already unwound it.
std::deque<std::string> lastLines; // of what was told, for when it ends badly
int lines = 0;

// The second number in statm counts resident pages: 51200 of 4096 bytes each are 200 MB. Trimming
// comes first, or memory that the allocator merely holds on to would look like growth.
double ResidentMegabytes() {
    malloc_trim(0); // what is free counts as free
    std::ifstream file("/proc/self/statm");
    long total = 0, resident = 0;
    file >> total >> resident;
    return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / (1 << 20);
}

bool IsInWorld() { return ClientLogic::LogicPlayer().GetIsEnterSceneComplete(); }

void Step() {
    engine::Frame::Step(FrameLength);
    // Sockets and web requests take their own time.
    if (!IsInWorld()) std::this_thread::sleep_for(std::chrono::microseconds(300));
}

// The 30 seconds are real time, however many frames fit in. A client that counts as in the world
// returns at once, so after a logout the caller first has to let it leave.
void EnterWorld() {
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!IsInWorld()) {
        if (std::chrono::steady_clock::now() > patience)
            throw base::InvalidOperation("the client doesn't come into the world");
        Step();
    }
}

/// Does it so many times. True when the memory afterwards is what it was after a tenth, give or take 2 %.
template<class F>
bool IsSteady(const char* name, int count, F&& act) {
    double early = 0, now = 0;
    for (int i = 1; i <= count; ++i) {
        act();
        // Lets about twenty measurements through: with a count of 1000 each 50th round, with 20 or
        // fewer every round. The last round is always among them, as count * 20 leaves no
        // remainder.
        if (i * 20 % count >= 20) continue;
        now = ResidentMegabytes();
        // The first measurement from a tenth on is the base: round 100 of 1000.
        if (early == 0 && i * 10 >= count) early = now;
        std::printf("%s: %d of %d, %.1f MB\n", name, i, count, now);
        std::fflush(stdout);
    }
    const double growth = (now / early - 1) * 100;
    std::printf("%s: memory has changed by %+.1f %% since the first tenth\n", name, growth);
    // From 200 MB, 203 pass with +1.5 % and 205 fail with +2.5 %; shrinking counts alike. Without
    // any round, 0 / 0 is no number and compares as false.
    return std::abs(growth) <= 2;
}

/// Names what there is more of than before so many rounds. A pool may have met a fuller moment; what isn't given back
/// grows with each round.
bool HasGrown(const HeapCensus::Counts& before, const HeapCensus::Counts& now, int rounds) {
    bool hasGrown = false;
    for (const auto& [kind, count] : now) {
        const auto known = before.find(kind);
        const int old = known == before.end() ? 0 : known->second;
        if (count <= old) continue;
        // After 190 rounds a kind may have 19 more and still pass; 20 more fail.
        hasGrown |= count - old > rounds / 10;
        std::printf("%s: %d, and then %d\n", kind.c_str(), old, count);
    }
    return hasGrown;
}

int Soak(int minutes, int logins, int visits) {
    using std::chrono::steady_clock;
    const auto start = steady_clock::now();
    // A second run at the same time gets a folder of its own, so the removal below can't hit a
    // package in use.
    const base::Path folder = sample::TakeFolder("build/soak");
    for (const char* old : {"package", "storage"}) std::filesystem::remove_all(folder / old);
    base::Clock::SetManual(5000, 1'700'000'000'000);
    sample::SampleWorld world({}, folder / "package");
    Narrator narrator([](const std::string& line) {
        ++lines;
        lastLines.push_back(line);
        if (lastLines.size() > 20) lastLines.pop_front();
    });
    int errors = 0;
    base::Log::AddSink([&](const base::LogEntry& entry) {
        if (entry.type != base::LogType::Error && entry.type != base::LogType::Exception) return;
        ++errors;
        std::fprintf(stderr, "error: %s\n", entry.text.c_str());
    });
    if (!StartProgram({.package = folder / "package", .storage = folder / "storage"})) return 1;

    engine::Frame::Join(engine::FrameStage::Render, [&] { narrator.Look(); });
    EnterWorld();
    const auto reach = [&](sample::Station station) {
        // 18000 frames are 562.5 seconds of the game's time.
        for (int frame = 0; world.Player().At() != station; ++frame, Step())
            if (frame == 600 * 30) throw base::InvalidOperation("the player is stuck");
    };
    const auto runScript = [](const char* text) {
        return AppFacade::Instance().LuaMgr()->GetLuaState()->RunText(text);
    };
    reach(sample::Station::Home); // the whole road
    const bool isHourSteady = IsSteady("minutes in the world", minutes, [] {
        for (float time = 0; time < 60; time += FrameLength) Step();
        if (!IsInWorld()) throw base::InvalidOperation("the client has left the world");
    });
    const bool isPanelSteady = IsSteady("all panels opened", logins, [&] {
        runScript(R"(
            areAllSeen = false
            StartCoroutine(function()
                for _, screen in ipairs(Screen.all) do
                    screen:Open()
                    repeat WaitForSeconds(0) until screen:IsShown()
                    screen:Close()
                end
                areAllSeen = true
            end))");
        // The flag is global in the scripts, so that this separate piece of text can see it. The
        // coroutine gets on only while frames are stepped.
        for (int frame = 0; runScript("return areAllSeen").at(0) != base::Variant(true); ++frame, Step())
            if (frame == 60 * 30) throw base::InvalidOperation("a panel doesn't open");
    });
    runScript("Hud:Open()");
    const bool isLoginSteady = IsSteady("logins and logouts", logins, [&] {
        runScript("LogOut()");
        // Gives the logout a frame, as EnterWorld would return at once if the client still counted
        // as in the world.
        Step();
        EnterWorld();
    });
    int line = 1;
    const bool isLineSteady = IsSteady("changes of line", logins, [&] {
        sample::Realm& realm = world.Game()->World();
        // 3 - line switches between 1 and 2, so that each round asks for the other line.
        realm.SendAllTo(sample::Meadow, line = 3 - line);
        while (realm.PlayersInScene() == 0) Step();
        EnterWorld();
    });
    world.Game()->World().isStill = true; // a passer-by would count
    // Whatever is kept for the next time is there after ten.
    const auto keepsNothing = [](const char* name, int count, auto&& act) {
        constexpr int Warm = 10;
        int done = 0;
        HeapCensus::Counts early;
        const bool isSteady = IsSteady(name, count, [&] {
            act(done);
            engine::NativeBridge::Get().Calls().clear(); // which it keeps for tests
            // Taken after the tenth round, when the crypt has met each of its ten seeds, 0 to 9,
            // once.
            if (++done == Warm) early = HeapCensus::Take();
        });
        // A plain & so that HasGrown names its kinds even when the memory has failed already. With
        // ten rounds or fewer there is nothing to compare.
        return isSteady & !(count > Warm && HasGrown(early, HeapCensus::Take(), count - Warm));
    };
    const bool isRestartSteady = keepsNothing("restarts of the scripts", visits, [&](int) {
        runScript("LuaInterfaces.SystemInterface.ReStartMgr(true, true)");
        while (world.Game()->World().PlayersInScene() > 0) Step();
        EnterWorld();
    });
    const bool isCryptSteady = keepsNothing("fights in the crypt", visits, [&](int visit) {
        sample::Realm& realm = world.Game()->World();
        const std::size_t results = realm.CryptResults().size();
        realm.SendAllTo(sample::Crypt);
        // The crypt has to be reached first: a player who still stands at Home would end the wait
        // for Home at once.
        reach(sample::Station::Crypt);
        base::Random::Seed(static_cast<std::uint64_t>(visit % 10)); // ten different fights, again and again
        reach(sample::Station::Home);
        if (realm.CryptResults().size() == results) throw base::InvalidOperation("the server has heard of no result");
    });
    base::Statics::Reset();
    std::printf("%d events, %d errors, %.0f s\n", lines, errors,
                std::chrono::duration<double>(steady_clock::now() - start).count());
    const bool isSteady =
        isHourSteady && isPanelSteady && isLoginSteady && isLineSteady && isRestartSteady && isCryptSteady;
    return isSteady && errors == 0 ? 0 : 1;
}

} // namespace

/// The numbers of minutes, of logins, and of restarts and fights may be given.
int main(int count, char** words) {
    try {
        return Soak(count > 1 ? std::atoi(words[1]) : 60, count > 2 ? std::atoi(words[2]) : 1000,
                    count > 3 ? std::atoi(words[3]) : 200);
    } catch (const std::exception& error) {
        for (const std::string& line : lastLines) std::fprintf(stderr, "  %s\n", line.c_str());
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
