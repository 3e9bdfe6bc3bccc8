/*
 * Turns the cells of a text row into one line of a dialogue, and places the chat table below the
 * data folder.
 */
#include "world/story/ChatStoryConfig.h"

#include "common/text/Convert.h"
#include "engine/device/Application.h"

using Utility::Convert;

bool ChatBubbleData::ReadLine(std::span<const std::string> line) {
    if (line.size() < 8) return false;
    const auto take = [&]<class T>(T& value) {
        if (line.empty()) return;
        if constexpr (std::is_same_v<T, int>)
            value = Convert::ToInt(line.front());
        else if constexpr (std::is_same_v<T, float>)
            value = Convert::ToFloat(line.front());
        else
            value = line.front();
        line = line.subspan(1);
    };
    const auto read = [&](auto&... values) { (take(values), ...); };
    // Cells are taken from the left in this order: 10 of them fill the members up to TalkerName
    // and leave the others as they were.
    read(id, sRoleStaticIDs, nSound, sActionName, sChatTxt, fDuration, sNextIDs, fNextIDTime);
    read(message, TalkerName, bClickTimer, offsetY, sacal, offsetX, ang, autoTime);
    return true;
}

std::string ChatStoryConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/GUI/Chat";
}
