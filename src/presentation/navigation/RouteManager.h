#pragma once

#include "base/Delegate.h"
#include "base/Math.h"
#include "presentation/navigation/WorldRouteFinder.h"

namespace base {
class Variant;
}

namespace Client {

/// Walks the main player to a place of any map, leg by leg: to a door, and when the server has sent it through, on from
/// there. It also keeps a path that is to be walked later.
class RouteManager : public base::Tracked {
public:
    using CallBack = base::Delegate<void()>;

    // These end the present route, and call back once the player has arrived. False when there is no route.
    /// With `is_route_ui` the screen shows that the player is under way. Each is a journey, but for the steps of the
    /// automatic fight, and those after somebody: they end with their scene, and aren't resumed.
    bool WorldRoute_FindPath(int dest_map_id, float dest_x, float dest_z, CallBack call_back, bool is_route_ui,
                             bool is_step = false);
    /// To one of the places of a row of "Path", if possible another than last time.
    bool WorldRoute_FindPath(int path_id, CallBack call_back);
    bool WorldRoute_FindPath(const ClientLogic::RowPtr& path_conf, int pos_idx, CallBack call_back);
    /// Goes on from where the player is now. On a map that isn't on the way it gives the route up.
    void WorldRoute_ContinueGoto();
    /// Goes on with a journey when something else has stopped the player, who is free again.
    void GoOnIfStopped();
    /// The player has come to the end of its way, be that a leg of a route or not.
    void WorldRoute_DoCallback();
    /// Whether a route is being walked.
    bool WorldRoute_IsValid() const { return !m_WorldRouteList.empty(); }
    bool IsJourney() const { return WorldRoute_IsValid() && m_IsJourney; }
    /// Of the last one that has begun.
    unsigned JourneyNumber() const { return journeys_; }
    /// Only the door in which this place lies may take the player, so that he gets past those on his way: it is where
    /// he is led to, by a route or after a mate. Null where any door may, zero where none may.
    std::optional<base::Vec3> DoorGoal() const;
    /// Gives the route up, without calling back.
    void WorldRoute_CleanUp();
    /// Gives up a step of the automatic fight, which stands still then. Journeys go on.
    void EndStep();
    /// Gives the route up, and forgets the path that was set for later.
    void CleanUp();
    /// Whether routes wait.
    void StopFindPath(bool stopFindPath) { m_StopFindPath = stopFindPath; }
    bool IsStopped() const { return m_StopFindPath; }
    /// Whether the player fights or walks by itself.
    bool IsAuto() const;
    /// All zero on the last map.
    WalkPoint GetWorldRouteLastPos() const {
        return m_WorldRouteList.size() < 2 ? WalkPoint() : m_WorldRouteList.back();
    }
    /// The places of the last path, as x and z.
    const std::vector<base::Vec2>& GetTargetPosList() const { return m_targetPos; }

    /// A path to start in `start_time` seconds, once the player is in the scene; with `calc_call_bak` only the callback
    /// is due then. After the next scene entry it waits for `pre_path_enter_time` seconds more.
    void SetPrePathInfo(int pre_path_id, int start_time, CallBack call_back, bool calc_call_bak,
                        int pre_path_enter_time);
    /// True when there was something to do, if only to wait on.
    bool DoPrePathInfo(bool is_force_do, bool is_enter_scene);
    /// After a transmission or a change of map: the path that was set for later, or else the rest of the route.
    void Resume(bool is_enter_scene) {
        if (is_enter_scene) ledTo_.reset();
        if (is_enter_scene && !m_IsJourney) WorldRoute_CleanUp();
        if (!DoPrePathInfo(true, is_enter_scene)) WorldRoute_ContinueGoto();
    }
    /// The server takes the player elsewhere within that time, if nothing breaks it off: the path waits for it.
    void WaitForTransmission(int seconds);
    /// After all, as the transmission that was to lead there has been broken off.
    void WalkPrePath() {
        m_CalcCallback = false;
        transmissionEnd_ = 0;
    }
    /// Whoever is still to be moved when the time of a path comes that would only call back walks there instead.
    void WalkPrePathUnlessMoved() { walksUnlessMoved_ = true; }
    bool IsDoPrePathInfo() const { return m_PrePathID != -1; }
    bool IsCanExe() const { return !m_CalcCallback; }
    int GetPrePathID() const { return m_PrePathID; }
    const CallBack& GetPreWorldRouteFinish() const { return m_PreWorldRouteFinish; }
    void ClearPrePathInfo();

    /// To the first place of a path, squared; -1 when it can't be told.
    static float GetDistToFirstPoint(int path_id);
    /// -1 when the path names no map.
    static int GetPathMapID(int path_id);

private:
    void FinishPath(const std::vector<base::Vec3>& pathPoints, float pathLength, const base::Variant& par);
    /// Whether the present leg ends at a door to another map or area.
    bool LeadsToDoor() const { return m_WorldRouteList.size() > 1 || m_MapRouteList.size() > 1; }
    /// Where the present leg is to end. The way that is found may end beside it.
    std::optional<base::Vec3> LegGoal() const;
    bool IsAtLegEnd() const;
    void HideRouteUI();
    int DrawPathIndex(const std::vector<int>& choices) const;

    std::vector<WalkPoint> m_WorldRouteList; // one for each map, from the present one on
    std::vector<WalkPoint> m_MapRouteList;   // on this map: the doors between its areas, and its place of that list
    CallBack m_WorldRouteFinish;
    int m_LastPathIndex = 0;
    std::optional<base::Vec3> m_LegEnd; // of the way to the first of these, once it is found
    /// The goal of the last finished leg on this map. A fight or his mate may move the player on before its door has
    /// taken him: it still does, until he begins a journey, or a step from more than ten units away.
    std::optional<base::Vec3> ledTo_;
    bool m_IsJourney = false, m_IsRouteUI = false;
    bool hasRouteUI_ = false; // asked for on each leg, as it goes off at the doors
    unsigned journeys_ = 0;
    std::vector<base::Vec2> m_targetPos;
    bool m_StopFindPath = false;

    int m_PrePathID = -1;
    CallBack m_PreWorldRouteFinish;
    bool m_CalcCallback = false;
    int m_NeedStartPrePathTime = 0; // in seconds of the server's time
    int m_PrePathEnterProtectTime = 0;
    int transmissionEnd_ = 0; // at the latest, in the server's time; 0 for none
    bool walksUnlessMoved_ = false;
};

} // namespace Client
