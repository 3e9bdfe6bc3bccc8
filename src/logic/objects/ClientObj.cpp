/*
 * Keeps the state of scene objects and, for logic objects, a record of the base information beside
 * it. Records pass through ClientLogicObj::LoadBaseInfo into that record and from there into the
 * ClientObj fields; the setters for level, speed and direction write both places. The distance
 * moved is not stored but worked out from a tick and the speed. Computed properties live in a
 * shared box that NewPropertyBox must make before InitPropertyUpdateBox registers the percentage
 * rules; a changed percentage marks its property as due for a flush.
 */
#include "logic/objects/ClientObj.h"

#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicClient.h"

#include <algorithm>

namespace ClientLogic {

namespace {

int64_t AddPercentage(int64_t value, int32_t tenThousandths) {
    // For a value of 1000 and a percentage of 1500, 150 goes to UpperBound, and its result is
    // added to 1000.
    return value + ValueHelper::UpperBound(static_cast<float>(value * tenThousandths) / 10000);
}

} // namespace

void ClientObj::SetPos(const POS& pos, bool force) {
    if (force) m_ScenePos.SetPos(pos);
}

void ClientObj::OnMoveTo(const POS& dest_pos, const POS& scr_pos) {
    m_MoveInfo = {TimeAPI::GetTick(), scr_pos, dest_pos};
    // Taking the start tick of the move, with nothing carried over, makes the distance begin at
    // zero.
    speedTick_ = m_MoveInfo.StartTick;
    movedBefore_ = 0;
}

void ClientObj::OnMoveEnd(const POS& stop_pos, bool force) {
    // Without force the position stays as it was, yet the move still ends.
    SetPos(stop_pos, force);
    m_MoveInfo.CleanUp();
}

float ClientObj::GetMovedDistance() const {
    constexpr float PerTick = 0.01f * 0.001f; // speeds are hundredths of a unit in a second
    // At speed 500, 2000 ticks add 2000 * 0.00001 * 500 = 10 units to what was covered before the
    // last change of speed.
    return movedBefore_ + static_cast<float>(TimeAPI::GetTick() - speedTick_) * PerTick * m_Speed;
}

void ClientObj::SetMoveSpeed(uint16_t speed) {
    // The distance must be banked before m_Speed changes, or the new speed would count for the
    // past as well. After 1000 ticks at 300 this stores 3; 500 more ticks at 600 add 3, giving 6
    // rather than 9.
    movedBefore_ = GetMovedDistance();
    speedTick_ = TimeAPI::GetTick();
    m_Speed = speed;
}

float ClientObj::GetHPPct() const {
    const int64_t max = GetRealMaxHP();
    return max == 0 ? 0 : static_cast<float>(static_cast<double>(GetRealHP()) / static_cast<double>(max));
}

void ClientObj::LoadBaseInfo(const PDLogicObjBaseInfo& input) {
    m_ObjID = input.ObjID;
    m_CurHP = input.CurHP;
    m_MaxHP = input.MaxHP;
    m_StoreHP = input.StoreNum;
    m_MaxStoreHP = input.StoreMaxNum;
    // This call and the next are virtual: on a logic object they reach the overrides, which write
    // the same values back into its record.
    SetDir(input.Dir);
    SetMoveSpeed(input.Speed);
}

void ClientObj::CleanUp() {
    m_ObjID = INVALID_ID;
    m_SceneID = INVALID_ID;
    m_ScenePos.CleanUp();
    m_SceneKey.CleanUp();
    m_Name.clear();
    m_OrgName.clear();
    m_CurHP = m_MaxHP = 0;
    m_Level = m_Speed = 0;
    m_MoveInfo.CleanUp();
}

std::string ClientObj::ToString() const {
    const char* kind = IsPlayer() ? "玩家:" : IsMonster() ? "怪物:" : IsSpecialObj() ? "设施:" : "未知:";
    return kind + m_Name + "\r\n" + m_ScenePos.ToString() + "\r\nrealmaxhp:" + std::to_string(GetRealMaxHP()) +
           "\r\nrealhp:" + std::to_string(GetRealHP()) + "\r\n";
}

void ClientLogicObj::HeartBeat(uint32_t /*tick*/) {
    const bool isRiding = m_VehilceObjID != INVALID_ID;
    // The vehicle takes precedence, so a controller is followed only while there is no vehicle.
    const uint32_t followed = isRiding ? m_VehilceObjID : m_ControlObjID;
    if (followed == INVALID_ID) return;
    const auto leader = LogicObjects().GetClientLogicObj(followed);
    // Staying put when the leader is near keeps OnMoveEnd from cancelling a move over a tiny
    // difference.
    if (!leader || GetPos().DistIsNear(leader->GetPos(), 0.1f)) return;
    OnMoveEnd(leader->GetPos(), true); // whoever is carried has left his own way
    // Only a rider turns with its leader; a controlled object keeps its own direction.
    if (isRiding) SetDir(leader->GetDir());
}

void ClientLogicObj::LoadBaseInfo(const PDLogicObjBaseInfo& input) {
    // UpdateBaseInfo passes the object's own record, which needs no copy.
    if (&input != &m_BaseInfo) m_BaseInfo.CopyFrom(input);
    ClientObj::LoadBaseInfo(m_BaseInfo);
}

void ClientLogicObj::UpdateBaseInfo(const PDLogicObjBaseInfo& update) {
    // Merging first lets the load see a complete record, not just the fields that the update
    // carries.
    m_BaseInfo.CopyChanged(update);
    LoadBaseInfo(m_BaseInfo);
}

void ClientLogicObj::SetLevel(uint16_t level) {
    ClientObj::SetLevel(level);
    m_BaseInfo.Level = level;
}

void ClientLogicObj::SetMoveSpeed(uint16_t speed) {
    // GetMoveSpeed reads the record but GetMovedDistance uses the base field, so both need the new
    // speed.
    ClientObj::SetMoveSpeed(speed);
    m_BaseInfo.Speed = speed;
}

void ClientLogicObj::SetDir(float dir) {
    ClientObj::SetDir(dir);
    m_BaseInfo.Dir = dir;
}

const std::vector<ClientEffectParam>& ClientLogicObj::GetEffectList() const {
    // The list is rebuilt on each call, so a reference from an earlier call shows the new
    // contents, and iterators into it do not survive. Changing these copies leaves the real
    // effects alone.
    m_ListedEffects.clear();
    for (const auto& eff : m_EffectList) m_ListedEffects.push_back(*eff);
    return m_ListedEffects;
}

void ClientLogicObj::AddEffectInfo(const ClientEffectParam& eff) {
    for (const auto& present : m_EffectList)
        if (present->Equals(eff)) return present->CopyFrom(eff);
    m_EffectList.push_back(std::make_shared<ClientEffectParam>(eff));
}

bool ClientLogicObj::RemoveEffectInfo(uint64_t eff_ins_id) {
    // Only the list's share is given up; an effect that someone still holds lives on.
    return std::erase_if(m_EffectList, [&](const auto& eff) { return eff->EffectInsID == eff_ins_id; }) > 0;
}

bool ClientLogicObj::IsHasEffectInfo(uint64_t eff_ins_id) const {
    return std::ranges::any_of(m_EffectList, [&](const auto& eff) { return eff->EffectInsID == eff_ins_id; });
}

std::shared_ptr<ClientEffectParam> ClientLogicObj::ShareEffect(uint16_t effect_id) const {
    for (const auto& eff : m_EffectList)
        if (eff->EffectID == effect_id) return eff;
    return nullptr;
}

void ClientLogicObj::NewPropertyBox() { m_PropertyBox = std::make_shared<PropertyBoxes>(); }

void ClientLogicObj::CleanUpPropertyBox() {
    m_PropertyBox.reset();
    // From here on IsSingleLogicObj returns false.
    m_SingleLogicData.reset();
}

void ClientLogicObj::InitPropertyUpdateBox() {
    PropertyUpdaterBox& updaters = base::Deref(m_PropertyBox, "property box").updaters;
    // Ties each pair together in both directions: the property is computed with the percentage,
    // and a change of the percentage marks the property as due.
    const auto grow = [&](int32_t pid, int32_t percentage, auto function, auto listener) {
        updaters.RegisterUpdate(pid, {this, function}, OS_FUNC0, 0, percentage, INVALID_ID, 0);
        updaters.GetUpdater(percentage).OnUpdate = {this, listener};
    };
    using Self = ClientLogicObj;
    grow(PropertyType::MAX_HP, PropertyType::MAX_HP_PCT, &Self::MaxHPPct_MaxHP, &Self::OnUpdate_MaxHpPct);
    grow(PropertyType::PHY_ATK, PropertyType::PHY_ATK_PCT, &Self::PhyAtkPct_PhyAtk, &Self::OnUpdate_PhyAtkPct);
    grow(PropertyType::PHY_DEF, PropertyType::PHY_DEF_PCT, &Self::PhyDefPct_PhyDef, &Self::OnUpdate_PhyDefPct);
}

int64_t ClientLogicObj::MaxHPPct_MaxHP(const PropertyLogicBox& data_box, int64_t cur) const {
    return AddPercentage(cur, data_box.GetPropValue(PropertyType::MAX_HP_PCT));
}
int64_t ClientLogicObj::PhyAtkPct_PhyAtk(const PropertyLogicBox& data_box, int64_t cur) const {
    return AddPercentage(cur, data_box.GetPropValue(PropertyType::PHY_ATK_PCT));
}
int64_t ClientLogicObj::PhyDefPct_PhyDef(const PropertyLogicBox& data_box, int64_t cur) const {
    return AddPercentage(cur, data_box.GetPropValue(PropertyType::PHY_DEF_PCT));
}

// The listeners only set a flag; the value itself is worked out by MaxHPPct_MaxHP and its
// siblings.
void ClientLogicObj::OnUpdate_MaxHpPct(int32_t, int64_t, int64_t) { SetPropertyDue(PropertyType::MAX_HP); }
void ClientLogicObj::OnUpdate_PhyAtkPct(int32_t, int64_t, int64_t) { SetPropertyDue(PropertyType::PHY_ATK); }
void ClientLogicObj::OnUpdate_PhyDefPct(int32_t, int64_t, int64_t) { SetPropertyDue(PropertyType::PHY_DEF); }

void ClientLogicObj::SetPropertyDue(int32_t pid) {
    // An earlier listener of the same flush may have cleaned the object.
    if (m_PropertyBox) m_PropertyBox->updaters.SetUpdateFlag(pid);
}

void ClientLogicObj::FlushProperty(int32_t pid) {
    // This local share keeps the box alive until the flush returns, even if a listener calls
    // CleanUp and the member is reset.
    const auto box = m_PropertyBox;
    if (!box) return;
    if (pid == -1)
        box->updaters.FlushAll();
    else
        box->updaters.Flush(pid);
}

void ClientLogicObj::CleanUp() {
    ClientObj::CleanUp();
    m_CharGUID = INVALID_ID;
    m_BaseInfo.CleanUp();
    m_MainTargetID = INVALID_ID;
    ClearEffectInfo();
    m_EffectIDList.CleanUp();
    m_CampRelation = 0;
    // With the altered camp at -1, GetRealCampID goes back to m_CampID.
    m_CampID = m_AlterCampID = -1;
    m_ControlObjID = m_VehilceObjID = INVALID_ID;
    CleanUpPropertyBox();
}

std::string ClientLogicObj::ToString() const {
    const std::string guid = IsPlayer() ? "CharGUID:" + std::to_string(m_CharGUID) + "\r\n" : "";
    return guid + ClientObj::ToString() + m_BaseInfo.ToString() + "CampID:" + std::to_string(m_CampID);
}

} // namespace ClientLogic
