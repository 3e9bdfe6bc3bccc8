#pragma once

#include "presentation/stages/StageBase.h"

namespace Client {

/// Waits until somebody has seen the logo.
class StageLogo final : public StageBase {
public:
    STAGE_DEFINE GetStageType() const override { return STAGE_LOGO; }
    void CleanUp() override { m_FinishStage = false; }
    void OnOpen() override;
    void OnClose() override { CleanUp(); }
    void HeartBeat(std::uint32_t tick) override;

    bool IsFinishStage() const { return m_FinishStage; }
    void SetFinishStage(bool finish) { m_FinishStage = finish; }

private:
    bool m_FinishStage = false;
};

/// The scripts show their login screens.
class StageLogin final : public StageCommon {
public:
    STAGE_DEFINE GetStageType() const override { return STAGE_LOGIN; }
    void OnOpen() override;
    /// The map stays when the stage ends.
    void ChangeMap(int map_id) { ShowMap(map_id); }
};

/// The scripts show the characters of the account.
class StageChar final : public StageCommon {
public:
    STAGE_DEFINE GetStageType() const override { return STAGE_CHAR; }
    void OnOpen() override;
    void OnClose() override;
    void ChangeMap(int map_id) { ShowMap(map_id); }
    void CloseMap();
};

} // namespace Client
