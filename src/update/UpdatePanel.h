#pragma once

#include "ui/panels/BaseUI.h"

/// What the button of the update panel does next.
enum class ClickType { None = 0, Type1 = 1, Type2 = 2, Type3 = 3, Type4 = 4 };

/// Compares the versions of the client with those of the server and starts the update; asks the player when something
/// stands in the way.
class UpdatePanel final : public BaseUI {
public:
    void Initialize() override;

    /// The check of the boot. A patch update always follows; it ends at once when there is nothing new.
    void ShowUpdate();
    void DownLoadFail();
    void Show();
    void Hide() { SetRender(false); }

    void SetTitle(const std::string& title);
    void SetTips(const std::string& tips);
    void SetClickType(ClickType type) { m_ClickType = type; }
    ClickType GetClickType() const { return m_ClickType; }
    void CleanClickType() { m_ClickType = ClickType::None; }

    bool ResVersionCompare = false; // the server has newer resources
    bool WaitShow = false;          // until the publisher's SDK has logged in
    bool NeedDestoryMgr = false;    // the button ends the running session first

private:
    ClickType m_ClickType = ClickType::None;
};
