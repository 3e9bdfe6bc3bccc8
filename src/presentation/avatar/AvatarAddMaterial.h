#pragma once

#include "presentation/avatar/AvatarLogicComponent.h"

#include <map>

namespace Engine {

namespace Render {
class MaterialAddInstance;
}

/// Extra materials on the avatar's meshes. Each stays until all who added it have removed it.
class AvatarAddMaterial final : public AvatarLogicComponent {
public:
    AvatarAddMaterial();
    ~AvatarAddMaterial() override;

    /// The first to add it decides whether attachments get it too.
    void AddMaterial(int id, bool onlyMainBody);
    void RemoveMaterial(int id);
    void Clear() override;

private:
    struct AddInstance {
        std::unique_ptr<Render::MaterialAddInstance> instance;
        int count = 0;
    };
    std::map<int, AddInstance> m_Material;
};

} // namespace Engine
