#pragma once

#include "presentation/avatar/AvatarLogicComponent.h"

namespace Engine {

/// Makes its avatar the centre of the grass that gives way, for the scene and for the shaders.
class AvatarGrass final : public AvatarLogicComponent {
public:
    void Tick(float delta) override;
};

} // namespace Engine
