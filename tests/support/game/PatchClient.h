/*
 * Plays both sides of an update: it writes a package into test folders, publishes newer files or
 * patches on a local server, and runs the client's real update code against them. A test publishes
 * first, then calls Launch, which starts the client afresh up to the update, and then Update,
 * which runs it and returns the outcome as text. Installed shows what arrived in the private
 * folder. The client's state lies in statics and on disk, so a further Launch on the same object
 * acts as a restart that finds the earlier files.
 */
#pragma once

#include "base/Text.h"
#include "client/Register.h"
#include "resources/storage/ServerConfig.h"
#include "support/game/ClientFolders.h"
#include "support/game/PackArchive.h"
#include "support/game/UpdateServer.h"
#include "update/ResCopyManager.h"
#include "update/ResUpdateManager.h"
#include "update/ServerOption.h"

/// As much of a client as an update needs, and a server that publishes versions for it. The package has the version
/// 1.0.0, with the files "ConfigRes/A.dat" and "AssetBundles/1".
class PatchClient : public ClientFolders {
public:
    /// By their path below the platform's folder.
    using Files = Texts;
    static inline const Files Packaged{{"ConfigRes/A.dat", "a of the package"}, {"AssetBundles/1", "1 of the package"}};

    PatchClient() {
        for (const auto& [name, content] : Packaged) Write("package/Android/" + name, content);
        Write("package/Android/AppVersion.txt", "1.0");
        Write("package/Android/ResVersion.txt", "1.0.0");
        Write("package/Android/Record/DataManifest.json", ManifestOf(Packaged, false));
        Write("package/Android/Record/ResManifest.json", ManifestOf(Packaged, true));
        Write("package/Android/TotalPackList.txt", "AssetBundles/1");
        Write("package/Android/FirstPackList.txt", "AssetBundles/1");
        SetMask(0);
    }
    // This runs before the server and the folders are destroyed, so the client's statics end while
    // both still exist.
    ~PatchClient() { base::Statics::Reset(); }

    // The server's side.
    void SetMask(int mask) { server.SetReply("false|7|" + server.Address() + "|||" + std::to_string(mask) + "||2"); }
    // Takes the digest with the client's own function, which reads a file; hence the scratch file,
    // which each call overwrites.
    std::string DigestOf(const std::string& content) const {
        Write("digested", content);
        return UpdateFiles::GetFileMD5(root / "digested").value_or("");
    }
    // The files are split by their folder: bundles go into one manifest without "AssetBundles/",
    // the rest into the other with their full path. "AssetBundles/1" of the package becomes the
    // member "1" with its digest as M and "16" as S, its size in bytes as a text.
    std::string ManifestOf(const Files& files, bool ofBundles) const {
        std::vector<std::string> members;
        for (const auto& [name, content] : files)
            if (name.starts_with("AssetBundles/") == ofBundles)
                members.push_back('"' + base::Replace(name, "AssetBundles/", "") + R"(":{"M":")" + DigestOf(content) +
                                  R"(","S":")" + std::to_string(content.size()) + "\"}");
        return "{" + base::Join(members, ",") + "}";
    }
    /// File by file.
    void Publish(const std::string& version, const Files& files) {
        for (const auto& [name, content] : files) server.SetFile("Android/" + name, content);
        server.SetFile("Android/Record/DataManifest.json", ManifestOf(files, false));
        server.SetFile("Android/Record/ResManifest.json", ManifestOf(files, true));
        server.SetFile("Android/ResVersion.txt", version);
    }
    /// As a patch, "1.0.0_1.0.1". The last one names the server's version.
    void PublishPatch(const std::string& key, const Files& files) {
        const std::string pack = PackArchive(files);
        server.SetFile(PackPath(key), pack);
        AnnouncePatch(key, files, pack.size(), DigestOf(pack));
    }
    // Size and digest are taken as given, so a test can announce a patch whose pack differs from
    // them or isn't there.
    void AnnouncePatch(const std::string& key, const Files& files, std::size_t bytes, const std::string& digest) {
        server.SetFile("Android/" + key + "PatchResource/DataManifest.json", ManifestOf(files, false));
        server.SetFile("Android/" + key + "PatchResource/ResManifest.json", ManifestOf(files, true));
        // The record grows by one line per patch, while the version below is replaced. After
        // "1.0.0_1.0.1" and "1.0.1_1.0.2" it has two lines and the server's version is 1.0.2, so
        // patches are to be published in ascending order.
        patchRecord_ += key + "=" + std::to_string(bytes) + "+" + digest + "\n";
        server.SetFile("Android/PatchRecord.txt", patchRecord_);
        server.SetFile("Android/StartVersion.txt", "0.9");
        server.SetFile("Android/ResVersion.txt", key.substr(key.find('_') + 1));
        server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=1");
    }
    static std::string PackPath(const std::string& key) {
        return "Android/" + key + "PatchResource/" + key + "PatchPack";
    }

    // The client's.
    static ResUpdateManager& Patch() { return ResUpdateManager::Instance(); }
    /// A new start of the program, up to where the update would begin.
    void Launch(const std::string& gameConfig = {}) { Launch(root / "", server.Address(), gameConfig); }
    static void Launch(const base::Path& folder, const std::string& address, const std::string& gameConfig) {
        // The reset comes first, as it would end what the following lines set up: the registered
        // classes, the folders and the configuration.
        base::Statics::Reset();
        RegisterClient();
        engine::Application::Get().streamingFolder = folder / "package";
        engine::Application::Get().persistentFolder = folder / "private";
        ServerConfig::SetGameConfig("MAIN_URL=" + address + "\n" + gameConfig);
        bool isDone = false;
        // The options are asked for once the copying has ended. If that doesn't finish, the
        // assertion leaves this function and RetryTime isn't set.
        ResCopyManager::Instance()->StartCopyRes([&] { ServerOption::InitServerOption([&] { isDone = true; }); });
        ASSERT_TRUE(StepUntil([&] { return isDone; }));
        Patch().RetryTime = 1;
    }
    static void StartUpdate() {
        // True when the versions differ, and set before the update starts.
        Patch().ResVersionCompare = ServerConfig::LocalResVersion.Get() != ServerConfig::ServerResVersion.Get();
        Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
    }
    /// Waits for the outcome, and saves what the boot would. "done", or why not.
    static std::string Outcome() {
        const auto isOver = [] { return Patch().IsUpdateCompleted() || Patch().DownLoadFailed; };
        // StepUntil may return without an outcome, so it gets up to four turns before the update
        // counts as endless.
        for (int i = 0; i < 4 && !isOver(); ++i) StepUntil(isOver);
        if (!isOver()) return "it doesn't end";
        Patch().StopVesionCheckThreadProc();
        if (!Patch().IsUpdateCompleted()) {
            // What was loaded before the failure is saved, so that a later Launch can find it.
            Patch().SaveDownLoaded();
            return Patch().FailedDes();
        }
        // SaveServerVersion is called only if this is no tail update and a version needs saving;
        // "not saved" means that this call failed.
        return Patch().IsTailUpdate || !Patch().NeedSaveVersion || Patch().SaveServerVersion() ? "done" : "not saved";
    }
    static std::string Update() {
        StartUpdate();
        return Outcome();
    }
    /// "missing" for a file that the private storage lacks.
    std::string Installed(const std::string& name) const {
        // Looks in the private folder alone, so a file that exists just in the package is
        // "missing" too.
        const base::Path path = base::Path(root / "private/Android") / name;
        return std::filesystem::is_regular_file(path) ? base::ReadFile(path).value() : "missing";
    }

    // A member and not one of the client's statics, so what was published outlasts a Launch.
    UpdateServer server;

private:
    std::string patchRecord_;
};
