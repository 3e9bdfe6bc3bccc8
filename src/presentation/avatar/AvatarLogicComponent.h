#pragma once

#include "common/objects/EventHubs.h"
#include "presentation/avatar/AvatarTypes.h"
#include "presentation/objects/CsLogicComponent.h"

namespace engine {
class Renderer;
}
namespace Engine::Scene {
class CsScene;
namespace CsObject {
class CsAvatar;
}
} // namespace Engine::Scene

namespace Engine {

/// The events of one avatar, delivered at once. All listeners are dropped at the end of each of its lives.
class AvatarEvent {
    using EventParam = Com::Event::EventParam;

public:
    // Types below 0 are ignored, as those that it doesn't have.
    void Register(AVATAR_EVENT_TYPE type, Com::Event::IEventObject* handle) {
        if (static_cast<int>(type) >= 0) m_EventCenter.Register(static_cast<int>(type), handle);
    }
    void Deregister(AVATAR_EVENT_TYPE type, Com::Event::IEventObject* handle) {
        if (static_cast<int>(type) >= 0) m_EventCenter.Deregister(static_cast<int>(type), handle);
    }
    std::unique_ptr<EventParam> CreatParam(AVATAR_EVENT_TYPE eventType) const {
        return m_EventCenter.CreatParam(static_cast<int>(eventType));
    }
    void SendEvent(const base::ObjectRef& sender, std::unique_ptr<EventParam> args) {
        if (base::Deref(args).EventType() >= 0) m_EventCenter.SendEvent(sender, std::move(args));
    }
    /// An event with at most one number.
    void SendEvent(const base::ObjectRef& sender, AVATAR_EVENT_TYPE eventType, int value = 0) {
        SendEvent(sender, EventParam::Creat(static_cast<int>(eventType), value));
    }
    void Release() { m_EventCenter.Clear(); }

    static AVATAR_EVENT_TYPE TypeOf(const EventParam& param) { return AVATAR_EVENT_TYPE{param.EventType()}; }

private:
    Com::Event::EventObjectCenter m_EventCenter{"avatar", static_cast<int>(AVATAR_EVENT_TYPE::NUM)};
};

/// A part that only avatars have.
class AvatarLogicComponent : public CsLogicComponent {
public:
    using CsAvatar = Scene::CsObject::CsAvatar;

    void InitController(CsLogicObj* avatar) override;

protected:
    CsAvatar& Avatar() const { return base::Deref(m_Controller, "avatar"); }
    /// During a life of the avatar.
    Scene::CsScene& AvatarScene() const;

private:
    CsAvatar* m_Controller = nullptr;
};

} // namespace Engine
