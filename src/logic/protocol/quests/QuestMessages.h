#pragma once

#include "logic/records/quests/QuestRecords.h"

namespace ClientLogic {

/// A request about a quest at an NPC.
class NpcQuestRequest : public Message<NpcQuestRequest> {
public:
    uint32_t NpcID = INVALID_ID;
    uint16_t QuestID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("NpcID", NpcID);
        v("QuestID", QuestID);
    }
};
class PDAcceptQuest : public NpcQuestRequest {}; // 678
class PDSubmitQuest : public NpcQuestRequest {}; // 680: hands it in

/// 679
class PDAcceptQuestResult : public Message<PDAcceptQuestResult> {
public:
    int32_t Result = 0; // 0, or an error code
    DBQuest Data;

    template<class V>
    void Fields(V& v) {
        v("Result", Result);
        v("Data", Data);
    }
};

/// A message that only names a quest.
class QuestMessage : public Message<QuestMessage> {
public:
    uint16_t QuestID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("QuestID", QuestID);
    }
};
class PDSubmitQuestResult : public QuestMessage {}; // 681
class PDAbandonQuest : public QuestMessage {};      // 684
class PDNotifyAcceptQuest : public QuestMessage {}; // 687: the server offers it

/// 682: how a quest in progress stands now.
class PDQuestStatus : public Message<PDQuestStatus> {
public:
    DBQuest Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

/// 683: all quests.
class PDQuestList : public Message<PDQuestList> {
public:
    DPlayerQuestBox Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

/// 685: a quest is no longer in progress.
class PDRemoveQuestResult : public Message<PDRemoveQuestResult> {
public:
    uint16_t QuestID = INVALID_ID;
    uint8_t IsSubmit = 0; // 1: it was handed in, else abandoned

    template<class V>
    void Fields(V& v) {
        v("QuestID", QuestID);
        v("IsSubmit", IsSubmit);
    }
};

/// 686
class PDQuestUpdateInfo : public Message<PDQuestUpdateInfo> {
public:
    QuestUpdateInfo Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

/// 697: something happened on the client that quests may wait for.
class PDQuestClientHookEvent : public Message<PDQuestClientHookEvent> {
public:
    enum Event : uint8_t {
        UIShown = 0,         // the screen
        Story = 1,           // the story; 0: began, 1: ended
        PositionReached = 2, // map, x, z
        AreaChanged = 4,     // the area entered, the one left
        OpeningStory = 5,    // the story
    };
    uint8_t OptType = INVALID_ID;
    int32_t Param0 = INVALID_ID;
    int32_t Param1 = INVALID_ID;
    int32_t Param2 = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("OptType", OptType);
        v("Param0", Param0);
        v("Param1", Param1);
        v("Param2", Param2);
    }
};

} // namespace ClientLogic
