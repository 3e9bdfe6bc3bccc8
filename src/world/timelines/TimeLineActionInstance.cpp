/*
 * Builds running copies of timelines from their configuration rows, pools them by id, and drives
 * their actions. CreatInstance hands one out, SetRole gives it the role, Trick feeds it time, and
 * End comes before Release, which lets the role go and returns the copy to the pool. The actions
 * share the one actor of their instance.
 */
#include "world/timelines/TimeLineActionInstance.h"

#include "base/Format.h"
#include "base/Log.h"
#include "common/framework/Man.h"
#include "common/pools/KeyedPools.h"
#include "engine/device/Application.h"
#include "world/roles/RoleManager.h"
#include "world/timelines/TimeLineAction.h"

namespace {

constexpr int PoolSize = 30;

struct Pool : Common::CustomIDObjectPool<TimeLineActionInstance> {
    Pool() : CustomIDObjectPool(PoolSize) { SetCreatMethod(&TimeLineActionInstance::CreatInstanceByID); }
};
base::StaticSlot<Pool, base::ResetStage::Resources> pool; // roles give theirs back when they go

} // namespace

std::string TimeLineActionConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/TimeLineActionConfig/Files/";
}

std::string TimePointAction::ToString() const { return base::Format("开始时间：{0}-", startTime) + Describe(); }

std::string TimeStartEndAction::ToString() const {
    return base::Format("开始时间：{0}，结束时间{1}-", startTime, endTime) + Describe();
}

std::vector<std::unique_ptr<TimeLineAction>> TimeLineActionData::CloneAction() const {
    std::vector<std::unique_ptr<TimeLineAction>> clones;
    // Empty entries are dropped here, because the loops over an instance's actions dereference
    // each one untested.
    for (const auto& action : actions)
        if (action) clones.push_back(action->Clone());
    return clones;
}

TimeLineActionInstance::TimeLineActionInstance(const TimeLineActionData& row, int timelineID)
    : _actions(row.CloneAction()), id(timelineID) {
    // The actions keep the address of `_actor`, so SetRole and Release reach all of them at once,
    // and the instance must stay where it is in memory.
    for (const auto& action : _actions) action->SetActor(_actor);
}

TimeLineActionInstance::~TimeLineActionInstance() = default;

std::unique_ptr<TimeLineActionInstance> TimeLineActionInstance::CreatInstanceByID(int id) {
    const TimeLineActionData* row = id > 0 ? TimeLineActionConfig::Instance().GetData(id).get() : nullptr;
    return row ? std::make_unique<TimeLineActionInstance>(*row, id) : nullptr;
}

std::unique_ptr<TimeLineActionInstance> TimeLineActionInstance::CreatInstance(int id) { return pool.Get().Create(id); }

void TimeLineActionInstance::Release(std::unique_ptr<TimeLineActionInstance>& instance) {
    if (instance) pool.Get().Release(std::move(instance));
}

void TimeLineActionInstance::ClearPool() {
    if (Pool* idle = pool.Peek()) idle->Clear();
}

void TimeLineActionInstance::SetRole(Role* r) { _actor.role = r; }
// The actions stay for the next use; until SetRole is called again their ActingRole gives null.
void TimeLineActionInstance::Release() { _actor = {}; }

void TimeLineActionInstance::Reset() {
    for (const auto& action : _actions) action->Reset();
}

bool TimeLineActionInstance::IsSimulated() const {
    const Role* role = _actor.role.Get();
    return (role && role->IsMainPlayer()) || Man::Roles()->IsUpdateClient(role);
}

template<class F>
void TimeLineActionInstance::ForEachAction(F&& call) {
    // An action may play another clip, which ends the timeline: then nothing more of it may begin.
    const base::Life life = Life();
    for (std::size_t i = 0; i < _actions.size() && life.IsCurrent(); ++i)
        base::Guard("timeline", [&] { call(*_actions[i]); });
}

void TimeLineActionInstance::Trick(float time) {
    if (!IsSimulated()) return;
    ForEachAction([time](TimeLineAction& action) { action.Trick(time); });
}

// Unlike Trick, this doesn't ask IsSimulated, so whatever has begun is ended even if the role has
// gone or is no longer simulated here.
void TimeLineActionInstance::End() {
    ForEachAction([](TimeLineAction& action) {
        // An action that isn't told leaves its sound or effect running past the timeline, unless
        // its own endTime has come already.
        if (action.endDestroy) action.End();
    });
}
