#include "engine/core/FrameList.h"

#include "base/Log.h"

namespace engine {

void FrameList::Add(Component* component) {
    std::int32_t& slot = component->frameSlots_[kind_];
    if (slot >= 0) return;
    slot = static_cast<std::int32_t>(entries_.size());
    entries_.push_back({component->priority_ * (std::int64_t{1} << 32) + component->InstanceId(), component});
}

void FrameList::Remove(Component* component) {
    std::int32_t& slot = component->frameSlots_[kind_];
    if (slot < 0) return;
    entries_[static_cast<std::size_t>(slot)].component = nullptr;
    holes_ = true;
    slot = -1;
}

void FrameList::Settle() {
    if (!holes_ && settled_ == entries_.size()) return;
    const auto isHole = [](const Entry& entry) { return !entry.component; };
    const auto earlier = [](const Entry& a, const Entry& b) { return a.order < b.order; };
    const auto fresh = entries_.begin() + static_cast<std::ptrdiff_t>(settled_);
    std::sort(fresh, entries_.end(), earlier);
    std::inplace_merge(entries_.begin(), fresh, entries_.end(), earlier);
    entries_.erase(std::remove_if(entries_.begin(), entries_.end(), isHole), entries_.end());
    settled_ = entries_.size();
    holes_ = false;
    for (std::size_t i = 0; i < settled_; ++i) entries_[i].component->frameSlots_[kind_] = static_cast<std::int32_t>(i);
}

void FrameList::Run(void (Component::*hook)(), const char* where) {
    Settle();
    for (std::size_t i = 0; i < settled_; ++i)
        if (Component* component = entries_[i].component) base::Guard(where, [&] { (component->*hook)(); });
}

} // namespace engine
