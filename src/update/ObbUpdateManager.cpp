/*
 * Keeps the expansion file the same as the server's. A check asks the server for a version, which
 * gives the file its name, then for a digest, which decides whether the local file stays or
 * UpdateThread downloads another. Both questions go through Ask, which drops answers to a check
 * that has ended. The outcome is left in state_, with a description where something went wrong;
 * the sizes received go to ResUpdateManager.
 */
#include "update/ObbUpdateManager.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "base/Format.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "logic/support/Debug.h"
#include "platform/PelwinSdk.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/GameConst.h"
#include "update/ResUpdateManager.h"
#include "update/patch/HttpDownload.h"

using ClientLogic::Debug;
using UpdateFiles::Answer;
using Utility::FileIO;

namespace {

// 36,000,000, which an int still holds.
constexpr int LongestDownload = 10 * 60 * 60 * 1000; // milliseconds

std::string ServerFolder() { return ServerConfig::GetResUpdateUrl() + AssetsPath::ANDROID + AssetsPath::OBB; }
std::string LocalVersionPath() { return AssetsPath::PrivatePath(AssetsPath::OBB) + AssetsPath::OBB_VERSION; }

// False for empty text too, so an empty answer counts as none: "123" is made of digits, "12a" and
// "" are not.
bool IsMadeOf(const std::string& text, const char* characters) {
    return !text.empty() && text.find_first_not_of(characters) == std::string::npos;
}

} // namespace

// Cuts the path right behind the first such folder, as the expansion file lies beside the
// program's data and not in it. A path without that folder comes back whole.
std::string ObbUpdateManager::GetObbUrl() {
    const std::string path = AssetsPath::persistentDataPath(), folder = std::string("/") + AssetsPath::ANDROID;
    const std::size_t start = path.find(folder);
    return start == std::string::npos ? path : path.substr(0, start + folder.size());
}

void ObbUpdateManager::RestartApplication(int delay) {
    Debug::Log("GameRestart  delay", delay);
    PelwinSdk::Instance().ReStartGame(delay);
}

// Also ends a check that is still running. The token goes first, so that late answers find it
// expired; the state comes after the stop, to replace what the thread has left there.
void ObbUpdateManager::DownLoadComplete() {
    check_.reset();
    UpdateThread.Stop();
    state_ = State::Complete;
}

void ObbUpdateManager::StartCheckObb() {
    DownLoadComplete();
    ResetNetwork();
    if (!IsCheckObbUpdate) return;
    state_ = State::Asking;
    // Nobody reads the value: only its lifetime counts, as answers hold it weakly.
    check_ = std::make_shared<bool>();
    if (GameManager* game = AppFacade::Instance().GameMgr())
        game->ShowUpdateProgress(true, ConfigTexts::CHECK_NESSARY_RESOURCE.Get(), true);

    const std::string url = UpdateFiles::CacheStamp()(ServerFolder() + AssetsPath::OBB_VERSION);
    Debug::Log("local ObbVersionPath  ", LocalVersionPath(), "  Server ObbVersionURL  ", url);
    // The digest decides, so the local version only matters to who reads the log.
    if (const auto local = base::ReadFile(LocalVersionPath()))
        Debug::LogFormat("local_obbVersion_path:{0} {1}", LocalVersionPath(), *local);
    else
        Debug::LogErrorFormat("Local Lose ObbVersion,Update By Server!,{0}", LocalVersionPath());
    Ask(url, [this](const Answer& answer) {
        Debug::LogFormat("server_obbVersion_url:{0} {1}", answer.url, answer.text);
        if (IsMadeOf(answer.text, "0123456789")) return ObbVersionCompare(answer.text); // it goes into a file's name
        Debug::LogErrorFormat("Server lose obbVersion,{0}", answer.url);
        Fail("Server lose obbVersion");
    });
}

// The callback holds the token weakly, for a strong hold would keep an ended check alive. It
// touches the object only after that test. What onAnswer throws becomes a failure of the check.
void ObbUpdateManager::Ask(const std::string& url, std::function<void(const Answer&)> onAnswer) {
    UpdateFiles::Ask(url, [this, onAnswer, check = std::weak_ptr(check_)](const Answer& answer) {
        if (check.expired()) return;
        try {
            onAnswer(answer);
        } catch (const std::exception& error) {
            Fail(error.what());
        }
    });
}

// Version "12" of "com.example.game" gives "main.12.com.example.game.obb", on the server and in
// the local folder alike. The digest stays empty until OnServerDigest fills it in.
void ObbUpdateManager::ObbVersionCompare(const std::string& bundleVersionCode_Server) {
    const std::string bundleIdentifier = GameConst::BundleIdentifier.Get();
    const std::string SERVER_OBB_FILE = "main." + bundleVersionCode_Server + "." + bundleIdentifier + ".obb";
    const Wanted wanted{.url = ServerFolder() + SERVER_OBB_FILE,
                        .path = GetObbUrl() + AssetsPath::OBB + bundleIdentifier + "/" + SERVER_OBB_FILE,
                        .ServerFileMD5 = {},
                        .version = bundleVersionCode_Server,
                        .versionPath = LocalVersionPath(),
                        .stamp = {}};
    Ask(ServerConfig::MAIN_URL.Get() +
            "?p=I&c=Server&a=getAndroidMD5&gi=" + engine::Web::Escape(GameConfig::PLATFORM_ID.Get()),
        [this, wanted](const Answer& answer) { OnServerDigest(wanted, answer); });
}

// Without a usable digest a file that is there is kept, but a missing one is a failure, since a
// download couldn't be compared with anything.
void ObbUpdateManager::OnServerDigest(Wanted wanted, const Answer& answer) {
    wanted.ServerFileMD5 = base::ToLower(answer.text);
    const bool isAnswered = IsMadeOf(wanted.ServerFileMD5, "0123456789abcdef");
    const base::Path path = wanted.path;
    if (FileIO::FileExists(wanted.path)) {
        // A file that can't be read gives an empty digest, which equals no usable answer, so it is
        // downloaded again.
        const std::string local = UpdateFiles::GetFileMD5(wanted.path).value_or("");
        if (isAnswered) Debug::Log(" LocalMD5 ", local, " ServerMD5 ", wanted.ServerFileMD5);
        if (!isAnswered || local == wanted.ServerFileMD5) {
            if (isAnswered) Debug::Log("Check Obb Complete,No Differernt");
            state_ = State::Complete;
            return;
        }
        Debug::Log("Different MD5,start downLoad thread!,Server_obb_url  ", wanted.url, "  File  ",
                   path.filename().string());
    } else if (isAnswered) {
        Debug::Log("Not exit obb,start downLoad thread!,Server_obb_url  ", wanted.url, "  File  ",
                   path.filename().string());
        Debug::Log("Create Folder", path.parent_path().string());
    } else {
        Debug::LogErrorFormat("www error:{0}", answer.url);
        return Fail("Server lose obb digest");
    }
    // Set before the thread starts, or it could overwrite a state that the thread has already
    // reached.
    state_ = State::Downloading;
    // The thread gets its own copy of wanted, as this method returns while it runs.
    UpdateThread.Start("Obb download",
                       [this, wanted, &progress = ResUpdateManager::Instance()](const engine::StopToken& stop) {
                           // The catch in Ask doesn't reach into this thread.
                           try {
                               ObbUpdateThreadProc(wanted, progress, stop);
                           } catch (const std::exception& error) {
                               Fail(error.what());
                           }
                       });
}

void ObbUpdateManager::ObbUpdateThreadProc(const Wanted& wanted, UpdateState& progress, const engine::StopToken& stop) {
    Debug::Log("ObbUpdateThreadProc started！");
    // The first attempt isn't counted as a retry: with a RetryMaxNum of 3 there are up to four.
    for (int attempt = 0; attempt <= RetryMaxNum; ++attempt) {
        const Wait wait = WaitForNetwork(stop);
        if (wait == Wait::OverTime) {
            SetFailedDes("NetWork Down");
            // Not Failed: a network that stays away is told by the flag below.
            state_ = State::Idle;
            IsNetWorkDownOverTime = true;
        }
        if (wait != Wait::Reachable) return;
        const Attempt result = Download(wanted, progress, stop);
        // Only Attempt::Failed leads to another round. Download has already described the wrong
        // file.
        if (result == Attempt::WrongFile) return Fail(FailedDes());
        if (result == Attempt::Done) {
            // Written only once the file is in its place, so a failed download leaves the old
            // version noted.
            base::WriteFile(wanted.versionPath, wanted.version);
            state_ = State::Installed;
            return;
        }
    }
    Fail(base::Format("Try download more than {0} and still faild", RetryMaxNum.load()));
}

ObbUpdateManager::Attempt ObbUpdateManager::Download(const Wanted& wanted, UpdateState& progress,
                                                     const engine::StopToken& stop) {
    // Needed again on a retry: a move that failed has left CheckingMD5 behind.
    state_ = State::Downloading;
    HttpDownload download(*this, {.url = wanted.stamp(wanted.url),
                                  .localPath = wanted.path,
                                  .timeout = WebTimeOut,
                                  .totalTimeout = LongestDownload,
                                  .needsLength = false,
                                  .progress = [&](std::int64_t received, std::int64_t total) {
                                      progress.DownLoadedSize = received;
                                      progress.TotalDownLoadSize = total;
                                  }});
    if (!download.HTTPDownloadFile2(stop)) return Attempt::Failed;
    state_ = State::CheckingMD5;
    // Measured while it still lies aside, so that only a file with the server's digest is moved
    // into place.
    const std::string digest = UpdateFiles::GetFileMD5(download.AsidePath()).value_or("");
    if (digest == wanted.ServerFileMD5) return download.MoveIntoPlace() ? Attempt::Done : Attempt::Failed;
    SetFailedDes("Different MD5(Local  " + digest + "  Server  " + wanted.ServerFileMD5 + ")");
    return Attempt::WrongFile;
}

// Called from answers and from the download thread. It logs first, as the description is moved
// away after that.
void ObbUpdateManager::Fail(std::string description) {
    Debug::LogWarning("The expansion file can't be had: ", description);
    SetFailedDes(std::move(description));
    state_ = State::Failed;
}
