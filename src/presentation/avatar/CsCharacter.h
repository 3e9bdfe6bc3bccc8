#pragma once

#include "presentation/avatar/CsAvatar.h"

namespace Engine::Characters {

using Scene::CsObject::CsAvatar;

enum PLAY_MOTION_TYPE {
    PLAYER_MOTION_TEMPLATE = 0,
    PLAYER_MOTION_TEST_ACTION = 1,
    PLAYER_MOTION_COMMON_ACTION = 2,
    PLAYER_MOTION_DIE_ACTION = 3
};

/// The body, place and movement of what the server shows. The characters of the client derive from it.
class CsCharacter : public base::Tracked {
public:
    CsCharacter() = default;
    virtual ~CsCharacter() = default;

    /// Begins a new use with an avatar of the scene.
    virtual void PreCreate(std::uint32_t unique_id, int model_id, CsAvatar* cs_avatar);
    virtual bool IsMainPlayer() const { return false; }
    virtual bool IsPlayer() const { return false; }
    virtual bool IsMonster() const { return false; }
    virtual bool IsRealMonster() const { return false; }
    virtual bool IsOthersPlayer() const { return false; }
    virtual bool IsNpc() const { return false; }
    virtual bool IsSpecialObj() const { return false; }
    virtual bool IsMagicObj() const { return false; }
    virtual bool IsCollectObj() const { return false; }
    virtual bool IsForceFieldObj() const { return false; }
    virtual bool IsDisplayBox() const { return false; }
    virtual bool IsVehicle() const { return false; }
    /// Gives the avatar back to its scene.
    virtual void CleanUp();
    virtual void OnLogicEventRegister() {}
    virtual void Create();
    virtual void HeartBeat(std::uint32_t tick);
    /// Whether it has arrived.
    virtual bool HeartBeat_Move(std::uint32_t now_tick);
    virtual bool IsAnimationForbidMove() const;
    virtual bool IsShowHeadPanel() const { return false; }

    /// Outside of a use it gets an empty one from the scene of the stage, until CleanUp; null without that scene.
    CsAvatar* GetAvatar() const;
    /// That of the present use; null outside of one.
    CsAvatar* BoundAvatar() const { return m_CsAvatar.Get(); }
    void DestroyCsObj();
    std::uint32_t GetUniqueID() const { return m_UniqueID; }
    void SetUniqueID(std::uint32_t id);
    int GetModelID() const { return m_ModelID; }
    int GetMotionID() const { return m_MotionID; }
    void ChangeAvatar(int model_id);

    /// The logic position is the one that the server knows.
    base::Vec3 GetPosition(bool is_logic_pos) const;
    /// In 2D the body keeps its height.
    void SetPosition(base::Vec3 pos, bool set_arrived, bool is_2d_position);
    /// Not from a position of zero.
    void UpdateLogicPosition(base::Vec3 pos);
    void DoMove(base::Vec3 pos);

    void MoveTo(base::Vec3 position, bool is_force_set, bool update_face_to);
    // Of the move over the ground; a move at its own height has others.
    base::Vec3 GetTargetPosition() const { return m_TargetPosition; }
    void SetTargetPosition(base::Vec3 pos) { m_TargetPosition = pos; }
    base::Vec3 GetTargetDirection() const { return m_TargetDirection; }
    bool IsArrived() const { return m_IsArrived; }
    void SetArrived(bool arrived) { m_IsArrived = arrived; }
    /// In world units per second.
    float GetMoveSpeed() const { return m_MoveSpeed; }
    void SetMoveSpeed(float speed);
    int GetHorseID() const { return m_HorseID; }
    void SetHorseID(int id);
    /// Keeps its height from then on.
    void Set3DMove() { m_3DMove = true; }
    bool Is3DMove() const { return m_3DMove; }
    /// The move of a beat, unless a motion forbids it. The first one after that makes up for the lost time.
    void HeartBeat_Move_Character(std::uint32_t tick);
    bool HeartBeat_Move3D(std::uint32_t now_tick);

    /// A direction of the server, in radians.
    void SetDirection(float radian, bool set_cs_obj);
    /// Towards a point.
    void SetDirection(base::Vec3 target_pos, bool set_cs_obj);
    void FaceTo(base::Vec3 new_pos, bool is_force_set);
    /// To where it is going. Who stands looks on as he does.
    void LookAhead();
    void SetEulerAngles(base::Vec3 euler_angles, bool set_cs_obj);
    base::Vec3 GetEulerAngles() const { return m_EulerAngles; }
    base::Vec3 GetForward() const;

    void SetMotion(PLAY_MOTION_TYPE motion_type, int motion_id, float start_time);
    void StopMotion(int motion_id);
    void SetAnimationForbidMove(bool forbid);
    bool IsAnimationForbidInput() const;
    void EnableAttachRender(bool enable);
    void SetMasterID(std::uint32_t id);
    void SetTopMasterID(std::uint32_t id);

private:
    float StepLength(std::uint32_t now_tick) const;

    std::uint32_t m_UniqueID = CsAvatar::NoID;
    int m_ModelID = -1, m_MotionID = -1, m_HorseID = 0;
    base::Ref<CsAvatar> m_CsAvatar;
    mutable base::Ref<CsAvatar> spareAvatar_;
    float m_MoveSpeed = 0;
    base::Vec3 m_EulerAngles, m_CurPos;
    base::Vec3 m_TargetPosition, m_TargetDirection, m_TargetPosition3d;
    bool m_IsArrived = true, m_3DMove = false;
    std::uint32_t m_LastDoMoveTick = 0, m_LastHeartBeatTick = 0;
};

} // namespace Engine::Characters
