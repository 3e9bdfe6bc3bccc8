#include "base/Statics.h"

#include <mutex>
#include <vector>

namespace base {

namespace {
struct Entry {
    ResetStage stage;
    std::function<void()> clear;
};
struct Registry {
    std::mutex mutex; // a worker may be the first to need something process-wide
    std::vector<Entry> entries;

    /// Empty when nothing is left.
    std::function<void()> TakeNext() {
        std::lock_guard lock(mutex);
        if (entries.empty()) return {};
        auto next = entries.end() - 1;
        for (auto entry = entries.begin(); entry != entries.end(); ++entry)
            if (entry->stage < next->stage || (entry->stage == next->stage && entry > next)) next = entry;
        auto clear = std::move(next->clear);
        entries.erase(next);
        return clear;
    }
};
Registry& TheRegistry() {
    static auto* registry = new Registry;
    return *registry;
}
} // namespace

void Statics::OnReset(ResetStage stage, std::function<void()> clear) {
    Registry& registry = TheRegistry();
    std::lock_guard lock(registry.mutex);
    registry.entries.push_back({stage, std::move(clear)});
}

void Statics::Reset() {
    // Clearing one object may bring another to life, so the next one is looked up afresh each time.
    while (const auto clear = TheRegistry().TakeNext()) clear();
}

} // namespace base
