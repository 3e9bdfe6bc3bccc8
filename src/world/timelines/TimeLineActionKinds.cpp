/*
 * Defines the concrete timeline actions: camera, time scale, sounds, effects, animation, harm and
 * energy. Each does its work in OnStart by calling the game system concerned. Those that must undo
 * something keep the handle they got there, and OnEnd hands it back while resetting the member. As
 * a timeline may end before an action has begun, each handle has a value that stands for nothing
 * started. RegisterTimeLines makes the kinds known by name.
 */
#include "base/Format.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundPlayer.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/tables/Float3.h"
#include "world/battle/Battle.h"
#include "world/battle/HitSettings.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/roles/RoleManager.h"
#include "world/targeting/TargetCollector.h"
#include "world/timelines/TimeLineAction.h"

using base::Format, base::Vec3;

namespace {

// Gives each kind a Clone that copies the whole object, its settings and its state. `Self` must be
// the very class that derives from this, or the cast would be wrong. The actions in a row never
// run, so their copies begin with clear flags and empty handles.
template<class Self, class Base>
struct Kind : Base {
    std::unique_ptr<TimeLineAction> Clone() const override {
        return std::make_unique<Self>(static_cast<const Self&>(*this));
    }
};

// Does nothing at any time, as Trick and End remain the empty ones of the base; it can only
// describe itself.
struct TimeLineTest : Kind<TimeLineTest, TimeLineAction> {
    std::string ToString() const override { return "我只是打酱油的"; }
};

// The camera and the time.

/// The effect only has its type: 0 none, 1 high contrast.
struct TimeLineActionCameraEffect : Kind<TimeLineActionCameraEffect, TimeStartEndAction> {
    enum class EffectType { None, HighContrast } type{};

    template<class V>
    void Fields(V& v) {
        TimeStartEndAction::Fields(v);
        v("type", type);
    }

    std::string Describe() const override { return "镜头效果"; }
};

struct TimeLineActionCameraShake : Kind<TimeLineActionCameraShake, TimeStartEndAction> {
    float range = 0, xStrength = 0, shakeTime = 0;
    bool loop = false;
    float fadeOutTime = 0;
    bool ignoreDis = true; // despite its name, true gives the shake a place

    template<class V>
    void Fields(V& v) {
        TimeStartEndAction::Fields(v);
        v("range", range);
        v("xStrength", xStrength);
        v("shakeTime", shakeTime);
        v("loop", loop);
        v("fadeOutTime", fadeOutTime);
        v("ignoreDis", ignoreDis);
    }

    void OnStart() override {
        const Vec3 place = ignoreDis && ActingRole() ? ActingRole()->Position() : Vec3();
        // The length is 0 only for a looping shake without a place; with `loop` and `ignoreDis`
        // both true it is still shakeTime. The id is kept for OnEnd.
        shakeID = Battle::StartShake(nullptr, range, place, loop && !ignoreDis ? 0 : shakeTime, xStrength, false);
    }
    void OnEnd() override {
        // The id is 0 if the timeline ended before the shake began, and then there is nothing to
        // stop. Only a looping shake fades out; any other is stopped with a fade of 0.
        if (shakeID > 0) Battle::StopShake(nullptr, std::exchange(shakeID, 0), loop ? fadeOutTime : 0);
    }
    std::string Describe() const override { return "屏幕震动"; }

    int shakeID = 0;
};

struct TimeLineActionCameraZoom : Kind<TimeLineActionCameraZoom, TimeStartEndAction> {
    float distance = 0; // nearer
    float costTime = 0;
    engine::EaseType easyType{};

    template<class V>
    void Fields(V& v) {
        TimeStartEndAction::Fields(v);
        v("distance", distance);
        v("costTime", costTime);
        v("easyType", easyType);
    }

    void OnStart() override { zoom = Battle::StartZoom(nullptr, distance, costTime, easyType); }
    void OnEnd() override { Battle::StopZoom(nullptr, std::exchange(zoom, 0)); }
    std::string Describe() const override {
        // The sign picks the wording and the number is shown without it: 2 reads as 2 metres
        // nearer, -2 as 2 metres farther.
        return Format(distance > 0 ? "花费{0}秒，将摄像机拉近{1}米" : "花费{0}秒，将摄像机拉远{1}米", costTime,
                      std::abs(distance));
    }

    int zoom = 0;
};

struct TimeLineCamraRadio : Kind<TimeLineCamraRadio, TimePointAction> {
    float value = 0, costTime = 0;

    template<class V>
    void Fields(V& v) {
        TimePointAction::Fields(v);
        v("value", value);
        v("costTime", costTime);
    }

    // The blur gets its length here, so the action needs no end and keeps no handle.
    void OnStart() override { Battle::StartRadialBlur(nullptr, costTime, value); }
    std::string Describe() const override { return Format("产生一个持续{0}秒的镜头反射模糊效果", costTime); }
};

struct TimeLineActionTimeScale : Kind<TimeLineActionTimeScale, TimeStartEndAction> {
    float scale = 0, stayTime = 0;

    template<class V>
    void Fields(V& v) {
        TimeStartEndAction::Fields(v);
        v("scale", scale);
        v("stayTime", stayTime);
    }

    void OnStart() override {
        TimeController& time = TimeController::Instance();
        // LastChange is read right after the change was accepted, before another one can take its
        // place. If it was refused, `change` stays empty and OnEnd leaves the time scale alone.
        if (time.ChangeTimeScale(stayTime, scale, 1)) change = time.LastChange();
    }
    void OnEnd() override {
        if (change) TimeController::Instance().EndChange(*std::exchange(change, std::nullopt));
    }
    std::string Describe() const override { return Format("将时间缩放{0}倍，持续{1}秒", scale, stayTime); }

    std::optional<unsigned> change; // its own, unless it was refused
};

// Sounds.

struct SoundAction : TimeStartEndAction {
    int soundID = 0;
    bool loop = false;
    float volume = 0; // only for the description
    bool bind = false;
    CHILD_EFFECT_POINT bindPoint{};
    Float3 posOffset;

    template<class V>
    void Fields(V& v) {
        TimeStartEndAction::Fields(v);
        v("soundID", soundID);
        v("loop", loop);
        v("volume", volume);
        v("bind", bind);
        v("bindPoint", bindPoint);
        v("posOffset", posOffset);
    }

    void Place(SoundPlayer& player) const {
        // Set before the role is tested, so they hold for a player that has no role to be placed
        // at, too.
        player.DestroyOnLoad = player.autoDestroy = true;
        if (!ActingRole()) return;
        TransformObject& point = ActingRole()->Body().GetEffectTransObj(bindPoint);
        // The offset is in the space of the point, so it turns with the body. Without `bind` the
        // sound stays at the place worked out here, even if the role walks on.
        player.SetPosition(point.TransformPoint(Vec3(posOffset)));
        if (bind) player.SetFollowParent(&point);
    }
    std::string Describe() const override {
        return Format("相对角色绑定点{0}，位置偏移为：{1},{2}播放声音{3},音量{4},循环模式为{5}{6}",
                      base::EnumOf<CHILD_EFFECT_POINT>().Print(static_cast<int>(bindPoint)), posOffset.ToString(),
                      DescribeFades(), soundID, volume, loop, std::string(bind ? ",同时跟随点移动" : ""));
    }
    // Lets the fading kind slip its times into the middle of the shared text; for the plain kind
    // that place stays empty.
    virtual std::string DescribeFades() const { return {}; }

    // The id is kept rather than a pointer, since the player may be gone before the action ends;
    // each use looks it up again and tests for null.
    int playerid = MediaManager::INVALID;
};

struct TimeLineActionRolePlaySound : Kind<TimeLineActionRolePlaySound, SoundAction> {
    void OnStart() override {
        if (soundID == 0) return;
        playerid = Man::Media()->CreateSimpleSoundPlayer(SOUND_TYPE::FX, soundID, 1, loop, false, true);
        if (SoundPlayer* player = Man::Media()->GetSoundPlayer(playerid)) {
            Place(*player);
            player->PlayByPlayID(soundID);
        }
    }
    void OnEnd() override {
        SoundPlayer* player = Man::Media()->GetSoundPlayer(std::exchange(playerid, MediaManager::INVALID));
        // Cuts the sound off at once, where the fading kind lets it run out over fadeOutTime. A
        // player that is already dead is left alone.
        if (player && !player->IsDead()) Man::Media()->Destroy(player);
    }
};

struct TimeLineActionRolePlayFadeSound : Kind<TimeLineActionRolePlayFadeSound, SoundAction> {
    float fadeInTime = 0, fadeOutTime = 0;

    template<class V>
    void Fields(V& v) {
        SoundAction::Fields(v);
        v("fadeInTime", fadeInTime);
        v("fadeOutTime", fadeOutTime);
    }

    void OnStart() override {
        if (soundID == 0) return;
        playerid = Man::Media()->CreateFadeSoundPlayer(SOUND_TYPE::FX, soundID, 1, loop, false, true);
        if (SoundPlayerPro* player = Man::Media()->GetFadeSoundPlayer(playerid)) {
            player->PlayByPlayID(soundID, fadeInTime);
            Place(*player);
        }
    }
    void OnEnd() override {
        SoundPlayerPro* player = Man::Media()->GetFadeSoundPlayer(std::exchange(playerid, MediaManager::INVALID));
        if (player && !player->IsDead()) player->Stop(fadeOutTime, true);
    }
    std::string DescribeFades() const override { return Format("淡入{0}淡出{1},", fadeInTime, fadeOutTime); }
};

// Effects.

struct EffectAction : TimeStartEndAction {
    int effectID = 0;
    Float3 posOffset, angleOffset;

    template<class V>
    void Fields(V& v) {
        TimeStartEndAction::Fields(v);
        v("effectID", effectID);
        v("posOffset", posOffset);
        v("angleOffset", angleOffset);
    }

    void CreatAt(const engine::Node& point) {
        // The position offset is turned with the point, but the angles are simply added axis by
        // axis: a point at 90 degrees with an offset of 30 gives 120.
        effectid = Man::Effect()->CreatEffect(effectID, point.TransformPoint(Vec3(posOffset)),
                                              point.EulerAngles() + Vec3(angleOffset));
    }
    void OnEnd() override { EndEffect(std::exchange(effectid, EffectManager::INVALID)); }

    int effectid = EffectManager::INVALID; // unique
};

struct TimeLineBindCameraEffect : Kind<TimeLineBindCameraEffect, EffectAction> {
    void OnStart() override {
        const auto* camera = CamerasManager::Current();
        engine::Node* eye = camera ? camera->CameraTrans() : nullptr;
        // Without an effect or a current camera nothing is created, and `effectid` stays invalid
        // for OnEnd.
        if (effectID == 0 || !eye) return;
        CreatAt(*eye);
        // Created at the camera's place first and then hung on its node, so that it moves along
        // with the camera.
        if (EffectObject* effect = FindEffect(effectid)) effect->SetParent(eye);
    }
    std::string Describe() const override {
        return Format("在相对主摄像机位置{0}角度{1}绑定特效{2}", posOffset.ToString(), angleOffset.ToString(),
                      effectID);
    }
};

struct TimeLineRoleCreatEffect : Kind<TimeLineRoleCreatEffect, EffectAction> {
    float releaseBindTime = 0; // counts when it lies after the start
    bool isBind = false;
    int pointBindType = 0; // below 0 the world, 0 the model, else one of its points
    // Loaded like a setting but used as state: OnStart clears it, and Trick sets it once the
    // effect has been detached.
    bool isReleaseBind = false;

    template<class V>
    void Fields(V& v) {
        EffectAction::Fields(v);
        v("releaseBindTime", releaseBindTime);
        v("isBind", isBind);
        v("pointBindType", pointBindType);
        v("isReleaseBind", isReleaseBind);
    }

    void OnStart() override {
        isReleaseBind = false;
        if (effectID == 0 || !ActingRole()) return;
        RoleBody& body = ActingRole()->Body();
        const auto point = static_cast<CHILD_EFFECT_POINT>(pointBindType);
        // A negative type comes first and wins over isBind: the offsets are then world values.
        // Otherwise a bound effect is handed to the body, and an unbound one is only placed at the
        // node once and doesn't follow it.
        if (pointBindType < 0)
            effectid = Man::Effect()->CreatEffect(effectID, Vec3(posOffset), Vec3(angleOffset));
        else if (isBind)
            effectid = body.BindEffect(effectID, point, Vec3(posOffset), Vec3(angleOffset));
        else if (const engine::Node* node = pointBindType == 0 ? body.RoleTrans() : body.GetEffectTrans(point))
            CreatAt(*node);
    }
    void Trick(float time) override {
        // With a start of 0.2 and a release at 0.5 the effect is let go at the first call from 0.5
        // on; a release at 0.1 never happens. If one call jumps from 0.1 to 0.6, there is no
        // effect yet to detach, so it starts in this call and is let go in the next.
        if (isBind && !isReleaseBind && startTime < releaseBindTime && time >= releaseBindTime && ActingRole())
            if (EffectObject* effect = FindEffect(effectid)) {
                ActingRole()->Body().DetachEffect(effect);
                isReleaseBind = true;
            }
        // Runs after the release, so an effect whose release and end fall in the same call is
        // detached first and then ended.
        EffectAction::Trick(time);
    }
    std::string Describe() const override {
        const std::string pos = posOffset.ToString(), angle = angleOffset.ToString();
        if (!isBind && pointBindType < 0) return Format("在位置{0}角度{1}产生特效{2}", pos, angle, effectID);
        return Format(isBind ? "相对角色的点{0}在位置{1}角度{2}绑定特效{3}"
                             : "相对角色的点{0}在位置{1}角度{2}产生特效{3}",
                      pointBindType, pos, angle, effectID);
    }
};

// The role.

/// That ends its own timeline.
struct TimeLineActionRolePlayAnimation : Kind<TimeLineActionRolePlayAnimation, TimePointAction> {
    std::string animationName;
    float crossLength = 0;

    template<class V>
    void Fields(V& v) {
        TimePointAction::Fields(v);
        v("animationName", animationName);
        v("crossLength", crossLength);
    }

    void OnStart() override {
        // This may hand the timeline back to its pool before it returns, so nothing of the action
        // may be used after it.
        if (Role* role = ActingRole()) role->Animation().PlayAnimation(animationName, crossLength, 1, true);
    }
    std::string Describe() const override { return Format("角色播放动画：{0}", animationName); }
};

struct TimeLineActionRoleRangeHarm : Kind<TimeLineActionRoleRangeHarm, TimePointAction>, SectorHit {
    template<class V>
    void Fields(V& v) {
        TimePointAction::Fields(v);
        SectorHit::Fields(v);
    }

    void OnStart() override {
        Role* role = ActingRole();
        if (!role) return;
        const HarmInfo::Ptr info = role->CreatHarmInfo();
        info->harmType = HarmType::Pure;
        info->harm = harm;
        Set(*info, *role);
        // The targets are those that stand in the sector at this moment, about the role's feet and
        // along its facing. An attackAngle of 90 reaches 45 degrees to either side, and the final
        // 0 sets no height band.
        Battle::Harm(info,
                     TargetCollector::Instance().FindEnemy(*role, attackRange, role->Body().Forward(), attackAngle, 0));
    }
    std::string Describe() const override { return Format("相对角色产生{0}点伤害", harm); }
};

/// Rune energy for the main player.
struct TimeLineCreatEnergyBall : Kind<TimeLineCreatEnergyBall, TimeStartEndAction> {
    int amount = 0;
    int posType = 0; // a point of the body
    Float3 posOffset;

    template<class V>
    void Fields(V& v) {
        TimeStartEndAction::Fields(v);
        v("amount", amount);
        v("posType", posType);
        v("posOffset", posOffset);
    }

    void OnStart() override {
        constexpr int MostBalls = 10;
        // An amount below 1 is treated like a missing role, so the one test of `point` below
        // covers the amount, the role and the point.
        const Role* role = amount >= 1 ? ActingRole() : nullptr;
        const auto* point = role ? role->Body().GetEffectTrans(static_cast<CHILD_EFFECT_POINT>(posType)) : nullptr;
        if (!point) return;
        const Vec3 born = point->TransformPoint(Vec3(posOffset));
        // The balls rise from the acting role's point to 2 above it, from a height of 1 to 3, but
        // they are meant for the current role, which need not be the acting one.
        Battle::Instance().CreatRuneEnergyBall(born, born + Vec3::Up * 2, base::ObjectRef(Man::Roles()->Current()),
                                               amount, MostBalls, {}, 0);
    }
    std::string Describe() const override {
        return Format("相对角色的点{0}在位置{1}产生魂{2}个", posType, posOffset.ToString(), amount);
    }
};

template<class T>
void RegisterKind(const char* name) {
    base::ClassRegistry::Register<T>(name).template Base<TimeLineAction>();
}

} // namespace

// A new kind needs its line here, because the kinds sit in an unnamed namespace and can't be
// registered from elsewhere. SoundAction and EffectAction are left out: they have no Clone and
// can't be created by themselves.
void RegisterTimeLines() {
    using Classes = base::ClassRegistry;
    Classes::Register<TimeLineActionConfig>("TimeLineActionConfig").Base<ILocalConfig>();
    Classes::Register<TimeLineActionData>("TimeLineActionData");
    Classes::Register<TimeLineAction>("TimeLineAction").Operation("ToString", &TimeLineAction::ToString);
    RegisterKind<TimeLineTest>("TimeLineTest");
    RegisterKind<TimeLineActionCameraEffect>("TimeLineActionCameraEffect");
    RegisterKind<TimeLineActionCameraShake>("TimeLineActionCameraShake");
    RegisterKind<TimeLineActionCameraZoom>("TimeLineActionCameraZoom");
    RegisterKind<TimeLineCamraRadio>("TimeLineCamraRadio");
    RegisterKind<TimeLineActionTimeScale>("TimeLineActionTimeScale");
    RegisterKind<TimeLineActionRolePlaySound>("TimeLineActionRolePlaySound");
    RegisterKind<TimeLineActionRolePlayFadeSound>("TimeLineActionRolePlayFadeSound");
    RegisterKind<TimeLineBindCameraEffect>("TimeLineBindCameraEffect");
    RegisterKind<TimeLineRoleCreatEffect>("TimeLineRoleCreatEffect");
    RegisterKind<TimeLineActionRolePlayAnimation>("TimeLineActionRolePlayAnimation");
    RegisterKind<TimeLineActionRoleRangeHarm>("TimeLineActionRoleRangeHarm");
    RegisterKind<TimeLineCreatEnergyBall>("TimeLineCreatEnergyBall");
}
