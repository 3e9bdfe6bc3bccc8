/*
 * Refers to an effect by its unique number and looks it up at each use, so one that has ended by
 * itself is simply not found. Creat and Hold store the number and End gives it up, while the
 * static functions start effects and sounds that are not tracked.
 */
#include "world/magic/MagicEffect.h"

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"

using base::Vec3;

EffectObject* MagicEffect::Creat(int effectID, Vec3 position, Vec3 eulerAngles) {
    return Hold(Man::Effect()->CreatEffect(effectID, position, eulerAngles));
}

EffectObject* MagicEffect::Hold(int uniqueID) {
    uniqueID_ = uniqueID;
    return Get();
}

EffectObject* MagicEffect::Get() const { return FindEffect(uniqueID_); }

engine::Node* MagicEffect::Trans() const {
    const EffectObject* effect = Get();
    return effect ? effect->Trans() : nullptr;
}

Vec3 MagicEffect::Position() const {
    const engine::Node* node = Trans();
    return node ? node->Position() : Vec3::Zero;
}

void MagicEffect::EnableEffect(bool enable) const {
    if (EffectObject* effect = Get()) effect->EnableEffect(enable);
}

// The number is forgotten before the effect ends, so this holder no longer reaches it while it
// fades.
void MagicEffect::End(bool fade) { EndEffect(std::exchange(uniqueID_, -1), fade); }

void MagicEffect::Play(int effectID, Vec3 position, Vec3 eulerAngles) {
    Man::Effect()->SimpleCreatEffect(effectID, position, eulerAngles);
}

void MagicEffect::PlayOn(int effectID, Vec3 position, Vec3 normal) {
    // A zero normal has no direction, so the effect stays unturned; otherwise its up axis is
    // turned onto the normal.
    Play(effectID, position, normal == Vec3::Zero ? Vec3::Zero : base::Quat::FromTo(Vec3::Up, normal).EulerAngles());
}

void MagicEffect::PlaySound(int soundID, Vec3 position) {
    Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, position, soundID, 1);
}
