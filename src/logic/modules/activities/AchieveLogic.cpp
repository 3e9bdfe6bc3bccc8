/*
 * Keeps the main player's copy of achievements and titles in step with the server. The first scene
 * entry asks for both lists; whole answers replace a box, and later updates change a single entry.
 * The request methods only send, so a box changes when the server's message arrives, and the
 * interface is told after the change.
 */
#include "logic/modules/activities/AchieveLogic.h"

#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/activities/AchieveMessages.h"

namespace ClientLogic {

void AchieveLogic::RegisterPacketEventList() {
    RegisterCopy(&PDTitleResult::AchieveTitle, m_TitleBox, &GraphicInterface::OnAchieveTitleResult);
    RegisterPacketEvent(&AchieveLogic::TitleUpdate_OnResult);
    RegisterCopy(&PDGetAchieveResult::AchieveBox, m_AchieveBox, &GraphicInterface::OnGetAchieveResult);
    RegisterPacketEvent(&AchieveLogic::AchieveUpdate_OnResult);
}

bool AchieveLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &AchieveLogic::OnEnterSceneFirst);
    return true;
}

void AchieveLogic::OnEnterSceneFirst() {
    SendPacket(Request<PDAchieveTitleQuery>());
    GetAchieve_OnRequest();
}

void AchieveLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

void AchieveLogic::CleanUp() { m_TitleBox.CleanUp(); }

void AchieveLogic::GetAchieve_OnRequest() { SendPacket(Request<PDGetAchieve>()); }

void AchieveLogic::SubmitAchieve_OnRequest(uint16_t achieve_id) {
    // INVALID_ID names no achievement, so nothing is sent for it.
    if (achieve_id == INVALID_ID) return;
    Request<PDAchieveSubmit> request;
    request->AchieveID = achieve_id;
    SendPacket(std::move(request));
}

void AchieveLogic::SetNowAchieveTitle_OnRequest(int32_t title_id) {
    Request<PDAchieveTitleSet> request;
    request->AchieveTitleID = title_id;
    SendPacket(std::move(request));
}

// An update type other than 0, 1 or 2 leaves the box alone but still reaches the interface.
void AchieveLogic::TitleUpdate_OnResult(const PDTitleUpdate& input) {
    switch (input.UpdateType) {
    case 0:
        m_TitleBox.InsertTitle(input.TitleID, input.UpdateTime);
        break;
    case 1:
        m_TitleBox.RemoveTitle(input.TitleID);
        // The title in use must not outlive its entry, or NowTitleID would name a title the box no
        // longer holds.
        if (m_TitleBox.NowTitleID == input.TitleID) m_TitleBox.NowTitleID = INVALID_ID;
        break;
    case 2:
        m_TitleBox.NowTitleID = input.TitleID;
        break;
    }
    GetGraphicInterface().OnAchieveTitleUpdate(input.UpdateType, input.TitleID, input.UpdateTime);
}

void AchieveLogic::AchieveUpdate_OnResult(const PDAchieveUpdate& input) {
    // The index comes from the message, so it is checked against the capacity before it selects an
    // entry.
    if (input.Index >= m_AchieveBox.AchieveList.GetMaxNum()) return;
    m_AchieveBox.AchieveList[input.Index].CopyFrom(input.Info);
    GetGraphicInterface().OnAchieveUpdate(input);
}

} // namespace ClientLogic
