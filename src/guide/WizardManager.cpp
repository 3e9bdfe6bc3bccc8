/*
 * Passes game events to the guides, starts what follows when one ends, and reports progress to the
 * server. mainWizard is the current main guide, mTriggerWizardLst has the trigger guides by id,
 * and triggerWizard is the one that runs. SendCondition hands an event to Route, which asks the
 * trigger guides only if no guide is running; OnNextWizard then records an end and sets up the
 * next guide. GetWizardData has to read the progress before CheckWizard and CheckTriggerWizard
 * choose by it. Interrupt sets up a running guide anew, while the Jump methods treat it as done.
 */
#include "guide/WizardManager.h"

#include "common/time/Timer.h"
#include "engine/core/Time.h"
#include "guide/Wizard.h"
#include "guide/WizardConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "resources/tables/GameTable.h"
#include "script/host/UIEventManager.h"

using namespace ClientLogic;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

constexpr const char* TableName = "WizardConfig";
/// Under which the server keeps the last main guide.
constexpr int ProgressKey = static_cast<int>(WizardType::KeyWizard);
constexpr std::uint64_t Everything = ~std::uint64_t();

BaseLogic* Session() { return FindLogicModule<BaseLogic>(); }
DPlayerSetting& Setting() { return LogicPlayer().GetSetting(); }

void SendProgress(int id, bool onlyForwards) {
    if (BaseLogic* session = Session()) session->ClientDataUserGuide_Request(ProgressKey, id, onlyForwards);
}
void SendFlag(int id, bool isFinished) {
    if (BaseLogic* session = Session()) session->ClientDataFlag_Request(static_cast<std::uint16_t>(id), isFinished);
}

/// None for an unknown id.
std::optional<WizardType> TypeOf(int id) {
    const auto row = WizardConfig::Instance().GetWizard(id);
    return row ? std::optional(WizardType{row->type}) : std::nullopt;
}
bool IsTrigger(std::optional<WizardType> type) {
    return type == WizardType::KeyTriggerWizard || type == WizardType::TriggerWizard;
}

bool IsRunning(const std::shared_ptr<Wizard>& wizard) { return wizard && wizard->IsOnWizard(); }
bool IsFinished(const std::shared_ptr<Wizard>& wizard) { return wizard && wizard->State() == WizardState::Finish; }

void Print(Wizard& wizard) {
    static constexpr const char* States[] = {"还没开始", "执行中断", "条件判断", "已经进入", "执行结束"};
    const WizardContent& steps = wizard.Content();
    // With 3 steps, a guide that is past its last one (index 3) prints 3/3.
    Debug::LogWarningFormat(
        "{0}引导ID :{1}, 状态:{2}, 当前第几步 :{3}/{4}", wizard.wizType() == WizardType::KeyWizard ? "主线" : "支线",
        wizard.ID(), base::At(States, wizard.State()), std::min(steps.CurrentStep() + 1, steps.Count()), steps.Count());
}

} // namespace

WizardManager::WizardManager() = default;
WizardManager::~WizardManager() = default;

int WizardManager::OnCreate() {
    GameTable::Instance().StartLoadConfigWWW(TableName,
                                             GameTable::CallBack::Guarded(this, [this] { m_ConfigLoaded = true; }));
    return 1;
}

// Goes back to where no progress is known. EndRunning comes before the lists are emptied, since it
// finds through them the guides that it has to interrupt.
void WizardManager::InitAllWizard() {
    m_ServerInited = false;
    lastWizardId = -1;
    asyncWizardId = 0;
    EndRunning();
    for (const WizardPtr& wizard : Wizards()) wizard->Close(); // the end of one may have begun the next
    mainWizard = triggerWizard = nullptr;                      // or they would start before the next records come
    mTriggerWizardLst.clear();
    locks_.clear();
    if (hasFlags_) Setting().CommonFlag.CleanUp();
}

void WizardManager::CleanUp() {
    mTriggerWizardLst.clear();
    mUnlockDic.clear();
    if (hasFlags_) Setting().CommonFlag.CleanUp();
    m_ConfigLoaded = m_ServerInited = false;
    WizardConfig::Destrory();
}

// What the server knows.

void WizardManager::OnInitWizardData() {
    m_ServerInited = true;
    GameTable::Instance().StartLoadConfigWWW(TableName, {this, &WizardManager::RefreshWizardData});
    mUnlockDic.clear();
}

void WizardManager::OnWizardID() {
    if (!m_ServerInited) return;
    GetWizardData();
    UIEventManager::Raise(UI_EVENT_WIZARD_UPDATE_2);
}

// The order matters: guides that still run end first, and lastWizardId has to be read before
// CheckWizard picks the main guide and TellOfProgress looks for trigger guides.
void WizardManager::RefreshWizardData() {
    EndRunning();
    GetWizardData();
    CheckWizard();
    TellOfProgress();
}

void WizardManager::TellOfProgress() {
    CheckTriggerWizard();
    UIEventManager::Raise(UI_EVENT_WIZARD_UPDATE_INIT);
    Report(WizardConditionType::OnOpenUI, "MainPanel");
    UIEventManager::Raise(UI_EVENT_WIZARD_UPDATE);
}

void WizardManager::GetWizardData() {
    for (const DKeyValue& pair : Setting().UserGuideList)
        if (pair.Key == ProgressKey) lastWizardId = pair.Value;
    hasFlags_ = true;
}

// Until hasFlags_ is set, no trigger guide counts as finished.
bool WizardManager::IsTriggerFinished(int id) const { return hasFlags_ && Setting().CommonFlag.Get(id); }

// A lastWizardId without a row leads to the first main guide. If a main guide follows the last
// one, it becomes the current one. If an unfinished trigger guide comes between, the last main
// guide stays the current one, but closed, and the trigger guide waits for its condition.
void WizardManager::CheckWizard() {
    const auto last = WizardConfig::Instance().GetWizard(lastWizardId);
    if (!last) return UpdateMainWizard(MIN_WIZARD_NUM);
    const int next = NextOf(*last);
    if (TypeOf(next))
        Debug::LogFormat("===已获得服务端引导数据：{0}, 下一引导ID为：{1}", lastWizardId, next);
    else
        Debug::Log("===已获得服务端引导数据,但没有后续引导，引导结束了！");
    if (TypeOf(next) && !IsTrigger(TypeOf(next))) return UpdateMainWizard(next);
    UpdateMainWizard(lastWizardId);
    if (!TypeOf(last->nextID)) return;
    mainWizard->Close(); // trigger guides lead on from it
    if (next != 0) UpdateTriggerWizard(next, true);
}

int WizardManager::NextOf(const WizardConfigData& row) const {
    int next = row.nextID;
    // If guide 5 leads to a finished trigger guide and that one to 6, the result is 6; an
    // unfinished trigger guide is itself the result. `done` ends the walk where finished trigger
    // guides lead round in a circle.
    for (std::set<int> done; IsTriggerID(next) && IsTriggerFinished(next) && done.insert(next).second;) {
        const auto trigger = WizardConfig::Instance().GetWizard(next);
        next = trigger ? trigger->nextID : 0;
    }
    return next;
}

void WizardManager::CheckTriggerWizard() {
    const auto activate = [this](int trigger) {
        const auto type = TypeOf(trigger);
        if (IsTriggerID(trigger) && IsTrigger(type) &&
            (!IsTriggerFinished(trigger) || type == WizardType::TriggerWizard))
            UpdateTriggerWizard(trigger, true);
    };
    for (const auto& [id, row] : WizardConfig::Instance().mWizard) {
        if (!row) continue;
        if (row->id <= lastWizardId) std::ranges::for_each(row->commonTrigIDs, activate);
        if (!IsTriggerID(row->id) || !IsTriggerFinished(row->id)) continue;
        // What follows one that is done; but nothing that would lead the player back to main guides behind him.
        const auto next = WizardConfig::Instance().GetWizard(NextOf(*row));
        // With lastWizardId 7 and MIN_WIZARD_NUM no higher than 5, a follower that leads on to
        // main guide 5 is left out, and one that leads to 8 is activated.
        if (next && (next->nextID < MIN_WIZARD_NUM || next->nextID > lastWizardId)) activate(next->id);
    }
}

void WizardManager::RecordWizardData(int data_id, WizardState arg1, int arg2) {
    BaseLogic* session = Session();
    if (!session) return;
    session->WizardData_Request(data_id, static_cast<int>(arg1), arg2);
    Debug::LogFormat("记录引导ID：{0} 引导当前状态：{1} 引导是否同步服务器：{2}", data_id,
                     base::EnumOf<WizardState>().NameOf(static_cast<int>(arg1)), arg2);
}

void WizardManager::SynWizardID(const Wizard* wizard) {
    if (!wizard || wizard->State() == WizardState::Default || !Session()) return;
    const int id = wizard->ID();
    if (wizard->wizType() == WizardType::KeyWizard) {
        Debug::Log("Wizard@ 主线引导同步服务器：", id);
        // Noted even when the server is already as far: TryActiveWizard goes by it to skip such a
        // guide on an interruption rather than begin it again.
        asyncWizardId = id;
        if (lastWizardId >= id) return;
        RecordWizardData(id, wizard->State(), 1);
        SendProgress(id, true);
    } else if (wizard->wizType() == WizardType::KeyTriggerWizard) {
        Debug::Log("Wizard@ 支线引导同步服务器：", id);
        RecordWizardData(id, wizard->State(), 1);
        SendFlag(id, true);
    }
}

void WizardManager::SynMainWizardID() {
    SynWizardID(mainWizard.get());
    SynWizardID(triggerWizard.get());
}

// The guides.

int WizardManager::MainWizardID() const { return mainWizard ? mainWizard->ID() : 0; }

bool WizardManager::IsOnFinished(int wID) const {
    // It stays the main one while trigger guides lead on from it.
    const bool isLastDone = IsFinished(mainWizard) && wID == MainWizardID();
    // Main guides count in the order of their ids: with 8 as the current one, 7 is finished, 9
    // isn't, and 8 is only once its state says so. Trigger guides have no such order and go by
    // their flag.
    return IsTriggerID(wID) ? IsTriggerFinished(wID) : wID < MainWizardID() || isLastDone;
}

void WizardManager::UpdateMainWizard(int id) {
    if (!TypeOf(id)) return Debug::LogError("当前主引导ID不存在：", id);
    if (mainWizard) mainWizard->EndAssistants();
    // Copies of the pointer, such as those in Interrupt, can keep the old guide alive, so it is
    // closed here rather than left to its destructor.
    if (IsRunning(mainWizard)) mainWizard->Close();
    const WizardPtr wizard = mainWizard = Wizard::Create(id);
    wizard->OnFinishCall = {this, &WizardManager::OnNextWizard};
    wizard->OnBeforeFinishCall = {this, &WizardManager::TryInterruptTriggerWizard};
    ActiveRelatedTriggerWizard(*wizard);
}

void WizardManager::UpdateTriggerWizard(int id, bool checkServer) {
    if (!TypeOf(id)) return Debug::LogError("当前零散引导ID不存在：", id);
    if (checkServer && IsTriggerFinished(id)) return Debug::LogWarningFormat("{0}该零散指引已经激活并完成！", id);
    // Two trigger guides may name each other in commonTrigIDs. The id stays in activating_ until
    // its related guides are set up, so the second visit returns here instead of recursing without
    // end.
    if (!activating_.insert(id).second) return;
    if (const WizardPtr* before = mTriggerWizardLst.Find(id)) (*before)->EndAssistants();
    const WizardPtr wizard = mTriggerWizardLst.Set(id, Wizard::Create(id));
    wizard->isAgain = !checkServer;
    wizard->OnFinishCall = {this, &WizardManager::OnNextWizard};
    ActiveRelatedTriggerWizard(*wizard);
    activating_.erase(id);
}

void WizardManager::ActiveRelatedTriggerWizard(const Wizard& wizard) {
    // Added at once: SendCondition works the mask out anew only at the end of an event, and until
    // then would drop what a guide created outside of one is waiting for.
    listened_ |= wizard.Listened();
    for (const int id : wizard.Config().commonTrigIDs)
        if (id != 0) UpdateTriggerWizard(id, true);
}

void WizardManager::ResetMainWizard() {
    if (mainWizard) UpdateMainWizard(mainWizard->ID());
}

void WizardManager::RollBack(int id) {
    if (TypeOf(id) && mainWizard && mainWizard->IsActive()) {
        // Cleared first, or Interrupt might take the guide for done and skip it, which would move
        // the player on instead of back.
        asyncWizardId = 0;
        Interrupt();
    }
    UpdateMainWizard(id);
}

// Walks the chain from `first` and returns the first guide whose actions would free the thing, or
// 0. The operations are created only to ask them what they free. If 5 doesn't free the time but an
// exit action of 6 does, the result is 6. A finished guide ends the walk, and so does one that is
// met twice.
int WizardManager::FreedBy(WizardHolds::Thing thing, int first) const {
    const auto& contents = WizardConfig::Instance().mContent;
    std::set<int> walked;
    for (auto next = WizardConfig::Instance().GetWizard(first);
         next && !IsOnFinished(next->id) && walked.insert(next->id).second;
         next = WizardConfig::Instance().GetWizard(NextOf(*next))) {
        const auto isIn = [&](const std::vector<std::string>& items) {
            return std::ranges::any_of(WizardUtils::CreateOperations(items, next->id),
                                       [&](const auto& operation) { return operation->Frees() == thing; });
        };
        if (isIn(next->preActions) || isIn(next->exitActions)) return next->id;
        const auto steps = contents.find(next->wizardID);
        if (steps == contents.end()) continue;
        for (const auto& step : steps->second)
            if (step && (isIn(step->preActions) || isIn(step->wizard) || isIn(step->exitActions))) return next->id;
    }
    return 0;
}

void WizardManager::HandOn(const Wizard& wizard) {
    const int first = wizard.IsOnWizard() ? wizard.ID() : NextOf(wizard.Config()); // a skipped one has steps left
    holds_.HandOn(wizard, [&](WizardHolds::Thing thing) { return FreedBy(thing, first); });
}

void WizardManager::OnNextWizard(const Wizard& wizard) {
    SynWizardID(&wizard);
    const int next = NextOf(wizard.Config());
    const auto type = TypeOf(next);
    // The trigger guide that follows may already be running. Updating it would put a new one into
    // the list while the old one goes on.
    const bool hasBegun = IsRunning(triggerWizard) && triggerWizard->ID() == next;
    if (IsTrigger(type) && !hasBegun) UpdateTriggerWizard(next, true);
    // A trigger guide may run again when the player is long past what follows it.
    const bool isBehind = IsTrigger(wizard.wizType()) && IsOnFinished(next);
    if ((type == WizardType::KeyWizard || type == WizardType::CommonWizard) && !isBehind) UpdateMainWizard(next);
}

std::vector<WizardManager::WizardPtr> WizardManager::TriggerWizards() const {
    std::vector<WizardPtr> wizards; // their actions add others
    for (const auto& [id, wizard] : mTriggerWizardLst) wizards.push_back(wizard);
    return wizards;
}

std::vector<WizardManager::WizardPtr> WizardManager::Wizards() const {
    std::vector<WizardPtr> wizards = TriggerWizards();
    if (triggerWizard) wizards.push_back(triggerWizard);
    if (mainWizard) wizards.push_back(mainWizard);
    return wizards;
}

std::vector<WizardManager::WizardPtr> WizardManager::HoldingAssistants() const {
    std::vector<WizardPtr> known = Wizards(), holding;
    // `known` grows in the loop, so that assistants of assistants are found too. Hence the index
    // and the copied pointer: push_back may move the elements.
    for (std::size_t i = 0; i < known.size(); ++i) {
        const WizardPtr wizard = known[i];
        for (const WizardPtr& assist : wizard->Assistants()) {
            known.push_back(assist);
            if (assist->IsOnWizard() && holds_.IsHolder(*assist)) holding.push_back(assist);
        }
    }
    return holding;
}

bool WizardManager::IsHeldUp(const Wizard& wizard) const {
    return (IsRunning(mainWizard) || IsRunning(triggerWizard)) && &wizard != mainWizard.get() &&
           &wizard != triggerWizard.get();
}

bool WizardManager::IsDone(const Wizard& wizard) const { return IsTriggerFinished(wizard.ID()) && !wizard.isAgain; }

// Events.

void WizardManager::SendCondition(WizardConditionType type, Arguments param) {
    constexpr int MaxDepth = 64; // of events that guides send while they handle one
    if (!Listens(type)) return;
    if (depth_ >= MaxDepth) return Debug::LogError("the guides send each other events without end");
    ++depth_;
    // Guides that handle an event may start others, whose conditions the mask doesn't have yet. So
    // everything passes until the outermost call works it out anew.
    listened_ = Everything;
    base::Guard("guide", [&] { Route(type, param); });
    if (--depth_ > 0) return;
    listened_ = IsRunning(triggerWizard) ? Everything : mainWizard ? mainWizard->Listened() : 0;
    listened_ |= Wizard::BitOf(WizardConditionType::OnStoryStart); // which frees the time, also between two guides
    for (const auto& [id, wizard] : mTriggerWizardLst) listened_ |= wizard->Listened();
}

void WizardManager::Tap(int landed, const std::string& uid) {
    // IsOldTouch reads this while the reports are handled, so that a step which begins within the
    // tap can tell that the finger was down before it. The holds are told last: by then a new step
    // may have replaced the mask that was left, and OnTap no longer finds that one to close.
    touch_ = landed;
    Report(WizardConditionType::OnClickScreen);
    if (!uid.empty()) Report(WizardConditionType::OnClickUI, uid);
    touch_.reset();
    holds_.OnTap(landed);
}

// A step that ends within these reports leaves its mask in this same frame, so OnTap doesn't close
// it at once but waits for an answer.
void WizardManager::TapElement(const std::string& uid) { Tap(engine::Time::FrameCount(), uid); }

bool WizardManager::IsOldTouch(WizardConditionType type, int frame) const {
    // A finger that went down in frame 100 is old for something from frame 100 or 105, but not for
    // something from 99.
    return touch_ && *touch_ <= frame &&
           (type == WizardConditionType::OnClickScreen || type == WizardConditionType::OnClickUI);
}

void WizardManager::Route(WizardConditionType type, Arguments param) {
    if (type == WizardConditionType::OnStoryStart && holds_.IsHeld(WizardHolds::Time))
        holds_.Free(WizardHolds::Time); // or the story would never end
    // A running guide gets the event alone. With none running, the main one is asked first, and
    // only if it doesn't take the event are the trigger guides asked.
    if (IsRunning(mainWizard)) {
        mainWizard->OnCondition(type, param);
        if (IsFinished(mainWizard)) OnNextWizard(*mainWizard);
    } else if (IsRunning(triggerWizard)) {
        triggerWizard->OnCondition(type, param);
        if (IsFinished(triggerWizard)) triggerWizard = nullptr;
    } else if (!mainWizard || !mainWizard->OnCondition(type, param)) {
        OnTriggerWizard(type, param);
    }
    if (IsRunning(mainWizard) || IsRunning(triggerWizard)) InterruptAssistants(); // one may have begun with the guide
}

void WizardManager::InterruptAssistants() const {
    for (const WizardPtr& assist : HoldingAssistants()) assist->TryInterrupt();
}

void WizardManager::OnTriggerWizard(WizardConditionType type, Arguments param) {
    for (const WizardPtr& wizard : TriggerWizards()) {
        if (IsDone(*wizard)) continue;
        triggerWizard = wizard; // before it begins: what its first actions send must not start another beside it
        const bool isTaken = wizard->OnCondition(type, param);
        // The member is checked and not `wizard`, since the actions may have changed it. The first
        // guide that takes the event ends the round, even if it is no longer running by then.
        if (!IsRunning(triggerWizard)) triggerWizard = nullptr;
        if (isTaken) return;
    }
}

// Interrupting and skipping.

void WizardManager::EndRunning() {
    const auto isActive = [](const WizardPtr& wizard) { return wizard->IsActive(); };
    if (std::ranges::any_of(Wizards(), isActive) || holds_.HasAny()) Interrupt();
    for (const WizardPtr& wizard : Wizards()) wizard->EndAssistants(); // also those that an interruption lets go on
    if (holds_.IsHeld(WizardHolds::Quests)) holds_.Free(WizardHolds::Quests); // no later guide gives them back
}

void WizardManager::WakeAll() {
    holds_.Free(WizardHolds::Monsters);
    holds_.Free(WizardHolds::Time);
}

void WizardManager::TryInterruptWizard() {
    WakeAll();
    Interrupt();
}

void WizardManager::Interrupt() {
    mUnlockDic.clear();
    // Copied before TryActiveWizard and TryActiveTriggerWizard put new guides in place of those
    // that ran, so the loop below reaches the old ones and not their replacements.
    const std::vector<WizardPtr> wizards = Wizards(), assistants = HoldingAssistants();
    holds_.Take(WizardHolds::Screen, nullptr); // or it would close with each guide
    TryActiveWizard();
    TryActiveTriggerWizard();
    for (const auto* running : {&wizards, &assistants})
        for (const WizardPtr& wizard : *running) wizard->TryInterrupt();
    holds_.GiveBack(nullptr);
    UIEventManager::Raise(UI_EVENT_NEW_FUNCTION_OPEN, false);
}

void WizardManager::TryActiveWizard() {
    const WizardPtr wizard = mainWizard;
    if (!IsRunning(wizard)) return;
    if (wizard->ID() == asyncWizardId && wizard->ID() == lastWizardId) { // the server has it as done
        asyncWizardId = 0;
        return JumpMainWizard();
    }
    Debug::LogWarningFormat("Wizard@ 中断主线指引：{0}", wizard->ID());
    wizard->DoInterrupt();
    if (mainWizard == wizard) ResetMainWizard(); // unless its own actions have rolled back further
}

void WizardManager::TryActiveTriggerWizard() {
    const WizardPtr wizard = triggerWizard;
    if (!IsRunning(wizard)) return;
    if (IsDone(*wizard)) return JumpTriggerWizard();
    Debug::LogWarningFormat("Wizard@ 中断支线指引：{0}", wizard->ID());
    wizard->DoInterrupt();
    // Passing !isAgain keeps the mark: a guide that was running again although its flag is set is
    // set up that way once more, past the check of the flag.
    UpdateTriggerWizard(wizard->ID(), !wizard->isAgain);
    triggerWizard = nullptr;
}

void WizardManager::TryInterruptTriggerWizard() {
    for (const WizardPtr& wizard : TriggerWizards()) wizard->TryInterrupt();
}

void WizardManager::JumpWizard() {
    WakeAll();
    holds_.GiveBack(nullptr);
    for (const WizardPtr& wizard : Wizards()) wizard->SkipAssistants();
    JumpMainWizard();
    JumpTriggerWizard();
}

void WizardManager::JumpMainWizard() {
    const WizardPtr wizard = mainWizard;
    if (!IsRunning(wizard)) return;
    Debug::LogWarningFormat("Wizard@ 跳过主线指引：{0}", wizard->ID());
    Skip(*wizard);
}

void WizardManager::JumpTriggerWizard() {
    const WizardPtr wizard = triggerWizard;
    if (!IsRunning(wizard)) return;
    Debug::LogWarningFormat("Wizard@ 跳过支线指引：{0}", wizard->ID());
    hasFlags_ = true;
    Skip(*wizard);
    if (triggerWizard == wizard) triggerWizard = nullptr; // unless scripts have started another by then
}

void WizardManager::Skip(Wizard& wizard) {
    wizard.Content().JumpWizard();
    HandOn(wizard); // first: it doesn't count as done yet, and the next main guide closes it
    SynWizardID(&wizard);
    OnNextWizard(wizard);
    wizard.Close(); // or the last one would keep all events from the others
    // By now this guide is closed and what follows it is set up, so events that the exit actions
    // send go to the others.
    wizard.JumpExitActions();
}

// The console.

void WizardManager::ResetMainWizard(int wid) {
    asyncWizardId = 0;
    EndRunning();
    // The false lets the progress go back, where SynWizardID sends it only forwards.
    SendProgress(wid, false);
    UpdateMainWizard(wid);
}

void WizardManager::ResetTriggerWizard(int wid) {
    asyncWizardId = 0;
    EndRunning();
    triggerWizard = nullptr;
    SendFlag(wid, false);
    // The flag just sent may not show in the player's settings yet, so the check for it is passed
    // over.
    UpdateTriggerWizard(wid, false);
}

void WizardManager::ResetAllWizard() {
    InitAllWizard();
    // InitAllWizard has cleared this, and without it OnWizardID would ignore the progress that
    // arrives from now on.
    m_ServerInited = true;
    SendProgress(-1, false);
    SetAllTriggerWizard(false);
    RefreshWizardData();
}

void WizardManager::FinshAllWizard() {
    asyncWizardId = 0;
    EndRunning();
    // With this as the current main guide, IsOnFinished is true for each main guide with a lower
    // id.
    UpdateMainWizard(MAX_WIZARD_NUM);
    SendProgress(MAX_WIZARD_NUM, false);
    SetAllTriggerWizard(true);
    GetWizardData(); // which knows nothing yet of the last main guide: that stays
    TellOfProgress();
}

void WizardManager::SetAllTriggerWizard(bool active) {
    for (const auto& [id, row] : WizardConfig::Instance().mWizard) {
        if (!row) continue;
        // Only guides of the type KeyTriggerWizard, since those are the ones whose end SynWizardID
        // flags on the server.
        for (const int trigger : row->commonTrigIDs)
            if (trigger != 0 && TypeOf(trigger) == WizardType::KeyTriggerWizard) SendFlag(trigger, active);
    }
}

void WizardManager::PrintWizardInfo() const {
    if (mainWizard) Print(*mainWizard);
    if (triggerWizard) Print(*triggerWizard);
    Debug::LogWarning("共有 ", mTriggerWizardLst.size(), " 个零散引导");
    for (const auto& [id, wizard] : mTriggerWizardLst)
        IsTriggerFinished(id) ? Debug::LogWarningFormat("支线引导ID :{0} 已经完成！ ", id) : Print(*wizard);
}
