#include "update/UpdatePanel.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "engine/Widgets.h"
#include "resources/storage/AssetsPath.h"
#include "update/ConfigTexts.h"
#include "update/ResUpdateManager.h"

void UpdatePanel::Initialize() {
    BaseUI::Initialize();
    Hide();
}

void UpdatePanel::ShowUpdate() {
    ResVersionCompare =
        ServerConfig::GetIgnoreVer() ||
        AssetsPath::CompareVersion(ServerConfig::LocalResVersion.Get(), ServerConfig::ServerResVersion.Get());
    base::Deref(AppFacade::Instance().GameMgr()).ShowUpdateProgress(true, ConfigTexts::CHECKING_RESOURCE.Get(), true);
    ResUpdateManager::Instance().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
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
    if (engine::Text* text = GetText("/UpdatePanel/Panel/TitleName")) text->SetText(title);
}
void UpdatePanel::SetTips(const std::string& tips) {
    if (engine::Text* text = GetText("/UpdatePanel/Panel/ContentText")) text->SetText(tips);
}
