#pragma once

#include "base/Delegate.h"
#include "base/Log.h"
#include "common/objects/EventParam.h"

#include <algorithm>
#include <deque>
#include <string>
#include <vector>

namespace Com::Event {

/// Receivers of one event, called in the order in which they were added; one that was added twice is called twice. A
/// call reaches those that were there at its start, each guarded by itself. A receiver may raise the event again.
template<class Receiver>
class ReceiverList {
public:
    void Add(Receiver receiver) { receivers_.push_back(std::move(receiver)); }
    /// One registration of it.
    void Remove(const Receiver& receiver) {
        const auto found = std::find(receivers_.begin(), receivers_.end(), receiver);
        if (found != receivers_.end()) receivers_.erase(found);
    }
    void Clear() { receivers_.clear(); }

    template<class Call>
    void ForEach(Call&& call) {
        // Calls inside calls put their copies behind those of the outer ones.
        const std::size_t start = copies_.size(), end = start + receivers_.size();
        copies_.insert(copies_.end(), receivers_.begin(), receivers_.end());
        for (std::size_t i = start; i < end; ++i) {
            const Receiver receiver = copies_[i];
            base::Guard("event receiver", [&] { call(receiver); });
        }
        copies_.erase(copies_.begin() + static_cast<std::ptrdiff_t>(start), copies_.end());
    }

private:
    std::vector<Receiver> receivers_, copies_;
};

/// Numbered events, each with its receivers. Types beyond the hub's number are ignored.
template<class Receiver>
class EventHub {
public:
    EventHub(std::string name, int num) : m_Name(std::move(name)) { SetMessageNum(num); }
    virtual ~EventHub() = default;

    /// Drops all registrations.
    void SetMessageNum(int num) {
        Clear(); // the lists themselves stay, as one of them may be in the middle of a call
        if (num > std::ssize(m_HandleCollection)) m_HandleCollection.resize(static_cast<std::size_t>(num));
        m_MessageNum = num;
    }
    const std::string& Name() const { return m_Name; }
    std::unique_ptr<EventParam> CreatParam(int eventType) const { return EventParam::Creat(eventType); }

    void Register(int type, Receiver receiver) {
        if (receiver && IsBelowEnd(type)) base::At(m_HandleCollection, type).Add(std::move(receiver));
    }
    void Deregister(int type, const Receiver& receiver) {
        if (receiver && IsBelowEnd(type)) base::At(m_HandleCollection, type).Remove(receiver);
    }
    void Clear() {
        for (auto& receivers : m_HandleCollection) receivers.Clear();
    }

    void SendEvent(const base::ObjectRef& sender, std::unique_ptr<EventParam> args) {
        const int type = base::Deref(args).EventType();
        if (!IsBelowEnd(type)) return;
        base::At(m_HandleCollection, type).ForEach([&](const Receiver& receiver) { Deliver(receiver, sender, *args); });
        EventParam::Recycle(std::move(args));
    }

protected:
    virtual void Deliver(const Receiver& receiver, const base::ObjectRef& sender, EventParam& args) = 0;

private:
    bool IsBelowEnd(int type) const { return type < m_MessageNum; }

    std::string m_Name;
    int m_MessageNum = 0;
    std::deque<ReceiverList<Receiver>> m_HandleCollection; // by type
};

using EventHandle = base::Delegate<void(const base::ObjectRef& sender, EventParam& args)>;

/// Calls callbacks.
class EventCenter final : public EventHub<EventHandle> {
public:
    using EventHub::EventHub;

private:
    void Deliver(const EventHandle& receiver, const base::ObjectRef& sender, EventParam& args) override {
        receiver(sender, args);
    }
};

class IEventObject {
public:
    virtual ~IEventObject() = default;
    virtual void OnEvent(const base::ObjectRef& sender, EventParam& param) = 0;
    virtual base::Life Life() const = 0;
};

/// Calls receiver objects.
class EventObjectCenter final : public EventHub<base::Ref<IEventObject>> {
public:
    using EventHub::EventHub;

private:
    void Deliver(const base::Ref<IEventObject>& receiver, const base::ObjectRef& sender, EventParam& args) override {
        if (receiver) receiver->OnEvent(sender, args);
    }
};

/// Hands receivers of any kind to a derived class, without the arguments.
template<class T>
class EventObjectCenterT : public EventHub<T> {
public:
    using EventHub<T>::EventHub;

protected:
    virtual void HandleEvent(const T& /*t*/) {}

private:
    void Deliver(const T& receiver, const base::ObjectRef&, EventParam&) final { HandleEvent(receiver); }
};

/// The receivers of one event that a derived class raises.
template<class T>
class SingleEventT {
public:
    void AddEvent(base::Ref<T> t) { m_EventList.Add(t); }
    void RemoveEvent(base::Ref<T> t) { m_EventList.Remove(t); }
    void Clear() { m_EventList.Clear(); }

protected:
    template<class... P, class... A>
    void Raise(void (T::*operation)(P...), const A&... arguments) {
        m_EventList.ForEach([&](const base::Ref<T>& receiver) {
            if (receiver) (receiver.Get()->*operation)(arguments...);
        });
    }

private:
    Com::Event::ReceiverList<base::Ref<T>> m_EventList;
};

} // namespace Com::Event

namespace Common {

class IHumanBoneEvent {
public:
    virtual ~IHumanBoneEvent() = default;
    virtual void OnBoneChange() = 0;
    virtual base::Life Life() const = 0;
};

class HunanBoneEventSender final : public Com::Event::SingleEventT<IHumanBoneEvent> {
public:
    void OnBoneChange() { Raise(&IHumanBoneEvent::OnBoneChange); }
};

} // namespace Common
