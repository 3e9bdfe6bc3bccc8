/*
 * Passes the avatar's position on each tick to the scene's grass controller and to a global shader
 * vector, so both work from the same centre.
 */
#include "presentation/avatar/AvatarGrass.h"

#include "engine/render/Material.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/scene/CsScene.h"
#include "render/effects/GrassController.h"

namespace Engine {

void AvatarGrass::Tick(float /*delta*/) {
    static const engine::NameId m_CenterPropertyID("_CenterPos");
    const base::Vec3 pos = Avatar().GetPosition();
    AvatarScene().GetGrassController().SetCenterPos(pos);
    engine::Shader::Globals().SetVector(m_CenterPropertyID, {pos.x, pos.y, pos.z, 0});
}

} // namespace Engine
