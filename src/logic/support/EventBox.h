#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"

#include <cstdint>
#include <limits>
#include <vector>

namespace ClientLogic {

/// Base of what an event may carry besides its plain arguments.
struct Args {
    virtual ~Args() = default;
};

using LogicEventHandler = base::Delegate<void(const base::ObjectRef& obj, int32_t arg1, uint64_t arg2, Args* ext_arg)>;

/// The handlers of one event. They run at once, in the order of their places; one that throws does not keep the others
/// from their call.
class LogicEvent {
public:
    /// The handler's place, by which it is removed: the first empty one.
    int AddHandler(LogicEventHandler handler);
    void RemoveHandlerByIndex(int handlerIndex);
    /// Whether it has places, empty ones too.
    bool IsValid() const { return !HandlerList.empty(); }
    /// A handler that is appended meanwhile waits for the next time.
    void DoEvent(const base::ObjectRef& obj, int32_t arg1, uint64_t arg2, Args* ext_arg);
    void CleanUp() { HandlerList.clear(); }

private:
    /// A removed handler leaves its place empty, so that the others keep theirs.
    std::vector<LogicEventHandler> HandlerList;
};

/// Numbered events, as those see them who subscribe and raise.
class IEventBox {
public:
    // What an event passes that has no such argument.
    static constexpr int32_t NoArg1 = std::numeric_limits<int32_t>::max();
    static constexpr uint64_t NoArg2 = std::numeric_limits<uint64_t>::max();

    /// The handler's place; -1 when there is no such event.
    virtual int AddEventHandler(uint32_t event_id, LogicEventHandler handler) = 0;
    /// Does nothing when there is no such event.
    virtual void DoEvent(uint32_t event_id, const base::ObjectRef& obj, int32_t arg1, uint64_t arg2, Args* ext_arg) = 0;
    void DoEvent(uint32_t event_id, const base::ObjectRef& obj = {}, int32_t arg1 = NoArg1, uint64_t arg2 = NoArg2) {
        DoEvent(event_id, obj, arg1, arg2, nullptr);
    }

protected:
    ~IEventBox() = default;
};

/// A fixed number of events.
class EventBox final : public IEventBox {
public:
    explicit EventBox(int max_event_id) : m_Event(static_cast<std::size_t>(max_event_id)) {}

    int AddEventHandler(uint32_t event_id, LogicEventHandler handler) override;
    void RemoveEventHandlerByIndex(uint32_t event_id, int handlerIndex);
    void DoEvent(uint32_t event_id, const base::ObjectRef& obj, int32_t arg1, uint64_t arg2, Args* ext_arg) override;
    using IEventBox::DoEvent;

private:
    std::vector<LogicEvent> m_Event;
};

/// The events of the main player's box.
struct MainPlayerEvent {
    enum : uint32_t {
        Announced = 0,       // the server showed its object for the first time
        EnterSceneFirst = 1, // the first scene since the login is complete
        EnterScene = 2,      // a scene is complete
        LeaveScene = 3,
        ItemNum = 4, // arg1 is the id of the item whose count changed
        ResetDaily = 5,
        ResetWeek = 6,
        ResetMonth = 7,
        Count = 8
    };
};

/// Hands out ids for objects that only the client knows, from a range that the server leaves free.
class ObjMgr {
public:
    static ObjMgr& GetInstance();
    explicit ObjMgr(uint32_t first = FirstID) : NewIDIndex(first) {}

    uint32_t NewObjID();
    static bool IsClientObjID(uint32_t obj_id) { return obj_id >= FirstID && obj_id <= LastID; }

private:
    static constexpr uint32_t FirstID = 0xF0000000, LastID = 0xFFFFFFFE;
    uint32_t NewIDIndex;
};

} // namespace ClientLogic
