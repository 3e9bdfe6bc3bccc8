#pragma once

#include <cstdint>
#include <string>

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

/// What the logic client asks of the module in slot 0, which talks the session with the server.
class ISessionLogic {
public:
    virtual ~ISessionLogic() = default;
    /// Prepares the login. Throws, and changes nothing, when the password has no protected form.
    virtual void Start(const std::string& user, const std::string& pwd, uint16_t platfromid, uint16_t device_type,
                       int32_t server_id) = 0;
    /// How a connect ended: begins the conversation, or drops what was prepared unless the mode still needs it.
    virtual void OnConnect(bool success, RELOGIN_MODE is_re_login) = 0;
};

} // namespace ClientLogic
