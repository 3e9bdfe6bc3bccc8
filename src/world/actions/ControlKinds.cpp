// The kinds of action that make magic objects and mounts, and that steer the stage, the input and the size of the
// actor.
#include "base/Random.h"
#include "common/geometry/RandomTools.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/avatar/AvatarWing.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/scene/CsScene.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionInstance.h"
#include "world/actions/ActionStage.h"
#include "world/actions/ActionTool.h"
#include "world/actions/MotionAction.h"

using base::Quat;
using base::Vec3;
using ClientLogic::DBCList;
using Engine::Scene::CsScene;
using Engine::Scene::CsObject::CsAvatar;
using Engine::Scene::CsObject::CsLogicObj;
using Engine::Scene::CsObject::CsMagic;

namespace Com::GameAction {

namespace {

/// Only holds the time line of its stage.
class ActionWait final : public ActorAction {};

/// Plays another stage, or a behaviour, on the avatar, its mount or its wings.
class ActionPlayAction final : public ActorActionT<CsAvatar> {
    // These numbers come straight from the second parameter of the stage's data, so changing them
    // changes what existing data plays.
    enum Part { Self = 0, Mount = 1, Wings = 2 };

    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 1);
        m_ActionID = ActionTool::IntAt(dbc, 0);
        m_PlayPart = ActionTool::IntAt(dbc, 1, Self);
        m_UseTemplateID = ActionTool::BoolAt(dbc, 2);
    }
    void OnActive() override {
        if (CsAvatar* player = Player())
            m_UseTemplateID ? player->PlayActionByType(m_ActionID, 0) : player->PlayAction(m_ActionID, 0);
    }
    // Null for a part number outside the enum; OnActive then plays nothing.
    CsAvatar* Player() const {
        if (m_PlayPart == Mount) return m_Actor->Horse().Horse();
        if (m_PlayPart == Wings) return m_Actor->Wing().WingAvatar();
        return m_PlayPart == Self ? m_Actor.Get() : nullptr;
    }

    int m_ActionID = 0, m_PlayPart = Self;
    bool m_UseTemplateID = false;
};

/// Makes a magic object at a point of the body, with the actor as its master.
class ActionCreatMagic final : public ActorActionT<CsLogicObj> {
    bool IsVisualAction() const override { return true; }
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 4);
        m_MagicID = ActionTool::IntAt(dbc, 0);
        m_CreatBone = CHILD_EFFECT_POINT{ActionTool::IntAt(dbc, 1)};
        m_CreatPosOffset = ActionTool::VectorAt(dbc, 2);
        m_CreatAngleOffset = ActionTool::VectorAt(dbc, 3);
        m_Astarget = ActionTool::BoolAt(dbc, 4);
    }
    void OnActive() override {
        auto* bones = m_Actor->GetInterfaceObject<Engine::AvatarBone>();
        // Breaks off before a magic object is made, so none is left without a place.
        if (!bones) return BreakMySelf();
        CsMagic* magic = base::Deref(m_Actor->GetScene()).CreatLocalMagic(m_MagicID);
        if (!magic) return;
        const auto* point = Engine::EffectPointOrTop(*bones, m_CreatBone);
        magic->SetMasterID(m_Actor->GetUniqueID());
        // The position offset lies in the space of the point and turns with it, while the angle
        // offset is simply added to the point's Euler angles, axis by axis.
        magic->SetPosition(point ? point->GetTrans()->TransformPoint(m_CreatPosOffset) : Vec3());
        magic->SetEulerAngles(point ? point->GetTrans()->EulerAngles() + m_CreatAngleOffset : Vec3());
        // The actor is then the target of the magic as well as its master.
        if (m_Astarget) magic->ActionParams().TargetID = m_Actor->GetUniqueID();
    }

    int m_MagicID = 0;
    CHILD_EFFECT_POINT m_CreatBone{};
    Vec3 m_CreatPosOffset, m_CreatAngleOffset;
    bool m_Astarget = false;
};

/// A rain of magic objects, each aimed from a point in the sky at one on the ground, spread evenly over its time.
class ActionJianYuQuYu final : public ActorActionT<CsLogicObj> {
    bool IsVisualAction() const override { return true; }
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 7);
        m_MagicID = ActionTool::IntAt(dbc, 0);
        m_AreaSize = ActionTool::FloatAt(dbc, 1);
        m_ZOffset = ActionTool::FloatAt(dbc, 2);
        m_Height = ActionTool::FloatAt(dbc, 3);
        // The amount is the count asked for in both point lists and the divisor of the interval in
        // OnTick, so a negative one is cut to 0.
        m_Amount = std::max(ActionTool::IntAt(dbc, 4), 0);
        m_PosOffset = ActionTool::VectorAt(dbc, 5);
        m_AngleOffset = ActionTool::VectorAt(dbc, 6);
    }
    void OnActive() override {
        constexpr float SkyRadius = 5;
        const Vec3 center = base::Deref(m_Actor->GetTrans()).TransformPoint(m_PosOffset);
        Utility::RandomTools::RandomCycleAreaPoints(points, center, m_AreaSize, m_Amount, 1);
        for (Vec3& point : points) Scene().GetTerrainHeight(point);
        // The sky disc keeps its radius of 5 whatever m_AreaSize is, so the magic fans out over a
        // larger area. Both lists are asked for the same amount because CreateNext pairs them by
        // index.
        Utility::RandomTools::RandomCycleAreaPoints(skyPoint, SkyCenter(center), SkyRadius, m_Amount, 1);
        m_CreatIndex = 0;
        // A stage without a length makes all of them here, and gives up at the first that can't be
        // made. With a length, OnTick makes them and goes on past a failure.
        if (TotalTime() > 0) return;
        while (m_CreatIndex < points.size() && CreateNext()) {
        }
    }
    void OnTick() override {
        if (TotalTime() == 0) return;
        // The moment at which the next one falls. A time of 3 and an amount of 6 put them 0.5
        // apart, the first at 0 and the last at 2.5. A long frame makes all that have come due: at
        // 1.2 those for 0, 0.5 and 1.
        const auto due = [this] {
            return static_cast<float>(m_CreatIndex) * (TotalTime() / static_cast<float>(m_Amount));
        };
        while (m_CreatIndex < points.size() && RuningTime() >= due()) CreateNext();
        if (m_CreatIndex == points.size()) finish = true;
    }

    CsScene& Scene() const { return base::Deref(m_Actor->GetScene()); }
    // Above the master if the scene still has it; otherwise above a point m_ZOffset behind the
    // centre, against the actor's facing turned by m_AngleOffset. The height is drawn once for
    // each activation, so a height of 10 puts the whole sky disc somewhere from 7 to 10 up.
    Vec3 SkyCenter(Vec3 center) const {
        const Vec3 raise = Vec3::Up * (m_Height * base::Random::Range(0.7f, 1.0f));
        if (const auto* master = Scene().FindSceneObj(m_Actor->GetMasterID())) return master->GetPosition() + raise;
        const Vec3 forward = Quat::Euler(m_Actor->GetEulerAngle() + m_AngleOffset) * Vec3::Forward;
        return center - Horizontal(forward) * m_ZOffset + raise;
    }
    bool CreateNext() {
        const Vec3 from = skyPoint[m_CreatIndex], to = points[m_CreatIndex];
        // Advanced before the attempt, so a failed one is skipped. Otherwise the loop in OnTick
        // would try the same one without end.
        ++m_CreatIndex;
        CsMagic* magic = Scene().CreatLocalMagic(m_MagicID);
        if (!magic) return false;
        magic->SetPosition(from);
        magic->SetEulerAngles(Quat::Look(to - from).EulerAngles());
        magic->Motion().SetTargetPos(to);
        return true;
    }

    int m_MagicID = 0, m_Amount = 0;
    float m_AreaSize = 0, m_ZOffset = 0, m_Height = 0;
    Vec3 m_PosOffset, m_AngleOffset;
    std::vector<Vec3> skyPoint, points;
    std::size_t m_CreatIndex = 0;
};

// Keeps the actor at a fixed height over the ground by setting its y again in each tick; x and z
// stay as other movement left them.
class ActionFloatOnGround final : public MotionAction {
    bool StaysInEffect() const override { return true; }
    void LoadDBC(const DBCList& dbc) override {
        m_HeightOffset = ActionTool::FloatAt(dbc, 0);
        m_UseStartHeight = ActionTool::BoolAt(dbc, 1);
    }
    void OnActive() override {
        const Vec3 pos = m_Actor->GetPos();
        // With m_UseStartHeight the given offset is ignored. An actor at 12 over ground at 10
        // keeps 2, and is put at 17 where the ground rises to 15.
        m_Height = m_UseStartHeight ? pos.y - m_Actor->GetGroundHeight(pos) : m_HeightOffset;
    }
    void OnTick() override { Float(); }
    // One last correction, as the actor may have moved since the last tick.
    void OnDeActive() override { Float(); }
    void Float() {
        const Vec3 pos = m_Actor->GetPos();
        // The ground is looked up from m_Height below the actor, where it should lie, and not from
        // the actor's own position.
        m_Actor->SetPos({pos.x, m_Actor->GetGroundHeight(pos - Vec3::Up * m_Height) + m_Height, pos.z});
    }

    float m_HeightOffset = 0, m_Height = 0;
    bool m_UseStartHeight = false;
};

/// Grows to a factor, holds it, and is back at its own size by the end.
class ActionScale final : public ActorActionT<Engine::ComScale> {
    enum class State { SCALE_IN = 0, SCALE_KEEP = 1, SCALE_OUT = 2 };

    void LoadDBC(const DBCList& dbc) override {
        // With fewer than two parameters the factor is 1, so the size doesn't change.
        const bool isComplete = dbc.size() >= 2;
        m_TargetScale = isComplete ? ActionTool::FloatAt(dbc, 0) : 1;
        m_ScaleTime = ActionTool::FloatAt(dbc, 1);
    }
    void OnActive() override {
        m_ScaleInstance = m_Actor->CreatScaleInstance();
        // Without a scale time the factor is set at once, and OnTick then leaves it alone.
        m_CurrentState = m_ScaleTime > 0 ? State::SCALE_IN : State::SCALE_KEEP;
        if (m_CurrentState == State::SCALE_KEEP) m_ScaleInstance->SetScale(m_TargetScale);
    }
    void OnTick() override {
        if (m_ScaleTime <= 0) return;
        // With a total of 5, a scale time of 1 and a factor of 2, the size is 1.5 at 0.5, stays 2
        // from 1 to 4, and is 1.5 again at 4.5. One branch runs in each tick, so a change of state
        // takes effect in the tick after it.
        const float timeLeft = TotalTime() - RuningTime();
        if (m_CurrentState == State::SCALE_IN) {
            m_ScaleInstance->SetScale(base::Lerp(1, m_TargetScale, RuningTime() / m_ScaleTime));
            if (RuningTime() >= m_ScaleTime) m_CurrentState = State::SCALE_KEEP;
        } else if (m_CurrentState == State::SCALE_KEEP) {
            // A stage without a total time never shrinks back by steps; it holds its factor until
            // OnDeActive destroys the instance.
            if (TotalTime() > 0 && timeLeft <= m_ScaleTime) m_CurrentState = State::SCALE_OUT;
        } else {
            m_ScaleInstance->SetScale(base::Lerp(1, m_TargetScale, timeLeft / m_ScaleTime));
        }
    }
    void OnDeActive() override { m_Actor->DestroyScaleInstance(m_ScaleInstance); }

    float m_TargetScale = 1, m_ScaleTime = 0;
    base::Ref<Engine::ScaleInstance> m_ScaleInstance;
    State m_CurrentState = State::SCALE_IN;
};

/// Plays its stage as much faster as the avatar moves faster than the stride of its animation.
class ActionChangeSpeed final : public ActorActionT<CsAvatar> {
    void LoadDBC(const DBCList& dbc) override { m_OrignSpeed = ActionTool::FloatAt(dbc, 0); }
    void OnTick() override {
        // The stride grows with the size of the avatar: 4 at a scale of 1.5 is 6, so a move speed
        // of 9 gives a rate of 1.5. A stride of 0 plays at the normal rate instead of dividing by
        // it.
        const float stride = m_OrignSpeed * m_Actor->GetLossyScale();
        SetRate(stride == 0 ? 1 : MyActionController().Param().MoveSpeed / stride);
    }
    // The rate is set on the controller and not on this action, so it has to be put back here.
    void OnDeActive() override { SetRate(1); }
    void SetRate(float rate) const { base::Deref(Controller().Controller()).ControllerTimeScaleChangeLocal(rate); }

    float m_OrignSpeed = 0;
};

// Lends the avatar a mount while the stage is active, with its attachments not drawn. OnDeActive
// undoes both in reverse order, so the attachments return only after the mount has been taken
// back.
class ActionCreatHorse final : public ActorActionT<CsAvatar> {
    void LoadDBC(const DBCList& dbc) override { m_HorseID = ActionTool::IntAt(dbc, 0); }
    void OnActive() override {
        constexpr int FirstJob = 1;
        m_Actor->EnableAttachRender(false);
        m_Actor->Horse().LendHorse(m_HorseID, FirstJob);
    }
    void OnDeActive() override {
        m_Actor->Horse().TakeHorseBack();
        m_Actor->EnableAttachRender(true);
    }

    int m_HorseID = 0;
};

// Holds the avatar's input from activation to deactivation. The two calls form a pair: without the
// second the input would stay held.
class ActionInputControl final : public ActorActionT<CsAvatar> {
    void OnActive() override { m_Actor->HoldInput(true); }
    void OnDeActive() override { m_Actor->HoldInput(false); }
};

} // namespace

std::span<const ActionCreator::Kind> ActionCreator::ControlKinds() {
    // Static, so that the span returned stays valid after the call. A kind added above also needs
    // a row here, and its number must not be one already in use.
    static constexpr Kind kinds[] = {
        ACTION_KIND(2, ActionWait),         ACTION_KIND(3, ActionPlayAction),      ACTION_KIND(105, ActionCreatMagic),
        ACTION_KIND(107, ActionJianYuQuYu), ACTION_KIND(108, ActionFloatOnGround), ACTION_KIND(117, ActionChangeSpeed),
        ACTION_KIND(118, ActionCreatHorse), ACTION_KIND(121, ActionInputControl),  ACTION_KIND(128, ActionScale),
    };
    return kinds;
}

} // namespace Com::GameAction
