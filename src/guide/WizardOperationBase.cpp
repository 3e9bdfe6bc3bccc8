/*
 * Carries out one configured operation of a tutorial guide. `DoAction` notes the guide and hands
 * over to `Perform`, which picks the effect by the operation's type and reads its settings from
 * the comma-separated `param`. What is taken from the game, such as the screen, time or monsters,
 * is booked with the manager's `WizardHolds` in that guide's name and given back through the same
 * object. `DoAction` must therefore come before anything that takes a hold. Delays run through
 * `Wait`, and `JumpWizard` cuts them short when the guide is skipped.
 */
#include "guide/WizardOperationBase.h"

#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/TimeController.h"
#include "common/text/Convert.h"
#include "common/time/Timer.h"
#include "engine/core/Time.h"
#include "guide/Wizard.h"
#include "guide/WizardManager.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "presentation/stages/WorldAccess.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/AIManager.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"
#include "world/mission/Mission.h"
#include "world/mission/MissionManager.h"
#include "world/roles/Player.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"

#include <limits>

using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using Utility::Convert;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

// A part that is absent yields `missing`, but one that is there and empty yields 0. The two differ
// where `missing` is 1, as for the last scale in `ControlTime`.
float FloatAt(const std::vector<std::string>& parts, std::size_t index, float missing) {
    if (index >= parts.size()) return missing;
    return parts[index].empty() ? 0 : Convert::ToFloat(parts[index]);
}

// Configured text goes through float conversion, so 0.9995 still counts as 1, while 0.99 does not.
bool IsNear(float value, float other) { return value >= other - 0.001f && value <= other + 0.001f; }

// A refusal is only logged. The caller learns nothing of it and carries on as if the scale had
// changed.
void ChangeTimeScale(float time, float scale) {
    if (!TimeController::Instance().ChangeTimeScale(time, scale, std::numeric_limits<int>::max()))
        Debug::LogError("============== 时间Scale设置失败！");
}

// Taken by value on purpose: a report can move the main guide on and replace the manager's
// pointer, and this copy keeps the conditions alive until the loop is through.
void FinishMissionsOf(const std::shared_ptr<Wizard> wizard) {
    if (!wizard) return;
    for (const WizardConditionBase& condition : wizard->Trigger())
        if (condition.ConditionType() == WizardConditionType::OnMissionEnd)
            WizardManager::Report(WizardConditionType::OnMissionEnd, condition.Value());
}

void ClearCoolDown(int index) {
    const Role* player = Client::CurrentRole();
    if (RoleSkill* skills = player ? player->Skill() : nullptr) skills->ClearCoolDown(index, true);
}

} // namespace

std::vector<std::string> WizardOperationBase::Parts() const { return base::Split(param, ","); }

// False means that the thing was not obtained; callers then leave out the effect that depends on
// it.
bool WizardOperationBase::Take(WizardHolds::Thing thing) const { return Man::Wizard()->Holds().Take(thing, guide_); }

bool WizardOperationBase::IsOfStep() const {
    using enum WizardOperationType;
    // These belong to the step that shows them, so `DoAction` drops them once the guide no longer
    // runs. The other types are carried out even then.
    return opeType == ShowWizard || opeType == ShowEffect || opeType == ShowTransparentLayer ||
           opeType == DelayTimeWithingContent;
}

// Tells whether this operation, with its present `param`, gives something back. `Perform` and its
// helpers ask here to choose between freeing and taking.
std::optional<WizardHolds::Thing> WizardOperationBase::Frees() const {
    if (opeType == WizardOperationType::PauseAI && param != "0") return WizardHolds::Monsters;
    if (opeType == WizardOperationType::StopPlayerMissionAI && (param == "1" || param == "2" || param == "3"))
        return WizardHolds::Quests;
    if (opeType != WizardOperationType::ControlTimeContinue || param.empty()) return std::nullopt;
    const std::vector<std::string> parts = Parts();
    // "1" reads as scale 1 for 0 seconds and frees the time. "1,2,0.5" does not, since its 2
    // seconds are still to be followed by another scale.
    const bool isNormal = IsNear(FloatAt(parts, 0, 0), 1) && IsNear(FloatAt(parts, 1, 0), 0);
    return isNormal ? std::optional(WizardHolds::Time) : std::nullopt;
}

void WizardOperationBase::DoAction(const Wizard* guide) {
    guide_ = guide;
    retries_ = 0;
    since_ = engine::Time::FrameCount();
    const bool isLate = guide && !guide->IsOnWizard() && IsOfStep(); // an operation before it has interrupted the guide
    if (!isJump && !isLate) Perform();
}

void WizardOperationBase::JumpWizard() {
    // Set first and not cleared here, so a later `DoAction` does nothing.
    isJump = true;
    ClearDelayTime();
    // These two take effect even in a skipped guide. An event that was already sent is not
    // repeated, because sending it has emptied `param`.
    if (opeType == WizardOperationType::SendEvent || opeType == WizardOperationType::UnlockUI) Perform();
}

void WizardOperationBase::ClearDelayTime() {
    if (delayTimer) delayTimer->Cleanup();
    // The hook is swapped out before it runs, so a call that comes back here from inside it cannot
    // run it twice.
    std::exchange(unhook_, {})();
}

// Holds one timer at a time: a new wait replaces the one before it.
void WizardOperationBase::Wait(float seconds, bool realTime, base::Delegate<void()> then) {
    if (delayTimer) delayTimer->Cleanup();
    const auto goOn = [=, this] {
        const bool isHeldUp = guide_ && Man::Wizard()->IsHeldUp(*guide_);
        // A guide that is held up when its time is over asks again with a wait of 0 until it may
        // go on. These repeats use the timer of the holds, even if the first wait ran in real
        // time.
        isHeldUp ? Wait(0, false, then) : then();
    };
    if (realTime)
        delayTimer = Utils::DelayTimer::Create(
            seconds, Utils::Timer::OnTimer::Guarded(this, [goOn](Utils::Timer&) { goOn(); }), true, {}, true);
    else
        delayTimer = Man::Wizard()->Holds().Wait(seconds, base::Delegate<void()>::Guarded(this, goOn));
}

void WizardOperationBase::Perform() {
    using Type = WizardOperationType;
    WizardManager& guide = base::Deref(Man::Wizard(), "guide");
    switch (opeType) {
    case Type::ShowWizard:
        return ShowWizard();
    case Type::ShowEffect:
        return ShowEffect();
    case Type::HideWizard:
        return guide.Holds().Free(WizardHolds::Screen);
    case Type::ShowTransparentLayer:
        // Without the screen neither the running touch is interrupted nor the layer opened.
        if (!Take(WizardHolds::Screen)) return;
        if (PanelManager* panels = param == "1" ? PanelManager::Current() : nullptr) panels->InterruptTouch();
        return UIEventManager::Raise(UI_EVENT_WIZARD_OPEN, true, WizardUIType::DEFAULT, param == "1");
    case Type::DelayTimeWithingContent:
        return DelayTime();
    case Type::WizardInterruptRollBack:
        return RollBack();
    case Type::SendEvent:
        if (!param.empty()) Man::Event().Send(std::exchange(param, {})); // once
        return;
    case Type::UnlockUI:
        return UnlockUI();
    case Type::ControlTimeContinue:
        return ControlTime();
    case Type::SynWizardIDToServer:
        return guide.SynMainWizardID();
    case Type::ClearCD:
        return ClearCoolDown(Convert::ToInt(param));
    case Type::SetRune:
        if (Parts().size() != 4)
            Debug::LogError("============== 引导 WizardOperation_SetRune 参数长度错误，需要4个参数：", param);
        return;
    case Type::PauseAI:
        // The cast gives both branches the type void. The result of `Take` can be dropped, as
        // nothing else here depends on it.
        Frees() ? guide.Holds().Free(WizardHolds::Monsters) : void(Take(WizardHolds::Monsters));
        return;
    case Type::ManualAct:
        if (param.empty()) return Debug::LogError("引导操作配置异常，WizardOperation_ManualAct 缺少 参数！");
        return WizardManager::Report(WizardConditionType::OnManualAct, param);
    case Type::ManualFinishMission:
        // This concerns the main guide, even when a trigger guide carries out the operation.
        return FinishMissionsOf(guide.MainWizard());
    case Type::AddEnergy10204:
        if (auto* stage = CheckpointLonghaihuangdi1::Instance()) stage->SetUpdateAddPercentState(true);
        return;
    case Type::SetContol10202:
        return SetControl();
    case Type::ChangeMainUI:
        return UIEventManager::Raise(UI_EVENT_SHOW_UI, param);
    case Type::StopPlayerMissionAI:
        return ControlMissions();
    case Type::MainUIOperate:
        return UIEventManager::Raise(UI_EVENT_INDENT_UPDATE, param == "1");
    case Type::PlaySound:
        if (MediaManager* media = param.empty() ? nullptr : Man::Media())
            media->PlaySimpleSound(SOUND_TYPE::VOICE, {}, Convert::ToInt(param), 1);
        return;
    case Type::ActiveUIObject:
        return ActiveUIObject();
    case Type::OpenTransfer:
        if (!param.empty()) UIEventManager::Raise(UI_EVENT_OPEN_TRANSFER, Convert::ToInt(param));
        return;
    case Type::ActiveWizard:
        // False skips the check for finished guides, so a trigger guide that is done can be
        // started again from here.
        if (!param.empty()) guide.UpdateTriggerWizard(Convert::ToInt(param), false);
        return;
    // Nothing happens for these. They are listed in place of a default, so that a compiler that
    // checks switches over enums can point out a type added later.
    case Type::None:
    case Type::LimitScroll:
    case Type::UnLimitScroll:
    case Type::AutoDoMission:
    case Type::OpearteMainList:
        return;
    }
}

void WizardOperationBase::DelayTime() {
    // Zero or a negative number becomes this delay, so `call` still comes from a timer and not
    // from within `DoAction`.
    constexpr float Soonest = 0.001f;
    const float seconds = Convert::ToFloat(param);
    // Real time, because a guide may have slowed or stopped the game's time.
    Wait(seconds > 0 ? seconds : Soonest, true, [this] { call(); });
}

/// "1,id" goes back to that guide, anything else to the start of the present one.
void WizardOperationBase::RollBack() const {
    const std::vector<std::string> parts = Parts();
    WizardManager& guide = *Man::Wizard();
    const bool isNamed = Convert::ToInt(parts.front()) == 1;
    // "1,205" gives 205 and "1" alone gives 0, which is logged below. Any other first number gives
    // the main guide's own id; if that is 0 there is no main guide, and nothing happens.
    const int id = !isNamed ? guide.MainWizardID() : parts.size() > 1 ? Convert::ToInt(parts[1]) : 0;
    if (id != 0) return guide.RollBack(id);
    if (isNamed) Debug::LogError("==========当前引导ID配置异常：0");
}

/// "scale", or "scale,real seconds,scale after them".
void WizardOperationBase::ControlTime() const {
    const std::vector<std::string> parts = Parts();
    // A wrong count is logged but does not end the operation: "0.5,2" still runs at half speed for
    // 2 seconds and then returns to 1, the default for the third part.
    if (parts.size() != 1 && parts.size() != 3)
        Debug::LogError("================= 引导操作Pause配置异常，参数个数不合法（1个或3个参数）：", param);
    if (param.empty()) return; // it would stop the game for good
    const float scale = FloatAt(parts, 0, 0), time = FloatAt(parts, 1, 0), following = FloatAt(parts, 2, 1);
    WizardHolds& holds = Man::Wizard()->Holds();
    // Must come before `Take`: a return to normal speed ends the hold instead of starting one.
    if (Frees()) return holds.Free(WizardHolds::Time);
    if (!Take(WizardHolds::Time)) return;
    ChangeTimeScale(time, scale);
    // Without a duration the scale stays until something frees the time.
    if (time <= 0) return;
    // Captures no `this`, so the callback does not need the operation to exist any longer.
    holds.After(WizardHolds::Time, time, true, [&holds, following] {
        // "0,2,1" stops the game for 2 seconds and then gives the time back. "0,2,0.5" goes on at
        // half speed afterwards and keeps the hold.
        IsNear(following, 1) ? holds.Free(WizardHolds::Time) : ChangeTimeScale(0, following);
    });
}

/// "0,x,y,z" points the indicator of the first dungeon at a place; "1,on" gives or takes the joystick with it.
void WizardOperationBase::SetControl() const {
    const std::vector<std::string> parts = Parts();
    const int mode = Convert::ToInt(parts.front());
    if (mode != 0 && mode != 1) return;
    const bool show = mode == 0 || (parts.size() > 1 && Convert::ToInt(parts[1]) != 0);
    // "1,1" gives the joystick back and "1,0" takes it. "1" alone leaves it as it is and just
    // hides the indicator. This stands before the look for the dungeon, so it works without one.
    if (mode == 1 && parts.size() > 1)
        show ? Man::Wizard()->Holds().Free(WizardHolds::Joystick) : void(Take(WizardHolds::Joystick));
    auto* stage = CheckpointLonghaihuangdi1::Instance();
    if (!stage) return;
    // The place counts only with all its coordinates: "0,5,0" has three parts and gives 0 for
    // each.
    const auto at = [&](std::size_t index) { return parts.size() > 3 ? FloatAt(parts, index, 0) : 0; };
    if (mode == 0) stage->IndicatorMoveHere({at(1), at(2), at(3)});
    stage->SetYinDaoControlShowIndicator(show);
}

void WizardOperationBase::ControlMissions() const {
    MissionManager* missions = Man::Mission();
    // Automatic combat stops only if the quests were really obtained.
    if (missions && param == "0" && Take(WizardHolds::Quests)) Client::Command().StopAutoCombat();
    if (!missions || !Frees()) return;
    Man::Wizard()->Holds().Free(WizardHolds::Quests);
    // "3" gives the quests back and starts nothing.
    if (param == "3") return;
    const auto current = param == "2" ? missions->CurrentMission : nullptr;
    // Reached with "1", and with "2" when there is no current mission. Otherwise "2" takes up the
    // current mission again.
    if (!current) return missions->AutoMission();
    Client::Command().SetAutoQuest(static_cast<std::uint16_t>(current->ID));
    Client::Command().SetAutoCombat(Client::AUTO_COMBAT_QUEST);
}

/// "panel,element,1" shows it.
void WizardOperationBase::ActiveUIObject() const {
    const std::vector<std::string> parts = Parts();
    const PanelManager* panels = PanelManager::Current();
    // Fewer than three parts, or a panel that isn't found, leave everything as it is. Any third
    // number other than 1 hides the element.
    if (BaseUI* panel = panels && parts.size() >= 3 ? panels->GetPanel(parts[0]) : nullptr)
        BaseUI::SetActive(panel->GetWizardObject(parts[1]), Convert::ToInt(parts[2]) == 1);
}
