/*
 * Looks up sounds and music by id. Sounds are found only after Init has grouped the loaded list by
 * id, which also drops empty entries.
 */
#include "media/sound/SoundConfig.h"

#include "base/Random.h"

void SoundPlayConfig::Init() {
    for (auto& row : std::exchange(dataList, {}))
        if (row) data[row->ID].push_back(std::move(row));
}

const SoundPlayConfig::Rows* SoundPlayConfig::GetData(int id) const {
    const auto found = data.find(id);
    return found == data.end() ? nullptr : &found->second;
}

base::Shared<SoundPlayData> SoundPlayConfig::GetRandomData(int id) const {
    const Rows* rows = GetData(id);
    // An id in the map has at least one row, since Init makes an entry only when it adds a row to
    // it.
    return rows ? base::At(*rows, base::Random::Range(0, static_cast<int>(rows->size()))) : nullptr;
}

base::VariantList SoundPlayConfig::GetDataObject(int id) const {
    base::VariantList objects;
    if (const Rows* rows = GetData(id))
        for (const auto& row : *rows) objects.push_back(base::ToVariant(row));
    return objects;
}

base::Shared<MusicData> MusicPlayConfig::GetData(int id) const {
    const auto found = data.find(id);
    return found == data.end() ? nullptr : found->second;
}
