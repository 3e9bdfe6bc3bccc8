#include "sample/SampleWorld.h"

#include "app/Register.h"
#include "base/Error.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/Frame.h"
#include "engine/NativeBridge.h"
#include "logic/net/EncryptAPI.h"
#include "sample/Packer.h"

#include <random>

namespace sample {

namespace {

constexpr const char* UserId = "sample";

/// The publisher's SDK of a player who is known already.
void PutSdk() {
    auto& native = engine::NativeBridge::Get();
    const char* activity = "com.example.androidnative.Player.currentActivity";
    native.SetAnswer(activity, "GetSdkUID", [](const base::VariantList&) { return base::Variant(UserId); });
    native.SetAnswer(activity, "Login", [](const base::VariantList&) {
        engine::NativeBridge::Get().SendMessage("GameManager", "OnLoginResult", UserId);
        return base::Variant();
    });
}

/// What a build shares with its servers, new for every package.
struct Secrets {
    std::string passwordSalt = Draw(), reloginKey = Draw();

    std::string ToSettings() const {
        return "PASSWORD_SALT=" + passwordSalt + "\nRELOGIN_KEY=" + reloginKey + "\nPASSWORD_KEY=" + Draw() +
               "\nGUEST_PASSWORD=" + Draw() + "\nCHECKSUM_WEIGHTS=3,5,7,31\n";
    }

private:
    static std::string Draw() {
        static std::random_device source;
        std::string key(8, 0);
        for (char& byte : key) byte = static_cast<char>(source());
        return base::ToHex(key);
    }
};

} // namespace

SampleWorld::SampleWorld(const WorldOptions& options, const base::Path& package) : files_(package / "StreamingAssets") {
    RegisterClient();
    const Secrets secrets;
    std::string settings = secrets.ToSettings();
    if (options.updateServer.empty())
        updates_ = std::make_unique<UpdateServer>();
    else if (auto shared = base::ReadFile(options.source / "Build.txt"))
        settings = std::move(*shared);
    else
        throw base::InvalidOperation("another's servers need the settings in " +
                                     (options.source / "Build.txt").string());
    MakePackage(options.source, package, updates_ ? updates_->Address() : options.updateServer, settings);
    base::Statics::Reset();
    if (updates_) {
        const auto passwordOf = [salt = secrets.passwordSalt](const std::string& account) {
            return ClientLogic::EncryptAPI::MD5Encrypt(account + salt);
        };
        game_ = std::make_unique<GameServer>(passwordOf, secrets.reloginKey);
        updates_->Start(files_, game_->Port());
        updatePort_ = updates_->Port();
    }
    Join();
}

SampleWorld::~SampleWorld() = default;

void SampleWorld::Join() {
    PutSdk();
    if (game_) engine::Frame::Join(engine::FrameStage::Deliver, [this] { game_->Step(); });
}

void SampleWorld::SetUpdatesAway(bool isAway) {
    updates_.reset();
    if (isAway) return;
    updates_ = std::make_unique<UpdateServer>(updatePort_);
    updates_->Start(files_, game_->Port());
}

} // namespace sample
