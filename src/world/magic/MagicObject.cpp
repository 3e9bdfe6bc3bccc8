/*
 * Carries a magic object through its life, from setup to its return to the pool. Spwan clears the
 * state of the last use, then the row and the creator's settings come in, Born starts it, and
 * Update ages it until End. End runs once, whoever calls for it, and tells the end handlers before
 * the harm record is dropped. On the way, targets are gathered from colliders, filtered by side
 * and state, and then harmed or reported to the target handlers.
 */
#include "world/magic/MagicObject.h"

#include "common/framework/Man.h"
#include "common/nodes/TransformObject.h"
#include "engine/device/Application.h"
#include "engine/physics/Physics.h"
#include "logic/config/ConfigTable.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/session/LogicClient.h"
#include "resources/tables/GameTable.h"
#include "world/battle/Battle.h"
#include "world/battle/BattleTarget.h"
#include "world/roles/FightTools.h"
#include "world/roles/RoleManager.h"
#include "world/scene/ScenesManager.h"

using base::Vec3;

std::string MagicObjectConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/MagicObject/";
}

void MagicObject::LoadConfigFromObject(const std::shared_ptr<LocalLogicData>& row) {
    _baseData = std::dynamic_pointer_cast<const MagicObjectData>(row);
    if (!_baseData) throw base::InvalidCast("the row is no MagicObjectData");
    // Copied from the row, so SetLifeTime can change it for this object alone.
    lifeTime = _baseData->lifeTime;
}

void MagicObject::SetHarmInfo(HarmInfo::Ptr info) {
    _harmInfo = std::move(info);
    if (_harmInfo) _harmInfo->isMoment = false;
}

void MagicObject::AddTargetHandle(MagicObjectHandleTarget handle, base::VariantList par) {
    handleTargetData.push_back({std::move(handle), std::move(par)});
}

void MagicObject::AddEndHandle(MagicObjectHandle handle, base::VariantList par) {
    handleEndData.push_back({std::move(handle), std::move(par)});
}

void MagicObject::SetObjBaseInfo(std::uint32_t objID, float speed, std::uint32_t ownerID) {
    constexpr int BulletRow = 104, AI_ACT_COLLIDE = 10;
    ObjectID = objID;
    MoveSpeed = speed;
    OwnerID = ownerID;
    // Stays -1 when the row has no such action, and NetIsValidTarget then accepts every role. With
    // several, the last one counts.
    m_CheckTargetType = -1;
    if (const auto row = GameTable::Instance().GetRow("SpecialObj", BulletRow))
        for (const auto& action : row->GetDBCList("AIActionArg"))
            if (action.IntValue == AI_ACT_COLLIDE) m_CheckTargetType = action.GetArg(0, -1);
}

void MagicObject::Enable(bool on) { OnEnable(enable = on); }

void MagicObject::Born() {
    Started = true;
    timeCount = 0;
    bornTime = Time();
    OnBorn();
    // An object that ended before or during its birth may have started something in OnBorn, so
    // OnEnded runs once more. Overrides must bear a second call.
    if (isDead) OnEnded(fades);
}

void MagicObject::Update() {
    if (isDead || !enable) return;
    base::Guard("magic object", [this] { OnUpdate(); }); // one that keeps failing still ages
    // OnUpdate may have ended it, hence the second test. Age grows by scaled time: with a life
    // time of 2 and a scale of 0.5 it lasts 4 seconds. Without a limit the count stands still.
    if (isDead || lifeTime <= 0 || (timeCount += DeltaTime()) < lifeTime) return;
    // Comes before Die, so the harm record and the end handlers are still there for a last blow.
    base::Guard("magic object", [this] { OnLifeEnd(); });
    Die();
}

void MagicObject::FixedUpdate() {
    if (!isDead && enable && Started) OnFixedUpdate();
}

void MagicObject::StepsDone() {
    if (!isDead && enable && Started) OnStepsDone();
}

void MagicObject::End(bool fade) {
    // The flag is set before the handlers run, so a handler that calls Die or Destroy does not
    // start the end again.
    if (std::exchange(isDead, true)) return;
    fades = fade;
    HandleEnd();
    OnEnded(fade);
}

void MagicObject::HandleEnd() {
    // The list is emptied first, so a handler may add others without upsetting the loop; those are
    // not called.
    for (const auto& [handle, par] : std::exchange(handleEndData, {}))
        base::Guard("end of a magic object", [&] { handle(*this, par); });
    _harmInfo.reset();
}

// Everything that the last use could have left behind is reset here. The flag fades needs no
// reset, since it is read only after End has set it.
void MagicObject::Spwan() {
    ID = m_CheckTargetType = 0;
    ObjectID = OwnerID = 0;
    MoveSpeed = lifeTime = bornTime = timeCount = 0;
    currentScale = localtimeScale = 1;
    enable = true;
    Started = isDead = false;
    SetCheckValue(GroupType::BadGuy, CheckTargetType::None);
}

void MagicObject::Recycle() {
    _owner = {};
    _harmInfo.reset();
    handleTargetData.clear();
    handleEndData.clear();
    pd.ClearProperty();
}

ITargetable* MagicObject::OwnerTarget() const {
    if (Role* role = _owner.As<Role>()) return role;
    return _owner.As<BattleTarget>();
}

bool MagicObject::IsFriendly(const ITargetable& target) const { return Battle::IsFriendly(_group, target); }

bool MagicObject::IsValidTarget(const ITargetable* target) const {
    const TransformObject* centre = target ? target->GetTargetTrans() : nullptr;
    if (!centre || !centre->IsValid() || target->IsDead() || !target->IsBattleTarget()) return false;
    using enum CheckTargetType;
    // Friend takes those for whom IsFriendly holds. Any value other than All, None and Friend
    // takes those for whom it does not.
    return _checkType == All || (_checkType != None && IsFriendly(*target) == (_checkType == Friend));
}

void MagicObject::HandleTarget(const TargetList& targets, Vec3 pos, int index) {
    const EventMagicObjHandleTarget event{this, pos, index, targets};
    for (std::size_t i = 0; i < handleTargetData.size(); ++i) {
        // Taken as a copy, because a growing list would move the handler while it runs. The size
        // is read anew each round, so added handlers still get this report.
        const auto [handle, par] = handleTargetData[i]; // it may add others
        handle(*this, event, par);
    }
}

// Targets write to the record that hits them, and a hit may end this object.
void MagicObject::Harm(const TargetList& targets) {
    if (_harmInfo && !targets.empty()) Battle::Harm(*_harmInfo->Clone(), targets);
}

void MagicObject::Harm(const TargetList& targets, Vec3 sourcePoint) {
    // The point stays in the record, so a later Harm without one carries it too.
    if (_harmInfo) _harmInfo->harmSourcePoint = sourcePoint;
    Harm(targets);
}

TargetList MagicObject::TargetsInSphere(Vec3 pos, float radius) {
    TargetList targets;
    for (const engine::Collider* collider : engine::Physics::OverlapSphere(pos, radius, engine::HurtLayers))
        if (ITargetable* target = FightTools::GetTargetFromCollider(collider)) targets.emplace_back(target);
    return targets;
}

TargetList MagicObject::GetValidTarget(TargetList targets) const {
    std::erase_if(targets, [this](const auto& target) { return !IsValidTarget(target.Get()); });
    return targets;
}

// Goes by side alone: unlike GetValidTarget it heeds neither the check type nor whether the target
// is dead.
TargetList MagicObject::GetEnemyTarget(TargetList targets) const {
    std::erase_if(targets, [this](const auto& target) { return !target || IsFriendly(*target); });
    return targets;
}

void MagicObject::ExplodeAmong(Vec3 pos, float radius) {
    // Both lists are made before the harm. Targets killed by the blow would fail IsValidTarget
    // afterwards and go unreported.
    const TargetList all = TargetsInSphere(pos, radius), valid = GetValidTarget(all);
    Harm(GetEnemyTarget(all), pos);
    HandleTarget(valid, pos);
}

bool MagicObject::NetIsValidTarget(const Role& role) const {
    return m_CheckTargetType < 0 || role.Obj_Type() == m_CheckTargetType;
}

bool MagicObject::SendTargetMsg(const ITargetable& target) const {
    const Role* role = Battle::IsPVPBattle() ? target.OwnerRole() : nullptr;
    if (!role || role->ID() == OwnerID) return false;
    // On this type of map only the client whose current role is the owner reports a touch, and
    // only for the type of role that is wanted.
    if (Man::Scene()->mapInfo.MapType == EnumMapType_PVP_3v3Top &&
        !(NetIsValidTarget(*role) && Man::Roles()->IsCurrentRole(OwnerID)))
        return false;
    auto* logic = ClientLogic::FindLogicModule<ClientLogic::BaseLogic>();
    if (logic) logic->TouchSpecialObj_Request(role->ID(), ObjectID);
    return logic;
}

void MagicObject::DoShake(int index, Vec3 pos) const {
    const std::vector<int>& shakes = _baseData->shakeID;
    // With shakes {0, 7}, index 1 gives 7, while 0 and 2 give none. The index must not be
    // negative.
    const int shake = index < std::ssize(shakes) ? base::At(shakes, index) : 0;
    if (shake != 0) Battle::StartShake(_owner.As<Role>(), shake, pos);
}

base::Color MagicObject::GetWaringAreaColor() const {
    const Role* player = Man::Roles()->Current();
    return player && player->Group() == _group ? base::Color{0, 0.89f, 0, 0.21f} : base::Color{0.86f, 0, 0, 0.52f};
}
