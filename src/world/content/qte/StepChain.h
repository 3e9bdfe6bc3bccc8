#pragma once

#include "resources/bundles/Requests.h"
#include "resources/tables/Float3.h"
#include "world/qte/QTEBase.h"

#include <functional>

/// What a row says of one step.
struct QTEStep {
    std::string clip;
    std::vector<int> eventIDs;          // the timelines of the player, the monster, and the riders of both
    float slowFactor = 0, slowTime = 0; // of its prompt; the time is real
    int touchCount = 0;
    int sound = 0; // when its prompt closes; without one at its start
};

// The columns of a step, in the `Fields` of a row.
#define QTE_CLIP_FIELDS(name, step) v(name "Clip", step.clip), v(name "EventID", step.eventIDs, base::StoredArray())
#define QTE_SLOW_FIELDS(name, step) v(name "SlowFactor", step.slowFactor), v(name "SlowTime", step.slowTime)
#define QTE_STEP_FIELDS(n) QTE_CLIP_FIELDS("step" #n, step##n), QTE_SLOW_FIELDS("step" #n, step##n)
#define QTE_SOUND_STEP_FIELDS(n) QTE_STEP_FIELDS(n), v("step" #n "Sound", step##n.sound)

/// A quick-time event in which both roles play one clip after another. A step may ask for a gesture, in slow motion,
/// until that comes or the time is up. Nothing fails: a miss only goes without praise.
class StepChain : public QTEBase, public Com::Res::IResourceLoadEvent {
public:
    enum class Ask { Nothing, Left, Right, Up, Down, OneTap, Taps };

    base::Life Life() const override { return Tracked::Life(); }
    void Play() final;
    void Update() override;
    void Stop() final;
    bool Finished() const final { return !isRunning_; }
    /// For the log: "QTEBoss1003[7]:Step2".
    std::string ToString() const;

protected:
    using Action = std::function<void()>;
    struct Step {
        QTEStep row;
        Ask ask = Ask::Nothing;
        Action onStart = {}, onClosed = {};
        const char* tapLog = nullptr; // goes to the log with each tap
    };

    /// What the script does for Play and for Stop.
    virtual void Prepare() = 0;
    virtual void Undo() {}
    /// Both roles go from the places of the film to where it leaves them, also when it is cut off.
    virtual void LeaveStage() {}
    /// The player's clip has to call back at its end.
    virtual void PlayClips(const QTEStep& step, CallBack onEnd);
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override;

    /// Each step begins when the player's clip of the one before has ended.
    void RunSteps(std::vector<Step> steps, Action then);
    /// Loads an animated object for the camera to go with, in the place of the one before. One that doesn't come stops
    /// the event.
    void LoadRig(int id, std::function<void(engine::Node& rig)> onReady);
    /// The monster can't be hurt or targeted, until the stop or for good.
    void ProtectMonster(bool forGood);
    void KillOthers(bool onlyMonsters) const;
    void PlaySound(int id) const;

    static void PlayClip(Role* role, const QTEStep& step, std::size_t eventIndex, CallBack onEnd = {});
    static void PlayIdle(Role* role) { PlayClip(role, {.clip = "idle"}, 0); }
    static void Place(Role* role, Float3 position);
    static void Place(Role* role, Float3 position, Float3 angles);

    std::string state_ = "None"; // what the log calls its present step
    /// The player's clip, whose end leads on. Another one in its place ends the event.
    std::string awaitedClip_;
    bool liftsPlayer_ = false; // off the ground, where a stop in the middle must not leave him
    bool isOnStage_ = false;   // until LeaveStage

private:
    void NextStep();
    void OpenWindow(const Step& step);
    void OnTap();
    void CloseWindow();
    void DropRig();

    bool isRunning_ = false, isWindowOpen_ = false, isProtectionLent_ = false;
    std::vector<Step> steps_;
    std::size_t next_ = 0;
    Action then_;
    base::Ref<engine::Node> _cameraObj;
    int rigLoads_ = 0;
    std::optional<float> patience_;            // seconds that are left from asking for a rig until steps run
    std::function<void(engine::Node&)> onRig_; // while one loads
};

/// With a row of its own class.
template<class R, class Chain = StepChain>
class ChainOf : public Chain {
public:
    using Row = R;
    bool HasOwnRow() const override { return dynamic_cast<const R*>(&this->GetData()) != nullptr; }

protected:
    const R& Data() const { return static_cast<const R&>(this->GetData()); }
};
