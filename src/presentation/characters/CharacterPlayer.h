#pragma once

#include "presentation/characters/Character.h"

#include <array>
#include <span>

namespace ClientLogic {
class ClientFashionInfo;
class ClientFashionInfoList;
class ClientHorseInfoList;
class PDOtherPlayerInfoResult;
} // namespace ClientLogic

namespace Client {

/// The groups that a dressing builds anew.
struct MODEL_UPDATE_MASK {
    enum : int { BODY = 2, WING = 4, HOLY = 8, HORSE = 16, WEAPON = 32, CONTROLLER = 64, STYLE = 128, ALL = -1 };
};

/// A player, in the world or in a panel. Its work is to dress the body: in what the player wears and rides, as far as
/// the settings want to see that on others, and in what the map makes everybody wear.
class CharacterPlayer : public Character {
    using EquipModelList = ClientLogic::EquipModelList;

public:
    static constexpr std::array FASHON_BODY_NAME_LIST{"EffectID1", "EffectID2", "EffectID3"};
    static constexpr std::array FASHON_WEAPON_1_NAME_LIST{"EffectID1_1", "EffectID2_1", "EffectID3_1"};
    static constexpr std::array FASHON_WEAPON_2_NAME_LIST{"EffectID1_2", "EffectID2_2", "EffectID3_2"};
    /// The player shows everything, whatever the settings say.
    bool IsUIModel = false;

    CHARACTER_DEFINE GetObjType() const override { return CHARACTER_PLAYER; }
    void CleanUp() override;
    bool IsShowHeadPanel() const override { return true; }
    void UpdateAvator() override;

    // All of it. A transformed player loses its parts.
    void UpdateModelList() override { UpdateModelList(GetUniqueID(), false); }
    void UpdateModelList(std::uint32_t unique_id, bool isUIModel) override;
    void UpdateModelList(std::uint32_t unique_id, const ClientLogic::PDOtherPlayerInfoResult& player_info,
                         bool isUIModel);
    /// Without `player_model_info` horse, halo and footprints stay as they are.
    void DoUpdateModelList(std::uint32_t unique_id, int branch, const EquipModelList& model_list,
                           const ClientLogic::ClientFashionInfoList* fashion_info,
                           const ClientLogic::ClientHorseInfoList* player_model_info);
    void DoUpdateModelList(std::uint32_t unique_id, int branch, std::uint8_t jop_type, const EquipModelList& model_list,
                           const ClientLogic::ClientFashionInfoList* fashion_info,
                           const ClientLogic::ClientHorseInfoList* player_model_info, int mask);

    // Weapons and the body.
    void UpdateItemModel(std::uint32_t unique_id, int equip_slot, const EquipModelList& model_list) override;
    void UpdateItemModelByItemID(int equip_slot, std::uint32_t item_id);
    void UpdateWeaponModel(std::uint32_t unique_id, int branch, std::uint8_t jop_type,
                           const EquipModelList& model_list);
    void UpdateFashionModel(const EquipModelList& model_list, std::uint8_t role, int branch);
    void UpdateFashionModel() { UpdateFashionModel(GetUniqueID()); }
    void UpdateFashionModel(std::uint32_t unique_id);
    void UpdateFashionModelByItemID(std::uint32_t item_id);
    /// -1 for the plain body.
    void DoUpdateFashionModel(int visual_id);
    void RemoveFashionModel() { DoUpdateFashionModel(-1); }

    // What the map makes a role wear; -1 for nothing.
    static int GetSceneThemeFashionID(std::uint8_t role, int branch, int fashionType);
    static int GetSceneThemeWeaponID(std::uint8_t role, int branch);
    static int GetSceneThemeEquipID(std::uint8_t role, int branch);

    // What it rides.
    void UpdateHorse(const EquipModelList& model_list, bool apply, int jopType);
    /// Without `apply` it dismounts.
    bool DoUpdateHorseModel(int itemID, bool apply, int jopType);
    void UpdateVehicle();
    void HorseAndWingDestroy();

    // What it carries on its back: -1 takes it off, 0 leaves it. True when something was put on.
    void UpdateWing(const EquipModelList& model_list, int jopType);
    bool DoUpdateWingModel(int itemID, int jopType);
    void DoRemoveWing();
    void UpdateBag(const EquipModelList& model_list, int jopType);
    bool DoUpdateBagModel(int itemID, int jopType);
    void DoRemoveBag();

    // What goes with it. Halo and footprints are rows of "BindEffect".
    bool UpdateHalo(int horse_ID) { return DoUpdateHaloModel(horse_ID); }
    bool DoUpdateHaloModel(int horse_ID);
    void DoRemoveHalo(int effectID = -1);
    bool UpdateFoot(int itemID);
    void DoRemoveFoot(int effectID = -1);
    void UpdateSoulHoly(const EquipModelList& model_list, int jopType);
    bool DoUpdateSoulHoly(int partID);
    void RemoveSoulHoly();
    void UpdateShadow();

    // The effects of fashions.
    void UpdateFashionWeaponEffect(int branch, const ClientLogic::ClientFashionInfo* fashion_info);
    void DoUpdateFashionBodyEffect(const ClientLogic::ClientFashionInfo* fashion_info);
    void DoUpdateFashionEffect(std::span<const char* const> table_row_name_list,
                               const ClientLogic::ClientFashionInfo* fashion_info, bool isWeapon);
    void DoRemoveFashionEffect() override;

protected:
    std::unique_ptr<Common::ObjLogicBox> NewLogicBox() const override;

private:
    /// Whether a part shows under a setting for other players.
    bool Shows(bool setting) const { return setting || IsUIModel || !IsOthersPlayer(); }
    bool IsHidden(MODEL_MASK group) const;
    bool BindEffect(int id);

    bool hidesAttached_ = false; // while it is transformed
};

} // namespace Client
