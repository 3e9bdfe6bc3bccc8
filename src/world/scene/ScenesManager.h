#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "common/framework/LogicObject.h"
#include "engine/core/Routine.h"
#include "resources/bundles/Requests.h"
#include "world/scene/MapInfo.h"

class OldSceneLogic;
class RenderSettingInfo;
class Role;
enum class EventDefine : int;
namespace engine {
class Node;
}

/// Changes the maps: closes the present one with all that belongs to it, loads the next with its resources, and starts
/// its level script, its logic and its camera.
///
/// One change runs at a time. Of those that are asked for meanwhile the last one follows.
class ScenesManager : public LogicObject, public Com::Res::IResourceLoadEvent {
public:
    using OnClosed = base::Delegate<void(int nextMapID)>;

    ScenesManager();
    ~ScenesManager() override;
    base::Life Life() const override { return Tracked::Life(); }
    int OnCreate() override;

    /// A map that the table "Scene" doesn't know is refused, with an error in the log.
    void LoadMap(int id);
    /// Goes to the map of a scene of the game server. On the way to another line of the present map nothing is loaded.
    void CloseMapByUintID(std::uint32_t scn_id, bool changeScene);
    /// Only says that the scene is left and entered.
    void LoadLineMap(int id);
    /// Calls back when the old scene is gone, and all resources that the next map doesn't need.
    void CloseMap(int next, OnClosed onFinish);
    void EnterMap(int mapID);
    /// The pools of a map, and the role of the main player.
    void ClearPool();

    /// From the beginning of a close until the next map stands.
    bool IsLoading() const { return isLoading; }
    void SetIsLoading(bool loading) { isLoading = loading; }
    /// The text events that are handled now may still be those of the map before.
    bool HasJustLeft() const;
    /// 0 until then, and 1 afterwards.
    float Progress() const { return progress; }
    /// Why the present map stands without its scene; empty when it has one.
    const std::string& LoadError() const { return loadError_; }

    /// The way leads to another line of the map. The map stays then, with the main player and all that is his.
    static bool StaysOnMap();
    /// None for an unknown map.
    static std::optional<MapInfo> GetMapInfo(int id);
    /// Puts it where the map begins, unless the server says where it stands. Always false.
    bool SetCurrentRoleToMapPosition(Role* role) const;
    /// The next entry into the world counts as the first one again.
    void ReSetInitDotEvent() { IsInitDotEvent = false; }
    /// Ends whatever goes on in the present map, and the way into another: the session is over. The scene stays until
    /// the next map comes.
    void Abandon();
    OldSceneLogic* CurrentLogic() const { return currentLogic.get(); }
    // The parents of what a map brings along, and of what is only made to have it warm.
    engine::Node& OtherGo();
    engine::Node& CacheGo();

    MapInfo mapInfo; // of the map that is shown or loaded
    bool IsEnterLineScene = false;
    bool IsInitDotEvent = false;                          // the scripts have heard of the first entry into the world
    std::shared_ptr<RenderSettingInfo> renderSettingInfo; // what the event "FogSetting(0)" brings back

private:
    enum Load { SceneBundle = 0, Extra = 1, Cache = 2, DefaultCache = 3 };

    void OnResourceLoaded(int type, engine::Object* obj, int resID, const base::Variant& par) override;
    void OnRequestTransmition(EventDefine id, const base::VariantList& param);
    void OnFogSetting(EventDefine id, const base::VariantList& param);

    void EndChange();
    /// Then the change that was under way ends here.
    bool HasBeenAbandoned();
    void ClearMap();
    engine::Routine UnloadScene();
    void AfterCLearRes();
    static std::unordered_set<int> GetScenesResList(int mapID);

    /// Asks for all resources of a step, and goes on when they have come.
    void StartStep(Load step, const std::vector<int>& resources);
    void OnStepDone(Load step);
    /// Lets clears take again what the map has held while it was loading.
    void LetGo();
    engine::Routine LoadScene();
    static bool LacksTables();
    void MapLoadComoplete();
    void SetCameraMode() const;
    void RaiseEnterEvents();
    void LoadDefaultCaches();

    bool isLoading = false;
    float progress = 0;
    std::string loadError_;
    int nextMapID = 0, leftFrame_ = -2; // when the last map was left
    OnClosed OnFinishClose;
    base::Delegate<void()> queuedChange_;
    bool isChangeScene = false, sendEnterUIEvent = false;
    std::unique_ptr<OldSceneLogic> currentLogic;
    bool isChanging_ = false, isAbandoned_ = false;

    std::string sceneName, lastSceneName = "Start";
    std::string changeSceneName = "ChangeA"; // of the small scene between two maps
    std::size_t awaited_ = 0;                // resources of the present step
    std::vector<int> held_;                  // what the coming map has asked for, and no clear may take
    std::vector<base::Ref<engine::Node>> mapGoList;
    std::vector<int> cacheDic; // the resources that stay until the session ends
    base::Ref<engine::Node> _otherGo, _cacheGo;
};
