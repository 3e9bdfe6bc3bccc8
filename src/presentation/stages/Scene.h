#pragma once

#include "presentation/scene/CsScene.h"
#include "presentation/stages/SceneStates.h"

namespace Client {

/// The one scene of the client. Init begins to load the map that PreInit named; the beats go on with that, tell the
/// server and the scripts when it is done, and then watch over the frame rate.
class Scene final : public Engine::Scene::CsScene {
public:
    static constexpr std::uint32_t NoScene = 0xFFFFFFFF;

    Scene();
    ~Scene() override;
    void Init() override;
    void HeartBeat(std::uint32_t tick) override;
    void Close() override;
    void CleanUp() override;
    void GetTerrainHeight(base::Vec3& pos) override;

    bool IsValid() const { return GetMapID() != -1; }
    /// Hands the arguments of an event of the server to the scripts.
    void DoLuaEvent(const base::VariantList& args);

    /// By which the game server knows the scene. For a map behind a screen, its id below 0xFFFF.
    std::uint32_t SendSceneID() const { return m_SendSceneID; }
    /// Whether the player comes from another scene of the server.
    bool IsChangeScene() const { return m_ChangeScene; }
    void SetChangeSceneValue(std::uint32_t sendSceneID, bool changeScene) {
        m_SendSceneID = sendSceneID;
        m_ChangeScene = changeScene;
    }

private:
    void CallBack_Init();

    SceneStateMachine m_SceneState;
    std::uint32_t m_SendSceneID = NoScene;
    bool m_ChangeScene = false;
};

} // namespace Client
