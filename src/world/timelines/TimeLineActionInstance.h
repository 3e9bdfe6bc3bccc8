#pragma once

#include "common/pools/IPoolObject.h"
#include "world/actions/Actor.h"

#include <memory>
#include <vector>

class TimeLineAction;
struct TimeLineActionData;

/// A running copy of a timeline: what happens beside one animation of a role. The role's animation takes it from the
/// pool, feeds it the progress of the clip, ends it and gives it back; also from inside `Trick`.
class TimeLineActionInstance : public Common::IPoolObject, public Common::IStaticIDObject, public base::Tracked {
public:
    TimeLineActionInstance(const TimeLineActionData& row, int timelineID);
    ~TimeLineActionInstance() override;

    /// Null for an id without a row.
    static std::unique_ptr<TimeLineActionInstance> CreatInstance(int id);
    /// A new one in any case.
    static std::unique_ptr<TimeLineActionInstance> CreatInstanceByID(int id);
    /// Clears the reference.
    static void Release(std::unique_ptr<TimeLineActionInstance>& instance);
    static void ClearPool();

    void SetRole(Role* r);
    /// The time is 0 at the start of the clip and 1 at the end of its first pass.
    void Trick(float time);
    void End();
    /// Every action waits for its time again.
    void Reset();

    int ID() const override { return id; }
    void Spwan() override { Reset(); }
    void Recycle() override { Release(); }
    void Release() override;

private:
    /// The client moves the role.
    bool IsSimulated() const;
    template<class F>
    void ForEachAction(F&& call);

    Com::GameAction::Actor _actor;
    std::vector<std::unique_ptr<TimeLineAction>> _actions;
    int id;
};
