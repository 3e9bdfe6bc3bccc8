#include "presentation/avatar/CsCharacter.h"

#include "common/geometry/ClientTools.h"
#include "engine/core/Time.h"
#include "logic/support/TimeAPI.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/scene/CsScene.h"

using base::Vec3;
using ClientLogic::TimeAPI;

namespace Engine::Characters {

namespace {

Vec3 OnGround(Vec3 v) { return {v.x, 0, v.z}; }
bool SamePlace(Vec3 a, Vec3 b) { return a.x == b.x && a.z == b.z; }
constexpr float SecondsPerTick = 0.001f;

} // namespace

void CsCharacter::PreCreate(std::uint32_t unique_id, int model_id, CsAvatar* cs_avatar) {
    CleanUp();
    m_UniqueID = unique_id;
    m_ModelID = model_id;
    m_CsAvatar = cs_avatar;
}

void CsCharacter::CleanUp() {
    if (CsAvatar* avatar = GetAvatar()) {
        m_CsAvatar = nullptr;
        if (Scene::CsScene* scene = CsCharacterManager::Instance().GetScene()) scene->DeleteSceneObj(avatar);
    }
    m_UniqueID = 0xFFFFFFFF;
    m_ModelID = m_MotionID = -1;
    m_HorseID = 0;
    m_MoveSpeed = 0;
    m_EulerAngles = m_CurPos = m_TargetPosition = m_TargetDirection = {};
    m_IsArrived = true;
    m_3DMove = false;
    m_LastDoMoveTick = m_LastHeartBeatTick = 0;
}

void CsCharacter::Create() {
    if (CsAvatar* avatar = GetAvatar()) avatar->Create();
}

void CsCharacter::SetUniqueID(std::uint32_t id) {
    m_UniqueID = id;
    CsAvatar* avatar = GetAvatar();
    if (Scene::CsScene* scene = CsCharacterManager::Instance().GetScene(); avatar && scene)
        scene->ChangeUniqueID(*avatar, id);
}

void CsCharacter::ChangeAvatar(int model_id) {
    m_ModelID = model_id;
    if (CsAvatar* avatar = GetAvatar()) avatar->ChangeBody(model_id);
}

Vec3 CsCharacter::GetPosition(bool is_logic_pos) const {
    const CsAvatar* avatar = GetAvatar();
    return is_logic_pos || m_3DMove || !avatar ? m_CurPos : avatar->GetPosition();
}

void CsCharacter::SetPosition(Vec3 pos, bool set_arrived, bool is_2d_position) {
    if (CsAvatar* avatar = GetAvatar()) {
        if (is_2d_position)
            avatar->SetPosition(pos.x, pos.z);
        else
            avatar->SetPosition(pos);
    }
    UpdateLogicPosition(pos);
    if (set_arrived) m_IsArrived = true;
}

void CsCharacter::UpdateLogicPosition(Vec3 pos) {
    if (pos != Vec3::Zero) m_CurPos = pos;
}

void CsCharacter::MoveTo(Vec3 position, bool /*is_force_set*/, bool update_face_to) {
    if (update_face_to) FaceTo(position, false);
    m_TargetPosition = OnGround(position);
    m_TargetDirection = OnGround(position - m_CurPos).Normalized();
    if (m_IsArrived) m_LastDoMoveTick = TimeAPI::GetTick();
    m_IsArrived = false;
}

bool CsCharacter::HeartBeat_Move(std::uint32_t now_tick) {
    if (m_IsArrived) return true;
    const Vec3 rest = m_TargetPosition - OnGround(m_CurPos);
    const float step = static_cast<float>(now_tick - m_LastDoMoveTick) * SecondsPerTick * m_MoveSpeed;
    m_TargetDirection = rest.Normalized();
    m_IsArrived = step * step >= rest.SquaredLength();
    Vec3 pos = m_IsArrived ? m_TargetPosition : OnGround(m_CurPos) + m_TargetDirection * step;
    pos.y = m_CurPos.y;
    if (Scene::CsScene* scene = CsCharacterManager::Instance().GetScene(); scene && !m_3DMove)
        scene->GetTerrainHeight(pos);
    SetPosition(pos, false, m_3DMove);
    return m_IsArrived;
}

void CsCharacter::HeartBeat_Move_Character(std::uint32_t /*tick*/) {
    if (IsAnimationForbidMove()) return;
    const std::uint32_t now = TimeAPI::GetTick();
    HeartBeat_Move(now);
    m_LastDoMoveTick = now;
}

void CsCharacter::HeartBeat(std::uint32_t tick) {
    CsAvatar* avatar = GetAvatar();
    if (!avatar) return;
    if (IsMainPlayer()) return avatar->Tick(engine::Time::Delta());
    if (m_LastHeartBeatTick == 0) m_LastHeartBeatTick = tick;
    avatar->Tick(static_cast<float>(tick - m_LastHeartBeatTick) * SecondsPerTick);
    m_LastHeartBeatTick = tick;
}

void CsCharacter::SetDirection(float radian, bool set_cs_obj) {
    SetEulerAngles({0, Common::ClientTools::ConvertServerEuler(radian), 0}, set_cs_obj);
}

void CsCharacter::SetDirection(Vec3 target_pos, bool set_cs_obj) {
    SetEulerAngles(base::Quat::Look(OnGround(target_pos - m_CurPos)).EulerAngles(), set_cs_obj);
}

void CsCharacter::FaceTo(Vec3 new_pos, bool is_force_set) {
    if (!SamePlace(m_CurPos, new_pos)) SetDirection(new_pos, is_force_set);
}

void CsCharacter::SetEulerAngles(Vec3 euler_angles, bool set_cs_obj) {
    m_EulerAngles = euler_angles;
    if (CsAvatar* avatar = GetAvatar(); avatar && set_cs_obj) avatar->SetEulerAngles(euler_angles);
}

Vec3 CsCharacter::GetForward() const { return base::Quat::Euler(m_EulerAngles) * Vec3::Forward; }

void CsCharacter::SetMotion(PLAY_MOTION_TYPE motion_type, int motion_id, float start_time) {
    CsAvatar* avatar = GetAvatar();
    if (!avatar) return;
    if (motion_type == PLAYER_MOTION_TEMPLATE) {
        avatar->PlayActionByType(motion_id, start_time);
        m_MotionID = motion_id;
    } else {
        avatar->PlayCommonAction(motion_id, start_time);
    }
}

void CsCharacter::StopMotion(int motion_id) {
    if (CsAvatar* avatar = GetAvatar()) avatar->StopAction(motion_id);
}

void CsCharacter::SetAnimationForbidMove(bool forbid) {
    if (CsAvatar* avatar = GetAvatar()) avatar->SetAnimationForbidMove(forbid);
}

bool CsCharacter::IsAnimationForbidMove() const {
    const CsAvatar* avatar = GetAvatar();
    return avatar && avatar->IsAnimationForbidMove();
}

bool CsCharacter::IsAnimationForbidInput() const {
    const CsAvatar* avatar = GetAvatar();
    return avatar && avatar->IsAnimationForbidInput();
}

void CsCharacter::SetMasterID(std::uint32_t id) {
    if (CsAvatar* avatar = GetAvatar()) avatar->SetMasterID(id);
}

void CsCharacter::SetTopMasterID(std::uint32_t id) {
    if (CsAvatar* avatar = GetAvatar()) avatar->SetTopMasterID(id);
}

} // namespace Engine::Characters
