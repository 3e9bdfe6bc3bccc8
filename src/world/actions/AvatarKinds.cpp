// The kinds of action that drive the body: its animation, voice, look and stance.
#include "base/Text.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"
#include "presentation/avatar/AvatarAddMaterial.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/avatar/AvatarLookTarget.h"
#include "presentation/avatar/AvatarVoice.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/scene/CsScene.h"
#include "presentation/stages/StageManager.h"
#include "render/effects/GrassController.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionInstance.h"
#include "world/actions/ActionStage.h"
#include "world/actions/ActionTool.h"
#include "world/actions/MotionAction.h"
#include "world/body/AnimationConfig.h"

using base::Quat;
using base::Vec3;
using ClientLogic::DBCList;
using Engine::AVATAR_EVENT_TYPE;
using Engine::Scene::CsObject::CsAvatar;
using Engine::Scene::CsObject::CsLogicObj;

namespace Com::GameAction {

namespace {

/// Hears of each new body of its avatar while it runs.
class AvatarAction : public ActorActionT<CsAvatar>, public Event::IEventObject {
public:
    base::Life Life() const override { return Tracked::Life(); }

protected:
    // A subclass with its own OnActive or OnDeActive must call these too, or it misses the event
    // or stays registered after its run.
    void OnActive() override { m_Actor->EventCenter().Register(AVATAR_EVENT_TYPE::UPDATE_BODY, this); }
    void OnDeActive() override { m_Actor->EventCenter().Deregister(AVATAR_EVENT_TYPE::UPDATE_BODY, this); }
    virtual void OnChangeBody() {}

private:
    void OnEvent(const base::ObjectRef& /*sender*/, Event::EventParam& /*param*/) override {
        if (IsRuning()) OnChangeBody();
    }
};

/// Plays a state of the animator, stretched to its own time, with the sound that the model has for that state.
class AvatarPlayAni final : public AvatarAction {
    // Needs the state's name and the fade time, where 250 means 0.25. A missing third entry leaves
    // the sound on.
    void LoadDBC(const DBCList& dbc) override {
        if (dbc.size() < 2) {
            ClientLogic::Debug::LogWarningFormat("action数据不正确：{0}", KindName);
            return Refuse();
        }
        m_PlayHash = base::StringHash(dbc[0].StrValue().value_or(""));
        m_FadeTime = ActionTool::FloatAt(dbc, 1);
        m_UseAniSound = ActionTool::BoolAt(dbc, 2, true);
    }
    void OnActive() override {
        AvatarAction::OnActive();
        m_Actor->EventCenter().Register(AVATAR_EVENT_TYPE::UPDATE_ANIMATOR, this); // as good as a new body
        // The animation may still have the speed of the stage before.
        ControllerTimeScaleChange(base::Deref(Controller().Controller()).BaseLocalScale());
        // A repeated pass rewinds the state that already plays instead of starting it again.
        IsLoopActive() ? m_Actor->Animation().SetProgress(0, m_FadeTime) : Play(0, m_FadeTime);
        sound_ = FindSound();
    }
    void OnTick() override {
        // While the player is hidden or without details, the sound is neither started nor stopped
        // here. If its start passes in that time, it begins late, once both are back.
        if (!sound_ || !IsAudible()) return;
        if (!sound_->isPlayed) {
            if (RuningTime() < sound_->start) return;
            sound_->isPlayed = true;
            StartSound();
        } else if (sound_->end > std::max(sound_->start, 0.0f) && RuningTime() >= sound_->end) {
            if (const auto player = std::exchange(player_, nullptr)) player->Stop();
        }
    }
    void OnDeActive() override {
        AvatarAction::OnDeActive();
        m_Actor->EventCenter().Deregister(AVATAR_EVENT_TYPE::UPDATE_ANIMATOR, this);
        const auto player = std::exchange(player_, nullptr);
        // Only StartSound sets player_, so sound_ has a value whenever player is not null. A
        // looping sound is stopped even without endDestroy, as it would not end by itself.
        if (player && (sound_->endDestroy || player->IsLoop())) player->Stop();
    }
    // The state has to be given to the new body again, from the time already reached and without a
    // fade, so that the motion goes on where it was.
    void OnChangeBody() override { Play(RuningTime(), 0); }
    bool OnSetPlayTime(float t) override {
        // Progress is a fraction: time 1.5 of 3 gives 0.5. Without a total time there is nothing
        // to divide by, and the state goes to its beginning.
        m_Actor->Animation().SetProgress(TotalTime() == 0 ? 0 : t / TotalTime(), 0);
        return true;
    }
    void ControllerTimeScaleChange(float scale) override {
        // The stage passes on a change of speed without asking whether its rows run, so there may
        // be no actor yet.
        if (m_Actor) m_Actor->Animation().SetAnimationSpeed(scale);
    }

    struct Sound {
        int playID;
        float start, end;
        bool endDestroy, isPlayed = false;
    };

    void Play(float startTime, float crossTime) {
        // An action without a total time has nothing to stretch the state to, so the call without
        // a length is used.
        if (TotalTime() == 0)
            m_Actor->Animation().PlayAnimation(m_PlayHash, startTime, crossTime);
        else
            m_Actor->Animation().PlayAnimation(m_PlayHash, TotalTime(), startTime, crossTime);
    }
    bool IsAudible() const { return MyActionController().Visuable() && MyActionController().EnableDetail(); }
    std::optional<Sound> FindSound() const {
        const int set = m_Actor->Animation().AniSound();
        // Audibility is asked here as well as in OnTick: an action that starts unheard gets no
        // sound, and stays silent even if its player is shown later.
        if (!m_UseAniSound || set <= 0 || !IsAudible()) return std::nullopt;
        const RoleAnimationItem* state = RoleAnimationConfig::Instance().Item(set, m_PlayHash);
        const auto row = state && state->Sound > 0 ? SoundPlayConfig::Instance().GetRandomData(state->Sound) : nullptr;
        if (!row || row->soundResID == 0) return std::nullopt;
        // The row's times are fractions of the action's time: with a total of 2, a start of 0.25
        // becomes 0.5. With a total of 0 both become 0, so the sound starts at the first audible
        // tick and has no set end.
        return Sound{state->Sound, row->soundStartTime * TotalTime(), row->soundEndTime * TotalTime(), row->endDestroy};
    }
    void StartSound() {
        SoundPlayer* player = nullptr;
        base::Deref(Man::Media()).CreateSimpleSoundPlayer(player, SOUND_TYPE::FX, sound_->playID, 1, false, true, true);
        player_ = player;
        // OnTick has set isPlayed by now, so a player that could not be made is not asked for
        // again in this run.
        if (!player) return;
        player_->ResKeepTime = ConstAction::SoundKeepTime;
        player_->SetFollowParent(m_Actor.Get());
        player_->PlayByPlayID(sound_->playID);
    }

    int m_PlayHash = 0;
    float m_FadeTime = 0;
    bool m_UseAniSound = true;
    std::optional<Sound> sound_;
    base::Ref<SoundPlayer> player_;
};

// Plays a voice of one type. Being both visual and detail, it doesn't start on an actor that is
// hidden or has no details.
class AvatarPlayVoice final : public ActorActionT<CsAvatar> {
    bool IsVisualAction() const override { return true; }
    bool IsDetailAction() const override { return true; }
    void LoadDBC(const DBCList& dbc) override {
        // The result can be ignored: for entries that are absent the readers below give defaults,
        // and the refused action never starts.
        Require(dbc, 2);
        m_VoiceType = ActionTool::IntAt(dbc, 0);
        m_EndDestroy = ActionTool::BoolAt(dbc, 1);
    }
    void OnActive() override { m_Actor->Voice().Play(m_VoiceType); }
    void OnDeActive() override {
        // If a voice of another type has taken over in the meantime, it is left to play on.
        if (m_EndDestroy && m_Actor->Voice().CurrentVoiceType() == m_VoiceType) m_Actor->Voice().Stop();
    }

    int m_VoiceType = 0;
    bool m_EndDestroy = false;
};

/// Holds the avatar in its place.
class AvatarFreeControl final : public ActorActionT<CsAvatar> {
    void OnActive() override { m_Actor->HoldMove(true); }
    void OnDeActive() override { m_Actor->HoldMove(false); }
};

/// Hides the body.
class ActionEnableRender final : public ActorActionT<CsLogicObj> {
    // A body that isn't shown again at the end stays hidden, so the action must also be done for
    // those who come after its time.
    bool StaysInEffect() const override { return !m_EndOpen; }
    void LoadDBC(const DBCList& dbc) override { m_EndOpen = ActionTool::BoolAt(dbc, 0, true); }
    void OnActive() override { m_Actor->ActiveBodyRender(false); }
    void OnDeActive() override {
        if (m_EndOpen) m_Actor->ActiveBodyRender(true);
    }

    bool m_EndOpen = true;
};

/// Puts the object at a point of its master's body, or else on the ground. The first parameter has no effect.
class ActionAdjustHeight final : public MotionAction {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 3);
        m_PosType = CHILD_EFFECT_POINT{ActionTool::IntAt(dbc, 1)};
        m_PosOffset = ActionTool::VectorAt(dbc, 2);
    }
    void OnActive() override {
        Common::IHumanBoneObject* bones = MasterBones();
        // The offset is in the space of the point and turns with it. It has no effect when there
        // is no point and the ground is used.
        if (const auto* point = bones ? bones->GetEffectTrans(m_PosType) : nullptr)
            m_Actor->SetPos(point->GetTrans()->TransformPoint(m_PosOffset));
        else
            m_Actor->AdjustToGroud();
    }

    CHILD_EFFECT_POINT m_PosType{};
    Vec3 m_PosOffset;
};

/// Tilts the body to the slope. In the player's own view it feels the ground all around, else at one point.
class ActionAdjustFoot final : public MotionAction, public Common::ITickLateObject {
public:
    base::Life Life() const override { return Tracked::Life(); }

private:
    void LoadDBC(const DBCList& dbc) override {
        m_UpCorrent = ActionTool::FloatAt(dbc, 0);
        m_RayAmount = ActionTool::IntAt(dbc, 1, 3);
    }
    void OnActive() override { Engine::InterfaceCenter::Instance().Register(this); }
    void OnDeActive() override {
        Engine::InterfaceCenter::Instance().Deregister(this);
        // Takes the tilt away: pitch and roll go back to 0, while the heading comes from the
        // owner.
        m_Actor->SetAngle({0, Owner().GetEulerAngle().y, 0});
    }
    void TickLate(float /*delta*/) override {
        constexpr float TurnRate = 15;
        engine::Node* body = m_Actor ? m_Actor->GetMoveTrans().GetTrans() : nullptr;
        // This tick comes from the InterfaceCenter and not from the row, so actor and body are
        // checked each time.
        if (!body) return;
        // The added upward part weakens the tilt: the normal (0.6, 0.8, 0) with a correction of 1
        // becomes (0.6, 1.8, 0), which leans about 18 degrees instead of 37.
        const Vec3 up = Slope(body->Position()).Normalized() + Vec3::Up * m_UpCorrent;
        // Turns the body's present up onto the wanted one by the shortest way, so that its heading
        // is kept as far as the slope allows.
        const Quat goal = Quat::FromTo(body->Up(), up) * body->Rotation();
        // Goes only part of the way at each tick, 0.3 of what is left for a delta of 0.02, so that
        // a sudden change of slope doesn't jerk the body.
        body->SetRotation(Slerp(body->Rotation(), goal, DeltaTime() * TurnRate));
    }

    Vec3 Slope(Vec3 pos) const {
        constexpr float Radius = 2;
        // One ray needs no ring, and with a count of 0 the loop would leave a sum without a
        // direction.
        if (m_RayAmount < 2 || !MyActionController().ContainsMask(POV)) return GroundNormal(pos);
        Vec3 sum;
        for (int i = 0; i < m_RayAmount; ++i) {
            // Spreads the points evenly: three of them stand at 0, 120 and 240 degrees, each
            // Radius away from the body.
            const float angle = 360 * static_cast<float>(i) / static_cast<float>(m_RayAmount);
            sum += GroundNormal(pos + Quat::Euler(0, angle, 0) * Vec3::Forward * Radius);
        }
        // Needs no division by the count, as TickLate normalizes it.
        return sum;
    }
    static Vec3 GroundNormal(Vec3 pos) {
        constexpr float Steepest = 70;
        const auto* finder = Client::StageManager::Instance().GetPathFinder();
        const Vec3 normal = finder ? finder->GetMapNormal(pos).Normalized() : Vec3::Up;
        // Ground of 70 degrees or more counts as level, as does a stage without a path finder, so
        // a wall beside the body cannot tip it over.
        return Angle(normal, Vec3::Up) < Steepest ? normal : Vec3::Up;
    }

    float m_UpCorrent = 0;
    int m_RayAmount = 3;
};

// Gives the avatar an additional material while the action runs. The id 0, also that of an empty
// list, adds none.
class ActionAddMaterial final : public ActorActionT<CsAvatar> {
    void LoadDBC(const DBCList& dbc) override {
        m_MaterialID = ActionTool::IntAt(dbc, 0);
        m_OnlyMainBody = ActionTool::BoolAt(dbc, 1);
    }
    void OnActive() override {
        if (m_MaterialID != 0) m_Actor->MaterialAdder().AddMaterial(m_MaterialID, m_OnlyMainBody);
    }
    void OnDeActive() override { m_Actor->MaterialAdder().RemoveMaterial(m_MaterialID); }

    int m_MaterialID = 0;
    bool m_OnlyMainBody = false;
};

// Pauses the animation for as long as it runs. It is bound to the AvatarAnimation part, so it
// breaks off on an actor that has none.
class ActionFrozenAnimation final : public ActorActionT<Engine::AvatarAnimation> {
    void OnActive() override { m_Actor->HoldPause(true); }
    void OnDeActive() override { m_Actor->HoldPause(false); }
};

class ActionAvatarOpenLook final : public ActorActionT<CsAvatar> {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 2);
        m_BodyWeight = ActionTool::FloatAt(dbc, 0);
        m_HeadWeight = ActionTool::FloatAt(dbc, 1);
    }
    void OnActive() override {
        // The weights come first, so that the look doesn't start with those of an earlier action.
        m_Actor->EyeLook().SetWeight(m_BodyWeight, m_HeadWeight);
        m_Actor->EyeLook().StartLook();
    }
    void OnDeActive() override { m_Actor->EyeLook().StopLook(); }

    float m_BodyWeight = 0, m_HeadWeight = 0;
};

/// Pushes the grass away from the object, or along its way.
class ActionAddGrassForce final : public ActorActionT<CsLogicObj> {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 4);
        m_StartAdd = ActionTool::BoolAt(dbc, 0);
        m_MoveAdd = ActionTool::BoolAt(dbc, 1);
        m_Range = ActionTool::FloatAt(dbc, 2);
        m_Strength = ActionTool::FloatAt(dbc, 3);
        // The fifth entry may be missing: absent or 0 pushes outwards from the object, and other
        // numbers push along a direction.
        isRadial_ = ActionTool::IntAt(dbc, 4) == 0;
    }
    void OnActive() override {
        m_LastPos = m_Actor->GetPosition();
        // There is no movement yet to take a direction from, so the way the object faces serves.
        if (m_StartAdd) Push(base::Deref(m_Actor->GetTrans()).Forward());
    }
    void OnTick() override {
        if (!m_MoveAdd) return;
        const Vec3 before = std::exchange(m_LastPos, m_Actor->GetPosition());
        // m_LastPos is already the new position here: a step from (1, 0, 0) to (3, 0, 0) pushes at
        // (3, 0, 0) along (2, 0, 0). An object that stands still has no direction and pushes
        // nothing.
        if (before != m_LastPos) Push(m_LastPos - before);
    }
    void Push(Vec3 direction) const {
        auto& grass = base::Deref(m_Actor->GetScene()).GetGrassController();
        isRadial_ ? grass.AddForce(m_LastPos, m_Range, m_Strength)
                  : grass.AddForce(m_LastPos, m_Range, m_Strength, direction);
    }

    bool m_StartAdd = false, m_MoveAdd = false, isRadial_ = true;
    float m_Range = 0, m_Strength = 0;
    Vec3 m_LastPos;
};

/// Rows may name it, with an effect and a point, but it does nothing.
class ActionBindAvatarEffect final : public ActorActionT<CsAvatar> {
    // A list that is too short is still logged.
    void LoadDBC(const DBCList& dbc) override { Require(dbc, 2); }
};

} // namespace

std::span<const ActionCreator::Kind> ActionCreator::AvatarKinds() {
    // Static because the returned span only refers to the array. The numbers are matched against
    // the type that CreatActionScript is given, so changing one breaks the rows that use it.
    static constexpr Kind kinds[] = {
        ACTION_KIND(1, AvatarPlayAni),
        ACTION_KIND(50, AvatarFreeControl),
        ACTION_KIND(51, ActionEnableRender),
        ACTION_KIND(52, AvatarPlayVoice),
        ACTION_KIND(112, ActionAdjustHeight),
        ACTION_KIND(116, ActionAdjustFoot),
        ACTION_KIND(119, ActionAddMaterial),
        ACTION_KIND(120, ActionFrozenAnimation),
        ACTION_KIND(127, ActionAvatarOpenLook),
        ACTION_KIND(129, ActionAddGrassForce),
        ACTION_KIND(130, ActionBindAvatarEffect),
    };
    return kinds;
}

} // namespace Com::GameAction
