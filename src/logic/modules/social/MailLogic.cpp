/*
 * Mirrors the main player's mailbox from the server's messages. The first scene entry sends a
 * query, and the answer comes as ListBegin, parts and ListEnd; later messages add, mark or delete
 * single mails in the same map.
 */
#include "logic/modules/social/MailLogic.h"

#include "logic/notices/GraphicInterface.h"

namespace ClientLogic {

void MailLogic::RegisterPacketEventList() { RegisterPacketEvent(&MailLogic::MailList_OnResult); }

bool MailLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &MailLogic::MailQuery_OnRequest);
    return true;
}

void MailLogic::OnLeaveScene(int flag) {
    if (flag == 1) CleanUp();
}

// Returns null for an unknown mail or an attachment that is missing or invalid. The pointer leads
// into the stored mail, so don't keep it beyond the next change to the mailbox.
const DItem* MailLogic::GetMailItem(uint64_t mail_id, uint32_t pos) const {
    const DMailInfo* mail = m_AllMailInfo.Find(mail_id);
    const MailItemInfo* attached = mail ? mail->GetMailItemInfo(pos) : nullptr;
    return attached && attached->IsValid() ? &attached->Item : nullptr;
}

void MailLogic::MailQuery_OnRequest() { SendPacket(Request<PDMailQuery>()); }

void MailLogic::MailOperate_OnRequest(uint64_t mail_id, MAIL_OPERATE_TYPE opr_type) {
    Request<PDMailOperate> request;
    request->MailID = mail_id;
    request->OperateType = opr_type;
    SendPacket(std::move(request));
}

void MailLogic::MailList_OnResult(const PDMailList& input) {
    // Indexing creates the entry if the id is new, so a mail that is sent again overwrites the
    // first one instead of standing twice.
    const auto store = [this](const DMailInfo& mail) { m_AllMailInfo[mail.MailID].CopyFrom(mail); };
    GraphicInterface& graphics = GetGraphicInterface();
    DMailInfo* mail = m_AllMailInfo.Find(input.MailID);
    switch (input.Opt) {
    case PDMailList::NewMail:
        // Only the first mail of the message counts here, and the notice uses that mail's own id.
        if (input.MailList.IsEmpty()) return;
        store(input.MailList[0]);
        return graphics.OnMailNew(input.MailList[0].MailID);

    case PDMailList::MailRead:
        if (!mail) return;
        mail->MailFlag.Set(DMailInfo::Seen, true);
        return graphics.OnUpdateMailFlag(input.MailID);
    case PDMailList::ItemsTaken:
        if (!mail) return;
        mail->MailFlag.Set(DMailInfo::Seen, true);
        mail->MailFlag.Set(DMailInfo::Emptied, true);
        return graphics.OnUpdateMailAttachent(input.MailID);
    case PDMailList::MailDeleted:
        // A mail that is already gone causes no notice.
        if (m_AllMailInfo.Remove(input.MailID)) graphics.OnUpdateMailDelete(input.MailID);
        return;

    case PDMailList::ListBegin:
        return m_AllMailInfo.clear();
    case PDMailList::ListPart:
    case PDMailList::ListEnd:
        std::for_each(input.MailList.begin(), input.MailList.end(), store);
        // The parts are stored silently; the interface hears once, when the list is complete.
        if (input.Opt == PDMailList::ListEnd) graphics.OnMailList();
    }
}

} // namespace ClientLogic
