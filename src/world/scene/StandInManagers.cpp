// Stand-in: the least of the managers of maps, stories and missions, until the roles are there.
#include "common/framework/Man.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/SafeID.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/login/NetworkInterface.h"
#include "world/mission/MissionManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/OldSceneLogic.h"
#include "world/scene/SceneObject.h"
#include "world/scene/ScenesManager.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

// The constructor and destructor stand here because currentLogic is a unique_ptr to OldSceneLogic,
// which ScenesManager.h only declares.
ScenesManager::ScenesManager() = default;
ScenesManager::~ScenesManager() = default;
int ScenesManager::OnCreate() { return 1; }
void ScenesManager::OnResourceLoaded(int, engine::Object*, int, const base::Variant&) {}
const MapInfo* ScenesManager::GetMapInfo(int id) const { return id == mapInfo.ID ? &mapInfo : nullptr; }
bool ScenesManager::SetCurrentRoleToMapPosition(Role*) const { return false; }
void ScenesManager::ClearPool() {}
void ScenesManager::LoadMap(int id) {
    // Progress is full before the row is looked up, so after an unknown id it reads 1 while
    // mapInfo still holds the earlier map.
    progress = 1;
    const ClientLogic::RowPtr row = ClientLogic::LogicClientConfig::Instance()->GetRow("Scene", id);
    if (!row) return;
    mapInfo = MapInfo::FromRow(*row);
    // Set after the row is taken over, so that GetMapInfo finds the map under the very id that was
    // asked for.
    mapInfo.ID = id;
}
void ScenesManager::CloseMapByUintID(std::uint32_t scn_id, bool) {
    // On the way to another line mapInfo and progress stay as they are. Otherwise SafeID takes out
    // of the 32-bit scene id the map id that LoadMap looks up.
    if (!IsEnterLineScene) LoadMap(ClientLogic::SafeID<std::uint16_t, std::uint32_t>(scn_id).GetID());
}

MapCopyManager::MapCopyManager() = default;
void MapCopyManager::FinshCopyMap() {
    copyState = CopyState::Finsh;
    NetworkManager::Instance().NetInterface.ClientScript_Request(100002, 0, 0);
}
void MapCopyManager::OnCopyMapMsg(EventDefine, const base::VariantList& param) {
    // An empty list or a first argument that is no integer counts as 0, which does nothing; 2 and
    // 4 finish the copy.
    const std::int32_t kind = !param.empty() && param[0].IsInteger() ? param[0].ToInt32() : 0;
    if (kind == 2 || kind == 4) FinshCopyMap();
}
void MapCopyManager::FinshReward() {}

class BaseStoryState {};
StoryManager::StoryManager() = default;
StoryManager::~StoryManager() = default;
int StoryManager::OnUpdate() { return 1; }
// The callback runs before StartStory returns, so a caller must have its own state ready before
// the call. ShowRoleChatStory does the same.
void StoryManager::StartStory(int, CallBack callBack, bool) { callBack(); }

int ChatManager::OnCreate() { return 1; }
void ChatManager::OnRelease() {}
void ChatManager::ShowRoleChatStory(int, float, CallBack call) { call(); }
void ChatManager::ShowChatStory(int, float) {}

MissionManager::MissionManager() = default;

SceneObjectManager::SceneObjectManager() = default;
std::vector<base::Ref<MobSpawnTrigger>> SceneObjectManager::GetAllMobSpawnTrigger() const { return {}; }
void MobSpawnTrigger::StopTask() {}
