/*
 * Sets up a whole sample game in one process. The constructor packs the sources and, unless the
 * options name another's update server, starts an update server and a game server of its own. The
 * secrets drawn there go both into the package's settings and to the game server, so that the two
 * sides agree. Join then hooks the game server and the scripted player into the stages of the
 * frame, which drives them from there on.
 */
#include "sample/SampleWorld.h"

#include "base/Error.h"
#include "base/Format.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "client/Register.h"
#include "engine/core/Frame.h"
#include "engine/device/NativeBridge.h"
#include "sample/Packer.h"

#include <fcntl.h>
#include <random>
#include <sys/file.h>
#include <unistd.h>

namespace sample {

namespace {

constexpr const char* UserId = "sample";

/// The publisher's SDK of a player who is known already.
void PutSdk() {
    auto& native = engine::NativeBridge::Get();
    const char* activity = "com.example.androidnative.Player.currentActivity";
    native.SetAnswer(activity, "GetSdkUID", [](const base::VariantList&) { return base::Variant(UserId); });
    // The result doesn't come from the call, which returns nothing, but as a message that is sent
    // before it returns.
    native.SetAnswer(activity, "Login", [](const base::VariantList&) {
        engine::NativeBridge::Get().SendMessage("GameManager", "OnLoginResult", UserId);
        return base::Variant();
    });
}

// Eight random bytes, written as 16 hex digits.
std::string DrawKey() {
    static std::random_device source;
    std::string key(8, 0);
    for (char& byte : key) byte = static_cast<char>(source());
    return base::ToHex(key);
}

/// New for every package.
BuildSecrets DrawSecrets() {
    return {.passwordSalt = DrawKey(),
            .login = {.reloginKey = DrawKey(),
                      .passwordKey = DrawKey(),
                      .risingWeight = 3,
                      .fallingWeight = 5,
                      .equalWeight = 7,
                      .multiplier = 31}};
}

std::string ToSettings(const BuildSecrets& secrets) {
    const auto& login = secrets.login;
    return "PASSWORD_SALT=" + secrets.passwordSalt + "\nRELOGIN_KEY=" + login.reloginKey +
           "\nPASSWORD_KEY=" + login.passwordKey + "\nGUEST_PASSWORD=" + DrawKey() +
           base::Format("\nCHECKSUM_WEIGHTS={0},{1},{2},{3}\n", login.risingWeight, login.fallingWeight,
                        login.equalWeight, login.multiplier);
}

} // namespace

// Tries "world", "world-2", "world-3" until one isn't locked by another process. The lock lasts as
// long as its descriptor, so the descriptor of the chosen folder is left open until the process
// ends.
base::Path TakeFolder(const base::Path& folder) {
    for (int number = 1;; ++number) {
        const base::Path place = folder.string() + (number == 1 ? "" : "-" + std::to_string(number));
        std::filesystem::create_directories(place);
        const int lock = open((place / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
        if (lock < 0) throw base::InvalidOperation("can't write into " + place.string());
        if (flock(lock, LOCK_EX | LOCK_NB) == 0) return place; // stays open
        close(lock);
    }
}

SampleWorld::SampleWorld(const WorldOptions& options, const base::Path& package)
    : files_(package / ServerFolder), lastStation_(options.lastStation) {
    // Comes first, since MakePackage needs all classes registered.
    RegisterClient();
    const std::string& address = options.updateServer;
    if (!address.empty() && !address.starts_with("http://") && !address.starts_with("https://"))
        throw base::InvalidOperation("the address needs http:// or https:// in front: " + address);
    const BuildSecrets secrets = DrawSecrets();
    std::string settings = ToSettings(secrets);
    // Made before the package, which has to contain its address, but started after it, when there
    // are files to serve.
    if (options.updateServer.empty())
        updates_ = std::make_unique<UpdateServer>();
    else if (auto shared = base::ReadFile(options.source / "Build.txt"))
        settings = std::move(*shared);
    else
        throw base::InvalidOperation("another's servers need the settings in " +
                                     (options.source / "Build.txt").string() + "; the README names them");
    MakePackage(options.source, package, updates_ ? updates_->Address() : options.updateServer, settings);
    base::Statics::Reset();
    if (updates_) {
        game_ = std::make_unique<GameServer>(secrets, options.source);
        if (!game_->World().HasMap(options.firstMap))
            throw base::InvalidOperation(base::Format("there is no map {0} with a Ground.map", options.firstMap));
        game_->World().firstMap = static_cast<Map>(options.firstMap);
        updates_->Start(files_, game_->Port());
        // Kept for SetUpdatesAway: the package names this address, so a later server has to return
        // on the same port.
        updatePort_ = updates_->Port();
    }
    Join();
}

SampleWorld::~SampleWorld() = default;

void SampleWorld::Join() {
    PutSdk();
    // With another's servers there is no game server here to step. Both callbacks hold `this`, so
    // the object must not move or go while frames run.
    if (game_) engine::Frame::Join(engine::FrameStage::Deliver, [this] { game_->Step(); });
    player_ = ScriptedPlayer(lastStation_);
    engine::Frame::Join(engine::FrameStage::Render, [this] { player_.Step(); });
}

void SampleWorld::SetUpdatesAway(bool isAway) {
    // The old server goes first, so that its port is free for the new one. Bringing it back needs
    // game_, so it is for worlds with their own servers.
    updates_.reset();
    if (isAway) return;
    updates_ = std::make_unique<UpdateServer>(updatePort_);
    updates_->Start(files_, game_->Port());
}

} // namespace sample
