#pragma once

#include "base/Statics.h"
#include "base/Tracked.h"

namespace Common {

/// Gives a class one instance, made on first use:
///
///     class StageManager : public Common::Singleton<StageManager> { … };
///     StageManager::Instance().ChangeStage(2, false);
///
/// The stage tells when it goes at the end of the program.
template<class T, base::ResetStage Stage = base::ResetStage::World>
class Singleton {
public:
    static T& Instance() { return slot_.Get(); }
    /// The next use makes a new instance. The old one stays valid until the end of the frame.
    static void Destroy() { base::Retire(slot_.Take().release()); }

protected:
    Singleton() = default;
    ~Singleton() = default;
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

private:
    static inline base::StaticSlot<T, Stage> slot_;
};

} // namespace Common

namespace Com::Base {

template<class T>
using BaseSingleton = Common::Singleton<T>;

} // namespace Com::Base
