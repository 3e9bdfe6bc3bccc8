#pragma once

#include "common/objects/CallBack.h"
#include "common/time/TimeActionBase.h"
#include "common/time/Timer.h"
#include "resources/tables/ConfigResourceFinder.h"
#include "resources/tables/LocalMapConfig.h"

class Role;
class TouchInputBase;

/// A quick-time event. Each script has a row class on this one.
struct QTEConfigItem {
    virtual ~QTEConfigItem() = default;

    int ID = 0;
    base::ClassName scriptType;
    std::string endMsg; // a text event for its end
    int controlID = 0;  // the player's animations meanwhile

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("scriptType", scriptType);
        v("endMsg", endMsg);
        v("controlID", controlID, ResourceMark);
    }
};

class QTEConfig : public LocalMapConfig<QTEConfig, QTEConfigItem> {};

/// Base of the scripted duels between the main player and a monster. A script's `Play` calls this one's, prepares its
/// scene and calls StartScreenClose; its steps begin in OnStartScreenClose, and the last one calls EndScreenClose. Its
/// `Stop` undoes what it has done itself and ends with this one's, which gives both roles back.
///
/// That ends the script's life: what it has bound with Bind, or as ThisLife, is never called after the stop.
class QTEBase : public base::Tracked, public ILocalTime {
public:
    enum class QTE_TYPE { NOMAL, LEFT, RIGHT, UP, DOWN, TAB_MORE, TAB_ONCE, KILL_MONSTER };
    enum class QTEEvaluate { QE_Excellent, QE_Great, QE_Good, QE_Bad };

    void SetData(base::Shared<const QTEConfigItem> data) { _data = std::move(data); }
    const QTEConfigItem& GetData() const { return *_data; }
    /// Whether its row is of the class that it needs.
    virtual bool HasOwnRow() const { return true; }
    void SetSelfAndOpp(Role& role, Role& monster);
    virtual void Play();
    virtual void Update() {}
    /// Also in the middle: slow motion, prompt, touch check, animations and the black screen all go.
    virtual void Stop();
    /// `Stop` for those outside: once, and whatever fails in the script's own, the player is given back.
    void ForceStop();
    virtual bool Finished() const = 0;
    virtual bool Destroyed() const { return Finished(); }
    bool IsStopped() const { return isStopped_; }
    /// Nothing else has taken the player since the start: a daze, a death or a walk ends the event.
    bool HoldsPlayer() const;

    float TimeScale() const override { return localtimeScale; }
    void SetLocalTimeScale(float scale) override { localtimeScale = scale; }

    // The prompts, which finishers and the fight input show too.
    /// The screen that holds them.
    static void ShowScreen(bool isShow, float time) { Prompt(QTE_TYPE::NOMAL, isShow, time); }
    static void ShowBossSlide(QTE_TYPE direction, float totalTime) { Prompt(direction, true, totalTime); }
    static void HideBossSlide(QTE_TYPE type) { Prompt(type, false, 0); }
    static void ShowMonsterSlideDown(bool isShow, float totalTime) {
        Prompt(QTE_TYPE::KILL_MONSTER, isShow, totalTime);
    }
    static void ShowTouchOnceQTap(float duration) { Prompt(QTE_TYPE::TAB_ONCE, true, duration); }
    static void HideTouchOnceQTap() { Prompt(QTE_TYPE::TAB_ONCE, false, 0); }
    static void ShowSlideEvaluateEffect(QTEEvaluate eva);
    static void ShowQTapEvaluateEffect(QTEEvaluate eva) { ShowSlideEvaluateEffect(eva); }
    /// Tells the screen of a success. Every one is excellent.
    static QTEEvaluate ParseEvaluate();
    static QTEEvaluate ParseTouchEvaluate(int count, int totalCount);
    /// Clears the reference.
    static void StopTouch(std::shared_ptr<TouchInputBase>& check);
    /// Ends slow motion.
    static void Recover();

protected:
    /// The screen is black, and the player has the animations of the row. This one fades back.
    virtual void OnStartScreenClose();
    /// The screen is black again. This one fades back and stops.
    virtual void OnEndScreenClose();
    void StartScreenClose();
    void EndScreenClose();
    /// The delay is in game time.
    void FadeInOutColor(base::Color from, base::Color to, float delay, CallBack call = {});

    /// An error in it is logged and stops the event, as does the loss of the monster.
    void Attempt(const std::function<void()>& step);
    /// An operation of this script as a callback, which is attempted.
    template<class Self, class... A>
    base::Delegate<void(A...)> Bind(void (Self::*operation)(A...)) {
        return base::Delegate<void(A...)>::Guarded(this, [this, operation](A... arguments) {
            Attempt([&] { (static_cast<Self*>(this)->*operation)(arguments...); });
        });
    }
    /// Unless the event has stopped by then.
    void After(float seconds, CallBack call, bool realTime = false);

    /// While it is off the player is invincible and can't be targeted, and has no input.
    void EnableFight(bool isEnable);
    void RecoverSelf();
    /// Shows the model of that type of weapon, whoever hides the weapons; none for a negative one.
    void ChangeWeapon(int weapontype);
    void RecoveWeapon();
    void SlowDown(float factor);
    float DeltaTime() const { return localtimeScale * engine::Time::Delta(); }

    void ShowQTap(int tCount, float duration);
    void TouchDownOnce();
    void HideQTap(int totalCount);
    /// A time above 0 means success.
    void HideOnceQTap(float stime);
    /// The prompt goes by itself.
    void HideSlideDown(bool success);

    static constexpr base::Color mWhitTo{1, 1, 1, 0}, mGrayTo{0, 0, 0, 1}; // the clear and the covered screen

    base::Ref<Role> _role, _monster;
    std::shared_ptr<TouchInputBase> touch; // the check of the present prompt
    int Score = 0;
    float slideTime = 0; // when the last slow motion began, in unscaled time
    int touchCount = 0, maxCount = 0;
    bool monsterStaysHeld = false;                                // after the event, too
    float startWtoB = 1, startBtoW = 1, endWtoB = 1, endBtoW = 1; // seconds of the four fades

private:
    static void Prompt(QTE_TYPE type, bool isShow, float time);
    void HoldOthers(bool isHeld);
    void HideWeapon(bool isHidden);
    void UseTempController();
    void RecoverController();
    void CleanUpSteps();

    base::Shared<const QTEConfigItem> _data;
    float localtimeScale = 1;
    bool isWeaponHidden_ = false, areOthersHidden_ = false, isAutoHeld_ = false;
    bool isFightOff_ = false, isSlow_ = false, isScreenCovered_ = false;
    bool hasTempController_ = false, isLoading_ = false, isEnding_ = false, isStopped_ = false;
};

/// A script with a row of its own class.
template<class T>
class QTEBaseT : public QTEBase {
public:
    using Row = T;
    bool HasOwnRow() const override { return dynamic_cast<const T*>(&GetData()) != nullptr; }

protected:
    const T& Data() const { return static_cast<const T&>(GetData()); }
};

/// Registers a script and, unless it is known already, its row class.
template<class Script>
base::ClassBuilder<Script> RegisterQTE(const std::string& name, const std::string& rowName) {
    using Row = typename Script::Row;
    if (!base::ClassOf<Row>()) base::ClassRegistry::Register<Row>(rowName).template Base<QTEConfigItem>();
    return base::ClassRegistry::Register<Script>(name).template Base<QTEBase>();
}
