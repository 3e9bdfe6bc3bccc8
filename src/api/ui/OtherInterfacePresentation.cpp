// Small pieces of the presentation that have no facade of their own.
#include "api/ui/UIFacades.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/canvas/Tween.h"
#include "platform/SystemSetting.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "ui/ScriptValues.h"
#include "ui/hud/HitNum.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICamera.h"
#include "world/body/RoleBody.h"
#include "world/roles/RoleManager.h"
#include "world/story/StoryManager.h"

namespace LuaInterfaces {
namespace {

using namespace Client;
using namespace engine;
using ID = std::uint32_t;

// Sets the tween to run from where the node stands now to the given point, with z at 0. A node
// without a rectangle starts from the origin. An empty node is ignored, but a node is expected to
// carry a position tween.
void SetUnlockData(AnyNode go, float x, float y) {
    if (!go.node) return;
    auto& tween = base::Deref(go.Get<TweenPosition>(), "position tween");
    tween.Restart();
    tween.from = go.Rect() ? go.Rect()->AnchoredPosition3D() : Vec3{};
    tween.to = {x, y, 0};
}

// One body for the three kinds of tween. An empty node is passed over quietly, while a node
// without the wanted tween goes to Deref and isn't skipped.
template<class Tween>
void Play(AnyNode go, bool forward) {
    if (go.node) base::Deref(go.Get<Tween>(), "tween").Play(forward);
}

// The script's number may be negative; the cast keeps its bits, so -1 looks for id 4294967295. A
// target that isn't found is no enemy.
bool IsEnemy(int tar_id) {
    const Character* target = FindChar(static_cast<ID>(tar_id));
    return target && MainCharacter()->CombatLogic().IsEnemy(target);
}

void PlayRoleEffectAction(ID GUID, int effectID) {
    if (Character* character = FindChar(GUID)) character->SetMotion_CommonAction(effectID, 0);
}

// Needs a Role, as it binds the effect to the body, where the action above works for whatever
// character is found. An unknown id does nothing.
void PlayRoleEffect(ID GUID, int effectID) {
    if (Role* role = FindRole(GUID)) role->Body().BindEffect(effectID, CHILD_EFFECT_POINT::TOP);
}

// The shake is given the role's position as its source, so without the role there is none.
void PlayCaneramShake(ID GUID, int shakeID) {
    if (const Role* role = FindRole(GUID)) CamerasManager::Camera().Shake().StartShake(shakeID, role->Position());
}

// The aspect arrives as text. Nil or an empty text leaves the resolution alone, while a text that
// is no number throws, so a typing error in a script shows up at once.
void SetCameraReslution(const std::optional<std::string>& aspect) {
    if (!aspect || aspect->empty()) return;
    const std::optional<float> factor = base::ParseFloat(*aspect);
    if (!factor) throw std::invalid_argument("no number: " + *aspect);
    base::Deref(UICamera::Current()).SetScreenReslution(*factor, true);
}

// The script gives only the ground coordinates; the height is passed as 0.
void SetPlayerPosition(float x, float z) { Command().SetMainPlayerPosition({x, 0, z}); }

// The effect is reached through character, logic object and effect, and a gap anywhere ends in
// null. The table then gets neither field, so a script tells a missing effect by the absent
// EndTime.
void GetPlayerBuffInfo(ID objID, std::uint16_t effectInsID, script::LuaTable table) {
    const Character* character = FindChar(objID);
    const auto object = character ? character->GetClientLogicObj() : nullptr;
    const ClientLogic::ClientEffectParam* effect = object ? object->GetEffect(effectInsID) : nullptr;
    if (!effect) return;
    table.Push("EndTime", effect->EndTime);
    table.Push("TotalTick", effect->TotalTick);
}

void ShowHitNum(ID guid, const std::string& tipText) {
    // Channels run from 0 to 1, so 196 of 255 is about 0.77.
    static constexpr base::Color CritHitColor{1, 196 / 255.0f, 0, 1};
    // Held as a Ref and not as a plain pointer because the callback below captures it and looks at
    // the character again when it runs.
    const base::Ref<Character> character = FindChar(guid);
    if (!character || !character->GetAvatar()) return;
    const Vec2 offset = character->IsMainPlayer() ? Vec2{} : Vec2{90, -60};
    // The callback may run after this function has returned, so [=] copies what it needs, the text
    // included. The head's position is taken now as well, for a character that has lost its avatar
    // by then.
    const auto fill = [=, before = character->GetAvatar()->HeadPosition()](BaseUI* ui) {
        auto* number = dynamic_cast<HitNum*>(ui);
        if (!number) return;
        // Prefers where the head is now, so the number follows a character that moved in the
        // meantime, and falls back to the position noted at the call.
        const Vec3 head = character && character->GetAvatar() ? character->GetAvatar()->HeadPosition() : before;
        number->SetNum(tipText);
        number->SetGradientColor(CritHitColor, CritHitColor);
        number->SetWorldPos(head.x, head.y, head.z);
        number->SetCrit(false);
        number->SetPosOffset(offset.x, offset.y);
    };
    base::Deref(PanelManager::Current()).CloneDefaultUI(HitNum::PanelType, UI_LAYER::BOTTOM, fill);
}

// Without an event manager the event is dropped. Missing arguments are sent as an empty list, and
// the key is passed on as an event type without a range check.
void OnGameEvent(int key, const std::optional<base::VariantList>& args) {
    if (auto* events = Com::Manager::UIEventManager::Current())
        events->OnGameEvent(static_cast<Com::Define::UI_EVENT_TYPE>(key), args.value_or(base::VariantList()));
}

// The cast keeps the low bits that fit and doesn't clamp: 65537 as an unsigned 16-bit number is 1,
// 40000 as a signed one is -25536, and -1 as a byte is 255.
template<class T>
T LowBits(std::int64_t value) {
    return static_cast<T>(value);
}

} // namespace

// The horse slots run from 20 to 30, both included. SetAllAIActive accepts its argument and
// changes nothing.
void RegisterOtherPresentation(script::Module& facade) {
    facade.Function("SetUnlockData", &SetUnlockData)
        .Function("TweenPositionPlay", &Play<TweenPosition>)
        .Function("TweenAlphaPlay", &Play<TweenAlpha>)
        .Function("TweenScalePlay", &Play<TweenScale>)
        .Function("IsEnemy", &IsEnemy)
        .Function("PlayRoleEffectAction", &PlayRoleEffectAction)
        .Function("PlayRoleEffect", &PlayRoleEffect)
        .Function("PlayCaneramShake", &PlayCaneramShake)
        .Function("StoryIsRuning", &StoryManager::IsTelling)
        .Function("ShowGameCamera", &CamerasManager::ShowGameCamera)
        .Function("RessetCameraReslution", [] { base::Deref(UICamera::Current()).ResetReslution(); })
        .Function("SetCameraReslution", &SetCameraReslution)
        .Function("SetFrameRate", [](int frameRate) { SystemSetting::Instance().SetFrameRate(frameRate); })
        .Function("SetPlayerPosition", &SetPlayerPosition)
        .Function("GetPlayerBuffInfo", &GetPlayerBuffInfo)
        .Function("ShowHitNum", &ShowHitNum)
        .Function("OnGameEvent", &OnGameEvent)
        .Function("Send", [](const std::string& msg) { Man::Event().Send(msg); })
        .Function("IsAndroid", [] { return true; })
        .Function("IsPlayerEquipSlotHorse", [](int box_idx) { return box_idx >= 20 && box_idx <= 30; })
        .Function("LONG_TO_UINT", &LowBits<std::uint32_t>)
        .Function("LONG_TO_INT", &LowBits<std::int32_t>)
        .Function("LONG_TO_USHORT", &LowBits<std::uint16_t>)
        .Function("LONG_TO_SHORT", &LowBits<std::int16_t>)
        .Function("LONG_TO_BYTE", &LowBits<std::uint8_t>)
        .Function("LONG_TO_ULONG", &LowBits<std::uint64_t>)
        .Function("SetAllAIActive", [](bool /*active*/) {});
}

} // namespace LuaInterfaces
