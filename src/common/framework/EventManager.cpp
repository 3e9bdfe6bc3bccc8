/*
 * Queues events and hands them to the registered handlers once per frame. Both forms of Send end
 * in Queue, which takes a record from eventLst; Update later walks the first `waiting_` records in
 * the order of sending and raises each through HandleEvent. Records behind `waiting_` are spare
 * and get reused, so the vector's size says nothing about how many events wait.
 */
#include "common/framework/EventManager.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "common/time/KemoUpdate.h"
#include "engine/device/Application.h"

#include <algorithm>

namespace {

/// In one frame. Events that send each other for ever must not stop the game.
constexpr std::size_t MostEvents = 10'000;

constexpr std::string_view WideComma = "\uFF0C";

/// Cuts the next piece that isn't empty off a text event; empty at the end.
std::string_view NextPiece(std::string_view& text) {
    // "2(17,Active)" gives "2", "17" and "Active". Neighbouring separators, as in "2(,17)", leave
    // empty pieces, which the loop skips, so an argument can't be empty.
    while (!text.empty()) {
        std::size_t end = std::min(text.find_first_of(",()"), text.size()), step = 1;
        // Searched only before the nearest ASCII separator, so whichever comes first cuts the
        // piece. The wide comma takes several bytes, hence the larger step.
        if (const std::size_t wide = text.substr(0, end).find(WideComma); wide != std::string_view::npos) {
            end = wide;
            step = WideComma.size();
        }
        const std::string_view piece = text.substr(0, end);
        text.remove_prefix(std::min(end + step, text.size()));
        if (!piece.empty()) return piece;
    }
    return {};
}

base::Variant ToArgument(std::string_view piece) {
    // The int attempt comes first: "17" stays an int, "1.5" becomes a float and "Active" a text.
    if (const auto number = base::ParseInt32(piece)) return *number;
    if (const auto number = base::ParseFloat(piece)) return *number;
    return piece;
}

} // namespace

void EventManager::Send(std::string_view info) {
    if (!engine::Application::Get().isPlaying) return;
    const std::string_view name = NextPiece(info);
    if (name.empty()) return;
    const auto id = base::EnumOf<EventDefine>().Parse(name, true);
    if (!id) throw base::ArgumentError("unknown event: " + std::string(name));
    EventInfo& event = Queue(static_cast<EventDefine>(*id));
    for (auto piece = NextPiece(info); !piece.empty(); piece = NextPiece(info))
        event.param.push_back(ToArgument(piece));
}

void EventManager::Send(EventDefine eventType, base::VariantList par) { Queue(eventType).param = std::move(par); }

EventManager::EventInfo& EventManager::Queue(EventDefine eventType) {
    // The first event of all hooks Update into the frame loop; exchange returns the old flag, so
    // this happens once.
    if (!std::exchange(updateInited, true))
        KemoUpdate::Creat({this, &EventManager::Update}, "EventManager", {}, {}, {}, FramePriority::TextEvents);
    if (waiting_ == eventLst.size()) eventLst.emplace_back();
    EventInfo& event = eventLst[waiting_++];
    event.eventType = eventType;
    return event;
}

void EventManager::Register(EventDefine idkey, OnEventHandle handle) { handleCollection[idkey].Add(std::move(handle)); }

void EventManager::Deregister(EventDefine idkey, const OnEventHandle& handle) {
    handleCollection[idkey].Remove(handle);
}

void EventManager::Withdraw(EventDefine eventType) {
    // Relabelled instead of erased, because a handler may call this while Update is walking the
    // list by index.
    for (std::size_t i = 0; i < waiting_; ++i)
        if (eventLst[i].eventType == eventType) eventLst[i].eventType = EventDefine::None;
}

void EventManager::Update() {
    std::size_t handled = 0;
    for (; handled < waiting_ && handled < MostEvents; ++handled) {
        // Handlers may send events, which moves the records.
        const EventDefine eventType = eventLst[handled].eventType;
        base::VariantList param = std::move(eventLst[handled].param);
        HandleEvent(eventType, param);
        // Hands the emptied list back to its record, so that a later text event starts without old
        // arguments.
        param.clear();
        eventLst[handled].param = std::move(param);
    }
    if (handled < waiting_)
        base::Log::Error("too many events in one frame, the last one being " +
                         base::EnumOf<EventDefine>().Print(static_cast<int>(eventLst[handled].eventType)));
    // Moves unhandled records to the front and handled ones behind them as spares. With 10,002
    // waiting, 10,000 are handled and the last two come first in the next frame.
    std::rotate(eventLst.begin(), eventLst.begin() + static_cast<std::ptrdiff_t>(handled),
                eventLst.begin() + static_cast<std::ptrdiff_t>(waiting_));
    waiting_ -= handled;
}

void EventManager::HandleEvent(EventDefine eventType, const base::VariantList& param) {
    const auto found = handleCollection.find(eventType);
    if (found != handleCollection.end()) found->second.Raise(eventType, param);
}
