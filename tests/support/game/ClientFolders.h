#pragma once

#include "base/Log.h"
#include "base/Statics.h"
#include "engine/Register.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleWriter.h"
#include "engine/core/Frame.h"
#include "engine/device/Application.h"
#include "resources/storage/GameConfig.h"
#include "support/base/TempFolder.h"

#include <chrono>
#include <thread>

/// A fresh client with its own folders on the disk: the package ("package"), the private storage ("private") and the
/// program's files ("Assets"). Everything static is gone again at its end.
class ClientFolders {
public:
    ClientFolders() {
        base::Statics::Reset();
        engine::RegisterEngine();
        auto& application = engine::Application::Get();
        application.streamingFolder = root / "package";
        application.persistentFolder = root / "private";
        application.dataFolder = root / "Assets";
        for (const char* folder : {"package", "private", "Assets"}) std::filesystem::create_directories(root / folder);
        GameConfig::packMod = PACK_MOD::TOTAL_PACK; // the package has it all
    }
    ~ClientFolders() {
        base::Statics::Reset();
        GameConfig::IsEncryptPack = false;
        GameConfig::packMod = PACK_MOD::FIRST_PACK;
        GameConfig::resMod = RESOURCE_MOD::MOBILE_PACK;
    }

    /// A file below the root, "package/Android/ConfigRes/A.dat".
    void Write(const std::string& path, std::string_view content) const {
        ASSERT_TRUE(base::WriteFile(root / path, content));
    }
    using Texts = std::vector<std::pair<std::string, std::string>>;
    /// The texts that are built into the program: "Config/Platform.txt".
    static void BuildIn(const Texts& texts) { engine::BuiltIn::Add(engine::Bundle::Open(BundleOf(texts))); }
    static std::string BundleOf(const Texts& texts) {
        engine::BundleWriter writer;
        for (const auto& [name, text] : texts) writer.File(name, text);
        return writer.Bytes();
    }

    /// Whether it came true within some seconds of frames.
    template<class F>
    static bool StepUntil(F&& done) {
        for (int i = 0; i < 5000 && !done(); ++i) {
            engine::Frame::Step(0.01f);
            if (!done()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return done();
    }

    TempFolder root;
};
