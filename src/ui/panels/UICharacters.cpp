/*
 * Makes player characters for display among the panels, keeps them by id, and ticks and ends them.
 * Both makers take much the same path: a new id, Make for the character, Pose for its place, turn
 * and size unless the caller does without, then the clothes, and last Keep, which enters it in
 * uiCharacters and tells the handler. From then on the owner has to pass on the heartbeat and to
 * delete the character by its id. An id is returned even when no character could be made, so
 * FindUIRole is the test of success.
 */
#include "ui/panels/UICharacters.h"

#include "logic/protocol/player/OtherPlayerMessages.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/objects/ComScale.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/panels/UIModel.h"
#include "world/actions/ActionController.h"
#include "world/roles/RoleManager.h"

using namespace Client;

namespace {

std::uint32_t NewID() { return ClientLogic::ObjMgr::GetInstance().NewObjID(); }

// Null when the manager makes nothing, or something other than a CharacterPlayer. Both makers then
// leave without touching uiCharacters.
CharacterPlayer* Make(std::uint32_t id, int model_id, engine::Node* parent) {
    auto* character = dynamic_cast<CharacterPlayer*>(
        CharacterManager::Instance().DoCreateChar(id, model_id, CCHAR_PLAYER, false, false, parent));
    if (!character) return nullptr;
    character->IsUIModel = true;
    base::Deref(character->GetAvatar()).SetRenderLayer(UIModel::Layer);
    return character;
}

void Pose(Engine::Scene::CsObject::CsAvatar& body, int model_id, const engine::Node* parent) {
    const ClientLogic::RowPtr row = Config().GetRow("CharacterModel", model_id);
    body.SetLocalPosition(UIModel::Position(row));
    body.SetLocalEulerAngles(UIModel::FacingThePlayer);
    body.Tick(0);
    body.Scale().SetDefaultScale(UIModel::Scale(row, parent));
}

void Destroy(const base::Ref<CharacterPlayer>& character) {
    if (!character) return;
    if (auto* body = character->GetAvatar()) body->SetRenderOrder(0); // it will serve the world next
    CharacterManager::Instance().DoDestroyChar(character.Get(), false);
}

} // namespace

std::uint32_t UICharacters::LinkUIRole(int model_id, std::uint32_t copy_unique_id, engine::Node* parent,
                                       const OnMade& func, int jobType, bool useDefault) {
    const std::uint32_t id = NewID();
    CharacterPlayer* character = Make(id, model_id, parent);
    if (!character) return id;
    auto& body = *character->GetAvatar();
    // Without a main character the given profession decides on the animations. With one, only a
    // model equal to the player's own initial model gets the player's controller and branch; for
    // other models none is loaded here.
    if (const ClientLogic::ClientMainPlayer& player = LogicPlayer(); !MainCharacter()) {
        if (jobType >= 0) LoadController(*character, static_cast<std::uint8_t>(jobType));
    } else if (player.GetInitModelID() == model_id) {
        LoadController(*character, player.GetRole());
        body.SwitchBevStyle(player.GetBranch() == INVALID_ID ? 0 : player.GetBranch());
    }
    body.SetLocalPosition({});
    if (useDefault) Pose(body, model_id, parent);
    if (copy_unique_id != NoID) character->UpdateModelList(copy_unique_id, true);
    return Keep(*character, func);
}

std::uint32_t UICharacters::CreateUIRoleByOtherInfo(engine::Node* parent, const OnMade& func) {
    if (!IsServerMap()) return NoID;
    const std::uint32_t id = NewID();
    const ClientLogic::PDOtherPlayerInfoResult& info = CharacterManager::Instance().GetOtherPlayerInfo();
    const ClientLogic::RowPtr role = Config().GetClientRoleTemplateConf(info.RoleID, info.Sex);
    const int model_id = role ? role->GetInt("ModelID", -1) : -1;
    // A missing role row gives model -1, for which nothing is made.
    CharacterPlayer* character = model_id != -1 ? Make(id, model_id, nullptr) : nullptr;
    if (!character) return id;
    if (parent) character->GetAvatar()->SetTransParent(parent);
    Pose(*character->GetAvatar(), model_id, parent);
    character->UpdateModelList(id, info, true);
    return Keep(*character, func);
}

std::uint32_t UICharacters::Keep(CharacterPlayer& character, const OnMade& func) {
    const std::uint32_t id = character.GetUniqueID();
    auto& body = *character.GetAvatar();
    body.Animation().SetUseCrossFade(false);
    character.SetIdleAnimation();
    body.ActionPlayer().AddLocalMask(Com::GameAction::POV);
    // Entered before the handler runs, so that the handler can already find the character by its
    // id, or delete it. That is why the id is read at the top and the character isn't touched
    // after the call.
    uiCharacters.Set(id, &character);
    if (func) func(id);
    return id;
}

void UICharacters::LoadController(Character& character, std::uint8_t jopType) {
    const int controller = RoleManager::GetPlayerControlerID(jopType, StageManager::Instance().GetMapID());
    base::Deref(character.GetAvatar()).Animation().StartLoadController(controller);
}

CharacterPlayer* UICharacters::FindUIRole(std::uint32_t unique_id) const {
    const auto* character = uiCharacters.Find(unique_id);
    return character ? character->Get() : nullptr;
}

void UICharacters::DelUIRole(std::uint32_t unique_id) {
    const base::Ref character = FindUIRole(unique_id);
    // Out of the map first, so that nothing run by the destruction still finds it. An unknown id
    // leaves the reference null, which Destroy ignores.
    uiCharacters.Remove(unique_id);
    Destroy(character);
}

void UICharacters::DelUIAllRole() {
    // The map is emptied before the first one is destroyed, so a deletion on the way can't upset
    // this loop.
    for (const auto& [id, character] : std::exchange(uiCharacters, {})) Destroy(character);
}

void UICharacters::HeartBeat(std::uint32_t tick) {
    for (const auto& [id, character] : base::OrderedMap(uiCharacters)) // an action may end one of them
        if (character) character->HeartBeat(tick);
}
