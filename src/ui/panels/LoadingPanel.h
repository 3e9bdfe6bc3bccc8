#pragma once

#include "ui/panels/BaseUI.h"

namespace Utils {
class DelayTimer;
}

/// Covers the screen while something loads. Its bar creeps towards the next mark that the loading code has announced.
class LoadingPanel final : public BaseUI {
public:
    LoadingPanel() { Wants(EachFixedStep); }

    float Value() const { return _value; }
    void SetValue(float value);
    /// Not while a patch is under way.
    void UpdateProgress(float current, float next);
    /// Turning the creeping on or off starts the value afresh.
    void ShowTips(const std::string& tips, bool simulation);
    void ShowProgressBar(bool active);
    void ShowProgressRotation(bool active);
    /// Reads the tips, once the tables are there.
    void InitData();

    /// Fills the bar and closes. Delays of a second and more are shorter on better devices.
    void CloseWait(float delay);
    void ClosePanel();
    void Show();
    void Hide() { SetRender(false); }
    bool IsShow() const { return m_isShow; }
    void SetRender(bool isShow) override;

private:
    float _value = 0;
    float nextProgress = 0;
    bool m_Simulation = true;
    bool m_isShow = false;
    std::shared_ptr<Utils::DelayTimer> m_DelayClose;
};
