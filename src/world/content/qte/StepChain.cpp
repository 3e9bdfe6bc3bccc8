/*
 * Runs a quick-time event as a list of clips, some with a prompt in slow motion. Play hands over
 * to the script's Prepare, which leads, directly or by way of LoadRig, to RunSteps; from there the
 * end of each of the player's clips calls NextStep, until the list is through and the script's own
 * continuation takes over. Update watches beside this: it stops the event when the monster or the
 * awaited clip is gone, gives up on loading that takes too long, and closes a prompt whose time is
 * up. Stop can cut in at any of these stages.
 */
#include "world/content/qte/StepChain.h"

#include "base/Format.h"
#include "common/framework/Man.h"
#include "common/gestures/TouchController.h"
#include "engine/core/Instantiate.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/bundles/ResourceManager.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleMotion.h"
#include "world/roles/RoleManager.h"

namespace {

// Each LoadRig starts this count anew and RunSteps ends it, so whatever else a script waits for in
// between falls under the same limit.
constexpr float PrepareAtMost = 20; // seconds

void Protect(Role& role, bool on) {
    role.SetStateValue(RoleStateValue::Invincible, on);
    role.SetStateValue(RoleStateValue::Not_Targetable, on);
}

} // namespace

void StepChain::Play() {
    if (std::exchange(isRunning_, true)) return;
    state_ = "Preparing";
    QTEBase::Play();
    Prepare();
}

// The flag falls first, so a Stop that is called again from within does nothing. Undo comes before
// LeaveStage, which therefore has the last word on where the roles stand.
void StepChain::Stop() {
    if (!std::exchange(isRunning_, false)) return;
    state_ = "None";
    // Shut without CloseWindow: a stop brings neither the sound of the open prompt nor its
    // onClosed.
    isWindowOpen_ = false;
    if (isProtectionLent_ && _monster) Protect(*_monster, false);
    DropRig();
    QTEBase::Stop();
    Undo();
    if (liftsPlayer_ && _role && _role->Motion().UseGravity()) { // or he rides
        _role->SetPosition({_role->Position().x, _role->Motion().GetMapHeight(), _role->Position().z});
        _role->Motion().PassOthers(true);
    }
    // A stop before the script has placed the roles leaves them where they are.
    if (std::exchange(isOnStage_, false)) LeaveStage();
}

std::string StepChain::ToString() const {
    return base::Format("{0}[{1}]:{2}", GetData().scriptType.name, GetData().ID, state_);
}

void StepChain::DropRig() {
    if (auto* camera = CamerasManager::Current()) {
        camera->ResetToDefautMod();
        camera->ResetCameraFatherTrans();
    }
    engine::Destroy(std::exchange(_cameraObj, nullptr));
}

// The running number goes out as the request's type and comes back with the answer. If rig 1
// arrives after rig 2 was asked for, 1 differs from rigLoads_ = 2 and OnResourceLoaded drops it.
void StepChain::LoadRig(int id, std::function<void(engine::Node&)> onReady) {
    if (_cameraObj) DropRig();
    onRig_ = std::move(onReady);
    patience_ = PrepareAtMost;
    Com::Res::ResourceManager::Instance().StartLoad(id, ++rigLoads_, this);
}

void StepChain::OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant&) {
    if (type != rigLoads_ || !onRig_) return;
    // onRig_ is emptied before the call, so a second answer finds nothing to do and onReady may
    // itself ask for another rig.
    Attempt([&, onReady = std::exchange(onRig_, nullptr)] {
        const auto* source = dynamic_cast<const engine::Node*>(res);
        if (!source) throw base::InvalidOperation("its camera doesn't load: " + std::to_string(resID));
        _cameraObj = engine::Instantiate(*source);
        onReady(*_cameraObj);
    });
}

void StepChain::ProtectMonster(bool forGood) {
    Protect(*_monster, true);
    isProtectionLent_ = !forGood;
}

void StepChain::KillOthers(bool onlyMonsters) const {
    for (const auto& role : RoleManager::RoleList(Man::Roles()->Roles()))
        if (role && role != _role && role != _monster && (!onlyMonsters || role->IsRoleType(RoleType::MONSTER)))
            role->Die();
}

void StepChain::PlaySound(int id) const {
    if (id != 0) Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, _monster->Position(), id, 1);
}

void StepChain::PlayClip(Role* role, const QTEStep& step, std::size_t eventIndex, CallBack onEnd) {
    const int timeline = eventIndex < step.eventIDs.size() ? step.eventIDs[eventIndex] : 0;
    if (role) role->Animation().PlayAnimationEvent(step.clip, timeline, std::move(onEnd));
}

void StepChain::PlayClips(const QTEStep& step, CallBack onEnd) {
    awaitedClip_ = step.clip;
    PlayClip(&*_role, step, 0, std::move(onEnd));
    PlayClip(&*_monster, step, 1);
}

void StepChain::Place(Role* role, Float3 position) {
    if (role) role->SetPosition(base::Vec3(position));
}

void StepChain::Place(Role* role, Float3 position, Float3 angles) {
    Place(role, position);
    if (role) role->SetRotationEuler(base::Vec3(angles));
}

void StepChain::RunSteps(std::vector<Step> steps, Action then) {
    steps_ = std::move(steps);
    then_ = std::move(then);
    next_ = 0;
    patience_.reset();
    NextStep();
}

// Reached from the end of a clip, from RunSteps and, for a step without a clip, from a timer. The
// first step is called "Start" in the log, the second "Step1".
void StepChain::NextStep() {
    // It has to run before next_ moves on, as CloseWindow finds its step at next_ - 1.
    CloseWindow(); // of a clip that is shorter than its prompt
    if (next_ == steps_.size()) {
        state_ = "DownCurtain";
        // With no clip awaited, Update doesn't take the end of the last one for a break.
        awaitedClip_.clear();
        return std::exchange(then_, nullptr)();
    }
    state_ = next_ == 0 ? "Start" : "Step" + std::to_string(next_);
    // This refers into steps_, so neither PlayClips nor onStart may call RunSteps, which replaces
    // the list.
    const Step& step = steps_[next_++];
    PlayClips(step.row, Bind(&StepChain::NextStep));
    if (step.row.clip.empty()) After(0, Bind(&StepChain::NextStep)); // or nothing would ever end
    if (step.onStart) step.onStart();
    step.ask == Ask::Nothing ? PlaySound(step.row.sound) : OpenWindow(step);
}

void StepChain::OpenWindow(const Step& step) {
    TouchController& touches = TouchController::Instance();
    const auto swipe = [&](QTE_TYPE prompt, TouchDirection direction) {
        touch = touches.StartSwipCheck(Bind(&StepChain::CloseWindow), direction);
        ShowBossSlide(prompt, step.row.slowTime);
    };
    isWindowOpen_ = true;
    SlowDown(step.row.slowFactor);
    switch (step.ask) {
    case Ask::Left:
        return swipe(QTE_TYPE::LEFT, TouchDirection::Left);
    case Ask::Right:
        return swipe(QTE_TYPE::RIGHT, TouchDirection::Right);
    case Ask::Up:
        return swipe(QTE_TYPE::UP, TouchDirection::Up);
    case Ask::Down:
        return swipe(QTE_TYPE::DOWN, TouchDirection::Down);
    case Ask::OneTap:
        touch = touches.StartTapOnceCheck(Bind(&StepChain::OnTap));
        return ShowTouchOnceQTap(step.row.slowTime);
    case Ask::Taps:
        touch = touches.StartTapOnceCheck(Bind(&StepChain::OnTap));
        return ShowQTap(step.row.touchCount, step.row.slowTime);
    case Ask::Nothing:
        return;
    }
}

// A single tap closes the prompt; with several, each is only counted here and the window stays
// open for more.
void StepChain::OnTap() {
    const Step& step = steps_[next_ - 1];
    if (step.tapLog) ClientLogic::Debug::Log(step.tapLog);
    step.ask == Ask::OneTap ? CloseWindow() : TouchDownOnce();
}

void StepChain::Update() {
    if (!_monster || (!awaitedClip_.empty() && !_role->Animation().IsPlaying(awaitedClip_))) return ForceStop();
    if (patience_ && (*patience_ -= engine::Time::Delta()) < 0)
        throw base::InvalidOperation("what it needs doesn't load");
    if (!isWindowOpen_) return;
    const QTEStep& step = steps_[next_ - 1].row;
    // The prompt opens with the clip, so its real time is turned into clip time: a factor of 0.2
    // for 2 seconds closes it 0.4 seconds into the clip.
    if (_role->Animation().GetCurrentAnimationTime() >= step.slowFactor * step.slowTime) CloseWindow();
}

// The gesture, the time limit and the next step all lead here, and the first to come does the
// work.
void StepChain::CloseWindow() {
    if (!std::exchange(isWindowOpen_, false)) return;
    state_ += "Endout";
    const Step& step = steps_[next_ - 1];
    // Asked before StopTouch gives the check up.
    const bool isAnswered = touch && touch->SuccessOnce();
    StopTouch(touch);
    Recover();
    PlaySound(step.row.sound);
    if (step.onClosed) step.onClosed();
    if (step.ask == Ask::Taps)
        HideQTap(step.row.touchCount);
    else if (step.ask == Ask::OneTap)
        HideOnceQTap(step.row.slowTime);
    else
        HideSlideDown(isAnswered);
}
