#pragma once

#include "common/nodes/TransformObject.h"
#include "resources/bundles/Requests.h"
#include "world/battle/BattleTarget.h"
#include "world/content/checkpoints/LevelTools.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MediaItems.h"

class MagicObject;
class MaterialAdder;
enum class EventDefine : int;
namespace Com::Res {
class SingleAssetsLoader;
}
namespace engine {
class AnimationState;
class CapsuleCollider;
class Renderer;
} // namespace engine

/// The body of a turret, as a target for the enemies.
class PaotaiRole final : public BattleTarget {
public:
    bool IsTarget = true;
    GroupType group = GroupType::Player;
    void SetHurtCallback(base::Delegate<void(HarmInfo&)> callback) { hurtCallback = std::move(callback); }

    float GetTargetRadius() const override;
    bool IsTargetAvailable() const override { return IsTarget; }
    bool IsStaticTarget() const override { return true; }
    int SelectPriority() const override { return 5; }
    bool IsFriendly(const ITargetable& target) const override { return target.Group() == group; }
    GroupType Group() const override { return group; }
    void Hurt(HarmInfo& info) override;

private:
    void OnAdded() override;
    void OnDestroyed() override { RemoveRegist(); }

    TransformObject feet_, targetTran;
    base::Ref<engine::CapsuleCollider> _collider;
    base::Ref<MaterialAdder> materialAdder;
    std::vector<base::Ref<engine::Renderer>> renderers;
    base::Delegate<void(HarmInfo&)> hurtCallback;
};

/// Times are seconds; one that ends in "Tu" is that from the trigger to the shot.
struct CheckpointXiagulieche_paotai_ConfigItem : CheckpointConfigItem {
    // Marked objects: body, seat, the gun's muzzle, the barrel that turns, its model, the cannon's muzzle.
    int Paotai = 0, RoleMounter = 0, QiangKou1 = 0, PaotaiKou = 0, PaotaiKouRender = 0, PaotaiKouPoint = 0;
    float PaotaiHP = 0;
    int IdleSound = 0;
    float IdleSoundTime = 0;
    // The gunner.
    int WeaponID = 0;
    std::string RoleIdle;
    float RoleIdleLength = 0;
    Float3 RolePos, RoleRot, RoleEndPos;
    // Steering: the dead zone of the stick, then limits and speeds in degrees.
    float TouchWeep = 0;
    Float2 CamHorizontal, CamVertical;
    float CamHorizontalSpeed = 0, CamHorizontalSpeedTest = 0, CamVerticalSpeed = 0, CamVerticalSpeedTest = 0;
    Float3 CamPos, CamRot;
    float cameraFov = 0, cameraFar = 0;
    // The gun.
    int BulletID = 0, BulletCount = 0, BulletShakeID = 0;
    std::string BulletClip;
    float BulletClipLength = 0, BulletClipTu = 0, BulletInterval = 0, BulletCDTime = 0;
    float BulletHurt = 0, BulletHurtDis = 0, BulletHurtHeight = 0;
    // The cannon.
    int CannonballID = 0, CannonballCount = 0, CannonballCameraGO = 0, CannolballTuSound = 0;
    int CannonballShakeID = 0, CannonballCollideShakeID = 0;
    std::string CannonballClip;
    float CannonballClipLength = 0, CannonballClipTu = 0, CannonballInterval = 0, CannonballCDTime = 0;
    float CannonballHurt = 0, CannonballHurtDis = 0, CannonballHurtHeight = 0;
    float CannonballHurtSlowFactor = 0, CannonballHurtSlowTime = 0, CannonballSlowFactor = 0, CannonballSlowTime = 0;
    float CannonballTimeRate = 0, CannonballSpeed = 0;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("Paotai", Paotai);
        v("TouchWeep", TouchWeep);
        v("WeaponID", WeaponID);
        v("RoleMounter", RoleMounter);
        v("QiangKou1", QiangKou1);
        v("PaotaiKou", PaotaiKou);
        v("PaotaiKouRender", PaotaiKouRender);
        v("IdleSound", IdleSound);
        v("IdleSoundTime", IdleSoundTime);
        v("RoleIdle", RoleIdle);
        v("RoleIdleLength", RoleIdleLength);
        v("RolePos", RolePos);
        v("RoleRot", RoleRot);
        v("RoleEndPos", RoleEndPos);
        v("PaotaiKouPoint", PaotaiKouPoint);
        v("CamHorizontal", CamHorizontal);
        v("CamHorizontalSpeed", CamHorizontalSpeed);
        v("CamHorizontalSpeedTest", CamHorizontalSpeedTest);
        v("CamVertical", CamVertical);
        v("CamVerticalSpeed", CamVerticalSpeed);
        v("CamVerticalSpeedTest", CamVerticalSpeedTest);
        v("CamPos", CamPos);
        v("CamRot", CamRot);
        v("PaotaiHP", PaotaiHP);
        v("BulletID", BulletID);
        v("BulletClip", BulletClip);
        v("BulletClipLength", BulletClipLength);
        v("BulletClipTu", BulletClipTu);
        v("BulletHurt", BulletHurt);
        v("BulletHurtDis", BulletHurtDis);
        v("BulletHurtHeight", BulletHurtHeight);
        v("BulletInterval", BulletInterval);
        v("BulletCount", BulletCount);
        v("BulletCDTime", BulletCDTime);
        v("BulletShakeID", BulletShakeID);
        v("CannonballID", CannonballID);
        v("CannonballCameraGO", CannonballCameraGO);
        v("CannonballClip", CannonballClip);
        v("CannonballClipLength", CannonballClipLength);
        v("CannonballClipTu", CannonballClipTu);
        v("CannolballTuSound", CannolballTuSound);
        v("CannonballHurt", CannonballHurt);
        v("CannonballHurtSlowFactor", CannonballHurtSlowFactor);
        v("CannonballHurtSlowTime", CannonballHurtSlowTime);
        v("CannonballHurtDis", CannonballHurtDis);
        v("CannonballHurtHeight", CannonballHurtHeight);
        v("CannonballInterval", CannonballInterval);
        v("CannonballCount", CannonballCount);
        v("CannonballCDTime", CannonballCDTime);
        v("CannonballSlowFactor", CannonballSlowFactor);
        v("CannonballSlowTime", CannonballSlowTime);
        v("CannonballShakeID", CannonballShakeID);
        v("CannonballCollideShakeID", CannonballCollideShakeID);
        v("CannonballTimeRate", CannonballTimeRate);
        v("CannonballSpeed", CannonballSpeed);
        v("cameraFov", cameraFov);
        v("cameraFar", cameraFar);
    }
};

/// The player mans a turret: the joystick turns its barrel, and two buttons fire its gun and its cannon. The health of
/// the turret shows as that of the player, who dies with it.
class CheckpointXiagulieche_paotai final : public CheckpointOf<CheckpointXiagulieche_paotai_ConfigItem>,
                                           public Com::Res::IResourceRequestEvent {
public:
    enum class StageState { None = 0, Running = 1, Pause = 3 };

    CheckpointXiagulieche_paotai();
    ~CheckpointXiagulieche_paotai() override;
    base::Life Life() const override { return Tracked::Life(); }
    static void RegisterClass();
    /// The one that was started last, also when it has stopped; null once its map is gone.
    static CheckpointXiagulieche_paotai* Instance() { return last_.Get(); }
    static bool IsAtPlaying() { return last_ && last_->state_ != StageState::None; }

    void Init() override;
    void Cleanup() override;
    /// A part that the map lacks does nothing; the others do without it.
    void Active();
    void Disactive();
    void Pause();
    void Continue();
    void SetRoleHP();
    StageState State() const { return state_; }

    // One shot, if that weapon is ready and the player is at the turret.
    void GunCallback();
    void BombCallback();
    float CannonballInterval() const { return Data->CannonballInterval; }
    /// Turns the barrel for one frame.
    void Steer(base::Vec2 stick);

private:
    /// Counts the shots of one weapon.
    struct Magazine {
        bool TryFire(int size, float interval);
        void Reload(int size, float seconds);
        int count = 0;
        float lastTime = 0;
    };
    using Marked = base::Ref<MarkSceneObject>;

    void OnFrame() override;
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;
    void OnCopyMapMsg(EventDefine id, const base::VariantList& param);
    void HurtCallback(HarmInfo& info);
    std::array<Marked*, 6> Parts() {
        return {&Paotai, &RoleMounter, &PaotaiKou, &PaotaiKouPoint, &PaotaiKouRender, &QiangKou1};
    }
    /// Whether it can be steered and fired: the camera follows no cannonball.
    bool IsReady() const { return state_ != StageState::None && !cameraGo; }
    void SeatGunner(Role& player);
    void Log(const char* text) const;
    void LogUI(bool isShown) const;
    void ActiveWeapon(bool show);
    void ResetCamera();
    /// The camera is back behind the barrel, or wherever somebody else has it.
    void EndCameraFlight();
    static void StraightenCamera();
    /// False when the player has no such clip.
    bool PlayOnPlayer(const std::string& clip, float fade);
    /// That which the barrel began with; null when there is none.
    const engine::AnimationState* PlayStartClip();
    void PlayPaotaiIdle();
    void PlaySound(int id) const;
    void FireBullet();
    void FireCannonball();
    void Arm(MagicObject* shot, HarmInfo::Ptr harm);

    static inline base::Ref<CheckpointXiagulieche_paotai> last_;
    StageState state_ = StageState::None;
    Marked Paotai, RoleMounter, PaotaiKou, PaotaiKouPoint, PaotaiKouRender, QiangKou1;
    base::Vec3 oldPaotaiKouRot;
    float pitch_ = 0, yaw_ = 0; // from there
    base::Ref<PaotaiRole> paotaiRole;
    float paotaiHP = 0;

    Level::Passenger gunner_;
    Level::ParkedPlayer lock_;
    base::Vec3 oldRoleRot;
    std::unique_ptr<Com::Res::SingleAssetsLoader> m_Loader;
    base::Ref<engine::Node> weapon;
    base::Ref<Player> disarmed_; // whose own weapons are hidden
    std::unique_ptr<AnimationWrap> animWrapBullet, animWrapCannol;

    Magazine gun_, cannon_;
    std::vector<base::Ref<MagicObject>> shots_;
    TimelineWrap timeline;
    bool isSlow_ = false;
    engine::TweenPtr cameraGo; // while the camera follows a cannonball
};
