#include "presentation/characters/CharacterManager.h"

#include "common/framework/Man.h"
#include "logic/objects/ClientObj.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "world/scene/ScenesManager.h"

namespace Client {

using Engine::Characters::CsCharacterManager;

CharacterManager::~CharacterManager() = default;

void CharacterManager::SetScene(Scene* scn) { CsCharacterManager::Instance().SetScene(scn); }

Character* CharacterManager::CreateChar(std::uint32_t unique_id, int model_id, CCHAR_TYPE cchar_type) {
    DestroyChar(unique_id, false);
    Character* character = DoCreateChar(unique_id, model_id, cchar_type, true, true);
    if (!character) return nullptr;
    if (!m_AllCharacterVisible && !character->IsForbidStoryHide()) character->SetVisible(false);
    if (const auto object = character->GetLogicObj())
        if (auto* avatar = character->GetAvatar()) avatar->SetName(object->GetName());
    return character;
}

Character* CharacterManager::DoCreateChar(std::uint32_t unique_id, int model_id, CCHAR_TYPE cchar_type,
                                          bool is_add_list, bool is_create_ui, engine::Node* parent) {
    if (cchar_type <= CCHAR_TYPE_NONE || cchar_type >= CCHAR_TYPE_NUM) return nullptr;
    const bool isMainPlayer = cchar_type == CCHAR_MAIN_PLAYER;
    std::unique_ptr<Character> made =
        isMainPlayer ? std::make_unique<CharacterMainPlayer>() : std::make_unique<Character>(cchar_type);
    Character* character = made.get();
    if (!CsCharacterManager::Instance().CreateChar(unique_id, model_id, character, is_add_list, is_create_ui, parent))
        return nullptr;
    characters_.Set(character, std::move(made));
    if (isMainPlayer && is_add_list) {
        m_MainPlayer = static_cast<CharacterMainPlayer*>(character);
        character->GetAvatar()->SetIsMainPlayerObj(true);
        character->GetAvatar()->SetTag("MAIN_PLAYER");
        EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::CREAT_MAIN_PLAYER);
    }
    character->Create();
    return character;
}

void CharacterManager::DestroyChar(std::uint32_t unique_id, bool enable_fade_out) {
    DoDestroyChar(FindChar(unique_id), enable_fade_out);
}

void CharacterManager::DoDestroyChar(Character* del_char, bool /*enable_fade_out*/) {
    auto* owned = characters_.Find(del_char);
    if (!owned) return;
    if (FindChar(del_char->GetUniqueID()) == del_char)
        CsCharacterManager::Instance().DestroyChar(del_char->GetUniqueID());
    del_char->CleanUp();
    const bool wasMainPlayer = del_char->IsMainPlayer();
    base::Retire(owned->release());
    characters_.Remove(del_char);
    if (wasMainPlayer) EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::DELETE_MAIN_PLAYER);
}

void CharacterManager::DestroyAllChars() {
    const ScenesManager* scenes = Man::Scene();
    const Character* staying = scenes && scenes->IsEnterLineScene ? m_MainPlayer.Get() : nullptr;
    CsCharacterManager& registry = CsCharacterManager::Instance();
    const std::vector<std::uint32_t> ids = registry.GetCharacterIDList();
    for (auto id = ids.rbegin(); id != ids.rend(); ++id)
        if (Character* character = FindChar(*id); character != staying) DoDestroyChar(character, false);
    if (!staying) DoDestroyChar(m_MainPlayer.Get(), false); // after a change of line it may have lost its place above
    registry.DestroyAllChar();
}

void CharacterManager::HeartBeat(std::uint32_t tick) {
    if (StageManager::Instance().IsServerMap()) CsCharacterManager::Instance().HeartBeat(tick, m_MainPlayer.Get());
}

Character* CharacterManager::FindChar(std::uint32_t unique_id) const {
    return dynamic_cast<Character*>(CsCharacterManager::Instance().FindCharacter(unique_id));
}

void CharacterManager::StopMainPlayer() const {
    if (!m_MainPlayer) return;
    if (auto* move = m_MainPlayer->GetLogic<CharacterMoveLogic>(LOGIC_CHARACTER_MOVE)) move->MoveEnd();
}

void CharacterManager::SetAllCharacterVisible(bool is_visible) {
    m_AllCharacterVisible = is_visible;
    for (const auto& [id, character] : CsCharacterManager::Instance().GetCharacterList())
        if (auto* shown = dynamic_cast<Character*>(character.Get()); shown && !shown->IsForbidStoryHide())
            shown->SetVisible(is_visible);
}

} // namespace Client
