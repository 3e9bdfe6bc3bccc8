// The kinds of action that move and turn their actor.
#include "engine/core/Time.h"
#include "logic/support/TimeAPI.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/objects/ComMotion.h"
#include "presentation/scene/CsScene.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionTool.h"
#include "world/actions/MotionAction.h"
#include "world/actions/MoveAction.h"

using base::Quat;
using base::Vec3;
using ClientLogic::DBCList;
using Engine::Scene::CsObject::CsAvatar;
using Engine::Scene::CsObject::CsLogicObj;

namespace Com::GameAction {

namespace {

/// Drives the actor with an inner move.
template<class Move>
class InnerMoveAction : public MotionAction {
public:
    // The inner move holds the actor's transform and a mover bound to its motion, so both have to
    // go along with the actor.
    void ClearRefrence() override {
        MotionAction::ClearRefrence();
        m_Move.ClearRefrence();
    }

protected:
    // The inner move reads its position from the actor's transform, but hands its steps to
    // ComMotion::Move instead of setting the node itself.
    void OnActive() override {
        m_Move.SetTransObj(&m_Actor->GetMoveTrans());
        m_Move.SetCustomMove({m_Actor.Get(), &Engine::ComMotion::Move});
    }
    void OnDeActive() override { m_Move.DeActive(); }

    Move m_Move;
};

/// While its row runs, the server's moves of the avatar come as target positions.
template<class Move>
class WaitMoveAction : public InnerMoveAction<Move> {
    void OnAdd() override {
        if (CsAvatar* avatar = Avatar()) avatar->HoldWaitMove(true);
    }
    void OnRemove() override {
        CsAvatar* avatar = Avatar();
        if (!avatar) return;
        avatar->HoldWaitMove(false);
        if (!avatar->IsWaitMove()) this->m_Actor->EndRedirection(); // nobody is left who would go there
    }
    CsAvatar* Avatar() { return this->m_Actor ? dynamic_cast<CsAvatar*>(&this->Owner()) : nullptr; }
};

/// Waits until somebody gives the actor's motion a target position, takes that away, and moves there.
template<class Move>
class TargetMoveAction : public WaitMoveAction<Move> {
public:
    void SetParam(const ActionParam& param) override { m_TargetPos = param.Vector3Param; }

protected:
    void OnActive() override {
        InnerMoveAction<Move>::OnActive();
        m_Started = false;
    }
    void OnDeActive() override {
        InnerMoveAction<Move>::OnDeActive();
        m_TargetPos = {};
    }

    /// Zero when there is none.
    Vec3 TakeMotionTarget() {
        // Reading also clears it, so that the same target doesn't start a second move.
        const Vec3 target = this->m_Actor->GetTargetPos();
        this->m_Actor->SetTargetPos({});
        return target;
    }
    /// True in the tick in which the target comes, or in which the server names another.
    bool Starts() {
        // Once started, only a redirection gets past this line. If the target then taken is zero,
        // m_Started falls back to false and the action waits again.
        if (m_Started && !this->m_Actor->IsRedirected()) return false;
        m_TargetPos = TakeMotionTarget();
        return m_Started = m_TargetPos != Vec3::Zero;
    }
    /// Over the time that the action has left.
    void StartTimedMove() {
        this->m_Move.DeActive(); // or the time behind one that runs would count
        // With 2 seconds in all and a target that comes after 0.5, the move gets 1.5 and still
        // ends with the action.
        this->m_Move.SetTotalTime(this->TotalTime() - this->RuningTime());
        this->m_Move.SetStartEndPos(this->Body().Position(), m_TargetPos);
        this->m_Move.Active();
    }
    /// So that a stage that is stopped early leaves the actor where the server has it.
    void Arrive() {
        // Nothing to do when no target has come. Otherwise the motion's own target is cleared too,
        // unless the actor is redirected, and then the new one is left for whoever takes it next.
        if (m_TargetPos == Vec3::Zero) return;
        this->m_Actor->SetPos(m_TargetPos);
        if (!this->m_Actor->IsRedirected()) this->m_Actor->SetTargetPos({});
    }

    Vec3 m_TargetPos;
    bool m_Started = false;
};

// Moves along a curve so as to reach the target when the action's time is up, however late the
// target came.
class ActionMoveToPoint final : public TargetMoveAction<MoveTPTime> {
    void LoadDBC(const DBCList& dbc) override {
        m_Move.SetEasyType(engine::EaseType{ActionTool::IntAt(dbc, 0)});
        m_ChangeDirection = ActionTool::BoolAt(dbc, 1);
    }
    void OnTick() override {
        if (Starts()) {
            StartTimedMove();
            if (m_ChangeDirection) m_Actor->SetAngle(Quat::Look(m_TargetPos - m_Actor->GetPos()).EulerAngles());
        }
        m_Move.Tick(DeltaTime());
    }
    void OnDeActive() override {
        // Has to come before the base's OnDeActive, which clears m_TargetPos.
        Arrive();
        TargetMoveAction::OnDeActive();
    }

    bool m_ChangeDirection = false;
};

class ActionMoveSpeed final : public TargetMoveAction<MoveTP> {
    void LoadDBC(const DBCList& dbc) override {
        m_Speed = ActionTool::FloatAt(dbc, 0);
        m_UseActorSpeed = ActionTool::BoolAt(dbc, 1);
    }
    void OnTick() override {
        if (Starts()) {
            m_Move.SetTargetPoint(m_TargetPos);
            m_Move.Active();
        }
        if (m_Started) {
            // Set in each tick, so a change of the parameters' speed takes effect on the way.
            m_Move.SetMoveSpeed(m_UseActorSpeed ? Param().MoveSpeed : m_Speed);
            m_Move.Tick(DeltaTime());
            if (m_Move.Success()) finish = true;
        }
        // The inner move keeps the height it has, so the ground is followed here, also while the
        // action still waits for its target.
        KeepOnGround();
    }

    float m_Speed = 0;
    bool m_UseActorSpeed = false;
};

/// Goes by the tick clock, however fast its stage plays.
class ActionBulletMove final : public TargetMoveAction<MoveTP> {
    void LoadDBC(const DBCList& dbc) override { m_ServerSyncPos = ActionTool::BoolAt(dbc, 0); }
    void OnTick() override {
        const std::uint32_t now = ClientLogic::TimeAPI::GetTick();
        // Until it starts, the clock is carried along, so the time spent waiting isn't flown in
        // one leap.
        if (!m_Started) m_LastDoMoveTick = now;
        if (Starts()) FlyTo({m_TargetPos.x, m_Actor->GetPos().y, m_TargetPos.z});
        if (!m_Started) return;
        if (const Vec3 update = m_ServerSyncPos ? TakeMotionTarget() : Vec3(); update != Vec3::Zero) FlyTo(update);
        m_Move.SetMoveSpeed(Param().MoveSpeed);
        // Milliseconds to seconds: from tick 1000 to 1033 gives 0.033. The unsigned difference
        // stays right when the counter wraps round.
        m_Move.Tick(static_cast<float>(now - std::exchange(m_LastDoMoveTick, now)) * 0.001f);
        // With m_ServerSyncPos it stays alive after arriving, because a later target can send it
        // on.
        if (m_Move.Success() && !m_ServerSyncPos) finish = true;
    }
    void FlyTo(Vec3 target) {
        m_Move.SetTargetPoint(target);
        m_Move.Active();
    }

    bool m_ServerSyncPos = false;
    std::uint32_t m_LastDoMoveTick = 0;
};

/// A leap whose top lies a given height above the higher one of its ends.
class ActionGravityMove final : public TargetMoveAction<MoveTPTime> {
    enum class MOVE_STATE { MOVE_DOWN = 0, MOVE_UP = 1, NONE = 2 };

    void LoadDBC(const DBCList& dbc) override {
        if (!dbc.empty()) Require(dbc, 2);
        m_Move.SetEasyType(engine::EaseType{ActionTool::IntAt(dbc, 0)});
        // The curve moves it across the ground only; Rise and Fall see to the height.
        m_Move.SetIgnoreY(true);
        m_Height = ActionTool::FloatAt(dbc, 1);
    }
    void OnActive() override {
        TargetMoveAction::OnActive();
        m_MoveState = MOVE_STATE::NONE;
    }
    void OnTick() override {
        if (Starts()) {
            StartTimedMove();
            // A new target in the air changes where it lands, while the vertical speed and gravity
            // run on. The leap isn't begun anew.
            if (m_MoveState != MOVE_STATE::NONE)
                m_TargetY = m_Actor->GetGroundHeight(m_TargetPos); // redirected in the air
            else if (m_Move.TotalTime() > 0 && m_Height > 0)
                TakeOff();
        }
        if (m_MoveState == MOVE_STATE::MOVE_UP)
            Rise();
        else if (m_MoveState == MOVE_STATE::MOVE_DOWN)
            Fall();
        m_Move.Tick(DeltaTime());
    }
    void OnDeActive() override {
        Arrive();
        TargetMoveAction::OnDeActive();
    }

    // Splits the time in proportion to the way up and the way down, then picks gravity so that the
    // speed reaches 0 at the top. From height 0 to 0 with m_Height 2 and 2 seconds: up and down
    // are 2, upTime is 1, gravity is 4 and the first speed is 4, which climbs 4 - 4 / 2 = 2.
    void TakeOff() {
        const float startY = m_Actor->GetPos().y;
        m_TargetY = m_Actor->GetGroundHeight(m_TargetPos);
        const float top = m_Height + std::max(startY, m_TargetY), up = top - startY, down = top - m_TargetY;
        const float upTime = m_Move.TotalTime() * up / (up + down);
        if (!(upTime > 0)) return;
        m_Gravity = 2 * up / (upTime * upTime);
        m_DownTime = upTime + RuningTime();
        m_HeightSpeed = upTime * m_Gravity;
        m_MoveState = MOVE_STATE::MOVE_UP;
    }
    void Rise() {
        m_Actor->Move(Vec3::Up * (m_HeightSpeed * DeltaTime()));
        m_HeightSpeed = std::max(m_HeightSpeed - m_Gravity * DeltaTime(), 0.0f);
        if (RuningTime() < m_DownTime) return;
        m_MoveState = MOVE_STATE::MOVE_DOWN;
        m_HeightSpeed = 0;
    }
    void Fall() {
        m_HeightSpeed += m_Gravity * DeltaTime();
        // The last step is cut to what is left: at 0.2 above the landing height and with a drop of
        // 0.5, it moves down by 0.2 and lands exactly.
        const float above = m_Actor->GetPos().y - m_TargetY, drop = m_HeightSpeed * DeltaTime();
        if (drop > above) m_MoveState = MOVE_STATE::NONE;
        m_Actor->Move(Vec3::Up * -std::min(drop, above));
    }

    float m_Height = 0, m_DownTime = 0, m_HeightSpeed = 0, m_Gravity = 0, m_TargetY = 0;
    MOVE_STATE m_MoveState = MOVE_STATE::NONE;
};

/// Charges to the target position of the parameters, stays, turns about, comes back and stays again.
class ActionReturnBack final : public WaitMoveAction<MoveTPTime> {
    enum class State { GO = 1, WAIT_BACK = 2, BACK = 3, WAIT_OVER = 4 };

    void LoadDBC(const DBCList& dbc) override {
        if (!dbc.empty()) Require(dbc, 4);
        m_Move.SetEasyType(engine::EaseType{ActionTool::IntAt(dbc, 0)});
        m_FirstStayPecent = ActionTool::FloatAt(dbc, 2);
        m_SecondStayPecent = ActionTool::FloatAt(dbc, 3);
    }
    void OnActive() override {
        constexpr float Cliff = 10;
        InnerMoveAction::OnActive();
        // The two stays are shares of the total time, and the two ways split the rest evenly. With
        // 10 seconds and shares of 0.2 and 0.1 each way takes 3.5: out until 3.5, stay until 5.5,
        // back until 9, stay until 10.
        m_MoveTime = (1 - m_FirstStayPecent - m_SecondStayPecent) * TotalTime() / 2;
        m_StartWaitOverTime = TotalTime() * (1 - m_SecondStayPecent);
        m_Move.SetTotalTime(m_MoveTime);
        m_StartPos = Body().Position();
        m_StartPos.y = m_Actor->GetGroundHeight(m_StartPos);
        m_StartAngle = Body().EulerAngles();
        // Both ends get the same height, that of the ground at the start, so the line between them
        // is level.
        m_TargetPos = {Param().TargetPos.x, m_StartPos.y, Param().TargetPos.z};
        // When the ground at the target lies 10 or more above or below the actor, the body isn't
        // kept on the ground and goes level instead.
        m_EnableOnGround = std::abs(m_Actor->GetGroundHeight(Param().TargetPos) - m_Actor->GetPos().y) < Cliff;
        Enter(State::GO);
    }
    void OnTick() override {
        if (m_CurrentState == State::GO || m_CurrentState == State::BACK) {
            m_Move.Tick(DeltaTime());
            if (m_Move.Success()) Enter(m_CurrentState == State::GO ? State::WAIT_BACK : State::WAIT_OVER);
        }
        // The way back starts by the clock and not a fixed time after the arrival, so a late
        // arrival shortens the stay and not what follows.
        if (m_CurrentState == State::WAIT_BACK && RuningTime() >= BackTime()) Enter(State::BACK);
        // Comes after the move, which would otherwise have the last word on the height.
        if (m_EnableOnGround) KeepOnGround();
    }
    // Brings the state in line with a jump to time t. With the numbers from OnActive, 4 gives the
    // first stay, 6 the way back with the inner move at 0.5, and 9.5 the last stay.
    bool OnSetPlayTime(float t) override {
        if (t < BackTime()) {
            Enter(State::GO);
            m_Move.SetPlayTime(t);
            if (t >= m_MoveTime) Enter(State::WAIT_BACK);
        } else if (t < m_StartWaitOverTime) {
            Enter(State::BACK);
            m_Move.SetPlayTime(t - BackTime());
        } else {
            Enter(State::WAIT_OVER);
        }
        return true;
    }
    void OnDeActive() override {
        if (engine::Node* body = m_Actor->GetMoveTrans().GetTrans()) {
            body->SetPosition(Home());
            body->SetEulerAngles(m_StartAngle);
        }
        InnerMoveAction::OnDeActive();
    }
    /// Where the server has its character by now, or else where it has begun.
    Vec3 Home() const {
        const auto* character = Engine::Characters::CsCharacterManager::Instance().FindCharacter(Owner().GetUniqueID());
        return character && character->BoundAvatar() == &Owner() ? character->GetPosition(true) : m_StartPos;
    }

    float BackTime() const { return m_StartWaitOverTime - m_MoveTime; }
    void Enter(State state) {
        m_CurrentState = state;
        // Stopping it first makes Active begin anew. In the two waiting states it stays stopped.
        m_Move.DeActive();
        if (state == State::GO) {
            m_Move.SetStartEndPos(m_StartPos, m_TargetPos);
            m_Move.Active();
        } else if (state == State::BACK) {
            m_Move.SetStartEndPos(m_TargetPos, m_StartPos);
            m_Move.Active();
            Body().SetEulerAngles(m_StartAngle + Vec3{0, 180, 0});
        }
    }

    float m_FirstStayPecent = 0, m_SecondStayPecent = 0;
    float m_MoveTime = 0, m_StartWaitOverTime = 0;
    Vec3 m_StartPos, m_TargetPos, m_StartAngle;
    State m_CurrentState = State::GO;
    bool m_EnableOnGround = true;
};

/// No farther than the row's own speed goes in its time, also when it takes the actor's.
class ActionMoveForward final : public MotionAction {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 1);
        m_Speed = ActionTool::FloatAt(dbc, 0);
        m_UseActorSpeed = ActionTool::BoolAt(dbc, 1);
    }
    void OnActive() override { m_CurrentLength = 0; }
    void OnTick() override {
        float step = Speed() * DeltaTime();
        // With a speed of 4 and 2 seconds the limit is 8: at 7.9 a step of 0.3 is cut to 0.1.
        // Lengths are counted without sign, and copysign gives a negative speed its direction
        // back. A limit of 0 means none.
        if (const float maxLength = std::abs(m_Speed) * TotalTime(); maxLength > 0) {
            step = std::copysign(std::min(std::abs(step), std::max(maxLength - m_CurrentLength, 0.0f)), step);
            m_CurrentLength += std::abs(step);
        }
        m_Actor->Move(Body().Forward() * step);
    }
    bool OnSetPlayTime(float t) override {
        // The skipped time is charged against the limit; the actor isn't moved here.
        m_CurrentLength += std::abs(Speed()) * t;
        return true;
    }
    float Speed() const { return m_UseActorSpeed ? Param().MoveSpeed : m_Speed; }

    float m_Speed = 0, m_CurrentLength = 0;
    bool m_UseActorSpeed = false;
};

// The target set here is what the kinds built on TargetMoveAction wait for and take away. The
// offset counts in the body's own space.
class ActionSetMoveTargetPos final : public MotionAction {
    void LoadDBC(const DBCList& dbc) override {
        if (!dbc.empty()) Require(dbc, 2);
        m_OnGround = ActionTool::BoolAt(dbc, 0);
        m_PosOffset = ActionTool::VectorAt(dbc, 1);
    }
    void OnActive() override {
        Vec3 target = Body().TransformPoint(m_PosOffset);
        if (m_OnGround) target.y = m_Actor->GetGroundHeight(target);
        m_Actor->SetTargetPos(target);
    }

    Vec3 m_PosOffset;
    bool m_OnGround = false;
};

/// To the motion's target node, or to where that was last.
class ActionMoveToTarget final : public MotionAction {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 2);
        m_Speed = ActionTool::FloatAt(dbc, 0);
        m_TargetOffset = ActionTool::VectorAt(dbc, 1);
    }
    void OnActive() override {
        m_TargetTrans = m_Actor->GetTargetTrans();
        m_TempPos = m_Actor->GetPos(); // without one it stays
    }
    void OnTick() override {
        if (const engine::Node* target = m_TargetTrans ? m_TargetTrans->GetTrans() : nullptr)
            m_TempPos = target->TransformPoint(m_TargetOffset);
        const Vec3 pos = m_Actor->GetPos();
        // A negative speed stands still instead of backing away. In the tick that reaches the
        // target, MoveTowards still sets the actor exactly there.
        const float step = std::max(m_Speed * DeltaTime(), 0.0f);
        if (step >= Distance(pos, m_TempPos)) finish = true;
        m_Actor->SetPos(MoveTowards(pos, m_TempPos, step));
    }

    float m_Speed = 0;
    Vec3 m_TargetOffset, m_TempPos;
    base::Ref<Common::ITransformObject> m_TargetTrans;
};

// Makes a point on the master's bones the motion's target. ActionMoveToTarget reads that when it
// starts, so this one has to come first. It fails without such a master.
class ActionSetTargetMaster final : public MotionAction {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 1);
        m_PointType = CHILD_EFFECT_POINT{ActionTool::IntAt(dbc, 0)};
    }
    void OnActive() override {
        Common::IHumanBoneObject* bones = MasterBones();
        bones ? m_Actor->SetTargetTrans(Engine::EffectPointOrTop(*bones, m_PointType)) : BreakMySelf();
    }

    CHILD_EFFECT_POINT m_PointType{};
};

class ActionRotateSmoothDirection final : public MotionAction {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 1);
        m_Speed = ActionTool::FloatAt(dbc, 0);
    }
    void OnTick() override {
        // The height is dropped so that the body doesn't tilt, and with nothing left there is no
        // direction to turn to.
        const Vec3 direction = Horizontal(Param().TargetDirection);
        if (direction == Vec3::Zero) return;
        // Each tick covers a share of the angle that is left: speed 5 at 0.02 seconds takes a
        // tenth, so the turn slows as it nears its goal.
        Body().SetRotation(Slerp(Body().Rotation(), m_Actor->GetNormalRotation(direction), m_Speed * DeltaTime()));
    }

    float m_Speed = 0;
};

/// Keeps beside the object that the parameters name as target.
class ActionFollowTarget final : public ActorActionT<CsLogicObj> {
    void LoadDBC(const DBCList& dbc) override {
        if (!dbc.empty()) Require(dbc, 2);
        m_Damp = ActionTool::FloatAt(dbc, 0);
        m_FollowOffset = ActionTool::VectorAt(dbc, 1);
        m_FollowRotation = ActionTool::BoolAt(dbc, 2, true);
    }
    void OnActive() override {
        m_FirstTick = false;
        m_CurrentSpeed = {};
    }
    void OnTick() override {
        // Looked up in each tick, so a target may appear or go while the action runs; without one
        // the actor isn't moved.
        const std::uint32_t id = MyActionController().Param().TargetID;
        const auto* target =
            id == 0 ? nullptr : dynamic_cast<CsLogicObj*>(base::Deref(m_Actor->GetScene()).FindSceneObj(id));
        const engine::Node* leader = target ? target->GetTrans() : nullptr;
        if (!leader) return;
        Vec3 pos = leader->Position() + leader->TransformDirection(m_FollowOffset) * target->GetLossyScale();
        Quat rotation = leader->Rotation();
        // The first tick puts the actor straight in its place. Later ones ease: the position
        // through SmoothDamp on the engine's frame time, the rotation by half the remaining angle
        // per tick, 90 degrees becoming 45, then 22.5.
        if (std::exchange(m_FirstTick, true)) {
            pos = SmoothDamp(m_Actor->GetPosition(), pos, m_CurrentSpeed, m_Damp,
                             std::numeric_limits<float>::infinity(), engine::Time::Delta());
            rotation = Slerp(Quat::Euler(m_Actor->GetEulerAngle()), rotation, 0.5f);
        }
        m_Actor->SetPosition(pos);
        if (m_FollowRotation) m_Actor->SetEulerAngles(rotation.EulerAngles());
    }

    Vec3 m_FollowOffset, m_CurrentSpeed;
    float m_Damp = 0;
    bool m_FollowRotation = true;
    bool m_FirstTick = false; // it has run
};

} // namespace

std::span<const ActionCreator::Kind> ActionCreator::MoveKinds() {
    // The span points into this table, so the table has to outlive the call.
    static constexpr Kind kinds[] = {
        ACTION_KIND(102, ActionMoveToPoint),      ACTION_KIND(103, ActionMoveSpeed),
        ACTION_KIND(104, ActionReturnBack),       ACTION_KIND(106, ActionMoveForward),
        ACTION_KIND(109, ActionSetMoveTargetPos), ACTION_KIND(110, ActionMoveToTarget),
        ACTION_KIND(111, ActionSetTargetMaster),  ACTION_KIND(113, ActionRotateSmoothDirection),
        ACTION_KIND(115, ActionGravityMove),      ACTION_KIND(123, ActionBulletMove),
        ACTION_KIND(126, ActionFollowTarget),
    };
    return kinds;
}

} // namespace Com::GameAction
