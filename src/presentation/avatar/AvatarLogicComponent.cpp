/*
 * Gives avatar parts typed access to their owner and its scene.
 */
#include "presentation/avatar/AvatarLogicComponent.h"

#include "presentation/avatar/CsAvatar.h"

namespace Engine {

void AvatarLogicComponent::InitController(CsLogicObj* avatar) {
    CsLogicComponent::InitController(avatar);
    // Null for an object that is not an avatar, and until this has run; Avatar() needs it set.
    m_Controller = dynamic_cast<CsAvatar*>(avatar);
}

Scene::CsScene& AvatarLogicComponent::AvatarScene() const { return base::Deref(Avatar().GetScene(), "scene"); }

} // namespace Engine
