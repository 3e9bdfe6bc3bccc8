#pragma once

#include "base/Math.h"
#include "base/Tracked.h"

#include <string>
#include <utility>

namespace engine {

using base::Quat;
using base::Ref;
using base::Vec2;
using base::Vec3;

/// Base of everything the engine owns: nodes, their components, assets. Others hold a Ref, which is null once the
/// object was destroyed.
class Object : public base::Tracked {
public:
    virtual ~Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    /// Never 0 and never given twice.
    int InstanceId() const { return instanceId_; }
    /// A component has the name of its node.
    virtual const std::string& Name() const = 0;
    virtual void SetName(std::string name) = 0;

    /// Destroy was called and acts at the end of this frame.
    bool IsDoomed() const { return doomed_; }
    /// Only its memory is left, until the end of the frame.
    bool IsEnded() const { return ended_; }

protected:
    Object();
    /// Runs the last hooks, leaves the tree and retires the object with all that belongs to it.
    virtual void End() = 0;
    void RetireThis();

private:
    friend void Destroy(Ref<Object> object, float delay);
    friend void DestroyNow(Ref<Object> object);

    int instanceId_;
    bool doomed_ = false;
    bool ended_ = false;
};

/// Takes effect at the end of the frame, or of the frame in which so many game seconds have passed. Until then the
/// object answers, keeps its place among its siblings and its references stay valid, but component look-ups skip it.
/// Nothing happens for null.
void Destroy(Ref<Object> object, float delay = 0);
/// Takes effect at once; only the memory stays until the end of the frame, so an object may destroy itself in its own
/// hooks.
void DestroyNow(Ref<Object> object);

/// What nodes and components share: sprites, clips, materials, texts. Made with NewAsset.
class Asset : public Object {
public:
    const std::string& Name() const override { return name_; }
    void SetName(std::string name) override { name_ = std::move(name); }

protected:
    void End() override;

private:
    std::string name_;
};

/// The engine owns the object, an asset or a template, until it is destroyed, by hand or with its bundle.
void Adopt(Object* object);
void Disown(Object* object);

template<class T, class... A>
T* NewAsset(A&&... arguments) {
    T* asset = new T(std::forward<A>(arguments)...);
    Adopt(asset);
    return asset;
}

} // namespace engine
