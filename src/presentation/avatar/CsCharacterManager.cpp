/*
 * Keeps characters under their unique ids, gives them avatars from the current scene and drives
 * their beats. SetScene has to come before CreateChar, which binds a new avatar through PreCreate.
 * The map answers lookups while the id list sets the order of the walk, so adding and removing
 * must change both. HeartBeat moves the characters, ticks their avatars and ends by sorting the
 * head panels.
 */
#include "presentation/avatar/CsCharacterManager.h"

#include "engine/core/Time.h"
#include "logic/support/Debug.h"
#include "presentation/scene/CsScene.h"
#include "ui/hud/RoleHeadPanel.h"

namespace Engine::Characters {

void CsCharacterManager::SetScene(Scene::CsScene* scene) { m_Scene = scene; }

CsCharacter* CsCharacterManager::CreateChar(std::uint32_t unique_id, int model_id, CsCharacter* new_char,
                                            bool is_add_list, bool is_create_ui_head, engine::Node* parent,
                                            int startMask, int priority) {
    if (!m_Scene) {
        ClientLogic::Debug::LogError("场景对象不存在==null");
        return nullptr;
    }
    if (!new_char) return nullptr;
    CsAvatar* avatar = m_Scene->CreateAvatar(unique_id, model_id, parent, startMask, priority);
    avatar->SetCreateHeadPanel(is_create_ui_head);
    new_char->PreCreate(unique_id, model_id, avatar);
    // A character that isn't listed has its body, but FindCharacter doesn't know it and HeartBeat
    // passes it by.
    if (is_add_list) AddCharacter(unique_id, new_char);
    return new_char;
}

void CsCharacterManager::AddCharacter(std::uint32_t unique_id, CsCharacter* new_char) {
    m_CharacterList.Set(unique_id, new_char);
    m_CharacterIDList.push_back(unique_id);
}

bool CsCharacterManager::DestroyChar(std::uint32_t unique_id) {
    if (!m_CharacterList.Remove(unique_id)) return false;
    // AddCharacter fills map and list together, so an id just removed from the map is found here;
    // erasing at end() would be undefined.
    m_CharacterIDList.erase(std::ranges::find(m_CharacterIDList, unique_id));
    return true;
}

void CsCharacterManager::DestroyAllChar() {
    m_CharacterList.clear();
    m_CharacterIDList.clear();
}

CsCharacter* CsCharacterManager::FindCharacter(std::uint32_t unique_id) const {
    const auto* found = m_CharacterList.Find(unique_id);
    return found ? found->Get() : nullptr;
}

void CsCharacterManager::ChangeAvater(std::uint32_t unique_id, int model_id) {
    CsCharacter* character = FindCharacter(unique_id);
    // A character whose model is 0 keeps its looks, and the same model isn't loaded again.
    if (m_Scene && character && character->GetModelID() != 0 && character->GetModelID() != model_id)
        character->ChangeAvatar(model_id);
}

void CsCharacterManager::HeartBeat(std::uint32_t tick, const CsCharacter* main_player) {
    if (!main_player) return;
    const std::uint32_t mainID = main_player->GetUniqueID();
    bool hasBeaten = false;
    for (std::size_t i = m_CharacterIDList.size(); i-- > 0;) {
        // Characters come and go meanwhile.
        const base::Ref character = i < m_CharacterIDList.size() ? FindCharacter(m_CharacterIDList[i]) : nullptr;
        if (!character) continue;
        base::Guard("character", [&] {
            character->HeartBeat_Move_Character(tick);
            // The move may have destroyed the character, which empties the reference.
            if (!character) return;
            const CsAvatar* avatar = character->BoundAvatar();
            // Once one has its beat, the rest of the walk follows. With three ordinary characters
            // and heart_beat_count 0, index 2 matches and all beat; with 1, index 2 is left out,
            // index 1 matches and index 0 follows.
            hasBeaten = hasBeaten || character->IsMainPlayer() || (avatar && avatar->GetTopMasterID() == mainID) ||
                        i % heart_beat_count_max == heart_beat_count;
            if (hasBeaten) character->HeartBeat(tick);
        });
    }
    SortCharacterHeadPanel();
    heart_beat_count = (heart_beat_count + 1) % heart_beat_count_max;
}

void CsCharacterManager::SortCharacterHeadPanel() {
    constexpr int RestEvery = 5;
    if (engine::Time::FrameCount() % RestEvery == 0) return;
    for (const auto& [id, character] : m_CharacterList)
        if (const CsAvatar* avatar = character ? character->BoundAvatar() : nullptr; avatar && avatar->HeadPanel())
            AddToSortedList(avatar->HeadPanel());
    auto& list = m_SortedCharacterDistanceList;
    int place = 0; // from the farthest on: each pushes down what lay there
    // With distances 2, 5 and 9, the panel at 9 gets index 1, that at 5 gets 2 and that at 2 gets
    // 3.
    for (auto panel = list.rbegin(); panel != list.rend(); ++panel) (*panel)->GetNode()->SetSiblingIndex(++place);
    // The list holds plain pointers for this one pass; kept longer, they would be added again and
    // could outlive their panels.
    list.clear();
}

void CsCharacterManager::AddToSortedList(RoleHeadPanel* panel) {
    auto& list = m_SortedCharacterDistanceList;
    // Inserting at the upper bound keeps the list ascending, and equal distances stay in the order
    // they came.
    list.insert(std::ranges::upper_bound(list, panel->NomalDis(), {}, &RoleHeadPanel::NomalDis), panel);
}

base::Color CsCharacterManager::GetItemColor(std::uint8_t quality) const {
    const auto found = m_ItemColorList.find(quality);
    return found == m_ItemColorList.end() ? base::Color{0, 0, 0, 0} : found->second;
}

} // namespace Engine::Characters
