/*
 * Turns the state of a role, its body and the world into named numbers, so that measurements from
 * two moments can be compared to find what wasn't given back. Flags become 0 or 1, and lists of
 * listeners become the number of handlers that are still live. Lists that other classes keep
 * private are reached through Peek, which hands out pointers to members by tag; Live and Sum then
 * do the counting for TracesOf and TracesOfWorld.
 */
#include "support/game/Traces.h"

#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "common/gestures/TouchController.h"
#include "common/time/TimerManager.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/playback/Animator.h"
#include "engine/render/Renderer.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "ui/hud/RoleHeadPanel.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleWeapon.h"
#include "world/input/InputManager.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"
#include "world/roles/RoleValueHandleCenter.h"

namespace {

// Leaks show in lists that are nobody's business but a test's. An explicit instantiation may name them.
template<auto Member, class Tag>
struct Peek {
    // Being a friend, this function belongs to the namespace around the template, and a call finds
    // it through the type of its argument, the tag.
    friend auto MemberOf(Tag) { return Member; }
};
// The tag declares the function, and the instantiation below it gives it a body. Each member needs
// a tag of its own, since a second use of one tag would define the same function twice.
#define PEEK(Tag, member)                                                                                              \
    struct Tag {                                                                                                       \
        friend auto MemberOf(Tag);                                                                                     \
    };                                                                                                                 \
    template struct Peek<&member, Tag>
PEEK(RoleListeners, Role::mRoleEvents);
PEEK(ValueHandlers, RoleValueHandleCenter::handleCollection);
PEEK(MessageListeners, GlobleMessage::center);
PEEK(EventListeners, EventManager::handleCollection);
PEEK(Timers, Utils::TimerManager::btimers);
PEEK(TouchChecks, TouchController::checkInstance);
using RoleHandlers = base::EventList<EventNotify, Role&, const RoleEventParam*>;
using MessageHandlers = base::EventList<const base::ObjectRef&, MSGArgs&>;
using EventHandlers = base::EventList<EventDefine, const base::VariantList&>;
// These three open a single list of handlers. The tags above reach the collections that hold such
// lists, so counting listeners takes one tag of each kind.
PEEK(OfRole, RoleHandlers::handlers_);
PEEK(OfMessage, MessageHandlers::handlers_);
PEEK(OfEvent, EventHandlers::handlers_);
PEEK(GlobalPace, TimeController::globleChanger);
PEEK(HitPace, TimeController::hitChanger);
#undef PEEK

/// How many of a list's handlers are still there.
template<class Tag>
constexpr auto Live = [](const auto& list) {
    // Asks each handler instead of taking the size, so that a dead one that is still in the list
    // doesn't count as a leak.
    return std::ranges::count_if(list.*MemberOf(Tag()), [](const auto& handler) { return handler.IsLive(); });
};

// Adds up what count says of each entry: lists with 2, 0 and 1 live handlers give 3. A count that
// answers true or false works as well, as true adds 1.
template<class List, class F>
float Sum(const List& list, F count) {
    float sum = 0;
    for (const auto& entry : list) sum += static_cast<float>(count(entry));
    return sum;
}

// A role without a panel, or one whose head UI isn't to be shown, has no hidden plate as long as
// its UI is rendered. Only a panel that ought to be seen and isn't counts, or a UI that is
// switched off as a whole.
bool IsPlateHidden(const Role& role) {
    const RoleUIElement& ui = role.UI();
    return !ui.RenderEnable() || (ui.ShowHeadUI() && ui.HeadPanel() && !ui.HeadPanel()->isRender);
}

} // namespace

bool IsHidden(const Role& role) {
    // Empty entries are passed over, and a role without any renderers counts as hidden.
    return std::ranges::none_of(role.Body().Renderers(),
                                [](const auto& renderer) { return renderer && renderer->IsEnabled(); });
}

Traces TracesOf(const Role& role) {
    Traces traces{{"value handlers", Sum(role.ValueCenter().*MemberOf(ValueHandlers()),
                                         [](auto& entry) { return entry._handle.IsLive(); })},
                  {"role listeners", Sum(*(role.*MemberOf(RoleListeners())), Live<OfRole>)},
                  {"hidden", IsHidden(role)},
                  {"plate hidden", IsPlateHidden(role)},
                  {"layer", static_cast<float>(role.GetTrans() ? role.GetTrans()->Layer() : 0)},
                  {"asleep", role.AI().IsPauseAI()}};
    // The key is missing for a role without this element, which differs from a weapon that is
    // shown, with 0.
    if (const auto* weapon = role.Ele<RoleWeapon>()) traces["weapon hidden"] = !weapon->IsDisplayWeapon();
    // The position in the collection is the value of the enum, so state has to advance with each
    // count, zeros included.
    for (int state = 0; const int count : role.StateValueCollection())
        traces[std::string(base::EnumOf<RoleStateValue>().NameOf(state++))] = static_cast<float>(count);
    for (int element = 0; element < static_cast<int>(ElementType::Max); ++element)
        traces["elements"] += role.GetElementValue(static_cast<ElementType>(element));
    // Absolute values keep a gain and a loss from cancelling out: +5 and -5 make 10. The key
    // starts at zero when it is first used.
    for (std::uint32_t attribute = 0; attribute < EnumComAttr_Num; ++attribute)
        traces["attributes"] += std::abs(role.Attribute().GetFlowAttr(attribute));
    return traces;
}

Traces TracesOfBody(const Role& role) {
    const RoleBody& body = role.Body();
    const RoleModelInfo* info = body.BodyInfo();
    // The values below are read from the body's info, so without it the map stays empty.
    if (!info) return {};
    const engine::Animator* animator = body.Animation();
    const auto* clips = animator ? animator->Controller() : nullptr;
    // The size is rounded to hundredths, so 1.004 counts as 1 and a tiny rest of scaling is no
    // trace. A name doesn't fit into a float, so "clips" holds its hash modulo 1000, which a float
    // keeps exactly: different numbers mean different controllers, while equal ones may be chance.
    return {{"size", std::round(body.BodyScale() * 100) / 100},
            {"carried", body.RoleTrans()->Parent() != Man::Roles()->RoleRoot()},
            {"passable", !info->controller->IsEnabled()},
            {"out of reach", !info->hurtCollider->IsEnabled()},
            {"floating", !role.Motion().UseGravity()},
            {"without paths", !role.Motion().UseFinding()},
            {"group", static_cast<float>(role.Group())},
            {"pace of clips", animator ? animator->speed : 1},
            {"clips", clips ? static_cast<float>(base::StringHash(clips->Name()) % 1000) : 0}};
}

Traces TracesOfWorld() {
    const TimeController& pace = TimeController::Instance();
    auto* camera = CamerasManager::Current();
    // Brings sizes, integers and flags to the one type that the map holds.
    const auto count = [](auto number) { return static_cast<float>(number); };
    // The distance from the normal pace counts, in either direction: a scale of 0.3 gives 0.7, and
    // one of 1.5 gives 0.5. Zoom is measured from zero in the same way, and is 0 without a camera.
    return {{"time scale", std::abs(engine::Time::Scale() - 1)},
            {"slow motion's priority",
             count(std::max((pace.*MemberOf(GlobalPace()))._priority, (pace.*MemberOf(HitPace()))._priority))},
            {"zoom", camera ? std::abs(camera->Zoom().CurrentZoom()) : 0},
            {"input", count(!Man::Input()->IsInputEnabled())},
            {"timers", count((Utils::TimerManager::Instance().*MemberOf(Timers())).size())},
            {"effects", count(Man::Effect()->LiveCount())},
            {"magic objects", count(Man::Magic()->Count())},
            {"roles", count(Man::Roles()->Roles().size())},
            {"message listeners", Sum(Man::Message().*MemberOf(MessageListeners()), Live<OfMessage>)},
            {"event listeners",
             Sum(Man::Event().*MemberOf(EventListeners()), [](auto& entry) { return Live<OfEvent>(entry.second); })},
            {"touch checks", count((TouchController::Instance().*MemberOf(TouchChecks())).size())}};
}
