/*
 * Runs a pooled character between the avatar that shows it and the server's object, which is
 * looked up by id whenever it is needed. A beat updates the present action, then the base class,
 * then the logics, and last sees to a delayed removal. ChangeAction swaps the action and leaves
 * its parameters in m_ActionData, where the shared action objects read them. The logic box
 * outlives CleanUp, so Create fills it only once, and Init, PreLoad and OnLoad rely on Create
 * having run.
 */
#include "presentation/characters/Character.h"

#include "common/geometry/ClientTools.h"
#include "logic/support/Debug.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterAILogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/objects/ComMotion.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/hud/RoleHeadPanel.h"

namespace Client {

using base::Ref;
using Engine::ACTION_TYPE;

namespace {
/// The server's speeds are hundredths.
float SpeedOf(const ClientLogic::ClientObj& object) { return static_cast<float>(object.GetMoveSpeed()) * 0.01f; }

/// The server's object of a rider goes where the vehicle does, and what is near him is near that.
void FollowVehicle(Character& rider) {
    // A rider counts as arrived, so without this HeartBeat_Move would leave his logic position
    // where it was while the vehicle drives on.
    const auto object = rider.GetClientLogicObj();
    if (object && object->GetVehicleObjID() != INVALID_ID && World())
        rider.UpdateLogicPosition(World()->GetClientPosition(object->GetPos()));
}
} // namespace

// Resets what CleanUp leaves alone: the action parameters, the state bits and the panel flag.
// Until then a pooled character still answers IsDie() as in its last life.
void Character::PreCreate(std::uint32_t unique_id, int model_id, Engine::Characters::CsAvatar* avatar) {
    CsCharacter::PreCreate(unique_id, model_id, avatar);
    m_ActionData.CleanUp();
    m_CharState = CCHAR_STATE_NORMAL;
    m_IsUIRole = false;
}

void Character::Create() {
    if (!m_LogicBox) {
        // Made here and not in a constructor, where these two virtual calls would not reach a
        // derived class. The box must be in place first, because RegisterLogic writes into it.
        m_LogicBox = NewLogicBox();
        OnLogicEventRegister();
    }
    if (BoundAvatar()) CsCharacter::Create();
}

std::unique_ptr<Common::ObjLogicBox> Character::NewLogicBox() const {
    return std::make_unique<Common::ObjLogicBox>(LOGIC_CHARACTER_END);
}

// UseSkillLogic, CombatLogic and MoveLogic cast statically by these ids, so whatever is registered
// under them must be of the class named here or derived from it.
void Character::OnLogicEventRegister() {
    RegisterLogic<CharacterBaseLogic>(LOGIC_CHARACTER_BASE);
    RegisterLogic<CharacterUseSkillLogic>(LOGIC_CHARACTER_USE_SKILL);
    RegisterLogic<CharacterAILogic>(LOGIC_CHARACTER_AI);
    RegisterLogic<CharacterCombatLogic>(LOGIC_CHARACTER_COMBAT);
    RegisterLogic<CharacterMoveLogic>(LOGIC_CHARACTER_MOVE);
}

void Character::Init() {
    const auto object = GetLogicObj();
    // Read before the logics' Init, so that they can already use GetShape(). It is 0 without an
    // object, and isn't read again during this life.
    shape_ = object ? object->GetShape() : 0;
    if (auto* logics = GetLogicBox()) logics->Init();
}

void Character::PreLoad() {
    if (auto* logics = GetLogicBox()) logics->PreLoad();
}

void Character::OnLoad() {
    if (auto* logics = GetLogicBox()) logics->OnLoad();
}

void Character::CleanUp() {
    CsCharacter::CleanUp();
    // Dropped without its EndAction, so neither an idle nor an end event follows from here.
    m_Action = nullptr;
    m_ActionEnded = m_Visible = isBodyShown_ = hasPlate_ = true;
    m_CharType = CCHAR_TYPE_NONE;
    m_IsDelayDestroy = false;
    if (m_LogicBox) m_LogicBox->CleanUp();
    // Only forgotten, not detached one by one as RemoveModelList would do.
    m_VisualModelList.clear();
}

void Character::HeartBeat(std::uint32_t tick) {
    const base::Life life = Life(); // each step may reach scripts, and these may end it
    if (m_Action) m_Action->UpdateAction(*this);
    if (life.IsCurrent()) CsCharacter::HeartBeat(tick);
    if (life.IsCurrent() && m_LogicBox) m_LogicBox->HeartBeat(tick);
    // With DelayDestroy(500) at tick 10000 the time is 10500: a beat at 10490 returns here, one at
    // 10510 goes on to the removal.
    if (!life.IsCurrent() || !m_IsDelayDestroy || tick < m_DelayDestroyTime) return;
    // Cleared first, so that nothing reached from DestroyChar finds the removal still due. That
    // call stays last, since the character may be back in the pool after it.
    m_IsDelayDestroy = false;
    CharacterManager::Instance().DestroyChar(GetUniqueID(), false);
}

bool Character::HeartBeat_Move(std::uint32_t now_tick) {
    if (IsArrived()) {
        if (BoundAvatar() && BoundAvatar()->IsUseVehicle()) FollowVehicle(*this);
        return true;
    }
    const auto object = GetClientLogicObj();
    // Read anew with each beat, so that a change of speed takes effect in the middle of a walk:
    // 450 from the server gives 4.5.
    if (object) SetMoveSpeed(SpeedOf(*object));
    CsCharacter::HeartBeat_Move(now_tick);
    BringObjectAlong();
    if (object) object->SetDir(Common::ClientTools::ConvertClientAngle(GetEulerAngles().y));
    return IsArrived();
}

// LastParam3 is a landing only during ACTION_HURT, and zero means that the blow throws nobody. If
// the body is at (10, 2, 5) on its way to (12, 0, 5), the object gets x 12 and z 5, not the point
// in the air.
void Character::BringObjectAlong() const {
    const base::Vec3 landing = m_ActionData.LastParam3;
    const bool isThrown = GetActionType() == ACTION_HURT && landing != base::Vec3::Zero;
    const base::Vec3 place = isThrown ? landing : GetPosition(true);
    if (const auto object = GetClientLogicObj()) object->SetPos({place.x, place.z}, true);
}

void Character::PutTo(base::Vec3 place) {
    // While a motion carries the body, a plain SetPosition would be undone by that motion, so the
    // motion gets the new goal instead. The dead are simply set down.
    if (auto* avatar = BoundAvatar(); avatar && avatar->IsWaitMove() && !IsDie()) {
        UpdateLogicPosition(place);
        avatar->Motion().RedirectTo(place);
    } else {
        SetPosition(place, true, false);
    }
    // Otherwise the end of a blow or a leap, which puts the body at LastParam3, would bring it
    // back to the old landing.
    MoveLanding(place);
}

void Character::MoveLanding(base::Vec3 place) {
    // Zero stays zero, or a blow without a flight would turn into one.
    if (base::Vec3& landing = m_ActionData.LastParam3; landing != base::Vec3::Zero) landing = place;
}

void Character::DelayDestroy(std::uint32_t delay_time) {
    m_IsDelayDestroy = true;
    m_DelayDestroyTime = ClientLogic::TimeAPI::GetTick() + delay_time;
}

Ref<ClientLogic::ClientObj> Character::GetLogicObj(std::uint32_t unique_id) {
    return LogicObjects().GetClientObj(unique_id);
}
Ref<ClientLogic::ClientLogicObj> Character::GetClientLogicObj(std::uint32_t unique_id) {
    return LogicObjects().GetClientLogicObj(unique_id);
}
Ref<ClientLogic::ClientMonster> Character::GetClientMonster() const {
    return IsMonster() ? LogicObjects().GetClientMonster(GetUniqueID()) : nullptr;
}
Ref<ClientLogic::ClientSpecialObj> Character::GetClientSpecialObj() const {
    return IsSpecialObj() ? LogicObjects().GetClientSpecialObj(GetUniqueID()) : nullptr;
}

bool Character::IsVehicle() const {
    const auto monster = GetClientMonster();
    return monster && monster->GetMonsterType() == ClientLogic::MONSTER_VEHICLE;
}

bool Character::HasClientConfig(std::string_view key) const {
    const auto monster = GetClientMonster();
    return monster && monster->GetConfig() && monster->GetConfig()->GetSubDBC_BOOL("ClientConfig", key, false);
}

void Character::UpdateCobmatState() {
    const auto object = GetClientLogicObj();
    if (object && object->GetBehaviorFlag().Get(BEHAVIOR_IN_COMBAT)) SetState(CCHAR_STATE_COMBAT);
}

bool Character::IsInTransimission() const {
    const auto object = GetClientLogicObj();
    return object && object->GetBehaviorFlag().Get(BEHAVIOR_IN_TRANSMISSION);
}

float Character::GetSpeed() const {
    const auto object = GetClientLogicObj();
    return object ? SpeedOf(*object) : UsualSpeed;
}

void Character::ChangeAction(int action_type, int param0, int param1, float param2, base::Vec3 param3,
                             base::Vec3 param4) {
    // A type out of range is refused before anything has ended, so the present action goes on.
    if (action_type < ACTION_NONE || action_type >= ACTION_DEFINE_NUM) return;
    const base::Life life = Life();
    // The old action decides whether its end may fall back to idle or death. If it may, that
    // fallback is a nested ChangeAction, which returns before the parameters below are written.
    if (m_Action && !m_ActionEnded)
        m_Action->EndAction(*this, m_Action->IgnoreBreakAction(*this, action_type, GetActionType()));
    if (!life.IsCurrent()) return;

    CharacterAction& data = m_ActionData;
    // Written between the end of the old action and the start of the new one: the end of a blow or
    // a leap still reads its own LastParam3, and BeginAction reads the new values.
    data.LastActionType = action_type;
    data.LastParam0 = param0;
    data.LastParam1 = param1;
    data.LastParam2 = param2;
    data.LastParam3 = param3;
    data.LastParam4 = param4;
    if (action_type == ACTION_USE_NORMAL_ATTACK)
        data.InitUseCastSpell(static_cast<std::uint32_t>(param0), static_cast<std::uint32_t>(param1), param3);
    if (action_type == ACTION_MOVE) data.InitMoveTo(0);

    const Action::ActionBase* action = CharacterActionManager::Instance().GetAction(action_type);
    if (!action) return;
    // Asked after the end above, which may have put idle in between. A move upon a move skips that
    // idle, so old is ACTION_MOVE, is_reset is false and the run animation isn't started over.
    const ACTION_DEFINE old = GetActionType();
    m_Action = action;
    action->BeginAction(*this, action->IsResetAction(action_type, old));
}

Common::ObjLogicBox* Character::GetLogicBox() const {
    if (!m_LogicBox) ClientLogic::Debug::LogError("m_logicBox==null");
    return m_LogicBox.get();
}

CharacterUseSkillLogic& Character::UseSkillLogic() const {
    return OwnLogic<CharacterUseSkillLogic>(LOGIC_CHARACTER_USE_SKILL);
}
CharacterCombatLogic& Character::CombatLogic() const { return OwnLogic<CharacterCombatLogic>(LOGIC_CHARACTER_COMBAT); }
CharacterMoveLogic& Character::MoveLogic() const { return OwnLogic<CharacterMoveLogic>(LOGIC_CHARACTER_MOVE); }

void Character::CharacterUpdateAvator(int avatar_id, bool isShowHead) {
    // With the same model nothing happens at all, so a different isShowHead isn't noted either.
    if (avatar_id == GetModelID()) return;
    base::Guard("change of a character's model", [&] {
        ChangeAvatar(avatar_id);
        m_IsShowHead = isShowHead;
        // Fetched after ChangeAvatar, as that may have replaced the avatar or left none.
        auto* avatar = BoundAvatar();
        if (!avatar) return;
        if (RoleHeadPanel* plate = avatar->HeadPanel())
            plate->UpdateRender();
        else
            avatar->LoadHeadUI();
        if (avatar_id != 0) {
            UpdateModelList();
        } else {
            RemoveModelList();
            DoRemoveFashionEffect();
        }
        ShowBody(avatar_id != 0);
        // Apart from players, the plate comes and goes with the body. A monster that gets model 0
        // has its plate switched off once; the next real model switches it on again.
        if (!IsPlayer() && std::exchange(hasPlate_, isBodyShown_) != isBodyShown_)
            avatar->GetHeadPanelSwicher().Enable(hasPlate_);
    });
}

// ShowBody and SetVisible throw the same counted switch, but each keeps its own flag. A body
// hidden by both needs both to show it again, and a repeated call with the same value changes
// nothing.
void Character::ShowBody(bool show) {
    if (std::exchange(isBodyShown_, show) != show && BoundAvatar()) BoundAvatar()->ActiveRender(show);
}

void Character::SetVisible(bool is_visible) {
    if (std::exchange(m_Visible, is_visible) != is_visible && BoundAvatar()) BoundAvatar()->ActiveRender(is_visible);
}

void Character::AddModel(int equip_slot, int arm_point, int visual_id) {
    auto* avatar = BoundAvatar();
    if (!avatar) return;
    // The arm point is kept because RemoveModel is told only the slot; one slot may have several
    // entries.
    m_VisualModelList.push_back({equip_slot, arm_point});
    avatar->AttachGO(static_cast<CHILD_ARM_POINT>(arm_point), visual_id);
}

void Character::RemoveModel(int equip_slot) {
    // The predicate also detaches, which works because it is applied exactly once to each entry.
    std::erase_if(m_VisualModelList, [&](VisualModel model) {
        if (model.equip_slot != equip_slot) return false;
        if (BoundAvatar()) BoundAvatar()->DetachGO(static_cast<CHILD_ARM_POINT>(model.arm_point));
        return true;
    });
}

// The last entry matches at least its own slot, so each round shortens the list and the loop ends.
void Character::RemoveModelList() {
    while (!m_VisualModelList.empty()) RemoveModel(m_VisualModelList.back().equip_slot);
}

void Character::PlayInterlude(const ClientLogic::ClientInterludeAction& interlude) {
    // The elapsed milliseconds become the start time in seconds: 1500 joins the motion at 1.5. The
    // dead are left out, or it would replace their death motion.
    if (interlude.ActionID != INVALID_ID && !IsDie())
        SetMotion_Template(interlude.ActionID, static_cast<float>(interlude.ElaspedTick) * 0.001f);
}

void Character::SetIdleAnimation() { SetMotion_Template(ACTION_TYPE::IDLE, 0); }
void Character::SetMoveAnimation() { SetMotion_Template(ACTION_TYPE::RUN, 0); }
void Character::SetDieAnimation() { SetMotion_Template(ACTION_TYPE::DIE, 0); }

} // namespace Client
