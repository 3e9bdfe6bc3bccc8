/*
 * Describes a mail and the items attached to it. DMailInfo carries the ids, times, texts and
 * money, and holds its attachments as MailItemInfo entries, each of which wraps one DItem. Readers
 * reach the texts through the getters and the attachments by position.
 */
#pragma once

#include "logic/records/items/ItemRecords.h"

namespace ClientLogic {

class MailItemInfo : public Record<MailItemInfo> {
public:
    DItem Item;

    // An attachment has no state of its own, so an empty item makes an empty attachment.
    bool IsValid() const { return Item.IsValid(); }

    template<class V>
    void Fields(V& v) {
        v("Item", Item);
    }
};

/// A mail with what is attached to it.
class DMailInfo : public Record<DMailInfo> {
public:
    enum Flag { Seen = 0, Emptied = 3 };
    uint64_t MailID = INVALID_ID;
    uint64_t SenderID = INVALID_ID;
    CustomArrayByte<56> SenderName;
    uint64_t ReceiverID = INVALID_ID;
    uint8_t MailType = INVALID_ID;
    uint32_t SendTime = INVALID_ID;
    uint32_t ValidTime = INVALID_ID;
    uint16_t TemplateID = INVALID_ID;
    CustomBitArray<8> MailFlag; // by Flag
    FixedString<uint8_t, 33> Title;
    FixedString<uint16_t, 513> MailMsg;
    CustomArray<MailItemInfo, 5> MailItemList;
    CArray<uint8_t, 2> MoneyType;
    CArray<int32_t, 2> MoneyValue;
    uint8_t OperateType = INVALID_ID;
    CustomArrayValue<int64_t, 2> ArgList;
    uint32_t Exp = 0;

    // A mail needs its own id and a receiver. The sender is not required, so a mail with an
    // invalid SenderID still counts.
    bool IsValid() const { return MailID != INVALID_ID && ReceiverID != INVALID_ID; }
    const std::string& GetTitle() const { return Title.GetString(); }
    const std::string& GetMailMsg() const { return MailMsg.GetString(); }
    /// Null beyond the attached items.
    const MailItemInfo* GetMailItemInfo(uint32_t pos) const {
        // The cast gives both sides the same unsigned type, and a negative position arrives as a
        // huge number that yields null as well. With two items, 0 and 1 give an entry and 2 gives
        // null.
        return pos < static_cast<uint32_t>(MailItemList.GetSize()) ? &MailItemList[pos] : nullptr;
    }

    template<class V>
    void Fields(V& v) {
        v("MailID", MailID);
        v("SenderID", SenderID);
        v("SenderName", SenderName);
        v("ReceiverID", ReceiverID);
        v("MailType", MailType);
        v("SendTime", SendTime);
        v("ValidTime", ValidTime);
        v("TemplateID", TemplateID);
        v("MailFlag", MailFlag);
        v("Title", Title);
        v("MailMsg", MailMsg);
        v("MailItemList", MailItemList);
        v("MoneyType", MoneyType);
        v("MoneyValue", MoneyValue);
        v("OperateType", OperateType);
        v("ArgList", ArgList);
        v("Exp", Exp);
    }
};

} // namespace ClientLogic
