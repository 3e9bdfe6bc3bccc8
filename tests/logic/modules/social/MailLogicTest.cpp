/*
 * Sends mail lists to the module and checks the notifications, the stored mails and the request
 * that goes out. The Opt byte of a message decides what happens: it adds, marks or deletes one
 * mail, or delivers a part of the whole list. The last test reaches attachments through ItemLogic,
 * which finds them by mail and index.
 */
#include "logic/modules/social/MailLogic.h"

#include "logic/modules/items/ItemLogic.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

struct MailLogicTest : testing::Test {
    LogicSession session;
    MailLogic& mails = session.Get<MailLogic>();

    MailLogicTest() { session.EnterScene(); }

    static DMailInfo Mail(uint64_t mail_id, const char* title = "") {
        DMailInfo mail;
        mail.MailID = mail_id;
        mail.Title.SetString(title);
        return mail;
    }
    std::string Tell(uint8_t opt, uint64_t mail_id, std::initializer_list<DMailInfo> list = {}) {
        PDMailList message;
        message.Opt = opt;
        message.MailID = mail_id;
        for (const DMailInfo& mail : list) message.MailList.Update(message.MailList.GetSize(), mail);
        return session.Tell(message);
    }
    std::string Titles() const {
        std::string text;
        // Walks the mails in stored order, so the result shows arrival order as well as content.
        for (const auto& [id, mail] : mails.AllMailInfo()) text += std::to_string(id) + mail.GetTitle() + " ";
        return text;
    }
};

TEST_F(MailLogicTest, TheListComesInParts) {
    session.Player().GetEventBox().DoEvent(MainPlayerEvent::EnterSceneFirst);
    EXPECT_NE((" " + session.Sent() + " ").find(" 760 "), std::string::npos);

    // Mail 9 must vanish when opt 10 starts a new list. Opt 11 adds to it, and opt 12 adds the
    // last part and notifies; 3, 1, 2 stay unsorted.
    Tell(1, INVALID_ID, {Mail(9)});
    EXPECT_EQ(Tell(10, INVALID_ID), "");
    EXPECT_EQ(Tell(11, INVALID_ID, {Mail(3, "c"), Mail(1, "a")}), "");
    EXPECT_EQ(Tell(12, INVALID_ID, {Mail(2, "b")}), "OnMailList()");
    EXPECT_EQ(Titles(), "3c 1a 2b ");
    session.Client().Stop();
    EXPECT_EQ(Titles(), "");
}

TEST_F(MailLogicTest, MailsAreReadEmptiedAndDeleted) {
    // One mail is taken from such a message: 8 is never stored, so the options tried on it below
    // stay silent.
    EXPECT_EQ(Tell(1, INVALID_ID, {Mail(7, "a"), Mail(8)}), "OnMailNew(7)");
    // The pointer has to stay good when 7 arrives again, because the entry is overwritten in
    // place.
    const DMailInfo* mail = mails.AllMailInfo().Find(7u);
    EXPECT_EQ(Tell(1, INVALID_ID, {Mail(7, "<b>{0}")}), "OnMailNew(7)");
    EXPECT_EQ(mail->GetTitle(), "<b>{0}");
    EXPECT_EQ(Tell(1, INVALID_ID), "");

    EXPECT_EQ(Tell(2, 7), "OnUpdateMailFlag(7)");
    EXPECT_EQ(Written(mail->MailFlag), "01");
    EXPECT_EQ(Tell(3, 7), "OnUpdateMailAttachent(7)");
    // Opt 3 adds bit 08 to the 01 set by opt 2, giving 09.
    EXPECT_EQ(Written(mail->MailFlag), "09");
    for (const uint8_t opt : {0, 2, 3, 4, 5, 13}) EXPECT_EQ(Tell(opt, 8), "");
    EXPECT_EQ(Tell(5, 7), "");
    EXPECT_EQ(Titles(), "7<b>{0} ");
    EXPECT_EQ(Tell(4, 7), "OnUpdateMailDelete(7)");
    EXPECT_EQ(Titles(), "");

    mails.MailOperate_OnRequest(7, MOT_RECEIVE_ITEM);
    EXPECT_EQ(session.Sent(), "763:070000000000000003");
}

TEST_F(MailLogicTest, AttachmentsAreItems) {
    DMailInfo mail = Mail(7);
    MailItemInfo attached;
    attached.Item.ItemGUID = 50;
    attached.Item.ItemID = 500;
    mail.MailItemList.Add(attached);
    // Index 1 holds an empty item, so a lookup there must give null just like an index past the
    // end or an unknown mail.
    mail.MailItemList.Update(1, MailItemInfo());
    Tell(1, INVALID_ID, {mail});

    ItemLogic& items = session.Get<ItemLogic>();
    ASSERT_NE(items.GetItem(19, 0, 7), nullptr);
    EXPECT_EQ(items.GetItem(19, 0, 7)->ItemGUID, 50u);
    for (const auto& [index, mail_id] : {std::pair{1u, 7u}, {2u, 7u}, {~0u, 7u}, {0u, 8u}})
        EXPECT_EQ(items.GetItem(19, index, mail_id), nullptr) << index << " of " << mail_id;
}
