#pragma once

#include "base/Variant.h"
#include "common/framework/EventDefine.h"
#include "common/framework/LogicObject.h"
#include "common/pools/AbstractPool.h"

#include <map>

namespace engine {
class Node;
}
class ColliderArea;
class MagicBullet;
class MagicObject;
class MSGArgs;
class Role;

/// Makes the magic objects of the local world from their rows in MagicObjectConfig, owns them and beats them.
class MagicObjectManager : public LogicObject {
    using Vec3 = base::Vec3;

public:
    MagicObjectManager();
    ~MagicObjectManager() override;

    /// Null for an unknown id. It is born in the next frame; there may be no owner.
    MagicObject* CreatMagicObject(const base::ObjectRef& owner, int id, Vec3 pos, Vec3 angle);
    MagicObject* CreatMagicObject(Role* owner, int id, Vec3 pos, Vec3 angle);
    /// Also null unless the row names exactly that class.
    template<class T, class Owner>
    T* CreatMagicObject(const Owner& owner, int id, Vec3 pos, Vec3 angle) {
        return ClassOfRow(id) == base::ClassOf<T>() ? static_cast<T*>(CreatMagicObject(owner, id, pos, angle))
                                                    : nullptr;
    }
    MagicBullet* CreatMagicBullet(const base::ObjectRef& owner, int id, Vec3 pos, Vec3 angle);

    // The oldest one, which may have ended in this frame; or null.
    MagicObject* GetFirstMagicObjectByID(int id) const;
    MagicObject* FindMagicObject(std::uint32_t objectID) const;
    int Count() const { return static_cast<int>(magicObjectCollection.size()); }

    void DestroyAllMagicObject();
    void ClearPool();

    /// No areas are kept by id, so this is always null.
    ColliderArea* CreatColliderArea(int /*id*/) { return nullptr; }
    /// Hides it, and keeps it under its id.
    void DestroyColliderArea(ColliderArea& area);
    engine::Node* TopMagicAreaTrans();

    int OnCreate() override;
    int OnUpdate() override;
    void OnFixedUpdate() override;
    void OnRelease() override { DestroyAllMagicObject(); }

private:
    static const base::ClassInfo* ClassOfRow(int id);
    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);
    void HandleMessage(EventDefine id, const base::VariantList& param);

    std::vector<std::unique_ptr<MagicObject>> magicObjectCollection; // oldest first
    Common::AbstractPool magicPool;
    std::multimap<int, base::Ref<ColliderArea>> colliderAreaPool;
    base::Ref<engine::Node> topMagicAreaTrans;
};
