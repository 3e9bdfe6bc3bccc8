/*
 * Plays stories one at a time, each a chain of rows that are entered, timed and left through one
 * state object per kind. An event puts a story into the queue; OnUpdate starts it once nothing
 * runs and no scene is loading, then moves it from row to row until Finish. A global step and a
 * current step run side by side, each with its own time. Starting takes control and panels from
 * the player, and Finish gives them back. Events, states and callbacks may end the story or start
 * another, so methods compare run_ with a copy taken before such calls and stop when it differs.
 */
#include "world/story/StoryManager.h"

#include "base/Log.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "guide/WizardManager.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/support/Debug.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/objects/LodManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/PanelManager.h"
#include "world/input/InputManager.h"
#include "world/magic/MagicObjectManager.h"
#include "world/mission/MissionManager.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/ScenesManager.h"
#include "world/skills/RoleSkill.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryStates.h"

#include <set>

using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using Engine::Camera::GameCamera;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

constexpr float BorderFadeTime = 0.2f;

BaseStoryState::Row FindRow(int id) { return StoryConfig::Instance().GetStoryInfo(id); }

/// For an id that has none.
BaseStoryState::Row EmptyRow(StoryStateType type) {
    const auto row = std::make_shared<StoryInfo>();
    row->storyType = type;
    return row;
}

void ShowPanels(bool show) {
    if (PanelManager* panels = PanelManager::Current()) panels->SetAllPanelActive(show);
}

} // namespace

// Asks for the states of 0, 1, 2 and so on until there is none, so that the index in StateDict is
// the value of the StoryStateType. A gap in the kinds would cut off all that follow.
StoryManager::StoryManager() {
    while (auto state = BaseStoryState::Create(static_cast<StoryStateType>(StateDict.size())))
        StateDict.push_back(std::move(state));
    Man::Event().Register(EventDefine::Story, {this, &StoryManager::OnStory});
    SetUpdate(true);
}

StoryManager::~StoryManager() = default;

bool StoryManager::IsScreenCovered() {
    // At the choice of a character a story only flies the camera, and the list of characters comes after it: that has
    // nothing to wait for.
    const int stage = Client::StageManager::Instance().GetStageTypeValue();
    return stage != Client::STAGE_LOGIN && stage != Client::STAGE_CHAR && PanelManager::IsLoadShown();
}

bool StoryManager::IsTelling() {
    const StoryManager* stories = Man::Story();
    return stories && stories->IsRuning();
}

BaseStoryState& StoryManager::GetStroyState(StoryStateType type) {
    // An unknown kind falls back to the state at index 0, which therefore has to exist.
    const auto index = static_cast<std::size_t>(type);
    if (index < StateDict.size()) return *StateDict[index];
    Debug::LogWarning("Not find story type：", static_cast<int>(type));
    return GetStroyState(StoryStateType::NULL_);
}

// The event brings one id for everybody, or two by job: of {101, 202} a player of the first job
// gets 202, anybody else, also when there is no player yet, 101. An id of 0 starts nothing.
void StoryManager::OnStory(EventDefine, const base::VariantList& param) {
    if (param.empty() || param.size() > 2) return Debug::LogWarning("Story param error：", param.size());
    const Role* player = Client::CurrentRole();
    const int id = (player && player->IsFirstJob() ? param.back() : param.front()).ToInt32();
    const bool isOfLastMap = Man::Scene() && Man::Scene()->HasJustLeft();
    if (id != 0 && !isOfLastMap) StartWhenFree(id);
}

// A story that is being told or already waits isn't taken a second time. With five waiting a sixth
// is dropped with a warning. When nothing stands in the way the story starts within this call,
// otherwise OnUpdate starts it later.
void StoryManager::StartWhenFree(int storyId) {
    constexpr std::size_t MostWaiting = 5;
    const bool isTold = isRuning && storyId == currentStartStoryID;
    if (isTold || std::ranges::count(waiting_, storyId) > 0) return;
    if (!IsFree() && !FindRow(storyId)) return MissionManager::SendMissionStoryEnd(storyId); // it has nothing to tell
    if (waiting_.size() >= MostWaiting) return Debug::LogWarning("Too many stories wait, ID:", storyId);
    waiting_.push_back(storyId);
    StartNext();
}

bool StoryManager::IsFree() const { return !isRuning && !(Man::Scene() && Man::Scene()->IsLoading()); }

void StoryManager::StartNext() {
    if (waiting_.empty() || !IsFree()) return;
    const int next = waiting_.front();
    waiting_.erase(waiting_.begin());
    StartStory(next);
}

// Does nothing while another story runs, and the callback is then not kept. With `jump` the story
// stands in for one that was skipped.
void StoryManager::StartStory(int storyId, CallBack callBack, bool jump) {
    if (isRuning) return;
    // It runs from here on: whoever hears of its start can't start another.
    isRuning = true;
    const unsigned run = ++run_;
    currentStartStoryID = storyId;
    currentStoryInfo = nullptr;
    onCallBack = std::move(callBack);
    if (ChatManager* chat = Man::Chat()) chat->OnStoryStart();
    Debug::Log("===开始播放剧情：", storyId);
    CamerasManager::ShowGameCamera(true);
    UIEventManager::Raise(UI_EVENT_STORY_START, storyId);
    ShowPanels(false);
    // First, so that the two don't take from each other. An event would wait for its clips for ever.
    if (const MainPlayer* player = Client::CurrentRole(); player && player->QTE()->IsQting()) player->QTE()->Stop();
    SetCtrState(false);
    if (GameCamera* camera = CamerasManager::Current()) {
        camera->DarkBorder().CrossOut(BorderFadeTime);
        camera->CancleMaxFarTemp();
    }
    if (run == run_) InitStory(storyId);
    // Has to come after InitStory, which sets canJump from the row: a story told in place of a
    // skipped one can't be skipped itself.
    if (jump) canJump = false;
    WizardManager::Report(WizardConditionType::OnStoryStart, storyId);
    UIEventManager::Raise(UI_EVENT_STORY_DIALOG_JUMP, canJump ? 1 : 0);
    if (run != run_) return;
    Client::CharacterManager::Instance().SetAllCharacterVisible(false);
    if (MagicObjectManager* magic = Man::Magic()) magic->DestroyAllMagicObject();
}

// Only a GLOBAL row can forbid skipping or name a story to play instead; one that begins with
// another kind may be skipped and has no replacement. While the screen is covered the row stays in
// first_, and OnUpdate enters it later.
void StoryManager::InitStory(int storyId) {
    Engine::LodManager::Instance().SetHighLodBias();
    Row row = FindRow(storyId);
    if (!row) row = EmptyRow(StoryStateType::INIT);
    Debug::Log("InitStory ID:", storyId);
    const bool isGlobal = row->storyType == StoryStateType::GLOBAL;
    jumpStoryID = isGlobal ? row->jumpStoryID : 0;
    canJump = !isGlobal || row->isJump;
    first_ = row;
    started_ = engine::Time::Now();
    if (!IsScreenCovered()) EnterFirstStep();
}

// first_ is emptied before the step is entered, so it can't be entered twice. If a global row of 3
// seconds has waited 5 behind the loading screen, its runTime becomes 5 and the next Execute goes
// on to the following row.
void StoryManager::EnterFirstStep() {
    const unsigned run = run_;
    const Row first = std::exchange(first_, nullptr);
    base::Guard("the first step of a story", [&] { EnterStep(first); });
    // A global step without a flight shows nothing. Its time counts from the start of the story, so the first shot
    // follows at once.
    if (run == run_ && first->int_0 == 0) global_.runTime = engine::Time::Now() - started_;
}

// A GLOBAL row replaces only the global step, any other row only the current one. There is one
// state object per kind, so when a camera step follows a camera step, Exit already sees the new
// row in storyInfo.
void StoryManager::EnterStep(const Row& row) {
    const unsigned run = run_;
    BaseStoryState& state = GetStroyState(row->storyType);
    state.storyInfo = row;
    Step& step = row->storyType == StoryStateType::GLOBAL ? global_ : current_;
    if (BaseStoryState* before = std::exchange(step, {&state}).state) before->Exit(false);
    if (run != run_) return;
    currentStoryInfo = row;
    state.Enter();
}

// The order lets a waiting story start and enter its first step in the same update. The global
// step may end the story or bring another, so the current step is looked at again before it runs.
int StoryManager::OnUpdate() {
    StartNext();
    if (first_ && !IsScreenCovered()) EnterFirstStep();
    const unsigned run = run_;
    if (isRuning) Execute(global_);
    if (isRuning && run == run_) Execute(current_);
    return 1;
}

// Hands over once the time of the row is reached: with 0.5 seconds and updates of 0.2 that is the
// third one, and the 0.1 too much isn't passed on. isEnterNext keeps a step that stays in its
// place, as the global one does, from handing over again. An END row finishes the story without
// waiting for its time.
void StoryManager::Execute(Step& step) {
    if (!step.state || step.isEnterNext) return;
    const Row row = step.state->storyInfo;
    if (row->storyType == StoryStateType::END) return Finish(false);
    step.runTime += engine::Time::Delta();
    if (step.runTime < row->storyTime) return;
    step.isEnterNext = true;
    const Row next = FindRow(row->nextStoryID);
    const unsigned run = run_;
    EnterStep(next ? next : EmptyRow(StoryStateType::END));
    // `step` refers to the member, so after EnterStep it is normally the new step. Only when a
    // GLOBAL row follows the current step is it still the old one, which has to be left here.
    if (run == run_ && &step == &current_ && next && next->storyType == StoryStateType::GLOBAL) {
        step.runTime = 0; // it stays the current step until the new global one hands over
        step.state->Exit(false);
    }
}

// The remaining rows are not walked through and no replacement is played, unlike in JumpStory.
void StoryManager::EndStory() {
    waiting_.clear();
    Finish(false);
}

// Every way to end a story comes through here. Whether the END row was reached must be read before
// the steps are cleared; if it wasn't, the states hear OnCutShort first. isRuning is tested again
// after that, in case a state has ended the story meanwhile.
void StoryManager::Finish(bool isDelete) {
    const bool reachedEnd = current_.state && current_.state->storyInfo->storyType == StoryStateType::END;
    if (isRuning && !reachedEnd)
        for (const auto& state : StateDict) state->OnCutShort();
    if (!isRuning) return;
    isRuning = false;
    // Tells the methods further up the call stack that their story is over.
    const unsigned run = ++run_;
    const int id = currentStartStoryID;
    first_ = nullptr;
    // The callback and both steps are taken out of the members before anything is called, so a
    // story started from one of these calls keeps its own.
    const CallBack callBack = std::exchange(onCallBack, {});
    const std::array steps{std::exchange(current_, {}), std::exchange(global_, {})};
    Engine::LodManager::Instance().SetCurrentLodBias();
    GetStroyState(StoryStateType::SOUND).Jump();
    Debug::Log("===结束剧情：", id);
    Client::CharacterManager::Instance().SetAllCharacterVisible(true);
    for (const Step& step : steps)
        if (step.state) base::Guard("the last step of a story", [&] { step.state->Exit(isDelete); });
    for (const auto& state : StateDict) state->OnStoryEnd();
    SetCtrState(true);
    if (GameCamera* camera = CamerasManager::Current()) {
        camera->ResetToCurrentMod();
        camera->RecoverFar();
        camera->DarkBorder().CrossIn(BorderFadeTime);
    }
    // The player has a character there, beside which its role would stand as a double.
    if (MainPlayer* player = Client::IsServerMap() ? Client::CurrentRole() : nullptr)
        RoleManager::SetRolePosition(*player);
    // The next story may be started from here on.
    UIEventManager::Raise(UI_EVENT_STORY_END, id);
    base::Guard("the end of a story", callBack);
    Debug::Log("Story end id:", id);
    // The panels stay hidden if the callback or an event has started another story that still
    // runs; if that one is over too, they are shown.
    if (run == run_ || !isRuning) ShowPanels(true);
    WizardManager::Report(WizardConditionType::OnStoryEnd, id);
}

// The row being played has been entered already, so the walk begins with the one after it. The
// server is told of the skip before the walk, while currentStartStoryID is still that of this
// story.
void StoryManager::JumpStory() {
    if (!isRuning || !canJump) return;
    const unsigned run = run_;
    if (first_) EnterFirstStep(); // its effects last, even if nobody has seen it
    if (run != run_) return;
    GetStroyState(StoryStateType::GLOBAL).Jump();
    for (const auto& state : StateDict) state->OnSkip();
    if (auto* session = ClientLogic::FindLogicModule<ClientLogic::BaseLogic>())
        session->ClientScript_Request(ClientLogic::PDClientScript::SkipStory, currentStartStoryID, 0, -1, -1);
    if (!currentStoryInfo) return;
    Debug::Log("Jump story id：", currentStartStoryID);
    JumpNextStory(currentStoryInfo->nextStoryID, false);
}

// The states hear OnMapLeft even when no story runs, for which ExitStory only empties the queue.
void StoryManager::LeaveMap() {
    ExitStory();
    for (const auto& state : StateDict) state->OnMapLeft();
}

void StoryManager::ExitStory() {
    waiting_.clear();
    if (!isRuning) return;
    Debug::Log("Exit story id：", currentStartStoryID);
    // Starts from the first row and not from the current one, so that the steps already played are
    // left with isDelete as well.
    JumpNextStory(currentStartStoryID, true);
}

// Runs through the rest of a chain at once. On a skip, rows with isEnter are entered, and each row
// gets Jump and Exit; with isDelete there is only Exit. A chain 1, 2, 3, 2 stops when it comes to
// 2 again.
void StoryManager::JumpNextStory(int nextStoryID, bool isDelete) {
    const unsigned run = run_;
    // Both are read now because Finish may let another story start, which overwrites the members.
    // A story that is deleted gets no replacement.
    const int id = currentStartStoryID, instead = isDelete ? 0 : jumpStoryID;
    std::set<int> walked; // a chain may lead back into itself
    for (Row row = FindRow(nextStoryID); row && walked.insert(row->id).second; row = FindRow(row->nextStoryID)) {
        BaseStoryState& state = GetStroyState(row->storyType);
        state.storyInfo = row;
        base::Guard("a step of a story", [&] {
            if (row->isEnter && !isDelete) state.Enter();
            if (!isDelete) state.Jump();
            state.Exit(isDelete);
        });
        if (run != run_) return;
    }
    if (ChatManager* chat = Man::Chat()) chat->ShutDownStory(); // first: what the end starts may have lines of its own
    if (run == run_) Finish(isDelete);
    Debug::Log("Jump story end id:", id);
    if (instead == 0) return;
    Debug::Log("Do Jump story id:", instead);
    // Has no effect if the end of the skipped story has already started another one.
    StartStory(instead, {}, true);
}

// StartStory calls this with false and Finish with true, so what is switched off here for a story
// has to be switched on again by the same call.
void StoryManager::SetCtrState(bool active) {
    if (InputManager* input = Man::Input()) input->EnableInput(active);
    if (RoleManager* roles = Man::Roles()) {
        roles->ReSetPlayer(active);
        roles->SetMonsterAction(active);
        roles->ActiveMonsterRender(active);
    }
    if (Role* player = Client::CurrentRole()) {
        if (!active && player->Skill()) player->Skill()->StopAllSkill();
        player->UI().ActiveRender(active);
    }
    // Uses currentStartStoryID, so Finish has to call this before it raises UI_EVENT_STORY_END,
    // after which a new story may have put its own id there.
    if (active && Man::Mission()) MissionManager::SendMissionStoryEnd(currentStartStoryID);
    active ? Client::Command().ReleaseAutoCombat() : Client::Command().HoldAutoCombat();
}
