/*
 * Turns combat events into what a character does and where he stands: casts, broken casts, blows,
 * effects, death and revival. OnCastSpell is the longest path: it ends the walk or lets it go on,
 * turns him to the aim, moves the logic object with Displace and leaves the motion to
 * CastSpell_NormalSkill. Skills for which IsMoveCast holds keep him walking, with just a glance at
 * the target that HeartBeat ends. The logic object and the visible character are placed by
 * separate calls, so a change to one must keep the other in step.
 */
#include "presentation/combat/CharacterCombatLogic.h"

#include "logic/modules/combat/CombatLogic.h"
#include "logic/support/Debug.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/characters/CharacterEventArgs.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/WorldAccess.h"
#include "ui/hud/RoleHeadPanel.h"

namespace Client {

using base::Vec3;
using ClientLogic::POS;
using ClientLogic::RowData;
using ClientLogic::RowPtr;
using enum CHARACTGER_EVENT;

namespace {

void OpenWindows(CharacterUseSkillLogic& skills, const RowData& skill) {
    const int busy = skill.GetInt("BusyFPS", 0) + skill.GetInt("ClientFixBusyFPS", 0);
    // The total is never shorter than the busy time: 20 and 4 busy frames make 24, and a total of
    // 18 is raised to 24. A length of zero or less sets nothing.
    const int total = std::max(skill.GetInt("TotalFPS", 0), busy);
    const int index = skill.GetSubDBC_Int("ClientOptionSet", "C_CLIENT_TIME_ID", 0);
    if (busy > 0) skills.SetBusyTick(static_cast<std::uint32_t>(busy), index);
    if (total > 0) skills.SetTotalTick(static_cast<std::uint32_t>(total), index);
}

/// Whether an action stage takes the whole body.
bool IsMainMotion(int motion) {
    const RowPtr first = Config().GetRow("Actions", motion);
    return first && first->GetByte("Layer", 0) == 1;
}

int CampOf(const Character& character) {
    const auto object = character.GetLogicObj();
    return object ? object->GetCampID() : -1;
}

} // namespace

bool CharacterCombatLogic::IsMoveCast(std::uint32_t skill_id) {
    const RowPtr skill = Config().GetSkillTemplateConfBySkillID(skill_id);
    return skill && skill->GetSubDBC_BOOL("Option", "C_MOVE_CAST", false);
}

void CharacterCombatLogic::Displace(ClientLogic::ClientLogicObj* object, const POS& pos, bool walks_on) {
    if (!object || !pos.IsValid()) return;
    // The goal is read before OnMoveEnd ends the move it belongs to; afterwards the object can set
    // out for it again from the new place.
    const POS goal = object->GetMovingInfo().DestPos;
    object->OnMoveEnd(pos, true);
    if (walks_on) object->OnMoveTo(goal, pos);
}

void CharacterCombatLogic::CleanUp() {
    // Clears the target without raising TARGET_CHANGE, unlike SetTargetID.
    m_BeAttacker = m_Attacker = m_SpellSkillID = m_CurrentTargetID = None;
    glance_.reset();
}

void CharacterCombatLogic::HeartBeat(std::uint32_t tick) {
    constexpr std::uint32_t GlanceTime = 500;
    if (!glance_ || !glance_->IsTimeout(tick, GlanceTime, false)) return;
    glance_.reset();
    // Other characters have no stick and simply look ahead again. A main player who is steered but
    // stands still keeps his direction.
    const Vec3 stick = m_Owner.IsMainPlayer() ? Command().GetMotionDirection() : Vec3();
    if (stick == Vec3::Zero)
        m_Owner.LookAhead();
    else if (!m_Owner.IsArrived()) // along a wall he looks as he is steered
        m_Owner.SetDirection(m_Owner.GetPosition(true) + stick, true);
}

void CharacterCombatLogic::OnCastSpell(std::uint32_t caster_id, std::uint32_t target_id, std::uint32_t skill_id,
                                       const POS& server_pos, const POS& goto_pos) {
    // Stands before the checks that may return, so a recorded skill is cleared even without a
    // world or a row for it.
    if (m_Owner.IsMainPlayer() && skill_id == m_Owner.UseSkillLogic().GetNextSkillID())
        m_Owner.DoEvent(CHARACTER_CLEAR_RECORD_SKILL, base::ObjectRef(&m_Owner));
    StageWorld* world = World();
    if (!world) return;
    const RowPtr skill = Config().GetSkillTemplateConfBySkillID(skill_id);
    if (!skill) return ClientLogic::Debug::LogErrorFormat("skill_template技能id找不到模板配置:{0}", skill_id);
    const base::Ref<Character> caster = FindChar(caster_id);
    // TakeAnswer is asked before the kind of skill is looked at, so the answer is also taken up by
    // a cast on the move, which leaves the route alone.
    const bool endsRoute = caster && caster->IsMainPlayer() && caster->UseSkillLogic().TakeAnswer();
    if (caster && !IsMoveCast(skill_id)) {
        if (endsRoute) world->GetRouteManager().WorldRoute_CleanUp();
        if (caster) caster->MoveLogic().MoveEnd();
    }
    m_SpellSkillID = skill_id;

    const auto onGround = [&](const POS& pos) { return pos.IsValid() ? world->GetClientPosition(pos) : Vec3(); };
    const Character* target = FindChar(target_id);
    const Vec3 aim = target ? target->GetPosition(true) : onGround(server_pos);
    // He turns when the skill selects a target and that is somebody else, or, with no character
    // for it, when the cast names a place. The option holds unless the row denies it, and special
    // objects don't turn.
    if (skill->GetInt("TargetSelectType", 0) != 0 && (target ? target != &m_Owner : aim != Vec3::Zero) &&
        skill->GetSubDBC_BOOL("Option", "C_OPTION_USE_INPUT_DIR", true) && !m_Owner.IsSpecialObj()) {
        m_Owner.FaceTo(aim, true);
        if (IsMoveCast(skill_id)) glance_.emplace();
    }
    Displace(m_Owner.GetClientLogicObj().Get(), goto_pos, !m_Owner.IsArrived());
    CastSpell_NormalSkill(skill_id, target_id, aim, onGround(goto_pos));
    if (m_Owner.IsMainPlayer()) OpenWindows(m_Owner.UseSkillLogic(), *skill);
}

void CharacterCombatLogic::CastSpell_NormalSkill(std::uint32_t skill_id, std::uint32_t target_id, Vec3 target_pos,
                                                 Vec3 target_goto_pos) {
    const RowPtr skill = Config().GetSkillTemplateConfBySkillID(skill_id);
    if (!skill) return;
    const int motion = Config().GetSkillActionBySkillID(skill_id);
    if (IsMoveCast(skill_id)) {
        if (motion == -1) return;
        if (target_goto_pos != Vec3::Zero) {
            m_Owner.UpdateLogicPosition(target_goto_pos);
            m_Owner.MoveLanding(target_goto_pos);
            if (auto* avatar = m_Owner.BoundAvatar()) avatar->SetTargetPos(target_goto_pos);
        }
        m_Owner.SetMotion_CommonAction(motion, 0);
    } else if (motion == -1) {
        m_Owner.ChangeAction(ACTION_IDLE);
    } else {
        m_Owner.ChangeAction(ACTION_SPELL_CASTING, motion, static_cast<int>(target_id), 0, target_goto_pos, target_pos);
        m_Owner.SetState(CCHAR_STATE_CASTING_SPELL);
    }
}

bool CharacterCombatLogic::CastSpell_SpeicalSkill(std::uint32_t skill_id, Vec3 target_goto_pos) {
    constexpr int ShadowStrike = 2, FourthKind = 5;
    const RowPtr row = Config().GetRow("SkillBase", static_cast<int>(skill_id));
    const int type = row && Config().GetSkillTemplateConfBySkillID(skill_id) ? row->GetInt("SkillType", -1) : -1;
    // The type is -1 when either row is missing, so this returns false there, too; the character
    // is then left untouched.
    if (type != ShadowStrike && type != FourthKind) return false;
    m_Owner.ChangeAction(type == ShadowStrike ? ACTION_SPECIAL_SKILL_1 : ACTION_SPECIAL_SKILL_4,
                         static_cast<int>(skill_id), -1, 0, target_goto_pos);
    return true;
}

void CharacterCombatLogic::OnSpellBreak() {
    // Only a cast that is still being asked for breaks off; a confirmed one plays to its end.
    if (!m_Owner.IsDie() && m_Owner.GetActionType() == ACTION_USE_CAST_SPELL) m_Owner.ChangeAction(ACTION_IDLE);
}

void CharacterCombatLogic::OnHurtBack(int move_action_id, const POS& pos) {
    const StageWorld* world = World();
    if (m_Owner.IsDie() || !world) return;
    if (pos.IsValid())
        m_Owner.MoveLogic().Halt(); // the server has him land elsewhere: whatever stops him now has nothing to tell
    else if (m_Owner.IsMainPlayer())
        m_Owner.MoveLogic().MoveEnd();
    Displace(m_Owner.GetClientLogicObj().Get(), pos, false);
    m_Owner.ChangeAction(ACTION_HURT, move_action_id, -1, 0,
                         pos.IsValid() ? world->GetClientPosition(pos) : ToVec3(pos));
}

void CharacterCombatLogic::TakeTo(const POS& pos, std::uint32_t skill_id) {
    const StageWorld* world = World();
    if (m_Owner.IsDie() || !world || !pos.IsValid()) return;
    const Vec3 place = world->GetClientPosition(pos);
    if (SqrDistance(m_Owner.GetPosition(true), place) < 0.01f) return; // it takes him nowhere
    const bool walksOn = IsMoveCast(skill_id) && !m_Owner.IsArrived();
    if (!walksOn) m_Owner.MoveLogic().Halt();
    Displace(m_Owner.GetClientLogicObj().Get(), pos, walksOn);
    m_Owner.PutTo(place);
    // Set after PutTo, so the visible character agrees with the logic object on whether the walk
    // goes on.
    m_Owner.SetArrived(!walksOn);
}

void CharacterCombatLogic::OnEffectBegin(std::uint16_t effect_id, bool /*skip_start_motion*/) {
    const RowPtr effect = Config().GetEffectConf(effect_id);
    const int motion = effect ? effect->GetInt("ActionID", -1) : -1;
    if (motion == -1) return;
    // A motion for the whole body becomes the character's action and is kept from the dead;
    // another one is laid over what he does, dead or alive.
    if (!IsMainMotion(motion))
        m_Owner.SetMotion_CommonAction(motion, 0);
    else if (!m_Owner.IsDie())
        m_Owner.ChangeAction(ACTION_PLAY_MOTION, motion);
    if (effect->GetSubDBC_BOOL("ClientEffectSet", "BREAK_MOVE", false)) m_Owner.MoveLogic().MoveEnd();
}

void CharacterCombatLogic::OnEffectEnd(std::uint16_t effect_id) {
    const RowPtr effect = Config().GetEffectConf(effect_id);
    if (!effect) return;
    // EndStop counts as 1 when the row lacks it, so a motion stops with its effect unless the row
    // says otherwise.
    if (const int motion = effect->GetInt("ActionID", -1); motion != -1 && effect->GetByte("EndStop", 1) == 1)
        m_Owner.StopMotion(motion);
    const int end = effect->GetInt("EndActionID", -1);
    // The dead may still get an ending motion for part of the body, but not one for the whole,
    // which would replace their death pose.
    if (end != -1 && !(m_Owner.IsDie() && IsMainMotion(end))) m_Owner.SetMotion_CommonAction(end, 0);
}

void CharacterCombatLogic::DoDie() {
    // A second report of the same death ends here, so the event and the head panel are dealt with
    // once.
    if (m_Owner.IsDie()) return;
    if (StageWorld* world = m_Owner.IsMainPlayer() ? World() : nullptr) world->GetRouteManager().WorldRoute_CleanUp();
    m_Owner.MoveLogic().Halt(); // or it would slide on to where it was going
    m_Owner.SetAnimationForbidMove(false);
    m_Owner.UseSkillLogic().ClearDelaySkillInfo(); // or the end of its cast would have the dead ask for the next
    // A fall that the server has named goes on: only the living idle when what they were doing ends.
    if (const auto* avatar = m_Owner.BoundAvatar(); avatar && avatar->Behavior().IsDying())
        m_Owner.SetState(CCHAR_STATE_DEAD);
    m_Owner.ChangeAction(ACTION_DEATH);
    // Without a fall under way the state comes after the action; with one it had to be set before,
    // and here it is just repeated.
    m_Owner.SetState(CCHAR_STATE_DEAD);
    if (RoleHeadPanel* plate = m_Owner.HeadPanel(); plate && m_Owner.IsPlayer())
        plate->UpdateRender();
    else if (plate)
        m_Owner.BoundAvatar()->RecycleHeadPanel(true);
    // Last, so that whoever hears of it finds him halted and in the dead state.
    m_Owner.DoEvent(CHARACTER_DIE);
}

void CharacterCombatLogic::DoRelive() {
    // First, so that ChangeAction below meets a living character.
    m_Owner.ResetState(CCHAR_STATE_NORMAL);
    m_Owner.SetAnimationForbidMove(false);
    if (m_Owner.GetActionType() != ACTION_MOVE || m_Owner.IsArrived()) // he may walk again already
        m_Owner.ChangeAction(ACTION_IDLE);
    if (RoleHeadPanel* plate = m_Owner.HeadPanel()) plate->UpdateRender();
}

void CharacterCombatLogic::SetTargetID(std::uint32_t targetID) {
    TargetChangeArgs change;
    change.old = std::exchange(m_CurrentTargetID, targetID); // first: who hears of it may choose yet another
    change.current = targetID;
    if (const auto object = m_Owner.GetClientLogicObj()) object->SetMainTargetID(targetID);
    // The logic object is told in any case, listeners just on a change. The arguments live on the
    // stack, so a listener must not keep the pointer.
    if (change.old != targetID) m_Owner.DoEvent(TARGET_CHANGE, {}, 0, 0, &change);
}

bool CharacterCombatLogic::IsEnemy(const Character* target) const {
    if (!target || target == &m_Owner) return false;
    // On server maps the combat module decides; elsewhere the camps do, where a character without
    // a logic object has camp -1.
    return IsServerMap() ? LogicModule<ClientLogic::CombatLogic>().IsEnemy(target->GetUniqueID())
                         : IsEnemyByCampConf(target);
}

bool CharacterCombatLogic::IsEnemyByCampConf(const Character* target) const {
    return target && Config().GetCampRelation(CampOf(m_Owner), CampOf(*target)) == ClientLogic::CAMP_ENEMY;
}

} // namespace Client
