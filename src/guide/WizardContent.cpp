#include "guide/WizardContent.h"

#include "common/time/Timer.h"
#include "engine/core/Time.h"
#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"

using namespace ClientLogic;

WizardContentOne::WizardContentOne(const WizardContentConfigData& config)
    : preActions(WizardUtils::CreateOperations(config.preActions, config.id)),
      exitActions(WizardUtils::CreateOperations(config.exitActions, config.id)),
      jobType(WizardUtils::GetPreCondition(config.preCondition, "[职业]")),
      campType(WizardUtils::GetPreCondition(config.preCondition, "[阵营]")),
      weaponType(WizardUtils::GetPreCondition(config.preCondition, "[武器]")), delayTime(config.delayTime) {
    if (config.trigCondition != "0") trigCondition = WizardUtils::CreateCondition(config.trigCondition, config.id);
    // A step is expected to show something and to end: here "0" is a mistake of the table like any other.
    for (const std::string& item : config.wizard)
        if (auto operation = WizardUtils::CreateOperation(item, config.id)) contents.push_back(std::move(operation));
    finishCondition = WizardUtils::CreateCondition(config.finishCondition, config.id);
}

bool WizardContentOne::IsCurrentWizard() const {
    ClientMainPlayer& player = LogicClient::GetSingleton().GetMainPlayer();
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
    if (WizardUtils::Run(preActions) && !trigCondition) DoWizardAction();
}

bool WizardContentOne::DoWizard(WizardConditionType type, WizardArguments param) {
    const bool isWaiting = trigCondition && !IsDoneWizard;
    const auto& awaited = isWaiting ? trigCondition : finishCondition;
    if (!awaited || !awaited->IsMeet(type, param)) return false;
    if (!Man::Wizard()->MayMoveStep(type, since_)) return false;
    isWaiting ? DoWizardAction() : OnFinish();
    return true;
}

void WizardContentOne::DoWizardAction() {
    since_ = engine::Time::FrameCount();
    // The timer comes first, so that whatever the display's own events bring about can stop it.
    ClearTimer();
    if (delayTime != 0) delayTimer = Utils::DelayTimer::Create(delayTime, {this, &WizardContentOne::OnTimeUp});
    WizardUtils::Run(contents);
    IsDoneWizard = true;
}

void WizardContentOne::OnTimeUp(Utils::Timer&) {
    base::Deref(Man::Wizard(), "guide").AutoClick();
    if (!isFinish_ && IsDoneWizard) OnFinish();
}

void WizardContentOne::OnFinish() {
    isFinish_ = true;
    ClearTimer();
    WizardUtils::Run(exitActions);
}

void WizardContentOne::ClearTimer() {
    if (delayTimer) delayTimer->Cleanup();
}

void WizardContentOne::ResetFlag() {
    isFinish_ = IsDoneWizard = false;
    ClearTimer();
    for (const auto* operations : {&contents, &preActions, &exitActions})
        for (const auto& operation : *operations) operation->ClearDelayTime();
}

void WizardContentOne::JumpWizard() {
    ClearTimer();
    for (const auto* operations : {&contents, &exitActions})
        for (const auto& operation : *operations) base::Guard("guide operation", [&] { operation->JumpWizard(); });
}

WizardContent::WizardContent(int id, base::Delegate<void()> onFinish) : OnFinishCall(std::move(onFinish)) {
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
        mWizards.emplace_back(std::make_unique<WizardContentOne>(*row))
            ->SetCall({this, &WizardContent::AutoDoNoConditionWizard}, WizardOperationType::DelayTimeWithingContent);
    }
}

WizardContentOne* WizardContent::CurrentWizard() const {
    return nWizardIndex < Count() ? base::At(mWizards, nWizardIndex).get() : nullptr;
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

void WizardContent::LeaveIfEnded(const WizardContentOne& step) {
    if (!step.IsFinish() || &step != CurrentWizard()) return; // an event of its own may have led on already
    ++nWizardIndex;
    StartWizard();
}

void WizardContent::AutoDoNoConditionWizard() {
    WizardContentOne* step = CurrentWizard();
    if (!step) return;
    step->DoWizard(WizardConditionType::NoCondition, {});
    LeaveIfEnded(*step);
    if (isFinish_) OnFinishCall();
}

void WizardContent::DoInterrupt() {
    nWizardIndex = 0;
    isFinish_ = false;
    for (const auto& step : mWizards) step->ResetFlag();
}

void WizardContent::JumpWizard() {
    for (int index = nWizardIndex; index < Count(); ++index) base::At(mWizards, index)->JumpWizard();
}
