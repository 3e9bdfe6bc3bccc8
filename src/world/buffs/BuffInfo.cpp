/*
 * Records corrections in two parallel lists: a second one for the same index overwrites the first,
 * a new index goes to the front.
 */
#include "world/buffs/BuffInfo.h"

#include <algorithm>

void BuffInfo::AddCorrectValue(int index, float value) {
    if (const auto known = std::ranges::find(_dataIndex, index); known != _dataIndex.end()) {
        base::At(_dataCorrect, known - _dataIndex.begin()) = value;
        return;
    }
    _dataIndex.insert(_dataIndex.begin(), index);
    _dataCorrect.insert(_dataCorrect.begin(), value);
}
