#pragma once

#include "resources/tables/LocalTable.h"

/// The row of one checkpoint. Each kind has a row class of its own.
struct CheckpointConfigItem {
    virtual ~CheckpointConfigItem() = default;

    int ID = 0;
    std::string Name;   // of its node, which those of one name share
    std::string cpType; // the class of its kind

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("Name", Name);
        v("cpType", cpType);
    }
};

/// One level script.
struct CheckpointMapConfigItem {
    int mapID = 0; // the id of the stage, not of a map
    std::string Name;
    std::vector<std::shared_ptr<CheckpointConfigItem>> checkpoints;

    template<class V>
    void Fields(V& v) {
        v("mapID", mapID);
        v("Name", Name);
        v("checkpoints", checkpoints, base::StoredArray());
    }
};

class CheckpointConfig
    : public LocalDicConfig<CheckpointConfig, CheckpointMapConfigItem, &CheckpointMapConfigItem::mapID> {
public:
    static std::string GetPath();
};
