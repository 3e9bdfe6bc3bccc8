#include "base/Statics.h"

#include <mutex>
#include <vector>

namespace base {

namespace {
struct Entry {
    ResetStage stage;
    std::function<void()> clear;
};
struct Entries {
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
Entries& All() {
    static auto* all = new Entries;
    return *all;
}
} // namespace

void Statics::OnReset(ResetStage stage, std::function<void()> clear) {
    Entries& all = All();
    std::lock_guard lock(all.mutex);
    all.entries.push_back({stage, std::move(clear)});
}

void Statics::Reset() {
    // Clearing one object may bring another to life, so the next one is looked up afresh each time.
    while (const auto clear = All().TakeNext()) clear();
}

} // namespace base
