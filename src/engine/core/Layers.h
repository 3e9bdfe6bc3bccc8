#pragma once

#include "base/Enums.h"

#include <initializer_list>

namespace engine {

/// The layers that nodes are put on. Code and data name them by number or by these names.
#define ENGINE_LAYERS(X)                                                                                               \
    X(Default, 0)                                                                                                      \
    X(IgnoreRaycast, 2) X(UI, 5) X(Ground, 10) X(Player, 11) X(Npc, 14) X(Monster, 15) X(Trigger, 16) X(Effect, 17)    \
        X(OtherPlayer, 18) X(ColAll, 19) X(Wall, 20) X(TargetArea, 22) X(TargetWallArea, 23) X(Ragdoll, 25)            \
            X(Hurt, 26) X(SkyCamera, 28) X(InvisibleWall, 29) X(MapWall, 30)
BASE_ENUM(Layer, int, ENGINE_LAYERS)

constexpr int LayerMask(std::initializer_list<Layer> layers) {
    int mask = 0;
    for (const Layer layer : layers) mask |= 1 << static_cast<int>(layer);
    return mask;
}

// What rays look for.
constexpr int GroundLayers = LayerMask({Layer::Ground});
constexpr int WallLayers = LayerMask({Layer::Wall, Layer::InvisibleWall, Layer::MapWall});
constexpr int SceneryLayers = GroundLayers | WallLayers;
/// Whatever stands fast, also the parts of the scenery that nobody has put on a layer.
constexpr int FixedLayers = SceneryLayers | LayerMask({Layer::Default});
/// Behind these nobody is seen or shot at.
constexpr int CoverLayers = LayerMask({Layer::Ground, Layer::Wall});
/// The parts of targets that can be hit.
constexpr int HurtLayers = LayerMask({Layer::Hurt});

/// -1 when no layer has the name.
inline int LayerNamed(std::string_view name) {
    return static_cast<int>(base::EnumOf<Layer>().ValueOf(name).value_or(-1));
}

} // namespace engine
