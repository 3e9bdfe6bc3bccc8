/*
 * Puts the player at a mounted gun, which he turns and fires while the stage keeps a health of its
 * own and shows it on his health bar. Active seats him, takes the camera and moves the state to
 * Running; Pause and Continue switch between Running and Pause, and Disactive undoes it all. In
 * Running, OnFrame steers and reads the triggers, which only start clips and time points;
 * FireBullet and FireCannonball create the shots later. Hits on the gun arrive through PaotaiRole
 * and end in HurtCallback. Init must come first, since it finds the parts of the scene and creates
 * animWrapCannol.
 */
#include "world/content/dungeons/CheckpointXiagulieche_paotai.h"

#include "common/framework/EventManager.h"
#include "common/framework/GameObjManeger.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "media/visuals/MaterialAdder.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/paths/GoPath.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "script/host/UIEventManager.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/battle/PlayerBattle.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleRotation.h"
#include "world/body/RoleWeapon.h"
#include "world/level/MarkSceneObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/magic/bullets/MagicBullet.h"
#include "world/roles/RoleAttribute.h"
#include "world/story/StoryManager.h"

using base::Vec2;
using base::Vec3;
using Client::CurrentRole;
using ClientLogic::Debug;
using Com::Res::AssetsLoadManager;
using Turret = CheckpointXiagulieche_paotai;

namespace {
constexpr float ClipFade = 0.3f;
// Shared by the slow motion of a hit and that of a cannon shot, so neither outranks the other.
constexpr int SlowMotionPriority = 1;
} // namespace

void PaotaiRole::OnAdded() {
    engine::Node& node = *GetNode();
    // Without a child of that name, the node itself serves as the point to aim at.
    engine::Node* centre = node.FindChild("targetTrans");
    feet_.SetTrans(&node);
    targetTran.SetTrans(centre ? centre : &node);
    feetTrans = &feet_;
    targetTrans = &targetTran;
    node.SetLayer(static_cast<int>(engine::Layer::Hurt));
    _collider = node.GetOrAdd<engine::CapsuleCollider>();
    materialAdder = node.GetOrAdd<MaterialAdder>();
    for (engine::Renderer* renderer : node.AllBelow<engine::Renderer>()) renderers.emplace_back(renderer);
    // Registered last, when the points, the collider and the renderers are all in place.
    Regist();
}

// Only the node's own x scale counts, not that of its parents: a radius of 2 at scale 1.5 gives 3.
float PaotaiRole::GetTargetRadius() const { return _collider ? _collider->Radius() * GetNode()->LocalScale().x : 0; }

void PaotaiRole::Hurt(HarmInfo& info) {
    constexpr float FlashTime = 0.2f;
    materialAdder->Add("_TintColor", PlayerBattle::HitFlash, renderers, FlashTime, 0, 0);
    if (info.shakeID > 0) CamerasManager::Camera().Shake().StartShake(info.shakeID);
    if (info.timeLength > 0)
        TimeController::Instance().AddHitTimeScaleChange(info.timeLength, info.timeScale, SlowMotionPriority);
    // Active sets the callback right after adding this component. It runs last, as it may pause
    // the stage and kill the player.
    hurtCallback(info);
}

// The course of the stage.

Turret::CheckpointXiagulieche_paotai() { Wants(EachFrame); }
Turret::~CheckpointXiagulieche_paotai() = default;

void Turret::RegisterClass() {
    base::ClassRegistry::Register<PaotaiRole>("PaotaiRole").Base<BattleTarget>();
    Register<Turret>("CheckpointXiagulieche_paotai", "CheckpointXiagulieche_paotai_ConfigItem")
        .Operation("Active", &Turret::Active)
        .Operation("Disactive", &Turret::Disactive)
        .Operation("Pause", &Turret::Pause)
        .Operation("Continue", &Turret::Continue)
        .Operation("SetRoleHP", &Turret::SetRoleHP);
}

// The text is a format in which {0} is the state and {1} the ID.
void Turret::Log(const char* text) const { Debug::LogFormat(text, static_cast<int>(state_), ID); }
void Turret::LogUI(bool isShown) const {
    Debug::LogFormat("ShowUI:{0},ID:{1},bo:{2}", static_cast<int>(state_), ID, isShown);
}

void Turret::Init() {
    // A part that the scene lacks stays null, so each use of one checks for it first.
    Paotai = FindSceneObj(Data->Paotai);
    RoleMounter = FindSceneObj(Data->RoleMounter);
    PaotaiKou = FindSceneObj(Data->PaotaiKou);
    PaotaiKouPoint = FindSceneObj(Data->PaotaiKouPoint);
    PaotaiKouRender = FindSceneObj(Data->PaotaiKouRender);
    QiangKou1 = FindSceneObj(Data->QiangKou1);
    // The rest pose of the barrel, to which Steer adds its pitch and yaw.
    if (PaotaiKou) oldPaotaiKouRot = PaotaiKou->GetNode()->LocalEulerAngles();
    animWrapCannol = std::make_unique<AnimationWrap>(PaotaiKouRender ? PaotaiKouRender->CurrentAni() : nullptr);
    Man::Event().Register(EventDefine::MapCopy, {this, &Turret::OnCopyMapMsg});
    m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
    // The weapon comes later through OnResourcePrepare, perhaps after Active.
    m_Loader->Load(Data->WeaponID, 0, {}, this);
}

void Turret::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int /*type*/, int resID, const base::Variant& /*par*/) {
    weapon = Man::GameObj()->CreatGO(resID);
    // If the stage was already activated, ActiveWeapon found no weapon then and this call makes up
    // for it.
    ActiveWeapon(state_ != StageState::None);
}

void Turret::Active() {
    Debug::LogFormat("Active:{0}", static_cast<int>(state_));
    MainPlayer* player = CurrentRole();
    // A paused stage may be activated again, which starts it with full health; only a running one
    // is left alone.
    if (!player || state_ == StageState::Running) return;
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_SPECIAL_MAP_STATE);
    last_ = this;
    state_ = StageState::Running;

    if (Paotai) {
        // A second activation finds the component of the first and only sets it up again.
        paotaiRole = Paotai->GetNode()->GetOrAdd<PaotaiRole>();
        paotaiRole->IsTarget = true;
        paotaiRole->SetHurtCallback({this, &Turret::HurtCallback});
    }
    PlayStartClip();

    lock_.Hold();
    // Once he is on board his rotation is that of the seat, so it is saved only before. Disactive
    // gives it back.
    if (!gunner_.IsOnBoard()) oldRoleRot = player->RotationEuler();
    player->Rotate().StopRotate();
    SeatGunner(*player);
    ActiveWeapon(true);
    // The old wrapper is cleaned up before its replacement, since a stage activated from Pause
    // still has one.
    CleanupFunc::Cleanup(animWrapBullet);
    animWrapBullet = std::make_unique<AnimationWrap>(player->Body().Animation());
    PlayOnPlayer(Data->RoleIdle, 0);

    ResetCamera();
    LogUI(true);
    paotaiHP = Data->PaotaiHP;
    // Needs the full paotaiHP from the line above, or the bar would show what was left of the last
    // run.
    SetRoleHP();
}

void Turret::SeatGunner(Role& player) {
    if (RoleMounter) gunner_.Board(&player, *RoleMounter->GetNode(), Vec3(Data->RolePos), Vec3(Data->RoleRot));
}

void Turret::Pause() {
    Log("Pause State:{0},ID:{1}");
    if (state_ != StageState::Running) return;
    // While paused the gun is no target. The lock and the weapon in the player's hand are kept, so
    // Continue doesn't set them up again.
    if (paotaiRole) paotaiRole->IsTarget = false;
    EndCameraFlight();
    state_ = StageState::Pause;
}

void Turret::Continue() {
    Log("Continue State:{0},ID:{1}");
    if (state_ != StageState::Pause) return;
    if (Role* player = CurrentRole()) {
        // Gravity goes off before he is seated, or he would start falling again.
        player->Motion().SetUseGravity(false);
        SeatGunner(*player); // he has fallen some way off
    }
    PlayOnPlayer(Data->RoleIdle, 0);
    if (paotaiRole) paotaiRole->IsTarget = true;
    ResetCamera();
    LogUI(true);
    state_ = StageState::Running;
}

void Turret::Disactive() {
    Log("Disactive State:{0},ID:{1}");
    // The exchange makes a second call harmless, which matters because Cleanup calls this even
    // when the stage has ended already.
    if (std::exchange(state_, StageState::None) == StageState::None) return;
    EndCameraFlight();
    CleanupFunc::Cleanup(animWrapBullet);
    animWrapCannol->Cleanup();
    LogUI(false);
    if (paotaiRole) paotaiRole->IsTarget = false;
    // He leaves the mount first, so that the end position and the saved rotation are the last to
    // be set.
    gunner_.Leave();
    if (Role* player = CurrentRole()) {
        player->SetPosition(Vec3(Data->RoleEndPos));
        player->SetRotationEuler(oldRoleRot);
    }
    ActiveWeapon(false);
    lock_.Release();
    Level::ReturnCamera(*this);
}

void Turret::Cleanup() {
    // Must come before the weapon is destroyed: it takes the weapon out of the player's hand and
    // shows his own again.
    Disactive();
    if (m_Loader) AssetsLoadManager::Instance().Recycle(m_Loader);
    if (weapon) Man::GameObj()->DestroyGO(weapon);
    // The list is emptied before the loop, so nothing that Destroy sets off can change it during
    // the walk. Shots that have gone by themselves are null here.
    for (const auto& shot : std::exchange(shots_, {}))
        if (shot) shot->Destroy();
    for (Marked* part : Parts()) CleanupFunc::Cleanup(*part);
    timeline.Cleanup();
    Man::Event().Deregister(EventDefine::MapCopy, {this, &Turret::OnCopyMapMsg});
}

// Its health.

void Turret::HurtCallback(HarmInfo& info) {
    if (state_ != StageState::Running) return;
    // The loss is the attacker's attack value; the harm field of the info isn't read.
    paotaiHP -= info.attackerAtt.attack;
    SetRoleHP();
    if (paotaiHP > 0) return;
    // Pausing before the death makes further hits return at the top, and leaves the state from
    // which Continue resumes after a revival.
    Pause();
    if (Role* player = CurrentRole()) player->Die();
}

void Turret::SetRoleHP() {
    Role* player = CurrentRole();
    // Maps the health of the gun onto the player's own scale: with 50 of 200 left and a maximum of
    // 500, he gets 125. Values below zero are not written, since HurtCallback then lets him die,
    // and a row without health would divide by zero.
    if (player && paotaiHP >= 0 && Data->PaotaiHP > 0)
        player->Attribute().SetHP(paotaiHP * player->Attribute().GetMaxHP() / Data->PaotaiHP);
}

void Turret::OnCopyMapMsg(EventDefine /*id*/, const base::VariantList& param) {
    if (!Level::IsLocalRevive(param)) return;
    // Refilled before Continue, so the stage doesn't resume with the health that ended it.
    // Continue itself acts only from Pause.
    paotaiHP = Data->PaotaiHP;
    SetRoleHP();
    Continue();
}

// Its looks.

void Turret::ActiveWeapon(bool show) {
    if (!weapon) return;
    // Hiding, and showing without a player, both end with null here and take the same way: the
    // weapon is switched off and detached.
    MainPlayer* player = show ? CurrentRole() : nullptr;
    // Whoever was disarmed last gets his own weapon back first, even if the current player is
    // another one by now. A repeated show therefore restores and hides again.
    if (disarmed_) disarmed_->Weapons().ActiveRender(true);
    disarmed_ = player;
    weapon->SetActive(player != nullptr);
    weapon->SetParent(player ? player->Body().GetArmTrans(CHILD_ARM_POINT::LEFT_HAND) : nullptr);
    if (!player) return;
    player->Weapons().ActiveRender(false);
    // Cleared after the change of parent, so that the weapon sits exactly at the hand.
    weapon->SetLocalPosition({});
    weapon->SetLocalRotation({});
    weapon->SetLocalScale(Vec3::One);
}

void Turret::ResetCamera() {
    // A flight still under way would go on moving the camera after it has been placed.
    EndCameraFlight();
    auto& camera = Level::TakeCamera(*this);
    // Without the barrel, the rig stays where it is and only turns.
    camera.StandAt(PaotaiKou ? PaotaiKou->GetNode()->Position() : camera.GetRigPosition(), Vec3(Data->CamRot));
    camera.SetDistance(Vec3(Data->CamPos));
}

void Turret::EndCameraFlight() {
    if (!cameraGo) return;
    CleanupFunc::Cleanup(cameraGo);
    // The flight moves the camera's own transform, not the rig, so its offset must be cleared or
    // the view would stay askew.
    StraightenCamera();
}

void Turret::StraightenCamera() {
    CamerasManager::Camera().CameraTrans()->SetLocalPosition({});
    CamerasManager::Camera().CameraTrans()->SetLocalRotation({});
}

bool Turret::PlayOnPlayer(const std::string& clip, float fade) {
    // False when there is no wrapper or the clip doesn't start, which tells GunCallback not to
    // plan the return to idle.
    return animWrapBullet && animWrapBullet->CrossFade(clip, fade);
}

const engine::AnimationState* Turret::PlayStartClip() {
    const engine::Animation* clips = PaotaiKouRender ? PaotaiKouRender->CurrentAni() : nullptr;
    if (!clips || !clips->defaultClip) return nullptr;
    // CrossFade wants the name of a state, so the state that holds the default clip is looked up.
    // The result is null unless that clip has really started.
    for (const auto& state : clips->States())
        if (clips->defaultClip == state->Clip() && animWrapCannol->CrossFade(std::string(state->Name()), 0))
            return state.get();
    return nullptr;
}

void Turret::PlayPaotaiIdle() {
    const engine::AnimationState* clip = PlayStartClip();
    if (!clip) return;
    animWrapCannol->AddTimePoint(Data->IdleSoundTime, [this] { PlaySound(Data->IdleSound); });
    // Calls itself at the end of the clip, so the idle goes round and its sound is planned anew
    // each time. If the clip can't start, the loop ends at the return above.
    animWrapCannol->AddTimePoint(clip->Length(), CallBack::ThisLife(this, &Turret::PlayPaotaiIdle));
}

void Turret::PlaySound(int id) const {
    if (PaotaiKouRender) Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, PaotaiKouRender->GetNode()->Position(), id, 1);
}

// Steering and shooting.

void Turret::OnFrame() {
    if (state_ != StageState::Running) return;
    if (StoryManager::IsTelling()) return EndCameraFlight(); // it shows something else
    if (!IsReady()) return;
    const engine::Input& input = engine::Input::Get();
    const ControlPanel* joystick = PanelManager::ControlIfAny();
    // In the editor, the keys replace the joystick for as long as one of them is held.
    if (engine::Application::Get().isEditor && input.KeyAxes() != Vec2())
        Steer(input.KeyAxes());
    else
        Steer(joystick ? joystick->GetCurrentDirection() * joystick->GetCurrentDistance() : Vec2());
    if (input.IsKeyHeld('U')) GunCallback();
    // Runs in every ready frame, whether or not a trigger is held, so the magazine also fills
    // while the player only aims.
    gun_.Reload(Data->BulletCount, Data->BulletCDTime);
    if (input.IsKeyHeld('I')) BombCallback();
    cannon_.Reload(Data->CannonballCount, Data->CannonballCDTime);
}

void Turret::Steer(Vec2 stick) {
    constexpr float SnapAngle = 5; // so near an axis, the stick turns about that alone
    if (!IsReady() || !PaotaiKou) return;
    // Input weaker than TouchWeep counts as none, and the rest is limited to the range from -1 to
    // 1.
    const auto live = [&](float axis) { return std::abs(axis) < Data->TouchWeep ? 0 : std::clamp(axis, -1.0f, 1.0f); };
    float x = live(stick.x), y = live(stick.y);
    // The angle from the x axis, from 0 to 90; the case of x == 0 avoids a division by zero. A
    // stick at (1, 0.05) gives about 2.9, below SnapAngle, so y is dropped and the gun turns
    // sideways only.
    const float angle = x == 0 ? 90 : std::abs(std::atan(y / x)) * base::RadToDeg;
    if (angle < SnapAngle) y = 0;
    if (angle > 90 - SnapAngle) x = 0;

    const auto within = [](float value, Float2 limits) { return std::max(limits._x, std::min(value, limits._y)); };
    // Pushing the stick up lowers the pitch. Speed times frame time keeps the turn the same at any
    // frame rate, and the limits are relative to the rest pose.
    pitch_ = within(pitch_ - y * Data->CamVerticalSpeed * engine::Time::Delta(), Data->CamVertical);
    yaw_ = within(yaw_ + x * Data->CamHorizontalSpeed * engine::Time::Delta(), Data->CamHorizontal);
    engine::Node& barrel = *PaotaiKou->GetNode();
    barrel.SetLocalEulerAngles(oldPaotaiKouRot + Vec3(pitch_, yaw_, 0));
    auto& camera = CamerasManager::Camera();
    // The barrel has turned already; when someone else has the camera, only the view is left
    // alone.
    if (camera.IsWithOther(InstanceId())) return;
    if (!camera.IsFrozen()) camera.SetRigAngle(barrel.EulerAngles()); // else a screen has it
    StraightenCamera();
}

bool Turret::Magazine::TryFire(int size, float interval) {
    // With a size of 3 and an interval of 0.2, a held trigger fires at about 0, 0.2 and 0.4
    // seconds, then is refused until Reload empties the count. A size of 0 never fires.
    if (count >= size || engine::Time::Now() < lastTime + interval) return false;
    ++count;
    lastTime = engine::Time::Now();
    return true;
}

void Turret::Magazine::Reload(int size, float seconds) {
    // Only a spent magazine is refilled, and the wait runs from its last shot: fired out at 0.4
    // with 2 seconds to wait, it is full again from 2.4. One that is partly used stays so.
    if (count >= size && engine::Time::Now() >= lastTime + seconds) count = 0;
}

void Turret::GunCallback() {
    // TryFire stands last because it spends a round when it succeeds, which must not happen while
    // the stage isn't ready.
    if (!IsReady() || !gun_.TryFire(Data->BulletCount, Data->BulletInterval)) return;
    if (PlayOnPlayer(Data->BulletClip, ClipFade))
        animWrapBullet->AddTimePoint(Data->BulletClipLength, [this] { PlayOnPlayer(Data->RoleIdle, ClipFade); });
    // The bullet leaves at its moment in the clip, yet it is planned even when the clip didn't
    // start.
    timeline.AddTimepoint(Data->BulletClipTu, CallBack::ThisLife(this, &Turret::FireBullet));
}

void Turret::BombCallback() {
    if (!IsReady() || !cannon_.TryFire(Data->CannonballCount, Data->CannonballInterval)) return;
    engine::Node& eye = *CamerasManager::Camera().CameraTrans();
    if (PaotaiKou) {
        const engine::Node& barrel = *PaotaiKou->GetNode();
        // The eye is first put where the gunner's view belongs, with CamPos and CamRot taken
        // relative to the barrel, and the path is made on it after that.
        eye.SetPosition(barrel.TransformPoint(Vec3(Data->CamPos)));
        eye.SetRotation(barrel.Rotation() * base::Quat::Euler(Vec3(Data->CamRot)));
    }
    const auto land = [this](engine::AbstractTween&) {
        // If someone else took the camera during the flight, it is only ended; ResetCamera would
        // take the camera back.
        CamerasManager::Camera().IsWithOther(InstanceId()) ? EndCameraFlight() : ResetCamera();
    };
    cameraGo = GoPath::CreatePath(&eye, Data->CannonballCameraGO, {}, GoPath::Handler::Guarded(this, land));
    if (cameraGo) cameraGo->Restart();

    if (animWrapCannol->CrossFade(Data->CannonballClip, ClipFade))
        animWrapCannol->AddTimePoint(Data->CannonballClipLength, CallBack::ThisLife(this, &Turret::PlayPaotaiIdle));
    timeline.AddTimepoint(Data->CannonballClipTu, CallBack::ThisLife(this, &Turret::FireCannonball));

    // A slow motion of no length would last for ever.
    if (Data->CannonballSlowTime <= 0)
        return void(CamerasManager::Camera().Shake().StartShake(Data->CannonballShakeID));
    // A shot during the slow motion neither prolongs it nor adds a shake. The one shake comes when
    // the slow motion ends, while a row without one shakes at the shot.
    if (std::exchange(isSlow_, true)) return;
    TimeController::Instance().ChangeTimeScale(Data->CannonballSlowTime, Data->CannonballSlowFactor,
                                               SlowMotionPriority);
    timeline.AddTimepoint(Data->CannonballSlowTime, [this] {
        isSlow_ = false;
        CamerasManager::Camera().Shake().StartShake(Data->CannonballShakeID);
    });
}

void Turret::FireBullet() {
    if (!QiangKou1) return;
    // Read when the shot leaves, not when the trigger was pulled, so the bullet follows any
    // steering in between.
    const engine::Node& muzzle = *QiangKou1->GetNode();
    HarmInfo::Ptr harm = HarmInfo::CreatBlank();
    harm->harm = Data->BulletHurt;
    harm->hitDis = Data->BulletHurtDis;
    harm->hitHeight = Data->BulletHurtHeight;
    Arm(Man::Magic()->CreatMagicBullet({}, Data->BulletID, muzzle.Position(), muzzle.EulerAngles()), std::move(harm));
    CamerasManager::Camera().Shake().StartShake(Data->BulletShakeID);
}

void Turret::FireCannonball() {
    if (!PaotaiKouPoint) return;
    PlaySound(Data->CannolballTuSound);
    const engine::Node& muzzle = *PaotaiKouPoint->GetNode();
    HarmInfo::Ptr harm = HarmInfo::CreatBlank();
    harm->harm = Data->CannonballHurt;
    harm->hitDis = Data->CannonballHurtDis;
    harm->hitHeight = Data->CannonballHurtHeight;
    // These three travel with the shot for whoever is hit; PaotaiRole::Hurt shows how they are
    // used.
    harm->timeScale = Data->CannonballHurtSlowFactor;
    harm->timeLength = Data->CannonballHurtSlowTime;
    harm->shakeID = Data->CannonballCollideShakeID;
    Arm(Man::Magic()->CreatMagicObject(base::ObjectRef(), Data->CannonballID, muzzle.Position(), muzzle.EulerAngles()),
        std::move(harm));
}

void Turret::Arm(MagicObject* shot, HarmInfo::Ptr harm) {
    // Without a shot, the harm is simply let go with its pointer.
    if (!shot) return;
    harm->harmType = HarmType::Pure;
    // Height wins over distance: a height of 2 gives Hit_Fly whatever the distance, a height of 0
    // with a distance of 3 gives Normal, and 0 for both gives None.
    harm->hitType = harm->hitHeight > 0 ? HitType::Hit_Fly : harm->hitDis != 0 ? HitType::Normal : HitType::None;
    harm->harmSourceObj = base::ObjectRef(CurrentRole());
    shot->SetHarmInfo(std::move(harm));
    shot->SetCheckValue(GroupType::Player, CheckTargetType::Enemy);
    // Shots that are gone are dropped before the new one joins, so the list doesn't grow with each
    // shot and Cleanup finds those still flying.
    std::erase_if(shots_, [](const auto& earlier) { return !earlier; });
    shots_.emplace_back(shot);
}
