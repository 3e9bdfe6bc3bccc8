/*
 * Keeps the playing position of a source without making sound. Play, Pause and Stop set the flag
 * and position that OnAnimate then moves on.
 */
#include "engine/playback/Audio.h"

#include "engine/core/Time.h"

namespace engine {

void AudioSource::SetClip(AudioClip* clip) {
    if (clip_ == clip) return;
    Stop();
    clip_ = clip;
}

void AudioSource::Play() {
    if (!clip_ || !IsActiveAndEnabled()) return;
    // Playing again while it plays restarts; after a pause the flag is false, so the position
    // stays.
    if (std::exchange(playing_, true)) position_ = 0;
}

void AudioSource::Pause() { playing_ = false; }

void AudioSource::Stop() {
    playing_ = false;
    position_ = 0;
}

void AudioSource::SetPosition(float seconds) { position_ = clip_ ? base::Clamp(seconds, 0, clip_->length) : 0; }

void AudioSource::OnEnabled() {
    if (playOnAwake) Play();
}

void AudioSource::OnAnimate() {
    if (!playing_) return;
    if (!clip_) return Stop();
    if (!clip_->IsLoaded()) return;
    const float length = clip_->length;
    position_ += Time::UnscaledDelta() * pitch;
    // A negative pitch can also leave the clip, below 0.
    if (position_ >= 0 && position_ < length) return;
    if (loop && length > 0)
        position_ = base::Repeat(position_, length);
    else
        Stop();
}

} // namespace engine
