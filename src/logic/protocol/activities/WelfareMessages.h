/*
 * Declares the messages for sign-in, welfare, VIP gifts, month cards, charging and hang-up
 * rewards. Most are thin wrappers: they hand a visitor one record or one set of bits, and the
 * rules for the content lie with that record. The requests without data derive from PDCommonCmd
 * and differ only in their class.
 */
#pragma once

#include "logic/protocol/player/CommandMessages.h"
#include "logic/records/activities/VipRecords.h"
#include "logic/records/activities/WelfareRecords.h"
#include "logic/records/player/PlayerOtherBox.h"

namespace ClientLogic {

// What players get for coming back, staying and paying.

/// 777
class PDSign : public Message<PDSign> {
public:
    uint8_t Day = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Day", Day);
    }
};
/// 778
class PDSignResult : public Message<PDSignResult> {
public:
    PlayerDBSignData Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};
/// 779
class PDSignUpdate : public Message<PDSignUpdate> {
public:
    // The same record type as in PDSignResult. The class is what tells an update from a result, so
    // the two can't be merged without losing that.
    PlayerDBSignData Data;

    template<class V>
    void Fields(V& v) {
        v("Data", Data);
    }
};

/// 784
class PDLevelSign : public Message<PDLevelSign> {
public:
    // This message and the next two call their field SignData, but the types differ: LevelSign,
    // FightSign and OnlineSign. Code for one doesn't fit the others.
    LevelSign SignData;

    template<class V>
    void Fields(V& v) {
        v("SignData", SignData);
    }
};
/// 785
class PDFightSign : public Message<PDFightSign> {
public:
    FightSign SignData;

    template<class V>
    void Fields(V& v) {
        v("SignData", SignData);
    }
};
/// 786
class PDOnlineSign : public Message<PDOnlineSign> {
public:
    OnlineSign SignData;

    template<class V>
    void Fields(V& v) {
        v("SignData", SignData);
    }
};
/// 787
class PDGetWelfare : public PDCommonCmd {};
/// 788
class PDGetWelfareResult : public Message<PDGetWelfareResult> {
public:
    PlayerDBWelfare WelfareData;

    template<class V>
    void Fields(V& v) {
        v("WelfareData", WelfareData);
    }
};

/// 789
class PDVipGiftFlag : public Message<PDVipGiftFlag> {
public:
    // One bit for each gift, 21 in all, numbered from 0 to 20.
    CustomBitArray<21> GiftFlag;

    template<class V>
    void Fields(V& v) {
        v("GiftFlag", GiftFlag);
    }
};
/// 790
class PDGetVipBox : public PDCommonCmd {};
/// 791
class PDGetVipBoxResult : public Message<PDGetVipBoxResult> {
public:
    PlayerDBVipBox VipBox;

    template<class V>
    void Fields(V& v) {
        v("VipBox", VipBox);
    }
};
/// 792
class PDMonthCard : public Message<PDMonthCard> {
public:
    uint8_t MonthCardType = INVALID_ID; // its place in the VIP box
    MonthCardInfo CardInfo;

    // Puts the card into its cleaned state from the start, so a new message doesn't depend on the
    // start values of MonthCardInfo. No other message here needs a constructor.
    PDMonthCard() { CardInfo.CleanUp(); }

    template<class V>
    void Fields(V& v) {
        // Tells which card CardInfo belongs to. A message holds one card only, so a change to two
        // cards takes two messages.
        v("MonthCardType", MonthCardType);
        v("CardInfo", CardInfo);
    }
};
/// 793
class PDChargeFlag : public Message<PDChargeFlag> {
public:
    // Easily mixed up with ChargedFlag in the next message: this one has 2 bits, that one 128. A
    // bit number from there, such as 5, has no place here.
    CustomBitArray<2> ChargeFlag;

    template<class V>
    void Fields(V& v) {
        v("ChargeFlag", ChargeFlag);
    }
};
/// 794
class PDChargedFlag : public Message<PDChargedFlag> {
public:
    // Bits are numbered from 0 to 127.
    CustomBitArray<128> ChargedFlag;

    template<class V>
    void Fields(V& v) {
        v("ChargedFlag", ChargedFlag);
    }
};

/// 829
class PDGetHangUpReward : public PDCommonCmd {};
/// 830
class PDHangUpUpdate : public Message<PDHangUpUpdate> {
public:
    // The whole hang-up record, while the request before it, PDGetHangUpReward, has no fields of
    // its own.
    HangUpReward HangUp;

    template<class V>
    void Fields(V& v) {
        v("HangUp", HangUp);
    }
};

/// 839
class PDGetOtherBoxResult : public Message<PDGetOtherBoxResult> {
public:
    DPlayerOtherBox OtherBox;

    template<class V>
    void Fields(V& v) {
        v("OtherBox", OtherBox);
    }
};

} // namespace ClientLogic
