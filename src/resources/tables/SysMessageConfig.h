#pragma once

#include "resources/tables/LocalTable.h"

#include <span>

/// A message of the system to the player.
struct SysMessageData {
    int id = 0;
    int messageID = 0; // its text in LangConfig
    int soundID = 0;
    int StyleID = 0;

    /// From the cells of a text row. False, and nothing changed, when there are too few.
    bool ReadLine(std::span<const std::string> line);

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("messageID", messageID);
        v("soundID", soundID);
        v("StyleID", StyleID);
    }
};

class SysMessageConfig : public CLocalConfig<SysMessageConfig> {
public:
    std::unordered_map<int, std::shared_ptr<SysMessageData>> mDatas;

    static std::string GetPath();
    void Load() override {}

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("mDatas", mDatas);
    }
};
