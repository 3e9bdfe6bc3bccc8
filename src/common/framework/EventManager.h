#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "common/framework/EventDefine.h"
#include "common/objects/Singleton.h"

#include <string_view>
#include <unordered_map>
#include <vector>

/// The text events of the local world: "2(17,Active)" sends event 2 with a number and a text. Nothing is handled inside
/// Send; once per frame the bus goes through all that was sent, in that order.
class EventManager : public Common::Singleton<EventManager>, public base::Tracked {
public:
    /// Has to cope with any number and kind of parameters.
    using OnEventHandle = base::Delegate<void(EventDefine id, const base::VariantList& parameters)>;

    /// Name or number, then arguments, separated by commas and parentheses of any kind: numbers become int or float,
    /// the rest texts. ArgumentError for an unknown name.
    void Send(std::string_view info);
    void Send(EventDefine eventType, base::VariantList par);

    /// One that was registered twice is called twice.
    void Register(EventDefine idkey, OnEventHandle handle);
    void Deregister(EventDefine idkey, const OnEventHandle& handle);

    /// Drops what was sent of that kind and still waits.
    void Withdraw(EventDefine eventType);
    /// Handles what waits and what is sent meanwhile.
    void Update();

private:
    struct EventInfo {
        EventDefine eventType;
        base::VariantList param;
    };
    /// A record of an earlier event where there is one, with empty parameters.
    EventInfo& Queue(EventDefine eventType);
    void HandleEvent(EventDefine eventType, const base::VariantList& param);

    std::unordered_map<EventDefine, base::EventList<EventDefine, const base::VariantList&>> handleCollection;
    std::vector<EventInfo> eventLst;
    std::size_t waiting_ = 0; // how many of them are queued; the others keep their memory for reuse
    bool updateInited = false;
};
