/*
 * Plays the sounds, effects and clips that level scripts name. Sound and effect runners keep the
 * keys of what they started, forget those that are gone at the next Active, and use the rest to
 * stop them. The clip runner looks up its object once, when it is made, and reports the end of a
 * clip by timer.
 */
#include "world/level/MediaItems.h"

#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/physics/Rigidbody.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"
#include "media/sound/SoundPlayer.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"

using base::Vec3;

namespace {

// Players are looked up by key each time instead of keeping pointers. Null also when the player is
// of another kind.
SoundPlayerPro* FadingPlayer(int key) {
    return dynamic_cast<SoundPlayerPro*>(base::Deref(Man::Media()).GetSoundPlayer(key));
}

} // namespace

void SoundPairConfigItemFunc::Active() {
    std::erase_if(playerids, [](int key) { return !FadingPlayer(key); });
    const int key = base::Deref(Man::Media())
                        .CreateFadeSoundPlayer(SOUND_TYPE::FX, Data.ID, Data.volumne, Data.loop, true, true, false);
    SoundPlayerPro* player = FadingPlayer(key);
    if (!player) return;
    playerids.push_back(key);
    // Placed before it plays, so that the sound starts where it belongs.
    player->SetPosition(Vec3(Data.position));
    player->PlayByPlayID(Data.ID, Data.fadeInTime);
}

// The keys stay in the list; the next Active removes those whose players are gone.
void SoundPairConfigItemFunc::Stop(float fadeTime) {
    for (const int key : playerids)
        if (SoundPlayerPro* player = FadingPlayer(key)) player->Stop(fadeTime, true);
}

void EffectPairConfigItemFunc::Active() {
    EffectManager& effects = base::Deref(Man::Effect());
    std::erase_if(effectids, [&](int id) { return !FindEffect(id); });
    effectids.push_back(effects.CreatEffect(Data.ID, Vec3(Data.position), Vec3(Data.rotation)));
}

void EffectPairConfigItemFunc::Cleanup() {
    // The list is emptied before the first effect ends, so a repeated Cleanup finds nothing left.
    for (const int id : std::exchange(effectids, {})) EndEffect(id);
}

void EffectPairConfigItemFunc::TriggerCollide(engine::Collider& trig) {
    trig.SetTrigger(true);
    trig.GetNode()->SetLayer(static_cast<int>(engine::Layer::Trigger));
    auto* body = trig.GetNode()->GetOrAdd<engine::Rigidbody>();
    // Kinematic and without gravity, so that the added body doesn't make the volume fall or be
    // pushed.
    body->SetKinematic(true);
    body->SetUseGravity(false);
}

AnimationPairConfigItemFunc::AnimationPairConfigItemFunc(const AnimationPairConfigItem& data)
    : Data(data), anim(CheckpointBase::FindSceneObj(data.animationID)) {}

void AnimationPairConfigItemFunc::Active() {
    if (!anim) return;
    std::optional<float> length;
    auto* clips = anim->GetNode()->Get<engine::Animation>();
    if (engine::AnimationState* clip = clips ? clips->State(Data.clipName) : nullptr) {
        clip->speed = std::abs(clip->speed); // a trigger may have played it backwards
        clips->Play(Data.clipName);
        length = clip->Length();
    }
    // When both parts know the clip, both play and the animator's length counts.
    if (auto* states = anim->GetNode()->Get<engine::Animator>(); states && states->HasState(0, Data.clipName)) {
        states->Play(Data.clipName);
        length = states->CurrentLength();
    }
    // A clip of 1.5 seconds calls onEnd after 1.5. When neither part knows the clip, onEnd is
    // never called.
    if (length) After(duration = *length, [this] { onEnd(); });
}

void AnimationPairConfigItemFunc::Cleanup() {
    CleanupFunc::Cleanup(anim);
    // Keeps onEnd from being called for a clip that was cut short.
    StopTimers();
}

AnimationWrap::AnimationWrap(engine::Animation* anim) : animation(anim) {}
AnimationWrap::AnimationWrap(engine::Animator* anim) : animator(anim) {}

bool AnimationWrap::CrossFade(const std::string& clipName, float fadeLength) {
    // With an animation only its own clips count; otherwise an animator must have the clip on
    // layer 0. An unknown name returns before Cleanup, so what is running goes on.
    if (animation ? !animation->State(clipName) : !animator || !animator->HasState(0, clipName)) return false;
    Cleanup();
    animation ? void(animation->CrossFade(clipName, fadeLength)) : animator->CrossFade(clipName, fadeLength);
    return true;
}
