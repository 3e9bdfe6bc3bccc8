/*
 * Takes a guide from its trigger through its steps to its end. Create builds it from its config
 * row, together with its assistants, which are guides themselves. Events enter by OnCondition,
 * which either interrupts, feeds the running content or tries to start an assistant or the guide
 * itself. Finishing, interrupting and closing all end in GiveBack. A bound OnFinishCall tells a
 * main guide from an assistant.
 */
#include "guide/Wizard.h"

#include "guide/WizardConfig.h"
#include "guide/WizardManager.h"
#include "logic/support/Debug.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/PanelManager.h"
#include "world/scene/ScenesManager.h"

using ClientLogic::Debug;

namespace {

bool AnyMeets(const WizardUtils::Conditions& conditions, WizardConditionType type, WizardArguments param) {
    return std::ranges::any_of(conditions, [&](const auto& condition) { return condition.IsMeet(type, param); });
}

std::uint64_t BitsOf(const WizardUtils::Conditions& conditions) {
    std::uint64_t bits = 0;
    for (const WizardConditionBase& condition : conditions) bits |= Wizard::BitOf(condition.ConditionType());
    return bits;
}

} // namespace

std::shared_ptr<Wizard> Wizard::Create(int id) { return Create(id, {}); }

// The ids from the outermost guide down to this one are in above, which keeps a circle from
// recursing for ever: if 5 lists 7 and 7 lists 5, the inner 5 is skipped. It is passed by value,
// so two branches may hold the same assistant.
std::shared_ptr<Wizard> Wizard::Create(int id, std::vector<int> above) {
    // This is just logged; the guide is still created.
    if (id > 65535) Debug::LogError("引导配置不合法，引导ID数值太大，不应大于65535：", id);
    auto row = WizardConfig::Instance().GetWizard(id);
    if (!row) {
        Debug::LogError("当前引导配置不存在：", id);
        return nullptr;
    }
    const std::shared_ptr<Wizard> wizard(new Wizard(std::move(row)), &base::Retire<Wizard>);
    above.push_back(id);
    for (const int assistID : wizard->config->assistID) {
        if (assistID == 0 || std::ranges::count(above, assistID) > 0) continue;
        if (auto assist = Create(assistID, above)) wizard->mAssistWizards.push_back(std::move(assist));
    }
    return wizard;
}

// The other members are built from config, so it has to be declared before them in the class:
// members are initialized in the order of their declaration.
Wizard::Wizard(std::shared_ptr<const WizardConfigData> row)
    : config(std::move(row)), trigger(WizardUtils::CreateConditions(config->triggerID, ID())),
      conditions(WizardUtils::CreateConditions(config->conditionID, ID())),
      interruptConditions(WizardUtils::CreateConditions(config->interruptCondition, ID())),
      preActions(WizardUtils::CreateOperations(config->preActions, ID())),
      interruptActions(WizardUtils::CreateOperations(config->interruptAction, ID())),
      exitActions(WizardUtils::CreateOperations(config->exitActions, ID())),
      content(config->wizardID, *this, {this, &Wizard::OnFinish}) {}

int Wizard::ID() const { return config->id; }
WizardType Wizard::wizType() const { return WizardType{config->type}; }

bool Wizard::IsActive() const {
    return IsOnWizard() || std::ranges::any_of(mAssistWizards, [](const auto& assist) { return assist->IsActive(); });
}

std::uint64_t Wizard::Listened() const {
    // All bits are set while it runs, so its steps may wait for events of any type.
    if (IsOnWizard()) return ~std::uint64_t();
    if (nState == WizardState::Finish) return 0;
    std::uint64_t bits = BitsOf(trigger) | (CanBeInterrupted() ? BitsOf(interruptConditions) : 0);
    for (const auto& assist : mAssistWizards) bits |= assist->Listened();
    return bits;
}

bool Wizard::OnCondition(WizardConditionType type, WizardArguments param) {
    // Interruption comes before everything else, so an event that also fits the current step or
    // the trigger still interrupts.
    if (CanBeInterrupted() && AnyMeets(interruptConditions, type, param)) {
        base::Deref(Man::Wizard(), "guide").Interrupt();
        return true;
    }
    if (nState == WizardState::Finish) return false;
    if (IsOnWizard()) {
        const bool isTaken = content.DoWizard(type, param);
        // The content holds a delegate to OnFinish too; a second call ends at the state check
        // there.
        if (content.IsFinish()) OnFinish();
        return isTaken;
    }
    // The first assistant to take the event keeps it from the later ones and from this guide's own
    // trigger.
    for (const auto& assist : mAssistWizards)
        if (assist->OnCondition(type, param)) return true;
    return AnyMeets(trigger, type, param) && TryMeetCondition();
}

bool Wizard::TryMeetCondition() {
    const auto fitsMap = [](int uiType) { return uiType == 0 || WizardUtils::CurrentUIType() == uiType; };
    const PanelManager* panels = PanelManager::Current();
    // A 0 in the list fits every UI type, but an empty list fits none, and the guide then can't
    // start.
    if (std::ranges::none_of(config->sceneTypeID, fitsMap) || (panels && panels->IsShowBreakPanel())) return false;
    const auto holds = [](const WizardConditionBase& condition) { return condition.IsMeet({}); };
    // One condition that holds is enough, and an empty list asks for nothing.
    if (!conditions.empty() && std::ranges::none_of(conditions, holds)) return false;

    Debug::LogFormat("Wizard@ 执行引导 id:{0}", ID());
    // Entered before anything is run, so that the checks below can notice an interruption on the
    // way.
    Enter(WizardState::OnWizard);
    // Before it shows anything: what they do at an interruption would take that away.
    if (OnFinishCall) base::Deref(Man::Wizard(), "guide").InterruptAssistants();
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_WIZARD_ONGONG);
    if (IsOnWizard()) WizardUtils::Run(preActions, this); // the scripts may have interrupted it
    if (IsOnWizard() && content.CurrentStep() == 0) content.StartWizard();
    // The event counts as taken even when the guide was interrupted meanwhile.
    return true;
}

void Wizard::Enter(WizardState state) {
    nState = state;
    WizardManager::RecordWizardData(ID(), state, -1);
}

void Wizard::TryInterrupt() {
    if (IsOnWizard()) DoInterrupt();
}

// Goes on below an assistant that isn't running, as one of its own may be.
void Wizard::EndAssistants() {
    for (const auto& assist : mAssistWizards) {
        assist->TryInterrupt();
        assist->EndAssistants();
    }
}

void Wizard::SkipAssistants() {
    for (const auto& assist : mAssistWizards) {
        // The inner ones go first: Close would interrupt those still running, and they would no
        // longer be skipped with their exit actions.
        assist->SkipAssistants();
        if (!assist->IsOnWizard()) continue;
        assist->content.JumpWizard();
        assist->Close();
        assist->JumpExitActions();
    }
}

void Wizard::DoInterrupt() {
    Debug::LogFormat("Wizard@ 执行中断 id:{0}", ID());
    if (nState == WizardState::Finish) return;
    // The state changes before the actions run, so an OnFinish that they or the content cause
    // returns at once.
    Enter(WizardState::Interrupt);
    WizardUtils::Run(interruptActions, this);
    content.DoInterrupt();
    GiveBack();
}

void Wizard::Close() {
    EndAssistants();
    // Set without Enter, so this end isn't recorded.
    nState = WizardState::Finish;
    GiveBack();
}

void Wizard::GiveBack() {
    for (const auto& operation : preActions) operation->ClearDelayTime();
    base::Deref(Man::Wizard(), "guide").Holds().GiveBack(this);
}

void Wizard::OnFinish() {
    if (!IsOnWizard()) return; // an event of its last step has ended it already
    Debug::LogFormat("Wizard@ 完成引导 id:{0}", ID());
    // From here on a repeated call returns at the check above, whatever the handlers and actions
    // below set off.
    Enter(WizardState::Finish);
    EndAssistants();
    OnBeforeFinishCall();
    OnFinishCall(*this);
    WizardUtils::Run(exitActions, nullptr);
    if (OnFinishCall) base::Deref(Man::Wizard(), "guide").HandOn(*this); // nothing follows an assistant
    GiveBack();
    // Comes last, when this guide no longer runs and has given back what it held, so guides that
    // wait for the main panel can be triggered now.
    WizardManager::Report(WizardConditionType::OnOpenUI, "MainPanel");
}
