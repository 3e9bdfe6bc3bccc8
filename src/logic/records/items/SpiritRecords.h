#pragma once

#include "logic/records/items/ItemBox.h"

#include <array>

namespace ClientLogic {

/// The forty places for gems in the spirits' heart.
class DBSpiritHeartBox : public Record<DBSpiritHeartBox> {
public:
    CArray<uint32_t, 40> InsetGemList{INVALID_ID}; // item ids
    CustomArray<EquipExtProp, 40> PropList;
    CustomBitArray<40> ActiveFlag;
    CArray<uint32_t, 40> RandCountList;

    template<class V>
    void Fields(V& v) {
        v("InsetGemList", InsetGemList);
        v("PropList", PropList, Uncounted());
        v("ActiveFlag", ActiveFlag);
        v("RandCountList", RandCountList);
    }
};

/// The player's four spirits, each with a bag of gems, and their heart.
class PlayerDBSpiritBox : public Record<PlayerDBSpiritBox> {
public:
    CArray<int32_t, 4> SpiritLevel;
    CArray<int32_t, 4> SpiritExp;
    std::array<DItemBox, 4> SpiritBag{DItemBox(40), DItemBox(40), DItemBox(40), DItemBox(40)};
    DBSpiritHeartBox SpiritHeartBox;

    // Other types than 0 to 3 read as 0 and are not stored.
    int32_t GetLevel(int32_t type) const { return SpiritLevel[type]; }
    int32_t GetExp(int32_t type) const { return SpiritExp[type]; }
    void SetLevel(int32_t type, int32_t new_level) { SpiritLevel[type] = new_level; }
    void SetExp(int32_t type, int32_t new_exp) { SpiritExp[type] = new_exp; }

    template<class V>
    void Fields(V& v) {
        v("SpiritLevel", SpiritLevel);
        v("SpiritExp", SpiritExp);
        for (DItemBox& bag : SpiritBag) v("SpiritBag", bag);
        v("SpiritHeartBox", SpiritHeartBox);
    }
};

namespace GameCommon {

struct SpiritHelper {
    /// The item box type of a spirit's bag.
    static constexpr int32_t SPIRIT_TYPE_TRASN_BAG_TYPE(int32_t spirit_type) {
        return ItemBoxType::SpiritBag + spirit_type;
    }
};

} // namespace GameCommon

} // namespace ClientLogic
