/*
 * Starts the client, drives its frames to the end and prints two streams: told lines with their
 * time to stdout, the log to stderr. RunProgram sets up the log sink and the narrator, then
 * StartProgram sets the folders, registers the classes, opens the package and loads the first
 * scene. Callbacks joined to the frame stages ask for the end on an interrupt, at the frame limit
 * or after a boot that has given up. Then the frame loop returns, and BootWatch gives the exit
 * code.
 */
#include "client/Program.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "client/Narrator.h"
#include "client/Register.h"
#include "client/Terminal.h"
#include "common/framework/Man.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/WholeLog.h"
#include "resources/storage/GameConst.h"
#include "world/scene/ScenesManager.h"

#include <csignal>
#include <cstdio>
#include <thread>

namespace {

// A signal handler may do very little, so it just sets this flag; a frame callback reads it and
// asks for the end.
volatile std::sig_atomic_t isInterrupted = 0;

void PrintLog(const base::LogEntry& entry, bool isChatty) {
    const bool isWrong = entry.type == base::LogType::Error || entry.type == base::LogType::Exception;
    if (isWrong || isChatty) std::fprintf(stderr, "%s%s\n", isWrong ? "error: " : "", ForTerminal(entry.text).c_str());
}

void PrintTold(const std::string& line) {
    std::printf("%6.1f s  %s\n", static_cast<double>(engine::Time::Real()), ForTerminal(line).c_str());
    // Into a pipe or file, stdout is buffered in blocks; the flush brings each line out at once.
    std::fflush(stdout);
}

/// Ends the program a moment after the boot has given up, so that its reports still go out.
class BootWatch {
public:
    void Look() {
        constexpr float reportTime = 1;
        const GameManager* game = AppFacade::Instance().GameMgr();
        hasGivenUp_ = game && game->HasGivenUp();
        // Moves along with the clock until the boot gives up, then stands still. With the last
        // hope at 12.4 s, the program is asked to quit once the time is past 13.4 s.
        if (!hasGivenUp_) lastHope_ = engine::Time::Real();
        if (engine::Time::Real() - lastHope_ > reportTime) engine::Frame::RequestQuit();
    }
    int ExitCode() const { return hasGivenUp_ ? 1 : 0; }

private:
    bool hasGivenUp_ = false;
    float lastHope_ = 0;
};

/// Wherever a server has a say, time has to keep to the clock, and so on the way back to it.
void RunFast() {
    constexpr std::chrono::duration<float> FrameLength(1 / 30.0f);
    while (!engine::Frame::IsQuitting()) {
        // The scene manager is only asked for once the game manager is initialized; until then the
        // loop keeps to the slow path.
        const ScenesManager* scenes = GameManager::initialize ? Man::Scene() : nullptr;
        if (scenes && !scenes->IsLoading() && !scenes->mapInfo.IsServerMap && scenes->mapInfo.IsBattle() &&
            ClientLogic::LogicPlayer().GetIsEnterSceneComplete()) {
            // Each step counts as a 30th of a second however short it really took, and no sleep
            // follows: 300 steps are 10 seconds of play.
            engine::Frame::Step(FrameLength.count());
            continue;
        }
        engine::Frame::Step();
        std::this_thread::sleep_for(FrameLength);
    }
    engine::Frame::Shutdown();
}

bool OpenPackage(const base::Path& package) {
    const auto open = [&](const char* name) {
        engine::Bundle* bundle = engine::Bundle::OpenFile(package / name);
        if (!bundle) base::Log::Error(std::string("the package's file ") + name + " is missing or damaged");
        return bundle;
    };
    engine::Bundle* builtIn = open("BuiltIn.vexa3d");
    // When the first file fails, the second isn't tried, so one error is logged, not two.
    if (!builtIn || !open("Start.vexa3d")) return false;
    engine::BuiltIn::Add(builtIn);
    return true;
}

} // namespace

bool StartProgram(const ProgramOptions& options) {
    auto& application = engine::Application::Get();
    application.company = GameConst::CompanyName.Get();
    application.product = GameConst::ProductName.Get();
    application.bundleIdentifier = GameConst::BundleIdentifier.Get();
    application.dataFolder = options.package / "Assets";
    application.streamingFolder = options.package / "StreamingAssets";
    application.persistentFolder = options.storage;
    application.cacheFolder = options.storage / "Cache";

    ClientLogic::KeepWholeLog(); // its errors are shown, whatever the update server says of logging
    RegisterClient();
    if (!OpenPackage(options.package)) return false;
    engine::Scenes::Load("Start");
    return true;
}

int RunProgram(const ProgramOptions& options) {
    // Added before the start, so that errors about the package are printed too.
    base::Log::AddSink([isChatty = options.isChatty](const base::LogEntry& entry) { PrintLog(entry, isChatty); });
    Narrator narrator(PrintTold);
    if (!StartProgram(options)) {
        std::fprintf(stderr, "There is no sound app package in %s.\n", options.package.c_str());
        return 1;
    }
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isInterrupted = 1; });
    engine::Frame::Join(engine::FrameStage::Deliver, [last = options.frames] {
        // With a limit of 100, the quit is requested as soon as the frame count reaches 100; a
        // limit of 0 never asks for it.
        if (isInterrupted || (last > 0 && engine::Time::FrameCount() >= last)) engine::Frame::RequestQuit();
    });
    // This callback and the next hold references to locals, so no frame may run after this
    // function has returned.
    engine::Frame::Join(engine::FrameStage::Render, [&narrator] { narrator.Look(); });
    BootWatch boot;
    engine::Frame::Join(engine::FrameStage::Render, [&boot] { boot.Look(); });
    options.isFast ? RunFast() : engine::Frame::Run();
    base::Statics::Reset();
    // Also 1 when the client did start but its boot gave up, so a caller can tell that from a
    // normal end.
    return boot.ExitCode();
}
