#pragma once

#include "base/OrderedMap.h"
#include "logic/protocol/social/MailMessages.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"

namespace ClientLogic {

/// The main player's mailbox.
class MailLogic : public ClientLogicBase, public IMailLogic {
public:
    static constexpr int GetLogicType() { return 20; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnLeaveScene(int flag) override;
    void CleanUp() { m_AllMailInfo.clear(); }

    /// By mail id, in the order of their arrival. A mail stays in its place until the server takes it away.
    const base::OrderedMap<uint64_t, DMailInfo>& AllMailInfo() const { return m_AllMailInfo; }
    const DItem* GetMailItem(uint64_t mail_id, uint32_t pos) const override;

    void MailQuery_OnRequest();
    /// The mail changes when the answer comes.
    void MailOperate_OnRequest(uint64_t mail_id, MAIL_OPERATE_TYPE opr_type);

private:
    void MailList_OnResult(const PDMailList& input);

    base::OrderedMap<uint64_t, DMailInfo> m_AllMailInfo;
};

} // namespace ClientLogic
