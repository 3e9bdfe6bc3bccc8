/*
 * Lets scripts read and steer quests through two sources: the quest box of QuestLogic, with its
 * records of progress, flags and repeats, and the MissionManager, with conditions, paths and the
 * automatic run. Descriptions and path lookups fetch their mission through ReadQuietly, so that
 * merely asking does not bring up tips. Accepting and abandoning go to QuestLogic, and rewards to
 * MissionManager. Dialogue, story and collecting calls are handed to their managers or to the main
 * character, and those on the character do nothing while there is none.
 */
#include "api/player/PlayerFacades.h"
#include "guide/WizardManager.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "platform/SystemSetting.h"
#include "world/mission/Mission.h"
#include "world/mission/MissionManager.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

// The quests in progress, their dialogues, and collecting.

namespace LuaInterfaces::Facade {

namespace {

QuestLogic& Quests() { return LogicModule<QuestLogic>(); }
const DPlayerQuestBox& Box() { return Quests().GetQuestBox(); }
MissionManager& Missions() { return base::Deref(Man::Mission(), "mission manager"); }

/// While it stands, a mission that is brought up to date shows no tips.
struct WithoutTips {
    // The initializer runs before the constructor's body, so the reference is already bound when
    // the flag is set through it.
    MissionManager& missions = Missions();
    WithoutTips() { missions.IsForbidTips = true; }
    // Clears both flags instead of restoring earlier values, so these guards must not be nested:
    // the end of an inner one would switch tips on again and drop IsPathTrans for the outer one.
    ~WithoutTips() { missions.IsForbidTips = missions.IsPathTrans = false; }
};
// The temporary guard lives until the end of the return expression. Tips are therefore off during
// GetMission and on again once the caller holds the mission.
MissionManager::MissionPtr ReadQuietly(int32_t quest_id) { return WithoutTips().missions.GetMission(quest_id); }

// A quest that has ended leaves a hole in the list, which is none in progress.
int32_t GetQuestSize() { return static_cast<int32_t>(std::ranges::count_if(Box().DoingQuest, &DBQuest::IsValid)); }
// The index counts from 0 over valid entries only, which matches GetQuestSize. In a list of a
// hole, quest 7 and quest 9, index 1 gives 9. The order inside the condition matters: a hole must
// fail the first test so that it does not use up the index. Past the end, or for a negative index,
// the result is -1.
int32_t GetDoingQest(int32_t index) {
    for (const DBQuest& quest : Box().DoingQuest)
        if (quest.IsValid() && index-- == 0) return quest.QuestID;
    return -1;
}
int32_t GetDaysQuestDayTimes(uint16_t quest_id) { return Box().GetDaysQuestDayTimes(quest_id); }
bool IsDone(uint16_t quest_id) { return Box().IsDone(quest_id); }
int32_t GetQuestStatus(uint16_t quest_id) { return Quests().GetQuestStatus(quest_id); }
// A quest that is not in progress gives 0, the same as a flag that is 0. The flag number is used
// as it comes, so the caller must keep it within the record's range.
int32_t QuestGetFlag(uint16_t quest_id, int32_t flag) {
    const DBQuest* quest = Box().GetDoingQuest(quest_id);
    return quest ? quest->Flag[flag] : 0;
}
uint32_t GetQuestDoingAccpetTime(uint16_t quest_id) {
    const DBQuest* quest = Box().GetDoingQuest(quest_id);
    return quest ? quest->AcceptTime : ValueHelper::INVALID_ID<uint32_t>();
}
void GetRepeatQuestInfo(int32_t repeat_type, LuaTable table) {
    const int32_t types = Box().RepeatQuest.GetMaxNum();
    // The number comes from a script and is checked against the size of the list before
    // GetRepeatQuest uses it.
    if (repeat_type < 0 || repeat_type >= types)
        base::ThrowIndexOutOfRange(repeat_type, static_cast<std::size_t>(types));
    const DBQuestRepeat& record = Box().GetRepeatQuest(repeat_type);
    PushValues(table, std::array{record.QuestID, record.DayTimes, record.WeekTimes});
}

template<class Visit>
void ForEachCondition(int32_t quest_id, Visit visit) {
    const auto mission = ReadQuietly(quest_id);
    // The test for a null mission sits in the loop condition, so an unknown quest simply gets no
    // visits. A condition that is missing is passed over, but i still advances, and visitors see
    // the position in the mission rather than a running count.
    for (int i = 0; mission && i < std::ssize(mission->Conditions); ++i)
        if (const MissionCondition* condition = mission->Condition(i)) visit(i, *condition);
}
std::string GetQuestDesc(int32_t quest_id) {
    std::string text;
    ForEachCondition(quest_id, [&](int i, const MissionCondition& condition) {
        // Each condition takes a line such as "Wolves 3 / 10". The line break goes in front of all
        // but position 0, so the text does not end with one.
        text += (i == 0 ? "" : "\n") + condition.Desc + " " + std::to_string(condition.Current) + " / " +
                std::to_string(condition.Target);
    });
    return text;
}
void GetQuestInfo(int32_t quest_id, LuaTable table) {
    ForEachCondition(quest_id, [&](int i, const MissionCondition& condition) {
        // Each condition owns three keys, counted from 1: position 0 fills 1 to 3, position 1
        // fills 4 to 6. A condition that was passed over leaves its three keys unset, and the
        // later ones do not move up.
        table.Push(3 * i + 1, condition.Desc);
        table.Push(3 * i + 2, condition.Current);
        table.Push(3 * i + 3, condition.Target);
    });
}

// Taking the field as a template argument turns each use into a plain function that can be bound
// directly, as GetQuestCurrent and GetQuestTarget are. Without a mission or a first condition the
// result is 0.
template<int MissionCondition::*Field>
int32_t OfFirstCondition(int32_t quest_id) {
    const auto mission = Missions().GetMission(quest_id);
    return mission && mission->Condition(0) ? mission->Condition(0)->*Field : 0;
}
bool IsPaymentQuest(int32_t quest_id) {
    return OfFirstCondition<&MissionCondition::ConditionType>(quest_id) == QHE_ON_PAYMENT_ITEM;
}

int32_t GetQuestTransPath(int32_t quest_id) {
    // Answers before the mission is looked up: in such an area no quest offers a path, and the -1
    // is the same as for an unknown quest.
    if (MainCharacter() && MainCharacter()->ContainsAreaMask(Client::AREA_NO_SPECIAL_TRANSMISSION)) return -1;
    const auto mission = ReadQuietly(quest_id);
    return mission ? mission->TransPathID : -1;
}

int32_t PathTo(const MissionCondition& condition) {
    // Two kinds of none: no row at all gives 0, a row without a PathID gives -1.
    const auto idOf = [](const RowPtr& path) { return path ? path->GetInt("PathID", -1) : 0; };
    // What parameter 0 stands for depends on the condition type: a template, a scenario, an area
    // or a camp.
    const int subject = condition.GetParam(0), camp = LogicPlayer().GetCampID();
    switch (condition.ConditionType) {
    case QHE_ON_GOSSIP_WITH_NPC:
    case QHE_ON_KILL_OBJ_REWARD:
        return idOf(Config().PathConfigByMonsterTemplate(subject));
    case QHE_ON_USE_FACILITY:
        return idOf(Config().PathConfigBySpecialObjTemplate(subject));
    case QHE_ON_TRIGGER_SCENARIO:
        return idOf(Config().PathConfigByScenario(subject));
    case QHE_ON_ENTER_AREA:
        return idOf(Config().GetPathConfig(0, subject));
    case QHE_ON_CAMP_PATH_ORUTE:
        // The parameters form two pairs of camp and path, and the second pair is tried first. With
        // 1, 50, 2, 60, camp 2 gets path 60, camp 1 gets 50 and any other camp gets -1.
        return condition.GetParam(2) == camp ? condition.GetParam(3) : subject == camp ? condition.GetParam(1) : -1;
    default:
        return 0;
    }
}

/// Whether what the quest asks for next is far enough away for a transmission.
bool JugeCanTransfer(int32_t quest_id) {
    const auto mission = Missions().GetMission(quest_id);
    const MissionCondition* next = base::Deref(mission, "mission").Condition(mission->GetActionIndex());
    // With no open condition or no world there is no distance to measure, and the answer is yes.
    if (!next || next->IsCompleted() || !World()) return true;
    // A distance exactly at the limit already counts as far enough.
    return Client::RouteManager::GetDistToFirstPoint(PathTo(*next)) >= SystemSetting::Instance().NOT_TRANSF_DISTANCE;
}

void AutoQuest(int32_t quest_id) {
    Missions().SetMissionCanStart(true);
    Missions().TryStartMission(quest_id, false);
}
void FinshQuest(int32_t quest_id, bool is_path_trans) {
    // Has to be a named object: it then lasts to the end of the function and covers all the calls
    // below, where an unnamed temporary would end on this line.
    const WithoutTips quiet;
    // Holds for this one run, since the guard's destructor clears it again. It must be set after
    // the guard exists and before the mission starts.
    Missions().IsPathTrans = is_path_trans;
    AutoQuest(quest_id);
    Missions().SetSelectQuestId(quest_id);
}
int32_t GetSelectQuestID() { return Missions().GetSelectQuestId(); }
void RequestQuestReward(int32_t quest_id) { MissionManager::SendRequestMissionReward(quest_id); }
void AcceptQuest(uint16_t quest_id) { Quests().AcceptQuest_OnRequest(quest_id, INVALID_ID); }
void AccpetRepeatQuest(uint8_t repeat_type) { Quests().AccpetRepeatQuest_OnRequest(repeat_type); }
void AbandonQuest_OnRequest(uint16_t quest_id) { Quests().AbandonQuest_OnRequest(quest_id); }

void OnClickNextChat() { base::Deref(Man::Chat(), "dialogues").OnClickNextChat(); }
void JumpAllChat() { base::Deref(Man::Chat(), "dialogues").CloseChatPanel(); }
void JumpStory() { base::Deref(Man::Story(), "stories").JumpStory(); }
void ReSetDialog(int32_t key, const std::string& value) {
    // Only replaces texts that are already there. Without the test, the subscript would add an
    // entry for an unknown key.
    if (MissionDefaultDialog::Dialog.contains(key)) MissionDefaultDialog::Dialog[key] = value;
}
void ShowQuestDialog(bool is_dialog_ui) {
    if (MainCharacter()) MainCharacter()->SetShowQuestDialog(is_dialog_ui);
}

void OnCollectFinshed(uint32_t obj_id) {
    WizardManager::Report(WizardConditionType::OnCollection, 0);
    LogicModule<BaseLogic>().TouchObj_Request(obj_id);
}
void SetCollectObjID(uint32_t obj_id) {
    if (MainCharacter()) MainCharacter()->SetCollectObjID(obj_id);
}
void SetDelayCollectTimer(int32_t seconds) {
    // Turns a duration into a point in time: at clock 1000, 5 seconds become 1005.
    if (MainCharacter()) MainCharacter()->SetDelayCollectTimer(TimeAPI::GetTime() + static_cast<uint32_t>(seconds));
}

} // namespace

// Two names have a shorter form: AutoQuest without a quest calls AutoMission instead of starting a
// given one, and FinshQuest without its second argument passes false for is_path_trans.
void BindQuestInterface(script::State& state) {
    state.GetModule("LuaInterfaces.QuestInterface")
        .Function("GetQuestSize", &GetQuestSize)
        .Function("GetDoingQest", &GetDoingQest)
        .Function("GetQuestDesc", &GetQuestDesc)
        .Function("GetQuestInfo", &GetQuestInfo)
        .Function("GetDaysQuestDayTimes", &GetDaysQuestDayTimes)
        .Function("GetRepeatQuestInfo", &GetRepeatQuestInfo)
        .Function("IsDone", &IsDone)
        .Function("QuestGetFlag", &QuestGetFlag)
        .Function("GetQuestStatus", &GetQuestStatus)
        .Function("GetQuestDoingAccpetTime", &GetQuestDoingAccpetTime)
        .Function("IsPaymentQuest", &IsPaymentQuest)
        .Function("GetQuestCurrent", &OfFirstCondition<&MissionCondition::Current>)
        .Function("GetQuestTarget", &OfFirstCondition<&MissionCondition::Target>)
        .Function(
            "AutoQuest", [] { Missions().AutoMission(); }, &AutoQuest)
        .Function(
            "FinshQuest", [](int32_t quest_id) { FinshQuest(quest_id, false); }, &FinshQuest)
        .Function("GetQuestTransPath", &GetQuestTransPath)
        .Function("JugeCanTransfer", &JugeCanTransfer)
        .Function("GetSelectQuestID", &GetSelectQuestID)
        .Function("RequestQuestReward", &RequestQuestReward)
        .Function("AcceptQuest", &AcceptQuest)
        .Function("AccpetRepeatQuest", &AccpetRepeatQuest)
        .Function("AbandonQuest_OnRequest", &AbandonQuest_OnRequest)
        .Function("OnClickNextChat", &OnClickNextChat)
        .Function("JumpAllChat", &JumpAllChat)
        .Function("JumpStory", &JumpStory)
        .Function("ReSetDialog", &ReSetDialog)
        .Function("ShowQuestDialog", &ShowQuestDialog)
        .Function("OnCollectFinshed", &OnCollectFinshed)
        .Function("SetCollectObjID", &SetCollectObjID)
        .Function("SetDelayCollectTimer", &SetDelayCollectTimer);
}

} // namespace LuaInterfaces::Facade
