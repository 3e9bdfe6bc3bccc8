#pragma once

#include "engine/core/NameId.h"
#include "engine/core/Object.h"

#include <vector>

namespace engine {

class Node;

/// A movement of known length. Most are rows of a table: nothing of them shows but their progress.
class AnimationClip : public Asset {
public:
    /// Moves a node below the animated one through its keys, in a straight way from each to the next.
    struct Track {
        struct Key {
            float time = 0;
            Vec3 position, angles; // local

            template<class V>
            void Fields(V& v) {
                v("time", time);
                v("position", position);
                v("angles", angles);
            }
        };
        std::string node; // a path; empty for the animated node itself
        std::vector<Key> keys;

        template<class V>
        void Fields(V& v) {
            v("node", node);
            v("keys", keys);
        }
    };

    float length = 1; // seconds
    bool loop = false;
    Vec3 rootMovement;  // over the whole clip, in the node's own space
    float rootTurn = 0; // degrees about the up axis, over the whole clip
    std::vector<Track> tracks;

    /// Puts the nodes where the tracks have them at that time.
    void Pose(Node& root, float time) const;

    template<class V>
    void Fields(V& v) {
        v("length", length);
        v("loop", loop);
        v("rootMovement", rootMovement);
        v("rootTurn", rootTurn);
        v("tracks", tracks);
    }
};

/// The states that an animator can play, each with its clip. The first one of a layer is where the layer begins.
class AnimatorController : public Asset {
public:
    struct State {
        std::string name;
        Ref<AnimationClip> clip;
        int layer = 0;
        mutable int id = 0; // of the name, once it was needed

        template<class V>
        void Fields(V& v) {
            v("name", name);
            v("clip", clip);
            v("layer", layer);
        }
    };
    std::vector<State> states;

    /// Null when there is none.
    const State* Find(NameId state, int layer) const;

    template<class V>
    void Fields(V& v) {
        v("states", states);
    }
};

} // namespace engine
