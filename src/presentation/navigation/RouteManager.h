#pragma once

#include "base/Delegate.h"

namespace Client {

/// Stand-in: walks the main player to a point of any map. Ways need a walk grid, so no route is found yet; a path that
/// was set for later waits for its time.
class RouteManager {
public:
    using CallBack = base::Delegate<void()>;

    /// Both call back once the player has arrived; false when there is no route.
    bool WorldRoute_FindPath(int dest_map_id, float dest_x, float dest_z, const CallBack& call_back, bool is_route_ui);
    bool WorldRoute_FindPath(int path_id, const CallBack& call_back);
    /// Goes on after a transmission.
    void WorldRoute_ContinueGoto() {}
    void WorldRoute_CleanUp() {}
    /// Ends the route and forgets the path that was set for later.
    void CleanUp() { ClearPrePathInfo(); }
    /// Whether routes wait.
    void StopFindPath(bool stopFindPath) { m_StopFindPath = stopFindPath; }
    bool IsStopped() const { return m_StopFindPath; }

    /// A path to start in `start_time` seconds, once the player is in the scene; with `calc_call_bak` only the callback
    /// is due then. After the next scene entry it waits for `pre_path_enter_time` seconds more.
    void SetPrePathInfo(int pre_path_id, int start_time, CallBack call_back, bool calc_call_bak,
                        int pre_path_enter_time);
    /// True when there was something to do, if only to wait on.
    bool DoPrePathInfo(bool is_force_do, bool is_enter_scene);
    bool IsDoPrePathInfo() const { return m_PrePathID != -1; }
    void ClearPrePathInfo();

    /// To the first point of a path, squared; -1 when it can't be told.
    static float GetDistToFirstPoint(int path_id);
    /// -1 when the path names no map.
    static int GetPathMapID(int path_id);

private:
    bool m_StopFindPath = false;
    int m_PrePathID = -1;
    CallBack m_PreWorldRouteFinish;
    bool m_CalcCallback = false;
    int m_NeedStartPrePathTime = 0; // in seconds of the server's time
    int m_PrePathEnterProtectTime = 0;
};

} // namespace Client
