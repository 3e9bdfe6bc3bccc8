#pragma once

#include "world/scene/MapInfo.h"
#include "world/scene/OldSceneLogic.h"

#include <memory>

/// What happens on a map of that kind: the choice of a character, a town, or for all others but the login a fight.
std::unique_ptr<OldSceneLogic> CreateSceneLogic(EnumMapType type);
