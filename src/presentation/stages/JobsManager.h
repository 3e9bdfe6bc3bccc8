#pragma once

#include "base/Enums.h"
#include "base/OrderedMap.h"
#include "logic/support/TimeAPI.h"

#include <memory>

namespace Client {

#define JOBS_DEFINES(X)                                                                                                \
    X(JOBS_NONE, 0) X(JOBS_TRIGGER, 1) X(JOBS_GC, 2) X(JOBS_BATTERY, 3) X(JOBS_AUTO_ROUTE, 4) X(JOBS_NUM, 5)
BASE_PLAIN_ENUM(JOBS_DEFINE, int, JOBS_DEFINES)

/// Something that the world stage looks after from time to time.
class JobsBase {
public:
    virtual ~JobsBase() = default;
    virtual JOBS_DEFINE GetTackType() const = 0;
    virtual void HeartBeat(std::uint32_t tick) = 0;

    bool IsEnable() const { return m_IsEnable; }
    void SetEnable(bool enable) { m_IsEnable = enable; }

private:
    bool m_IsEnable = true;
};

/// Sends the main player through the door that it stands in.
class JobsTrigger final : public JobsBase {
public:
    JOBS_DEFINE GetTackType() const override { return JOBS_TRIGGER; }
    void HeartBeat(std::uint32_t tick) override;

private:
    ClientLogic::TickTimer m_TriggerTimer;
};

/// Saves power when nobody has touched the screen for two minutes.
class JobsBattery final : public JobsBase {
public:
    JOBS_DEFINE GetTackType() const override { return JOBS_BATTERY; }
    void HeartBeat(std::uint32_t tick) override;
    /// The screen was touched.
    void Reset() { m_BatteryTimer.Reset(); }

private:
    ClientLogic::TickTimer m_BatteryTimer;
};

/// Starts the path that was set for later, and goes on with one that was broken off (see RouteManager).
class AutoRoute final : public JobsBase {
public:
    JOBS_DEFINE GetTackType() const override { return JOBS_AUTO_ROUTE; }
    void HeartBeat(std::uint32_t tick) override;

private:
    ClientLogic::TickTimer m_IntervalTimer;
};

class JobsManager {
public:
    JobsManager();
    /// Replaces the job of the same type.
    void AddTask(std::unique_ptr<JobsBase> task);
    /// Null when there is none.
    JobsBase* GetJob(JOBS_DEFINE job_type) const;
    void HeartBeat(std::uint32_t tick);

private:
    base::OrderedMap<JOBS_DEFINE, std::unique_ptr<JobsBase>> m_CharacterList;
};

} // namespace Client
