/*
 * Ties a role to the logic's record of a player: identity, equipment and job come from there, and
 * the looks follow from the equipment. SetClientPlayerInfo and SetFashion only note the model for
 * the next body, while UpdatePlayerRender also changes a body that is already shown. MainPlayer
 * adds its own record, from which it reads currencies and properties, and its own ways to die and
 * to be revived. OnSpwan drops the player record, so it has to be set again in each life.
 */
#include "world/roles/Player.h"

#include "common/framework/Man.h"
#include "logic/config/ConfigTable.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/records/items/FashionRecords.h"
#include "logic/records/items/ItemBox.h"
#include "logic/session/LogicClient.h"
#include "resources/tables/GameTable.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/Battle.h"
#include "world/battle/PlayerBattle.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleWeapon.h"
#include "world/buffs/RoleBuff.h"
#include "world/input/InputManager.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"
#include "world/skills/PlayerSkill.h"
#include "world/skills/RoleClientFuWen.h"

using namespace ClientLogic;

Player::Player() {
    group = GroupType::Player;
    AddElement<PlayerSkill>();
    battle = &AddElement<::PlayerBattle>();
    weapons = &AddElement<RoleWeapon>(*this);
    buff = &AddElement<RoleBuff>();
}

int Player::Level() const { return clientPlayer ? clientPlayer->GetLevel() : Role::Level(); }
const std::string& Player::UserName() const { return clientPlayer ? clientPlayer->GetName() : NickName(); }

void Player::SetClientPlayerInfo(ClientPlayer& playerInfo) {
    SetClientLogicData(playerInfo);
    Data().SetWeaponInUse(playerInfo.GetBranch());
    clientPlayer = &playerInfo;
    jopType = playerInfo.GetRole();
    Data().SetEquip(playerInfo.GetModelInfo());
    // FashionModel reads the equipment, so this has to follow SetEquip. Without a fashion model
    // the present modelID stays.
    modelID = FashionModel().value_or(modelID);
}

// Goes from the equipped item to its row in "Equip", from there to the sub-table "ModeLSet", and
// takes the first number in it. A gap anywhere on that way gives nullopt, and each caller then
// falls back on a model of its own choice.
std::optional<int> Player::FashionModel() const {
    const std::uint32_t item = Data().EquipAt(PLAYER_EQUIP_FASHION_BODY);
    const RowPtr row =
        item == 0 || item == INVALID_ID ? nullptr : GameTable::Instance().GetRow("Equip", static_cast<int>(item));
    const DBCPtr models = row ? row->GetSubFirstDBC("ModeLSet") : nullptr;
    if (!models || models->IntArray.empty()) return std::nullopt;
    return models->IntArray.front();
}

void Player::SetFashion(const FashionInfo& info) {
    // Clears what was worn before, so that no piece outside the three slots below is left over.
    Data().CleanUpEquip();
    Data().SetEquip(PLAYER_EQUIP_FASHION_BODY, static_cast<std::uint32_t>(info.GetEquipID()));
    Data().SetEquip(PLAYER_EQUIP_FASHION_WEAPON1, static_cast<std::uint32_t>(info.GetWeaponID1()));
    Data().SetEquip(PLAYER_EQUIP_FASHION_WEAPON2, static_cast<std::uint32_t>(info.GetWeaponID2()));
    modelID = FashionModel().value_or(modelID);
}

void Player::UpdatePlayerRender(const ClientPlayer& playerInfo) {
    Data().SetEquip(playerInfo.GetModelInfo());
    Data().SetWeaponInUse(playerInfo.GetBranch());
    UpdatePlayerRender();
}

void Player::UpdatePlayerRender() {
    // The fallback is the initial model and not modelID, which may still be that of a fashion just
    // taken off.
    const int model = FashionModel().value_or(GetInitModelID());
    // While the weapon has the role transformed, ChangeOwnBody records the new model but loads no
    // body for it.
    if (model != 0) ChangeOwnBody(model, weapons->IsTransformed());
    weapons->UpdateWeaponRender();
}

int Player::GetInitModelID() {
    const RowPtr row = GameTable::Instance().GetRow("CharacterModel", LogicPlayer().GetInitModelID());
    // The 0 for a missing row makes UpdatePlayerRender leave the body alone.
    return row ? row->GetInt("PrefabID", -1) : 0;
}

void Player::UpdateController(const MapInfo* mapData) {
    // OnScene passes the map being entered; without one, the map of the present scene decides. A
    // controller of 0 leaves the animations as they are.
    const int controller = RoleManager::GetPlayerControlerID(jopType, (mapData ? *mapData : Man::Scene()->mapInfo).ID);
    if (controller != 0) Animation().SetController(controller);
}

void Player::SetFightInput(bool bOpen) { Man::Input()->EnableInput(bOpen); }

bool Player::SetAutoGame(bool bAuto) {
    constexpr int AutoFightAI = 100;
    // Asking for the present mode again returns here, so a running AI script is not started anew.
    if (std::exchange(isAutoGaming, bAuto) == bAuto) return false;
    bAuto ? AI().Play(AutoFightAI) : AI().Stop();
    return true;
}

void Player::StopFight() {
    if (!IsRender() || IsRelease() || IsDead()) return;
    // An idle role has nothing to break off, so its state is not restarted. The AI is stopped in
    // either case.
    if (!Behavior().IsCurrentState<Idle>()) Behavior().Stop(false);
    AI().Stop();
}

void Player::Hurt(HarmInfo& info) {
    if (!IsDead()) battle->Hurt(info);
}

void Player::OnScene(const MapInfo& mapData, int type) {
    Role::OnScene(mapData, type);
    // With the flag down, the next SetAutoGame(true) counts as a change and starts the AI again.
    if (type == RoleElement::SceneLeft) isAutoGaming = false;
    if (type == RoleElement::SceneEntered) UpdateController(&mapData);
}

void Player::OnSpwan() {
    Role::OnSpwan();
    group = GroupType::Player;
    clientPlayer = nullptr;
    isAutoGaming = false;
}

void Player::OnRender(bool on) {
    if (on) UpdateController();
}

void Player::OnResurrection() {
    // The rider has to come off a mount that died, or he would be revived while still attached to
    // it. A living mount keeps him.
    if (Role* mount = Body().Mount(); mount && mount->IsDead()) mount->Body().DetachRole(*this);
    Behavior().Stop(true);
}

// The way he stands and runs depends on his weapon, so the names come from there and not from the
// fixed "idle" and "run" of a foreign body.
void Player::OnRecoverOldBody() { SetUseAniName(weapons->WeaponIdleAni(), weapons->WeaponRunAni()); }

MainPlayer::MainPlayer() {
    AddElement<RoleQTE>();
    AddElement<RoleClientFuWen>();
}

void MainPlayer::SetClientMainPlayerInfo(ClientMainPlayer& clientMainPlayerInfo) {
    // The shared part comes first and fills in name, health, equipment and model; mainPlayer then
    // serves the getters and UpdateAtt.
    SetClientPlayerInfo(clientMainPlayerInfo);
    mainPlayer = &clientMainPlayerInfo;
}

void MainPlayer::UpdateAtt() {
    if (mainPlayer) Attribute().UpdateAtt(*mainPlayer);
}

void MainPlayer::Die() {
    // The cast holds because DieAsPlayer hands back the very role that it was called on.
    DieAsPlayer([](Role& role) { static_cast<MainPlayer&>(role).PlayerBattle().Die(); });
}

void MainPlayer::OnResurrection() {
    // In PVP the health that counts is the one in ClientAttribute, which HPPecent reads there,
    // too. Elsewhere it is the one in Attribute.
    if (Battle::IsPVPBattle())
        ClientAttribute().SetHP(ClientAttribute().GetMaxHP());
    else
        Attribute().SetHP(Attribute().GetMaxHP());
    // The state of the AI ends before the base class stops the behaviour.
    AI().StopCurentState();
    Player::OnResurrection();
}

std::int64_t MainPlayer::Coins() const { return Currency(CurrencyHelper::Coins); }
std::int64_t MainPlayer::Diamond() const { return Currency(CurrencyHelper::Diamonds); }
std::int64_t MainPlayer::BindDiamond() const { return Currency(CurrencyHelper::BoundDiamonds); }
std::int64_t MainPlayer::BindCoins() const { return Currency(CurrencyHelper::BoundCoins); }
int MainPlayer::CurrentVigor() const { return BaseProp(PropertyType::VIGOR); }
int MainPlayer::FightNum() const { return BaseProp(PropertyType::FIGHTING); }
std::uint8_t MainPlayer::GetAccountAuth() const { return mainPlayer ? mainPlayer->GetAccountAuth() : 0; }

// The getters for money pass their kind of currency to this one, which answers 0 until
// SetClientMainPlayerInfo has run.
std::int64_t MainPlayer::Currency(int type) const {
    return mainPlayer ? mainPlayer->GetPlayerDetail().Detail.CurrencyBox.GetAmount(type) : 0;
}
int MainPlayer::BaseProp(int index) const {
    return mainPlayer ? mainPlayer->GetPlayerDetail().Detail.BaseProp[index] : 0;
}
// The index is not checked, so it has to lie within the record; the getters in the header use 0 to
// 3.
std::int64_t MainPlayer::ExtProp(int index) const {
    return mainPlayer ? mainPlayer->GetPlayerDetail().Detail.ExtProp[index] : 0;
}
