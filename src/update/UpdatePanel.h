#pragma once

#include "ui/panels/BaseUI.h"

namespace engine {
class WebRequest;
}

/// What the button of the update panel does next.
enum class ClickType {
    None = 0,  // goes on with the update, or tries it again
    Type1 = 1, // checks the expansion file again
    Type2 = 2, // starts the download of the tail packs
    Type3 = 3, // opens the store
    Type4 = 4  // nothing
};

/// Compares the versions of the client with those of the server and starts the update; asks the player when something
/// stands in the way.
class UpdatePanel final : public BaseUI {
public:
    void Initialize() override;

    /// The check of the boot. A program that is too old stops here and sends the player to the store; otherwise a patch
    /// update follows, which ends at once when there is nothing new.
    void ShowUpdate();
    /// Says that the update has failed. The button tries again.
    void DownLoadFail();
    void Show();
    void Hide() { SetRender(false); }

    /// The default for an empty one.
    void SetTitle(const std::string& title);
    void SetTips(const std::string& tips);
    void SetClickType(ClickType type) { m_ClickType = type; }
    ClickType GetClickType() const { return m_ClickType; }
    void CleanClickType() { m_ClickType = ClickType::None; }

    bool ResVersionCompare = false; // the server has newer resources
    bool WaitShow = false;          // until the publisher's SDK has logged in

private:
    void OnAppVersion(engine::WebRequest* www);
    void StartUpdate();
    void OnClickYes();

    ClickType m_ClickType = ClickType::None;
    std::string m_GotoUrl; // of the store, for a newer program
};
