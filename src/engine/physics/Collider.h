#pragma once

#include "engine/assets/Assets.h"
#include "engine/core/Node.h"

#include <memory>

namespace engine {

class CollisionBody;
class CollisionShape;

/// A shape on a node, met by casts and by other colliders. All sizes grow with the node's scale.
class Collider : public Component {
public:
    ~Collider() override;

    /// A trigger stops nothing. It takes notice of the colliders that it meets even where neither has a body, but
    /// then not of meshes, ground and walls.
    bool IsTrigger() const { return isTrigger_; }
    void SetTrigger(bool isTrigger);
    /// In the node's space.
    Vec3 Center() const { return center_; }
    void SetCenter(Vec3 center) { Set(center_, center); }

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("isTrigger", isTrigger_);
        v("center", center_);
    }

protected:
    Collider();
    /// Changes a value that the shape depends on.
    template<class T>
    void Set(T& member, std::type_identity_t<T> value) {
        member = std::move(value);
        Reshape();
    }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnMoved() override;

private:
    friend class PhysicsWorld;
    /// The factors are never negative.
    virtual void BuildShape(CollisionShape& shape, Vec3 scale) const = 0;
    void Reshape();

    bool isTrigger_ = false;
    Vec3 center_;
    std::unique_ptr<CollisionBody> body_; // since the collider was first enabled
};

class SphereCollider : public Collider {
public:
    float Radius() const { return radius_; }
    void SetRadius(float radius) { Set(radius_, radius); }

    template<class V>
    void Fields(V& v) {
        Collider::Fields(v);
        v("radius", radius_);
    }

private:
    void BuildShape(CollisionShape& shape, Vec3 scale) const override;
    float radius_ = 0.5f;
};

class BoxCollider : public Collider {
public:
    Vec3 Size() const { return size_; }
    void SetSize(Vec3 size) { Set(size_, size); }

    template<class V>
    void Fields(V& v) {
        Collider::Fields(v);
        v("size", size_);
    }

private:
    void BuildShape(CollisionShape& shape, Vec3 scale) const override;
    Vec3 size_ = Vec3::One;
};

class CapsuleCollider : public Collider {
public:
    float Radius() const { return radius_; }
    void SetRadius(float radius) { Set(radius_, radius); }
    /// With both caps.
    float Height() const { return height_; }
    void SetHeight(float height) { Set(height_, height); }
    /// The long axis: 0 x, 1 y, 2 z.
    int Direction() const { return direction_; }
    void SetDirection(int axis) { Set(direction_, axis); }

    template<class V>
    void Fields(V& v) {
        Collider::Fields(v);
        v("radius", radius_);
        v("height", height_);
        v("direction", direction_);
    }

private:
    void BuildShape(CollisionShape& shape, Vec3 scale) const override;
    float radius_ = 0.5f;
    float height_ = 1;
    int direction_ = 1;
};

/// The triangles of a mesh, met from both sides. They don't meet those of other meshes, and a body that has them is
/// moved by its node only. Set the mesh again after changing its triangles.
class MeshCollider : public Collider {
public:
    Mesh* SharedMesh() const { return mesh_.Get(); }
    void SetSharedMesh(Mesh* mesh) { Set(mesh_, mesh); }

    template<class V>
    void Fields(V& v) {
        Collider::Fields(v);
        v("sharedMesh", mesh_);
    }

private:
    void BuildShape(CollisionShape& shape, Vec3 scale) const override;
    Ref<Mesh> mesh_;
};

/// Makes the terrain on its node solid, as that is when the collider is enabled. The node must not be turned.
class TerrainCollider : public Collider {
    void BuildShape(CollisionShape& shape, Vec3 scale) const override;
};

/// What two solid colliders tell each other when they meet or part.
class Collision {
public:
    Collider* collider = nullptr; // the other one
    Vec3 point;                   // both zero when they part
    Vec3 normal;                  // from the other one
    Node* GetNode() const { return collider->GetNode(); }
};

} // namespace engine
