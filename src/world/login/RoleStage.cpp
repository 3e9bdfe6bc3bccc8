/*
 * Drives the scene in which a profession is chosen, by chaining camera flights, stories, model
 * changes and effects. OnInitData must come first, since the other methods work on the models and
 * groups it finds, and quietly skip those that are null. Each flight goes through Fly, which stops
 * the one before it, and the end of a flight usually starts the next. step_ says what the player
 * is doing, and the callbacks test it so that a late one does not pull the camera away. The weapon
 * and profession chosen last are kept for ShowCreation, which picks the story and animation from
 * them.
 */
#include "world/login/RoleStage.h"

#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/objects/CleanupFunc.h"
#include "common/time/Timer.h"
#include "engine/tween/TweenChain.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/body/RoleModelInfo.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"
#include "world/story/StoryManager.h"

namespace {

struct Profession {
    const char* name; // of its nodes
    RoleStage::STEP step;
    int approach, loop, back;               // paths of the camera
    int selectionEffect;                    // a magic object, as the next
    std::array<int, 2> weaponEffect, story; // with the first weapon, and with another
};

// The place in this table is the role type, and models_ is indexed the same way: 0 is WangLing,
// which Archer stands for, 1 WeiJin, 2 FaShi. The STEP values run in another order, so each row
// names its own step.
constexpr std::array<Profession, RoleStage::Professions> TheProfessions{{
    {"WangLing",
     RoleStage::STEP::ChooseWangLing,
     -5679976,
     -5712908,
     -5968922,
     10096,
     {10099, 10008},
     {1001501, 1001301}},
    {"WeiJin", RoleStage::STEP::ChooseWeiJin, -5432188, -5555540, -5630608, 10097, {10011, 10011}, {1001201, 1001201}},
    {"FaShi", RoleStage::STEP::ChooseFashi, -1823852, -1818142, -1821360, 10098, {10025, 10025}, {1001401, 1001401}},
}};
constexpr int Archer = 0, Everybody = -1;
constexpr int RoleListPath = -5339352, RoleListStory = 1001101, ClickSound = 10902203, BowEffect = 224455948;
constexpr float BowEffectDelay = 1.8f;

// Null for a type outside 0 to 2. Some methods use the result untested: bSelectRole is only ever 0
// or a type that has passed this check, and the others check before they call.
const Profession* FindProfession(int roleType) {
    return roleType >= 0 && roleType < RoleStage::Professions ? &base::At(TheProfessions, roleType) : nullptr;
}

/// What is hidden goes on moving, far below.
void Show(engine::Node* node, bool show) {
    // Replaces the whole local position, so a shown node always lands on its parent's origin.
    if (node) node->SetLocalPosition({0, show ? 0.0f : -20000.0f, 0});
}

void EndStory() {
    if (StoryManager* stories = Man::Story()) stories->EndStory();
}

void Click() {
    if (MediaManager* media = Man::Media()) media->PlaySimpleSound(SOUND_TYPE::FX, {}, ClickSound, 1);
}

// Ends the first object of the same ID before ordering a new one, so repeated clicks restart an
// effect instead of piling it up. The event reaches MagicObjectManager::HandleMessage, which makes
// the object.
void CreateMagicEffect(int effectID) {
    if (auto* before = Man::Magic()->GetFirstMagicObjectByID(effectID)) before->Destroy();
    Man::Event().Send(EventDefine::CreatMagicObject, {effectID, 1});
}

} // namespace

void RoleStage::OnInitData() {
    for (std::size_t fashion = 0; fashion < groups_.size(); ++fashion) {
        const std::string number = std::to_string(fashion), group = "Map/Fashion_" + number;
        groups_[fashion] = engine::Node::Find(group);
        for (std::size_t i = 0; i < models_.size(); ++i) {
            const std::string name = TheProfessions[i].name;
            // For fashion 1 of WeiJin this looks for Map/Fashion_1/WeiJin/WeiJin_1. A missing node
            // leaves a null entry.
            engine::Node* node = engine::Node::Find(group + "/" + name + "/" + name + "_" + number);
            models_[i][fashion] = node ? node->Get<ModelComponent>() : nullptr;
        }
    }
    ShowIdleAction();
}

// Moves the models of both fashions, while ChangeFashion moves the groups above them. A model is
// in sight only when neither it nor its group is lowered.
void RoleStage::ShowModels(int only) {
    for (int i = 0; i < Professions; ++i)
        for (const auto& model : base::At(models_, i))
            if (model) Show(model->GetNode(), only == Everybody || only == i);
}

void RoleStage::ShowIdleAction() {
    ChangeFashion(0);
    for (int i = 0; i < Professions; ++i) {
        for (const auto& model : base::At(models_, i))
            if (model) model->PlayAnimation(model->Idle_Ani);
        // This also puts mWeaponSelected back to 0. Without the animation no effect is made and no
        // click is heard.
        ShowWeapon(i, 0, false);
    }
}

void RoleStage::ShowRoleChoose() {
    ShowModels(Everybody);
    ShowIdleAction();
    RevertCamera();
    // Must be set before the story starts, because ShowRoleLstCamera does nothing in any other
    // step.
    step_ = STEP::RoleLst;
    if (StoryManager* stories = Man::Story()) stories->StartStory(RoleListStory, {this, &RoleStage::ShowRoleLstCamera});
}

void RoleStage::ShowRoleLstCamera() {
    if (step_ != STEP::RoleLst) return;
    ShowModels(Everybody);
    ShowIdleAction();
    // Passes itself on as the callback, so the flight repeats until the step changes or the camera
    // is reverted.
    Fly(RoleListPath, {this, &RoleStage::ShowRoleLstCamera});
}

// An unknown type only ends the story; the step, the models and the camera stay as they were.
void RoleStage::ShowSelectRole(int role_type) {
    EndStory();
    const Profession* chosen = FindProfession(role_type);
    if (!chosen) return;
    step_ = chosen->step;
    bSelectRole = role_type;
    ShowModels(role_type);
    Fly(chosen->approach, CallBack::Guarded(this, [this, chosen, role_type] {
            // The step is compared again because the player may have moved on during the approach.
            if (step_ == chosen->step) CircleAround(role_type);
        }));
}

// Starts itself again after each round, as long as the step is still that of this profession or
// EnterGame. The role type must be valid.
void RoleStage::CircleAround(int roleType) {
    const Profession* chosen = FindProfession(roleType);
    Fly(chosen->loop, CallBack::Guarded(this, [this, chosen, roleType] {
            if (step_ == chosen->step || step_ == STEP::EnterGame) CircleAround(roleType);
        }));
}

void RoleStage::OnChangeRole() {
    ShowIdleAction();
    EndStory();
    if (bSelectRole == Archer) RemoveBowEffect();
    // While the camera flies back, step_ stays that of the profession and the others remain
    // hidden. The step has to change before ShowRoleLstCamera, which would otherwise return at
    // once.
    Fly(FindProfession(bSelectRole)->back, CallBack::Guarded(this, [this] {
            step_ = STEP::RoleLst;
            ShowRoleLstCamera();
        }));
    Click();
}

void RoleStage::ChangeFashion(int fashionIndex) {
    if (fashionIndex < 0 || fashionIndex >= Fashions) return;
    for (int i = 0; i < Fashions; ++i) Show(base::At(groups_, i).Get(), i == fashionIndex);
}

void RoleStage::ShowFashion(int roleType, int fashionIndex) {
    ChangeFashion(fashionIndex);
    if (const Profession* profession = FindProfession(roleType)) CreateMagicEffect(profession->selectionEffect);
}

void RoleStage::ShowWeapon(int roleType, int weaponIndex, bool playAni) {
    // Stored before anything else, as the delayed bow effect reads it when its timer fires.
    mWeaponSelected = weaponIndex;
    if (!FindProfession(roleType)) return;
    if (playAni) ShowWeaponEffect(roleType, weaponIndex);
    // Both fashions get the weapon, so a later change of fashion still shows the same one.
    for (const auto& model : base::At(models_, roleType))
        if (model) model->ChangeWeapon(weaponIndex, playAni);
}

void RoleStage::ShowWeaponEffect(int roleType, int weaponIndex) {
    CreateMagicEffect(FindProfession(roleType)->selectionEffect);
    // The comparison serves as the index: weapon 0 takes the first entry, any other the second.
    // For WangLing, weapon 0 gives 10099 and weapon 1 gives 10008.
    CreateMagicEffect(FindProfession(roleType)->weaponEffect[weaponIndex != 0]);
    Click();
    if (roleType != Archer) return;
    // Going back to the first weapon hides the effect but neither ends it nor stops a waiting
    // timer.
    if (weaponIndex != 1) return ShowBowEffect(false);
    // Dropping the old timer restarts the delay, so quick clicks leave just one waiting.
    CleanupFunc::Cleanup(mDelayTimer);
    mDelayTimer = Utils::DelayTimer::Create(BowEffectDelay, Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) {
                                                EffectManager* effects = Man::Effect();
                                                if (effects && !FindEffect(mGongjianid))
                                                    mGongjianid = effects->CreatEffect(BowEffect);
                                                // The weapon may have changed during the delay. If
                                                // weapon 0 is chosen one second after weapon 1, the
                                                // effect is still made at 1.8 seconds, but stays
                                                // hidden.
                                                ShowBowEffect(mWeaponSelected == 1);
                                            }));
}

void RoleStage::ShowBowEffect(bool active) {
    if (EffectObject* effect = FindEffect(mGongjianid)) effect->GetNode()->SetActive(active);
}

// The timer goes first, or it could make the effect again after its removal.
void RoleStage::RemoveBowEffect() {
    CleanupFunc::Cleanup(mDelayTimer);
    ShowBowEffect(false);
    EndEffect(std::exchange(mGongjianid, -1), false);
}

void RoleStage::ShowCreation(CallBack onEnd) {
    step_ = STEP::EnterGame;
    ChangeFashion(0);
    RevertCamera();
    if (bSelectRole == Archer) RemoveBowEffect();
    const bool hasOtherWeapon = mWeaponSelected != 0;
    EndStory(); // or this one would be refused, and nobody would hear of the new character
    if (StoryManager* stories = Man::Story())
        stories->StartStory(FindProfession(bSelectRole)->story[hasOtherWeapon], std::move(onEnd));
    // Only the model of the first fashion plays, which is the one that ChangeFashion(0) has
    // brought into sight.
    if (const auto& model = base::At(models_, bSelectRole)[0])
        model->PlayAnimation(hasOtherWeapon ? model->Create_Ani_2 : model->Create_Ani);
}

void RoleStage::Finish() {
    // Neither ShowRoleLstCamera nor CircleAround goes on in this step, so no round follows.
    step_ = STEP::Finish;
    RevertCamera();
    RemoveBowEffect();
}

void RoleStage::Release() {
    step_ = STEP::RoleLst;
    bSelectRole = 0;
    RevertCamera();
    // Without its models the stage needs OnInitData again before it can show anybody.
    models_ = {};
    RemoveBowEffect();
}

// When there is no current camera, the old flight is still stopped and onEnd is dropped uncalled.
void RoleStage::Fly(int path, CallBack onEnd) {
    RevertCamera();
    if (auto* camera = CamerasManager::Current()) mCamMove = camera->StartMoveAnimator(path, {}, std::move(onEnd));
}

void RoleStage::RevertCamera() { CleanupFunc::Cleanup(mCamMove); }
