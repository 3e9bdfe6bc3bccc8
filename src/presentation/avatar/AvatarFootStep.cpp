/*
 * Turns the ground event of the animation into an effect, a sound and a camera shake at the place
 * of the step. The row's "FootStep" id selects the table of grounds, and the tag of the node that
 * was touched selects the entry in it.
 */
#include "presentation/avatar/AvatarFootStep.h"

#include "common/framework/Man.h"
#include "logic/config/LogicClientConfig.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "presentation/avatar/CsAvatar.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"

using ClientLogic::DBCKeyValue;

namespace Engine {

namespace {
/// 0 for a tag that names no kind of ground.
int GroundNameToType(std::string_view tag) {
    static constexpr std::string_view Kinds[] = {"EARTH", "WATER", "WOOD", "ROCK", "SAND", "SNOW"};
    // The kind is the position in the list plus one, so WATER gives 2 and SNOW gives 6; a new kind
    // has to go at the end to keep the numbers of the others.
    const auto found = std::ranges::find(Kinds, tag);
    return found == std::end(Kinds) ? 0 : static_cast<int>(found - Kinds) + 1;
}
} // namespace

void AvatarFootStep::OnLifeStart() { Avatar().EventCenter().Register(AVATAR_EVENT_TYPE::ANIMATION_TOUCH_GROUND, this); }

void AvatarFootStep::OnSetLoacalRow(const ClientLogic::RowPtr& row) {
    const int id = row->GetInt("FootStep", 0);
    const auto steps = id > 0 ? ClientLogic::Config().GetRow("FootStep", id) : nullptr;
    // Without an id or a matching row the list becomes empty, which also drops the steps of the
    // previous model and makes OnEvent do nothing.
    m_GroundEffectConfig = steps ? steps->GetDBCList("Effect") : ClientLogic::DBCList();
}

void AvatarFootStep::OnEvent(const base::ObjectRef& /*sender*/, Com::Event::EventParam& param) {
    const auto* ground = param.ObjectParam.As<engine::Node>();
    if (!IsRenderEnable() || m_GroundEffectConfig.empty() || !ground) return;
    const int kind = GroundNameToType(ground->Tag());
    const DBCKeyValue* entry = std::ranges::find(m_GroundEffectConfig, kind, &DBCKeyValue::KeyInt);
    // Relies on the check above that the list is not empty. The numbers used below are effect,
    // sound and shake, in this order.
    if (kind == 0 || entry == m_GroundEffectConfig.end()) entry = m_GroundEffectConfig.begin();
    if (entry->IntArray.size() < 3) return;

    const base::Vec3 pos = param.Vector3Param;
    base::Deref(Man::Effect()).CreatEffect(entry->IntArray[0], pos, base::Quat::Identity);
    base::Deref(Man::Media()).PlaySimpleSound(SOUND_TYPE::FX, pos, entry->IntArray[1], 1);
    if (const auto* rig = CamerasManager::Current()) rig->Shake().StartShake(entry->IntArray[2], pos);
}

} // namespace Engine
