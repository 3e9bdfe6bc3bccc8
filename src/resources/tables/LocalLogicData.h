#pragma once

#include "base/ClassRegistry.h"

/// A row that names the script that it configures: an AI, a behaviour, a skill, a magic object. Each script class has
/// its own row class.
class LocalLogicData {
public:
    virtual ~LocalLogicData() = default;

    int id = 0;
    base::ClassName scriptType;

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("scriptType", scriptType);
    }

protected:
    LocalLogicData() = default; // only rows of scripts exist
};
