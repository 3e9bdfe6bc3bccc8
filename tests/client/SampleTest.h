#pragma once

#include "app/boot/AppFacade.h"
#include "base/Text.h"
#include "client/Narrator.h"
#include "client/Program.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "sample/Packer.h"
#include "sample/SampleWorld.h"
#include "script/binding/State.h"
#include "script/host/LuaManager.h"
#include "support/base/Seed.h"
#include "support/base/TempFolder.h"
#include "support/engine/TestScreen.h"
#include "support/logic/ManualClock.h"

#include <chrono>
#include <functional>
#include <random>
#include <thread>

/// The whole client in the sample world, from its package on. What it tells the player is the result.
class SampleTest : public testing::Test {
protected:
    explicit SampleTest(sample::Station last, bool startsInCrypt = false)
        : world({.lastStation = last, .firstMap = startsInCrypt ? sample::Crypt : sample::Meadow}, root / "package") {
        Start();
    }
    ~SampleTest() override { base::Statics::Reset(); }

    void Start() {
        UseTestScreen();
        ASSERT_TRUE(StartProgram({.package = root / "package", .storage = root / "storage"}));
        engine::Frame::Join(engine::FrameStage::Render, [this] { narrator.Look(); });
    }
    /// The program ends and is started again.
    void Restart() {
        base::Statics::Reset();
        told.clear();
        world.Join();
        Start();
    }
    void Step() const {
        engine::Frame::Step(frameLength);
        // Connections and web requests take their own time.
        if (!ClientLogic::LogicPlayer().GetIsEnterSceneComplete())
            std::this_thread::sleep_for(std::chrono::microseconds(300));
    }
    void Play(float seconds) const {
        for (; seconds > 0; seconds -= frameLength) Step();
    }
    /// False when the time has passed without that.
    bool StepUntil(const std::function<bool()>& isSo, float seconds) const {
        for (; seconds > 0 && !isSo(); seconds -= frameLength) Step();
        return isSo();
    }
    /// Within five minutes of the game.
    bool Reaches(sample::Station station) {
        if (StepUntil([&] { return world.Player().At() == station; }, 300)) return true;
        ADD_FAILURE() << "stuck:\n" << base::Join(told, "\n");
        return false;
    }
    sample::Realm& Server() { return world.Game()->World(); }
    /// Whoever is leaving the server comes next to the arrival of that map, as one who is new.
    void BeginAnew(sample::Map map) {
        for (int frame = 0; frame < 3000 && Server().PlayersInScene() > 0; ++frame) Step();
        Server().firstMap = map;
        Server().Forget();
    }
    /// The way there has begun.
    void Arrive(sample::Map map) {
        const auto& self = ClientLogic::LogicPlayer();
        const auto isThere = [&] {
            return self.GetIsConnected() && self.GetIsEnterSceneComplete() && self.GetMapID() == map &&
                   sample::Hands::See("HudPanel/Bag") && !sample::Hands::See("LoadingPanel");
        };
        Play(0.5f); // what was told arrives
        const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!isThere() && std::chrono::steady_clock::now() < patience) Step();
        ASSERT_TRUE(isThere()) << base::Join(told, "\n");
    }
    /// Whether a line with that part is told, now or later. Lines up to it are forgotten.
    bool Tells(const std::string& part) {
        const auto patience = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (std::chrono::steady_clock::now() < patience) {
            const auto found =
                std::ranges::find_if(told, [&](const auto& line) { return line.find(part) != std::string::npos; });
            if (found != told.end()) {
                told.erase(told.begin(), found + 1);
                return true;
            }
            Step();
        }
        ADD_FAILURE() << "nobody tells '" << part << "', but:\n" << testing::PrintToString(told);
        return false;
    }
    /// Random touches, pauses, long frames and lost connections, beside the player, who goes on with his own. For a
    /// long run: --gtest_filter=*Monkey --gtest_shuffle --gtest_repeat=100, with another seed each time.
    void LetMonkeyPlay(int acts) {
        constexpr int Finger = 5;
        std::minstd_rand chance(static_cast<unsigned>(11 + Seed()));
        const auto draw = [&](int range) { return static_cast<int>(chance() % static_cast<unsigned>(range)); };
        const auto anywhere = [&] {
            const int x = draw(engine::Screen::Get().width), y = draw(engine::Screen::Get().height);
            return base::Vec2(static_cast<float>(x), static_cast<float>(y));
        };
        for (int act = 0; act < acts; ++act) {
            if (const int kind = draw(200); kind == 0) {
                world.Game()->DropConnections();
            } else if (kind < 4) {
                // The device hangs for two seconds, of which the game takes a third of one; the server goes on.
                world.Game()->Step();
                base::Clock::Advance(1667);
                engine::Frame::Step(1 / 3.0f);
            } else if (kind < 8) {
                engine::Frame::SetPaused(true);
                Step();
                engine::Frame::SetPaused(false);
            }
            const base::Vec2 from = anywhere(), to = draw(2) == 0 ? from : anywhere();
            engine::Input::Get().TouchDown(Finger, from);
            Step();
            engine::Input::Get().TouchMove(Finger, to);
            Step();
            engine::Input::Get().TouchUp(Finger, to);
            Step();
        }
    }
    /// As if the game server had sent it.
    template<class M>
    static void Hear(const M& message) {
        ClientLogic::Request<M> copy;
        copy->CopyFrom(message);
        const ClientLogic::PacketPtr packet(std::move(copy));
        ClientLogic::LogicClient::GetSingleton().GetLogicBox().DoEvent(packet->PacketID, packet.get(), nullptr);
    }
    /// Changes a text in a copy of the world's sources. Install puts the changed files into the installed package.
    void Change(const std::string& file, const std::string& from, const std::string& to) const {
        const base::Path source = root / "source";
        if (!exists(source)) copy("sample/world", source, std::filesystem::copy_options::recursive);
        const std::string text = base::ReadFile(source / file).value();
        ASSERT_NE(text.find(from), std::string::npos) << file;
        base::WriteFile(source / file, base::Replace(text, from, to));
    }
    void Install() const {
        sample::MakePackage(root / "source", root / "new", "http://127.0.0.1/", "");
        for (const base::Path folder : {"StreamingAssets/Android/ConfigRes", "StreamingAssets/Android/AssetBundles"})
            copy(root / "new" / folder, root / "package" / folder,
                 std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    }
    static void RunScript(const std::string& text) {
        base::Deref(AppFacade::Instance().LuaMgr()).GetLuaState()->RunText(text);
    }

    float frameLength = 1 / 30.f;
    ManualClock clock;
    TempFolder root;
    std::vector<std::string> told;
    sample::SampleWorld world;
    Narrator narrator{[this](const std::string& line) { told.push_back(line); }};
    base::LogRecorder log;
};
