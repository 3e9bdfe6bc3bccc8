#include "presentation/navigation/RouteManager.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/TimeAPI.h"
#include "presentation/characters/CharacterManager.h"
#include "script/host/UIEventManager.h"

#include <utility>

namespace Client {

using ClientLogic::RowPtr;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {
RowPtr Path(int path_id) { return ClientLogic::LogicClientConfig::Instance()->GetPathConf(path_id); }
int Now() { return static_cast<int>(ClientLogic::TimeAPI::GetTime()); }
} // namespace

bool RouteManager::WorldRoute_FindPath(int /*dest_map_id*/, float /*dest_x*/, float /*dest_z*/,
                                       const CallBack& /*call_back*/, bool /*is_route_ui*/) {
    return false;
}
bool RouteManager::WorldRoute_FindPath(int /*path_id*/, const CallBack& /*call_back*/) { return false; }

void RouteManager::SetPrePathInfo(int pre_path_id, int start_time, CallBack call_back, bool calc_call_bak,
                                  int pre_path_enter_time) {
    m_PrePathID = pre_path_id;
    m_NeedStartPrePathTime = Now() + start_time;
    m_PreWorldRouteFinish = std::move(call_back);
    m_CalcCallback = calc_call_bak;
    m_PrePathEnterProtectTime = pre_path_enter_time;
}

bool RouteManager::DoPrePathInfo(bool is_force_do, bool is_enter_scene) {
    if (!is_force_do && Now() < m_NeedStartPrePathTime) return false;
    if (!ClientLogic::LogicClient::GetSingleton().GetMainPlayer().GetIsEnterSceneComplete()) return false;
    if (is_enter_scene && m_PrePathEnterProtectTime > 0) {
        m_NeedStartPrePathTime = Now() + std::exchange(m_PrePathEnterProtectTime, 0);
        return true;
    }
    if (!IsDoPrePathInfo()) return false;
    if (m_CalcCallback) {
        WorldRoute_CleanUp();
        m_PreWorldRouteFinish();
    } else {
        WorldRoute_FindPath(m_PrePathID, m_PreWorldRouteFinish);
    }
    ClearPrePathInfo();
    UIEventManager::Raise(UI_EVENT_PATH_TRANS_FINISH);
    return true;
}

void RouteManager::ClearPrePathInfo() {
    m_PrePathID = -1;
    m_NeedStartPrePathTime = 0;
    m_PreWorldRouteFinish.Reset();
    m_CalcCallback = false;
}

float RouteManager::GetDistToFirstPoint(int path_id) {
    const RowPtr path = Path(path_id);
    const auto& player = CharacterManager::Instance().GetMainPlayer();
    if (!path || !player) return -1;
    const auto point = path->GetObject<std::int32_t>("PosSet0");
    if (point.size() < 3) return -1;
    const base::Vec3 place = player->GetPosition(false);
    const float x = static_cast<float>(point[0]) - place.x, z = static_cast<float>(point[2]) - place.z;
    return x * x + z * z;
}

int RouteManager::GetPathMapID(int path_id) {
    const RowPtr path = Path(path_id);
    const auto maps =
        path ? path->GetObject<std::int32_t>("MapID") : ClientLogic::Common::ConfigBase::ConfigArray<std::int32_t>();
    return maps.empty() ? -1 : maps[0];
}

} // namespace Client
