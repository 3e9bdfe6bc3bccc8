/*
 * Defines the packets with which mails are queried, listed, sent and operated on. Each message
 * lists its members in a Fields template, so that one visitor call reaches them in a fixed order.
 * A full list comes as ListBegin, parts and ListEnd, while single changes name a mail by MailID.
 */
#pragma once

#include "logic/protocol/player/CommandMessages.h"
#include "logic/records/social/MailRecords.h"

namespace ClientLogic {

/// 760
class PDMailQuery : public PDCommonCmd {};

/// 761: mails, or news of one.
class PDMailList : public Message<PDMailList> {
public:
    enum Operation : uint8_t {
        NewMail = 1,
        MailRead = 2, // this and the next two are about MailID
        ItemsTaken = 3,
        MailDeleted = 4,
        ListBegin = 10, // the client forgets what it has; all mails follow
        ListPart = 11,
        ListEnd = 12,
    };
    // The default 0 matches no Operation, so a sender must set it.
    uint8_t Opt = 0;
    uint64_t MailID = INVALID_ID;
    // Holds at most 20 mails, which is why a longer list needs several messages between ListBegin
    // and ListEnd.
    CustomArray<DMailInfo, 20> MailList;

    template<class V>
    void Fields(V& v) {
        v("Opt", Opt);
        v("MailID", MailID);
        v("MailList", MailList);
    }
};

/// An item to be sent.
class PDMailItemInfo : public Record<PDMailItemInfo> {
public:
    uint64_t ItemGUID = INVALID_ID;

    bool IsValid() const { return ItemGUID != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("ItemGUID", ItemGUID);
    }
};
/// 762
class PDMailSend : public Message<PDMailSend> {
public:
    uint64_t SenderID = INVALID_ID;
    uint64_t ReceiverID = INVALID_ID;
    uint16_t TemplateID = INVALID_ID;
    FixedString<uint8_t, 33> Title;
    FixedString<uint16_t, 513> MailMsg;
    CustomArray<PDMailItemInfo, 5> MailItemList;

    template<class V>
    void Fields(V& v) {
        v("SenderID", SenderID);
        v("ReceiverID", ReceiverID);
        v("TemplateID", TemplateID);
        v("Title", Title);
        v("MailMsg", MailMsg);
        v("MailItemList", MailItemList);
    }
};

// These numbers are not those of PDMailList::Operation: reading is 1 here but MailRead is 2 there,
// and deleting is 2 here but MailDeleted is 4.
enum MAIL_OPERATE_TYPE : uint8_t {
    MOT_NOTHING = 0,
    MOT_READ = 1,
    MOT_DELETE = 2,
    MOT_RECEIVE_ITEM = 3,
    MOT_DELELTE_REAL = 4,
};
/// 763
class PDMailOperate : public Message<PDMailOperate> {
public:
    uint64_t MailID = INVALID_ID;
    // Starts as INVALID_ID, not MOT_NOTHING.
    uint8_t OperateType = INVALID_ID; // MAIL_OPERATE_TYPE

    template<class V>
    void Fields(V& v) {
        v("MailID", MailID);
        v("OperateType", OperateType);
    }
};
/// 764: the same for another server.
class PDMailOperate2 : public PDMailOperate {};

} // namespace ClientLogic
