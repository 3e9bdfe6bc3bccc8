#pragma once

#include "logic/config/ConfigTable.h"
#include "resources/bundles/Requests.h"
#include "ui/panels/BaseUI.h"

#include <memory>

namespace Utils {
class DelayTimer;
}

/// Covers the screen while something loads. Its bar creeps towards the next mark that the loading code has announced.
/// The parts of its template are "LoadingBack", "InfoText", "ProgressText", "ProgressBar", "ProgressBack", "Progress"
/// and "ProgressRotation"; it does without those that are missing.
class LoadingPanel final : public BaseUI, public Com::Res::IResourceLoadEvent {
public:
    LoadingPanel() { Wants(EachFixedStep); }
    base::Life Life() const override { return Tracked::Life(); }

    float Value() const { return _value; }
    void SetValue(float value);
    /// Not while a patch is under way.
    void UpdateProgress(float current, float next);
    /// Turning the creeping on or off starts the value afresh.
    void ShowTips(const std::string& tips, bool simulation);
    const std::string& Tips() const { return m_Tips; }
    void ShowProgressBar(bool active);
    void ShowProgressRotation(bool active);
    /// Takes the table of tips, once it is there.
    void InitData();

    /// Fills the bar and closes. Delays of a second and more are shorter on better devices.
    void CloseWait(float delay);
    void ClearDelay();
    /// And chooses tip and background for the next time.
    void ClosePanel();
    void Show();
    void Hide() { SetRender(false); }
    bool IsShow() const { return m_isShow; }
    /// CloseWait has still to close it.
    bool IsClosing() const;

    /// Nothing happens without a template.
    void SetBackGround(const engine::Node* background);
    /// The next of those that are built into the program.
    void ChangeBackGround();

    void Initialize() override;
    /// The world is not drawn behind it.
    void SetRender(bool isShow) override;

protected:
    void OnFirstFrame() override;
    void OnFixedStep() override;

private:
    void RandomShowTips();
    void RandomBackGround();
    void ClearBgRes();
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override;

    ClientLogic::TablePtr m_TipsTable;
    std::shared_ptr<Utils::DelayTimer> m_DelayClose;
    std::string m_Tips;
    int m_bgResId = -1;  // the background that it holds, or has asked for
    int m_ranResId = -1; // the one that was chosen last
    int m_bgIndex = 0;
    float _value = 0;
    float nextProgress = 0;
    bool m_Simulation = true;
    bool m_isShow = false;
};
