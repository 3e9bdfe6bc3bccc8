/*
 * Builds the foot effect folder's path, with a closing slash, under the application's data folder.
 */
#include "media/visuals/FootEffectConfig.h"

#include "engine/device/Application.h"

std::string FootEffectConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/FootEffect/";
}
