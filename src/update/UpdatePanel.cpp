/*
 * Leads the player from the version check to the update, with one panel and one button for several
 * questions. ShowUpdate clears the old state and asks the server for the program's version; the
 * answer either ends at the store question or goes on to the comparison of the resource versions,
 * which starts the patch update or asks first. What the button does depends on m_ClickType, so a
 * question that needs its own action sets the type. The tail packs take a path of their own, from
 * OfferTailPack over the button to StartTailUpdate.
 */
#include "update/UpdatePanel.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "base/Text.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "engine/canvas/Widgets.h"
#include "engine/device/Web.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "platform/PelwinSdk.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/navigation/RouteManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "update/ObbUpdateManager.h"
#include "update/ResUpdateManager.h"

using namespace ConfigTexts;
using ClientLogic::Debug;
using Com::Res::Loader;

namespace {

constexpr const char* TitleInfo = "/UpdatePanel/Panel/TitleName";
constexpr const char* UpdateInfo = "/UpdatePanel/Panel/ContentText";
constexpr const char* YesBtn = "/UpdatePanel/Panel/Btn/UpdateBtn";
constexpr const char* NoBtn = "/UpdatePanel/Panel/Btn/QuitBtn";
constexpr const char* YesTxt = "/UpdatePanel/Panel/Btn/UpdateBtn/Text";
constexpr const char* NoTxt = "/UpdatePanel/Panel/Btn/QuitBtn/Text";

// The local z of the panel. SetRender puts a shown panel at ShownDepth, and Show moves it on to
// FrontDepth, so Show has to set its depth after SetRender.
constexpr float ShownDepth = 0, FrontDepth = -500, HiddenDepth = -30000;

GameManager& Game() { return base::Deref(AppFacade::Instance().GameMgr(), "GameManager"); }
ResUpdateManager& Patch() { return ResUpdateManager::Instance(); }

// When versions are to be ignored, an update is due whatever they are. Otherwise CompareVersion
// gets the local version first and the server's second, and true means that an update is needed.
bool IsResourceUpdateDue() {
    return ServerConfig::GetIgnoreVer() ||
           AssetsPath::CompareVersion(ServerConfig::LocalResVersion.Get(), ServerConfig::ServerResVersion.Get());
}

bool IsPlaying() { return Client::StageManager::Instance().GetStageWorld() != nullptr; }

} // namespace

void UpdatePanel::Initialize() {
    BaseUI::Initialize();
    if (engine::Button* yes = GetButton(YesBtn)) yes->onClick.Add({this, &UpdatePanel::OnClickYes});
    Hide();
}

void UpdatePanel::SetRender(bool isShow) {
    // A repeated call changes nothing, so the No button follows m_IsShowNoBtn only when the panel
    // appears or disappears. ShowNoBtn therefore has to be called before Show.
    if (isRender == isShow) return;
    Debug::LogFormat("isShow:{0}", isShow);
    SetActive(GetGameObject(NoBtn), m_IsShowNoBtn);
    BaseUI::SetRender(isShow);
    SetDepth(isShow ? ShownDepth : HiddenDepth);
}

void UpdatePanel::Show() {
    WaitShow = false;
    SetRender(true);
    SetDepth(FrontDepth);
}

void UpdatePanel::SetDepth(float depth) { GetNode()->SetLocalPosition({0, 0, depth}); }

void UpdatePanel::SetTitle(const std::string& title, const std::string& yesTxt, const std::string& noTxt) {
    const auto set = [this](const char* path, const std::string& words, const ConfigText& fallback) {
        if (engine::Text* text = GetText(path)) text->SetText(words.empty() ? fallback.Get() : words);
    };
    set(TitleInfo, title, TIPS_INFO);
    set(YesTxt, yesTxt, SURE);
    set(NoTxt, noTxt, CANCLE);
}

void UpdatePanel::SetTips(const std::string& tips, bool append) {
    if (engine::Text* text = GetText(UpdateInfo)) text->SetText(append ? text->GetText() + "\n" + tips : tips);
}

void UpdatePanel::ShowUpdate() {
    // What an earlier check wanted to ask is out of date.
    WaitShow = NeedDestoryMgr = AlreadyStartTailUpdate = false;
    CleanClickType();
    Hide();
    SetTitle(UPDATE_TITLE.Get());
    CheckVersionUpdate(false);
}

void UpdatePanel::CheckVersionUpdate(bool isRuning) {
    m_IsRuning = isRuning;
    ResVersionCompare = IsResourceUpdateDue(); // the boot reports it before the server has answered
    const std::string url = ServerConfig::MAIN_URL.Get() +
                            "?p=I&c=Server&a=getGroupVersion&gi=" + engine::Web::Escape(GameConfig::PLATFORM_ID.Get()) +
                            "&pi=Android";
    UpdateFiles::Ask(url, {this, &UpdatePanel::JundgeNeedUpdateClient});
}

// Expects three fields, the version, the store's address and a text for the player, divided by
// "|". An empty answer, one with fewer fields, or one without a version or an address goes on to
// the resource check, so a server that gives no usable answer doesn't hold up the start.
void UpdatePanel::JundgeNeedUpdateClient(const UpdateFiles::Answer& answer) {
    const std::vector<std::string> fields = base::Split(answer.text, "|");
    if (fields.size() <= 2) return DoCheckVersionUpdate();
    const std::string version(base::Trim(fields[0])), store(base::Trim(fields[1]));
    if (version.empty() || store.empty()) return DoCheckVersionUpdate();
    const std::string local = ServerConfig::LocalAppVersion.Get();
    Debug::LogFormat("Local app version:{0},Need update version:{1}", local, version);
    if (!AssetsPath::CompareVersion(local, version)) return DoCheckVersionUpdate();

    m_GotoUrl = store;
    m_ClickType = ClickType::Type3;
    ResVersionCompare = false; // this program takes no update any more
    SetTitle();
    SetTips(fields[2]);
    Show();
}

void UpdatePanel::DoCheckVersionUpdate() {
    const std::string local = ServerConfig::LocalResVersion.Get(), server = ServerConfig::ServerResVersion.Get();
    Debug::LogFormat("LocalResVersion: {0} ServerResVersion: {1}", local, server);
    if (ServerConfig::GetIgnoreVer()) Debug::LogWarning("ignore version！");
    ResVersionCompare = IsResourceUpdateDue();
    const bool isReturn = Patch().GameReturnCheckUpdate; // until the next start, as he may return again meanwhile
    if (ResVersionCompare) {
        if (local.empty() || server.empty())
            SetTips("", true);
        else
            SetTips(NOW_VERSION.Get() + " Res v" + local + NEWEST_VERSION.Get() + " Res v" + server);
        SetTitle();
        // The notes arrive later and are appended below the versions set above.
        ShowVersionInfo(server);
        if (isReturn) return OnReturnWithUpdate();
    }
    // There is nothing to do. A download of tail packs would have to end, and who plays again already would stand
    // still.
    const bool isBusy = Patch().IsTailUpdateRunning() || Game().StartTailUpdateByHand || IsPlaying();
    // With isReturn set, this is reached only when no update is due, because the branch above has
    // returned otherwise.
    if (isReturn && isBusy) return;
    if (!m_IsRuning) StartUpdate();
}

// Handles an update that is found when the player returns. A forced restart ends the session and
// updates without asking. Otherwise he is asked now, or WaitShow marks that the question is still
// to be shown.
void UpdatePanel::OnReturnWithUpdate() {
    CleanClickType();
    if (Game().GameMgr_isForceRestart) {
        Game().DestoryMgr();
        return StartUpdate();
    }
    // Set before both ways below, since they lead to the same question: whenever it is answered,
    // OnClickYes ends the session before it starts the update.
    NeedDestoryMgr = true;
    // The SDK may have let him in already. Once he plays, he hears of it when he comes back.
    if (Game().GameMgr_isShowUpdatePanel || (!IsPlaying() && PelwinSdk::Instance().IsLoginSuccess())) return Show();
    WaitShow = true;
    Debug::Log("NeedUpdatePatch....");
}

void UpdatePanel::ShowVersionInfo(const std::string& version) {
    const std::string url = AssetsPath::UpdateVerInfoUrl() + engine::Web::Escape(base::Trim(version));
    Debug::Log(url);
    const auto onNotes = [this](const base::Variant&, engine::WebRequest* www) {
        if (Patch().DownLoadFailed && isRender) return; // the panel has something else to say by now
        SetTitle();
        // A failed request and an empty file are treated alike: the player then reads the general
        // words about a new version.
        const bool hasNotes = www && www->Error().empty() && !www->Bytes().empty();
        SetTips(hasNotes ? www->Bytes() : HAVE_NEW_VERSION.Get(), true);
    };
    Loader::Instance()->StartLoad(url, Loader::CallBack::Guarded(this, onNotes));
}

void UpdatePanel::StartUpdate() {
    Game().ShowUpdateProgress(true, CHECKING_RESOURCE.Get(), true);
    PanelManager::ShowProgressIfAny(0, 1);
    // Handed over before the start, so that the manager works with the result of this check and
    // not with that of an earlier one.
    Patch().ResVersionCompare = ResVersionCompare;
    Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
}

void UpdatePanel::CheckVersion() { PelwinSdk::Instance().DoHotfixCheck(); }

// Leaves m_ClickType as it is. With None, Patch().DownLoadFailed lets OnClickYes start the update
// again even if ResVersionCompare is false.
void UpdatePanel::DownLoadFail() {
    ShowNoBtn(false);
    Show();
    SetTitle(TITLE.Get());
    SetTips((Patch().WWWDownloadfail ? WWW_DOWNLOAD_FAILD : DOWNLOAD_FAILD_NETWORK_DOWN).Get());
}

// True tells the caller that tail packs may still come, false that the game can go on without
// them. It can be called repeatedly: a question that is still on the screen isn't asked again, and
// a download that was started by hand just keeps the answer true.
bool UpdatePanel::OfferTailPack() {
    const ResUpdateManager& patch = Patch();
    // An update comes first: his answer would break it off, and nobody would start the game.
    const GameManager* game = AppFacade::Instance().GameMgr();
    if (game && game->startUpdate && !game->StartTailUpdateByHand) return true;
    if (AlreadyStartTailUpdate && patch.IsStartedByHand) return true; // he waits for it, too
    const bool isRunning = patch.IsTailUpdateRunning();
    if (!isRunning && !patch.IsTailUpdateOpen()) return false;
    // His download has failed, and he reads that he can try it again: meanwhile the game goes on.
    if (isRender && m_ClickType == ClickType::Type2) return !AlreadyStartTailUpdate;
    if (!isRunning && AlreadyStartTailUpdate && !patch.DownLoadFailed) return false; // it was refused
    // He is asked afresh from here on. If the mark of his earlier click stayed, the next call
    // would take the new question for a failed download and return false.
    AlreadyStartTailUpdate = false;
    SetTitle();
    SetTips(NEED_UPDATE_TAIL.Get());
    SetClickType(ClickType::Type2);
    ShowNoBtn(false);
    Show();
    return true;
}

// The panel is shared, so only the question about the tail packs is taken back. A store question
// or a failed update stays on the screen.
void UpdatePanel::WithdrawTailPack() {
    if (m_ClickType != ClickType::Type2) return;
    CleanClickType();
    Hide();
}

void UpdatePanel::StartTailUpdate() {
    ResUpdateManager& patch = Patch();
    AlreadyStartTailUpdate = true;
    patch.DownLoadFailed = false; // of an earlier round
    // A download that runs already is taken over as it is. Otherwise the manager may refuse to
    // start one, which shows only in the second look at IsTailUpdateRunning.
    if (!patch.IsTailUpdateRunning()) patch.StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), false);
    if (!patch.IsTailUpdateRunning()) return; // refused, so there is nothing to wait for
    patch.IsStartedByHand = Game().StartTailUpdateByHand = true;
    patch.WaitDownLoad = false;

    if (LoadingPanel* loading = PanelManager::LoadingIfAny()) {
        if (!loading->IsShow() || loading->IsClosing()) Game().AutoCloseLoading = true;
        loading->SetValue(0);
    }
    Game().ShowUpdateProgress(true, WAIT_DOWNLOAD_TAIL_RESOURCE.Get(), true);
    if (const auto& player = Client::CharacterManager::Instance().GetMainPlayer()) {
        player->MoveLogic().Halt();
        // The end of the move has to go out before sending is switched off in the next line.
        player->SendMoveEnd();
        player->CanSendMove(false);
    }
    if (Client::StageWorld* world = Client::StageManager::Instance().GetStageWorld())
        world->GetRouteManager().StopFindPath(true);
    if (MediaManager* media = Man::Media()) media->Mute(true);
    TimeController::Instance().CoverGame(true); // he can't defend himself behind the bar
}

void UpdatePanel::OnClickYes() {
    Debug::Log("UpdatePanel Button Click Type:", static_cast<int>(m_ClickType));
    // Without a network the click does nothing, and the question stays for another try.
    if (engine::Application::Get().reachability == engine::Reachability::None) return;
    switch (m_ClickType) {
    case ClickType::Type1:
    case ClickType::Type2:
        // The question is closed even if the download was refused. AlreadyStartTailUpdate stays
        // set then, and by it OfferTailPack knows that it shouldn't ask again.
        m_ClickType == ClickType::Type1 ? Game().CheckObb() : StartTailUpdate();
        CleanClickType();
        return Hide();
    // Goes on with the steps after the switch. As JundgeNeedUpdateClient has cleared
    // ResVersionCompare, the check of the boot returns there before Hide, and the player can open
    // the store once more.
    case ClickType::Type3:
        // The address comes from the server's answer and is opened only if ServerConfig accepts it
        // as one of a store.
        if (ServerConfig::IsStoreAddress(m_GotoUrl)) engine::Application::Get().OpenAddress(m_GotoUrl);
        break;
    case ClickType::Type4:
        return;
    default:
        break;
    }
    // The exchange clears the mark, so further clicks don't end the session a second time.
    if (std::exchange(NeedDestoryMgr, false)) Game().DestoryMgr();
    if (m_IsRuning) return CheckVersion();
    // The list of the patches can fail when the versions are the same, too.
    if (!ResVersionCompare && (!Patch().DownLoadFailed || m_ClickType == ClickType::Type3)) return;
    Hide();
    StartUpdate();
}

void UpdatePanel::OnDestroyed() {
    Debug::Log("ResUpdateManager OnDestroy");
    ObbUpdateManager::Instance().DownLoadComplete();
    Patch().OnDestroy();
    BaseUI::OnDestroyed();
}

// Uses no member of the panel, so it works without one. Unlike OnDestroyed it leaves out the base
// class, as no panel is taken down here.
void UpdatePanel::OnApplicationQuit() {
    Debug::Log("ResUpdateManager OnApplicationQuit");
    ObbUpdateManager::Instance().DownLoadComplete();
    Patch().OnApplicationQuit();
}
