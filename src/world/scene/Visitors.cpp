/*
 * Turns the contacts of single colliders into the coming and going of their owners. Enter and Exit
 * keep an entry for a collider, and an entry whose collider left with its body still counts for a
 * short while, so that a change of body is no departure.
 */
#include "world/scene/Visitors.h"

#include "common/objects/SceneComponents.h"
#include "engine/core/Time.h"

namespace {

/// Nobody for what is no body, or one that nobody has any more.
base::ObjectRef OwnerOf(const engine::Collider& collider) {
    const auto* mark = collider.GetNode()->Get<Common::MarkObject>();
    return mark ? mark->owner : base::ObjectRef();
}

} // namespace

bool Visitors::Enter(engine::Collider& collider) {
    const base::ObjectRef who = OwnerOf(collider);
    if (!who) return true;
    const bool isNew = !Has(who);
    // Has is asked before this, because an entry that was put away may still count for him and is
    // thrown out here.
    std::erase_if(entries_, [&](const Entry& entry) {
        return !entry.who || !entry.collider || entry.putAway || entry.collider == &collider;
    });
    entries_.push_back({who, &collider});
    return isNew;
}

void Visitors::Exit(const engine::Collider& collider) {
    const auto entry = std::ranges::find(entries_, &collider, [](const Entry& known) { return known.collider.Get(); });
    if (entry == entries_.end()) return;
    // A collider that is switched off or has another owner by now went with its body: its entry
    // gets a time instead of being erased.
    const bool isStillHis = collider.GetNode()->ActiveInHierarchy() && entry->who == OwnerOf(collider);
    if (isStillHis || !entry->who)
        entries_.erase(entry);
    else
        entry->putAway = {engine::Time::Now(), engine::Time::FrameCount()};
}

bool Visitors::Has(const base::ObjectRef& who) const {
    // Until the next body has been noticed, however short or long the frames are.
    constexpr float ChangeTime = 0.1f;
    constexpr int ChangeFrames = 2;
    // Either limit is enough: at 100 frames per second the 0.1 seconds last longer, with frames of
    // 0.2 seconds the two frames do.
    const auto isChanging = [](const Moment& putAway) {
        return engine::Time::Now() - putAway.time < ChangeTime ||
               engine::Time::FrameCount() - putAway.frame <= ChangeFrames;
    };
    return std::ranges::any_of(entries_, [&](const Entry& entry) {
        return entry.who == who && (!entry.putAway || isChanging(*entry.putAway));
    });
}

bool Visitors::Touches(const base::ObjectRef& who) const {
    return std::ranges::any_of(
        entries_, [&](const Entry& entry) { return entry.who == who && entry.collider && !entry.putAway; });
}
