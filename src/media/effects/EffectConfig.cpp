/*
 * Turns the list of effects into a map by ID, where the first of a repeated ID stays and later
 * ones are reported.
 */
#include "media/effects/EffectConfig.h"

void EffectConfig::Init() {
    for (auto& row : std::exchange(dataList, {})) {
        if (!row) continue;
        // Taken before the move, since the report still needs it.
        const int id = row->ID;
        if (!data.emplace(id, std::move(row)).second) ReportRepeated(base::ClassOf<EffectConfig>(), id);
    }
}

base::Shared<EffectData> EffectConfig::GetData(int id) const {
    const auto found = data.find(id);
    return found == data.end() ? nullptr : found->second;
}
