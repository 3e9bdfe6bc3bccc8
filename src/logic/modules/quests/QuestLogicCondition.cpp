/*
 * Works out from a quest's table row and the player's present state what the server hasn't spelled
 * out. CanAcceptQuest lets a quest through when the box, the quest before it and each entry of
 * "AcceptCheck" agree; IsFulfilled judges one such entry. CheckQuestCondition follows an event
 * through three lists of the row to a counter in the quest's flags and tells whether it is still
 * short of its goal. IsTalkConditionQuest applies that to the quests of one NPC. None of them
 * changes a quest.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

namespace {

/// What "AcceptCheck" may ask for. The server knows further kinds; none of them is ever fulfilled here.
enum AcceptCheck : uint8_t {
    Level = 1,    // least, most
    BaseProp = 2, // property, least, most
    Item = 3,     // item, least number
    Skill = 4,
    Effect = 5,
    Role = 8,
    Camp = 9,
};

/// -1 is no bound.
bool IsWithin(int32_t value, int32_t min, int32_t max) {
    // Both bounds are inclusive: 5 lies within -1 and 5, but not within 6 and -1.
    return (min == -1 || value >= min) && (max == -1 || value <= max);
}

} // namespace

bool QuestLogic::CanAcceptQuest(uint16_t quest_id) const {
    // The box is asked first, and the row is fetched only if it agrees; either refusal ends in a
    // null row.
    const RowPtr conf = m_QuestBox.CanAccept(quest_id) ? GetQuestConf(quest_id) : nullptr;
    if (!conf) return false;
    const int32_t pre_design = conf->GetInt("PreQuest", -1); // -1 would find quests without a design id
    const uint16_t pre_quest = pre_design == -1 ? INVALID_ID : GetClientConfig()->GetQuestByDesignID(pre_design);
    if (pre_quest != INVALID_ID && !m_QuestBox.IsDone(pre_quest)) return false;
    // An empty list passes, so a quest without checks depends on the tests above alone.
    return std::ranges::all_of(conf->GetDBCList("AcceptCheck"),
                               [this](const auto& check) { return IsFulfilled(check); });
}

bool QuestLogic::IsFulfilled(const DBCKeyValue& accept_check) const {
    // A missing argument reads as -1, which IsWithin takes for an open bound.
    const int32_t arg0 = accept_check.GetArg(0, -1), arg1 = accept_check.GetArg(1, -1);
    ClientMainPlayer& player = GetMainPlayer();
    switch (static_cast<uint8_t>(accept_check.IntValue)) {
    case Level:
        return IsWithin(player.GetLevel(), arg0, arg1);
    case BaseProp: {
        const auto& props = std::as_const(player.GetPlayerDetail().Detail.BaseProp);
        // The range test must stay in front, since it guards the index. With the arguments 2, 10
        // and no third, property 2 must be at least 10; a missing property number is -1 and fails.
        return ValueHelper::Between(arg0, 0, props.GetSize()) &&
               IsWithin(props[arg0], arg1, accept_check.GetArg(2, -1));
    }
    case Item: {
        const auto item_id = static_cast<uint32_t>(arg0);
        // An id that belongs to no box fails before anything is counted. If the least number is
        // missing, an item that the player has none of passes, too.
        return ObjClient::ClientItem::GetDefaultBoxType(item_id) != INVALID_ID &&
               IsWithin(GetLogic<ItemLogic>().GetItemNum(item_id), arg1, -1);
    }
    case Skill:
        return GetLogic<CombatLogic>().GetSkill(static_cast<uint32_t>(arg0)).IsValid();
    case Effect:
        return player.GetEffect(static_cast<uint16_t>(arg0)) != nullptr;
    case Role:
        return player.GetRole() == arg0;
    case Camp:
        return player.GetCampID() == arg0;
    default:
        return false;
    }
}

// Example: a "HookEvent" entry with key 7 finds the function with key 7, whose first argument
// names counter 2. The "SubmitCheck" entry that starts with 2 asks for 5. While Flag[2] is 3, the
// quest passed in is returned. The row must not be null.
const DBQuest* QuestLogic::CheckQuestCondition(const RowPtr& conf, const DBQuest& db_quest, int32_t hook_event,
                                               int32_t param) {
    const DBCList functions = conf->GetDBCList("HookEventFunc"), checks = conf->GetDBCList("SubmitCheck");
    for (const DBCKeyValue& hook : conf->GetDBCList("HookEvent")) {
        if (hook.IntValue != hook_event) continue;
        const auto function = std::ranges::find(functions, hook.KeyInt, &DBCKeyValue::KeyInt);
        const int32_t counter = function == functions.end() ? -1 : function->GetArg(0, -1);
        const auto check = std::ranges::find_if(
            checks, [&](const DBCKeyValue& goal) { return counter != -1 && goal.GetArg(0, -1) == counter; });
        if (check == checks.end()) continue;
        if (db_quest.Flag[counter] < check->GetArg(1, 0)) return &db_quest;

        // Facilities may have to be used in their order: a second counter tells how many of them were.
        if (hook_event != QHE_ON_USE_FACILITY || param == -1) continue;
        // Reached once the goal itself is met. Take the facilities 11, 12, 13 and the param 12:
        // the place is 1, so the quest still waits while the order counter is 0 or 1, and no
        // longer at 2. A facility that isn't listed gets the place after the last and is ruled out
        // below.
        const auto place = std::ranges::find(hook.IntArray, param) - hook.IntArray.begin();
        const int32_t order = function->GetArg(2, -1);
        if (place < std::ssize(hook.IntArray) && ValueHelper::Between(order, 0, db_quest.Flag.GetSize()) &&
            db_quest.Flag[order] <= place)
            return &db_quest;
    }
    return nullptr;
}

bool QuestLogic::IsTalkConditionQuest(const ClientMonster* mon) {
    if (!mon || mon->GetMonsterType() != MONSTER_NPC) return false;
    const auto* quests = GetClientConfig()->GetQuestListByMonsterTemplateID(mon->GetTemplateID());
    // The list is tested for null before the lambda uses it. It narrows the quests in progress to
    // those tied to this NPC, so rows are read for these alone.
    return quests && std::ranges::any_of(m_QuestBox.DoingQuest, [&](const DBQuest& quest) {
               if (!quest.IsValid() || std::ranges::find(*quests, quest.QuestID) == quests->end()) return false;
               const RowPtr conf = GetQuestConf(quest.QuestID);
               return conf && CheckQuestCondition(conf, quest, QHE_ON_GOSSIP_WITH_NPC, -1);
           });
}

} // namespace ClientLogic
