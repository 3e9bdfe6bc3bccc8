/*
 * Declares the messages about a player's titles and achievements. A message with data lists it in
 * Fields, which hands a visitor the name of each field and a reference to it, so the same list
 * serves for any kind of visitor. PDTitleResult and PDGetAchieveResult carry a whole box, while
 * PDTitleUpdate and PDAchieveUpdate carry a single entry.
 */
#pragma once

#include "logic/protocol/player/CommandMessages.h"
#include "logic/records/activities/AchieveRecords.h"

namespace ClientLogic {

class PDAchieveCmd : public PDCommonCmd {};
/// 732
class PDAchieveTitleQuery : public PDAchieveCmd {};
/// 733
class PDTitleResult : public Message<PDTitleResult> {
public:
    DPlayerTitleBox AchieveTitle;

    template<class V>
    void Fields(V& v) {
        v("AchieveTitle", AchieveTitle);
    }
};

/// What the player wants to do with a title.
class PDAchieveTitleOpr : public Message<PDAchieveTitleOpr> {
public:
    // The one value that the four requests below carry. What to do with the title is told by the
    // class of the message alone.
    int32_t AchieveTitleID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("AchieveTitleID", AchieveTitleID);
    }
};
/// 734 to 737
class PDAchieveTitleAdd : public PDAchieveTitleOpr {};
// PDAchieveTitleOpr::Fields visits AchieveTitleID only, so a member added to one of these
// subclasses would not reach a visitor.
class PDAchieveTitleDel : public PDAchieveTitleOpr {};
class PDAchieveTitleSet : public PDAchieveTitleOpr {};
class PDAchieveTitleUpgrade : public PDAchieveTitleOpr {};

/// 738
class PDTitleUpdate : public Message<PDTitleUpdate> {
public:
    int32_t TitleID = INVALID_ID;
    uint8_t UpdateType = INVALID_ID;  // 0: the player gets it, 1: loses it, 2: wears it
    uint32_t UpdateTime = INVALID_ID; // when a new one ends

    template<class V>
    void Fields(V& v) {
        v("TitleID", TitleID);
        v("UpdateType", UpdateType);
        v("UpdateTime", UpdateTime);
    }
};

/// 739
class PDGetAchieve : public PDCommonCmd {};
/// 740
class PDGetAchieveResult : public Message<PDGetAchieveResult> {
public:
    PlayerDBAchieveBox AchieveBox;

    template<class V>
    void Fields(V& v) {
        v("AchieveBox", AchieveBox);
    }
};
/// 741
class PDAchieveUpdate : public Message<PDAchieveUpdate> {
public:
    // This is a place and not an id. PDAchieveSubmit names an achievement by AchieveID, also a
    // uint16_t, so the compiler won't notice if the two are mixed up.
    uint16_t Index = INVALID_ID; // its place in the player's list
    AchieveInfo Info;

    template<class V>
    void Fields(V& v) {
        v("Index", Index);
        v("Info", Info);
    }
};
/// 742: the player claims the reward.
class PDAchieveSubmit : public Message<PDAchieveSubmit> {
public:
    uint16_t AchieveID = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("AchieveID", AchieveID);
    }
};

} // namespace ClientLogic
