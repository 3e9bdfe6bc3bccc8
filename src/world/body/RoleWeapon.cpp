/*
 * Keeps a shared record for each weapon kind of a player and shows the models of the current one
 * on the body's arm points. Table rows fill the records, equipped items may replace their model
 * ids, and SetCurrentWeapon then passes on clips and skills and starts the loaders. Loaded models
 * arrive in OnResourcePrepare, which mounts them. The position in bindInfo is the branch, so null
 * entries must stay in place.
 */
#include "world/body/RoleWeapon.h"

#include "common/framework/GameObjManeger.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "logic/config/ConfigTable.h"
#include "logic/records/items/ItemBox.h"
#include "logic/support/Debug.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/tables/GameTable.h"
#include "script/host/UIEventManager.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/roles/Player.h"
#include "world/roles/RoleDataElement.h"
#include "world/skills/PlayerSkill.h"

using ClientLogic::Debug;
using ClientLogic::RowPtr;
using Com::Res::AssetsLoadManager;
using engine::Time;

namespace {

/// Without an item, those of its kind.
void TakeModelsOfItem(WeaponBindInfo& weapon, std::uint32_t item) {
    const auto kind = static_cast<std::uint32_t>(weapon.weaponType);
    // An item id equal to the type stands for no item: for type 3, both 0 and INVALID_ID become 3,
    // and the models come from the weapon's own row again.
    if (item == 0 || item == ClientLogic::INVALID_ID) item = kind;
    if (item == weapon.itemID || !weapon.data) return;
    if (item == kind) {
        weapon.itemID = kind;
        weapon.modelID = FirstNumbers(weapon.data, "Model");
        return;
    }
    const RowPtr row = GameTable::Instance().GetRow("Equip", static_cast<int>(item));
    // An item without a row leaves the record as it was, so the former models stay and the next
    // call tries again.
    if (!row) return;
    weapon.itemID = item;
    weapon.modelID.clear();
    for (const ClientLogic::DBCKeyValue& entry : row->GetDBCList("ModeLSet"))
        if (!entry.IntArray.empty()) weapon.modelID.push_back(entry.IntArray.front());
}

} // namespace

RoleWeapon::RoleWeapon(Player& player) : _Player(player) {}
RoleWeapon::~RoleWeapon() = default;

// The kinds of weapon.

RoleWeapon::Weapon RoleWeapon::CreatWeaponBindInfoByWeaTye(int weaponType) {
    const RowPtr row = GameTable::Instance().GetRow("WeaponAttack", weaponType);
    if (!row) {
        Debug::LogWarning("weaponattack data is empty,weaponType is:", weaponType);
        return nullptr;
    }
    WeaponBindInfo weapon{.modelID = FirstNumbers(row, "Model"),
                          .bindPos = FirstNumbers(row, "Attach"),
                          .weaponType = weaponType,
                          .isRemote = row->GetBool("IsRemote", false),
                          .idleAni = std::string(row->GetString("IdleAni").value_or("")),
                          .runAni = std::string(row->GetString("RunAni").value_or("")),
                          .itemID = static_cast<std::uint32_t>(weaponType),
                          .data = row};
    // The two lists are read by the same index, so a row with 2 models and 1 arm point gives null,
    // not half a weapon.
    if (weapon.modelID.size() == weapon.bindPos.size()) return std::make_shared<WeaponBindInfo>(std::move(weapon));
    Debug::LogError("weapon bind pos length is not equal to model length:", weaponType);
    return nullptr;
}

RoleWeapon::Weapon RoleWeapon::FindWeaponByType(int type) const {
    for (const Weapon& weapon : bindInfo)
        if (weapon && weapon->weaponType == type) return weapon;
    return nullptr;
}

RoleWeapon::Weapon RoleWeapon::FindWeaponByBranch(int branch) const {
    return branch >= 0 && branch < std::ssize(bindInfo) ? base::At(bindInfo, branch) : nullptr;
}

void RoleWeapon::UpdateDefaultWeapon() {
    bindInfo.clear();
    currentItemID.reset(); // the current record is none of the new ones
    // Null is pushed too, to keep later weapons at their own branch.
    for (const int type : FirstNumbers(_Player.PlayerLocalData(), "WeaponType"))
        bindInfo.push_back(CreatWeaponBindInfoByWeaTye(type));
    UpdateWeaponRender();
}

void RoleWeapon::UpdateWeaponRender() {
    const RoleDataElement& data = _Role->Data();
    if (!data.IsEquipKnown()) return;
    for (const int branch : {0, 1})
        if (const Weapon weapon = FindWeaponByBranch(branch))
            TakeModelsOfItem(*weapon, data.EquipAt(ClientLogic::PLAYER_EQUIP_FASHION_WEAPON1 + branch));
    SetCurrentWeapon(FindWeaponByBranch(data.WeaponInUse()));
}

void RoleWeapon::UpdateWeaponRender(std::vector<Weapon> list) {
    bindInfo = std::move(list);
    SetCurrentWeapon(FindWeaponByBranch(0));
}

// The current one.

void RoleWeapon::SetCurrentWeapon(Weapon weapon) {
    // The item id is compared, not the record, since TakeModelsOfItem rewrites records in place. A
    // record taken with id 3 holds 500 once item 500 is equipped; currentItemID is still 3, so the
    // same record passes and its models load anew.
    if (!weapon || !_Role->GetTrans() || (mCurrentWeapon && weapon->itemID == currentItemID)) return;
    mCurrentWeapon = weapon;
    currentItemID = weapon->itemID;
    SetCurrentUseWeaponType(weapon->weaponType);
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_CHANGE_BERACH, weapon->weaponType % 2);
    _Role->OnEvent(EventNotify::WeaponChange,
                   {.ObjectParam = base::ObjectRef(std::shared_ptr<WeaponBindInfo>(weapon))});
    // A listener of the events above may have chosen another weapon, whose models this older call
    // must not replace.
    if (weapon == mCurrentWeapon && !weapon->modelID.empty()) CreatWeaponModel(*weapon);
}

void RoleWeapon::SetCurrentUseWeaponType(int type) {
    const Weapon weapon = mCurrentWeapon;
    // The type is stored even without a weapon, but clips and skills come from mCurrentWeapon, so
    // that has to be set before this call.
    if (std::exchange(mCurrentUseWeaponType, type) == type || !weapon) return;
    _Role->SetUseAniName(weapon->idleAni, weapon->runAni);
    if (PlayerSkill* skills = _Role->Ele<PlayerSkill>())
        skills->SetCurrentUseSkill(type, FirstNumbers(weapon->data, "Attack"), FirstNumbers(weapon->data, "Skill"));
}

void RoleWeapon::ClearCurrentWeapon() {
    DestroyWeaponModel();
    // Null before the type becomes -1, so no clips or skills are handed out. currentItemID may
    // stay, as it counts only beside a current weapon.
    mCurrentWeapon = nullptr;
    SetCurrentUseWeaponType(-1);
    _Role->OnEvent(EventNotify::WeaponChange, {});
}

bool RoleWeapon::WeaponChangeAvailable() const { return Time::Now() >= mLastChangeTime; }

void RoleWeapon::ChangeWeapon(const Weapon& weapon) {
    constexpr float CoolDown = 5;
    // Exactly five seconds are still too early: after a change at 10, the next one must come later
    // than 15.
    if (!weapon || weapon->modelID.empty() || _Role->GetStateValue(RoleStateValue::ForbiddenChangeWeapon) ||
        Time::Now() - mLastChangeTime <= CoolDown)
        return;
    // Before scripts hear of it; later clothes bring up the same one.
    if (const auto own = std::ranges::find(bindInfo, weapon); own != bindInfo.end())
        _Role->Data().SetWeaponInUse(static_cast<std::uint8_t>(own - bindInfo.begin()));
    SetCurrentWeapon(weapon);
    mLastChangeTime = Time::Now();
}

void RoleWeapon::ChangeWeapon(int branch) {
    const Weapon weapon = FindWeaponByBranch(branch);
    if (weapon) _Role->Data().SetWeaponInUse(static_cast<std::uint8_t>(branch));
    ChangeWeapon(weapon);
}

void RoleWeapon::ChangeWeapon() {
    if (!mCurrentWeapon) return ChangeWeapon(FindWeaponByBranch(0));
    const auto current = std::ranges::find(bindInfo, mCurrentWeapon);
    if (current == bindInfo.end()) return;
    auto next = current;
    // Null branches are skipped: in {A, null, B}, A leads to B and B back to A. The search ends at
    // the current weapon at the latest, which is not null.
    do {
        if (++next == bindInfo.end()) next = bindInfo.begin();
    } while (!*next);
    // A copy holds the record, even if a listener replaces bindInfo during the change.
    ChangeWeapon(Weapon(*next));
}

void RoleWeapon::ChangeWeaponForRecover(int weaponType) {
    tempUseWeaponType = weaponType;
    if (mCurrentWeapon && weaponType != WeaponType()) ShowWeaponType(weaponType);
}

void RoleWeapon::RecoverLastWeapon() {
    // With type 2 current and 5 shown, 2 is loaded again. Without a weapon the type is -1, which
    // only removes the models.
    if (WeaponType() < 0 || WeaponType() != tempUseWeaponType) ShowWeaponType(WeaponType());
}

void RoleWeapon::ShowWeaponType(int type) {
    if (type < 0)
        DestroyWeaponModel();
    else if (const Weapon weapon = FindWeaponByType(type))
        CreatWeaponModel(*weapon);
}

// Its models.

void RoleWeapon::CreatWeaponModel(const WeaponBindInfo& weapon) {
    DestroyWeaponModel();
    // An item may list more or fewer models than the kind has arm points; the surplus of either is
    // left out.
    for (std::size_t i = 0; i < std::min(weapon.modelID.size(), weapon.bindPos.size()); ++i) {
        auto* loader = m_LoaderLst.emplace_back(AssetsLoadManager::Instance().CreatSingleLoader()).get();
        loader->SetPriority(_Role->LoadPriority());
        loader->Load(weapon.modelID[i], 0, weapon.bindPos[i], this);
    }
}

// Runs for each model on its own, with the arm point that CreatWeaponModel gave the loader in par;
// a weapon of two models raises WeaponChangeEnd twice.
void RoleWeapon::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int, int id, const base::Variant& par) {
    engine::Node* go = Man::GameObj()->CreatGO(id);
    if (!go) return;
    go->SetLayer(CurrentRenderLayer());
    MonuntOnModel(
        weaponModel.emplace_back(WeaponModel{go, go->Get<WeaponInfo>(), static_cast<CHILD_ARM_POINT>(par.ToInt32())}));
    go->SetActive(RenderEnable());
    _Role->OnEvent(EventNotify::WeaponChangeEnd);
}

void RoleWeapon::MonuntOnModel(const WeaponModel& model) {
    engine::Node* hand = _Role->Body().GetArmTrans(model.bindPosType);
    // Without a hand the model stays unmounted until OnBodyChanged tries again.
    if (!model.go || !hand) return;
    model.go->SetParent(hand, false);
    // The scale is left alone, so the one from SetWeanponSacal outlasts a change of body.
    model.go->SetLocalPosition({});
    model.go->SetLocalRotation({});
}

void RoleWeapon::DestroyWeaponModel() {
    // Both lists are emptied before they are walked, so a call that comes back here finds nothing
    // to recycle or destroy twice.
    for (auto& loader : std::exchange(m_LoaderLst, {})) AssetsLoadManager::Instance().Recycle(loader);
    for (WeaponModel& model : std::exchange(weaponModel, {})) {
        if (!model.go) continue;
        model.go->SetParent(nullptr, false);
        model.go->SetLocalScale(base::Vec3::One);
        model.go->SetLayer(0);
        Man::GameObj()->DestroyGO(model.go);
    }
}

template<class F>
void RoleWeapon::ForEachModel(F change) {
    for (const WeaponModel& model : weaponModel)
        if (model.go) change(*model.go);
}

WEAPON_MATERIAL_TYPE RoleWeapon::WeaponMaterialType() const {
    return !weaponModel.empty() && weaponModel.front().weaponInfo ? weaponModel.front().weaponInfo->type
                                                                  : WEAPON_MATERIAL_TYPE::Blade;
}

bool RoleWeapon::HasWeaponModel(CHILD_ARM_POINT pos) const {
    return std::ranges::find(weaponModel, pos, &WeaponModel::bindPosType) != weaponModel.end();
}

void RoleWeapon::SetWeanponSacal(float scale) {
    ForEachModel([=](engine::Node& go) { go.SetLocalScale(base::Vec3::One * scale); });
}

// Hooks.

void RoleWeapon::OnSetRenderLayer(int layer) {
    ForEachModel([=](engine::Node& go) { go.SetLayer(layer); });
}

void RoleWeapon::OnRenderActive(bool active) {
    ForEachModel([=](engine::Node& go) { go.SetActive(active); });
}

void RoleWeapon::OnRender(bool bIsRender) { bIsRender ? UpdateDefaultWeapon() : DestroyWeaponModel(); }

void RoleWeapon::OnBeforeBodyChange() {
    // Detached, the models do not go with the old body; OnBodyChanged mounts them on the new one.
    ForEachModel([](engine::Node& go) { go.SetParent(nullptr, false); });
    if (std::exchange(hideWeapon, false)) ActiveRender(true);
}

void RoleWeapon::OnBodyChanged() {
    for (const WeaponModel& model : weaponModel) MonuntOnModel(model);
}

void RoleWeapon::OnChangeNewBody() {
    // Only the first of several calls in a row hides the weapons, as OnBeforeBodyChange makes up
    // for it with a single true.
    if (!std::exchange(hideWeapon, true)) ActiveRender(false);
}

void RoleWeapon::DestroyRender() {
    ClearCurrentWeapon();
    // Without a row, TakeModelsOfItem passes over these records; UpdateDefaultWeapon makes new
    // ones.
    for (const Weapon& weapon : bindInfo)
        if (weapon) weapon->Clear();
}

// Sets the state back without the WeaponChange event that ClearCurrentWeapon raises.
void RoleWeapon::OnRelease() {
    DestroyWeaponModel();
    bindInfo.clear();
    mCurrentWeapon = nullptr;
    currentItemID.reset();
    mCurrentUseWeaponType = -1;
    tempUseWeaponType = 0;
    mLastChangeTime = 0;
    hideWeapon = false;
}
