/*
 * Builds a quest's conditions from its config row and follows their progress from the player's
 * records. Init clears the object, reads the row through SetCondition and then runs Update, which
 * compares a record's counts with the stored ones and raises tips for the UI. Conditions and
 * SelectedConditions share their slot numbers, and slots may be empty, so readers go through
 * Condition or test for null.
 */
#include "world/mission/Mission.h"

#include "common/framework/Man.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/records/quests/QuestRecords.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "script/host/UIEventManager.h"
#include "world/mission/MissionManager.h"
#include "world/scene/ScenesManager.h"

using namespace ClientLogic;

namespace {

bool IsInBattle() { return Man::Scene() && Man::Scene()->mapInfo.IsBattle(); }

std::shared_ptr<MissionCondition> ConditionOf(const ClientLogic::Common::ConfigBase::DBCKeyValue& entry) {
    const auto condition = std::make_shared<MissionCondition>();
    condition->ConditionType = entry.IntValue;
    condition->Params = entry.IntArray;
    return condition;
}

} // namespace

// Verbs for conditions whose row gives no text. SetConditionDesc puts the name or number from
// GetParamDesc right behind, so a level of 10 reads 到达10.
std::map<int, std::string> MissionDefaultDialog::Dialog{
    {0, ""},
    {QHE_ON_GOSSIP_WITH_NPC, "对话"},
    {QHE_ON_USE_FACILITY, "采集"},
    {QHE_ON_NEED_LEVEL, "到达"},
    {QHE_ON_ITEM_CHANGED, "获取"},
    {QHE_ENTER_SCENE, "进入"},
    {QHE_ON_USE_ITEM, "使用"},
    {QHE_ON_OPEN_UI, "打开界面"},
    {QHE_ON_TRIGGER_SCENARIO, "剧情"},
    {QHE_ON_COMPLETE_SCENE, "完成关卡"},
    {QHE_ON_KILL_OBJ_REWARD, "击败"},
    {QHE_ON_ENTER_AREA, "进入区域"},
    {QHE_ON_SCRIPT_EVENT, "脚本事件"},
    {QHE_ON_OPEN_TRANSFER, "打开传送界面"},
};

RowPtr MissionCondition::PathRow() const {
    if (Params.empty()) return nullptr;
    switch (ConditionType) {
    case QHE_ON_GOSSIP_WITH_NPC:
    case QHE_ON_KILL_OBJ_REWARD:
        return Config().PathConfigByMonsterTemplate(Params[0]);
    case QHE_ON_USE_FACILITY:
        return Config().PathConfigBySpecialObjTemplate(Params[0]);
    case QHE_ON_TRIGGER_SCENARIO:
        return Config().PathConfigByScenario(Params[0]);
    case QHE_ON_ENTER_AREA:
        return Config().GetPathConfig(0, Params[0]);
    default:
        return nullptr;
    }
}

int Mission::VipLevel() { return LogicPlayer().GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::VIP_LEVEL]; }

void Mission::Init(const DBQuest& data) {
    // Clearing first matters when the row is missing: the mission then has its ID, but no
    // conditions and no configData.
    CleanUp();
    ID = data.QuestID;
    configData = Config().GetRow("Quest", ID);
    if (!configData) return;
    mState = data.Status;
    TransPathID = Invalid;
    SetCondition();
    // Needs the targets from SetCondition, as it caps each count at them.
    Update(data);
}

void Mission::CleanUp() {
    Conditions = SelectedConditions = {};
    configData = nullptr;
    ID = 0;
    mState = 0xFF;
    autoExecuteUpdate = autoExecuteSubmit = true;
    autoDeliver = isCopyQuest = false;
}

void Mission::SetCondition() {
    const auto hooks = configData->GetDBCList("HookEvent");
    // More hooks would run past the slots. Nothing else of the row is read then, so the options
    // also keep the defaults of CleanUp.
    if (hooks.size() > MostConditions)
        return Debug::LogWarning("More than the provisions of the conditions,Mission ID:", ID);
    for (std::size_t i = 0; i < hooks.size(); ++i) {
        if (hooks[i].IntValue == Invalid) continue;
        Conditions[i] = ConditionOf(hooks[i]);
        isCopyQuest |= hooks[i].IntValue == QHE_ON_COMPLETE_SCENE;
        // The last hook with a path row wins, and a QHE_ON_USE_PATH_ORUTE entry further down can
        // replace that again.
        if (const RowPtr path = Conditions[i]->PathRow()) TransPathID = path->GetInt("PathID", Invalid);
    }
    // Gives null for an index out of range as well as for an empty slot, so entries that fit no
    // condition are skipped.
    const auto slot = [&](int index) { return Condition(index) ? base::At(Conditions, index).get() : nullptr; };
    for (const auto& entry : configData->GetDBCList("SubmitCheck"))
        if (MissionCondition* condition = entry.IntArray.size() >= 2 ? slot(entry.IntArray[0]) : nullptr)
            condition->Target = entry.IntArray[1];
    for (const auto& entry : configData->GetDBCList("PathID"))
        if (MissionCondition* condition = slot(entry.KeyInt)) condition->PathID = entry.IntValue;
    for (const auto& entry : configData->GetDBCList("Condition"))
        if (MissionCondition* condition = slot(entry.KeyInt)) condition->ConditionDesc = entry.StrValue().value_or("");
    SetConditionDesc();

    const auto selected = configData->GetDBCList("HookEventSelected");
    // A list that is too long is left out as a whole, here without a warning.
    for (std::size_t i = 0; selected.size() <= MostConditions && i < selected.size(); ++i) {
        if (selected[i].IntArray.empty()) continue;
        SelectedConditions[i] = ConditionOf(selected[i]);
        if (selected[i].IntValue == QHE_ON_USE_PATH_ORUTE) TransPathID = selected[i].GetArg(0, TransPathID);
    }
    SetOptions();
}

void Mission::SetOptions() {
    // An option that isn't listed keeps its default from CleanUp: both auto-execute flags on,
    // autoDeliver off.
    for (const auto& option : configData->GetDBCList("SpecOption")) {
        const bool isOn = option.IntValue > 0;
        if (option.KeyStr() == "AUTO_PATHFINDING") {
            const int leastVipLevel = option.GetArg(0, 0);
            // A level below 1 asks for no VIP. With 3 given, a player of level 2 has it off, and
            // one of level 3 has it on.
            autoExecuteUpdate = isOn && (leastVipLevel < 1 || VipLevel() >= leastVipLevel);
        } else if (option.KeyStr() == "C_AUTO_SUBMIT") {
            autoDeliver = isOn;
        } else if (option.KeyStr() == "AUTO_EXECUTE_SUBMIT") {
            autoExecuteSubmit = isOn;
        }
    }
}

void Mission::SetConditionDesc() {
    for (const auto& condition : Conditions) {
        if (!condition) return;
        const std::string& given = condition->ConditionDesc;
        // Of a given text only what follows the last comma is shown: "a,b" leaves "b".
        if (!given.empty())
            condition->Desc = given.substr(given.rfind(',') + 1); // the whole of it without a comma
        else if (const auto& verbs = MissionDefaultDialog::Dialog; verbs.contains(condition->ConditionType))
            condition->Desc =
                verbs.at(condition->ConditionType) + GetParamDesc(condition->ConditionType, condition->GetParam(0));
    }
}

std::string Mission::GetParamDesc(int type, int paramID) {
    if (paramID == 0) return {};
    RowPtr row;
    switch (type) {
    case QHE_ON_NEED_LEVEL:
        return std::to_string(paramID);
    case QHE_ON_GOSSIP_WITH_NPC:
    case QHE_ON_KILL_OBJ_REWARD:
        row = Config().GetRow("Monster", paramID);
        break;
    case QHE_ON_USE_FACILITY:
        row = Config().GetSpecialObjConf(paramID);
        break;
    case QHE_ON_ITEM_CHANGED:
    case QHE_ON_USE_ITEM:
        // The parameter can be the ID of equipment or of another item, so Item is asked only if
        // Equip has no such row.
        row = Config().GetRow("Equip", paramID);
        if (!row) row = Config().GetRow("Item", paramID);
        break;
    case QHE_ENTER_SCENE:
    case QHE_ON_COMPLETE_SCENE:
        row = Config().GetRow("Scene", paramID);
        break;
    case QHE_ON_ENTER_AREA:
        row = Config().GetRow("AreaTrigger", paramID);
        break;
    default:
        break;
    }
    // No row, or a row without a name, gives an empty text, and the verb stands alone.
    return std::string(row ? row->GetString("Name").value_or("") : "");
}

void Mission::Update(const DBQuest& record) {
    const DBQuest data = record; // the scripts hear of it meanwhile
    if (data.QuestID != ID) return Debug::LogWarning("data.QuestID != ID,data.QuestID:", data.QuestID, ",ID:", ID);
    bool hasCompleted = false;
    // Shared pointers, so the conditions survive even if a script empties the slots during the
    // tips.
    std::vector<std::shared_ptr<const MissionCondition>> news;
    for (std::size_t i = 0; i < MostConditions; ++i) {
        const auto condition = Conditions[i];
        if (!condition) continue;
        // Capped at the target, so a flag of 7 with a target of 5 is kept as 5.
        const int progress = std::min<int>(data.Flag[static_cast<int>(i)], condition->Target);
        const int before = std::exchange(condition->Current, progress);
        const bool hasChanged = before != data.Flag[static_cast<int>(i)];
        hasCompleted |= hasChanged && before + 1 == condition->Target;
        if (hasChanged && before != condition->Target) news.push_back(condition);
    }
    mState = data.Status;
    // The first update shows no tips, and the flag stays set while tips are forbidden. It drops
    // with the first update that comes when they are allowed, and that one is still silent.
    const bool showsTips = !std::exchange(isUpdateFirst, isUpdateFirst && AreTipsForbidden());
    // Last, as the scripts that hear of it read the mission, which is an update by itself.
    for (const auto& condition : news)
        if (showsTips) ShowQuestExecuteTips(*condition);
    // Written after the tips: a nested Update that finds the counts already stored would leave its
    // own false here.
    isSubFlagComplete = hasCompleted;
}

bool Mission::AreTipsForbidden() { return Man::Mission() && Man::Mission()->IsForbidTips; }

void Mission::ShowQuestExecuteTips(const MissionCondition& condition) const {
    if (AreTipsForbidden() || IsInBattle() || condition.ConditionType == QHE_ON_TRIGGER_SCENARIO) return;
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_QUEST_TIPS, condition.Desc,
                                        condition.Current, condition.Target);
}

bool Mission::IsDuringMission() const {
    return mState == QS_ACCEPTED || mState == QS_CAN_ACCEPT || mState == QS_COMPLETE;
}
// A quest to complete a scene doesn't count as completed during a battle, even if its state says
// so already.
bool Mission::IsCompleted() const { return mState == QS_COMPLETE && !(isCopyQuest && IsInBattle()); }
bool Mission::IsFinished() const { return mState == QS_SUBMITTED; }
bool Mission::IsFailed() const { return mState == QS_FAILED; }

bool Mission::IsKillMonsterCondition() const {
    for (std::size_t i = 0; i < MostConditions; ++i) {
        const MissionCondition *condition = Conditions[i].get(), *beside = SelectedConditions[i].get();
        if (!condition || condition->Params.empty() || condition->Current >= condition->Target) continue;
        const bool isLoot = condition->ConditionType == QHE_ON_ITEM_CHANGED && beside && beside->Params.size() == 2 &&
                            beside->Params[1] == 1;
        if (isLoot || condition->ConditionType == QHE_ON_KILL_OBJ_REWARD) return false;
    }
    return configData != nullptr;
}

int Mission::GetConfigNum() const {
    // Empty slots don't count: two hooks with an empty one between them give 2.
    return static_cast<int>(std::ssize(Conditions) - std::ranges::count(Conditions, nullptr));
}

int Mission::GetActionIndex() const {
    // Steps over completed conditions from the front: with the first done and the second open it
    // gives 1. With all done it ends behind the last one, where Condition gives null.
    int index = 0;
    while (Condition(index) && Condition(index)->IsCompleted()) ++index;
    return index;
}

const MissionCondition* Mission::Condition(int index) const {
    // An index out of range is treated like an empty slot, which lets GetActionIndex run off the
    // end and GetConditinParam answer 0.
    return index >= 0 && index < std::ssize(Conditions) ? base::At(Conditions, index).get() : nullptr;
}

int Mission::GetConditinParam(int actionIndex, int index) const {
    const MissionCondition* condition = Condition(actionIndex);
    return condition ? condition->GetParam(index) : 0;
}
