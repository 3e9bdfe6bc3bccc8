#pragma once

#include "logic/config/ConfigTable.h"
#include "ui/panels/BaseUI.h"

#include <memory>

namespace Utils {
class DelayTimer;
}

/// Covers the screen while something loads. Its bar creeps towards the next mark that the loading code has announced.
/// The parts of its template are "InfoText", "ProgressText", "ProgressBar", "ProgressBack", "Progress" and
/// "ProgressRotation"; it does without those that are missing.
class LoadingPanel final : public BaseUI {
public:
    LoadingPanel() { Wants(EachFixedStep); }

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
    void ClosePanel();
    void Show();
    void Hide() { SetRender(false); }
    bool IsShow() const { return m_isShow; }

    void Initialize() override;
    void SetRender(bool isShow) override;

protected:
    void OnFirstFrame() override;
    void OnFixedStep() override;

private:
    /// For the next time that it shows.
    void RandomShowTips();

    ClientLogic::TablePtr m_TipsTable;
    std::shared_ptr<Utils::DelayTimer> m_DelayClose;
    std::string m_Tips;
    float _value = 0;
    float nextProgress = 0;
    bool m_Simulation = true;
    bool m_isShow = false;
};
