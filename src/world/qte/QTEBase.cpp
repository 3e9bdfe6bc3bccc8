/*
 * Runs the frame common to the scripted duels. Play takes the player's control and input, holds
 * the monster and hides the rest; StartScreenClose then leads through a fade to black and the
 * change of animations to OnStartScreenClose, and EndScreenClose through a second fade to the
 * stop. The private flags record what is in force at the moment, so that Stop can come at
 * different points and undo what they name. Steps that run later go through Attempt, which turns
 * an error into a stop. The prompts are static and share one record of what is shown.
 */
#include "world/qte/QTEBase.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "common/gestures/TouchController.h"
#include "guide/WizardManager.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "script/host/UIEventManager.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleWeapon.h"
#include "world/input/InputManager.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"

using Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;

namespace {

constexpr int SuccessSound = 10900202;
constexpr float BorderFade = 0.2f;
constexpr float SlowAtMost = 100, LoadAtMost = 10; // real seconds

QTEBase::QTE_TYPE shownPrompt = QTEBase::QTE_TYPE::NOMAL; // the last one, unless it was hidden

RoleWeapon& WeaponsOf(const Role& role) { return base::Deref(role.Ele<RoleWeapon>(), "weapons of the player"); }

} // namespace

void QTEBase::SetSelfAndOpp(Role& role, Role& monster) {
    _role = &role;
    _monster = &monster;
}

void QTEBase::Play() {
    Score = 0;
    _role->Behavior().Start<Idle>();
    // HoldsPlayer looks for this state: once the role is in another, RoleQTE::OnUpdate stops the
    // event.
    _role->Behavior().Start<BeControledState>();
    // This reaches the monster because PlayQte has seen to it that it has a side of the event;
    // without one it does nothing.
    _monster->QTE()->SetBeQte();
    HoldOthers(true);
    _role->UI().ActiveRender(false);
    _monster->UI().ActiveRender(false);
    if (auto* camera = CamerasManager::Current()) {
        camera->CancleMaxFarTemp();
        camera->DarkBorder().CrossOut(BorderFade);
    }
    EnableFight(false);
    // Set so that Stop releases the hold only if Play came this far; an event can be stopped
    // without having been played.
    isAutoHeld_ = true;
    Client::Command().HoldAutoCombat();
    WizardManager::Report(WizardConditionType::OnQteStart);
    ShowScreen(true, 2);
}

void QTEBase::ForceStop() {
    if (isStopped_) return;
    base::Guard("stopping a quick-time event", [this] { Stop(); });
    // Returns at once if the script's own Stop got as far as the base's. If that one threw before,
    // this call still gives the roles back.
    base::Guard("stopping a quick-time event", [this] { QTEBase::Stop(); });
}

void QTEBase::Stop() {
    if (std::exchange(isStopped_, true)) return;
    // Read before the clean-up changes anything. A player whom something else has taken meanwhile
    // stays in that state and isn't sent to ChuJueFree.
    const bool hadPlayer = HoldsPlayer();
    EndLife();
    CleanUpSteps();
    if (auto* camera = CamerasManager::Current()) {
        camera->RecoverMaxFarTemp();
        camera->DarkBorder().CrossIn(BorderFade);
    }
    for (const base::Ref<Role>& role : {_role, _monster})
        if (role) role->UI().ActiveRender(true);
    HoldOthers(false);
    if (hadPlayer) _role->Behavior().Start<ChuJueFree>();
    // isStopped_ is set by now, so a listener that asks PlayWhenFree for the next event at once
    // isn't put in the queue.
    base::Guard("message of a quick-time event", [this] {
        if (!_data->endMsg.empty()) Man::Event().Send(_data->endMsg);
    });
    Man::Media()->PlaySimpleSound(SOUND_TYPE::UI, {}, SuccessSound, 1);
    if (std::exchange(isAutoHeld_, false)) Client::Command().ReleaseAutoCombat();
    ShowScreen(false, 1);
}

void QTEBase::CleanUpSteps() {
    if (std::exchange(isSlow_, false)) Recover();
    StopTouch(touch);
    if (!isEnding_ && shownPrompt != QTE_TYPE::NOMAL) Prompt(shownPrompt, false, 0);
    RecoverController();
    // Still set if the stop falls into a fade to black or the dark after it. At a regular end
    // OnEndScreenClose has already begun the fade back, which clears the flag.
    if (isScreenCovered_) FadeInOutColor(mGrayTo, mWhitTo, endBtoW);
    if (_monster && !monsterStaysHeld) _monster->QTE()->FinishBeQte();
    if (isFightOff_) RecoverSelf();
}

void QTEBase::EnableFight(bool isEnable) {
    // Calls aren't counted: two with false need one with true. This keeps the switch on the role
    // balanced.
    if (std::exchange(isFightOff_, !isEnable) == !isEnable) return;
    if (_role) _role->SetStatValueControl(!isEnable);
    Man::Input()->EnableInput(isEnable);
    if (auto* camera = CamerasManager::Current()) camera->EnabledFreeControl(isEnable);
}

bool QTEBase::HoldsPlayer() const { return _role && _role->Behavior().IsState<BeControledState>(); }

void QTEBase::HoldOthers(bool isHeld) {
    if (std::exchange(areOthersHidden_, isHeld) == isHeld) return;
    Role* seen = _monster && RoleManager::IsHiddenInStories(*_monster) ? _monster.Get() : nullptr;
    if (seen && !isHeld) seen->ActiveRender(false); // so that the next line leaves no hide but those of others
    Man::Roles()->ActiveMonsterRender(!isHeld);
    if (seen && isHeld) seen->ActiveRender(true);
}

void QTEBase::RecoverSelf() {
    EnableFight(true);
    RecoveWeapon();
}

void QTEBase::ChangeWeapon(int weapontype) {
    // Type 0 is a weapon too; -1 hides the weapons and drops the forced display.
    HideWeapon(weapontype < 0);
    WeaponsOf(*_role).ForceRender(weapontype >= 0);
    if (weapontype >= 0) WeaponsOf(*_role).ChangeWeaponForRecover(weapontype);
}

void QTEBase::HideWeapon(bool isHidden) {
    if (std::exchange(isWeaponHidden_, isHidden) != isHidden) WeaponsOf(*_role).ActiveRender(!isHidden);
}

void QTEBase::RecoveWeapon() {
    if (!_role) return;
    HideWeapon(false);
    WeaponsOf(*_role).ForceRender(false);
    WeaponsOf(*_role).RecoverLastWeapon();
}

void QTEBase::Attempt(const std::function<void()>& step) {
    // The monster may have gone in this very frame.
    if (!_monster || !base::Guard("quick-time event", step)) ForceStop();
}

void QTEBase::FadeInOutColor(base::Color from, base::Color to, float delay, CallBack call) {
    isScreenCovered_ = to.a > 0;
    // The first event sets the start colour in no time, the second leads to the target within the
    // delay: from mWhitTo to mGrayTo the alphas are 0 and 0, then 0 and 1.
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_STORY_MASK_OPEN, 0, from.a, from.a, from.r, from.g, from.b);
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_STORY_MASK_OPEN, delay, from.a, to.a, to.r, to.g, to.b);
    if (call) After(delay, std::move(call));
}

void QTEBase::After(float seconds, CallBack call, bool realTime) {
    const auto step = [this, call = std::move(call)](Utils::Timer&) { Attempt(call); };
    Utils::DelayTimer::Create(seconds, Utils::Timer::OnTimer::Guarded(this, step), true, {}, realTime);
}

void QTEBase::StartScreenClose() { FadeInOutColor(mWhitTo, mGrayTo, startWtoB, Bind(&QTEBase::UseTempController)); }

void QTEBase::UseTempController() {
    if (_data->controlID == 0) return OnStartScreenClose();
    // Set before the request, so that a stop during the load also calls for the animations to be
    // taken back.
    hasTempController_ = isLoading_ = true;
    // A load that fails tells nobody.
    const auto giveUp = [this] {
        // After runs this through Attempt, so the throw stops the event. Once the load is done it
        // finds isLoading_ false and does nothing.
        if (isLoading_) throw base::InvalidOperation("its animations don't load: " + std::to_string(_data->controlID));
    };
    After(LoadAtMost, giveUp, true);
    _role->Animation().UseTempController(_data->controlID, CallBack::Guarded(this, [this] {
                                             isLoading_ = false;
                                             Attempt([this] { OnStartScreenClose(); });
                                         }));
}

void QTEBase::RecoverController() {
    if (std::exchange(hasTempController_, false) && _role) _role->Animation().RecoverController();
}

void QTEBase::OnStartScreenClose() { FadeInOutColor(mGrayTo, mWhitTo, startBtoW); }

void QTEBase::EndScreenClose() {
    isEnding_ = true;
    FadeInOutColor(mWhitTo, mGrayTo, endWtoB, Bind(&QTEBase::OnEndScreenClose));
}

void QTEBase::OnEndScreenClose() {
    // Done while the screen is black, so that the change of animations isn't seen. The flag in
    // RecoverController keeps the stop below from doing it again.
    RecoverController();
    FadeInOutColor(mGrayTo, mWhitTo, endBtoW);
    ForceStop();
}

void QTEBase::SlowDown(float factor) {
    slideTime = engine::Time::UnscaledNow();
    isSlow_ = true;
    TimeController::Instance().ChangeTimeScale(SlowAtMost, factor, 1);
}

void QTEBase::Recover() { TimeController::Instance().RecoverTimeScale(); }

void QTEBase::Prompt(QTE_TYPE type, bool isShow, float time) {
    shownPrompt = isShow ? type : QTE_TYPE::NOMAL;
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVNET_QTE_OPEN, static_cast<int>(type), isShow, time);
}

void QTEBase::ShowQTap(int tCount, float duration) {
    touchCount = 0;
    maxCount = tCount;
    Prompt(QTE_TYPE::TAB_MORE, true, duration);
}

void QTEBase::TouchDownOnce() {
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVNET_QTE_TAP_ONCE,
                          static_cast<float>(++touchCount) / static_cast<float>(std::max(maxCount, 1)));
}

void QTEBase::HideQTap(int totalCount) {
    ParseTouchEvaluate(touchCount, totalCount);
    Prompt(QTE_TYPE::TAB_MORE, false, 0);
}

void QTEBase::HideOnceQTap(float stime) {
    if (stime > 0) ParseEvaluate();
    HideTouchOnceQTap();
}

void QTEBase::HideSlideDown(bool success) {
    if (success) ParseEvaluate();
}

QTEBase::QTEEvaluate QTEBase::ParseEvaluate() {
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVNET_QTE_SUCCESS);
    return QTEEvaluate::QE_Excellent;
}

QTEBase::QTEEvaluate QTEBase::ParseTouchEvaluate(int count, int totalCount) {
    // Only the raised event tells of a success: with 9 taps of 10 nothing is raised, yet the
    // returned grade is the same.
    return count >= totalCount ? ParseEvaluate() : QTEEvaluate::QE_Excellent;
}

void QTEBase::ShowSlideEvaluateEffect(QTEEvaluate) {
    Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, {}, SuccessSound, 1);
}

void QTEBase::StopTouch(std::shared_ptr<TouchInputBase>& check) {
    if (check) TouchController::Instance().StopCheck(std::exchange(check, nullptr));
}
