#pragma once

#include <cstdint>

namespace ClientLogic {

/// What the logic client asks of each of its modules, always in the order of their slots.
/// The flag of a scene is 1 when the player enters or leaves the world, 0 when only the scene changes.
class IClientLogic {
public:
    virtual ~IClientLogic() = default;
    /// Once, when all modules, the main player and the object box exist.
    virtual bool Init() { return true; }
    virtual void HeartBeat(uint32_t /*tick*/) {}
    virtual void OnPreEnterScene(int /*flag*/) {}
    virtual void OnLeaveScene(int /*flag*/) {}
};

enum RELOGIN_MODE {
    RELOGIN_MODE_NONE = 0,  // a fresh login
    RELOGIN_MODE_TYPE1 = 1, // log in again and choose the last character
    RELOGIN_MODE_TYPE2 = 2  // resume with the token of the last login
};

} // namespace ClientLogic
