#pragma once

#include "common/objects/Singleton.h"
#include "presentation/stages/StageBase.h"

#include <array>
#include <memory>
#include <string>

namespace Client {

class MainPlayerCommand;
class PathFinder;
class StageWorld;

/// Changes and beats the stages, and owns what outlives them: the scene, the walk grid and the commands to the main
/// player.
class StageManager : public Common::Singleton<StageManager> {
public:
    StageManager();
    ~StageManager();

    /// Makes the scene. At the start, and again after CleanUp.
    void Init();
    /// Once the configuration is there.
    void EnterGame();
    void HeartBeat(std::uint32_t tick);
    /// Ends the session: drops the stage as it stands and closes the scene.
    void CleanUp();

    /// Now, or with the next beat; then only the latest wish counts, and STAGE_NONE withdraws it. Nothing happens when
    /// the stage is active already.
    void ChangeStage(STAGE_DEFINE stage_type, bool is_immediate);
    void DoChangeStage(STAGE_DEFINE stage_type);

    /// Null while there is none.
    StageBase* GetActiveStage() const { return m_ActiveStage.get(); }
    /// 0 without an active stage.
    int GetStageTypeValue() const { return m_ActiveStage ? m_ActiveStage->GetStageTypeValue() : 0; }
    /// What the last change led to. While a stage opens, that is the one before it.
    STAGE_DEFINE LastStage() const { return m_LastStage; }
    /// Null while another stage is active.
    StageWorld* GetStageWorld() const;

    /// Null before Init.
    Scene* GetScene() const { return m_Scene.get(); }
    /// -1 without an active stage or a map.
    int GetMapID() const;
    /// Whether the game server runs the present map.
    bool IsServerMap() const;
    int GetSceneType() const;
    MainPlayerCommand* GetMainPlayerCmd() const { return m_MainPlayerCmd.get(); }
    PathFinder* GetPathFinder() const { return m_PathFinder.get(); }

    // What the scripts tell about the signs over the heads of players. Unknown places are ignored, and read as "" or
    // -1.
    void SetGuildPositionName(int idx, std::string name);
    std::string GetGuildPositionName(int idx) const;
    void SetCampResID(int camp_id, int res_id);
    int GetCampResID(int camp_id) const;
    void SetVIPResID(int res_id) { m_VIPResID = res_id; }
    int GetVIPResID() const { return m_VIPResID; }

private:
    STAGE_DEFINE m_NextStage = STAGE_NONE;
    std::unique_ptr<PathFinder> m_PathFinder;
    STAGE_DEFINE m_LastStage = STAGE_NONE;
    std::unique_ptr<StageBase> m_ActiveStage;
    std::unique_ptr<Scene> m_Scene;
    std::unique_ptr<MainPlayerCommand> m_MainPlayerCmd;
    std::array<std::string, 12> m_GuildPositionName;
    std::array<int, 3> m_CampResList{};
    int m_VIPResID = 0;
};

} // namespace Client
