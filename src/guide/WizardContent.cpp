/*
 * Leads a player through the steps of a guide. Events reach the present step, which first waits
 * for its trigger, if it has one, then runs its display, and then waits for its finish condition
 * or its time. When it has ended, the list moves to the next step that fits the player, or counts
 * as finished if there is none. Operations may bring about further events while a step is still in
 * one of its own calls, so flags are set before operations run and are checked again afterwards.
 */
#include "guide/WizardContent.h"

#include "common/time/Timer.h"
#include "engine/core/Time.h"
#include "guide/Wizard.h"
#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"

using namespace ClientLogic;

WizardContentOne::WizardContentOne(const WizardContentConfigData& config, WizardContent& content)
    : content_(content), preActions(WizardUtils::CreateOperations(config.preActions, config.id)),
      exitActions(WizardUtils::CreateOperations(config.exitActions, config.id)),
      jobType(WizardUtils::GetPreCondition(config.preCondition, "[职业]")),
      campType(WizardUtils::GetPreCondition(config.preCondition, "[阵营]")),
      weaponType(WizardUtils::GetPreCondition(config.preCondition, "[武器]")), delayTime(config.delayTime) {
    // "0" leaves the trigger unset, and StartWizard then runs the display at once.
    if (config.trigCondition != "0") trigCondition = WizardUtils::CreateCondition(config.trigCondition, config.id);
    // A step is expected to show something and to end: here "0" is a mistake of the table like any other.
    for (const std::string& item : config.wizard)
        if (auto operation = WizardUtils::CreateOperation(item, config.id)) contents.push_back(std::move(operation));
    finishCondition = WizardUtils::CreateCondition(config.finishCondition, config.id);
}

// The player is read anew on each call, so the answer may change while the guide runs. All three
// demands have to fit.
bool WizardContentOne::IsCurrentWizard() const {
    ClientMainPlayer& player = LogicPlayer();
    const auto property = [&](int id) {
        return static_cast<std::uint16_t>(player.GetPlayerDetail().Detail.BaseProp[id]);
    };
    const auto fits = [](int wanted, int own) { return wanted == -1 || wanted == own; };
    return fits(jobType, player.GetRole()) && fits(weaponType, property(PropertyType::BRANCH_B)) &&
           fits(campType, property(PropertyType::CAMP_TID));
}

void WizardContentOne::SetCall(const base::Delegate<void()>& call, WizardOperationType targetOperation) {
    for (const auto* operations : {&contents, &preActions, &exitActions})
        for (const auto& operation : *operations)
            if (operation->OperationType() == targetOperation) operation->SetCall(call);
}

void WizardContentOne::StartWizard() {
    since_ = engine::Time::FrameCount();
    Run(preActions);
    // The operations just run may have interrupted the guide, and then its display must not
    // appear.
    const bool isInterrupted = content_.Guide().State() == WizardState::Interrupt;
    if (!isInterrupted && !trigCondition) DoWizardAction();
}

bool WizardContentOne::DoWizard(WizardConditionType type, WizardArguments param) {
    // The same event type can serve as trigger and as finish condition; which of the two is asked
    // depends on whether the display has run.
    const bool isWaiting = trigCondition && !IsDoneWizard;
    const auto& awaited = isWaiting ? trigCondition : finishCondition;
    if (!awaited || !awaited->IsMeet(type, param)) return false;
    if (Man::Wizard()->IsOldTouch(type, since_)) return false; // one touch moves the guide by one step
    isWaiting ? DoWizardAction() : OnFinish();
    return true;
}

void WizardContentOne::DoWizardAction() {
    // The frame is taken again because the step now waits for something else: the touch that
    // opened the display must not also end the step.
    since_ = engine::Time::FrameCount();
    IsDoneWizard = true;
    // An operation before the display may have ended the step or the guide already, and then no
    // timer is wanted. It is set before the display runs, so that OnFinish can cancel it if the
    // display itself ends the step.
    if (delayTime != 0 && !isFinish_ && content_.Guide().IsOnWizard())
        delayTimer = Man::Wizard()->Holds().Wait(delayTime, {this, &WizardContentOne::OnTimeUp});
    Run(contents);
}

void WizardContentOne::Run(const WizardUtils::Operations& operations) {
    // What one of them brings about may end the step.
    for (const auto& operation : operations)
        if (!isFinish_ || !operation->IsOfStep())
            base::Guard("guide operation", [&] { operation->DoAction(&content_.Guide()); });
}

void WizardContentOne::OnTimeUp() {
    WizardManager& guide = base::Deref(Man::Wizard(), "guide");
    if (guide.IsHeldUp(content_.Guide())) {
        // While the guide is held up, the end is put off and asked for again by a new wait of 0.
        delayTimer = guide.Holds().Wait(0, {this, &WizardContentOne::OnTimeUp});
        return;
    }
    guide.AutoClick();
    // The automatic click may itself have ended the step, or a reset may have taken it back to its
    // start; ending it here would then run its exit actions wrongly.
    if (isFinish_ || !IsDoneWizard) return;
    OnFinish();
    // Without a finish condition no event could lead on from this step, so the list is moved from
    // here.
    if (!finishCondition) content_.AutoDoNoConditionWizard();
}

// The flag comes first, so that a Run still under way skips the rest of the step's own operations.
// Whether the step is the last is settled before the exit actions, which may move the list on.
void WizardContentOne::OnFinish() {
    isFinish_ = true;
    if (delayTimer) delayTimer->Cleanup();
    const bool isLast = content_.IsLast();
    Man::Wizard()->Holds().LeaveToTap(content_.Guide(), isLast);
    WizardUtils::Run(exitActions, isLast ? nullptr : &content_.Guide());
}

// Delays of the exit actions are left alone, since those may go on after the step; ResetFlag
// clears them as well.
void WizardContentOne::StopWaiting() {
    if (delayTimer) delayTimer->Cleanup();
    for (const auto* operations : {&preActions, &contents})
        for (const auto& operation : *operations) operation->ClearDelayTime();
}

void WizardContentOne::ResetFlag() {
    isFinish_ = IsDoneWizard = false;
    StopWaiting();
    for (const auto& operation : exitActions) operation->ClearDelayTime();
}

void WizardContentOne::JumpWizard(bool isLater) {
    StopWaiting();
    // A later step hasn't started, so what it would unlock is still to be done; the present step
    // has already been through its own.
    for (const auto& operation : preActions)
        if (isLater && operation->OperationType() == WizardOperationType::UnlockUI) operation->JumpWizard();
    WizardUtils::Jump(contents);
    WizardUtils::Jump(exitActions);
}

WizardContent::WizardContent(int id, const Wizard& guide, base::Delegate<void()> onFinish)
    : guide_(guide), OnFinishCall(std::move(onFinish)) {
    const auto& contents = WizardConfig::Instance().mContent;
    const auto rows = contents.find(id);
    if (rows == contents.end()) {
        Debug::LogError("！！！！！！！！！！！当前引导内容的配置不存在：", id);
        return;
    }
    for (const auto& row : rows->second) {
        if (!row) {
            Debug::LogError("！！！！！！！！！！！当前引导内容的配置不存在!");
            continue;
        }
        mWizards.emplace_back(std::make_unique<WizardContentOne>(*row, *this))
            ->SetCall({this, &WizardContent::AutoDoNoConditionWizard}, WizardOperationType::DelayTimeWithingContent);
    }
}

WizardContentOne* WizardContent::CurrentWizard() const {
    return nWizardIndex < Count() ? base::At(mWizards, nWizardIndex).get() : nullptr;
}

bool WizardContent::IsLast() const {
    // The start is capped at the end of the list, so an index already past the last step gives an
    // empty range and true. With four steps and index 1, the step is last if neither 2 nor 3 fits
    // the player.
    return std::none_of(mWizards.begin() + std::min(nWizardIndex + 1, Count()), mWizards.end(),
                        [](const auto& step) { return step->IsCurrentWizard(); });
}

void WizardContent::StartWizard() {
    while (CurrentWizard() && !CurrentWizard()->IsCurrentWizard()) ++nWizardIndex;
    if (WizardContentOne* step = CurrentWizard())
        step->StartWizard();
    else
        isFinish_ = true;
}

bool WizardContent::DoWizard(WizardConditionType type, WizardArguments param) {
    WizardContentOne* step = CurrentWizard();
    if (!step || !step->DoWizard(type, param)) return false;
    LeaveIfEnded(*step);
    return true;
}

// Moves on at most once for each step. If an exit action of step 2 has already led to step 3, the
// outer call still holds step 2, finds that it is no longer the present one, and doesn't skip to
// step 4.
void WizardContent::LeaveIfEnded(WizardContentOne& step) {
    if (!step.IsFinish() || &step != CurrentWizard()) return; // an event of its own may have led on already
    step.StopWaiting();
    ++nWizardIndex;
    StartWizard();
}

void WizardContent::AutoDoNoConditionWizard() {
    WizardContentOne* step = CurrentWizard();
    if (!step) return;
    // This is settled before the index moves. Of three steps, an end at index 2 calls back at
    // once; an end at index 1, with the third step for others, finishes the list without the call.
    const bool isVeryLast = step == mWizards.back().get(); // after steps for others the next event ends the guide
    step->DoWizard(WizardConditionType::NoCondition, {});
    LeaveIfEnded(*step);
    if (isFinish_ && isVeryLast) OnFinishCall();
}

// The index and all flags go back, so that the next start begins again at the first step.
void WizardContent::DoInterrupt() {
    nWizardIndex = 0;
    isFinish_ = false;
    for (const auto& step : mWizards) step->ResetFlag();
}

void WizardContent::JumpWizard() {
    for (int index = nWizardIndex; index < Count(); ++index) {
        WizardContentOne& step = *base::At(mWizards, index);
        const bool isLater = index > nWizardIndex;
        // The present step is taken without asking whom it is for, as it was chosen at its start.
        // Later ones count only if they fit the player, and the index stays where it is.
        if (!isLater || step.IsCurrentWizard()) step.JumpWizard(isLater);
    }
}
