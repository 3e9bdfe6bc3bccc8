// The kinds of action that show effects, play sounds and act on the camera.
#include "base/Random.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/ComScale.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "render/materials/RenderController.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionInstance.h"
#include "world/actions/ActionStage.h"
#include "world/actions/ActionTool.h"
#include "world/actions/ActorAction.h"

using base::Quat;
using base::Vec3;
using ClientLogic::DBCList;
using Engine::Camera::GameCamera;

namespace Com::GameAction {

namespace {

/// An effect at a point of the body: left there, attached to it through changes of body, or kept on the ground below.
class ActionPlayEffect final : public ActorActionT<Common::IHumanBoneObject>,
                               public Common::IHumanBoneEvent,
                               public Engine::IScaleChangeEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }

private:
    bool IsDetailAction() const override { return true; }
    void LoadDBC(const DBCList& dbc) override {
        // A row that is too short leaves the defaults, and dbc[0] is then never read. The columns
        // from 8 on lie past this check, so 8 and 10 come with a default of true.
        if (!Require(dbc, 8)) return;
        m_EffectID = dbc[0].IntValue;
        // The same cell, read as a list. Create draws from it when it has entries and otherwise
        // takes the single id.
        m_RandomEffectID = dbc[0].IntArray;
        m_ChangeScale = ActionTool::BoolAt(dbc, 1);
        m_PosOffset = ActionTool::VectorAt(dbc, 2);
        m_AngleOffset = ActionTool::VectorAt(dbc, 3);
        m_EndDestroy = ActionTool::BoolAt(dbc, 4);
        m_Attach = ActionTool::BoolAt(dbc, 5);
        m_AttachPoint = CHILD_EFFECT_POINT{ActionTool::IntAt(dbc, 6)};
        m_DeatchTime = ActionTool::FloatAt(dbc, 7);
        m_FadeDestroy = ActionTool::BoolAt(dbc, 8, true);
        m_Rotate = ActionTool::BoolAt(dbc, 10, true);
        m_StartOnGround = ActionTool::BoolAt(dbc, 11);
        m_SetScale = ActionTool::VectorAt(dbc, 12);
    }
    void SetActorInterface(Common::IInterfaceObject* obj) override {
        ActorActionT::SetActorInterface(obj);
        // Looked up anew for each actor. Either part may be missing, so every use checks for null.
        m_scale = obj ? obj->GetInterfaceObject<Engine::ComScale>() : nullptr;
        m_Render = obj ? obj->GetInterfaceObject<Engine::RenderController>() : nullptr;
    }

    // The order matters: the point is found before Create, which works out the place from it, and
    // Attach comes after, since it needs the effect's node. Scale, layer and visibility can only
    // be set once the effect exists.
    void OnActive() override {
        constexpr float OthersQuality = 0.3f;
        constexpr int ScreenLayer = static_cast<int>(engine::Layer::UI);
        if (m_scale) m_scale->EventSender().AddEvent(this);
        m_Actor->BoneEvent().AddEvent(this);
        // Left over from an earlier run, a true here would keep OnTick from releasing the effect
        // and OnBoneChange from moving it to a new body.
        m_TriggerDetach = false;
        m_RelativeTrans = Engine::EffectPointOrTop(*m_Actor, m_AttachPoint);

        const ActionController& player = MyActionController();
        // Actions with the POV mask and those of important objects get quality 1 and pass 1 to the
        // manager. The rest get 0.3 and pass 0.
        const bool isImportant = player.ContainsMask(POV) || base::Deref(Controller().Controller()).IsImportant();
        effect_ = Create(isImportant);
        if (!effect_) return BreakMySelf();
        effect_->ResKeepTime = player.ResKeepTime();
        effect_->SetSelfQuality(isImportant ? 1 : OthersQuality);
        // The actor's scale and the row's own exclude each other: with m_ChangeScale set,
        // m_SetScale is ignored. A zero m_SetScale leaves the effect at its own size.
        if (m_ChangeScale && m_scale) effect_->Scale(m_scale->CurrentLossyScale());
        if (!m_ChangeScale && m_SetScale != Vec3::Zero) effect_->Scale(m_SetScale);
        if (m_Attach) Attach();
        if (m_Render && m_Render->RenderLayer() == ScreenLayer) effect_->SetLayer(ScreenLayer, false);
        if (!player.Visuable()) OnVisualEnable(false);
        if (m_StartOnGround) PutOnGround();
    }
    void OnTick() override {
        if (m_StartOnGround) return PutOnGround();
        // A time of 0 or less means no release. With 1.5 the effect lets go of the body in the
        // first tick in which RuningTime() has reached 1.5, and m_TriggerDetach makes that happen
        // once per run.
        if (m_DeatchTime <= 0 || m_TriggerDetach || RuningTime() < m_DeatchTime || !effect_) return;
        Detach();
        m_TriggerDetach = true;
    }
    void OnDeActive() override {
        if (m_Actor) m_Actor->BoneEvent().RemoveEvent(this);
        if (m_scale) m_scale->EventSender().RemoveEvent(this);
        // The effect may outlive the action, fading or playing out, so it is taken off the body's
        // node first. A loop would not end by itself and is destroyed even if m_EndDestroy is off.
        if (effect_ && m_Attach) effect_->SetParent(base::Deref(Man::Effect()).TopTrans());
        if (effect_ && (m_EndDestroy || effect_->IsLoop())) EffectManager::DestroyEffect(effect_, m_FadeDestroy);
        effect_ = nullptr;
    }
    void OnVisualEnable(bool enable) override {
        if (effect_) effect_->EnableEffect(enable);
    }
    // The new body has other nodes, so the point is looked up again and the effect is moved to it.
    // One that OnTick has released by time stays released.
    void OnBoneChange() override {
        if (!IsRuning() || !effect_ || !m_Attach || m_TriggerDetach) return;
        Detach();
        m_RelativeTrans = Engine::EffectPointOrTop(*m_Actor, m_AttachPoint);
        Attach();
    }
    /// One that hangs on the body grows with it anyway.
    void OnScaleChange() override {
        if (effect_ && m_scale && m_ChangeScale && !(m_Attach && m_Rotate))
            effect_->Scale(m_scale->CurrentLossyScale());
    }

    engine::Node* Point() const { return m_RelativeTrans ? m_RelativeTrans->GetTrans() : nullptr; }
    // An attached effect is created with the bare offsets, because Attach places it in the point's
    // own space. Otherwise they are turned into world values here: a point turned by 90 degrees
    // about the y axis and an offset of 30 about the same axis give 120.
    EffectObject* Create(bool isImportant) const {
        Vec3 pos = m_PosOffset, angles = m_AngleOffset;
        if (Point() && !m_Attach) {
            pos = Point()->TransformPoint(pos);
            angles = (Point()->Rotation() * Quat::Euler(angles)).EulerAngles();
        }
        const int id =
            m_RandomEffectID.empty()
                ? m_EffectID
                : base::At(m_RandomEffectID, base::Random::Range(0, static_cast<int>(m_RandomEffectID.size())));
        EffectObject* effect = nullptr;
        base::Deref(Man::Effect()).CreatEffect(effect, isImportant ? 1 : 0, id, pos, m_Rotate ? angles : Vec3());
        return effect;
    }
    // There are two bonds. Without m_Rotate the effect is told to follow the point and doesn't
    // become its child; with it the effect hangs on the point's node and turns along. The parent
    // is set first, as the local offsets count from it.
    void Attach() const {
        if (m_StartOnGround || !Point()) return;
        if (!m_Rotate) return effect_->SetFollowTrans(m_RelativeTrans, m_PosOffset, false);
        engine::Node& node = *effect_->GetNode();
        node.SetParent(Point());
        node.SetLocalPosition(m_PosOffset);
        node.SetLocalEulerAngles(m_AngleOffset);
    }
    // Undoes both bonds of Attach, so callers needn't know which one was made.
    void Detach() const {
        effect_->SetFollowTrans(base::Ref<Common::ITransformObject>(), {}, false);
        effect_->SetParent(base::Deref(Man::Effect()).TopTrans());
    }
    // The offset is applied in the point's space, and then only the height is replaced by the
    // map's. Without a path finder the height that the point and the offset give stays.
    void PutOnGround() const {
        if (!effect_ || !Point()) return;
        Vec3 pos = Point()->TransformPoint(m_PosOffset);
        if (const auto* finder = Client::StageManager::Instance().GetPathFinder()) pos.y = finder->GetMapY(pos);
        effect_->GetNode()->SetPosition(pos);
    }

    int m_EffectID = 0;
    std::vector<int> m_RandomEffectID; // in place of the one id
    Vec3 m_PosOffset, m_AngleOffset, m_SetScale;
    CHILD_EFFECT_POINT m_AttachPoint{};
    float m_DeatchTime = 0;
    bool m_ChangeScale = false, m_EndDestroy = false, m_Attach = false;
    bool m_FadeDestroy = true, m_Rotate = true, m_StartOnGround = false;

    base::Ref<EffectObject> effect_;
    bool m_TriggerDetach = false;
    base::Ref<Engine::ComScale> m_scale;
    base::Ref<Engine::RenderController> m_Render;
    base::Ref<Common::ITransformObject> m_RelativeTrans;
};

/// A sound that follows the actor while the action runs. Unless it loops or the row says so, it then plays out.
class ActionPlaySound final : public ActorActionT<Common::ITransformObject> {
    bool IsVisualAction() const override { return true; }
    bool IsDetailAction() const override { return true; }
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 4);
        m_SoundID = ActionTool::IntAt(dbc, 0);
        m_FadeInTime = ActionTool::FloatAt(dbc, 1);
        m_FadeOutTime = ActionTool::FloatAt(dbc, 2);
        m_EndDestroy = ActionTool::BoolAt(dbc, 3);
    }
    void OnActive() override {
        MediaManager& media = base::Deref(Man::Media());
        // One fade time above 0 is enough for the fading player; OnDeActive needs it for the
        // fade-out even if the sound starts without one.
        player_ =
            media.GetSoundPlayer(m_FadeInTime > 0 || m_FadeOutTime > 0
                                     ? media.CreateFadeSoundPlayer(SOUND_TYPE::FX, m_SoundID, 1, false, true, true)
                                     : media.CreateSimpleSoundPlayer(SOUND_TYPE::FX, m_SoundID, 1, false, true, true));
        if (!player_) return;
        player_->ResKeepTime = ConstAction::SoundKeepTime;
        player_->SetFollowParent(m_Actor);
        const auto fading = base::DynamicCast<SoundPlayerPro>(player_);
        fading ? fading->PlayByPlayID(m_SoundID, m_FadeInTime) : player_->PlayByPlayID(m_SoundID);
    }
    void OnDeActive() override {
        const auto player = std::exchange(player_, nullptr);
        if (!player) return;
        // A sound left to play out must let go of the actor, which may be gone before it ends.
        player->SetFollowParent(nullptr);
        if (!m_EndDestroy && !player->IsLoop()) return;
        const auto fading = base::DynamicCast<SoundPlayerPro>(player);
        fading ? fading->Stop(m_FadeOutTime, true) : player->Stop(true);
    }

    int m_SoundID = 0;
    float m_FadeInTime = 0, m_FadeOutTime = 0;
    bool m_EndDestroy = false;
    base::Ref<SoundPlayer> player_;
};

// Shakes the current camera. The shake's id is kept from start to end, so that OnDeActive can name
// the one to stop.
class ActionPlayShake final : public ActorActionT<Common::ITransformObject> {
    bool IsVisualAction() const override { return true; }
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 6);
        m_ShakeRange = ActionTool::FloatAt(dbc, 0);
        m_ShakeTime = ActionTool::FloatAt(dbc, 1);
        m_ShakeHStrength = ActionTool::FloatAt(dbc, 2);
        m_FadeOut = ActionTool::BoolAt(dbc, 3);
        m_ShakeEnableDis = ActionTool::BoolAt(dbc, 4);
        m_EndDestroy = ActionTool::BoolAt(dbc, 5);
    }
    void OnActive() override {
        const engine::Node* source = m_ShakeEnableDis ? m_Actor->GetTrans() : nullptr;
        if (GameCamera* camera = CamerasManager::Current())
            m_ShakeID = camera->Shake().StartShake(m_ShakeRange, source ? source->Position() : Vec3(), m_ShakeTime,
                                                   m_ShakeHStrength, true);
    }
    void OnDeActive() override {
        constexpr float FadeTime = 0.3f;
        // A shake with time 0 has no end of its own and is stopped here. A timed one is cut short
        // only if the row asks for it through m_EndDestroy.
        const bool isEndless = m_ShakeTime == 0;
        if (GameCamera* camera = CamerasManager::Current(); camera && (isEndless || m_EndDestroy))
            camera->Shake().StopShake(m_ShakeID, m_FadeOut ? FadeTime : 0);
    }

    float m_ShakeRange = 0, m_ShakeTime = 0, m_ShakeHStrength = 0;
    bool m_FadeOut = false, m_ShakeEnableDis = false, m_EndDestroy = false;
    int m_ShakeID = 0;
};

// Zooms the current camera for as long as the action runs, then ends that zoom by the number that
// StartZoom gave.
class ActionCamZoom final : public ActorAction {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 3);
        m_ZoomDis = ActionTool::FloatAt(dbc, 0);
        m_ZoomTime = ActionTool::FloatAt(dbc, 1);
        m_EasyType = engine::EaseType{ActionTool::IntAt(dbc, 2)};
    }
    void OnActive() override {
        if (GameCamera* camera = CamerasManager::Current())
            zoom_ = camera->Zoom().StartZoom(m_ZoomDis, m_ZoomTime, m_EasyType);
    }
    void OnDeActive() override {
        if (GameCamera* camera = CamerasManager::Current()) camera->Zoom().End(zoom_);
    }

    float m_ZoomDis = 0, m_ZoomTime = 0;
    engine::EaseType m_EasyType{};
    int zoom_ = 0;
};

/// For the stages that a camera plays. On other actors it only takes its time.
class CameraAction : public ActorActionT<GameCamera> {
    // Claims an actor even when there is no camera, so the action isn't dropped and keeps its
    // time. The derived kinds therefore have to check m_Actor themselves.
    bool HasActor() const override { return true; }
};

class ActionCamReverb final : public CameraAction {
    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 1);
        m_Type = static_cast<engine::ReverbPreset>(ActionTool::IntAt(dbc, 0));
    }
    void OnActive() override {
        if (m_Actor) m_Actor->ListenerReverb().StartEffect(m_Type);
    }
    void OnDeActive() override {
        if (m_Actor) m_Actor->ListenerReverb().StopEffect();
    }

    engine::ReverbPreset m_Type{};
};

/// Sways the camera as on a boat, or as in flight.
class ActionCamPlayBoat final : public CameraAction {
    enum PlayType { Boat = 1, Flight = 2 };

    void LoadDBC(const DBCList& dbc) override {
        Require(dbc, 2);
        m_Speed = ActionTool::FloatAt(dbc, 0);
        m_Range = ActionTool::FloatAt(dbc, 1);
        m_PlayType = ActionTool::IntAt(dbc, 2, Boat);
    }
    void OnActive() override {
        if (auto* sway = Sway()) sway->StartEffect(m_Speed, m_Range);
    }
    void OnDeActive() override {
        // The swaying fades for 2 more seconds after the action has ended.
        constexpr float FadeTime = 2;
        if (auto* sway = Sway()) sway->StopEffect(FadeTime);
    }
    // Start and stop both come through here, so they reach the same effect. Without a camera, or
    // with a play type other than 1 and 2, there is none and both do nothing.
    Engine::Camera::CamSwayEffect* Sway() const {
        if (m_Actor && m_PlayType == Boat) return &m_Actor->BoatEffect();
        return m_Actor && m_PlayType == Flight ? &m_Actor->AirEffect() : nullptr;
    }

    float m_Speed = 0, m_Range = 0;
    int m_PlayType = Boat;
};

} // namespace

std::span<const ActionCreator::Kind> ActionCreator::EffectKinds() {
    static constexpr Kind kinds[] = {
        ACTION_KIND(100, ActionPlayEffect), ACTION_KIND(101, ActionPlaySound),   ACTION_KIND(114, ActionPlayShake),
        ACTION_KIND(122, ActionCamZoom),    ACTION_KIND(124, ActionCamPlayBoat), ACTION_KIND(125, ActionCamReverb),
    };
    return kinds;
}

} // namespace Com::GameAction
