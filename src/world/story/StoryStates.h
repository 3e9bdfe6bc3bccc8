#pragma once

#include "world/story/StoryInfo.h"

/// What the steps of one kind do. The story player keeps their time; this base is the kinds that do nothing.
class BaseStoryState {
public:
    using Row = std::shared_ptr<const StoryInfo>;

    virtual ~BaseStoryState() = default;
    /// Null for an unknown kind.
    static std::unique_ptr<BaseStoryState> Create(StoryStateType type);

    Row storyInfo = std::make_shared<StoryInfo>(); // the last that it was given

    virtual void Enter() {}
    /// The story is skipped past its row.
    virtual void Jump() {}
    /// With `isDelete` the story is torn down, and what the row has made goes with it.
    virtual void Exit(bool /*isDelete*/) {}
    /// The player skips the story: what its rows have begun comes to its end at once.
    virtual void OnSkip() {}
    /// The story is about to end before its last step.
    virtual void OnCutShort() {}
    /// The story is over, in whichever step: nothing of this kind may keep hold of the camera.
    virtual void OnStoryEnd() {}
    virtual void OnMapLeft() {}
};
