#pragma once

#include "common/objects/SingletonKemo.h"
#include "engine/voice/VoiceRecordings.h"

#include <deque>
#include <functional>
#include <set>

/// Records, uploads, fetches and plays the voice messages of the chat: one recording and one download at a time. An
/// answer goes to the callback of the latest request of its kind, in a later frame, but each upload has its own;
/// without a callback nothing is asked. Before Init nothing happens at all.
class VoiceMessageSdk : public Common::SingletonKemo<VoiceMessageSdk> {
public:
    using Text = const std::string&;

    VoiceMessageSdk() { Wants(EachFrame); }
    /// Only the first one counts.
    void Init(Text url, Text app_id, Text app_key, bool is_log);
    void SetMode(engine::VoiceRecordings::Mode mode);

    void StartRecord();
    void StopRecord();
    /// Milliseconds of the last whole recording, or 0.
    int GetRecordTime() const;
    engine::VoiceRecordings::FileParam GetFileParam() const;

    // These two answer only when they succeed.
    void UploadRecordedFile(std::function<void(Text file_id)> on_upload_complete);
    void SpeechToText(Text fileid, std::function<void(Text words)> on_speech_complete);

    void DownloadFile(Text file_id, std::function<void(bool isThere, Text file_id)> on_download_complete);
    /// Those that are on their way no longer answer.
    void StopDownloads() { stopped_.merge(downloads_); }
    /// Plays what was downloaded.
    void PlayReocrdedFile(std::function<void(engine::VoiceCompletion code)> on_play_end);
    void StopPlayFile();

    void SetSpeakerVolume(int vol);
    void SetMicVolume(int vol);
    void EnableSpeakerOn(bool is_on);

private:
    void OnFrame() override;
    void OnApplyMessageKeyComplete(engine::VoiceCompletion code);
    void OnUploadReccordFileComplete(engine::VoiceCompletion code, Text path, Text file_id);
    void OnDownloadRecordFileComplete(engine::VoiceCompletion code, Text path, Text file_id);
    void OnPlayRecordFilComplete(engine::VoiceCompletion code, Text path);
    void OnSpeechToText(engine::VoiceCompletion code, Text file_id, Text words);

    engine::VoiceRecordings* m_voiceengine = nullptr;
    bool isAbsenceLogged_ = false;
    std::string RECORD_PATH, DOWNLOAD_PATH;
    std::optional<std::uint32_t> m_StartRecordTime, m_EndRecordTime;
    std::deque<std::function<void(Text)>> OnUploadComplete; // of all that are on the way, the oldest first
    std::function<void(Text)> OnSpeechComplete;
    std::function<void(bool, Text)> OnDownloadComplete;
    std::multiset<std::string> downloads_, stopped_; // the files that are on the way, and those that nobody wants now
    std::function<void(engine::VoiceCompletion)> OnPlayComplete;
};
