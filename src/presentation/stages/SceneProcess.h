#pragma once

#include "base/Tracked.h"
#include "logic/config/ConfigTable.h"
#include "world/actions/ActionBase.h"

namespace Client {

class Scene;

/// The tables that a map brings along, by their types.
struct SceneTableConst {
    static constexpr const char* TABLE_MONSTER = "Monster";
    static constexpr const char* TABLE_SPECIAL = "Special";
    static constexpr const char* TABLE_TRIGGER = "Trigger";
    static constexpr const char* TABLE_PORTAL = "Portal";
    static constexpr const char* TABLE_PATH = "Path";
    static constexpr const char* TABLE_OBSTACLE = "Obstacle";
    static constexpr const char* TABLE_STATIC = "Static";
    static constexpr const char* TABLE_SOUND = "Sound";
    static constexpr const char* TABLE_COMMON = "Common";
};

/// One step of loading a map.
class SceneProcessBase : public Com::GameAction::ActionBase {
public:
    explicit SceneProcessBase(Scene* scene) : m_Scene(scene) {}
    /// 0 to 1.
    float Progress() const { return m_Progress; }

protected:
    void OnActive() override { m_Progress = 0; }

    Scene* m_Scene;
    float m_Progress = 0;
};

/// The map itself, which the local world loads.
class SceneProcessOld final : public SceneProcessBase {
public:
    using SceneProcessBase::SceneProcessBase;

private:
    void OnActive() override;
    void OnTick() override;
};

/// The tables of the map.
class SceneProcessLoadTable final : public SceneProcessBase {
public:
    using SceneProcessBase::SceneProcessBase;

private:
    void OnActive() override;
    void OnTableLoaded(const ClientLogic::TablePtr& table, const base::Variant& type);

    int m_TableCount = 0;
    int m_LoadedTableCount = 0;
    int load_ = 0; // tells late answers to an earlier load
};

/// What the tables say: walk grid, light, fog, camera, triggers and obstacles.
class SceneProcessCreatWorldFram final : public SceneProcessBase {
public:
    using SceneProcessBase::SceneProcessBase;

private:
    void OnTick() override;
    void LoadPath();
    void ApplyLight(const ClientLogic::RowPtr& common);
    void ApplyCommon(const ClientLogic::RowPtr& common);
    void ApplyFog(const ClientLogic::RowPtr& common);
    void PlaceCamera();
    void CreateItems();
};

} // namespace Client
