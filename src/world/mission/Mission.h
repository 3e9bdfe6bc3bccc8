#pragma once

#include "logic/config/ConfigTable.h"

#include <map>

namespace ClientLogic {
class DBQuest;
}

struct MissionDefaultDialog {
    /// By type, what the description of a condition begins with unless its row gives one. Scripts may reword it.
    static std::map<int, std::string> Dialog;
};

/// One thing that a quest asks for, or does beside that.
struct MissionCondition {
    int ConditionType = 0; // a QUEST_HOOK_EVENT
    std::vector<int> Params;
    std::string Desc;          // as it is shown
    std::string ConditionDesc; // as the quest's row has it
    int Current = 0, Target = 0;
    int PathID = 0;

    /// 0 where there is none.
    int GetParam(int index) const { return index >= 0 && index < std::ssize(Params) ? base::At(Params, index) : 0; }
    /// Of the way to where it is met; null without one.
    ClientLogic::RowPtr PathRow() const;
    bool IsCompleted() const { return Current != 0 && Current >= Target; }
};

/// A quest that the player is on: what its row of the table "Quest" asks for, and how far the server says it has come.
class Mission {
public:
    /// Of ids that tables leave out.
    static constexpr int Invalid = -1;

    static constexpr std::size_t MostConditions = 7;
    using ConditionList = std::array<std::shared_ptr<MissionCondition>, MostConditions>; // with gaps

    explicit Mission(const ClientLogic::DBQuest& data) { Init(data); }

    void Init(const ClientLogic::DBQuest& data);
    void CleanUp();
    /// Takes a newer record, and shows what has changed as a tip.
    void Update(const ClientLogic::DBQuest& data);

    int ID = 0;
    ClientLogic::RowPtr configData; // null when the table lacks the quest
    bool autoExecuteUpdate = true;  // the player goes on by itself after each progress
    bool autoExecuteSubmit = true;  // it is finished as soon as it is completed
    bool autoDeliver = false;       // without the panel of rewards
    bool isCopyQuest = false;
    bool isSubFlagComplete = false; // the last update has completed a condition
    ConditionList Conditions;
    ConditionList SelectedConditions; // of which the first is carried out beside them
    int TransPathID = -1;             // where the quest's panel offers a transfer to

    std::string Name() const { return Text("Name"); }
    std::string Desc() const { return Text("Desc"); }
    /// A QUEST_TYPE; -1 without a row.
    int Type() const { return configData ? configData->GetInt("Type", -1) : -1; }
    bool IsDuringMission() const;
    /// A quest of a copy map is so only once the player has left the fight.
    bool IsCompleted() const;
    bool IsFinished() const;
    bool IsFailed() const;
    /// Nothing is left to kill for it.
    bool IsKillMonsterCondition() const;

    int GetConfigNum() const;
    /// The first condition that is missing or not completed.
    int GetActionIndex() const;
    /// Null where there is none.
    const MissionCondition* Condition(int index) const;
    int GetConditinParam(int actionIndex, int index) const;
    /// The name of what a condition of that type is about.
    static std::string GetParamDesc(int type, int paramID);
    /// Of the player.
    static int VipLevel();

private:
    std::string Text(const char* column) const {
        return std::string(configData ? configData->GetString(column).value_or("") : "");
    }
    void SetCondition();
    void SetConditionDesc();
    void SetOptions();
    static bool AreTipsForbidden();
    void ShowQuestExecuteTips(const MissionCondition& condition) const;

    bool isUpdateFirst = true;  // it shows no tips
    std::uint8_t mState = 0xFF; // a QUEST_STATUS
};
