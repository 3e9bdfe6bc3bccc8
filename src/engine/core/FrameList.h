#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine {

/// The started and enabled components that want one kind of per-frame hook, by priority and then creation. Components
/// may join and leave while it runs; those who join are called from the next run on.
class FrameList {
public:
    explicit FrameList(int kind) : kind_(kind) {}

    void Add(Component* component);
    void Remove(Component* component);
    void Run(void (Component::*hook)(), const char* where);

private:
    struct Entry {
        std::int64_t order;
        Component* component; // null for one that has left
    };
    void Settle();

    int kind_;
    std::vector<Entry> entries_;
    std::size_t settled_ = 0; // the entries behind are new
    bool holes_ = false;
};

} // namespace engine
