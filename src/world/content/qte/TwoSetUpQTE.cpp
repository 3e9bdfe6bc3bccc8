/*
 * Plays a fight scene in two set-ups, with both roles, a chain and the camera arranged around one
 * centre in each. The first begins when the screen is closed and the monster has its other model,
 * whichever comes last; its steps end in a fade, behind which the second is built and its rig
 * loaded. StepChain runs the steps of both, while this script adds the camera clips, the events
 * sent to the level and a chain that follows a role. What has to outlast the script, such as those
 * events and the monster's last model, works on copies and checked references.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/playback/Animator.h"
#include "engine/render/Lighting.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/body/RoleBody.h"
#include "world/content/qte/Register.h"
#include "world/content/qte/StepChain.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/Role.h"
#include "world/scene/EventArguments.h"

using base::Vec3;
using engine::Animator;

namespace {

/// Where a text names nothing it is empty or "0".
struct QTESiWangLingZhu1ConfigItem final : QTEConfigItem {
    int weaponType = 0;
    Float3 startCenterPos, startCenterRot, step1CenterPos, step1CenterRot; // of all that is in each set-up
    int cameraID1 = 0, cameraID2 = 0;
    std::string cameraClip1, cameraClip2;
    float cameraFov = 0, cameraFar = 0;
    std::string monster1Node, monster2Node, monster1Action, monster2Action; // figures of the second set-up
    std::string chain1Node, chain2Node;
    int chain1BindType = 0, chain2BindType = 0; // effect points, of the monster and of the player
    int monsterID = 0, monsterEndID = 0;        // the rows whose models it takes meanwhile, and afterwards
    // The first two belong to the first set-up, the others to the second. preStep4 reads only its
    // clip and events, so it plays without prompt or sound.
    QTEStep start, start1, step1, step2, step3, preStep4, step4;
    float stepStart1Delay = 0, step2Delay = 0; // from the end of their prompts to their events
    std::string stepStart1Msg, openMsg, step2Msg;
    float chainCutTime = 0; // in the last step
    Float3 endRolePosition, endRoleRot, endBossPosition, endBossRot;
    int weaponBindType = 0, weaponEffectID = 0; // on the monster's last model
    Float3 offsetPos, offsetRot;

    template<class V>
    void Fields(V& v) {
#define FIELD(name) v(#name, name)
        QTEConfigItem::Fields(v);
        FIELD(weaponType), FIELD(startCenterPos), FIELD(startCenterRot);
        v("cameraID1", cameraID1, ResourceMark), v("cameraID2", cameraID2, ResourceMark);
        FIELD(cameraClip1), FIELD(cameraClip2), FIELD(cameraFov), FIELD(cameraFar);
        FIELD(monster1Node), FIELD(monster2Node), FIELD(chain1Node), FIELD(chain2Node);
        FIELD(monster1Action), FIELD(monster2Action), FIELD(chain1BindType), FIELD(chain2BindType), FIELD(monsterID);
        QTE_CLIP_FIELDS("stepStart", start), v("stepStartSound", start.sound);
        // The columns of this prompt begin with "start1", those of its clip and sound with
        // "stepStart1".
        QTE_CLIP_FIELDS("stepStart1", start1), QTE_SLOW_FIELDS("start1", start1), v("stepStart1Sound", start1.sound);
        FIELD(stepStart1Delay), FIELD(stepStart1Msg), FIELD(step1CenterPos), FIELD(step1CenterRot), FIELD(openMsg);
        QTE_SOUND_STEP_FIELDS(1), QTE_SOUND_STEP_FIELDS(2), FIELD(step2Delay), FIELD(step2Msg);
        QTE_SOUND_STEP_FIELDS(3), QTE_CLIP_FIELDS("preStep4", preStep4);
        QTE_STEP_FIELDS(4), v("step4TouchCount", step4.touchCount), v("step4Sound", step4.sound);
        FIELD(chainCutTime), FIELD(monsterEndID);
        FIELD(endRolePosition), FIELD(endRoleRot), FIELD(endBossPosition), FIELD(endBossRot);
        FIELD(weaponBindType), FIELD(weaponEffectID), FIELD(offsetPos), FIELD(offsetRot);
#undef FIELD
    }
};

bool IsSet(const std::string& text) { return !text.empty() && text != "0"; }

/// Puts a node of the map in its place; null without it, or without its animator.
Animator* Stage(const std::string& name, Float3 position, Float3 angles) {
    // A node that is found is moved even if it turns out to have no animator.
    engine::Node* node = IsSet(name) ? engine::Node::Find(name) : nullptr;
    if (!node) return nullptr;
    node->SetPosition(Vec3(position));
    node->SetEulerAngles(Vec3(angles));
    return node->Get<Animator>();
}

/// Plays in two places with a cut between them. In each a chain of the map hangs on one of the roles.
class QTESiWangLingZhu1 final : public ChainOf<QTESiWangLingZhu1ConfigItem> {
    using Self = QTESiWangLingZhu1;
    using Result = CObjectLoadAsyn::EReturn;
    // Seconds for the fade out of the first set-up, and again for the fade into the second.
    static constexpr float CutTime = 1;

    // Two waits start here side by side. One is the closing screen, which ends in
    // OnStartScreenClose; the other is the rig and then the model, which ends in ChangeFinish. The
    // time limit set by LoadRig runs until RunSteps and so covers the model as well.
    void Prepare() override {
        startWtoB = 0;
        endBtoW = 2;
        StartScreenClose();
        LoadRig(Data().cameraID1, [this](engine::Node& rig) {
            CamerasManager::Camera().StartAnimation(rig, Vec3(Data().startCenterPos), Vec3(Data().startCenterRot), {});
            _monster->ChangeToOtherRole(Data().monsterID, Bind(&Self::ChangeFinish));
        });
    }
    void ChangeFinish(Result result, CObjectLoadAsyn&) {
        if (result != Result::Success) throw base::InvalidOperation("the monster's model doesn't load");
        ProtectMonster(false);
        // Called from here because the override below doesn't do it: the base's part waits for the
        // model, even if the screen has long been closed.
        QTEBase::OnStartScreenClose();
        hasModel_ = true;
        // Each of the two callbacks sets its own flag and tests the other's, so the later one
        // begins the first set-up.
        if (hasController_) FirstSetUp();
    }
    void OnStartScreenClose() override {
        ChangeWeapon(Data().weaponType);
        hasController_ = true;
        if (hasModel_) FirstSetUp();
    }

    void SetUp(Float3 position, Float3 angles, const std::string& chain, const Role& holder, int point) {
        isOnStage_ = true;
        // Roles and chain get the same position and angles; what sets them apart is left to their
        // clips.
        for (Role* role : {&*_role, &*_monster}) Place(role, position, angles);
        Animator* animator = Stage(chain, position, angles);
        // Without a chain of its own the second set-up keeps the first one in mChainAni, which
        // HideChain has already moved away and cut loose.
        if (!animator) return;
        mChainAni = animator;
        mFollowTrans = holder.Body().GetEffectTrans(static_cast<CHILD_EFFECT_POINT>(point));
    }
    // The clip's name is held by reference, so it has to be a member of the row and not a
    // temporary: the action runs only when its step starts.
    Action Filming(const std::string& clip) const {
        return [this, &clip] { CamerasManager::Camera().PlayCamAnimation(clip, Data().cameraFov, Data().cameraFar); };
    }
    /// As long as the player is there: a level may wait for it, also when this event has been cut short.
    void AfterAll(float seconds, CallBack call) {
        const auto step = [call = std::move(call)](Utils::Timer&) { call(); };
        Utils::DelayTimer::Create(seconds, Utils::Timer::OnTimer::Guarded(_role.Get(), step));
    }
    // Meant for onClosed, so the delay counts from the moment the prompt closes, whether by a
    // swipe or by time. An unset name gives an empty action, which CloseWindow skips.
    Action Sending(const std::string& event, float delay) {
        if (!IsSet(event)) return {};
        return [this, event, delay] { AfterAll(delay, [event] { Man::Event().Send(event); }); };
    }

    void FirstSetUp() {
        const Row& row = Data();
        SetUp(row.startCenterPos, row.startCenterRot, row.chain1Node, *_monster, row.chain1BindType);
        RunSteps({{row.start, Ask::Nothing, Filming(row.cameraClip1)},
                  {row.start1, Ask::Right, {}, Sending(row.stepStart1Msg, row.stepStart1Delay)}},
                 [this] { FadeInOutColor(mWhitTo, mGrayTo, CutTime, Bind(&Self::SecondSetUp)); });
    }
    void SecondSetUp() {
        const Row& row = Data();
        // Has to come before SetUp, which puts the second chain in mChainAni; the first would then
        // stay in view.
        HideChain();
        SetUp(row.step1CenterPos, row.step1CenterRot, row.chain2Node, *_role, row.chain2BindType);
        mMonster1Ani = Stage(row.monster1Node, row.step1CenterPos, row.step1CenterRot);
        mMonster2Ani = Stage(row.monster2Node, row.step1CenterPos, row.step1CenterRot);
        if (IsSet(row.openMsg)) Man::Event().Send(row.openMsg);
        // The picture comes back only in PlaySecondSetUp, so the wait for the rig is hidden behind
        // the fade.
        LoadRig(row.cameraID2, [this](engine::Node& rig) { PlaySecondSetUp(rig); });
    }
    void PlaySecondSetUp(engine::Node& rig) {
        const Row& row = Data();
        CamerasManager::Camera().StartAnimation(rig, Vec3(row.step1CenterPos), Vec3(row.step1CenterRot), {});
        // The former value is kept for Undo. The handler is needed only if there was fog to switch
        // off.
        hadFog_ = std::exchange(engine::RenderSettings::Get().fog, false);
        if (hadFog_) Man::Event().Register(EventDefine::FogSetting, {this, &Self::OnFogSetting});
        FadeInOutColor(mGrayTo, mWhitTo, CutTime);
        if (mMonster1Ani && IsSet(row.monster1Action)) mMonster1Ani->Play(row.monster1Action);
        if (mMonster2Ani && IsSet(row.monster2Action)) mMonster2Ani->Play(row.monster2Action);
        // Runs at the start of the last step, so chainCutTime counts from there; 0 or less leaves
        // the chain hanging.
        const auto cutChain = [this] {
            if (Data().chainCutTime <= 0) return;
            AfterAll(Data().chainCutTime, [script = base::Ref<Self>(this), chain = mChainAni] {
                // Otherwise the next Update would pull the chain back to the role. The chain is
                // held separately, as it has to go even when the script no longer exists.
                if (script) script->mFollowTrans = nullptr;
                Park(chain.Get());
            });
        };
        // The last step asks for taps if the row gives a count, such as 5, and for one swipe down
        // if it is 0. The log text goes out with taps alone.
        RunSteps({{row.step1, Ask::Nothing, Filming(row.cameraClip2)},
                  {row.step2, Ask::Right, {}, Sending(row.step2Msg, row.step2Delay)},
                  {row.step3, Ask::Left},
                  {row.preStep4},
                  {row.step4, row.step4.touchCount > 0 ? Ask::Taps : Ask::Down, cutChain, {}, "client ProcessStep4"}},
                 [this] { EndScreenClose(); });
    }

    void PlayClips(const QTEStep& step, CallBack onEnd) override {
        StepChain::PlayClips(step, std::move(onEnd));
        // The chain has clips of the same names as the roles.
        if (mChainAni) mChainAni->Play(step.clip);
    }
    void Update() override {
        // Only the position follows; the angles stay as Stage has set them.
        if (mChainAni && mFollowTrans) mChainAni->GetNode()->SetPosition(mFollowTrans->Position());
        StepChain::Update();
    }
    void HideChain() {
        mFollowTrans = nullptr;
        Park(mChainAni.Get());
    }
    static void Park(const Animator* chain) {
        // The node belongs to the map, so it is put far below instead of being destroyed, and
        // Stage can find it again.
        if (chain) chain->GetNode()->SetPosition({0, -1000, 0});
    }

    // The map has set its fog off during the event, and Undo must not switch it on again.
    void OnFogSetting(EventDefine, const base::VariantList& param) {
        if (IntArgument(param, 0) == 0) hadFog_ = false; // the map's own holds from then on
    }
    void Undo() override {
        if (hadFog_) engine::RenderSettings::Get().fog = true;
        Man::Event().Deregister(EventDefine::FogSetting, {this, &Self::OnFogSetting});
        if (_monster) _monster->RecoverOldBody();
    }
    void OnEndScreenClose() override {
        // Set before the base's part, so that a stop from there on finds it in LeaveStage and
        // leaves the monster to the callback below.
        takesLastModel_ = Data().monsterEndID > 0;
        QTEBase::OnEndScreenClose();
        if (!_monster || !takesLastModel_) return;
        // The script is gone when the model comes.
        const CObjectLoadAsyn* load = _monster->ChangeToOtherRole(
            Data().monsterEndID, [row = Data(), monster = _monster](Result result, CObjectLoadAsyn&) {
                if (!monster) return;
                if (!monster->QTE()->IsBeqting()) PlaceMonster(*monster, row); // or the next event has it
                if (result == Result::Success && row.weaponEffectID != 0)
                    monster->Body().BindEffect(row.weaponEffectID, static_cast<CHILD_EFFECT_POINT>(row.weaponBindType),
                                               Vec3(row.offsetPos), Vec3(row.offsetRot));
            });
        // With no load under way the placing isn't left to the callback.
        if (!load || load->State() == CObjectLoadAsyn::EState::None) PlaceMonster(*_monster, Data());
    }
    // After a stop in the middle takesLastModel_ is still false, so the monster goes to its end
    // place here, with the body that Undo has given back.
    void LeaveStage() override {
        Place(_role.Get(), Data().endRolePosition, Data().endRoleRot);
        if (_monster && !takesLastModel_) PlaceMonster(*_monster, Data());
    }
    static void PlaceMonster(Role& monster, const Row& row) { Place(&monster, row.endBossPosition, row.endBossRot); }

    base::Ref<Animator> mChainAni, mMonster1Ani, mMonster2Ani;
    base::Ref<engine::Node> mFollowTrans; // what the chain hangs on
    bool hasModel_ = false, hasController_ = false, hadFog_ = false;
    bool takesLastModel_ = false; // only with that does the monster go to its end place
};

} // namespace

void RegisterTwoSetUpQTE() { RegisterQTE<QTESiWangLingZhu1>("QTESiWangLingZhu1", "QTESiWangLingZhu1ConfigItem"); }
