#pragma once

#include "base/Variant.h"
#include "common/framework/LogicObject.h"
#include "common/objects/CallBack.h"

class BaseStoryState;
class StoryInfo;
enum class EventDefine : int;
enum class StoryStateType : int;

/// Plays the stories of the table: chains of steps, one after another, beside one global step for the whole story. It
/// takes the input, the panels and the other characters from the player, and gives them back at the end.
class StoryManager : public LogicObject {
public:
    StoryManager();
    ~StoryManager() override;
    int OnUpdate() override;

    bool IsRuning() const { return isRuning; }
    /// Whether a story is being told to the player, also where there is no manager.
    static bool IsTelling();
    /// Whether the loading screen still hides what a story shows. It stays a while longer than the load.
    static bool IsScreenCovered();
    /// Nothing happens while one runs. With `jump` it stands in for a story that was skipped, and can't be skipped.
    void StartStory(int storyId, CallBack callBack = {}, bool jump = false);
    /// After the one that runs, on whose end the rest of a level or a quest may hang, too, and not behind the screen of
    /// a map that loads. One that runs or waits already isn't played twice, and one without a row doesn't wait.
    void StartWhenFree(int storyId);
    /// The player's skip, where the story allows it. The steps that have lasting effects still happen.
    void JumpStory();
    // Those that wait for its end are forgotten by these.
    /// Ends it, and takes away all that it has made.
    void ExitStory();
    /// Ends it where it is.
    void EndStory();
    /// Exits it, and forgets what earlier ones have left to later ones.
    void LeaveMap();

    /// The steps of a kind share one object. For an unknown kind one that does nothing.
    BaseStoryState& GetStroyState(StoryStateType type);

private:
    using Row = std::shared_ptr<const StoryInfo>;
    /// A step that runs.
    struct Step {
        BaseStoryState* state = nullptr;
        float runTime = 0;
        bool isEnterNext = false; // it has handed over
    };

    void OnStory(EventDefine id, const base::VariantList& param);
    bool IsFree() const;
    void StartNext();
    void InitStory(int storyId);
    void EnterFirstStep();
    /// In the place of the global or the current step, as its kind says.
    void EnterStep(const Row& row);
    void Execute(Step& step);
    void JumpNextStory(int nextStoryID, bool isDelete);
    void Finish(bool isDelete);
    void SetCtrState(bool active);

    bool isRuning = false;
    unsigned run_ = 0; // counts the starts and ends: steps and callbacks may cause either
    std::vector<std::unique_ptr<BaseStoryState>> StateDict; // by kind
    Step current_, global_;
    Row first_; // waits for the loading screen to go
    float started_ = 0;
    Row currentStoryInfo; // entered last
    int currentStartStoryID = 0, jumpStoryID = 0;
    bool canJump = true;
    CallBack onCallBack;
    std::vector<int> waiting_; // for the end of that which runs, or for their map
};
