/*
 * Leads the main player along a route over several maps. WorldRoute_FindPath plans it,
 * WorldRoute_ContinueGoto sends him on the next leg, FinishPath notes where that leg really ends,
 * and WorldRoute_DoCallback either leaves the route waiting at a door or ends it and calls back. A
 * journey is taken up again after a halt, while a step is dropped. SetPrePathInfo sets a path
 * aside until DoPrePathInfo finds it due. Events raised on the way may begin another route, so the
 * order of state changes and events matters throughout.
 */
#include "presentation/navigation/RouteManager.h"

#include "base/Random.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/stages/WorldAccess.h"

#include <algorithm>
#include <utility>

namespace Client {

using base::Vec3;
using ClientLogic::RowPtr;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace {
constexpr float RideFrom = 30; // a leg of this length is worth mounting
constexpr float Nearness = 1;  // of a player who has arrived
constexpr float LargestDoor = 10;

int Now() { return static_cast<int>(ClientLogic::TimeAPI::GetTime()); }

/// Copies of a map share its ground and its doors.
int ParentMap(int map_id) { return Config().GetParentMapID(static_cast<std::uint16_t>(map_id)); }

bool MayWalk() {
    const auto& info = *LogicPlayer().GetBaseInfo();
    return info.CanMove() && !info.GetCombatStatus(STATUS_ROOTED);
}

/// Whether the player stands where a transfer along the path puts him.
bool IsAtPath(int path_id) {
    constexpr float Error = 5;
    const auto player = MainCharacter();
    const RowPtr path = Config().GetPathConf(path_id);
    return player && std::ranges::any_of(std::array{0, 1, 2}, [&](int index) {
               const Vec3 place = player->GetPosition(true);
               // The player's own height stands on both sides, so only the distance along the
               // ground counts.
               const auto point = WalkPoint::OfPath(path, index);
               return point && point->MapID == World()->GetMapID() &&
                      SqrDistance(place, {point->X, place.y, point->Z}) <= Square(Error);
           });
}
} // namespace

// The old route is ended before the new one is planned. When no way is found the player is left
// without a route, and neither callback is called from here.
bool RouteManager::WorldRoute_FindPath(int dest_map_id, float dest_x, float dest_z, CallBack call_back,
                                       bool is_route_ui, bool is_step) {
    const auto player = MainCharacter();
    if (!player) return false;
    if (!is_step) ClearPrePathInfo(); // the latest wish counts
    const Vec3 place = player->GetPosition(true);
    // Somebody who sets out from elsewhere only passes the door to which the last journey has led him.
    if (!is_step || (ledTo_ && SqrDistance(place, *ledTo_) > Square(LargestDoor))) ledTo_.reset();
    player->MoveLogic().MoveEnd();
    WorldRoute_CleanUp();
    m_WorldRouteList = WorldRouteFinder::FindPath({ParentMap(LogicPlayer().GetMapID()), place.x, place.z},
                                                  {ParentMap(dest_map_id), dest_x, dest_z}, LogicPlayer().GetCampID());
    if (m_WorldRouteList.empty()) return false;
    m_WorldRouteFinish = std::move(call_back);
    m_IsJourney = !is_step;
    if (m_IsJourney) ++journeys_;
    // hasRouteUI_ keeps the wish for the whole route, while m_IsRouteUI is lowered at a door and
    // set from it again on the next leg.
    hasRouteUI_ = m_IsRouteUI = is_route_ui;
    WorldRoute_ContinueGoto();
    return true;
}

bool RouteManager::WorldRoute_FindPath(int path_id, CallBack call_back) {
    m_targetPos.clear();
    const RowPtr path = Config().GetPathConf(path_id);
    std::vector<int> choices;
    for (const int index : {0, 1, 2}) {
        const auto place = WalkPoint::OfPath(path, index);
        if (!place) continue;
        choices.push_back(index);
        m_targetPos.push_back({place->X, place->Z});
    }
    if (choices.empty()) return false;
    m_LastPathIndex = DrawPathIndex(choices);
    return WorldRoute_FindPath(path, m_LastPathIndex, std::move(call_back));
}

// Avoids the index used last, even if that was for another path. With the choices 0 and 2 and the
// last being 2, a drawn 2 is thrown back, and after ten such draws the first choice is taken. A
// single choice is returned without drawing.
int RouteManager::DrawPathIndex(const std::vector<int>& choices) const {
    constexpr int Draws = 10;
    for (int i = 0; i < Draws && choices.size() > 1; ++i) {
        const int drawn = base::At(choices, base::Random::Range(0, static_cast<int>(choices.size())));
        if (drawn != m_LastPathIndex) return drawn;
    }
    return choices.front();
}

bool RouteManager::WorldRoute_FindPath(const RowPtr& path_conf, int pos_idx, CallBack call_back) {
    const auto place = WalkPoint::OfPath(path_conf, pos_idx);
    return place && WorldRoute_FindPath(place->MapID, place->X, place->Z, std::move(call_back), true);
}

void RouteManager::WorldRoute_ContinueGoto() {
    const StageWorld* world = World();
    const auto player = MainCharacter();
    if (!world || !player || m_StopFindPath || !WorldRoute_IsValid()) return;
    const int map = ParentMap(LogicPlayer().GetMapID());
    // Points on maps that lie behind are dropped: on map 2, with points on 1, 2 and 3, the one on
    // 1 goes. When no point lies on this map the whole list is emptied, and the route ends without
    // its callback.
    const auto next =
        std::ranges::find(m_WorldRouteList, map, [](const WalkPoint& point) { return ParentMap(point.MapID); });
    m_WorldRouteList.erase(m_WorldRouteList.begin(), next);
    if (player->IsDie() || !WorldRoute_IsValid()) return WorldRoute_CleanUp();
    const Vec3 place = player->GetPosition(true);
    m_MapRouteList.clear();
    WorldRouteFinder::FindAreaPath({world->GetMapID(), place.x, place.z}, m_WorldRouteList.front(),
                                   LogicPlayer().GetCampID(), m_MapRouteList);
    // The map's own point comes last, so the list has a front even when no area has to be crossed.
    m_MapRouteList.push_back(m_WorldRouteList.front());
    // The end of the old leg mustn't pass for that of the new one before the search has answered.
    m_LegEnd.reset();
    m_IsRouteUI = hasRouteUI_;
    UIEventManager::Raise(UI_EVENT_AUTO_ROUTE, m_IsRouteUI);
    if (!player || !WorldRoute_IsValid() || !MayWalk()) return; // a script has thought better of it, or it has to wait
    const Vec3 target = world->GetClientPosition(m_MapRouteList.front().X, m_MapRouteList.front().Z);
    player->MoveLogic().MoveTo(target, false, {this, &RouteManager::FinishPath});
    // Measured in a straight line from where he stood before the event, not along the way that was
    // found.
    if (SqrDistance(place, target) >= RideFrom * RideFrom) Command().Ride();
}

// Acts only on a player who stands idle and could walk. At the end of the leg the route is carried
// on or finished, elsewhere a step is given up and a journey sets out again from where he is.
void RouteManager::GoOnIfStopped() {
    const auto& player = MainCharacter();
    if (!WorldRoute_IsValid() || !LogicPlayer().GetIsEnterSceneComplete() || !player ||
        player->GetActionType() != ACTION_IDLE || !player->MoveLogic().CanSteer() || !MayWalk())
        return;
    if (IsAtLegEnd()) return WorldRoute_DoCallback();
    if (!m_IsJourney) return WorldRoute_CleanUp(); // steps are planned anew
    // An automatic fighter who can't fight is made to stand, and would halt again at once.
    if (!Command().IsOpenAutoCombat() || LogicPlayer().GetBaseInfo()->CanUseSkill()) WorldRoute_ContinueGoto();
}

// The last point found becomes the leg's end. For a blocked goal it lies before the point that was
// asked for, so arrival is judged by what can be reached.
void RouteManager::FinishPath(const std::vector<Vec3>& pathPoints, float pathLength, const base::Variant& par) {
    // Setting out tells the scripts, who may begin another route: this one's books are kept before that.
    if (pathPoints.empty())
        WorldRoute_CleanUp();
    else
        m_LegEnd = pathPoints.back();
    if (const auto& player = MainCharacter()) player->MoveLogic().FinishPath(pathPoints, pathLength, par);
}

// False until a search has answered. The distance includes the height.
bool RouteManager::IsAtLegEnd() const {
    return m_LegEnd && SqrDistance(base::Deref(MainCharacter()).GetPosition(true), *m_LegEnd) <= Square(Nearness);
}

// The height is 0 and not that of the ground, so the result is good for comparing along the ground
// only.
std::optional<Vec3> RouteManager::LegGoal() const {
    if (m_MapRouteList.empty()) return {};
    return Vec3(m_MapRouteList.front().X, 0, m_MapRouteList.front().Z);
}

// The first that applies wins: a door on the route, then the mate who is followed, then the leg's
// goal. On a step the place to which the last journey has led stands in for that goal, as long as
// ledTo_ is set.
std::optional<Vec3> RouteManager::DoorGoal() const {
    if (Command().GetMotionDirection() != Vec3::Zero) return {}; // a way may begin while he is steered elsewhere
    if (LeadsToDoor()) return LegGoal();
    const auto& player = MainCharacter();
    if (const auto mate = player ? player->AutoCombatLogic().GetFollowGoal() : std::nullopt) return mate;
    const std::optional<Vec3> goal = LegGoal();
    return goal && !m_IsJourney && ledTo_ ? ledTo_ : goal;
}

void RouteManager::WorldRoute_DoCallback() {
    if (WorldRoute_IsValid() && !IsAtLegEnd()) return; // something has stopped the player on the way
    // Noted while the leg is still there, as clean-up empties the list that LegGoal reads.
    if (IsJourney()) ledTo_ = LegGoal();
    // At a door the list and the callback stay, so that WorldRoute_ContinueGoto can take up the
    // route on the next map.
    if (LeadsToDoor()) return HideRouteUI();
    const bool isStep = WorldRoute_IsValid() && !m_IsJourney; // he goes on hunting where he did
    // The callback is taken out first, as clean-up would reset it, and called afterwards, so that
    // a route it begins isn't wiped out.
    const CallBack finish = std::exchange(m_WorldRouteFinish, {});
    WorldRoute_CleanUp();
    finish();
    if (const auto& player = MainCharacter(); player && World() && !isStep)
        player->DoEvent(CHARACTGER_EVENT::MAIN_PLAYER_ROUTE_END);
}

// The flag falls before the event is raised, so a listener that comes back here doesn't raise it
// again.
void RouteManager::HideRouteUI() {
    if (std::exchange(m_IsRouteUI, false)) UIEventManager::Raise(UI_EVENT_AUTO_ROUTE, false);
}

// Drops the callback without calling it. ledTo_ is kept, since DoorGoal needs it during later
// steps.
void RouteManager::WorldRoute_CleanUp() {
    m_WorldRouteFinish.Reset();
    m_WorldRouteList.clear();
    m_MapRouteList.clear();
    m_LegEnd.reset();
    HideRouteUI(); // last, as whoever hears of it may begin another
}

void RouteManager::EndStep() {
    if (!WorldRoute_IsValid() || m_IsJourney) return;
    WorldRoute_CleanUp();
    CharacterManager::Instance().StopMainPlayer();
}

void RouteManager::CleanUp() {
    WorldRoute_CleanUp();
    // No index is -1, so the next draw has nothing to avoid.
    m_LastPathIndex = -1;
    ClearPrePathInfo();
}

bool RouteManager::IsAuto() const { return Command().IsOpenAutoCombat() || m_IsRouteUI; }

// Replaces a path that was waiting. Times are spans from now: at 1000 a start_time of 3 makes the
// path due at 1003. The protect time is only stored, and starts to count when a scene is entered.
void RouteManager::SetPrePathInfo(int pre_path_id, int start_time, CallBack call_back, bool calc_call_bak,
                                  int pre_path_enter_time) {
    ClearPrePathInfo();
    m_PrePathID = pre_path_id;
    m_NeedStartPrePathTime = Now() + start_time;
    m_PreWorldRouteFinish = std::move(call_back);
    m_CalcCallback = calc_call_bak;
    m_PrePathEnterProtectTime = pre_path_enter_time;
}

// Can only postpone, as DoPrePathInfo takes the later of both times: for a path due at 1003, a
// wait of 8 from 1000 moves it to 1008, and a wait of 2 changes nothing.
void RouteManager::WaitForTransmission(int seconds) {
    if (IsDoPrePathInfo()) transmissionEnd_ = Now() + seconds;
}

// Force skips the times but not the wait for the scene. True means that the path was dealt with or
// put off by entering, not that a way was found.
bool RouteManager::DoPrePathInfo(bool is_force_do, bool is_enter_scene) {
    if (!is_force_do && Now() < std::max(m_NeedStartPrePathTime, transmissionEnd_)) return false;
    if (!LogicPlayer().GetIsEnterSceneComplete()) return false;
    // Entering starts a fresh delay once: with a protect time of 5 at 2000 the path is due at
    // 2005. The exchange to 0 keeps the next entry from delaying it again.
    if (is_enter_scene && m_PrePathEnterProtectTime > 0) {
        m_NeedStartPrePathTime = Now() + std::exchange(m_PrePathEnterProtectTime, 0);
        transmissionEnd_ = 0;
        walksUnlessMoved_ = false;
        return true;
    }
    if (!IsDoPrePathInfo()) return false;
    const int path = m_PrePathID;
    // Worked out before the clearing, which resets both flags. With walksUnlessMoved_ the callback
    // alone is enough only if the player already stands at one of the path's places; otherwise he
    // walks there first.
    const bool isCallOnly = m_CalcCallback && (!walksUnlessMoved_ || IsAtPath(path));
    const CallBack finish = std::move(m_PreWorldRouteFinish);
    ClearPrePathInfo(); // first, as the callback may plan the next path
    if (isCallOnly) {
        WorldRoute_CleanUp();
        finish();
    } else {
        WorldRoute_FindPath(path, finish);
    }
    UIEventManager::Raise(UI_EVENT_PATH_TRANS_FINISH);
    return true;
}

void RouteManager::ClearPrePathInfo() {
    m_PrePathID = -1;
    m_NeedStartPrePathTime = m_PrePathEnterProtectTime = 0;
    transmissionEnd_ = 0;
    m_PreWorldRouteFinish.Reset();
    m_CalcCallback = walksUnlessMoved_ = false;
}

// The distance comes back squared, so 10 away gives 100; -1 says that the place, the player or the
// world is missing.
float RouteManager::GetDistToFirstPoint(int path_id) {
    const auto place = WalkPoint::OfPath(Config().GetPathConf(path_id));
    const auto& player = MainCharacter();
    const StageWorld* world = World();
    if (!place || !player || !world) return -1;
    return (player->GetPosition(true) - world->GetClientPosition(place->X, place->Z)).SquaredLength();
}

// Takes the first entry of MapID, and gives -1 without a row or an entry.
int RouteManager::GetPathMapID(int path_id) {
    const RowPtr path = Config().GetPathConf(path_id);
    const auto map = path ? path->GetSubFirstDBC("MapID") : ClientLogic::DBCPtr();
    return map ? map->IntValue : -1;
}

} // namespace Client
