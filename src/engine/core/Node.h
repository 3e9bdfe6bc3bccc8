#pragma once

#include "base/Log.h"
#include "engine/core/Component.h"

#include <string_view>
#include <vector>

namespace engine {

class RectTransform;

/// A named place in the scene tree with a pose and components. Its parent owns it.
class Node final : public Object {
public:
    /// Active and in its origin, at the top of the present scene or below a parent.
    static Node* Create(std::string name, Node* parent = nullptr);
    /// The root of a tree that is only copied (see Instantiate). The engine owns it until it is destroyed.
    static Node* CreateTemplate(std::string name);
    /// An active node by name or path, "Canvas/MiddleUI"; with a leading "/" from the top. Null when there is none.
    static Node* Find(std::string_view path);

    const std::string& Name() const override { return name_; }
    void SetName(std::string name) override { name_ = std::move(name); }

    // Setting the present value runs no hook.
    void SetActive(bool active);
    bool ActiveSelf() const { return activeSelf_; }
    bool ActiveInHierarchy() const { return active_; }

    /// 0 to 31, of this node only.
    int Layer() const { return layer_; }
    void SetLayer(int layer);
    const std::string& Tag() const { return tag_; }
    void SetTag(std::string tag) { tag_ = std::move(tag); }

    /// For nodes at the top of the tree: they and their children survive the loading of scenes.
    void KeepAcrossSceneLoads();
    /// Makes a template itself part of the scene, in its local pose. The hooks of its components run now.
    void Enter(Node* parent = nullptr);

    // The tree.
    Node* Parent() const;
    /// Null puts the node at the top. Without `keepWorld` the local pose stays.
    void SetParent(Node* parent, bool keepWorld = true);
    bool IsBelow(const Node* other) const;
    int ChildCount() const { return static_cast<int>(children_.size()); }
    Node* Child(int index) const { return base::At(children_, index); }
    const std::vector<Node*>& Children() const { return children_; }
    /// A direct child, or one further down by a path "a/b"; inactive ones too. Null when there is none.
    Node* FindChild(std::string_view path) const;
    int SiblingIndex() const;
    /// Out of range: the last place.
    void SetSiblingIndex(int index);

    /// The rectangle of a canvas node; null for others.
    RectTransform* GetRect() const { return rect_; }

    // Components. Look-ups match derived classes and interfaces, and give null when there is none.
    template<class T>
    T* Add();
    Component* Add(const base::ClassInfo& type);
    template<class T>
    T* Get() const;
    template<class T>
    T* GetOrAdd();
    /// By registered class name, derived classes included.
    Component* Get(std::string_view className) const;
    const std::vector<Component*>& Components() const { return components_; }
    /// The node itself first, then depth first.
    template<class T>
    T* GetBelow(bool inactiveToo = false) const;
    template<class T>
    std::vector<T*> AllBelow(bool inactiveToo = false) const;
    template<class T>
    T* GetAbove() const;
    /// Active components of the type in all loaded scenes, kept nodes included.
    template<class T>
    static std::vector<T*> FindAll() {
        return Top().AllBelow<T>();
    }

    /// Calls the registered operation on every component of this node, and of the nodes below on request, that has it;
    /// gives the number of calls. Inactive nodes get none.
    int Call(std::string_view operation, const base::VariantList& arguments = {}, bool below = false);
    /// Calls a hook of every component, each guarded by itself; disabled ones too on request.
    template<class... P, class... A>
    void Notify(bool disabledToo, void (Component::*hook)(P...), A&&... arguments);

    // The pose.
    Vec3 Position() const { return World().position; }
    Quat Rotation() const { return World().rotation; }
    Vec3 EulerAngles() const { return Rotation().EulerAngles(); }
    /// As far as turned parents with uneven scales allow one to say.
    Vec3 LossyScale() const;
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetEulerAngles(Vec3 degrees) { SetRotation(Quat::Euler(degrees)); }
    Vec3 LocalPosition() const { return localPosition_; }
    Quat LocalRotation() const { return localRotation_; }
    Vec3 LocalEulerAngles() const { return localRotation_.EulerAngles(); }
    Vec3 LocalScale() const { return localScale_; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalEulerAngles(Vec3 degrees) { SetLocalRotation(Quat::Euler(degrees)); }
    void SetLocalScale(Vec3 scale);

    Vec3 Right() const { return Rotation() * Vec3::Right; }
    Vec3 Up() const { return Rotation() * Vec3::Up; }
    Vec3 Forward() const { return Rotation() * Vec3::Forward; }
    /// In full 3D; a zero direction changes nothing.
    void SetForward(Vec3 direction, Vec3 up = Vec3::Up);
    void LookAt(Vec3 point, Vec3 up = Vec3::Up) { SetForward(point - Position(), up); }

    /// Local to world, with rotation and scale, and back.
    Vec3 TransformPoint(Vec3 point) const;
    Vec3 InverseTransformPoint(Vec3 point) const;
    /// Rotation only.
    Vec3 TransformDirection(Vec3 direction) const { return Rotation() * direction; }
    Vec3 InverseTransformDirection(Vec3 direction) const { return Rotation().Inverse() * direction; }

private:
    friend class Component;
    friend class PhysicsWorld;
    friend class Frame;
    friend class RectTransform;
    friend class Scenes;

    /// The columns are what the local axes become in the world.
    struct WorldPose {
        Vec3 position;
        Quat rotation;
        Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
    };

    explicit Node(std::string name);
    /// The node above all others. Nodes without a parent, and those below them, are templates.
    static Node& Top();

    /// The quit hooks, then the end of every node.
    static void EndAll();
    /// Destroys the nodes at the top that belong to the scene.
    static void EndScene(std::int32_t scene);
    /// Makes templates the nodes of a new scene.
    static void EnterScene(const std::vector<Ref<Node>>& templates, std::int32_t scene);
    template<class... P, class... A>
    static void NotifyAll(void (Component::*hook)(P...), A... arguments);

    static void CheckParent(const Node* parent);
    void Attach(Component* component);
    void TellChildrenChanged();
    void Link(Node* parent);
    void Unlink();
    void End() override;
    void RunDestroyHooks();
    void Retire();

    void UpdateActive();
    static void SyncFrom(std::size_t begin);
    void SpreadActive(bool active, std::vector<Component*>& reached);
    /// Without `turned` the axes are as before, here and below.
    void Moved(bool turned = true);
    const WorldPose& World() const;

    Node* FindActive(std::string_view path, bool anywhere) const;
    template<class T, class F>
    bool Walk(bool inactiveToo, F&& visit) const;

    static constexpr std::int32_t KeptScene = -1;

    std::string name_, tag_;
    std::vector<Node*> children_;
    std::vector<Component*> components_;
    Node* parent_ = nullptr;
    RectTransform* rect_ = nullptr;

    Vec3 localPosition_;
    Quat localRotation_;
    Vec3 localScale_ = Vec3::One;
    mutable WorldPose world_;
    // never true below a node where they are false
    mutable bool worldKnown_ = false;
    mutable bool axesKnown_ = false;
    bool watched_ = false; // some component asked for OnMoved or OnChildrenChanged

    bool activeSelf_ = true;
    bool active_ = false;
    std::int8_t layer_ = 0;
    std::int32_t scene_ = 0; // of nodes at the top
};

template<class T>
T* Node::Add() {
    T* component = new T();
    Attach(component);
    return component;
}

template<class T>
T* Node::Get() const {
    for (Component* component : components_) {
        if (component->IsDoomed()) continue;
        if (T* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
}

template<class T>
T* Node::GetOrAdd() {
    T* component = Get<T>();
    return component ? component : Add<T>();
}

template<class T, class F>
bool Node::Walk(bool inactiveToo, F&& visit) const {
    if (IsDoomed() || (!inactiveToo && !active_)) return false;
    for (Component* component : components_) {
        if (component->IsDoomed()) continue;
        T* found = dynamic_cast<T*>(component);
        if (found && visit(found)) return true;
    }
    for (const Node* child : children_)
        if (child->Walk<T>(inactiveToo, visit)) return true;
    return false;
}

template<class T>
T* Node::GetBelow(bool inactiveToo) const {
    T* result = nullptr;
    Walk<T>(inactiveToo, [&](T* found) { return result = found; });
    return result;
}

template<class T>
std::vector<T*> Node::AllBelow(bool inactiveToo) const {
    std::vector<T*> result;
    Walk<T>(inactiveToo, [&](T* found) {
        result.push_back(found);
        return false;
    });
    return result;
}

template<class T>
T* Node::GetAbove() const {
    for (const Node* node = this; node; node = node->parent_)
        if (T* found = node->Get<T>()) return found;
    return nullptr;
}

template<class... P, class... A>
void Node::Notify(bool disabledToo, void (Component::*hook)(P...), A&&... arguments) {
    for (std::size_t i = 0; i < components_.size();) {
        Component* component = components_[i];
        if (disabledToo ? component->creation_ == Component::Creation::Done : component->on_)
            base::Guard("component hook", [&] { (component->*hook)(arguments...); });
        if (i < components_.size() && components_[i] == component) ++i; // else the hook removed it
    }
}

template<class... P, class... A>
void Node::NotifyAll(void (Component::*hook)(P...), A... arguments) {
    for (Component* component : FindAll<Component>())
        if (!component->IsEnded()) base::Guard("application hook", [&] { (component->*hook)(arguments...); });
}

} // namespace engine
