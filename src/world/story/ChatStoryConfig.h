#pragma once

#include "resources/tables/LocalTable.h"

/// One line of a scripted dialogue. Where a text says nothing it is "-1" or "null".
struct ChatBubbleData {
    int id = 0;
    std::string sRoleStaticIDs; // who speaks, between commas; 0 is the player
    std::string nSound;         // one voice, or one for each of the three jobs
    std::string sActionName;
    int sChatTxt = 0;    // of LangConfig; it may hold a text for each job, between "|"
    float fDuration = 0; // above 0 it goes on by itself, and taps don't count
    std::string sNextIDs;
    float fNextIDTime = 0; // -1: a moment after its duration
    std::string message;   // a text event, after a bubble or a call
    std::string TalkerName;
    // For the panel of quest dialogues.
    float bClickTimer = 0, offsetY = 0, sacal = 0, offsetX = 0;
    std::string rect, ang;
    float autoTime = 0;

    /// From the cells of a text row. False, and nothing changed, when there are too few.
    bool ReadLine(std::span<const std::string> line);

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("sRoleStaticIDs", sRoleStaticIDs);
        v("nSound", nSound);
        v("sActionName", sActionName);
        v("sChatTxt", sChatTxt);
        v("fDuration", fDuration);
        v("sNextIDs", sNextIDs);
        v("fNextIDTime", fNextIDTime);
        v("message", message);
        v("TalkerName", TalkerName);
        v("bClickTimer", bClickTimer);
        v("offsetY", offsetY);
        v("sacal", sacal);
        v("offsetX", offsetX);
        v("rect", rect);
        v("ang", ang);
        v("autoTime", autoTime);
    }
};

class ChatStoryConfig : public LocalDicConfig<ChatStoryConfig, ChatBubbleData> {
public:
    static std::string GetPath();
};
