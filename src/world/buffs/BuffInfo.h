#pragma once

#include "base/Variant.h"

#include <vector>

/// Buffs that the code asks for by itself.
struct BuffDefine {
    static constexpr int DazzyBuff = 1, AutoDieBuff = 10, HitFlyBuff = 11, HitBackBuff = 12, DragBuff = 13;
};

/// Asks for a buff.
struct BuffInfo {
    BuffInfo() = default;
    explicit BuffInfo(int buffID, base::ObjectRef source = {}) : _source(std::move(source)), _buffID(buffID) {}

    /// Replaces one of the values of the buff's row. Value 0 is the life in seconds.
    void AddCorrectValue(int index, float value);

    base::ObjectRef _source; // as a rule a role
    int _buffID = 0;
    std::vector<float> _dataCorrect;
    std::vector<int> _dataIndex; // the value that each correction replaces
    int _skillID = 0, _skillWeaponType = 0, _skillIndex = 0;
    std::vector<float> allValue; // unless empty, in place of the row's values and the corrections
};
