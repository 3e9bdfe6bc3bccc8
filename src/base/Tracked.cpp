/*
 * Hands out the slots in which the lives of tracked objects are counted, and frees retired objects
 * in batches. A `Tracked` takes a slot when it is built and gives it back when it is destroyed; a
 * `Life` keeps the slot and its count, so an outdated one shows by comparing numbers. Slots are
 * used again, but their counts go on.
 */
#include "base/Tracked.h"

#include <vector>

namespace base {

namespace {

// Never destroyed: tracked statics may outlive any other static.
struct LifeTable {
    std::vector<std::uint32_t> free;
    std::uint32_t used = 1; // slot 0 means "no object"
    std::uint32_t capacity = 0;
};
LifeTable& Table() {
    static auto* table = new LifeTable;
    return *table;
}

struct Retired {
    void* object;
    void (*free)(void*);
};
std::vector<Retired>& RetiredObjects() {
    static auto* retired = new std::vector<Retired>;
    return *retired;
}

} // namespace

Life::Entry* Life::table_ = nullptr;

std::uint32_t Tracked::Take() {
    LifeTable& table = Table();
    std::uint32_t slot;
    if (!table.free.empty()) {
        slot = table.free.back();
        table.free.pop_back();
    } else {
        if (table.used >= table.capacity) {
            const std::uint32_t capacity = table.capacity ? table.capacity * 2 : 1024;
            auto* grown = new base::Life::Entry[capacity];
            std::copy(base::Life::table_, base::Life::table_ + table.capacity, grown);
            delete[] base::Life::table_;
            base::Life::table_ = grown;
            table.capacity = capacity;
        }
        slot = table.used++;
    }
    auto& entry = base::Life::table_[slot];
    // Counting on keeps numbers of earlier users apart: the first user of a slot gets life 1,
    // GiveBack makes it 2, and the next user starts with life and birth 3, so an old number 1 lies
    // below the birth.
    entry.birth = ++entry.life;
    entry.alive = true;
    return slot;
}

void Tracked::GiveBack(std::uint32_t slot) noexcept {
    auto& entry = base::Life::table_[slot];
    ++entry.life;
    entry.alive = false;
    Table().free.push_back(slot);
}

void RetireErased(void* object, void (*free)(void*)) { RetiredObjects().push_back({object, free}); }

void FreeRetired() {
    auto& retired = RetiredObjects();
    while (!retired.empty()) {
        std::vector<Retired> batch;
        // Destructors may retire more objects while the batch runs; these land in the emptied
        // vector, not in the one being walked.
        batch.swap(retired);
        for (const Retired& entry : batch) entry.free(entry.object);
        if (retired.empty()) {
            batch.clear();
            retired.swap(batch); // keeps the memory for the next frame
            return;
        }
    }
}

} // namespace base
