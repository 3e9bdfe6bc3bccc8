/*
 * Copies a few version, record and list files from the package into the private storage, and loads
 * version texts from three places into ServerConfig. A start reads the local versions, compares
 * them with the package's app version, wipes and copies if that is due, and reads the local
 * versions again before the caller hears back. The waiting caller sits in copyCallBack, and the
 * request under way in copyWWW, where OnFrame finds its progress. copied_ and isAllWritten_ gather
 * the results over both rounds of a copy and decide whether it is sealed.
 */
#include "update/ResCopyManager.h"

#include "base/Files.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "engine/device/Preferences.h"
#include "engine/device/Web.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"
#include "resources/storage/ResPackPath.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "update/InstalledFiles.h"
#include "update/patch/UpdateFiles.h"

#include <algorithm>
#include <cmath>

using ClientLogic::Debug;
using Com::Res::Loader;
using Utility::FileIO;

namespace {

std::string ServerPath(const std::string& name) {
    return UpdateFiles::CacheStamp()(ServerConfig::GetResUpdateUrl() + AssetsPath::ANDROID + name);
}

bool ReadsStreamPacks() { return ServerConfig::GetGameConfig("READ_STREAM_PACK") == "1"; }

// The address decides whether the text is decrypted, not the content, so url must be the one the
// bytes came from.
std::string TextOf(const std::string& url, const engine::WebRequest& www) {
    const std::string text(base::Trim(www.Bytes()));
    return AssetsPath::IsEncryptPath(url) ? AssetsPath::DecryptionString(text) : text;
}

// The answer writes to version through a reference, so the target must outlive the request; the
// callers pass static texts of ServerConfig.
void LoadVersion(const std::string& url, ServerConfig::Text& version, const char* log, ResCopyManager::CallBack done) {
    Loader::Instance()->StartLoad(url, [=, &version](const base::Variant&, engine::WebRequest* www) {
        base::Guard("version", [&] {
            if (!www || !www->Error().empty()) return;
            const std::string text = TextOf(url, *www);
            if (!ResCopyManager::IsVersion(text)) return Debug::LogWarning("There is no version in ", url);
            version = text;
            if (log) Debug::LogFormat(log, text);
        });
        // The early returns above leave only the guarded lambda, so done also runs after a failed
        // request or a malformed version, with the old value kept.
        done();
    });
}

/// Both files at once.
void LoadLocalVersions(std::string (*place)(const std::string& name), ResCopyManager::CallBack callback) {
    // The count is 2 before either load starts, so an answer that comes at once can't finish the
    // pair early: 2, 1, then 0 and the callback.
    const auto left = std::make_shared<int>(2);
    const auto done = [left, callback] {
        if (--*left == 0) callback();
    };
    LoadVersion(place(AssetsPath::RES_VERSION), ServerConfig::LocalResVersion, nullptr, done);
    LoadVersion(place(AssetsPath::APP_VERSION), ServerConfig::LocalAppVersion, nullptr, done);
}

} // namespace

bool ResCopyManager::IsVersion(std::string_view text) {
    // Bit 32 turns a capital into its small letter, as 'Q' (81) into 'q' (113), so one range
    // covers both cases.
    const auto isPlain = [](char c) { return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z'); };
    // Both ends must be a letter or a digit: 1.0.3-b2 passes, while .5, 1. and a text with a blank
    // or a slash in it fail.
    return !text.empty() && text.size() <= 64 && isPlain(text.front()) && isPlain(text.back()) &&
           std::ranges::all_of(text, [&](char c) { return isPlain(c) || c == '.' || c == '-' || c == '_'; });
}

// Fills the same two local texts as LoadLocalVersion does, so whichever load succeeds last decides
// what they hold.
void ResCopyManager::LoadStrVersion(CallBack callback) { LoadLocalVersions(&ResPackPath::GetPackagedPath, callback); }

void ResCopyManager::LoadLocalVersion(CallBack callback) {
    Debug::Log("CheckLocalVersion:", AssetsPath::PrivatePath(AssetsPath::RES_VERSION));
    LoadLocalVersions([](const std::string& name) { return AssetsPath::PrivatePath(name); }, callback);
}

void ResCopyManager::LoadServerVersion(CallBack callback) {
    const std::string url = ServerPath(AssetsPath::RES_VERSION);
    Debug::Log("CheckServerVersion:", url);
    LoadVersion(url, ServerConfig::ServerResVersion, "ServerResVersion:{0}", callback);
    // Nobody waits for this one: ServerAppVersion may still have its old value when the caller
    // goes on.
    LoadVersion(ServerPath(AssetsPath::APP_VERSION), ServerConfig::ServerAppVersion, "ServerAppVersion:{0}", {});
}

void ResCopyManager::TryLoadVersion() {
    if (ServerConfig::LocalAppVersion.Get().empty()) LoadStrVersion({});
}

void ResCopyManager::CheckNeedCopyStream(CallBack callback) {
    copyCallBack = callback;
    LoadLocalVersion({this, &ResCopyManager::CheckAppVersion});
}

// The steps stand here in reverse: addresses first, then server versions, local versions and the
// check. ServerPath builds on the update address, so that has to be asked for before the server
// versions are.
void ResCopyManager::StartCopyRes(CallBack callback) {
    copyCallBack = callback;
    const auto onLocalVersionLoaded = [this] {
        Debug::LogFormat("LocalAppVersion:{0}", ServerConfig::LocalAppVersion.Get());
        Debug::LogFormat("LocalResVersion:{0}", ServerConfig::LocalResVersion.Get());
        Debug::SetRunVersion(ServerConfig::LocalAppVersion.Get());
        CheckAppVersion();
    };
    const auto loadVersion = [this, onLocalVersionLoaded] {
        LoadServerVersion([this, onLocalVersionLoaded] { LoadLocalVersion(onLocalVersionLoaded); });
    };
    ServerConfig::StartDownLoadResUpdate(AssetsPath::MainUrl(), CallBack::Guarded(this, loadVersion), false);
}

void ResCopyManager::CopyAnew(CallBack callback) {
    copyCallBack = callback;
    CopyFirstPack();
}

void ResCopyManager::CheckAppVersion() {
    const bool isInstalled = FileIO::FileExists(AssetsPath::PrivatePath(AssetsPath::APP_VERSION)) &&
                             FileIO::FileExists(AssetsPath::PrivatePath(AssetsPath::RES_VERSION));
    // A good result is kept for the run as long as both version files exist. If one is missing,
    // the check is made again.
    if (!isInstalled || !isChecked_) isChecked_ = InstalledFiles::Check();
    const std::string url = ResPackPath::GetPackagedPath(AssetsPath::APP_VERSION);
    Loader::Instance()->StartLoad(
        url, Loader::CallBack::Guarded(
                 this, [this, url](const base::Variant&, engine::WebRequest* www) { OnPackagedVersion(url, www); }));
}

void ResCopyManager::OnPackagedVersion(const std::string& url, engine::WebRequest* www) {
    bool isNewer = false;
    base::Guard("packaged version", [&] {
        isNewer = www && www->Error().empty() &&
                  AssetsPath::CompareVersion(ServerConfig::LocalAppVersion.Get(), TextOf(url, *www));
    });
    // With 1.2.0 installed and 1.3.0 in the package, the folders are wiped before the copy. With
    // equal versions, or when the package's can't be read, nothing is wiped, and files that failed
    // the check are just copied over.
    if (isNewer) return CleanSandBox({this, &ResCopyManager::CopyFirstPack});
    isChecked_ ? Finish() : CopyFirstPack();
}

void ResCopyManager::CleanSandBox(CallBack callBack) {
    // The files beside the folders are the engine's own: the preferences and the key of this installation.
    std::error_code error;
    // Collected first and deleted afterwards, because the standard leaves open whether an iterator
    // notices changes to the folder it walks.
    std::vector<base::Path> folders;
    for (const auto& entry : std::filesystem::directory_iterator(AssetsPath::persistentDataPath(), error))
        if (entry.is_directory()) folders.push_back(entry.path());
    for (const base::Path& folder : folders) FileIO::DeleteDir(folder.string());
    // The preferences survive the wipe, so without this the flag would keep its value after the
    // folders have gone.
    engine::Preferences::Get().SetInt("DownloadTailPackComplete", 0);
    callBack();
}

void ResCopyManager::CopyFirstPack() {
    if (LoadingPanel* loading = PanelManager::LoadingIfAny())
        loading->ShowTips(ConfigTexts::PREPARE_FIRST_PACK.Get(), true);
    // Comes before the first file is replaced. Its counterpart is Seal in OnAllCopied, which is
    // left out when a file couldn't be written.
    InstalledFiles::BeginCopy();
    const std::string record = AssetsPath::RECORD;
    std::vector<CopyInfo> files{{AssetsPath::APP_VERSION},
                                {AssetsPath::RES_VERSION},
                                {record + AssetsPath::DATA_MANIFEST},
                                {record + AssetsPath::RES_MANIFEST}};
    // The four files above are copied in each mode. FIRST_PACK adds both lists, TOTAL_PACK just
    // the total one; a FIRST_PACK copy that reads stream packs thus asks for 4 + 2 + 1 = 7 files.
    const PACK_MOD mod = GameConfig::PackMod();
    if (mod == PACK_MOD::FIRST_PACK) files.push_back({AssetsPath::FIRST_PACK_LIST});
    if (mod == PACK_MOD::FIRST_PACK || mod == PACK_MOD::TOTAL_PACK) files.push_back({AssetsPath::TOTAL_PACK_LIST});
    if (ReadsStreamPacks()) files.push_back({AssetsPath::STREAM_PACK_INFO});
    // Reset here and not in OnCopyFirstPack, so that the second round adds to the results of the
    // first.
    copied_.clear();
    isAllWritten_ = true;
    StartRoutine(CopyAndWriteFileFromWWW(std::move(files), {this, &ResCopyManager::OnCopyFirstPack}));
}

void ResCopyManager::OnCopyFirstPack() {
    if (!ReadsStreamPacks()) return OnAllCopied();
    std::vector<CopyInfo> packs;
    // Reads the list that the first round has just brought. Marked as binary, the packs are
    // written byte for byte. An empty list still passes through the routine and reaches
    // OnAllCopied.
    for (std::string& name : FileIO::ReadFileByLine(AssetsPath::PrivatePath(AssetsPath::STREAM_PACK_INFO), true))
        packs.push_back({std::move(name), true});
    StartRoutine(CopyAndWriteFileFromWWW(std::move(packs), {this, &ResCopyManager::OnAllCopied}));
}

void ResCopyManager::OnAllCopied() {
    if (isAllWritten_) InstalledFiles::Seal(copied_);
    // Set after a failed write too, so that the next check doesn't start the same copy over while
    // both version files exist; CopyError and IsDiskFull carry the failure.
    isChecked_ = true;
    Finish();
}

void ResCopyManager::Finish() {
    // The slot is emptied before the call, so a callback that starts another copy can put its own
    // callback there without losing it.
    LoadLocalVersion(CallBack::Guarded(this, [this] { std::exchange(copyCallBack, {})(); }));
}

// Takes the files by value, because the routine goes on after its caller has returned. They come
// one after another, and a failed one doesn't keep the rest from being copied.
engine::Routine ResCopyManager::CopyAndWriteFileFromWWW(std::vector<CopyInfo> files, CallBack done) {
    for (const CopyInfo& file : files) {
        const std::string sourcePath = ResPackPath::GetPackagedPath(file.name);
        copyWWW = engine::WebRequest::Get(AssetsPath::MergeUrl(sourcePath));
        co_await copyWWW;
        const std::string error = Store(file, sourcePath);
        // A failed request leaves isAllWritten_ alone, so the copy can still be sealed; content
        // that arrived but couldn't be stored clears it.
        if (!copyWWW->Error().empty())
            copied_.push_back(file.name); // no damage for as long as the package lacks it
        else if (!error.empty())
            isAllWritten_ = false, IsDiskFull = true;
        copyWWW.reset();
        if (error.empty()) {
            Debug::LogFormat("copy {0} to {1}", sourcePath, AssetsPath::PrivatePath(file.name));
        } else {
            CopyError = true;
            CopyErrorList.push_back(error + "  strPath:" + sourcePath);
            Debug::LogWarning(CopyErrorList.back());
        }
    }
    co_await engine::EndOfFrame{};
    done();
}

std::string ResCopyManager::Store(const CopyInfo& file, const std::string& sourcePath) {
    if (!copyWWW->Error().empty()) return copyWWW->Error();
    // The names of the second round come from a list file, so one that leads out of the private
    // folder is refused before anything is written.
    const auto target = base::SafeJoin(AssetsPath::PrivatePath(), file.name);
    if (!target) return "the package names a place outside of its folder";
    try {
        const std::string content = file.isBinaryFile || !AssetsPath::IsEncryptPath(sourcePath)
                                        ? copyWWW->Bytes()
                                        : TextOf(sourcePath, *copyWWW);
        const auto write = [&](const std::string& suffix) {
            const base::Path path = target->string() + suffix;
            UpdateFiles::MakeRoom(path);
            return base::WriteFile(path, content);
        };
        const bool isRecord = file.name.starts_with(AssetsPath::RECORD);
        // A record is written twice. Updates replace the plain one, so copied_ gets the name with
        // the suffix. The version files change with updates as well and aren't listed at all.
        if (!write("") || (isRecord && !write(ResPackPath::strCopied))) return "the file can't be written";
        const bool isVersion = file.name == AssetsPath::APP_VERSION || file.name == AssetsPath::RES_VERSION;
        if (!isVersion) copied_.push_back(isRecord ? file.name + ResPackPath::strCopied : file.name);
        return {};
    } catch (const std::exception& error) {
        // Turned into a text, so that the routine records it for this file and goes on with the
        // next.
        return error.what();
    }
}

void ResCopyManager::OnFrame() {
    LoadingPanel* loading = copyWWW ? PanelManager::LoadingIfAny() : nullptr;
    if (!loading) return;
    const float progress = copyWWW->Progress();
    loading->Show();
    // A progress of 0.426 reads as 43%, while the bar below gets the fraction itself.
    loading->ShowTips(ConfigTexts::COPY_RES_TIPS.Get() + std::to_string(std::lround(progress * 100)) + "%", false);
    loading->SetValue(progress);
}
