/*
 * Dresses a player's avatar from equipment lists, scene themes and display settings. The
 * UpdateModelList overloads gather role, branch and worn items, then end in the DoUpdateModelList
 * that takes a mask, which rebuilds the avatar group by group. Below it, each part has a lookup
 * step that turns a worn item into a visual ID and a Do step that applies this to the bound
 * avatar, or does nothing while there is none. IsUIModel and hidesAttached_ carry state between
 * calls: the first must be set before dressing, because Shows reads it, and the second remembers a
 * transformation until CleanUp.
 */
#include "presentation/characters/CharacterPlayer.h"

#include "common/framework/Man.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/avatar/AvatarBindEffect.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/avatar/AvatarShadow.h"
#include "presentation/avatar/AvatarSoul.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/WorldAccess.h"
#include "world/roles/RoleManager.h"

namespace Client {

using namespace ClientLogic;

namespace {

constexpr int FirstModel = -1;
// Passed as fashionType to GetSceneThemeFashionID, which answers -1 for other values.
enum ThemePart { ThemeWeapon = 0, ThemeBody = 1 };
// DoRemoveHalo and DoRemoveFoot destroy effects by these numbers, while BindEffect binds them
// under the "Type" of their row. A halo row therefore needs Type 1 and a footprint row Type 2 to
// be found again.
enum BoundEffect { Halo = 1, Footprint = 2 };

int ModelOf(const EquipModelList& model_list, int equip_slot) {
    return ClientPlayer::GetVisualItemModel(model_list, equip_slot, FirstModel);
}

void RaiseModelChange(bool isTransformed) {
    ::Com::Manager::UIEventManager::Raise(::Com::Define::UI_EVENT_TYPE::UI_EVENT_MODEL_CHANGE, isTransformed);
}

// A column of the fashion's row. No fashion, no table, no row and no value all come back as -1, so
// callers have a single case to test.
int FashionValue(int fashion_id, const char* column) {
    const TablePtr fashions = fashion_id == -1 ? TablePtr() : Config().GetItemFashionTB();
    const RowPtr row = fashions ? fashions->GetRow(fashion_id) : RowPtr();
    return row ? row->GetInt(column, -1) : -1;
}

} // namespace

std::unique_ptr<::Common::ObjLogicBox> CharacterPlayer::NewLogicBox() const {
    return std::make_unique<::Common::ObjLogicBox>(LOGIC_CHARACTER_PLAYER_END);
}

// Works from the mask shared by all characters, and spares the main player and UI roles. Shows is
// the other filter, for the settings of single parts; wings, for example, must pass both.
bool CharacterPlayer::IsHidden(MODEL_MASK group) const {
    return !IsMainPlayer() && !GetIsUIRole() && CharacterManager::Instance().ContainsModelMask(group);
}

// A logic model ID of -1 means the player's own model. With an own model of 5, -1 leads to 5 and 9
// leads to 9; if the body already has that model, nothing happens.
void CharacterPlayer::UpdateAvator() {
    const auto player = LogicObjects().GetClientPlayer(GetUniqueID());
    if (!player || GetModelID() == 0) return;
    const int own = player->GetInitModelID();
    const int wanted = player->GetModelID() == -1 ? own : player->GetModelID();
    if (wanted == GetModelID()) return;
    Engine::Characters::CsCharacterManager::Instance().ChangeAvater(GetUniqueID(), wanted);
    // Has to follow the change of avatar, as it tells a transformed player by comparing
    // GetModelID() with the initial model.
    UpdateModelList();
    if (wanted != own) DoRemoveFashionEffect();
    if (IsMainPlayer()) RaiseModelChange(wanted != own);
}

void CharacterPlayer::CleanUp() {
    if (IsMainPlayer() && !GetIsUIRole() && hidesAttached_) RaiseModelChange(false); // the next map may not know of it
    Character::CleanUp();
    IsUIModel = hidesAttached_ = false;
}

// Decides between full dress and none. A player is transformed when it has a body whose model is
// not its initial one; a model ID of 0 counts as no body yet. Without a body only the main player
// goes on, the others return untouched.
void CharacterPlayer::UpdateModelList(std::uint32_t unique_id, bool isUIModel) {
    const auto player = LogicObjects().GetClientPlayer(unique_id);
    const bool hasBody = GetModelID() != 0;
    if (!player || (!hasBody && !IsMainPlayer())) return;
    const bool isTransformed = hasBody && GetModelID() != player->GetInitModelID();
    // Switches only when the state flips: the first call after a transformation turns attached
    // rendering off, further calls leave it alone, and the first one after the return turns it on
    // again.
    if (std::exchange(hidesAttached_, isTransformed) != isTransformed) EnableAttachRender(!isTransformed);
    // The mask of 0 below skips the horse group, which would leave the mount in place, so it is
    // taken away here.
    if (isTransformed) HorseAndWingDestroy();
    IsUIModel = isUIModel;
    const PDPlayerModelInfo& looks = player->GetModelInfo();
    // A mask of 0 does not mean "no change": it puts nothing on, yet still takes off wing, bag,
    // halo, footprints and soul parts.
    DoUpdateModelList(unique_id, player->GetBranch(), player->GetRole(), looks.ModelList, nullptr, &looks.HorseList,
                      isTransformed ? 0 : MODEL_UPDATE_MASK::ALL);
}

// Dresses from a received description instead of the player's own model info; role and branch come
// from it too. It passes no horse info, so horse, halo and footprints are not touched.
void CharacterPlayer::UpdateModelList(std::uint32_t unique_id, const PDOtherPlayerInfoResult& player_info,
                                      bool isUIModel) {
    EquipModelList worn;
    // Type 1 brings a ready model list, while other types bring an equipment box from which the
    // list is built.
    if (player_info.EquipType == 1)
        worn.CopyFrom(player_info.EquipListEx);
    else
        worn.Init(player_info.EquipBox);
    IsUIModel = isUIModel;
    DoUpdateModelList(unique_id, player_info.Branch, player_info.RoleID, worn, nullptr, nullptr,
                      MODEL_UPDATE_MASK::ALL);
}

// Takes the role from the known player, or 0 when the ID is unknown, and rebuilds all groups.
// IsUIModel keeps the value of an earlier call.
void CharacterPlayer::DoUpdateModelList(std::uint32_t unique_id, int branch, const EquipModelList& model_list,
                                        const ClientFashionInfoList* fashion_info,
                                        const ClientHorseInfoList* player_model_info) {
    const auto player = LogicObjects().GetClientPlayer(unique_id);
    DoUpdateModelList(unique_id, branch, player ? player->GetRole() : 0, model_list, fashion_info, player_model_info,
                      MODEL_UPDATE_MASK::ALL);
}

// The step that the other overloads end in. Each group is tested by its bit: ALL is -1, with all
// bits set, so it passes every test, and 12 would select just WING and HOLY. Groups differ when
// their bit is missing: body, horse, controller and style stay as they are, but back parts and
// soul parts are removed.
void CharacterPlayer::DoUpdateModelList(std::uint32_t unique_id, int branch, std::uint8_t jop_type,
                                        const EquipModelList& model_list, const ClientFashionInfoList* /*fashion_info*/,
                                        const ClientHorseInfoList* player_model_info, int mask) {
    using Group = MODEL_UPDATE_MASK;
    auto* avatar = BoundAvatar();
    if (!avatar) return;
    const SystemSetting& settings = SystemSetting::Instance();

    // Loaded once per avatar, chosen by role and current map; later dressings find it loaded and
    // skip this.
    if (mask & Group::CONTROLLER && !avatar->Animation().IsLoadedController() && Man::Roles())
        avatar->Animation().StartLoadController(
            Man::Roles()->GetPlayerControlerID(jop_type, StageManager::Instance().GetMapID()));
    if (mask & Group::STYLE) avatar->SwitchBevStyle(branch);
    // Runs under every mask, ahead of the weapon step, so that new models are not added to a list
    // still holding old ones.
    RemoveModelList();
    if (mask & Group::WEAPON) UpdateWeaponModel(unique_id, branch, jop_type, model_list);
    if (mask & Group::BODY) {
        // When the setting hides fashion on others, the plain body is restored, since a fashion
        // put on earlier would otherwise remain.
        if (Shows(settings.ShowOthersFashion()))
            UpdateFashionModel(model_list, jop_type, branch);
        else
            RemoveFashionModel();
    }
    if (mask & Group::HORSE && player_model_info && !GetIsUIRole()) {
        // The first entry of the horse list only tells whether the player rides; the model comes
        // from the horse slot of model_list. An ID of -1 or a hidden horse group passes false and
        // so dismounts.
        UpdateHorse(model_list, player_model_info->HorseList[0].HorseID != -1 && !IsHidden(HIDE_HORSE), jop_type);
        UpdateVehicle();
    }

    // Wing and bag share one group and one hide mask, but only the wing has a setting of its own.
    // With that setting off, another player loses the wing and keeps the bag. Passing -1 is what
    // removes a part.
    const bool hasBackParts = mask & Group::WING && !IsHidden(HIDE_WING);
    DoUpdateWingModel(hasBackParts && Shows(settings.ShowOthersWing()) ? ModelOf(model_list, PLAYER_EQUIP_WING) : -1,
                      jop_type);
    DoUpdateBagModel(hasBackParts ? ModelOf(model_list, PLAYER_EQUIP_BAG) : -1, jop_type);

    const bool hasHolyParts = mask & Group::HOLY && !IsHidden(HIDE_HOLY);
    // Without horse info there is nothing to judge by, so neither effect is replaced or removed.
    if (player_model_info) {
        const int halo = player_model_info->HorseHalo.HorseID, foot = player_model_info->HorseFoot.HorseID;
        if (hasHolyParts && halo > 0 && Shows(settings.ShowOthersHalo()))
            DoUpdateHaloModel(halo);
        else
            DoRemoveHalo();
        if (hasHolyParts && foot > 0 && Shows(settings.ShowOthersFootprint()))
            UpdateFoot(foot);
        else
            DoRemoveFoot();
    }
    // UpdateSoulHoly only starts parts and stops none, so the old ones must go first, also when
    // the group is hidden or not asked for.
    RemoveSoulHoly();
    if (hasHolyParts) UpdateSoulHoly(model_list, jop_type);
    UpdateShadow();
}

void CharacterPlayer::UpdateItemModel(std::uint32_t /*unique_id*/, int equip_slot, const EquipModelList& model_list) {
    UpdateItemModelByItemID(equip_slot, ClientPlayer::GetEquipModel(model_list, equip_slot).GetItemID());
}

// An item may have a model for several points, so each point is asked in turn and those answering
// -1 are skipped. The slot is emptied first; an item without any model leaves it bare.
void CharacterPlayer::UpdateItemModelByItemID(int equip_slot, std::uint32_t item_id) {
    RemoveModel(equip_slot);
    for (int point = 0; point < ArmPoints; ++point)
        if (const int visual = Config().GetVisualItemModel(item_id, point); visual != -1)
            AddModel(equip_slot, point, visual);
}

void CharacterPlayer::UpdateWeaponModel(std::uint32_t unique_id, int branch, std::uint8_t jop_type,
                                        const EquipModelList& model_list) {
    // A weapon prescribed by the scene wins over whatever is worn, and the settings for others are
    // not asked. It goes into the slot named in its own "Equip" row, with 255 standing in when
    // there is no row or value.
    if (const int theme = GetSceneThemeWeaponID(jop_type, branch); theme != -1) {
        const RowPtr row = Config().GetRow("Equip", theme);
        return UpdateItemModelByItemID(row ? row->GetByte("EquipSlot", 255) : 255, static_cast<std::uint32_t>(theme));
    }
    // Branch 0 uses the pair FASHION_WEAPON1 and WEAPON2, any other branch FASHION_WEAPON2 and
    // WEAPON3. The fashion of the pair is taken if it is valid and may be shown, else the plain
    // weapon.
    const int fashion = branch == 0 ? PLAYER_EQUIP_FASHION_WEAPON1 : PLAYER_EQUIP_FASHION_WEAPON2;
    const int plain = branch == 0 ? PLAYER_EQUIP_WEAPON2 : PLAYER_EQUIP_WEAPON3;
    const bool showsFashion = Shows(SystemSetting::Instance().ShowOthersFashion()) &&
                              ClientPlayer::GetEquipModel(model_list, fashion).IsValid();
    UpdateItemModel(unique_id, showsFashion ? fashion : plain, model_list);
}

void CharacterPlayer::UpdateFashionModel(const EquipModelList& model_list, std::uint8_t role, int branch) {
    // Already a visual ID, like the result of ModelOf, so either can be handed on directly.
    const int theme = GetSceneThemeEquipID(role, branch);
    DoUpdateFashionModel(theme != -1 ? theme : ModelOf(model_list, PLAYER_EQUIP_FASHION_BODY));
}

// Goes by the worn fashion alone; neither the scene theme nor the settings are consulted.
void CharacterPlayer::UpdateFashionModel(std::uint32_t unique_id) {
    if (const auto player = LogicObjects().GetClientPlayer(unique_id))
        DoUpdateFashionModel(ModelOf(player->GetModelInfo().ModelList, PLAYER_EQUIP_FASHION_BODY));
}

void CharacterPlayer::UpdateFashionModelByItemID(std::uint32_t item_id) {
    DoUpdateFashionModel(Config().GetVisualItemModel(item_id, FirstModel));
}

void CharacterPlayer::DoUpdateFashionModel(int visual_id) {
    auto* avatar = BoundAvatar();
    if (!avatar) return;
    // Each change starts from the plain body, and with -1 it ends there.
    avatar->RecoverBody();
    if (visual_id != -1) avatar->ChangeBodyByPrefabID(visual_id);
}

// Reads the theme from the scene's "ClientExtConfig", where the role is the index of the argument:
// role 2 reads argument 2. No scene, no configuration or no entry gives -1, and the branch plays
// no part.
int CharacterPlayer::GetSceneThemeFashionID(std::uint8_t role, int /*branch*/, int fashionType) {
    const Scene* scene = StageManager::Instance().GetScene();
    if (!scene || !scene->GetSceneConf() || (fashionType != ThemeWeapon && fashionType != ThemeBody)) return -1;
    const DBCPtr theme =
        scene->GetSceneConf()->GetSubDBC("ClientExtConfig", fashionType == ThemeWeapon ? "[主题武器]" : "[主题时装]");
    return theme ? theme->GetArg(role, -1) : -1;
}

// Returns an item ID, whereas GetSceneThemeEquipID returns a visual ID; the two must not be
// swapped.
int CharacterPlayer::GetSceneThemeWeaponID(std::uint8_t role, int branch) {
    return FashionValue(GetSceneThemeFashionID(role, branch, ThemeWeapon), branch == 0 ? "WeaponID1" : "WeaponID2");
}

int CharacterPlayer::GetSceneThemeEquipID(std::uint8_t role, int branch) {
    const int item = FashionValue(GetSceneThemeFashionID(role, branch, ThemeBody), "EquipID");
    return item == -1 ? -1 : Config().GetVisualItemModel(static_cast<std::uint32_t>(item), FirstModel);
}

void CharacterPlayer::UpdateHorse(const EquipModelList& model_list, bool apply, int jopType) {
    DoUpdateHorseModel(ModelOf(model_list, PLAYER_EQUIP_HORSE), apply, jopType);
}

// Mounting with 0 or -1 is refused and leaves a present horse where it is. Only a call without
// `apply` dismounts, and then itemID and jopType are ignored.
bool CharacterPlayer::DoUpdateHorseModel(int itemID, bool apply, int jopType) {
    auto* avatar = BoundAvatar();
    if (!avatar || (apply && (itemID == 0 || itemID == -1))) return false;
    if (apply) {
        avatar->Horse().CreatHorse(itemID, jopType);
    } else {
        avatar->Horse().DestroyHorse();
        if (IsDie()) SetDieAnimation(); // in the saddle there may be none
    }
    return true;
}

// Links both sides, rider to vehicle and vehicle to rider. The vehicle's avatar may not be there,
// in which case only the rider's side is set.
void CharacterPlayer::UpdateVehicle() {
    const auto object = GetClientLogicObj();
    if (!BoundAvatar() || !object || object->GetVehicleObjID() == INVALID_ID) return;
    BoundAvatar()->SetVehicle(object->GetVehicleObjID());
    // Or it would take him along when it vanishes.
    if (auto* vehicle = FindAvatar(object->GetVehicleObjID())) vehicle->SetVehicleUser(GetUniqueID());
}

void CharacterPlayer::HorseAndWingDestroy() {
    DoUpdateHorseModel(-1, false, 0);
    DoRemoveWing();
}

void CharacterPlayer::UpdateWing(const EquipModelList& model_list, int jopType) {
    DoUpdateWingModel(ModelOf(model_list, PLAYER_EQUIP_WING), jopType);
}

bool CharacterPlayer::DoUpdateWingModel(int itemID, int jopType) {
    if (itemID == -1) DoRemoveWing();
    if (itemID == -1 || itemID == 0 || !BoundAvatar()) return false;
    BoundAvatar()->Wing().AttachWing(itemID, jopType);
    return true;
}

void CharacterPlayer::DoRemoveWing() {
    if (auto* avatar = BoundAvatar()) avatar->Wing().RemoveWing();
}

void CharacterPlayer::UpdateBag(const EquipModelList& model_list, int jopType) {
    DoUpdateBagModel(ModelOf(model_list, PLAYER_EQUIP_BAG), jopType);
}

bool CharacterPlayer::DoUpdateBagModel(int itemID, int jopType) {
    if (itemID == -1) DoRemoveBag();
    if (itemID == -1 || itemID == 0 || !BoundAvatar()) return false;
    BoundAvatar()->Bag().AttachBag(itemID, jopType);
    return true;
}

void CharacterPlayer::DoRemoveBag() {
    if (auto* avatar = BoundAvatar()) avatar->Bag().RemoveBag();
}

// True means that the row and an avatar were found; a row without "EffectID" still passes -1 on.
bool CharacterPlayer::BindEffect(int id) {
    const RowPtr row = Config().GetRow("BindEffect", id);
    if (!row || !BoundAvatar()) return false;
    const int type = row->GetInt("Type", -1);
    BoundAvatar()->BindEffect().BindEffect(type, row->GetInt("EffectID", -1), type);
    return true;
}

bool CharacterPlayer::DoUpdateHaloModel(int horse_ID) {
    return horse_ID != 0 && horse_ID != -1 && BindEffect(horse_ID);
}
// Accepts 0, which DoUpdateHaloModel refuses. DoUpdateModelList calls both with IDs above 0 only.
bool CharacterPlayer::UpdateFoot(int itemID) { return itemID >= 0 && BindEffect(itemID); }

void CharacterPlayer::DoRemoveHalo(int /*effectID*/) {
    if (auto* avatar = BoundAvatar()) avatar->BindEffect().DestroyEffect(Halo);
}

void CharacterPlayer::DoRemoveFoot(int /*effectID*/) {
    if (auto* avatar = BoundAvatar()) avatar->BindEffect().DestroyEffect(Footprint);
}

void CharacterPlayer::UpdateSoulHoly(const EquipModelList& model_list, int /*jopType*/) {
    const SystemSetting& settings = SystemSetting::Instance();
    if (Shows(settings.ShowOthersHalidom())) DoUpdateSoulHoly(ModelOf(model_list, PLAYER_EQUIP_HOLY));
    if (Shows(settings.ShowOthersGuard())) DoUpdateSoulHoly(ModelOf(model_list, PLAYER_EQUIP_SOUL));
    if (Shows(settings.ShowOthersExpPet())) DoUpdateSoulHoly(ModelOf(model_list, PLAYER_EQUIP_BABY));
    // The reserve slot has no setting, so it shows on everybody once the holy group is shown.
    DoUpdateSoulHoly(ModelOf(model_list, PLAYER_EQUIP_RESERVE_1));
}

// The result tells whether there is an avatar, not whether a part was played: 0 and -1 are skipped
// and still give true.
bool CharacterPlayer::DoUpdateSoulHoly(int partID) {
    auto* avatar = BoundAvatar();
    if (avatar && partID != 0 && partID != -1) avatar->Soul().Play(partID);
    return avatar;
}

void CharacterPlayer::RemoveSoulHoly() {
    if (auto* avatar = BoundAvatar()) avatar->Soul().Stop();
}

void CharacterPlayer::UpdateShadow() {
    if (auto* avatar = BoundAvatar()) avatar->Shadow().OpenShadow(IsMainPlayer());
}

void CharacterPlayer::UpdateFashionWeaponEffect(int branch, const ClientFashionInfo* fashion_info) {
    if (branch == 0 || branch == 1)
        DoUpdateFashionEffect(branch == 0 ? FASHON_WEAPON_1_NAME_LIST : FASHON_WEAPON_2_NAME_LIST, fashion_info, true);
}

void CharacterPlayer::DoUpdateFashionBodyEffect(const ClientFashionInfo* fashion_info) {
    DoUpdateFashionEffect(FASHON_BODY_NAME_LIST, fashion_info, false);
}

// UseEffectIndex picks the column to read: with the first weapon list, index 1 reads
// "EffectID2_1", while 3 is past its three names and does nothing.
void CharacterPlayer::DoUpdateFashionEffect(std::span<const char* const> table_row_name_list,
                                            const ClientFashionInfo* fashion_info, bool isWeapon) {
    auto* avatar = BoundAvatar();
    if (!avatar || !fashion_info || fashion_info->UseEffectIndex >= table_row_name_list.size()) return;
    const int effect = FashionValue(fashion_info->FashionID, table_row_name_list[fashion_info->UseEffectIndex]);
    if (effect == -1) return;
    if (isWeapon)
        avatar->PlayWeaponAction(effect);
    else
        avatar->PlayEquipAction(effect, 0);
}

// Stops both kinds that DoUpdateFashionEffect can start, body and weapon.
void CharacterPlayer::DoRemoveFashionEffect() {
    auto* avatar = BoundAvatar();
    if (!avatar) return;
    avatar->StopEquipAction();
    avatar->StopWeaponAction();
}

} // namespace Client
