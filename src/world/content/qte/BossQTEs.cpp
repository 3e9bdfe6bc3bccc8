// The quick-time events that are one chain of steps, filmed by one animated camera.
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/content/qte/Register.h"
#include "world/content/qte/StepChain.h"
#include "world/roles/Role.h"
#include "world/roles/RolePartner.h"

using base::Vec3;

namespace {

/// What their rows may have. Each kind stores its own choice.
struct FilmedRow : QTEConfigItem {
    int weaponType = 0;                    // none is shown for a negative one
    Float3 startCenterPos, startCenterRot; // of both roles and of the camera's object
    int cameraID = 0;
    std::string cameraClip;
    float cameraFov = 0, cameraFar = 0;
    // A kind lists only the steps that it plays. The others keep their defaults and must not be
    // named in its Steps().
    QTEStep start, step1, step2, step3, step4, step5, step6;
    Float3 endRolePosition, endBossPosition;

    // The fields are listed in three parts, so that a kind can put its own between them. A kind
    // without a far distance passes false, and the camera is then given the default of 0.
    template<class V>
    void FirstFields(V& v, bool hasFar) {
        QTEConfigItem::Fields(v);
        v("weaponType", weaponType);
        v("startCenterPos", startCenterPos);
        v("startCenterRot", startCenterRot);
        v("cameraID", cameraID, ResourceMark);
        v("cameraClip", cameraClip);
        v("cameraFov", cameraFov);
        if (hasFar) v("cameraFar", cameraFar);
    }
    // A kind that passes false here opens without a sound of its own, as start.sound keeps its
    // default.
    template<class V>
    void StartFields(V& v, bool hasSound) {
        QTE_CLIP_FIELDS("stepStart", start);
        if (hasSound) v("stepStartSound", start.sound);
    }
    template<class V>
    void EndFields(V& v) {
        v("endRolePosition", endRolePosition);
        v("endBossPosition", endBossPosition);
    }
};

// Prepare() loads the camera's rig and closes the screen. Behind the closed screen
// OnStartScreenClose() places the roles and runs the opening and the steps, and after the last one
// EndScreenClose() leads to the idle clips. A kind supplies Steps() and may replace the opening,
// the centre, the placing and the four flags.
class FilmedQTE : public StepChain {
protected:
    // The cast holds only while the row of every kind derives from FilmedRow.
    const FilmedRow& Film() const { return static_cast<const FilmedRow&>(GetData()); }

    /// The steps after the opening.
    virtual std::vector<Step> Steps() const = 0;
    virtual QTEStep Opening() const { return Film().start; }
    // Used for the camera's rig. The default SetPosition() reads the row instead, so a kind that
    // replaces the centre has to replace the placing too, as QTETiankong does.
    virtual Float3 Centre() const { return Film().startCenterPos; }
    virtual void SetPosition() {
        for (Role* role : {&*_role, &*_monster}) Place(role, Film().startCenterPos, Film().startCenterRot);
    }
    void LeaveStage() override {
        Place(_role.Get(), Film().endRolePosition);
        Place(_monster.Get(), Film().endBossPosition);
    }

    void Prepare() override {
        // The rest waits in the callback until the rig is loaded, so Centre() and
        // bossStaysProtected_ are read at that time and not when Prepare() is called.
        LoadRig(Film().cameraID, [this](engine::Node& rig) {
            CamerasManager::Camera().StartAnimation(rig, Vec3(Centre()), Vec3(Film().startCenterRot));
            // Until the level takes it away, which it does on that message.
            ProtectMonster(bossStaysProtected_ && !GetData().endMsg.empty());
            StartScreenClose();
        });
    }

    // The flags are read from the moment the rig is loaded, so a kind has to set them in its
    // constructor or before it calls FilmedQTE::Prepare().
    bool killsOthers_ = true, bossStaysProtected_ = true;
    bool playerIdles_ = true, bossIdles_ = false; // afterwards

private:
    void OnStartScreenClose() override {
        QTEBase::OnStartScreenClose();
        // Done before any role is moved, since the deaths can end the whole event and there would
        // then be nothing to set up.
        if (killsOthers_) KillOthers(false);
        if (IsStopped()) return; // whoever heard of a death has ended it
        ChangeWeapon(Film().weaponType);
        isOnStage_ = true;
        SetPosition();
        std::vector<Step> steps = Steps();
        const auto film = [this] {
            CamerasManager::Camera().PlayCamAnimation(Film().cameraClip, Film().cameraFov, Film().cameraFar);
        };
        // The opening goes in front and asks nothing of the player. The camera's clip is started
        // along with it, so that picture and roles run together: three steps of a kind make a
        // chain of four.
        steps.insert(steps.begin(), {Opening(), Ask::Nothing, film});
        RunSteps(std::move(steps), [this] { EndScreenClose(); });
    }
    void OnEndScreenClose() override {
        // The idle clips come after the base's own work, so that they are the last clips this
        // class asks for.
        QTEBase::OnEndScreenClose();
        if (playerIdles_) PlayIdle(_role.Get());
        if (bossIdles_) PlayIdle(_monster.Get());
    }
};

using enum StepChain::Ask;

struct QTEBoss1000ConfigItem final : FilmedRow {
    template<class V>
    void Fields(V& v) {
        FirstFields(v, false), StartFields(v, false);
        // The number of touches is listed apart, because only a step that asks for Taps needs it.
        QTE_STEP_FIELDS(1), QTE_STEP_FIELDS(2), v("step2TouchCount", step2.touchCount), QTE_STEP_FIELDS(3);
        EndFields(v);
    }
};

class QTEBoss1000 final : public ChainOf<QTEBoss1000ConfigItem, FilmedQTE> {
public:
    // Unlike the default, the boss goes back to its idle clip as well as the player.
    QTEBoss1000() { bossIdles_ = true; }
    std::vector<Step> Steps() const override {
        return {
            {Data().step1, Down}, {.row = Data().step2, .ask = Taps, .tapLog = "client step2"}, {Data().step3, Right}};
    }
};

struct QTEBoss1001ConfigItem final : FilmedRow {
    template<class V>
    void Fields(V& v) {
        FirstFields(v, false), StartFields(v, false);
        QTE_STEP_FIELDS(1), QTE_STEP_FIELDS(2), QTE_STEP_FIELDS(3), QTE_STEP_FIELDS(4), QTE_STEP_FIELDS(5);
        EndFields(v);
    }
};

// Keeps the default flags: the other monsters are killed, the boss is protected if there is an end
// message, and only the player is put to idle.
class QTEBoss1001 final : public ChainOf<QTEBoss1001ConfigItem, FilmedQTE> {
    std::vector<Step> Steps() const override {
        const Row& row = Data();
        return {{row.step1, Right}, {row.step2, Left}, {row.step3, Right}, {row.step4, Left}, {row.step5, Right}};
    }
};

struct QTEBoss1003ConfigItem final : FilmedRow {
    template<class V>
    void Fields(V& v) {
        FirstFields(v, false), StartFields(v, false);
        QTE_STEP_FIELDS(1), QTE_STEP_FIELDS(2), QTE_STEP_FIELDS(3), QTE_STEP_FIELDS(4), QTE_STEP_FIELDS(5);
        v("step5TouchCount", step5.touchCount), QTE_STEP_FIELDS(6);
        EndFields(v);
    }
};

class QTEBoss1003 final : public ChainOf<QTEBoss1003ConfigItem, FilmedQTE> {
    std::vector<Step> Steps() const override {
        const Row& row = Data();
        // Two of the six steps are tapped: step3 once, and step5 as often as its touchCount asks,
        // which is why only the latter has a count in the row.
        return {{row.step1, Right},
                {row.step2, Down},
                {.row = row.step3, .ask = OneTap, .tapLog = "client ProcessStep3"},
                {row.step4, Left},
                {.row = row.step5, .ask = Taps, .tapLog = "client ProcessStep4"},
                {row.step6, Down}};
    }
};

struct QTEBoss10106ConfigItem final : FilmedRow {
    template<class V>
    void Fields(V& v) {
        FirstFields(v, true), StartFields(v, true);
        QTE_SOUND_STEP_FIELDS(1), QTE_SOUND_STEP_FIELDS(2), QTE_SOUND_STEP_FIELDS(3), QTE_SOUND_STEP_FIELDS(4);
        // Written out in parts, because the touch count stands between the other fields of this
        // step and its sound.
        QTE_STEP_FIELDS(5), v("step5TouchCount", step5.touchCount), v("step5Sound", step5.sound);
        EndFields(v);
    }
};

class QTEBoss10106 final : public ChainOf<QTEBoss10106ConfigItem, FilmedQTE> {
public:
    QTEBoss10106() {
        // The other monsters live on, the boss is not protected even if there is an end message,
        // and afterwards the boss idles instead of the player.
        killsOthers_ = bossStaysProtected_ = playerIdles_ = false;
        bossIdles_ = true;
    }
    std::vector<Step> Steps() const override {
        const Row& row = Data();
        return {{row.step1, Right},
                {row.step2, Left},
                {row.step3, Right},
                {row.step4, Up},
                {.row = row.step5, .ask = Taps, .tapLog = "client ProcessStep5"}};
    }
};

struct QTEBoss1004ConfigItem final : FilmedRow {
    // Cast to CHILD_EFFECT_POINT when the player is attached, so it must be one of that
    // enumeration's values.
    int BindBone = 0;                  // an effect point of the boss
    Float3 startRolePos, startRoleRot; // of the player, in its axes
    Float3 endBossRotation;            // the player's too

    template<class V>
    void Fields(V& v) {
        FirstFields(v, true);
        // These stand between the first fields and those of the opening, which is why the lists of
        // FilmedRow come in parts.
        v("BindBone", BindBone), v("startRolePos", startRolePos), v("startRoleRot", startRoleRot);
        StartFields(v, true);
        QTE_SOUND_STEP_FIELDS(1), QTE_SOUND_STEP_FIELDS(2), QTE_SOUND_STEP_FIELDS(3), QTE_SOUND_STEP_FIELDS(4);
        EndFields(v), v("endBossRotation", endBossRotation);
    }
};

/// The player hangs on a bone of the boss.
class QTEBoss1004 final : public ChainOf<QTEBoss1004ConfigItem, FilmedQTE> {
    void Prepare() override {
        bossStaysProtected_ = false;
        bossIdles_ = liftsPlayer_ = true;
        // Played at once, without waiting for the rig or the screen. Opening() therefore leaves
        // the sound out, or it would be heard a second time.
        PlaySound(Data().start.sound);
        FilmedQTE::Prepare();
    }
    QTEStep Opening() const override { return {Data().start.clip, Data().start.eventIDs}; }
    std::vector<Step> Steps() const override {
        return {{Data().step1, Up}, {Data().step2, Right}, {Data().step3, Up}, {Data().step4, Down}};
    }
    // The boss is placed first, then the player's body is made a child of its bone and follows it
    // through the clips.
    void SetPosition() override {
        Place(&*_monster, Data().startCenterPos, Data().startCenterRot);
        // Set before the body is touched, so that Undo() will release it from here on.
        isHeld_ = true;
        engine::Node& body = base::Deref(_role->Body().RoleTrans());
        body.SetParent(_monster->Body().GetEffectTrans(static_cast<CHILD_EFFECT_POINT>(Data().BindBone)));
        // Has to follow SetParent(), as the position and rotation count from the bone. With (0, 1,
        // 0) the body stays one unit along the bone's own y axis, however the bone turns.
        body.SetLocalPosition(Vec3(Data().startRolePos));
        body.SetLocalRotation(base::Quat::Euler(Vec3(Data().startRoleRot)));
        // Otherwise gravity would work against the hold of the bone.
        _role->Motion().SetUseGravity(false);
        // Or the player's body would go with that of the boss.
        _monster->OnRoleDestroy.Add(base::Delegate<void(Role&)>::Guarded(this, [this](Role&) { ForceStop(); }));
    }
    // Does nothing if the player was never attached or has been released already, so it may be
    // called more than once.
    void Undo() override {
        if (!std::exchange(isHeld_, false) || !_role) return;
        _role->Body().ResetParent(); // what he has come from may be gone
        // Gravity returns only if SitDown() gives false.
        _role->Motion().SetUseGravity(!_role->Body().SitDown());
    }
    void LeaveStage() override {
        FilmedQTE::LeaveStage();
        // The inherited version sets the positions, then both roles get the same rotation. Either
        // may be gone by now and is skipped.
        for (const auto& role : {_role, _monster})
            if (role) role->SetRotationEuler(Vec3(Data().endBossRotation));
    }

    bool isHeld_ = false;
};

struct QTETiankongConfigItem final : FilmedRow {
    template<class V>
    void Fields(V& v) {
        FirstFields(v, true), StartFields(v, true);
        QTE_SOUND_STEP_FIELDS(1), QTE_SOUND_STEP_FIELDS(2), QTE_SOUND_STEP_FIELDS(3);
        EndFields(v);
    }
};

/// In the air, where the player is: two mounts with their riders. The monster is gone afterwards.
class QTETiankong final : public ChainOf<QTETiankongConfigItem, FilmedQTE> {
    // The flags are set and the riders looked up before the inherited version starts the loading.
    // A mount without a rider leaves an empty reference, which the later methods test for where
    // they use it directly.
    void Prepare() override {
        killsOthers_ = bossStaysProtected_ = playerIdles_ = false;
        riders_ = {_role->Partner().Rider(), _monster->Partner().Rider()};
        ControlRider(true);
        FilmedQTE::Prepare();
    }
    // Called with true when the event is prepared and with false by Undo(). The two must stay
    // paired, or the riders would remain under control.
    void ControlRider(bool control) const {
        for (const auto& rider : riders_)
            if (rider) rider->ControlRole(control);
    }
    // Read afresh at each call, so the event takes place wherever the player is at that moment.
    Float3 Centre() const override { return Float3(_role->Position()); }
    std::vector<Step> Steps() const override {
        return {{Data().step1, Right}, {Data().step2, Left}, {Data().step3, Right}};
    }
    void SetPosition() override {
        // Saved before anything is placed, because LeaveStage() gives both values back. The
        // monster's rider needs no such record, since its mount is removed in Undo().
        lastAngle = _role->RotationEuler();
        if (riders_[0]) lastRiderLocalPos = riders_[0]->Body().RoleTrans()->LocalPosition();
        // Taken once, so that all four roles share one point even though the player, from whom it
        // is read, is placed first.
        const Float3 centre = Centre();
        for (const auto& role : {_role, _monster, riders_[0], riders_[1]})
            Place(role.Get(), centre, Data().startCenterRot);
    }
    void PlayClips(const QTEStep& step, CallBack onEnd) override {
        // Only the clips of the two mounts report the end of the step. Those of the riders run
        // beside them and hold nothing up.
        StepChain::PlayClips(step, std::move(onEnd));
        PlayClip(riders_[0].Get(), step, 2);
        PlayClip(riders_[1].Get(), step, 3);
    }
    void Undo() override {
        ControlRider(false);
        if (!_monster) return;
        // Without a message the level hears of its end by its death.
        Data().endMsg.empty() ? _monster->Perish() : _monster->Destroy();
    }
    // Does not call the inherited version, so the end positions are not applied: the player stays
    // in the air where he is and only gets his old rotation back, and his rider its old place on
    // the mount.
    void LeaveStage() override {
        if (_role) _role->SetRotationEuler(lastAngle);
        if (riders_[0]) riders_[0]->Body().RoleTrans()->SetLocalPosition(lastRiderLocalPos);
    }

    std::array<base::Ref<Role>, 2> riders_; // the player's and the monster's
    Vec3 lastAngle, lastRiderLocalPos;
};

} // namespace

// Only the four kinds up to QTEBoss1004 also offer ToString as an operation. The last two calls
// register kinds that are not built on FilmedQTE here.
void RegisterQTEScripts() {
    RegisterQTE<QTEBoss1000>("QTEBoss1000", "QTEBoss1000ConfigItem").Operation("ToString", &StepChain::ToString);
    RegisterQTE<QTEBoss1001>("QTEBoss1001", "QTEBoss1001ConfigItem").Operation("ToString", &StepChain::ToString);
    RegisterQTE<QTEBoss1003>("QTEBoss1003", "QTEBoss1003ConfigItem").Operation("ToString", &StepChain::ToString);
    RegisterQTE<QTEBoss1004>("QTEBoss1004", "QTEBoss1004ConfigItem").Operation("ToString", &StepChain::ToString);
    RegisterQTE<QTEBoss10106>("QTEBoss10106", "QTEBoss10106ConfigItem");
    RegisterQTE<QTETiankong>("QTETiankong", "QTETiankongConfigItem");
    RegisterStrikeQTE();
    RegisterTwoSetUpQTE();
}
