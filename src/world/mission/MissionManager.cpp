/*
 * Turns the quests the player is on into actions on the client: walking a path, talking to an NPC,
 * playing a story, opening a window. GetMission builds or refreshes a Mission from the server's
 * record; OnStartMission makes it CurrentMission, and OnExcuteMission hands its next condition to
 * OnExcuteAction and the selected one to OnExcuteSelectedAction. Most of the walking goes through
 * FollowPath to OnPathExcute. What happens on the client goes back through Tell, while reports_
 * remembers per quest what has already been said. OnUpdate has to run regularly, since CheckPlace
 * notices an arrival only from there.
 */
#include "world/mission/MissionManager.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "guide/WizardManager.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/protocol/quests/QuestMessages.h"
#include "logic/support/Debug.h"
#include "platform/SystemSetting.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "script/host/UIEventManager.h"
#include "world/login/NetworkInterface.h"
#include "world/mission/Mission.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

using namespace ClientLogic;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

// Stands for "no object" both when the player's target is cleared and when a quest is accepted or
// submitted.
constexpr std::uint32_t NoObject = 0xFFFFFFFF;
constexpr int MainQuest = 0, ChapterQuest = 6;

using Told = PDQuestClientHookEvent;
// Parameters that an event does not need go out as -1. Without the quest module the event is
// dropped, not kept for later.
void Tell(Told::Event event, int param0, int param1 = Mission::Invalid, int param2 = Mission::Invalid) {
    if (QuestLogic* quests = MissionManager::mQuest()) quests->ClientHookEvent_OnRequest(event, param0, param1, param2);
}

/// Null unless the player is on that quest.
const DBQuest* RecordOf(int quest) {
    // The range is checked before the cast, as narrowing would find another quest: 65541 would
    // become 5.
    const QuestLogic* quests = std::in_range<std::uint16_t>(quest) ? MissionManager::mQuest() : nullptr;
    return quests ? quests->GetQuestBox().GetDoingQuest(static_cast<std::uint16_t>(quest)) : nullptr;
}

/// False from the loss of a connection until the player is back on his map: nobody would hear him.
bool IsInSession() { return LogicPlayer().GetIsEnterSceneComplete(); }

// Gives -1 both for a missing row and for a row without a type, so neither matches MainQuest or
// ChapterQuest.
int QuestType(int id) {
    const RowPtr row = Config().GetRow("Quest", id);
    return row ? row->GetInt("Type", Mission::Invalid) : Mission::Invalid;
}

void EndAutoCombat() { Client::Command().SetAutoCombat(Client::AUTO_COMBAT_INVALID); }

// Holds the quest's ID rather than the mission, so it may run at the end of a walk when the
// mission is already gone.
CallBack CheckAutoCombat(int questID) {
    return [questID] { UIEventManager::Raise(UI_EVENT_AUTO_COMBAT_CHECK_DO, questID); };
}

void PlayStory(int id) {
    StoryManager* stories = Man::Story();
    if (!stories) return;
    // As when a scenario comes with the progress, or the progress with the next map.
    if (stories->IsRuning() || (Man::Scene() && Man::Scene()->IsLoading())) return stories->StartWhenFree(id);
    stories->StartStory(id, [id] { MissionManager::SendMissionStoryEnd(id); });
}

/// None while there is no player.
std::optional<base::Vec3> PlayerPlace() {
    // On a server map the main character gives the place. Elsewhere the current role does, with
    // the character as fallback when there is no role.
    if (const Role* role = Client::IsServerMap() ? nullptr : Client::CurrentRole()) return role->Position();
    const auto& character = Client::MainCharacter();
    return character ? std::optional(character->GetPosition(false)) : std::nullopt;
}

// A limit of -1, or none in the row, means unlimited. Otherwise the used count must be below it:
// with 3 allowed, 2 used leaves one, 3 used leaves none. Without a VIP row there are none.
bool HasTransfersLeft() {
    constexpr int TransfersUsed = 16; // among the player's values
    const RowPtr vip = Config().GetVipDataByVipLevel(Mission::VipLevel());
    if (!vip) return false;
    const int allowed = vip->GetInt("TransTimes", Mission::Invalid);
    return allowed == Mission::Invalid || allowed > LogicPlayer().GetSetting().CustomData[TransfersUsed];
}

} // namespace

MissionManager::MissionManager() { Man::Event().Register(EventDefine::Mission, {this, &MissionManager::OnMission}); }

QuestLogic* MissionManager::mQuest() { return FindLogicModule<QuestLogic>(); }

int MissionManager::OnUpdate() {
    // Entries go as soon as the server no longer lists the quest, so a quest taken again later
    // starts with nothing reported.
    std::erase_if(reports_, [](const auto& entry) { return !RecordOf(entry.first); });
    // ReportsOf is called for its side effect of noting a new condition, count or connection. It
    // looks its entry up by mission ID, so missions must be kept under their own ID, or this loop
    // would insert into the map it walks.
    for (const auto& [id, reports] : reports_)
        if (const MissionPtr* mission = m_missionDic.Find(id)) ReportsOf(**mission);
    CheckPlace();
    return 1;
}

// Gives the notes on what the server has been told about the mission's present condition, brought
// up to date first. The reference points into reports_, so use it at once and do not keep it past
// a removal.
MissionManager::Reports& MissionManager::ReportsOf(const Mission& mission) {
    const int index = mission.GetActionIndex();
    const DBQuest* record = RecordOf(mission.ID);
    const int count = record && std::cmp_less(index, Mission::MostConditions) ? record->Flag[index] : 0;
    Reports& reports = reports_[mission.ID];
    const std::uint32_t connection = LogicClient::GetSingleton().GetNetHandler().GetSocket().GetSocketID();
    // Another condition or another connection starts afresh, so that a window shown or a place
    // reached can be reported again.
    if (reports.condition != index || reports.connection != connection)
        reports = {.connection = connection, .condition = index};
    // Progress within the same condition reopens only the report of a window. If a window must be
    // shown twice, the count going from 0 to 1 lets the second showing be reported; isReached
    // stays as it is.
    if (std::exchange(reports.count, count) != count) reports.isShown = false;
    return reports;
}

void MissionManager::OnMission(EventDefine, const base::VariantList& param) {
    if (param.size() != 1) return Debug::LogWarning("消息参数不正确：", param.size());
    OnStartMission(param[0].ToInt32());
}

// More than a lookup: a known mission takes over the newest record, which may show tips. It is
// updated in place, so CurrentMission and other holders see the change. Null as soon as the
// server's record is gone, even if the mission is still in the list.
MissionManager::MissionPtr MissionManager::GetMission(int QuestID) {
    const DBQuest* record = RecordOf(QuestID);
    if (!record) return nullptr;
    if (const MissionPtr* known = m_missionDic.Find(QuestID)) {
        // A copy of the pointer, not a reference into the list, keeps the mission alive should the
        // update lead to its removal.
        const MissionPtr mission = *known;
        mission->Update(*record);
        return mission;
    }
    const auto mission = std::make_shared<Mission>(*record);
    m_missionDic.Set(QuestID, mission);
    return mission;
}

bool MissionManager::IsKillMonsterCondition(int quest_id) {
    const MissionPtr mission = GetMission(quest_id);
    return mission && mission->IsKillMonsterCondition();
}

// Hidden only when three things meet: the quest names a home map, the player's parent map is a
// different one, and that map's row sets C_SHOW_DISPLAY_QUEST. A quest without a home map is never
// hidden.
bool MissionManager::IsHideMission(int id) {
    const RowPtr quest = Config().GetRow("Quest", id);
    const auto home = quest ? quest->GetSubFirstDBC("MissionMapID") : nullptr;
    if (!home || home->IntValue == Mission::Invalid) return false;
    const int map = Config().GetParentMapID(static_cast<std::uint16_t>(Client::StageManager::Instance().GetMapID()));
    // On the home map no row is fetched, and the null makes the result false.
    const RowPtr scene = map != home->IntValue ? Config().GetRow("Scene", map) : nullptr;
    return scene && scene->GetSubDBC_BOOL("ExtConfig", "C_SHOW_DISPLAY_QUEST", false);
}

// Fills two parallel lists, where the same index means the same reward. They are emptied first, so
// a null row leaves no rewards of an earlier quest behind.
void MissionManager::GetRewardData(const RowPtr& rData) {
    rewardIds.clear();
    rewardNums.clear();
    if (!rData) return;
    const auto add = [&](const std::vector<int>& reward) {
        // Only pairs of ID and number are taken; skipping others whole keeps both lists equally
        // long.
        if (reward.size() != 2) return;
        rewardIds.push_back(reward[0]);
        rewardNums.push_back(reward[1]);
    };
    for (const auto& entry : rData->GetDBCList("Reward")) add(entry.IntArray);
    const Role* player = Client::CurrentRole();
    // The key divided by ten is the job, so 23 belongs to job 2. Negative keys are ruled out first
    // because -5 / 10 is 0 in C++ and would match job 0.
    for (const auto& entry : rData->GetDBCList("RoleReward"))
        if (player && entry.KeyInt >= 0 && entry.KeyInt / 10 == player->JopType()) add(entry.IntArray);
}

void MissionManager::InitMissionInfo() {
    m_missionDic.clear();
    // Those of the old list hear of no progress.
    for (MissionPtr* kept : {&CurrentMission, &talkedOf_})
        if (*kept) *kept = GetMission((*kept)->ID);
    // Clears IsPlaying as well when the quest did not survive, so nothing goes on playing without
    // a mission.
    if (!CurrentMission) OnExitCurrentMission();
    SetMissionCanStart(true);
    UIEventManager::Raise(UI_EVENT_QUEST_INIT);
}

void MissionManager::OnAcceptQuest(std::uint32_t id) {
    const bool isChapter = QuestType(static_cast<int>(id)) == ChapterQuest;
    UIEventManager::Raise(isChapter ? UI_EVENT_CHAPTER_OPEN : UI_EVENT_QUEST_ACCEPT, id);
    WizardManager::Report(WizardConditionType::OnStartMission, static_cast<std::uint16_t>(id));
}

// Turns walking off while progress is handled, so that a kill which completes nothing does not
// send the player back along the path. With 3 of 10 killed he stays where he fights.
// OnExcuteAction turns it on again for other conditions, or when the update completed one. The
// flag is restored afterwards, and the event is raised even without a mission.
void MissionManager::UpdateMissionInfo(int quest_id) {
    if (const MissionPtr mission = GetMission(quest_id)) {
        ExeQuestFindPath = false;
        RefreshMission(mission);
        ExeQuestFindPath = true;
    }
    UIEventManager::Raise(UI_EVENT_QUEST_UPDATE, quest_id);
}

// Listeners are told while the mission is still in the list. Every other holder has to be cleared
// too, or the end of a dialogue could still act on the removed quest.
void MissionManager::RemoveMission(std::uint32_t quest_id) {
    UIEventManager::Raise(UI_EVENT_QUEST_DELETE, quest_id);
    WizardManager::Report(WizardConditionType::OnMissionEnd, quest_id);
    m_missionDic.Remove(static_cast<int>(quest_id));
    reports_.erase(static_cast<int>(quest_id));
    if (CurrentMission && CurrentMission->ID == static_cast<int>(quest_id)) OnExitCurrentMission();
    if (talkedOf_ && talkedOf_->ID == static_cast<int>(quest_id)) talkedOf_ = nullptr;
}

// Decides what follows progress: completed comes before failed, and only a mission that is neither
// is carried on.
void MissionManager::RefreshMission(const MissionPtr& mission) {
    if (mission->IsCompleted()) {
        if (mission->autoExecuteSubmit) OnMissionFinish(*mission);
    } else if (mission->IsFailed()) {
        UIEventManager::Raise(UI_EVENT_QUEST_FAILED, mission->ID);
    } else if (mission->autoExecuteUpdate) {
        // Another quest that was started last and is still accepted has priority: with 12 selected
        // and accepted, progress on 15 does not pull the player away.
        const bool isOtherSelected = SelectQuestID != NoSelection && SelectQuestID != mission->ID;
        if (!isOtherSelected || mQuest()->GetQuestStatus(static_cast<std::uint16_t>(SelectQuestID)) != QS_ACCEPTED)
            OnStartMission(mission);
    }
}

// Ends playing but leaves CurrentMission set. With autoDeliver, and unless IsForbidTips is set,
// the quest's finishing events run in place of the reward panel. The reward is not requested here;
// SendRequestMissionReward does that.
void MissionManager::OnMissionFinish(const Mission& miss) {
    IsPlaying = false;
    if (miss.autoDeliver && !IsForbidTips) return FinshQuestEvent(miss.ID);
    if (!miss.configData) return;
    UIEventManager::Raise(miss.Type() == ChapterQuest ? UI_EVENT_CHAPTER_FINISH : UI_EVENT_QUEST_REWARD, miss.ID);
    WizardManager::Report(WizardConditionType::OnFinishMission, miss.ID);
}

void MissionManager::TryStartMission(int quest_id, bool is_server_accpet) {
    const Role* player = Client::CurrentRole();
    if (StoryManager::IsTelling() || (player && player->QTE() && player->QTE()->IsQtingOrBeqting()))
        return Debug::LogWarning("Story or QTE is runing !");
    // An earlier update may have left walking off for a kill condition; a start by this way always
    // allows it.
    ExeQuestFindPath = true;
    const MissionPtr mission = GetMission(quest_id);
    // A quest that the server has just handed out starts by itself only if its row allows it and
    // it is not hidden on this map. A start with is_server_accpet false skips both tests.
    if (mission && is_server_accpet) {
        if (!mission->autoExecuteUpdate) {
            Debug::LogWarning("TryStartMission id:", quest_id, ",Auto:False");
            return UIEventManager::Raise(UI_EVENT_QUEST_TRACK, true);
        }
        if (IsHideMission(quest_id)) return;
        UIEventManager::Raise(UI_EVENT_QUEST_SERVER_AUTO_START, quest_id);
    }
    TryStartMission(mission);
}

// A completed mission goes to its finish instead of being started again.
void MissionManager::TryStartMission(MissionPtr mission) {
    if (!mission) return;
    if (mission->IsCompleted()) return OnMissionFinish(*mission);
    if (IsForbidTips) EndAutoCombat();
    WizardManager::Report(WizardConditionType::OnMissionTrack);
    OnStartMission(std::move(mission));
}

void MissionManager::OnStartMission(MissionPtr mission) {
    if (!mission) return;
    if (mission->ID == Mission::Invalid) return Debug::LogWarning("Is invalid:", mission->ID);
    if (mission->IsFinished()) return Debug::LogWarning("Is finished:", mission->ID);
    // Comes before the test of isCanStart, so a refused start still leaves no mission current,
    // whereas an invalid or finished one leaves the present mission alone. The parameter is held
    // by value, so restarting CurrentMission itself survives this reset.
    OnExitCurrentMission();
    if (!isCanStart) return Debug::LogWarning("Is can start:False,ID:", mission->ID);
    CurrentMission = mission;
    SelectQuestID = mission->ID;
    // Must be set before the next call, which does nothing while IsPlaying is false.
    IsPlaying = true;
    OnExcuteMission(mission, mission->GetActionIndex());
}

// Starts the first main quest in the list that is not hidden, lifting any ban on starting. Without
// such a quest the ban stays.
void MissionManager::AutoMission() {
    for (const auto& [id, mission] : m_missionDic) {
        if (mission->Type() != MainQuest || id == Mission::Invalid) continue;
        if (IsHideMission(id)) {
            Debug::Log("Jump quest id:", id);
            continue;
        }
        Debug::Log("Try auto quest id:", id);
        SetMissionCanStart(true);
        // Leaves the loop at once, so it does not matter if the start changes the list being
        // walked.
        return TryStartMission(id, false);
    }
}

// OnStartMission heeds this; a mission already playing is not stopped by it.
void MissionManager::SetMissionCanStart(bool can) {
    isCanStart = can;
    Debug::Log("SetMissionCanStart:", can);
}

// SelectQuestID is left alone, so RefreshMission still knows which quest was started last.
void MissionManager::OnExitCurrentMission() {
    IsPlaying = false;
    CurrentMission = nullptr;
}

void MissionManager::OnMissionTransmission() {
    // The flag is used up even without a current mission, so an old map change does not set off a
    // later one.
    if (std::exchange(bMissionMapChange, false) && CurrentMission) OnExcuteMission(CurrentMission, 0);
}

// Carries out one condition and, beside it, the selected one. The mission is taken by value
// because OnExitCurrentMission may drop CurrentMission before the last lines use it.
void MissionManager::OnExcuteMission(MissionPtr miss, int actionIndex) {
    if (!IsPlaying) return;
    IsBreakAutoCombat = miss->isSubFlagComplete;
    const int count = miss->GetConfigNum();
    const bool isInRange = actionIndex >= 0 && actionIndex < count;
    const MissionCondition *action = miss->Condition(actionIndex), *selected = miss->SelectedConditions[0].get();
    // An index past the conditions ends the mission: with 3 conditions, index 3 means that all are
    // met. A selected transfer takes the place of the normal action.
    if (!isInRange)
        OnExitCurrentMission();
    else if (action && !(selected && selected->ConditionType == QHE_ON_OPEN_TRANSFER))
        OnExcuteAction(*miss, *action);
    // A quest without conditions still runs its selected action, although it has just been left.
    // Otherwise the selected action needs a present condition that is not yet completed.
    if (selected && (count == 0 || (isInRange && action && !action->IsCompleted())))
        OnExcuteSelectedAction(*miss, *selected);
}

void MissionManager::OnExcuteAction(const Mission& miss, const MissionCondition& action) {
    if (!Client::World()) return;
    const int p0 = action.GetParam(0), p1 = action.GetParam(1), p2 = action.GetParam(2), p3 = action.GetParam(3);
    // Only adds permission, never takes it away. After UpdateMissionInfo has cleared the flag, a
    // kill condition stays put unless the update completed a condition.
    ExeQuestFindPath |= action.ConditionType != QHE_ON_KILL_OBJ_REWARD || miss.isSubFlagComplete;
    const RowPtr path = action.PathRow();
    switch (action.ConditionType) {
    case QHE_ON_GOSSIP_WITH_NPC:
        // The callback copies the NPC's ID, since the condition may be gone by the time the walk
        // ends.
        return FollowPath(path, [p0] {
            const auto& player = Client::MainCharacter();
            if (!player || !player->IsAnimationForbidMove()) return OnNpcDialogue(p0);
            // The animation is looked at only once; after this wait the talk is requested in any
            // case.
            Utils::DelayTimer::Create(1, [p0](Utils::Timer&) { OnNpcDialogue(p0); });
        });
    case QHE_ON_USE_FACILITY:
    case QHE_ON_ENTER_AREA:
        return FollowPath(path);
    case QHE_ENTER_SCENE:
        // Nothing is walked here. CheckPlace compares the player's place with these and reports
        // the arrival; the height, p2, is not kept.
        goToPosX = p1, goToPosZ = p3;
        return;
    case QHE_ON_TRIGGER_SCENARIO:
        // Without a path the story plays on the spot. With one, p1 decides on arrival: 0 only
        // tells the server that the story begins, any other value plays it here.
        if (!path) return PlayStory(p0);
        return FollowPath(path, [p0, p1] { p1 == 0 ? SendMissionStoryBegin(p0) : PlayStory(p0); });
    case QHE_ON_KILL_OBJ_REWARD:
        return FollowPath(path, CheckAutoCombat(miss.ID));
    case QHE_ON_CAMP_PATH_ORUTE: {
        const int camp = LogicPlayer().GetCampID();
        // The parameters are two pairs of camp and path, the second tested first. With 1, 501, 2,
        // 502 a player of camp 2 takes path 502, one of camp 1 path 501, and one of camp 3 does
        // not walk.
        const int campPath = camp == p2 ? p3 : camp == p0 ? p1 : Mission::Invalid;
        if (campPath != Mission::Invalid) OnPathExcute(campPath, {});
        return;
    }
    case QHE_ON_SCRIPT_EVENT:
        return UIEventManager::Raise(UI_EVENT_QUEST_SCRIPT_EVENT, miss.ID);
    default:
        return;
    }
}

// Runs beside the main action, or alone for a quest without conditions. Most of these take effect
// at once; only a path makes the player walk.
void MissionManager::OnExcuteSelectedAction(const Mission& miss, const MissionCondition& action) {
    const int p0 = action.GetParam(0), p1 = action.GetParam(1);
    switch (action.ConditionType) {
    case QHE_ON_OPEN_UI:
        UIEventManager::Raise(UI_EVENT_SHOW_UI, p0, p1, miss.ID);
        // The answer carries the mission out again, and would be answered for ever.
        if (IsInSession() && !std::exchange(ReportsOf(miss).isShown, true)) OnNotifyServerFinishShowUI(p0);
        return;
    case QHE_ON_USE_PATH_ORUTE:
        // A second parameter of 1 asks for the auto combat check when the walk is over.
        if (p0 != Mission::Invalid) OnPathExcute(p0, p1 == 1 ? CheckAutoCombat(miss.ID) : CallBack());
        return;
    case QHE_ON_TRANSMISSION:
        return Man::Net().NetInterface.Transmission_Request(p0);
    case QHE_ON_CLIENT_TALK:
        if (ChatManager* chat = Man::Chat()) chat->ShowChatStory(p0, 1);
        return;
    case QHE_ON_PRE_TRIGGER_SCENARIO:
        return SendPreMissionSory(p0);
    case QHE_ON_MATCH_CARNIVAL_ID:
        return UIEventManager::Raise(UI_EVENT_PVP_JOIN_MATCH, p0);
    case QHE_ON_OPEN_TRANSFER:
        return UIEventManager::Raise(UI_EVENT_SHOW_TRANSFERUI, p0, miss.ID);
    default:
        return;
    }
}

// Without a path the callback is dropped, not called, so a talk whose condition has no path row is
// never requested from here.
void MissionManager::FollowPath(const RowPtr& path, CallBack call_back) {
    if (path) OnPathExcute(path->GetInt("PathID", Mission::Invalid), std::move(call_back));
}

// Gets the player to the path's start by transfer, map change or plain walk, and leaves call_back
// with the route for when it is done.
void MissionManager::OnPathExcute(int path_id, CallBack call_back) {
    using Client::RouteManager;
    constexpr int AfterTransfer = 5, AfterMapChange = 20; // beats until the walk begins
    // Stands before the test of ExeQuestFindPath, so auto combat ends even when no walk follows.
    if (IsBreakAutoCombat) EndAutoCombat();
    if (!ExeQuestFindPath) return;
    const auto player = Client::MainCharacter();
    if (player) player->CombatLogic().SetTargetID(NoObject);
    Client::StageWorld* world = Client::World();
    if (!world) return;
    // Moves call_back away, so it may run only once per call; each branch below uses it exactly
    // once. The old route is cleaned up before the new one is set.
    const auto setPath = [&](int delay, bool onlyCallsBack) {
        world->GetRouteManager().CleanUp();
        world->GetRouteManager().SetPrePathInfo(path_id, delay, std::move(call_back), onlyCallsBack, 0);
    };
    // Without the right to transfer, the route starts without delay and no map change is requested
    // here.
    if (!MayTransfer()) return setPath(0, false);
    const int map = RouteManager::GetPathMapID(path_id);
    const bool isHere = map == world->GetMapID();
    // A transfer is spent only when some are left and the start is at least NOT_TRANSF_DISTANCE
    // away.
    if (HasTransfersLeft() &&
        RouteManager::GetDistToFirstPoint(path_id) >= SystemSetting::Instance().NOT_TRANSF_DISTANCE) {
        if (player) player->MoveLogic().MoveEnd();
        // The route is stored before the transfer is requested. On the same map it is set only to
        // call back, since the transfer replaces the walk; on another map the player walks after
        // the longer wait.
        setPath(isHere ? AfterTransfer : AfterMapChange, isHere);
        if (isHere) world->GetRouteManager().WalkPrePathUnlessMoved();
        LogicModule<BaseLogic>().PathTransmission_Request(path_id);
    } else {
        world->TransmissionTargetMap(static_cast<std::uint16_t>(map));
        setPath(isHere ? 0 : AfterMapChange, false);
    }
}

// With a character, all must hold: level 60 or more, a server map, and an area that does not
// forbid it. Level 59 is refused. Without a character only JugeIsCanTransfer decides.
bool MissionManager::MayTransfer() {
    constexpr int LeastLevel = 60, NoTransferArea = 10;
    const auto& player = Client::MainCharacter();
    if (player &&
        (LogicPlayer().GetLevel() < LeastLevel || !Client::IsServerMap() || player->ContainsAreaMask(NoTransferArea)))
        return false;
    return JugeIsCanTransfer();
}

// Either is enough: membership with a VIP level of at least 0, or one TransferItem in the bag.
// Nothing is used up here.
bool MissionManager::JugeIsCanTransfer() {
    constexpr std::uint32_t TransferItem = 4107009;
    return (LogicModule<OtherLogic>().GetVipBox().VipMember.IsVipMember() && Mission::VipLevel() >= 0) ||
           LogicModule<ItemLogic>().GetItemNum(TransferItem) > 0;
}

// The dialogue that the mission's next condition waits for, or 0 if that is no talk. When the menu
// of an NPC is open, he must be one of those the condition names; with no menu open, the dialogue
// counts as it is.
int MissionManager::NextTalk(const Mission& mission) {
    const MissionCondition* next = mission.Condition(mission.GetActionIndex());
    if (!next || next->ConditionType != QHE_ON_GOSSIP_WITH_NPC) return 0;
    const NPCLogic& npcs = LogicModule<NPCLogic>();
    const std::uint32_t present = npcs.GetClientNpcServiceMenuList().GetNpcID();
    const bool isWithOther =
        present != INVALID_ID && std::ranges::count(npcs.GetNPC(next->GetParam(0)), present, &NpcInfo::ObjID) == 0;
    return isWithOther ? 0 : next->GetParam(1);
}

void MissionManager::ShowConditionDialogue(const MissionPtr& mission) {
    const int npc = mission->GetConditinParam(mission->GetActionIndex(), 0);
    const CallBack turnBack = Man::Roles() ? Man::Roles()->AdjustRoleAngle(npc) : CallBack();
    // Remembered because the mission talked of need not be the current one, and
    // OnNpcDialogueFinish is given only the dialogue's ID.
    talkedOf_ = mission;
    Man::Chat()->ShowRoleChatStory(NextTalk(*mission), 0, turnBack);
}

// Picks one dialogue for the NPC whose menu has opened: a quest on offer, or the talk that a
// mission waits for.
void MissionManager::OpenNpcDialog() {
    QuestLogic* quests = mQuest();
    const ClientNpcServiceMenuList& menu = LogicModule<NPCLogic>().GetClientNpcServiceMenuList();
    if (!quests || !Man::Chat() || menu.GetCurrentNpcMenuID() != -1) return; // an entry was chosen, and that is all
    // Each dialogue takes the place of the one before, so only the last is started.
    MissionPtr talkedOf = CurrentMission && NextTalk(*CurrentMission) != 0 ? CurrentMission : nullptr;
    RowPtr offered;
    // Walks a copy, so the list may change while missions are fetched.
    for (const auto& [npc, quest] : std::vector(menu.GetCurrentQuestList())) {
        if (!quest || quests->GetQuestStatus(static_cast<std::uint16_t>(quest->Key())) != QS_CAN_ACCEPT) continue;
        const int type = quest->GetInt("Type", Mission::Invalid);
        // Types 1 to 4 and 6 can be offered, and a later one replaces an earlier one. A main
        // quest's talk further down withdraws the offer: type 2 followed by such a main quest
        // gives the talk, the reverse order gives the offer.
        if ((type >= 1 && type <= 4) || type == ChapterQuest) offered = quest;
        if (type != MainQuest) continue;
        const MissionPtr mission = CurrentMission ? CurrentMission : GetMission(quest->Key());
        if (mission && NextTalk(*mission) != 0) talkedOf = mission, offered = nullptr;
    }
    if (!offered) return talkedOf ? ShowConditionDialogue(talkedOf) : void();
    constexpr int NoTalk = -1;
    const int talk = offered->GetInt("AcceptPreEvent", NoTalk);
    // Both 0 and a missing value have become -1 here. The callback keeps only the ID and looks the
    // module up again, as it may run after the module has gone.
    Man::Chat()->ShowRoleChatStory(talk != 0 ? talk : NoTalk, 0, [id = offered->Key()] {
        if (QuestLogic* logic = mQuest()) logic->AcceptQuest_OnRequest(static_cast<std::uint16_t>(id), NoObject);
    });
}

// The -1 means that no menu entry is chosen; OnNpcDialogueFinish sends the entry itself.
void MissionManager::OnNpcDialogue(int template_id) {
    Man::Net().NetInterface.SendGossip(template_id, Mission::Invalid);
}

void MissionManager::OnNpcDialogueFinish(int data_id) {
    // Taken out and cleared in one step, so one dialogue can finish only one talk. Without a
    // remembered mission the current one is meant.
    const MissionPtr talkedOf = std::exchange(talkedOf_, nullptr), mission = talkedOf ? talkedOf : CurrentMission;
    // A dialogue that the mission does not wait for changes nothing; only the closing event is
    // raised.
    if (mission && NextTalk(*mission) == data_id) {
        const int npc = mission->GetConditinParam(mission->GetActionIndex(), 0);
        // Without an entry it would only open the menu again.
        if (LogicModule<NPCLogic>().GetClientNpcServiceMenuList().GetMenuID(data_id) != -1)
            Man::Net().NetInterface.SendGossip(npc, data_id);
        FinshQuestEvent(mission->ID);
    }
    UIEventManager::Raise(UI_EVENT_QUEST_DIALOG_CLOSE);
}

// Opens the windows that the quest's row lists for its end. An entry's name picks the event and
// its first number is passed on; entries without numbers or with other names are skipped.
void MissionManager::FinshQuestEvent(int quest_id) {
    const RowPtr quest = Config().GetRow("Quest", quest_id);
    if (!quest) return;
    for (const auto& event : quest->GetDBCList("FinshEvent")) {
        if (event.IntArray.empty()) continue;
        if (event.StrValue() == "QHE_ON_OPEN_UI") UIEventManager::Raise(UI_EVENT_SHOW_UI, event.IntArray[0]);
        if (event.StrValue() == "QHE_ON_OPEN_TRANSFER")
            UIEventManager::Raise(UI_EVENT_SHOW_TRANSFERUI, event.IntArray[0]);
    }
}

// The wizard is told even when the quest module is missing and nothing was submitted.
void MissionManager::SendRequestMissionReward(int missID) {
    Debug::Log("SendRequestMissionReward missID:", missID);
    if (QuestLogic* quests = mQuest()) quests->SubmitQuest_OnRequest(static_cast<std::uint16_t>(missID), NoObject);
    WizardManager::Report(WizardConditionType::OnMissionEnd, missID);
}

void MissionManager::OnNotifyServerFinishShowUI(int uiIndex) { Tell(Told::UIShown, uiIndex); }
// The last parameter tells the two reports of a story apart: 0 for its beginning, 1 for its end.
void MissionManager::SendMissionStoryBegin(int storyID) { Tell(Told::Story, storyID, 0); }
void MissionManager::SendMissionStoryEnd(int storyID) { Tell(Told::Story, storyID, 1); }
void MissionManager::SendPreMissionSory(int storyID) { Tell(Told::OpeningStory, storyID); }
void MissionManager::OnNotifyServerGoPos(int mapid, int x, int z) { Tell(Told::PositionReached, mapid, x, z); }

void MissionManager::OnEnterAreaTriggerID(int enter_area_id, int leave_area_id) {
    Debug::Log("mission area trigged");
    Debug::Log("send area trigger,enter", enter_area_id, ",exit", leave_area_id);
    Tell(Told::AreaChanged, enter_area_id, leave_area_id);
}

// Reports the stored target, not the player's own position, and does not test the distance.
// CheckPlace does that first and sets the target.
void MissionManager::OnMissionMoveUpdate() const {
    if (IsPlaying && Man::Scene()) OnNotifyServerGoPos(Man::Scene()->mapInfo.ID, goToPosX, goToPosZ);
}

void MissionManager::CheckPlace() {
    constexpr float Reach = 2;
    constexpr std::size_t WithPlace = 4; // the map, x, y and z
    if (!IsInSession() || !IsPlaying || !CurrentMission || !Client::World() || !Man::Scene() ||
        Man::Scene()->IsLoading())
        return;
    const MissionCondition* goal = CurrentMission->Condition(CurrentMission->GetActionIndex());
    // All four values must be there, as GetParam gives 0 for a missing one and the player would be
    // measured against a false place.
    if (!goal || goal->ConditionType != QHE_ENTER_SCENE || goal->Params.size() < WithPlace) return;
    const std::optional<base::Vec3> place = PlayerPlace();
    if (!place || goal->GetParam(0) != Man::Scene()->mapInfo.ID) return;
    goToPosX = goal->GetParam(1), goToPosZ = goal->GetParam(3); // they may be those of another mission
    const base::Vec3 there{static_cast<float>(goToPosX), 0, static_cast<float>(goToPosZ)};
    // Squares are compared, which saves the root: a reach of 2 allows up to 4, the limit included.
    if (Client::SqrDistance(*place, there) > Client::Square(Reach)) return;
    // Marked before sending, so standing on the spot reports once and not at each update. Only a
    // new condition or connection, seen by ReportsOf, lets it be sent again.
    if (!std::exchange(ReportsOf(*CurrentMission).isReached, true)) OnMissionMoveUpdate();
}
