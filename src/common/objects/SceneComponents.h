#pragma once

#include "common/objects/SingletonKemo.h"

namespace Common {

/// Marks a node with the logic object that owns it, so that a collider leads back to its role.
class MarkObject : public engine::Component {
public:
    base::ObjectRef owner;
};

/// Runs the routines of code that is no component itself.
class CoroutineManager : public SingletonKemo<CoroutineManager> {};

/// Publishes the component of this class that was made last.
class TempFlag : public engine::Component {
public:
    static inline base::Ref<TempFlag> instance;

private:
    void OnAdded() override { instance = this; }
};

} // namespace Common
