#include "ui/panels/UICharacters.h"

#include "logic/support/EventBox.h"
#include "presentation/characters/CharacterManager.h"

using Client::Character;
using Client::CharacterManager;

std::uint32_t UICharacters::LinkUIRole(int model_id, engine::Node* parent) {
    constexpr int UiLayer = 5;
    const std::uint32_t id = ClientLogic::ObjMgr::GetInstance().NewObjID();
    Character* character =
        CharacterManager::Instance().DoCreateChar(id, model_id, Client::CCHAR_PLAYER, false, false, parent);
    if (!character) return id;
    auto& body = base::Deref(character->GetAvatar());
    body.SetRenderLayer(UiLayer);
    body.SetLocalPosition({});
    body.SetLocalEulerAngles({0, 180, 0}); // towards the player
    uiCharacters.Set(id, character);
    return id;
}

Character* UICharacters::FindUIRole(std::uint32_t unique_id) const {
    const auto* character = uiCharacters.Find(unique_id);
    return character ? character->Get() : nullptr;
}

void UICharacters::DelUIRole(std::uint32_t unique_id) {
    CharacterManager::Instance().DoDestroyChar(FindUIRole(unique_id), false);
    uiCharacters.Remove(unique_id);
}

void UICharacters::DelUIAllRole() {
    for (const auto& [id, character] : std::exchange(uiCharacters, {}))
        CharacterManager::Instance().DoDestroyChar(character.Get(), false);
}
