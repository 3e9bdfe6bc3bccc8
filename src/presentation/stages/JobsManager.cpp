/*
 * Runs the recurring jobs of the client's world stage. The manager keeps its jobs by type and
 * hands each beat's tick to the enabled ones; each job then asks its own timer, so the intervals
 * differ while the clock is shared. The jobs keep no pointer to the world between beats but look
 * it up anew, because it may be missing.
 */
#include "presentation/stages/JobsManager.h"

#include "common/framework/Man.h"
#include "logic/modules/player/SceneLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "platform/SystemSetting.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "presentation/stages/WorldAccess.h"
#include "world/scene/ScenesManager.h"

namespace Client {

void JobsTrigger::HeartBeat(std::uint32_t tick) {
    if (!m_TriggerTimer.IsTimeout(tick, 1500, true)) return;
    StageWorld* world = World();
    // Any transmission ID but -1 ends the check here, so no further door is looked for while one
    // is set.
    if (!world || world->GetTransmissionID() != -1) return;
    auto* scene = FindLogicModule<ClientLogic::SceneLogic>();
    if (!scene) return;
    const std::optional<base::Vec3> goal = world->GetRouteManager().DoorGoal();
    // The height of the goal is dropped. Without a goal the default point stays unused, as null is
    // passed instead.
    const ClientLogic::POS wayEnd = goal ? ClientLogic::POS(goal->x, goal->z) : ClientLogic::POS();
    scene->CheckTransmission(LogicPlayer().GetPos(), goal ? &wayEnd : nullptr);
}

void JobsBattery::HeartBeat(std::uint32_t tick) {
    // The world is tested first: without one, the timer isn't even asked.
    if (World() && m_BatteryTimer.IsTimeout(tick, 120000, true))
        SystemSetting::Instance().StartPowerSavingMode(true);
}

void AutoRoute::HeartBeat(std::uint32_t tick) {
    if (!m_IntervalTimer.IsTimeout(tick, 500, true)) return;
    StageWorld* world = World();
    const ScenesManager* scenes = Man::Scene();
    const auto& player = MainCharacter();
    if (!world || (scenes && scenes->IsLoading()) || !player || player->IsAnimationForbidMove()) return;
    RouteManager& routes = world->GetRouteManager();
    // A path set for later goes first; a stopped one is resumed only when DoPrePathInfo returns
    // false.
    if (!routes.DoPrePathInfo(false, false)) routes.GoOnIfStopped();
}

JobsManager::JobsManager() {
    AddTask(std::make_unique<JobsTrigger>());
    AddTask(std::make_unique<JobsBattery>());
    AddTask(std::make_unique<AutoRoute>());
}

void JobsManager::AddTask(std::unique_ptr<JobsBase> task) {
    // The type must be read before the move takes the job out of the pointer.
    const JOBS_DEFINE type = base::Deref(task).GetTackType();
    m_CharacterList.Set(type, std::move(task));
}

JobsBase* JobsManager::GetJob(JOBS_DEFINE job_type) const {
    const auto* job = m_CharacterList.Find(job_type);
    return job ? job->get() : nullptr;
}

void JobsManager::HeartBeat(std::uint32_t tick) {
    for (const auto& [type, job] : m_CharacterList)
        if (job->IsEnable()) job->HeartBeat(tick);
}

} // namespace Client
