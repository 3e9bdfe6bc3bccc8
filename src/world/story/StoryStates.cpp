/*
 * Carries out the steps of a story behind the hooks of BaseStoryState, whose Create picks the
 * object for a kind. As all rows of a kind share that object, fields such as the flight, the walks
 * or the sound keys outlive the row that set them. Enter acts on the row in storyInfo, Exit and
 * Jump settle that row, and OnSkip, OnCutShort and OnStoryEnd settle what is still under way. The
 * work itself is passed on to the camera, role, effect, sound and chat managers, many of which are
 * tested for null before use.
 */
#include "world/story/StoryStates.h"

#include "common/framework/Man.h"
#include "common/geometry/ClientTools.h"
#include "common/objects/CleanupFunc.h"
#include "engine/playback/Animation.h"
#include "engine/tween/TweenChain.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MusicController.h"
#include "media/sound/SoundPlayer.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/effects/CamPostEffects.h"
#include "script/host/UIEventManager.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"
#include "world/skills/RoleSkill.h"
#include "world/story/ChatManager.h"

#include <set>

using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using Engine::Camera::GameCamera;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

void ResetCamera() {
    if (GameCamera* camera = CamerasManager::Current()) camera->EndShot();
}

// Walks the row's own list, so the caller must keep the row alive while the messages go out.
// OneActState and EndStroyState each hold a Row of their own for this.
void SendMessages(const StoryInfo& row) {
    for (const std::string& message : row.messages) {
        SendTextEvent(message);
        Debug::Log("EndStoryMsg:", message);
    }
}

/// The kinds that fly the camera along a path.
class FlyingState : public BaseStoryState {
public:
    // A flight may outlast its row, so it is dropped here whichever step was the last.
    // CameraStroyState overrides this and has to call Land itself.
    void OnStoryEnd() override { Land(); }

protected:
    void Fly(CallBack onEnd) {
        // The former flight ends first, even where there is no camera, so that two tweens never
        // pull at the same camera.
        Land();
        GameCamera* camera = CamerasManager::Current();
        if (!camera) return;
        cameraTween = camera->StartMoveAnimatorSmooth(storyInfo->int_0, {}, std::move(onEnd), storyInfo->bool_value);
        // Without a tween nothing will move the camera, so the shot it shows is not left.
        if (cameraTween) camera->LeaveShot();
    }
    // Also called with no flight under way, as by the first Fly.
    void Land() { CleanupFunc::Cleanup(cameraTween); }

    std::shared_ptr<engine::TweenChain> cameraTween;
};

// The flight beside the whole story; a row whose int_0 is 0 has none. An Exit without isDelete
// leaves it in the air, and OnStoryEnd lands it.
class GlobalStoryState final : public FlyingState {
    void Enter() override {
        if (storyInfo->int_0 != 0) Fly({});
    }
    void Jump() override {
        // Other steps run beside this one and may hold a shot of their own. The camera is reset
        // only if this step has flown it.
        if (!cameraTween) return;
        Land();
        ResetCamera();
    }
    void Exit(bool isDelete) override {
        if (isDelete) Jump();
    }
};

// Cuts, flights, shakes, blur and the coloured mask. What may outlast its row is kept in
// isBlurred_, isFixed_, mask_ and the tween, and OnStoryEnd works from these and not from the row,
// which may be of another camera type by then.
class CameraStroyState final : public FlyingState, public base::Tracked {
    void Enter() override {
        const StoryInfo& row = *storyInfo;
        if (row.cameraType == CameraType::BACK_WHITE) {
            // Comes before the look-up of the camera, as the mask is raised as an interface event
            // and needs none. The row is kept so that OnCutShort can undo it.
            mask_ = storyInfo;
            return Fade(row, row.fadeAphla._x, row.fadeAphla._y);
        }
        GameCamera* camera = CamerasManager::Current();
        if (!camera) return;
        switch (row.cameraType) {
        case CameraType::MOVE:
            // The end of the path only drops the tween. The camera stays where it has arrived
            // until Exit resets it.
            return Fly(CallBack::Guarded(this, [this] { Land(); }));
        case CameraType::SWITCH:
            // A flight that still ran would carry the camera out of the fixed shot. isFixed_ has
            // OnStoryEnd reset the camera if the story ends without this row's Exit.
            Land();
            isFixed_ = true;
            return camera->ShowShot(base::Vec3(row.vPos), base::Vec3(row.vRot));
        case CameraType::SHAKE:
            camera->Shake().StartShake(row.int_1);
            return;
        case CameraType::FOLLOW:
            Land();
            // EndShot gives the camera back here, so nothing is left for OnStoryEnd to reset.
            isFixed_ = false;
            return camera->EndShot();
        case CameraType::DOF:
            isBlurred_ = true;
            return camera->DOF().StartEffectImmediately(row.vPos._x, row.vPos._y, row.vPos._z);
        default:
            return;
        }
    }
    void Exit(bool isDelete) override {
        const CameraType type = storyInfo->cameraType;
        if (type == CameraType::DOF) Sharpen();
        if (type == CameraType::MOVE) Land();
        // SWITCH and MOVE give the camera back whenever their row ends, the other types only when
        // the story is torn down. So a SHAKE row with isDelete false stops here, while a SWITCH
        // row goes on to ResetCamera either way.
        if (type != CameraType::SWITCH && type != CameraType::MOVE && !isDelete) return;
        isFixed_ = false;
        ResetCamera();
    }
    void OnCutShort() override {
        // Only a mask that was left visible is faded out. After a row from 0 to 1 this fades from
        // 1 to 0; after one from 1 to 0 there is nothing to do. The exchange makes a second call
        // harmless.
        if (const Row mask = std::exchange(mask_, nullptr); mask && mask->fadeAphla._y > 0)
            Fade(*mask, mask->fadeAphla._y, 0); // the row that would do it is skipped
    }
    void OnStoryEnd() override {
        Land();
        mask_ = nullptr;
        if (isBlurred_) Sharpen();
        if (std::exchange(isFixed_, false)) ResetCamera();
    }
    // The two alphas come apart from the row, so that OnCutShort can take colour and float_value
    // from the same row and fade the other way.
    static void Fade(const StoryInfo& row, float from, float to) {
        UIEventManager::Raise(UI_EVENT_STORY_MASK_OPEN, row.float_value, from, to, row.color._x, row.color._y,
                              row.color._z);
    }
    void Sharpen() {
        // Cleared also where there is no camera, so that OnStoryEnd doesn't try again.
        isBlurred_ = false;
        if (GameCamera* camera = CamerasManager::Current()) camera->DOF().StopEffect(0);
    }

    bool isBlurred_ = false, isFixed_ = false;
    Row mask_; // that has coloured the picture last
};

// Steers roles by their static ids. A DELETE or DISAPPEAR row whose role isn't there is noted in
// DeleteRoleList, and a later Create of that id uses the note up. Walks are remembered in walks_,
// to be finished by a skip or stopped at the end of the story.
class RoleStoryState final : public BaseStoryState {
    Role* Controlled() const {
        const RoleManager* roles = Man::Roles();
        if (!roles) return nullptr;
        // The id 0 stands for the current role. The result may be null for either.
        return storyInfo->int_0 == 0 ? roles->Current() : roles->FindRoleByStaticID(storyInfo->int_0);
    }
    void Enter() override {
        // A copy of the pointer keeps the row alive even if what it sets off gives this shared
        // object another one.
        const Row row = storyInfo;
        const bool creates = row->roleCtrlType == RoleCtrlType::CREATE;
        Role* role = Controlled();
        // Becomes true only if the id is new in the set. A row that repeats an older note must not
        // have that note taken away when it is passed over.
        isNoted_ = false;
        // For CREATE, a living role is only put in its place, and a dead one is made anew. The
        // current role, id 0, is never made anew while it exists, even if it is dead.
        if (role && !(creates && row->int_0 != 0 && role->IsDead()))
            Control(*role, *row);
        else if (creates)
            Create(*row);
        else if (row->roleCtrlType == RoleCtrlType::DELETE || row->roleCtrlType == RoleCtrlType::DISAPPEAR)
            isNoted_ = DeleteRoleList.insert(row->int_0).second;
    }
    void OnSkip() override { Arrive(); }
    void Jump() override {
        if (!storyInfo->isEnter) return;
        Arrive();
        // Without this the note would outlive the skipped story, and a later one that creates the
        // role would see it die at once. OnStoryEnd takes the note back.
        if (isNoted_) passedOver_.push_back(storyInfo->int_0);
    }
    // Walkers stop where they are, while Arrive puts them at their goals. Those who do something
    // else by now are left to it.
    void OnStoryEnd() override {
        // On a map of the server the player's role only moves in stories.
        for (const auto& [role, goal] : std::exchange(walks_, {}))
            if (role && !Man::Roles()->IsBeaten(*role) && role->Behavior().IsState<RunToPointAfterIdle>())
                role->Behavior().Start<Idle>();
        for (const int id : std::exchange(passedOver_, {})) DeleteRoleList.erase(id);
    }
    // Notes pass from one story to the next, but not to another map, where the same id would mean
    // a role that nobody has sent away.
    void OnMapLeft() override { DeleteRoleList.clear(); }
    /// Puts those who are still on their way where they go.
    void Arrive() {
        // The list is emptied before the loop, so nothing that a role's change of state sets off
        // can alter what is being walked.
        for (const auto& [role, goal] : std::exchange(walks_, {})) {
            if (!role || role->IsDead()) continue;
            RoleBehaviour& behaviour = role->Behavior();
            // A role that has gone on to another behaviour is no longer on its way and stays where
            // it is. One without any behaviour is still put at its goal.
            if (!behaviour.Empty() && !behaviour.IsState<RunToPointAfterIdle>()) continue;
            const bool flies = !role->Motion().UseGravity(); // and keeps its height
            // A flyer at height 12 with a goal at height 0 stays at 12 and takes only x and z. The
            // others get the spot that PhysicsCheckGroundY finds for the goal.
            role->SetPosition(flies ? base::Vec3(goal.x, role->Position().y, goal.z)
                                    : Common::ClientTools::PhysicsCheckGroundY(goal));
            // Replaces the run, which would otherwise go on from the new place.
            behaviour.Start<Idle>();
        }
    }
    void Create(const StoryInfo& row) {
        Role* role = Man::Roles() ? Man::Roles()->CreatRole(row.int_0, base::Vec3(row.vPos), base::Vec3(row.vRot), true)
                                  : nullptr;
        if (!role) return Debug::LogWarning("not find rule id:", row.int_0);
        // The erase tells whether a delete came before the role did. If so it dies now and the
        // note is gone, so the next role created under this id lives.
        if (DeleteRoleList.erase(row.int_0) && !role->IsDead()) role->Die();
    }
    /// Puts the role's own will to sleep, which would take it elsewhere, until the story ends.
    static void TakeAlong(Role& role) {
        if (!role.IsInStoryMod()) role.SetStoryMod(true);
    }
    /// Also one on which an earlier story has sent him. The others go on from where they are put.
    void EndWalkOfPlayer(Role& role) {
        if (!role.IsMainPlayer()) return;
        // Without its entry neither Arrive nor OnStoryEnd can act on the old goal after the player
        // was put elsewhere.
        std::erase_if(walks_, [&](const auto& walk) { return walk.first == &role; });
        // Runs without an entry as well, since the walk may stem from a story whose list is
        // already emptied.
        if (role.Behavior().IsState<RunToPointAfterIdle>()) role.Behavior().Start<Idle>();
    }
    void Control(Role& role, const StoryInfo& row) {
        switch (row.roleCtrlType) {
        case RoleCtrlType::CREATE:
            TakeAlong(role);
            // Before the new position, so that no old walk leads the player away from it.
            EndWalkOfPlayer(role);
            role.SetPosition(base::Vec3(row.vPos));
            role.SetRotationEuler(base::Vec3(row.vRot));
            break;
        case RoleCtrlType::DELETE:
            if (!role.IsDead()) role.Die();
            break;
        case RoleCtrlType::MOVE:
            TakeAlong(role);
            role.Behavior().Start<RunToPointAfterIdle>(RunToPointAfterIdle::CreatParam(base::Vec3(row.vPos)));
            // Keeps one entry for each role. After a MOVE to A and another to B only B is left,
            // and a skip puts the role there.
            std::erase_if(walks_, [&](const auto& walk) { return walk.first == &role; });
            walks_.emplace_back(&role, base::Vec3(row.vPos));
            break;
        case RoleCtrlType::ANIMATION:
            role.AI().PlayAnimation(row.string_value, 0, row.int_2, row.int_3, !row.bool_value);
            break;
        case RoleCtrlType::SKILL:
            if (row.int_2 >= 1 && role.Skill()) role.Skill()->TryUseSkill(row.int_2, {});
            break;
        case RoleCtrlType::ROTATION:
            TakeAlong(role);
            role.Behavior().Start<RotateTo>(RotateTo::CreatParam(base::Vec3(row.vRot), nullptr));
            break;
        case RoleCtrlType::BUFF:
            if (role.IsDead() || !role.Ele<RoleBuff>()) break;
            // The flag chooses between giving the buff int_2 and taking it away.
            if (row.bool_value)
                role.Ele<RoleBuff>()->TryAddBuff(BuffInfo(row.int_2, role.Owner()));
            else
                role.Ele<RoleBuff>()->RemoveBuff(row.int_2);
            break;
        case RoleCtrlType::DISAPPEAR:
            // Takes the role away without a death, while DELETE lets it die.
            if (!role.IsDead()) role.Destroy();
            break;
        }
    }
    void Exit(bool isDelete) override {
        // Only a teardown removes the role, and never the current one by id 0. The test for the
        // main player below also covers a row that names him by his static id.
        Role* role = isDelete && storyInfo->int_0 != 0 ? Controlled() : nullptr;
        if (role && !role->IsDead() && !role->IsMainPlayer()) role->Destroy();
    }

    std::set<int> DeleteRoleList; // who was to go before it had come
    bool isNoted_ = false;        // by the present row
    std::vector<int> passedOver_; // noted only because the story is skipped, and with it their coming
    // One entry for each role, with its goal. The role may vanish on the way, so the reference is
    // tested before use.
    std::vector<std::pair<base::Ref<Role>, base::Vec3>> walks_;
};

class EffectStoryState final : public BaseStoryState {
    void Enter() override {
        const StoryInfo& row = *storyInfo;
        if (row.effectType == EffectType::DELETE) EndEffect();
        if (row.effectType != EffectType::CREATE) return;
        if (row.int_0 != 0 && Man::Effect())
            Man::Effect()->CreatEffect(row.int_0, base::Vec3(row.vPos), base::Vec3(row.vRot));
        // The sound is independent of the effect: a row may have either or both. It is played
        // where the camera is, not at the effect's place.
        const GameCamera* camera = CamerasManager::Current();
        if (row.int_2 != 0 && camera && Man::Media())
            Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, camera->GetRigPosition(), row.int_2, row.float_value);
    }
    void Exit(bool isDelete) override {
        if (isDelete) EndEffect();
    }
    void EndEffect() const {
        if (storyInfo->int_0 == 0 || !Man::Effect()) return;
        // Found by id and not by a kept pointer, so a DELETE row also reaches an effect that an
        // earlier row has created.
        if (EffectObject* effect = Man::Effect()->GetEffectByID(storyInfo->int_0)) effect->Die();
    }
};

class SoundStroyState final : public BaseStoryState {
    void Enter() override {
        const StoryInfo& row = *storyInfo;
        // Music is left to its controller and gets no key here, so Jump doesn't stop it.
        if (row.soundType == SOUND_TYPE::MUSIC) return MusicController::Instance().PlayBG(row.int_0);
        if (!Man::Media()) return;
        SoundPlayerPro* player = nullptr;
        playerProid = Man::Media()->CreateFadeSoundPlayer(player, row.soundType, row.int_0, 1, false, true, true);
        if (!player) return;
        player->ResKeepTime = 5;
        // Noted only once there is a player, so that the list holds just the sounds that Jump may
        // have to stop.
        playerProList.push_back(playerProid);
        endsWithSkip_ = row.bool_value;
        player->PlayByPlayID(row.int_0, 0);
    }
    void Jump() override {
        for (const int key : std::exchange(playerProList, {})) {
            SoundPlayerPro* player = Man::Media() ? Man::Media()->GetFadeSoundPlayer(key) : nullptr;
            // Only the last sound may play on, if it doesn't loop and its row doesn't forbid it.
            // With keys 4 and 9, 9 being the last and a single shot, 4 is stopped and 9 plays to
            // its end. Either way the list is empty afterwards.
            if (!player || (key == playerProid && !player->IsLoop() && !endsWithSkip_)) continue;
            Debug::Log("Stop SoundID: ", key);
            player->Stop(1, true);
        }
    }

    std::vector<int> playerProList;          // by their keys: a player that has ended serves others
    int playerProid = MediaManager::INVALID; // the last of them
    bool endsWithSkip_ = false;              // as its own row has it
};

// Sends its messages when the step ends, not when it starts, and none when the story is torn down.
class EndStroyState final : public BaseStoryState {
    void Exit(bool isDelete) override {
        // Swapped out before the sending, so that an Exit set off by one of the messages finds a
        // fresh row.
        const Row row = std::exchange(storyInfo, std::make_shared<StoryInfo>()); // no other story sends them again
        if (!isDelete) SendMessages(*row);
    }
};

/// The kinds that do one thing at their start.
class OneActState final : public BaseStoryState {
public:
    explicit OneActState(void (*act)(const StoryInfo&)) : act_(act) {}

private:
    // The temporary Row lasts until act_ returns, so the reference stays valid even if the act
    // gives this object its next row.
    void Enter() override { act_(*Row(storyInfo)); }

    void (*act_)(const StoryInfo&);
};

void PlayOnMark(const StoryInfo& row) {
    // Does nothing if no object is found under the id, as in ShowMark.
    if (MarkSceneObject* mark = CheckpointBase::FindSceneObj(row.int_0))
        mark->Play(row.string_value, engine::WrapMode::Once);
}

void ShowMark(const StoryInfo& row) {
    if (MarkSceneObject* mark = CheckpointBase::FindSceneObj(row.int_0)) mark->SetActive(row.bool_value);
}

// A dialogue type outside these three shows nothing.
void Talk(const StoryInfo& row) {
    ChatManager* chat = Man::Chat();
    if (!chat) return;
    switch (row.dialogueType) {
    case DialogueType::BUBBLE:
        return chat->ShowChatBubbleStory(row.int_0, false, true);
    case DialogueType::NARRATOR:
        return chat->ShowChatStory(row.int_0, 1);
    case DialogueType::TALK:
        return chat->ShowPhoneCallStory(row.int_0, true);
    }
}

void TellScripts(const StoryInfo& row) {
    // An id of 0 means that there is no script to tell, and no event is raised.
    if (row.int_0 != 0) UIEventManager::Raise(UI_EVENT_DEFAULT, 1, row.int_0);
}

} // namespace

// The kinds that keep nothing between rows share OneActState and differ by the function they are
// given. NULL_ and INIT get the base itself, whose hooks are empty.
std::unique_ptr<BaseStoryState> BaseStoryState::Create(StoryStateType type) {
    switch (type) {
    case StoryStateType::NULL_:
    case StoryStateType::INIT:
        return std::make_unique<BaseStoryState>();
    case StoryStateType::GLOBAL:
        return std::make_unique<GlobalStoryState>();
    case StoryStateType::CAMERA:
        return std::make_unique<CameraStroyState>();
    case StoryStateType::ROLE:
        return std::make_unique<RoleStoryState>();
    case StoryStateType::EFFECT:
        return std::make_unique<EffectStoryState>();
    case StoryStateType::SOUND:
        return std::make_unique<SoundStroyState>();
    case StoryStateType::ANIMATION:
        return std::make_unique<OneActState>(PlayOnMark);
    case StoryStateType::DIALOGUE:
        return std::make_unique<OneActState>(Talk);
    case StoryStateType::SCRIPT:
        return std::make_unique<OneActState>(TellScripts);
    case StoryStateType::MESSAGE:
        return std::make_unique<OneActState>(SendMessages);
    case StoryStateType::ACTIVE:
        return std::make_unique<OneActState>(ShowMark);
    case StoryStateType::END:
        return std::make_unique<EndStroyState>();
    }
    // Reached by values without a case. With no default above, the compiler can warn when a new
    // kind isn't handled.
    return nullptr;
}
