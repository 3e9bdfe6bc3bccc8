/*
 * Records, uploads, downloads and plays voice files within the process. Transfers need the key
 * from ApplyMessageKey and a network, while recording and playing need neither. Files and uploads
 * change inside the call, and the outcome waits in the outbox for Poll.
 */
#include "engine/voice/VoiceRecordings.h"

#include "base/Clock.h"
#include "base/Statics.h"

namespace engine {

using enum VoiceCompletion;

VoiceRecordings& VoiceRecordings::Get() {
    static base::StaticSlot<VoiceRecordings, base::ResetStage::Engine> slot;
    return slot.Get();
}

void VoiceRecordings::ApplyMessageKey(int /*timeout*/) {
    // A failed attempt also takes away a key that was applied before.
    hasKey_ = settings.mode == Mode::Messages && !settings.appId.empty() && voice::IsOnline();
    outbox_.Post([this, code = hasKey_ ? KeyApplied : KeyTimedOut] { onApplyMessageKey(code); });
}

void VoiceRecordings::StartRecording(const base::Path& path) {
    if (!settings.isMicrophoneOpen) return;
    recording_ = path;
    recordingStart_ = base::Clock::SteadyMilliseconds();
}

void VoiceRecordings::StopRecording() {
    if (recording_.empty()) return;
    // The file is first written here, with silence as long as the time since the start. Emptying
    // the path makes a second stop do nothing.
    base::WriteFile(std::exchange(recording_, {}), voice::Silence(base::Clock::SteadyMilliseconds() - recordingStart_));
}

VoiceRecordings::FileParam VoiceRecordings::GetFileParam(const base::Path& path) const {
    const auto length = voice::LengthOf(path);
    if (!length) return {};
    // A file of 3000 bytes lasts 1500 ms, which gives 1.5 seconds.
    return {static_cast<int>(std::filesystem::file_size(path)), static_cast<float>(*length) / 1000};
}

void VoiceRecordings::UploadRecordedFile(const base::Path& path, int /*timeout*/) {
    const auto bytes = CanTransfer() ? base::ReadFile(path) : std::nullopt;
    // Uploads aren't removed, so the number keeps rising and no id is given twice: after two
    // uploads an openId of "u" gives "u-3". An empty id marks the failure below.
    const std::string id = bytes ? settings.openId + "-" + std::to_string(uploads_.size() + 1) : "";
    if (bytes) uploads_[id] = *bytes;
    outbox_.Post([=, this] { onUpload(id.empty() ? UploadFailed : UploadDone, path.string(), id); });
}

void VoiceRecordings::DownloadRecordedFile(Text fileId, const base::Path& path, int /*timeout*/) {
    const auto upload = uploads_.find(fileId);
    const bool isThere = CanTransfer() && upload != uploads_.end() && base::WriteFile(path, upload->second);
    outbox_.Post([=, this] { onDownload(isThere ? DownloadDone : DownloadFailed, path.string(), fileId); });
}

void VoiceRecordings::PlayRecordedFile(const base::Path& path) {
    const auto length = voice::LengthOf(path);
    outbox_.Play(length.value_or(0), [=, this] { onPlay(length ? PlayDone : PlayFailed, path.string()); });
}

void VoiceRecordings::SpeechToText(Text fileId, int /*language*/, int /*timeout*/) {
    const bool isThere = CanTransfer() && uploads_.contains(fileId);
    // Success means that the upload exists; the words are empty either way.
    outbox_.Post([=, this] { onSpeechToText(isThere ? SpeechRecognized : SpeechFailed, fileId, ""); });
}

} // namespace engine
