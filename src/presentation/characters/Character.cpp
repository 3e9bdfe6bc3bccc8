#include "presentation/characters/Character.h"

#include "common/nodes/VexaLayerExpand.h"
#include "logic/modules/player/MoveLogic.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"
#include "presentation/stages/StageManager.h"

namespace Client {

using ClientLogic::LogicClient;

Character::Character(CCHAR_TYPE type) : m_CharType(type) {
    m_LogicBox.RegisterLogic(LOGIC_CHARACTER_MOVE, this, std::make_unique<CharacterMoveLogic>());
}

void Character::SetVisible(bool is_visible) {
    if (is_visible == m_Visible) return;
    m_Visible = is_visible;
    if (auto* avatar = GetAvatar()) avatar->ActiveRender(is_visible);
}

base::Ref<ClientLogic::ClientObj> Character::GetLogicObj() const {
    return LogicClient::GetSingleton().GetObjBox().GetClientObj(GetUniqueID());
}
base::Ref<ClientLogic::ClientLogicObj> Character::GetClientLogicObj() const {
    return LogicClient::GetSingleton().GetObjBox().GetClientLogicObj(GetUniqueID());
}

void Character::UpdateMoveSpeed() {
    const auto object = GetClientLogicObj();
    SetMoveSpeed(object ? static_cast<float>(object->GetMoveSpeed()) * 0.01f : 8.0f);
}

ClientLogic::ClientMainPlayer& CharacterMainPlayer::GetLogicMainPlayer() const {
    return LogicClient::GetSingleton().GetMainPlayer();
}

bool CharacterMainPlayer::ContainsAreaMask(int value) const {
    return Utility::VexaLayerExpand::ContainsLayer(m_AreaMask, value);
}

void CharacterMainPlayer::SendMoveEnd() const {
    if (!StageManager::Instance().GetStageWorld()) return;
    const base::Vec3 place = GetPosition(true);
    if (auto* move = LogicClient::GetSingleton().GetLogicBox().GetLogic<ClientLogic::Logic::MoveLogic>())
        move->MoveEnd_Request(place.x, place.z);
}

void CharacterMoveLogic::MoveEnd() {
    if (const auto* player = dynamic_cast<CharacterMainPlayer*>(m_Owner); player && !player->IsArrived())
        player->SendMoveEnd();
    m_Owner->SetArrived(true);
}

} // namespace Client
