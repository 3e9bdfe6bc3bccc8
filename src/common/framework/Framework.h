#pragma once

#include "common/framework/LogicObject.h"
#include "common/framework/ManagerType.h"
#include "common/objects/Singleton.h"

#include <array>
#include <functional>
#include <memory>
#include <string_view>

namespace base {
class ClassInfo;
}

/// Holds the simulation that runs on the client itself: makes its managers, and calls them in each frame. The rest of
/// the client reaches them through Man. A hook that fails is logged and ends that call only.
class Framework : public Common::Singleton<Framework>, public base::Tracked {
public:
    Framework();

    /// Makes and initialises all managers, then creates them, in the order of their types. One whose class is missing
    /// is logged and stays out. Only the first call counts.
    void OnInitialize();

    /// Null for a type without manager, and before OnInitialize.
    LogicObject* Manager(ManagerType type) const;
    bool IsInited() const { return isInited; }
    bool IsReleased() const { return isReleased; }

    /// Finds the class of a manager. A test may give others.
    std::function<const base::ClassInfo*(std::string_view name)> FindClass;

private:
    void OnCreate();
    void Update();
    void FixedUpdate();
    void LateUpdate();
    /// The end of the program; from then on nothing is called.
    void OnRelease();
    template<class F>
    void ForEach(F&& call);

    std::array<std::unique_ptr<LogicObject>, static_cast<std::size_t>(ManagerType::Max)> Managers;
    bool isInited = false, isReleased = false;
};
