/*
 * Takes the player from one map to another, one change at a time. CloseMap tears the old map down,
 * UnloadScene swaps its scene for a small one and frees resources, and AfterCLearRes hands over to
 * EnterMap. From there StartStep and OnStepDone go through the scene's bundle, the cached
 * resources and the extras, LoadScene loads the scene itself, and MapLoadComoplete starts the
 * map's logic. isChanging_ marks a change under way, a request made meanwhile waits in
 * queuedChange_, and the asynchronous steps check on waking whether the change has been abandoned.
 */
#include "world/scene/ScenesManager.h"

#include "app/boot/AppFacade.h"
#include "app/boot/LuaHelper.h"
#include "app/boot/ResCacheManager.h"
#include "base/Files.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "common/framework/EventManager.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/TimeController.h"
#include "common/objects/SceneComponents.h"
#include "common/time/PerfMonitorManager.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Instantiate.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/render/Lighting.h"
#include "guide/WizardManager.h"
#include "logic/config/ConfigTable.h"
#include "logic/support/SafeID.h"
#include "media/visuals/MaterialAdder.h"
#include "media/visuals/RenderSettingInfo.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/scene/KemoObj.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/bundles/ResManager.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/storage/ManifestConfig.h"
#include "resources/tables/GameTable.h"
#include "resources/tables/OtherConfig.h"
#include "resources/tables/ResCacheConfig.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/actions/ActionPool.h"
#include "world/ai/AIManager.h"
#include "world/level/CheckpointManager.h"
#include "world/login/NetworkInterface.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/PointFinderManager.h"
#include "world/scene/SceneLogics.h"
#include "world/scene/SceneObject.h"
#include "world/scene/TriggerManager.h"
#include "world/story/StoryManager.h"
#include "world/timelines/TimeLineActionInstance.h"

using Client::StageManager;
using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using Com::Res::ResourceManager;
using engine::Node;
using engine::Scenes;
using ResDisposal::ResCacheConfig;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

int Stage() { return StageManager::Instance().GetStageTypeValue(); }

void SendSceneMessage(GlobleMSGType type, SCENE_LOAD_STATE state, bool isLineChange) {
    auto args = Man::Message().argsCreator.CreatArgs<ArgsSceneLoad>(type);
    args->SetData(state, isLineChange);
    Man::Message().Send({}, std::move(args));
}

void SendSceneExit(bool isLineChange = false) {
    SendSceneMessage(GlobleMSGType::SceneLoad, SCENE_LOAD_STATE::EXIT, isLineChange);
    SendSceneMessage(GlobleMSGType::SceneLoadEnd, SCENE_LOAD_STATE::EXIT, isLineChange);
}

void SendSceneEnter(bool isLineChange = false) {
    if (Stage() == Client::STAGE_LOGIN) return;
    SendSceneMessage(GlobleMSGType::SceneLoad, SCENE_LOAD_STATE::ENTER, isLineChange);
}

/// One that fails costs the change of maps nothing else: a player who is left between two maps can't go on.
template<class... Steps>
void RunEach(const Steps&... steps) {
    (base::Guard("change of maps", steps), ...);
}

/// Each once.
std::vector<int> CacheList(int mapID) {
    // Repeats are dropped but the table's order stays: 3, 5, 3 gives 3, 5.
    std::vector<int> ids;
    for (const int id : ResCacheConfig::Instance().GetCacheList(std::to_string(mapID)))
        if (std::ranges::count(ids, id) == 0) ids.push_back(id);
    return ids;
}

Node& KeptNode(base::Ref<Node>& node, const char* name) {
    node = Node::Create(name);
    node->KeepAcrossSceneLoads();
    return *node;
}

} // namespace

ScenesManager::ScenesManager() : renderSettingInfo(std::make_shared<RenderSettingInfo>()) {
    Man::Event().Register(EventDefine::FogSetting, {this, &ScenesManager::OnFogSetting});
}

ScenesManager::~ScenesManager() = default;

int ScenesManager::OnCreate() {
    Man::Event().Register(EventDefine::RequestTransmition, {this, &ScenesManager::OnRequestTransmition});
    return 1;
}

bool ScenesManager::StaysOnMap() {
    const ScenesManager* scenes = Man::Scene();
    return scenes && scenes->IsEnterLineScene;
}

std::optional<MapInfo> ScenesManager::GetMapInfo(int id) {
    const ClientLogic::RowPtr row = GameTable::Instance().GetRow("Scene", id);
    return row ? std::optional(MapInfo::FromRow(*row)) : std::nullopt;
}

bool ScenesManager::SetCurrentRoleToMapPosition(Role* role) const {
    if (!role || mapInfo.IsServerMap) return false;
    const ClientLogic::RowPtr row = GameTable::Instance().GetRow("Scene", mapInfo.ID);
    if (row && row->GetSubDBC("ExtConfig", "C_REFLECT_MAP_ID")) return false;
    role->SetPosition({mapInfo.Pos_x, mapInfo.Pos_y, mapInfo.Pos_z});
    role->SetRotationEuler({0, mapInfo.Rot_y, 0});
    return false;
}

Node& ScenesManager::OtherGo() { return _otherGo ? *_otherGo : KeptNode(_otherGo, "Other"); }

Node& ScenesManager::CacheGo() {
    constexpr float FarAway = 30000;
    if (_cacheGo) return *_cacheGo;
    // Inactive and far off, so that the copies hung below it stay out of play.
    KeptNode(_cacheGo, "CacheGo").SetActive(false);
    _cacheGo->SetPosition(base::Vec3::One * FarAway);
    return *_cacheGo;
}

void ScenesManager::OnRequestTransmition(EventDefine /*id*/, const base::VariantList& param) {
    if (const auto transmission = IntArgument(param, 0)) Man::Net().NetInterface.Transmission_Request(*transmission);
}

void ScenesManager::OnFogSetting(EventDefine /*id*/, const base::VariantList& param) {
    const auto kind = IntArgument(param, 0);
    const auto start = FloatArgument(param, 1), end = FloatArgument(param, 2);
    // An event of 0 restores the saved settings and needs no distances; 1, 20, 80 gives linear fog
    // from 20 to 80. With a distance missing, 1 changes nothing.
    if (kind == 0) renderSettingInfo->RevertRenderSettings();
    if (kind != 1 || !start || !end) return;
    engine::RenderSettings& settings = engine::RenderSettings::Get();
    settings.fog = true;
    settings.fogMode = engine::FogMode::Linear;
    settings.fogStartDistance = *start;
    settings.fogEndDistance = *end;
}

void ScenesManager::LoadMap(int id) {
    // The id is checked before anything is closed, so an unknown one leaves the present map
    // running.
    if (GetMapInfo(id)) return CloseMap(id, {this, &ScenesManager::EnterMap});
    Debug::LogErrorFormat("the table Scene has no map {0}", id);
    if (!isLoading) progress = 1; // nobody may wait for it
}

void ScenesManager::CloseMapByUintID(std::uint32_t scn_id, bool changeScene) {
    const int id = ClientLogic::SafeID<std::uint16_t, std::uint32_t>(scn_id).GetID();
    if (IsEnterLineScene) return LoadLineMap(id);
    const ClientLogic::RowPtr row = GameTable::Instance().GetRow("Scene", id);
    if (!row) return LoadMap(id);

    // The flags are set when the change starts, not when it is asked for. Setting them at once
    // would alter the events that the change still under way is about to raise in
    // RaiseEnterEvents.
    const auto change = [=, this] {
        isChangeScene = changeScene;
        sendEnterUIEvent = true;
        if (row->GetInt("Type", 0) == SCENE_COPY) Man::Copy()->OnEnterCopyMap(id);
        LoadMap(id);
    };
    // One request is kept: if 5 and then 6 are asked for during a change, 6 alone follows it.
    isChanging_ ? void(queuedChange_ = change) : change();
}

void ScenesManager::LoadLineMap(int /*id*/) {
    if (isLoading) return; // the load says so itself, when there is a map
    SendSceneExit(true);
    SendSceneEnter(true);
}

void ScenesManager::EndChange() {
    // EnterMap marks a change again from within AfterCLearRes, so the EndChange there finds
    // isChanging_ true and the queued request waits for MapLoadComoplete. The queue is emptied
    // before the call because the request may lead to a new one being queued.
    if (!isChanging_) std::exchange(queuedChange_, nullptr)();
}

void ScenesManager::Abandon() {
    ReSetInitDotEvent();
    queuedChange_ = nullptr;
    // Steps already waiting for a load can't be called back; they find this flag when they wake
    // and end there. Without a change under way the flag has to stay false, or the next change
    // would be given up at its first check.
    isAbandoned_ = isChanging_;
    ClearMap();
    for (const int id : std::exchange(cacheDic, {})) ResourceManager::Instance().SetResStatic(this, id, false);
    engine::Destroy(std::exchange(_cacheGo, nullptr));
}

// Answers true once for an abandoned change, since asking clears the flag, so the caller has to
// stop right after a true. By then the change is closed: its resources are let go and a request
// that came after Abandon has been started.
bool ScenesManager::HasBeenAbandoned() {
    if (!std::exchange(isAbandoned_, false)) return false;
    LetGo();
    isChanging_ = false;
    EndChange();
    return true;
}

void ScenesManager::CloseMap(int next, OnClosed onFinish) {
    if (std::exchange(isChanging_, true)) {
        queuedChange_ = [=, this] { CloseMap(next, onFinish); };
        return;
    }
    isLoading = true;
    progress = 0;
    nextMapID = next;
    OnFinishClose = std::move(onFinish);
    Scenes::SetHurry(true);
    if (PanelManager* panels = PanelManager::Current()) {
        panels->ShowWaiting(false, false);
        panels->ShowLoading();
        PanelManager::ShowProgressIfAny(base::Random::Range(0.3f, 0.5f), base::Random::Range(0.6f, 0.8f));
    }
    // The old map's contents are taken down before this returns; its scene and its unused
    // resources go in the routine.
    ClearMap();
    Man::Coroutine()->StartRoutine(UnloadScene());
}

// Left in frame 100, this is true in frames 100 and 101 and false from 102 on.
bool ScenesManager::HasJustLeft() const { return engine::Time::FrameCount() <= leftFrame_ + 1; }

void ScenesManager::ClearMap() {
    leftFrame_ = engine::Time::FrameCount();
    // The order counts: the logic's Exit and the story step still ask for the current player, whom
    // ClearPool destroys further down.
    RunEach([&] { WizardManager::Report(WizardConditionType::LeaveScene, mapInfo.ID); },
            [&] {
                // Moved out first, so that a second ClearMap, as when Abandon follows CloseMap,
                // finds no logic to leave again.
                if (const auto logic = std::move(currentLogic)) logic->Exit();
            },
            [] {
                Man::AI().ResetState();
                Man::Story()->LeaveMap();
                if (MainPlayer* player = Man::Roles()->Current()) player->SetStoryMod(true);
            },
            [] { Man::Checkpoint()->UnloadMapCp(); }, [] { CamerasManager::Camera().LeaveMap(); },
            [] {
                TriggerManager::Instance().ClearAllTrigger();
                SceneObjectManager::Instance().SetAllMobSpawnEnable(false); // some of their monsters are still due
                Engine::SceneKemoObjManager::Instance().Clear();
            },
            [] {
                Man::Roles()->ClearRole();
                Man::PointFinderMng()->StopAllPath();
            },
            [] { TimeController::Instance().LeaveMap(); },
            [&] {
                for (const auto& node : std::exchange(mapGoList, {})) engine::Destroy(node);
                ClearPool();
                renderSettingInfo->RevertRenderSettings(); // its fog isn't the next one's
                *renderSettingInfo = {};
            },
            [] { SendSceneExit(); });
}

void ScenesManager::ClearPool() {
    MaterialAdder::ClearPool();
    Man::Roles()->DestroyCurrentyMainPlayer();
    Man::Roles()->ClearPool();
    HarmInfo::ClearPool();
    Man::Magic()->ClearPool();
    Com::GameAction::ActionPool::Instance().ClearPool();
    TimeLineActionInstance::ClearPool();
}

engine::Routine ScenesManager::UnloadScene() {
    // The engine never unloads its last scene, so a small one stands in between.
    std::shared_ptr<engine::Loading> loading, unloading;
    // The two names take turns, so the scene in between never bears the name of the one used last
    // time.
    changeSceneName = changeSceneName == "ChangeA" ? "ChangeB" : "ChangeA";
    RunEach([&] { loading = Scenes::Load(changeSceneName, Scenes::Mode::Add); });
    if (loading) co_await loading;

    if (Scenes::IsLoaded(lastSceneName)) {
        Debug::LogFormat("UnloadSceneAsync:{0}", lastSceneName);
        RunEach([&] { unloading = Scenes::Unload(lastSceneName); });
    }
    if (unloading) co_await unloading;
    // Those who close a map count on the next one not being there before they have returned.
    if (!loading && !unloading) co_await engine::NextFrame{};
    if (HasBeenAbandoned()) co_return;

    // Scripts may free memory just now, and a second clear would be dropped.
    ResourceManager::Instance().AfterClear(ResourceManager::CallBack::Guarded(this, [this] {
        if (HasBeenAbandoned()) return;
        base::Deref(LuaHelper::GetResManager())
            .ClearAllUnUsedAssets(GetScenesResList(nextMapID), {this, &ScenesManager::AfterCLearRes});
    }));
}

void ScenesManager::AfterCLearRes() {
    if (HasBeenAbandoned()) return;
    Man::PerfMonitor().StartGC({});
    // Released before the callback, so that a change which the callback begins runs instead of
    // being queued.
    isChanging_ = false;
    std::exchange(OnFinishClose, nullptr)(nextMapID);
    EndChange();
}

std::unordered_set<int> ScenesManager::GetScenesResList(int mapID) {
    std::unordered_set<int> keep;
    const auto keepDependencies = [&](int id) {
        // The names are ids as text. A resource listed among its own dependencies is left out
        // here; the loop below adds the listed ids themselves.
        for (const std::string& name : Com::Res::ManifestConfig::GetAllDependencies(std::to_string(id)))
            if (const int needed = base::ParseInt32(name).value_or(0); needed != id) keep.insert(needed);
    };
    keepDependencies(mapID);
    for (const std::vector<int>& ids : {OtherConfig::Instance().GetOtherList(mapID), CacheList(mapID)})
        for (const int id : ids) {
            keep.insert(id);
            keepDependencies(id);
        }
    return keep;
}

void ScenesManager::EnterMap(int mapID) {
    mapInfo = GetMapInfo(mapID).value_or(MapInfo());
    isChanging_ = isLoading = true;
    loadError_.clear();
    // A path such as maps/120.scene gives 120, which serves as the name of the scene and as the id
    // of its bundle.
    sceneName = base::Path(mapInfo.ScenePath).stem().string();
    Debug::LogFormat(" other res count:{0} cache res count:{1}", OtherConfig::Instance().GetOtherList(mapID).size(),
                     CacheList(mapID).size());
    ResourceManager::Instance().SpeedUp();
    PanelManager::ShowProgressIfAny(0.8f, 0.9f);

    if (const auto bundle = base::ParseInt32(sceneName)) return StartStep(SceneBundle, {*bundle});
    loadError_ = "the name of its scene is no id of a bundle";
    // Ends the load in the regular way, so the queue and those who watch the progress aren't left
    // waiting for a map that can't come.
    MapLoadComoplete();
}

void ScenesManager::StartStep(Load step, const std::vector<int>& resources) {
    // Set before the first StartLoad, since an answer may come from within it: of three resources
    // the first then leaves 2, not a finished step.
    awaited_ = resources.size();
    if (resources.empty()) return OnStepDone(step);
    for (const int id : resources) {
        ResourceManager::Instance().StartLoad(id, step, this);
        // An answer from within StartLoad can carry the load through to its end. LetGo has run by
        // then, and a resource held now would miss it.
        if (!isLoading) return;
        // Held under the address of held_ and not under this, which marks the default caches;
        // LetGo can thus release the one without the other.
        ResourceManager::Instance().SetResStatic(&held_, id, true);
        held_.push_back(id);
    }
}

void ScenesManager::LetGo() {
    for (const int id : std::exchange(held_, {})) ResourceManager::Instance().SetResStatic(&held_, id, false);
}

void ScenesManager::OnResourceLoaded(int type, engine::Object* obj, int resID, const base::Variant& /*par*/) {
    const auto* source = dynamic_cast<const Node*>(obj);
    // The default caches belong to no step, so they return before awaited_ is touched.
    if (type == DefaultCache) {
        ResourceManager::Instance().SetResStatic(this, resID, true);
        if (source) engine::Instantiate(*source, &CacheGo());
        return;
    }
    // Guarded so that a copy that fails still counts as answered; otherwise the step would wait
    // for ever.
    RunEach([&] {
        // mapGoList takes both kinds of copies, as ClearMap destroys what it holds.
        if (source && type == Cache) mapGoList.push_back(engine::Instantiate(*source, &CacheGo()));
        if (source && type == Extra) mapGoList.push_back(engine::Instantiate(*source, {}, {}, &OtherGo()));
    });
    // The check for more than 0 ignores answers that come when none is awaited.
    if (awaited_ > 0 && --awaited_ == 0) OnStepDone(static_cast<Load>(type));
}

void ScenesManager::OnStepDone(Load step) {
    if (HasBeenAbandoned()) return;
    if (step == SceneBundle) return StartStep(Cache, CacheList(mapInfo.ID));
    if (step == Cache) {
        // The extras arrive before the scene, so their parent stays inactive until
        // MapLoadComoplete switches it on.
        OtherGo().SetActive(false);
        return StartStep(Extra, OtherConfig::Instance().GetOtherList(mapInfo.ID));
    }
    PanelManager::ShowProgressIfAny(0.9f, 1);
    Man::Coroutine()->StartRoutine(LoadScene());
}

engine::Routine ScenesManager::LoadScene() {
    while (LacksTables()) co_await engine::NextFrame{};
    if (HasBeenAbandoned()) co_return;
    std::shared_ptr<engine::Loading> loading;
    try {
        loading = Scenes::Load(sceneName);
    } catch (const base::Error& error) {
        // Kept for the report in MapLoadComoplete; loading stays null and the routine goes on to
        // finish the change.
        loadError_ = error.what();
    }
    if (loading) co_await loading;
    // Noted before the check below, which may start the queued change at once: its UnloadScene
    // unloads the scene of this name.
    lastSceneName = sceneName;
    if (!HasBeenAbandoned()) MapLoadComoplete();
}

/// The last tables come while the player logs in; only the map that is shown meanwhile does without.
bool ScenesManager::LacksTables() {
    ResCacheManager* tables = AppFacade::Instance().CacheMgr();
    const bool needsAll = Stage() == Client::STAGE_CHAR || Stage() == Client::STAGE_WORLD;
    return tables && needsAll && !tables->StartLoadNewConfig();
}

void ScenesManager::MapLoadComoplete() {
    if (!loadError_.empty()) Debug::LogErrorFormat("the map {0} can't be loaded: {1}", mapInfo.ID, loadError_);
    ResourceManager::Instance().RecoverSpeedUp();
    LetGo();
    progress = 1;
    // The load is over for those who watch it, yet isChanging_ stays true until the steps below
    // are done, so a change that one of them asks for is queued and doesn't start in their midst.
    isLoading = false;
    RunEach([&] { SetCameraMode(); },
            [&] {
                OtherGo().SetActive(true);
                if (MainPlayer* player = Man::Roles()->Current()) player->SetStoryMod(false);
            },
            [&] { Man::Checkpoint()->LoadMapCp(mapInfo.ID); },
            [&] {
                // Saved once the scene is there, as FogSetting 0 and ClearMap go back to these
                // values.
                renderSettingInfo->SaveRenderSettings(); // with white ambient colours
                Man::Copy()->OnCopyMapLoaded(true);
            },
            [&] {
                // Stored before Enter, so that ClearMap leaves the map's logic even when Enter has
                // failed halfway.
                currentLogic = CreateSceneLogic(mapInfo.MapType);
                currentLogic->Enter();
            },
            [] { SendSceneEnter(); },
            [] {
                Scenes::SetHurry(false);
                SystemSetting::Instance().RecoverFrameRate();
            },
            [&] { RaiseEnterEvents(); },
            [&] {
                WizardManager::Report(WizardConditionType::EnterScene, mapInfo.ID);
                PanelManager::ShowProgressIfAny(1, 1);
                LoadDefaultCaches();
            });
    isChanging_ = false;
    EndChange();
}

void ScenesManager::SetCameraMode() const {
    using Engine::Camera::CAMERA_MOD;
    auto& camera = CamerasManager::Camera();
    const StageManager& stages = StageManager::Instance();
    if (Stage() == Client::STAGE_CHAR) {
        camera.SetCameraMod(CAMERA_MOD::NONE, true);
        return camera.StartIdle();
    }
    camera.ForgetView();
    if (!stages.IsServerMap()) return camera.SetCameraMod(CAMERA_MOD::AUTO, true);

    // MULTI is the view for a server map unless the setting is LOCK or FREE, which are set up on
    // top of it.
    camera.SetCameraMod(CAMERA_MOD::MULTI, false);
    const int view = SystemSetting::Instance().ViewType();
    if (view == VIEW_TYPE::LOCK) camera.StartFollowOneSetting();
    if (view != VIEW_TYPE::FREE) return;
    const auto& characters = Client::CharacterManager::Instance();
    base::Vec3 position = characters.GetNextMainPlayerPos();
    position.y = base::Deref(stages.GetPathFinder()).GetMapY(position) + Engine::Scene::CsObject::CsAvatar::LOOK_OFFSET;
    camera.StartFreeSetting();
    camera.SetRigAngle({camera.ArrivalPitch, characters.GetNextMainPlayerAngle(), 0});
    camera.SetRigPosition(position);
}

void ScenesManager::RaiseEnterEvents() {
    // Cleared as it is read, so a later LoadMap that didn't come through CloseMapByUintID raises
    // no UI_EVENT_PLAYER_ENTER_SCENE.
    const bool isFromServer = std::exchange(sendEnterUIEvent, false);
    switch (Stage()) {
    case Client::STAGE_LOGIN:
        UIEventManager::Raise(UI_EVENT_LOGIN_OPEN);
        if (ResCacheManager* tables = AppFacade::Instance().CacheMgr()) tables->StartLoadNewConfig();
        break;
    case Client::STAGE_CHAR:
        UIEventManager::Raise(UI_EVENT_CHAR_SELECT_OPEN);
        TriggerManager::Instance().DoMapLoaded();
        break;
    case Client::STAGE_WORLD:
        // Raised at the first world map and then not again while IsInitDotEvent stays set.
        if (!std::exchange(IsInitDotEvent, true)) UIEventManager::Raise(UI_EVENT_INIT_DOT_EVENT);
        UIEventManager::Raise(UI_EVENT_SCENE_ENTER_FINAL);
        if (isFromServer) UIEventManager::Raise(UI_EVENT_PLAYER_ENTER_SCENE, mapInfo.ID, isChangeScene);
        UIEventManager::Raise(UI_EVENT_MAIN_OPEN);
        break;
    }
}

void ScenesManager::LoadDefaultCaches() {
    constexpr int ForAll = 0, ForLargeDevices = 1, LargeMegabytes = 1025;
    // Once filled, cacheDic bars a second round on later login maps until Abandon empties it.
    if (Stage() != Client::STAGE_LOGIN || !cacheDic.empty()) return;
    for (const int list : {ForAll, ForLargeDevices}) {
        // A device with 1024 megabytes gets the first list alone, one with 1025 gets both.
        if (list == ForLargeDevices && engine::Device::Get().memoryMegabytes < LargeMegabytes) break;
        for (const int id : CacheList(list)) {
            // The second list may name ids of the first; those are loaded once.
            if (std::ranges::count(cacheDic, id) > 0) continue;
            cacheDic.push_back(id);
            ResourceManager::Instance().StartLoad(id, DefaultCache, this);
        }
    }
}
