#pragma once

#include "logic/records/items/ItemRecords.h"

namespace ClientLogic {

/// A voice message, which the voice service keeps.
class VoiceInfo : public Record<VoiceInfo> {
public:
    FixedString<uint8_t, 255> FileID; // empty: no voice
    uint32_t Time = 0;                // milliseconds

    void SetFileID(std::string_view file_id) { FileID.SetString(file_id); }
    const std::string& GetFileID() const { return FileID.GetString(); }

    template<class V>
    void Fields(V& v) {
        v("FileID", FileID);
        v("Time", Time);
    }
};

/// 528: one line of chat. The receiver numbers those that it keeps, and finds them by this number.
class PDChat : public Message<PDChat> {
public:
    static constexpr int32_t MAX_ARG_NUM = 2;

    CustomArrayByte<56> CharName;
    CustomArrayByte<56> TargetCharName; // of a private line
    uint16_t MsgTemplateID = INVALID_ID;
    uint8_t ChatType = 0; // the channel
    uint64_t OwnerCharGUID = INVALID_ID;
    uint32_t OwnerObjID = INVALID_ID;
    uint64_t TargetCharGUID = INVALID_ID;
    uint8_t CharRole = INVALID_ID;
    uint8_t CharSex = INVALID_ID;
    uint16_t CharLevel = INVALID_ID;
    int32_t CharVipLevel = INVALID_ID;
    uint16_t CampID = INVALID_ID;
    uint32_t CreateTime = INVALID_ID;
    FixedString<uint8_t, 121> Msg;
    uint8_t ShowType = INVALID_ID;
    CustomArrayValue<int64_t, MAX_ARG_NUM> Args; // of the template
    VoiceInfo Voice;
    uint16_t WorldID = INVALID_ID;
    int32_t Index = INVALID_ID;
    int32_t ShowPos = 0; // 1: not in the list of all channels

    bool IsValid() const { return Index != INVALID_ID; }
    bool Equals(const PDChat& other) const { return Index == other.Index; }
    const std::string& GetMsg() const { return Msg.GetString(); }
    void SetMsg(std::string_view msg) { Msg.SetString(msg); }

    template<class V>
    void Fields(V& v) {
        v("CharName", CharName);
        v("TargetCharName", TargetCharName);
        v("MsgTemplateID", MsgTemplateID);
        v("ChatType", ChatType);
        v("OwnerCharGUID", OwnerCharGUID);
        v("OwnerObjID", OwnerObjID);
        v("TargetCharGUID", TargetCharGUID);
        v("CharRole", CharRole);
        v("CharSex", CharSex);
        v("CharLevel", CharLevel);
        v("CharVipLevel", CharVipLevel);
        v("CampID", CampID);
        v("CreateTime", CreateTime);
        v("Msg", Msg);
        v("ShowType", ShowType);
        v("Args", Args);
        v("Voice", Voice);
        v("WorldID", WorldID);
        v("Index", Index, NotOnWire());
        v("ShowPos", ShowPos, NotOnWire(), Kept());
    }
};
/// 529
class PDChatToClient : public PDChat {};
/// 533: the route of some channels.
class PDChat2 : public PDChat {};

/// 530: a line that the client makes from a template.
class PDChatNotify : public Message<PDChatNotify> {
public:
    CustomArrayByte<56> CharName; // whom it is about
    uint64_t CharGUID = INVALID_ID;
    uint32_t CreateTime = INVALID_ID;
    uint8_t NotifyType = INVALID_ID;
    CustomArrayValue<int32_t, 6> ArgInt;
    CustomArrayValue<int64_t, 6> ArgInt2;
    FixedString<uint8_t, 51> ArgStr;
    uint16_t WorldID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("CharName", CharName);
        v("CharGUID", CharGUID);
        v("CreateTime", CreateTime);
        v("NotifyType", NotifyType);
        v("ArgInt", ArgInt);
        v("ArgInt2", ArgInt2);
        v("ArgStr", ArgStr);
        v("WorldID", WorldID);
    }
};

/// 531: asks for an item that a chat line shows.
class PDGetChatItem : public Message<PDGetChatItem> {
public:
    uint64_t OwnerCharGUID = INVALID_ID;
    uint64_t ItemGUID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("OwnerCharGUID", OwnerCharGUID);
        v("ItemGUID", ItemGUID);
    }
};

/// 532. For an item that can't be shown an error comes instead.
class PDGetChatItemResult : public Message<PDGetChatItemResult> {
public:
    DItem ItemInfo;

    template<class V>
    void Fields(V& v) {
        v("ItemInfo", ItemInfo);
    }
};

/// 534: a command of a game master.
class PDGMCmd : public Message<PDGMCmd> {
public:
    FixedString<int32_t, 512> CmdStr;

    template<class V>
    void Fields(V& v) {
        v("CmdStr", CmdStr, Kept());
    }
};

} // namespace ClientLogic
