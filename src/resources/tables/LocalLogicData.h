#pragma once

#include "base/ClassRegistry.h"

#include <string_view>
#include <vector>

// Marks of the lists in a row that have an entry for each of the same things, so that whoever checks the data can
// compare them: v("hitType", hitType, base::StoredArray(), EachHit).
inline const base::FieldMark EachStage{"EachStage"}, EachHit{"EachHit"}, EachShot{"EachShot"}, EachEntry{"EachEntry"};

/// A row that names the script that it configures: an AI, a behaviour, a skill, a magic object. Each script class has
/// its own row class.
class LocalLogicData {
public:
    virtual ~LocalLogicData() = default;

    int id = 0;
    base::ClassName scriptType;

    /// Lists of which the script reads less than of others with their mark, or nothing.
    virtual std::vector<std::string_view> MayBeShort() const { return {}; }

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("scriptType", scriptType);
    }

protected:
    LocalLogicData() = default; // only rows of scripts exist
};
