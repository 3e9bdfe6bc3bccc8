/*
 * Numbers the attributes of a role and holds one float for each, so that whole sets can be added,
 * subtracted and scaled. The macro list feeds the enum, and its last entry, EnumComAttr_Num, sets
 * the length of a new set and the bound for its indexes. Loading can replace the vector with one
 * of another length, so reads check both.
 */
#pragma once

#include "base/Enums.h"
#include "base/Fields.h"

#include <vector>

// These numbers are positions in ComAttrs, which is stored as a plain array, so renumbering an
// entry gives stored values another meaning. EnumComAttr_Num has to stay one above the highest: 22
// for 0 to 21.
#define COM_ATTRS(X)                                                                                                   \
    X(EnumComAttr_None, 0)                                                                                             \
    X(EnumComAttr_MAX_HP, 1)                                                                                           \
    X(EnumComAttr_ATTACK, 2) X(EnumComAttr_ARMOR, 3) X(EnumComAttr_ARMORBREAK, 4) X(EnumComAttr_MAX_HP_RATE, 5)        \
        X(EnumComAttr_ATTACK_RATE, 6) X(EnumComAttr_ARMOR_RATE, 7) X(EnumComAttr_CRIT, 8) X(EnumComAttr_CRITDAMAGE, 9) \
            X(EnumComAttr_CRITRESIST, 10) X(EnumComAttr_CRITDAMAGERESIST, 11) X(EnumComAttr_ELEDAMAGE, 12)             \
                X(EnumComAttr_ELEDAMAGERESIST, 13) X(EnumComAttr_SELF_ATTACKSPEEDRATE_REFIX, 14)                       \
                    X(EnumComAttr_SELF_MOVESPEEDRATE_REFIX, 15) X(EnumComAttr_TARGET_ATTACKSPEEDRATE_REFIX, 16)        \
                        X(EnumComAttr_TARGET_MOVESPEEDRATE_REFIX, 17) X(EnumComAttr_BATI, 18)                          \
                            X(EnumComAttr_NOCONTROL, 19) X(EnumComAttr_GOD, 20) X(EnumComAttr_SILENT, 21)              \
                                X(EnumComAttr_Num, 22)
BASE_PLAIN_ENUM(EnumComAttr, std::uint32_t, COM_ATTRS)

/// One value for each attribute. Other indexes read as 0, and setting them changes nothing.
class AttributeSet {
public:
    float GetValue(std::uint32_t index) const {
        return index < EnumComAttr_Num && index < ComAttrs.size() ? ComAttrs[index] : 0;
    }
    void SetValue(std::uint32_t index, float val);
    // This also restores the full length, whatever a load left.
    void Clear() { ComAttrs.assign(EnumComAttr_Num, 0); }
    AttributeSet Clone() const { return *this; }

    friend AttributeSet operator+(const AttributeSet& a, const AttributeSet& b);
    // The product binds first: 5 - 3 is worked out as 5 + (3 * -1) = 2.
    friend AttributeSet operator-(const AttributeSet& a, const AttributeSet& b) { return a + b * -1; }
    friend AttributeSet operator*(const AttributeSet& set, float factor);

    template<class V>
    void Fields(V& v) {
        v("ComAttrs", ComAttrs, base::StoredArray());
    }

private:
    std::vector<float> ComAttrs = std::vector<float>(EnumComAttr_Num); // a file may hold another number
};
