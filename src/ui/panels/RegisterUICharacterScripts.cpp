// The characters in panels, as scripts make, dress and pose them through the panel manager.
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/avatar/AvatarSoul.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/objects/ComScale.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/Register.h"
#include "ui/ScriptValues.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICharacters.h"
#include "ui/panels/UIModel.h"
#include "world/roles/Role.h"

namespace {

using namespace Client;
using namespace ClientLogic;
using Body = Engine::Scene::CsObject::CsAvatar;
using ID = std::uint32_t;
using OnMade = UICharacters::OnMade;
// Passed as the character to copy when a script names none.
constexpr ID NoID = UICharacters::NoID;

// Says where an operation may run: on whichever map, or only while IsServerMap holds.
enum Maps { AnyMap, ServerMaps };

/// What is done to a character, as an operation that names it by its id.
template<Maps Where, auto Change>
struct Of;
// Takes the argument types after the character and the body from Change itself, so the script's
// signature follows from the operation. SetUIRoleScale, for instance, takes (CharacterPlayer&,
// Body&, float), which makes Call (PanelManager&, ID, float), and a script passes just the id and
// the scale. An operation must return void and begin with those two references to match.
template<Maps Where, class... A, void (*Change)(CharacterPlayer&, Body&, A...)>
struct Of<Where, Change> {
    // An unknown id, or a ServerMaps operation away from a server map, ends without doing anything
    // and without telling the script. The avatar is fetched only after both checks, because the
    // character pointer may be null until then. For AnyMap the map is not asked about at all.
    static void Call(PanelManager& panels, ID unique_id, A... args) {
        CharacterPlayer* character = panels.Characters().FindUIRole(unique_id);
        if (character && (Where == AnyMap || IsServerMap()))
            Change(*character, base::Deref(character->GetAvatar()), args...);
    }
};

// Hands the character its own id and asks for all parts of the model to be updated. fashion_info
// is forwarded as it came, and the argument after it is left null.
void UpdateModelList(CharacterPlayer& character, Body&, int branch, std::uint8_t jopType,
                     const EquipModelList& model_list, const ClientFashionInfoList* fashion_info) {
    character.DoUpdateModelList(character.GetUniqueID(), branch, jopType, model_list, fashion_info, nullptr,
                                MODEL_UPDATE_MASK::ALL);
}
void UpdateFashionModelByItemID(CharacterPlayer& character, Body&, ID item_id) {
    character.UpdateFashionModelByItemID(item_id);
}
// Scripts pass only the item, so its slot has to be looked up in the Equip table first. An item
// without a row is still passed on, with slot 255.
void UpdateItemModelByItemID(CharacterPlayer& character, Body& body, ID item_id, int branch) {
    const RowPtr item = Config().GetRow("Equip", static_cast<int>(item_id));
    character.UpdateItemModelByItemID(item ? item->GetByte("EquipSlot", 255) : 255, item_id);
    // The style follows the branch even when the item had no row, since this step does not depend
    // on the lookup.
    body.SwitchBevStyle(branch);
}
void RemoveFashionEffect(CharacterPlayer& character, Body&) { character.DoRemoveFashionEffect(); }

// Fills in only the id and the effect index; the other fields keep what a new ClientFashionInfo
// starts with.
ClientFashionInfo Fashion(int fashion_id, std::uint8_t effect_idx) {
    ClientFashionInfo fashion;
    fashion.FashionID = fashion_id;
    fashion.UseEffectIndex = effect_idx;
    return fashion;
}
// The character is given the address of a local, which is valid only until this function returns.
// The callee must copy whatever it wants to keep.
void UpdateBodyEffect(CharacterPlayer& character, Body&, int fashion_id, std::uint8_t effect_idx) {
    const ClientFashionInfo fashion = Fashion(fashion_id, effect_idx);
    character.DoUpdateFashionBodyEffect(&fashion);
}
// The same short-lived record as in UpdateBodyEffect, with the branch passed separately.
void UpdateWeaponEffect(CharacterPlayer& character, Body&, int branch, int fashion_id, std::uint8_t effect_idx) {
    const ClientFashionInfo fashion = Fashion(fashion_id, effect_idx);
    character.UpdateFashionWeaponEffect(branch, &fashion);
}

void ActiveSoule(CharacterPlayer&, Body& body, bool active) { body.Soul().ActiveRender(active); }
void ActiveWing(CharacterPlayer&, Body& body, bool active) { body.Wing().ActiveRender(active); }

// The action number 0 does not name an action but asks for the DAIJI type. So 12 leads to
// PlayAction(SHOW, 12, 0), and 0 leads to PlayActionByType(DAIJI, 0).
void PlayUIAvatarAction(CharacterPlayer&, Body& body, int actionID) {
    // Set before either branch, so that cross-fading is already on when the new action starts.
    body.Animation().SetUseCrossFade(true);
    if (actionID != 0)
        body.Behavior().PlayAction(Engine::ACTION_TYPE::SHOW, actionID, 0);
    else
        body.PlayActionByType(Engine::ACTION_TYPE::DAIJI, 0);
}

void SetUIRoleParent(CharacterPlayer&, Body& body, AnyNode node) { body.SetTransParent(node); }
void SetUIRoleLocalPos(CharacterPlayer&, Body& body, float x, float y, float z) { body.SetLocalPosition({x, y, z}); }
void SetUIRoleLocalRot(CharacterPlayer&, Body& body, float x, float y, float z) { body.SetLocalEulerAngles({x, y, z}); }
// The script's scale is relative: it is multiplied by 1.5 and by the panel manager's scale factor.
// With a factor of 0.8, a scale of 2 becomes 2 * 1.5 * 0.8 = 2.4.
void SetUIRoleScale(CharacterPlayer&, Body& body, float scale) {
    body.Scale().SetDefaultScale(scale * 1.5f * PanelManager::GetScaleFactor());
}
void SetRenderOrder(CharacterPlayer&, Body& body, int order) { body.SetRenderOrder(order); }

// The shorter script forms come through here and fill their gaps with NoID, an empty node or an
// empty callback. It returns the id by which the later operations find the character.
ID Link(PanelManager& panels, int model_id, ID copy, AnyNode parent, const OnMade& func) {
    return panels.Characters().LinkUIRole(model_id, copy, parent, func);
}

} // namespace

// Adds the character calls to the panel manager's script class, then binds the head plate. The id
// that a creating call returns is the first argument of the calls that go through Of.
void RegisterUICharacterScripts(script::State& state) {
    using P = PanelManager;
    // CreateUIRole(7, func) becomes Link(p, 7, NoID, {}, func), so such a character starts without
    // a parent and can be given one by SetUIRoleParent. The Maps argument in the entries below
    // decides whether a call takes effect away from server maps: SetRenderOrder does,
    // SetUIRoleParent does not.
    state.GetClass<P>()
        .Function(
            "CreateUIRole", [](P& p, int model_id, const OnMade& func) { return Link(p, model_id, NoID, {}, func); },
            [](P& p, int model_id, ID copy, const OnMade& func) { return Link(p, model_id, copy, {}, func); })
        // Only the full form heeds the profession.
        .Function(
            "LinkUIRole", [](P& p, int model_id, AnyNode parent) { return Link(p, model_id, NoID, parent, {}); },
            [](P& p, int model_id, AnyNode parent, int /*jobType*/) { return Link(p, model_id, NoID, parent, {}); },
            [](P& p, int model_id, ID copy, AnyNode parent) { return Link(p, model_id, copy, parent, {}); },
            [](P& p, int model_id, AnyNode parent, const OnMade& func) {
                // The fourth argument tells this form from the one above: a Lua function here, a
                // node there.
                return Link(p, model_id, NoID, parent, func);
            },
            &Link,
            [](P& p, int model_id, ID copy, AnyNode parent, const OnMade& func, int /*jobType*/) {
                // Does the same as the form without the number, which is accepted so that calls
                // passing it still find a match.
                return Link(p, model_id, copy, parent, func);
            },
            [](P& p, int model_id, ID copy, AnyNode parent, const OnMade& func, int jobType, bool useDefault) {
                // Goes past Link, which has no room for jobType and useDefault.
                return p.Characters().LinkUIRole(model_id, copy, parent, func, jobType, useDefault);
            })
        .Function("CreateUIRoleByOtherInfo",
                  [](P& p, AnyNode parent, const OnMade& func) {
                      return p.Characters().CreateUIRoleByOtherInfo(parent, func);
                  })
        .Function("UpdateModelList", &Of<ServerMaps, &UpdateModelList>::Call)
        .Function("UpdateFashionModelByItemID", &Of<ServerMaps, &UpdateFashionModelByItemID>::Call)
        .Function("UpdateItemModelByItemID", &Of<AnyMap, &UpdateItemModelByItemID>::Call)
        .Function("RemoveFashionEffect", &Of<AnyMap, &RemoveFashionEffect>::Call)
        .Function("UpdateBodyEffectModelByEffectID", &Of<AnyMap, &UpdateBodyEffect>::Call)
        .Function("UpdateWeaponEffectModelByEffectID", &Of<AnyMap, &UpdateWeaponEffect>::Call)
        .Function("ActiveSoule", &Of<ServerMaps, &ActiveSoule>::Call)
        .Function("ActiveWing", &Of<ServerMaps, &ActiveWing>::Call)
        .Function("PlayUIAvatarAction", &Of<ServerMaps, &PlayUIAvatarAction>::Call)
        .Function("SetUIRoleParent", &Of<ServerMaps, &SetUIRoleParent>::Call)
        .Function("SetUIRoleLocalPos", &Of<ServerMaps, &SetUIRoleLocalPos>::Call)
        .Function("SetUIRoleLocalRot", &Of<ServerMaps, &SetUIRoleLocalRot>::Call)
        .Function("SetUIRoleScale", &Of<ServerMaps, &SetUIRoleScale>::Call)
        .Function("SetRenderOrder", &Of<AnyMap, &SetRenderOrder>::Call)
        .Function("DelUIRole", [](P& p, ID unique_id) { p.Characters().DelUIRole(unique_id); })
        .Function("DelUIAllRole", [](P& p) { p.Characters().DelUIAllRole(); })
        .Function("LoadController", [](P&, Character& character,
                                       std::uint8_t jopType) { UICharacters::LoadController(character, jopType); })
        .Function("GetScaleFactor", [](P&) { return PanelManager::GetScaleFactor(); });

    using Plate = RoleHeadPanel;
    // The colour and camp calls are static in C++, but scripts make them on a plate. The lambdas
    // accept that plate and leave it unused, so the answer depends only on the other arguments.
    state.GetClass<Plate>()
        .Function("SetData", &Plate::SetData)
        .Function("UpdatData", &Plate::UpdatData)
        .Function("OnQuestClick", &Plate::OnQuestClick)
        .Function("GetCampColor", [](Plate&, Character* character) { return Plate::GetCampColor(character); })
        .Function("GetGuildColor", [](Plate&, Character* character) { return Plate::GetGuildColor(character); })
        .Function("GetOldCampColor", [](Plate&, Role* role) { return Plate::GetOldCampColor(role); })
        .Function("GetBloodColor",
                  [](Plate&, Character* character, Role* role) { return Plate::GetBloodColor(character, role); })
        .Function("OnCampColor",
                  [](Plate&, int type, ID unique_id, std::uint64_t char_guid) {
                      // The script's int becomes the enum through braces, which compile only if
                      // the enum's underlying type can hold every int. Shrinking that type would
                      // therefore show up here as a compile error.
                      return Plate::OnCampColor(CAMP_RELATION_TYPE{type}, unique_id, char_guid);
                  })
        .Function("GetCampType", [](Plate&, std::string_view name) { return Plate::GetCampType(name); })
        .Function("GetCampName", [](Plate&, Character* character) { return Plate::GetCampName(character); });
}
