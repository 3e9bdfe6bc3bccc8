/*
 * Asks for the rune mine when the player first enters a scene, keeps the answer, and lends its box
 * to ItemLogic.
 */
#include "logic/modules/items/RuneMineLogic.h"

#include "logic/modules/items/ItemLogic.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void RuneMineLogic::RegisterPacketEventList() { RegisterPacketEvent(&RuneMineLogic::GetRuneMineBox_OnResult); }

bool RuneMineLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &RuneMineLogic::OnEnterSceneFirst);
    return true;
}

void RuneMineLogic::OnEnterSceneFirst() { RuneMineOpt_OnRequest(1, 0); }

void RuneMineLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

void RuneMineLogic::CleanUp() {
    ProfitType = INVALID_ID;
    MinerList.CleanUp();
}

void RuneMineLogic::RuneMineOpt_OnRequest(uint8_t opt_type, int32_t opt_arg) {
    // Operations outside 1 to 4 are dropped without a word to the caller.
    if (opt_type < 1 || opt_type > 4) return;
    Request<PDRuneMineOpt> request;
    request->BoxType = opt_type;
    request->OptArg = opt_arg;
    SendPacket(std::move(request));
}

void RuneMineLogic::GetRuneMineBox_OnResult(const PDGetRuneMineBoxResult& input) {
    ProfitType = input.RuneMineBox.ProfitType;
    MinerList.CopyFrom(input.RuneMineBox.MinerList);
    m_MineBox.CopyFrom(input.RuneMineBox.MineBox);
    // ItemLogic gets a pointer to the member, not a copy, so this object must stay in place while
    // the box is in use. The box is filled first, so it is never handed over with old contents.
    GetLogic<ItemLogic>().SetItemBox(ItemBoxType::RuneMine, &m_MineBox);
}

} // namespace ClientLogic
