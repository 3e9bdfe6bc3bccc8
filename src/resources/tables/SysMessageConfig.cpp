/*
 * Fills a message from the first four cells of a row and tells where such rows are kept.
 */
#include "resources/tables/SysMessageConfig.h"

#include "common/text/Convert.h"
#include "engine/device/Application.h"

bool SysMessageData::ReadLine(std::span<const std::string> line) {
    // Checked before the assignment, which replaces all members at once; cells after the fourth
    // are ignored.
    if (line.size() < 4) return false;
    using Utility::Convert;
    *this = {Convert::ToInt(line[0]), Convert::ToInt(line[1]), Convert::ToInt(line[2]), Convert::ToInt(line[3])};
    return true;
}

std::string SysMessageConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/GUI/SysMessage";
}
