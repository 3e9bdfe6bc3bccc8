/*
 * Writes and combines sets of attributes index by index; both operators read through GetValue, so
 * a short operand counts as zeros.
 */
#include "world/roles/AttributeSet.h"

void AttributeSet::SetValue(std::uint32_t index, float val) {
    if (index >= EnumComAttr_Num) return;
    // A loaded set may be shorter: growing it fills the gap with zeros.
    ComAttrs.resize(EnumComAttr_Num);
    ComAttrs[index] = val;
}

AttributeSet operator+(const AttributeSet& a, const AttributeSet& b) {
    AttributeSet sum;
    for (std::uint32_t i = 0; i < EnumComAttr_Num; ++i) sum.ComAttrs[i] = a.GetValue(i) + b.GetValue(i);
    return sum;
}

AttributeSet operator*(const AttributeSet& set, float factor) {
    AttributeSet product;
    for (std::uint32_t i = 0; i < EnumComAttr_Num; ++i) product.ComAttrs[i] = set.GetValue(i) * factor;
    return product;
}
