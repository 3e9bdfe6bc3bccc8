#include "presentation/avatar/CsAvatar.h"

namespace Engine::Scene::CsObject {

base::Vec3 CsAvatar::HeadPosition() const {
    constexpr float Height = 2.7f;
    return GetTrans() ? GetPosition() + base::Vec3::Up * Height : base::Vec3();
}

} // namespace Engine::Scene::CsObject
