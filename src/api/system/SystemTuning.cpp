// Limits, colours and titles that the scripts give to the presentation.
#include "api/system/SystemGroups.h"
#include "common/framework/Man.h"
#include "logic/modules/player/BaseLogic.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/objects/LodManager.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "script/binding/Module.h"
#include "world/battle/ClientDamageManager.h"

namespace LuaInterfaces {

namespace {

// The return type is auto& because plain auto would copy the manager, and the limits would then be
// set on the copy. Bodies and Characters lead to two different managers, so a function has to pick
// the one that owns its value.
auto& Bodies() { return Engine::Characters::CsCharacterManager::Instance(); }
auto& Characters() { return Client::CharacterManager::Instance(); }
auto& Damage() { return ClientDamageManager::Instance(); }

// Nothing is stored here. The percentage leaves as a request under LowHealthKey, while scripts
// read it back through Client::GetAutoCurPercent.
void SetAutoCurPercent(int curPercent) {
    ClientLogic::LogicModule<ClientLogic::BaseLogic>().ClientDataUserGuide_Request(
        ClientLogic::DPlayerSetting::LowHealthKey, curPercent, 0);
}

// Scripts give channels from 0 to 255 and the manager gets them from 0 to 1. The fraction is cut
// before the division, so 127.9 becomes 127 / 255, about 0.498, and 255 becomes 1. Nothing is
// clamped: 510 would arrive as 2.
template<auto Set>
void SetDamageColor(float r, float g, float b) {
    (Damage().*Set)(std::trunc(r) / 255, std::trunc(g) / 255, std::trunc(b) / 255);
}

void OpenCameraDOF(float dix, float near, float far) {
    // Without a current camera the call has no effect, and it is not kept for a camera that comes
    // later.
    if (auto* camera = CamerasManager::Current()) camera->DOF().StartEffectImmediately(dix, near, far);
}

void CloseCameraDOF() {
    if (auto* camera = CamerasManager::Current()) camera->DOF().StopEffect(0);
}

} // namespace

void RegisterSystemTuning(script::Module& facade) {
// DAMAGE_COLORS applies this to each entry of its list. An entry Foo becomes the script function
// "SetFoo", bound to ClientDamageManager::SetFoo, so a new entry needs a setter of that name. The
// second argument is not used here, and the semicolon inside the macro makes each entry a
// statement of its own.
#define DAMAGE_COLOR(Name, first) facade.Function("Set" #Name, &SetDamageColor<&ClientDamageManager::Set##Name>);
    DAMAGE_COLORS(DAMAGE_COLOR)
#undef DAMAGE_COLOR
    facade.Function("SetDamageCritNumTitle", [](const std::string& title) { Damage().CritTitle = title; })
        .Function("SetHealNumTitle", [](const std::string& title) { Damage().HealTitle = title; })
        .Function("SetAutoCurPercent", &SetAutoCurPercent)
        .Function("GetAutoCurPercent", &Client::GetAutoCurPercent)
        .Function("SetitemQualityColor",
                  [](std::uint8_t quality, base::Color co) { Bodies().SetItemColor(quality, co); })
        .Function("SetCharacterCreateShowTime", [](int time) { Bodies().SetModelShowTime(time); })
        .Function("SetCharacterLimitModelNum", [](int num) { Bodies().SetLimitModelNum(num); })
        .Function("SetXRayMaterialResID", [](int resID) { Characters().SetXRatMaterialID(resID); })
        .Function("SetHeadFatiguePanelID",
                  [](int map_id, int res_id, int max_times, int custom_type) {
                      Characters().SetHeadFatiguePanelID(map_id, res_id, max_times, custom_type);
                  })
        .Function("SetSkillPosList2", [](ClientLogic::SKILL_POS pos, int index,
                                         int znum) { Characters().SetSkillPosList2(pos, index, znum); })
        .Function("SetEffetManagerNum",
                  [](int num) { base::Deref(Man::Effect(), "effect manager").SetLimitEffectNum(num); })
        .Function("SetSoundManagerNum", [](int num) { base::Deref(Man::Media(), "media manager").SetMaxSoundNum(num); })
        .Function("SetLod", [](float value) { Engine::LodManager::Instance().SettingLod(value); })
        .Function("SetGlobalLod", [](float value) { Engine::LodManager::Instance().SetGlobalLod(value); })
        .Function("OpenCameraDOF", &OpenCameraDOF)
        .Function("CloseCameraDOF", &CloseCameraDOF);
}

} // namespace LuaInterfaces
