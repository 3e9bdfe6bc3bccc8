/*
 * Gives scripts a reading view of the mails MailLogic holds, and passes their requests back to it.
 * A script gets the ids from GetMailList, then hands one to GetOneMail with a table of its own to
 * be filled. No mail is kept here: each call looks in MailLogic again, so an id from the list may
 * find nothing later.
 */
#include "api/social/SocialFacades.h"
#include "logic/modules/social/MailLogic.h"

// The mailbox. Events and the list name a mail by its id as a decimal text; requests take the id itself.

namespace LuaInterfaces::Facade {

namespace {

MailLogic& Mails() { return LogicModule<MailLogic>(); }

void GetMailList(LuaFunction lua_func) {
    std::vector<uint64_t> ids; // the function may end the session, and the mails with it
    for (const auto& [id, mail] : Mails().AllMailInfo()) ids.push_back(id);
    for (const uint64_t id : ids) lua_func.Call(std::to_string(id));
}

void MailItemInfo2Lua(const MailItemInfo& attachment, LuaTable& table) {
    table.Push("ItemGUID", attachment.Item.ItemGUID);
    table.Push("ItemID", attachment.Item.ItemID);
    table.Push("StackCount", attachment.Item.StackCount);
}

// The same id goes out twice: MailID as text, to compare with the list, and RealMailID as the
// number that requests take.
void DMailInfo2Lua(const DMailInfo& mail, LuaTable& table) {
    table.Push("MailID", std::to_string(mail.MailID));
    table.Push("RealMailID", mail.MailID);
    table.Push("SenderID", mail.SenderID);
    table.Push("SenderName", mail.SenderName.GetString());
    table.Push("ReceiverID", mail.ReceiverID);
    table.Push("MailType", mail.MailType);
    table.Push("SendTime", mail.SendTime);
    table.Push("ValidTime", mail.ValidTime);
    table.Push("TemplateID", mail.TemplateID);
    LuaTable flags = table.AddTable("MailFlag");
    // Emptied itself is included, and the keys start at 0, so a script that walks this table with
    // ipairs would miss the first flag.
    for (int flag = 0; flag <= DMailInfo::Emptied; ++flag) flags.Push(flag, mail.MailFlag[flag]);
    table.Push("Title", mail.GetTitle());
    table.Push("MailMsg", mail.GetMailMsg());
    table.Push("MoneyType", mail.MoneyType[0]);
    table.Push("Money", mail.MoneyValue[0]);
    table.Push("MoneyType2", mail.MoneyType[1]);
    table.Push("Money2", mail.MoneyValue[1]);
    table.Push("Exp", static_cast<int32_t>(mail.Exp));
    LuaTable attachments = table.AddTable("MailItemList");
    // The lambda is mutable because it carries the counter from one attachment to the next: the
    // first gets Index 0, the third 2.
    PushTables(attachments, mail.MailItemList, [index = 0](const MailItemInfo& attachment, LuaTable& entry) mutable {
        MailItemInfo2Lua(attachment, entry);
        entry.Push("Index", index++);
    });
}

} // namespace

void BindMailInterface(script::State& state) {
    state.GetModule("LuaInterfaces.MailInterface")
        .Function("GetMailList", &GetMailList)
        .Function("GetOneMail",
                  [](uint64_t mailID, LuaTable& table) {
                      // An unknown id leaves the table as it was, so a missing MailID tells the
                      // script that there is no such mail.
                      if (const DMailInfo* mail = Mails().AllMailInfo().Find(mailID)) DMailInfo2Lua(*mail, table);
                  })
        .Function("DMailInfo2Lua", &DMailInfo2Lua)
        .Function("MailItemInfo2Lua", &MailItemInfo2Lua)
        .Function("RequestMailOperate", [](uint64_t mail_id, MAIL_OPERATE_TYPE opr_type) {
            Mails().MailOperate_OnRequest(mail_id, opr_type);
        });
}

} // namespace LuaInterfaces::Facade
