/*
 * Poses nodes from keyed tracks and looks up controller states by name hash and layer. Pose writes
 * local position and rotation straight into the nodes, so a later call overrides an earlier one on
 * the same node.
 */
#include "engine/playback/AnimationClip.h"

#include "engine/core/Node.h"

namespace engine {

void AnimationClip::Pose(Node& root, float time) const {
    for (const Track& track : tracks) {
        Node* node = track.node.empty() ? &root : root.FindChild(track.node);
        if (!node || track.keys.empty()) continue;
        // Keys must be in order of time. Before the first key or after the last, both ends are the
        // same key and the share is 1. Keys at 0 and 2 with time 0.5 give 0.25.
        const auto next =
            std::find_if(track.keys.begin(), track.keys.end(), [&](const Track::Key& key) { return key.time > time; });
        const Track::Key& to = next == track.keys.end() ? track.keys.back() : *next;
        const Track::Key& from = next == track.keys.begin() ? to : next[-1];
        const float way = to.time - from.time, share = way > 0 ? (time - from.time) / way : 1;
        node->SetLocalPosition(Lerp(from.position, to.position, share));
        node->SetLocalRotation(Slerp(Quat::Euler(from.angles), Quat::Euler(to.angles), share));
    }
}

const AnimatorController::State* AnimatorController::Find(NameId wanted, int layer) const {
    for (const State& state : states) {
        // The hash is kept after the first lookup, so a later change of name goes unnoticed.
        if (!state.id) state.id = NameId(state.name);
        if (state.id == wanted && state.layer == layer) return &state;
    }
    return nullptr;
}

} // namespace engine
