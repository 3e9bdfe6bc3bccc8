#pragma once

#include "engine/tween/TweenChain.h"
#include "world/level/MediaItems.h"

/// Shows or hides a marked object.
struct ActiveConfigItem {
    int ID = 0;
    bool isActive = false;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("isActive", isActive);
    }
};

/// Moves one along a configured path.
struct MoveConfigItem {
    int ID = 0;
    int pathID = 0;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("pathID", pathID);
    }
};

/// A step: all that happens together after a delay.
struct CheckpointActiveConfigItem {
    std::string name;
    float delay = 0;
    std::vector<ActiveConfigItem> actives;
    std::vector<EffectPairConfigItem> effects;
    std::vector<SoundPairConfigItem> sounds;
    std::vector<AnimationPairConfigItem> anims;
    std::vector<MoveConfigItem> moves;
    std::vector<std::string> messages;
    int camera = 0, shake = 0; // a path and a shake; 0 for none

    template<class V>
    void Fields(V& v) {
        v("name", name);
        v("delay", delay);
        v("actives", actives, base::StoredArray());
        v("effects", effects, base::StoredArray());
        v("sounds", sounds, base::StoredArray());
        v("anims", anims, base::StoredArray());
        v("moves", moves, base::StoredArray());
        v("messages", messages, base::StoredArray());
        v("camera", camera);
        v("shake", shake);
    }
};

/// A line: steps that start together, each with its own delay.
struct CheckpointActiveLineConfigItem {
    std::vector<CheckpointActiveConfigItem> actives;

    bool IsHaveControlCamera() const;

    template<class V>
    void Fields(V& v) {
        v("actives", actives, base::StoredArray());
    }
};

class CheckpointActiveConfigItemFunc final : public LevelRunner {
public:
    /// Objects that the map lacks are left out. ArgumentError for one that is named twice in a list.
    explicit CheckpointActiveConfigItemFunc(const CheckpointActiveConfigItem& data);

    /// Its delay and its longest path. It ends so long after it has acted.
    float Duration() const { return duration; }
    bool IsFlying() const { return static_cast<bool>(cameraTween); }
    void SetOnEnd(CallBack callback) { onEnd = std::move(callback); }
    void Active() override { After(Data.delay, {this, &CheckpointActiveConfigItemFunc::Act}); }
    /// Restores the objects that it switches and animates, and those that are still on their way.
    void Cleanup() override;

private:
    void Act();
    void End(unsigned run);
    void StopCamera();
    /// Objects with no more than so many seconds to go are left to arrive.
    void StopMoves(float grace);

    CheckpointActiveConfigItem Data;
    std::vector<std::pair<base::Ref<MarkSceneObject>, bool>> markActives;
    std::vector<std::pair<base::Ref<MarkSceneObject>, int>> markMoves; // with their paths
    std::vector<std::pair<engine::TweenPtr, base::Ref<MarkSceneObject>>> tweenMoves;
    std::vector<std::unique_ptr<LevelRunner>> anims, sounds, effects;
    engine::TweenPtr cameraTween;
    float duration = 0;
    unsigned run_ = 0; // counts the times that it has acted; the last one has the moves and the camera
    CallBack onEnd;
};

/// Ends with its longest step; one without steps never does. Spent after `Cleanup`.
class CheckpointActiveLineConfigItemFunc final : public LevelRunner {
public:
    explicit CheckpointActiveLineConfigItemFunc(const CheckpointActiveLineConfigItem& data);

    CallBack OnEnd;

    void SetOnEnd(CallBack onEnd) { OnEnd = std::move(onEnd); }
    bool IsEmpty() const { return actives.empty(); }
    void Active() override { CleanupFunc::Active(actives); }
    void Cleanup() override { CleanupFunc::Cleanup(actives); }

private:
    std::vector<std::unique_ptr<CheckpointActiveConfigItemFunc>> actives;
};
