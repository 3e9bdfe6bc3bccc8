/*
 * Plays the finish of a boss fight: three swipes run by StepChain, then a phase of taps and three
 * closing clips that this script chains by itself. Behind the closed screen it kills the other
 * monsters, places both roles and puts tmpobj where the boss stands, for the camera paths to start
 * from. Each tap that isn't dropped becomes one strike, and OnStruck decides at the end of its
 * clip whether to wait, change phase or go on to Overturn, Lift, LastStrike and DownCurtain.
 * Outside StepChain's list each clip still has to be named in awaitedClip_, or Update ends the
 * event.
 */
#include "base/Format.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "common/gestures/TouchController.h"
#include "common/objects/CleanupFunc.h"
#include "engine/render/Renderer.h"
#include "engine/tween/TweenChain.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/bundles/ResourceManager.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/qte/Register.h"
#include "world/content/qte/StepChain.h"
#include "world/roles/Role.h"

using base::Vec3;

namespace {

struct QTEBoss1002ConfigItem final : QTEConfigItem {
    // The sound sits beside the step, not in it: step.sound stays 0, so CloseWindow plays nothing
    // and the clip brings the sound itself.
    struct Swipe {
        QTEStep step;
        int sound = 0, camera = 0; // with the player's clip
    };

    Float3 startPos1, startPosOpp1;
    float relativeEularAngles = 0; // the player's turn from the way that the boss faces
    int stepStartCamera = 0;       // a path around the boss, as all cameras here
    std::string stepStartClip;
    int stepStartSound = 0, stepStartOppEffect = 0;
    std::array<Swipe, 3> swipes;

    // The strikes, in two phases.
    std::string clipHuxi1, clipHuxi2; // waiting after a right one, and after a left one
    int camera2 = 0, frameCount1 = 0;
    std::string clipLeft1, clipRight1, clipLeft2, clipRight2;
    int sound2 = 0, touchCount1 = 0, touchCount2 = 0, blood1 = 0, shakeID1 = 0;

    // The three last clips.
    int cameraBanzha = 0, camera3 = 0, camera4 = 0;
    std::string clip4, clip5, clip6, clip7;
    float deltaTime = 0;
    int sound3 = 0, sound4 = 0, zuihouEffect = 0, shakeID2 = 0, xiemuEffect = 0;
    float startScaleTime4 = 0, timeScale4 = 0, scaleTime4 = 0; // the slow motion of the last
    Float3 endPosition;
    float endRotation = 0;

    template<class V>
    void Fields(V& v) {
// The member's name is also the column's, so renaming a member here changes what is read from the
// table.
#define FIELD(name) v(#name, name)
#define SWIPE(n, swipe)                                                                                                \
    v("step" #n "Clip", swipe.step.clip), v("step" #n "Sound", swipe.sound), QTE_SLOW_FIELDS("step" #n, swipe.step),   \
        v("step" #n "Camera", swipe.camera)
        QTEConfigItem::Fields(v);
        FIELD(startPos1), FIELD(startPosOpp1), FIELD(relativeEularAngles);
        FIELD(stepStartCamera), FIELD(stepStartClip), FIELD(stepStartSound), FIELD(stepStartOppEffect);
        SWIPE(1, swipes[0]), SWIPE(2, swipes[1]), SWIPE(3, swipes[2]);
        FIELD(clipHuxi1), FIELD(clipHuxi2), FIELD(camera2), FIELD(frameCount1);
        FIELD(clipLeft1), FIELD(clipRight1), FIELD(clipLeft2), FIELD(clipRight2);
        FIELD(sound2), FIELD(touchCount1), FIELD(touchCount2), FIELD(blood1), FIELD(shakeID1);
        FIELD(cameraBanzha), FIELD(clip4), FIELD(camera3), FIELD(deltaTime), FIELD(clip5), FIELD(sound3), FIELD(clip6);
        FIELD(camera4), FIELD(clip7), FIELD(sound4), FIELD(zuihouEffect), FIELD(shakeID2), FIELD(xiemuEffect);
        FIELD(startScaleTime4), FIELD(timeScale4), FIELD(scaleTime4), FIELD(endPosition), FIELD(endRotation);
#undef SWIPE
#undef FIELD
    }
};

/// Three swipes, then a strike for every tap, left and right in turn, until the boss is worn down.
class QTEBoss1002 final : public ChainOf<QTEBoss1002ConfigItem> {
    using Self = QTEBoss1002;
    // In the order of textures_. Both numbers are beyond the range of a positive int; the casts
    // give the negative values that resID is compared with.
    static constexpr std::array Textures{static_cast<int>(0xd43be035), static_cast<int>(0x939b9ae5)};

    // The node has to exist before the screen closes, since OnStartScreenClose places it. Without
    // a renderer of that name bossRender stays empty, and ChangeTexture then does nothing.
    void Prepare() override {
        ProtectMonster(true);
        monsterStaysHeld = true;
        tmpobj = engine::Node::Create("TMP");
        StartScreenClose();
        for (const auto& renderer : _monster->Body().Renderers())
            if (renderer && renderer->GetNode()->Name() == "M_XieLongBoss_01_boss") bossRender = renderer;
        for (const int id : Textures) Com::Res::ResourceManager::Instance().StartLoad(id, 0, this);
    }
    // Takes the place of StepChain's handler, so this script can't use LoadRig: a rig would be
    // filed here as a texture. The first id goes to slot 0, any other to slot 1. A load that fails
    // leaves its slot null and the boss keeps the look it has.
    void OnResourceLoaded(int, engine::Object* res, int resID, const base::Variant&) override {
        textures_[resID != Textures[0]] = dynamic_cast<engine::Texture*>(res);
    }
    void ChangeTexture(const base::Ref<engine::Texture>& texture) const {
        if (engine::Material* material = bossRender && texture ? bossRender->OwnMaterial() : nullptr)
            material->SetTexture("_MainTex", texture.Get());
    }

    void OnStartScreenClose() override {
        QTEBase::OnStartScreenClose();
        KillOthers(true);
        // Dying roles can set off other code, and after a stop the lines below would put both
        // roles back on the stage.
        if (IsStopped()) return; // whoever heard of a death has ended it
        ChangeWeapon(-1);
        const Vec3 player(Data().startPos1), boss(Data().startPosOpp1);
        state_ = "Start";
        isOnStage_ = true;
        _role->SetPosition(player);
        _monster->SetPosition(boss);
        // The target is taken at the boss's own height, so it turns without tilting up or down to
        // the player.
        _monster->LookAt({player.x, boss.y, player.z});
        const base::Quat facing = base::Quat::Euler(_monster->RotationEuler());
        // The turn is added to the boss's: if it faces 90 degrees and the row says 180, the player
        // faces 270.
        _role->SetRotationEuler((facing * base::Quat::Euler({0, Data().relativeEularAngles, 0})).EulerAngles());
        tmpobj->SetPosition(boss);
        tmpobj->SetRotation(facing);

        MoveCamera(Data().stepStartCamera);
        awaitedClip_ = Data().stepStartClip;
        if (awaitedClip_.empty()) After(0, Bind(&Self::AskForSwipes));
        _role->Animation().PlayAnimation(Data().stepStartClip, {.OnFinish = Bind(&Self::AskForSwipes)});
        _monster->Animation().PlayAnimation(Data().stepStartClip,
                                            {.effect = Data().stepStartOppEffect, .sound = Data().stepStartSound});
    }
    // The path before is ended first, so that two never move the camera at once.
    void MoveCamera(int path) {
        CleanupFunc::Cleanup(animator);
        animator = CamerasManager::Camera().StartMoveAnimatorRelative(path, tmpobj.Get(), {}, {});
    }
    /// Sound and callback are the player's alone.
    void PlayBoth(const std::string& clip, const AnimationOptions& options) {
        awaitedClip_ = clip;
        _role->Animation().PlayAnimation(clip, options);
        _monster->Animation().PlayAnimation(clip, {.crossLength = options.crossLength, .reset = options.reset});
    }
    /// The end of the player's clip leads on, at once where there is none to wait for.
    void PlayStep(const std::string& clip, const AnimationOptions& options) {
        // An empty clip has no end, and one that already plays and isn't reset may not report to
        // this callback. In both cases the next stage is called by timer instead.
        if (clip.empty() || (!options.reset && _role->Animation().IsPlaying(clip))) After(0, options.OnFinish);
        PlayBoth(clip, options);
    }
    void Hit(int effect, int shake) const {
        if (effect != 0) Man::Effect()->SimpleCreatEffect(effect, _monster->Position());
        if (shake != 0) CamerasManager::Camera().Shake().StartShake(shake);
    }

    // The log names come from three places: NextStep sets one, PlayClips replaces it with "Step2",
    // and CloseWindow makes that "Step2Endout", which the lambda turns into "SlideEndOut2". The
    // first swipe has no lambda and stays "Step1Endout".
    void AskForSwipes() {
        const auto& swipes = Data().swipes;
        RunSteps({{swipes[0].step, Ask::Left},
                  {swipes[1].step, Ask::Down, {}, [this] { state_ = "SlideEndOut2"; }},
                  {swipes[2].step, Ask::Left, {}, [this] { state_ = "SlideEndOut3"; }}},
                 [this] { AskForStrikes(); });
    }
    void PlayClips(const QTEStep& step, CallBack onEnd) override {
        // A QTEStep knows nothing of camera and sound, so the swipe is found by counting. This
        // holds as long as PlayClips runs once for each step, in order.
        const Row::Swipe& swipe = base::At(Data().swipes, swipes_++);
        state_ = "Step" + std::to_string(swipes_);
        MoveCamera(swipe.camera);
        PlayBoth(step.clip, {.sound = swipe.sound, .OnFinish = std::move(onEnd)});
    }

    int StrikesWanted() const { return Data().touchCount1 + Data().touchCount2; }
    // The list of steps is through and no window is open, so Update sets no time limit here. The
    // prompt gets the largest float for its time and stays until Overturn hides it.
    void AskForStrikes() {
        state_ = "Zhuangji1";
        Wait();
        touch = TouchController::Instance().StartTapOnceCheck(Bind(&Self::Strike));
        ShowQTap(StrikesWanted(), std::numeric_limits<float>::max());
    }
    void Wait() {
        const std::string& clip = wasLeft_ ? Data().clipHuxi2 : Data().clipHuxi1;
        // Not started again while it plays, which would make it jump back to its beginning.
        if (!_role->Animation().IsPlaying(clip)) PlayBoth(clip, {});
    }
    void Strike() {
        // Taps during a strike are dropped before TouchDownOnce, so fast tapping neither cuts a
        // clip short nor counts.
        if (std::exchange(isStriking_, true)) return;
        const Row& row = Data();
        wasLeft_ = !wasLeft_;
        state_ = base::Format("Zhuang{0}{1}", wasLeft_ ? "Left" : "Right", isSecondPhase_ ? 2 : 1);
        Hit(row.blood1, row.shakeID1);
        MoveCamera(row.camera2);
        PlayStep(isSecondPhase_ ? (wasLeft_ ? row.clipLeft2 : row.clipRight2)
                                : (wasLeft_ ? row.clipLeft1 : row.clipRight1),
                 {.sound = row.sound2, .OnFinish = Bind(&Self::OnStruck)});
        TouchDownOnce();
    }
    // Say touchCount1 is 5 and touchCount2 is 10. At 5 the first wound shows and the second phase
    // begins, at 11 comes the second wound, and at 15 Overturn. With 5 and 4 Overturn comes at 9,
    // before the second wound is due. The change of phase returns without a look at the total, so
    // at least one strike falls in the second phase even if touchCount2 is 0.
    void OnStruck() {
        constexpr int UntilSecondWound = 6;
        isStriking_ = false;
        if (isSecondPhase_ && touchCount >= Data().touchCount1 + UntilSecondWound) ChangeTexture(textures_[1]);
        if (isSecondPhase_ && touchCount >= StrikesWanted()) return Overturn();
        Wait();
        if (isSecondPhase_ || touchCount < Data().touchCount1) return;
        ChangeTexture(textures_[0]);
        isSecondPhase_ = true;
        state_ = "Zhuangji2";
        // Set after Wait, which still needs the side of the last strike. Five strikes go left,
        // right, left, right, left; the wait is the one after a left, and the sixth is a left
        // again.
        wasLeft_ = false; // each phase begins on the left
    }

    void Overturn() {
        state_ = "ZhuangjiBandong";
        // A tap from here on would start another strike and replace the clip whose end leads to
        // Lift.
        StopTouch(touch);
        MoveCamera(Data().cameraBanzha);
        PlayStep(Data().clip4, {.crossLength = 0.1f, .OnFinish = Bind(&Self::Lift)});
        HideQTap(StrikesWanted());
    }
    void Lift() {
        state_ = "TiquMan";
        MoveCamera(Data().camera3);
        PlayStep(Data().clip5,
                 {.crossLength = 0.01f, .reset = false, .sound = Data().sound3, .OnFinish = Bind(&Self::LastStrike)});
    }
    void LastStrike() {
        constexpr int Priority = 4;
        state_ = "ZuihouYiji";
        Hit(Data().zuihouEffect, Data().shakeID2);
        MoveCamera(Data().camera4);
        PlayStep(Data().clip7, {.reset = false, .sound = Data().sound4, .OnFinish = Bind(&Self::DownCurtain)});
        isInLastStrike_ = true;
        // The clip may end before this moment. If it lasts 1.5 seconds and startScaleTime4 is 2,
        // DownCurtain has already cleared the flag, and time isn't slowed after the event.
        After(Data().startScaleTime4, [this] {
            if (isInLastStrike_)
                TimeController::Instance().ChangeTimeScale(Data().scaleTime4, Data().timeScale4, Priority);
        });
    }
    void DownCurtain() {
        isInLastStrike_ = false;
        // The last clip is over, and while the screen closes Update must not take that for a
        // break.
        awaitedClip_.clear();
        state_ = "DownCurtain";
        Recover();
        Hit(Data().xiemuEffect, 0);
        EndScreenClose();
    }
    void OnEndScreenClose() override {
        QTEBase::OnEndScreenClose();
        PlayIdle(_role.Get());
    }
    // Only the player is moved; the boss stays where it was placed.
    void LeaveStage() override { Place(_role.Get(), Data().endPosition, {0, Data().endRotation, 0}); }
    // A stop in the last strike skips DownCurtain, so the slow motion is ended here. The camera's
    // path goes before the node it is relative to.
    void Undo() override {
        if (isInLastStrike_) Recover();
        CleanupFunc::Cleanup(animator);
        engine::Destroy(tmpobj);
    }

    engine::TweenChainPtr animator;
    base::Ref<engine::Node> tmpobj; // where the boss stands, for the camera's paths
    base::Ref<engine::Renderer> bossRender;
    std::array<base::Ref<engine::Texture>, 2> textures_; // of its wounds
    int swipes_ = 0;
    // wasLeft_ starts as false, which makes the first strike a left one and the first wait
    // clipHuxi1.
    bool isStriking_ = false, wasLeft_ = false, isSecondPhase_ = false, isInLastStrike_ = false;
};

} // namespace

void RegisterStrikeQTE() {
    RegisterQTE<QTEBoss1002>("QTEBoss1002", "QTEBoss1002ConfigItem").Operation("ToString", &StepChain::ToString);
}
