/*
 * Carries out the steps of a map load: the local world changes its map, the tables are fetched,
 * and their rows are turned into walk grid, light, fog, camera and objects. The table step works
 * by callbacks and files each table in the scene under its type. The last step reads them from
 * there in a single tick, so it must run after the table step has finished. A step reports its end
 * through FinishMyself, or through BreakMySelf when the map has no configuration.
 */
#include "presentation/stages/SceneProcess.h"

#include "base/Text.h"
#include "common/framework/Man.h"
#include "engine/render/Material.h"
#include "logic/modules/activities/OtherLogic.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "render/effects/GrassController.h"
#include "render/effects/ShadowManager.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "resources/storage/TableLoader.h"
#include "resources/tables/GameTable.h"
#include "world/scene/ScenesManager.h"

namespace Client {

using base::Vec3;
using ClientLogic::RowPtr;
using ClientLogic::TablePtr;
using Engine::Render::ShadowManager;

namespace {

// Null stands for a missing table as well as for an empty one, so callers need a single check.
RowPtr FirstRow(const TablePtr& table) {
    return table && !table->AllData().empty() ? table->AllData().front() : nullptr;
}

void SetGlobal(const char* name, Vec3 vector) {
    engine::Shader::Globals().SetVector(name, {vector.x, vector.y, vector.z, 0});
}

/// For all shaders, as soon as it is there.
enum class WithoutTexture { Clear, Keep };

// A resource ID of 0 calls the setter at once with null; other IDs wait for the request. A null or
// an object that isn't a texture takes the same path: Clear then removes the texture of the name,
// while Keep leaves the former one in place.
void LoadGlobalTexture(int resID, const char* name, WithoutTexture missing) {
    const auto set = [=](int, engine::Object* res, const base::Variant&) {
        auto* texture = dynamic_cast<engine::Texture*>(res);
        if (texture || missing == WithoutTexture::Clear) engine::Shader::Globals().SetTexture(name, texture);
    };
    if (resID == 0) return set(0, nullptr, {});
    Com::Res::ResourceRequestManager::Instance().GetRequest(resID, set);
}

} // namespace

void SceneProcessOld::OnActive() {
    SceneProcessBase::OnActive();
    base::Deref(Man::Scene()).CloseMapByUintID(m_Scene->SendSceneID(), m_Scene->IsChangeScene());
}

void SceneProcessOld::OnTick() {
    // The step has no measure of its own. It copies the progress of the local world and ends once
    // that reaches 1.
    m_Progress = base::Deref(Man::Scene()).Progress();
    if (m_Progress >= 1) FinishMyself();
}

void SceneProcessLoadTable::OnActive() {
    SceneProcessBase::OnActive();
    m_LoadedTableCount = 0;
    // Numbers this run of the step. If it starts again while requests are open, their answers
    // still carry 1 while load_ is 2, and the callback drops them. Otherwise they would be counted
    // towards the new run and end it too early.
    ++load_;
    const RowPtr row = m_Scene->GetSceneConf();
    if (!row) {
        base::Log::Warning("场景的配置行数据是空的，无法执行action");
        return BreakMySelf();
    }
    struct File {
        std::string name, type;
    };
    std::vector<File> files;
    bool hasCommon = false;
    for (const auto& entry : row->GetDBCList("ClientFiles")) {
        files.push_back({std::string(entry.StrValue().value_or("")), std::string(entry.KeyStr().value_or(""))});
        hasCommon = hasCommon || files.back().type == SceneTableConst::TABLE_COMMON;
    }
    // The common table is requested even if the row doesn't list it, under a name built from the
    // map: map 12 gives "12_common". This also means that there is at least one file, so the
    // division in OnTableLoaded never has a zero below.
    if (!hasCommon)
        files.push_back({std::to_string(m_Scene->GetMapID()) + "_" + base::ToLower(SceneTableConst::TABLE_COMMON),
                         SceneTableConst::TABLE_COMMON});
    // The total is set before the first request, so that an answer arriving early is measured
    // against all files and can't finish the step alone.
    m_TableCount = static_cast<int>(files.size());
    for (const File& file : files)
        Com::Res::TableLoader::Instance().StartLoadTable(
            file.name,
            Com::Res::TableLoader::OnLoad::Guarded(
                this,
                [this, load = load_](const TablePtr& table, const base::Variant& type) {
                    if (load == load_) OnTableLoaded(table, type);
                }),
            file.type);
}

void SceneProcessLoadTable::OnTableLoaded(const TablePtr& table, const base::Variant& type) {
    if (!IsRuning()) return;
    if (table) m_Scene->AddSceneTable(type.ToText(), table);
    // A table that failed to load counts as well, or the step would wait for it forever. With four
    // files, the third answer gives 0.75 and the fourth ends the step.
    ++m_LoadedTableCount;
    m_Progress = static_cast<float>(m_LoadedTableCount) / static_cast<float>(m_TableCount);
    if (m_LoadedTableCount == m_TableCount) FinishMyself();
}

void SceneProcessCreatWorldFram::OnTick() {
    const RowPtr common = FirstRow(m_Scene->GetSceneTable(SceneTableConst::TABLE_COMMON));
    LoadPath();
    ApplyLight(common);
    if (common) ApplyCommon(common);
    ApplyFog(common);
    if (m_Scene->IsServerMap()) PlaceCamera();
    CreateItems();
    m_Progress = 1;
    FinishMyself();
}

// The path table is removed from the scene once the finder has been given its row. The areas are
// set up after that, and also for a map without a path.
void SceneProcessCreatWorldFram::LoadPath() {
    PathFinder& finder = base::Deref(StageManager::Instance().GetPathFinder());
    if (const RowPtr path = FirstRow(m_Scene->GetSceneTable(SceneTableConst::TABLE_PATH))) finder.LoadPath(path);
    m_Scene->RemoveSceneTable(SceneTableConst::TABLE_PATH);
    finder.InitAreaConnect(m_Scene->GetMapID());
}

// The defaults come first so that a map without a common row doesn't inherit the shadows of the
// previous one. Its light is white and falls along (-1, -1, -1), about -0.58 on each axis once
// normalized. With a row, the direction is the forward axis turned by the two angles that also set
// the shadow cast.
void SceneProcessCreatWorldFram::ApplyLight(const RowPtr& common) {
    ShadowManager& shadows = *ShadowManager::Instance();
    shadows.SetDefaultCastAngle();
    shadows.SetDefaultStrength();
    shadows.SetDefaultCastRange();
    Vec3 direction(-1, -1, -1), color(1, 1, 1);
    if (common) {
        const float x = common->GetFloat("LightDirX", 50), y = common->GetFloat("LightDirY", 0);
        shadows.SetShadowStrength(common->GetFloat("ShadowStrength", 0.5f));
        shadows.SetCastAngle(x, y);
        shadows.SetCastRange(common->GetFloat("ShadowRange", 5));
        direction = base::Quat::Euler(x, y, 0) * Vec3(0, 0, 1);
        color = {common->GetFloat("LightCR", 1), common->GetFloat("LightCG", 1), common->GetFloat("LightCB", 1)};
    }
    SetGlobal("_SLightDirection", direction.Normalized());
    SetGlobal("_SLightColor", color);
    engine::Shader::Globals().SetColor("_AmbientColor", {1, 1, 1, 1});
}

void SceneProcessCreatWorldFram::ApplyCommon(const RowPtr& common) {
    for (const auto& entry : common->GetDBCList("PreWarmTable"))
        if (const auto name = entry.StrValue()) GameTable::Instance().DeserializeTable(*name);
    for (const auto& entry : common->GetDBCList("PreWarmOldTable"))
        if (const auto name = entry.StrValue()) GameTable::Instance().DeserializeOldConfid(std::string(*name));

    m_Scene->GetGrassController().InitGrass(common->GetInt("GrassSize", 0), common->GetFloat("CellSize", 0));
    // The shader gets the map width in x and the lower and upper lines in z and w; y is unused and
    // stays 0.
    engine::Shader::Globals().SetVector(
        "_HeightBorder",
        {common->GetFloat("MapWidth", 0), 0, common->GetFloat("DownLine", 0), common->GetFloat("UpLine", 0)});
    // The two differ when the map names no texture: the old height map is cleared, but the old
    // cube map stays.
    LoadGlobalTexture(common->GetInt("HeightMap", 0), "_HeightTex", WithoutTexture::Clear);
    LoadGlobalTexture(common->GetInt("CubeMap", 0), "_GlobleCube", WithoutTexture::Keep);
    m_Scene->StartWeather(common->GetInt("Weather", 0));
}

void SceneProcessCreatWorldFram::ApplyFog(const RowPtr& common) {
    auto* camera = CamerasManager::Current();
    if (!camera) return;
    // Bloom is stopped before the row is looked at, so a map without one doesn't keep the bloom of
    // the last map. The fixed border values in the next branch equal the column fallbacks further
    // down.
    camera->Bloom().StopEffect(0);
    if (!common) return camera->DarkBorder().SetEffectValue({0, 0, 0, 1}, 50, 30, 1, 20);
    const auto value = [&](const char* column, float fallback) { return common->GetFloat(column, fallback); };
    camera->Bloom().SetProperty(value("Threshold", 0), value("Intensity", 0), value("BlurSize", 0),
                                common->GetInt("BlurIterations", 0));
    camera->Bloom().StartEffect(0);
    camera->DarkBorder().SetEffectValue({value("FogColorR", 0), value("FogColorG", 0), value("FogColorB", 0), 1},
                                        value("FogRange", 50), value("FogStr", 30), value("FogLerp", 1),
                                        value("FogHeight", 20));
}

void SceneProcessCreatWorldFram::PlaceCamera() {
    auto* camera = CamerasManager::Current();
    if (!camera) return;
    Vec3 position = camera->GetRigPosition(), angle = camera->GetRigAngle();
    const CharacterManager& characters = CharacterManager::Instance();
    // The arrival point counts only if it was announced for this very map. Otherwise the camera's
    // present position and angle are used again.
    if (characters.GetNextMapID() == m_Scene->GetMapID()) {
        position = characters.GetNextMainPlayerPos();
        // The height comes from the path finder, which is why LoadPath has to run before the
        // camera is placed.
        m_Scene->GetTerrainHeight(position);
        position.y += Engine::Scene::CsObject::CsAvatar::LOOK_OFFSET;
        angle = {camera->ArrivalPitch, characters.GetNextMainPlayerAngle(), 0};
    }
    if (camera->IsFreeState()) {
        camera->SetRigAngle(angle);
        camera->SetRigPosition(position);
    } else if (camera->IsFollowState()) {
        // In the follow state the angle worked out above isn't used; only the position is set,
        // after the scene's camera values.
        m_Scene->ApplySceneCameraValue(0);
        camera->SetRigPosition(position);
    }
}

void SceneProcessCreatWorldFram::CreateItems() {
    if (const TablePtr triggers = m_Scene->GetSceneTable(SceneTableConst::TABLE_TRIGGER))
        for (const RowPtr& row : triggers->AllData()) m_Scene->CrearTrigger(row);
    const TablePtr obstacles = m_Scene->GetSceneTable(SceneTableConst::TABLE_OBSTACLE);
    if (!obstacles) return;
    // The server may have told of some while the map was loading. Those that stand already don't bar the new ground.
    const auto& doors = LogicModule<ClientLogic::OtherLogic>().GetObstacles();
    for (const RowPtr& row : obstacles->AllData())
        m_Scene->DeleteSceneObj(row->Key(), Engine::Scene::SCENE_OBJ_OBSTACLE, false);
    for (const RowPtr& row : obstacles->AllData()) {
        const bool* isShut = doors.Find(row->Key());
        // The server's word outranks the table: an obstacle it reports as open isn't created even
        // if StartCreat is true. The column decides only for keys the server hasn't mentioned.
        if (isShut ? *isShut : row->GetBool("StartCreat", false)) m_Scene->CreatObstacle(row);
    }
}

} // namespace Client
