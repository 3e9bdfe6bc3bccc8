/*
 * Carries events between parts of the presentation through one event centre that knows them by
 * number. A sender gets a parameter from CreatParam, fills it in and gives it to SendEvent;
 * listeners register a handle for a type and take it off again with the same object and method.
 */
#pragma once

#include "base/Enums.h"
#include "common/objects/EventHubs.h"
#include "common/objects/Singleton.h"

namespace Client {

// NUM has to stay last and equal to the number of types before it, here 9 for 0 to 8, because the
// centre is set up with it.
#define GLOBAL_EVENT_TYPES(X)                                                                                          \
    X(CREAT_MAIN_PLAYER, 0)                                                                                            \
    X(DELETE_MAIN_PLAYER, 1)                                                                                           \
    X(PLAYER_SKILL_UPDATE, 2)                                                                                          \
    X(GAME_STAGE_EXIT, 3)  /* IntParam is the type of the stage */                                                     \
    X(GAME_STAGE_ENTER, 4) /* the same */                                                                              \
    X(PLAYER_START_PATH, 5)                                                                                            \
    X(PLAYER_STOP_RUN, 6)                                                                                              \
    X(AREA_ENTER, 7) /* IntParam is the id of the area */                                                              \
    X(AREA_EXIT, 8)  /* the same */                                                                                    \
    X(NUM, 9)
BASE_ENUM(GLOBAL_EVENT_TYPE, int, GLOBAL_EVENT_TYPES)

/// What all of the presentation may hear of. Not to be taken for the text events of the local world.
class EventManager : public Common::Singleton<EventManager> {
public:
    using EventHandle = Com::Event::EventHandle;

    std::unique_ptr<Com::Event::EventParam> CreatParam(GLOBAL_EVENT_TYPE eventType) const {
        return m_EventCenter.CreatParam(static_cast<int>(eventType));
    }
    // Takes over the parameter. No type is passed, so the parameter has to be one that CreatParam
    // made for the wanted event.
    void SendEvent(const base::ObjectRef& sender, std::unique_ptr<Com::Event::EventParam> args) {
        m_EventCenter.SendEvent(sender, std::move(args));
    }
    /// An event with at most one number.
    void SendEvent(const base::ObjectRef& sender, GLOBAL_EVENT_TYPE eventType, int value = 0) {
        // For AREA_ENTER with value 12, listeners find 12 in IntParam. Without a value they find
        // 0, so a listener cannot tell a missing number from a 0.
        auto param = CreatParam(eventType);
        param->IntParam = value;
        SendEvent(sender, std::move(param));
    }
    void Register(GLOBAL_EVENT_TYPE type, EventHandle handle) {
        m_EventCenter.Register(static_cast<int>(type), std::move(handle));
    }
    // The handle may be built anew for this, as AutoStageLogin does on exit.
    void Deregister(GLOBAL_EVENT_TYPE type, const EventHandle& handle) {
        m_EventCenter.Deregister(static_cast<int>(type), handle);
    }
    void Clear() { m_EventCenter.Clear(); }

private:
    Com::Event::EventCenter m_EventCenter{"global", static_cast<int>(GLOBAL_EVENT_TYPE::NUM)};
};

} // namespace Client
