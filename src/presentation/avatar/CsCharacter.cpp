/*
 * Keeps one character's logic position, target and facing, and carries them over to the avatar
 * that shows it. MoveTo stores a target and clears m_IsArrived; HeartBeat_Move_Character then
 * brings m_CurPos closer beat by beat, by elapsed time and speed, while HeartBeat separately
 * advances the avatar. PreCreate has to come before Create, which does nothing without a bound
 * avatar. Setters that go through GetAvatar also work outside of a use, on a spare avatar that
 * lives until CleanUp.
 */
#include "presentation/avatar/CsCharacter.h"

#include "common/geometry/ClientTools.h"
#include "common/geometry/CommonHelper.h"
#include "engine/core/Time.h"
#include "logic/support/TimeAPI.h"
#include "presentation/objects/ComMotion.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "world/actions/ActionParam.h"

using base::Vec3;
using ClientLogic::TimeAPI;

namespace Engine::Characters {

namespace {

// A tick is a millisecond: 1500 ticks make 1.5 seconds.
constexpr float SecondsPerTick = 0.001f;

} // namespace

// CleanUp has to run first: it gives back the avatar of an earlier use and would otherwise wipe
// the values set here.
void CsCharacter::PreCreate(std::uint32_t unique_id, int model_id, CsAvatar* cs_avatar) {
    CleanUp();
    m_UniqueID = unique_id;
    m_ModelID = model_id;
    m_CsAvatar = cs_avatar;
}

void CsCharacter::CleanUp() {
    DestroyCsObj();
    m_UniqueID = CsAvatar::NoID;
    m_ModelID = m_MotionID = -1;
    m_HorseID = 0;
    m_MoveSpeed = 0;
    m_EulerAngles = m_CurPos = m_TargetPosition = m_TargetDirection = m_TargetPosition3d = {};
    // Arrived is the state of rest. HeartBeat_Move returns at once, and the next MoveTo starts the
    // clock anew.
    m_IsArrived = true;
    m_3DMove = false;
    m_LastDoMoveTick = m_LastHeartBeatTick = 0;
}

void CsCharacter::DestroyCsObj() {
    // Both members are null before the first DestroyMyself runs, so a second call finds nothing
    // left to destroy.
    for (const auto& avatar : {std::exchange(m_CsAvatar, nullptr), std::exchange(spareAvatar_, nullptr)})
        if (avatar) avatar->DestroyMyself();
}

void CsCharacter::Create() {
    if (m_CsAvatar) m_CsAvatar->Create();
}

CsAvatar* CsCharacter::GetAvatar() const {
    if (m_CsAvatar) return m_CsAvatar.Get();
    // A spare that exists is returned without asking for the scene. A new one is made with model 0
    // and kept, which is why the member is mutable.
    if (Scene::CsScene* scene = spareAvatar_ ? nullptr : Client::StageManager::Instance().GetScene())
        spareAvatar_ = scene->CreateAvatar(m_UniqueID, 0);
    return spareAvatar_.Get();
}

void CsCharacter::SetUniqueID(std::uint32_t id) {
    m_UniqueID = id;
    // The avatar was made under the old id, so its scene is told too. The key in
    // CsCharacterManager stays as it was.
    if (m_CsAvatar) base::Deref(m_CsAvatar->GetScene()).ChangeUniqueID(*m_CsAvatar, id);
}

void CsCharacter::ChangeAvatar(int model_id) {
    m_ModelID = model_id;
    if (CsAvatar* avatar = GetAvatar()) model_id != 0 ? avatar->ChangeBody(model_id) : avatar->ChangeBodyByPrefabID(0);
}

// The avatar's own place counts only for a bound avatar that moves over the ground; otherwise the
// answer is m_CurPos.
Vec3 CsCharacter::GetPosition(bool is_logic_pos) const {
    return is_logic_pos || m_3DMove || !m_CsAvatar ? m_CurPos : m_CsAvatar->GetPosition();
}

void CsCharacter::SetPosition(Vec3 pos, bool set_arrived, bool is_2d_position) {
    // The 2D choice concerns the avatar alone; m_CurPos takes all of pos, height included.
    if (m_CsAvatar) is_2d_position ? m_CsAvatar->SetPosition(pos.x, pos.z) : m_CsAvatar->SetPosition(pos);
    UpdateLogicPosition(pos);
    if (set_arrived) m_IsArrived = true;
}

void CsCharacter::UpdateLogicPosition(Vec3 pos) {
    if (pos != Vec3::Zero) m_CurPos = pos;
}

void CsCharacter::DoMove(Vec3 pos) {
    if (CsAvatar* avatar = GetAvatar()) avatar->DoMove(pos);
}

void CsCharacter::MoveTo(Vec3 position, bool /*is_force_set*/, bool update_face_to) {
    // With false, the facing and the avatar's TargetDirection change, but no turn is ordered.
    if (update_face_to) FaceTo(position, false);
    if (m_3DMove) {
        m_TargetPosition3d = Horizontal(position);
    } else {
        m_TargetPosition = Horizontal(position);
        m_TargetDirection = Horizontal(position - m_CurPos).Normalized();
    }
    // The clock restarts only from rest, so that standing time doesn't count as walking. A new
    // target on the way keeps the time since the last beat.
    if (std::exchange(m_IsArrived, false)) m_LastDoMoveTick = TimeAPI::GetTick();
}

// 50 ticks at speed 4 give 0.05 * 4 = 0.2 units. The unsigned difference stays right when the tick
// counter wraps around.
float CsCharacter::StepLength(std::uint32_t now_tick) const {
    return static_cast<float>(now_tick - m_LastDoMoveTick) * SecondsPerTick * m_MoveSpeed;
}

bool CsCharacter::HeartBeat_Move(std::uint32_t now_tick) {
    if (m_IsArrived) return true;
    if (m_3DMove) return HeartBeat_Move3D(now_tick);
    const Vec3 rest = Horizontal(m_TargetPosition - m_CurPos);
    const float step = StepLength(now_tick);
    // Worked out anew on each beat, because the position or the target may have been set from
    // outside since.
    m_TargetDirection = rest.Normalized();
    // Squares spare a root. With a step of 0.2 and 0.15 to go, 0.04 >= 0.0225 means arrival, and
    // the position becomes the target instead of overshooting it.
    m_IsArrived = step * step >= rest.SquaredLength();
    Vec3 pos = m_IsArrived ? m_TargetPosition : Horizontal(m_CurPos) + m_TargetDirection * step;
    if (m_CsAvatar) base::Deref(m_CsAvatar->GetScene()).GetTerrainHeight(pos);
    SetPosition(pos, false, false);
    return m_IsArrived;
}

bool CsCharacter::HeartBeat_Move3D(std::uint32_t now_tick) {
    constexpr float Near = 0.01f;
    const Vec3 rest = Horizontal(m_TargetPosition3d - m_CurPos);
    // The shorter of step and rest is taken, so a step of 0.2 with 0.15 to go ends on the target.
    const Vec3 pos = m_CurPos + rest.Normalized() * std::min(StepLength(now_tick), rest.Length());
    if (Common::CommonHelper::SurfaceSqrDistance(pos, m_TargetPosition3d) < Near * Near) m_IsArrived = true;
    SetPosition(pos, false, true);
    return m_IsArrived;
}

void CsCharacter::HeartBeat_Move_Character(std::uint32_t /*tick*/) {
    if (IsAnimationForbidMove()) return;
    // MoveTo stamps m_LastDoMoveTick from this same clock, so the tick of the caller must not be
    // mixed in.
    const std::uint32_t now = TimeAPI::GetTick();
    HeartBeat_Move(now);
    m_LastDoMoveTick = now;
}

void CsCharacter::HeartBeat(std::uint32_t tick) {
    if (!m_CsAvatar) return;
    if (IsMainPlayer()) return m_CsAvatar->Tick(engine::Time::Delta());
    const std::uint32_t last = std::exchange(m_LastHeartBeatTick, tick);
    // The first beat has no predecessor and passes 0 instead of all the time since tick zero.
    // Beats at 1000 and 1066 pass 0.066 seconds.
    m_CsAvatar->Tick(last == 0 ? 0 : static_cast<float>(tick - last) * SecondsPerTick);
}

void CsCharacter::SetMoveSpeed(float speed) {
    m_MoveSpeed = speed;
    if (CsAvatar* avatar = GetAvatar()) avatar->ActionParams().MoveSpeed = speed;
}

void CsCharacter::SetHorseID(int id) {
    m_HorseID = id;
    if (CsAvatar* avatar = GetAvatar()) avatar->SetHorseID(id);
}

void CsCharacter::SetDirection(float radian, bool set_cs_obj) {
    SetEulerAngles({0, Common::ClientTools::ConvertServerEuler(radian), 0}, set_cs_obj);
}

void CsCharacter::SetDirection(Vec3 target_pos, bool set_cs_obj) {
    const Vec3 direction = Horizontal(target_pos - m_CurPos);
    m_EulerAngles = base::Quat::Look(direction).EulerAngles();
    CsAvatar* avatar = GetAvatar();
    if (!avatar) return;
    avatar->ActionParams().TargetDirection = direction;
    // A point straight above, below or at the present place leaves no direction to turn to.
    if (set_cs_obj && direction != Vec3::Zero) avatar->TurnTo(direction);
}

void CsCharacter::FaceTo(Vec3 new_pos, bool is_force_set) {
    if (m_CurPos.x != new_pos.x || m_CurPos.z != new_pos.z) SetDirection(new_pos, is_force_set);
}

void CsCharacter::LookAhead() {
    if (!m_IsArrived) FaceTo(m_3DMove ? m_TargetPosition3d : m_TargetPosition, true);
}

void CsCharacter::SetEulerAngles(Vec3 euler_angles, bool set_cs_obj) {
    m_EulerAngles = euler_angles;
    if (m_CsAvatar && set_cs_obj) m_CsAvatar->SetEulerAngles(euler_angles);
}

// Taken from m_EulerAngles, so it works without an avatar and may run ahead of one that is still
// turning.
Vec3 CsCharacter::GetForward() const { return base::Quat::Euler(m_EulerAngles) * Vec3::Forward; }

void CsCharacter::SetMotion(PLAY_MOTION_TYPE motion_type, int motion_id, float start_time) {
    CsAvatar* avatar = GetAvatar();
    if (!avatar) return;
    switch (motion_type) {
    case PLAYER_MOTION_TEMPLATE:
        // Only this type is remembered; GetMotionID doesn't tell of the other three.
        m_MotionID = motion_id;
        return avatar->PlayActionByType(motion_id, start_time);
    case PLAYER_MOTION_TEST_ACTION:
        return avatar->PlayAction(motion_id, start_time);
    case PLAYER_MOTION_COMMON_ACTION:
        return avatar->PlayCommonAction(motion_id, start_time);
    case PLAYER_MOTION_DIE_ACTION:
        return avatar->PlayDieAction(motion_id, start_time);
    }
}

void CsCharacter::StopMotion(int motion_id) {
    if (CsAvatar* avatar = GetAvatar()) avatar->StopAction(motion_id);
}

void CsCharacter::SetAnimationForbidMove(bool forbid) {
    if (CsAvatar* avatar = GetAvatar()) avatar->SetAnimationForbidMove(forbid);
}

// Without an avatar nothing forbids the move. Asking may create the spare one.
bool CsCharacter::IsAnimationForbidMove() const {
    const CsAvatar* avatar = GetAvatar();
    return avatar && avatar->IsAnimationForbid();
}

bool CsCharacter::IsAnimationForbidInput() const {
    const CsAvatar* avatar = GetAvatar();
    return avatar && avatar->IsAnimationForbidInput();
}

void CsCharacter::EnableAttachRender(bool enable) {
    if (CsAvatar* avatar = GetAvatar()) avatar->EnableAttachRender(enable);
}

void CsCharacter::SetMasterID(std::uint32_t id) {
    if (CsAvatar* avatar = GetAvatar()) avatar->SetMasterID(id);
}

// CsCharacterManager::HeartBeat compares this id on the bound avatar with the main player's, and a
// match gets its beat each time.
void CsCharacter::SetTopMasterID(std::uint32_t id) {
    if (CsAvatar* avatar = GetAvatar()) avatar->SetTopMasterID(id);
}

} // namespace Engine::Characters
