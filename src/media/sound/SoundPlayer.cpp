/*
 * Takes a sound from request to end. A play ID is looked up as a row, the row's resource is
 * loaded, and the clip that arrives goes through OnClip and TakeClip to StartPlay. From then on
 * OnFrame drives the player by its state, until EndPlay tells the listeners and hands it to the
 * manager. Spwan and Release open and close one use of a pooled player. SoundPlayerPro takes the
 * same path, but keeps its fade-in and start times until the clip is there and sets the volume in
 * its own StepPlay. Listeners may end or destroy the player, hence the checks after calls that
 * reach them.
 */
#include "media/sound/SoundPlayer.h"

#include "engine/core/Time.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundConfig.h"
#include "resources/bundles/EngineObjectManager.h"

using namespace Com::Res;
using engine::AudioClip;

namespace {

// DecayTime serves twice: as the filter's decay time, and as the time that OnFrame keeps a
// finished player in WAIT_DECAY so that its echo can die away.
constexpr float IdleTime = 10, DecayTime = 5;                  // seconds
constexpr float Decay_Level = -1500, Decay_Level_Min = -10000; // millibels

engine::ReverbFilter* AddFarEcho(engine::Node& node) {
    auto* filter = node.Add<engine::ReverbFilter>();
    filter->dryLevel = -1600;
    filter->decayTime = DecayTime;
    filter->reflectionsDelay = 0.06f;
    return filter;
}

} // namespace

// Both kinds of player are built here. The source starts mute and doesn't play by itself, so
// nothing is heard before a Play call has set clip and volume.
template<class Player>
Player* SoundPlayer::CreateOnNode() {
    engine::Node* node = engine::Node::Create("soundPlayer");
    Player* player = node->Add<Player>();
    player->audioSource = node->Add<engine::AudioSource>();
    player->audioSource->playOnAwake = false;
    player->SetVolume(0);
    return player;
}

SoundPlayer* SoundPlayer::Create() { return CreateOnNode<SoundPlayer>(); }

// A dead player gets null without EndPlay; a live one whose ID has no row ends at once, so callers
// need only test the result.
base::Shared<SoundPlayData> SoundPlayer::RowOrEnd(int playID) {
    if (IsDead()) return nullptr;
    auto row = manager_->TryGetSoundData(playID, true);
    if (!row) EndPlay();
    return row;
}

void SoundPlayer::PlayByPlayID(int playID) {
    if (const auto row = RowOrEnd(playID)) PlayByPlayData(*row);
}

void SoundPlayer::PlayByPlayID(int playID, base::Vec3 position) {
    SetPosition(position);
    PlayByPlayID(playID);
}

// Leaves out the reverb range, which PlayByPlayData adds. The 3D mark is only noted here and
// reaches the source in TakeClip.
void SoundPlayer::TakeRow(const SoundPlayData& data) {
    SetDistance(data.minDis, data.maxDis);
    currentPlay3D = data.is3D;
    currentPlayID = data.ID;
    audioSource->loop = currentPlayLoop = data.loop; // whoever ends it before its clip is there asks for this
}

void SoundPlayer::PlayByPlayData(const SoundPlayData& data) {
    if (IsDead()) return;
    TakeRow(data);
    decayMinDis = data.reverbEffectMin;
    decayMaxDis = data.reverbEffectMax;
    Play(data.soundResID, data.volume);
}

// State, volume and timer are set before Load, so that they are in place whenever the clip comes.
// The loader is made on first use and serves later calls too.
void SoundPlayer::Play(int id, float volume) {
    if (IsDead()) return;
    currentPlaySoundID = id;
    currentPlayVolume = volume;
    state = PLAY_STATE::WAIT_RES;
    idleTimeCount = 0;
    if (!m_Loader) m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
    m_Loader->SetPriority(RESOURCE_LOAD_PROORITY::SOUND);
    m_Loader->Load(id, 0, {}, this);
}

// The clip held so far is given back before the new one is taken. If there is none to take, `clip`
// stays null and TakeClip ends the player.
void SoundPlayer::OnResourcePrepare(BaseAssetsLoader*, int, int resID, const base::Variant&) {
    EngineObjectManager& objects = EngineObjectManager::Instance();
    objects.ReturnEngineObject(m_UseID, ResKeepTime);
    AudioClip* clip = nullptr;
    m_UseID = objects.GetEngineObject(resID, clip);
    OnClip(clip, currentPlayVolume);
}

// Sets the loop again from currentPlayLoop, because SoundPlayerPro's Play with a loop argument
// changes only that field and not the source.
bool SoundPlayer::TakeClip(AudioClip* clip, float volume) {
    if (!clip) EndPlay();
    if (!clip || IsDead()) return false;
    audioSource->SetClip(clip);
    audioSource->loop = currentPlayLoop;
    orignVolume = volume;
    SetIs3D(currentPlay3D);
    return true;
}

void SoundPlayer::Play(AudioClip* clip, float volume) {
    if (TakeClip(clip, volume)) Play();
}

void SoundPlayer::Play() {
    SetVolume(MaxVoume());
    StartPlay();
}

// PLAY is set before the listeners run, so that a change by them shows. If one stops or pauses the
// sound, the state differs afterwards and the source isn't started; if one destroys the player,
// `self` is null.
void SoundPlayer::StartPlay() {
    if (IsDead()) return;
    state = PLAY_STATE::PLAY;
    if (!audioSource->Clip()) return EndPlay();
    const base::Ref<SoundPlayer> self = this;
    base::Guard("start of a sound", [this] { OnPlayStart(*this); });
    if (!self || state != PLAY_STATE::PLAY) return;
    audioSource->Play();
    audioSource->rolloff = engine::Rolloff::Linear;
    // Must follow the linear rolloff above, as a sound with an echo replaces it by the logarithmic
    // one.
    TryStartDecay();
}

// Acts only on a sound that plays or is paused. One that still waits for its clip is left alone
// and starts when that arrives.
void SoundPlayer::Pause(bool pause) {
    if (pause && state == PLAY_STATE::PLAY) {
        audioSource->Pause();
        state = PLAY_STATE::PAUSE;
    } else if (!pause && state == PLAY_STATE::PAUSE) {
        StartPlay();
    }
}

// The mark is set first, so that OnPlayEnd listeners already see it.
void SoundPlayer::Stop(bool autoDestroySound) {
    autoDestroy = autoDestroySound;
    Stop();
}

// END is set before the listeners are told, so a Stop from within OnPlayEnd returns at once and
// the end is told only once. A listener may also destroy the player, hence `self` before manager_
// is read.
void SoundPlayer::EndPlay() {
    if (state == PLAY_STATE::END || IsDead()) return;
    state = PLAY_STATE::END;
    const base::Ref<SoundPlayer> self = this;
    base::Guard("end of a sound", [this] { OnPlayEnd(*this); });
    if (self && manager_) manager_->Destroy(this);
}

void SoundPlayer::ClearSound() {
    if (audioSource) audioSource->SetClip(nullptr);
    if (m_UseID != 0) EngineObjectManager::Instance().ReturnEngineObject(m_UseID, ResKeepTime);
    if (m_Loader) AssetsLoadManager::Instance().Recycle(m_Loader);
}

// Undoes what the last use left behind: the components that Release switched off, a pitch that
// followed the game's time, the 3D blend and the echo range.
void SoundPlayer::Spwan() {
    SetEnabled(true);
    audioSource->SetEnabled(true);
    audioSource->pitch = 1;
    SetIs3D(false);
    state = PLAY_STATE::IDLE;
    isSilent = currentPlayLoop = false;
    currentPlayID = 0;
    idleTimeCount = decayMinDis = decayMaxDis = 0;
    ResKeepTime = -1;
    parent = nullptr; // which the last owner may have named after the end
}

// The exchange lets a second call return without doing anything. The listeners are dropped so that
// they don't hear of the next use; the reverb filter stays on the node, switched off, for
// TryStartDecay to use again.
void SoundPlayer::Release() {
    if (std::exchange(state, PLAY_STATE::DIE) == PLAY_STATE::DIE) return;
    ClearSound();
    if (reverbFilter) reverbFilter->SetEnabled(false);
    if (audioSource) audioSource->SetEnabled(false);
    SetEnabled(false);
    parent = nullptr;
    OnPlayStart = OnPlayEnd = nullptr;
    isDecaying = false;
}

void SoundPlayer::DestroyGameObj() {
    Release();
    engine::Destroy(GetNode());
}

// With a node that its owner had put it under.
void SoundPlayer::OnDestroyed() {
    // The manager lists players by SoundKeyID, and this one goes without passing through EndPlay,
    // so it takes itself off the list.
    if (manager_) manager_->m_SoundPlayerList.erase(SoundKeyID);
    ClearSound();
    state = PLAY_STATE::DIE;
}

void SoundPlayer::SetValue(bool loop, float volume, float settingVolume, bool autodestroy) {
    audioSource->loop = loop;
    orignVolume = volume;
    currentVolume = settingVolume;
    autoDestroy = autodestroy;
}

void SoundPlayer::SettingVolume(float volume) {
    currentVolume = volume;
    SetVolumeMax();
}

void SoundPlayer::SetSilent(bool value) {
    isSilent = value;
    SetVolumeMax();
}

void SoundPlayer::SetFollowParent(base::Ref<Common::ITransformObject> targetParent) {
    parent = targetParent;
    Follow();
}

// Without a parent, or with one that has no node, the sound stays where it last was.
void SoundPlayer::Follow() {
    if (const engine::Node* target = parent ? parent->GetTrans() : nullptr) SetPosition(target->Position());
}

void SoundPlayer::SetTransParent(engine::Node* targetParent, bool autoZero) {
    if (GetNode()->Parent() != targetParent) GetNode()->SetParent(targetParent);
    if (autoZero) GetNode()->SetLocalPosition({});
}

void SoundPlayer::SetDistance(float min, float max) {
    audioSource->minDistance = min;
    audioSource->maxDistance = max;
}

void SoundPlayer::SetToDefaultDis() {
    audioSource->rolloff = engine::Rolloff::Linear;
    audioSource->spread = 100;
    SetDistance(5, 40);
}

void SoundPlayer::SetIs3D(bool value) {
    currentPlay3D = value;
    audioSource->spatialBlend = value ? 1.0f : 0.0f;
}

float SoundPlayer::GetLength() const { return audioSource->Clip() ? audioSource->Clip()->length : 0; }
// Stops just short of the end: in a clip of 3 seconds, a call with 5 goes to 2.99.
void SoundPlayer::SetCurrentTime(float seconds) { audioSource->SetPosition(std::min(seconds, GetLength() - 0.01f)); }

// A clip that is still loading counts as sounding; otherwise StepPlay would end the player before
// its first note.
bool SoundPlayer::IsSounding() const {
    const AudioClip* clip = audioSource->Clip();
    return clip && (audioSource->IsPlaying() || !clip->IsLoaded());
}

void SoundPlayer::OnFrame() {
    // A single sound that comes too late is of no use.
    const bool idles = state == PLAY_STATE::IDLE ||
                       (state == PLAY_STATE::WAIT_RES && !currentPlayLoop && soundType != SOUND_TYPE::MUSIC);
    // Counts unscaled time, so a halted game doesn't keep an unused player. Play by resource ID
    // sets the count to 0, so after 9 idle seconds the clip still gets its full 10. Loops and
    // music wait without this limit.
    if (idles && (idleTimeCount += engine::Time::UnscaledDelta()) >= IdleTime)
        EndPlay();
    else if (state == PLAY_STATE::PLAY)
        StepPlay();
    else if (state == PLAY_STATE::PAUSE)
        audioSource->Pause();
    else if (state == PLAY_STATE::WAIT_DECAY && ((decayTimeCount += engine::Time::Delta()) >= DecayTime || !isDecaying))
        EndPlay();
    // EndPlay may have led to Release, after which echo, pitch and position must be left alone.
    if (IsDead()) return;

    // The level follows the listener. Once the listener is within decayMinDis it is 0 and the echo
    // is over; only another start brings it back. In WAIT_DECAY that also ends the player in the
    // next frame.
    if (isDecaying) {
        const float level = CalDecayLevel();
        isDecaying = level != 0;
        if (isDecaying) reverbFilter->reverbLevel = level;
    }
    if (!ignorTimeScale) audioSource->pitch = engine::Time::Scale();
    Follow();
}

// A sound with an echo isn't ended with its clip, but held in WAIT_DECAY until the echo is gone.
void SoundPlayer::StepPlay() {
    if (IsSounding()) return;
    if (!isDecaying || !audioSource->Clip()) return EndPlay();
    state = PLAY_STATE::WAIT_DECAY;
    decayTimeCount = 0;
}

// Only 3D sounds echo. The filter is added at the first echo, and switched off when a later start
// needs none.
void SoundPlayer::TryStartDecay() {
    const float level = Is3D() ? CalDecayLevel() : 0;
    isDecaying = level != 0;
    if (isDecaying && !reverbFilter) reverbFilter = AddFarEcho(*GetNode());
    if (reverbFilter) reverbFilter->SetEnabled(isDecaying);
    if (!isDecaying) return;
    audioSource->rolloff = engine::Rolloff::Logarithmic;
    reverbFilter->reverbLevel = level;
}

// 0 for no echo.
float SoundPlayer::CalDecayLevel() const {
    // The test for min below max switches the echo off for an empty range, such as the 0 and 0
    // from Spwan, and keeps the division below from having a zero divisor.
    const engine::AudioListener* listener = decayMinDis < decayMaxDis && manager_ ? manager_->Listener() : nullptr;
    if (!listener) return 0;
    const float distance = Distance(GetNode()->Position(), listener->GetNode()->Position());
    if (distance <= decayMinDis) return 0;
    // With a range of 10 to 50 and a listener at 30, the fraction is 0.5 and the level -5750
    // millibels.
    return base::Lerp(Decay_Level_Min, Decay_Level, (distance - decayMinDis) / (decayMaxDis - decayMinDis));
}

SoundPlayerPro* SoundPlayerPro::CreatPro() { return CreateOnNode<SoundPlayerPro>(); }

void SoundPlayerPro::Spwan() {
    SoundPlayer::Spwan();
    crossFade.Stop();
    adjustFade.Stop();
    currentAdjustVolume = 1;
    currentPlayFadeInTime = currentPlayStartTime = 0;
}

void SoundPlayerPro::PlayByPlayID(int playID, float fadeInTime) {
    const auto row = RowOrEnd(playID);
    if (!row) return;
    TakeRow(*row);
    Play(row->soundResID, row->volume, fadeInTime, 0);
}

// The times are kept in fields because the clip comes later; OnClip then reads them.
void SoundPlayerPro::Play(int id, float volume, float fadeInTime, float startTime) {
    currentPlayFadeInTime = fadeInTime;
    currentPlayStartTime = startTime;
    Play(id, volume);
}

void SoundPlayerPro::Play(int id, bool loop, float volume, float fadeInTime, float startTime) {
    currentPlayLoop = loop;
    Play(id, volume, fadeInTime, startTime);
}

// Mind the order: the overload for clips takes the start time before the fade-in time, the one for
// resource IDs the other way round.
void SoundPlayerPro::OnClip(AudioClip* clip, float volume) {
    Play(clip, volume, currentPlayStartTime, currentPlayFadeInTime);
}

// The fade is set up before the start, so that no full-volume moment is heard. The start time is
// set last, and only if the listeners left the player alive.
void SoundPlayerPro::Play(AudioClip* clip, float volume, float startTime, float fadeInTime) {
    if (!TakeClip(clip, volume)) return;
    const base::Ref<SoundPlayerPro> self = this;
    FadeInFrom(0, fadeInTime);
    StartPlay();
    if (self && !IsDead()) SetCurrentTime(startTime);
}

void SoundPlayerPro::Play(float fadeTime) {
    SetCurrentTime(0);
    FadeInFrom(GetCurrentVolumeScale(), fadeTime);
    StartPlay();
}

// SetVolumeMax also stops a running crossFade. The time is cut to the part still missing: from
// scale 0.25 with a fadeTime of 2, the fade takes 1.5 seconds.
void SoundPlayerPro::FadeInFrom(float scale, float fadeTime) {
    SetVolumeMax();
    if (fadeTime <= 0) return;
    SetVolume(MaxVoume() * currentAdjustVolume * scale);
    crossFade.FadeIn(scale, 1, (1 - scale) * fadeTime);
}

void SoundPlayerPro::Stop(float fadeTime, bool autoDestroySound) {
    if (IsDead()) return;
    // A clip that is still to come would begin with its fade-in, and never end.
    if (fadeTime <= 0 || state < PLAY_STATE::PLAY) return Stop(autoDestroySound);
    autoDestroy = autoDestroySound;
    const float scale = GetCurrentVolumeScale();
    // At scale 0.5 a fadeTime of 2 gives a fade of 1 second. StepPlay ends the player when it is
    // through.
    crossFade.FadeOut(scale, 0, scale * fadeTime);
}

// The fade runs on real time, so its clock must be held too, or it would jump ahead on resuming.
void SoundPlayerPro::Pause(bool pause) {
    if (crossFade.IsFading()) crossFade.SetPause(pause);
    SoundPlayer::Pause(pause);
}

// Volume 0.1 of a full 0.4 gives 0.25. A full volume of 0 gives 1, which avoids dividing by it.
float SoundPlayerPro::GetCurrentVolumeScale() const {
    const float full = orignVolume * currentVolume * currentAdjustVolume;
    return full <= 0 ? 1 : Volume() / full;
}

void SoundPlayerPro::AdjustVolume(float volume, float time) {
    const float target = base::Clamp01(volume);
    if (time != 0) return adjustFade.FadeIn(currentAdjustVolume, target, time);
    adjustFade.Stop();
    currentAdjustVolume = target;
    // SetVolumeMax would break off a running crossFade, so it is left out during one.
    if (!crossFade.IsFading()) SetVolumeMax();
}

// During a crossFade the new volume is only stored; StepPlay takes it up through MaxVoume in its
// next frame.
void SoundPlayerPro::SettingVolume(float volume) {
    currentVolume = volume;
    if (!crossFade.IsFading()) SetVolumeMax();
}

void SoundPlayerPro::SetVolumeMax() {
    crossFade.Stop();
    SetVolume(MaxVoume() * currentAdjustVolume);
}

// Doesn't go through SetVolumeMax as the base does, so a running crossFade survives muting.
void SoundPlayerPro::SetSilent(bool value) {
    isSilent = value;
    const auto factor = [](const FadeValue& fade) { return fade.IsFading() ? fade.currentValue : 1; };
    SetVolume(MaxVoume() * factor(adjustFade) * factor(crossFade));
}

void SoundPlayerPro::SetFadeEasingType(engine::EaseType inType, engine::EaseType outType) {
    crossFade.SetEasingInType(inType);
    crossFade.SetEasingOutType(outType);
}

void SoundPlayerPro::StepPlay() {
    // Read before Update, which sets the state to NONE when the fade-out finishes; afterwards a
    // finished fade-out couldn't be told from a finished fade-in.
    const bool isLeaving = crossFade.State() == FADE_STATE::FADE_OUT;
    if (crossFade.IsFading() || adjustFade.IsFading()) {
        float volume = MaxVoume();
        if (crossFade.IsFading()) {
            crossFade.Update();
            volume *= crossFade.currentValue;
        }
        if (adjustFade.IsFading()) {
            adjustFade.Update();
            volume *= currentAdjustVolume = adjustFade.currentValue;
        }
        SetVolume(volume);
    }
    // Ends without WAIT_DECAY, either with the clip or with the fade-out.
    if (!IsSounding() || (isLeaving && !crossFade.IsFading())) EndPlay();
}
