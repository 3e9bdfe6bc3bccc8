#pragma once

#include "base/OrderedMap.h"
#include "base/Variant.h"
#include "common/framework/LogicObject.h"
#include "common/objects/CallBack.h"
#include "logic/config/ConfigFwd.h"

#include <map>

class Mission;
struct MissionCondition;
enum class EventDefine : int;
namespace ClientLogic {
class QuestLogic;
}

/// Carries out the player's quests: walks or transfers to where the next condition is met, talks, plays its story or
/// opens its panel, and tells the server of what only the client sees. Nothing happens for a mission that is null.
class MissionManager : public LogicObject {
public:
    using MissionPtr = std::shared_ptr<Mission>;
    static constexpr int NoSelection = 1;

    MissionManager();
    int OnUpdate() override;

    bool IsPlaying = false;
    int SelectQuestID = NoSelection;
    MissionPtr CurrentMission;
    bool IsForbidTips = false;              // while the scripts read or start a mission
    bool IsPathTrans = false;               // only kept
    bool IsBreakAutoCombat = false;         // the automatic fight ends before the next path
    bool ExeQuestFindPath = false;          // paths may be started
    std::vector<int> rewardIds, rewardNums; // of the last GetRewardData

    /// Null without a logic client.
    static ClientLogic::QuestLogic* mQuest();
    /// Up to date; null unless the player is on that quest.
    MissionPtr GetMission(int QuestID);
    int GetSelectQuestId() const { return SelectQuestID; }
    void SetSelectQuestId(int id) { SelectQuestID = id; }
    bool IsKillMonsterCondition(int quest_id);
    /// The quest belongs to another map than the present one, which shows only its own.
    static bool IsHideMission(int id);
    void GetRewardData(const ClientLogic::RowPtr& rData);

    // What the server has said.
    void InitMissionInfo();
    void OnAcceptQuest(std::uint32_t id);
    void UpdateMissionInfo(int quest_id);
    void RemoveMission(std::uint32_t quest_id);
    /// Talks with the NPC whose menu has come, or as the current mission asks for it when there is none. The talk about
    /// a quest that the NPC gives ends with the player taking it.
    void OpenNpcDialog();

    /// Not during a story or a quick-time event.
    void TryStartMission(int quest_id, bool is_server_accpet);
    /// One that is completed is finished.
    void TryStartMission(MissionPtr mission);
    void OnStartMission(int ID) { OnStartMission(GetMission(ID)); }
    void OnStartMission(MissionPtr mission);
    /// The first main quest that isn't hidden.
    void AutoMission();
    void SetMissionCanStart(bool can);
    void OnExitCurrentMission();
    /// A map has been loaded.
    void OnMissionTransmission();

    static void OnNpcDialogue(int template_id);
    void OnNpcDialogueFinish(int data_id);
    /// Opens the panels that the quest's row names for its end.
    static void FinshQuestEvent(int quest_id);
    static void SendRequestMissionReward(int missID);

    // What the server is told.
    static void OnNotifyServerFinishShowUI(int uiIndex);
    static void SendMissionStoryBegin(int storyID);
    static void SendMissionStoryEnd(int storyID);
    static void SendPreMissionSory(int storyID);
    static void OnNotifyServerGoPos(int mapid, int x, int z);
    static void OnEnterAreaTriggerID(int enter_area_id, int leave_area_id);
    void OnMissionMoveUpdate() const;

private:
    /// What the server has been told of a quest, for as long as the same condition is the present one. What is told
    /// while the connection breaks may not arrive, so each connection begins anew.
    struct Reports {
        std::uint32_t connection = 0;
        int condition = -1, count = 0;
        bool isShown = false; // its screen has been shown since that count
        bool isReached = false;
    };

    Reports& ReportsOf(const Mission& mission);
    /// Tells of the place that the current mission asks for, once the player is there.
    void CheckPlace();
    void OnMission(EventDefine id, const base::VariantList& param);
    void RefreshMission(const MissionPtr& mission);
    void OnMissionFinish(const Mission& miss);
    void OnExcuteMission(MissionPtr miss, int actionIndex);
    void OnExcuteAction(const Mission& miss, const MissionCondition& action);
    void OnExcuteSelectedAction(const Mission& miss, const MissionCondition& action);
    /// Nothing happens without a row.
    void FollowPath(const ClientLogic::RowPtr& path, CallBack call_back = {});
    void OnPathExcute(int path_id, CallBack call_back);
    static bool MayTransfer();
    static bool JugeIsCanTransfer();
    /// The line of the talk that a mission asks for next; 0 while the menu of another NPC is open.
    static int NextTalk(const Mission& mission);
    void ShowConditionDialogue(const MissionPtr& mission);

    base::OrderedMap<int, MissionPtr> m_missionDic;
    std::map<int, Reports> reports_; // by quest
    MissionPtr talkedOf_;            // in the last talk with an NPC, if that was about a condition
    bool isCanStart = true;
    bool bMissionMapChange = false; // the mission begins anew on the next map
    int goToPosX = 0, goToPosZ = 0;
};
