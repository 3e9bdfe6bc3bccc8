#include "resources/tables/SysMessageConfig.h"

#include "common/text/Convert.h"

bool SysMessageData::ReadLine(std::span<const std::string> line) {
    if (line.size() < 4) return false;
    using Utility::Convert;
    *this = {Convert::ToInt(line[0]), Convert::ToInt(line[1]), Convert::ToInt(line[2]), Convert::ToInt(line[3])};
    return true;
}
