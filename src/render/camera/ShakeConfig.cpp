/*
 * Finds camera shakes and shake sequences by id and builds the folder paths of their tables. Both
 * lookups hand out pointers to data the tables own, so they hold only while the entry stays there.
 */
#include "render/camera/ShakeConfig.h"

#include "engine/device/Application.h"

const ShakeData* ShakeConfig::GetData(int id) const {
    const auto found = data.find(id);
    return found == data.end() ? nullptr : found->second.get();
}

std::string ShakeConfig::GetPath() { return engine::Application::Get().dataFolder.string() + "/_SRC/Config/Shake/"; }

const ShakePlayConfig::Rows* ShakePlayConfig::GetData(int id) const {
    const auto found = data.find(id);
    // A known id with an empty list still gives a pointer, not null.
    return found == data.end() ? nullptr : &found->second;
}

std::string ShakePlayConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/PlayShake/";
}
