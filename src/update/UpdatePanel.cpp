#include "update/UpdatePanel.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "base/Text.h"
#include "engine/canvas/Widgets.h"
#include "engine/device/Web.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"
#include "update/ResUpdateManager.h"

using ClientLogic::Debug;
using Com::Res::Loader;

namespace {
GameManager& Game() { return base::Deref(AppFacade::Instance().GameMgr(), "GameManager"); }
} // namespace

void UpdatePanel::Initialize() {
    BaseUI::Initialize();
    if (engine::Button* yes = GetButton("/UpdatePanel/Panel/Btn/UpdateBtn"))
        yes->onClick.Add({this, &UpdatePanel::OnClickYes});
    Hide();
}

void UpdatePanel::ShowUpdate() {
    SetTitle(ConfigTexts::UPDATE_TITLE.Get());
    ResVersionCompare =
        ServerConfig::GetIgnoreVer() ||
        AssetsPath::CompareVersion(ServerConfig::LocalResVersion.Get(), ServerConfig::ServerResVersion.Get());
    const std::string url = ServerConfig::MAIN_URL.Get() +
                            "?p=I&c=Server&a=getGroupVersion&gi=" + GameConfig::PLATFORM_ID.Get() + "&pi=Android";
    const auto answer = [this](const base::Variant&, engine::WebRequest* www) { OnAppVersion(www); };
    Loader::Instance()->StartLoad(url, Loader::CallBack::Guarded(this, answer));
}

void UpdatePanel::OnAppVersion(engine::WebRequest* www) {
    const std::vector<std::string> fields = base::Split(www && www->Error().empty() ? www->Bytes() : "", "|");
    if (fields.size() > 2) {
        const std::string version(base::Trim(fields[0])), store(base::Trim(fields[1]));
        const std::string local = ServerConfig::LocalAppVersion.Get();
        if (!store.empty() && AssetsPath::CompareVersion(local, version)) {
            Debug::LogFormat("Local app version:{0},Need update version:{1}", local, version);
            m_GotoUrl = store;
            m_ClickType = ClickType::Type3;
            ResVersionCompare = false; // this program takes no update any more
            SetTitle({});
            SetTips(fields[2]);
            return Show();
        }
    }
    StartUpdate();
}

void UpdatePanel::StartUpdate() {
    Debug::LogFormat("LocalResVersion: {0} ServerResVersion: {1}", ServerConfig::LocalResVersion.Get(),
                     ServerConfig::ServerResVersion.Get());
    Game().ShowUpdateProgress(true, ConfigTexts::CHECKING_RESOURCE.Get(), true);
    ResUpdateManager::Instance().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
}

void UpdatePanel::OnClickYes() {
    Debug::Log("UpdatePanel Button Click Type:", static_cast<int>(m_ClickType));
    if (engine::Application::Get().reachability == engine::Reachability::None) return;
    switch (m_ClickType) {
    case ClickType::Type1:
        Game().CheckObb();
        [[fallthrough]];
    case ClickType::Type2: // there are no tail packs to be had yet
        CleanClickType();
        return Hide();
    case ClickType::Type3:
        if (m_GotoUrl.starts_with("http://") || m_GotoUrl.starts_with("https://"))
            engine::Application::Get().OpenAddress(m_GotoUrl);
        break;
    case ClickType::Type4:
        return;
    case ClickType::None:
        break;
    }
    const ResUpdateManager& update = ResUpdateManager::Instance();
    if (!ResVersionCompare && !update.DownLoadFailed && !update.IsNetWorkDownOverTime) return;
    Hide();
    StartUpdate();
}

void UpdatePanel::DownLoadFail() {
    Show();
    SetTitle(ConfigTexts::TITLE.Get());
    const bool isWeb = ResUpdateManager::Instance().WWWDownloadfail;
    SetTips((isWeb ? ConfigTexts::WWW_DOWNLOAD_FAILD : ConfigTexts::DOWNLOAD_FAILD_NETWORK_DOWN).Get());
}

void UpdatePanel::Show() {
    WaitShow = false;
    SetRender(true);
}

void UpdatePanel::SetTitle(const std::string& title) {
    if (engine::Text* text = GetText("/UpdatePanel/Panel/TitleName"))
        text->SetText(title.empty() ? ConfigTexts::TIPS_INFO.Get() : title);
}
void UpdatePanel::SetTips(const std::string& tips) {
    if (engine::Text* text = GetText("/UpdatePanel/Panel/ContentText")) text->SetText(tips);
}
