/*
 * Keeps a rune mine's state: a profit type, up to five miners and a box for the yield. Fields
 * passes the members to a visitor in a fixed order.
 */
#pragma once

#include "logic/records/items/ItemBox.h"

namespace ClientLogic {

class RuneMinerInfo : public Record<RuneMinerInfo> {
public:
    uint32_t LastDigTime = INVALID_ID;
    uint32_t LimitDigTime = INVALID_ID;

    // One known time is enough; a miner is empty only while both are INVALID_ID.
    bool IsValid() const { return LastDigTime != INVALID_ID || LimitDigTime != INVALID_ID; }

    template<class V>
    void Fields(V& v) {
        v("LastDigTime", LastDigTime);
        v("LimitDigTime", LimitDigTime);
    }
};

/// The main player's rune mine, and what was dug there.
class DPlayerRuneMineBox : public Record<DPlayerRuneMineBox> {
public:
    uint8_t ProfitType = INVALID_ID;
    CustomArray<RuneMinerInfo, 5> MinerList;
    DItemBox MineBox{100};

    template<class V>
    void Fields(V& v) {
        v("ProfitType", ProfitType);
        v("MinerList", MinerList);
        v("MineBox", MineBox);
    }
};

} // namespace ClientLogic
