#pragma once

#include "ui/panels/BaseUI.h"

namespace UpdateFiles {
struct Answer;
}

/// What the button of the update panel does next.
enum class ClickType {
    None = 0,  // goes on with the update, or tries it again
    Type1 = 1, // checks the expansion file again
    Type2 = 2, // starts the download of the tail packs
    Type3 = 3, // opens the store, then like None
    Type4 = 4, // nothing
    Type5,     // this one and the others like None
    Type6,
    Type7,
    Type8,
    Type9,
    Type10
};

/// Compares the versions of the client with those of the server and starts the update; asks the player when something
/// stands in the way. It does without the parts that its template lacks.
class UpdatePanel final : public BaseUI {
public:
    void Initialize() override;
    void SetRender(bool isShow) override;

    /// The check of the boot. A program that is too old stops here and sends the player to the store; otherwise a patch
    /// update follows, which ends at once when there is nothing new.
    void ShowUpdate();
    /// Checks the program's version as the boot does; while the game runs it starts no update.
    void CheckVersionUpdate(bool isRuning);
    /// Leaves the check to the publisher's SDK.
    void CheckVersion();
    void CheckUpdateTailPack(int /*questId*/) {}
    /// Says that the update has failed. The button tries again.
    void DownLoadFail();
    /// Whether the tail packs may still come. Asks the player, unless that was done: the button fetches them.
    bool OfferTailPack();
    /// There is nothing left to fetch.
    void WithdrawTailPack();

    /// Ends the downloads and keeps what has arrived. The game manager calls it: a hidden panel hears nothing.
    static void OnApplicationQuit();

    void Show();
    void Hide() { SetRender(false); }
    /// The defaults for empty ones.
    void SetTitle(const std::string& title = {}, const std::string& yesTxt = {}, const std::string& noTxt = {});
    /// Appended ones go on a line of their own.
    void SetTips(const std::string& tips, bool append = false);
    void ShowNoBtn(bool isShow) { m_IsShowNoBtn = isShow; }
    void SetClickType(ClickType type) { m_ClickType = type; }
    ClickType GetClickType() const { return m_ClickType; }
    void CleanClickType() { m_ClickType = ClickType::None; }

    bool ResVersionCompare = false; // the server has newer resources, or wants them compared anyway
    bool WaitShow = false;          // until the publisher's SDK has logged in
    bool NeedDestoryMgr = false;    // the button ends the session first
    bool AlreadyStartTailUpdate = false;

private:
    void OnDestroyed() override;

    void JundgeNeedUpdateClient(const UpdateFiles::Answer& answer);
    void DoCheckVersionUpdate();
    void OnReturnWithUpdate();
    void ShowVersionInfo(const std::string& version);
    void StartUpdate();
    void StartTailUpdate();
    void OnClickYes();
    void SetDepth(float depth);

    ClickType m_ClickType = ClickType::None;
    bool m_IsShowNoBtn = false;
    bool m_IsRuning = false;
    std::string m_GotoUrl; // of the store, for a newer program
};
