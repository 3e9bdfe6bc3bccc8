#pragma once

#include "logic/session/LogicBox.h"

namespace ClientLogic {

// HOW TO WRITE A MODULE
//
//     // MailLogic.h
//     class MailLogic : public ClientLogicBase {
//     public:
//         static constexpr int GetLogicType() { return 20; }
//         void RegisterPacketEventList() override;
//         bool Init() override;
//
//         void MailQuery_OnRequest();
//         void MailOperate_OnRequest(uint64_t mail_id, MAIL_OPERATE_TYPE opr_type);
//
//     private:
//         void MailList_OnResult(const PDMailList& input);
//     };
//
//     // MailLogic.cpp
//     void MailLogic::RegisterPacketEventList() { RegisterPacketEvent(&MailLogic::MailList_OnResult); }
//     bool MailLogic::Init() {
//         RegisterEvent(MainPlayerEvent::EnterSceneFirst, &MailLogic::MailQuery_OnRequest);
//         return true;
//     }
//     void MailLogic::MailList_OnResult(const PDMailList& input) {
//         …
//         GetGraphicInterface().OnMailList();
//     }
//     void MailLogic::MailOperate_OnRequest(uint64_t mail_id, MAIL_OPERATE_TYPE opr_type) {
//         Request<PDMailOperate> request;
//         request->MailID = mail_id;
//         request->OperateType = opr_type;
//         SendPacket(std::move(request));
//     }
//
// and a line in LogicModules.cpp. The handler's argument says which message it takes; where one class serves several
// ids, the id is named too: RegisterPacketEvent(&MailLogic::MailList_OnResult, 761). Messages that are only kept or
// passed on need no handler: see RegisterCopy and RegisterRelay.
//
// Slots: 0 BaseLogic, 1 ChatLogic, 2 ItemLogic, 3 CombatLogic, 4 EffectLogic, 5 MoveLogic, 6 NPCLogic, 7 RankLogic,
// 8 QuestLogic, 9 SceneLogic, 10 PropLogic, 11 TeamLogic, 12 FriendLogic, 13 CDLogic, 14 OtherLogic, 15 RuneMineLogic,
// 16 AchieveLogic, 17 DonateLogic, 18 MallLogic, 19 CarnivalLogic, 20 MailLogic, 21 GuildLogic, 22 HorseLogic. An empty
// slot does nothing.

/// Which module stands in which slot of the logic client. A test may put its own in before the client is made.
LogicBox::Factories& LogicModules();

} // namespace ClientLogic
