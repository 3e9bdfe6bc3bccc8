/*
 * Puts the engine's recordings service behind requests that each take a callback. Init fetches the
 * service and ties its completion handlers to this object; until then the requests return at once,
 * as m_voiceengine is null. A request stores its callback before it calls the service, and OnFrame
 * polls the service so that completions can come back to the handlers. Recordings are written to
 * and uploaded from RECORD_PATH, while downloads go to DOWNLOAD_PATH and are played from there.
 */
#include "platform/VoiceMessageSdk.h"

#include "logic/support/TimeAPI.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"

using ClientLogic::Debug;
using engine::VoiceCompletion;
using engine::VoiceRecordings;

namespace {

constexpr int KeyTimeout = 15000, TransferTimeout = 60000, SpeechTimeout = 6000;

std::string NameOf(VoiceCompletion code) { return base::EnumOf<VoiceCompletion>().Print(static_cast<int>(code)); }

/// On a copy: the callback may make the next request.
template<class Callback, class... A>
void Answer(Callback callback, const A&... arguments) {
    // Calling an empty std::function would throw, so a kind of request that has no callback is
    // passed over.
    if (callback) callback(arguments...);
}

} // namespace

void VoiceMessageSdk::Init(Text url, Text app_id, Text app_key, bool is_log) {
    if (m_voiceengine) return;
    m_voiceengine = &VoiceRecordings::Get();
    // The whole struct is assigned, which also resets the settings not named here. That is why
    // SetMode comes after it, and the key request last, when the handlers are in place too.
    m_voiceengine->settings = {
        .server = url, .appId = app_id, .appKey = app_key, .openId = GameConfig::GetTimeStamp(), .isLogged = is_log};
    m_voiceengine->onApplyMessageKey = {this, &VoiceMessageSdk::OnApplyMessageKeyComplete};
    m_voiceengine->onUpload = {this, &VoiceMessageSdk::OnUploadReccordFileComplete};
    m_voiceengine->onDownload = {this, &VoiceMessageSdk::OnDownloadRecordFileComplete};
    m_voiceengine->onPlay = {this, &VoiceMessageSdk::OnPlayRecordFilComplete};
    m_voiceengine->onSpeechToText = {this, &VoiceMessageSdk::OnSpeechToText};
    RECORD_PATH = AssetsPath::persistentDataPath() + "recording.dat";
    DOWNLOAD_PATH = AssetsPath::persistentDataPath() + "download.dat";
    SetMode(VoiceRecordings::Mode::Messages);
    m_voiceengine->ApplyMessageKey(KeyTimeout);
}

void VoiceMessageSdk::OnFrame() {
    // The exchange returns the old flag, so the absence is logged in the first such frame and not
    // again.
    if (m_voiceengine)
        m_voiceengine->Poll();
    else if (!std::exchange(isAbsenceLogged_, true))
        Debug::Log("m_voiceengine is null");
}

void VoiceMessageSdk::SetMode(VoiceRecordings::Mode mode) {
    if (m_voiceengine) m_voiceengine->settings.mode = mode;
}

void VoiceMessageSdk::StartRecord() {
    if (!m_voiceengine) return;
    m_voiceengine->settings.isMicrophoneOpen = true;
    // Marks the recording as unfinished: GetRecordTime gives 0 until StopRecord has set an end.
    m_EndRecordTime.reset();
    m_StartRecordTime = ClientLogic::TimeAPI::GetTick();
    m_voiceengine->StartRecording(RECORD_PATH);
}

void VoiceMessageSdk::StopRecord() {
    if (!m_voiceengine) return;
    m_EndRecordTime = ClientLogic::TimeAPI::GetTick();
    m_voiceengine->StopRecording();
    m_voiceengine->settings.isMicrophoneOpen = false;
}

int VoiceMessageSdk::GetRecordTime() const {
    // A start at tick 1000 and an end at 4500 give 3500. A missing start or end, or an end below
    // the start, gives 0, so the unsigned subtraction can't wrap.
    if (!m_StartRecordTime || !m_EndRecordTime || *m_EndRecordTime < *m_StartRecordTime) return 0;
    return static_cast<int>(*m_EndRecordTime - *m_StartRecordTime);
}

VoiceRecordings::FileParam VoiceMessageSdk::GetFileParam() const {
    return m_voiceengine ? m_voiceengine->GetFileParam(RECORD_PATH) : VoiceRecordings::FileParam();
}

void VoiceMessageSdk::UploadRecordedFile(std::function<void(Text)> on_upload_complete) {
    if (!m_voiceengine || !on_upload_complete) return;
    // The queue must hold one entry for each upload asked of the service, in the same order,
    // because the completion handler takes the front one without looking at the file.
    OnUploadComplete.push_back(std::move(on_upload_complete));
    m_voiceengine->UploadRecordedFile(RECORD_PATH, TransferTimeout);
}

void VoiceMessageSdk::SpeechToText(Text fileid, std::function<void(Text)> on_speech_complete) {
    if (!m_voiceengine || !on_speech_complete) return;
    OnSpeechComplete = std::move(on_speech_complete);
    m_voiceengine->SpeechToText(fileid, 0, SpeechTimeout);
}

void VoiceMessageSdk::DownloadFile(Text file_id, std::function<void(bool, Text)> on_download_complete) {
    if (!m_voiceengine || !on_download_complete) return;
    OnDownloadComplete = std::move(on_download_complete);
    // Entered once per request, so a file asked for twice is here twice, and each completion takes
    // out one entry.
    downloads_.insert(file_id);
    // All downloads share DOWNLOAD_PATH, so what PlayReocrdedFile finds there doesn't depend on a
    // file id.
    m_voiceengine->DownloadRecordedFile(file_id, DOWNLOAD_PATH, TransferTimeout);
}

void VoiceMessageSdk::PlayReocrdedFile(std::function<void(VoiceCompletion)> on_play_end) {
    if (!m_voiceengine || !on_play_end) return;
    OnPlayComplete = std::move(on_play_end);
    m_voiceengine->PlayRecordedFile(DOWNLOAD_PATH);
}

void VoiceMessageSdk::StopPlayFile() {
    if (m_voiceengine) m_voiceengine->StopPlayFile();
}
void VoiceMessageSdk::SetSpeakerVolume(int vol) {
    if (m_voiceengine) m_voiceengine->settings.speakerVolume = vol;
}
void VoiceMessageSdk::SetMicVolume(int vol) {
    if (m_voiceengine) m_voiceengine->settings.microphoneVolume = vol;
}
void VoiceMessageSdk::EnableSpeakerOn(bool is_on) {
    if (m_voiceengine) m_voiceengine->settings.isLoudspeakerOn = is_on;
}

void VoiceMessageSdk::OnApplyMessageKeyComplete(VoiceCompletion code) {
    if (code == VoiceCompletion::KeyApplied)
        Debug::Log("OnApplyMessageKeyComplete succ");
    else
        Debug::LogWarning("OnApplyMessageKeyComplete:", NameOf(code));
}

void VoiceMessageSdk::OnUploadReccordFileComplete(VoiceCompletion code, Text /*path*/, Text file_id) {
    // Taken off the queue before the code is looked at, so that a failed upload uses up its entry
    // too. If A and B are on the way and A fails, A's callback is dropped and B's is then at the
    // front for B's completion. The queue must not be empty here.
    const auto callback = std::move(OnUploadComplete.front());
    OnUploadComplete.pop_front();
    if (code != VoiceCompletion::UploadDone) return Debug::LogError("OnUploadReccordFileComplete:", NameOf(code));
    callback(file_id);
}

void VoiceMessageSdk::OnDownloadRecordFileComplete(VoiceCompletion code, Text /*path*/, Text file_id) {
    const bool isThere = code == VoiceCompletion::DownloadDone;
    if (!isThere) Debug::LogError("OnDownloadRecordFileComplete:", NameOf(code));
    // A message that was asked for again after it was stopped plays as soon as it is there, whichever request has
    // brought it.
    const bool isWanted = isThere && downloads_.contains(file_id);
    // Say a file is asked for, stopped, and asked for again: it is now once in stopped_ and once
    // in downloads_. If the first completion succeeds, it answers and empties downloads_, and the
    // second is swallowed by the entry in stopped_. If the first fails, it uses up the stopped_
    // entry in silence, and the second request can still answer.
    if (!isWanted && stopped_.extract(file_id)) return;
    downloads_.extract(file_id);
    Answer(OnDownloadComplete, isThere, file_id);
}

void VoiceMessageSdk::OnPlayRecordFilComplete(VoiceCompletion code, Text /*path*/) {
    // A failed playback is logged but still answered, so the caller learns from the code that it
    // is over.
    if (code != VoiceCompletion::PlayDone) Debug::LogError("OnPlayRecordFilComplete:", NameOf(code));
    Answer(OnPlayComplete, code);
}

void VoiceMessageSdk::OnSpeechToText(VoiceCompletion code, Text /*file_id*/, Text words) {
    if (code != VoiceCompletion::SpeechRecognized) return Debug::LogError("OnSpeechToText:", NameOf(code));
    Answer(OnSpeechComplete, words);
}
