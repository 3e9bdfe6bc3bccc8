#pragma once

#include "logic/records/activities/AchieveRecords.h"
#include "logic/session/ClientLogicBase.h"

namespace ClientLogic {

/// The main player's achievements and titles.
class AchieveLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 16; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnLeaveScene(int flag) override;
    /// The titles only: the achievements stay until the next ones come.
    void CleanUp();

    const PlayerDBAchieveBox& GetAchieveBox() const { return m_AchieveBox; }
    const DPlayerTitleBox& GetTitleBox() const { return m_TitleBox; }

    void GetAchieve_OnRequest();
    /// Claims the reward.
    void SubmitAchieve_OnRequest(uint16_t achieve_id);
    void SetNowAchieveTitle_OnRequest(int32_t title_id);
    // The server gives and improves titles by itself, and tells of it. There is nothing to ask for.
    void AchieveTitleListQuery_OnRequest() {}
    void AddNewAchieveTitle_OnRequest(int32_t /*title_id*/) {}
    void UpgradeAchieveTitle_OnRequest(int32_t /*title_id*/) {}

private:
    void OnEnterSceneFirst();
    void TitleUpdate_OnResult(const PDTitleUpdate& input);
    void AchieveUpdate_OnResult(const PDAchieveUpdate& input);

    DPlayerTitleBox m_TitleBox;
    PlayerDBAchieveBox m_AchieveBox;
};

} // namespace ClientLogic
