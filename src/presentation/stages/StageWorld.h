#pragma once

#include "logic/records/player/Positions.h"
#include "presentation/navigation/RouteManager.h"
#include "presentation/stages/CharacterBudget.h"
#include "presentation/stages/JobsManager.h"
#include "presentation/stages/StageBase.h"

#include <unordered_map>

namespace ClientLogic {
class ClientDisplayBox;
}

namespace Client {

/// What the screens know of a rune.
struct RuneInfoData {
    int SkillID = 0;
    int Level = 0;
    int RuneLevel = 0;
    int RuneQuality = 0;
    int RuneStar = 0;
    bool IsActive = false;
};

/// The stage in which the game is played: shows the maps of the game server and the characters there.
class StageWorld final : public StageCommon {
public:
    StageWorld() { CleanUp(); }
    STAGE_DEFINE GetStageType() const override { return STAGE_WORLD; }
    void CleanUp() override;
    void OnOpen() override;
    void OnClose() override;
    void HeartBeat(std::uint32_t tick) override;
    using StageBase::GetClientPosition;
    base::Vec3 GetClientPosition(float fx, float sz) const override;

    /// Closes the present map and begins to load another one.
    void ChangeMap(int map_id, bool is_change_scene, int flag);
    void CloseMap(bool is_force);
    int GetMapID() const { return m_CurMapID; }
    const ClientLogic::SCENE_KEY& GetCurSceneKey() const { return m_CurSceneKey; }
    void SetCurSceneKey(const ClientLogic::SCENE_KEY& scn_key) { m_CurSceneKey.CopyFrom(scn_key); }

    /// The transmission that the main player is in; -1 for none.
    int GetTransmissionID() const { return m_TransmissionID; }
    int GetTransmissionType() const { return m_TransmissionType; }
    void SetTransmissionID(int trans_id, std::uint16_t tran_type) {
        m_TransmissionID = trans_id;
        m_TransmissionType = tran_type;
    }
    bool IsInTransmission() const { return m_TransmissionID != -1; }
    void ClearTransmission() { SetTransmissionID(-1, 0xFFFF); }
    /// -1 outside of all transmission areas.
    int GetTransAreaID(base::Vec3 pos, float radius) const;
    /// Leaves through the first door to another map that the player may use. False when there is none.
    bool TransmissionTargetMap(std::uint16_t map_id);

    JobsManager& GetJobsManager() { return m_JobsManager; }
    RouteManager& GetRouteManager() { return m_RouteManager; }
    std::unordered_map<int, RuneInfoData>& GetRuneDataList() { return m_RuneDataList; }
    void CleanUpRuneDataList() { m_RuneDataList.clear(); }
    CharacterBudget& GetCharacterBudget() { return budget_; }

    // The character of an object, at its place and doing what it does; null without a scene. Model 0 is none.
    Character* CreatePlayer(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                            const ClientLogic::ClientPlayer& player);
    Character* CreateMonster(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                             const ClientLogic::ClientMonster& monster);
    Character* CreateSpecialObj(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                                const ClientLogic::ClientSpecialObj& special_obj);
    Character* CreateDisplayBox(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                                const ClientLogic::ClientDisplayBox& display_box);
    void DestroyCharactor(std::uint32_t unique_id);
    /// Where an object is on its way. While it has a character that takes it along.
    static ClientLogic::POS WhereIs(const ClientLogic::ClientObj& object);
    /// Has a character that came along from another line begin anew at the object's place.
    void Settle(Character& character, const ClientLogic::ClientObj& object) const;

    // When the player has changed what to see of other players.
    void RefeshOthersTitle();
    void RefeshOthersModel();
    void RefeshOthersEffect();

private:
    void CleanUp_Data();
    Character* CreateStanding(std::uint32_t unique_id, int model_id, CCHAR_TYPE char_type,
                              const ClientLogic::ClientObj& object) const;
    void Place(Character& character, const ClientLogic::ClientObj& object) const;
    void ResumeAction(Character& character, const ClientLogic::ClientObj& object) const;

    CharacterBudget budget_{*this};
    JobsManager m_JobsManager;
    RouteManager m_RouteManager;
    int m_TransmissionID = -1;
    int m_TransmissionType = 0xFFFF;
    ClientLogic::SCENE_KEY m_CurSceneKey;
    std::unordered_map<int, RuneInfoData> m_RuneDataList;
};

} // namespace Client
