/*
 * Reads a map level, two factors and a percentage from text cells, parsing all four before the
 * object changes, so that a throw leaves it as it was.
 */
#include "world/roles/AttributeConfig.h"

#include "base/Numbers.h"

bool MapFightConfigData::ReadLine(std::span<const std::string> line) {
    if (line.size() < 4) return false;
    const auto level = base::ParseUInt32(line[0]);
    const auto hard = base::ParseFloat(line[1]), rough = base::ParseFloat(line[2]);
    const auto percent = base::ParseInt32(line[3]);
    if (!level || *level > 0xFFFF || !hard || !rough || !percent)
        throw base::FormatError("a row of MapFightConfig holds something other than numbers");
    *this = {static_cast<std::uint16_t>(*level), *hard, *rough, static_cast<float>(*percent) / 100};
    return true;
}
