#include "presentation/avatar/CsCharacterManager.h"

#include "base/Log.h"
#include "logic/support/Debug.h"
#include "presentation/scene/CsScene.h"

using ClientLogic::Debug;

namespace Engine::Characters {

CsCharacter* CsCharacterManager::CreateChar(std::uint32_t unique_id, int model_id, CsCharacter* new_char,
                                            bool is_add_list, bool is_create_ui_head, engine::Node* parent,
                                            int startMask, int priority) {
    if (!m_Scene) {
        Debug::LogError("场景对象不存在==null");
        return nullptr;
    }
    if (!new_char) return nullptr;
    CsAvatar* avatar = m_Scene->CreateAvatar(unique_id, model_id, parent, startMask, priority);
    avatar->SetCreateHeadPanel(is_create_ui_head);
    new_char->PreCreate(unique_id, model_id, avatar);
    if (is_add_list) AddCharacter(unique_id, new_char);
    return new_char;
}

CsCharacter* CsCharacterManager::FindCharacter(std::uint32_t unique_id) const {
    const auto* found = m_CharacterList.Find(unique_id);
    return found ? found->Get() : nullptr;
}

std::vector<std::uint32_t> CsCharacterManager::GetCharacterIDList() const {
    std::vector<std::uint32_t> ids;
    for (const auto& [id, character] : m_CharacterList) ids.push_back(id);
    return ids;
}

void CsCharacterManager::ChangeAvater(std::uint32_t unique_id, int model_id) {
    CsCharacter* character = FindCharacter(unique_id);
    if (m_Scene && character && character->GetModelID() != 0 && character->GetModelID() != model_id)
        character->ChangeAvatar(model_id);
}

void CsCharacterManager::HeartBeat(std::uint32_t tick, const CsCharacter* main_player) {
    if (!main_player) return;
    constexpr std::size_t Turns = 2;
    beating_ = GetCharacterIDList(); // characters come and go meanwhile
    bool hasBeaten = false;
    for (std::size_t i = beating_.size(); i-- > 0;) {
        CsCharacter* character = FindCharacter(beating_[i]);
        if (!character) continue;
        base::Guard("character", [&] {
            character->HeartBeat_Move_Character(tick);
            const CsAvatar* avatar = character->GetAvatar();
            const bool isMine = avatar && avatar->GetTopMasterID() == main_player->GetUniqueID();
            hasBeaten = hasBeaten || character->IsMainPlayer() || isMine || i % Turns == heart_beat_count;
            if (hasBeaten) character->HeartBeat(tick);
        });
    }
    heart_beat_count = (heart_beat_count + 1) % Turns;
}

base::Color CsCharacterManager::GetItemColor(std::uint8_t quality) const {
    const auto found = m_ItemColorList.find(quality);
    return found == m_ItemColorList.end() ? base::Color{0, 0, 0, 0} : found->second;
}

} // namespace Engine::Characters
