#include "base/Statics.h"

#include <vector>

namespace base {

namespace {
struct Entry {
    ResetStage stage;
    std::function<void()> clear;
};
std::vector<Entry>& Entries() {
    static auto* entries = new std::vector<Entry>;
    return *entries;
}
} // namespace

void Statics::OnReset(ResetStage stage, std::function<void()> clear) { Entries().push_back({stage, std::move(clear)}); }

void Statics::Reset() {
    auto& entries = Entries();
    // Clearing one object may bring another to life, so look for the next one afresh each time.
    while (!entries.empty()) {
        auto next = entries.end() - 1;
        for (auto entry = entries.begin(); entry != entries.end(); ++entry)
            if (entry->stage < next->stage || (entry->stage == next->stage && entry > next)) next = entry;
        const auto clear = std::move(next->clear);
        entries.erase(next);
        clear();
    }
}

} // namespace base
