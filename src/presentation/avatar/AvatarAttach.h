#pragma once

#include "base/OrderedMap.h"
#include "common/nodes/BodyPoints.h"
#include "presentation/avatar/AvatarLogicComponent.h"

class RoleModelInfo;
namespace engine {
class Node;
}

namespace Engine {

/// What the avatar holds and wears at the arm points of its body. They load once it has a real body, and move on to
/// each next one. While the body lacks a point that is in use, all of them are hidden.
class AvatarAttach final : public AvatarLogicComponent {
public:
    AvatarAttach();
    ~AvatarAttach() override;

    /// In place of what is at that point.
    void AttachGO(CHILD_ARM_POINT attachPoint, int prefabID, base::Vec3 posOffset, base::Vec3 angleOffset);
    void DetachGO(CHILD_ARM_POINT attachPoint);
    void DetachAll();
    void DestroyAllAttachGO() { DetachAll(); }
    /// Null while nothing has arrived there.
    PrefabInstance* GetAttached(CHILD_ARM_POINT attachPoint) const;
    /// The body itself where it has no such point, which hides the attachments.
    engine::Node* GetArmTrans(CHILD_ARM_POINT type);
    std::vector<engine::Renderer*> GetRendererList() const;

    /// Once, until it is stopped; while the attachments are hidden it is only noted.
    void PlayAttachAction(int id);
    void StopAttachAction(int id);
    void StopAllAttachAction();
    /// Not counted.
    void ActiveSelf(bool active);

    void OnCatachBody(PrefabInstance& body) override;
    void SetResKeepTime(float time) override;
    void Clear() override;

private:
    class AttachGOInstance;

    void OnRenderEnable(bool enable) override;
    void OnAttachCreat(PrefabInstance& go);
    void OnAttachDestroy(PrefabInstance& go);

    base::Ref<RoleModelInfo> model_;
    base::OrderedMap<CHILD_ARM_POINT, std::unique_ptr<AttachGOInstance>> m_AttachGO;
    std::vector<int> m_AttachAction;
    int m_LastBody = 0;
    bool m_EnableSelf = true, m_HaveNullTrans = false;
};

} // namespace Engine
