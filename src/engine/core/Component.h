#pragma once

#include "base/Variant.h"
#include "engine/core/Object.h"

#include <cstdint>
#include <optional>

namespace engine {

class Collider;
class Collision;
class Node;
class Routine;
class RoutineHandle;

/// A part of a node. The hooks below are called by the engine, each guarded by itself.
///
/// Its constructor knows no node yet. Per-frame hooks reach only components that ask for them there, so idle ones cost
/// nothing:
///
///     RoleMotion() { Wants(EachFrame | EachFixedStep); }
class Component : public Object {
public:
    Node* GetNode() const { return node_; }
    const std::string& Name() const override;
    void SetName(std::string name) override;

    bool IsEnabled() const { return enabled_; }
    /// A disabled component gets no per-frame hooks; contacts and calls by name still reach it.
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const;

    /// Runs the routine up to its first wait, then goes on with it in later frames. It ends with this component at the
    /// latest.
    RoutineHandle StartRoutine(Routine routine);

    /// Calls a registered operation of this component's class. Nothing comes back when there is none.
    std::optional<base::Variant> Call(std::string_view operation, const base::VariantList& arguments = {});

    // Life. On an inactive node OnAdded waits for the first activation; without it OnDestroyed never comes.
    virtual void OnAdded() {}      // inside Node::Add or Instantiate
    virtual void OnEnabled() {}    // whenever enabled on an active node, right after OnAdded the first time
    virtual void OnFirstFrame() {} // once, before the first per-frame hook
    virtual void OnDisabled() {}   // also before OnDestroyed
    virtual void OnDestroyed() {}

    // Per frame, see Wants.
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnFixedStep() {}
    /// After updates and routines: clips and sounds go on.
    virtual void OnAnimate() {}
    /// Before the cameras draw, when there is one.
    virtual void OnWillRender() {}
    /// The node's place, rotation or scale in the world changed, by itself or with a parent. Called inside the setter,
    /// and then not again until the pose was read: only take a note.
    virtual void OnMoved() {}

    // Physics.
    virtual void OnTriggerEnter(Collider&) {}
    virtual void OnTriggerStay(Collider&) {}
    virtual void OnTriggerExit(Collider&) {}
    virtual void OnCollisionEnter(const Collision&) {}
    virtual void OnCollisionExit(const Collision&) {}

    // Animation. Root motion comes every frame, also when it is zero.
    virtual void OnRootMotion() {}
    virtual void OnIkPass(int /*layer*/) {}
    virtual void OnAnimationApplied() {}

    // The tree and the canvas.
    virtual void OnBeforeParentChange() {}
    virtual void OnParentChanged() {}
    /// Children came, went, changed their order, activity or size. Only take a note; see Wants.
    virtual void OnChildrenChanged() {}
    /// The node's rectangle has another size or pivot.
    virtual void OnRectChanged() {}
    virtual void OnCanvasGroupChanged() {}
    virtual void OnCanvasHierarchyChanged() {}

    // The application.
    virtual void OnPaused(bool /*paused*/) {}
    virtual void OnQuitting() {}

    /// Authored members, see base/Fields.h. Derived classes begin their own list with this one.
    template<class V>
    void Fields(V& v) {
        v("enabled", enabled_);
    }

protected:
    Component() = default;

    enum FrameHooks : std::uint8_t {
        EachFrame = 1,
        EachLateFrame = 2,
        EachFixedStep = 4,
        EachAnimation = 8,
        EachRender = 16,
        EachMove = 32,
        EachChildChange = 64
    };
    /// For the constructor. Components with a lower priority come first, then the older ones; the client keeps its
    /// priorities in one table.
    void Wants(unsigned hooks) { wanted_ |= static_cast<std::uint8_t>(hooks); }
    void SetPriority(std::int16_t priority) { priority_ = priority; }

    void End() override;

private:
    friend class Node;
    friend class FrameList;
    friend class FrameLoop;
    friend class Routines;

    /// The component has got its node; for templates too, which get no hooks.
    virtual void OnAttached() {}
    /// Brings the hooks in line with the present state of component and node.
    void Sync();
    void JoinFrame();
    void LeaveFrame();
    void RunDestroyHook();
    void Retire();

    enum class Creation : std::uint8_t { Waiting, Running, Done, Destroyed };

    Node* node_ = nullptr;
    std::int32_t frameSlots_[5] = {-1, -1, -1, -1, -1};
    std::int16_t priority_ = 0;
    std::uint8_t wanted_ = 0;
    Creation creation_ = Creation::Waiting;
    bool enabled_ = true;
    bool on_ = false; // the last of OnEnabled and OnDisabled was OnEnabled
    bool started_ = false;
    bool hasRoutines_ = false;
};

} // namespace engine
